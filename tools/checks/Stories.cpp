/*
 * Checks the stories in two rounds, both run by one Theatre. The first runs each script in the
 * languages without playing it, and keeps the names of the bundles it registers as packed notes.
 * The second puts the hashes of those bundles into its recipe and plays the story down each way,
 * so a changed picture or sound leads to a new performance though the script is the same. The
 * first round has to be made before the second is planned, because planning reads the notes.
 */
#include "tools/Stories.h"
#include "engine/core/Scenes.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/MessagePack.h"
#include "engine/data/Text.h"
#include "engine/ui/RectTransform.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneNames.h"
#include "game/talk/dialogue/TypewriterEffect.h"
#include "game/talk/player/StageHandlers.h"
#include "game/talk/script/TalkEngine.h"
#include "game/talk/stage/TalkStage.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/checks/Checks.h"
#include "tools/checks/Device.h"
#include "tools/checks/Findings.h"

namespace Radez::QV::Tools {
namespace {

using AssetManagements::AssetBundleReferenceData;
using AssetManagements::AssetBundleReferenceDataPtr;
using SceneManagements::PlayTalkArgument;
using Talk::InteractiveEvent;
using Talk::TalkEngine;
using Talk::Steps::Dialogue;

// The answers to a story's questions, counted up like digits until every way has been gone.
class Ways {
public:
  // Gives answers from 1 to count. Questions already met on this way get the recorded answer
  // again; a new one starts at 1. This relies on the story asking the same questions as long as
  // the answers are the same.
  int Answer(std::size_t count) {
    if (asked == given.size()) given.push_back({1, static_cast<int>(count)});
    return given[asked++].answer;
  }
  // Drops the last questions that have had all their answers, then raises the one before. Two
  // questions with 2 and 3 answers give 1-1, 1-2, 1-3, 2-1, 2-2, 2-3, and then false. Since
  // dropped questions are recorded anew, another answer may lead to other questions, or to none.
  bool HasNext() {
    asked = 0;
    while (!given.empty() && given.back().answer >= given.back().count) given.pop_back();
    if (!given.empty()) ++given.back().answer;
    return !given.empty();
  }

private:
  struct Given {
    int answer, count;
  };
  std::vector<Given> given;
  // How many questions the current way has asked; HasNext sets it back for the next one.
  std::size_t asked = 0;
};

// A stage without an audience: the game's own scripts, figures and motions, but no time passes.
class Theatre {
public:
  Theatre(const OutputFolder& output, const BundleBuild& bundles, std::string package)
      : output(output), bundles(bundles), package(std::move(package)) {}

  // Runs the script in each language: all that it names must be there, and each page must fit its box. Gives the bundles that it needs.
  std::vector<std::string> Read(const Story& story) {
    // A set, so that a bundle named in several languages stands in the notes once.
    std::set<std::string> named;
    Findings findings;
    Enter();
    for (const std::string_view language : Engine::Localization::Languages) {
      if (!findings.IsEmpty()) break;  // the others would say the same
      Engine::Localization::Use(language);
      Run(story, findings, [&](TalkEngine& engine, Broker& broker, Subscriptions& subscriptions) {
        Listen(engine, broker, subscriptions, story, named, findings);
      });
    }
    // Comes before Raise, so that a story with mistakes does not leave its scenes to the next one.
    Leave();
    findings.Raise();
    return {named.begin(), named.end()};
  }

  // Plays it with all that takes time done at once.
  void Play(const Story& story) {
    Findings findings;
    // Recording starts before Enter and is taken after Leave, so errors logged while scenes come
    // and go count too.
    Engine::Log::Recording log;
    Enter();
    Run(
        story, findings, [](auto&...) {},
        [&](TalkEngine& engine, Broker& broker, Subscriptions& subscriptions) {
          Talk::TalkStage stage;
          const Routine loading = stage.Load(engine, [this](const std::vector<std::string>& names) {
            return Engine::FromRoutine<AssetBundleReferenceDataPtr>(
                [this, names](const auto& observer, Engine::CancelFlag) { return LoadBundles(names, observer); });
          });
          while (!loading.HasEnded()) Engine::FrameLoop::Step();
          // Made when the stage has finished loading, and before the timeline plays, so that the
          // handlers are there for its first event.
          const Talk::StageHandlers handlers(broker, engine, stage, Engine::NewObject("curtain")->AddComponent<Engine::Image>());
          Ways ways;
          // The key receives the number that Ways picks, between 1 and the number of items.
          broker.Receive<InteractiveEvent<Dialogue::Choose>>()
              .Subscribe([&](const auto& choice) { engine.SetChoice(choice.Arguments.Key, ways.Answer(choice.Arguments.Items.size())); })
              .AddTo(subscriptions);
          // Skipping has to be set before the first Play. The loop steps no frames, so each Play
          // must be over when Subscribe returns; otherwise HasNext would count on before the
          // questions were asked. A story without questions plays once, and an error on one way
          // does not keep the others from being played.
          engine.Timeline().SkipAll();
          do engine.Timeline().Play().Subscribe([] {}, [&](const std::exception_ptr& error) { Tell(engine, story, error, findings); });
          while (ways.HasNext());
        });
    Leave();
    for (const Engine::Log::Recording::Entry& entry : log.Take())
      if (entry.IsException || entry.Severity == Engine::Log::Level::Error) Tell(story, entry.Text, findings);
    findings.Raise();
  }

private:
  using Part = std::function<void(TalkEngine& engine, Broker& broker, Subscriptions& subscriptions)>;

  // The Device is made for the first story that has to run and stays for those after it. It comes
  // before the scene, so that the scene finds the packed rows.
  void Enter() {
    if (!device) device.emplace(output);
    Finish(Engine::Scenes::Load(std::string(SceneManagements::SceneNames::Talk)));
  }
  // Takes all loaded scenes, because LoadBundles may have added some to the talk scene.
  static void Leave() {
    for (const Engine::Scene scene : Engine::Scenes::All()) Finish(Engine::Scenes::Unload(scene.Name()));
  }
  // Waits by stepping the frame loop itself, so an operation that never completes would hold up
  // the packer for good.
  template <class T>
  static T Finish(const Engine::Operation<T>& operation) {
    while (!operation.IsDone()) Engine::FrameLoop::Step();
    return operation.Result();
  }

  // Sets up an engine for one run. The subscriptions are declared last and so end first, while
  // broker and engine still exist. `before` is called ahead of the script because events sent
  // while it runs would otherwise find no listener; `after` is left out when the script fails.
  // Errors other than ScriptError pass through to the caller.
  void Run(const Story& story, Findings& findings, const Part& before, const Part& after = {}) const {
    Broker broker;
    TalkEngine engine(broker);
    Subscriptions subscriptions;
    if (story.code == PlayTalkArgument::TutorialStory) engine.InitializeTutorial();
    before(engine, broker, subscriptions);
    try {
      engine.Run(story.code, package, story.script);
      if (after) after(engine, broker, subscriptions);
    } catch (const Engine::ScriptError&) { Tell(engine, story, std::current_exception(), findings); }
  }

  // The handlers outlive this call, so they hold `tell` and the page by value. What `tell` refers
  // to, the engine, the story and the findings, belongs to the callers and lasts for the whole
  // run.
  void Listen(TalkEngine& engine, Broker& broker, Subscriptions& subscriptions, const Story& story, std::set<std::string>& named,
              Findings& findings) const {
    // The line is asked for at the moment of the mistake, so it is the one that the script has
    // reached.
    const auto tell = [&](const std::string& mistake) { Tell(story, engine.Describe(engine.Line(), mistake), findings); };
    const auto expectToFit = [tell](const std::string& text) {
      if (!Fits(text)) tell("this is longer than its page: " + text);
    };
    const auto on = [&]<class Record>(std::type_identity<Record>, auto action) {
      broker.Receive<Record>().Subscribe(std::move(action)).AddTo(subscriptions);
    };
    on(std::type_identity<Talk::Steps::RegisterAsset>(), [this, tell, &named](const auto& asset) {
      if (!bundles.Has(asset.AssetName)) tell("there is no " + asset.AssetName);
      named.insert(asset.AssetName);
    });
    // Shared by three handlers: Begin empties it, each Word adds to it, and End measures the whole
    // page.
    const auto page = std::make_shared<std::string>();
    on(std::type_identity<Dialogue::Page::Begin>(), [page](const auto&) { page->clear(); });
    on(std::type_identity<Dialogue::Word>(), [page](const auto& word) { *page += word.Content; });
    on(std::type_identity<Dialogue::Page::End>(), [page, expectToFit](const auto&) { expectToFit(*page); });
    on(std::type_identity<Dialogue::Choose>(), [tell, expectToFit](const auto& choice) {
      if (choice.Items.empty()) tell("there is nothing to choose from");
      for (const std::string& answer : choice.Items) expectToFit(answer);
    });
  }

  // Measures with the label of the loaded talk scene, so Enter has to come first. Width and height
  // must both be within the label's own size; the label keeps the text that was measured.
  static bool Fits(const std::string& text) {
    Engine::Label& label = Engine::FindObject<Talk::TypewriterEffect>()->TextMesh();
    label.SetText(text);
    return glm::all(glm::lessThanEqual(label.PreferredSize(), Engine::RectTransform::Of(label.Transform())->Size()));
  }

  // The game says "story 1001, line 12: ..."; whoever packs wants to know the file.
  static void Tell(const Story& story, std::string_view told, Findings& findings) {
    const std::string name = Engine::Format("story {0}", story.code);
    std::string place = story.file;
    if (told.starts_with(name + ", line ")) {
      told.remove_prefix(name.size() + 7);
      place += ':' + std::string(told.substr(0, told.find(':')));
      told.remove_prefix(told.find(':') + 2);
    } else if (told.starts_with(name + ": ")) {
      told.remove_prefix(name.size() + 2);
    }
    findings.Add(place, std::string(told));
  }
  // Throws the error again to learn its type, since only a ScriptError can be described with its
  // line by the engine.
  static void Tell(const TalkEngine& engine, const Story& story, const std::exception_ptr& error, Findings& findings) {
    try {
      std::rethrow_exception(error);
    } catch (const Engine::ScriptError& mistake) { Tell(story, engine.Describe(mistake), findings); } catch (const std::exception& other) {
      Tell(story, other.what(), findings);
    }
  }

  // --- Bundles; what a story has used is there for the next ---

  Routine LoadBundles(std::vector<std::string> names, Engine::Observer<AssetBundleReferenceDataPtr> observer) {
    // Names and observer are taken by value, because the coroutine goes on after its caller has
    // returned. Results are sent in the order of the names, and completion once at the end.
    for (const std::string& name : names) {
      // AllFor has to include the name itself, or open.at(name) below would throw. What is open
      // already is not read again.
      for (const std::string& needed : bundles.AllFor(name))
        if (Engine::BundlePtr& bundle = open[needed]; !bundle)
          bundle = Engine::Bundles::Open(Engine::ReadBundle(output.Read("bundles/" + needed)));
      const AssetBundleReferenceData::Source source{.Descriptor = std::make_shared<AssetManagements::AssetBundleDescriptor>(name)};
      if (open.at(name)->IsScene()) {
        const auto scene = co_await Engine::Scenes::Load(Path(name).stem());
        observer.OnNext(std::make_shared<AssetBundleReferenceData>(source, scene.value()));
      } else {
        const auto loaded = co_await open.at(name)->LoadAll();
        observer.OnNext(std::make_shared<AssetBundleReferenceData>(source, loaded->Objects, loaded->Keeper));
      }
    }
    observer.OnCompleted();
  }

  const OutputFolder& output;
  const BundleBuild& bundles;
  std::string package;
  std::optional<Device> device;  // once a story has changed
  std::map<std::string, Engine::BundlePtr> open;
};

}  // namespace

void CheckStories(OutputFolder& output, const BundleBuild& bundles, const Path& content) {
  const std::vector<Story> stories = StoriesIn(content);
  if (stories.empty()) return;
  const std::string package = PackageOfStories(content);
  Theatre theatre(output, bundles, package);
  const auto notesOf = [](const Story& story) { return Engine::Format("checks/stories/{0}", story.code); };
  // The recipe leaves the bundles out, so these notes can be older than the bundles; the loop
  // below looks for names that have gone.
  for (const Story& story : stories)
    output.Plan(notesOf(story), CheckRecipe("script").Add(package).Add(story.script),
                [&theatre, &story] { return Engine::Pack(theatre.Read(story)); });
  // The loop below reads the notes, so they have to exist by then.
  output.Make(OutputFolder::Hands::One);

  for (const Story& story : stories) {
    Recipe recipe = CheckRecipe("play");
    recipe.Add(package).Add(story.script);
    for (const auto& name : Engine::Unpack<std::vector<std::string>>(output.Read(notesOf(story)))) {
      if (!bundles.Has(name)) theatre.Read(story);  // it has gone since then: this says from where
      // Includes what the bundle needs in turn, so a change further down has the story played
      // again.
      for (const std::string& needed : bundles.AllFor(name)) recipe.Add(output.HashOf("bundles/" + needed));
    }
    output.Plan(notesOf(story) + ".played", std::move(recipe), [&theatre, &story] {
      theatre.Play(story);
      return Bytes();
    });
  }
  // The plans refer to theatre and stories, which end with this function, so they have to be
  // carried out here.
  output.Make(OutputFolder::Hands::One);
}

}  // namespace Radez::QV::Tools
