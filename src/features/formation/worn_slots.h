#pragma once

#include <array>

#include "data/heroes/hero_data.h"

namespace game {
enum class EItemType : int32_t;
enum class EmEquipPosition : int32_t;
}  // namespace game

namespace game::formation {

// What a hero wears on one position; id 0 is nothing.
struct WornPiece {
  EmEquipPosition position;
  EItemType kind;
  int32_t id = 0;
  int32_t lv = 0, refined = 0;      // of the artifact, its grade
  Shared<Record> record = nullptr;  // of the player's own pieces

  void Put(Shared<Record> worn, int32_t worn_id, int32_t level, int32_t refinement) {
    record = std::move(worn);
    id = worn_id;
    lv = level;
    refined = refinement;
  }
};

// Four pieces of equipment, two ornaments and the artifact.
struct WornPieces : std::array<WornPiece, 7> {
  static WornPieces OfOwnHero(int64_t heroKey);
  static WornPieces OfOthersHero(int64_t heroKey);

  int32_t Count(EItemType kind) const;
  bool isEquipmentMasterEnabled() const;  // with all the equipment, or both ornaments
};

// Opens the choice for that position, or says where to get something for it.
void ChoosePiece(const WornPiece& worn, const Shared<HeroData>& hero);

}  // namespace game::formation
