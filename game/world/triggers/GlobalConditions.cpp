/*
 * Listens on the scene's broker for news of the whole battle and turns it into signals with words
 * that a banner can quote. The conditions that listen do so through Listen: a reader returns the
 * words, which are stored before the signal goes on, or nullopt, which swallows the message. The
 * readers thus both filter and name, and an empty list of words is still a signal.
 */
#include "game/world/triggers/GlobalConditions.h"

#include "engine/ui/RichText.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/skills/ActiveSkill.h"
#include "game/battle/status/ActorStatus.h"
#include "game/data/battle/BattleRecords.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

REGISTER(AnyBossSpawned)
REGISTER(AnyEnemyGroupTriggered)
REGISTER(AnyEnemyGroupCleared)
REGISTER(AnyWallInactivated)
REGISTER(AnySkillUsed)
REGISTER(AnySkillInterrupted)
REGISTER(AnyUserContinued)
REGISTER(AnyUserPartyAllDead)
REGISTER(AnyUserPinch)
REGISTER(AnyUserDisconnected)

namespace {

using Words = std::vector<std::string>;
// These are positions, not masks, for Admit shifts the toast type right by them: a type of 3 asks
// for both toasts, a type of 2 only for the interrupted one.
constexpr int toastWhenUsed = 0, toastWhenInterrupted = 1;  // bits of a skill's toast type

bool IsCoop() { return Battle::BattleManager::Mode() == Battle::BattleMode::Coop; }

// What he calls himself is no markup.
std::optional<Words> NameOfOther(const Models::Battle::User* user) {
  const auto& quest = Battle::BattleManager::QuestData();
  // Nullopt here also swallows the signal, so the player's own news never raises a banner for
  // himself. The account is compared last because that needs both the user and the quest.
  if (!IsCoop() || !user || !quest || quest->IsMyAccount(user->AccoutIDBytes())) return std::nullopt;
  return Words{Engine::RichText::Escape(user->Name)};
}

}  // namespace

Observable<Unit> AnyBossSpawned::InitializeCondition(const Owner&) {
  // Both words are given even when one is empty, so {0} and {1} keep their places.
  return Listen<Events::Maps::AnyBossSpawnedEvent>([](const auto& group) { return Words{group.BossName(), group.BrokensName()}; });
}

Observable<Unit> AnyEnemyGroupTriggered::InitializeCondition(const Owner&) {
  return Listen<Events::Maps::AnyEnemyGroupTriggeredEvent>([](const auto& group) { return Words{group.KeyName(), group.BrokensName()}; });
}

Observable<Unit> AnyEnemyGroupCleared::InitializeCondition(const Owner&) {
  return Listen<Events::Maps::AnyEnemyGroupClearedEvent>([](const auto& group) { return Words{group.KeyName(), group.BrokensName()}; });
}

Observable<Unit> AnyWallInactivated::InitializeCondition(const Owner&) {
  // An empty list and not nullopt: there is nothing to quote, yet it must signal.
  return Listen<Events::Maps::AnyWallInactivatedEvent>([](const auto&) { return Words{}; });
}

// --- Skills ---

SkillCondition::Params SkillCondition::Admit(const Battle::ActiveSkill& skill, int toastBit, std::int32_t timesPerSkill) {
  // Tested before the count, so a use that asks for no toast takes nothing from the skill's share.
  if (!IsCoop() || (skill.ToastType >> toastBit & 1) == 0) return std::nullopt;
  // The old count is compared and then raised. With a limit of 1 a skill's first use finds 0 and
  // passes, and its second finds 1 and is refused, while another skill has its own count. Below 1
  // the counter is not touched at all.
  if (timesPerSkill >= 1 && timesBySkill[skill.SkillId]++ >= timesPerSkill) return std::nullopt;
  return Words{skill.SkillName};
}

Observable<Unit> AnySkillUsed::InitializeCondition(const Owner&) {
  return Listen<Events::Maps::AnySkillUsedEvent>([this](const auto& used) { return Admit(*used.Skill(), toastWhenUsed, TimesPerSkill); });
}

Observable<Unit> AnySkillInterrupted::InitializeCondition(const Owner&) {
  return Listen<Events::Maps::AnySkillInterruptedEvent>(
      [this](const auto& stopped) { return Admit(*stopped.Skill(), toastWhenInterrupted, TimesPerSkill); });
}

// --- Players ---

Observable<Unit> AnyUserContinued::InitializeCondition(const Owner&) {
  return Listen<Events::Maps::AnyUserContinuedEvent>([](const auto& news) { return NameOfOther(news.User()); });
}

Observable<Unit> AnyUserPartyAllDead::InitializeCondition(const Owner&) {
  return Listen<Events::Maps::AnyUserPartyAllDeadEvent>([](const auto& news) { return NameOfOther(news.User()); });
}

Observable<Unit> AnyUserPinch::InitializeCondition(const Owner&) {
  return Listen<Events::Maps::AnyUserPinchEvent>([this](const Events::Maps::AnyUserPinchEvent& pinch) {
    // Only the crossing counts. At a rate of 0.2 a fall from 0.35 to 0.15 signals, but a further
    // one to 0.1 does not, as the previous rate was no longer above. Landing exactly on the rate
    // counts as fallen.
    const bool hasJustFallen = pinch.PreviousHPRate() > HPRate && pinch.Member()->Status()->HPRate() <= HPRate;
    return hasJustFallen ? NameOfOther(pinch.User()) : std::nullopt;
  });
}

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
