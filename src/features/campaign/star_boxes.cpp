/*
 * Shows the star bar with its boxes, and the panel that opens from a box to claim it or to start
 * its challenge. A claim closes the panel at once; when it succeeds, the callback looks up the bar
 * on the map panel and bursts the box, holding a RewardsHeld meanwhile. For newly won stars,
 * SetAwardBoxData must first supply the new totals, then PrepareGain sets the display back and
 * starts the count-up. Until EndGain, further data for the same level or chapter is stored but not
 * drawn.
 */
#include "features/campaign/star_boxes.h"

#include "data/role/city_dots.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "engine/scene/palette.h"
#include "features/campaign/level_panel.h"
#include "features/campaign/stage_actions.h"
#include "framework/anim/anim_center.h"
#include "framework/anim/capped_time.h"
#include "framework/anim/entrance.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbStarAwardUIpanel.h"
#include "protocol/war.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"

namespace game::campaign {
namespace {

constexpr float kFirstStarCount = 1.4f, kNextStarCount = 0.3f;

// Shows what one box holds, and claims it. Some boxes must be won in a fight, the challenge.
class FbStarAwardUIpanel : public PanelOf<panels::FbStarAwardUIpanel> {
 public:
  // The store knows the needed stars and the state, also when they change.
  void OnOpen(int32_t, int32_t level_or_chapter, int32_t award, EmAwardState, int32_t,
              bool of_normal_level) override {
    // Stored before Watch, since UpdateAward reads all three through Boxes and ChallengeOf.
    id_ = level_or_chapter;
    number_ = award;
    of_normal_level_ = of_normal_level;
    Watch(EmDataType::BATTLE_FIELD_LEVEL_INFO, &FbStarAwardUIpanel::UpdateAward);
  }

  void OnBtnGetStarAwardClicked() {
    const StarBoxes boxes = Boxes();
    if (const int32_t wave = ChallengeOf(boxes)) {
      WarCGMessage::CG_War_Start(kByFight, wave, 1);
    } else {
      // The callback gets its own copy of the number and does not touch the panel, which is closed
      // below without waiting for the answer. The shared RewardsHeld lives at least as long as the
      // callback or the burst keeps it.
      Claim(boxes.difficulty, [number = number_,
                               held = std::make_shared<RewardsHeld>()](const RequestEnd& end) {
        // After a failed request, or with the map panel gone, there is no box to burst and the
        // callback does nothing.
        const auto detail = end == RequestEnd::Done ? ScreenSlot<MapDetailPanel>::Get() : nullptr;
        if (detail)
          detail->node().GetComponentInChildren<FbStarAwardsCtrl>(Inactive::Include)->BurstOpen(number, held);
      });
    }
    ClosePanel();
  }

 private:
  StarBoxes Boxes() const {
    return StarBoxes::Of(of_normal_level_ ? EmFbDifficulty::Normal : MapPosition::Current().curDifficulty,
                         id_);
  }
  // 0 stands for an ordinary box. Only boxes of a normal level are asked for a challenge wave, so
  // those of other difficulties are claimed directly.
  int32_t ChallengeOf(const StarBoxes& boxes) const {
    return of_normal_level_ ? boxes.ChallengeWave(number_) : 0;
  }

  void Claim(EmFbDifficulty difficulty, const RequestEnded& ended) const {
    switch (difficulty) {
      case EmFbDifficulty::Normal: return WarCGMessage::CG_War_getReward(id_, number_, true, ended);
      case EmFbDifficulty::Elite: return WarCGMessage::CG_EliteWar_getReward(id_, number_, true, ended);
      case EmFbDifficulty::Nightmare: return WarCGMessage::CG_HardWave_getReward(id_, number_, true, ended);
    }
  }

  void UpdateAward() {
    // By state: for an ordinary box, and for one that is won in a fight.
    constexpr std::string_view kCaptions[][2] = {{"FB_Award_NotReach", "FBStarBox_Challenge"},
                                                 {"FB_Award_CanGet", "FBStarBox_Challenge"},
                                                 {"FB_Award_AlreadyGet", "FBStarBox_Finished"},
                                                 {"FB_Award_NotReach", "FBStarBox_Challenge"}};
    // Read afresh on each update, so that stars and state come from the store and not from the
    // values the panel was opened with.
    const StarBoxes boxes = Boxes();
    const EmAwardState state = boxes.StateOf(number_);
    const bool challenge = ChallengeOf(boxes) != 0, ready = state == EmAwardState::CAN_GET;
    const int32_t needed = boxes[number_].needed;
    button->SetIsEnabled(ready);
    // The state's number picks the row and the bool the column, so the table has to follow the
    // order of EmAwardState.
    buttonText->SetText(TextOf(kCaptions[static_cast<int>(state)][challenge]));
    // Capped at the goal: 12 stars for a box that needs 10 show as 10 of 10.
    part::ShowCount(progress, std::min(boxes.stars, needed), needed);
    const bool may_challenge = challenge && state != EmAwardState::ALREADY_GET;
    // With 7 stars of 10 the tip names the 3 still missing. For an ordinary or an already taken
    // box the text is computed but left blank below.
    const std::string tip =
        ready ? TextOf("FBStarBox_CanChallengeTip") : TextOf("FBStarBox_NotOpenTip", needed - boxes.stars);
    tipText->SetText(may_challenge ? tip : "");
    tipText->SetColor(ready ? palette::kGain : palette::kLack);
    awardGrid->ShowAwards(Rewards::Parse(boxes[number_].rewards, '|').ToRewardData());
  }

  Field<UIButton3> button{"button"};
  Field<UILabel> buttonText{"buttonText"};
  Field<UILabel> progress{"progress"};
  Field<UILabel> tipText{"tipText"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  int32_t id_ = 0, number_ = 1;
  bool of_normal_level_ = false;
};

const ComponentClass<FbStarAwardBox, &FbStarAwardBox::OnBtnOpenClicked> kStarBoxClass;
const ComponentClass<FbStarAwardsCtrl> kStarBarClass;
const PanelClass<FbStarAwardUIpanel, &FbStarAwardUIpanel::OnBtnGetStarAwardClicked> kStarBoxPanel(
    panels::FbStarAwardUIpanel);
// The arguments follow the order of OnOpen: 10 stars needed, level 101, box 2, its state, the
// number again, and true for a normal level.
const PanelSample kStarBoxSample(panels::FbStarAwardUIpanel,
                                 {.player = "member",
                                  .before = [] { WarCGMessage::CG_War_Info(101); },
                                  .args = [] { return Args{10, 101, 2, EmAwardState::CAN_GET, 2, true}; }});

}  // namespace

void FbStarAwardBox::Show(const StarBoxes& boxes, int32_t number) {
  // Kept for the click, which takes its arguments from here.
  boxes_ = boxes;
  number_ = number;
  // A box that needs no stars does not exist for this level or chapter and is hidden.
  node().SetActive(boxes[number].needed > 0);
  part::Write(lblStarNumber, {boxes[number].needed});
  SetBoxPicAwardState(boxes.StateOf(number));
}

void FbStarAwardBox::SetBoxPicAwardState(EmAwardState value) {
  const bool taken = value == EmAwardState::ALREADY_GET, ready = value == EmAwardState::CAN_GET;
  // A box that is ready but not taken still shows the closed picture, with the ready effect added.
  objNotOpen->node().SetActive(!taken);
  objAlreadyOpen->SetActive(taken);
  effectReady->SetActive(ready);
  redPoint->SetActive(ready && IsMainUIPanelRedPointActive_Instance());
}

void FbStarAwardBox::PlayOpenEffect() {
  effectOpen->SetActive(true);
  effectOpen->GetComponent<UIEntrance>()->Play();
}

// The pointer is taken by value, because the routine goes on after its caller has returned and a
// reference could dangle.
Routine FbStarAwardBox::Burst(std::shared_ptr<RewardsHeld> held) {
  constexpr double kBurst = 0.7;
  PlayOpenEffect();
  co_await RealSeconds(kBurst);
  // Gives up this routine's share once the burst has had its 0.7 seconds. RewardsHeld ends only
  // when the claim callback's share is gone too.
  held.reset();
}

void FbStarAwardBox::OnBtnOpenClicked() {
  Open(panels::FbStarAwardUIpanel, boxes_[number_].needed, boxes_.levelOrChapterID, number_,
       boxes_.StateOf(number_), number_, boxes_.difficulty == EmFbDifficulty::Normal);
}

void FbStarAwardsCtrl::SetAwardBoxData(const StarBoxes& boxes, int32_t maxStars) {
  // Compared before boxes_ is overwritten. A gain belongs to one level or chapter, so moving to
  // another ends it and lets the bar be drawn.
  if (boxes.levelOrChapterID != boxes_.levelOrChapterID) gaining_ = false;
  boxes_ = boxes;
  max_stars_ = maxStars;
  // Drawing now would jump to the final stars and spoil the running animation.
  if (gaining_) return;
  // A CountUp still under way would write older numbers over the label.
  StopRoutines();
  ShowCount(boxes.stars);
  progressSlider->SetValue(boxes.Progress(boxes.stars));
  const float width = progressSlider->node().GetComponent<UIWidget>()->Width();
  for (int32_t number = 1; const auto& box : awardBoxItems) {
    box->Show(boxes, number);
    // Turns the reach along the bar into an offset from its centre: 0.75 on a bar 400 wide gives
    // (0.75 - 0.5) * 400 = 100. The number moves on to the next box only after its use here.
    box->node().SetPosition({(progressSlider->ReachAt(boxes.Progress(boxes[number++].needed)) - 0.5f) * width,
                             box->node().Position().y, 0});
  }
}

void FbStarAwardsCtrl::ShowCount(int32_t stars) {
  part::ShowCount(curTotalStarNumLabel, stars, max_stars_);
  // The test for more than 0 keeps the effect off when the maximum is 0 as well.
  starProgFullEffect->SetActive(stars > 0 && stars >= max_stars_);
}

void FbStarAwardsCtrl::PrepareGain(results::FbGetMoreStarAnimation& animation, int32_t starsBefore) {
  results::FbGetMoreStarAnimation::Box steps;
  // 0 means that the gain reached no box, and the animation gets empty steps. Otherwise the box is
  // shown as not ready again until the animation calls opened.
  if (const int32_t number = boxes_.FirstReachedSince(starsBefore)) {
    const Ref<FbStarAwardBox> box = awardBoxItems.at(number - 1);
    box->SetBoxPicAwardState(EmAwardState::CAN_NOT_GET);
    steps = {.open = [box] { box->PlayOpenEffect(); },
             .opened = [box] { box->SetBoxPicAwardState(EmAwardState::CAN_GET); }};
  }
  animation.PrepairePlayB(*progressSlider, boxes_.Progress(starsBefore), boxes_.Progress(boxes_.stars),
                          steps);
  // From here on SetAwardBoxData leaves the bar and the boxes to the animation.
  gaining_ = true;
  StartRoutine(CountUp(starsBefore));
}

// Only lifts the block; nothing is redrawn until the next SetAwardBoxData.
void FbStarAwardsCtrl::EndGain() { gaining_ = false; }

// From 4 to 7 stars it shows 4, waits 1.4 seconds, then shows 5, 6 and 7 with 0.3 seconds between
// them. The goal is read on each turn, so data stored during the gain still counts.
Routine FbStarAwardsCtrl::CountUp(int32_t from) {
  ShowCount(from);
  co_await CappedSeconds(kFirstStarCount);
  for (int32_t stars = from + 1; stars <= boxes_.stars; ++stars) {
    ShowCount(stars);
    UIAnimCenter::StartAnim(Id(), &curTotalStarNumLabel->node(), {1, 1, 1}, {1, 1, 1},
                            CurveMethod::Scale_Bounce, UIAnimCenter::DEFAULT_ANIM_TIME);
    co_await CappedSeconds(kNextStarCount);
  }
}

void FbStarAwardsCtrl::BurstOpen(int32_t number, std::shared_ptr<RewardsHeld> held) {
  awardBoxItems.at(number - 1)->BurstOpen(std::move(held));
}

}  // namespace game::campaign
