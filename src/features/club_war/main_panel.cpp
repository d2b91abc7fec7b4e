/*
 * Draws the war's main screen and answers its buttons. Redraw runs when the war's main data or the
 * member lists change, and works out the phase, both clubs and the winner anew each time. The
 * buttons don't rely on what is drawn: they check the current data again, then send a request,
 * open a panel or tell the player why not. The requests for matches and teams are only sent here;
 * their answers are not handled by this panel.
 */
#include "data/club/club_handlers.h"
#include "data/club/own_club.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_WAR_MAIN_DATA.h"
#include "data_types/CLUB_WAR_MEMBER_LIST.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "features/club_war/made_up.h"
#include "features/club_war/war_parts.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubInfoPanel.h"
#include "panels/ClubWarMainBattlePanel.h"
#include "panels/ClubWarMainPanel.h"
#include "panels/ClubWarRankingPanel.h"
#include "panels/FormationPanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/small_lines.h"

namespace game::club_war {
namespace {

using ClubWar = ClubWarDataCenter;

// The club war, a tournament of up to eight clubs in three rounds. In each round two clubs meet, whose
// members attack each other's cities for stars. Here one sees how the round stands and whom the player's club
// meets, and gets to everything else.
class ClubWarMainPanel : public PanelOf<panels::ClubWarMainPanel> {
 public:
  void OnOpen() override {
    Watch({EmDataType::CLUB_WAR_MEMBER_LIST, EmDataType::CLUB_WAR_MAIN_DATA}, &ClubWarMainPanel::Redraw);
    AskWith(&ClubWarMainPanel::Ask);
  }

  void OnContributionRankBtnClicked() { Open(panels::ClubWarRankingPanel); }
  void OnQueryTheMatchBtnClicked() { ClubfightCGMessage::CG_Club_Fight_Match_Info(); }
  // The player is looked for by his Uid among the club's members in the war. If he isn't there, he
  // gets a toast and the formation stays closed.
  void OnMyFormationBtnClicked() {
    const auto self = FirstWhere(ClubWar::State().myClubMemberList, [](const auto& member) {
      return member->Uid == RoleDataCenter::Info().roleKey;
    });
    if (!self) return Toast("ClubWarMainPanel_YourAreNorInFormaton");
    constexpr int32_t kFirstPlace = 1;
    Open(panels::FormationPanel, kFirstPlace, /*forClubWar=*/true);
  }
  void OnMyClubFormationBtnClicked() { AskForTeams(kOwn); }
  void OnEnemyClubFormationBtnClicked() { AskForTeams(kEnemy); }
  void OnEnterBattleFieldClicked() {
    // Without a war this is an empty list, which is not a list of one club, so the click goes on
    // to the second check and its toast.
    const auto& clubs = War() ? ItemsOf(War()->groupClubInfo) : List<Shared<ClubFightGroupClubInfo>>();
    // A single club has no opponent in this round. This is tested first, so it gets a message of
    // its own and not the one about clubs that take no part.
    if (clubs.size() == 1) return Toast("ClubWarMainPanel_YourAreLuckyDog");
    if (!ClubWar::IsMyClubInMatch()) return Toast("ClubWarMainPanel_YourClubHasNotTakeIn");
    Open(panels::ClubWarMainBattlePanel);
  }
  void OnDistributionBtnClicked() {
    constexpr int32_t kWarehouse = 4;
    OpenOverHall(panels::ClubInfoPanel, {kWarehouse});
  }

 private:
  static constexpr int32_t kOwn = 0, kEnemy = 1;  // places in the war's list of clubs

  void Ask() { AskForWar(); }
  // Teams can be asked for only while the round is being prepared and if there is a club at that
  // place of the list. Otherwise the click passes without a word.
  static void AskForTeams(int32_t side) {
    const auto club = War() ? EntryAt(ItemsOf(War()->groupClubInfo), side) : nullptr;
    if (club && EmClubWarRoundStatus(War()->roundStatus) == EmClubWarRoundStatus::Preparing)
      ClubfightCGMessage::CG_Club_Fight_Member_Detail_Info(/*groupId=*/0, club->clubId);
  }

  void Redraw() {
    const auto war = War();
    // Before the war's data has come, everything stays as the scene has it.
    if (!war) return;
    // While the war is unopened, both places count as empty, even if the list already has clubs in
    // it.
    const bool known = EmClubWarStatus(war->clubFightStatus) != EmClubWarStatus::Unopen;
    const auto& clubs = ItemsOf(war->groupClubInfo);
    ShowClub(*own, *no_own, known ? EntryAt(clubs, kOwn) : nullptr);
    ShowClub(*enemy, *no_enemy, known ? EntryAt(clubs, kEnemy) : nullptr);

    const Phase phase = CurrentPhase();
    // The phase alone can't tell this, for Accounting stands for the end of a round as well as for
    // the end of the war.
    const bool finished = EmClubWarStatus(war->clubFightStatus) == EmClubWarStatus::Finished;
    status->SetText(StageText());
    clock->StartCountDown(ClubWar::StageEnd());

    preparing->SetActive(phase == Phase::Preparing);
    fighting->SetActive(phase == Phase::Fighting);
    // One needs an opponent as well as a place in the war, the same two conditions that the
    // button's handler checks again.
    battlefield->SetIsEnabled(clubs.size() > 1 && ClubWar::IsMyClubInMatch());
    accounting->SetActive(phase == Phase::Accounting);
    // This is for a player whose club isn't in the match while others are. It goes away in
    // Accounting.
    looks_on->SetActive(!clubs.empty() && phase != Phase::Accounting && !ClubWar::IsMyClubInMatch());
    const bool prepares = phase == Phase::Preparing && ClubWar::IsMyClubInMatch();
    // Only during the preparation of a match with the player's club is one of the two marks on:
    // the call to set up a team, or the note that it is registered.
    const bool has_team = war->isEmbattle == 1;
    my_formation->SetActive(prepares && !has_team);
    registered->SetActive(prepares && has_team);
    club_formation->SetActive(prepares);

    // The war's own club id is the winner's, once there is one.
    const auto best = FirstWhere(clubs, [&](const auto& club) { return club->clubId == war->clubId; });
    // A winner may be known after each round, but he is the champion only when the whole war is
    // finished as well.
    round_won->SetActive(best != nullptr);
    champion->SetActive(best && finished);
    // Without a winner the label isn't filled, and roundWon is switched off.
    if (best) winner->SetData(best->clubName, best->lv, best->memberNum, best->clubId == OwnShortClubId());
  }

  // The name and its "nobody" mark are always opposites, so each place shows one of the two. The
  // club is read only if there is one.
  static void ShowClub(ClubNameCtrl& name, Node& nobody, const Shared<ClubFightGroupClubInfo>& club) {
    name.node().SetActive(club != nullptr);
    nobody.SetActive(!club);
    if (club) name.SetData(club->clubName, club->lv, club->memberNum, club->clubId == OwnShortClubId());
  }

  Field<ClubNameCtrl> own{"ownClub"}, enemy{"enemyClub"}, winner{"winner"};
  Field<Node> no_own{"noOwnClub"}, no_enemy{"noEnemyClub"}, champion{"champion"}, round_won{"roundWon"};
  Field<Node> preparing{"preparing"}, fighting{"fighting"}, accounting{"accounting"};
  Field<Node> my_formation{"myFormation"}, registered{"registered"}, club_formation{"clubFormation"};
  Field<Node> looks_on{"looksOn"};
  Field<UIButton3> battlefield{"battlefield"};
  Field<UILabel> status{"status"};
  Field<UICountDownTimer> clock{"clock"};
};

const PanelClass<ClubWarMainPanel, &ClubWarMainPanel::OnQueryTheMatchBtnClicked,
                 &ClubWarMainPanel::OnMyFormationBtnClicked, &ClubWarMainPanel::OnMyClubFormationBtnClicked,
                 &ClubWarMainPanel::OnEnemyClubFormationBtnClicked,
                 &ClubWarMainPanel::OnEnterBattleFieldClicked, &ClubWarMainPanel::OnDistributionBtnClicked,
                 &ClubWarMainPanel::OnContributionRankBtnClicked>
    kMainPanel(panels::ClubWarMainPanel);
// The panel asks for the war when it opens, so the sample has nothing to prepare.
const PanelSample kMainSample(panels::ClubWarMainPanel, {.player = "member"});

}  // namespace
}  // namespace game::club_war
