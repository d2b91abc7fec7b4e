/*
 * Shows the trials of a nightmare wave as cards that fold out, and leads from a card into the
 * fight. A click on a card's button runs through PayAndEnterTrial, which settles the price,
 * EnterTrial, which judges the team, and StartTrial, which sends the start. The panel hands the
 * wave to its list, and each card takes its own step from it by index. Opened with a step's id,
 * the panel unfolds that card; with an id below 1 it plays the unlock effects that are still due.
 */
#include "core/numbers.h"
#include "data/activities/unlocked_gifts.h"
#include "data/campaign/nightmare_copy.h"
#include "data/formation/common_formation.h"
#include "data/items/cost.h"
#include "data/items/rewards.h"
#include "data/pvp/fight.h"
#include "data_types/UpdateNightmareChallengeTimes.h"
#include "engine/scene/palette.h"
#include "engine/ui/play_sound.h"
#include "features/campaign/level_panel.h"
#include "features/campaign/trial_bar.h"
#include "features/formation/public/formation.h"
#include "features/guide/public/mount_point.h"
#include "framework/anim/entrance.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HardBattleFieldChooseDifficultDebuffTipPanel.h"
#include "panels/HardBattleFieldChooseDifficultyPanel.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/lists/collapsible_list.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/model.h"

namespace game::campaign {
namespace {

// In the nightmare copy each stage has several trials, its steps, each harder than the one before: curses
// weaken the player's team. They open by conditions and give their rewards once.
using TrialStep = NightmareWaveDifficultyData;

void OpenTrial(int32_t waveID, int32_t stepID) {
  Open(panels::HardBattleFieldChooseDifficultyPanel, NightmareCopy::GetNightmareWaveData(waveID), stepID);
}

void StartTrial(const TrialStep& step) {
  MapPosition::Current().NoteTrial(step.GetWaveID());
  WarCGMessage::CG_Relation_War_Start(NightmareCopy::kWarType, step.GetID(), /*num=*/1, step.GetDebuffID(),
                                      true, BeginFight(NightmareCopy::FightOfTrial(step.GetID())));
  DropWaitingGift();
}

// A team that keeps the step's rules fights at once, unless the player wants to change it.
void EnterTrial(const TrialStep& step, bool changeFormation) {
  constexpr auto kTeam = CommonFormation::BattleFormationTag;
  const bool allowed = NightmareCopy::JudgeFormationCanFight(step.GetID());
  // An empty team goes to the formation screen even when the rules would let it fight.
  if (allowed && !changeFormation && CommonFormation::GetFormationNum(kTeam) > 0) return StartTrial(step);
  // The callback runs after this function has returned, so it holds its own copy of the step and
  // not the caller's reference.
  formation::Open({.tag = std::string(kTeam),
                   .onSaved = [step] { StartTrial(step); },
                   .wave = step.GetWaveID(),
                   .trial = step.GetID()});
  // Comes after the formation screen is opened, to tell the player why the team has to be changed
  // there.
  if (!allowed) Toast("battleHellTips26");
}

// Takes the step by value, because the routine goes on after the player's answer, when the card
// may already show another step.
Routine PayAndEnterTrial(TrialStep step, bool changeFormation) {
  const std::vector<int32_t> price =
      MUtils::SplitToIntList(StaticDataCenter::GetConstVO()->hardBattleSpend, ",");
  // The price is a list of kind, id and count, in the order Cost takes them. It matters only when
  // no challenge is left; otherwise the question is skipped.
  if (NightmareCopy::State().nightmareCurChallengeTimes < 1 && price.size() >= 3) {
    if (step.IsPassed()) co_return Toast("Trial_NothingLeft");  // not worth the gems
    const Cost cost{price[0], price[1], price[2]};
    const auto asking = Ask(TextOf("hardBattle2"), cost);
    const bool agreed = co_await asking;
    // A refusal ends here without the cost being checked, and a failed check ends here too, so
    // EnterTrial is reached only after both.
    if (!agreed || !cost.Check()) co_return;
  }
  EnterTrial(step, changeFormation);
}

// What a trial waits for, with the way there.
class NightmareSelectDifficultyConditionItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto condition = Data<NightmareDifficultyUnlockData>();
    const bool met = condition->JudgeIsUnlockFight();
    titleLabel->SetText(condition->GetTip());
    titleLabel->SetColor(met ? palette::kGain : palette::kText);
    reachGo->SetActive(met);
    // The way is offered only for a condition that is still unmet and has a place to go to.
    gotoBtn->SetActive(!met && condition->IsShowGoTo());
  }

  void OnClickGoto() {
    // Copied, because the panel that holds this cell is closed before the condition is used.
    const NightmareDifficultyUnlockData condition = *Data<NightmareDifficultyUnlockData>();
    const auto map = UIFbLevelPanel::instance();
    // Tested before the panel is closed, so without a map the click changes nothing.
    if (!map) return;
    node().GetComponentInParent<UIPanelCtrlBase>()->ClosePanel();
    // The type decides how unlockWaveIDOrLevel is read: here it is the number of a normal wave,
    // below it is the id of a trial's step.
    if (condition.conditionType == NightmareUnlockConditionType::NormalWave)
      return map->TravelTo(/*nightmareCopy=*/false, condition.unlockWaveIDOrLevel);
    // The step's row gives the wave to travel to, and the callback handed to TravelTo opens the
    // trial's panel again at that step.
    if (const auto step =
            hardConfigureTemplateVODataCenter::GetTemplateVO(condition.unlockWaveIDOrLevel, true))
      map->TravelTo(/*nightmareCopy=*/true, step->waveID, [step] { OpenTrial(step->waveID, step->id); });
  }

 private:
  Field<UILabel> titleLabel{"titleLabel"};
  Field<Node> reachGo{"reachGo"};
  Field<Node> gotoBtn{"gotoBtn"};
};

// One of a trial's curses.
class NightmareSelectDifficultyDebuffItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    bgImageCtrl->SetImage(Data<NightmareDifficultyDebuffData>()->bgIconID);
    iconImageCtrl->SetImage(Data<NightmareDifficultyDebuffData>()->iconID);
    tipLabel->SetText(Data<NightmareDifficultyDebuffData>()->GetTip());
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    Open(panels::HardBattleFieldChooseDifficultDebuffTipPanel,
         Data<NightmareDifficultyDebuffData>()->GetTip(), node().WorldPosition());
  }

 private:
  Field<UIImageCtrl> bgImageCtrl{"bgImageCtrl"};
  Field<UIImageCtrl> iconImageCtrl{"iconImageCtrl"};
  Field<UILabel> tipLabel{"tipLabel"};
};

// One step's card; it folds out to its curses or conditions, its reward and its buttons.
class NightmareSelectDifficultyItem : public UIHorizontalCollapsibleListItemCtrlBase {
 public:
  // Fills the card for the step at itemIndex. The same cell may be given another step later, so
  // both branches of each choice are set, shown as well as hidden.
  void SetData(int itemIndex, const CellData& userData) override {
    wave_ = userData.As<NightmareWaveData>();
    // The index stays in range because OnOpen gives the list as many items as difficultyList has.
    step_ = &wave_->difficultyList.at(itemIndex);
    // Two separate questions: open decides whether the card may unfold and is drawn in colour,
    // fights whether it lists curses or conditions and whether its buttons work.
    const bool open = step_->JudgeCanClick(), fights = step_->JudgeCanFight();
    if (const auto look = step_->Appearance()) SetUI(*look, open);
    titleLabel->SetText(step_->GetTitle());
    isTasGo->SetActive(step_->IsPassed());
    // A step that has just opened keeps its lock until Unlock removes it, so that the effect has a
    // lock to replace.
    lockEffect->SetActive(!open || JudgeCanPlayUnlockEffect());
    unlockEffect->node().SetActive(false);
    debuffGo->SetActive(fights);
    conditionGo->SetActive(!fights);
    fights ? debuffGrid->SetInfoList(step_->debuffList, debuffItem)
           : conditionGrid->SetInfoList(step_->unlockList, conditionItem);
    // Bound only after the curses are in the grid, and only when the card shows them.
    if (fights) guide::BindUIObject(*debuffGrid, kGuidePoints);
    awardGrid->ShowAwards(
        Rewards(std::vector<Amount>(step_->firstPassAwardList.begin(), step_->firstPassAwardList.end()))
            .ToRewardData());
    awardTaken->SetActive(step_->IsPassed());
    changeFormationBtn->SetIsEnabled(fights);
    fightButton->SetIsEnabled(fights);
  }

  // True from the moment the step opens until Unlock has noted the effect as played.
  bool JudgeCanPlayUnlockEffect() const { return step_->JudgeCanClick() && !step_->WasUnlockEffectPlayed(); }
  int32_t GetID() const { return step_->GetID(); }

  void Unlock(bool withEffect) {
    if (!JudgeCanPlayUnlockEffect()) return;
    // Noted even without the effect: when the panel is opened for a certain step, the locks just
    // vanish and the effects are not made up for later.
    step_->UnlockEffectPlayed();
    lockEffect->SetActive(false);
    // The node has to be active before the effect plays on it.
    unlockEffect->node().SetActive(withEffect);
    if (withEffect) unlockEffect->Play();
  }

  // The card that is open makes way for this one.
  void OnTitleBarClicked() override {
    if (!step_->JudgeCanClick()) return Toast("battleHellNotOpen1");
    // Clicks while a card is folding are dropped, so that a second fold does not start in the
    // middle of the first.
    if (listCtrl->IsAnimating()) return;
    // A click on the open card only folds it.
    if (IsExpand()) return HideClick();
    const auto open = listCtrl.As<UIHorizontalCollapsibleListCtrl>()->GetExpandCtrl();
    // If another card is open, Unfold is passed along as the callback of its folding; otherwise it
    // runs at once.
    open ? open->HideClick({this, &NightmareSelectDifficultyItem::Unfold}) : Unfold();
  }

  void OnClickChangeFormation() { StartRoutine(PayAndEnterTrial(*step_, true)); }
  void OnClickFight() { StartRoutine(PayAndEnterTrial(*step_, false)); }

 private:
  static constexpr int32_t kGuidePoints[] = {2139003};  // the first curse

  void SetUI(const hardDifficultyTemplateVO& look, bool open) {
    // A skeleton value of 1 means an animated figure, and any other value a still picture. Only
    // one of the two nodes is active, and a reused card switches between them here.
    const bool animated = look.skeleton == 1;
    textureCtrl->node().SetActive(!animated);
    skeletonLayer->node().SetActive(animated);
    if (!animated) {
      textureCtrl->SetTexture(look.texture);
      // The picture turns gray directly and the function ends, as the skeleton's settings do not
      // matter for it.
      return textureCtrl->SetGray(!open);
    }
    skeletonLayer->skeletonName = std::string(look.textureId);
    skeletonLayer->skeletonOffset = Vec3(look.distanceLeft, look.distanceTop, 0);
    skeletonLayer->skeletonScale = Vec3(look.gain, look.gain, look.gain);
    // The figure is only at hand inside the callback, so it is turned gray there. The flag is
    // captured by value, since the callback may outlive this call.
    skeletonLayer->Play([open](SkeletonAnimation& figure) {
      if (const auto model = figure.node().GetComponent<UIModel>()) model->SetGray(!open);
    });
  }

  void Unfold() {
    ClickTitleBar();
    // Waits for the list's collapsingTime, so that the scrolling aims at the unfolded card and not
    // at its folded size.
    CallLater(&NightmareSelectDifficultyItem::ComeIntoView, listCtrl->collapsingTime);
  }
  void ComeIntoView() { listCtrl->ScrollIntoView(myIndex); }

  Field<UITextureCtrl> textureCtrl{"textureCtrl"};
  Field<SkeletonAnimationCtrl> skeletonLayer{"skeletonLayer"};
  Field<UILabel> titleLabel{"stepTitle"};
  Field<Node> isTasGo{"isTasGo"};
  Field<Node> lockEffect{"lockEffect"};
  Field<UIEntrance> unlockEffect{"unlockEffect"};
  Field<Node> debuffGo{"debuffGo"};
  Field<Node> conditionGo{"conditionGo"};
  Field<UISuperGrid> debuffGrid{"debuffGrid"};
  Field<Node> debuffItem{"debuffItem"};
  Field<UISuperGrid> conditionGrid{"conditionGrid"};
  Field<Node> conditionItem{"conditionItem"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<Node> awardTaken{"awardTaken"};
  Field<UIButton3> changeFormationBtn{"changeFormationBtn"};
  Field<UIButton3> fightButton{"fightButton"};
  Shared<NightmareWaveData> wave_;
  // Points into wave_->difficultyList, so it is valid only as long as wave_ holds that wave.
  // SetData sets the two together.
  Ptr<const TrialStep> step_;
};

// The difficulty steps of one nightmare wave.
class NightmareSelectDifficultyPanel : public PanelOf<panels::HardBattleFieldChooseDifficultyPanel> {
 public:
  void OnOpen(Shared<NightmareWaveData> wave, int32_t step) override {
    titleLabel->SetText(wave ? TextOf("battleHell1", wave->GetTitle()) : "");
    // Without a wave the title is empty and the list has no cards, so Reposition finds nothing to
    // do.
    horizontalCollapse->Set(wave ? static_cast<int>(wave->difficultyList.size()) : 0, CellData(wave));
    // Also the only caller of UpdateNightmareChallengeTimes, so the label gets its text through
    // it.
    Watch(EmDataType::UpdateNightmareChallengeTimes,
          &NightmareSelectDifficultyPanel::UpdateNightmareChallengeTimes);
    // An earlier opening may still be waiting in Reposition and would unfold its old step among
    // the new cards.
    StopRoutines();
    StartRoutine(Reposition(step));
  }

  void OnClickNightmareChallengeTimesTip() { ShowChallengeTimesTip(challengeTimesLab->node()); }

 private:
  void UpdateNightmareChallengeTimes() {
    challengeTimesLab->SetText(MUtils::FormatNumber(NightmareCopy::State().nightmareCurChallengeTimes));
  }

  // Goes through the cards once they have had half a second to appear. An id of 101011 unfolds the
  // card with that id and clears the other due locks silently. An id below 1 unfolds nothing, but
  // scrolls to each card with an effect due and plays it; with several, the last one is scrolled
  // to last.
  Routine Reposition(int32_t popItemId) {
    co_await RealSeconds(0.5);
    for (int index = 0; index < horizontalCollapse->usingItemCount(); ++index) {
      const auto card = horizontalCollapse->itemList[index].As<NightmareSelectDifficultyItem>();
      // Has to be asked before Unlock, which makes the answer false.
      if (popItemId < 1 && card->JudgeCanPlayUnlockEffect()) horizontalCollapse->ScrollIntoView(index);
      card->Unlock(popItemId < 1);
      // Handled like a click, so a step that is not open yet gives its toast and stays folded. A
      // card that is already open is left out, because a click would fold it.
      if (card->GetID() == popItemId && !card->IsExpand()) card->OnTitleBarClicked();
    }
  }

  Field<UIHorizontalCollapsibleListCtrl> horizontalCollapse{"horizontalCollapse"};
  Field<UILabel> titleLabel{"title"};
  Field<UILabel> challengeTimesLab{"challengeTimesLab"};
};

// Explains a curse beside its icon.
class HardBattleFieldChooseDifficultDebuffTipPanel
    : public PanelOf<panels::HardBattleFieldChooseDifficultDebuffTipPanel> {
 public:
  void OnOpen(std::string text, Vec3 at) override {
    debuffTipLabel->SetText(text);
    // Expects the world position that the curse's icon passed on, so the tip does not depend on
    // where its own parents lie.
    debuffTipGo->SetWorldPosition(at);
  }

 private:
  Field<Node> debuffTipGo{"debuffTipGo"};
  Field<UILabel> debuffTipLabel{"debuffTipLabel"};
};

const ComponentClass<NightmareSelectDifficultyConditionItem,
                     &NightmareSelectDifficultyConditionItem::OnClickGoto>
    kTrialConditionClass;
const ComponentClass<NightmareSelectDifficultyDebuffItem> kTrialDebuffClass;
const ComponentClass<NightmareSelectDifficultyItem, &NightmareSelectDifficultyItem::OnClickChangeFormation,
                     &NightmareSelectDifficultyItem::OnClickFight>
    kTrialCardClass;
const PanelClass<NightmareSelectDifficultyPanel,
                 &NightmareSelectDifficultyPanel::OnClickNightmareChallengeTimesTip>
    kTrialPanel(panels::HardBattleFieldChooseDifficultyPanel);
// The request in before goes out ahead of args, which take the wave from NightmareCopy.
const PanelSample kTrialSample(panels::HardBattleFieldChooseDifficultyPanel,
                               {.player = "veteran",
                                .before = [] { WarCGMessage::CG_WaveNightmare_Challenge_info(); },
                                .args =
                                    [] {
                                      return Args{NightmareCopy::GetNightmareWaveData(10101), 101011};
                                    }});

const PanelClass<HardBattleFieldChooseDifficultDebuffTipPanel> kDebuffTipPanel(
    panels::HardBattleFieldChooseDifficultDebuffTipPanel);

Args TipOverTrial() {
  // Opens the trial's panel first, so that the tip is shown over it as it is in play. The returned
  // arguments are for the tip alone: the text of curse 7001 and a position at the origin.
  Open(panels::HardBattleFieldChooseDifficultyPanel, NightmareCopy::GetNightmareWaveData(10101), 101011);
  return {NightmareDifficultyDebuffData(7001).GetTip(), Vec3()};
}
const PanelSample kDebuffTipSample(panels::HardBattleFieldChooseDifficultDebuffTipPanel,
                                   {.player = "veteran",
                                    .before = [] { WarCGMessage::CG_WaveNightmare_Challenge_info(); },
                                    .args = TipOverTrial});

}  // namespace
}  // namespace game::campaign
