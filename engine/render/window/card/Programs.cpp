#include "engine/render/window/card/Programs.h"

#include "engine/device/Memory.h"
#include "engine/render/Display.h"
#include "engine/render/window/Shaders.h"
#include "engine/render/window/card/Textures.h"

namespace Engine::OnCard {
namespace {

// Programs come in a row, as a place appears. So long after the last one, those are made that are sure to come; then the compiler rests.
constexpr std::uint64_t FramesToCompile = 10;

// As many of the values as the program reads, if any.
void SetValues(const Ogre::GpuProgramParametersSharedPtr& program, const std::string& name, const float* values, std::size_t vectors) {
  if (const Ogre::GpuConstantDefinition* read = program->_findNamedConstantDefinition(name))
    program->setNamedConstant(name, values, std::min<std::size_t>(vectors, read->arraySize), 4);
}

}  // namespace

Programs::Program Programs::Load(Form form) {
  std::string head = "#version 330 core\n", words = "form";
  for (std::size_t bit = 0; bit < Forms::Words.size(); ++bit) {
    if (!(form >> bit & 1)) continue;
    head.append("#define ").append(Forms::Words[bit]).append("\n");
    words.append(" ").append(Forms::Words[bit]);
  }
  const auto make = [&](Ogre::GpuProgramType type, const std::string& source) {
    const Ogre::HighLevelGpuProgramPtr program = Ogre::HighLevelGpuProgramManager::getSingleton().createProgram(
        words + (type == Ogre::GPT_VERTEX_PROGRAM ? " vertices" : " pixels"), Ogre::RGN_INTERNAL, "glsl", type);
    program->setSource(head + source);
    program->load();
    if (program->hasCompileError()) throw DisplayError("The graphics card refuses the program " + words + ".");
    return program;
  };
  const bool isMesh = form & Forms::Mesh, isAtCorners = form & Forms::Corners;
  const std::string light = form & Forms::World ? Shaders::Light : "";
  Program made;
  made.vertex = make(Ogre::GPT_VERTEX_PROGRAM, (isAtCorners ? light : "") + (isMesh ? Shaders::MeshVertex : Shaders::QuadVertex));
  made.fragment = make(Ogre::GPT_FRAGMENT_PROGRAM, (isAtCorners ? "" : light) + (isMesh ? Shaders::MeshFragment : Shaders::QuadFragment));
  made.vertexValues = made.vertex->createParameters();
  if (form & Forms::Skinned) made.vertexValues->setNamedConstant("bones", Textures::BonesUnit);
  made.fragmentValues = made.fragment->createParameters();
  return made;
}

void Programs::Surround(const Card::Surroundings& surroundings) {
  view = surroundings;
  Leave();
}

void Programs::Use(Form form, bool adds, vec2 sheet, std::uint64_t frame) {
  const bool isOther = std::exchange(used, &programs[form]) != used, isAtCorners = form & Forms::Corners;
  if (!used->vertex) *used = Load(form);
  if (!std::exchange(used->isLinked, true)) {
    lastCompilation = frame;
    isCompilerAwake = true;
  }
  const Ogre::GpuProgramParametersSharedPtr& light = isAtCorners ? used->vertexValues : used->fragmentValues;
  const vec4 wanted(adds ? 0 : 1, sheet, 0);
  if (isOther) {
    system.bindGpuProgram(used->vertex->_getBindingDelegate());
    system.bindGpuProgram(used->fragment->_getBindingDelegate());
    SetValues(used->vertexValues, "view", &view.toClip[0][0], 5);
    SetValues(light, "scene", &view.eye[0], 6);
    SetValues(light, "lights", &view.sky[0], 12);
  }
  const bool isOtherLook = std::exchange(look, wanted) != wanted || isOther;
  if (isOtherLook) SetValues(light, "look", &look[0], 1);
  if (isOther || (isOtherLook && isAtCorners)) system.bindGpuProgramParameters(Ogre::GPT_VERTEX_PROGRAM, used->vertexValues, Ogre::GPV_ALL);
  if (isOtherLook && !isAtCorners) system.bindGpuProgramParameters(Ogre::GPT_FRAGMENT_PROGRAM, used->fragmentValues, Ogre::GPV_ALL);
}

// One program in a frame: each takes a millisecond, but the first after a rest twenty.
void Programs::RestCompiler(std::uint64_t frame) {
  if (!isCompilerAwake || frame < lastCompilation + FramesToCompile) return;
  const auto next = std::ranges::find_if(Forms::Usual, [this](Form form) { return !programs.contains(form); });
  if (next != Forms::Usual.end()) {
    programs[*next] = Load(*next);
    return;
  }
  isCompilerAwake = false;
  if (releaseCompiler) releaseCompiler();
  Device::ReturnCode("libLLVM");  // what many drivers compile with: 45 MB
}

}  // namespace Engine::OnCard
