/*
 * Loads banks under their file names but returns them by tag, so two tags with the same file share
 * one sheet.
 */
#include "game/ui/media/CueSheetPackage.h"

#include "game/ui/media/CueSheetManager.h"

namespace Radez::QV::Media {

REGISTER(CueSheetPackage)

std::map<std::string, Engine::CueSheetPtr> CueSheetPackage::AddCueSheets() const {
  std::map<std::string, Engine::CueSheetPtr> sheets;
  for (const CueSheet& each : CueSheets) {
    if (!each.BankFile) continue;
    // A failed load leaves its tag out of the map.
    if (auto sheet = CueSheetManager::AddCueSheet(each.BankFile->Name(), each.BankFile->Bytes())) sheets[each.Tag] = std::move(sheet);
  }
  return sheets;
}

}  // namespace Radez::QV::Media
