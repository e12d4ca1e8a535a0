#include "engine/data/Localization.h"

#include "engine/core/Single.h"
#include "engine/data/Content.h"
#include "engine/data/ContentNode.h"
#include "engine/data/Log.h"

namespace Engine {
namespace {

struct Texts {
  std::string language;
  std::map<std::string, std::string, std::less<>> byTerm;
  std::set<std::string, std::less<>> missing;  // told once
};

}  // namespace

void Localization::Use(std::string_view language) {
  const auto nameOf = [](std::string_view each) { return "texts/" + std::string(each) + ".yaml"; };
  std::optional<Path> file = Content::FindFile(nameOf(language));
  if (!file) {
    language = "en";
    file = Content::FindFile(nameOf(language));
  }
  const std::string name = nameOf(language);
  if (!file) throw NotFoundError(name, "the game has no texts");
  ContentNode terms = ParseContent(ReadText(*file), name);
  Texts texts{.language = std::string(language)};
  InContentFile(name, [&] {
    if (!terms.IsMap()) terms.Expected("terms with their texts");
    for (std::size_t index = 0; index < terms.items.size(); ++index) {
      ContentNode& text = terms.items[index];
      if (!text.IsText() && !text.IsNothing()) text.Expected("a text");
      texts.byTerm.emplace(std::move(terms.keys[index]), std::move(text.text));
    }
  });
  Single<Texts>() = std::move(texts);
}

const std::string& Localization::Language() { return Single<Texts>().language; }

const std::string* Localization::Find(std::string_view term) {
  const auto& texts = Single<Texts>().byTerm;
  const auto found = texts.find(term);
  return found == texts.end() ? nullptr : &found->second;
}

std::string Localize(std::string_view term) {
  if (const std::string* text = Localization::Find(term)) return *text;
  Texts& texts = Single<Texts>();
  if (!texts.language.empty() && !term.empty() && texts.missing.emplace(term).second) Log::Warn("There is no text for {}", term);
  return std::string(term);
}

}  // namespace Engine
