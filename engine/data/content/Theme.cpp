/*
 * Looks up colours and numbers by the names that the theme file gives them. Looks reads the file
 * when it is constructed and fills two maps, which the functions of Theme reach through Single.
 * The Find functions give nothing for an unknown name, so callers can try other readings, while
 * ColourOf and NumberOf raise an error.
 */
#include "engine/data/content/Theme.h"

#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "engine/data/content/Content.h"
#include "engine/data/content/ContentNode.h"

namespace Engine {
namespace {

class Looks {
public:
  Looks() {
    const std::optional<Path> file = Content::FindFile(fileName);
    // Without a file the theme is empty, and each lookup finds nothing.
    if (!file) return;
    const ContentNode root = ParseContent(ReadText(*file), fileName);
    InContentFile(fileName, [&] {
      if (!root.IsMap()) root.Expected("groups of names");
      for (std::size_t index = 0; index < root.items.size(); ++index) ReadGroup(root.keys[index], root.items[index]);
    });
  }

  std::optional<Colour> FindColour(std::string_view text) const {
    // Text after the first space is an opacity: \"accent 50%\" gives the colour accent with an
    // alpha of 0.5. Without the percent sign or a number before it, nothing is found, even if the
    // name is known.
    const auto space = text.find(' ');
    const auto found = colours.find(text.substr(0, space));
    if (found == colours.end()) return std::nullopt;
    if (space == std::string_view::npos) return found->second;
    const std::string_view opacity = text.substr(space + 1);
    const auto percent = opacity.ends_with('%') ? Parse<float>(opacity.substr(0, opacity.size() - 1)) : std::nullopt;
    if (!percent) return std::nullopt;
    return found->second.WithAlpha(*percent / 100);
  }
  std::optional<double> FindNumber(std::string_view name) const {
    const auto found = numbers.find(name);
    return found == numbers.end() ? std::nullopt : std::optional(found->second);
  }

private:
  static constexpr const char* fileName = "theme.yaml";

  void ReadGroup(const std::string& group, const ContentNode& values) {
    if (!values.IsMap()) values.Expected("names with their values");
    for (std::size_t index = 0; index < values.items.size(); ++index) {
      const std::string& name = values.keys[index];
      const ContentNode& value = values.items[index];
      // This group alone holds colours; the names in it stand without a prefix, while those of
      // other groups get one.
      if (group == "colours") {
        // One may be named by those below it.
        std::optional<Colour> colour = FindColour(value.text);
        if (!colour) colour = Colour::FromHex(value.text);
        if (!colour) value.Expected("a colour like \"#e83750\" in quotes");
        // If a name comes twice, emplace keeps the first.
        colours.emplace(name, *colour);
      } else {
        const auto number = Parse<double>(value.text);
        if (!number) value.Expected("a number");
        // The name carries its group, so \"small\" in a group \"gap\" is found as \"gap.small\",
        // and two groups may use the same name.
        numbers.emplace(group + '.' + name, *number);
      }
    }
  }

  // The transparent comparison lets a string_view be looked up without making a string of it.
  std::map<std::string, Colour, std::less<>> colours;
  std::map<std::string, double, std::less<>> numbers;
};

// Turns a missing value into an error that carries the name, for callers that have nothing else to
// try.
template <class T>
T OrRaise(const std::optional<T>& found, std::string_view name) {
  if (!found) throw NotFoundError(std::string(name), "the theme has no such name");
  return *found;
}

}  // namespace

Colour Theme::ColourOf(std::string_view name) { return OrRaise(FindColour(name), name); }
double Theme::NumberOf(std::string_view name) { return OrRaise(FindNumber(name), name); }
std::optional<Colour> Theme::FindColour(std::string_view name) { return Single<Looks>().FindColour(name); }
std::optional<double> Theme::FindNumber(std::string_view name) { return Single<Looks>().FindNumber(name); }

}  // namespace Engine
