#include "game/ui/lists/ListAlignController.h"

#include "engine/tween/TransformTweens.h"

namespace Radez::QV::UI {

void ListAlignController::BeginRow() {
  placed.clear();
  if (cameraRoot) initialCameraRootOffset = cameraRoot->LocalPosition();
  focusIndex.Set(0);
}

Ref<ListAlignCell> ListAlignController::AddToRow(const Ref<ListAlignCell>& original) {
  const Ref<ListAlignCell> cell = Instantiate(original, containsRoot);
  const int index = ElementCount();
  cell->Host()->SetName(std::to_string(index));
  cell->Transform()->SetLocalPosition(
      CreatePlacementPosition(static_cast<float>(index) * (cell->CellSize() + padding), cell->Transform()->LocalPosition()));
  cell->Host()->SetActive(index == 0);
  placed.push_back(cell);
  return cell;
}

vec3 ListAlignController::CreatePlacementPosition(float moveAmount, vec3 basePosition) const {
  basePosition[static_cast<int>(alignDirection)] = isBack ? -moveAmount : moveAmount;
  return basePosition;
}

// It keeps the distance that it had to the first one.
vec3 ListAlignController::CreateCameraRootMovePosition(vec3 position, vec3 cameraPosition) const {
  const int axis = static_cast<int>(alignDirection);
  cameraPosition[axis] = position[axis] + initialCameraRootOffset[axis];
  return cameraPosition;
}

Observable<Unit> ListAlignController::Move(int index, Seconds length) {
  if (index < 0 || index >= ElementCount() || index == focusIndex.Value()) return {};
  const Ref<ListAlignCell>& target = placed[static_cast<std::size_t>(index)];
  target->Host()->SetActive(true);
  focusIndex.Set(index);
  const vec3 place = target->Transform()->LocalPosition();
  const Ref<Engine::Transform>& moved = isMoveRoot ? containsRoot : cameraRoot;
  const vec3 end = isMoveRoot ? -place : CreateCameraRootMovePosition(place, cameraRoot->LocalPosition());
  isMoving.Set(true);
  return Engine::Defer([this, moved, end, length] {
    slide.Clear();
    return MoveLocalTo(moved, end, length).OnComplete([this] { EndMove(); }).BoundTo(this).BoundTo(slide).Completed();
  });
}

void ListAlignController::EndMove() {
  for (int index = 0; index < ElementCount(); ++index)
    if (index != focusIndex.Value()) placed[static_cast<std::size_t>(index)]->Host()->SetActive(false);
  isMoving.Set(false);
}

void ListAlignPageIndicator::Bind(const Ref<ListAlignController>& row) {
  Generate(row->ElementCount());
  row->FocusIndex().TakeUntilDestroyed(row).Subscribe([this](int index) { Refresh(index); }).AddTo(binding);
}

}  // namespace Radez::QV::UI
