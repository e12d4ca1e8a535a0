/*
 * Reads and writes pictures in memory through libpng and TurboJPEG. Both readers try the file as
 * PNG first and then as JPEG, with small owners that open the header and free the library's state
 * on every way out. Decoding checks the size before it takes memory for the pixels. Unreadable
 * input gives an empty result, whereas a failure to encode throws.
 */
#include "engine/render/ImageFile.h"

#include <png.h>
#include <turbojpeg.h>

namespace Engine {
namespace {

// The base is zeroed because libpng expects an untouched image before a read begins. Copies are
// barred: two owners would free the same state.
struct Png : png_image {
  explicit Png(std::span<const std::byte> file) : png_image{} {
    version = PNG_IMAGE_VERSION;
    isOpen = png_image_begin_read_from_memory(this, file.data(), file.size());
  }
  ~Png() { png_image_free(this); }
  Png(const Png&) = delete;
  Png& operator=(const Png&) = delete;

  bool isOpen;
};

struct Jpeg {
  explicit Jpeg(std::span<const std::byte> file) : handle(tjInitDecompress()) {
    int subsampling = 0, colours = 0;
    // A failed start leaves the handle null, which is then neither used nor destroyed.
    isOpen = handle && tjDecompressHeader3(handle, Data(file), file.size(), &size.x, &size.y, &subsampling, &colours) == 0;
  }
  ~Jpeg() {
    if (handle) tjDestroy(handle);
  }
  Jpeg(const Jpeg&) = delete;
  Jpeg& operator=(const Jpeg&) = delete;

  static const unsigned char* Data(std::span<const std::byte> file) { return reinterpret_cast<const unsigned char*>(file.data()); }

  tjhandle handle;
  glm::ivec2 size{0};
  bool isOpen;
};

bool IsUsable(glm::ivec2 size) { return size.x > 0 && size.y > 0 && size.x <= MostPixelsASide && size.y <= MostPixelsASide; }

Pixels Blank(glm::ivec2 size) { return {size.x, size.y, std::vector<std::uint8_t>(std::size_t(size.x) * size.y * 4)}; }

}  // namespace

// The size is not held to MostPixelsASide, so it may be one that DecodeImage refuses. PNG sides
// are unsigned and are capped to fit an int.
std::optional<glm::ivec2> ImageSize(std::span<const std::byte> file) {
  if (const Png png(file); png.isOpen)
    return glm::ivec2(std::min<png_uint_32>(png.width, INT_MAX), std::min<png_uint_32>(png.height, INT_MAX));
  if (const Jpeg jpeg(file); jpeg.isOpen) return jpeg.size;
  return std::nullopt;
}

std::optional<Pixels> DecodeImage(std::span<const std::byte> file) {
  if (Png png(file); png.isOpen) {
    // At the limit of 4096 a side the pixels take 64 MiB; a header that claims more is turned away
    // before that memory is reserved.
    if (png.width > MostPixelsASide || png.height > MostPixelsASide) return std::nullopt;
    // Set between opening and finishing the read, this makes libpng convert any kind of PNG to
    // four bytes a pixel.
    png.format = PNG_FORMAT_RGBA;
    Pixels pixels = Blank({png.width, png.height});
    if (!png_image_finish_read(&png, nullptr, pixels.bytes.data(), 0, nullptr)) return std::nullopt;
    return pixels;
  }
  if (const Jpeg jpeg(file); jpeg.isOpen && IsUsable(jpeg.size)) {
    Pixels pixels = Blank(jpeg.size);
    // A pitch of 0 means rows without gaps. The call also reports mere warnings as failure, so the
    // error code has to decide.
    const int result =
        tjDecompress2(jpeg.handle, Jpeg::Data(file), file.size(), pixels.bytes.data(), pixels.width, 0, pixels.height, TJPF_RGBA, 0);
    // A picture that ends early is shown as far as it goes.
    if (result != 0 && tjGetErrorCode(jpeg.handle) == TJERR_FATAL) return std::nullopt;
    return pixels;
  }
  return std::nullopt;
}

Bytes EncodePng(const Pixels& pixels) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = pixels.width;
  image.height = pixels.height;
  image.format = PNG_FORMAT_RGBA;
  // An upper bound, worked out from the fields set above. The write takes `size` as the room there
  // is and leaves the bytes used in it, to which the file is then cut.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  Bytes file(size);
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, pixels.bytes.data(), 0, nullptr))
    throw std::runtime_error(std::string("A picture could not be written as PNG: ") + image.message);
  file.resize(size);
  return file;
}

}  // namespace Engine
