#pragma once
// Cameras look along their transform's forward direction. Where things lie on the screen follows from their settings alone, with or
// without a window.
#include "engine/core/Component.h"
#include "engine/maths/Bounds.h"
#include "engine/maths/Colour.h"
#include "engine/maths/Rect.h"
#include "engine/render/Picture.h"
#include "engine/ui/Texture.h"

namespace Engine {

class PostProcessing;

enum class CameraClear : std::uint8_t { Colour, Depth, Nothing };
ENUM_NAMES(CameraClear, Colour, Depth, Nothing)

class Camera : public Component {
  FIELDS(Camera, (float, depth), (CameraClear, clear), (Colour, background, Colour::Black), (std::uint32_t, cullingMask, ~0u),
         (float, fieldOfView, 60), (bool, keepsWidth), (float, near, 0.3f), (float, far, 1000), (float, clearance), (bool, orthographic),
         (float, orthographicSize, 5), (bool, seesCanvas), (Ref<RenderTexture>, targetTexture), (Ref<Engine::Texture>, finalCopy))

public:
  void OnCreated() override;
  void OnDestroyed() override;

  // The first enabled one whose object is tagged "MainCamera", or none.
  static Ref<Camera> Main();

  float Depth() const { return depth; }  // lower ones are drawn first
  void SetDepth(float value) { depth = value; }
  CameraClear Clear() const { return clear; }
  void SetClear(CameraClear value) { clear = value; }
  Colour Background() const { return background; }
  void SetBackground(Colour value) { background = value; }
  std::uint32_t CullingMask() const { return cullingMask; }  // bit = layer of the object
  void SetCullingMask(std::uint32_t value) { cullingMask = value; }
  float FieldOfView() const { return fieldOfView; }  // vertical, in degrees
  void SetFieldOfView(float value) { fieldOfView = value; }
  // What it sees now, in degrees from top to bottom. One that keeps its width has its field of view for the shortest screen: on a longer
  // phone, and in a window that is pulled narrower, it sees more above and below instead of less to the sides.
  float SeenAngle() const;
  float Near() const { return near; }
  float Far() const { return far; }
  void SetRange(float newNear, float newFar) { near = newNear, far = newFar; }
  // Particles that come nearer than this fade, and are gone at half of it: a puff right before the lens would fill the picture.
  float Clearance() const { return clearance; }
  bool Orthographic() const { return orthographic; }
  void SetOrthographic(bool value) { orthographic = value; }
  float OrthographicSize() const { return orthographicSize; }  // half of the height that it sees
  void SetOrthographicSize(float value) { orthographicSize = value; }
  // Sees exactly the canvases, a unit for a unit.
  bool SeesCanvas() const { return seesCanvas; }
  const Ref<RenderTexture>& TargetTexture() const { return targetTexture; }
  void SetTargetTexture(const Ref<RenderTexture>& value) { targetTexture = value; }
  // Fills the view before all else: how a smaller picture of the world comes to the screen.
  void SetFinalCopy(const Ref<Engine::Texture>& value) { finalCopy = value; }

  vec2 TargetSize() const;  // in pixels
  float Aspect() const;     // width by height

  // Screen points are pixels of the target from its bottom left; their z is the distance along the view. What lies behind the camera
  // comes out mirrored, with z below 0, and always finite.
  vec3 WorldToScreenPoint(vec3 point) const;
  vec3 ScreenToWorldPoint(vec3 point) const;
  vec3 WorldToViewportPoint(vec3 point) const;  // 0 to 1 across the target
  vec3 ViewportToScreenPoint(vec3 point) const { return {point.x * TargetSize().x, point.y * TargetSize().y, point.z}; }
  bool Sees(const Bounds& bounds) const;

  mat4 ToCamera() const;
  mat4 Projection() const;
  Picture::View View() const;
};

// Those that are at work, in drawing order: into textures first, then by depth.
const std::vector<Camera*>& CamerasInOrder();

}  // namespace Engine
