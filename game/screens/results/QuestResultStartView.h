#pragma once
#include "engine/maths/Curve.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/screens/results/QuestResultView.h"

namespace Radez::QV::UI {

// The frame of the whole result: it draws itself around the winner, and the quest's name comes in. It cannot be hurried.
class QuestResultStartView : public QuestResultView {
public:
  class CutinGroup : public QuestResultSubView {
  public:
    struct FrameInfo {
      FIELDS(FrameInfo, (Ref<Engine::Image>, image), (Seconds, duration, 0.3), (Seconds, delay), (std::optional<Engine::Curve>, easeCurve))

      Engine::Tween Play() const;
    };

  private:
    FIELDS(CutinGroup, (FrameInfo, background), (FrameInfo, headerFrame), (FrameInfo, footerFrame), (FrameInfo, questNameFrame),
           (Ref<Engine::Label>, questName), (Ref<Engine::TweenAnimation>, questNameTween), (Ref<Engine::TweenAnimation>, tapScreenTween))

  public:
    void Setup(const std::string& name) const;

  protected:
    Routine WaitForPlaying() override;

  private:
    std::array<const FrameInfo*, 4> Frames() const { return {&background, &headerFrame, &footerFrame, &questNameFrame}; }
  };

private:
  FIELDS(QuestResultStartView, (CutinGroup, cutinGroup))

public:
  bool Setup(const ResultPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI
