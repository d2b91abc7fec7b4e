#pragma once

#include <string>

#include "data/beasts/god_beast_data_center.h"
#include "widgets/items/icon_ctrl.h"

// The player's great beast strengthens all of his heroes. The souls that it wears, "flags" in messages and
// tables, add to that.
namespace game::beasts {

std::string SoulName(const FlagTemplateVO& soul);    // in the colour of its grade
std::string SoulEffect(const FlagTemplateVO& soul);  // "Health: +12.5%"
void ShowSoul(UIIconCtrl& icon, const FlagTemplateVO& soul, int64_t count = 0, std::string_view name = "");

// A position of the great beast with the soul that it wears. The piece is `BeastSoul`.
class BeastSoulIconCtrl : public Component {
 public:
  void SetInfo(int32_t soulID);  // an unknown one leaves the position empty

 protected:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> attributeLabel{"attributeLabel"};
  Field<Node> unequipMark{"unequipMark"};
};

// The same on the player's own beast, where a tap offers other souls.
class GodBeastEquipSoulCtrl : public BeastSoulIconCtrl {
 public:
  void SetData(int32_t id, int32_t pos, bool has_better);
  void OnClick();

 private:
  Field<Node> dot{"dot"};
  int32_t position_ = 0;
  int32_t equipedSoulId_ = 0;
};

}  // namespace game::beasts
