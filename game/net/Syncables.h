#pragma once
#include <string_view>
#include <vector>

#include "protocol/api/Endpoint.h"

namespace Radez::QV::Networking {

// Puts the tables that an answer brought in the place of the old ones, and their versions into the set that is stored under the key. What
// fails leaves files and versions as they were, or at least versions that make the server send the tables again.
void WriteSyncables(std::string_view playerPrefsKey, std::vector<Protocol::SyncableData> tables);

}  // namespace Radez::QV::Networking
