#pragma once
// The functions and tables that story scripts are written against. Their names and the order of their arguments are fixed: stories outlive
// versions of the game.
#include "engine/script/Interpreter.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Talk {

class TalkScriptBindings {
public:
  // A script that takes more steps does not come to an end. The longest story has a tenth of them.
  static constexpr int MostSteps = 30'000;

  // The steps are published on the broker, which outlives the script.
  TalkScriptBindings(Engine::Interpreter& script, Broker& provider) : script(script), provider(provider) {}

  void BindAll();
  void BindTutorial();

private:
  void BindAssetNames();
  void BindStructure();
  void BindStage();
  void BindPuppets();
  void BindDialogue();

  template <class Enum>
  void RegisterEnum();
  // A function whose arguments are the fields of its record, or what `make` makes one of.
  template <class Record, class... Fields>
  void Step(const std::string& name);
  template <class Record, class... Arguments>
  void Step(const std::string& name, Record (*make)(Arguments...));
  template <class Record>
  void Publish(const Record& record);

  Engine::Interpreter& script;
  Broker& provider;
  int stepCount = 0;
};

}  // namespace Radez::QV::Talk
