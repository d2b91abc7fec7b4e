#pragma once

#include "data/ornaments/ornament_rules.h"
#include "widgets/items/icon_ctrl.h"

namespace game::ornaments {

std::string NameOf(const OrnamentsTemplateVO& row);  // in the colour of its grade
std::string OwnedText(int64_t count);                // red for none

// What an ornament is, how far it has come, and who wears it. The piece is `OrnamentHead`.
class OrnamentHead : public Component {
 public:
  void Show(const OrnamentDataInfo& ornament);
  void Show(const OrnamentsTemplateVO& row);  // one that nobody owns
  void ShowPiece(const OrnamentsTemplateVO& row);

 private:
  Field<UIIconCtrl> equipIcon{"equipIcon"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblLevel{"lblLevel"};
  Field<UILabel> lblStar{"lblStar"};
  Field<UILabel> lblEquipHeroDes{"lblEquipHeroDes"};
};

// Fills the AttributeLines of a block, and hides the block if there is nothing to show. Gains stand beside
// the values; what a value becomes, behind an arrow.
enum class NextIs { Gain, Result };
void ShowAttributes(Node& block, const AttributeTexts& texts, NextIs next = NextIs::Result);

}  // namespace game::ornaments
