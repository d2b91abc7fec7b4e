/*
 * Sells a hero gift in steps: each purchase opens a random box, and the last one unlocks a large
 * gift. A purchase goes through the charge flow, and the award that comes back is matched to a
 * box, to which a running light then leads. The award waits in found_ meanwhile, and as long as it
 * does, the panel neither asks for new data nor redraws, so that the result does not show early.
 * When the light stops, or the panel closes, the award is shown and found_ is emptied. A second
 * panel lists what a single box holds.
 */
#include <algorithm>

#include "data/charge/charge_data_center.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/recruit/hero_gift.h"
#include "data_types/HeroGiftAwardInfo.h"
#include "data_types/HeroGiftInfo.h"
#include "engine/ui/progress_bar.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroGiftAwardUIpanel.h"
#include "panels/HeroGiftUIPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/texts/count_down_timer.h"

namespace game::hero_events {
namespace {

// The random boxes have the indices 0 to 4 in the list, so kLargeGift is the index right behind
// them and not a count.
constexpr int32_t kRandomBoxes = 5, kPurchases = 4, kLargeGift = 5;
constexpr double kLightTime = 0.3;

HeroGiftState& Gift() { return HeroGiftDataCenter::State(); }

Shared<HeroGiftBox> BoxAt(int32_t index) { return EntryAt(Gift().heroGiftBoxList, index); }

void ShowBox(const Shared<HeroGiftBox>& box) {
  if (box) Open(panels::HeroGiftAwardUIpanel, box);
}

// One of the random boxes.
class HeroGiftBoxCtrl : public Component {
 public:
  // A null box hides the component. For a real one heroGift must be there, as it is read without a
  // check; RefreshUI returns earlier if it is missing.
  void SetInfo(const Shared<HeroGiftBox>& box) {
    box_ = box;
    node().SetActive(!!box);
    if (!box) return;
    giftLabel->SetText(box->boxName);
    selectGO->SetActive(false);
    Open(box->heroGiftBean->id == Gift().heroGift->modelId);  // the last purchase opened that one
  }
  // The light passes over it, or stays and opens it.
  Routine LightUp(bool stays) {
    selectGO->SetActive(true);
    // As long as the pause between two steps of the caller, so one light goes out about when the
    // next comes on.
    co_await Seconds(kLightTime);
    selectGO->SetActive(stays);
    if (!stays) co_return;
    co_await Seconds(0.2);
    Open(true);
    selectGO->SetActive(false);
  }
  void HeroGiftClick() { ShowBox(box_); }

 private:
  // Inside this class the name hides the Open that opens panels, which is why the click goes
  // through ShowBox.
  void Open(bool open) {
    openBox->SetActive(open);
    closeBox->SetActive(!open);
  }

  Field<UILabel> giftLabel{"giftLabel"};
  Field<Node> selectGO{"selectGO"};
  Field<Node> openBox{"openBox"};
  Field<Node> closeBox{"closeBox"};
  Shared<HeroGiftBox> box_;
};
const ComponentClass<HeroGiftBoxCtrl, &HeroGiftBoxCtrl::HeroGiftClick> kBoxClass;

// Each purchase opens one of five boxes; after the fourth there is a large gift.
class HeroGiftUIPanel : public PanelOf<panels::HeroGiftUIPanel> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::HERO_GIFT)) return;
    // A lock left from an earlier opening must not block the button now.
    paying_ = false;
    Watch(EmDataType::HeroGiftInfo, &HeroGiftUIPanel::RefreshUI);
    Listen(EmDataType::HeroGiftAwardInfo, &HeroGiftUIPanel::RefreshBuyUI);
    AskWith(&HeroGiftUIPanel::Ask);
  }
  void OnClose() override {
    largeEffectBox->Stop();
    ShowFound();  // the light may still have been going round
  }

  // Starts a payment unless everything is bought, one was started just now, or the light of the
  // last purchase is still going round.
  void HerfoGiftBagBuy() {
    if (Gift().isAlreadyBuy || paying_ || found_) return;
    paying_ = true;
    // The lock ends after this delay whatever becomes of the payment. It only keeps a double tap
    // from starting two of them.
    CallLater(&HeroGiftUIPanel::AllowPaying, 1);
    if (const auto product = Product()) ChargeDataCenter::ChooseWayToCharge(*product);
  }
  void OnRefuseBuy() { Toast("Gift_NoMore"); }
  // Claims the large gift when it is due; before and after that, the same button just shows its
  // contents.
  void GetLargeGift() {
    if (IsLargeGiftReady()) return ActivityCGMessage::CG_Get_Hero_Gift_Award(true);
    ShowBox(BoxAt(kLargeGift));
  }

 private:
  // Not while the light goes round.
  void Ask() {
    // Nothing is lost by skipping the request, because the routine of the light sends one when it
    // is done.
    if (!found_) ActivityCGMessage::CG_Show_Hero_Gift_Data(true);
  }
  static ChargeDataCenter::Product Product() {
    return ChargeDataCenter::GetChargeTemplateVOByStatus(
        StaticDataCenter::GetConstVO()->heroSendGiftStatusId);
  }
  // Due only with exactly four purchases and a gift not yet claimed; a missing gift is never due.
  static bool IsLargeGiftReady() {
    constexpr int32_t kNotClaimed = 0;
    const auto& gift = Gift().heroGift;
    return gift && gift->buyNUm == kPurchases && gift->boxStatus == kNotClaimed;
  }
  // Inactive ones are included because SetInfo switches off components without a box. Leaving them
  // out would shift the indices of the others and keep a hidden one from coming back.
  std::vector<HeroGiftBoxCtrl*> Boxes() const {
    return boxes->GetComponentsInChildren<HeroGiftBoxCtrl>(Inactive::Include);
  }

  void RefreshUI() {
    if (found_) return;
    const auto& gift = Gift().heroGift;
    boxes->SetActive(!!gift);
    btnBuy->SetIsEnabled(gift && !Gift().isAlreadyBuy);
    btnBuy->label->SetText(Join(TextOf("Gift_Buy"), " · ", PriceOf(Product())));
    if (!gift) return;
    // The bar runs between the first mark and the last, so the first purchase does not move it: 1
    // gives 0, 2 gives 1/3, 4 gives 1. The limit at zero covers the time before any purchase.
    uislider->SetValue(static_cast<float>(std::max(gift->buyNUm - 1, 0)) / (kPurchases - 1));
    // After two purchases, marks 0 and 1 are lit and 2 is shown as the next. After the fourth, no
    // next mark is left.
    for (int32_t step = 0; step < kPurchases; ++step) {
      EntryAt(boxList, step)->SetActive(step < gift->buyNUm);
      EntryAt(nextList, step)->SetActive(step == gift->buyNUm);
    }
    largeDot->SetActive(IsLargeGiftReady());
    if (IsLargeGiftReady()) {
      largeEffectBox->Play();
    } else {
      largeEffectBox->Stop();
    }
    activities::CloseAtEnd(*heroGiftcountDownTimer, gift->lastTime.End());
    int32_t index = 0;
    // Components and boxes are paired by their order alone.
    for (HeroGiftBoxCtrl* box : Boxes()) box->SetInfo(BoxAt(index++));
  }
  // The store shows the large gift itself.
  void RefreshBuyUI() {
    const auto& award = Gift().heroAward;
    if (Gift().isAlreadyBuy || !award) return;
    // The award carries the id of a gift, not an index, so the box is found by the gift inside it.
    const int32_t target = IndexWhere(Gift().heroGiftBoxList,
                                      [&](const auto& box) { return box->heroGiftBean->id == award->id; });
    // Leaves out an award that fits no box, and the large gift at index 5, which the light does
    // not visit.
    if (target < 0 || target >= kRandomBoxes) return;
    ShowFound();  // of a purchase whose light was still going round
    StartRoutine(RandomHeroGiftBoxAnim(target, award->rewardList), "light");
  }
  // The light goes round once and stops at the box in the second round.
  Routine RandomHeroGiftBoxAnim(int32_t target, AwardList rewards) {
    // With five boxes and target 2, steps 0 to 7 light boxes 0, 1, 2, 3, 4, 0, 1 and stop at 2,
    // since 7 % 5 = 2. The eight steps take 2.4 seconds, and with the pause after the loop the
    // award appears at about 2.6, just as the last box opens.
    found_ = rewards;
    const std::vector<HeroGiftBoxCtrl*> lights = Boxes();
    const auto count = static_cast<int32_t>(lights.size());
    for (int32_t step = 0; step <= count + target; ++step) {
      HeroGiftBoxCtrl& box = *lights[static_cast<size_t>(step % count)];
      // Started on the box and not awaited, so the loop keeps its own pace while the last box
      // stays lit and opens.
      box.StartRoutine(box.LightUp(step == count + target));
      co_await Seconds(kLightTime);
    }
    co_await Seconds(0.2);
    ShowFound();
    // Sent only after ShowFound has emptied found_, since RefreshUI would ignore the reply
    // otherwise.
    ActivityCGMessage::CG_Show_Hero_Gift_Data(true);
  }
  // The exchange empties found_ as it hands the award on, so closing the panel afterwards cannot
  // show it a second time.
  void ShowFound() { CommonRewardPanel::Show(std::exchange(found_, nullptr)); }
  void AllowPaying() { paying_ = false; }

  Field<UICountDownTimer> heroGiftcountDownTimer{"heroGiftcountDownTimer"};
  Field<UIButton3> btnBuy{"btnBuy"};
  Field<UIProgressBar> uislider{"uislider"};
  Field<Node> boxes{"boxes"};
  Field<std::vector<Ref<Node>>> boxList{"boxList"};    // the marks of the purchases that were made
  Field<std::vector<Ref<Node>>> nextList{"nextList"};  // and of the next one
  Field<UIParticleEffect> largeEffectBox{"largeEffectBox"};
  Field<Node> largeDot{"largeDot"};
  bool paying_ = false;
  AwardList found_;  // until the light has stopped
};
const PanelClass<HeroGiftUIPanel, &HeroGiftUIPanel::HerfoGiftBagBuy, &HeroGiftUIPanel::OnRefuseBuy,
                 &HeroGiftUIPanel::GetLargeGift>
    kGiftPanel(panels::HeroGiftUIPanel);
const PanelSample kGiftSample(panels::HeroGiftUIPanel, {.player = "host"});

// What a box may hold.
class HeroGiftAwardPanel : public PanelOf<panels::HeroGiftAwardUIpanel> {
 public:
  void OnOpen(Shared<HeroGiftBox> box) override {
    if (!box) return;
    boxTitle->SetText(box->boxName);
    awardGrid->ShowAwards(box->heroGiftBean->rewardList);
  }

 private:
  Field<UILabel> boxTitle{"title"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
};
const PanelClass<HeroGiftAwardPanel> kBoxPanel(panels::HeroGiftAwardUIpanel);
// The data is requested first, because the argument is read from the state that the reply fills.
const PanelSample kBoxSample(panels::HeroGiftAwardUIpanel,
                             {.player = "host",
                              .before = [] { ActivityCGMessage::CG_Show_Hero_Gift_Data(true); },
                              .args = [] { return Args{BoxAt(0)}; }});

constexpr city::TimedEvent kHeroGiftEvents[] = {{.activity = ActivityType::HERO_GIFT, .served = "HeroGifts"}};
const city::TimedEvents kHeroGiftListed(kHeroGiftEvents);

}  // namespace
}  // namespace game::hero_events
