/*
 * Writes the notice of a draw out of its table rows and the sentences in texts/gacha.yaml, and
 * packs it into the row's Information. AddGachaNotices makes one writer for the whole list, so the
 * draws share the text and the tables that it has read. Write gathers the bands of one draw, has a
 * method shape each kind of paragraph, and puts them in order. Rates come from weights: a weight
 * counts as its part of the sum of its group. SourcesOfGachaNotices returns the text of the files
 * behind the notices, so it has to keep up with the tables read here.
 */
#include "tools/GachaNotices.h"

#include "engine/data/Localization.h"
#include "engine/data/MessagePack.h"
#include "engine/data/content/ContentNode.h"
#include "protocol/api/Announces.h"
#include "protocol/tables/Equips.h"
#include "protocol/tables/Heroes.h"
#include "protocol/tables/Items.h"
#include "tools/HeroTables.h"
#include "tools/Tables.h"

namespace Radez::QV::Tools {
namespace {

constexpr const char* gachaTextFile = "texts/gacha.yaml";

class GachaNoticeWriter {
public:
  GachaNoticeWriter(const Path& content, std::string_view language) : content(content), language(language) {}

  // A paragraph with nothing to say is an empty string and is dropped at the end, so the methods
  // below can be called without asking first whether they apply.
  Protocol::Announce Write(const Protocol::Gacha& gacha) const {
    const auto bands = Where<Protocol::GachaRewardRarity>(&Protocol::GachaRewardRarity::GachaId, gacha.Id);
    std::vector<std::string> paragraphs{WriteGuarantees(gacha, bands), WriteBonus(gacha, bands)};
    // Two plans of a draw can yield the same text; it is then told once.
    for (const auto& plan : Where<Protocol::GachaPlan>(&Protocol::GachaPlan::GachaId, gacha.Id))
      if (const std::string text = WriteBetterRewards(plan, bands); std::ranges::count(paragraphs, text) == 0) paragraphs.push_back(text);
    if (gacha.RewardKind == static_cast<std::uint8_t>(Protocol::GachaRewardKind::Hero))
      paragraphs.push_back(Say("Notices/Gacha_SecondCopy"));
    // Each band's rate stands first, and what is in the bands last.
    paragraphs.insert(paragraphs.begin(), Say("Notices/Gacha_Rates", WriteRates(bands)));
    for (const Band& band : bands) paragraphs.push_back(WriteRewards(band, ShareOf(band, bands)));

    constexpr std::uint8_t text = 2;
    constexpr std::uint32_t width = 540;
    Protocol::Announce notice;
    notice.TitleElements.push_back({.Type = text, .Body = gacha.Name});
    for (const std::string& paragraph : paragraphs)
      if (!paragraph.empty()) notice.ArticleElements.push_back({.Type = text, .Width = width, .Body = paragraph});
    return notice;
  }

private:
  using Band = Protocol::GachaRewardRarity;
  using Bands = std::vector<Band>;

  // Returns a copy of the matching rows in table order, so the cached table stays whole for the
  // next call. The cast back from void holds because a table is stored under the ShortName of its
  // own Row.
  template <class Row, class Column>
  std::vector<Row> Where(Column column, std::uint64_t value) const {
    std::shared_ptr<void>& table = tables[Row::ShortName];
    if (!table) table = ReadRecords(content, Protocol::InfoOf<Row>(), language);
    std::vector<Row> rows = *std::static_pointer_cast<std::vector<Row>>(table);
    std::erase_if(rows, [&](const Row& row) { return row.*column != value; });
    return rows;
  }
  // A row that is missing is told of by the check of the tables.
  template <class Row>
  Row One(std::uint64_t id) const {
    const std::vector<Row> rows = Where<Row>(&Row::Id, id);
    return rows.empty() ? Row() : rows.front();
  }
  // Weights 3 and 7 give shares of 0.3 and 0.7. Where the weights add up to 0 the share is 0,
  // which avoids dividing by zero.
  template <class Row>
  static double ShareOf(const Row& row, const std::vector<Row>& all) {
    double total = 0;
    for (const Row& each : all) total += each.Weight;
    return total > 0 ? row.Weight / total : 0;
  }
  template <class... Values>
  std::string Say(std::string_view term, const Values&... values) const {
    const Engine::ContentNode* text = texts.Find(term);
    if (!text) throw Engine::FormatError(gachaTextFile, "there is no " + std::string(term));
    return Engine::Format(Engine::Localization::TextIn(language, *text).text, values...);
  }

  std::string WriteRates(const Bands& bands) const {
    std::string text;
    for (const Band& band : bands)
      if (band.Weight > 0) text += Say("Notices/Gacha_Rate", band.Rarity, 100 * ShareOf(band, bands));
    return text;
  }

  // A reward's rate is the band's share times its own within the band: in a band of 0.1, weight 1
  // beside weight 3 gives 100 * 0.1 * 0.25 = 2.5 percent.
  std::string WriteRewards(const Band& band, double share) const {
    const auto weights = Where<Protocol::GachaRewardWeight>(&Protocol::GachaRewardWeight::GachaRewardRarityId, band.Id);
    std::string text;
    for (const auto& weight : weights)
      text += Say("Notices/Gacha_Rate", NameOf(One<Protocol::GachaReward>(weight.GachaRewardId)), 100 * share * ShareOf(weight, weights));
    return Say("Notices/Gacha_Band", band.Rarity, text);
  }

  // An Id of 0 marks the empty row that One returns for a missing reward. For heroes and equipment
  // PresentId is the id of an evolution row, so the name is looked up there.
  std::string NameOf(const Protocol::GachaReward& reward) const {
    if (reward.Id == 0) return "";
    switch (static_cast<Protocol::PresentType>(reward.PresentType)) {
      case Protocol::PresentType::Hero: return One<Protocol::HeroEvolution>(reward.PresentId).Name;
      case Protocol::PresentType::Equip: return One<Protocol::EquipEvolution>(reward.PresentId).Name;
      case Protocol::PresentType::Item: return One<Protocol::Item>(reward.PresentId).Name;
      default: throw Engine::FormatError("tables/GachaRewards.yaml", "a notice can only name heroes, equipment and items");
    }
  }

  // Works out the rates anew for each draw of the lot, counted from 1. With a LotAmount of 10 and
  // a change from 10 to 10, the tenth draw alone gets a sentence. Where several changes hit the
  // same band, the last row wins.
  std::string WriteBetterRewards(const Protocol::GachaPlan& plan, const Bands& bands) const {
    const auto changes = Where<Protocol::GachaModifyWeight>(&Protocol::GachaModifyWeight::GachaPlanId, plan.Id);
    std::string text;
    for (int number = 1; number <= plan.LotAmount; ++number) {
      Bands changed = bands;
      for (const auto& change : changes)
        for (Band& band : changed)
          if (band.Id == change.GachaRewardRarityId && change.FromCount <= number && number <= change.ToCount) band.Weight = change.Weight;
      // The written rates are compared, not the weights: weights that all double leave the
      // percentages as they were, and nothing is said.
      if (const std::string rates = WriteRates(changed); rates != WriteRates(bands))
        text += Say("Notices/Gacha_BetterReward", number, plan.LotAmount, rates);
    }
    return text;
  }

  // Counts of one band are joined in table order: rows with 50 and 100 become "50, 100" in a
  // single sentence.
  std::string WriteGuarantees(const Protocol::Gacha& gacha, const Bands& bands) const {
    std::string text;
    for (const Band& band : bands) {
      std::string numbers;
      for (const auto& guarantee : Where<Protocol::GachaFixWeight>(&Protocol::GachaFixWeight::GachaId, gacha.Id))
        if (guarantee.GachaRewardRarityId == band.Id) numbers += (numbers.empty() ? "" : ", ") + std::to_string(guarantee.Count);
      if (!numbers.empty()) text += Say("Notices/Gacha_Guarantee", band.Rarity, numbers);
    }
    return text;
  }

  // Tells of the first bonus whose band belongs to this draw and returns there; later ones are not
  // told. Steps of 1, 2 and 5 are written "1 / 2 / 5".
  std::string WriteBonus(const Protocol::Gacha& gacha, const Bands& bands) const {
    for (const auto& bonus : Where<Protocol::GachaWeightBonus>(&Protocol::GachaWeightBonus::GachaId, gacha.Id)) {
      const auto band = std::ranges::find(bands, bonus.GachaRewardRarityId, &Band::Id);
      if (band == bands.end()) continue;
      std::string steps;
      for (const auto& step : Where<Protocol::GachaWeightBonusWeight>(&Protocol::GachaWeightBonusWeight::GachaWeightBonusId, bonus.Id))
        steps += Engine::Format(steps.empty() ? "{0}" : " / {0}", step.AddRate);
      const bool growsByLoss = bonus.UpType == static_cast<std::uint8_t>(Protocol::WeightBonusUpType::UpLoss);
      const bool endsByWin = bonus.ResetType == static_cast<std::uint8_t>(Protocol::WeightBonusResetType::ResetWin);
      return Say(growsByLoss ? "Notices/Gacha_UpLoss" : "Notices/Gacha_UpAny", band->Rarity, steps, bonus.MaxAddRate) +
             Say(endsByWin ? "Notices/Gacha_ResetWin" : "Notices/Gacha_ResetCount", band->Rarity, bonus.CountToReset);
    }
    return "";
  }

  // Stands before texts, whose initializer reads it: members are initialised in the order of their
  // declaration.
  Path content;
  // Refers to the caller's characters, which have to outlive the writer.
  std::string_view language;
  const Engine::ContentNode texts = Engine::ParseContent(Engine::ReadText(content / gachaTextFile), gachaTextFile);
  // Filled by Where on first use, hence mutable in a writer whose methods are const.
  mutable std::map<std::string_view, std::shared_ptr<void>> tables;
};

}  // namespace

// A row that already has its Information keeps it. The check for the text file comes before the
// writer is made, because making one reads that file.
void AddGachaNotices(const Path& content, std::string_view language, std::vector<Protocol::Gacha>& gachas) {
  if (gachas.empty() || !std::filesystem::exists(content / gachaTextFile)) return;
  const GachaNoticeWriter writer(content, language);
  for (Protocol::Gacha& gacha : gachas)
    if (!gacha.Information) gacha.Information = Engine::Pack(writer.Write(gacha));
}

std::string SourcesOfGachaNotices(const Path& content) {
  if (!std::filesystem::exists(content / gachaTextFile)) return "";
  std::string sources = Engine::ReadText(content / gachaTextFile) + SourcesOfHeroRows(content);
  // Covers the tables that the writer asks for by their names. One that it reads in future has to
  // pass this test too, or a change in it would not show in the sources.
  for (const Path& file : Engine::FilesIn(content / "tables"))
    if (const std::string table = file.stem(); table.starts_with("Gacha") || table.ends_with("Evolutions") || table == "Items")
      sources += Engine::ReadText(file);
  return sources;
}

}  // namespace Radez::QV::Tools
