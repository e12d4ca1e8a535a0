/*
 * Gives story scripts their functions and tables. Calling a step function packs its arguments into
 * a record and publishes it on the broker, in the order in which the script makes its calls; the
 * name generators instead return a string to the script. The step functions share one counter,
 * which stops a script that takes too many steps. Binding has to be done before a script uses the
 * names.
 */
#include "game/talk/script/Bindings.h"

#include "engine/core/NameId.h"
#include "engine/data/Text.h"
#include "game/talk/script/Invocations.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Talk {

namespace {
using Engine::NameId;
using Steps::BlendParameters;
using Steps::Id;
using Text = std::string;
}  // namespace

template <class Record>
void TalkScriptBindings::Publish(const Record& record) {
  // Counts before publishing: with a limit of 30,000 that step still goes out, and the next one
  // throws instead. The count is not reset, so it covers all that runs through this object.
  if (++stepCount > MostSteps) throw Engine::ScriptError("", "the story has too many steps");
  provider.Publish(record);
}

// The fields cannot be deduced from the name, so each call lists their types, in the order of the
// record. Braces refuse narrowing, so a float listed for an integer field does not compile.
template <class Record, class... Fields>
void TalkScriptBindings::Step(const std::string& name) {
  // Holds a pointer to this object, which must therefore live as long as the script can call the
  // function.
  script.Function(name, [this](Fields... fields) { Publish(Record{std::move(fields)...}); });
}

// For records whose fields differ from what the script passes. The plus sign before a lambda turns
// it into a function pointer, from which record and argument types are deduced; a bare lambda
// would not match.
template <class Record, class... Arguments>
void TalkScriptBindings::Step(const std::string& name, Record (*make)(Arguments...)) {
  script.Function(name, [this, make](Arguments... arguments) { Publish(make(std::move(arguments)...)); });
}

template <class Enum>
void TalkScriptBindings::RegisterEnum() {
  std::vector<std::pair<std::string, double>> entries;
  // The empty enum value only selects the overload by its type.
  for (const Engine::EnumName& each : EnumNamesOf(Enum{})) entries.emplace_back(each.Name, static_cast<double>(each.Value));
  // The table is named after the type, as in Talk_AssetTypeId, so renaming the enum in C++ also
  // renames what scripts must use.
  script.SetTable(Engine::Format("Talk_{0}", Engine::Detail::WithoutNamespaces(Engine::TypeName<Enum>())), entries);
}

// Leaves out the tutorial step, which needs its own call to BindTutorial.
void TalkScriptBindings::BindAll() {
  BindAssetNames();
  RegisterEnum<AssetTypeId>();
  RegisterEnum<AudioTypeId>();
  BindStructure();
  BindStage();
  BindPuppets();
  BindDialogue();
}

void TalkScriptBindings::BindTutorial() { Step<Steps::Tutorial::ShowUserContract>("Tutorial_ShowUserContract"); }

void TalkScriptBindings::BindAssetNames() {
  using Names = AssetManagements::AssetNamingConventions;
  // These functions publish nothing and do not count as steps. The kind completes the name, so
  // "Effect" becomes QV_AssetNameGenerator_Effect.
  const auto generator = [this](const std::string& kind, auto make) { script.Function("QV_AssetNameGenerator_" + kind, make); };
  generator("CharacterModel", &Names::CharacterModel);
  generator("MapScene", &Names::MapScene);
  generator("CharacterAnimatorController", &Names::TalkCharacterAnimatorController);
  generator("FacialAnimatorController", &Names::FacialAnimatorController);
  generator("LookAtAnimatorController", &Names::LookAtAnimatorController);
  generator("AudioLibrary", &Names::TalkSound);
  generator("FlowLine", &Names::TalkFlowLine);
  generator("ObjectModel", &Names::ObjectModel);
  generator("WeaponModel", &Names::WeaponModel);
  generator("EnemyModel", &Names::EnemyModel);
  generator("EnemyAnimatorController", &Names::TalkEnemyAnimatorController);
  generator("ObjectAnimatorController", &Names::TalkObjectAnimatorController);
  generator("Effect", [](Text name) {
    // The name is a copy and can be changed in place. The cast is needed because tolower is
    // undefined for negative char values. "Fire_01" ends up as
    // artassets/effects/quelms/fire_01.quelm.
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return Engine::Format("artassets/effects/quelms/{0}.quelm", name);
  });
}

void TalkScriptBindings::BindStructure() {
  using namespace Steps;
  Step<Settings::SetAutoModeWaitTime, float>("Talk_SetAutoModeWaitTime");
  Step<ReadyToStart>("Talk_ReadyToStart");
  Step<RegisterAsset, std::int32_t, Text>("Vidivuvi_RegisterAsset");
  Step<Signal::Send, Id>("Vidivuvi_Signal_Send");
  Step<Signal::Receive, Id>("Vidivuvi_Signal_Receive");
  Step<Signal::Reset, Id>("Vidivuvi_Signal_Reset");
  Step<WaitFor::Time, float>("Vidivuvi_WaitFor_Time");
  Step<Timeline::Block::Begin>("Vidivuvi_Timeline_Block_Begin");
  Step<Timeline::Block::End>("Vidivuvi_Timeline_Block_End");
  Step<Timeline::Track::Begin, Id>("Vidivuvi_Timeline_Track_Begin");
  Step<Timeline::Track::End>("Vidivuvi_Timeline_Track_End");
  Step(
      "Vidivuvi_ConditionalBranch_Begin", +[](Id key, Engine::Script::Function condition) {
        // The condition is not called here: the function itself travels in the record, and its
        // result is left to whoever receives it.
        return ConditionalBranch::Begin{key, Engine::Script::Value(condition)};
      });
  Step<ConditionalBranch::End>("Vidivuvi_ConditionalBranch_End");
}

void TalkScriptBindings::BindStage() {
  using namespace Steps;
  // Texts and integers stand in pairs here, so two swapped arguments of the same type would still
  // compile. Check the order against the record's fields.
  Step<AudioPlayer::Play, Text, Text, std::int32_t, std::int32_t>("Vidivuvi_AudioPlayer_Play");
  Step<AudioPlayer::Stop, Text, Text, std::int32_t, std::int32_t>("Vidivuvi_AudioPlayer_Stop");
  Step(
      "Vidivuvi_FlowLine_Start", +[](Text name, Text layer, Text state) {
        // Only the state becomes a NameId; the layer stays text.
        return FlowLine::Start{name, layer, NameId(state)};
      });
  Step<FlowLine::Bind, Text, Id, Text>("Vidivuvi_FlowLine_Bind");
  Step<Location::SetLocationActive, Text, bool>("Vidivuvi_Location_SetLocationActive");
  Step<Location::BindToPuppet, Text, Text, Id>("Vidivuvi_Location_BindToPuppet");
  Step(
      "Vidivuvi_Effect_Curtain_SetColor", +[](float r, float g, float b, float a, float duration) {
        // The inner braces gather four numbers into the color: 0, 0, 0, 1, 0.5 gives the color {0,
        // 0, 0, 1} and the duration 0.5.
        return Effect::Curtain::SetColor{{r, g, b, a}, duration};
      });
  Step<Effect::Play, Id>("Vidivuvi_Effect_Play");
  Step<Effect::Stop, Id>("Vidivuvi_Effect_Stop");
}

void TalkScriptBindings::BindPuppets() {
  using Steps::Puppet;
  Step<Puppet::BindAsset, Text, Id>("Vidivuvi_Puppet_BindAsset");
  Step<Puppet::SetActive, Id, bool>("Vidivuvi_Puppet_SetActive");
  Step(
      "Vidivuvi_Puppet_Translate", +[](Id id, float x, float y, float z) {
        return Puppet::Translate{id, {x, y, z}};
      });
  Step(
      "Vidivuvi_Puppet_Rotate", +[](Id id, float x, float y, float z) {
        // The three angles are turned into a rotation before publishing, so receivers do not deal
        // with angles.
        return Puppet::Rotate{id, Engine::FromEuler(x, y, z)};
      });
  Step(
      "Vidivuvi_Puppet_Scaling", +[](Id id, float x, float y, float z) {
        return Puppet::Scaling{id, {x, y, z}};
      });
  Step(
      "Vidivuvi_Puppet_Attach", +[](Id id, Text bone, Id attachment) {
        return Puppet::Attach{id, NameId(bone), attachment};
      });
  Step(
      "Vidivuvi_Puppet_PlayAnimation", +[](Id id, Text layer, Text state, float transition) {
        return Puppet::PlayAnimation{id, layer, NameId(state), transition};
      });
  Step<Puppet::LookAt, Id, float, float, float>("Vidivuvi_Puppet_LookAt");
  Step<Puppet::LookAtTarget, Id, Id, float>("Vidivuvi_Puppet_LookAtTarget");
  Step<Puppet::Mouth, Id, BlendParameters, float>("Vidivuvi_Puppet_Mouth");
  Step(
      "Vidivuvi_Puppet_PlayMouthAnimation", +[](Id id, Text state, float transition) {
        return Puppet::PlayMouthAnimation{id, NameId(state), transition};
      });
  Step<Puppet::Eye, Id, BlendParameters>("Vidivuvi_Puppet_Eye");
  // Unlike the mouth, the eye takes a state without a transition time.
  Step(
      "Vidivuvi_Puppet_PlayEyeAnimation", +[](Id id, Text state) {
        return Puppet::PlayEyeAnimation{id, NameId(state)};
      });
  Step<Puppet::SwitchAutoBlink, Id, bool>("Vidivuvi_Puppet_SwitchAutoBlink");
  Step<Puppet::SetAutoBlinkParameter, Id, float, float>("Vidivuvi_Puppet_SetAutoBlinkParameter");
  Step<Puppet::Brow, Id, BlendParameters, float>("Vidivuvi_Puppet_Brow");
}

void TalkScriptBindings::BindDialogue() {
  using Steps::Dialogue;
  Step<Dialogue::Page::Begin, bool>("Vidivuvi_Dialogue_Page_Begin");
  Step<Dialogue::Page::End, bool>("Vidivuvi_Dialogue_Page_End");
  Step<Dialogue::Page::Visibility, bool>("Vidivuvi_Dialogue_Page_Visibility");
  Step<Dialogue::Speech, Text>("Vidivuvi_Dialogue_Speech");
  Step<Dialogue::Narration>("Vidivuvi_Dialogue_Narration");
  Step<Dialogue::Word, Text, bool>("Vidivuvi_Dialogue_Word");
  Step<Dialogue::SpeechRate, float>("Vidivuvi_Dialogue_SpeechRate");
  // The texts arrive as one list under one id, so a choice among three counts as a single step.
  Step<Dialogue::Choose, Id, std::vector<Text>>("Vidivuvi_Dialogue_Choose");
}

}  // namespace Radez::QV::Talk
