#pragma once
// A new player's way into the game: opening, first battle, title, talk with a name, first draw, account, first quests. What must outlast a
// restart on it stands in the settings.
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Tutorial {

// How far the player has come.
class TutorialProgress {
public:
  enum class ProgressType : std::uint8_t {
    Openeing,  // sees the opening, or will
    Title,
    Gacha,
    Quest,  // has an account
    Completed,
  };

  TutorialProgress();

  ProgressType NowProgress() const { return nowProgress; }
  void SetNowProgress(ProgressType value) { nowProgress = value; }
  void Refresh(ProgressType value);  // and keeps it

private:
  ProgressType nowProgress;
};

class TutorialManager {
public:
  using ProgressType = TutorialProgress::ProgressType;
  static constexpr std::uint32_t TutorialStoryCode = 10000003;

  static TutorialManager& Instance();

  void Initialize();                        // once, by the boot
  void ChangeProgress(ProgressType value);  // nothing once the tutorial is completed

  void RegisterUserName(std::string_view name);  // kept until the account is made of it

  bool CanOpenTitleScene() const;
  bool IsFinishedOpening() const;
  bool IsFinishedUserNameRegister() const;
  bool IsFinishedGacha() const;

  // Sends the name and the first draw when it is subscribed, once each time. One value when the answer is there.
  Observable<Unit> CreateUser() const;

private:
  void ValidateProgress();

  TutorialProgress progress;
  bool isInitialized = false;
};

}  // namespace Radez::QV::Tutorial
