/*
 * Draws the whole war as a tree, with a button on each match that asks for its attacks. Each
 * Redraw builds a new MatchTree from matches_ and hands it down to the matches of each round,
 * which pass it on to their two places. The panel keeps the last stage it saw in known_, and asks
 * for the matches again when the stage has changed. A match keeps copies of its two places, so its
 * button still knows the clubs after the tree is gone.
 */
#include <tuple>
#include <utility>

#include "data/club/club_war_data_center.h"
#include "data/club/own_club.h"
#include "data/mirror.h"
#include "data_types/CLUB_WAR_MAIN_DATA.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/club_war/made_up.h"
#include "features/club_war/war_parts.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubWarQueryTheMatchPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/texts/count_down_timer.h"

namespace game::club_war {
namespace {

// A club's place in the tree, with the line that leads on from it.
class ClubWarQueryTheMatchNodeCtrl : public Component {
 public:
  // The name of an empty place tells why it is so, or who may come there.
  void Show(const MatchTree& tree, int32_t round, int32_t number) {
    // Rounds count from 1 and places from 0.
    const TreePlace& place = tree.At(round, number);
    const MatchTree::Line from = tree.LineOf(round, number);
    // By MatchTree::Line.
    constexpr Color kColors[] = {Color::Hex(0xBF9E68), Color::Hex(0x2F7F7A), Color::Hex(0xEFAE3C)};
    // Lost, Won and WonToFinal become 0, 1 and 2, so the colors have to stand in the order of the
    // enum.
    line->SetColor(kColors[static_cast<size_t>(from)]);
    // A place in the first round also tells of later defeats. A club that won there and fell
    // afterwards is no longer alive, so it is drawn quiet and as lost, not as won.
    const bool out = place.winLose == EmWinLose::Lose || (round == 1 && !place.isAlive);
    name->SetText(place.IsEmpty() ? WhoMayCome(tree, round, number) : place.clubName);
    name->SetColor(place.IsEmpty() || out ? palette::kQuiet : palette::kText);
    own->SetActive(!place.IsEmpty() && place.clubId == OwnShortClubId());
    won->SetActive(!place.IsEmpty() && place.winLose == EmWinLose::Win && !out);
    lost->SetActive(!place.IsEmpty() && out);
  }

 private:
  static std::string WhoMayCome(const MatchTree& tree, int32_t round, int32_t number) {
    // If the round is already drawn and the place is still empty, nobody will come, so the places
    // before it needn't be looked at.
    if (IsDrawn(round)) return TextOf("ClubWar_NoClub");
    if (round == 1) return TextOf("Bracket_Nobody");
    // Two neighbors of the round before lead to one place: place 1 of the second round is fed by
    // places 2 and 3 of the first.
    const TreePlace &first = tree.At(round - 1, number * 2), &second = tree.At(round - 1, number * 2 + 1);
    if (first.IsEmpty() || second.IsEmpty())
      return round == 2 ? TextOf("Bracket_Nobody") : TextOf("ClubWar_FromSemiFinal", number + 1);
    // Both clubs are known by now, so the place can name the two of whom one will come.
    return TextOf("ClubWar_OneOfTwo", first.clubName, second.clubName);
  }
  static bool IsDrawn(int32_t round) {
    const auto war = War();
    // A round counts as drawn once the war has reached it, except the first, which is still open
    // while it is being prepared.
    return war && EmClubWarStatus(war->clubFightStatus) != EmClubWarStatus::Unopen && war->round >= round &&
           !(war->round == 1 && CurrentPhase() == Phase::Preparing);
  }

  Field<UISprite> line{"line"};
  Field<UILabel> name{"clubName"};
  Field<Node> own{"ownMark"}, won{"won"}, lost{"lost"};
};

// Two places that meet, and the way to their attacks.
class WarMatch : public Component {
 public:
  void Show(const MatchTree& tree, int32_t round, int32_t group) {
    // The tree lives only as long as the panel's Redraw, while the click comes later; hence the
    // copies.
    first_ = tree.At(round, group * 2);
    second_ = tree.At(round, group * 2 + 1);
    first->Show(tree, round, group * 2);
    second->Show(tree, round, group * 2 + 1);
    const auto war = War();
    // The button shows for every round that has been reached but works only in the current one. In
    // round 2 the matches of round 1 still have theirs, disabled.
    view->node().SetActive(war && war->round >= round);
    can_see_ =
        war && war->round == round && EmClubWarStatus(war->clubFightStatus) != EmClubWarStatus::Finished;
    view->SetIsEnabled(can_see_);
  }

  void OnViewBtnClicked() {
    if (!can_see_) return Toast("ClubWarQueryTheMatchPanel_CanntSeeBattleReport");
    // The round may be the right one and still have no fights going on, so this is asked at the
    // moment of the click.
    if (!ClubWarDataCenter::IsFighting()) return Toast(WhyNoBattle());
    if (first_.IsEmpty() && second_.IsEmpty()) return Toast("ClubWarQueryTheMatchPanel_CanntSeeBattleReport");
    // With one club missing there was nobody to fight, and the toast names the club that is there.
    if (first_.IsEmpty() || second_.IsEmpty())
      return Toast("ClubWarQueryTheMatchPanel_CanntSeeBattleReport2",
                   (first_.IsEmpty() ? second_ : first_).clubName);
    // Both places are taken here, and the id of one club is enough to ask for their match.
    ClubfightCGMessage::CG_Club_Fight_Info(first_.clubId);
  }

 private:
  TreePlace first_, second_;
  bool can_see_ = false;
  Field<ClubWarQueryTheMatchNodeCtrl> first{"first"}, second{"second"};
  Field<UIButton3> view{"view"};
};

// The war as a tree, up to its champion.
class ClubWarQueryTheMatchPanel : public PanelOf<panels::ClubWarQueryTheMatchPanel> {
 public:
  void OnOpen(Shared<GC_Club_Fight_Match_Info_Msg> matches) override {
    matches_ = IsMadeUp() ? MadeUpMatches() : matches;
    // The matches handed in count as those of the present stage, so the first Redraw doesn't ask
    // for them again unless the stage has moved on.
    known_ = CurrentStage();
    Watch(EmDataType::CLUB_WAR_MAIN_DATA, &ClubWarQueryTheMatchPanel::Redraw);
    AskWith(&ClubWarQueryTheMatchPanel::Ask);
  }

 private:
  using Stage = std::tuple<int32_t, int32_t, int32_t>;
  static Stage CurrentStage() {
    const auto war = War();
    // Without a war all three numbers are 0, so the arrival of its data can count as a new stage.
    return war ? Stage(war->clubFightStatus, war->round, war->roundStatus) : Stage();
  }

  void Ask() { AskForWar(); }
  void Redraw() {
    // Each stage has its own matches.
    const Stage now = CurrentStage();
    // The new stage is stored in the same step that compares it with the old one, so each change
    // leads to one request, however often the panel is redrawn.
    if (std::exchange(known_, now) != now) ClubfightCGMessage::CG_Club_Fight_Match_Info();
    // The matches from opening stay until others are held, and made-up ones are never replaced.
    if (!IsMadeUp() && ClubWarDataCenter::State().matches) matches_ = ClubWarDataCenter::State().matches;
    stage->SetText(StageText());
    clock->StartCountDown(ClubWarDataCenter::StageEnd());
    // The stage and the clock need no matches and are drawn before this; the tree has to wait.
    if (!matches_) return;
    const auto war = War();
    const bool finished = war && EmClubWarStatus(war->clubFightStatus) == EmClubWarStatus::Finished;
    const MatchTree tree(ItemsOf(matches_->matchInfos), finished);
    ShowRound(tree, 1, round1);
    ShowRound(tree, 2, round2);
    ShowRound(tree, 3, round3);
    champion->SetText(tree.Champion().IsEmpty() ? TextOf("ClubWar_NoChampion") : tree.Champion().clubName);
    // An empty name means that there is no champion to show from the last war, and the whole part
    // is hidden.
    last->SetActive(!matches_->clubName.empty());
    last_name->SetText(matches_->clubName);
  }

  static void ShowRound(const MatchTree& tree, int32_t round,
                        const Field<std::vector<Ref<WarMatch>>>& matches) {
    // The scene decides how many matches a round has. At() doesn't check its range, so the first
    // round may have four at most: group 3 reads places 6 and 7, the last ones.
    for (int32_t group = 0; group < std::ssize(matches); ++group) matches[group]->Show(tree, round, group);
  }

  Shared<GC_Club_Fight_Match_Info_Msg> matches_;
  Stage known_;
  Field<std::vector<Ref<WarMatch>>> round1{"round1"}, round2{"round2"}, round3{"round3"};
  Field<UILabel> champion{"champion"}, last_name{"lastChampion"};
  Field<Node> last{"lastWar"};
  Field<UILabel> stage{"stage"};
  Field<UICountDownTimer> clock{"clock"};
};

const ComponentClass<ClubWarQueryTheMatchNodeCtrl> kNodeClass;
const ComponentClass<WarMatch, &WarMatch::OnViewBtnClicked> kMatchClass;
const PanelClass<ClubWarQueryTheMatchPanel> kTreePanel(panels::ClubWarQueryTheMatchPanel);
const PanelSample kTreeSample(panels::ClubWarQueryTheMatchPanel,
                              {.player = "member",
                               .before =
                                   [] {
                                     // Both answers are wanted before opening: the war for the
                                     // stage and the buttons, and the matches as the panel's
                                     // argument.
                                     AskForWar();
                                     ClubfightCGMessage::CG_Club_Fight_Match_Info();
                                   },
                               .args = [] { return Args{ClubWarDataCenter::State().matches}; }});

}  // namespace
}  // namespace game::club_war
