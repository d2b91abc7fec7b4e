/*
 * Runs the main panel of the season arena and holds the two functions that the arena's other
 * panels share. The panel asks for the season data and the ranking, and redraws from ArenaNewData
 * when an answer comes. IsSeasonOn reads the same data and decides whether fights are possible.
 * Challenge is the common way into a fight, for a chosen rival and for revenge: it checks the
 * season and the price, opens the team panel, and sends the challenge once the team is saved.
 */
#include <algorithm>

#include "data/arena/arena_new_data_center.h"
#include "data/formation/common_formation.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/debts.h"
#include "data_types/ArenaNew_CG_PointReward_Arenanew.h"
#include "data_types/ArenaNew_CG_Show_Arenanew.h"
#include "enums/battle.h"
#include "features/arena/season.h"
#include "features/formation/public/formation.h"
#include "features/rankings/public/server_ranking.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/ArenaPanel_new.h"
#include "panels/ArenaPanel_new_AwardPanel.h"
#include "panels/ArenaPanel_new_BuyPanel.h"
#include "panels/ArenaPanel_new_ChooseRival.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/players/rank_row_part.h"
#include "widgets/texts/season_clock.h"

namespace game::arena {
namespace {

constexpr std::string_view kOver = "ArenaNew_Over";

// The season arena: its ranking, and the player's place, points and free fights.
class ArenaPanel_new : public PanelOf<panels::ArenaPanel_new> {
 public:
  void OnOpen() override {
    // The answer to a collected reward is watched too, because it can change whether the ready
    // mark below is due.
    Watch({EmDataType::ArenaNew_CG_Show_Arenanew, EmDataType::ArenaNew_CG_PointReward_Arenanew},
          &ArenaPanel_new::ShowSeason);
    AskWith(&ArenaPanel_new::Ask);
    ranking_->Ask(ERankingType::ArenaNewRanking);
  }

  void OnClickFightBtn() { OpenUnlessInDebt(panels::ArenaPanel_new_ChooseRival); }
  void OnClickAddTicketBtn() { OpenUnlessInDebt(panels::ArenaPanel_new_BuyPanel); }
  void OnClickAwardBtn() { OpenUnlessInDebt(panels::ArenaPanel_new_AwardPanel); }
  void OnClickDefineBtn() {
    if (!CheckNoDebt(kSeasonArena)) return;
    // The defence team has a formation tag of its own, so saving it leaves the attack team used by
    // Challenge alone.
    formation::Open({.tag = std::string(CommonFormation::PVPFormationTag_ArenaNewDefense),
                     .onSaved = {this, &ArenaPanel_new::Refresh}});
  }

 private:
  static void OpenUnlessInDebt(const auto& panel) {
    if (CheckNoDebt(kSeasonArena)) Open(panel);
  }

  void Ask() { ArenanewCGMessage::CG_Show_Arenanew(true); }

  void ShowSeason() {
    const auto season = ArenaNewDataCenter::State().ArenaNewData;
    if (!season) return;
    const Deadline begin = Deadline::At(season->startTime), end = Deadline::At(season->endTime);
    clock_->Show(begin, end);
    // Just these two depend on the season. Tickets, awards and the defence team stay within reach
    // between seasons.
    for (UIButton3* button : {fight_.Get(), records_.Get()}) button->SetIsEnabled(IsSeasonOn());
    rank_->SetText(season->rank > 0 ? Join(season->rank) : TextOf("ArenaNew_NoRank"));
    points_->SetText(Format("{0:N0}", season->point));
    power_->SetText(Format("{0:N0}", season->fightPower));
    const int64_t free_fights = ArenaNewDataCenter::GetCurrentVIPFreeTimes() - season->fightTimes;
    // Fights beyond the free ones push the difference below 0, which is shown as 0: with 5 free
    // fights, 3 fought leave 2, and 7 fought give -2 and show 0.
    free_->SetText(Join(std::max<int64_t>(free_fights, 0)));
    constexpr int32_t kReady = 1;  // a receieveState
    // One collectable reward is enough to light the mark.
    ready_->SetActive(std::ranges::any_of(ItemsOf(season->arenanewTaskBeanList),
                                          [](const auto& task) { return task->receieveState == kReady; }));
  }

  Field<rankings::ServerRanking> ranking_{"ranking"};
  Field<SeasonClock> clock_{"season"};
  Field<UIButton3> fight_{"fight"}, records_{"records"};
  Field<UILabel> rank_{"ownRank"}, points_{"points"}, power_{"defence"}, free_{"freeFights"};
  Field<Node> ready_{"rewardReady"};
};

// The season's first and second glitter round their medals, each in a way of his own.
class SeasonLeader : public RankRowPart {
 public:
  void Show(const MessageRecord& /*entry*/, int64_t place) override { ShowOwn(place); }
  void ShowOwn(int64_t place) override {
    // Both are set each time, so a row that goes on to show another place loses its old glitter.
    first_->SetActive(place == 1);
    second_->SetActive(place == 2);
  }

 private:
  Field<Node> first_{"first"}, second_{"second"};
};

const ComponentClass<SeasonLeader> kLeaderClass;
const PanelClass<ArenaPanel_new, &ArenaPanel_new::OnClickFightBtn, &ArenaPanel_new::OnClickAddTicketBtn,
                 &ArenaPanel_new::OnClickAwardBtn, &ArenaPanel_new::OnClickDefineBtn>
    kSeasonPanel(panels::ArenaPanel_new);

}  // namespace

bool IsSeasonOn() {
  const auto season = ArenaNewDataCenter::State().ArenaNewData;
  // Without season data the season counts as on, so nothing is refused merely because the data
  // hasn't come. Otherwise the start must have passed and the end must not, which also rules out
  // the time before the start.
  return !season || (Deadline::At(season->startTime).Passed() && !Deadline::At(season->endTime).Passed());
}

void Challenge(int64_t enemy, ChallengeOf kind, const Shared<MineralMaster>& opponent) {
  // The checks come before the team panel opens, so a player who can't fight isn't made to set a
  // team first.
  if (!IsSeasonOn()) return Toast(kOver);
  if (!ArenaNewDataCenter::GetChallengeCost().Check()) return;
  constexpr CommonFormation::Tag kTeam = CommonFormation::PVPFormationTag_ArenaNew;
  // Captures by value, because it runs from the team panel after Challenge has returned. The
  // formation is read at that moment, so it is the team just saved. The kind is sent as its
  // number, Rival as 0 and Report as 1, so the order of the enum matters.
  const auto fight = [=] {
    ArenanewCGMessage::CG_Challenge_Arenanew(
        enemy, static_cast<int32_t>(kind), CommonFormation::GetFormation(kTeam), true,
        BeginFight({.type = BattleType::ARENANEW_BATTLE, .back = {panels::ArenaPanel_new}}));
  };
  // The season may end while the player is still choosing, so `refusal` tests it again; an empty
  // text means that the fight may go ahead. Saving doesn't close the panel, because the fight
  // follows from there.
  formation::Open({.tag = std::string(kTeam),
                   .onSaved = fight,
                   .opponent = opponent,
                   .closeAfterSave = false,
                   .refusal = [] { return IsSeasonOn() ? std::string_view() : kOver; }});
}

}  // namespace game::arena
