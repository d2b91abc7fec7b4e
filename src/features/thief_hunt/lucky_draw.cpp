/*
 * Runs the draw for strength and the panel in which its slots are filled. Slots turns the award
 * pools in the hunt's state into slots, and both screens start from it. LuckyDraw shows the chosen
 * rewards, and a click runs Draw, which checks, may ask, sends the request and plays the flight of
 * the slots. The choice panel works on the picker's slots, and Save sends the changed ones pool by
 * pool. Both keep the handle of their routine, so another click during a run starts nothing.
 */
#include <functional>

#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/WipeOutThierDraw.h"
#include "data_types/WipeOutThierMainPanel.h"
#include "data_types/WipeOutThierSettlement.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/pool_picker.h"
#include "features/thief_hunt/hunt_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/WipeOutThierChooseAwardPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/texts/count_down_timer.h"

namespace game::thief_hunt {
namespace {

using Hunt = WipeOutThierDataCenter;
using Prefer = PlayerPreferEntries;
using Slot = activities::PoolSlot;

// Slots come in the order of AwardDataList, one for each pool. Save and the click on a slot rely
// on that to get from a place back to its pool. A pool without a choice gives a slot with a null
// reward.
std::vector<Slot> Slots() {
  std::vector<Slot> slots;
  for (const auto& pool : Hunt::State().AwardDataList) {
    const auto chosen = pool->GetSelectAward();
    Slot& slot = slots.emplace_back(Slot{.reward = chosen ? chosen->GetRewardData() : nullptr});
    for (const auto& choice : pool->GetJackpotList()) slot.choices.push_back(choice->GetRewardData());
  }
  return slots;
}

// The draw beside the hunt. It gives the strength to hit with, and what the player has put into its slots.
class LuckyDraw : public ScreenPart {
 public:
  void OnEnable() override {
    // If an earlier run never got to its end, its handle would keep Begin from starting another.
    drawing_ = nullptr;
    Watch(EmDataType::WipeOutThierMainPanel, &LuckyDraw::Redraw);
    Watch(EmDataType::WipeOutThierDraw, &LuckyDraw::Redraw);
    Watch(EmDataType::WipeOutThierSettlement, &LuckyDraw::Redraw);
    slots->SetItemCallbackAction([](UISuperGridItemCtrl& cell) {
      Open(panels::WipeOutThierChooseAwardPanel, EntryAt(Hunt::State().AwardDataList, cell.nDataIndex));
    });
  }
  void OnClickDrawOnce() { Begin(kOnce); }
  void OnClickDrawTen() { Begin(kTen); }
  void OnClickDrawHundred() { Begin(kTwenty); }

 private:
  static constexpr int32_t kOnce = 1, kTen = 10, kTwenty = 20;  // where other names still say a hundred
  static constexpr float kFlight = 0.5f;                        // of the slots into the middle, and back

  // This is worked out anew at each call, so the price of a single draw can change while a
  // question is open.
  static bool IsFree() { return Hunt::State().FreeDrawCountOfDown.Passed(); }
  // Only the single draw can be free; ten and twenty keep their price from the table. Twenty draws
  // read the field that is named after a hundred.
  static Cost PriceFor(int32_t times) {
    const constantTemplateVO& prices = *StaticDataCenter::GetConstVO();
    if (times == kOnce && IsFree()) return {EItemType::Diamond, 0, 0};
    return {EItemType::Diamond, 0,
            times == kOnce  ? prices.tumblingTurntableConsumeOne
            : times == kTen ? prices.tumblingTurntableConsumeTen
                            : prices.tumblingTurntableConsumeHundred};
  }

  void Redraw() {
    const WipeOutThierState& hunt = Hunt::State();
    strength->SetText(Format("{0:N0}", hunt.MyAbilityValue));
    std::vector<Shared<RewardData>> rewards;
    // An empty reward stands in for an unfilled slot. Leaving it out would shift the cells, and a
    // click would open the wrong pool.
    for (const Slot& slot : Slots()) rewards.push_back(slot.reward ? slot.reward : MakeShared<RewardData>());
    slots->SetInfoList(rewards, slotCell);
    priceOnce->Show(PriceFor(kOnce));
    priceTen->Show(PriceFor(kTen));
    priceTwenty->Show(PriceFor(kTwenty));
    // The countdown is hidden when the next free draw would come only after the hunt has ended.
    freeCountDown->node().SetActive(activities::ComesBefore(hunt.FreeDrawCountOfDown, hunt.EndTime));
    freeCountDown->ShowAs("Hunt_FreeIn");
    freeCountDown->StartCountDown(hunt.FreeDrawCountOfDown);
    for (UIButton3* button : {&*drawOnce, &*drawTen, &*drawTwenty})
      button->SetIsEnabled(hunt.SettlementStatus < 1);
  }

  void Begin(int32_t times) {
    // A finished run may be replaced, a running one may not, so two quick clicks send one draw.
    if (!drawing_ || drawing_->Done()) drawing_ = StartRoutine(Draw(times));
  }
  // The target is worked out for each cell, so the same method gathers all cells in one spot and
  // sends them back to their own places.
  void MoveSlots(const std::function<Vec3(const UISuperGridItemCtrl&)>& place) {
    for (const auto& cell : slots->itemObjList()) TweenPosition::Start(cell->node(), kFlight, place(*cell));
  }
  Routine Draw(int32_t times) {
    // Checked here as well, although Redraw already disables the buttons for the same status.
    if (Hunt::State().SettlementStatus > 0) co_return Toast("Hunt_Counting");
    const Cost price = PriceFor(times);
    if (Prefer::WipeOutThierSelectAward.Get() == 0 && Prefer::WipeOutThierDraw.Get() == 0) {
      // Set before the answer is known, so the question comes only once: after a no, the next
      // click draws without asking. It is also left out once Save has set the other preference.
      Prefer::WipeOutThierDraw.Set(1);
      const auto asking = Ask(TextOf("TumblingTips84"));
      const bool agreed = co_await asking;
      // A free draw may come due while the question is open. The single draw then costs 0 instead
      // of the price at the click, so the run ends and the player has to click again.
      if (!agreed || PriceFor(times) != price) co_return;
    }
    if (!price.Check()) co_return;
    // The token lives as long as the routine, so touches stay blocked through the request and the
    // flight, and are released at whichever exit is taken.
    const BlockToken busy = BlockTouches();
    const auto drawing = Send<GC_Tumbling_Draw_ILR_Msg>(TumblingCGMessage::CG_Tumbling_Draw_ILR, times);
    const auto drawn = co_await drawing;
    if (!drawn) co_return;
    for (const auto& item : ItemsOf(drawn->tumblingItemList)) {
      // Only items whose id belongs to a named effect are announced; the others are passed over
      // here.
      if (const std::string name = EffectName(item->id); !name.empty()) Toast("TumblingTips78", name);
    }
    // Skipping saves the 2.2 seconds of the flight (0.5 in, 1.2 of waiting, 0.5 back). The
    // announcements and the rewards are shown either way.
    if (!skip->Value()) {
      // The effect sits elsewhere in the scene, so its position is converted into the space of the
      // grid whose cells are moved.
      const Vec3 middle = slots->node().FromWorld(effect->node().WorldPosition());
      MoveSlots([=](const UISuperGridItemCtrl&) { return middle; });
      co_await Seconds(kFlight);
      effect->Play();
      co_await Seconds(1.2);
      // Each cell's info still holds its place in the grid, which brings it back after the flight.
      MoveSlots([](const UISuperGridItemCtrl& cell) { return cell.info->mPosition; });
      co_await Seconds(kFlight);
    }
    CommonRewardPanel::Show(drawn->recordList);
  }

  Field<UILabel> strength{"strength"};
  Field<UISuperGrid> slots{"slots"};
  Field<activities::PoolCell> slotCell{"slotCell"};
  Field<PriceCtrl> priceOnce{"priceOnce"};
  Field<PriceCtrl> priceTen{"priceTen"};
  Field<PriceCtrl> priceTwenty{"priceTwenty"};
  Field<UIButton3> drawOnce{"drawOnce"};
  Field<UIButton3> drawTen{"drawTen"};
  Field<UIButton3> drawTwenty{"drawTwenty"};
  Field<UICountDownTimer> freeCountDown{"freeCountDown"};
  Field<UIToggle> skip{"skip"};
  Field<UIParticleEffect> effect{"drawEffect"};
  Shared<RoutineRun> drawing_;
};

// What may be won in the draw: one thing for each slot.
class UIWipeOutThierSelectAwardPanel : public PanelOf<panels::WipeOutThierChooseAwardPanel> {
 public:
  void OnOpen(Shared<WipeOutThierAwardData> pool) override {
    const auto& pools = Hunt::State().AwardDataList;
    // The pool is found by pointer. If the state no longer holds that object, the picker opens on
    // the first slot.
    const auto chosen = std::ranges::find(pools, pool);
    picker->onPick = {this, &UIWipeOutThierSelectAwardPanel::GoOn};
    picker->Show(Slots(), chosen == pools.end() ? 0 : static_cast<int32_t>(chosen - pools.begin()));
  }
  // The shown loot is what the player wants, whichever way he leaves.
  void CloseClick() override { OnClickSure(); }
  void OnClickSure() {
    // Save closes the panel itself when it is through, so a second click must not start it again.
    if (!saving_ || saving_->Done()) saving_ = StartRoutine(Save());
  }

 private:
  // To the next slot that is still empty.
  void GoOn() {
    if (!activities::IsComplete(picker->Slots())) picker->Show(picker->Slots());
  }
  Routine Save() {
    // Copied, because an answer may change the state's list while the loop waits for the server.
    const auto pools = Hunt::State().AwardDataList;
    const std::vector<Slot> chosen = picker->Slots();
    for (size_t place = 0; place < std::min(pools.size(), chosen.size()); ++place) {
      // The picker counts from 0 and the server from 1, so a pick of 2 is sent as 3. A pick of -1
      // becomes 0 and is skipped, as is a choice that already holds.
      const int32_t choice = chosen[place].picked + 1;
      if (choice < 1 || choice == pools[place]->GetSelectAwardIndex()) continue;
      Prefer::WipeOutThierSelectAward.Set(1);
      const auto saving =
          Send<>(TumblingCGMessage::CG_Tumbling_Jackpot_ILR, pools[place]->GetItemID(), choice);
      const auto saved = co_await saving;
      // The first failure ends the loop, but choices saved before it stand. The state is asked for
      // again in either case, and the panel closes.
      if (!saved) break;
    }
    AskForHunt();
    ClosePanel();
  }

  Field<activities::PoolPicker> picker{"picker"};
  Shared<RoutineRun> saving_;
};

const ComponentClass<LuckyDraw, &LuckyDraw::OnClickDrawOnce, &LuckyDraw::OnClickDrawTen,
                     &LuckyDraw::OnClickDrawHundred>
    kDrawClass;
// The sure button's method is named in the registration; CloseClick isn't, since it overrides one
// of the panel's own.
const PanelClass<UIWipeOutThierSelectAwardPanel, &UIWipeOutThierSelectAwardPanel::OnClickSure> kChoicePanel(
    panels::WipeOutThierChooseAwardPanel);
const PanelSample kChoiceSample(panels::WipeOutThierChooseAwardPanel,
                                {.player = "reveller", .before = JoinForSamples});

}  // namespace
}  // namespace game::thief_hunt
