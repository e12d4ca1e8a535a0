#pragma once
// The notice behind a draw's banner. Nobody writes it: rates, guarantee and bonus are read off the tables that the server draws by, so it
// cannot promise anything else. Its sentences stand in texts/gacha.yaml.
#include "protocol/tables/Gachas.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// For those whose row has none.
void AddGachaNotices(const Path& content, std::string_view language, std::vector<Protocol::Gacha>& gachas);
// The text of all that they follow from.
std::string SourcesOfGachaNotices(const Path& content);

}  // namespace Radez::QV::Tools
