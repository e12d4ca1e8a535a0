/*
 * Counts up the gold and mana of a battle, then uncovers its drops slot by slot. The counters lead
 * on by themselves, while the drops wait for a tap. Each slot keeps its own isOpened, and the drop
 * step waits until all of them are set, so every path through a slot has to reach ShowOpened. A
 * skip makes both steps jump to their final state.
 */
#include "game/screens/results/QuestResultRewardView.h"

#include "engine/data/Localization.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

REGISTER(DropRewardView)
REGISTER(QuestResultRewardView)

// --- One slot ---

void DropRewardView::Initialize(int slotIndex, const std::optional<Present::PresentInfo>& present, std::uint8_t displayType) {
  using Display = Protocol::QuestsCompleteResponse::RoundRewardDisplayType;
  index = slotIndex;
  Host()->SetActive(present.has_value());
  // An empty slot counts as opened, or the drop step would wait for it until a skip.
  if (!present) return ShowOpened();

  Icons::IconInfo icon = Icons::IconInfo::SimpleIconInfo(present->IconInfo.AssetBundleName);
  icon.ValueType = Icons::Icon::ValueType::Amount;
  icon.Value = std::to_string(present->Amount);
  rewardIconView->Icon().SetupBasicParts(icon);

  const bool isForHeadcount = Models::IsMember(displayType, Display::HeadcountBonus);
  rewardTypeRoot->SetActive(isForHeadcount || Models::IsMember(displayType, Display::RoomMasterBonus));
  rewardType->SetText(Engine::Localize(isForHeadcount ? "Words/HeadcountBonus" : "Words/RoomMasterReward"));
  if (Protocol::QuestsCompleteResponse::IsDefaultOpenReward(displayType)) return ShowOpened();
  dropRarityIcon->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::DropRarityIcons, displayType));
  iconRoot->SetAlpha(0);
}

void DropRewardView::OpenReward(bool isSkip) {
  if (isOpened.Value()) return;
  // Stops a running Uncover with its fades, which are bound to the same subscriptions and would
  // otherwise go on after ShowOpened.
  uncovering.Clear();
  if (isSkip)
    ShowOpened();
  else
    Uncover().AddTo(uncovering);
}

// The light comes a moment before the thing.
Routine DropRewardView::Uncover() {
  constexpr Seconds turn = 0.3s, fade = 0.1s;
  // Slot 0 waits 0.2 seconds and slot 2 waits 3 * 0.3 - 0.1 = 0.8; after the further delay of 0.1
  // their things begin to appear at 0.3 and 0.9, one turn per slot.
  co_await Engine::Wait{(index + 1) * turn - fade};
  openEffect.Play();
  Engine::FadeTo(Ref<Engine::Graphic>(dropRarityIcon), 0, fade).Delay(fade).BoundTo(uncovering);
  const Engine::Tween appearing = Engine::FadeTo(iconRoot, 1, fade).Delay(fade).BoundTo(uncovering);
  co_await appearing;
  ShowOpened();
}

void DropRewardView::ShowOpened() {
  dropRarityIcon->SetEnabled(false);
  iconRoot->SetAlpha(1);
  isOpened.Set(true);
}

// --- The view ---

bool QuestResultRewardView::Setup(const ResultPopupInitializeData& data) {
  if (IsStory(data)) return false;
  dropResourceGroup.Setup(data.Response.Payload.Gold, data.Response.Payload.Mana);
  dropRewardGroup.Setup(data.Response.Payload.RoundQuestRewards);
  AddSubView(dropResourceGroup, Afterwards::GoOn);
  AddSubView(dropRewardGroup, Afterwards::WaitForTap);
  return true;
}

void QuestResultRewardView::DropResourceGroup::Setup(std::uint32_t earnedGold, std::uint32_t earnedMana) {
  goldValue = earnedGold;
  manaValue = earnedMana;
  for (const SwingableNumberText* number : {&gold, &mana}) number->DisplayText()->SetText("0");
  gold.RegisterValueChangeSE("SE_0018");
}

Routine QuestResultRewardView::DropResourceGroup::WaitForPlaying() {
  co_await MoveIn();
  gold.ExecuteTween(goldValue, {.isPlaySE = true});
  mana.ExecuteTween(manaValue, {});
  co_await UntilOrSkipped([this] { return gold.IsComplete() && mana.IsComplete(); });
  // Needed after a skip, when the counters may still be running.
  gold.ForceComplete();
  mana.ForceComplete();
}

void QuestResultRewardView::DropRewardGroup::Setup(std::vector<Protocol::RoundQuestRewardViewModelData> roundRewards) {
  // Rewards that are open from the start move to the front, and both parts keep their order, so
  // the hidden ones open in the order received.
  std::ranges::stable_partition(roundRewards, Protocol::QuestsCompleteResponse::IsDefaultOpenReward,
                                &Protocol::RoundQuestRewardViewModelData::DisplayType);
  // Has to be asked before resize, which fills the list up to the number of slots.
  emptyCaution->SetActive(roundRewards.empty());
  rewards = root->GetComponentsInChildren<DropRewardView>(true);
  // With 3 rewards and 8 slots, 5 default entries are added; with 10 rewards the last 2 are cut
  // off.
  roundRewards.resize(rewards.size());
  for (std::size_t i = 0; i < rewards.size(); ++i) {
    const auto& [displayType, reward] = roundRewards[i];
    rewards[i]->Initialize(static_cast<int>(i),
                           Present::PresentInfoGenerator::Generate(reward.PresentType, reward.PresentId, reward.Amount), displayType);
  }
}

Routine QuestResultRewardView::DropRewardGroup::WaitForPlaying() {
  co_await MoveIn();
  // All are started together; the delay in Uncover, taken from the slot's index, puts them in
  // turn.
  for (const Ref<DropRewardView>& slot : rewards) slot->OpenReward(false);
  co_await UntilOrSkipped([this] { return std::ranges::all_of(rewards, [](const auto& slot) { return slot->IsOpened().Value(); }); });
  // Slots that are open return at once, so this matters only after a skip.
  for (const Ref<DropRewardView>& slot : rewards) slot->OpenReward(true);
}

}  // namespace Radez::QV::UI
