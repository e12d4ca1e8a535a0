/*
 * Reckons the time to read the texts in sight, counting each only once.
 */
#include "driver/Leisure.h"

#include "driver/Sight.h"

namespace Radez::QV::Roads {
namespace {

// Without its tags, figures, blanks and stops.
std::string LettersOf(std::string_view text) {
  std::string letters;
  bool isInTag = false;
  for (const unsigned char letter : text) {
    if (letter == '<' || letter == '>') isInTag = letter == '<';
    if (!isInTag && (std::isalpha(letter) || letter >= 0x80)) letters += static_cast<char>(letter);
  }
  return letters;
}

}  // namespace

Seconds Leisure::Read() {
  std::size_t unread = 0;
  // Texts that differ only in figures are the same here: after "Level 3", "Level 4" takes no time.
  // 32 new letters take 2 s.
  for (const std::string& text : Sight::Texts())
    if (const auto [letters, isNew] = known.insert(LettersOf(text)); isNew) unread += letters->size();
  return Seconds(static_cast<double>(unread) / LettersPerSecond);
}

}  // namespace Radez::QV::Roads
