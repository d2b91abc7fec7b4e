#pragma once

#include <cstdint>
#include <string>

#include "protocol/common.h"
#include "tables/rows/equipment.h"

// A hero is a master of a kind once all his pieces have reached a level; that raises his attributes.
namespace game::masters {

// What raises a master's level. The numbers are EquipMasterTemplateVO::equipMasterType.
enum class MasterKind {
  EquipmentStrengthening = 1,
  EquipmentRefining,
  OrnamentStrengthening,
  OrnamentRefining
};

// A hero's level of one kind, and the one after it. Null is none.
struct MasterLevels {
  Ptr<const EquipMasterTemplateVO> reached, next;

  int32_t PieceLevel() const;  // what the next level, or else the last one, asks of each piece
};

int32_t ReachedId(const HeroAttributeBean& hero, MasterKind kind);
MasterLevels LevelsOf(MasterKind kind, int32_t reached_id);
std::string BonusText(const Attribute& bonus);  // "+80" or "+2.5%"

// Tells the player which levels a hero has gained or lost.
void TellOfChange(const HeroAttributeBean& before, const HeroAttributeBean& after);

}  // namespace game::masters
