#pragma once

#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_data.h"
#include "data/talents/equip_gifts_data_center.h"

// The description of a piece of equipment.
namespace game::equipment {

// A line of a piece's description.
struct DetailLine {
  bool operator==(const DetailLine&) const = default;
  int32_t attribute = 0;  // an EmHeroAttributes
  std::string value;
  bool raised = false;  // by talents
};
std::vector<DetailLine> DetailLines(const EquipTemplateVO& row, TalentBonuses bonuses);

// What a suit gives from so many worn pieces on.
struct SuitTier {
  int32_t pieces = 0;
  std::string text;
};
std::vector<SuitTier> SuitTiers(const SuitTemplateVO& suit);
// The suit of a piece, or of the piece that fragments make.
Ptr<const SuitTemplateVO> SuitOf(int32_t equip);
// The ids of what one of the player's heroes wears.
std::vector<int32_t> WornBy(int64_t hero);

// What the player may do on the description of a piece.
struct DetailAction : Record {
  enum Kind : int32_t { TakeOff, Replace, Source, PutOn };
  Kind kind = PutOn;
  Callback<> done;
};

// What a screen that opens with an id and a key shows: the player's piece, or a preview.
Shared<EquipDataInfo> PieceOf(int32_t id, int64_t key);

}  // namespace game::equipment
