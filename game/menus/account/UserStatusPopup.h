/*
 * A popup that shows one user's profile texts, the leader's battle numbers and the leader's model,
 * each filled by a refresh of its own.
 */
#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/battle/display/Fwd.h"
#include "game/data/Fwd.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// The player as others see him: his name, comment and rank, and his party's leader in person.
class UserStatusPopup : public PopupOf<PopupInitializeBaseData> {
  using Text = Ref<Engine::Label>;
  FIELDS(UserStatusPopup, (Ref<Engine::RawImage>, heroModelView), (Text, userName), (Text, userComment), (Text, userRank),
         (Text, nextRankExp), (Text, userId), (Text, attack), (Text, defense), (Text, blast), (Text, smash), (Text, hp),
         (Ref<Engine::Image>, rankExpGauge), (Ref<Engine::Button>, userNameInputButton), (Ref<Engine::Button>, userCommentInputButton))

protected:
  void Initialize(const PopupInitializeBaseData& data) override;
  void OnClosed() override;

private:
  void RefreshUserInfo() const;
  void RefreshHeroStatus(const Models::UserPartyHero& leader) const;
  // A coroutine that may still be waiting when its caller has moved on. The row pointer comes by
  // value, so the copy in its frame lasts until the model is shown, where a reference could
  // dangle.
  Routine RefreshHeroModel(Models::RowPtr<Models::UserPartyHero> leader);

  Mannequin::MannequinCharacterPtr mannequinCharacter;
};

}  // namespace Radez::QV::UI::Popup
