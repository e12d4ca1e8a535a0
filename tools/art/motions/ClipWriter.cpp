/*
 * Writes clips out as text: lists of timed events that deal hits, show effects, play sounds and
 * move the figure. An action may run through up to three clips, a start, a loop and an end, and
 * each has its own Events, which gathers lines sorted by time. Cues other than strikes are added
 * as soon as Events is made. ClipWriter::Write() then pairs the strikes with the blows of the
 * action, adds warnings, sounds and invincibility, and turns every phase into text last, when its
 * lines are complete.
 */
#include "tools/art/motions/ClipWriter.h"

#include "engine/data/Text.h"

namespace Radez::QV::Tools::Figures {
namespace {

using Engine::Format;

constexpr float aimSeconds = 0.18f;        // an enemy turns for so long; then he warns, and can be stepped away from
constexpr float furtherBlowGap = 0.12f;    // between hits that have no strike of their own
constexpr float chestHeight = 0.8f;        // where a hero is hit
constexpr float friendsReach = 8;          // of what a hero casts on his friends
constexpr float stopBeforeTarget = 0.75f;  // of a step that goes with a strike
constexpr float dropRadius = 1.5f, dropHeight = 14;
constexpr float dropSeconds = 1;  // as long as the effect `impact` waits
constexpr float shotSpeed = 24, enemyShotSpeed = 8;

std::string Flag(bool isSet) { return isSet ? "true" : "false"; }

// What a strike touches, before the one who strikes.
struct Volume {
  // The size is the full extent, so a ball's is twice its radius.
  bool isBox;
  vec3 centre, size;
};

Volume VolumeOf(const Cue& strike, float bodyRadius) {
  const auto ball = [](float ahead, float radius) { return Volume{false, {0, chestHeight, ahead}, vec3(radius * 2)}; };
  switch (strike.shape) {
    case StrikeShape::Swing: {
      // The ball's far side is at the reach whatever the width, and a wider swing moves it back
      // over the figure. A reach of 3 with 120 degrees gives a radius of 1.8, centred 1.2 ahead.
      // With 360 degrees it is a ball of 3 around him.
      const float radius = strike.reach * (0.4f + 0.6f * std::min(strike.width, 360.0f) / 360);
      return ball(strike.reach - radius, radius);
    }
    case StrikeShape::Cone: {
      // A box stands in for the cone, between its narrow and its wide end. A reach of 4 with 60
      // degrees makes it about 2.8 wide. The angle is capped at 90 degrees, and the box is never
      // narrower than 1.
      const float width = std::max(strike.reach * std::tan(glm::radians(std::min(strike.width, 90.0f)) / 2) * 1.2f, 1.0f);
      return {true, {0, chestHeight, strike.reach / 2}, {width, 2.5f, strike.reach}};
    }
    // Only as large as the body, because Strike() also moves the figure along and the ball goes
    // with him.
    case StrikeShape::Rush: return ball(bodyRadius * 0.3f, bodyRadius);
    case StrikeShape::Self: return ball(0, 0.5f);
    default: return ball(0, strike.reach);
  }
}

std::string_view UsualEffectOf(StrikeShape shape, bool isEnemy) {
  switch (shape) {
    case StrikeShape::Swing: return "slash";
    case StrikeShape::Ring: return "ring";
    case StrikeShape::Cone: return isEnemy ? "breath" : "thrust";
    case StrikeShape::Rush: return "dust";
    case StrikeShape::Blast: return "burst";
    case StrikeShape::Self: return "aura";
    default: return "orb";
  }
}

SkillSound SoundOfLastBlow(StrikeShape shape) {
  switch (shape) {
    case StrikeShape::Swing: return SkillSound::Cleave;
    case StrikeShape::Ring: return SkillSound::Whirl;
    case StrikeShape::Cone:
    case StrikeShape::Rush: return SkillSound::Thrust;
    case StrikeShape::Shot: return SkillSound::Shot;
    default: return SkillSound::Blast;
  }
}

}  // namespace

// Those of one clip.
class ClipWriter::Events {
public:
  // The clip is looked up by the member `name`, as the parameter has been moved from by then. That
  // needs `name` to be declared before `clip`.
  Events(const ClipWriter& writer, const Action& action, std::string name)
      : name(std::move(name)), clip(writer.set.ClipNamed(this->name, "a controller")), writer(writer), action(action) {
    for (const Cue& cue : clip.cues) Add(cue);
  }

  void Do(float at, const std::string& behaviour, const std::string& fields = "") {
    // What would come after the end of the clip is put at its end. Events at the same time stay in
    // the order they were added. `fields` continues the object and so has to begin with a comma.
    lines.emplace(std::min(at, clip.Length()), "method: AnimationEvent, with: {object: {type: Behaviours::" + behaviour + fields + "}}");
  }
  void Sound(float at, const std::string& cue) {
    // Splits at the first slash: "weapon/SE_swing" is the cue SE_swing in the sheet weapon.
    const auto slash = cue.find('/');
    Do(at, "PlaySound",
       ", Parameter: {CueSheetTag: " + cue.substr(0, slash) + ", CueName: \"" + cue.substr(slash + 1) + "\", IsInterruptible: false}");
  }
  void Sound(float at, SkillSound sound) {
    // Notes which sounds are used at all. This overload needs an action with a skill motion, and
    // Write() calls it for those only.
    writer.skillSounds.insert(sound);
    Sound(at, SkillSheetTag(action.skillMotion.value()) + '/' + CueOf(sound));
  }

  void Strike(const Cue& strike, int order) {
    const std::string effect = strike.name.empty() ? std::string(UsualEffectOf(strike.shape, action.threat.has_value())) : strike.name;
    // Missiles and falling things bring their own colliders, so they part here from strikes that
    // touch a volume at once.
    if (strike.shape == StrikeShape::Shot) return Shoot(strike, order, effect);
    if (strike.shape == StrikeShape::Drop) return Drop(strike, order, effect);
    const Volume volume = VolumeOf(strike, BodyRadius());
    const bool isAtTarget = strike.shape == StrikeShape::Blast;
    Collider(strike.at, strike.lasts, order, volume, volume.centre, isAtTarget ? "SpawnPoint: Target" : "IsSyncPosition: true");
    Cue shown{.at = strike.at, .lasts = 0.7f, .name = effect, .on = isAtTarget ? "Target" : strike.on, .offset = strike.offset};
    // A rush is drawn as large as the body, other strikes as large as their reach.
    shown.size = strike.size * (strike.shape == StrikeShape::Rush ? BodyRadius() : strike.reach);
    if (volume.isBox) shown.size = strike.size * vec3(vec2(volume.size.x), strike.reach);
    // Swings and thrusts without a locator would be shown at the feet, so they are raised to the
    // height of the muzzle.
    if (shown.on.empty() && (volume.isBox || strike.shape == StrikeShape::Swing)) shown.offset.y += Muzzle().y;
    Show(shown, writer.colour);
    // The step is shorter by the body's radius, so that his front and not his middle ends at the
    // reach: 5 with a radius of 1.2 is a move of 3.8.
    if (strike.shape == StrikeShape::Rush)
      Move({.at = strike.at, .lasts = strike.lasts, .reach = strike.reach - BodyRadius(), .pierces = true});
  }

  void Help(const Blow& blow, float at) {
    // Help for oneself needs only a small ball. Otherwise an enemy's own reach counts, and a hero
    // has none in the tables.
    const float reach = blow.target == Protocol::HitTarget::Myself ? 0.5f : action.threat ? action.threat->reach : friendsReach;
    Collider(at, 0.15f, blow.order, {false, {0, chestHeight, 0}, vec3(reach * 2)}, {0, chestHeight, 0}, "IsSyncPosition: true");
    Show({.at = at, .lasts = 1.2f, .name = blow.heals ? "heal" : "aura", .size = vec3(std::max(BodyRadius(), 1.0f))},
         blow.heals ? "green" : writer.colour);
    if (blow.target == Protocol::HitTarget::Friends)
      Show({.at = at, .lasts = 0.8f, .name = "ring", .size = vec3(reach / 2)}, blow.heals ? "green" : "gold");
  }

  // Red on the ground, as large as what the strike will touch.
  void Warn(const Cue& strike, float from, float to) {
    // The volume is the same that Strike() uses, so the red area follows when the hits change.
    // Cones and rushes keep the line, shots get a narrow one.
    const Volume volume = VolumeOf(strike, BodyRadius());
    Cue warning{.at = from, .lasts = to - from, .name = "warningline", .size = {volume.size.x, 1, strike.reach}, .turn = strike.turn};
    if (strike.shape == StrikeShape::Shot) {
      warning.size.x = 0.8f;
    } else if (strike.shape == StrikeShape::Drop) {
      warning = {.at = from, .lasts = to - from, .name = "warningcircle", .on = "Target", .size = {dropRadius, 1, dropRadius}};
    } else if (!volume.isBox && strike.shape != StrikeShape::Rush) {
      warning.name = "warningcircle";
      warning.offset.z = volume.centre.z;
      // Circles are sized by their radius, hence half of the volume.
      warning.size = {volume.size.x / 2, 1, volume.size.x / 2};
    }
    Show(warning, "red", false);
  }

  std::string Write() const {
    std::string text = "{name: " + name + ", library: " + writer.set.LibraryPath() + ", events: [";
    for (const auto& [at, line] : lines) text += "\n    {time: " + Written(at) + ", " + line + "},";
    return text + "]}";
  }

  const std::string name;
  const Clip& clip;

private:
  float BodyRadius() const { return action.threat ? action.threat->bodyRadius : 1.2f; }
  vec3 Muzzle() const {
    // An enemy's shots leave from the front of his body at 0.55 of its height, but no higher than
    // 1.2: a height of 2 gives 1.1.
    return action.threat ? vec3(0, std::min(action.threat->bodyHeight * 0.55f, 1.2f), BodyRadius()) : vec3(0, 0.9f, 0.6f);
  }

  std::string TemplateOf(const std::string& effect, const std::string& colour) const {
    const std::string bundle = ActionEffect(effect, colour);
    // An effect that no bundle holds is refused here, where the clip that wants it can still be
    // named.
    if (!writer.bundles.Has(bundle)) clip.name.Refuse(Format("the clip {0} needs the effect {1} in {2}", name, effect, colour));
    return "{template: " + bundle + '}';
  }

  void Add(const Cue& cue) {
    switch (cue.kind) {
      case Cue::Kind::Strike: return;  // the blows decide
      case Cue::Kind::Effect: return Show(cue, writer.colour);
      case Cue::Kind::Move: return Move(cue);
      case Cue::Kind::Sound: return Sound(cue.at, cue.name);
      case Cue::Kind::Behaviour: return Do(cue.at, cue.name, ", " + cue.fields);
      case Cue::Kind::Call: lines.emplace(cue.at, "method: " + cue.name); return;
    }
  }

  void Move(const Cue& cue) {
    // A step backwards, with a negative reach, may pass through others just as a piercing one
    // does.
    Do(cue.at, "Move",
       ", Duration: " + Written(cue.lasts) + ", Parameter: {OffsetOnPlane: [0, " + Written(cue.reach) +
           "], Easing: OutSine, Front: " + (cue.on == "Target" ? "Target" : "None") +
           ", HasPenetratable: " + Flag(cue.pierces || cue.reach < 0) + ", StopDistance: " + Written(stopBeforeTarget) + "}");
  }

  void Show(const Cue& cue, const std::string& colour, bool outlastsClip = true, std::optional<vec3> from = {}) {
    const std::string place = cue.on.empty()       ? ""
                              : cue.on == "Target" ? ", SpawnPoint: Target"
                                                   : ", SpawnPoint: Locator, SetParent: true, Locator: " + cue.on;
    // Without `from` both placements are equal and the effect stays where it is.
    const auto placement = [&](vec3 offset) { return "{Offset: " + Written(offset) + ", Rotation: " + Written(cue.turn) + "}"; };
    Do(cue.at, "SpawnPooledEffect",
       ", Duration: " + Written(cue.lasts) + ", From: " + placement(from.value_or(cue.offset)) + ", To: " + placement(cue.offset) +
           ", Parameter: {Effect: " + TemplateOf(cue.name, colour) + ", EffectSize: " + Written(cue.size) + place +
           ", Easing: InQuart, IsTraversal: true, IsClockwise: true, HasUnstoppable: " + Flag(outlastsClip) + "}");
  }

  void Collider(float at, float lasts, int order, const Volume& volume, vec3 from, const std::string& anchor) {
    // The collider travels from `from` to the centre of the volume while it lasts. Passing the
    // centre itself keeps it in place.
    const auto placement = [&](vec3 offset) { return "{Offset: " + Written(offset) + ", Scale: " + Written(volume.size) + "}"; };
    Do(at, "SpawnCollider",
       ", Duration: " + Written(lasts) + ", From: " + placement(from) + ", To: " + placement(volume.centre) +
           ", Parameter: {Collider: {template: Battle/Hit" + (volume.isBox ? "Box" : "Sphere") + "}, HitOrder: " + std::to_string(order) +
           ", Easing: InQuart, " + anchor + "}");
  }

  void Shoot(const Cue& strike, int order, const std::string& missile) {
    // An enemy's missile is narrower to the touch than it looks by more than a hero's.
    const vec3 thickness = strike.size * (action.threat ? 0.6f : 0.9f);
    Do(strike.at, "SpawnProjectile",
       ", Duration: " + Written(strike.reach / (action.threat ? enemyShotSpeed : shotSpeed)) +
           ", Parameter: {Effect: " + TemplateOf(missile, writer.colour) + ", EffectSize: " + Written(strike.size) +
           ", Offset: " + Written(Muzzle() + strike.offset) + ", YRotation: " + Written(strike.turn) +
           ", ColliderScale: " + Written(vec3(thickness.x, 1.2f, thickness.z)) + ", Range: " + Written(strike.reach) +
           ", HitOrder: " + std::to_string(order) + ", IsPenetratable: " + Flag(strike.pierces) + "}");
    Show({.at = strike.at, .lasts = 0.3f, .name = "muzzle", .offset = Muzzle() + strike.offset, .size = strike.size * 0.6f}, writer.colour);
  }

  // It is let go high above the target when the warning begins, so that it comes down where the warning lies.
  void Drop(const Cue& strike, int order, const std::string& missile) {
    const float warnedAt = strike.at - dropSeconds, falls = dropSeconds + 0.04f;
    const vec3 above(0, dropHeight, 0);
    // The ball starts 14 above the target and InQuart moves it slowly at first, so it comes near
    // the ground only at the end of the fall, when the warning is over.
    Collider(warnedAt, falls, order, {false, {0, -chestHeight, 0}, vec3(dropRadius * 2)}, above, "SpawnPoint: Target");
    Show({.at = warnedAt, .lasts = falls, .name = missile, .on = "Target", .size = vec3(3)}, writer.colour, false, above);
    Show({.at = warnedAt, .lasts = dropSeconds + 0.7f, .name = "impact", .on = "Target", .size = vec3(dropRadius)}, writer.colour, false);
  }

  const ClipWriter& writer;
  const Action& action;
  std::multimap<float, std::string> lines;
};

std::vector<std::string> ClipWriter::Write(const std::string& clip, const Action& action) const {
  // A list, because `start` and the strikes point to its elements, which must not move when
  // further phases are added.
  std::list<Events> phases;
  Events& start = phases.emplace_back(*this, action, clip);
  for (const std::string& next : {start.clip.loop, start.clip.end})
    if (!next.empty()) phases.emplace_back(*this, action, next);

  // Each strike remembers its phase, since its time counts from the beginning of that clip.
  std::vector<std::pair<Events*, Cue>> strikes;
  for (Events& phase : phases)
    for (const Cue& cue : phase.clip.cues)
      if (cue.kind == Cue::Kind::Strike) strikes.emplace_back(&phase, cue);
  // What follows takes the first strike for granted as soon as there are blows.
  if (strikes.empty() && !action.blows.empty())
    start.clip.name.Refuse("expected a strike in the clip " + clip + ", since the tables give it hits to deal");

  std::vector<Blow> harms;
  for (const Blow& blow : action.blows) {
    if (blow.target == Protocol::HitTarget::Opponents)
      harms.push_back(blow);
    else
      strikes.front().first->Help(blow, strikes.front().second.at);
  }
  // Strikes share the blows in order; blows that are left over follow the last strike.
  const std::size_t count = harms.empty() ? 0 : std::max(strikes.size(), harms.size());
  for (std::size_t index = 0; index < count; ++index) {
    const std::size_t own = std::min(index, strikes.size() - 1);
    // This is a copy. The changes below do not reach `strikes`, so the sounds further down still
    // go by the times and shapes of the clip.
    auto [phase, strike] = strikes[own];
    const Blow& blow = harms[index * harms.size() / count];
    strike.at += furtherBlowGap * static_cast<float>(index - own);
    if (action.threat) {
      // For enemies the tables decide over the clip, as the players have to meet the reach and
      // width given there.
      strike.shape = blow.shape.value_or(strike.shape);
      strike.reach = action.threat->reach;
      strike.width = action.threat->width;
      // A strike in a later clip is warned of until the start clip ends, because the warning is an
      // event of the start clip.
      const float until = phase == &start ? strike.at : start.clip.Length();
      const bool falls = strike.shape == StrikeShape::Drop;
      const float from = falls ? until - dropSeconds : aimSeconds;
      // One warning serves for blows that fall on the same ground. Drops and turned strikes land
      // elsewhere and get their own.
      if (index == 0 || falls || strike.turn != 0) start.Warn(strike, from, until);
      if (index == 0) start.Sound(from, "enemy/SE_warn");
      // Too short a warning is noted as a problem and the clip is still written. A drop at 1.1 s
      // leaves 0.92 s, less than the second it needs.
      if (until - aimSeconds < (falls ? dropSeconds : action.threat->leastWarning))
        problems.insert(Format("{0}:{1}: the clip {2} warns for {3} s only", start.clip.name.file, start.clip.name.line, clip,
                               Written(until - aimSeconds)));
    }
    phase->Strike(strike, blow.order);
  }

  if (action.threat) {
    // He stops turning after 0.15 s, just before the warning appears at 0.18 s, so that what is
    // painted on the ground keeps its direction.
    start.Do(0, "RotateWhile", ", Duration: " + Written(aimSeconds - 0.03f) + ", Parameter: {DegreePerSecond: 720}");
    if (!strikes.empty()) strikes.front().first->Sound(strikes.front().second.at, "enemy/SE_attack");
  } else {
    if (action.aims) start.Do(0, "Retarget");
    if (!action.skillMotion && !strikes.empty()) {
      const auto& [phase, strike] = strikes.front();
      // The swing is heard slightly before it hits, but not before the clip begins.
      phase->Sound(std::max(strike.at - 0.04f, 0.0f), TakeOf("weapon/SE_swing", action.turn));
      if (action.endsChain) phase->Sound(strike.at, "element/SE_blow");
    }
  }
  if (action.skillMotion && !strikes.empty()) {
    start.Sound(0, SkillSound::Gather);
    const auto& [lastPhase, last] = strikes.back();
    const SkillSound help = std::ranges::any_of(action.blows, &Blow::heals) ? SkillSound::Heal : SkillSound::Bless;
    // Every strike but the last gets the light sound. The last one tells by its shape, or by the
    // kind of help, what the skill was.
    for (const auto& [phase, strike] : std::span(strikes).first(strikes.size() - 1)) phase->Sound(strike.at, SkillSound::Flurry);
    lastPhase->Sound(last.at, harms.empty() ? help : SoundOfLastBlow(last.shape));
  }
  // While a hero casts, the world is dark and nothing touches him.
  if (action.skillMotion) {
    start.Do(0, "StartInvincible");
    start.Sound(0, "cv/011");
    // The light returns with the first strike, if that is in the start clip. Otherwise the start
    // clip has to bring it back itself, near its end.
    start.Do(!strikes.empty() && strikes.front().first == &start ? strikes.front().second.at : start.clip.Length() * 0.9f, "EndBlackOut");
    // Begins in the first phase and ends in the last, which are the same clip when nothing
    // follows.
    phases.back().Do(phases.back().clip.Length() * 0.9f, "EndInvincible");
  }

  std::vector<std::string> texts;
  for (const Events& phase : phases) texts.push_back(phase.Write());
  return texts;
}

std::string ActionEffect(std::string_view shape, std::string_view colour) {
  // The shape "orb" in "red" is artassets/effects/quelms/actions/ef_orb_red.quelm. Events looks
  // effects up by this path, so their bundles have to be named by it as well.
  return Format("artassets/effects/quelms/actions/ef_{0}_{1}.quelm", shape, colour);
}

}  // namespace Radez::QV::Tools::Figures
