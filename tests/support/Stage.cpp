#include "tests/support/Stage.h"

#include "engine/core/Asset.h"
#include "engine/input/Pointer.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Screen.h"
#include "engine/ui/controls/ListView.h"

namespace Engine {
namespace {

constexpr vec2 CellSize(110, 60);
constexpr int CellsALine = 6;

// The class that a reference asks for, or the first that fits an interface.
const ClassInfo* FittingClass(const ValueType& reference, void* field) {
  if (const ClassInfo* own = Registry::Find(std::type_index(reference.Target()))) return own;
  for (const ClassInfo* info : Registry::All()) {
    const std::unique_ptr<Object> trial = info->Create();
    if (!reference.Set(field, trial.get())) continue;
    reference.Set(field, nullptr);
    return info;
  }
  return nullptr;
}

// A button or a list without a picture still lies under the finger.
void MakeTouchable(const Component& component) {
  const bool isTouched = dynamic_cast<const PointerTrigger*>(&component) || dynamic_cast<const ListView*>(&component);
  if (isTouched && !component.GetComponent<Graphic>()) component.AddComponent<RaycastArea>();
}

void FillReferences(const RecordType& record, void* owner, SceneObject& host, std::vector<Ref<SceneObject>>& made) {
  for (const Field& field : record.Fields) {
    void* value = field.In(owner);
    if (field.Type->Kind == FieldKind::Record) FillReferences(field.Type->Record(), value, host, made);
    if (field.Type->Kind != FieldKind::Reference) continue;
    const auto add = [&] { return made.emplace_back(NewObject(std::string(field.Name), Ref<Transform>(host.Transform()))); };
    if (field.Type->Target() == typeid(SceneObject)) {
      field.Type->Set(value, add().Get());
    } else if (field.Type->Target() == typeid(Transform) || field.Type->Target() == typeid(RectTransform)) {
      field.Type->Set(value, add()->Transform());
    } else if (const ClassInfo* info = FittingClass(*field.Type, value)) {
      const std::unique_ptr<Object> trial = info->Create();
      if (dynamic_cast<Component*>(trial.get())) {
        const Ref<Component> part = add()->AddComponent(*info);
        MakeTouchable(*part);
        field.Type->Set(value, part.Get());
      } else {
        auto assets = std::make_shared<AssetSet>();
        field.Type->Set(value, assets->Add(*info).Get());
        host.Hold(assets);
      }
    }
  }
}

}  // namespace

Stage::Stage() {
  Screen::Set(720, 1280);
  const Ref<SceneObject> object = NewObject("canvas");
  canvas = object->AddComponent<Engine::Canvas>();
  object->AddComponent<Raycaster>();
}

Ref<SceneObject> Stage::Place(const std::string& name, vec2 middle, vec2 size, Ref<Transform> parent) {
  const Ref<SceneObject> object = NewObject(name, parent ? parent : Ref<Transform>(canvas->Transform()));
  RectTransform& place = *RectTransform::Of(object->Transform());
  place.SetSizeDelta(size);
  place.SetPosition(vec3(middle, 0));
  return object;
}

Ref<SceneObject> Stage::Find(std::string_view name) const {
  for (SceneObject* root : Detail::ActiveRoots())
    if (const Ref<SceneObject> found = root->FindBelow(name)) return found;
  return {};
}

Ref<Component> Stage::Make(const ClassInfo& info) {
  const Ref<SceneObject> host = NewObject(std::string(info.ShortName), Ref<Transform>(canvas->Transform()));
  host->SetActive(false);
  const Ref<Component> component = host->AddComponent(info);
  MakeTouchable(*component);
  std::vector<Ref<SceneObject>> parts;
  FillReferences(info.Fields(), dynamic_cast<void*>(component.Get()), *host, parts);

  const int count = static_cast<int>(parts.size()), lines = std::max((count + CellsALine - 1) / CellsALine, 1);
  const vec2 size = count == 0 ? CellSize : CellSize * vec2(CellsALine, lines);
  if (usedHeight + size.y > Screen::LeastUnits.y) usedHeight = 0;
  RectTransform& place = *RectTransform::Of(host->Transform());
  place.SetSizeDelta(size);
  place.SetLocalPosition(vec3(0, Screen::LeastUnits.y / 2 - usedHeight - size.y / 2, 0));
  usedHeight += size.y;
  for (int i = 0; i < count; ++i) {
    RectTransform& part = *RectTransform::Of(parts[i]->Transform());
    part.SetSizeDelta(CellSize - 10.0f);
    part.SetLocalPosition(vec3((vec2(i % CellsALine, lines - 1 - i / CellsALine) + 0.5f) * CellSize - size * 0.5f, 0));
  }
  return component;
}

}  // namespace Engine
