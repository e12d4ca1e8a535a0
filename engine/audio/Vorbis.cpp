/*
 * Packs float samples into an OGG Vorbis file in memory, and unpacks such files, from memory or
 * from disk, into 16-bit samples. When packing, samples go through the coder, its packets into an
 * Ogg stream, and the finished pages into one byte array. When reading, the decoder, the bytes and
 * the reading place sit together in a Stream on the heap. The decoder's callbacks hold the address
 * of that Stream, so a reader can be moved while its file is open.
 */
#include "engine/audio/Vorbis.h"

#include <vorbis/vorbisenc.h>
#include <vorbis/vorbisfile.h>

#include "engine/data/Errors.h"

namespace Engine {

Bytes PackVorbis(std::span<const float> samples, int channels, int rate) {
  constexpr float quality = 0.4f;  // below it, the coder spends a third more time on the noise that it leaves out
  constexpr std::size_t framesAtOnce = 4096;
  vorbis_info info;
  vorbis_comment comment;
  vorbis_dsp_state coder;
  vorbis_block block;
  ogg_stream_state stream;
  vorbis_info_init(&info);
  if (vorbis_encode_init_vbr(&info, channels, rate, quality) != 0) throw FormatError("a recording", "it has odd channels or an odd rate");
  vorbis_comment_init(&comment);
  vorbis_analysis_init(&coder, &info);
  vorbis_block_init(&coder, &block);
  ogg_stream_init(&stream, 1);

  Bytes file;
  ogg_page page;
  // Takes either ogg_stream_flush, which closes a page however little is in it, or
  // ogg_stream_pageout, which gives one only when enough has gathered. Both return 0 when there is
  // no page to write.
  const auto write = [&](int (*next)(ogg_stream_state*, ogg_page*)) {
    while (next(&stream, &page) != 0)
      for (const auto& [start, length] : {std::pair(page.header, page.header_len), {page.body, page.body_len}}) {
        const auto part = std::as_bytes(std::span(start, static_cast<std::size_t>(length)));
        file.insert(file.end(), part.begin(), part.end());
      }
  };
  ogg_packet packets[3];
  vorbis_analysis_headerout(&coder, &comment, &packets[0], &packets[1], &packets[2]);
  for (ogg_packet& head : packets) ogg_stream_packetin(&stream, &head);
  // The three header packets must end their page, because the format wants the sound to begin on a
  // fresh one.
  write(ogg_stream_flush);

  // Samples that do not fill a whole frame are left out: 7 samples in stereo make 3 frames.
  const std::size_t width = static_cast<std::size_t>(channels), frames = samples.size() / width;
  // 10000 frames go in as 4096, 4096, 1808 and then 0. The empty pass is needed: it tells the
  // coder that the end is reached, and the coder then gives out what it still held back.
  for (std::size_t frame = 0;; frame += framesAtOnce) {
    const std::size_t count = frame < frames ? std::min(framesAtOnce, frames - frame) : 0;
    float** room = vorbis_analysis_buffer(&coder, static_cast<int>(framesAtOnce));
    // The coder wants one array for each channel. In stereo, frame 2 of channel 1 comes from
    // samples[5].
    for (std::size_t i = 0; i < count; ++i)
      for (std::size_t channel = 0; channel < width; ++channel) room[channel][i] = samples[(frame + i) * width + channel];
    vorbis_analysis_wrote(&coder, static_cast<int>(count));  // none is the end
    while (vorbis_analysis_blockout(&coder, &block) == 1) {
      vorbis_analysis(&block, nullptr);
      vorbis_bitrate_addblock(&block);
      // The stream copies what a packet holds, so packets[0] can be used again at once.
      while (vorbis_bitrate_flushpacket(&coder, &packets[0]) != 0) {
        ogg_stream_packetin(&stream, &packets[0]);
        write(ogg_stream_pageout);
      }
    }
    if (count == 0) break;
  }
  write(ogg_stream_flush);
  // The info goes last, since the coder refers to it until it is cleared itself.
  ogg_stream_clear(&stream);
  vorbis_block_clear(&block);
  vorbis_dsp_clear(&coder);
  vorbis_comment_clear(&comment);
  vorbis_info_clear(&info);
  return file;
}

struct VorbisReader::Stream {
  Stream() = default;
  Stream(const Stream&) = delete;
  // Runs also when a constructor of the reader throws, as the Stream is complete by then; the
  // zeroed decoder makes that possible even if nothing was opened.
  ~Stream() { ov_clear(&decoder); }

  Bytes file;
  // Where the next read from memory begins. For a file on the disk, this and the bytes stay
  // unused.
  std::size_t place = 0;
  OggVorbis_File decoder{};
};

VorbisReader::VorbisReader(Bytes file) : stream(std::make_unique<Stream>()) {
  stream->file = std::move(file);
  const ov_callbacks fromMemory{
      .read_func = [](void* to, std::size_t size, std::size_t count, void* source) -> std::size_t {
        Stream& from = *static_cast<Stream*>(source);
        // Works like fread: gives no more than is left, and tells the number of whole items, 0 at
        // the end.
        const std::size_t bytes = std::min(size * count, from.file.size() - from.place);
        std::copy_n(from.file.begin() + static_cast<std::ptrdiff_t>(from.place), bytes, static_cast<std::byte*>(to));
        from.place += bytes;
        return size == 0 ? 0 : bytes / size;
      },
      .seek_func = [](void* source, ogg_int64_t offset, int whence) -> int {
        Stream& from = *static_cast<Stream*>(source);
        const auto start = whence == SEEK_SET ? 0 : static_cast<ogg_int64_t>(whence == SEEK_CUR ? from.place : from.file.size());
        // The place right behind the last byte is allowed, because the decoder goes there to learn
        // the size. A refused seek leaves the place as it was.
        if (start + offset < 0 || start + offset > static_cast<ogg_int64_t>(from.file.size())) return -1;
        from.place = static_cast<std::size_t>(start + offset);
        return 0;
      },
      .close_func = nullptr,
      .tell_func = [](void* source) -> long { return static_cast<long>(static_cast<Stream*>(source)->place); },
  };
  if (ov_open_callbacks(stream.get(), &stream->decoder, nullptr, 0, fromMemory) != 0)
    throw FormatError("a sound", "expected a whole OGG Vorbis file");
}
VorbisReader::VorbisReader(const Path& file) : stream(std::make_unique<Stream>()) {
  if (ov_fopen(file.c_str(), &stream->decoder) != 0) throw FormatError(file, "expected a whole OGG Vorbis file");
}
VorbisReader::VorbisReader(VorbisReader&&) noexcept = default;
VorbisReader::~VorbisReader() = default;

int VorbisReader::Channels() const { return ov_info(&stream->decoder, -1)->channels; }
int VorbisReader::Rate() const { return static_cast<int>(ov_info(&stream->decoder, -1)->rate); }
float VorbisReader::Length() const { return static_cast<float>(ov_time_total(&stream->decoder, -1)); }

std::size_t VorbisReader::Read(std::span<std::int16_t> samples) {
  std::size_t count = 0;
  // One call of ov_read often gives less than the room asked for, hence the loop. With 1000
  // samples left and room for 4096, this call returns 1000, the next returns 0 and rewinds, and
  // the one after that starts from the beginning.
  while (count < samples.size()) {
    const auto room = samples.subspan(count);
    const long bytes =
        ov_read(&stream->decoder, reinterpret_cast<char*>(room.data()), static_cast<int>(room.size_bytes()), 0, 2, 1, nullptr);
    if (bytes > 0) count += static_cast<std::size_t>(bytes) / 2;
    // A hole is a gap in the data, and reading goes on behind it. Other errors are treated like
    // the end.
    if (bytes == OV_HOLE || bytes > 0) continue;
    if (count == 0) ov_pcm_seek(&stream->decoder, 0);
    break;
  }
  return count;
}

}  // namespace Engine
