#include "game/screens/party/popups/PartySkillEffectPopup.h"

#include "engine/ui/UiTweens.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/foundation/Extensions.h"
#include "game/screens/heroes/details/SkillDetailPopup.h"
#include "game/screens/heroes/lists/DragIcons.h"
#include "game/screens/party/model/PartyEditModel.h"
#include "game/screens/party/stage/ElementEffectPackage.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

using SkillParameter = PartySkillEffectParameterCellData::Parameter;

namespace {

constexpr Seconds skillGaugeDuration = 0.3s;

SkillParameter RoundedDown(const Battle::StatusParameter& stats, float score = 0) {
  const auto whole = [](float value) { return static_cast<int>(std::floor(value)); };
  return {whole(stats.Attack), whole(stats.Defence), whole(stats.Blast), whole(stats.Smash), stats.HP, score};
}

SkillParameter Together(const SkillParameter& own, const SkillParameter& given) {
  return {own.Attack + given.Attack, own.Defense + given.Defense, own.Blast + given.Blast, own.Smash + given.Smash, own.Hp + given.Hp};
}

}  // namespace

// --- A page ---

REGISTER(PartySkillRow)
REGISTER(PartySkillEffectParameterCellView)

void PartySkillRow::Show(const SkillParameter* parameter, std::string_view format) const {
  using P = SkillParameter;
  for (const auto& [label, stat] :
       {std::pair(attack, &P::Attack), {defense, &P::Defense}, {blast, &P::Blast}, {smash, &P::Smash}, {hp, &P::Hp}}) {
    label->SetText(parameter ? Engine::Format(format, parameter->*stat) : "");
    // What adds nothing steps back, so that the gains are found at a glance.
    label->SetColor(label->Color().WithAlpha(parameter && parameter->*stat != 0 ? 1 : 0.4f));
  }
}

void PartySkillEffectParameterCellView::SetData(const PartySkillEffectParameterCellData& data) {
  for (std::size_t row = 0; row < parameterViews.size(); ++row)
    parameterViews[row]->Show(row < data.PartySkillParameters.size() ? &data.PartySkillParameters[row] : nullptr, "+{0}");
  totalHeroParameter->Show(&data.TotalHeroParameter, "{0}");
  totalPlaySkillParameter->Show(&data.TotalPartySkillParameter, "(+{0})");
}

void PartySkillEffectParameterScrollerController::JumpTo(int page) { scroller->SnapTo(page, true); }

namespace Popup {

// --- Its numbers ---

PartySkillEffectInitializeData::PartySkillEffectInitializeData(const std::vector<Hero>& partyUserHeroes, Hero selectUserHero)
    : PopupInitializeBaseData("Hero", "PartySkillEffect"), SelectUserHero(std::move(selectUserHero)) {
  const std::vector<Battle::AdditionalEffectPtr> lineUp = EffectsOfLineUp(partyUserHeroes);
  for (std::size_t index = 0; index < lineUp.size(); ++index) {
    const Battle::AdditionalEffect& effect = *lineUp[index];
    PartyHeroEffect page{.UserHero = partyUserHeroes[index],
                         .TotalPartySkillParameter = RoundedDown(effect.PartySkillParameter()),
                         .TotalParameterScore = effect.PartySkillScoreRate()};
    page.TotalHeroParameter = Together(RoundedDown(effect.BaseParameter()), page.TotalPartySkillParameter);
    for (const Battle::AdditionalEffectPtr& member : lineUp) {
      const std::int32_t giver = member->BaseHeroSpec().CharacterID;
      page.PartySkillParameters.push_back(
          RoundedDown(effect.PersonalPartySkillParameters().at(giver), effect.GetPersonalParytSkillScore(giver)));
    }
    PartyHeroEffects.push_back(std::move(page));
  }
}

// --- The popup ---

REGISTER(PartySkillEffectPopup)

void PartySkillEffectPopup::Initialize(const PartySkillEffectInitializeData& data) {
  effects = data.PartyHeroEffects;
  InitializePartyHeroes();
  scrollerController.Initialize();
  scrollerController.Register(effects);
  const auto isSelected = [&](const auto& page) { return data.SelectUserHero && page.UserHero->Id == data.SelectUserHero->Id; };
  scrollerController.JumpTo(std::max(ExtensionMethods::IndexOf(effects, isSelected), 0));
  scrollerController.ChosenPage().Subscribe([this](int page) { Focus(page); }).AddTo(Disposables());
  WhenClicked(partySkillButton, [this] {
    constexpr int passiveSkills = 1;
    SkillDetailPopupInitializeData::Of(*selectedUserHero->HeroEvolution(), passiveSkills).Open();
  });
}

void PartySkillEffectPopup::InitializePartyHeroes() {
  for (std::size_t row = 0; row < heroInfos.size(); ++row) {
    const HeroInfo& info = heroInfos[row];
    info.icon->Host()->SetActive(false);
    info.name->SetText("");
    info.groove->SetActive(row < effects.size());
    if (row >= effects.size()) continue;
    const Models::UserHero& hero = *effects[row].UserHero;
    const std::uint8_t element = hero.Hero()->ElementType;
    info.name->SetText(hero.HeroEvolution()->DisplayName());
    info.name->SetColor(ElementEffectPackage::Instance()->TextColourOf(element));
    info.gauge->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::PartySkillElementGauges, element));
    AssetManagements::AssetBundleManager::Instance()
        .LoadAssetBundles({hero.IconAssetBundleName()})
        .Subscribe([icon = info.icon](const AssetManagements::AssetBundleReferenceDataPtr& bundle) {
          icon->SetTexture(bundle->GetObject<Engine::Texture>());
          icon->Host()->SetActive(!bundle->Exception());
        })
        .AddTo(Disposables());
  }
}

void PartySkillEffectPopup::Focus(int page) {
  const PartySkillEffectParameterCellData& shown = effects.at(page);
  selectedUserHero = shown.UserHero;
  Icons::IconInfo icon = IconOf(*selectedUserHero);
  icon.ValueType = Icons::Icon::ValueType::Level;
  icon.Value = std::to_string(selectedUserHero->Level);
  selectHeroIconView->Icon().SetupBasicParts(icon);
  selectHeroName->SetText(selectedUserHero->HeroEvolution()->DisplayName());

  gaugeRuns.Clear();
  for (int row = 0; row < std::ssize(heroInfos); ++row) {
    const float score = row < std::ssize(shown.PartySkillParameters) ? shown.PartySkillParameters[row].Score : 0;
    heroInfos[row].focusArrow->SetActive(row == page);
    FillTo(heroInfos[row].gauge, score, skillGaugeDuration).BoundTo(gaugeRuns);
  }
  FillTo(totalGauge, shown.TotalParameterScore, skillGaugeDuration).BoundTo(gaugeRuns);
}

}  // namespace Popup
}  // namespace Radez::QV::UI
