/*
 * Runs the panels of two recruiting races that differ in their store, messages and red points, all
 * gathered in an Edition of function pointers. RecruitRace works against that table: opening
 * connects buttons and watches and then asks, and each change leads to Redraw, which fills the
 * head, the time and at last the standings. An end time of zero in the store means that no answer
 * has come, and Redraw then stops after the head. The first edition's panel overrides Ask,
 * ShowStandings and Visit to add a second page for all servers.
 */
#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/dots/dots.h"
#include "data/items/item_tips.h"
#include "data/recruit/recruit_events.h"
#include "data/role/role_data_center.h"
#include "data_types/CrossRecruitAwardPerDay.h"
#include "data_types/CrossRecruitAwardPerDayNew.h"
#include "data_types/CrossRecruitRankAllServer.h"
#include "data_types/CrossRecruitRankPerson.h"
#include "data_types/CrossRecruitRankPersonNew.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/event_rankings/race.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "panels/NewRecruitRankingPanel.h"
#include "panels/RecruitRankingPanel.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/award_grid.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::event_rankings {
namespace {

using Entry = CrossRecruitRoleRankBean;
using Entries = std::vector<Shared<Entry>>;

// The event comes in two editions. The first also ranks the players of all servers, which it calls towns.
struct Edition {
  ActivityType activity;
  EmRedPointType dot, visited;  // `visited`: each day's first visit puts it out
  DataType changed, award_changed;
  // Sends the request for the standings. The fields up to `claim` are written out for each
  // edition; those from `state` on come from EditionOf.
  void (*ask)();
  void (*claim)();
  // Of its store.
  const RecruitRankState& (*state)() = nullptr;
  bool (*is_ranked)() = nullptr;
  std::string (*title)() = nullptr;
  std::string (*points)() = nullptr;
  std::string (*button)() = nullptr;
  // Redraw calls one for each picture of the panel by index, so the panel's `pictures` must not
  // hold more than three.
  int32_t (*pictures[3])() = {};
  int64_t (*left)() = nullptr;
  void (*go)() = nullptr;
};

// Fills the fields that follow the same pattern in both stores. A store that lacks one of these
// functions does not compile, so a new edition cannot leave one null unnoticed.
template <class Store>
constexpr Edition EditionOf(Edition edition) {
  // Function pointers do not convert between return types. The lambda lets a store return its own
  // state, such as CrossRecruitRankState, where the common one is expected.
  edition.state = []() -> const RecruitRankState& { return Store::State(); };
  edition.is_ranked = Store::PersonIsInRank;
  edition.title = Store::GetCurrentActivityTitle;
  edition.points = Store::PointsText;
  edition.button = Store::ButtonText;
  edition.pictures[0] = Store::GetCurrentActivityIcon1;
  edition.pictures[1] = Store::GetCurrentActivityIcon2;
  edition.pictures[2] = Store::GetCurrentActivityIcon3;
  edition.left = Store::TimeLeft;
  edition.go = Store::JumpTo;
  return edition;
}

// Constants at namespace scope, because the panels keep a reference to their edition.
constexpr Edition kFirst = EditionOf<CrossRecruitRankControl>(
    {.activity = ActivityType::CrossRecruitRank,
     .dot = EmRedPointType::CrossRecruitRank,
     .visited = EmRedPointType::CrossRecruitRankPerDay,
     .changed = EmDataType::CrossRecruitRankPerson,
     .award_changed = EmDataType::CrossRecruitAwardPerDay,
     .ask = [] { CrossrecruitCGMessage::CG_Show_CrossRecruit_Info(true); },
     .claim = [] { CrossrecruitCGMessage::CG_CrossRecruit_Day_Award(true); }});
constexpr Edition kSecond = EditionOf<CrossRecruitRankControlNew>(
    {.activity = ActivityType::CrossRecruitRankNew,
     .dot = EmRedPointType::CrossRecruitRankNew,
     .visited = EmRedPointType::CrossRecruitRankPerDayNew,
     .changed = EmDataType::CrossRecruitRankPersonNew,
     .award_changed = EmDataType::CrossRecruitAwardPerDayNew,
     .ask = [] { CrossrecruitnewCGMessage::CG_Show_CrossRecruit_Info_New(true); },
     .claim = [] { CrossrecruitnewCGMessage::CG_CrossRecruit_Day_Award_New(true); }});

// Recruits earn points in it, and every day brings a small reward.
class RecruitRace : public RacePanel {
 public:
  explicit RecruitRace(const Edition& edition) : edition_(edition) {}

  void OnOpen(const Args&) override {
    // Whether the event is over is asked only while the store has no end time. With one, the panel
    // opens even after the end and can still show the final standings.
    if (edition_.state().ShowEndTime == 0 && activities::LeaveIfOver(*this, edition_.activity)) return;
    SetDot(edition_.visited, 0);
    ranking->onTap = {this, &RecruitRace::OnEntry};
    claimBtn->AddClickAction(edition_.claim);
    jumpBtn->AddClickAction(edition_.go);
    Watch(edition_.changed, &RecruitRace::Redraw);
    Watch(edition_.award_changed, &RecruitRace::Redraw);
    // Ask is virtual, so the call through this pointer reaches an override, and the first edition
    // can ask for the page on show.
    AskWith(&RecruitRace::Ask);
    if (!ListedActivities::IsActivityOpen(edition_.activity)) return;
    // The time left is divided by 1000 for the timer, so 90500 becomes 90.5. A negative rest
    // counts as 0 and makes the call due at once.
    CallLater(&RecruitRace::Remove, static_cast<double>(std::max<int64_t>(edition_.left(), 0)) / 1000);
  }

 protected:
  enum class Detail { None, Town };  // what stands below a player's name

  virtual void Ask() { edition_.ask(); }
  // The standings of the player's own server. Of the daily awards just the first in the list
  // counts; an empty list leaves no award, hides its block and disables the button.
  virtual void ShowStandings() {
    const RecruitRankState& race = edition_.state();
    Show(race.PersonRankList, race.PersonRankAward, race.SelfBean, edition_.is_ranked(), Detail::None);
    const auto award = race.PersonAwardPerDay.empty() ? nullptr : race.PersonAwardPerDay.front();
    const bool taken = award && ActivityRewardState{award->rewardState} == ActivityRewardState::Gained;
    ShowAward(TextOf("Race_DailyAward"), award ? award->itemRewardList : nullptr);
    // Needed after a visit to the page for all servers, which hides this button.
    claimBtn->node().SetActive(true);
    // Three conditions: there is an award, it has not been collected, and the race still runs.
    // After the end an uncollected award can no longer be claimed here.
    claimBtn->SetIsEnabled(award && !taken && !IsOver());
    claimBtn->label->SetText(TextOf(taken ? "Reward_Collected" : "Reward_Collect"));
  }
  virtual void Visit(const Shared<Entry>& player) {
    profiles::Open(player->roleKey, OtherPlayerInfoType::ArenaNew);
  }

  // The head comes from the store's text and picture functions and needs no answer. Time and
  // standings do, hence the check between them.
  void Redraw() {
    title->SetText(edition_.title());
    about->SetText(edition_.points());
    jumpBtn->label->SetText(edition_.button());
    for (size_t i = 0; i < pictures.size(); ++i) pictures[i]->SetImage(edition_.pictures[i]());
    if (edition_.state().ShowEndTime == 0) return;  // the answer is on its way
    // OnEnd runs when the countdown ends with the panel open. For a race that is already over
    // ShowTime drops it.
    ShowTime(End(), {this, &RecruitRace::OnEnd});
    jumpBtn->SetIsEnabled(!IsOver());
    ShowStandings();
  }
  // Shared by both pages. The prizes go in first, as the rows look them up while the ranking is
  // filled.
  void Show(const Entries& entries, const std::vector<Shared<CrossRecruitRankAwardBean>>& awards,
            const Shared<Entry>& own, bool is_ranked, Detail detail) {
    ShowPrizes(PrizesOf(awards));
    const auto players = MakeShared<List<Shared<Entry>>>(entries);
    constexpr auto kNothing = [](const Entry&) { return std::string(); };
    // Where no detail is wanted, a function that returns an empty text is passed for the line
    // below the name.
    detail == Detail::Town ? ranking->Show(players, &Entry::score)
                           : ranking->Show(players, &Entry::score, kNothing);
    // A player outside the ranking gets place 0 but still sees the score. Without an own entry the
    // own row is left as it was.
    if (own) ranking->ShowOwn(is_ranked ? own->rank : 0, own->score);
    note->SetText(is_ranked ? "" : TextOf("recruitTips17"));
  }
  void ShowAward(std::string_view text, const AwardList& rewards) {
    awardText->SetText(text);
    // A null list hides the whole block, text included.
    award->SetActive(bool(rewards));
    awards->ShowAwards(rewards);
  }

  Field<UILabel> note{"note"};
  Field<UIButton3> claimBtn{"claimBtn"};

 private:
  Deadline End() const { return Deadline::At(edition_.state().ShowEndTime); }
  bool IsOver() const { return End().Passed(); }
  // The dot may already tell of the next edition.
  void OnEnd() {
    const auto listed = ListedActivities::GetActivityByTYpe(edition_.activity);
    // Put out when the activity is gone from the list or has ended. One that is listed and still
    // runs keeps its dot.
    if (!listed || listed->HasEnded()) SetDot(edition_.dot, 0);
  }
  // Called by the timer from OnOpen, at the time the store gave as left.
  void Remove() { ListedActivities::RemoveEnded(); }
  void OnEntry(const Shared<MessageRecord>& entry) {
    const auto player = entry.As<Entry>();
    // A tap on the player's own row does nothing.
    if (player->roleKey != RoleDataCenter::Info().roleKey) Visit(player);
  }

  // Kept by reference, so an edition must outlive its panel.
  const Edition& edition_;
  Field<std::vector<Ref<UIImageCtrl>>> pictures{"pictures"};
  Field<UIButton3> jumpBtn{"jumpBtn"};
  Field<Node> award{"award"};
  Field<UILabel> awardText{"awardText"};
  Field<AwardGridCtrl> awards{"dailyAwards"};
};

// The first edition, with a page for the player's own server and one for all.
class UICrossRecruitRankPanel : public RecruitRace {
 public:
  UICrossRecruitRankPanel() : RecruitRace(kFirst) {}
  void OnOpen(const Args& args) override {
    // Without a handler, choosing the first tab cannot run OnTabSelected, which would ask and
    // redraw before RecruitRace::OnOpen has checked whether the event is over.
    tabs->OnTabSelected = {};
    tabs->SelectTab(0);
    tabs->OnTabSelected = {this, &UICrossRecruitRankPanel::OnTabSelected};
    Watch(EmDataType::CrossRecruitRankAllServer, &UICrossRecruitRankPanel::Redraw);
    // Comes last: the base asks for data, and Ask picks its message by the tab, which has to be
    // settled by then.
    RecruitRace::OnOpen(args);
  }
  // Not added to the button in OnOpen; it is tied to the panel where kFirstPanel is defined, which
  // is why it is public.
  void OnClickTip() {
    const auto& rules = *StaticDataCenter::GetConstVO();
    MUtils::ShowTextTip(TextOf("Race_AllTowns"),
                        TextOf("recruitTips23", rules.recruitAllRewards, rules.recruitMaximum),
                        &tipBtn->node());
  }

 private:
  static CrossRecruitRankState& Event() { return CrossRecruitRankControl::State(); }
  // Tab 0 is the player's own server, tab 1 all servers. Ask, ShowStandings and Visit all branch
  // on this.
  bool ShowsAllTowns() const { return tabs->curSelect() == 1; }
  void Ask() override {
    if (!ShowsAllTowns()) return RecruitRace::Ask();
    CrossrecruitCGMessage::CG_Show_CrossRecruit_ServerRankInfo(true);
  }
  // Each page has a request of its own. The redraw does not wait for the answer: it shows what the
  // store holds from before, and the watch draws again when news comes.
  void OnTabSelected(int) {
    Ask();
    Redraw();
  }

  void ShowStandings() override {
    // Set before the branch, so that going back to the first page hides the button again.
    tipBtn->node().SetActive(ShowsAllTowns());
    if (!ShowsAllTowns()) return RecruitRace::ShowStandings();
    const auto& rules = *StaticDataCenter::GetConstVO();
    Show(Event().CrossRankList, Event().CrossRankAward, Event().CrossSelfBean,
         CrossRecruitRankControl::CrossSelfInRank(), Detail::Town);
    // Must follow Show, which sets the note itself and would overwrite this text.
    note->SetText(TextOf("recruitTips21", rules.recruitRankScore));
    // Capped for display: with a maximum of 1000, a count of 1200 reads 1000 of 1000.
    const int32_t counted = std::min(Event().num, rules.recruitMaximum);
    ShowAward(TextOf("recruitTips22", rules.recruitAllRewards, counted, rules.recruitMaximum),
              Event().CrossIntegralAward ? Event().CrossIntegralAward->rewardData : nullptr);
    // The award of all servers is shown but not claimed here. The own page switches the button on
    // again.
    claimBtn->node().SetActive(false);
  }
  // Nobody but the event knows the players of other towns.
  void Visit(const Shared<Entry>& player) override {
    if (!ShowsAllTowns()) return RecruitRace::Visit(player);
    profiles::Open(player, OtherPlayerInfoType::CrossRecruitRank);
  }

  Field<UITabCtrl> tabs{"tabs"};
  Field<UIButton3> tipBtn{"tipBtn"};
};

// The second edition, which ranks the players of one server.
class UICrossRecruitRankPanelNew : public RecruitRace {
 public:
  UICrossRecruitRankPanelNew() : RecruitRace(kSecond) {}
};

const PanelClass<UICrossRecruitRankPanel, &UICrossRecruitRankPanel::OnClickTip> kFirstPanel(
    panels::RecruitRankingPanel);
const PanelClass<UICrossRecruitRankPanelNew> kSecondPanel(panels::NewRecruitRankingPanel);
const PanelSample kFirstSample(panels::RecruitRankingPanel, {.player = "reveller"});
const PanelSample kSecondSample(panels::NewRecruitRankingPanel, {.player = "reveller"});

// Both entries take time, title and points text from the same store functions as the panels, so
// the two places agree. `about` ignores its argument.
constexpr city::TimedEvent kRecruitRaceEvents[] = {
    {.activity = ActivityType::CrossRecruitRank,
     .left = CrossRecruitRankControl::TimeLeft,
     .visited = "CrossRecruitRankPerDay",
     .served = "CrossRecruitRank",
     .title = CrossRecruitRankControl::GetCurrentActivityTitle,
     .icon = CrossRecruitRankControl::GetCurrentActivityIcon,
     .about = [](std::string_view) { return CrossRecruitRankControl::PointsText(); }},
    {.activity = ActivityType::CrossRecruitRankNew,
     .left = CrossRecruitRankControlNew::TimeLeft,
     .visited = "CrossRecruitRankPerDayNew",
     .served = "CrossRecruitRankNew",
     .title = CrossRecruitRankControlNew::GetCurrentActivityTitle,
     .icon = CrossRecruitRankControlNew::GetCurrentActivityIcon,
     .about = [](std::string_view) { return CrossRecruitRankControlNew::PointsText(); }}};
const city::TimedEvents kRecruitRaceListed(kRecruitRaceEvents);

}  // namespace
}  // namespace game::event_rankings
