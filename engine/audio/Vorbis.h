#pragma once
// OGG Vorbis: a twelfth of the size of plain samples. Music is kept in it, and unpacked only as it plays.
#include <cstdint>
#include <memory>

#include "engine/data/Bytes.h"
#include "engine/data/Files.h"

namespace Engine {

// The samples of all channels take turns.
Bytes PackVorbis(std::span<const float> samples, int channels, int rate);

class VorbisReader {
public:
  // Anything else raises a FormatError. A file on the disk is read bit by bit.
  explicit VorbisReader(Bytes file);
  explicit VorbisReader(const Path& file);
  VorbisReader(VorbisReader&&) noexcept;
  ~VorbisReader();

  int Channels() const;
  int Rate() const;
  float Length() const;  // in seconds
  // Writes as many as there are, and tells how many; at the end none, and it begins again.
  std::size_t Read(std::span<std::int16_t> samples);

private:
  struct Stream;
  std::unique_ptr<Stream> stream;
};

}  // namespace Engine
