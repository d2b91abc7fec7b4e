#include "tables/derived.h"

#include <algorithm>

#include "core/split.h"
#include "engine/text.h"
#include "enums/battle.h"
#include "tables/rows/battle.h"
#include "tables/rows/companions.h"
#include "tables/rows/images.h"
#include "tables/rows/mail.h"
#include "tables/rows/waves.h"

namespace game {
namespace {

// Each weight becomes the end of the card's range in a draw; 0 stays 0 and is never drawn.
void InitCards(Table& table, Rows rows) {
  int32_t& total = DerivedData().card_weights;
  if (total != 0) return;  // a package with two card tables: the first one holds
  for (CardTemplateVO& card : rows.As<CardTemplateVO>()) {
    total += card.weight;
    if (card.weight != 0) card.weight = total;
  }
  table.Init(rows);
}

// The kept weights are ends of ranges already.
void SumKeptCards(Table&, Rows rows) {
  for (const CardTemplateVO& card : rows.As<CardTemplateVO>())
    DerivedData().card_weights = std::max(DerivedData().card_weights, card.weight);
}

void InitWaves(Table& table, Rows rows) {
  DerivedTables& derived = DerivedData();
  for (const BattleNormalSetVO& wave : rows.As<BattleNormalSetVO>()) {
    const auto kind = static_cast<BattleXtreme>(wave.isXtreme);
    if (kind == BattleXtreme::ELITE) derived.elite_in_chapter[wave.chapter].push_back(wave.waveID);
    if (kind == BattleXtreme::NIGHTMARE) {
      derived.nightmare_in_chapter[wave.chapter].push_back(wave.waveID);
    } else {
      derived.normal_in_level[wave.levelID].push_back(wave.waveID);
    }
  }
  table.Init(rows);
}

// The four image tables are searched together, and none of them alone.
void InitImages(Table& table, Rows rows) {
  for (const ImageResData& image : rows.As<ImageResData>()) {
    if (!DerivedData().images.emplace(image.imageID, &image).second) {
      LogError(table.Name(), "DataCenter, ID is exist in this Dic!", image.imageID);
    }
  }
}

// A message with a list of other ids stands for one message more per id, numbered on from its own.
void InitMessages(Table& table, Rows rows) {
  table.Init(rows);
  for (const messageTemplateVO& message : rows.As<messageTemplateVO>()) {
    int32_t id = message.ID;
    for (const std::string_view other : Split(message.otherid, '|', EmptyPieces::Dropped)) {
      ++id;
      const auto parameter = ParseNumber<int32_t>(other);
      if (!parameter) {
        LogError("messageTemplateVO ", message.ID, ": \"", other, "\" is no id");
      } else if (table.Has(id)) {
        LogError("messageTemplateVO has two rows of id ", id);
      } else {
        messageTemplateVO more = message;
        more.ID = id;
        more.parameter1 = *parameter;
        more.chmessageTriggerID = {};
        table.Add(id, &more);
      }
    }
  }
}

// Screens read the harem's settings under a name that no asset has.
void InitHarem(Table& table, Rows rows) {
  table.Init(rows);
  HaremConstantTemplateVO::table.Init(rows);
}

// A table from whose rows something more is computed.
struct DerivingStep {
  const Table* table;
  void (*init)(Table&, Rows);
  void (*derive_again)(Table&, Rows);  // null where the table itself keeps the result
  Rows kept = {};
};
constinit DerivingStep deriving_steps[] = {
    {&CardTemplateVO::table, InitCards, SumKeptCards},   {&BattleNormalSetVO::table, InitWaves, InitWaves},
    {&OtherImageData::table, InitImages, InitImages},    {&IconImageData::table, InitImages, InitImages},
    {&HeadIconImageData::table, InitImages, InitImages}, {&FIXIDIMAGE::table, InitImages, InitImages},
    {&messageTemplateVO::table, InitMessages, nullptr},  {&HaremGeneralTemplateVO::table, InitHarem, nullptr},
};

}  // namespace

DerivedTables& DerivedData() {
  static auto& derived = *new DerivedTables;
  return derived;
}

void InitTable(Table& table, Rows rows) {
  for (DerivingStep& step : deriving_steps) {
    if (step.table != &table) continue;
    step.kept = rows;
    return step.init(table, rows);
  }
  table.Init(rows);
}

void DeriveFromKeptRows(Table& table) {
  for (const DerivingStep& step : deriving_steps) {
    if (step.table == &table && step.derive_again && step.kept.count) step.derive_again(table, step.kept);
  }
}

}  // namespace game
