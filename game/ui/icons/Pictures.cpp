#include "game/ui/icons/Pictures.h"

#include "engine/data/BuiltIn.h"

namespace Radez::QV::UI {

Pictures::Pictures()
    : Find([](const std::string&) { return Ref<Engine::Texture>(); }), Load([](const std::string& assetBundleName) {
        return Engine::BuiltIn::LoadAsync<Engine::Texture>(assetBundleName).AsObservable().NotNull();
      }) {}

}  // namespace Radez::QV::UI
