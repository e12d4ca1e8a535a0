#pragma once
// Content is what designers edit: scenes, templates, settings, texts and the theme, as YAML that the game reads as it is.
//
//   - name: HomeTopScreen                  # an object; a scene is a list of them, a template has one
//     active: false                        # also: tag, layer, position, rotation (degrees), scale, rect
//     components:
//       - HomeTopScreenPresenter: {title: Words/Home, closeButton: none}
//     children:
//       - template: ui/Button              # a copy of templates/ui/Button.yaml, with changes
//         name: startButton
//         set: {Label.text: Words/Start}
//
// References to objects and components are set by name. A field that the file does not mention takes the nearest object below that is
// named like the field; in a record like `tab`, the search starts at the object named `tab`, if there is one. A written name or path
// ("Panel/Buttons/Ok") is looked for from there outwards through the whole file; `none` keeps the field empty.
//
// A record that is only a list may be written as that list, and one that begins with a field `Default` as that value.
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/data/Files.h"

namespace Engine {

namespace Content {

// Where content lies. Every file is looked for in each folder in turn: the designers' own first, then what the packer made. From now on
// Scenes::Load finds its scenes there.
void Open(std::vector<Path> folders);
std::optional<Path> FindFile(std::string_view name);   // "resources/Icons/gold.png"
std::vector<Path> FindFiles(std::string_view folder);  // those directly in it

// A reference that found nothing, for the content check.
struct Unwired {
  std::string File;  // "scenes/HomeScene.yaml"
  int Line;
  std::string Object;     // "HomeTopScreen/Footer"; empty in settings
  std::string Component;  // or the class of the settings
  std::string Field;      // "closeButton", "tabs.icon"
  std::string Wanted;     // what the file says, empty when it does not mention the field
};
// In all files that have been read.
std::vector<Unwired> UnwiredReferences();

// The game's names for layers, so that content may use them: `const Content::LayerNames names(EnumNamesOf(Layer{}));`
struct LayerNames {
  explicit LayerNames(std::span<const EnumName> names);
};

}  // namespace Content

}  // namespace Engine
