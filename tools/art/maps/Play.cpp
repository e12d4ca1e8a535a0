/*
 * Reads a map's description into a Play: goal, gimmicks, treasures and the trigger text for its
 * scene. All gimmicks are read first and get their ids; triggers are written only then, so a task
 * may name a gimmick that stands further down. Writing them also notes which waves are called and
 * whether a task wins, and the last checks rest on that. The kit supplies the kinds, the short
 * forms of tasks and the triggers that all maps share.
 */
#include "tools/art/maps/Play.h"

#include "engine/data/Text.h"
#include "tools/Bundles.h"
#include "tools/art/maps/BattleView.h"

namespace Radez::QV::Tools::MapKit {
namespace {

using Protocol::EnemyRank;

// What the kit says, as if it stood at that line of the map. The short form of a task has "$" where its argument goes.
ContentNode WithArgument(ContentNode form, const ContentNode& argument, int line) {
  // A form that is just "$" becomes the whole argument, be it a list or a map. Elsewhere the
  // argument's text replaces the first "$" of each text: "Maps/$" with Hello gives "Maps/Hello".
  if (form.Says("$")) return argument;
  form.line = line;
  if (const std::size_t place = form.text.find('$'); place != std::string::npos) form.text.replace(place, 1, argument.text);
  for (ContentNode& item : form.items) item = WithArgument(std::move(item), argument, line);
  return form;
}

// Good for one Read, which moves the Play out. The file, kit and enemies are held by reference.
class PlayReader {
public:
  PlayReader(const Entry& file, const std::string& fileName, const GimmickKit& kit, const Play::Enemies& enemies)
      : file(file), fileName(fileName), kit(kit), enemies(enemies) {}

  Play Read() {
    play.goal = file.Need<std::uint16_t>("goal");
    play.isPlayedTogether = file.Get("together", false);
    play.isLastStand = file.Get("lastStand", false);
    Add("start", {.form = ContentNode::Form::Map, .line = file.At("start").line}, {file.Need<vec2>("start")});
    // The start's node has no name for Add to enter, so it is entered here. It must be the first
    // Add to get id 1.
    ids["start"] = 1;
    for (const ContentNode& node : file.List("gimmicks")) ReadGimmick(node);
    // A second pass, as IdOf finds a name only once its gimmick is added. Nothing is added from
    // here on, so references into the vector hold.
    for (Gimmick& gimmick : play.gimmicks) {
      const GimmickKit::Kind& kind = kit.kinds.at(gimmick.kind);
      const auto here = [&](const ContentNode& form) {
        return WithArgument(form, TextNode(gimmick.name, gimmick.node.line), gimmick.node.line);
      };
      gimmick.triggers = Triggers(gimmick.node, here(kind.triggers), here(kind.usualCondition));
    }
    play.triggers = Triggers(file.Node(), WithArgument(kit.everywhere, file.At("theme"), file.At("theme").line), {});
    // calledWaves and canBeWon are complete only now, since the map's own triggers may start waves
    // or win too.
    for (const Gimmick& gimmick : play.gimmicks)
      if (gimmick.kind == "wave" && !gimmick.node.Find("waiting") && !calledWaves.contains(gimmick.id))
        gimmick.node.Refuse("no trigger starts this wave, as `start: " + gimmick.name + "` would");
    if (!canBeWon) file.Node().Refuse("no trigger wins this map");
    return std::move(play);
  }

private:
  // The id is the place in the vector plus one, so play.gimmicks[id - 1] finds the gimmick again.
  // The returned reference lasts until the next Add, which may move the vector. A made-up name
  // such as chest2 does not enter ids, so tasks cannot call it.
  Gimmick& Add(const std::string& kind, const ContentNode& node, std::vector<vec2> places) {
    const auto id = static_cast<std::int32_t>(play.gimmicks.size() + 1);
    const ContentNode* name = node.Find("name");
    if (name && !ids.emplace(name->text, id).second) name->Refuse("two gimmicks are named " + name->text);
    if (const int chance = kit.kinds.at(kind).treasureChance; chance > 0) play.treasures.push_back({id, 0, chance});
    return play.gimmicks.emplace_back(
        Gimmick{.id = id, .name = name ? name->text : kind + std::to_string(id), .kind = kind, .node = node, .places = std::move(places)});
  }

  void ReadGimmick(const ContentNode& node) {
    // The kind is the first key that the kit knows, so `name` may stand before it.
    const auto kind = std::ranges::find_if(Entry(node).Node().keys, [&](const std::string& key) { return kit.kinds.contains(key); });
    if (kind == node.keys.end()) Choose(kit.kinds, TextNode(node.keys.empty() ? "" : node.keys[0], node.line));
    if (*kind == "start" || *kind == "enemy") node.Refuse("a map has one start, and its enemies stand in waves");
    const Entry entry(node, {*kind, "name", "turn", "above", "size", "to", "with", "then", "triggers", "waiting", "short"});
    if (*kind == "wave") return ReadWave(entry);
    const bool isLine = *kind == "wall" || *kind == "belt";
    std::vector<vec2> places = isLine ? entry.All<vec2>(*kind) : std::vector{entry.Need<vec2>(*kind)};
    if (isLine && (places.size() != 2 || places[0] == places[1])) entry.At(*kind).Expected("the two ends of a line");
    if (*kind == "spring") places.push_back(entry.Need<vec2>("to"));
    Add(*kind, node, std::move(places));
  }

  // Enemies are added before their wave and have the lower ids: right after the start, a wave of
  // two enemies gets 4, and they get 2 and 3.
  void ReadWave(const Entry& wave) {
    std::vector<std::int32_t> members;
    for (const ContentNode& each : wave.List("wave")) {
      const ContentNode node = each.IsList() ? SpeltOut(each) : each;
      const Entry entry(node,
                        {"enemy", "at", "name", "count", "every", "atOnce", "delay", "rank", "weaker", "mind", "only", "then", "triggers"});
      Gimmick& spawner = Add("enemy", node, {entry.Need<vec2>("at")});
      spawner.spawning = ReadSpawning(entry, wave.Get("waiting", false));
      // From rank Key upwards an enemy holds a treasure at 100 percent, unless `only` keeps it
      // from some difficulty. Its internal id is 1; that of a kind's treasure is 0.
      if (spawner.spawning->rank >= EnemyRank::Key && !entry.Find("only")) play.treasures.push_back({spawner.id, 1, 100});
      members.push_back(spawner.id);
    }
    // Must come before the wave is added, which takes the place of its last enemy: without
    // members, back() would be some earlier gimmick.
    if (members.empty()) wave.At("wave").Expected("enemies");
    Add("wave", wave.Node(), play.gimmicks.back().places).members = std::move(members);
  }

  // [101, x, z]
  static ContentNode SpeltOut(const ContentNode& list) {
    // [101, -2, 14] becomes {enemy: 101, at: [-2, 14]}, so ReadWave reads both forms alike.
    if (list.items.size() != 3) list.Expected("an enemy and its place, like [101, -2, 14]");
    const ContentNode place{.form = ContentNode::Form::List, .line = list.line, .items = {list.items[1], list.items[2]}};
    return {.form = ContentNode::Form::Map, .line = list.line, .keys = {"enemy", "at"}, .items = {list.items[0], place}};
  }

  const Protocol::Enemy& RowOf(const ContentNode& id) const {
    const auto found = enemies.find(ReadPlainValue<std::uint16_t>(id));
    if (found == enemies.end()) id.Refuse("there is no enemy " + id.text + " in Enemies");
    return found->second;
  }

  Gimmick::Spawning ReadSpawning(const Entry& entry, bool isWaiting) const {
    static const std::map<std::string, EnemyRank> ranks{{"Key", EnemyRank::Key}, {"Boss", EnemyRank::Boss}};
    static const std::map<std::string, bool> isHard{{"Normal", false}, {"Hard", true}};
    const ContentNode& id = entry.At("enemy");
    // Both levels are looked up by the enemy that the map names: with `extreme: {105: 905}`, 105
    // is replaced, not what comes for it on Hard.
    const auto replacement = [&](std::string_view level, std::uint16_t otherwise) {
      const ContentNode* stronger = file.Find(level) ? file.At(level).Find(id.text) : nullptr;
      return stronger ? static_cast<std::uint16_t>(RowOf(*stronger).Id) : otherwise;
    };
    Gimmick::Spawning spawning{.enemy = static_cast<std::uint16_t>(RowOf(id).Id),
                               .rank = entry.Find("rank") ? Choose(ranks, entry.At("rank")) : static_cast<EnemyRank>(RowOf(id).EnemyRank),
                               .count = entry.Get("count", 1),
                               .atOnce = entry.Get("atOnce", 1),
                               .levelsBelow = entry.Get("weaker", 0),
                               .every = entry.Get("every", 0.0f),
                               .delay = entry.Get("delay", 0.0f),
                               .isWaiting = isWaiting,
                               .mind = entry.Get<std::string>("mind", "")};
    // A count of 3 with `every: 4` passes. A count of 3 with 0.5 is refused, and so is a count of
    // 1 with 4.
    if (spawning.count < 1 || (spawning.count > 1) != (spawning.every >= 1))
      entry.Node().Refuse("more than one enemy need both a `count` and at least 1 second for `every`");
    spawning.hardEnemy = replacement("hard", spawning.enemy);
    // Must stand between the two replacements, as Extreme falls back on what is left for Hard.
    // With `hard: {101: 301}`, enemy 101 gives 101, 301, 301; `only: Hard` makes that 0, 301, 301,
    // and `only: Normal` 101, 0, 0.
    if (entry.Find("only")) (Choose(isHard, entry.At("only")) ? spawning.enemy : spawning.hardEnemy) = 0;
    if (spawning.hardEnemy != 0) spawning.extremeEnemy = replacement("extreme", spawning.hardEnemy);
    return spawning;
  }

  // --- Triggers ---

  std::string Triggers(const ContentNode& owner, const ContentNode& standing, const ContentNode& usualCondition) {
    // Each task becomes a trigger of its own with the same condition, so a `do` of two tasks
    // counts as two triggers, and a short form that stands for a list counts once for each of its
    // tasks. Names become ids in tasks, not in conditions.
    std::string list;
    const auto add = [&](const ContentNode* condition, const ContentNode& tasks, bool isDisabled) {
      // A kind without `usually` passes no condition, nor does the map itself: there each trigger
      // must say `when`, and `then` is refused.
      if (!condition && usualCondition.IsNothing()) tasks.Refuse("a trigger here needs a `when`");
      if (!tasks.IsList()) tasks.Expected("a list of tasks");
      const ContentNode& when = condition ? *condition : usualCondition;
      CheckClassName(when.IsText() ? when : Entry(when).At("type"), "a condition, like IsBroken");
      for (const ContentNode& each : tasks.items)
        for (const ContentNode& task : Expanded(each)) {
          if (Entry(task).At("type").Says("SetCameraman")) BattleView::CheckTask(task);
          list += Engine::Format("{condition: {0},{1}        task: {2}{3}},{4}        ",
                                 when.IsText() ? "{type: " + when.text + '}' : Written(when), WrittenFrom(fileName, when.line),
                                 Written(WithIds(task)), isDisabled ? ", disabled: true" : "", WrittenFrom(fileName, task.line));
        }
    };
    const auto addAll = [&](std::span<const ContentNode> triggers) {
      for (const ContentNode& node : triggers) {
        const Entry trigger(node, {"when", "do", "disabled"});
        add(trigger.Find("when"), trigger.At("do"), trigger.Get("disabled", false));
      }
    };
    // The owner's own come first, so that a designer can count them for SetTriggerActive.
    addAll(Entry(owner).List("triggers"));
    if (const ContentNode* tasks = owner.Find("then")) add(nullptr, *tasks, false);
    addAll(standing.items);
    return '[' + list + ']';
  }

  std::vector<ContentNode> Expanded(const ContentNode& task) const {
    if (const ContentNode* type = task.Find("type")) {
      CheckClassName(*type, "a task, like FinishMap");
      return {task};
    }
    // `open: gate` takes the kit's form for open and puts gate in place of its "$". A bare word
    // has an empty argument. A form that is a list yields several tasks.
    if (!task.IsText() && task.keys.size() != 1) task.Expected("a task with its `type`, or a short form like `open: gate`");
    const ContentNode& form = Choose(kit.tasks, task.IsText() ? task : TextNode(task.keys[0], task.line));
    const ContentNode whole = WithArgument(form, task.IsText() ? ContentNode{.line = task.line} : task.items[0], task.line);
    return whole.IsList() ? whole.items : std::vector{whole};
  }

  ContentNode WithIds(ContentNode task) {
    for (std::size_t index = 0; index < task.keys.size(); ++index) {
      const std::string& key = task.keys[index];
      ContentNode& value = task.items[index];
      // Counts even in a trigger that begins disabled: only the presence of such a task is
      // checked.
      if (key == "result" && value.Says("Win")) canBeWon = true;
      // A key that ends with "IDs" does not end with "ID", so it passes on to the list below.
      // There a single name becomes a list of one: with gate as 3, `wallIDs: gate` gives [3].
      if (key.ends_with("ID")) value = IdOf(key, value);
      if (!key.ends_with("IDs")) continue;
      if (!value.IsList()) value = {.form = ContentNode::Form::List, .items = {value}};
      for (ContentNode& name : value.items) name = IdOf(key, name);
    }
    return task;
  }

  ContentNode IdOf(const std::string& field, const ContentNode& name) {
    static const std::map<std::string, std::string> kindsByField{{"wallIDs", "wall"},    {"groupIDs", "wave"},  {"spawnerIDs", "enemy"},
                                                                 {"spawnerID", "enemy"}, {"timerIDs", "timer"}, {"playerID", "start"}};
    const std::int32_t id = Choose(ids, name);
    if (const auto wanted = kindsByField.find(field); wanted != kindsByField.end() && play.gimmicks[id - 1].kind != wanted->second)
      name.Refuse(name.text + " is no " + wanted->second);
    // Naming a wave in groupIDs counts as calling it, whatever the task's type.
    if (field == "groupIDs") calledWaves.insert(id);
    return TextNode(std::to_string(id), name.line);
  }

  const Entry& file;
  const std::string& fileName;
  const GimmickKit& kit;
  const Play::Enemies& enemies;
  Play play;
  std::map<std::string, std::int32_t> ids;
  std::set<std::int32_t> calledWaves;
  bool canBeWon = false;
};

}  // namespace

GimmickKit::GimmickKit(const Engine::Path& content) {
  const Description description = Description::Of(content, File);
  description.Read([&] {
    const Entry file(description.node, {"kinds", "tasks", "everywhere", "archive"});
    file.ForEachIn("kinds", [&](const std::string& name, const ContentNode& node) {
      const Entry kind(node, {"template", "is", "looks", "usually", "triggers", "treasure", "reached"});
      const auto optional = [&](std::string_view key) { return kind.Find(key) ? kind.At(key) : ContentNode(); };
      // The values follow the order of Kind's fields. `is: Chest` would give GimmickBehaviorChest.
      // A missing `usually` or `triggers` leaves an empty node, and with a treasure of 0 Add notes
      // none.
      kinds[name] = {kind.Get<std::string>("template"),
                     "GimmickBehavior" + kind.Need<std::string>("is"),
                     kind.Get<std::string>("looks"),
                     optional("usually"),
                     optional("triggers"),
                     kind.Get("treasure", 0),
                     kind.Get("reached", false)};
    });
    file.ForEachIn("tasks", [&](const std::string& name, const ContentNode& form) { tasks[name] = form; });
    everywhere = file.At("everywhere");
    archive = file.At("archive");
  });
}

Play Play::Read(const Entry& file, const std::string& fileName, const GimmickKit& kit, const Enemies& enemies) {
  return PlayReader(file, fileName, kit, enemies).Read();
}

// Counts enemies, not spawners: two that agree in enemy, rank and levels, with counts of 3 and 2,
// add up to 5. Those absent at this level are left out.
Play::Roster Play::RosterAt(Protocol::LevelType level) const {
  Roster roster;
  for (const Gimmick& gimmick : gimmicks) {
    if (gimmick.kind == "box") ++roster[{WoodBoxEnemy, EnemyRank::MinionBroken, 0}];
    if (const auto& spawning = gimmick.spawning; spawning && spawning->EnemyAt(level) != 0)
      roster[{spawning->EnemyAt(level), spawning->rank, spawning->levelsBelow}] += spawning->count;
  }
  return roster;
}

}  // namespace Radez::QV::Tools::MapKit
