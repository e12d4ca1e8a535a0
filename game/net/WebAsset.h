#pragma once
#include "engine/ui/Texture.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Networking {

// Pictures of the content server by their path there: "/shops/d3-12/list.png". They stay in memory and as files for a while.
struct WebAsset {
  // However many ask at a time, it is downloaded once. Who subscribes never hears of a failure: it is tried again, with growing pauses, for
  // as long as somebody waits.
  static Observable<Ref<Engine::Texture>> LoadTextureFromCacheOrDownload(const std::string& path);
  // The image is hidden until its picture is there, and stays so when there is none.
  static Subscription Show(const Ref<Engine::RawImage>& image, const std::string& path);
  // What nobody has asked for lately; forced, all files. Does nothing while a picture is on its way.
  static void DeleteCache(bool isForce);
  static ReadOnlyProperty<bool> IsLoading();
};

}  // namespace Radez::QV::Networking
