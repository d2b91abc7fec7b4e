/*
 * Runs the hero's journey: it asks the server for his state, lets the player choose a hero and
 * roll, walks him point by point and stops at forks and events. Buttons, flags and the Journey
 * calls from other panels each start one routine through Run, and most buttons do nothing while it
 * lasts. The server's state, read through Told, decides what happens next, while hero_ and point_
 * record what the map shows. Redraw follows changes of that state, except while a throw or a reset
 * is still being played out.
 */
#include "data/heroes/hero_queries.h"
#include "data/items/reward_popup.h"
#include "data/mirror.h"
#include "data/mystery_land/mystery_land_data_center.h"
#include "data_types/MysteryLandData.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/happy_go/public/dice.h"
#include "features/mystery_land/journey.h"
#include "features/mystery_land/land_map.h"
#include "features/mystery_land/land_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MysteryLandChooseHeroPanel.h"
#include "panels/MysteryLandEventPanel.h"
#include "panels/MysteryLandMainPanel.h"
#include "panels/MysteryLandQuickBuyPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/boards/cloud_wipe.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"
#include "widgets/texts/count_down_timer.h"

namespace game::mystery_land {
namespace {

using Land = MysteryLandDataCenter;

constexpr int32_t kStartPoint = 1;

// A hero walks by dice through a land where something waits at many points. Clouds hide it until he has set
// out.
class MysteryLandMainPanel : public PanelOf<panels::MysteryLandMainPanel>, public Journey {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::MYSTERY_LAND)) return;
    Keep(ScreenSlot<Journey>::Fill(*this));
    Watch(EmDataType::MysteryLandData, &MysteryLandMainPanel::Redraw);
    mapCtrl->InitMapData();
    mapCtrl->onBranch = {this, &MysteryLandMainPanel::TakeBranch};
    clouds->Cover(true);
    dice->Show(6);
    // Hidden until Redraw knows from the server whether a hero is on his way.
    for (Node* group : {&*startGroup, &*sky, &*goGroup, &*resetGroup}) group->SetActive(false);
    // Has to be cleared before AskWith, so that the first Ask of this opening runs Enter.
    has_entered_ = false;
    AskWith(&MysteryLandMainPanel::Ask);
    activities::CloseWithEvent(*this, ActivityType::MYSTERY_LAND);
  }

  void OnStartBtnClicked() {
    if (!IsBusy()) Open(panels::MysteryLandChooseHeroPanel);
  }
  void OnGoBtnClicked() {
    if (IsBusy()) return;
    // The order matters: a waiting event comes before steps that are left, and those before a new
    // throw. With an event waiting and 3 steps left, the event opens.
    if (Told().moldeId > 0) return Open(panels::MysteryLandEventPanel, Told().moldeId);
    if (Told().dice > 0) {
      // At a fork Travel only puts up the flags and ends, so the toast tells the player what to
      // do.
      if (WaysFrom(std::max(Told().point, kStartPoint)).size() > 1) Toast("MysteryLand_ChooseWay");
      return Run(Travel());
    }
    // A throw costs strength; with less than its price the player is offered more instead.
    if (Told().treasure < StaticDataCenter::GetConstVO()->mysteryLandCostLife)
      return Open(panels::MysteryLandQuickBuyPanel);
    Run(Roll());
  }
  KXTask<> OnResetBtnClicked() {
    // Remembered as the price that the player is asked about.
    const Cost price = PriceOfReset(Told().resetNum);
    if (IsBusy() || !price.Check()) co_return;
    const auto asking = AskForGems(TextOf("MysteryLand_ResetQuestion"), price);
    const bool agreed = co_await asking;
    // The state may change while the question is open. If another reset has raised the price
    // meanwhile, the player's yes was to the old one and nothing is sent.
    if (agreed && !IsBusy() && price == PriceOfReset(Told().resetNum)) Run(Reset());
  }
  void OnBuyStrengthBtnClicked() {
    if (Told().heroKey == 0) return Toast("MysteryLand_PleaseChooseHero");
    if (Land::IsEnd()) return Toast("MysteryLand_IsEnd");
    Open(panels::MysteryLandQuickBuyPanel);
  }
  void OnFinalAwardClicked() { Toast("MysteryLand_FinalAward"); }

  // The panel for choosing a hero calls this through the ScreenSlot that OnOpen fills.
  void Begin(int64_t heroKey) override { Run(SetOut(heroKey)); }
  void GoOn() override { Run(Travel()); }

 private:
  // Where the server says that the player is. It calls the hero's strength `treasure`, the steps that the
  // dice still allow `dice`, and the event that waits `moldeId`.
  static const GC_Show_Treasure_Data_Msg& Told() { return *Land::State().data; }
  bool IsBusy() const { return running_ && !running_->Done(); }
  // The single way to start a routine, which keeps two of them from moving the hero at once. A
  // stopped Roll or Reset never reaches the line that lifts is_held_back_, so it is lifted here,
  // before the new routine may set it again.
  void Run(Routine routine) {
    StopRoutines();
    is_held_back_ = false;
    running_ = StartRoutine(std::move(routine));
  }
  // Passing the branch lets Travel skip its search for ways, which at a fork would only put the
  // flags up again.
  void TakeBranch(int32_t point) { Run(Travel(point)); }

  // Without an answer or a hero it stops early, and the clouds stay closed. Otherwise it takes up
  // the journey where it was left: first an event that waits, else the remaining steps.
  Routine Enter() {
    const auto asking = Send<GC_Show_Treasure_Data_Msg>(ActivityCGMessage::CG_Show_Treasure_Data);
    const auto land = co_await asking;
    if (!land) co_return;
    PlaceHero();
    if (land->heroKey == 0) co_return;
    if (land->dice > 0) dice->Show(land->dice);  // what is left of the throw
    Routine parting = clouds->Part();
    co_await std::move(parting);
    if (land->moldeId > 0 && !Land::IsEnd()) co_return Open(panels::MysteryLandEventPanel, land->moldeId);
    Routine travelling = Travel();
    co_await std::move(travelling);
  }

  // Brings the map in line with the server's state at once, without a walk. A point of 0 becomes
  // 1, the start.
  void PlaceHero() {
    hero_ = Told().heroKey;
    point_ = std::max(Told().point, kStartPoint);
    mapCtrl->ShowHero(hero_);
    mapCtrl->SetRolePos(point_);
    clouds->Cover(hero_ == 0);
  }
  // exchange returns the old value: the first call of an opening plays the whole entrance, later
  // ones only fetch the state and leave the rest to Redraw.
  void Ask() { std::exchange(has_entered_, true) ? AskAgain() : Run(Enter()); }
  // After a refused or lost request he stands where the server says.
  static void AskAgain() { ActivityCGMessage::CG_Show_Treasure_Data(true); }

  Routine SetOut(int64_t heroKey) {
    const auto asking = Send<GC_Select_Hero_Msg>(ActivityCGMessage::CG_Select_Hero, heroKey);
    const auto chosen = co_await asking;
    if (!chosen) co_return AskAgain();
    // Reads the new hero from Told, not from the answer.
    PlaceHero();
    Routine parting = clouds->Part();
    co_await std::move(parting);
  }

  Routine Roll() {
    // The answer already changes the steps and the strength, and a Redraw now would give the throw
    // away before the dice has rolled.
    is_held_back_ = true;
    const auto asking = Send<GC_Play_Dice_Msg>(ActivityCGMessage::CG_Play_Dice);
    const auto rolled = co_await asking;
    if (rolled) {
      dice->Roll(rolled->dice);
      co_await Seconds(happy_go::DiceCtrl::kSeconds);
    }
    // Lifted before either way out, since AskAgain needs a Redraw that is let through, and the
    // call below makes up for the one held back.
    is_held_back_ = false;
    if (!rolled) co_return AskAgain();
    Redraw();
    Routine travelling = Travel();
    co_await std::move(travelling);
  }

  // Until the dice, a fork, an event or the end stops him.
  Routine Travel(int32_t next = 0) {
    // Each turn walks one point and reports it, then reads the steps anew from the server's state.
    // A chosen branch in next serves the first turn only; after that the road itself is asked.
    while (Told().dice > 0) {
      if (next == 0) {
        const auto ways = WaysFrom(std::max(Told().point, kStartPoint));
        // A fork puts up the flags and ends the routine until TakeBranch starts another. At the
        // end of the road the list is empty, which hides them.
        if (ways.size() != 1) co_return mapCtrl->ShowFlags(ways);
        next = ways.front();
      }
      Routine walking = mapCtrl->WalkTo(next);
      co_await std::move(walking);
      const auto asking = Send<GC_Play_Blocking_Msg>(ActivityCGMessage::CG_Play_Blocking, next);
      const auto arrived = co_await asking;
      next = 0;
      if (!arrived) {
        // No real place, as Redraw compares it with a point of at least 1. The next state
        // therefore always differs and puts the hero back where the server has him.
        point_ = 0;
        co_return AskAgain();
      }
      // Noted so that Redraw finds map and state in agreement and does not place him again.
      point_ = arrived->point;
      Routine finding = ShowFound(arrived->list);
      co_await std::move(finding);
      if (arrived->moldeId > 0 && !Land::IsEnd())
        co_return Open(panels::MysteryLandEventPanel, arrived->moldeId);
    }
  }

  Routine ShowFound(AwardList found) {
    if (ItemsOf(found).empty()) co_return;
    // Set before the list is shown, so that closing it cannot be overwritten by a late true.
    shows_found_ = true;
    CommonRewardPanel::Show(found, {.closed = {&Scope(), [this] { shows_found_ = false; }}});
    while (shows_found_) co_await NextFrame();
  }

  Routine Reset() {
    is_held_back_ = true;
    const auto asking = Send<GC_Reset_Treasure_Msg>(ActivityCGMessage::CG_Reset_Treasure);
    const auto done = co_await asking;
    if (done) {
      Routine closing = clouds->Close();
      // The clouds must have closed before PlaceHero, or the hero would be seen vanishing from the
      // road.
      co_await std::move(closing);
    }
    is_held_back_ = false;
    if (!done) co_return AskAgain();
    PlaceHero();
    Redraw();
  }

  void Redraw() {
    if (is_held_back_) return;
    const auto& land = Told();
    // While a routine runs, the hero may rightly be elsewhere than the state says, so only an idle
    // map is corrected.
    if (Land::State().received && !IsBusy() &&
        (hero_ != land.heroKey || point_ != std::max(land.point, kStartPoint)))
      PlaceHero();
    const bool chosen = land.heroKey != 0, ended = Land::IsEnd();
    if (chosen) {
      part::ShowCount(strengthLabel, land.treasure, StrengthOf(land.heroKey));
    } else if (Land::State().received) {
      part::Write(strengthLabel, {land.treasure});
    }
    countdown->node().SetActive(land.lastTime.Left() > 0);
    countdown->ShowAs("MysteryLand_NextOil");
    countdown->StartCountDown(land.lastTime);
    // Before the first answer a missing hero means nothing yet, so the start is not offered.
    for (Node* group : {&*startGroup, &*sky}) group->SetActive(Land::State().received && !chosen);
    resetGroup->SetActive(ended);
    goGroup->SetActive(chosen && !ended);
    resetCost->Show(PriceOfReset(land.resetNum));
    // Steps come first here but the event comes first in the caption below, which must match
    // OnGoBtnClicked. With 2 steps and an event waiting, the label counts 2 steps while the button
    // offers the meeting.
    stepsLeft->SetText(land.dice > 0      ? TextOf("MysteryLand_Steps", land.dice)
                       : land.moldeId > 0 ? TextOf("MysteryLand_MeetAbout")
                                          : TextOf("MysteryLand_RollAbout"));
    goCaption->SetText(TextOf(land.moldeId > 0 ? "MysteryLand_Meet"
                              : land.dice > 0  ? "MysteryLand_WalkOn"
                                               : "MysteryLand_Roll"));
  }

  Field<MysteryLandMap> mapCtrl{"land"};
  Field<CloudWipe> clouds{"clouds"};
  Field<UILabel> strengthLabel{"strengthLabel"}, stepsLeft{"stepsLeft"}, goCaption{"goBtn"};
  Field<UICountDownTimer> countdown{"countdownLabel"};
  Field<Node> startGroup{"startGroup"}, sky{"sky"}, goGroup{"goGroup"}, resetGroup{"resetGroup"};
  Field<PriceCtrl> resetCost{"resetCost"};
  Field<happy_go::DiceCtrl> dice{"dice"};
  int64_t hero_ = 0;            // who stands on the map
  // 0 after a failed arrival, which makes Redraw place him anew.
  int32_t point_ = 0;           // and where
  Shared<RoutineRun> running_;  // the buttons wait until it is done
  bool has_entered_ = false;
  bool is_held_back_ = false;  // nobody sees what came before the dice lies still or the clouds have closed
  bool shows_found_ = false;   // until the player has closed the list
};

const PanelClass<MysteryLandMainPanel, &MysteryLandMainPanel::OnStartBtnClicked,
                 &MysteryLandMainPanel::OnGoBtnClicked, &MysteryLandMainPanel::OnResetBtnClicked,
                 &MysteryLandMainPanel::OnBuyStrengthBtnClicked, &MysteryLandMainPanel::OnFinalAwardClicked>
    kLandPanel(panels::MysteryLandMainPanel);
const PanelSample kLandSample(panels::MysteryLandMainPanel,
                              {.player = "reveller", .before = [] {
                                 // The state is asked for first, then the first hero of the list
                                 // sets out; the sample player must own one.
                                 ActivityCGMessage::CG_Show_Treasure_Data();
                                 ActivityCGMessage::CG_Select_Hero(
                                     HeroQueries::GetHeroData(0).front()->heroServerData->key);
                               }});

}  // namespace
}  // namespace game::mystery_land
