/*
 * Turns notice files into the packed messages and banner pictures that the content server hands
 * out, once for each language. A reader goes through one file and yields the notice and, if the
 * file asks for one, the look of its banner. From these the planning functions put a detail, a
 * banner and an entry of the common list into the output folder. Notices of events take the same
 * way through the reader, but end up packed inside their event instead of in files of their own.
 */
#include "tools/Announces.h"

#include "engine/data/Localization.h"
#include "engine/data/MessagePack.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentValues.h"
#include "protocol/AssetNamingConventions.h"
#include "protocol/api/Announces.h"
#include "tools/drawing/Drawing.h"
#include "tools/drawing/Symbols.h"

namespace Radez::QV::Tools {
namespace {

using Engine::ContentNode;
using Protocol::Announce;
using Protocol::AnnounceElement;
using Protocol::ScheduledAnnounce;

constexpr std::uint32_t articleWidth = 540;
constexpr std::uint32_t bannerHeight = 180, eventPictureHeight = 236;

// These numbers are written into the packed notices, so a new kind belongs at the end.
enum Element : std::uint8_t { Image = 1, String, Button, Space };
enum View : std::int32_t { Normal = 1, Banner };
// The place in this list, plus one, is the number in the notice, and the Japanese names follow the
// same order. Update stands third and becomes category 3.
constexpr std::string_view categories[] = {"Event", "Campaign", "Update", "Information", "Warning"};
constexpr const char* japaneseCategories[] = {"イベント", "キャンペーン", "アップデート", "お知らせ", "重要"};

struct BannerLook {
  Colour Ground;
  std::string Symbol, Title, Subtitle;
};

// A night sky in the notice's colour, with its symbol and its title.
Bytes DrawBanner(const BannerLook& look) {
  // The banner of 540 by 180 is drawn with 1080 by 360 pixels.
  constexpr int pixelsPerUnit = 2;
  Drawing drawing(static_cast<int>(articleWidth) * pixelsPerUnit, static_cast<int>(bannerHeight) * pixelsPerUnit);
  const vec2 half = drawing.Half();
  drawing.Within(Box({}, half, 0.16f));
  drawing.Add(Box({}, half), Paint(Lighter(look.Ground, 0.1f), Darker(look.Ground, 0.62f)));
  drawing.Add(Circle({half.x - 0.9f, 0.1f}, 1.2f), Paint(Colour(1, 1, 1, 0.10f)));
  drawing.Add(Circle({half.x - 0.9f, 0.1f}, 0.86f), Paint(Colour(1, 1, 1, 0.13f)));
  for (int i = 0; i < 26; ++i) {
    // Scatters the stars without chance, so the same look gives the same picture. For i = 3, 111 %
    // 100 = 11 gives -0.78 across, and 183 % 100 = 83 gives 0.66 up. 37 and 61 share no factor
    // with 100, so no two of the 26 stars share a column or a height.
    const float across = static_cast<float>(i * 37 % 100) / 50 - 1, up = static_cast<float>(i * 61 % 100) / 50 - 1;
    drawing.Add(Star({across * half.x, up * half.y}, 0.02f + 0.012f * static_cast<float>(i % 4), 4, 0.3f), Paint(Colour(1, 1, 0.9f, 0.7f)));
  }
  drawing.Add(Moved(Scaled(Symbol(look.Symbol), 0.62f), {half.x - 0.9f, 0}),
              Paint(Colour(1, 0.96f, 0.8f, 1), Colour(1, 0.8f, 0.45f, 1)).Glowing(Colour(1, 0.85f, 0.5f, 0.6f), 0.3f));
  // The text begins 0.22 inside the left edge and may run to half.x - 1.88, which is 0.98 short of
  // the symbol's middle.
  const float room = 2 * half.x - 2.1f;
  const auto ink = Colour(0.05f, 0.03f, 0.12f, 0.75f);
  // A title without a subtitle sits at half height; otherwise it moves up to make way for the
  // second line.
  const vec2 middle(-half.x + 0.22f + room / 2, look.Subtitle.empty() ? 0.0f : 0.2f);
  drawing.Write(look.Title, middle, 0.5f, Paint(Colour::White).Shadowed(ink, 0.1f), room);
  if (!look.Subtitle.empty())
    drawing.Write(look.Subtitle, {middle.x, -0.42f}, 0.26f, Paint(Colour(1, 0.93f, 0.75f, 1)).Shadowed(ink, 0.08f), room);
  return Engine::EncodePng(drawing.Finish());
}

// A notice file, key by key.
class AnnounceReader {
public:
  // Reads the keys in whatever order the file has them, then checks and completes the notice. The
  // file must outlive the reader, which keeps a pointer into it.
  AnnounceReader(const ContentNode& file, std::string_view language) : language(language) {
    if (!file.IsMap()) file.Expected("a notice");
    for (std::size_t i = 0; i < file.keys.size(); ++i) ReadPart(file.keys[i], file.items[i]);
    // Zero stands for a missing key, so an id of 0 is refused as well.
    if (notice.AnnounceId == 0) file.Refuse("a notice needs an id");
    if (notice.Category == 0) file.Refuse("a notice needs a category");
    notice.UpdatedAt = notice.PublishedAt;
    notice.ViewType = banner ? View::Banner : View::Normal;
    // Title, description and banner path keep their places: a missing one leaves an empty text,
    // not a shorter list.
    for (const std::string& text : {title, description, banner ? BannerPath() : ""})
      notice.TitleElements.push_back({.Type = String, .Body = text});
    // Comes last, because a picture needs the id and the banner, which may stand below the article
    // in the file.
    if (const ContentNode* article = file.Find("article"))
      for (const ContentNode& part : article->items) notice.ArticleElements.push_back(ReadElement(part));
  }

  const ScheduledAnnounce& Notice() const { return notice; }
  // Nothing without a banner. An empty banner map is enough to get one: the colour then follows
  // from the id, and the symbol is a star.
  std::optional<BannerLook> Look() const {
    if (!banner) return {};
    const ContentNode *colour = banner->Find("colour"), *symbol = banner->Find("symbol");
    return BannerLook{colour ? Read<Colour>(*colour) : ColourOf(notice.AnnounceId), symbol ? symbol->text : "star", title, description};
  }
  std::string BannerPath() const { return "/announces/" + std::to_string(notice.AnnounceId) + "/banner.png"; }

private:
  template <class T>
  static T Read(const ContentNode& node) {
    return Engine::ReadPlainValue<T>(node);
  }

  const std::string& TextOf(const ContentNode& node) const { return Engine::Localization::TextIn(language, node).text; }

  void ReadPart(const std::string& key, const ContentNode& node) {
    if (key == "id") {
      notice.AnnounceId = Read<std::uint32_t>(node);
    } else if (key == "category") {
      const auto found = std::ranges::find(categories, node.text);
      if (found == std::end(categories)) node.Refuse("there is no category " + node.text);
      notice.Category = static_cast<std::uint8_t>(found - categories + 1);
      // A name of the file's own wins in either order: if categoryName came first it is not empty
      // here, and if it comes later it replaces this one. Languages other than Japanese get the
      // English word.
      if (notice.CategoryName.empty()) notice.CategoryName = language == "ja" ? japaneseCategories[found - categories] : node.text;
    } else if (key == "categoryName") {
      notice.CategoryName = TextOf(node);
    } else if (key == "published") {
      notice.PublishedAt = Read<Engine::DateTime>(node);
    } else if (key == "withdrawn") {
      notice.WithdrawnAt = Read<Engine::DateTime>(node);
    } else if (key == "showInHome") {
      notice.ShowInHome = Read<bool>(node);
    } else if (key == "important") {
      notice.Important = Read<bool>(node);
    } else if (key == "title") {
      title = TextOf(node);
    } else if (key == "description") {
      description = TextOf(node);
    } else if (key == "banner") {
      // Only remembered, since its look also needs the id, title and description.
      banner = &node;
    } else if (key != "article") {
      node.Refuse("a notice has no " + key);
    }
  }

  // The first kind found decides, in the order text, button, space, picture; a second one in the
  // same part is ignored. A link goes with any of them.
  AnnounceElement ReadElement(const ContentNode& node) const {
    AnnounceElement element;
    element.Width = articleWidth;
    element.Scale = 100;
    if (const ContentNode* link = node.Find("link")) element.Link = link->text;
    if (const ContentNode* text = node.Find("text")) {
      element.Type = String;
      element.Body = TextOf(*text);
    } else if (const ContentNode* button = node.Find("button")) {
      element.Type = Button;
      element.Body = TextOf(*button);
    } else if (const ContentNode* space = node.Find("space")) {
      element.Type = Space;
      element.Height = Read<std::uint32_t>(*space);
    } else if (const ContentNode* picture = node.Find("picture")) {
      // The notice of an event has no banner, so it cannot ask for a picture here; AddEventNotices
      // puts one in.
      if (!picture->Says("banner") || !banner) picture->Refuse("the picture of an article is its banner");
      element.Type = Image;
      element.Height = bannerHeight;
      element.Body = BannerPath();
    } else {
      node.Expected("a text, a picture, a button or a space");
    }
    return element;
  }

  std::string_view language;
  ScheduledAnnounce notice;
  std::string title, description;
  const ContentNode* banner = nullptr;
};

// For a notice that has no illustration.
void PlanBanner(OutputFolder& output, const std::string& path, std::string_view language, const BannerLook& look) {
  // Holds all that the picture depends on. A new field of BannerLook has to be added here too, or
  // a change of it would not show in the recipe.
  const Recipe recipe = Recipe("banner").Add(look.Symbol).Add(look.Title).Add(look.Subtitle).Add(std::as_bytes(std::span(&look.Ground, 1)));
  const std::string name = HostedName("webassets" + path, language);
  // A picture already planned under this name stays. The look is copied, as the drawing may run
  // when the reader is gone.
  if (!output.IsPlanned(name)) output.Plan(name, recipe, [look] { return DrawBanner(look); });
}

AnnounceElement PictureOf(const Protocol::EventQuest& event) {
  using Names = AssetManagements::AssetNamingConventions;
  const std::string path = Names::EventQuestAsset(event.Digest, event.Id, Names::EventQuestTopicBanner());
  return {.Type = Image, .Width = articleWidth, .Height = eventPictureHeight, .Scale = 100, .Body = path};
}

void PlanPacked(OutputFolder& output, const std::string& name, std::string_view language, const Bytes& packed) {
  // The bytes themselves are the recipe, so a notice counts as changed only when its packed form
  // does.
  output.Plan(HostedName("announces/pro/" + name + ".msgpack", language), Recipe("announces").Add(packed), [packed] { return packed; });
}

template <class Use>
void ReadNotices(const Path& folder, std::string_view language, Use use) {
  for (const Path& path : Engine::FilesIn(folder)) {
    const std::string name = (folder.filename() / path.filename()).string();
    const ContentNode node = Engine::ParseContent(Engine::ReadText(path), name);
    // Mistakes found by the reader or by use are told with the file's name. The reader lives only
    // for this call, so use has to copy what it keeps.
    Engine::InContentFile(name, [&] { use(AnnounceReader(node, language), node); });
  }
}

void PlanAnnouncesIn(std::string_view language, OutputFolder& output, const Path& content) {
  std::vector<ScheduledAnnounce> list;
  ReadNotices(content / "announces", language, [&](const AnnounceReader& reader, const ContentNode&) {
    ScheduledAnnounce notice = reader.Notice();
    PlanPacked(output, "detail/" + std::to_string(notice.AnnounceId), language, Engine::Pack<Announce>(notice));
    if (const auto look = reader.Look()) PlanBanner(output, reader.BannerPath(), language, *look);
    // The list goes without articles. The detail above must be packed before they are dropped.
    notice.ArticleElements.clear();
    list.push_back(std::move(notice));
  });
  PlanPacked(output, "list_android", language, Engine::Pack(list));
}

}  // namespace

void PlanAnnounces(OutputFolder& output, const Path& content) {
  for (const std::string_view language : Engine::Localization::Languages) PlanAnnouncesIn(language, output, content);
}

// Gives each event that has a notice file its packed notice; the others keep what they have. The
// file's id must be that of an event in the list, and of two files for one event the later one
// read remains.
void AddEventNotices(const Path& content, std::string_view language, std::vector<Protocol::EventQuest>& events) {
  ReadNotices(content / "events", language, [&](const AnnounceReader& reader, const ContentNode& file) {
    const auto event = std::ranges::find(events, reader.Notice().AnnounceId, &Protocol::EventQuest::Id);
    if (event == events.end()) file.Refuse("there is no event " + std::to_string(reader.Notice().AnnounceId));
    if (reader.Look()) file.Refuse("the notice of an event has the event's picture, and no banner of its own");
    Announce notice = reader.Notice();
    // The event's picture goes ahead of everything that the file says.
    notice.ArticleElements.insert(notice.ArticleElements.begin(), PictureOf(*event));
    event->Information = Engine::Pack(notice);
  });
}

std::string SourcesOfEventNotices(const Path& content) {
  std::string sources;
  // The names of the files are not part of it: a change of text shows here, a new name at most
  // through the order of reading.
  for (const Path& file : Engine::FilesIn(content / "events")) sources += Engine::ReadText(file);
  return sources;
}

}  // namespace Radez::QV::Tools
