/*
 * Runs the victory screen from the message that ends a war: stars, then rewards, then newly won
 * heroes, and last the buttons that lead away. SetInfo starts the Run routine and also schedules
 * EnsureWayBack, which brings the buttons if the sequence gets stuck. Apart from the reset in
 * InitUI, stage_ only moves forward, and OnSkipClick reads it to do just what is still to come.
 * Run and the skip both end in Conclude, which passes on to ShowWaysOn.
 */
#include "features/results/win_view.h"

#include "battle/sim/battle.h"
#include "battle/sim/world.h"
#include "battle/view/running_battle.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/charge/charge_data_center.h"
#include "data/heroes/hero_reveal.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "enums/items.h"
#include "features/results/public/fight_place.h"
#include "features/results/result_rules.h"
#include "panels/BestSellPanel.h"
#include "panels/TeamFightingDrawPanel.h"
#include "panels/UIEliteTranscriptPanel.h"
#include "protocol/shown_skin.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"
#include "widgets/stage/model.h"

// The victory, as the screen after a fight shows it.
namespace game::results {
namespace {

using WinView = FbJieSuanWinUIPanel;

const ComponentClass<WinView, &WinView::OnSkipClick, &WinView::OnBestSellClick, &WinView::OnBtnRefightClicked,
                     &WinView::OnBtnDrawAwardClick, &WinView::OnBtnReturnToCityClicked>
    kWinViewClass;

constexpr double kLatestWayBack = 6;  // seconds; the sequence takes two
constexpr double kTimeToEnjoy = 3.5;  // before the guide leads away
constexpr float kLevelDelay = 0.5f;

// A kind is a currency by lying between Silver and PlayerExp, so this depends on the order of
// EItemType. A reward with a count of 0 is not one.
bool IsCurrency(const RewardData& reward) {
  return reward.rewardCount > 0 && reward.rewardKind >= static_cast<int32_t>(EItemType::Silver) &&
         reward.rewardKind <= static_cast<int32_t>(EItemType::PlayerExp);
}

// True for exactly one list with exactly one reward in it; ShowRewards relies on this when it
// reads the first reward without a check.
bool IsOnlyPoints(const GC_War_End_Msg& msg) {
  if (ItemsOf(msg.RewardsList).size() != 1) return false;
  const auto& rewards = ItemsOf(msg.RewardsList->front()->rewardDataList);
  return rewards.size() == 1 && EItemType{rewards.front()->rewardKind} == EItemType::WarHighestJiFen;
}

// Where the fight was, and the points that a win in the labyrinth brings.
std::string AboutFight(int32_t wave) {
  const std::string place = PlaceOfFight(wave).Text();
  if (CurrentFight().back.panel != panels::UIEliteTranscriptPanel) return place;
  return TextOf("Result_Place", place, TextOf("lampTips35", EliteTranscriptDataCenter::ScoreOfFight()));
}

bool IsInTeam() { return GameStateManager::Instance().IsIn(GameState::GS_TEAMFIGHTING_PVE); }
bool IsPlayedForFun() { return GameStateManager::Instance().GetCurState() == GameState::GS_ADGAME; }

// The model of the hero who has dealt the most damage, in his costume; 0 if there is none.
int32_t ModelOfBest() {
  const auto fight = battle::RunningBattle::Get();
  if (!fight) return 0;
  const auto& heroes = fight->Sim().World().totalDamageDic;
  // With no heroes this is the end of the list, which gives model 0, just as a hero without a
  // template does.
  const auto best = std::ranges::max_element(heroes, {}, &battle::HeroDamage::damage);
  const auto hero = best == heroes.end() ? nullptr : StaticDataCenter::GetHeroTemplate(best->heroId);
  if (!hero) return 0;
  return HeroSkins::ModelIn(*hero, best->record ? ShownSkin(*best->record) : 0);
}

}  // namespace

void WinView::SetInfo(const Shared<GC_War_End_Msg>& msg) {
  resultMsg_ = msg;
  // This has to come before the calls below are scheduled, since it cancels the pending ones.
  InitUI();
  // Whatever fails from here on, the buttons come.
  CallLater(&WinView::EnsureWayBack, kLatestWayBack);
  if (!BeginnersGuideLogic::IsPlayerFree()) CallLater(&WinView::ShowWaysOn, kTimeToEnjoy);
  // This changes the shared message itself, so Run and OnSkipClick see the full stars through
  // resultMsg_.
  if (CurrentFight().type == BattleType::TEAMFIGHTING_BATTLE) msg->star = BattleFieldDataCenter::kMaxStars;
  firstShowBgs->Play();
  StartRoutine(Run());
  // A trial pays for what was done, also if no heart is left.
  const bool is_trial = CurrentFight().type == BattleType::DAILY_BATTLE;
  headline->SetText(TextOf(is_trial ? "BattleHud_TrialOver" : "Result_Victory"));
  howToGet3StarTip->SetText(TextOf(is_trial ? "Result_ThreeStarsInTrial" : "Result_ThreeStars"));
  place->SetText(AboutFight(msg->waveId));
  SetDoubleWar();
  bestSellObj->SetActive(ChargeDataCenter::IsFitToShowBestSellOpen());
  ShowMVP();
}

void WinView::InitUI() {
  // A show still under way must end before the state is reset, or its routine would go on with the
  // new message.
  StopRoutines();
  CancelCalls();
  stage_ = Stage::Stars;
  gainHeroIndex_ = 0;
  for (Node* part :
       {&secondShowBgs->node(), thirdShowBgs.Get(), mvp.Get(), jifengObj.Get(), &howToGet3StarTip->node(),
        &backBtnAnimation->node(), &refightBtnAnimation->node(), &drawAwardBtnAnimation->node()})
    part->SetActive(false);
}

void WinView::SetDoubleWar() {
  const bool counts = CurrentFight().type == BattleType::NORMAL_BATTLE && !IsTutorial();
  // A factor of 2 or 3 shows its own tip; the 0 of other fights hides both.
  const int32_t factor = counts ? RewardFactorOf(resultMsg_->waveId) : 0;
  doubleRewardTip->SetActive(factor == 2);
  tripleRewardTip->SetActive(factor == 3);
}

void WinView::ShowMVP() {
  const int32_t model = ModelOfBest();
  // Here mvp stays hidden, as InitUI left it.
  if (model < 1) return;
  skeletonAnim->skeletonName = std::string(ModelAssetOf(model, true));
  mvp->SetActive(!skeletonAnim->skeletonName.empty());
  skeletonAnim->Play([](SkeletonAnimation& figure) {
    figure.SetAnimation(std::string(UIModel::kBirth), false);
    figure.AddAnimation("idle");
  });
}

Routine WinView::Run() {
  Routine stars = starAnimation->Run(resultMsg_->star);
  co_await std::move(stars);
  co_await Seconds(showSecondBgTime);
  secondShowBgs->node().SetActive(true);
  secondShowBgs->Play();
  co_await Seconds(showRewardTime);
  ShowRewards();
  Routine rewards = awardGridAnimation->Run();
  co_await std::move(rewards);
  Conclude();
}

// If several buttons are active, refight goes before the draw and the draw before the return. With
// none active, the key does nothing once the rewards are past.
void WinView::GoOn() {
  if (stage_ < Stage::Heroes) return OnSkipClick();
  if (refightBtnAnimation->node().IsActive()) return OnBtnRefightClicked();
  if (drawAwardBtnAnimation->node().IsActive()) return OnBtnDrawAwardClick();
  if (backBtnAnimation->node().IsActive()) OnBtnReturnToCityClicked();
}

void WinView::OnSkipClick() {
  if (stage_ >= Stage::Heroes) return;
  // Run has to stop first, or it would go on to show the rewards and conclude a second time.
  StopRoutines();
  firstShowBgs->Finish();
  starAnimation->ShowDirect(resultMsg_->star);
  // From Stage::Rewards on, Run has already shown them; a second call would repeat the level gain
  // and roll the chance of the star hint again.
  if (stage_ == Stage::Stars) ShowRewards();
  awardGridAnimation->ShowDirect();
  Conclude();
}

AwardList WinView::Gained() const {
  const auto& fights = ItemsOf(resultMsg_->RewardsList);
  // Without any rewards this is a new empty list, so ShowRewards needs no check for null.
  return !fights.empty() && fights.front()->rewardDataList ? fights.front()->rewardDataList
                                                           : MakeShared<List<Shared<RewardData>>>();
}

bool WinView::IsTutorial() const { return resultMsg_->waveId == kTutorialWave; }

void WinView::ShowRewards() {
  stage_ = std::max(stage_, Stage::Rewards);
  const AwardList rewards = Gained();
  // A win of points alone shows only their number; the third background and the star hint stay
  // hidden from InitUI.
  if (IsOnlyPoints(*resultMsg_)) {
    lblJifen->SetText(Format("{0:N0}", rewards->front()->rewardCount));
    return jifengObj->SetActive(true);
  }
  thirdShowBgs->SetActive(true);
  const AwardList things = ShowAwardCtrlArray(rewards);
  // The level gets the whole list, because PlayerExp may have gone to an icon and be missing from
  // things.
  levelProgress->ShowGain(Rewards(rewards), kLevelDelay);
  awardGrid->ShowAwards(things);
  lblNotGetExtraAward->node().SetActive(rewards->empty());
  const bool only_helped =
      CurrentFight().type == BattleType::TEAMFIGHTING_BATTLE && !TeamFightingDataCenter::HasDraw();
  lblNotGetExtraAward->SetText(TextOf(IsPlayedForFun() ? "AdGame_Won"
                                      : only_helped    ? "TeamFight_OnlyHelped"
                                                       : "Pve_Result_No_Extra_Reward"));
  howToGet3StarTip->node().SetActive(WantsStarHint(resultMsg_->star, world().Chance().Int(0, 10000)));
}

// Currencies take the icon slots and the rest is returned for the grid. In the tutorial, or if
// there are only currencies, everything goes to the grid, which might otherwise stay bare. With
// two slots, the rewards silver, hero, silver, silver fill both slots with the first two silvers
// and return the hero and the last silver.
AwardList WinView::ShowAwardCtrlArray(const AwardList& rewards) {
  newPlayerCopyShow->SetActive(IsTutorial());
  const bool only_currencies =
      std::ranges::all_of(*rewards, [](const auto& reward) { return IsCurrency(*reward); });
  const auto others = MakeShared<List<Shared<RewardData>>>();
  size_t used = 0;
  for (const Shared<RewardData>& reward : *rewards) {
    if (IsTutorial() || only_currencies || !IsCurrency(*reward) || used == awardCtrlArray.size()) {
      others->push_back(reward);
    } else {
      awardCtrlArray[used++]->SetInfo(reward->rewardId, reward->rewardKind, reward->rewardCount);
    }
  }
  // Slots beyond those used are hidden, so no icon of an earlier result lingers.
  for (size_t slot = 0; slot < awardCtrlArray.size(); ++slot)
    awardCtrlArray[slot]->node().SetActive(slot < used);
  return others;
}

void WinView::Conclude() {
  stage_ = std::max(stage_, Stage::Heroes);  // the ways on may have come first, if the device slept
  // A scheduled ShowWaysOn will come by itself. If a guided player skips after one second, the
  // ways on still wait until 3.5 seconds have passed.
  if (!IsScheduled(&WinView::ShowWaysOn)) ShowWaysOn();
}

void WinView::ShowWaysOn() {
  // If the timer comes while stars or rewards are still showing, it does nothing here and Conclude
  // calls again later. At Buttons there is nothing left to do.
  if (stage_ != Stage::Heroes) return;
  IsInTeam() || IsTutorial() ? EnsureWayBack() : CheckHasNewHero();
}

void WinView::CheckHasNewHero() {
  const auto& heroes = HeroStore::State().newHeroFromBattle;
  if (gainHeroIndex_ >= heroes.size()) return ShowBackBtn();
  // The index moves on before the reveal, because the reveal's callback enters this method again.
  // Two new heroes make three calls, and the third leads to ShowBackBtn.
  const auto hero = heroes[gainHeroIndex_++];
  HeroReveal::OnHeroGainedInBattle(hero, Callback<>(this, &WinView::CheckHasNewHero));
}

void WinView::ShowOnlyBackBtn() {
  // In GS_ADGAME the stage still moves on, but the return button doesn't come.
  stage_ = Stage::Buttons;
  if (!IsPlayedForFun()) backBtnAnimation->Play();
}

void WinView::ShowBackBtn() {
  HeroReveal::EndBattleReveals();
  EnsureWayBack();
}

void WinView::EnsureWayBack() {
  // Both the timer and the normal course lead here; whichever comes second finds the stage at
  // Buttons and changes nothing.
  if (stage_ == Stage::Buttons) return;
  // A team member with a draw gets that button alone, without the way back.
  if (IsInTeam() && TeamFightingDataCenter::HasDraw()) {
    stage_ = Stage::Buttons;
    return drawAwardBtnAnimation->Play();
  }
  ShowOnlyBackBtn();
  if (!IsInTeam() && !IsTutorial()) refightBtnAnimation->Play();
}

void WinView::OnBestSellClick() { Open(panels::BestSellPanel); }

// The panel stays until the scene changes, so that a start which the server refuses strands nobody.
void WinView::OnBtnRefightClicked() { ContinueAfterWin(); }

void WinView::OnBtnDrawAwardClick() {
  if (!IsInTeam()) return GameStateManager::Instance().Start(SceneStart::City);
  // The draw is asked for again at the click, since it may be gone since the button appeared; then
  // the way back comes instead.
  if (!TeamFightingDataCenter::HasDraw()) return ShowOnlyBackBtn();
  Open(panels::TeamFightingDrawPanel);
}

void WinView::OnBtnReturnToCityClicked() { GameStateManager::Instance().Start(SceneStart::City); }

}  // namespace game::results
