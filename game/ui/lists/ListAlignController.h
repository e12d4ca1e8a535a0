#pragma once
// Things that stand in a row in the scene, of which the player sees one: his parties, the heroes of a draw. Going to the next one slides
// the camera along the row, or the row past the camera.
//
//   class PartyListAlignController : public ListAlignControllerOf<PartyData, PartyAlignCell> { FIELDS(PartyListAlignController) };
//
//   parties->InitializeController(data);
//   parties->MoveNext(true).Subscribe([this] { ShowParty(); }).AddTo(this);
#include "game/ui/lists/PageIndicator.h"

namespace Radez::QV::UI {

enum class ListAlignDirectionType : std::int32_t { X, Y, Z };
ENUM_NAMES(ListAlignDirectionType, X, Y, Z)

// One of the row.
class ListAlignCell : public Engine::Component {
  FIELDS(ListAlignCell, (float, cellSize))

public:
  float CellSize() const { return cellSize; }  // along the row
};

// What all rows have in common, whatever stands in them.
class ListAlignController : public Engine::Component {
  FIELDS(ListAlignController, (Ref<Engine::Transform>, containsRoot), (Ref<Engine::Transform>, cameraRoot), (float, padding),
         (ListAlignDirectionType, alignDirection), (bool, isBack),  // it runs to the negative side
         (bool, isMoveRoot), (Seconds, duration, 0.3))

public:
  // The focus changes in the call; the slide starts when the stream is subscribed, and gives one value at its end. Where there is nothing
  // to go to, the stream ends at once; so does that of a slide which another one overtakes.
  Observable<Unit> MoveNext(bool isNext) { return MoveToIndex(focusIndex.Value() + (isNext ? 1 : -1)); }
  Observable<Unit> MoveToIndex(int index) { return Move(index, duration); }
  Observable<Unit> MoveToIndexImmediate(int index) { return Move(index, 0s); }

  int ElementCount() const { return static_cast<int>(placed.size()); }
  const ReadOnlyProperty<int>& FocusIndex() const { return focusIndex; }
  const ReadOnlyProperty<bool>& IsMoving() const { return isMoving; }
  bool IsMultiple() const { return ElementCount() > 1; }
  bool IsFocusFirst() const { return focusIndex.Value() == 0; }
  bool IsFocusLast() const { return ElementCount() == focusIndex.Value() + 1; }

protected:
  void BeginRow();
  Ref<ListAlignCell> AddToRow(const Ref<ListAlignCell>& original);

private:
  vec3 CreatePlacementPosition(float moveAmount, vec3 basePosition) const;
  vec3 CreateCameraRootMovePosition(vec3 position, vec3 cameraPosition) const;
  Observable<Unit> Move(int index, Seconds length);
  void EndMove();

  std::vector<Ref<ListAlignCell>> placed;
  vec3 initialCameraRootOffset{0};
  ReactiveProperty<int> focusIndex{0};
  ReactiveProperty<bool> isMoving{false};
  Subscriptions slide;
};

template <class TAlignData, class TAlignCell>
class ListAlignControllerOf : public ListAlignController {
  FIELDS(ListAlignControllerOf, (Ref<TAlignCell>, cell))

public:
  struct ListAlignElement {
    int Id;
    TAlignData Data;
    Ref<TAlignCell> Cell;
  };

  virtual void InitializeController(std::vector<TAlignData> datas) {
    BeginRow();
    elements.clear();
    for (TAlignData& data : datas)
      elements.push_back({static_cast<int>(elements.size()), std::move(data), AddToRow(cell).template As<TAlignCell>()});
  }
  std::vector<ListAlignElement>& Elements() { return elements; }
  ListAlignElement& FocusElement() { return elements.at(static_cast<std::size_t>(FocusIndex().Value())); }

private:
  std::vector<ListAlignElement> elements;
};

class ListAlignPageIndicator : public PageIndicator<ListAlignController> {
protected:
  void Bind(const Ref<ListAlignController>& row) override;
};

}  // namespace Radez::QV::UI
