#pragma once
// Whatever stands on a map and takes part in the battle is a gimmick: a child of the object with the GimmickBuilder, known by a number.
//
//   - name: Gate
//     components:
//       - SceneIDHolder: {id: 30}
//       - GimmickBehaviorWall: {isDynamic: true, localPoints: [[-3, 0, 0], [3, 0, 0]], templateObject: {template: gimmicks/Thorns}}
#include "game/foundation/time/VirtualTimeScaleScheduler.h"
#include "game/world/maps/MapStatus.h"

namespace Engine {
class DataFile;
class MeshRenderer;
}  // namespace Engine

namespace Radez::QV::Maps::Gimmicks {

class GimmickBehavior : public Engine::Component {
  FIELDS(GimmickBehavior)

public:
  std::int32_t ID() const;  // of the SceneIDHolder beside it; 0 without one
  vec3 Position() const { return Transform()->Position(); }
  Ref<Engine::MeshRenderer> CachedRenderer();  // the first on the object or below it

  // Whether it takes part: for most kinds from the map's start to its end.
  bool IsGimmickActive() const { return isGimmickActive.Value(); }
  void SetGimmickActive(bool value) { isGimmickActive.Set(value); }
  Observable<bool> GimmickActiveObservable() const { return isGimmickActive; }

  // Its own time, below that of all gimmicks.
  const std::shared_ptr<TimeManagements::TimeScale>& TimeScale();
  TimeManagements::VirtualTimeScaleScheduler& TimeScheduler();
  // An effect from the shared pools, in this gimmick's time. Nothing without a template.
  void SpawnEffect(const Ref<SceneObject>& effectTemplate, vec3 position, Seconds duration);

  // --- What the builder and connectors call ---
  void OnCreated() override;
  virtual void OnConnected(const Ref<SceneObject>& /*art*/) {}
  virtual void OnMapStart() { SetGimmickActive(true); }
  virtual void OnMapFinish() { SetGimmickActive(false); }
  virtual void OnMapPause() {}
  virtual void OnMapResume() {}
  virtual void Check(MapCheck& check);

protected:
  virtual void RegisterEvents() {}  // before it is known by its id
  // Where copies of templates stand that must not go on and off with their gimmick.
  Ref<Engine::Transform> TemplateRootTrans();

private:
  ReactiveProperty<bool> isGimmickActive{false};
  Ref<Engine::MeshRenderer> cachedRenderer;
  std::shared_ptr<TimeManagements::TimeScale> timeScale;
  std::unique_ptr<TimeManagements::VirtualTimeScaleScheduler> timeScheduler;
};

// A gimmick that begins with the map, and anew each time that it is switched on again.
class RestartingGimmick : public GimmickBehavior {
public:
  void OnEnabled() override;
  void OnMapStart() override;

protected:
  virtual void Initialize() = 0;
};

// The root of a map's gimmicks: knows them by id and tells them of the map's start, pauses and end.
class GimmickBuilder : public Engine::Component {
  FIELDS(GimmickBuilder)

public:
  static Ref<GimmickBuilder> Current();
  // A later one takes the place of an earlier one with its id. Id 0 is nobody's.
  static void Register(GimmickBehavior& gimmick);
  static Ref<GimmickBehavior> FindBehavior(std::int32_t id);
  // None also when it is of another kind.
  template <class Kind>
  static Ref<Kind> Find(std::int32_t id) {
    return FindBehavior(id).As<Kind>();
  }
  // For ids that the map itself gives: one that finds none is left out, and the log says so.
  template <class Kind>
  static std::vector<Ref<Kind>> Resolve(const PickableCollection& ids) {
    std::vector<Ref<Kind>> found;
    for (const std::int32_t id : ids) {
      if (const Ref<Kind> gimmick = Find<Kind>(id))
        found.push_back(gimmick);
      else
        LogMissing(id, Engine::TypeName<Kind>());
    }
    return found;
  }
  // Adds those on the root's own children, in their order; inactive ones too.
  template <class Kind>
  static void GetGimmicks(std::vector<Ref<Kind>>& list) {
    if (const Ref<GimmickBuilder> builder = Current())
      for (const Engine::Transform* child : builder->Transform()->Children())
        std::ranges::copy(child->GetComponents<Kind>(), std::back_inserter(list));
  }
  static void CleanUp();

  void OnCreated() override;
  void OnDestroyed() override;

private:
  static void LogMissing(std::int32_t id, std::string_view kind);
  void OnMapStart();
  void OnMapFinish();
  void OnMapPause(bool isPaused);
};

// An area on the ground, in x and z of the world.
struct GimmickContour {
  FIELDS(GimmickContour, (std::vector<vec2>, Vertices))
};
struct GimmickPolygon {
  FIELDS(GimmickPolygon, (GimmickContour, Contour), (std::vector<GimmickContour>, Holes))

  bool IsPointInPolygon(vec3 point) const;
};

// Where a sheet and a cue are named. The file is for a sheet that is not loaded anyway.
void AddCueSheet(const std::string& name, const Ref<Engine::DataFile>& file);
void PlayCue(const std::string& cueSheetName, const std::string& cueName);

struct GimmickSound {
  FIELDS(GimmickSound, (Ref<Engine::DataFile>, CueSheetFile), (std::string, CueSheetName), (std::string, CueName), (Seconds, Delay))

  void Initialize();
  void Play(GimmickBehavior& gimmick) const;  // the delay runs in its time
};

}  // namespace Radez::QV::Maps::Gimmicks
