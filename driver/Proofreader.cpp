/*
 * Examines the canvases as they are drawn and names what looks wrong. Flaws and IsPictureMissing
 * go over the visible graphics through ForEachSeen, from back to front, while IsAllBlack goes from
 * the front and stops at the first thing that decides. ListsWithMore and TurnOver belong together:
 * the one finds lists that go on below, the other moves such a list on by a page until it returns
 * false.
 */
#include "driver/Proofreader.h"

#include <regex>

#include "driver/Sight.h"
#include "engine/ui/Screen.h"
#include "engine/ui/controls/ListView.h"
#include "engine/ui/quads/CanvasOrder.h"

namespace Radez::QV::Roads::Proofreader {
namespace {

using Engine::CanvasOrder;
using Engine::Rect;

constexpr float smallestLetters = 19.5f;  // the theme's text.small, less what fitting may miss it by

// The alpha of the group times that of the graphic's own colour; 0 when its section is not shown.
float OpacityOf(const CanvasOrder& order, const CanvasOrder::Item& item) {
  return order.IsShown(order.Sections()[item.Section]) ? order.AlphaOf(item.Group) * item.Graphic->Color().a : 0;
}

// The slack is how far the inner one may stick out on each side.
bool Covers(const Rect& outer, const Rect& inner, vec2 slack) {
  return glm::all(glm::lessThanEqual(outer.min - slack, inner.min)) && glm::all(glm::lessThanEqual(inner.max, outer.max + slack));
}

// Units for each part of the sheet: it grows with the size of the letter.
float Magnification(std::span<const Engine::Picture::Vertex> quad) {
  // Needs a quad with some height on the sheet. The sign is dropped because the sheet may count
  // the other way up.
  return (quad[1].position.y - quad[0].position.y) / std::abs(quad[1].uv.y - quad[0].uv.y);
}

// That of its first letter as it is drawn, after markup and after shrinking to fit; none for a label without letters.
std::optional<float> LetterSizeOf(Engine::Label& label) {
  // Compares the first quad drawn with an A placed at size 1: if it is magnified 24 times as much,
  // the letters have size 24. That holds only for quads from the font's own sheet, so a label that
  // begins with another texture has no size.
  Engine::Font& font = Engine::Label::Letters();
  const Engine::CanvasMesh& mesh = label.Mesh();
  if (mesh.Runs().empty() || mesh.Runs().front().Texture != font.Sheet()) return std::nullopt;
  std::array<Engine::Picture::Vertex, 4> ofSizeOne;
  Engine::Font::Place(ofSizeOne, font.Find(U'A'), vec2(0), 1, 0);
  return Magnification(mesh.Vertices()) / Magnification(ofSizeOne);
}

void ReadLabel(Engine::Label& label, const Engine::RectTransform& place, std::vector<std::string>& flaws) {
  // Finds whole texts such as "Quest/Title", and a placeholder such as "{0" anywhere. "HP/MP"
  // passes, as its second letter is a capital, and so does "On/Off", with only two letters before
  // the stroke.
  static const std::regex raw(R"(^[A-Z][a-z]\w+/\w+$|\{\d)");
  const std::optional<float> size = LetterSizeOf(label);
  if (!size) return;
  const auto note = [&](const std::string& what) {
    flaws.push_back(
        Engine::Format("\"{0}\" {1} ({2})", label.Text().substr(0, label.Text().find('\n')), what, Sight::PathOf(*label.Host())));
  };
  // A literal label is shown as it stands, so its text may look like a term.
  if (!label.Literal() && std::regex_search(label.Text(), raw)) note("is a raw term");
  if (*size < smallestLetters) note(Engine::Format("has only {0} points", std::lround(*size)));
  // The slack grows with the letters: at size 20 the text may stick out by 5 at the sides and by
  // 10 above and below.
  if (!Covers(place.Rect(), label.MeshBounds(), vec2(0.25f, 0.5f) * *size)) note("spills over its place");
}

// An image that has neither sprite nor shape is drawn as a rectangle of its colour, and nobody means a white one of a picture's size. A raw
// one without its texture is not drawn at all.
bool IsBlank(const Engine::Graphic& graphic, const Engine::RectTransform& place) {
  // Anything with a side of 24 or less passes, as thin lines and small dots may well be plain
  // white.
  constexpr float leastSide = 24;
  if (std::min(place.Size().x, place.Size().y) <= leastSide) return false;
  if (const auto* raw = dynamic_cast<const Engine::RawImage*>(&graphic)) return !raw->Texture();
  const auto* image = dynamic_cast<const Engine::Image*>(&graphic);
  // A white area as high as the smallest screen is not taken for a missing picture.
  return image && !image->Sprite() && !image->Shape() && image->Color() == Colour::White && place.Size().y < Engine::Screen::LeastUnits.y;
}

// What a player sees of the canvases, from back to front.
template <class Action>
void ForEachSeen(Action action) {
  // The areas read below are right only after the layout has been done.
  Engine::Ui::ForceLayout();
  const CanvasOrder& order = CanvasOrder::Now();
  for (const CanvasOrder::Item& item : order.Items()) {
    const vec2 middle = item.Place->WorldArea().Centre();
    // The middle decides: an item scrolled more than halfway out of its clip is not seen, nor is
    // one less than half opaque.
    if (OpacityOf(order, item) >= 0.5f && order.ClipOf(item.Clip).Contains(middle) && Engine::Screen::CanvasArea().Contains(middle))
      action(*item.Graphic, *item.Place);
  }
}

// At rest a page fills its list. Whatever a tap means then, he cannot know it.
bool StandsBetweenPages(const Engine::ListView& list) {
  const int first = list.StartDataIndex(), last = list.EndDataIndex();
  // With a single cell in view the list rests on a page; while it moves, two are to be expected.
  if (!list.IsActiveAndEnabled() || list.IsScrolling() || list.IsTweening() || first == last) return false;
  const int axis = list.Direction() == Engine::ListDirection::Horizontal ? 0 : 1;
  const Ref<Engine::ListCellView> cell = list.ViewOf(first);
  // Only a cell that takes up more than 90 percent of the list is a page; lists of smaller rows
  // may rest anywhere.
  return cell &&
         Engine::RectTransform::Of(cell->Transform())->Size()[axis] > Engine::RectTransform::Of(list.Transform())->Size()[axis] * 0.9f;
}

float HeightOf(const Engine::ScrollRect& list) { return Engine::RectTransform::Of(list.Transform())->Size().y; }
// Zero or less when the content fits, which callers take as nothing more to show.
float HiddenHeight(const Engine::ScrollRect& list) { return list.Content() ? list.Content()->Size().y - HeightOf(list) : 0; }

}  // namespace

std::string SplitPage() {
  for (const Ref<Engine::ListView>& list : Engine::FindObjects<Engine::ListView>())
    if (StandsBetweenPages(*list)) return Sight::PathOf(*list->Host());
  return "";
}

std::vector<Ref<Engine::ScrollRect>> ListsWithMore() {
  std::vector<Ref<Engine::ScrollRect>> lists = Engine::FindObjects<Engine::ScrollRect>();
  // Lists without a label have nothing to read. One that a touch cannot reach is left out too,
  // unless it is merely switched off, for then it can still be read.
  std::erase_if(lists, [](const Ref<Engine::ScrollRect>& list) {
    if (!list->IsActiveAndEnabled() || !list->Vertical() || list->IsMoving() || !list->GetComponentInChildren<Engine::Label>()) return true;
    const Sight::Touch touch = Sight::TouchOn(*list->Host());
    return HiddenHeight(*list) < 1 || (!touch.Point && touch.Hindrance != Sight::SwitchedOff);
  });
  return lists;
}

bool TurnOver(Engine::ScrollRect& list) {
  // The position runs from 1 at the top to 0 at the bottom. With a list 400 high and content of
  // 1000, 600 are hidden: the first call goes from 1 to a third, the second to 0, and the third
  // returns false.
  const float hidden = HiddenHeight(list), below = hidden * list.Position().y;
  if (below < 1) return false;
  list.SetPosition({list.Position().x, std::max(below - HeightOf(list), 0.0f) / hidden});
  return true;
}

std::vector<std::string> Flaws() {
  std::vector<std::string> flaws;
  // Only the first such list is reported, ahead of the graphics.
  if (const std::string list = SplitPage(); !list.empty()) flaws.push_back("a list stands between two pages (" + list + ")");
  ForEachSeen([&](Engine::Graphic& graphic, const Engine::RectTransform& place) {
    if (auto* label = dynamic_cast<Engine::Label*>(&graphic)) ReadLabel(*label, place, flaws);
    if (IsBlank(graphic, place)) flaws.push_back("a picture is missing (" + Sight::PathOf(*graphic.Host()) + ")");
  });
  return flaws;
}

bool IsPictureMissing() {
  bool isMissing = false;
  ForEachSeen(
      [&](const Engine::Graphic& graphic, const Engine::RectTransform& place) { isMissing = isMissing || IsBlank(graphic, place); });
  return isMissing;
}

bool IsAllBlack() {
  const CanvasOrder& order = CanvasOrder::Now();
  // From the front, a word met before the black cover means that the screen is not all black;
  // words behind the cover are not reached. Other graphics in front of it, or anything less than
  // 95 percent opaque, do not decide.
  for (auto item = order.Items().rbegin(); item != order.Items().rend(); ++item) {
    if (OpacityOf(order, *item) < 0.95f) continue;
    if (const auto* label = dynamic_cast<const Engine::Label*>(item->Graphic); label && !label->Text().empty()) return false;
    const Colour& colour = item->Graphic->Color();
    if (colour.r + colour.g + colour.b < 0.05f && Covers(item->Place->WorldArea(), Engine::Screen::CanvasArea(), vec2(1))) return true;
  }
  return false;
}

}  // namespace Radez::QV::Roads::Proofreader
