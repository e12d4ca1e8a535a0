/*
 * Handles where the lobby's camera stands apart from how it sways: offsets start from a stored
 * position, while the sway is an animator state chosen by bone type for heroes and shared by
 * weapons. The banners carry one gacha each, and their scroller translates between gachas and page
 * numbers, so that callers can listen for a gacha and move to one.
 */
#pragma once
// The lobby's camera and its banners.
#include "engine/animation/Animator.h"
#include "game/screens/gacha/GachaSceneModel.h"
#include "game/ui/lists/PagedScrollerControllerBase.h"
#include "game/ui/lists/TermCellViewBase.h"

namespace Radez::QV::UI {

class GachaTopCamera : public Engine::Component {
  FIELDS(GachaTopCamera, (Ref<Engine::Transform>, cameraTransform), (Ref<Engine::Animator>, cameraAnimator))

public:
  // Must run before ResetPosition is called, which would otherwise send the camera to zero.
  void OnCreated() override { initialPosition = cameraTransform->LocalPosition(); }

  // Each call adds to the present position: an offset of 1 given twice moves the camera by 2.
  // ResetPosition goes first where the offset is meant from the start.
  void MoveToSpawnPosition(vec3 offset) const { cameraTransform->SetLocalPosition(cameraTransform->LocalPosition() + offset); }
  void ResetPosition() const { cameraTransform->SetLocalPosition(initialPosition); }
  void SetHeroCameraAnimation(int boneType) const;
  void SetEquipCameraAnimation() const { ChangeState("Equip"); }

private:
  void ChangeState(std::string_view name) const;

  vec3 initialPosition{0};
};

// Where flicks are measured, also those that begin on a banner.
class GachaFlickArea : public Engine::Component {
  FIELDS(GachaFlickArea)

public:
  static Ref<SceneObject> ObjectRoot();  // or none
  void OnCreated() override;
};

struct GachaTopCellData : ICellData {
  explicit GachaTopCellData(GachaPtr gacha) : Gacha(std::move(gacha)) {}
  GachaPtr Gacha;
};

class GachaTopCellView : public TermCellViewBase {
  FIELDS(GachaTopCellView, (Ref<SceneObject>, labelNew), (Ref<Engine::Button>, detailButton))

public:
  // The data must be a GachaTopCellData; others raise.
  void SetData(std::shared_ptr<const ICellData> data) override;
};

class GachaTopScrollerController : public PagedScrollerControllerBase<GachaTopCellView, std::shared_ptr<const GachaTopCellData>> {
public:
  void SetGachas(const Models::RowList<Models::Gacha>& gachas);
  Observable<GachaPtr> ChosenGacha() const;
  int DataIndexByGacha(const Models::Gacha& gacha) const;  // -1 when it has no banner
  void MoveToIndex(int index) const { scroller->SnapTo(index); }
  void MoveNext(bool isForward) const { scroller->SnapToAdjacent(isForward, true); }  // the ends are neighbours
};

}  // namespace Radez::QV::UI
