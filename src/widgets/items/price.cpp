/*
 * Draws a cost or a gain as an icon with a number and keeps it up to date while the player's
 * belongings change. Show and ShowGain only store what to draw, and Redraw does all the drawing
 * from that, also when one of the data types listened to in OnEnable changes.
 */
#include "widgets/items/price.h"

#include "data/items/item_info.h"
#include "data/items/quality.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "data_types/HERO_DEBRIS_DATA_LIST.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/PLAYER_STRENGTH_ENERY.h"
#include "enums/items.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/write.h"

namespace game {

static const ComponentClass<PriceCtrl> kPriceClass;

void PriceCtrl::Show(const Cost& cost) {
  cost_ = cost;
  is_gain_ = false;
  Redraw();
}

void PriceCtrl::ShowGain(const Amount& gain) {
  cost_ = gain;
  is_gain_ = true;
  Redraw();
}

void PriceCtrl::OnEnable() {
  if (!DynamicDataCenter::Exists()) return;
  for (const DataType type :
       {EmDataType::PLAYERINFO, EmDataType::ITEM_IN_SLOT, EmDataType::HERO_DEBRIS_DATA_LIST,
        EmDataType::PLAYER_STRENGTH_ENERY, EmDataType::CLUB_PERSONAL_INFO}) {
    Listen(type, &PriceCtrl::Redraw);
  }
  Redraw();
}

void PriceCtrl::Redraw() {
  // Nothing to draw yet, so the widgets stay as they are.
  if (cost_.kind == EItemType::None) return;
  MUtils::SetSprite(icon, AppearanceOf(cost_.kind, cost_.id).iconID);
  const bool lacking = !is_gain_ && !cost_.Enough();
  const auto marked = [&](const std::string& number) {
    return lacking ? MUtils::Colored(palette::kLack, number) : number;
  };
  // Only a cost of 0 is free and loses its icon; a gain of 0 is written as a number.
  const bool is_free = !is_gain_ && cost_.count == 0;
  part::Show(icon, !is_free);
  if (is_free) return part::Write(amount, {TextOf("Price_Free")});
  const std::string needed = MUtils::FormatNumber(cost_.count);
  if (showOwned && !is_gain_) {
    // With 30 owned of 50 needed this reads "30/50", and only the 30 is coloured.
    part::Write(amount, {marked(MUtils::FormatNumber(cost_.Owned())), "/", needed});
  } else {
    part::Write(amount, {marked(needed)});
  }
}

}  // namespace game
