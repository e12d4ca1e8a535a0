#pragma once
// The picture of a thing: a hero, a weapon, an item, with what belongs to it around. Lists, popups and screens place a copy of
// templates/ui/Icon and say what it shows:
//
//   icon->Icon().SetupBasicParts(IconOf(evolution));  // of RowIcons.h, for each kind of row
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/foundation/EngineNames.h"
#include "game/ui/icons/IconInfo.h"

namespace Radez::QV::UI::Icons {

class Icon : public IconTypes {
public:
  enum class BasicPartsType : std::uint8_t { Icon, Frame, Background, MarkBackground, MarkIcon, Rarity, Value };

  // Any of them may be missing.
  struct BasicParts {
    FIELDS(BasicParts, (Ref<Engine::Image>, background), (Ref<Engine::RawImage>, icon), (Ref<Engine::Image>, frame),
           (Ref<Engine::Image>, markBackground), (Ref<Engine::Image>, markIcon), (Ref<Engine::Label>, rarity), (Ref<Engine::Label>, value))

    Ref<Engine::Graphic> Part(BasicPartsType type) const;
    void ChangeVisible(BasicPartsType type, bool isVisible) const;
    void ChangeColor(BasicPartsType type, const Colour& colour) const;
  };

private:
  FIELDS(Icon, (BasicParts, basicParts))

public:
  void SetupBasicParts(const IconInfo& iconInfo);
  // All parts together, whatever they show; the next set-up decides anew.
  void ChangeVisible(bool isVisible);
  // Greys it out, or brings it back with white.
  void ChangeColor(const Colour& colour);
  bool IsEnable() const { return static_cast<bool>(basicParts.icon); }  // it has a place for a picture

  const IconInfo& Shown() const { return shown; }
  const BasicParts& Parts() const { return basicParts; }

private:
  struct Decoration;
  void Refresh(BasicPartsType type, const Decoration& decoration) const;
  void RefreshValue() const;
  void RefreshRarity() const;
  void ApplyIcon();
  void ShowPicture(const Ref<Engine::Texture>& picture) const;

  IconInfo shown;
  bool isVisibleMode = true;  // a picture that comes while it is hidden waits
  SubscriptionSlot loading;   // follows what comes into memory
};

class IconView : public Engine::Component {
  FIELDS(IconView, (Icons::Icon, icon))

public:
  Icons::Icon& Icon() { return icon; }
};

}  // namespace Radez::QV::UI::Icons
