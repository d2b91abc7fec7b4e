/*
 * Shows one of three things over a fight or the city: the ground that comes next, the outcome of a
 * ground, or a new dan. OnOpen picks the parts to show, and for grounds starts a routine that
 * waits and goes on by itself. After an outcome the routine moves to the next ground, leaves a
 * report, or settles the match. Settling shows the score and then fills the bar of the dan with
 * the points won. The match is read from the arena's shared state, not handed over.
 */
#include "data/lists.h"
#include "data/pvp/fight.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "features/cross_arena/arena_rules.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossArenaBattlePopupPanel.h"
#include "protocol/pvp.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::cross_arena {
namespace {

using Arena = CrossArenaDataCenter;

std::string_view RibbonOf(bool won) { return won ? "ui/ribbon" : "ui/ribbon_plum"; }

// Over the fights of a match: which ground follows, how it went, and at last what the match has changed. In
// the city it tells of a new dan, which is a rank.
class UICrossArenaBattlePopupPanel : public PanelOf<panels::CrossArenaBattlePopupPanel> {
 public:
  // Callers pass these as plain numbers, and the arena's main panel holds its own copy of kNewDan,
  // so the order must not change.
  enum Occasion : int32_t { kGround, kResult, kNewDan };

  void OnOpen(int32_t occasion, int32_t ground) override {
    // The panel can be opened again while a routine of the former occasion still waits. Left
    // running, it would hide the new banner or go on a second time.
    StopRoutines();
    banner_->node().SetActive(occasion != kNewDan);
    settlement_->SetActive(false);
    new_dan_->SetActive(occasion == kNewDan);
    if (occasion == kNewDan) return ShowNewDan();
    if (occasion == kGround) {
      // No outcome is known yet, so the announcement borrows the winner's ribbon.
      banner_->SetSprite(RibbonOf(true));
      round_->SetText(TextOf("crossArena39", Arena::State().curGroundIndex + 1));
      StartRoutine(Announce());
    } else {
      // A ground without an entry counts as lost.
      const auto fight = EntryAt(Arena::State().pvpBattleDatas, ground);
      const bool won = fight && fight->iswin == 1;
      // The last ground decides the match. After a skip the stage still shows an earlier one, which may have
      // gone the other way, so the banner tells the score.
      const auto grounds = static_cast<int32_t>(Arena::State().pvpBattleDatas.size());
      // The index starts at 0, so with three grounds it is ground 2 that decides. A report never
      // counts as deciding, and shows the text of a single ground throughout.
      const bool decides = !CurrentFight().IsReport() && ground + 1 == grounds;
      const int32_t wins = Arena::ResultNow().grounds_won;
      round_->SetText(
          decides ? TextOf(won ? "CrossArena_MatchWonBy" : "CrossArena_MatchLostBy", wins, grounds - wins)
                  : TextOf(won ? "CrossArena_GroundWon" : "CrossArena_GroundLost"));
      banner_->SetSprite(RibbonOf(won));
      if (won) applause_->Play();
      StartRoutine(GoOn());
    }
  }

  // The banner goes by itself, and leads to the next fight.
  void CloseClick() override {
    // While the banner is up, a tap does nothing, as closing would cut off the routine that leads
    // on. The settlement and the new dan stand without a banner and can be tapped away.
    if (!banner_->node().IsActive()) ClosePanel();
  }
  void OnClickBackBtn() { LeaveFight(); }

 private:
  // In game time, so that a faster fight waits less and a paused one waits.
  Routine Announce() {
    co_await Seconds(1.5);
    banner_->node().SetActive(false);
  }
  Routine GoOn() {
    co_await Seconds(3);
    // True means that another ground follows, and this routine is done. Otherwise the match is
    // over: a report has nothing to settle and is left, while a real match shows its settlement.
    if (Arena::SwitchGround()) co_return;
    if (CurrentFight().IsReport()) {
      LeaveFight();
    } else {
      Settle();
    }
  }

  void Settle() {
    banner_->node().SetActive(false);
    settlement_->SetActive(true);
    const CrossArenaState& match = Arena::State();
    const auto [won, wins] = Arena::ResultNow();
    AudioMgr::PlayOutcome(won);
    title_->SetText(TextOf(won ? "CrossArena_MatchWon" : "CrossArena_MatchLost"));
    verdict_->SetSprite(RibbonOf(won));
    // With three grounds and two wins the text gets 2 and 1.
    score_->SetText(TextOf("crossArena30", wins, static_cast<int32_t>(match.pvpBattleDatas.size()) - wins));
    const int32_t change = match.scoreChangeValue;
    // The sign is dropped, as the text already differs for a win and a loss: -12 gives 12.
    change_->SetText(TextOf(won ? "crossArena31" : "crossArena92", std::abs(change)));
    // The outcome above needs no season, but the dan and its bar do.
    if (!match.crossArenaMainPanelData) return;
    // The season's points are taken as those from before the match, and Standing adds the change
    // itself.
    const Standing standing = Standing::After(match.crossArenaMainPanelData->point, change);
    ShowDan(*dan_, standing.dan);
    ShowDan(*next_, standing.next);
    StartRoutine(Fill(standing));
  }
  Routine Fill(Standing standing) {
    constexpr float kFillTime = 0.5f;
    // Only a gain moves the bar. From 20 to 45 the gain is 25, and halfway the bar stands at 32,
    // as 12.5 is cut to 12. From 45 to 20 the gain is 0 and the bar stands at 20 from the start.
    const int32_t gain = std::max(standing.to - standing.from, 0), from = standing.to - gain;
    Routine filling = Over(kFillTime, [=, this](float done) {
      const int32_t points = from + static_cast<int32_t>(static_cast<float>(gain) * done);
      // In the highest dan `full` is 0, so no ratio is taken: the bar is simply full, and the
      // caption gives the points alone.
      progress_->SetValue(standing.next ? Ratio(points, standing.full) : 1, false);
      if (standing.next) {
        part::ShowCount(points_, points, standing.full);
      } else {
        part::Write(points_, {points});
      }
    });
    co_await std::move(filling);
  }

  void ShowNewDan() {
    AudioMgr::PlaySound(AudioMgr::AUDIOID_ARENA_RUNKUP);
    // Before the season is known the dan is null, which hides the badge.
    const auto season = Arena::State().crossArenaMainPanelData;
    const auto dan = season ? Arena::GetDanInfoById(season->sectionId) : nullptr;
    ShowDan(*own_, dan);
    own_name_->SetText(TextOf("CrossArena_NewDan", NameOf(dan)));
  }

  Field<Node> settlement_{"settlement"}, new_dan_{"newDan"};
  Field<UILabel> round_{"round"}, title_{"outcome"}, score_{"score"}, change_{"change"}, points_{"caption"},
      own_name_{"danName"};
  Field<UISprite> banner_{"banner"}, verdict_{"verdict"};
  Field<UITextureCtrl> dan_{"danNow"}, next_{"danNext"}, own_{"ownDan"};
  Field<UIProgressBar> progress_{"progress"};
  Field<UIParticleEffect> applause_{"applause"};
};

const PanelClass<UICrossArenaBattlePopupPanel, &UICrossArenaBattlePopupPanel::OnClickBackBtn> kPopup(
    panels::CrossArenaBattlePopupPanel);
const PanelSample kPopupSample(panels::CrossArenaBattlePopupPanel,
                               {.player = "veteran",
                                .before = [] { CrossArenaCGMessage::CG_Show_CrossArena(0, 0); },
                                .args = [] { return Args{int32_t{UICrossArenaBattlePopupPanel::kNewDan}}; }});

}  // namespace
}  // namespace game::cross_arena
