/*
 * Keeps the list of living cameras and works out, from a camera's settings, the matrices and the
 * view that drawing uses. Mapping points, testing bounds and filling a view all go through
 * ToCamera and Projection, which are computed at each call, so a changed setting needs no refresh.
 * Both are left-handed, with clip depth from -w to w, and Sees relies on that range.
 */
#include "engine/render/Camera.h"

#include "engine/core/Single.h"
#include "engine/core/Transform.h"
#include "engine/render/Light.h"
#include "engine/render/PostProcessing.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Texture.h"

namespace Engine {

REGISTER(Camera)

namespace {

struct Cameras {
  std::vector<Camera*> all;  // in order of creation
  std::vector<Camera*> atWork;
};

}  // namespace

// The list holds bare pointers, so OnDestroyed must take out what is put in here. Disabled cameras
// stay in it and are passed over by those who read it.
void Camera::OnCreated() { Single<Cameras>().all.push_back(this); }
void Camera::OnDestroyed() { std::erase(Single<Cameras>().all, this); }

// All callers share one list that is refilled at each call, so don't ask again while walking it.
const std::vector<Camera*>& CamerasInOrder() {
  auto& cameras = Single<Cameras>();
  cameras.atWork.clear();
  for (Camera* camera : cameras.all)
    if (camera->IsActiveAndEnabled()) cameras.atWork.push_back(camera);
  // By hand, since a stable sort of the library asks for memory each time.
  const auto comesAfter = [](const Camera* a, const Camera* b) {
    const bool aIsForTexture = bool(a->TargetTexture()), bIsForTexture = bool(b->TargetTexture());
    // A texture camera of depth 5 still goes before a screen camera of depth 0. The strict
    // comparison leaves equal depths in order of creation.
    return aIsForTexture != bIsForTexture ? bIsForTexture : a->Depth() > b->Depth();
  };
  auto& list = cameras.atWork;
  for (std::size_t i = 1; i < list.size(); ++i)
    for (std::size_t j = i; j > 0 && comesAfter(list[j - 1], list[j]); --j) std::swap(list[j - 1], list[j]);
  return list;
}

Ref<Camera> Camera::Main() {
  for (Camera* camera : Single<Cameras>().all)
    if (camera->IsActiveAndEnabled() && camera->Host()->Tag() == "MainCamera") return Ref<Camera>(camera);
  return {};
}

vec2 Camera::TargetSize() const {
  if (targetTexture) return {targetTexture->Width(), targetTexture->Height()};
  return {Screen::Width(), Screen::Height()};
}

float Camera::Aspect() const {
  const vec2 size = TargetSize();
  return size.x / std::max(size.y, 1.0f);
}

float Camera::SeenAngle() const {
  // The tangent grows with the height of the picture, not the angle. If the shortest screen were
  // 16:9 and the target 4:3, longer would be 1.33 and 60 degrees would become about 75. On a wider
  // target it stays 1.
  const float longer = keepsWidth ? std::max(1.0f, Screen::LeastUnits.x / Screen::LeastUnits.y / Aspect()) : 1;
  return glm::degrees(2 * std::atan(std::tan(glm::radians(fieldOfView) / 2) * longer));
}

// Moves first, then turns back; the conjugate undoes a unit rotation. The transform's scale plays
// no part.
mat4 Camera::ToCamera() const { return glm::translate(glm::mat4_cast(glm::conjugate(Transform()->Rotation())), -Transform()->Position()); }

mat4 Camera::Projection() const {
  if (seesCanvas) {
    const Rect area = Screen::CanvasArea();
    return glm::orthoLH_NO(area.min.x, area.max.x, area.min.y, area.max.y, near, far);
  }
  const float aspect = Aspect();
  if (orthographic) {
    const vec2 half = vec2(aspect, 1) * orthographicSize;
    return glm::orthoLH_NO(-half.x, half.x, -half.y, half.y, near, far);
  }
  return glm::perspectiveLH_NO(glm::radians(SeenAngle()), aspect, near, far);
}

vec3 Camera::WorldToViewportPoint(vec3 point) const {
  const vec4 seen = ToCamera() * vec4(point, 1);
  const vec4 clipped = Projection() * seen;
  // A point beside the eye would lie at infinity.
  constexpr float least = 1e-5f;
  // Keeps its sign, so a point just behind the eye still comes out mirrored: -0.000001 becomes
  // -0.00001.
  const float w = std::abs(clipped.w) < least ? std::copysign(least, clipped.w) : clipped.w;
  return {clipped.x / w * 0.5f + 0.5f, clipped.y / w * 0.5f + 0.5f, seen.z};
}

vec3 Camera::WorldToScreenPoint(vec3 point) const { return ViewportToScreenPoint(WorldToViewportPoint(point)); }

vec3 Camera::ScreenToWorldPoint(vec3 point) const {
  const mat4 projection = Projection();
  const vec2 clip = vec2(point) / TargetSize() * 2.0f - 1.0f;
  const float w = projection[2][3] * point.z + projection[3][3];  // the distance in a perspective, else 1
  // Solves the projection for x and y at the given distance. Column 3 holds the sideways shift,
  // which matters for a canvas area that is not centred on 0.
  const vec3 seen((clip.x * w - projection[3][0]) / projection[0][0], (clip.y * w - projection[3][1]) / projection[1][1], point.z);
  return vec3(glm::inverse(ToCamera()) * vec4(seen, 1));
}

bool Camera::Sees(const Bounds& bounds) const {
  const mat4 toClip = Projection() * ToCamera();
  // Out of sight when all corners lie beyond one side of the view.
  int beyond[6] = {};
  // The bits of the number choose the signs: corner 5 is (1, -1, 1). Comparing with w instead of
  // dividing by it spares corners behind the eye a special case. A box whose corners lie beyond
  // different sides counts as seen even if it misses the view, but nothing visible is dropped.
  for (int corner = 0; corner < 8; ++corner) {
    const vec3 sign(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
    const vec4 place = toClip * vec4(bounds.centre + bounds.extents * sign, 1);
    for (int axis = 0; axis < 3; ++axis) {
      beyond[axis * 2] += place[axis] < -place.w;
      beyond[axis * 2 + 1] += place[axis] > place.w;
    }
  }
  return std::ranges::none_of(beyond, [](int count) { return count == 8; });
}

Picture::View Camera::View() const {
  // The clear mode is cast by number, so CameraClear and Picture::Wipe must keep the same order.
  Picture::View view{.toCamera = ToCamera(),
                     .projection = Projection(),
                     .wipe = static_cast<Picture::Wipe>(clear),
                     .background = background,
                     .layers = cullingMask,
                     .camera = InstanceId(),
                     .air = Atmosphere::Of(*this)};
  if (targetTexture) view.target = targetTexture->Id();
  if (finalCopy) view.copy = finalCopy->Id();
  if (const Ref<PostProcessing> effects = GetComponent<PostProcessing>(); effects && effects->IsActiveAndEnabled() && effects->Profile())
    view.mixer = effects->Profile()->Mixer();
  return view;
}

}  // namespace Engine
