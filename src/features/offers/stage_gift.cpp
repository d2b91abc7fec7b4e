/*
 * Sells the current stage gift in a panel and lets the player choose whether it shows itself at
 * login. The gift is read from the activity store each time it is needed, and the panel redraws
 * when that data changes. Buying hands the gift's charge product to the payment code, while
 * closing reports the state of the check box to the server.
 */
#include "data/activities/activity_details.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/level_offers.h"
#include "data/charge/charge_data_center.h"
#include "data/mirror.h"
#include "data_types/OperationStageGift.h"
#include "engine/ui/toggle.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationSecondsKillPanel.h"
#include "platform/payment/purchases.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::offers {
namespace {

// Stage gifts: for money, one after the other, each for a while.
class UIOperationSecondsKillPanel : public PanelOf<panels::OperationSecondsKillPanel> {
 public:
  // The message argument is not used: what is shown comes from the store.
  void OnOpen(Shared<GC_Show_SeckillGift_Detail_Msg>) override {
    if (activities::LeaveIfOver(*this, ActivityType::STAGEGIFT)) return;
    // Differs from an isShow of 0 or 1, so the first redraw sets the box. If isShow is 1, that
    // redraw clears the tick and keeps 1; the next one with 1 finds no change and leaves alone
    // what the player has ticked since.
    kept_ = -1;
    Watch(EmDataType::OperationStageGift, &UIOperationSecondsKillPanel::Redraw);
    AskWith(&UIOperationSecondsKillPanel::Ask);
  }
  // The server keeps whether the gift shows itself at the next login.
  void CloseClick() override {
    // The box says "not at login", so its value is inverted: a ticked box sends false. Without a
    // gift there is nothing to tell the server.
    if (Gift()) ActivityCGMessage::CG_Show_SeckillGift(!checkBox->Value(), true);
    ClosePanel();
  }
  void OnChargeBtnClick() {
    if (!Gift()) return;
    // Checked here as well as in the button's enabled state, so a gift already bought never
    // reaches the payment.
    if (Gift()->isGet != 0) return Toast("StageGift_AlreadyBuy");
    if (const auto product = Product()) Purchases::SDKRecharge(*product);
  }

 private:
  void Ask() { ActivityDetails::RequestActivityDetail(ActivityType::STAGEGIFT); }
  static const Shared<GC_Show_SeckillGift_Detail_Msg>& Gift() { return ActivityStore::State().stageGift; }
  // Reads the gift without a test, so callers must have made sure that there is one.
  static ChargeDataCenter::Product Product() {
    return ChargeDataCenter::GetChargeTemplateVOByStatus(Gift()->charge);
  }

  void Redraw() {
    content->SetActive(!!Gift());
    if (!Gift()) return;
    activities::CloseAtEnd(*countDownTimer, Gift()->endTime);
    // Until it is closed, the box is the player's.
    if (std::exchange(kept_, Gift()->isShow) != Gift()->isShow)
      checkBox->SetValue(Gift()->isShow == 0, false);
    // A gift without a picture id keeps the picture that the panel already has.
    if (Gift()->pictureId > 0) textureCtrl->SetTexture(Gift()->pictureId);
    if (const auto current = LevelOffers::FindStageGift(Gift()->activityItemId))
      gridCtrl->ShowAwards(current->rewardList);
    // Places count from 0 and stages from 1, so the gift at place 0 of four reads as stage 1 of 4.
    stage->SetText(TextOf("StageGift_Stage", LevelOffers::PlaceOfStageGift(Gift()->activityItemId) + 1,
                          ItemsOf(Gift()->seckillGifList).size()));
    // Once bought, the button is disabled and says so in place of the price.
    buy->SetIsEnabled(Gift()->isGet == 0);
    buy->label->SetText(Gift()->isGet == 0 ? PriceOf(Product()) : TextOf("Pack_SoldOut"));
  }

  Field<Node> content{"content"};
  Field<UITextureCtrl> textureCtrl{"picture"};
  Field<UICountDownTimer> countDownTimer{"timeLeft"};
  Field<UIToggle> checkBox{"notAtLogin"};
  Field<AwardGridCtrl> gridCtrl{"awards"};
  Field<UILabel> stage{"stage"};
  Field<UIButton3> buy{"buy"};
  int32_t kept_ = -1;  // what the server has told of the box
};
const PanelClass<UIOperationSecondsKillPanel, &UIOperationSecondsKillPanel::OnChargeBtnClick> kStagePanel(
    panels::OperationSecondsKillPanel);
const PanelSample kStageSample(panels::OperationSecondsKillPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::offers
