#pragma once
// A hero, or one of the game's own people, shown as a model outside the battle.
//
//   character = std::make_shared<MannequinCharacter>(hero, MannequinSettings{.Parent = stand, .Rotation = {0, 180, 0}});
//   co_await character->Load();
//   if (const auto model = character->Mannequin()) model->SetShadowEnable(true);
//
// It loads nothing unasked: it spawns as soon as its bundles are in memory, whoever had them loaded, and so perhaps inside its
// constructor. One whose bundles cannot be had never spawns. Dropping the character ends its wait and leaves its model standing.
#include "game/battle/display/Mannequin.h"
#include "game/battle/display/MannequinLook.h"
#include "game/foundation/QVEvent.h"

namespace Radez::QV::Mannequin {

struct MannequinSettings {
  Ref<Engine::Transform> Parent;
  vec3 Position{0};
  vec3 Rotation{0};  // degrees; without any, the figure looks along +z
  vec3 Scale{1};
  int IdleIndex = MannequinIdle::Normal;
  bool IgnoreEquip = false;  // with empty hands
};

class MannequinCharacter {
  template <class Row>
  using RowPtr = Models::RowPtr<Row>;
  using Model = Ref<QV::Mannequin::Mannequin>;

public:
  // Without a piece of equipment, a hero holds the weapon of his job.
  explicit MannequinCharacter(const Models::Battle::Hero& hero, const MannequinSettings& settings = {});
  explicit MannequinCharacter(const RowPtr<Models::Hero>& hero, const MannequinSettings& settings = {});
  explicit MannequinCharacter(const RowPtr<Models::HeroEvolution>& stage, const MannequinSettings& settings = {});
  MannequinCharacter(const RowPtr<Models::HeroEvolution>& stage, const RowPtr<Models::EquipEvolution>& weapon,
                     const MannequinSettings& settings);
  explicit MannequinCharacter(const RowPtr<Models::UserHero>& hero, const MannequinSettings& settings = {});
  MannequinCharacter(const RowPtr<Models::UserPartyHero>& member, const RowPtr<Models::UserPartyHeroEquip>& weapon,
                     const MannequinSettings& settings);
  explicit MannequinCharacter(const NpcRegulations::Data& npc, const MannequinSettings& settings = {});  // always idles bare-handed

  // --- Loading ---
  const MannequinLook& Look() const { return look; }
  std::vector<std::string> Descriptors() const { return look.Bundles(); }
  // Loads them. One value when that is over, however it went: the model stands then, or never will.
  Observable<Unit> Load() const;
  ReadOnlyProperty<bool> IsSpawned() const { return isSpawned; }  // stays true when the model is destroyed
  Observable<bool> OnSpawned() const;                             // one value

  // --- The model: none before it has spawned, and after it was destroyed ---
  const Model& Mannequin() const { return mannequin; }
  const Ref<UniqueClipPackage>& LoadedUniqueClipPackage() const { return loadedUniqueClipPackage; }
  void Dispose();  // ends its waits; a model that stands stays
  void DestroyMannequin();
  void Remove();  // both

  // --- Whom it shows; each may be none ---
  const RowPtr<Models::Hero>& ModelsHero() const { return modelsHero; }
  const std::optional<Models::Battle::Hero>& BattleHero() const { return battleHero; }
  const RowPtr<Models::HeroEvolution>& HeroEvolution() const { return heroEvolution; }
  RowPtr<Models::UserHero> UserHero() const;  // as the tables have the hero now
  RowPtr<Models::UserPartyHero> UserPartyHero() const;
  void SetUserPartyHero(const RowPtr<Models::UserPartyHero>& member) { userPartyHero = member; }
  std::uint16_t HeroSkinId() const;         // 0 unless the hero is a member of a party
  std::uint16_t DefaultHeroSkinID() const;  // 0 unless the hero is the player's

  // --- The figure's weapon ---
  const RowPtr<Models::EquipSkin>& EquipSkin() const { return equipSkin; }  // none for that of the figure's job
  std::vector<std::string> WeaponModelAssetBundleDescriptors() const { return look.Weapons.Bundles(); }
  // The figure takes it when its bundles are in memory; none gives him that of his job.
  void ChangeWeapon(const RowPtr<Models::UserEquip>& weapon);
  void SetWeaponEnable();  // the figure's weapons are seen when his body is

private:
  void Initialize(MannequinLook bundles, const RowPtr<Models::EquipSkin>& weapon, const MannequinSettings& given);
  void AwaitSpawn();
  void Assemble();
  void Arm();

  MannequinLook look;
  MannequinSettings settings;
  RowPtr<Models::Hero> modelsHero;
  std::optional<Models::Battle::Hero> battleHero;
  RowPtr<Models::HeroEvolution> heroEvolution;
  RowPtr<Models::UserHero> userHero;
  RowPtr<Models::UserPartyHero> userPartyHero;
  RowPtr<Models::EquipSkin> equipSkin;
  Ref<UniqueClipPackage> loadedUniqueClipPackage;
  Model mannequin;
  ReactiveProperty<bool> isSpawned{false};
  bool isAwaited = true;  // its first spawn is still to come
  SubscriptionSlot loadDisposable;
};

// Of a character that may be none.
inline Ref<Mannequin> ModelOf(const MannequinCharacterPtr& character) { return character ? character->Mannequin() : Ref<Mannequin>(); }
struct MannequinCharacterExtentions {
  static bool IsEnabled(const MannequinCharacterPtr& character) { return static_cast<bool>(ModelOf(character)); }
  static bool IsInComplete(const MannequinCharacterPtr& character) { return character && !character->Mannequin(); }
};

// On the scene's broker, perhaps from inside the character's constructor.
struct MannequinWillSpawn : QVEvent<MannequinWillSpawn, MannequinCharacter*> {
  PARAMETERS(Character)
};
struct MannequinSpawned : QVEvent<MannequinSpawned, MannequinCharacter*> {
  PARAMETERS(Character)
};

}  // namespace Radez::QV::Mannequin
