#pragma once
// What all canvases show, in one list from back to front: for drawing, and for finding what lies under a finger.
#include <cstdint>

#include "engine/maths/Rect.h"
#include "engine/ui/Canvas.h"

namespace Engine {

class CanvasOrder {
public:
  // The list of this very moment; it is made anew when something has changed that it depends on.
  static CanvasOrder& Now();
  static void Changed();

  static constexpr std::int32_t None = -1;
  struct Item {
    Engine::Graphic* Graphic;
    RectTransform* Place;
    std::int32_t Group;  // the numbers are places in the lists below
    std::int32_t Clip;
    std::int32_t Receiver;  // none: nobody hears of touches on it
    std::int32_t Section;
  };
  struct Group {
    CanvasGroup* Component;
    std::int32_t Above;
  };
  struct Clip {
    RectTransform* Place;
    std::int32_t Above;
  };
  // What is drawn without a break: a canvas with a sorting of its own, and those inside it without.
  struct Section {
    const Canvas* Viewed;  // the nearest from here upwards that names a camera, or none
    int Layer;
    int Order;
    std::int32_t Count;
    std::int32_t Begin;
  };

  const std::vector<Item>& Items() const { return items; }
  const std::vector<Section>& Sections() const { return sections; }
  const std::vector<Raycaster*>& Receivers() const { return receivers; }
  const std::vector<Group>& Groups() const { return groups; }
  const std::vector<Clip>& Clips() const { return clips; }

  static Ref<Component> CameraOf(const Section& section) { return section.Viewed ? section.Viewed->WorldCamera() : Ref<Component>(); }
  static bool IsShown(const Section& section);
  float AlphaOf(std::int32_t group) const;
  bool TakesTouches(std::int32_t group) const;
  // The part of the canvases that is left of everything below a mask.
  Rect ClipOf(std::int32_t clip) const;

private:
  friend class Canvas;
  friend class Raycaster;
  struct Root {
    Engine::Canvas* Canvas;
    std::vector<int> Path;  // scene, then place among the siblings from the top down
  };
  struct Place {
    std::int32_t Group = None, Clip = None, Receiver = None, Section = None;
    const Canvas* Viewed = nullptr;
    bool IsDeaf = false;
  };

  void Make();
  void FindRoots();
  void Visit(Transform& node, Place place);
  void Sort();

  std::vector<Canvas*> canvases;  // enabled ones
  std::vector<Raycaster*> allReceivers;
  std::vector<Root> roots;
  std::vector<Item> items, unsorted;
  std::vector<Group> groups;
  std::vector<Clip> clips;
  std::vector<Section> sections;
  std::vector<std::int32_t> ranks;
  std::vector<Raycaster*> receivers;
  std::uint64_t treeVersion = 0;
  bool isStale = true;
};

}  // namespace Engine
