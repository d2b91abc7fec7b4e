/*
 * Fills the ranking panels of the war, for members, players, clubs and territories, and the hall
 * of fame of the last one. For the running war a panel sends a request with AskFor, and the answer
 * lands in one shared place, War::State().allRankInfo; AnswerFor then drops whatever belongs to
 * another ranking. For the last war the same lists come from honorData. The hall of fame requests
 * that data and opens the player and club panels with honour set to true, and these then read it
 * without a request of their own.
 */
#include "core/lifetime.h"
#include "data/club/club_data_center.h"
#include "data/heroes/hero_skins.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/server_label.h"
#include "data_types/CrossAllianceRefreshAllRank.h"
#include "data_types/CrossAllianceRefreshHonor.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "features/cross_alliance/war_actions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICrossAllianceClubRankingPanel.h"
#include "panels/UICrossAllianceOwnClubPanel.h"
#include "panels/UICrossAllianceOwnRankingPanel.h"
#include "panels/UICrossAlliancePalacePanel.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/cross_alliance.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/place_rewards.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_alliance {
namespace {

// The numbers go out with the request and are compared with the rankType of answers and honours.
// They run from 1 to 5, so a new entry in the middle would shift the meaning of those after it.
enum class Ranked : int32_t { OwnClub = 1, Victories, Supplies, Clubs, Territories };
using Entries = Shared<List<Shared<CrossMineRankData>>>;

void AskFor(Ranked type) { CrossmineCGMessage::CG_Show_CrossMine_Rank(static_cast<int32_t>(type)); }

// The last answer, if it is about this.
Shared<GC_Show_CrossMine_Rank_Msg> AnswerFor(Ranked type) {
  // There is one place for all rankings. If the player leaves Victories for Supplies, an answer
  // with rankType 2 may still arrive; it gives null here and does not appear under the wrong
  // heading.
  const auto& answer = War::State().allRankInfo;
  return answer && Ranked{answer->rankType} == type ? answer : nullptr;
}
// Of the last war.
Entries HonouredIn(Ranked type) {
  // Null when there are no honours yet, and also when they have no list of this type, so callers
  // have to accept both cases as an empty ranking.
  const auto& honours = War::State().honorData;
  const auto list = honours ? FirstWhere(ItemsOf(honours->honorRankList),
                                         [type](const auto& one) { return Ranked{one->rankType} == type; })
                            : nullptr;
  return list ? list->crossMineRankList : nullptr;
}

std::string FullName(std::string_view abbreviation, std::string_view club) {
  return TextOf("Alliance_ClubNamed", club, War::GetClubAbbreviation(abbreviation, club));
}

// The entry of a club also names one of its players. In his place, the ranking shows the club.
void ShowClubs(Ranking& ranking, const Entries& entries) {
  const auto clubs = MakeShared<List<Shared<CrossMineRankData>>>();
  for (const auto& entry : ItemsOf(entries)) {
    // Each entry is copied before it is changed. The originals belong to the stored state, and the
    // hall of fame still takes a player's name and look from entries of this kind.
    const auto& club = clubs->emplace_back(MakeShared<CrossMineRankData>(*entry));
    club->roleName = FullName(entry->clubAbbreviation, entry->clubName);
    // Without a player's id and picture the row no longer points to the person whose name has just
    // been replaced.
    club->humanId = club->image = 0;
  }
  ranking.Show(clubs, &CrossMineRankData::pebbleNum, [](const CrossMineRankData& club) {
    const std::string server = MUtils::ServerIdFormatString(club.serverId);
    // A club with 3 territories shows its server and the 3; one with none shows the server alone.
    return club.manorNum > 0 ? TextOf("Alliance_ClubHolds", server, club.manorNum) : server;
  });
}
// A place of 0 means not ranked: the text says so, even if supplies are passed along.
void ShowOwnClub(Ranking& ranking, int32_t place, int64_t supplies, std::string_view name) {
  ranking.ShowOwn(place, place > 0 ? Format("{0:N0}", supplies) : TextOf("crossAlliance110"), {.name = name});
}
void ShowHonouredClubs(Ranking& ranking) {
  const auto clubs = HonouredIn(Ranked::Clubs);
  ShowClubs(ranking, clubs);
  // The honours have no field for the player's own place that is used here, so his club is looked
  // up by id. A club that is not in the list gets place 0 and thus the text for unranked. Without
  // a club or a list, the own line is not written.
  const auto& own = ClubDataCenter::State().clubInfo;
  if (!own || !clubs) return;
  const auto entry = FirstWhere(ItemsOf(clubs), [&](const auto& one) { return one->clubId == own->id; });
  ShowOwnClub(ranking, entry ? entry->rank : 0, entry ? entry->pebbleNum : 0,
              FullName(own->clubAbbreviation, own->clubName));
}

// How much each member has gathered for the player's club.
class UICrossAllianceMyClubPanel : public PanelOf<panels::UICrossAllianceOwnClubPanel> {
 public:
  void OnOpen() override {
    Listen(EmDataType::CrossAllianceRefreshAllRank, &UICrossAllianceMyClubPanel::ShowMembers);
    // Takes away the rows of an earlier opening, which would otherwise stand there until the
    // answer comes.
    ranking_->Clear();
    AskWith(&UICrossAllianceMyClubPanel::Ask);
  }

 private:
  void Ask() { AskFor(Ranked::OwnClub); }
  // The news is the same for every ranking, so an answer for another type has to be passed over
  // here.
  void ShowMembers() {
    const auto answer = AnswerFor(Ranked::OwnClub);
    if (!answer) return;
    constexpr auto kNoRealm = [](const CrossMineRankData&) { return std::string(); };  // all have the club's
    ranking_->Show(answer->crossMineRankList, &CrossMineRankData::pebbleNum, kNoRealm);
    ranking_->ShowOwn(answer->myRank, answer->myPebbleNum);
  }
  Field<Ranking> ranking_{"ranking"};
};

struct LastTab {
  int32_t tab = 0;
};
// Lives outside the panel, so the next opening starts on the tab that was used last.
PerLogin<LastTab> last_tab;

// The best players of this war, or of the last one.
class UICrossAllianceSelfRankPanel : public PanelOf<panels::UICrossAllianceOwnRankingPanel> {
 public:
  // The mode and the handler have to be in place before SelectTab, because OnTab writes the titles
  // and decides from the mode where the list comes from.
  void OnOpen(bool honour) override {
    honour_ = honour;
    Listen(EmDataType::CrossAllianceRefreshAllRank, &UICrossAllianceSelfRankPanel::ShowAnswer);
    tabs_->OnTabSelected = {this, &UICrossAllianceSelfRankPanel::OnTab};
    tabs_->SelectTab(last_tab->tab);
  }

 private:
  // Derived from the tab each time and not stored, so request, answer, score and details cannot
  // disagree about the ranking.
  static Ranked Type() { return last_tab->tab == 0 ? Ranked::Victories : Ranked::Supplies; }
  static auto Score() {
    // The plus turns each lambda into a plain function pointer, since two lambdas have no common
    // type for the conditional. For the same reason winNum is widened to int64_t.
    return Type() == Ranked::Victories ? +[](const CrossMineRankData& one) { return int64_t{one.winNum}; }
                                       : +[](const CrossMineRankData& one) { return one.pebbleNum; };
  }
  // The last part follows the tab: the share of victories on the first, the number of boxes on the
  // second.
  static std::string Detail(const CrossMineRankData& one) {
    return TextOf("Alliance_PlayerOf", one.clubName, MUtils::ServerIdFormatString(one.serverId),
                  Type() == Ranked::Victories ? TextOf("crossAlliance64", PercentText(one.odds))
                                              : TextOf("crossAlliance66", one.boxNum));
  }

  void OnTab(int tab) {
    // Has to come first, as Type() reads it for everything below.
    last_tab->tab = tab;
    title_->SetText(TextOf(tab == 0 ? "crossAlliance61" : "crossAlliance62"));
    heading_->SetText(TextOf(tab == 0 ? "crossAlliance63" : "crossAlliance65"));
    // Until the answer is there, the rows of the other tab would stand under the new heading.
    ranking_->Clear();
    if (!honour_) return AskWith(&UICrossAllianceSelfRankPanel::Ask);
    // Honours are at hand already, so they are shown at once. The player's own line is not written
    // in this mode.
    ranking_->Show(HonouredIn(Type()), Score(), &Detail);
  }
  void Ask() {
    if (!honour_) AskFor(Type());
  }
  void ShowAnswer() {
    // While the last war is shown, an answer about the running one must not replace it.
    const auto answer = honour_ ? nullptr : AnswerFor(Type());
    if (!answer) return;
    ranking_->Show(answer->crossMineRankList, Score(), &Detail);
    ranking_->ShowOwn(answer->myRank, Type() == Ranked::Victories ? answer->myWinNum : answer->myPebbleNum);
  }

  bool honour_ = false;
  Field<UITabCtrl> tabs_{"tabs"};
  Field<UILabel> title_{"title"}, heading_{"scoreHeading"};
  Field<Ranking> ranking_{"ranking"};
};

// The clubs, what their places bring, and who holds which territory.
class UICrossAllianceCluBoccupationPanel : public PanelOf<panels::UICrossAllianceClubRankingPanel> {
 public:
  // Unlike the ranking of players, this one starts on the first tab at each opening. The mode and
  // the handler are set before SelectTab, since OnTab depends on both.
  void OnOpen(bool honour) override {
    honour_ = honour;
    Listen(EmDataType::CrossAllianceRefreshAllRank, &UICrossAllianceCluBoccupationPanel::ShowAnswer);
    tabs_->OnTabSelected = {this, &UICrossAllianceCluBoccupationPanel::OnTab};
    tabs_->SelectTab(0);
  }

 private:
  // The values are the indices that the tab control passes to OnTab, so their order has to match
  // the tabs. A plain enum allows comparing them with int.
  enum Tab { kClubs, kRewards, kTerritories };

  void OnTab(int tab) {
    // Set before anything else, as Ask and ShowAnswer go by it.
    tab_ = tab;
    title_->SetText(TextOf(tab == kClubs     ? "crossAlliance68"
                           : tab == kRewards ? "crossAlliance69"
                                             : "crossAlliance70"));
    about_->SetText(TextOf(tab == kClubs ? "crossAlliance75" : "crossAlliance76"));
    // Rewards come from the table or from the honours, so this tab leaves before a request is
    // made.
    if (tab == kRewards) return rewards_->Show(honour_ ? HonouredRewards() : RewardsOfPlaces());
    // Empties just the list of the tab being opened, so that old rows are not seen while the
    // answer is on its way.
    if (tab == kTerritories) territories_->Show({});
    if (tab == kClubs) ranking_->Clear();
    if (!honour_) return AskWith(&UICrossAllianceCluBoccupationPanel::Ask);
    if (tab == kTerritories) return ShowTerritories(HonouredIn(Ranked::Territories));
    ShowHonouredClubs(*ranking_);
  }

  // The tab with rewards has no ranking to ask for. Without this test it would fall into the
  // second choice and request the territories.
  void Ask() {
    if (!honour_ && tab_ != kRewards) AskFor(tab_ == kClubs ? Ranked::Clubs : Ranked::Territories);
  }
  void ShowAnswer() {
    if (honour_) return;
    // At most one of the two answers can be there, since tab_ has a single value. On the tab with
    // rewards both are null and nothing is drawn.
    if (const auto answer = tab_ == kTerritories ? AnswerFor(Ranked::Territories) : nullptr)
      ShowTerritories(answer->crossMineRankList);
    const auto answer = tab_ == kClubs ? AnswerFor(Ranked::Clubs) : nullptr;
    if (!answer) return;
    ShowClubs(*ranking_, answer->crossMineRankList);
    ShowOwnClub(*ranking_, answer->myRank, answer->myPebbleNum,
                FullName(answer->myClubAbbreviation, answer->myClubName));
  }

  static std::vector<RewardLine> RewardsOfPlaces() {
    // The two members name the columns that give the first and last place of each line.
    return PlaceRewards<&crossAllianceRewardTemplateVO::rankingLower,
                        &crossAllianceRewardTemplateVO::rankingTop>();
  }
  // The last war brings its own rewards with it, each with a range of places. Without honours the
  // result is empty.
  static std::vector<RewardLine> HonouredRewards() {
    std::vector<RewardLine> lines;
    const auto& honours = War::State().honorData;
    for (const auto& one : ItemsOf(honours ? honours->honorClubRewardList : nullptr))
      lines.push_back(RewardLine::ForPlaces(one->startRank, one->endRank, one->rewardDataList));
    return lines;
  }

  // The running war takes the rewards from the table, the last one from its honours; if nothing
  // matches, the result is empty. The honours are read without a test because ShowTerritories
  // calls this per entry, and in that mode the entries themselves come from honorData.
  Rewards RewardsOf(int32_t territory) const {
    if (!honour_) {
      const auto row = crossAllianceOccupiedTemplateVODataCenter::GetTemplateVO(territory, true);
      return row ? Rewards(row->rewards()) : Rewards();
    }
    const auto one = FirstWhere(ItemsOf(War::State().honorData->honorManorRewardList),
                                [territory](const auto& each) { return each->manorId == territory; });
    return one ? Rewards(one->rewardDataList) : Rewards();
  }
  void ShowTerritories(const Entries& entries) {
    std::vector<RewardLine> lines;
    for (const auto& entry : ItemsOf(entries)) {
      const auto row = crossAllianceCompetPTemplateVODataCenter::GetTemplateVO(entry->manorId, true);
      // Entries without a row are dropped. The handler below relies on that when it uses the row's
      // icon without a test.
      if (!row) continue;
      // A clubId of 0 marks a territory that nobody holds.
      const std::string holder = entry->clubId == 0
                                     ? TextOf("Alliance_Free")
                                     : ClubTag(entry->clubAbbreviation, entry->clubName, entry->serverId);
      lines.push_back({.title = Join(TextOf(row->cityName), "\n", holder),
                       .rewards = RewardsOf(entry->manorId),
                       .entry = entry});
    }
    // Set before Show, so that the handler is there when the rows are filled.
    territories_->onRow = [](const RewardLine& line, Node& row) {
      const int32_t territory = line.entry.As<CrossMineRankData>()->manorId;
      row.GetComponentInChildren<UIImageCtrl>()->SetImage(
          crossAllianceCompetPTemplateVODataCenter::GetTemplateVO(territory, false)->cityIcon);
    };
    territories_->Show(std::move(lines));
  }

  bool honour_ = false;
  int tab_ = kClubs;
  Field<UITabCtrl> tabs_{"tabs"};
  Field<UILabel> title_{"title"}, about_{"about"};
  Field<Ranking> ranking_{"ranking"};
  Field<RewardList> rewards_{"placeRewards"}, territories_{"territoryRewards"};
};

// The hall of fame: the best player and the clubs of the last war. Shown until the next one is fought.
class UICrossAllianceHonorInfoPanel : public PanelOf<panels::UICrossAlliancePalacePanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::CrossAllianceRefreshHonor, &UICrossAllianceHonorInfoPanel::Redraw);
    AskWith(&UICrossAllianceHonorInfoPanel::Ask);
    const bool prepares = War::GetActivityStatus() == CrossAllianceActivityStatus::PREPARE;
    timer_->node().SetActive(prepares);
    timer_->ShowAs("clubActivity3");
    if (prepares) {
      // The hall is left when the preparation ends: a start at 10000 with 3600 of preparation
      // closes it at 13600. In other states there is no countdown, and the panel stays until it is
      // closed.
      timer_->StartCountDown(Deadline::At(War::State().activityStartTime + War::PREPARE_TIME()),
                             [this] { ClosePanel(); });
    }
  }
  // The argument sets honour_ there, so the panel shows the last war from the data requested here.
  void OnPlayers() { Open(panels::UICrossAllianceOwnRankingPanel, true); }
  void OnClubs() { Open(panels::UICrossAllianceClubRankingPanel, true); }

 private:
  void Ask() { CrossmineCGMessage::CG_CrossMine_Honor(); }
  void Redraw() {
    const auto& honours = War::State().honorData;
    // Missing honours and an unknown hero both give null, and the stage is hidden instead of
    // keeping an earlier hero.
    const auto hero = honours ? StaticDataCenter::GetHeroTemplate(honours->heroCode) : nullptr;
    theatre_->node().SetActive(hero != nullptr);
    if (hero) {
      theatre_->Show(*hero, EmModelDisplayType::HeroPanelHeroDisplayInfo,
                     HeroSkins::ModelIn(*hero, honours->skinId));
    }
    // The first entry of the victories is taken as the best player. An empty or missing list gives
    // null, which hides the tag; the club's text is then left alone.
    const auto best = EntryAt(ItemsOf(HonouredIn(Ranked::Victories)), 0);
    best_->node().SetActive(best != nullptr);
    if (best) {
      best_->Show(PlayerLook::Of(*best));
      club_->SetText(ClubTag(best->clubAbbreviation, best->clubName, best->serverId));
    }
    ShowHonouredClubs(*ranking_);
  }

  Field<HeroTheatre> theatre_{"theatre"};
  Field<PlayerTag> best_{"best"};
  Field<UILabel> club_{"bestClub"};
  Field<Ranking> ranking_{"ranking"};
  Field<UICountDownTimer> timer_{"timer"};
};

const PanelClass<UICrossAllianceMyClubPanel> kOwnClubPanel(panels::UICrossAllianceOwnClubPanel);
const PanelClass<UICrossAllianceSelfRankPanel> kPlayersPanel(panels::UICrossAllianceOwnRankingPanel);
const PanelClass<UICrossAllianceCluBoccupationPanel> kClubsPanel(panels::UICrossAllianceClubRankingPanel);
// The hall is the one panel here with button handlers to connect; the two panels with tabs set
// theirs in OnOpen.
const PanelClass<UICrossAllianceHonorInfoPanel, &UICrossAllianceHonorInfoPanel::OnPlayers,
                 &UICrossAllianceHonorInfoPanel::OnClubs>
    kHonourPanel(panels::UICrossAlliancePalacePanel);
const PanelSample kOwnClubSample(panels::UICrossAllianceOwnClubPanel, {.player = "leader"});
const PanelSample kPlayersSample(panels::UICrossAllianceOwnRankingPanel, {.player = "leader"});
const PanelSample kClubsSample(panels::UICrossAllianceClubRankingPanel, {.player = "leader"});
const PanelSample kHonourSample(panels::UICrossAlliancePalacePanel, {.player = "leader"});

}  // namespace
}  // namespace game::cross_alliance
