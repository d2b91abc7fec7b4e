#include "panels/stale_trial.h"

#include <algorithm>
#include <map>
#include <regex>
#include <set>

#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "engine/ui/button.h"
#include "engine/ui/dump.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/panels/open.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/HeroPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/panel_trial.h"
#include "panels/sight.h"
#include "panels/supplies.h"
#include "panels/tried_panel.h"
#include "protocol/charge.h"
#include "protocol/heronew.h"
#include "protocol/recruit.h"
#include "protocol/role.h"
#include "protocol/task.h"
#include "protocol/war.h"
#include "support/noon.h"
#include "widgets/buttons/tabs.h"
#include "widgets/texts/count_down_timer.h"

namespace game {
namespace {

constexpr int kMaxPages = 6;
constexpr double kLook = 1.3;  // seconds between two looks

// What shows a moment of its own, which is another one when it is opened anew.
constexpr std::string_view kMoments[] = {
    // a result that its store tells once
    "City/DoubleTowerBattleResultPanel",
    // the player's level, his camp or his chest as they were when he asked
    "City/DailySaoDangResultPanel",
    "City/DailyTaskBoxAwardPanel",
    "City/FbIdleAwardPanel",
    "City/MaintenanceNotice",
    // what the sample draws, chooses or takes anew
    "City/MineralClearCDPanel",
    "City/StatueRecruitResultPanel",
    "City/UIRetrieveResultPanel",
    // what goes on by itself and ends, as a fight does, or a boss's health while everybody fights him
    "Battle/PvpPanel",
    "City/AirshipPvpPanel",
    "City/HitDesignerPanel",
    "City/HoroscopeRewardPanel",
    "City/RecruitContinuityPanel",
    "City/SmallGamePanel",
    "City/TeamPanel",
    "Club/ClubArmyBossPanel",
    "CrossServerAllStar/CrossServerAllStarHonorPanel",
    // words that stay as they were read, and count as heard then
    "City/AnniversaryAwardPanel",
    "Global/DialoguePanel",
};

// A fight's result as it stands, and a count of what lay in the bag when the player asked: what he spends
// then is nothing to them.
constexpr std::string_view kHeedNoSpending[] = {
    "Battle/FbJieSuanUIpanel",
    "City/BagBatchUse",
    "City/BagMulSell",
    "City/UISynthesePanel",
};

// What a higher level doesn't change any more.
constexpr std::string_view kOfThatLevel[] = {
    // what something has brought, for the player as he was then
    "Battle/FbJieSuanUIpanel",
    "City/AllStarRankUpPanel",
    "City/ArenaRankUpPanel",
    "City/FbIdleRewardPanel",
    "City/FbSaoDangResultpanel",
    "City/GetNewHaremHeroPanel",
    "City/HeroAdvanceSuccessPanel",
    "City/UIRedPacketOpenPanel_cash",
    "City/UIRedPacketResultPanel",
    // a hero as he was lent
    "City/HeroDetailedAttributePanel",
};

// What the player does elsewhere. What he can't do is refused.
constexpr void (*kDeeds[])() = {
    [] { ChargeCGMessage::CG_Charge_Direct(4); },              // buys gems
    [] { RecruitCGMessage::CG_Hero_Recruit(5, 2, 0, 1, 0); },  // ten heroes
    [] { TaskCGMessage::CG_OneKeyGetTaskAward(1); },           // collects for the day's tasks
    [] { WarCGMessage::CG_War_Sweeps(1, 10103, 1); },          // sweeps a stage
    [] { WarCGMessage::CG_Get_On_Hook_Reward(0); },            // opens the chest of the camp
    [] {                                                       // raises a hero
      const auto& heroes = HeroStore::State().heroDataList;
      if (!heroes.empty()) HeronewCGMessage::CG_LevelUp_HeroInfo(heroes.back()->Key(), 0);
    },
};

// Times go on by themselves.
bool IsTime(const std::string& text) {
  static const std::regex time(R"(\d:\d\d|\d ?[dhms]\b|\d (day|hour|minute|second)|just now|ago\b)");
  return std::regex_search(text, time);
}

// So do the points of others in rankings, and the health of a boss whom they fight.
bool IsOthersDoing(std::string_view place) {
  return place.ends_with("ranks/listView/listGrid/#/score") || place.ends_with("boss/hp/hpNum");
}

constexpr std::string_view kDot = "ui/dot";

using Lines = std::map<std::string, std::multiset<std::string>>;  // by their place in the panel

Lines Look(const Node& panel) {
  Lines lines;
  for (const VisibleWidget& widget : VisibleWidgets()) {
    if (!widget.node->IsUnder(&panel)) continue;
    const std::string place = PlaceOf(*widget.node, panel);
    if (widget.type == "UILabel" && !widget.text.empty() && !IsTime(widget.text) && !IsOthersDoing(place))
      lines[place].insert(TextInColors(*widget.node->GetComponent<UILabel>()));
    if (widget.text == kDot) lines[place].insert(std::string(kDot));
    const auto button = widget.node->GetComponent<UIButton>();
    if (button && !button->Enabled()) lines[place].insert("(off)");
  }
  return lines;
}

std::string Told(const Lines& lines, const std::string& place) {
  const auto found = lines.find(place);
  if (found == lines.end()) return "nothing";
  std::string told;
  for (const std::string& text : found->second) told += Join(told.empty() ? "\"" : ", \"", text, "\"");
  return told;
}

std::set<std::string> Places(std::initializer_list<const Lines*> all) {
  std::set<std::string> places;
  for (const Lines* lines : all) {
    for (const auto& [place, texts] : *lines) places.insert(place);
  }
  return places;
}

std::set<std::string> Differences(const Lines& a, const Lines& b) {
  std::set<std::string> places = Places({&a, &b});
  std::erase_if(places, [&](const std::string& place) {
    const auto in_a = a.find(place), in_b = b.find(place);
    return in_a != a.end() && in_b != b.end() && in_a->second == in_b->second;
  });
  return places;
}

// The list to whose cells a place belongs, or the place itself.
std::string_view ListOf(std::string_view place) { return place.substr(0, place.find("/#/")); }

class StaleTrial {
 public:
  StaleTrial(RunningGame& game, ServerProcess& server, const std::string& id, const TrialListener& listener)
      : game_(game), server_(server), panel_(game, id), listener_(listener) {}

  void Run() {
    for (int page = -1; page < std::min(pages_, kMaxPages); ++page) {
      if (!Begin(page)) return;
      GoElsewhere(page);
      Spend(page);
      if (panel_.Panel()) DrawAgain();
    }
    for (int page = -1; page < std::min(pages_, kMaxPages); ++page) Rise(page);
    BeRefused();
    if (has_clock_) LetHoursPass();
    if (has_clock_) SleepWithUsedUpSupplies();
  }

 private:
  // A fresh login for each page, or the deeds are done already. The keeper, a beginner, could do few of them.
  void SignIn() {
    const std::string_view player = PanelSample::Of(panel_.Id()).player;
    game_.SignIn(player == "keeper" ? "veteran" : player, server_);
    panel_.Prepare();
  }

  // Page -1 is the one with which the panel opens.
  bool Begin(int page) {
    listener_.begins(page < 0 ? "opening" : Join("tab ", page));
    SignIn();
    panel_.OpenAtTab(page);
    if (page < 0 && panel_.Panel()) {
      pages_ = static_cast<int>(panel_.Tabs().size());
      has_clock_ = std::ranges::any_of(panel_.Panel()->node().GetComponentsInChildren<UICountDownTimer>(),
                                       [](const auto* timer) { return timer->IsCounting(); });
    }
    return panel_.Panel() != nullptr;
  }

  // The first one, or -1. A panel may begin with another tab by now.
  int SelectedTab() const {
    const std::vector<Ref<Node>> tabs = panel_.Tabs();
    const auto selected = std::ranges::find_if(tabs, [](const Ref<Node>& node) {
      const auto tab = node->GetComponent<UITabCellCtrl>();
      return tab->bar && tab->bar->curSelect() == tab->index;
    });
    return selected == tabs.end() ? -1 : static_cast<int>(selected - tabs.begin());
  }

  // What stands still, seen three times.
  Lines Watch() {
    Lines seen;
    if (!panel_.Panel()) return seen;
    seen = Look(panel_.Panel()->node());
    for (int look = 0; look < 2 && panel_.Panel(); ++look) {
      game_.Pass(kLook);
      const Lines again = panel_.Panel() ? Look(panel_.Panel()->node()) : Lines();
      for (const std::string& place : Differences(seen, again)) moving_.insert(place);
    }
    return seen;
  }

  void GoElsewhere(int page) {
    const std::string_view recruiting = panels::RecruitPanel, heroes = panels::HeroPanel;
    const std::string_view elsewhere = panel_.Id() == recruiting ? heroes : recruiting;
    game_.Open(elsewhere);
    for (const auto deed : kDeeds) {
      deed();
      game_.Settle();
    }
    panel_.ClearSight();
    game_.Pass(kPauseOfQuestions);
    Compare(page, "after something else", /*has_news=*/true);
  }

  // One after the other, since each alone may leave him short.
  void Spend(int page) {
    if (std::ranges::count(kHeedNoSpending, panel_.Id()) > 0) return;
    const Shared<RoleResBean> purse = ChangePurse(MakeShared<RoleResBean>());
    panel_.ClearSight();
    Compare(page, "without money");
    ChangePurse(purse);
    panel_.ClearSight();
    UseUpItems();
    panel_.ClearSight();
    Compare(page, "without items");
  }

  // The panel's own player, for whom functions open.
  void Rise(int page) {
    if (std::ranges::count(kOfThatLevel, panel_.Id()) > 0) return;
    listener_.begins(page < 0 ? "opening" : Join("tab ", page));
    game_.SignIn(PanelSample::Of(panel_.Id()).player, server_);
    panel_.Prepare();
    panel_.OpenAtTab(page);
    const std::vector<Ref<Node>> tabs = panel_.Tabs();  // fewer than the veteran's
    if (page >= static_cast<int>(tabs.size())) return;
    RaiseLevels(server_);
    game_.Settle();
    panel_.ClearSight();
    game_.Pass(kPauseOfQuestions);
    if (page >= 0) {  // others may have opened before it
      const std::vector<Ref<Node>> now = panel_.Tabs();
      page = static_cast<int>(std::ranges::find(now, tabs[static_cast<size_t>(page)]) - now.begin());
    }
    Compare(page, "after a rise", /*has_news=*/true);
  }

  // The closed panel is kept, and with it whatever it believes to have asked.
  void BeRefused() {
    listener_.begins("opening");
    SignIn();
    game_.Serve(Serving::Refusing);
    panel_.Open();
    panel_.CloseOthers(true);
    game_.Serve(Serving::Usual);
    game_.Pass(kPauseOfQuestions);
    panel_.OpenAtTab(-1);
    Compare(-1, "after a refusal");
  }

  // Count-downs end. Noon leaves the day some hours.
  void LetHoursPass() {
    listener_.begins("opening");
    SignIn();
    game_.ComeBackAfter(HoursToNoon());
    panel_.Prepare();
    panel_.OpenAtTab(-1);
    game_.LetHoursPass(kHours);
    panel_.ClearSight();
    game_.Pass(kPauseOfQuestions);
    Compare(SelectedTab(), "after some hours");
  }

  // All of it in one frame, as after a pause of the device.
  void SleepWithUsedUpSupplies() {
    listener_.begins("opening");
    SignIn();
    UseUpWhatIsFree(game_, [this] { panel_.CloseOthers(true); });
    panel_.Prepare();
    panel_.OpenAtTab(-1);
    game_.SleepHours(2);
    panel_.ClearSight();
    game_.Pass(kPauseOfQuestions);
    Compare(SelectedTab(), "after a pause of two hours");
  }

  // Twice, since what differs again is chance. A list that draws others has other marks beside them, too.
  void Compare(int page, std::string_view when, bool has_news = false) {
    if (!panel_.Panel()) return;
    moving_.clear();
    const Lines left = Watch(), anew = WatchAnew(page);
    std::set<std::string> stale = Differences(left, anew);
    if (stale.empty()) return;
    const Lines again = WatchAnew(page);
    for (const std::string& drawn : Differences(anew, again))
      std::erase_if(stale, [&](const std::string& place) { return ListOf(place) == ListOf(drawn); });
    for (const std::string& place : moving_) stale.erase(place);
    if (has_news)  // whose dots go out with the next opening
      std::erase_if(stale, [&](const std::string& place) {
        return left.contains(place) && left.at(place).contains(std::string(kDot));
      });
    for (const std::string& place : stale)
      listener_.finds(
          Join(when, " ", place, " still shows ", Told(left, place), ", opened anew ", Told(anew, place)));
  }

  Lines WatchAnew(int page) {
    panel_.OpenAnew(page);
    return Watch();
  }

  // As the player has it: lists are scrolled, something is written.
  void DrawAgain() {
    const Ref<UIPanelCtrlBase> panel = panel_.Panel();
    for (UIScrollView* list : panel->node().GetComponentsInChildren<UIScrollView>()) {
      if (list->node().IsActiveInScene()) list->SetDragAmount(0.5f, 0.5f);
    }
    for (UIInput* input : panel->node().GetComponentsInChildren<UIInput>()) {
      if (input->node().IsActiveInScene()) input->SetValue("1");
    }
    game_.Pass(kLook);
    moving_.clear();
    const Lines before = Watch();
    const auto scrolled = Scrolled();
    panel->Refresh();
    game_.Settle();
    if (panel_.Panel() != panel) return listener_.finds("drawn again, it closes");
    const Lines after = Watch();
    for (const std::string& place : Differences(before, after)) {
      if (!moving_.contains(place))
        listener_.finds(
            Join("drawn again, ", place, " shows ", Told(after, place), " instead of ", Told(before, place)));
    }
    const auto now = Scrolled();
    for (const auto& [list, at] : scrolled) {
      if (now.contains(list) && std::abs(now.at(list) - at) > 0.02f)
        listener_.finds(Join("drawn again, ", list, " is no longer scrolled to where it was"));
    }
  }

  std::map<std::string, float> Scrolled() const {
    std::map<std::string, float> amounts;
    if (!panel_.Panel()) return amounts;
    const Node& panel = panel_.Panel()->node();
    for (UIScrollView* list : panel.GetComponentsInChildren<UIScrollView>()) {
      const Vec2 at = list->DragAmount();
      if (list->node().IsActiveInScene()) amounts[PlaceOf(list->node(), panel)] = at.x + at.y;
    }
    return amounts;
  }

  static constexpr double kPauseOfQuestions = 5.5;  // seconds until the same may be asked again
  static constexpr int kHours = 6;

  RunningGame& game_;
  ServerProcess& server_;
  TriedPanel panel_;
  const TrialListener& listener_;
  int pages_ = 0;
  bool has_clock_ = false;
  std::set<std::string> moving_;  // places that change by themselves
};

}  // namespace

bool ShowsAMoment(std::string_view id) { return std::ranges::count(kMoments, id) > 0; }

void TryLeftOpen(RunningGame& game, ServerProcess& server, const std::string& id,
                 const TrialListener& listener) {
  if (ShowsAMoment(id)) return;
  StaleTrial(game, server, id, listener).Run();
}

}  // namespace game
