#include "tools/Packer.h"

#if __has_feature(address_sanitizer)
#include <sanitizer/lsan_interface.h>
#endif

#include "engine/data/content/Content.h"
#include "tools/Announces.h"
#include "tools/Bundles.h"
#include "tools/Sounds.h"
#include "tools/Sprites.h"
#include "tools/Stories.h"
#include "tools/TableLinks.h"
#include "tools/Tables.h"
#include "tools/art/Art.h"
#include "tools/art/DeliveredModels.h"
#include "tools/art/Pickups.h"
#include "tools/art/Stages.h"
#include "tools/art/effects/Effects.h"
#include "tools/art/figures/Models.h"
#include "tools/art/illustrations/Illustrations.h"
#include "tools/art/maps/Maps.h"
#include "tools/art/town/Town.h"
#include "tools/art/worldmap/WorldMap.h"
#include "tools/checks/Checks.h"

namespace Radez::QV::Tools {

namespace {

// The game reads these where they lie, before those that the packer makes.
void CheckBuiltInPictures(const Path& content) {
  for (const Path& file : Engine::FilesBelow(content / "resources", ".png"))
    CheckDeliveredPicture(Engine::ReadFile(file), file.lexically_relative(content));
}

}  // namespace

Packing Pack(const Path& content, const Path& folder, const std::string& version) {
  OutputFolder output(folder, version);
  Engine::Content::Open({content, output.Workbench(), folder});
  CheckBuiltInPictures(content);
  PlanTables(output, content);
  CheckTables(content);
  BundleBuild bundles(output, content);
  PlanSprites(output, bundles, content);
  PlanSounds(output, bundles, content);
  PlanEffects(output, bundles, content);
  if (std::filesystem::exists(content / "parts/pickups")) PlanPickups(bundles);
  output.Make();
  PlanMaps(bundles, content);
  PlanStories(bundles, content);
  PlanWorldMap(output, bundles, content);
  PlanStages(output, bundles, content);
  PlanTown(output, bundles, content);
  PlanIllustrations(output, bundles, content);
  PlanAnnounces(output, content);
  std::vector<std::string> problems = PlanPictures(output, bundles);  // for what has none yet
  std::ranges::move(Figures::PlanFigures(output, bundles, content), std::back_inserter(problems));
  bundles.Make();
  CheckTerms(output, content);
  CheckScenes(output, content);
  CheckWorld(output, bundles, content);
  CheckStories(output, bundles, content);
#if __has_feature(address_sanitizer)
  // What leaks isn't put down as done, or the next packing would no longer say so.
  if (output.MadeCount() > 0 && __lsan_do_recoverable_leak_check()) throw std::runtime_error("the packer leaks");
#endif
  output.Finish();
  bundles.Publish();
  return {output.MadeCount(), std::move(problems)};
}

}  // namespace Radez::QV::Tools
