#include "game/app/bundles/ResourceLoader.h"

#include "game/foundation/objects/Tags.h"

namespace Radez::QV {
namespace {

std::string NameOf(ResourceLoader::ElementType element) {
  switch (element) {
    case ResourceLoader::ElementType::ElementRed: return "red";
    case ResourceLoader::ElementType::ElementBlue: return "blue";
    case ResourceLoader::ElementType::ElementGreen: return "green";
    case ResourceLoader::ElementType::ElementYellow: return "yellow";
    case ResourceLoader::ElementType::ElementPurple: return "purple";
    default: return "none";
  }
}

std::string NameOf(ResourceLoader::JobType job) {
  switch (job) {
    case ResourceLoader::JobType::Saber: return "saber";
    case ResourceLoader::JobType::Mage: return "mage";
    case ResourceLoader::JobType::Gunner: return "gunner";
    case ResourceLoader::JobType::Fighter: return "fighter";
    case ResourceLoader::JobType::Warrior: return "warrior";
    case ResourceLoader::JobType::Archer: return "archer";
    case ResourceLoader::JobType::Npc: return "npc";
    default: return "";
  }
}

ResourceLoader::Sprite Load(const std::string& path) { return Engine::Return(Engine::BuiltIn::Load<Engine::Sprite>(path)); }

}  // namespace

ResourceLoader::Sprite ResourceLoader::GetMinimapEnemyIcon(std::string_view tag, ElementType element) {
  return Load("Textures/Minimap/Icon/" + std::string(tag == Tags::ActorEnemyBoss ? "boss_" : "enemy_") + NameOf(element));
}
ResourceLoader::Sprite ResourceLoader::GetMemberChangeButtonFrame(ElementType element) {
  return Load("Textures/MemberChangeButton/Frame/character_icon_frame_" + NameOf(element));
}
ResourceLoader::Sprite ResourceLoader::GetMemberChangeButtonFace(int unitId) {
  return ObservableResources::LoadAsync<Engine::Sprite>("Textures/Face/character_icon_" + std::to_string(unitId));
}
ResourceLoader::Sprite ResourceLoader::GetPlayerUIFrame(ElementType element) {
  return Load("Textures/PlayerUI/Frame/player_icon_frame_" + NameOf(element));
}
ResourceLoader::Sprite ResourceLoader::GetPlayerUIFace(int unitId) {
  return ObservableResources::LoadAsync<Engine::Sprite>("Textures/Face/player_icon_" + std::to_string(unitId));
}
ResourceLoader::Sprite ResourceLoader::GetJobIcon(JobType job) { return Load("Textures/Job/player_icon_" + NameOf(job)); }
ResourceLoader::Sprite ResourceLoader::GetStatusUIElementIcon(ElementType element) {
  return Load("Textures/StatusUI/Icon/" + NameOf(element));
}

}  // namespace Radez::QV
