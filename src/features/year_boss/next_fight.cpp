/*
 * Handles the button that starts a fight against the year's boss or buys one more. Redraw shows
 * either the fights left or the purchases left with the price of the next. A click takes the same
 * two ways: Fight at once, or BuyAnother, which asks the player and then buys and fights. The
 * price comes from the number of fights already bought.
 */
#include <algorithm>

#include "data/items/cost.h"
#include "data/pvp/fight.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "data_types/HITPLANNNER_BUYINFO.h"
#include "data_types/HITPLANNNER_INFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/global/public/daily_prompt.h"
#include "features/year_boss/window.h"
#include "framework/panels/screen_part.h"
#include "panels/OperationHitPlannnerPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/year_boss.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/price.h"

namespace game::year_boss {
namespace {

using YearBoss = HitPlannnerDataCenter;
using Prices = anniversaryBuyTemplateVODataCenter;

void Fight() {
  const auto info = YearBoss::GetPlannnerInfo();
  // The message needs the boss's id, so without the info no fight begins.
  if (!info) return;
  ActivityCGMessage::CG_Fight_Year_World_Boss(
      info->bossId, true,
      BeginFight({.pvpType = EmPVPType::HitPlannner, .back = {panels::OperationHitPlannnerPanel}}));
}

// A bought fight begins at once.
void BuyFight() {
  ActivityCGMessage::CG_Buy_Fight_Boss(true, [](const RequestEnd& end) {
    // If the purchase ends in any other way, no fight is started.
    if (end == RequestEnd::Done) Fight();
  });
}

// The next fight against the boss: how many are left today, or what another one costs.
class NextFight : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(EmDataType::HITPLANNNER_INFO, &NextFight::Redraw);
    Watch(EmDataType::HITPLANNNER_BUYINFO, &NextFight::Redraw);
  }
  // Both branches of the conditional must have the same type, so the routine's handle is cast to
  // void.
  void OnFightBtnClicked() { YearBoss::GetCanFightCount() > 0 ? Fight() : void(StartRoutine(BuyAnother())); }
  // The button is off either because the boss sleeps or because nothing is left to fight or buy,
  // and the toast names which.
  void OnFightRefused() { Toast(IsAwake() ? "WorldBoss_Remain_BuyFightTimes_NotEnough" : "YearBoss_Asleep"); }

 private:
  Routine BuyAnother() {
    const auto price = Price();
    // Checked before the question, so a player who can't pay is not asked.
    if (!price || !price->Check()) co_return;
    const auto asking = global::AskDaily(global::EMPTYPROMPTTYPE::HitPlannnerBuyFightTimes,
                                         TextOf("worldBoss_BuyFight_Notice", price->count));
    const bool agreed = co_await asking;
    if (agreed) BuyFight();
  }
  // None once the player may buy no more today.
  static std::optional<Cost> Price() {
    const auto info = YearBoss::GetPlannnerInfo();
    // The table has one row for each purchase. With 5 rows, a player who has bought 2 pays the
    // price of row 3, and one who has bought 5 gets none.
    if (!info || info->buNum >= std::ssize(Prices::All())) return std::nullopt;
    const auto row = Prices::GetTemplateVO(info->buNum + 1, true);
    return row ? std::optional(Cost(EItemType::Diamond, 0, row->price)) : std::nullopt;
  }
  static std::string ForSale() {
    // Takes the last row's number as the maximum, so the table has to end with its highest. With 5
    // there and 2 bought, the text says 3 of 5. The info must exist here; Redraw tests it first.
    const int32_t most = Prices::All().empty() ? 0 : Prices::All().back().buyNum;
    return TextOf("YearBoss_Sold", std::max(0, most - YearBoss::GetPlannnerInfo()->buNum), most);
  }

  void Redraw() {
    if (!YearBoss::GetPlannnerInfo()) return;
    const int32_t left = YearBoss::GetCanFightCount();
    // No price is looked up while fights are left, which also keeps the cost hidden below.
    const auto price = left > 0 ? std::nullopt : Price();
    const int32_t free = StaticDataCenter::GetConstVO()->anniversaryBossBattleCount;
    fights->SetText(left > 0 ? TextOf("YearBoss_Fights", left, free) : ForSale());
    fightLabel->SetText(TextOf(left > 0 ? "YearBoss_Fight" : "YearBoss_BuyFight"));
    fightBtn->SetIsEnabled(IsAwake() && (left > 0 || price));
    cost->node().SetActive(price.has_value());
    if (price) cost->Show(*price);
  }

  Field<UILabel> fights{"fights"}, fightLabel{"fightLabel"};
  Field<PriceCtrl> cost{"cost"};
  Field<UIButton3> fightBtn{"fightBtn"};
};
const ComponentClass<NextFight, &NextFight::OnFightBtnClicked, &NextFight::OnFightRefused> kNextFightClass;

}  // namespace
}  // namespace game::year_boss
