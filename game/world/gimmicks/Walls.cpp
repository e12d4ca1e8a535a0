/*
 * Builds barriers from lists of points. A wall sets a copy of its template along each stretch
 * between neighbouring points: the copies are made when it is switched on, and when it is switched
 * off they stay a moment for their animator before they are destroyed. A fenceman takes its points
 * in pairs and builds mesh colliders from them once, when it is created. For a wall,
 * templateInstances says whether it stands: it is filled by InstantiateTemplates and emptied by
 * DestroyTemplates.
 */
#include "game/world/gimmicks/Walls.h"

#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/render/Mesh.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/maths/MathUtility.h"
#include "game/foundation/objects/Layers.h"
#include "game/foundation/objects/ObjectExtensions.h"
#include "game/world/maps/MapCheck.h"

namespace Radez::QV::Maps::Gimmicks {

REGISTER(GimmickBehaviorWall)
REGISTER(GimmickBehaviorFenceman)

namespace {

constexpr Seconds wallFallTime = 700ms;

// What stands along a segment looks across it.
quat Across(vec3 from, vec3 to) { return Engine::LookRotation(glm::cross(to - from, Engine::Axis::Up)); }

// One unit wide about its origin, and one high. It goes with its owner.
Ref<Engine::Mesh> NewFenceQuad(SceneObject& owner) {
  const auto assets = std::make_shared<Engine::AssetSet>();
  // The owner holds the set and the set holds the mesh, so the mesh lasts as long as the
  // colliders' owner needs it.
  owner.Hold(assets);
  const Ref<Engine::Mesh> quad = assets->Add(std::make_unique<Engine::Mesh>());
  // The origin is at the middle of the foot, so scaling stretches it evenly to both sides but only
  // upwards.
  quad->SetVertices({{-0.5f, 0, 0}, {0.5f, 0, 0}, {0.5f, 1, 0}, {-0.5f, 1, 0}});
  quad->SetTriangles({0, 1, 2, 0, 2, 3});
  quad->RecalculateBounds();
  return quad;
}

}  // namespace

// --- Walls ---

void GimmickBehaviorWall::OnCreated() {
  RestartingGimmick::OnCreated();
  // A dynamic wall that begins inactive gets its pieces later, through BeforeSetActive.
  if (isDynamic && inactiveOnAwake)
    Host()->SetActive(false);
  else
    InstantiateTemplates();
}

// Nothing may stand between the camera and the winner.
void GimmickBehaviorWall::RegisterEvents() {
  Postman::SceneBroker()
      .Receive<Events::Battle::CompleteBattleFinishPhaseA>()
      .First()
      .Subscribe([this] {
        for (const Ref<SceneObject>& piece : templateInstances)
          if (piece) piece->SetActive(false);
      })
      .AddTo(this);
}

void GimmickBehaviorWall::OnEnabled() {
  RestartingGimmick::OnEnabled();
  isActive.Set(IsActiveAndEnabled());  // its own trigger may have dropped it again
}

void GimmickBehaviorWall::OnDisabled() { isActive.Set(false); }

void GimmickBehaviorWall::BeforeSetActive(bool value) { value ? InstantiateTemplates() : DestroyTemplates(); }

void GimmickBehaviorWall::InstantiateTemplates() {
  const Ref<SceneObject> original = templateObject.value_or(nullptr);
  // Pieces that already stand are kept, so a second call doesn't double them.
  if (!templateInstances.empty() || !original) return;
  // Four points give three pieces. None or one gives nothing.
  for (std::size_t i = 1; i < localPoints.size(); ++i) {
    // Heights are dropped. From (0, 0, 0) to (3, 2, 4) the length is 5, and the piece stands at
    // (1.5, 0, 2) in the wall's space.
    const vec3 from = localPoints[i - 1] * vec3(1, 0, 1), to = localPoints[i] * vec3(1, 0, 1);
    const float length = glm::distance(from, to);
    // Points that nearly coincide give no direction to look across, so the piece takes the wall's
    // own turn.
    const quat turn = length > 0.1f ? Transform()->Rotation() * Across(from, to) : Transform()->Rotation();
    const Ref<SceneObject> piece =
        Engine::Instantiate(original, TemplateRootTrans(), {.Position = Transform()->PointToWorld((from + to) * 0.5f), .Rotation = turn});
    piece->Transform()->SetLocalScale({length, 2, 1});
    templateInstances.push_back(piece);
  }
}

void GimmickBehaviorWall::DestroyTemplates() {
  // The list is emptied first, so the wall can be built anew while the old pieces are still
  // falling.
  for (const Ref<SceneObject>& piece : std::exchange(templateInstances, {})) {
    if (!piece) continue;
    if (const auto animator = piece->GetComponentInChildren<Engine::Animator>()) animator->SetEnabled(true);
    // Tied to the piece, the timer ends with it if something else destroys it sooner.
    Engine::Timer(wallFallTime).Subscribe([piece] { Engine::Destroy(piece); }).AddTo(piece);
  }
}

// --- Fences ---

void GimmickBehaviorFenceman::OnCreated() {
  if (const Ref<Engine::Transform> drawing = Transform()->FindChild("Mesh")) drawing->Host()->SetActive(false);
  BuildCollider();
}

// The list of layers may be shorter than the fence: segments beyond its end are ordinary fence.
int GimmickBehaviorFenceman::GetFenceLayer(std::size_t segment) const {
  return segment < fenceLayers.size() ? fenceLayers[segment] : Layers::MapFence;
}

// A last point without its partner is left out.
void GimmickBehaviorFenceman::BuildCollider() {
  Ref<Engine::Transform> root = Transform()->FindChild("ColliderRoot");
  if (!root) root = ExtensionMethods::NewChild(Transform(), "ColliderRoot");
  const Ref<Engine::Mesh> quad = NewFenceQuad(*Host());
  int count = 0;
  const auto stand = [&](const std::string& name, vec3 from, vec3 to, int layer) {
    // Children already under the root are used again in order, with name, layer and place set
    // afresh. Those left over at the end are destroyed.
    const Ref<Engine::Transform> place = count < root->ChildCount() ? root->Child(count) : ExtensionMethods::NewChild(root, name);
    ++count;
    const vec3 middle = (from + to) * 0.5f;
    place->Host()->SetName(name);
    place->Host()->SetLayer(layer);
    place->Set(middle, Across(from, to));
    // The quad stands at the middle's height and reaches up to maxHeight: with ends at 1 and 3 and
    // a maxHeight of 10, it is 8 high.
    place->SetLocalScale({glm::distance(from, to), maxHeight - middle.y, 1});
    ExtensionMethods::RequireComponent<Engine::MeshCollider>(place->Host())->SetMesh(quad);
  };
  // Points 0 and 1 are segment 0, points 2 and 3 segment 1, hence i / 2 for the layer. Adding to
  // i, rather than subtracting from the size, keeps an empty list from wrapping round.
  for (std::size_t i = 0; i + 1 < fencePoints.size(); i += 2) stand("fence", fencePoints[i], fencePoints[i + 1], GetFenceLayer(i / 2));
  for (std::size_t i = 0; i + 1 < borderPoints.size(); i += 2)
    stand("border", MathUtility::FromXZY(borderPoints[i], 0), MathUtility::FromXZY(borderPoints[i + 1], 0), Layers::MapBorder);
  while (root->ChildCount() > count) Engine::Destroy(root->Child(count)->Host());
}

void GimmickBehaviorFenceman::Check(MapCheck& check) {
  // Pairs need an even count in both lists.
  if (fencePoints.size() % 2 != 0 || borderPoints.size() % 2 != 0) check.Report("a segment lacks its end");
}

}  // namespace Radez::QV::Maps::Gimmicks
