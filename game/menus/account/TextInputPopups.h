#pragma once
// Where the player writes what others will read: his name at first, and later his name or his comment.
#include "engine/ui/controls/TextField.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

// Lets through what the font can draw, and no markup.
void AdmitOnlyPlainLetters(Engine::TextField& input);

// The first run's talk waits for this one. It closes only with a name that the server has agreed to.
class UserContractPopup : public PopupOf<PopupInitializeBaseData> {
  FIELDS(UserContractPopup, (Ref<Engine::TextField>, userNameInput), (Ref<Engine::Button>, termsOfServiceButton),
         (Ref<Engine::Button>, decisionButton), (std::string, defaultUserNames))  // a term: names between commas

protected:
  void Initialize(const PopupInitializeBaseData& data) override;
  void OnClickedBackButton() override;
  void OnClosed() override;

private:
  Routine OnClickedDecisionButton();

  std::string confirmedName;
};

struct TextInputPopupInitializeData : PopupInitializeBaseData {
  enum class InputType : std::uint8_t { UserName = 1, UserComment };
  static constexpr int UserNameCharacterLimit = 8, UserCommentCharacterLimit = 20;

  TextInputPopupInitializeData(std::string label, std::string defaultText, InputType type)
      : PopupInitializeBaseData("TextInput", std::move(label)), DefaultText(std::move(defaultText)), SelectInputType(type) {}
  static TextInputPopupInitializeData UserNameEditPopup(std::string name) { return {"UserNameEdit", std::move(name), InputType::UserName}; }
  static TextInputPopupInitializeData UserCommentEditPopup(std::string comment) {
    return {"UserCommentEdit", std::move(comment), InputType::UserComment};
  }

  int CharacterLimit() const { return SelectInputType == InputType::UserName ? UserNameCharacterLimit : UserCommentCharacterLimit; }

  std::string DefaultText;
  InputType SelectInputType;
};

class TextInputPopup : public PopupOf<TextInputPopupInitializeData> {
  FIELDS(TextInputPopup, (Ref<Engine::TextField>, inputField), (Ref<Engine::Button>, decisionButton))

protected:
  void Initialize(const TextInputPopupInitializeData& data) override;

private:
  Routine Send(Data::InputType type);
};

}  // namespace Radez::QV::UI::Popup
