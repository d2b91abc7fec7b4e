/*
 * Shows the rankings of an event by purchases and by spending, on three panels. The first passes
 * the chosen kind to the ranking, which combines it with a tab in kListOfTab to get the list to
 * ask for. The ranking first asks for the top tier's list just to learn the player's own tier,
 * then selects that tab, whose handler loads the list to be shown. The answer is kept in shown_,
 * which also tells Ask that the tier has been found and gives the award panel its list type.
 */
#include "data/activities/activity_list.h"
#include "data/event_rankings/gold_list_ranking.h"
#include "data/mirror.h"
#include "data_types/GoldListRanking_Award.h"
#include "data_types/GoldListRanking_Open_Data.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/GoldListRankingAwardPanel.h"
#include "panels/GoldListRankingPanel.h"
#include "panels/GoldListRankingSelectPanel.h"
#include "panels/UIHelpPanel.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/reward_list.h"
#include "widgets/players/ranking.h"
#include "widgets/texts/count_down_timer.h"

namespace game::event_rankings {
namespace {

using Lists = GoldListRankingDataCenter;
using ListType = GoldListRankingStageType;

// For each tab the list by purchases and the one by expenses: the three tiers from the highest, and the day.
constexpr ListType kListOfTab[][2] = {
    {ListType::TYPE_CHARGE_FINALIMPERIAL, ListType::TYPE_CONSUME_FINALIMPERIAL},
    {ListType::TYPE_CHARGE_METROPOLITAN, ListType::TYPE_CONSUME_METROPOLITAN},
    {ListType::TYPE_CHARGE_PROVINCIAL, ListType::TYPE_CONSUME_PROVINCIAL},
    {ListType::TYPE_CHARGE_DAY, ListType::TYPE_CONSUME_DAY}};

// The first of its screens that notices the end closes the others.
void CloseWithEvent(UIPanelCtrlBase& screen) {
  activities::CloseWithEvent(
      screen, ActivityType::CATON_RECHARGES,
      {panels::GoldListRankingSelectPanel, panels::GoldListRankingPanel, panels::GoldListRankingAwardPanel});
}

// Which of the two rankings to see: by what was bought, or by what was spent.
class GoldListSelectPanel : public PanelOf<panels::GoldListRankingSelectPanel> {
 public:
  void OnOpen() override {
    // Both buttons stay hidden until an answer tells which rankings run.
    chargeBtn->SetActive(false);
    consumeBtn->SetActive(false);
    // Listens before asking, so that the answer finds its handler in place.
    Listen(EmDataType::GoldListRanking_Open_Data, &GoldListSelectPanel::OnUpdateActivity);
    AskWith(&GoldListSelectPanel::Ask);
    CloseWithEvent(*this);
  }
  void OnClick(int32_t kind) { Open(panels::GoldListRankingPanel, kind); }

 private:
  void Ask() { ChargeCGMessage::CG_Show_Caton_Open_Data(true); }
  void OnUpdateActivity(const Shared<GC_Show_Caton_Open_Data_Msg>& running) {
    // Only a 1 counts as running; with neither at 1, the note that there is none appears.
    chargeBtn->SetActive(running->recharge == 1);
    consumeBtn->SetActive(running->cost == 1);
    none->SetActive(running->recharge != 1 && running->cost != 1);
  }

  Field<Node> chargeBtn{"chargeBtn"}, consumeBtn{"consumeBtn"}, none{"none"};
};

// One of the rankings, which opens with the player's own tier.
class GoldListRankingPanel : public PanelOf<panels::GoldListRankingPanel> {
 public:
  void OnOpen(int32_t kind) override {
    // Stops requests from an earlier opening, whose answers could belong to the other kind. With
    // shown_ null, Ask then looks for the tier anew.
    StopRoutines();
    kind_ = GoldRankingType{kind};
    shown_ = nullptr;
    title->SetText(TextOf(ByKind("GoldListRanking_Charge", "GoldListRanking_Consume")));
    ranking->Clear();
    // The handler is taken off while tab 0 is selected, since it would load that list before the
    // player's tier is known. Say comes after the selection because it reads the current tab.
    tabs->OnTabSelected = {};
    tabs->SelectTab(0);
    Say();
    tabs->OnTabSelected = {this, &GoldListRankingPanel::OnTabSelected};
    CloseWithEvent(*this);
    AskWith(&GoldListRankingPanel::Ask);
  }

  void OnRankingAwardClick() {
    // Until a list has arrived there is no type to ask awards for. The type comes from the answer,
    // not from the tab.
    if (shown_) Open(panels::GoldListRankingAwardPanel, shown_->type);
  }
  void OnRankingHelpClick() {
    const GoldListState& lists = Lists::State();
    Open(panels::UIHelpPanel,
         TextOf(ByKind("GoldRankingList_Charge_Help_Info", "GoldRankingList_Consume_Help_Info"),
                Format("{0:N0}", lists.palace), Format("{0:N0}", lists.metropolitan),
                Format("{0:N0}", lists.provincial)));
  }

 private:
  std::string_view ByKind(std::string_view charge, std::string_view consume) const {
    // Any kind other than CONSUME is treated as purchases.
    return kind_ == GoldRankingType::CONSUME ? consume : charge;
  }
  int32_t TypeOf(int tab) const {
    // The comparison serves as the column: false is 0 for purchases, true is 1 for spending. Tab 1
    // with CONSUME gives TYPE_CONSUME_METROPOLITAN.
    return static_cast<int32_t>(kListOfTab[tab][kind_ == GoldRankingType::CONSUME]);
  }

  void Ask() {
    const auto event = ListedActivities::GetActivityByTYpe(ActivityType::CATON_RECHARGES);
    if (event && event->HasEnded()) return;  // the screen is about to close
    // Before the first list the tier has to be found; later calls reload the tab in view. Stopping
    // the earlier load keeps two answers from competing for the screen.
    if (!shown_) {
      StartRoutine(FindTier());
      return;
    }
    StopRoutine("load");
    StartRoutine(Load(tabs->curSelect()), "load");
  }
  Routine FindTier() {
    const auto asking = Send<GC_Show_Caton_Data_Msg>(ChargeCGMessage::CG_Show_Caton_Data, TypeOf(0));
    const auto first = co_await asking;
    // QueryStage turns the answer into a tab, and the list itself is dropped, as the tab's handler
    // asks for its own. Without an answer shown_ stays null, so a later Ask tries again.
    if (first) tabs->SelectTab(Lists::QueryStage(*first.answer));
  }
  void OnTabSelected(int tab) {
    // A load for the tab just left must not fill the new one. The rows are cleared for the same
    // reason, so old places do not stand under the new heading while the answer is awaited.
    StopRoutine("load");
    Say();
    ranking->Clear();
    StartRoutine(Load(tab), "load");
  }
  // Whoever has risen from the row that he sees finds himself in the next one.
  Routine Load(int tab) {
    // Worked out before the wait, because shown_ is replaced by new lists. It holds only if this
    // list is already in view and is the player's own tier, so someone looking at another tier is
    // not moved away.
    const bool is_own = shown_ && shown_->type == TypeOf(tab) && Lists::QueryStage(*shown_) == tab;
    const auto asking = Send<GC_Show_Caton_Data_Msg>(ChargeCGMessage::CG_Show_Caton_Data, TypeOf(tab));
    const auto list = co_await asking;
    // Without an answer the rows in view stay.
    if (!list) co_return;
    // For example, a player who watches his own tab 2 and is now placed in tab 1 is taken there
    // instead of seeing the new rows of tab 2.
    if (is_own && Lists::QueryStage(*list.answer) != tab) {
      // Started without the name "load": selecting a tab stops the routine of that name, and
      // FindTier would be stopping itself.
      StartRoutine(FindTier());
    } else {
      Show(list.answer);
    }
  }

  // What counts, and how much of it the row takes, which any list tells.
  void Say() {
    const GoldListState& lists = Lists::State();
    // A size of 0 means that no list has told the sizes yet, so nothing is said.
    if (lists.palace == 0) return said->SetText("");
    const std::string about = TextOf(ByKind("GoldList_SaidOfBuying", "GoldList_SaidOfSpending"));
    const int32_t rows[] = {lists.palace, lists.metropolitan, lists.provincial};
    const int tab = tabs->curSelect();
    // Tabs 0 to 2 have a size in rows. Tab 3, the list of the day, has none and gets the general
    // sentence alone.
    said->SetText(tab < std::ssize(rows) ? TextOf("Text_Pair", about, TextOf("GoldList_Begins", rows[tab]))
                                         : about);
  }
  void Show(const Shared<GC_Show_Caton_Data_Msg>& list) {
    shown_ = list;
    // Said again here, since the sizes may have become known with this answer.
    Say();
    // If values are withheld, the other players' numbers are replaced by a text; the player's own
    // value is still passed on below.
    const bool shows_values = Lists::ShowsValues(*list);
    ranking->Show(list->list, [=](const CatonRankInfo& player) {
      return shows_values ? Format("{0:N0}", player.value) : TextOf("Race_Secret");
    });
    // A negative rank is passed on as 0.
    ranking->ShowOwn(std::max(list->myRank, 0), list->value);
    goldLisCountDownTimer->ShowAs("GoldList_Ends");
    goldLisCountDownTimer->AskAtEnd(list->lastTime, {});  // the day may have a next one
  }

  Field<UILabel> title{"title"};
  Field<UILabel> said{"said"};
  Field<UITabCtrl> tabs{"tabs"};
  Field<Ranking> ranking{"ranking"};
  Field<UICountDownTimer> goldLisCountDownTimer{"countDown"};
  GoldRankingType kind_ = {};
  // Null from OnOpen until the first list is shown, which Ask reads as the tier being unknown.
  Shared<GC_Show_Caton_Data_Msg> shown_;
};

// What the places of a list bring.
class GoldListRankingAwardPanel : public PanelOf<panels::GoldListRankingAwardPanel> {
 public:
  void OnOpen(int32_t list) override {
    list_ = list;
    // Empties the rows, so that awards of a list opened earlier do not stay in view until the
    // answer comes.
    rewards->Show({});
    Listen(EmDataType::GoldListRanking_Award, &GoldListRankingAwardPanel::UpdateAwardList);
    AskWith(&GoldListRankingAwardPanel::Ask);
  }

 private:
  // Uses list_, which OnOpen therefore sets before it calls AskWith.
  void Ask() { ChargeCGMessage::CG_Show_Caton_Award(list_, true); }
  void UpdateAwardList() {
    std::vector<RewardLine> lines;
    for (const auto& band : Lists::State().awardList) {
      const auto& things = band->catonAwardInfo->rewardList;
      if (ItemsOf(things).empty()) continue;  // it only ends the one before
      // A negative upper place is passed on as 0, so a band from 11 to -1 becomes 11 and 0.
      lines.push_back(RewardLine::ForPlaces(band->min, std::max(band->max, 0), things));
    }
    rewards->Show(std::move(lines));
  }

  Field<RewardList> rewards{"rewards"};
  int32_t list_ = 0;
};

const PanelClass<GoldListSelectPanel, &GoldListSelectPanel::OnClick> kSelectPanel(
    panels::GoldListRankingSelectPanel);
const PanelClass<GoldListRankingPanel, &GoldListRankingPanel::OnRankingAwardClick,
                 &GoldListRankingPanel::OnRankingHelpClick>
    kRankingPanel(panels::GoldListRankingPanel);
const PanelClass<GoldListRankingAwardPanel> kAwardPanel(panels::GoldListRankingAwardPanel);
const PanelSample kSelectSample(panels::GoldListRankingSelectPanel, {.player = "reveller"});
const PanelSample kRankingSample(panels::GoldListRankingPanel,
                                 {.player = "reveller", .args = [] { return Args{1}; }});
const PanelSample kAwardSample(panels::GoldListRankingAwardPanel,
                               {.player = "reveller", .args = [] { return Args{3}; }});

}  // namespace
}  // namespace game::event_rankings
