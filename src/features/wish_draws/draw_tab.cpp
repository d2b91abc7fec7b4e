/*
 * Shows the board of prizes with its prices and runs the draws. ShowPanel paints what the data
 * center holds, then subscribes and asks for a fresh board; HidePanel undoes this and cuts off
 * running routines. A draw goes from Begin into the routine Draw, which checks the price, may ask
 * the player, plays the effect and only then sends the request. While drawing_ is not done, no
 * second draw starts and no board is asked for.
 */
#include "data/help.h"
#include "data/items/cost.h"
#include "data/items/item_info.h"
#include "data/items/owned.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/role/debts.h"
#include "data_types/HoroscopeAwardResult.h"
#include "data_types/HoroscopeInit.h"
#include "data_types/HoroscopeReplaceAward.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "enums/functions.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "features/recruit/public/featured.h"
#include "features/recruit/public/recruit_page.h"
#include "features/wish_draws/prices.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/open.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/HoroscopeBagPanel.h"
#include "panels/HoroscopeSuccessPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/audio_manager.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/wish_draws.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/price.h"
#include "widgets/items/reward_list.h"
#include "widgets/money/money_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::wish_draws {
namespace {

using Vow = HoroscopeDataCenter;

constexpr std::string_view kAsked = "Diamond_Summon_Tentimes";  // so many draws need no more question
constexpr int32_t kDrawSound = 210003;
constexpr float kCeremony = 1.4f, kExchange = 0.7f;  // seconds

// May be null, so callers check it before they work out a price or show the draw item.
Ptr<const vowConstantTemplateVO> Rules() { return vowConstantTemplateVODataCenter::GetTemplateVO(1, true); }

// A place of the board with what it holds now.
class UIHoroscopeItem : public Component {
 public:
  Field<int> place{"place", 0};

  void Show() {
    // A place without a reward hides its award, which would otherwise keep showing the last one.
    const auto reward = Vow::GetRewardDataByPosition(place);
    award->node().SetActive(bool(reward));
    if (reward) award->SetRewardData(reward);
  }
  void PlayExchange() { replaceEffect->Play(); }

 private:
  Field<AwardCtrl> award{"award"};
  Field<UIParticleEffect> replaceEffect{"replaceEffect"};
};

// The tab of the wishing tree with a board of prizes, two of which the player may exchange.
class UIHoroscopePanel : public recruit::RecruitTabPage {
 public:
  void OnClose() override { Vow::ShowDraws(false); }
  void ShowPanel() override {
    chances->Show(false);
    ShowBoard();
    ShowPrices();
    subscriptions_.Listen(EmDataType::HoroscopeInit, this, &UIHoroscopePanel::ShowBoard);
    subscriptions_.Listen(EmDataType::HoroscopeAwardResult, this, &UIHoroscopePanel::ShowPrices);
    subscriptions_.Listen(EmDataType::HoroscopeReplaceAward, this, &UIHoroscopePanel::OnExchanged);
    subscriptions_.Watch(EmDataType::ITEM_IN_SLOT, {this, &UIHoroscopePanel::ShowPrices});
    subscriptions_.AskWith({this, &UIHoroscopePanel::AskForBoard});
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstOpenFunction,
                                      static_cast<int32_t>(EmFunctionID::Horoscope));
  }
  void HidePanel() override {
    subscriptions_.End();
    StopRoutines();
    // Forgotten along with the stopped routines, so that Begin and AskForBoard are not held up by
    // a draw that was cut off.
    drawing_ = nullptr;
    countdown->SetCounting(false);
    // A draw that was cut off no longer reaches its own Stop.
    effect->Stop();
  }

  void OnClickOneLotto() { Begin(1); }
  void OnClickTenLotto() { Begin(10); }
  void OnClickReplaceAward() {
    if (CheckNoDebt(recruit::kCampRecruitFunction)) Open(panels::HoroscopeBagPanel);
  }
  void OnClickLottoRate() {
    std::vector<RewardLine> lines;
    for (const auto& chance : Vow::GetLottoProbListData()) {
      // The rate is already in percent, so 2.5 reads as 2.5% without a division.
      lines.push_back({.title = TextOf("Text_Named", chance->name, Format("{0:0.##}%", chance->rate)),
                       .rewards = {{chance->data->rewardKind, chance->data->rewardId, chance->count}}});
    }
    chances->Show(true);
    chanceList->Show(std::move(lines));
  }
  void CloseChances() { chances->Show(false); }

 private:
  // The price depends on how many draw items the player owns, and may come out in diamonds.
  // Without rules it is an empty cost.
  static Cost PriceOf(int32_t times) {
    const auto rules = Rules();
    return rules ? PriceOfDraws(*rules, times, OwnedCount(EItemType::NormalItem, DrawItem(*rules))) : Cost();
  }

  void Begin(int32_t times) {
    if (!drawing_ || drawing_->Done()) drawing_ = StartRoutine(Draw(times));
  }
  // Each co_return before the effect ends the draw with nothing sent. The price is worked out
  // once, so the one checked is also the one put to the player.
  Routine Draw(int32_t times) {
    const Cost price = PriceOf(times);
    if (!price.Enough()) {
      Vow::NoteLackingItems();
      price.ShowOrigin();
      co_return;
    }
    // The stored number is the largest draw that needs no question. After a tick at a single draw
    // it is 1, so ten draws still ask (1 < 10); after a tick at ten it is 10, and neither asks. It
    // never falls here, since the question comes only when it is below `times`.
    if (price.kind == EItemType::Diamond && PlayerPreferEntries::GetInt(kAsked, 0) < times) {
      const auto asking = Ask({.text = TextOf(times == 1 ? "vowTips28" : "vowTips29"),
                               .cost = price,
                               .remindType = std::string(panels::DirectionalRecruitPanel),
                               .remind = [times](bool ticked) {
                                 if (ticked) PlayerPreferEntries::SetInt(kAsked, times);
                               }});
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // Held until the routine ends, so touches stay blocked through both the effect and the wait
    // for the answer.
    const auto block = BlockTouches();
    effect->Play();
    AudioMgr::PlaySound(kDrawSound);
    Vow::ShowDraws(true);
    co_await RealSeconds(kCeremony);
    const auto asking = Send(VowCGMessage::CG_Vow_Luck_Draw, times);
    const auto drawn = co_await asking;
    // Takes back the call made before the effect, as there are no draws to show. After a good
    // answer it stays on, until OnClose turns it off.
    if (!drawn) Vow::ShowDraws(false);
    effect->Stop();
  }

  void AskForBoard() {
    if (!drawing_ || drawing_->Done()) VowCGMessage::CG_Show_VowDetail(/*refreshStatus=*/1, true);
  }
  void OnExchanged(const Shared<GC_Vow_Switch_AwardData_Msg>& exchange) {
    StartRoutine(CelebrateExchange(exchange));
  }
  // Takes the message by value: the routine goes on after OnExchanged has returned, and a
  // reference to its argument might no longer hold.
  Routine CelebrateExchange(Shared<GC_Vow_Switch_AwardData_Msg> exchange) {
    const auto block = BlockTouches();
    for (const auto& slot : slots) {
      if (slot->place == exchange->index) slot->PlayExchange();
    }
    // The board is painted after this wait, so the new prize appears once the effect has had its
    // time.
    co_await RealSeconds(kExchange);
    ShowBoard();
    Open(panels::HoroscopeSuccessPanel, exchange);
  }

  void ShowBoard() {
    for (const auto& slot : slots) slot->Show();
    const Deadline renewal = Vow::State().RefreshTime;
    countdown->SetShown(!renewal.Passed());
    // A renewal time that has passed leaves the countdown hidden and unstarted.
    if (renewal.Passed()) return;
    countdown->ShowAs("vowRenewal");
    countdown->StartCountDown(renewal);
  }
  // Also runs when the player's items change, because the number of draw items owned goes into
  // both prices.
  void ShowPrices() {
    if (const auto rules = Rules()) moneyCtrl->InitMoney(EItemType::NormalItem, DrawItem(*rules));
    moneyCtrl1->InitMoney(EItemType::Diamond, 0);
    onceCost->Show(PriceOf(1));
    tenCost->Show(PriceOf(10));
  }

  Field<std::vector<Ref<UIHoroscopeItem>>> slots{"slots"};
  Field<UICountDownTimer> countdown{"countdown"};
  Field<UIParticleEffect> effect{"drawEffect"};
  Field<PriceCtrl> onceCost{"onceCost"};
  Field<PriceCtrl> tenCost{"tenCost"};
  Field<UIMoneyCtrl> moneyCtrl{"drawItems"};
  Field<UIMoneyCtrl> moneyCtrl1{"diamonds"};
  Field<InnerDialog> chances{"chances"};
  Field<RewardList> chanceList{"chanceList"};
  Subscriptions subscriptions_;
  // The latest draw, null before the first one and after HidePanel. It counts as running until
  // Done() is true.
  Shared<RoutineRun> drawing_;
};

const ComponentClass<UIHoroscopeItem> kSlotClass;
const ComponentClass<UIHoroscopePanel, &UIHoroscopePanel::OnClickOneLotto, &UIHoroscopePanel::OnClickTenLotto,
                     &UIHoroscopePanel::OnClickReplaceAward, &UIHoroscopePanel::OnClickLottoRate,
                     &UIHoroscopePanel::CloseChances>
    kTabClass;

}  // namespace
}  // namespace game::wish_draws
