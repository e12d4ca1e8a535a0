/*
 * Loads the content files found for "texts" into one table of terms for each language, and answers
 * lookups from it. Use builds the tables aside and then puts them into the shared Single<Texts>.
 * Find, FindIn and Localize read from there, so they find nothing until Use has run.
 */
#include "engine/data/Localization.h"

#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/data/Translations.h"
#include "engine/data/content/Content.h"
#include "engine/data/content/ContentNode.h"

namespace Engine {
namespace {

using TextsByTerm = std::map<std::string, std::string, std::less<>>;
struct Texts {
  std::string language;
  // The keys are views of the constants in Languages, which outlive the map.
  std::map<std::string_view, TextsByTerm> spoken;
  std::set<std::string, std::less<>> missing;  // told once
};

}  // namespace

std::string_view Localization::Spoken(std::string_view language) {
  const auto found = std::find(std::begin(Languages), std::end(Languages), language);
  return found == std::end(Languages) ? Languages[0] : *found;
}

const ContentNode& Localization::TextIn(std::string_view language, const ContentNode& texts) {
  const ContentNode* text = texts.IsMap() ? texts.Find(language) : &texts;
  if (!text) texts.Refuse("this text has no " + std::string(language));
  // In {en: Well, then, ja: ...} the comma makes "then" a third key, more than there are
  // languages.
  if (texts.IsMap() && texts.items.size() > std::size(Languages))
    texts.Expected("a text for each language (one with a comma needs quotes)");
  if (!text->IsText() && !text->IsNothing()) text->Expected("a text");
  return *text;
}

void Localization::Use(std::string_view language) {
  Texts texts{.language = std::string(Spoken(language))};
  const std::vector<Path> files = Content::FindFiles("texts");
  if (files.empty()) throw NotFoundError("texts", "the game has none");
  for (const Path& file : files) {
    const std::string name = "texts/" + file.filename().string();
    const ContentNode terms = ParseContent(ReadText(file), name);
    InContentFile(name, [&] {
      if (!terms.IsMap()) terms.Expected("terms with their texts");
      // Fills each language, not just the one in use, so that FindIn can answer for the others. Of
      // a term that stands twice, emplace keeps the first text.
      for (const std::string_view each : Languages)
        for (std::size_t index = 0; index < terms.items.size(); ++index)
          texts.spoken[each].emplace(terms.keys[index], TextIn(each, terms.items[index]).text);
    });
  }
  // Reached only when all files were read; a failure before this leaves the old texts in use.
  // Pointers that Find gave into the old texts end here.
  Single<Texts>() = std::move(texts);
}

const std::string& Localization::Language() { return Single<Texts>().language; }

const std::string* Localization::Find(std::string_view term) { return FindIn(Language(), term); }

const std::string* Localization::FindIn(std::string_view language, std::string_view term) {
  const auto& spoken = Single<Texts>().spoken;
  const auto texts = spoken.find(language);
  if (texts == spoken.end()) return nullptr;
  const auto found = texts->second.find(term);
  return found == texts->second.end() ? nullptr : &found->second;
}

std::string Localize(std::string_view term) {
  if (const std::string* text = Localization::Find(term)) return *text;
  Texts& texts = Single<Texts>();
  // The insertion succeeds once for each term, so asking again logs nothing until Use starts a new
  // set.
  if (!texts.language.empty() && !term.empty() && texts.missing.emplace(term).second) Log::Warn("There is no text for {}", term);
  return std::string(term);
}

}  // namespace Engine
