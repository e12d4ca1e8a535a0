/*
 * Fills the view of another player from his record: name, leader icon, relation mark and, where
 * the cell has labels for them, comment, available time and last login. Initialize sets it all,
 * and RefreshFollowType can be called alone when just the relation has changed.
 */
#include "game/menus/friends/OtherUserView.h"

#include "engine/data/Localization.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/foundation/time/Times.h"
#include "game/ui/icons/RowIcons.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

Icons::IconInfo OtherUserView::LeaderIconOf(const Models::Battle::User& user) {
  Icons::IconInfo icon = Icons::IconOf(*user.LeaderHero().HeroEvolution());
  icon.ValueType = Icons::Icon::ValueType::Level;
  icon.Value = std::to_string(user.LeaderHero().Level);
  return icon;
}

void OtherUserView::Initialize(const Models::Battle::User& user) const {
  userName->SetText(user.Name);
  // A missing comment is written as empty text, which wipes what a reused cell showed before.
  if (comment) comment->SetText(user.Comment.value_or(""));
  if (availableTime) availableTime->SetText(Engine::Localize("Words/Second", user.AvailableTime));
  if (lastLogin) lastLogin->SetText(LastLoginText::Convert(user.LastLoginedAt()));
  heroIconView->Icon().SetupBasicParts(LeaderIconOf(user));
  RefreshFollowType(user.FollowType);
}

void OtherUserView::RefreshFollowType(std::uint8_t relation) const {
  using enum Protocol::Battle::FollowType;
  // These two relations have no mark, so the image is switched off and no sprite is looked up.
  const bool areStrangers = Models::IsMember(relation, NotFollow) || Models::IsMember(relation, CantFollow);
  followType->SetEnabled(!areStrangers);
  if (!areStrangers) followType->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::FollowType, relation));
}

std::string LastLoginText::Convert(Engine::DateTime lastLoginedAt) {
  using namespace std::chrono;
  // Future is negated to give the time gone by, cut to whole minutes. The largest unit is tested
  // first: 1500 minutes give 1 day, 90 give 1 hour.
  const auto away = duration_cast<minutes>(-TimeManagements::Times::Future(lastLoginedAt));
  if (away >= days(1)) return Engine::Localize("Words/DaysAgo", duration_cast<days>(away).count());
  if (away >= hours(1)) return Engine::Localize("Words/HoursAgo", duration_cast<hours>(away).count());
  // At 5 minutes he still counts as logged in, at 6 the minutes are shown. A login time slightly
  // ahead of the clock gives a negative span and lands in the first case too.
  return away <= loggingInTime ? Engine::Localize("Words/LoggingIn") : Engine::Localize("Words/MinutesAgo", away.count());
}

}  // namespace Radez::QV::UI
