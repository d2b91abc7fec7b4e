/*
 * Runs the labyrinth's main screen: it loads the run, shows the current layer, moves the player
 * from cell to cell and leads out at the end. Each move is a routine started through Start, which
 * keeps one at a time in going_, and taps on cells and on the exit are ignored while it runs.
 * Server updates reach Redraw through Follow, which waits until the map is in view. During a move
 * cells_wait_ holds Redraw back, so the cells change only when the marker has arrived or clouds
 * cover the map. Other panels can move the player through the Walk interface.
 */
#include "data/items/after_rewards.h"
#include "data/items/item_tips.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data_types/EliteTranscriptCollectRewardUpdate.h"
#include "data_types/EliteTranscriptEventInfoUpdate.h"
#include "data_types/EliteTranscriptFinishedUpdate.h"
#include "data_types/EliteTranscriptMapUpdate.h"
#include "data_types/EliteTranscriptMoveUpdate.h"
#include "data_types/EliteTranscriptUpdateAllScore.h"
#include "data_types/EliteTranscriptUpdateNpcReward.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "features/labyrinth/level_map.h"
#include "features/labyrinth/walk.h"
#include "features/shop/public/shop.h"
#include "framework/anim/arrival.h"
#include "framework/panels/in_reach.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIEliteTranscripLasttAward.h"
#include "panels/UIEliteTranscriptNPCTalk.h"
#include "panels/UIEliteTranscriptPVE.h"
#include "panels/UIEliteTranscriptPanel.h"
#include "panels/UIEliteTranscriptPopup.h"
#include "panels/UIEliteTranscriptReward.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/labyrinth.h"
#include "widgets/boards/cloud_wipe.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/count_down_timer.h"

namespace game::labyrinth {
namespace {

using Requests = EliteTranscriptCGMessage;

// How many the player has found of a thing that is collected in the run.
class EliteTranscriptRewardCtrl : public Component {
 public:
  // Together these name the thing counted; the panel's Redraw matches them against the rewards
  // held.
  Field<int> itemType{"itemType", 0}, itemId{"itemId", 0};

  // A thing not yet found is grey and has no number, instead of a 0.
  void SetInfo(int32_t found) {
    icon->SetGray(found < 1);
    count->SetText(found > 0 ? Join(found) : "");
  }
  void OnClick() { MUtils::ShowItemPoptips(itemType, itemId, &node()); }

 private:
  Field<UISprite> icon{"icon"};
  Field<UILabel> count{"count"};
};

// Three layers of cells, crossed one by one until the week ends.
class UIEliteTranscriptPanel : public PanelOf<panels::UIEliteTranscriptPanel>, public Walk {
 public:
  void OnOpen(bool returns_from_fight) override {
    // Routines left from an earlier opening end first, or they could go on moving or redrawing
    // beside the new Enter.
    StopRoutines();
    Keep(ScreenSlot<Walk>::Fill(*this));
    levelMap->onCell = {this, &UIEliteTranscriptPanel::OnClickGridItem};
    Watch({EmDataType::EliteTranscriptMapUpdate, EmDataType::EliteTranscriptMoveUpdate,
           EmDataType::EliteTranscriptFinishedUpdate, EmDataType::EliteTranscriptEventInfoUpdate,
           EmDataType::EliteTranscriptCollectRewardUpdate, EmDataType::EliteTranscriptUpdateAllScore},
          &UIEliteTranscriptPanel::Follow);
    Listen(EmDataType::EliteTranscriptUpdateNpcReward, &UIEliteTranscriptPanel::OnGift);
    // Nothing of the map is shown until Enter has an answer and a current cell.
    contents->SetActive(false);
    standing->SetActive(false);
    clouds->Stop();
    Start(Enter(returns_from_fight));
  }

  void StepOnto(const Shared<GridData>& cell, Callback<> there) override {
    // For callers whose panel lies over the map: the marker is set down without a walk, and then
    // there is called. Start does not ask IsBusy, so this replaces a routine under way.
    Start(Go(cell, /*in_sight=*/false, std::move(there)));
  }
  // Here the player watches: the marker walks, a burst follows, and Begin starts what the cell
  // holds.
  void WalkInto(const Shared<GridData>& cell) override { Start(Go(cell, /*in_sight=*/true, {})); }

  void OnClickEndPoint() {
    if (!IsBusy()) Start(Leave());
  }
  void OnClickCollectBtn() {
    const auto run = Run::EliteTranscriptDatas();
    // A full collection is claimed at once. Before that, the same button just shows what the prize
    // will be, and does nothing if the table names none.
    if (Run::IsCanCollectReward(ItemsOf(run->allLayerDatas->surplusRewardList)))
      return Requests::CG_Get_Layer_Collect_Award(Layer(), true);
    const auto rules = lampConsTemplateVODataCenter::GetTemplateVO(1, true);
    const Rewards prize = Rewards::Parse(rules ? rules->collectReward : "", ',', '|');
    if (!prize.empty()) MUtils::ShowItemPoptips(prize[0].kind, prize[0].id, &collectBtn->node());
  }
  void OnClickRewardBtn() {
    const LayerScore score = ScoreOf(Layer());
    // The order matters: a reward already collected gets a toast, one that waits is claimed, and
    // one not yet earned is only described.
    if (score.collected) return Toast("lampTips88");
    if (score.Waits()) return Requests::CG_Get_Layer_Score_Award(Layer(), true);
    MUtils::ShowItemPoptips(score.reward.kind, score.reward.id, &rewardBtn->node());
  }
  void OnClickGroupBtn() {
    const bool unfolds = !groupBtnFrame->IsShown();
    groupBtnFrame->Show(unfolds);
    (unfolds ? groupBtnOpenEffect : groupBtnCloseEffect)->Play();
  }
  void OnClickShopShowBtn() { shop::Open(shop::Tab::Lamp); }
  void OnClickRewardShowListBtn() { Open(panels::UIEliteTranscripLasttAward, kPreview); }

 private:
  // Follows the pointers unchecked, so it needs a loaded run with a position.
  static int32_t Layer() { return Run::EliteTranscriptDatas()->allLayerDatas->myselfPos->layer; }
  bool IsBusy() const { return going_ && !going_->Done(); }
  void Start(Routine routine) {
    if (going_) going_->Stop();
    // The routine just stopped may have set this and never reached the line that clears it; left
    // set, it would block Redraw.
    cells_wait_ = false;
    // Kept so that IsBusy can tell when the routine has ended and Start can stop it.
    going_ = StartRoutine(std::move(routine));
  }

  Routine Enter(bool returns_from_fight) {
    const auto asking = Send<GC_Show_Lamp_Info_Msg>(Requests::CG_Show_Lamp_Info, 0);
    const auto map = co_await asking;
    // Read after the answer, so that it is the cell where the run stands now. Without an answer or
    // a cell the contents stay hidden.
    const auto cell = Run::GetCurGridData();
    if (!map || !cell) co_return;
    // A run whose time is up closes the panel before anything is shown.
    if (Deadline::At(map->endTime).Passed()) co_return CloseClick();
    contents->SetActive(true);
    standing->SetActive(true);
    ShowLayer();
    // Charms and heroes are requested without waiting, as nothing below depends on them.
    for (const int32_t gathered : {kCharms, kHeroes}) Requests::CG_Get_Layer_Function_Info(gathered, true);
    const auto looking =
        Send<GC_Show_Lattice_Info_Msg>(Requests::CG_Show_Lattice_Info, PosOf(*cell), std::string());
    // The details of the current cell are awaited, because whether its fight still has something
    // to give is judged from them.
    co_await looking;
    // A fight is offered again if it is not done and was either lost or won with points still to
    // gain. A won fight without points left stays closed.
    const bool brings_more = !IsDone(*cell) && (!IsWon(*cell) || HasPointsLeft(*cell));
    if (returns_from_fight && EventOf(*cell) == Event::Fight && brings_more)
      Open(panels::UIEliteTranscriptPVE, cell, true);
  }

  void OnClickGridItem(const Shared<GridData>& cell) {
    if (IsBusy()) return;
    const CellTap tap = WhatTapDoes(*cell, ReachOf(*cell));
    // A toast outranks a panel, and a tap that yields neither does nothing.
    if (!tap.toast.empty()) return Toast(tap.toast);
    if (!tap.panel.empty()) uimgr().OpenPanel(tap.panel, {cell});
  }

  // The cell is taken by value, since the routine outlives the call and must keep it alive. A
  // refusal, a declined question or a failed move ends it without calling there.
  Routine Go(Shared<GridData> to, bool in_sight, Callback<> there) {
    const auto from = Run::GetCurGridData();
    if (const std::string_view why = WhatHolds(*from); !why.empty()) co_return Toast(why);
    // Moving on gives up the points left in this fight, so the player is asked first.
    if (HasPointsLeft(*from)) {
      const auto asking = Ask(TextOf("lampTips74", from->battleBean->maxScore));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // Set before the request, as the updates it causes could otherwise uncover the next cells
    // while the marker is still walking.
    cells_wait_ = in_sight;
    const auto moving = Send<GC_Goto_Next_Lattice_Msg>(Requests::CG_Goto_Next_Lattice, PosOf(*to));
    const auto moved = co_await moving;
    if (moved && in_sight) {
      Routine walking = levelMap->WalkTo(*to);
      co_await std::move(walking);
    }
    // Cleared on both paths: Redraw returns at once while it is set, and so would the one that
    // Enter reaches.
    cells_wait_ = false;
    if (!moved) {  // the run may have gone on without this map
      Routine again = Enter(/*returns_from_fight=*/false);
      co_await std::move(again);
      co_return;
    }
    Redraw();
    // The marker is set down only after the redraw, and there follows once it stands.
    if (!in_sight) levelMap->Stand();
    there();
    if (!in_sight) co_return;
    constexpr double kArrival = 1;  // is seen before what waits on the cell covers it
    levelMap->Arrive(*to);
    co_await RealSeconds(kArrival);
    Routine beginning = Begin(to);
    co_await std::move(beginning);
  }

  Routine Begin(Shared<GridData> cell) {
    // A shop opens its panel and is not finished here; the other events ask the server to finish
    // the cell right away.
    if (EventOf(*cell) == Event::Shop) co_return Open(panels::UIEliteTranscriptReward, cell);
    cells_wait_ = true;
    const auto finishing =
        Send<GC_Finish_Lattice_Info_Msg>(Requests::CG_Finish_Lattice_Info, PosOf(*cell), std::string());
    const auto finished = co_await finishing;
    // The cell changes only after the player has seen the rewards, so cells_wait_ stays set until
    // then.
    Routine seen = RewardsSeen();
    co_await std::move(seen);
    cells_wait_ = false;
    Redraw();
    // A heap that gave nothing gets a popup, since no rewards were there to show it.
    if (finished && EventOf(*cell) == Event::Heap && ItemsOf(cell->rewardDataList).empty())
      Open(panels::UIEliteTranscriptPopup, cell);
  }

  Routine Leave() {
    const auto run = Run::EliteTranscriptDatas();
    const auto cell = Run::GetCurGridData();
    // The first cell of the next layer is where the player would arrive; null means that this
    // layer is the last.
    const auto next = run->CellAt(cell->layer + 1, {0, 0});
    // Comes before the other checks, so a finished run shows the taken award and not a reason why
    // the exit is shut.
    if (!next && run->allScores && run->allScores->scoreAllStatus == 1)
      co_return Open(panels::UIEliteTranscripLasttAward, kTaken);
    if (!OpensExit(*cell)) co_return Toast("lampTips89");
    // The layer's own reward has to be collected before leaving.
    if (ScoreOf(cell->layer).Waits()) co_return Toast("lampTips68");
    if (HasPointsLeft(*cell)) {
      const auto asking = Ask(TextOf("lampTips74", cell->battleBean->maxScore));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    LampPosBean out;
    // With no layer ahead, a position of -1 in each part is sent in place of a cell.
    out.layer = out.row = out.col = -1;
    // Only a change of layer holds the cells back, so the old layer stays on view until the clouds
    // cover it. ShowLayer then clears the flag and draws the new one.
    cells_wait_ = next != nullptr;
    const auto moving =
        Send<GC_Goto_Next_Lattice_Msg>(Requests::CG_Goto_Next_Lattice, next ? PosOf(*next) : out);
    const auto moved = co_await moving;
    if (moved && next) co_return clouds->ChangeBehindClouds({this, &UIEliteTranscriptPanel::ShowLayer});
    cells_wait_ = false;
    if (!moved) {
      Routine again = Enter(/*returns_from_fight=*/false);
      co_await std::move(again);
      co_return;
    }
    if (!Run::WasEndEffectPlayed()) {
      constexpr double kEndShow = 2;
      // Noted before the effect and the wait, so stopping the routine within these two seconds
      // does not leave it unnoted.
      Run::EndEffectPlayed();
      chahuEffect->Play();
      co_await RealSeconds(kEndShow);
    }
    Open(panels::UIEliteTranscripLasttAward, kChoice);
  }

  void ShowLayer() {
    // Has to precede Redraw, which would otherwise return without drawing.
    cells_wait_ = false;
    Redraw();
    levelMap->Stand();
  }

  // A stranger comes back with thanks, once nothing else lies over the map.
  void OnGift(Shared<GC_Lamp_NPC_Award_Msg> offer) {
    if (bringing_) bringing_->Stop();  // the server tells of the same gift again
    bringing_ = StartRoutine(BringGift(offer));
  }
  Routine BringGift(Shared<GC_Lamp_NPC_Award_Msg> offer) {
    // Waits at least one second, then looks again every second until no move is under way and the
    // panel is in reach. The talk thus never opens in the middle of a walk.
    do {
      co_await RealSeconds(1);
    } while (IsBusy() || !IsInReach(*this));
    Open(panels::UIEliteTranscriptNPCTalk, Shared<GridData>(), offer);
  }

  // What has changed does so before the player's eyes.
  void Follow() {
    // Updates that come while a redraw is waiting need no routine of their own, since Redraw reads
    // the run's state at the moment it draws.
    if (!following_ || following_->Done()) following_ = StartRoutine(RedrawInSight());
  }
  Routine RedrawInSight() {
    while (AreRewardsShown() || !IsInReach(*this)) co_await NextFrame();
    Redraw();
  }

  void Redraw() {
    const auto run = Run::EliteTranscriptDatas();
    const auto cell = Run::GetCurGridData();
    // An update dropped here is not lost: after clearing the flag, Begin, ShowLayer and a
    // successful Go each redraw from the current data.
    if (cells_wait_ || !run || !cell) return;
    levelMap->Show(cell->layer);
    const bool is_last = !run->CellAt(cell->layer + 1, {0, 0});
    // The last one is always there, and glows until the player has taken what waits behind it.
    using enum UIEliteTranscriptLevelMap::Exit;
    const bool is_over = is_last && run->allScores && run->allScores->scoreAllStatus == 1;
    // Before the last layer, the exit is hidden until the current cell opens it, and then it
    // glows.
    levelMap->SetEndPointStatus(OpensExit(*cell) && !is_over ? Glows : is_last ? Shown : Hidden);
    exitLabel->SetText(TextOf(is_last ? "lab_out" : "lab_deeper"));
    // Layers count from 0 in the data and from 1 on the label.
    layerLabel->SetText(TextOf("ArenaLineUp_UnlockLevel", cell->layer + 1));
    timer->ShowAs("lampTips15");
    // When the time runs out the panel closes itself, as Enter does for a run already over.
    timer->StartCountDown(Deadline::At(run->allLayerDatas->endTime),
                          {this, &UIEliteTranscriptPanel::CloseClick});

    const LayerScore score = ScoreOf(cell->layer);
    part::ShowCount(spriteSlider_Val, score.score, score.needed);
    spriteSlider->SetValue(Ratio(score.score, score.needed), false);
    layerScoreDot->SetActive(score.Waits());
    layerScoreEffect->SetActive(score.Waits());
    rewardBtn->SetState(score.Waits());
    integralLab->SetText(Join(run->allScores ? run->allScores->scoreAll : 0));

    const auto& found = ItemsOf(run->allLayerDatas->surplusRewardList);
    for (const auto& counter : collectReward) {
      // Stays 0 if no held reward matches both kind and id, and the counter then turns grey.
      int32_t count = 0;
      for (const auto& held : found) {
        if (held->rewardKind == counter->itemType && held->rewardId == counter->itemId)
          count = held->rewardCount;
      }
      counter->SetInfo(count);
    }
    // The same test decides in OnClickCollectBtn, so the button looks ready just when a tap would
    // claim the prize.
    const bool has_all = Run::IsCanCollectReward(found);
    collectDot->SetActive(has_all);
    collectEffect->SetActive(has_all);
    collectBtn->SetState(has_all);
  }

  Field<Node> contents{"contents"}, standing{"standing"};
  Field<UIArrival> groupBtnFrame{"groupBtnFrame"};
  Field<UIParticleEffect> groupBtnOpenEffect{"groupBtnOpenEffect"},
      groupBtnCloseEffect{"groupBtnCloseEffect"};
  Field<Node> layerScoreDot{"layerScoreDot"}, collectDot{"collectDot"};
  Field<Node> layerScoreEffect{"layerScoreEffect"}, collectEffect{"collectEffect"};
  Field<UIEliteTranscriptLevelMap> levelMap{"levelMap"};
  Field<CloudWipe> clouds{"clouds"};
  Field<UIParticleEffect> chahuEffect{"chahuEffect"};
  Field<UILabel> exitLabel{"exitLabel"}, layerLabel{"layerLabel"}, integralLab{"integralLab"};
  Field<UILabel> spriteSlider_Val{"layerPoints"};
  Field<UIProgressBar> spriteSlider{"spriteSlider"};
  Field<UICountDownTimer> timer{"timer"};
  Field<UIButton3> rewardBtn{"rewardBtn"}, collectBtn{"collectBtn"};
  Field<std::vector<Ref<EliteTranscriptRewardCtrl>>> collectReward{"collectReward"};
  Shared<RoutineRun> going_;  // the map takes no taps until it is done
  // Kept apart from going_, so that a new move does not stop a gift or a redraw in waiting, and
  // these do not make the map busy.
  Shared<RoutineRun> bringing_, following_;
  bool cells_wait_ = false;  // to change before the player's eyes, once the marker is there
};

const ComponentClass<EliteTranscriptRewardCtrl, &EliteTranscriptRewardCtrl::OnClick> kCounterClass;
const PanelClass<UIEliteTranscriptPanel, &UIEliteTranscriptPanel::OnClickEndPoint,
                 &UIEliteTranscriptPanel::OnClickCollectBtn, &UIEliteTranscriptPanel::OnClickRewardBtn,
                 &UIEliteTranscriptPanel::OnClickGroupBtn, &UIEliteTranscriptPanel::OnClickShopShowBtn,
                 &UIEliteTranscriptPanel::OnClickRewardShowListBtn>
    kMapPanel(panels::UIEliteTranscriptPanel);
// Needs no step beforehand, as OnOpen starts Enter, which asks for the run itself.
const PanelSample kMapSample(panels::UIEliteTranscriptPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::labyrinth
