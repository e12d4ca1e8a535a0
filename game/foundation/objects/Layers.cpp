/*
 * Ties the layer numbers of the code to the names used by content, in one table that serves both
 * the registration with the content system and the callers of Values.
 */
#include "game/foundation/objects/Layers.h"

#include "engine/data/content/Content.h"

namespace Radez::QV {
namespace {

// A new layer needs an entry here besides its number in the enumeration, or Values will not list
// it.
constexpr Engine::EnumName names[] = {
    {"Default", Layers::Default},
    {"TransparentFX", Layers::TransparentFX},
    {"Ignore Raycast", Layers::IgnoreRaycast},
    {"Water", Layers::Water},
    {"UI", Layers::UI},
    {"Ally", Layers::Ally},
    {"Enemy", Layers::Enemy},
    {"Map/Ground", Layers::MapGround},
    {"Map/Cliff", Layers::MapCliff},
    {"Map/Border", Layers::MapBorder},
    {"Map/Fence", Layers::MapFence},
    {"Gimmick", Layers::Gimmick},
    {"Gimmick/Walkable", Layers::GimmickWalkable},
    {"Map/Threshold", Layers::MapThreshold},
    {"ScreenEffect", Layers::ScreenEffect},
    {"Attack", Layers::Attack},
    {"UI/Model", Layers::UIModel},
    {"WorldEffect", Layers::WorldEffect},
    {"UI/SceneEffect", Layers::UISceneEffect},
    {"UI/PopupEffect", Layers::UIPopupEffect},
    {"UI/ForegroundEffect", Layers::UIForegroundEffect},
    {"Enemy/Move", Layers::EnemyMove},
};
// Nothing reads this object; it exists for its constructor, which runs at static initialisation.
// The table is constexpr and so is ready by then.
const Engine::Content::LayerNames forContent(names);

}  // namespace

// The span points at a static array and stays valid for the whole run.
std::span<const Engine::EnumName> Layers::Values() { return names; }

}  // namespace Radez::QV
