/*
 * Presents rewards one after another, with a text that fits the reason. Initialize fills a queue
 * and the texts, the first OnOpened starts OnNext, and from then on each accepted press takes the
 * next reward from the queue or, when it is empty, closes the popup. The state in icon holds back
 * presses while a picture is changing. With two rewards, opening shows the first, one press the
 * second, and another press closes.
 */
#include "game/menus/inbox/ReapingRewardsPopup.h"

#include "engine/data/Localization.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI::Popup {

REGISTER(ReapingRewardsPopup)

using Engine::Localize;
using Present::PresentInfo;
using RewardType = ReapingRewardsPopup::RewardType;

namespace {

// Shared by the table and by RefreshText, which tells this caution apart from the others by
// comparing with it.
constexpr std::string_view restInBox = "Messages/RestInPresentBox";

RewardType TypeFor(Protocol::RewardReason reason) {
  using enum Protocol::RewardReason;
  switch (reason) {
    case StageFirstClear: return RewardType::LocationFirstClear;
    case AreaFirstClear: return RewardType::AreaFirstClear;
    case QuestAllMissionsClear: return RewardType::MissionComplete;
    case Mvp: return RewardType::Mvp;
    case TutorialClear: return RewardType::TutorialComplete;
    // Reasons without a case of their own are told as the first clear of a quest.
    default: return RewardType::QuestFirstClear;
  }
}

}  // namespace

ReapingRewardsPopupInitializeData::ReapingRewardsPopupInitializeData(Protocol::RewardReason reason, Present::PresentInfos presentInfos)
    : ReapingRewardsPopupInitializeData(TypeFor(reason), std::move(presentInfos)) {}

// What is said for each type, in their order. A new player's present has those of the template.
struct ReapingRewardsPopup::Words {
  // Says which category label of the popup belongs to the type. Null leaves the label and the
  // description as the template has them and shows the title instead.
  Ref<Engine::Label> CategoryText::*Place;
  std::string_view Title, Description, Caution;

  static const Words& Of(RewardType type) {
    using Text = CategoryText;
    constexpr std::string_view paid = restInBox, boxed = "Messages/SentToPresentBox";
    static constexpr Words all[] = {
        {&Text::quest, "Words/QuestClear", "Messages/RewardDescription_FirstQuestClear", paid},
        {&Text::quest, "Words/StageClear", "Messages/RewardDescription_FirstStageClear", paid},
        {&Text::quest, "Words/AreaClear", "Messages/RewardDescription_FirstAreaClear", paid},
        {&Text::mission, "Words/MissionClear", "Messages/RewardDescription_AllMissionComplete", paid},
        {&Text::mvp, "Words/MvpClear", "Messages/RewardDescription_MvpClear", paid},
        {nullptr, "", "", ""},
        {&Text::mission, "Words/TutorialClear", "Messages/RewardDescription_TutorialComplete", paid},
        {&Text::scenario, "Words/HeroScenarioClear", "Messages/RewardDescription_HeroScenarioClear", boxed},
        {&Text::awake, "Words/AwakePointGet", "Messages/RewardDescription_AwakePointGet", ""},
    };
    // The value of the type is the index, without a check: a new type needs its row in the same
    // position.
    return all[static_cast<std::size_t>(type)];
  }
};

void ReapingRewardsPopup::Initialize(const ReapingRewardsPopupInitializeData& data) {
  // A copy that OnNext uses up; the list of names below is filled from the untouched data.
  presentInfos.assign(data.PresentInfos.begin(), data.PresentInfos.end());
  RefreshText(data.RewardType, data.HasOverflow);
  RefreshRewardNames(data.PresentInfos);
  rewardIconView->Icon().ChangeVisible(false);
  WhenClicked(button, [this] { OnClickedBackButton(); });
}

void ReapingRewardsPopup::RefreshText(RewardType type, bool hasOverflow) {
  const Words& words = Words::Of(type);
  title->SetActive(!words.Place);
  if (words.Place) {
    const Ref<Engine::Label>& category = categoryText.*words.Place;
    category->Host()->SetActive(true);
    category->SetText(Localize(words.Title));
    description->SetText(Localize(words.Description));
  }
  // Asks the label itself and not the table, so a text from the template counts too. It therefore
  // has to come after the text is set.
  description->Host()->SetActive(!description->Text().empty());
  // The caution about the rest in the box needs an overflow, any other one that is not empty is
  // shown regardless. A cleared stage without overflow shows none, a hero scenario does.
  const bool isToldWhere = !words.Caution.empty() && (hasOverflow || words.Caution != restInBox);
  caution->SetText(isToldWhere ? Localize(words.Caution) : "");
  caution->Host()->SetActive(isToldWhere);
}

void ReapingRewardsPopup::RefreshRewardNames(const Present::PresentInfos& infos) {
  rows->SetActive(infos.size() > 1);  // a single one is told by its picture
  // Rows without a reward are hidden. Rewards beyond the last row are missing from this list but
  // still come up one by one from the queue.
  for (std::size_t i = 0; i < rewards.size(); ++i) {
    const Reward& row = rewards[i];
    row.root->SetActive(i < infos.size());
    if (i >= infos.size()) continue;
    row.name->SetText(infos[i].Name);
    row.amount->SetText(Localize("Words/Multiply_WithValue", infos[i].Amount));
  }
}

// It is told again when it comes back from behind another popup.
void ReapingRewardsPopup::OnOpened() {
  // Without this, coming back would call OnNext again and take a reward from the queue that nobody
  // asked for.
  if (std::exchange(hasBegun, true)) return;
  loopEffect.Play();
  OnNext();
}

void ReapingRewardsPopup::OnClickedBackButton() {
  // Also what the button calls. A press while the picture moves is dropped, so two runs of OnNext
  // do not overlap.
  if (icon == IconState::Shown && NowStatus() == StatusType::Opened) OnNext();
}

Routine ReapingRewardsPopup::OnNext() {
  if (presentInfos.empty()) {
    CloseWhenOpened();
    co_return;
  }
  Media::PlayBuiltin("SE_0019");
  // Copied before pop_front destroys the element, and needed until after the wait below.
  const PresentInfo next = presentInfos.front();
  presentInfos.pop_front();
  // The state changes before the first wait, so presses are held back from here on. The first
  // reward has no earlier picture to wait for and skips the tween.
  if (std::exchange(icon, IconState::Moving) == IconState::Shown) co_await Engine::Ended(iconTweenGroup->PlayInwardTweens(true));
  RefreshGetReward(next);
  acquisitionEffect.Play();
  co_await Engine::Ended(iconTweenGroup->PlayInwardTweens());
  icon = IconState::Shown;
}

// Taken by value, as the number is removed from the icon here; the label beside it tells the
// amount.
void ReapingRewardsPopup::RefreshGetReward(PresentInfo info) {
  getRewardName->SetText(info.Name);
  getRewardAmount->SetText(Localize("Words/Multiply_WithValue", info.Amount));
  info.IconInfo.ValueType = Icons::Icon::ValueType::None;
  rewardIconView->Icon().SetupBasicParts(info.IconInfo);
}

}  // namespace Radez::QV::UI::Popup
