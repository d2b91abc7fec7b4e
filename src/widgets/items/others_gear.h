#pragma once

#include "engine/base/shared.h"

namespace game {

class Node;
struct HeroEquipInfo;

// What another player's hero wears.
using OthersGear = List<Shared<HeroEquipInfo>>;

// Shows it in the icons below this node, each piece in its place. A tap describes the piece as he has it:
// nothing of the player's own bag goes in, and no card offers to change it.
void ShowOthersGear(const Node& icons, const OthersGear& worn);
// The card alone. `worn` is all that he wears, for the suit.
void ShowOthersPiece(const HeroEquipInfo& piece, const Shared<OthersGear>& worn);

}  // namespace game
