/*
 * Estimates the worst cost of a Lua pattern search without running it. MostStepsOfSearch walks the
 * pattern item by item, TakeItem turns each item into the set of letters it matches, and
 * LongestRun tells how far a repetition of that set can reach in the text. The factors are
 * multiplied as doubles, so a huge product does not wrap.
 */
#include "engine/script/TextPattern.h"

#include <algorithm>
#include <bitset>
#include <cctype>

namespace Engine::Script {

namespace {

using Letters = std::bitset<256>;

// "%a"; a capital stands for all others.
Letters LettersOfClass(unsigned char name) {
  static constexpr struct {
    char name;
    int (*holds)(int);
  } classes[] = {{'a', std::isalpha}, {'c', std::iscntrl}, {'d', std::isdigit}, {'g', std::isgraph}, {'l', std::islower},
                 {'p', std::ispunct}, {'s', std::isspace}, {'u', std::isupper}, {'w', std::isalnum}, {'x', std::isxdigit}};
  Letters letters;
  for (const auto& each : classes) {
    if (std::tolower(name) != each.name) continue;
    for (int letter = 0; letter < 256; ++letter) letters[letter] = each.holds(letter) != 0;
    return std::isupper(name) ? ~letters : letters;
  }
  // No class has this name, so the letter stands for itself, as in "%.".
  return letters.set(name);
}

// Takes what stands for one letter off the front of the pattern: "a", "%a", "." or "[^a-z%d]".
Letters TakeItem(std::string_view& pattern) {
  // At the end it gives 0 and takes nothing, so an unfinished pattern is still read to its end.
  const auto take = [&pattern] {
    const unsigned char letter = pattern.empty() ? 0 : pattern.front();
    pattern.remove_prefix(pattern.empty() ? 0 : 1);
    return letter;
  };
  const unsigned char first = take();
  if (first == '.') return Letters().set();
  if (first == '%') return LettersOfClass(take());
  if (first != '[') return Letters().set(first);

  const bool isInverted = pattern.starts_with('^');
  if (isInverted) take();
  Letters letters;
  // The first letter is taken before looking for the end, so "[]]" holds a "]".
  do {
    const unsigned char letter = take();
    if (letter == '%') {
      letters |= LettersOfClass(take());
    } else if (pattern.size() > 1 && pattern[0] == '-' && pattern[1] != ']') {
      take();
      const unsigned char last = take();
      // An int, because an unsigned char could never pass a last letter of 255.
      for (int each = letter; each <= last; ++each) letters.set(each);
    } else {
      letters.set(letter);
    }
  } while (!pattern.empty() && pattern.front() != ']');
  take();
  return isInverted ? ~letters : letters;
}

// For the letter a, "aabaaa" gives 3.
std::size_t LongestRun(const Letters& letters, std::string_view text) {
  std::size_t longest = 0, run = 0;
  for (const unsigned char letter : text) longest = std::max(longest, run = letters[letter] ? run + 1 : 0);
  return longest;
}

}  // namespace

// From each letter on, it tries each length that each repetition can have in this text.
double MostStepsOfSearch(std::string_view pattern, std::string_view text, bool isAnchored) {
  const double starts = static_cast<double>(text.size()) + 1;
  double steps = static_cast<double>(pattern.size()) * (isAnchored ? 1 : starts);
  bool readsAgain = false;  // "%b()" and "%1" go over the text at each try
  while (!pattern.empty()) {
    if (pattern.front() == '(' || pattern.front() == ')') {
      pattern.remove_prefix(1);
      continue;
    }
    const char kind = pattern.size() > 1 && pattern.front() == '%' ? pattern[1] : '\0';
    if (kind == 'b' || kind == 'f' || std::isdigit(static_cast<unsigned char>(kind))) {
      readsAgain |= kind != 'f';
      pattern.remove_prefix(std::min<std::size_t>(kind == 'b' ? 4 : 2, pattern.size()));
      // The set after "%f" matches between letters and is skipped, so it adds no factor.
      if (kind == 'f') TakeItem(pattern);
      continue;
    }
    const Letters letters = TakeItem(pattern);
    if (pattern.empty() || std::string_view("*+-?").find(pattern.front()) == std::string_view::npos) continue;
    // For "a*b" in "aaa": 3 letters times 4 starts is 12, times the 4 lengths from 0 to 3 is 48. A
    // '?' has two lengths.
    steps *= pattern.front() == '?' ? 2 : static_cast<double>(LongestRun(letters, text)) + 1;
    pattern.remove_prefix(1);
  }
  return readsAgain ? steps * starts : steps;
}

}  // namespace Engine::Script
