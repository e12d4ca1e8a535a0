/*
 * Joins the script files of the package into one text, in their listed order.
 */
#include "game/talk/script/TalkScriptPackage.h"

namespace Radez::QV {

REGISTER(TalkScriptPackage)

std::string TalkScriptPackage::ToString() const {
  std::string text;
  for (const Ref<Engine::DataFile>& file : contents) text.append(file->Text()).push_back('\n');
  return text;
}

}  // namespace Radez::QV
