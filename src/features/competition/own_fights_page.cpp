/*
 * Shows the player's own matches one at a time, with both sides, the score and the buttons for
 * replay and rewards. A change of the match data leads to Redraw, which picks an index and hands
 * it to Turn; Turn fills the page and leaves the single match to ShowMatch, whose wording comes
 * from StateOf. The pager takes a longer way through ChangeTo and ShowChosen, so that the old
 * players can leave first. The chosen index lives in CompetitionDataCenter, and known_ remembers
 * how many matches the last drawing saw.
 */
#include <algorithm>

#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/Competition_MyBattleData.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "features/competition/competition_rules.h"
#include "framework/anim/arrival.h"
#include "framework/panels/screen_part.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "widgets/buttons/pager.h"
#include "widgets/heroes/hero_row.h"
#include "widgets/players/beast_icon.h"
#include "widgets/texts/count_down_timer.h"

namespace game::competition {
namespace {

using Competition = CompetitionDataCenter;

// One side of a match, with the heroes that stand for it.
class CompetitionRoleInfoCtrl : public Component {
 public:
  // A missing role shows only the empty seat. While the winner is 0, neither the won nor the lost
  // mark appears.
  void SetContent(const Shared<ContestRoleInfo>& role, int64_t winner) {
    known_->SetActive(role != nullptr);
    nobody_->SetActive(!role);
    won_->SetActive(role && winner != 0 && winner == role->roleKey);
    lost_->SetActive(role && winner != 0 && winner != role->roleKey);
    // Everything below dereferences the role.
    if (!role) return;
    PlayerLook look = PlayerLook::Of(*role);
    look.power = Competition::GetContestRoleInfoBattlePower(*role);
    player_->Show(look);
    // The name is chosen by players, so its markup is escaped; the game's own text for no club
    // goes in as it is.
    club_->SetText(role->clubName.empty() ? TextOf("Competitition_noclub") : EscapeMarkup(role->clubName));
    beast_->SetPet(role->petId, role->petFashionDressId);
    heroes_->Show(role->heroInfoList);
  }

 private:
  Field<Node> known_{"known"}, nobody_{"nobody"}, won_{"won"}, lost_{"lost"};
  Field<PlayerTag> player_{"player"};
  Field<UILabel> club_{"club"};
  Field<BeastIconCtrl> beast_{"beast"};
  Field<HeroRow> heroes_{"heroRow"};
};

// The player's matches of the day, the current one first in sight.
class CompetitionMyFightPage : public ScreenPart {
 public:
  void OnEnable() override {
    pager_->onTurn = {this, &CompetitionMyFightPage::ChangeTo};
    // Set before watching, because Redraw compares with it. Back from a match, the count lets
    // Redraw keep the earlier choice; otherwise -1 makes it turn to the newest match.
    known_ = Competition::ComesFromMatch() ? static_cast<int32_t>(Matches().size()) : -1;
    Watch(EmDataType::Competition_MyBattleData, &CompetitionMyFightPage::Redraw);
  }

  void OnBattleRecordBtnClick() {
    Competition::WatchShownMatch();
    Replay(Shown()->battleinfoid, Page::OwnFights);
  }
  void OnGetAwardBtnClick() {  // of all matches at once
    for (const auto& match : Matches()) {
      // Sends one request for each match still owed a reward. Nothing is marked here: the button
      // is decided afresh in Turn from the match data.
      if (HasReward(*match)) ContestCGMessage::CG_Get_ContestReward(match->stage, match->round, true);
    }
  }

 private:
  static const Competition::Matches& Matches() {
    const auto schedule = Competition::State().myCurBattleInfo;
    return ItemsOf(schedule ? schedule->battleInfoList : nullptr);
  }
  // Tells the matches apart, since each round has one.
  static int64_t KeyOf(const ContestBattleInfo& match) { return match.stage * 100 + match.round; }
  static Shared<ContestBattleInfo> Shown() {
    return EntryAt(Matches(), Competition::CurShowbattleInfoIndex());
  }

  // A new match comes first, unless the player has turned back to another one.
  void Redraw() {
    const auto count = static_cast<int32_t>(Matches().size());
    const int32_t shown = Competition::CurShowbattleInfoIndex(), known = std::exchange(known_, count);
    // known - 1 was the last index before this change. With 5 matches known, a player on index 2
    // stays there when a sixth arrives, while one on index 4 moves to 5. An empty list gives -1.
    Turn(shown < known - 1 && shown < count ? shown : count - 1);
  }
  static UIArrival& ArrivalOf(const CompetitionRoleInfoCtrl& side) {
    return *side.node().GetComponent<UIArrival>();
  }
  // Both players leave before those of the other match come.
  void ChangeTo(int index) {
    // Stored now, because ShowChosen reads it back once the players have left.
    Competition::SetCurShowbattleInfoIndex(index);
    ArrivalOf(*own_).Leave();
    // Only the rival's departure carries the callback, so the content is exchanged once.
    ArrivalOf(*rival_).Leave({this, &CompetitionMyFightPage::ShowChosen});
  }
  void ShowChosen() {
    Turn(Competition::CurShowbattleInfoIndex());
    ArrivalOf(*own_).Come();
    ArrivalOf(*rival_).Come();
  }
  void Turn(int index) {
    // Must come before Shown, which looks the match up by this index.
    Competition::SetCurShowbattleInfoIndex(index);
    const auto schedule = Competition::State().myCurBattleInfo;
    const auto match = Shown();
    match_->SetActive(match != nullptr);
    standing_->SetActive(match != nullptr);
    none_->SetActive(!match);
    if (!match) return ShowWait();
    // The schedule needs no test of its own: a match was found, and matches come from its list.
    // Three wins and one defeat give 4 rounds and 3 wins.
    score_->SetText(
        TextOf("Competition_XRoundYwin", schedule->wincount + schedule->failcount, schedule->wincount));
    // Looks at the whole list, as the button collects for every match and not just the shown one.
    reward_->SetActive(std::ranges::any_of(Matches(), [](const auto& each) { return HasReward(*each); }));
    std::vector<int64_t> rounds;
    // The pager works with keys instead of indices: stage 1, round 8 becomes 108. Keys stay
    // distinct as long as rounds are below 100.
    for (const auto& each : Matches()) rounds.push_back(KeyOf(*each));
    pager_->Show(rounds, KeyOf(*match));
    ShowMatch(*match);
  }

  void ShowWait() {
    // Both waits count down to the same server time; the status only decides what that moment is
    // called.
    const bool is_open = Competition::Status() == EmCompetitionStatus::CONTEST_STATUS_SIGNUP;
    drawn_->ShowAs(is_open ? "Competition_ListCloses" : "Competition_AuditionsBegin");
    drawn_->StartCountDown(Competition::State().serverCountDownTime);
  }
  void ShowMatch(const ContestBattleInfo& match) {
    // The last match in the list is the current one. The list cannot be empty here, since Turn
    // took the match from it.
    const bool is_current = KeyOf(match) == KeyOf(*Matches().back());
    const MatchState state = StateOf(match, is_current);
    round_->SetText(Competition::GetFightStateDes(match.stage, match.round));
    state_->SetText(state.text);
    fights_->SetActive(state.fights);
    out_->SetActive(state.is_out);
    versus_->SetActive(match.winuid == 0);
    time_->node().SetActive(state.counts_down);
    time_->StartCountDown(Competition::State().serverCountDownTime);

    // A copy, so that putting the player first leaves the order in the shared data alone. The
    // bracket and SeatsOf depend on that order.
    auto players = ItemsOf(match.contestRoleList);
    std::ranges::stable_partition(
        players, [](const auto& player) { return player->roleKey == RoleDataCenter::Info().roleKey; });
    own_->SetContent(EntryAt(players, 0), match.winuid);
    rival_->SetContent(EntryAt(players, 1), match.winuid);
    // A match won without a recorded battle has no id and offers no replay.
    replay_->SetActive(match.winuid != 0 && match.battleinfoid != 0);
  }

  int32_t known_ = -1;  // matches
  Field<Pager> pager_{"pager"};
  Field<Node> match_{"match"}, none_{"noMatch"}, standing_{"standing"}, fights_{"fights"}, out_{"out"},
      versus_{"versus"}, replay_{"replay"}, reward_{"reward"};
  Field<UILabel> score_{"score"}, round_{"roundName"}, state_{"state"};
  Field<UICountDownTimer> time_{"time"}, drawn_{"drawn"};
  Field<CompetitionRoleInfoCtrl> own_{"own"}, rival_{"rival"};
};

const ComponentClass<CompetitionRoleInfoCtrl> kRoleClass;
// Nothing else here refers to the two click handlers; they are reached through this list.
const ComponentClass<CompetitionMyFightPage, &CompetitionMyFightPage::OnBattleRecordBtnClick,
                     &CompetitionMyFightPage::OnGetAwardBtnClick>
    kPageClass;

}  // namespace
}  // namespace game::competition
