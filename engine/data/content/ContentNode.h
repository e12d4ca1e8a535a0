#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/data/Errors.h"

namespace Engine {

// What a content file says, before anybody knows what it means: texts, lists and maps, each with its line. A number is still a text.
struct ContentNode {
  enum class Form : std::uint8_t { Nothing, Text, List, Map };
  FIELDS(ContentNode, (Form, form), (std::int32_t, line), (std::string, text), (std::vector<std::string>, keys),
         (std::vector<ContentNode>, items))

  bool IsNothing() const { return form == Form::Nothing; }
  bool IsText() const { return form == Form::Text; }
  bool IsList() const { return form == Form::List; }
  bool IsMap() const { return form == Form::Map; }
  bool Says(std::string_view word) const { return IsText() && text == word; }
  // Of a map; null when the key is missing.
  const ContentNode* Find(std::string_view key) const;

  // Raise a ContentMistake here: "expected a number, found "gold"", or a sentence of one's own.
  [[noreturn]] void Expected(const std::string& what) const;
  [[noreturn]] void Refuse(const std::string& sentence) const;
};

// A mistake at a line of content. Who knows the file turns it into a FormatError.
struct ContentMistake {
  std::int32_t Line;
  std::string Text;
};

// YAML, without anchors. The file is named in the errors.
ContentNode ParseContent(std::string_view yaml, const std::string& file);

// Runs what reads the nodes of a file; its mistakes become a FormatError with file and line.
template <class Action>
auto InContentFile(const std::string& file, Action&& action) {
  try {
    return action();
  } catch (const ContentMistake& mistake) { throw FormatError(file + ':' + std::to_string(mistake.Line), mistake.Text); }
}

}  // namespace Engine
