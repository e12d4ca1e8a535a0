#include "game/menus/inbox/UserRankUpPopup.h"

#include "engine/data/Localization.h"
#include "game/data/account/GlobalLimits.h"
#include "game/ui/media/UiSounds.h"

namespace Radez::QV::UI::Popup {

REGISTER(UserRankUpPopup)

using Engine::Localize;

namespace {
int MaxStamina(std::uint16_t rank) {
  using Models::RankParams;
  const auto row = RankParams::First<&RankParams::RankParam::Rank>(rank);
  return row ? row->MaxStamina : 0;
}
}  // namespace

void UserRankUpPopup::Initialize(const UserRankUpPopupInitializeData& data) {
  rank->SetText(std::to_string(data.AfterRank));
  const bool hasMoreStamina = MaxStamina(data.BeforeRank) < MaxStamina(data.AfterRank);
  description->SetText(Localize("Messages/StaminaRecoveryCompleted") + "<br>" + (hasMoreStamina ? Localize("Messages/MaxStaminaUp") : ""));
  rankUpEffect.Play();
}

void UserRankUpPopup::OnOpened() { Media::PlayBuiltin("SE_0037"); }

}  // namespace Radez::QV::UI::Popup
