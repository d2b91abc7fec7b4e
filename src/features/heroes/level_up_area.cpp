/*
 * Runs the level-up controls of a hero: shows the price of the next level, the advance or the cap,
 * and turns taps, a held button and the beginners' guide into requests. OnUpdate drives it,
 * sending nothing while a request is unanswered and serving waiting taps before repeats. The
 * click, the repeat and the reply share under_way_, while StopRepeating drops the waiting taps,
 * the next repeat and the guided goal together. An advance takes another road, through a preview
 * from the server to a panel of its own.
 */
#include "core/numbers.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_uses.h"
#include "data/items/item_tips.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "enums/guide.h"
#include "features/heroes/attribute_page.h"
#include "framework/pointer_callbacks.h"
#include "panels/AverageLevelPanel.h"
#include "panels/HeroCompoundPanel.h"
#include "panels/HeroEvolutionPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/guide.h"
#include "tables/rows/heroes.h"

namespace game::heroes {
namespace {

const ComponentClass<LevelUpArea, &LevelUpArea::OnClickUpLevelBtn, &LevelUpArea::OnAdvanceBtnClicked,
                     &LevelUpArea::OnUpStarBtnClicked>
    kLevelUpAreaClass;

// A button pressed at 10.0 on the clock repeats first at 11.0 and then at 11.2 at the earliest,
// later if the reply is still awaited.
constexpr double kHoldBeforeRepeat = 1.0, kRepeatGap = 0.2;
constexpr int32_t kLevelUpMountPoint = 10028;
constexpr int32_t kGuideWithoutRepeat = 340;  // a group of the guide

// The constant must split into exactly a group and a step: "12|3" matches step 3 of group 12.
// Group 0 means that no guide is running.
bool IsLevelUpGuideStep() {
  const std::vector<int32_t> trigger = MUtils::SplitToIntList(Constants().beginnersGuideTrigger1, "|");
  const GuidePosition guide = GuidePort::Get().Position();
  return guide.groupID != 0 && trigger == std::vector{guide.groupID, guide.step};
}

// Takes the hero by value, so the routine holds its own share while it waits for the answer.
Routine OfferAverageLevels(Shared<HeroData> hero) {
  const auto asking = Ask({.text = TextOf("averageLevel_CheckTips"),
                           .okText = TextOf("averageLevel_Check"),
                           .cancelText = TextOf("FB_SD_Cancel")});
  const bool agreed = co_await asking;
  if (agreed) Open(panels::AverageLevelPanel, true, hero);
}

}  // namespace

void LevelUpArea::OnWake() {
  UIMouseEvent::On<UIMouseClick>(lvupBtnObj->node()).MouseEventUpDown = {this,
                                                                         &LevelUpArea::OnPressUpLevelBtn};
}

void LevelUpArea::SetData(const Shared<HeroData>& hero) {
  // Compares the pointers, not the keys. A refresh with the same object lets a run go on; any
  // other object ends it, so that taps meant for one hero are not spent on the next.
  if (std::exchange(hero_, hero) != hero) StopRepeating();
  const LevelStep step = NextLevelStep(*hero);
  lvupObj->SetActive(step.kind != LevelStep::kAtCap);
  maxLvObj->SetActive(step.kind == LevelStep::kAtCap);
  if (step.kind == LevelStep::kAtCap) return ShowCap();

  const bool advance = step.kind == LevelStep::kAdvance, own = !hero->IsTrial();
  lvupBtnObj->node().SetActive(!advance);
  specialLvupBtnObj->node().SetActive(advance);
  lvupBtnObj->SetIsEnabled(own);
  specialLvupBtnObj->SetIsEnabled(own);
  advanceBtnRPObj->SetActive(advance && HeroDots::DotsOf(hero).level);
  // Without a row the costs last shown are left standing.
  if (step.row) ShowCosts(*step.row);
}

// Needs at least two costs. With three, each field shows its own; with two, costs[1] is also the
// last one, so the second item is hidden and the money field shows it.
void LevelUpArea::ShowCosts(const heroExpTemplateVO& row) {
  const std::vector<Amount> costs = HeroGrowth::CostsOf(row);
  lvSpendItem->Show(costs.front());
  lvSpendItem2->node().SetActive(costs.size() > 2);
  lvSpendItem2->Show(costs[1]);
  lvSpendMoney->Show(costs.back());
}

// A lent level takes precedence in the text, even for a hero who can gain a star; the button goes
// by its own rule.
void LevelUpArea::ShowCap() {
  const bool can_star = hero_->heroTmpl->canStar == 1;
  maxLvUpStarBtn->SetIsEnabled(can_star && !hero_->IsTrial());
  const bool lent = HasLentLevel(hero_->Key());  // maybe beyond the cap
  maxLvUpStarDes->SetText(TextOf(lent       ? "crystalTips18"
                                 : can_star ? "HeroInfoPanel_canUpStar"
                                            : "HeroInfoPanel_canNotUpStar"));
  maxLvRedpoint->SetActive(HeroGrowth::CouldUpStar(hero_));
}

// Leaves under_way_ alone: a request already sent is still answered, and until then no other may
// go out.
void LevelUpArea::StopRepeating() {
  taps_ahead_ = 0;
  next_repeat_.reset();
  guided_to_ = 0;
}

// With no tap waiting and no repeat due, OnUpdate returns before it would dereference the null
// hero.
void LevelUpArea::Reset() {
  StopRepeating();
  hero_ = nullptr;
}

void LevelUpArea::OnClickUpLevelBtn() {
  // Letting go after a hold also counts as a click. The repeated_ mark, used up here, keeps that
  // click from buying one more level. During a guided run taps are ignored.
  if (RefusesTrial(*hero_) || std::exchange(repeated_, false) || guided_to_ > 0) return;
  if (under_way_) {
    ++taps_ahead_;
  } else if (!StartGuidedRun()) {
    SendLevelUp();
  }
}

void LevelUpArea::OnPressUpLevelBtn(Node&, bool pressed) {
  if (guided_to_ > 0 || !hero_) return;
  // Press and release both cancel the pending repeat, so letting go ends the run; a press then
  // sets a new one. A guided run returns above and so outlasts the release.
  next_repeat_.reset();
  if (!pressed || hero_->IsTrial()) return;
  repeated_ = false;
  next_repeat_ = world().Clock().real_time + kHoldBeforeRepeat;
}

bool LevelUpArea::StartGuidedRun() {
  if (!IsLevelUpGuideStep()) return false;
  guided_to_ = Constants().beginnersGuideTrigger2;
  // Due at once, so the next OnUpdate makes the first repeat without the button being held. The
  // run lasts until the goal, an advance or a refusal.
  next_repeat_ = world().Clock().real_time;
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::MountPointClicked, kLevelUpMountPoint);
  return true;
}

void LevelUpArea::OnUpdate() {
  if (under_way_) return;
  if (taps_ahead_ > 0) {
    const int32_t after_this = taps_ahead_ - 1;
    // With three taps waiting, a request sent leaves two. A refusal drops all three, or the same
    // toast would come up once for each.
    taps_ahead_ = SendLevelUp() ? after_this : 0;
    return;
  }
  if (!next_repeat_ || world().Clock().real_time < *next_repeat_) return;
  if (guided_to_ == 0) {
    repeated_ = true;
    // A hold that reaches the guide's step becomes a guided run, whose first request waits for the
    // next update.
    if (StartGuidedRun()) return;
  }
  if (GuidePort::Get().Position().groupID != kGuideWithoutRepeat) Repeat();
}

void LevelUpArea::Repeat() {
  // Set before anything below can call StopRepeating; set afterwards, it would bring a stopped run
  // back to life.
  next_repeat_ = world().Clock().real_time + kRepeatGap;
  // With a goal of 20, a hero at level 20 ends the run here. The advance is then tried, and
  // OnAdvanceBtnClicked does nothing if none is due at that level.
  const bool arrived = guided_to_ > 0 && hero_->heroServerData->lv >= guided_to_;
  if (arrived || NextLevelStep(*hero_).kind == LevelStep::kAdvance) return AdvanceForPlayer();
  if (!SendLevelUp()) StopRepeating();
}

void LevelUpArea::AdvanceForPlayer() {
  StopRepeating();
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::MountPointClicked, kLevelUpMountPoint);
  OnAdvanceBtnClicked();
}

// True means that the request went out, not that the level rose. The checks stop at the first
// refusal, so the player is given one reason at a time, and the row is used just after the step is
// known to be a plain one.
bool LevelUpArea::SendLevelUp() {
  const LevelStep step = NextLevelStep(*hero_);
  if (step.kind == LevelStep::kNoRow) Toast("HeroSystem_None_heroExpTemplateVO");
  if (under_way_ || step.kind != LevelStep::kPlain || RefusesLentLevel() || !CanPayLevel(*step.row) ||
      !PassesAverageLevel())
    return false;
  under_way_ = true;
  constexpr bool kBlocksTouches = false;  // further taps count
  HeronewCGMessage::CG_LevelUp_HeroInfo(hero_->Key(), /*isAutomatic=*/0, kBlocksTouches,
                                        [area = Ref<LevelUpArea>(this)](RequestEnd end) {
                                          // The area may be gone when the reply comes. A failed
                                          // request ends the run along with the waiting taps;
                                          // after a good one OnUpdate goes on by itself.
                                          if (!area) return;
                                          area->under_way_ = false;
                                          if (end != RequestEnd::Done) area->StopRepeating();
                                        });
  return true;
}

// During the guide a lack of the first cost gets a toast, and a lack of any other refuses without
// a word.
bool LevelUpArea::CanPayLevel(const heroExpTemplateVO& row) const {
  const std::vector<Amount> costs = HeroGrowth::CostsOf(row);
  if (BeginnersGuideLogic::IsBeginnersGuideFinished() || BeginnersGuideLogic::IsPlayerFree())
    return CheckCosts(costs);
  // The guide must not be left for the screen of an item's sources.
  if (!Cost(costs.front()).Enough()) Toast("HeroSystem_InsufficientExp");
  return Enough(costs);
}

// False means that the question was put, not that it was answered. Agreeing opens the other panel
// and does not send the level-up again.
bool LevelUpArea::PassesAverageLevel() {
  if (HeroOrder::HeroIsUpgrade(hero_->heroServerData->lv)) return true;
  StartRoutine(OfferAverageLevels(hero_));
  return false;
}

bool LevelUpArea::RefusesLentLevel() const {
  const bool lent = HasLentLevel(hero_->Key());
  if (lent) Toast("crystalTips18");
  return lent;
}

void LevelUpArea::OnAdvanceBtnClicked() {
  if (RefusesTrial(*hero_) || RefusesLentLevel()) return;
  const LevelStep step = NextLevelStep(*hero_);
  // The kind is tested first, since the row is dereferenced right after it.
  if (step.kind == LevelStep::kAdvance && CheckCosts(HeroGrowth::CostsOf(*step.row)) && PassesAverageLevel())
    StartRoutine(PreviewAdvance(hero_, step.row));
}

Routine LevelUpArea::PreviewAdvance(Shared<HeroData> hero, Ptr<const heroExpTemplateVO> row) {
  constexpr int32_t kOfAdvance = 1;
  const auto asking =
      Send<GC_Preview_HeroDetail_Msg>(HeronewCGMessage::CG_Preview_HeroDetail, kOfAdvance, hero->Key());
  const auto preview = co_await asking;
  // The player may have moved to another hero, or Reset may have cleared it, while the preview was
  // on its way; such a reply opens nothing.
  if (preview && preview->showHeroDetailedList && hero == hero_)
    Open(panels::HeroEvolutionPanel, hero, preview->showHeroDetailedList, row->lv);
}

// From the star set in the constants upwards the owner's star-up callback is used; below it the
// player is asked whether to go to the compound panel.
void LevelUpArea::OnUpStarBtnClicked() {
  hero_->heroTmpl->star >= Constants().upStar_SheetOutLook_Start ? onStarUp()
                                                                 : void(StartRoutine(AskToCompound()));
}

Routine LevelUpArea::AskToCompound() {
  const auto asking = Ask(TextOf("HeroInfoPanel_JumpToCompound"));
  const bool agreed = co_await asking;
  if (agreed) Open(panels::HeroCompoundPanel, 0, hero_->Key());
}

}  // namespace game::heroes
