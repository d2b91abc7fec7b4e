/*
 * Fills the hunt's lists: the rankings of players and teams, the news and the gains so far. Each
 * panel subscribes to its data when it opens and then sends its request through AskWith; the
 * redraw hands the entries to a grid, whose cells read their own with Data. The ranking panel also
 * keeps a chosen team and day. A new choice clears the players and asks again, and an answer to an
 * earlier choice is dropped. The constants at the end register the classes and the panels'
 * samples.
 */
#include <algorithm>

#include "data/items/rewards.h"
#include "data/lists.h"
#include "data_types/WipeOutThierAccumulativeGain.h"
#include "data_types/WipeOutThierHitRecord.h"
#include "data_types/WipeOutThierPersonRank.h"
#include "data_types/WipeOutThierTeamRank.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "features/thief_hunt/hunt_rules.h"
#include "features/thief_hunt/team_cell.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WipeOutThierAttackBuffListPanel.h"
#include "panels/WipeOutThierAwardPanel.h"
#include "panels/WipeOutThierRankPanel.h"
#include "shell/texts.h"
#include "tables/rows/thief_hunt.h"
#include "widgets/buttons/pager.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/reward_list.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/ranking.h"

namespace game::thief_hunt {
namespace {

using Hunt = WipeOutThierDataCenter;

// A team with its place and the damage that it has done.
class UIWipeOutThierTeamRankItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<TumblingTeamRankData>();
    // The team may be missing from the table; the row then keeps its place and damage but has
    // picture 0 and no name.
    const auto team = TumblingTeamTemplateVODataCenter::GetTemplateVO(entry->teamId, true);
    rank->SetRank(entry->rank);
    emblem->SetImage(team ? team->picture : 0);
    teamName->SetText(team ? TextOf(team->nameId) : "");
    damage->SetText(Format("{0:N0}", entry->totlehurt));
  }

 private:
  Field<RankMark> rank{"rank"};
  Field<UIImageCtrl> emblem{"emblem"};
  Field<UILabel> teamName{"teamName"};
  Field<UILabel> damage{"damage"};
};

// The strongest of each team, day by day, and the teams themselves.
class UIWipeOutThierRankPanel : public PanelOf<panels::WipeOutThierRankPanel> {
 public:
  void OnOpen() override {
    // Has to come before the two reads below, which take their prize bands from the state prepared
    // here.
    Hunt::BuildRankAwards();
    playerPrizes->Show(PrizesOf(Hunt::State().PersonRankAwardData));
    teamPrizes->Show(PrizesOf(Hunt::State().TeamRankAwardData));
    // Team and day are raised to at least 1, so a value of 0 still leads to a request for team 1
    // and day 1. On the third day the panel opens on day 3, with days 1 to 3 to turn through.
    team_ = std::max(Hunt::State().MyTeamID, 1);
    today_ = std::max(Hunt::GetActivityCurrentDay(), 1);
    day_ = today_;
    teams->SetItemCallbackAction({this, &UIWipeOutThierRankPanel::OnTeam});
    // Places count from 0 and days from 1, so place 2 is day 3.
    days->onTurn = [this](int place) {
      day_ = place + 1;
      Choose();
    };
    tabs->SelectTab(0);
    // ShowPlayers gets the answer itself, because it must compare the team and day in it with the
    // choice. ShowTeams takes nothing and reads the state. Both are set up before the request goes
    // out.
    Listen(EmDataType::WipeOutThierPersonRank, &UIWipeOutThierRankPanel::ShowPlayers);
    Watch(EmDataType::WipeOutThierTeamRank, &UIWipeOutThierRankPanel::ShowTeams);
    ShowChoice();
    players->Clear();
    AskWith(&UIWipeOutThierRankPanel::Ask);
  }

 private:
  // A band covers a range of places, so one that runs from place 4 to 10 becomes a single line.
  static std::vector<RewardLine> PrizesOf(const std::vector<Shared<WipeOutThierRankAwardData>>& bands) {
    std::vector<RewardLine> lines;
    for (const auto& band : bands) {
      const auto row = band->GetTemplate();
      lines.push_back(RewardLine::ForPlaces(row->topLimit, row->lowerLimit, band->GetListData()));
    }
    return lines;
  }

  void OnTeam(UISuperGridItemCtrl& cell) {
    team_ = cell.Data<WipeOutThierTeamData>()->GetTeamID();
    Choose();
  }
  // The ranking of the teams doesn't depend on the choice, so it is asked for here and not again
  // in Choose.
  void Ask() {
    AskForPlayers();
    TumblingCGMessage::CG_Tumbling_TeamRank_ILR();
  }
  void AskForPlayers() { TumblingCGMessage::CG_Tumbling_RoleRank_ILR(team_, day_); }
  // The old rows go at once; otherwise they would stand under the new team and day until the
  // answer arrives.
  void Choose() {
    ShowChoice();
    players->Clear();
    AskForPlayers();
  }
  void ShowChoice() {
    // The player's own row makes sense only in the list of his own team.
    ownPlace->SetActive(team_ == Hunt::State().MyTeamID);
    const auto list = AllTeams();
    teams->SetInfoList(list, teamCell);
    // The list has just been built anew, so the chosen team is found by its id.
    teams->SelectItem(IndexWhere(list, [&](const auto& team) { return team->GetTeamID() == team_; }),
                      {.reposition = false});
    std::vector<int64_t> keys;
    // With today_ at 3 the keys are 1, 2 and 3; days to come cannot be chosen.
    for (int32_t day = 1; day <= today_; ++day) keys.push_back(day);
    days->Show(keys, day_);
    dayLabel->SetText(TextOf("TumblingTips70", day_));
  }

  void ShowPlayers(const Shared<GC_Tumbling_RoleRank_ILR_Msg>& answer) {
    // After quick clicks, the answer for team 2 may arrive when team 3 is already chosen. Without
    // this check its players would be shown under the wrong team.
    if (answer->teamId != team_ || answer->dayId != day_) return;
    players->Show(answer->tumblingRoleRankList, &TumblingRoleRankData::power);
    if (team_ != Hunt::State().MyTeamID) return;
    // Whoever has gained any strength on that day is listed.
    const auto own = EntryAt(ItemsOf(answer->tumblingRoleRankList), answer->myRank - 1);
    // The rank counts from 1 and the list from 0, so rank 3 reads entry 2. Without an entry the
    // strength is shown as 0.
    players->ShowOwn(answer->myRank, own ? own->power : 0);
  }
  void ShowTeams() { ranks->SetInfoList(Hunt::State().TeamRankData, rankCell); }

  Field<UITabCtrl> tabs{"tabs"};
  Field<UISuperGrid> teams{"teams"};
  Field<TeamCell> teamCell{"teamCell"};
  Field<Pager> days{"days"};
  Field<UILabel> dayLabel{"day"};
  Field<Ranking> players{"players"};
  Field<Node> ownPlace{"ownRow"};
  Field<UISuperGrid> ranks{"teamRanks"};
  Field<UIWipeOutThierTeamRankItem> rankCell{"teamPlace"};
  Field<RewardList> playerPrizes{"playerPrizes"};
  Field<RewardList> teamPrizes{"teamPrizes"};
  // The first two are the current choice, which requests are sent with and answers compared to.
  // today_ is set on opening and limits the days on offer.
  int32_t team_ = 0, day_ = 0, today_ = 0;
};

// A line of that news.
class UIWipeOutThierHitRecordItem : public UISuperGridItemCtrl {
 public:
  // A record that RecordText cannot tell still takes up a row, with an empty text.
  void SetInfo() override { record->SetText(RecordText(*Data<TumblingFightRecordData>())); }

 private:
  Field<UILabel> record{"record"};
};

// What has happened around the team's thief, the latest first.
class UIWipeOutThierHitRecordPanel : public PanelOf<panels::WipeOutThierAttackBuffListPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::WipeOutThierHitRecord, &UIWipeOutThierHitRecordPanel::Redraw);
    AskWith(&UIWipeOutThierHitRecordPanel::Ask);
  }

 private:
  void Ask() { TumblingCGMessage::CG_Tumbling_FightRecord_ILR(); }

  void Redraw() {
    // This is a copy on purpose: reversing the state's own list would turn the order round again
    // with every redraw.
    auto list = Hunt::State().HitRecordList;
    std::ranges::reverse(list);
    records->SetInfoList(list, recordCell);
  }

  Field<UISuperGrid> records{"records"};
  Field<UIWipeOutThierHitRecordItem> recordCell{"recordCell"};
};

// One of the things that the player has gained.
class GainCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override { award->SetRewardData(Data<RewardData>()); }

 private:
  Field<AwardCtrl> award{"award"};
};

// All that the hunt has brought the player so far.
class UIWipeOutThierAccumulativeGaindPanel : public PanelOf<panels::WipeOutThierAwardPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::WipeOutThierAccumulativeGain, &UIWipeOutThierAccumulativeGaindPanel::Redraw);
    AskWith(&UIWipeOutThierAccumulativeGaindPanel::Ask);
  }

 private:
  void Ask() { TumblingCGMessage::CG_Tumbling_RewardRecord_ILR(); }

  void Redraw() {
    // Rewards gets a list of its own, so the one in the state keeps its entries and their order
    // whatever the merging does.
    const auto list = MakeShared<List<Shared<RewardData>>>(Hunt::State().AccumulativeGainAwardList);
    gains->SetInfoList(Rewards(list).Merged().ToRewardData(), gainCell);
  }

  Field<UISuperGrid> gains{"gains"};
  Field<GainCell> gainCell{"gainCell"};
};

// Nothing refers to these constants by name; constructing them is what registers the classes, so
// they must stay although they look unused.
const ComponentClass<UIWipeOutThierTeamRankItem> kTeamRankClass;
const ComponentClass<UIWipeOutThierHitRecordItem> kRecordClass;
const ComponentClass<GainCell> kGainClass;
const PanelClass<UIWipeOutThierRankPanel> kRankPanel(panels::WipeOutThierRankPanel);
const PanelClass<UIWipeOutThierHitRecordPanel> kRecordPanel(panels::WipeOutThierAttackBuffListPanel);
const PanelClass<UIWipeOutThierAccumulativeGaindPanel> kGainPanel(panels::WipeOutThierAwardPanel);
// The samples run JoinForSamples first, so that there is a team and a draw to show.
const PanelSample kRankSample(panels::WipeOutThierRankPanel,
                              {.player = "reveller", .before = JoinForSamples});
const PanelSample kRecordSample(panels::WipeOutThierAttackBuffListPanel,
                                {.player = "reveller", .before = JoinForSamples});
const PanelSample kGainSample(panels::WipeOutThierAwardPanel,
                              {.player = "reveller", .before = JoinForSamples});

}  // namespace
}  // namespace game::thief_hunt
