/*
 * Fills the detail pages of one hero: his status, and the weapon and accessory that he carries.
 * OwnedOf brings the player's own hero and a party member to one form, while another player's hero
 * is read from his battle record. Both ways end in the same plain status data, so the views need
 * not know whose hero it is. The controller shares one model between the pages, and a cell shows
 * the subview that its page asks for. Taps on the skill buttons open the skill popup at the
 * matching tab.
 */
#include "game/screens/heroes/details/DetailPages.h"

#include "engine/data/Localization.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/screens/heroes/details/SkillDetailPopup.h"
#include "game/screens/heroes/lists/DragIcons.h"
#include "game/ui/icons/SpriteSheetUtility.h"

namespace Radez::QV::UI {

REGISTER(DetailHeroSubView)
REGISTER(DetailEquipSubView)
REGISTER(HeroDetailCellView)

namespace {

using HeroStatusData = DetailHeroSubView::HeroStatusData;
using SkillsData = Popup::SkillDetailPopupInitializeData;

constexpr std::uint32_t personalIdOfPlayer = 1;

// Only the weapon adds to the stats here. The accessory is not counted, and without a weapon its
// share is 0.
HeroStatusData StatusOf(const UserDataDetail& own) {
  const Models::UserHero& hero = *own.UserHero;
  const auto stage = hero.HeroEvolution();
  const auto partsOf = [&](Models::Stat stat) {
    return DetailHeroSubView::Parameter{.DefaultValue = stage->StatOnLevel(stat, hero.Level),
                                        .AwakenValue = stage->StatOnAwakening(stat, hero.AwakeningLevel),
                                        .WeaponValue = own.Weapon ? own.Weapon->StatOf(stat) : 0,
                                        .TownValue = hero.TownBuffOf(stat)};
  };
  using enum Models::Stat;
  // The values are handed over by position, so attack, defence, blast, smash and HP have to stay
  // in this order, in both versions of StatusOf.
  return {stage,           hero.IconAssetBundleName(), stage->DisplayName(), hero.Level,     hero.AwakeningLevel,
          partsOf(Attack), partsOf(Defense),           partsOf(Blast),       partsOf(Smash), partsOf(HP)};
}

HeroStatusData StatusOf(const BattleDetail& other) {
  using Status = Models::Battle::Status;
  const Models::Battle::Hero& hero = other.Hero;
  const auto stage = hero.HeroEvolution();
  // Picks the same stat out of the three recorded statuses. The record gives no town bonus, and
  // the empty value is what later hides the town part of the page.
  const auto partsOf = [&](std::int32_t Status::*stat) {
    return DetailHeroSubView::Parameter{hero.NormalStatus.*stat, hero.AwakeningStatus.*stat, hero.Weapon.EquipStatus.*stat, std::nullopt};
  };
  // The hero that stands for the player goes by the name of the record's user; the others keep the
  // name of their stage.
  const std::string name = stage->Hero()->HeroPersonalId == personalIdOfPlayer ? other.UserName : stage->Name;
  return {stage,
          hero.IconAssetBundleName(),
          name,
          hero.Level,
          hero.AwakeningLevel,
          partsOf(&Status::Attack),
          partsOf(&Status::Defense),
          partsOf(&Status::Blast),
          partsOf(&Status::Smash),
          partsOf(&Status::Hp)};
}

// Those that can be used, then those that are always at work.
SkillsData::DisplaySkills SkillsOfPiece(const DetailEquipSubView::Piece& piece, std::string tabName) {
  // A piece with one active skill out of one and two passive skills out of three gives three
  // skills and a maximum of 4. Without a stage the list keeps its tab name and stays empty.
  SkillsData::DisplaySkills list{.TabName = std::move(tabName)};
  if (!piece.Stage) return list;
  for (const Protocol::SkillType type : {Protocol::SkillType::Active, Protocol::SkillType::Passive}) {
    list.MaxSkillCount += piece.Stage->GetMaxSkillCount(type);
    for (const auto skill : piece.Stage->GetSkills(type)) list.Skills.Add(skill);
  }
  return list;
}

// 0 for a tap on the left tab's button, 1 for the other.
Observable<int> TabAskedFor(const Ref<Engine::Button>& left, const Ref<Engine::Button>& right) {
  return Merge(left->OnClick().Select([] { return 0; }), right->OnClick().Select([] { return 1; }));
}

}  // namespace

// Only a battle hero gives nothing, and the callers rely on it: on an empty result they take
// BattleDetail with std::get. A further kind in the variant would make that throw, unless it is
// handled here.
std::optional<UserDataDetail> OwnedOf(const DetailModel& model) {
  if (const auto* own = std::get_if<UserDataDetail>(&model)) return *own;
  const auto* member = std::get_if<PartyDetail>(&model);
  if (!member) return std::nullopt;
  const auto pieceOf = [](const Models::RowPtr<Models::UserPartyHeroEquip>& carried) { return carried ? carried->UserEquip() : nullptr; };
  return UserDataDetail{member->UserPartyHero->UserHero(), pieceOf(member->Weapon), pieceOf(member->Accessory)};
}

// --- The hero's page ---

HeroStatusData HeroStatusData::Of(const DetailModel& model) {
  const std::optional<UserDataDetail> own = OwnedOf(model);
  return own ? StatusOf(*own) : StatusOf(std::get<BattleDetail>(model));
}

void DetailHeroSubView::ParameterView::SetData(const Parameter& parameter) const {
  defaultValue->SetText(std::to_string(parameter.DefaultValue));
  awakenValue->SetText(Engine::Format("+ {0}", parameter.AwakenValue));
  weaponValue->SetText(Engine::Format("+ {0}", parameter.WeaponValue));
  // The optional is tested and not its number: a bonus of 0 reads "+ 0", while a missing one
  // leaves the label blank.
  townValue->SetText(parameter.TownValue ? Engine::Format("+ {0}", *parameter.TownValue) : "");
  sumValue->SetText(std::to_string(parameter.SumValue()));
}

void DetailHeroSubView::SetData(const DetailModel& model) {
  const HeroStatusData data = HeroStatusData::Of(model);
  const auto stage = data.Stage;
  const auto hero = stage->Hero();
  iconView->Icon().SetupBasicParts(
      Icons::IconInfo::OutgameHeroIconInfo(data.IconName, hero->ElementType, hero->JobType, stage->Rarity(), hero->MaxRarity()));
  characterName->SetText(data.Name);
  rarity->SetText(SpriteSheetUtility::RaritySpriteText(stage->Rarity(), hero->MaxRarity()));
  sex->SetText(hero->SexName());
  bodySize->SetText(Engine::Localize("Words/HeroSize", hero->CharacterSizeName()));
  parameterType->SetText(hero->ParameterTypeName());
  level->SetText(std::to_string(data.Level));
  awake->SetText(std::to_string(data.Awake));
  activeSkillCount->SetText(
      SpriteSheetUtility::ActiveSkillSpriteText(static_cast<int>(stage->GetActiveSkills().size()), stage->MaxActiveSkillCount()));
  passiveSkillCount->SetText(
      SpriteSheetUtility::PassiveSkillSpriteText(static_cast<int>(stage->GetPassiveSkills().size()), stage->MaxPassiveSkillCount()));

  // Attack answers for all five stats, as their parts come from the same lambda.
  townRoot->SetActive(data.Attack.TownValue.has_value());
  attackView.SetData(data.Attack);
  defenseView.SetData(data.Defense);
  hpView.SetData(data.Hp);
  blastView.SetData(data.Blast);
  smashView.SetData(data.Smash);
  TabAskedFor(activeSkillButton, passiveSkillButton).Subscribe([stage](int tab) { SkillsData::Of(*stage, tab).Open(); }).AddTo(skillTaps);
}

// --- The page of what he carries ---

DetailEquipSubView::EquipStatusData DetailEquipSubView::EquipStatusData::Of(const DetailModel& model) {
  const auto pieceOf = [](const auto& equip) { return Piece{equip.EquipEvolution(), equip.Level, equip.AwakeningLevel}; };
  if (const std::optional<UserDataDetail> own = OwnedOf(model))
    return {own->Weapon ? pieceOf(*own->Weapon) : Piece(), own->Accessory ? pieceOf(*own->Accessory) : Piece()};

  const Models::Battle::Hero& hero = std::get<BattleDetail>(model).Hero;
  Piece weapon = pieceOf(hero.Weapon);
  // In a battle's records it stands for empty hands.
  if (weapon.Stage && Models::EquipEvolutions::IsDefaultWeapon(weapon.Stage->Id, weapon.Stage->Equip()->EquipType)) weapon = {};
  // A record may list several accessories, but the page has room for the first only.
  return {weapon, hero.Accessories.empty() ? Piece() : pieceOf(hero.Accessories.front())};
}

void DetailEquipSubView::EquipParameterView::SetData(const Piece& piece) const {
  root->SetActive(static_cast<bool>(piece.Stage));
  // Everything below reads the stage. An empty slot just hides the view and leaves the old texts
  // in it.
  if (!piece.Stage) return;
  const auto kind = piece.Stage->Equip();
  iconView->Icon().SetupBasicParts(IconOf(*piece.Stage));
  equipName->SetText(piece.Stage->Name);
  rarity->SetText(SpriteSheetUtility::RaritySpriteText(piece.Stage->Rarity(), kind->MaxRarity()));
  levelRoot->SetActive(kind->IsWeapon());
  level->SetText(std::to_string(piece.Level));
  awake->SetText(std::to_string(piece.Awake));
  // Only the counts are used here, so the tab needs no name.
  const SkillsData::DisplaySkills skills = SkillsOfPiece(piece, "");
  skillButton->Host()->SetActive(!skills.Skills.empty());
  skillCount->SetText(SpriteSheetUtility::EquipSkillSpriteText(static_cast<int>(skills.Skills.size()), skills.MaxSkillCount));
}

void DetailEquipSubView::SetData(const DetailModel& model) {
  const EquipStatusData data = EquipStatusData::Of(model);
  weaponView.SetData(data.Weapon);
  accessoryView.SetData(data.Accessory);
  // The lists are built anew at the tap, from a copy of data that outlives this call. The popup
  // gets both weapon and accessory whichever button was tapped; the number only tells which tab
  // was asked for.
  TabAskedFor(weaponView.skillButton, accessoryView.skillButton)
      .Subscribe([data](int tab) {
        SkillsData(tab, false, SkillsOfPiece(data.Weapon, Engine::Localize("Words/Weapon")),
                   SkillsOfPiece(data.Accessory, Engine::Localize("Words/Accessory")))
            .Open();
      })
      .AddTo(skillTaps);
}

// --- Both ---

void HeroDetailCellView::SetData(const HeroDetailCellData& page) const {
  const bool isOfHero = page.Type == HeroDetailCellData::DetailType::Character;
  // Both are set each time, as a cell that showed one page may be filled with the other.
  heroStatusView->Host()->SetActive(isOfHero);
  equipStatusView->Host()->SetActive(!isOfHero);
  if (isOfHero)
    heroStatusView->SetData(*page.Model);
  else
    equipStatusView->SetData(*page.Model);
}

void HeroDetailScrollerController::Show(DetailModel model, bool hasEquipPage) {
  // The pages own the model together, so it lives on after this call without a copy for each.
  const auto shared = std::make_shared<const DetailModel>(std::move(model));
  std::vector<HeroDetailCellData> pages{{HeroDetailCellData::DetailType::Character, shared}};
  if (hasEquipPage) pages.push_back({HeroDetailCellData::DetailType::Equip, shared});
  Initialize();
  Register(std::move(pages));
}

// Reads the names through the same conversions as the pages, so a default weapon from a battle
// record, which is not shown, is not asked for either. The result holds one to three names, with
// the hero's first.
std::vector<std::string> HeroDetailScrollerController::IconNames(const DetailModel& model) {
  std::vector<std::string> names{HeroStatusData::Of(model).IconName};
  const auto carried = DetailEquipSubView::EquipStatusData::Of(model);
  for (const auto& stage : {carried.Weapon.Stage, carried.Accessory.Stage})
    if (stage) names.push_back(stage->IconAssetBundleName());
  return names;
}

}  // namespace Radez::QV::UI
