#include "protocol/Version.h"

#include <algorithm>
#include <charconv>
#include <vector>

namespace Radez::QV::Protocol {
namespace {

std::vector<int> NumbersOf(std::string_view version) {
  std::vector<int> numbers;
  for (const char *at = version.data(), *end = at + version.size(); at < end; ++at)
    at = std::from_chars(at, end, numbers.emplace_back()).ptr;
  return numbers;
}

}  // namespace

bool IsOutdated(std::string_view version) { return !version.empty() && NumbersOf(version) < NumbersOf(GameVersion); }

}  // namespace Radez::QV::Protocol
