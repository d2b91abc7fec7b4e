/*
 * Runs a treasure event in which tasks bring map pieces, a full set opens a map, and a hero walks
 * over its cells to collect rewards. Clicks mostly send requests; the handlers registered in
 * OnOpen then draw the changed data from Search::Data(). A claim puts the expected rewards into
 * found_ before its request, and the walk started by the next map data announces them on arrival.
 * Claiming, walking and taking the final treasure share walking_, so a click cannot start one
 * while another runs. One shop frame serves both gifts and exchange, and trades_ tells which of
 * them it holds.
 */
#include <algorithm>
#include <iterator>
#include <utility>

#include "data/charge/charge_data_center.h"
#include "data/go_to.h"
#include "data/items/after_rewards.h"
#include "data/items/item_info.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "data_types/SearchTreasureActivityData.h"
#include "data_types/SearchTreasureActivityExchangeShop.h"
#include "data_types/SearchTreasureActivityGiftShop.h"
#include "data_types/SearchTreasureActivityMapData.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/shop/public/goods_cell.h"
#include "features/treasure_search/map.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/UISearchTreasureActivityPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/charge.h"
#include "tables/rows/shop.h"
#include "tables/rows/treasure_search.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/items/price.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::treasure_search {
namespace {

using Requests = SearchTreasureActivityCGMessage;

constexpr int32_t kExchange = 2;  // a shopType
constexpr int32_t kMoney = 3;     // a sellType
constexpr int32_t kNoChoice = 0;  // of an event that offers one thing only
constexpr std::string_view kFullEffect = "CanSearch", kPlayed = "plaied";

// An offer of either shop. Some are sold for money.
class UISearchTreasureShopItem : public shop::UIShopItemDetail {
 public:
  // The base fills the cell first, so that the settings made here have the last word on labels,
  // lock and buttons. Both buttons lie in the same cell and exactly one of them is shown,
  // depending on whether the offer is sold for money.
  void SetInfo() override {
    UIShopItemDetail::SetInfo();
    const auto offer = Data<ShopData>();
    const bool left = offer->num > 0, for_money = offer->tmpl->sellType == kMoney;
    promptLabel->SetText(TextOf("LimitBuyTimes", std::max(offer->num, 0)));
    promptLabel->SetColor(palette::kQuiet);
    soldOut->SetActive(!left);
    locked->SetActive(false);  // that is for the players' shops
    buyBtn->node().SetActive(!for_money);
    buyBtn->node().GetComponent<UIButton3>()->SetIsEnabled(left);
    money->node().SetActive(for_money);
    // A money offer without a charge row keeps its button visible but disabled, so a missing row
    // doesn't look like an offer for items.
    money->SetIsEnabled(left && Product());
    if (for_money) money->label->SetText(PriceOf(Product()));
    if (!for_money) buyBtn->Show(Price());
  }

  void OnButtonClick() { StartRoutine(Buy()); }

 private:
  Routine Buy() {
    const auto offer = Data<ShopData>();
    if (offer->num < 1) co_return Toast("Shop_SoldOut");
    if (offer->tmpl->sellType == kMoney) {
      if (const auto product = Product()) ChargeDataCenter::ChooseWayToCharge(*product);
      co_return;
    }
    const Cost price = Price();
    // The exchange tells of a shortage in its own words; any other shop leaves that to Check
    // below. Both come before the question, so nobody is asked to confirm a price they cannot pay.
    if (offer->tmpl->shopType == kExchange && !price.Enough()) co_return Toast("treasureSecret49");
    if (!price.Check()) co_return;
    const auto asking = Ask(BuyQuestion(offer->Goods()), price);
    const bool agreed = co_await asking;
    // The offer was read before the wait, so the request names the one the question was about.
    if (agreed) Requests::CG_Buy_Mall_Good(offer->tmpl->shopType, offer->tmpl->ID, 1, true);
  }
  Cost Price() const {
    return {EItemType{Data<ShopData>()->tmpl->sellType}, 0, Data<ShopData>()->tmpl->price};
  }
  Ptr<const ChargeTemplateVO> Product() const {
    // For a money offer the price column is no amount but the key by which the charge row is
    // found. The amount shown comes from that row through PriceOf.
    return ChargeDataCenter::GetChargeTemplateVOByStatus(Data<ShopData>()->tmpl->price);
  }

  Field<UIButton3> money{"money"};
};

// One of the things that a cell of the map offers.
class TreasureChoice : public Component {
 public:
  Callback<const RewardData&> onChoose;

  void Show(const Shared<RewardData>& thing) {
    thing_ = thing;
    award->SetRewardData(thing, {.isshowitemname = true});
  }
  // Needs a Show before it, as thing_ is empty until then. The panel activates a choice only
  // together with giving it a thing.
  void OnClick() { onChoose(*thing_); }

 private:
  Field<AwardCtrl> award{"award"};
  Shared<RewardData> thing_;
};

// Tasks bring pieces of a map, and the whole map leads to a treasure. When the tasks are over, what was found
// can still be traded.
class UISearchTreasureActivityPanel : public PanelOf<panels::UISearchTreasureActivityPanel>,
                                      public SearchTreasureScreen {
 public:
  void OnOpen() override {
    StopRoutines();
    Keep(ScreenSlot<SearchTreasureScreen>::Fill(*this));
    ClosePops();
    ShowMap(false);
    // Dropped along with the routines stopped above, so that a run from an earlier opening cannot
    // hold back a new walk or celebration.
    walking_ = celebrating_ = nullptr;
    tasks->onCollect = {this, &UISearchTreasureActivityPanel::OnGetReward};
    tasks->onGo = {this, &UISearchTreasureActivityPanel::OnGoTo};
    map->onCell = {this, &UISearchTreasureActivityPanel::OnClickGridItem};
    for (const auto& choice : choices) choice->onChoose = {this, &UISearchTreasureActivityPanel::Choose};
    prizes->ShowAwards(Rewards(Settings().exhibited()).ToRewardData());
    Watch(EmDataType::SearchTreasureActivityData, &UISearchTreasureActivityPanel::Redraw);
    Listen(EmDataType::SearchTreasureActivityGiftShop, &UISearchTreasureActivityPanel::ShowGifts);
    Listen(EmDataType::SearchTreasureActivityExchangeShop, &UISearchTreasureActivityPanel::ShowExchange);
    Listen(EmDataType::SearchTreasureActivityMapData, &UISearchTreasureActivityPanel::OnMap);
    AskWith(&UISearchTreasureActivityPanel::Ask);
    activities::CloseWithEvent(*this, ActivityType::SearchTreasure, {}, "treasureSecret50");
  }
  // Closes in two stages: with the map open, the first click leads back to the tasks and asks for
  // their current state, and the next one closes the panel.
  void CloseClick() override {
    if (!map->node().IsActive()) return ClosePanel();
    ShowMap(false);
    Ask();
  }

  void OnClickSearchTreasureBtn() {
    if (Search::TellsThatTasksEnded()) return;
    if (!CanSearch()) return Toast("treasureSecret54", Settings().demandNumber);
    Requests::CG_Show_Secret_Map(true);
  }
  void OnClickGiftBtn() {
    if (!Search::TellsThatTasksEnded()) Requests::CG_Show_Help_Mall(true);
  }
  void OnClickShopBtn() { Requests::CG_Show_Brave_Mall(true); }
  void OnShopCloseBtn() {
    shopFrame->Show(false);
    // Once the tasks are over the trade is all that remains, so leaving the shop leaves the panel
    // too.
    if (Search::IsEndTaskActivity()) ClosePanel();
  }

  void ReceiveEventReward() {
    if (cell_ && !claiming_ && !IsWalking()) walking_ = StartRoutine(Claim(kNoChoice));
  }
  void OnClickCloseEvent() { eventFrame->Show(false); }
  void OnClickOpenBagReward() {
    bagFrame->Show(true);
    const auto found = Search::Data().mapAllDatas.rewardList;
    // A missing list becomes an empty one, which still goes to the grid, so nothing from an
    // earlier look stays there.
    bagRewards->ShowAwards(found ? found : MakeShared<List<Shared<RewardData>>>());
    bagEmpty->SetActive(!found || found->empty());
  }
  void OnClickCloseBagReward() { bagFrame->Show(false); }
  void OnClickEndPoint() {
    if (!IsWalking()) walking_ = StartRoutine(TakeTreasure());
  }

  // The tasks are over, and the player knows.
  void endTaskTimer() override {
    ClosePops();
    ShowMap(false);
    OnClickShopBtn();
  }

 private:
  static const treasureSecretContentTemplateVO& Settings() {
    return ConstantsOrZero<treasureSecretContentTemplateVO>();
  }
  static bool HasAllPieces() { return Search::Data().serchTreasureProgress >= Settings().demandNumber; }
  static bool IsMapOpen() { return Search::Data().serchTreasureStatus == 1; }
  // An opened map stays within reach whatever the piece count says; the full count matters only
  // for opening one.
  static bool CanSearch() { return IsMapOpen() || HasAllPieces(); }
  void Ask() { Requests::CG_Show_Treasure(true); }
  // A finished run counts as not walking, so walking_ needn't be reset when a routine ends.
  bool IsWalking() const { return walking_ && !walking_->Done(); }

  void ClosePops() {
    for (const InnerDialog* frame : {&*shopFrame, &*eventFrame, &*bagFrame}) frame->node().SetActive(false);
  }
  // Map and task view exclude each other. Whether the map's node is active is also the panel's
  // only record of which one is open, and CloseClick, Redraw and OnMap all go by it.
  void ShowMap(bool shown) {
    map->node().SetActive(shown);
    taskView->SetActive(!shown);
  }

  void Redraw() {
    const TreasureSearchProgress& search = Search::Data();
    // Without an end time there is nothing to draw or count down to yet, and going on could take
    // the tasks for ended.
    if (search.taskEndTime == 0) return;
    tasks->Show(TaskLines(search.taskItemDatas));
    const bool goes_on = LeadsToTreasure(Settings().demandNumber);
    taskHeading->SetText(TextOf(goes_on ? "treasure_tasks" : "treasure_tasks_left"));
    pieces->SetText(goes_on ? TextOf("treasureSecret6", search.serchTreasureProgress, Settings().demandNumber)
                            : TextOf("treasure_over"));
    // With 3 pieces found, covers 0 to 2 are hidden and those from 3 on stay. When no treasure can
    // be reached any more, all of them are hidden.
    for (int32_t i = 0; const auto& cover : covers)
      cover->SetActive(goes_on && i++ >= search.serchTreasureProgress);
    glow->SetActive(goes_on && HasAllPieces());
    searchBtn->node().SetActive(goes_on);
    searchBtn->SetIsEnabled(CanSearch());
    searchBtn->label->SetText(TextOf(IsMapOpen() ? "treasureSecret12" : "treasureSecret11"));
    searchDot->SetActive(CanSearch() && !Search::IsEndTaskActivity());
    const bool over = Search::IsEndTaskActivity();
    timeLeft->node().SetActive(!over);
    timeLeft->ShowAs("treasureSecret45");
    if (!over)
      timeLeft->StartCountDown(Deadline::At(search.taskEndTime),
                               {this, &UISearchTreasureActivityPanel::TellEndOfTasks});
    // An exchange that is already open must not be requested again, or each redraw after the end
    // would reopen it. An open gift shop doesn't count and gives way to the trade.
    const bool trades = shopFrame->node().IsActive() && trades_;
    if (over && !map->node().IsActive() && !trades) endTaskTimer();  // only the trade is left
    // The preference outlives the panel, so a full map is celebrated once and not at every
    // opening. It is emptied when the count falls below the demand, which readies it for the next
    // full set.
    const bool celebrated = PlayerPreferEntries::IsPlaySeaEffect.Get(kFullEffect) == kPlayed;
    if (celebrated && !HasAllPieces())
      PlayerPreferEntries::IsPlaySeaEffect.Set(kFullEffect, "");  // a new map
    // Several redraws may come while CelebrateMap still waits for the reward popups and the
    // preference is unset; celebrating_ keeps them from starting it twice.
    if (HasAllPieces() && !celebrated && !celebrating_) celebrating_ = StartRoutine(CelebrateMap());
  }
  Routine CelebrateMap() {
    Routine seen = RewardsSeen();  // those of the task that brought the last piece
    co_await std::move(seen);
    PlayerPreferEntries::IsPlaySeaEffect.Set(kFullEffect, std::string(kPlayed));
    fullEffect->Play();
    // Let go only after the preference is written, so no redraw finds both guards down.
    celebrating_ = nullptr;
  }
  // Otherwise the redraw that follows leads to the trade.
  void TellEndOfTasks() {
    if (map->node().IsActive())
      MUtils::ShowNoticeWithoutCancel(TextOf("treasureSecret51"),
                                      {this, &UISearchTreasureActivityPanel::endTaskTimer});
  }

  void OnGetReward(const RewardLine& task) {
    if (!Search::TellsThatTasksEnded()) Search::ReceiveReward(task.id);
  }
  void OnGoTo(const RewardLine& task) {
    const auto row = treasureSecretTaskTemplateVODataCenter::GetTemplateVO(task.id, true);
    if (Search::TellsThatTasksEnded() || !row) return;
    // A travelID of 0 means that no function has to be unlocked first. Otherwise the check itself
    // tells the player what is missing, and the panel stays as it is.
    if (row->travelID == 0 || RoleDataCenter::IsFunctionOpenedAndShowTips(row->travelID)) GoTo(row->travel);
  }

  void ShowGifts() {
    auto offers = Search::InitGiftShopData(Search::Data().giftShopItemDatas);
    std::ranges::sort(offers, {}, [](const auto& offer) { return offer->tmpl->ID; });
    // Set before ShowShop, which reads it to decide whether the points are shown.
    trades_ = false;
    ShowShop("treasure_gifts", offers, Search::Data().giftShopItemDatas.endTime);
  }
  void ShowExchange() {
    auto offers = Search::InitExchangeShopData(Search::Data().exchangeShopItemDatas);
    // False sorts before true, so sold out offers go to the end, and the stable sort keeps the
    // order within both groups: counts of 3, 0, 5 become 3, 5, 0.
    std::ranges::stable_sort(offers, {}, [](const auto& offer) { return offer->num < 1; });
    trades_ = true;
    ShowShop("treasure_exchange", offers, Search::Data().exchangeShopItemDatas.endTime);
  }
  void ShowShop(std::string_view name, const Search::Offers& offers, int64_t end) {
    shopFrame->Show(true);
    shopTitle->SetText(TextOf(name));
    goods->SetInfoList(offers, goodsCell);
    points->node().SetActive(trades_);
    points->ShowGain({EItemType::SearchTreasureScore, 0, Search::Data().exchangeShopItemDatas.cashNum});
    activities::ShowTimeLeft(*shopTime, end);
  }

  // The map after a step, or at first.
  void OnMap() {
    const bool begins = !map->node().IsActive();
    // New data during a walk starts no second one. The running walk redraws the map from the
    // latest data when it ends.
    if (IsWalking() && !begins) return;
    eventFrame->node().SetActive(false);
    ShowMap(true);
    // On opening, the hero is placed where the data says; only later changes are walked.
    if (begins) {
      map->Show();
      map->Stand();
    } else {
      walking_ = StartRoutine(Walk());
    }
  }
  Routine Walk() {
    Routine walking = map->WalkTo(Search::Data().mapAllDatas.curPos);
    co_await std::move(walking);
    // The map is redrawn after the hero has arrived, so the cells change only when the step is
    // finished.
    map->Show();
    // The exchange empties found_ before the first toast, so a later walk without a claim
    // announces nothing again.
    for (const auto& thing : std::exchange(found_, {})) {
      Toast("treasure_found", thing->rewardCount,
            GetCommonItemInfo(thing->rewardKind, thing->rewardId).myName);
    }
  }

  void OnClickGridItem(UISearchTreasureGridItem& item) {
    const GridData& cell = *item.Cell();
    // Covered cells cannot be opened, and during a walk the cell whose event is shown must not
    // change.
    if (cell.isCover || IsWalking()) return;
    cell_ = &item;
    const Event event = EventOf(cell);
    if (event == Event::None || event == Event::STARTPOINT) return;
    eventFrame->Show(true);
    eventTitle->SetText(TextOf(cell.gridNameKey));
    eventText->SetText(TextOf(cell.parameter1));
    eventIcon->SetImage(cell.iconName);
    // A shop event replaces the single action button with a row of choices; every other event has
    // the button alone.
    const bool chooses = event == Event::SHOP;
    action->node().SetActive(!chooses);
    action->label->SetText(TextOf(ActionOf(event)));
    const auto& offered = ItemsOf(cell.rewardDataList);
    for (size_t i = 0; i < choices.size(); ++i) {
      // With 3 slots and 2 things offered, the third slot is hidden. Things beyond the last slot
      // are not shown.
      const bool is_offered = chooses && i < offered.size();
      choices[i]->node().SetActive(is_offered);
      if (is_offered) choices[i]->Show(offered[i]);
    }
  }
  void Choose(const RewardData& thing) {
    // The thing's param carries the number of the choice. One that cannot be parsed becomes 0, the
    // same as kNoChoice.
    if (cell_ && !claiming_ && !IsWalking())
      walking_ = StartRoutine(Claim(ParseNumber<int32_t>(thing.param).value_or(0)));
  }
  Routine Claim(int32_t choice) {
    const auto cell = cell_->Cell();
    eventFrame->node().SetActive(false);
    found_.clear();
    // Choice 0 keeps all rewards of the cell, while choice 2 keeps only those whose param reads as
    // 2. They are noted now because Walk, which tells of them, runs after the map data has
    // changed.
    std::ranges::copy_if(ItemsOf(cell->rewardDataList), std::back_inserter(found_), [=](const auto& thing) {
      return choice == 0 || ParseNumber<int32_t>(thing->param) == choice;
    });
    if (EventOf(*cell) == Event::FIGHT) {
      // The token holds touches back until the end of this block, so for the second that the
      // effect plays nothing else can be pressed.
      const BlockToken block = BlockTouches();
      cell_->PlayEffect();
      co_await RealSeconds(1);
    }
    // From here claiming_ guards against a second claim, since this routine, and with it walking_,
    // is done as soon as the request is out.
    Requests::CG_Fetch_Event_Reward(Search::GridIndexVector2ToPos(cell->pos), choice, true,
                                    claiming_.Begin());
  }

  Routine TakeTreasure() {
    // Taken before the request, because the answer may bring map data with another list, and the
    // popup has to show what this map gave.
    const auto found = Search::Data().mapAllDatas.rewardList;
    constexpr int32_t kEndOfMap = 0;
    // The end of the map is claimed with the same request as a cell, with 0 in place of the
    // position.
    const auto asking = Send(Requests::CG_Fetch_Event_Reward, kEndOfMap, kNoChoice);
    const auto taken = co_await asking;
    // On failure the map stays open and the routine ends, so the treasure can be tried for again.
    if (!taken) co_return;
    // Closing the popup acts like the panel's own close button: with the map still open, it leads
    // back to the tasks and asks for their new state.
    CommonRewardPanel::Show(found, {.closed = {&Scope(), [this] { CloseClick(); }}});
  }

  Field<Node> taskView{"taskView"};
  Field<RewardList> tasks{"tasks"};
  Field<AwardGridCtrl> prizes{"prizes"}, bagRewards{"bagRewards"};
  Field<std::vector<Ref<Node>>> covers{"covers"};
  Field<UILabel> taskHeading{"taskHeading"}, pieces{"pieces"};
  Field<UIButton3> searchBtn{"searchBtn"};
  Field<Node> searchDot{"searchDot"};
  Field<UICountDownTimer> timeLeft{"timeLeft"}, shopTime{"shopTime"};
  Field<UIParticleEffect> fullEffect{"fullEffect"};
  Field<Node> glow{"mapGlow"};

  Field<InnerDialog> shopFrame{"shopFrame"}, eventFrame{"eventFrame"}, bagFrame{"bagFrame"};
  Field<Node> bagEmpty{"bagEmpty"};
  Field<UILabel> shopTitle{"shopTitle"}, eventTitle{"eventTitle"}, eventText{"eventText"};
  Field<UISuperGrid> goods{"goodsGrid"};
  Field<UISearchTreasureShopItem> goodsCell{"goods"};
  Field<PriceCtrl> points{"points"};
  Field<UIImageCtrl> eventIcon{"eventIcon"};
  Field<UIButton3> action{"action"};
  Field<std::vector<Ref<TreasureChoice>>> choices{"choices"};

  Field<UISearchTreasureMap> map{"mapView"};
  Ref<UISearchTreasureGridItem> cell_;     // whose event is shown
  std::vector<Shared<RewardData>> found_;  // where the hero is going
  bool trades_ = false;                    // in the shop that is open, which else sells gifts
  UnderWay claiming_;
  Shared<RoutineRun> walking_, celebrating_;
};

const ComponentClass<UISearchTreasureShopItem, &UISearchTreasureShopItem::OnButtonClick> kGoodsClass;
const ComponentClass<TreasureChoice, &TreasureChoice::OnClick> kChoiceClass;
const PanelClass<
    UISearchTreasureActivityPanel, &UISearchTreasureActivityPanel::OnClickSearchTreasureBtn,
    &UISearchTreasureActivityPanel::OnClickGiftBtn, &UISearchTreasureActivityPanel::OnClickShopBtn,
    &UISearchTreasureActivityPanel::OnShopCloseBtn, &UISearchTreasureActivityPanel::ReceiveEventReward,
    &UISearchTreasureActivityPanel::OnClickCloseEvent, &UISearchTreasureActivityPanel::OnClickOpenBagReward,
    &UISearchTreasureActivityPanel::OnClickCloseBagReward, &UISearchTreasureActivityPanel::OnClickEndPoint>
    kSearchPanel(panels::UISearchTreasureActivityPanel);
const PanelSample kSearchSample(panels::UISearchTreasureActivityPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::treasure_search
