/*
 * Runs the ladder of the qualifying: the rivals one can fight, the fights left, the box for
 * fighting often enough and the rest between fights. The panel asks for the stage's data, and its
 * redraws read the stored answer afresh, so nothing of it is kept in the panel. Actions check the
 * stage again when tapped, because it can end while the panel is open. The championship is also
 * entered here as a timed event of the city.
 */
#include <algorithm>

#include "data/all_star/cross_all_star_data_center.h"
#include "data/formation/common_formation.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "data_types/CrossServAllStar_PrebattleOpponentDataUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "features/all_star/championship.h"
#include "features/all_star/own_team.h"
#include "features/all_star/star_player.h"
#include "features/city/public/timed_event.h"
#include "features/formation/public/formation.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServerAllStarBuyFightTimesPanel.h"
#include "panels/CrossServerAllStarEntranceUIpanel.h"
#include "panels/CrossServerAllStarQualifyingPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/reward_list.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/rank_mark.h"

namespace game::all_star {
namespace {

constexpr int64_t kRefreshPause = 2000;  // milliseconds

// Null is possible, and the callers treat it as no fights, no rivals or a closed stage.
Shared<GC_Cross_Prebattle_msg_Msg> Qualifying() {
  return WorldStars::GetPlayerPerBattle(Stage::CSASS_Prebattle);
}
bool IsOn() { return WorldStars::State().crtStatus == Stage::CSASS_Prebattle; }
bool IsOwn(const CrossArenaRankBean& player) { return player.roleId == RoleDataCenter::Info().roleKey; }

// A player of the ladder whom one can fight, or the player himself.
class OpponentItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto rival = Data<CrossArenaRankBean>();
    const auto rules = WorldStars::Constants();
    star_->ShowStar(*rival);
    rank_->SetRank(rival->rank);
    // Marks the places that lead on, the last of them included: with 64 places, rank 64 is marked
    // and 65 is not. The player himself also needs at least one fight, so at rank 10 with none
    // fought he gets no mark.
    qualifies_->SetActive(rules && rival->rank <= rules->preliminaryOutletNum &&
                          (!IsOwn(*rival) || (Qualifying() && Qualifying()->fightTimes > 0)));
    own_->SetActive(IsOwn(*rival));
    fight_->node().SetActive(!IsOwn(*rival));
    // Rivals stay visible outside the stage, but their button is then disabled.
    fight_->SetIsEnabled(IsOn());
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    profiles::Open(Data<CrossArenaRankBean>()->roleId, OtherPlayerInfoType::CrossServ);
  }
  void OnFight() {
    // The first reason that applies is the one told: stage over or data missing, then no fights
    // left, then still resting. The null check has to come first, since the later ones read the
    // state.
    const auto state = Qualifying();
    if (!IsOn() || !state) return Toast("csaClickTips12");
    if (state->canfightTimes < 1) return Toast("csaClickTips10");
    if (!state->fightEndTime.Passed()) return Toast("csaClickTips5");
    const auto rival = Data<CrossArenaRankBean>();
    // The rival's rank goes along with his id, as the list showed it. BeginFight is an argument,
    // so it runs before the challenge is sent; it is told to lead back to this panel with the
    // entrance below it.
    CrossallstarCGMessage::CG_Cross_Challenge_AllStar(
        rival->roleId, rival->rank, nDataIndex, true,
        BeginFight({.type = BattleType::CROSSSERVER_ALLSTAR_BATTLE,
                    .back = {.panel = panels::CrossServerAllStarQualifyingPanel,
                             .below = panels::CrossServerAllStarEntranceUIpanel}}));
  }

 private:
  Field<StarPlayer> star_{"star"};
  Field<RankMark> rank_{"rank"};
  Field<Node> qualifies_{"qualifies"}, own_{"own"};
  Field<UIButton3> fight_{"fight"};
};

// Whoever stands high enough on the ladder at its end goes on to the battle for scores.
class CrossServAllStarPrebattlePanel : public PanelOf<panels::CrossServerAllStarQualifyingPanel> {
 public:
  void OnOpen() override {
    WorldStars::TakeNewStage();  // whoever is here needs no invitation in the city
    AskWith(&CrossServAllStarPrebattlePanel::Ask);
    // The bar holds a single prize, so the line tapped is of no interest. The stage is checked at
    // the tap, not when the bar is drawn.
    box_->onCollect = [](const RewardLine&) {
      IsOn() ? CrossallstarCGMessage::CG_Cross_Receieve_AllStar_Arena_Box(true) : Toast("csaClickTips12");
    };
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarPrebattlePanel::Redraw);
    // New opponents change only the list and the player's own tag, so the rest is not redrawn for
    // them.
    Watch(EmDataType::CrossServAllStar_PrebattleOpponentDataUpdate,
          &CrossServAllStarPrebattlePanel::ShowRivals);
  }

  void Refresh() {
    if (!IsOn()) return Toast("cross_allstar_arena_stage_expired");
    if (!refreshed_.Passed()) return Toast("cross_allstar_arena_refresh_too_fast");
    // Only an accepted tap starts the pause. After one at 0 ms, a tap at 1500 ms is refused
    // without prolonging the wait, and one at 2500 ms goes through.
    refreshed_ = Deadline::In(kRefreshPause);
    CrossallstarCGMessage::CG_Cross_AllStar_Arena_Update(true);
  }
  void BuyFightTimes() {
    IsOn() ? Open(panels::CrossServerAllStarBuyFightTimesPanel) : Toast("csaClickTips12");
  }
  void OnClickFomationBtn() {
    // The same tag is read by OwnPower, so the team saved here is also the one whose power
    // ShowRivals falls back on.
    formation::Open({.tag = std::string(CommonFormation::CrossServAllStarFormationTag),
                     .onSaved = {this, &CrossServAllStarPrebattlePanel::OnTeam}});
  }

 private:
  void Ask() { WorldStars::RequestDataByStatus(Stage::CSASS_Prebattle); }
  // The ladder shows how strong it is.
  void OnTeam() { Ask(); }
  void Redraw() {
    // Closes only once the stage is past; an earlier stage leaves the panel open. This relies on
    // the order of the stages' values.
    if (WorldStars::State().crtStatus > Stage::CSASS_Prebattle) {
      Toast("csaClickTips12");
      return ClosePanel();
    }
    const auto state = Qualifying();
    const auto rules = WorldStars::Constants();
    fights_->SetText(TextOf("interfaceId150", state ? state->canfightTimes : 0));
    // Comes before the return below because it copes with missing data, while the box, the goal
    // and the rest need both the state and the rules.
    ShowRivals();
    if (!state || !rules) return;
    const Rewards prize = PrizeOf(rules->preliminaryTargetReward);
    // The box opens by the number of fights, won or lost: with a target of 10, nine fights are too
    // few and the tenth is enough. Once isReceieve is not zero, it counts as collected.
    box_->Show(
        state->fightTimes,
        {{.rewards = prize,
          .state = RewardLine::StateOf(state->fightTimes >= rules->preliminaryTarget, state->isReceieve != 0),
          .need = rules->preliminaryTarget}});
    // The hint goes as soon as the target is reached, even before the box is collected.
    chest_about_->SetActive(state->isReceieve == 0 && state->fightTimes < rules->preliminaryTarget);
    goal_->SetText(TextOf("WorldStar_Goal", rules->preliminaryOutletNum));
    rest_->node().SetActive(!state->fightEndTime.Passed());
    rest_->ShowAs("WorldStar_Rest");
    rest_->StartCountDown(state->fightEndTime);
  }

  void ShowRivals() {
    const auto state = Qualifying();
    const auto& rivals = ItemsOf(state ? state->crossArenaRankBean : nullptr);
    rivals_->SetInfoList(rivals, rival_);
    // The player is found in the list itself. If he is not there, he gets place 0, the look of his
    // role and the power of his team for the championship, which replaces the one taken from the
    // role.
    const auto own = FirstWhere(rivals, [](const auto& player) { return IsOwn(*player); });
    place_->SetRank(own ? own->rank : 0);
    PlayerLook look = own ? PlayerLook::Of(*own) : PlayerLook::Of(RoleDataCenter::Info());
    if (!own) look.power = OwnPower();
    own_->Show(look);
  }

  Deadline refreshed_;
  Field<PlayerTag> own_{"ownTag"};
  Field<RankMark> place_{"ownPlace"};
  Field<UILabel> fights_{"fightsLeft"}, goal_{"goal"};
  Field<RewardBar> box_{"boxes"};
  Field<Node> chest_about_{"chestAbout"};
  Field<UICountDownTimer> rest_{"rest"};
  Field<UISuperGrid> rivals_{"rivals"};
  Field<OpponentItem> rival_{"rival"};
};

const ComponentClass<OpponentItem, &OpponentItem::OnFight> kOpponentClass;
const PanelClass<CrossServAllStarPrebattlePanel, &CrossServAllStarPrebattlePanel::Refresh,
                 &CrossServAllStarPrebattlePanel::BuyFightTimes,
                 &CrossServAllStarPrebattlePanel::OnClickFomationBtn>
    kQualifyingPanel(panels::CrossServerAllStarQualifyingPanel);
const PanelSample kQualifyingSample(panels::CrossServerAllStarQualifyingPanel, {.player = "star2"});

// The adjacent literals of served are joined into one list, so a line that is followed by another
// must end with its comma. When the countdown runs out, the data of the current stage is requested
// anew.
constexpr city::TimedEvent kWorldStarEvents[] = {
    {.function = EmFunctionID::CrossServAllStar,
     .left = [] { return CrossServAllStarDataCenter::State().activityEndCountDown.Left(); },
     .served = "CrossServAllStar_Prebattle_FightTimes,CrossServAllStar_prebattle_ChallengeBox,"
               "CrossServAllStar_CanBetTimes,CrossServAllStar_CanEncourageTimes,"
               "CrossServAllStar_EncourageReward,CrossServAllStar_FansSomeone,CrossServAllStar_FinalReward",
     .ended =
         [] {
           CrossServAllStarDataCenter::RequestDataByStatus(CrossServAllStarDataCenter::State().crtStatus);
         },
     .between =
         [] {
           // True only in the stage after the championship battle, not in the gaps between the
           // earlier stages.
           return CrossServAllStarDataCenter::State().crtStatus ==
                  EmCrossServAllStarStatus::CSASS_Championbattle_Over;
         }}};
const city::TimedEvents kWorldStarListed(kWorldStarEvents);

}  // namespace
}  // namespace game::all_star
