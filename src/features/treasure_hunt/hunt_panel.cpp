/*
 * Runs the treasure hunt's screen: the places to search, the finds each may hide, a ticker of
 * other players' finds, and the luck that fills a bar towards a prize. Data from the server
 * arrives through watches that redraw the screen; buttons ask first and then send a request. After
 * a search the bar holds back the new luck until the window of finds closes and calls
 * SetEffectStart(). GainLuck() then animates the change, and gaining_ keeps ShowLuck() from
 * drawing over it meanwhile.
 */
#include <cmath>

#include "core/calendar.h"
#include "data/items/item_info.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/treasure_hunt/treasure_data_center.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/TREASURE_INFO.h"
#include "data_types/TREASURE_UPDATESLIDER.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/global/public/daily_prompt.h"
#include "features/treasure_hunt/search.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/TreasureUIPanel.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/pop_tips.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/charge.h"
#include "tables/rows/treasure_hunt.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/lists/rolling_list.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::treasure_hunt {
namespace {

using Treasure = TreasureDataCenter;

// One of the things that a place hides.
class TreasureDropItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto drop = Data<ItemLibraryTemplateVO>();
    const Amount thing(drop->itemType, drop->itemID, drop->itemNum);
    item->SetRewardData(MakeRewardData(thing));
    itemName->SetText(GetCommonItemInfo(thing.kind, thing.id).ColoredName());
  }

 private:
  Field<AwardCtrl> item{"award"};
  Field<UILabel> itemName{"itemName"};
};

// A line of the ticker: who has found what.
class TreasureNews : public UICirculationRollingListItemBase {
 public:
  void SetData(int dataIndex, const CellData& dataList) override {
    const auto news = EntryAt(*dataList.As<List<Shared<LotteryBroadCastInfo>>>(), dataIndex);
    const auto drop = news ? ItemLibraryTemplateVODataCenter::GetTemplateVO(news->msgId, true) : nullptr;
    // If the entry or its drop is unknown, the line keeps the text it had.
    if (!drop) return;
    // A role's name is free text, so its markup is escaped, or the label would read it as colours
    // and tags.
    line->SetText(TextOf("Treasure_News", MUtils::FormatLocalTime(news->msgTime, "HH:mm"),
                         EscapeMarkup(news->roleName), drop->itemNum,
                         GetCommonItemInfo(drop->itemType, drop->itemID).ColoredName()));
  }

 private:
  Field<UILabel> line{"line"};
};

// A place that can be searched. The piece is `TreasurePlace`.
class TreasureItemCtrl : public Component {
 public:
  void Show(const LotteryInfo& state) {
    row_ = LotteryTemplateVODataCenter::GetTemplateVO(state.id, true);
    // An unknown place leaves the piece's look as it was. Its Row() is then null, which makes
    // searching it and listing its finds do nothing.
    if (!row_) return;
    // The amount of 0 plays no part, as this cost serves just to name the item and count how many
    // are owned.
    const Cost item(row_->itemType, row_->itemID, 0);
    placeName->SetText(TextOf(row_->treasureName));
    picture->SetImage(row_->picture);
    prize->SetRewardData(MakeRewardData({row_->showType, row_->showID, row_->showNum}));
    ownedIcon->SetImage(AppearanceOf(item.kind, item.id).iconID);
    owned->SetText(MUtils::FormatNumber(item.Owned()));

    const bool is_free = IsFreeNow(*row_, state);
    // The counted note is tested first and wins over the plain one. The dot and the single price
    // follow is_free alone.
    freeNote->SetText(IsCountedFree(*row_, state)
                          ? TextOf("Treasure_FreeToday", state.leftTimes, row_->freeNum)
                      : is_free ? TextOf("Treasure_FreeNow")
                                : "");
    freeDot->SetActive(is_free);
    freeIn->node().SetActive(!state.freeCdTime.Passed());
    freeIn->ShowAs("Treasure_FreeIn");
    freeIn->StartCountDown(state.freeCdTime);
    oneCost->node().SetActive(!is_free);
    oneCost->Show(CostOf(*row_, Times::Once));
    const Cost ten = CostOf(*row_, Times::Ten);
    tenCost->Show(ten);
    // The price of ten single searches is struck through beside the tenfold price if it is higher:
    // 1000 against 900 shows the 1000, while 900 against 900 shows nothing.
    const int64_t single = CostOfTenSingle(*row_);
    tenSingleCost->SetText(single > ten.count ? Format("[s]{0:N0}[/s]", single) : "");
  }
  const Ptr<const LotteryTemplateVO>& Row() const { return row_; }
  void PlaySearch(float seconds) { searching->Play(seconds, {}); }

 private:
  Field<UILabel> placeName{"placeName"}, owned{"owned"}, freeNote{"freeNote"}, tenSingleCost{"tenSingleCost"};
  Field<UIImageCtrl> picture{"picture"}, ownedIcon{"ownedIcon"};
  Field<UICountDownTimer> freeIn{"freeIn"};
  Field<Node> freeDot{"freeDot"};
  Field<AwardCtrl> prize{"prize"};
  Field<PriceCtrl> oneCost{"oneCost"}, tenCost{"tenCost"};
  Field<UIParticleEffect> searching{"searching"};
  Ptr<const LotteryTemplateVO> row_;
};
const ComponentClass<TreasureDropItemCtrl> kDropClass;
const ComponentClass<TreasureNews> kNewsClass;
const ComponentClass<TreasureItemCtrl> kPlaceClass;

// Places to search, and the luck that every find brings.
class TreasureUIpanel : public PanelOf<panels::TreasureUIPanel>, public TreasureScreen {
 public:
  void OnOpen() override {
    Treasure::EndLuckAnimation();  // of the last visit
    // Stays hidden until Redraw() has the server's data, so that no empty places are seen.
    contents->SetActive(false);
    finds->Show(false);
    luckLasts->ShowAs("Treasure_LuckLasts");
    // Through this slot the window of finds reaches SetEffectStart() when it closes.
    Keep(ScreenSlot<TreasureScreen>::Fill(*this));
    Watch({EmDataType::TREASURE_INFO, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO},
          &TreasureUIpanel::Redraw);
    Watch(EmDataType::TREASURE_UPDATESLIDER, &TreasureUIpanel::ShowLuck);
    AskWith(&TreasureUIpanel::Request);
  }

  void OnClose() override {
    // Closing may interrupt GainLuck() while the prize is turned or raised. prize_place_ is set
    // only once that routine has begun, hence the test of gaining_.
    if (gaining_) PutPrizeBack();
    gaining_ = nullptr;
  }

  // Gathered luck runs out, so the player is reminded of it.
  void CloseClick() override { CloseOnceAgreed(); }

  KXTask<> OnSearch(int slot) { return Search(slot, Times::Once); }
  KXTask<> OnSearchTen(int slot) { return Search(slot, Times::Ten); }

  // What the place hides, the best things first.
  void OnShowFinds(int slot) {
    const auto place = places[static_cast<size_t>(slot)]->Row();
    if (!place) return;
    auto drops = StaticDataCenter::GetItemLibraryTemplateVOList(place->library);
    // Important drops come first. The stable sort keeps the library's order among equals.
    std::ranges::stable_sort(drops, std::greater(), &ItemLibraryTemplateVO::isImportant);
    findsTitle->SetText(TextOf(place->treasureName));
    finds->Show(true);
    dropGrid->SetInfoList(std::vector<Ptr<const ItemLibraryTemplateVO>>(drops.begin(), drops.end()), dropItem,
                          {.bResetPos = true});
  }
  void OnCloseFinds() { finds->Show(false); }

  KXTask<> OnClickRefreshLuckyItem() {
    const auto state = Treasure::GetTreasureServerData();
    const Cost cost = ExchangeCost();
    if (!state || !cost.Check()) co_return;
    // Gathered luck calls for a warning first. With none the request goes out at once. A free
    // exchange gives the question no amount to show.
    if (state->luck > 0) {
      const auto asking = Ask(TextOf("Treasure_RefreshWarningTip"),
                              cost.count > 0 ? std::optional<Amount>(cost) : std::nullopt);
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    LotteryCGMessage::CG_Ref_Prop(true);
  }

  void SetEffectStart() override {
    if (!Treasure::State().luckShown) return;
    // An animation still running is stopped first, since two would move the same bar and prize.
    StopRoutines();
    StartRoutine(GainLuck());
  }

 private:
  void Request() {
    LotteryCGMessage::CG_Show_Lottery(true);
    LotteryCGMessage::CG_Get_Lottery_BroadCast();
  }
  KXTask<> CloseOnceAgreed() {
    // Without an end there is no luck that could run out, so the screen closes unasked.
    if (const auto end = Treasure::LuckEnd()) {
      const auto asking = global::AskDaily(global::EMPTYPROMPTTYPE::TreasureTip, end->Left());
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    ClosePanel();
  }
  static int32_t FreeExchangesOfDay() {
    const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(RoleDataCenter::Info().vipLv);
    return vip ? vip->treasureTimes : 0;
  }
  // Falls below 0 once the free ones are used up: with 3 a day, 1 used gives 2 and 5 used give -2.
  // ExchangeCost() counts on that.
  static int32_t FreeExchanges() {
    return FreeExchangesOfDay() - Treasure::GetTreasureServerData()->luckypropcount;
  }
  // Where the table ends the last price stays.
  static Cost ExchangeCost() {
    const auto prices = luckyRefreshTemplateVODataCenter::All();
    const int32_t free = FreeExchanges();
    if (free > 0 || prices.empty()) return {};
    // The count below 0 is the row of the price: 0 takes the first row, -1 the second. With three
    // rows, -5 is held at index 2, the last.
    const auto place = std::min<size_t>(static_cast<size_t>(-free), prices.size() - 1);
    return {EItemType::Diamond, 0, prices[place].cost};
  }

  KXTask<> Search(int slot, Times times) {
    const TreasureItemCtrl& place = *places[static_cast<size_t>(slot)];
    // The row is held here across the waits, so a redraw that gives the piece another place does
    // not change what is searched.
    const auto row = place.Row();
    if (!row) co_return;
    const auto asking = MaySearch(row, times);
    const bool may = co_await asking;
    if (!may) co_return;
    if (!skip->Value()) {
      constexpr float kSeconds = 0.8f;
      // Lives to the end of this branch, so touches are free again before the search is sent.
      const BlockToken block = BlockTouches();
      places[static_cast<size_t>(slot)]->PlaySearch(kSeconds);
      co_await Seconds(kSeconds);
    }
    SendSearch(*row, times);
  }

  void Redraw() {
    const auto state = Treasure::GetTreasureServerData();
    if (!state) return;
    contents->SetActive(true);
    auto kinds = ItemsOf(state->lotteryList);
    // Sorted by id, so that a piece keeps its place from one redraw to the next, whatever order
    // the server sends. The slot of a button is the index in this order.
    std::ranges::sort(kinds, {}, [](const auto& kind) { return kind->id; });
    for (size_t i = 0; i < places.size(); ++i) {
      // Pieces beyond the list are hidden: with four pieces and three places the fourth goes.
      places[i]->node().SetActive(i < kinds.size());
      if (i < kinds.size()) places[i]->Show(*kinds[i]);
    }
    const int32_t free = FreeExchanges();
    freeExchanges->SetText(free > 0 ? TextOf("Treasure_ExchangeFree", free, FreeExchangesOfDay()) : "");
    // Either the count of free exchanges shows or the price does. From 0 downwards it is the
    // price.
    exchangeCost->node().SetActive(free < 1);
    exchangeCost->Show(ExchangeCost());
    const auto end = Treasure::LuckEnd();
    luckLasts->node().SetActive(!!end);
    if (end) luckLasts->StartCountDown(*end);
    ShowNews();
    ShowLuck();
  }

  void ShowNews() {
    const auto news = Treasure::State().news;
    newsFrame->SetActive(!ItemsOf(news).empty());
    // The ticker starts over only for another list. Redraws also come when items or the player's
    // data change, and those would otherwise throw it back to the start. An empty list ends the
    // test early and leaves shown_news_ as it was.
    if (newsFrame->IsActive() && std::exchange(shown_news_, news) != news)
      newsList->SetList(static_cast<int>(news->size()), news);
  }

  // As it was before the finds that the player still looks at.
  void ShowLuck() {
    const auto state = Treasure::GetTreasureServerData();
    // While gaining_ is set, GainLuck() moves the bar and the prize, and a redraw from the
    // server's data would jump ahead of it.
    if (!state || gaining_) return;
    // luckShown, if set, holds the luck and prize from before the finds and wins over the server's
    // newer values.
    const auto [luck, prop] =
        Treasure::State().luckShown.value_or(TreasureState::Luck{state->luck, state->luckypropsid});
    const auto row = luckyPropsTemplateVODataCenter::GetTemplateVO(prop, true);
    if (!row) return;
    ShowBar(static_cast<float>(luck), *row);
    luckyPrize->SetRewardData(MakeRewardData({row->itemType, row->itemID, row->itemNum}));
  }
  void ShowBar(float luck, const luckyPropsTemplateVO& row) {
    // At least 1, so that a row with a value of 0 does not divide by zero. The label and the tip
    // are capped: luck 120 of 100 reads as 100 and picks the tip for 1.0.
    const auto full = static_cast<float>(std::max(row.luckyValue, 1));
    luckBar->SetValue(luck / full);
    part::ShowCount(luckLabel, static_cast<int32_t>(std::min(luck, full)), row.luckyValue);
    luckTip->SetText(Treasure::GetCurrentTreasureTips(std::min(luck / full, 1.0f)));
  }

  // The luck flies into the bar. If that is full, its prize shakes, leaves, and is shown to the player.
  Routine GainLuck() {
    const TreasureState& state = Treasure::State();
    // Copied, because the shared state can change during the waits below. SetEffectStart() has
    // made sure that there is a value.
    const TreasureState::Luck before = *state.luckShown;
    const auto row = luckyPropsTemplateVODataCenter::GetTemplateVO(before.prop, true);
    const bool wins = row && !state.receiveLuckyItemList.empty();
    // Both blocks touches and marks that the animation runs. It has to be set before the first
    // wait, as a redraw may come during it.
    gaining_ = BlockTouches();
    // Noted before anything moves, for PutPrizeBack().
    prize_place_ = luckyPrize->node().Position();
    if (!skip->Value()) {
      constexpr float kFlight = 0.6f;
      luckFlies->Play(kFlight, {});
      co_await Seconds(kFlight);
      if (state.totalLuckCritCount > 0)
        UIPopTipsManager::PopText(Join(state.totalLuckCritCount, TextOf("Treasure_CritCount")));
    }
    const auto now = Treasure::GetTreasureServerData();
    // On a win the bar fills for the old prize, since the new luck already belongs to the next.
    // From 80 of 100 with 15 now, it runs from 80 to 100, and the 15 is drawn at the end. Without
    // a win it runs from 80 to, say, 95.
    const float from = static_cast<float>(before.luck),
                to = static_cast<float>(wins ? row->luckyValue : now->luck);
    constexpr float kFilling = 0.25f, kShaking = 0.6f, kLeaving = 0.35f, kDegreesOff = 14, kRise = 130;
    if (row) {
      // The function refers to locals of this routine, which live on because it is awaited right
      // here. The same holds for the two below.
      Routine filling = Over(kFilling, [&](float done) { ShowBar(from + (to - from) * done, *row); });
      co_await std::move(filling);
    }
    if (wins) {
      Node& icon = luckyPrize->node();
      Routine shaking = Over(kShaking, [&](float done) {
        // Over the whole time the sine runs through 8 pi, which is four full swings of 14 degrees
        // to either side, and ends at 0, so the icon leaves upright.
        icon.SetAngles({0, 0, kDegreesOff * std::sin(done * 8 * kPi)});
      });
      co_await std::move(shaking);
      Routine leaving = Over(kLeaving, [&](float done) {
        icon.SetPosition(prize_place_ + Vec3{0, kRise * done, 0});
      });
      co_await std::move(leaving);
      constexpr float kBurst = 0.7f;
      luckyPrize->iconGroup->SetActive(false);  // until another prize is shown
      luckyPrize->PlayBlashEffect();
      co_await Seconds(kBurst);
      // The node goes back while its icon is still hidden, so the return is not seen.
      PutPrizeBack();
    }
    // This and the reset of gaining_ come before ShowLuck(), which returns early while gaining_ is
    // set and draws the old luck while luckShown is.
    const auto prizes = Treasure::EndLuckAnimation();
    gaining_ = nullptr;
    ShowLuck();
    if (!prizes.empty()) ShowPrizes(prizes);
  }
  void PutPrizeBack() {
    luckyPrize->node().SetPosition(prize_place_);
    luckyPrize->node().SetAngles({});
  }
  // Gathers the prizes into one list and shows it once, instead of a window for each. Ids without
  // a row are left out.
  static void ShowPrizes(const std::vector<int32_t>& ids) {
    CommonRewardPanel::Clear();
    for (const int32_t id : ids) {
      if (const auto row = luckyPropsTemplateVODataCenter::GetTemplateVO(id, true))
        CommonRewardPanel::NewItem(row->itemType, row->itemID, row->itemNum);
    }
    CommonRewardPanel::ShowList();
  }

  Field<Node> contents{"contents"};
  Field<std::vector<Ref<TreasureItemCtrl>>> places{"places"};
  // Leaves out the effect of searching and the flight of the luck. The filling bar and the leaving
  // prize still play.
  Field<UIToggle> skip{"skip"};
  Field<AwardCtrl> luckyPrize{"luckyPrize"};
  Field<UIProgressBar> luckBar{"luckBar"};
  Field<UILabel> luckLabel{"luckLabel"}, luckTip{"luckTip"}, freeExchanges{"freeExchanges"};
  Field<UICountDownTimer> luckLasts{"luckLasts"};
  Field<PriceCtrl> exchangeCost{"exchangeCost"};
  Field<InnerDialog> finds{"finds"};
  Field<Node> newsFrame{"newsFrame"};
  Field<UILabel> findsTitle{"findsTitle"};
  Field<UISuperGrid> dropGrid{"dropGrid"};
  Field<TreasureDropItemCtrl> dropItem{"dropItem"};
  Field<UICirculationRollingList> newsList{"newsList"};
  Field<UIParticleEffect> luckFlies{"luckFlies"};
  Shared<List<Shared<LotteryBroadCastInfo>>> shown_news_;  // which the ticker goes through
  // Set while GainLuck() runs; prize_place_ holds good for that time.
  BlockToken gaining_;
  Vec3 prize_place_;  // which it leaves once the bar is full
};

const PanelClass<TreasureUIpanel, &TreasureUIpanel::OnSearch, &TreasureUIpanel::OnSearchTen,
                 &TreasureUIpanel::OnShowFinds, &TreasureUIpanel::OnCloseFinds,
                 &TreasureUIpanel::OnClickRefreshLuckyItem, &TreasureUIpanel::CloseClick>
    kHuntPanel(panels::TreasureUIPanel);
const PanelSample kHuntSample(panels::TreasureUIPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::treasure_hunt
