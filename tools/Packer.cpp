#include "tools/Packer.h"

#include "engine/data/Content.h"
#include "tools/Bundles.h"
#include "tools/Sounds.h"
#include "tools/Sprites.h"
#include "tools/Tables.h"

namespace Radez::QV::Tools {

Packing Pack(const Path& content, const Path& folder, const std::string& version) {
  Engine::Content::Open({content, folder});
  OutputFolder output(folder, version);
  PlanTables(output, content);
  PlanSprites(output, content);
  PlanSounds(output, content);
  BundleBuild bundles(output, content);
  bundles.Publish();
  output.Finish();
  return {output.MadeCount(), bundles.Problems()};
}

}  // namespace Radez::QV::Tools
