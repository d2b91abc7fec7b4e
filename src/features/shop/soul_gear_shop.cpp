/*
 * Shows two ways to get soul stones, and keeps the number of draws left up to date while the page
 * is visible. OnEnable asks the server; an answer goes to OnUpdateInfo, which shows it and sets
 * the timer for the next question, so the page goes on asking until OnDisable cancels the timer. A
 * random draw runs through DrawAny, which checks, asks the player, sends and then asks for the new
 * number.
 */
#include <algorithm>

#include "data/items/cost.h"
#include "data_types/YuhunShopInfo.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "features/shop/public/shop.h"
#include "protocol/send.h"
#include "protocol/yuhun.h"
#include "shell/ask.h"
#include "shell/script_entries.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"

namespace game::shop {
namespace {

Cost RandomCost() {
  const auto row = StaticDataCenter::GetConstVO();
  return {EItemType::NormalItem, row->secStoneRandomMaterialID, row->secStoneRandomMaterialQuantity};
}
Cost AdvancedCost() {
  const auto row = StaticDataCenter::GetConstVO();
  return {EItemType::NormalItem, row->secStoneAdvancedMaterialID, row->secStoneAdvancedMaterialQuantity};
}

// Soul stones for crystals: by lot, or of a set and a position that the player chooses.
class UIYuhunShopPanel : public ShopPage {
 public:
  void OnEnable() override {
    normalPrice->Show(RandomCost());
    highlyPrice->Show(AdvancedCost());
    normalCost->ShowOwned(static_cast<int32_t>(RandomCost().kind), RandomCost().id);
    highlyCost->ShowOwned(static_cast<int32_t>(AdvancedCost().kind), AdvancedCost().id);
    // Clears what the last visit left, so an old number is neither shown nor used as a limit
    // before the first answer.
    leftNum->SetText("");
    data_ = nullptr;
    Listen(EmDataType::YuhunShopInfo, &UIYuhunShopPanel::OnUpdateInfo);
    AskWith(&UIYuhunShopPanel::Ask);
  }
  void OnDisable() override {
    ShopPage::OnDisable();
    CancelCalls();
  }

  void OnNormalRandom() { StartRoutine(DrawAny()); }
  // Asks for the set and the position by itself.
  void OnHighlyRandom() { ILRContext::CallStaticFunc("ILRFunctionHelper", "OpenYuhunExchangePanel", {}); }

 private:
  Routine DrawAny() {
    // Before the first answer data_ is null, and the limit is not checked here.
    if (data_ && data_->buyTimes < 1) co_return Toast("YuhunShopLimitTimeNotEnough");
    if (!RandomCost().Enough()) co_return Toast("YuhunShopNormalNotEnough");
    const auto asking = game::Ask(TextOf("YuhunShopRandom"), RandomCost());
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    constexpr int32_t kAnySet = 0, kAnyPosition = 0;
    const auto drawing = Send(YuhunCGMessage::CG_Draw_Yuhun, kAnySet, kAnyPosition);
    co_await drawing;
    Ask();
  }
  void Ask() { YuhunCGMessage::CG_Get_YuhunShop_Info(true); }
  void OnUpdateInfo(const Shared<GC_Get_YuhunShop_Info_Msg>& answer) {
    constexpr int64_t kShortestWait = 5000;
    data_ = answer;
    leftNum->SetText(TextOf("YuhunShopLimitTime", answer->buyTimes));
    // Removes the timer that is still waiting, since an answer can also follow a draw; otherwise a
    // draw would add one more chain of questions.
    CancelCalls();
    // An interval of 1200 is raised to 5000 and passed on as 5.0; one of 60000 becomes 60.0.
    CallLater(&UIYuhunShopPanel::Ask, static_cast<double>(std::max(answer->interval, kShortestWait)) / 1000);
  }

  Field<UIIconCtrl> normalCost{"normalCost"};
  Field<UIIconCtrl> highlyCost{"highlyCost"};
  Field<PriceCtrl> normalPrice{"normalPrice"};
  Field<PriceCtrl> highlyPrice{"highlyPrice"};
  Field<UILabel> leftNum{"leftNum"};
  Shared<GC_Get_YuhunShop_Info_Msg> data_;
};
const ComponentClass<UIYuhunShopPanel, &UIYuhunShopPanel::OnNormalRandom, &UIYuhunShopPanel::OnHighlyRandom>
    kSoulShopClass;

}  // namespace
}  // namespace game::shop
