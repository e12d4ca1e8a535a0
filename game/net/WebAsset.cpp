/*
 * Gets pictures from three places in turn: textures in memory, files on disk, then the content
 * server. An ask looks for a live texture, then joins a request already running for the same path,
 * and otherwise starts one that reads the file and falls back to downloading. Reading and decoding
 * happen in the background, and Register turns the result into a texture. All of it shares one
 * Cache, whose download count also decides whether DeleteCache may run.
 */
#include "game/net/WebAsset.h"

#include "engine/core/Background.h"
#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/ui/Graphic.h"
#include "game/app/boot/AppInfo.h"
#include "game/foundation/time/Times.h"
#include "game/net/Hosts.h"
#include "game/net/ObservableWebRequest.h"

namespace Radez::QV::Networking {
namespace {

using Engine::Bytes;
using Engine::DateTime;
using Engine::Pixels;
using Engine::Texture;
using TimeManagements::Times;

// A picture asked for at second 0 may leave memory from second 300 and the disk from 3600, at the
// next DeleteCache; an ask served from memory starts both spans again.
constexpr auto memoryTime = 300s, fileTime = 3600s;
constexpr Seconds firstPause = 1s, longestPause = 60s;

struct Cached {
  std::shared_ptr<Engine::AssetSet> owner;  // none: no longer in memory
  Ref<Texture> texture;
  DateTime memoryEnd, fileEnd;
};

struct Cache {
  std::map<std::string, Cached> pictures;                   // by the path of the file
  std::map<std::string, Observable<Ref<Texture>>> running;  // by the path that was asked for
  int downloads = 0;
  ReactiveProperty<bool> isLoading{false};

  // Two downloads at once take the count through 1, 2, 1, 0, so isLoading stays true until the
  // last one ends.
  void Count(int change) {
    downloads += change;
    isLoading.Set(downloads > 0);
  }
};
Cache& TheCache() { return Engine::Single<Cache>(); }

// Joined as they stand: "a.png" and "/a.png" are two files.
std::string StoragePath(const std::string& path) { return AppInfo::TemporaryWebAssetsPath().native() + path; }

void Keep(Cached& picture) {
  picture.memoryEnd = Times::UtcNow() + memoryTime;
  picture.fileEnd = Times::UtcNow() + fileTime;
}

struct Image {
  Bytes file;
  Pixels pixels;
};
using ImagePtr = std::shared_ptr<Image>;

Pixels Decoded(const Bytes& file) {
  if (auto pixels = Engine::DecodeImage(file)) return std::move(*pixels);
  throw Engine::FormatError("", "this is no picture, or one too large");
}

ImagePtr ImageOf(const Bytes& file) { return std::make_shared<Image>(Image{file, Decoded(file)}); }

// The pixels pass to the graphics card. Should it ask again, they come from the file, which is a fraction of their size.
Ref<Texture> Register(const std::string& file, const ImagePtr& image) {
  Cached& picture = TheCache().pictures[file];
  // The owner holds the texture, and DeleteCache drops it to free the memory. The entry itself
  // stays and is filled again here when the picture is next loaded.
  picture.owner = std::make_shared<Engine::AssetSet>();
  picture.texture = picture.owner->Add(std::make_unique<Texture>());
  picture.texture->SetPixelsLater(image->pixels.width, image->pixels.height, [image] {
    return image->pixels.bytes.empty() ? Decoded(image->file) : std::exchange(image->pixels, {});
  });
  Keep(picture);
  return picture.texture;
}

Observable<ImagePtr> FromFile(const std::string& file) {
  return Engine::InBackground<ImagePtr>([file] {
           try {
             return ImageOf(Engine::ReadFile(file));
           } catch (const Engine::FormatError&) {
             // A damaged file would fail at later asks too, so it goes before the error passes on
             // and leads to a download.
             Engine::DeleteIfThere(file);
             throw;
           }
         })
      .AsObservable();
}

std::string UrlOf(const std::string& path) {
  std::string place = "/webassets/" + path;
  // "/shops/a.png" gives "/webassets//shops/a.png" and then, one slash erased,
  // "/webassets/shops/a.png". The host is put in front only afterwards, so a "//" in it survives.
  for (std::size_t at; (at = place.find("//")) != std::string::npos;) place.erase(at, 1);
  return Hosts::Get().Content + place;
}

// The picture can be shown also when the disk is full.
void Store(const std::string& file, const Bytes& content) {
  try {
    Engine::GrowingFile growing(file);
    growing.Write(content);
    growing.Finish(Engine::GrowingFile::Survives::Process);
  } catch (const Engine::FileError& error) { Engine::Log::Warn("A web picture was not kept: {}", error.what()); }
}

Observable<ImagePtr> Download(const std::string& path) {
  return Engine::Defer([path] {
    // Counted on subscription, so each new attempt counts once and Finally takes it back, on
    // failure too. The pauses between attempts are not counted.
    TheCache().Count(1);
    return ObservableWebRequest::Send({.Url = UrlOf(path), .TimeoutSeconds = 30})
        .SelectMany([file = StoragePath(path)](const Engine::HttpResponse& response) {
          return Engine::InBackground<ImagePtr>([file, body = response.Body] {
                   // Decoding comes before storing: a body that is no picture throws here and
                   // never becomes a file.
                   const ImagePtr image = ImageOf(body);
                   Store(file, body);
                   return image;
                 })
              .AsObservable();
        })
        .Finally([] { TheCache().Count(-1); });
  });
}

// A picture that is missing on the server must not be asked for in every frame.
Observable<ImagePtr> DownloadUntilItComes(const std::string& path) {
  return Engine::Defer([path, pause = Seconds(0)]() mutable {
           // The pause lives in the lambda and outlasts each retry: the waits are 0, 1, 2, 4, 8,
           // 16, 32 and then 60 seconds, as 64 is cut to the longest.
           const Seconds wait = pause;
           pause = std::clamp(pause * 2, firstPause, longestPause);
           return Engine::Timer(wait).SelectMany([path] { return Download(path); });
         })
      .Retry();
}

}  // namespace

Subscription WebAsset::Show(const Ref<Engine::RawImage>& image, const std::string& path) {
  image->SetEnabled(false);
  return LoadTextureFromCacheOrDownload(path).TakeUntilDestroyed(image).Subscribe(
      [image](const Ref<Texture>& texture) {
        image->SetTexture(texture);
        image->SetEnabled(true);
      },
      Engine::IgnoreErrors);
}

Observable<Ref<Texture>> WebAsset::LoadTextureFromCacheOrDownload(const std::string& path) {
  return Engine::Defer([path]() -> Observable<Ref<Texture>> {
    Engine::CheckName(path);
    Cache& cache = TheCache();
    const std::string file = StoragePath(path);
    if (const auto found = cache.pictures.find(file); found != cache.pictures.end() && found->second.texture) {
      Keep(found->second);
      return Engine::Return(found->second.texture);
    }
    if (const auto running = cache.running.find(path); running != cache.running.end()) return running->second;
    // Finally takes the path out of the running requests however this one ends, so that a later
    // ask looks in memory again.
    return cache.running[path] = FromFile(file)
                                     .Catch([path](const std::exception&) { return DownloadUntilItComes(path); })
                                     .Select([file](const ImagePtr& image) { return Register(file, image); })
                                     .Finally([path] { TheCache().running.erase(path); })
                                     .ShareLast();
  });
}

void WebAsset::DeleteCache(bool isForce) {
  Cache& cache = TheCache();
  if (cache.downloads > 0) return;
  if (isForce) return Engine::DeleteTree(AppInfo::TemporaryWebAssetsPath());
  for (auto& [file, picture] : cache.pictures) {
    if (!std::filesystem::exists(file)) continue;
    if (Times::IsPast(picture.memoryEnd)) picture.owner.reset();
    if (Times::IsPast(picture.fileEnd)) Engine::DeleteIfThere(file);
  }
}

ReadOnlyProperty<bool> WebAsset::IsLoading() { return TheCache().isLoading; }

}  // namespace Radez::QV::Networking
