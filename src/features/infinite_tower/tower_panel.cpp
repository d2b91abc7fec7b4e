/*
 * Runs the tower's main panel. It draws everything from the shared tower state on opening, and the
 * overrides for received data redraw their parts when that state changes. Along with the drawing
 * it leads the player through a sequence: the rewards for the last floor's stars, the choice of a
 * bonus, then the news of a treasure or a mysterious floor. Callbacks from closed pages and
 * pop-ups carry the sequence on, and it holds back until the loading screen is gone.
 */
#include "data/formation/duellists.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/items/cost.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/developer_mode.h"
#include "data/role/role_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "engine/base/callback_argument.h"
#include "engine/ui/toggle.h"
#include "features/guide/public/function_card.h"
#include "features/infinite_tower/pages.h"
#include "features/infinite_tower/tower_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClimbRankingPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/InfiniteTowerAwardsPreviewPanel.h"
#include "panels/InfiniteTowerChooseDifficultyPanel.h"
#include "panels/InfiniteTowerPanel.h"
#include "protocol/ornament.h"
#include "shell/ask.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/battle.h"
#include "tables/rows/functions.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/players/player_tag.h"
#include "widgets/scene/visited_scene.h"

namespace game::infinite_tower {
namespace {

using Tower = InfiniteTowerDataCenter;

constexpr int32_t kChoiceWaits = 0;

// A guard of the floor, and how the climb stands with him.
class InfiniteTowerLevelCtrl : public Component {
 public:
  // Compares the guard's number with the one the climb has reached. With `reached` at 3, guards 1
  // and 2 show the success mark and their stars, guard 3 can be challenged, and those above are
  // shut.
  void SetData(std::string_view bossName, int32_t stars, int32_t number, int32_t reached) {
    bossName_->SetText(Join(TextOf("Id_General_LevelNumber", number), " ", bossName));
    successMark_->SetActive(number < reached);
    canChallengeStatus_->SetActive(number == reached);
    cannotChallengeStatus_->SetActive(number > reached);
    stars_row_->SetActive(number < reached);
    for (size_t i = 0; i < stars_.size(); ++i)
      stars_[i]->SetSprite(static_cast<int32_t>(i) < stars ? "marks/star" : "marks/star_off");
  }

  // Only the one who waits can be challenged.
  void OnClick() {
    // The guard is read from the climb and not from this row, so a click on any row cannot open a
    // guard out of turn.
    const InfiniteTowerState& tower = Tower::State();
    Open(panels::InfiniteTowerChooseDifficultyPanel, tower.floorInfo->steps, tower.climbInfo->pass);
  }

 private:
  Field<UILabel> bossName_{"bossName"};
  Field<Node> successMark_{"successMark"};
  Field<Node> canChallengeStatus_{"canChallengeStatus"};
  Field<Node> cannotChallengeStatus_{"cannotChallengeStatus"};
  Field<Node> stars_row_{"stars"};
  Field<std::vector<Ref<UISprite>>> stars_{"normalStars"};
};

// The climb: its floor, its guards, and what the stars bring. A defeat ends it until it is begun anew.
class InfiniteTowerPanel : public PanelOf<panels::InfiniteTowerPanel>, public InfiniteTowerScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<InfiniteTowerScreen>::Fill(*this));
    // A value left over from an earlier opening would keep the choice of a bonus from coming up.
    tells_stars_ = false;
    // Hidden and not closed, since Close would call `closed` and set off the news before anything
    // is drawn.
    for (TowerPage* page : Pages()) page->Hide();
    chooseAttributePage->closed = {this, &InfiniteTowerPanel::TellNews};
    infiniteTreasurePage->closed = {this, &InfiniteTowerPanel::TellNews};
    sweepResultPage->closed = {this, &InfiniteTowerPanel::OnSweepPageClosed};
    skipPlayToggle->node().SetActive(DeveloperMode::IsOn());
    // Brings the setting in line with the toggle at once, without waiting for the player to touch
    // it.
    OnSkipPlay();
    Watch(EmDataType::PLAYERINFO, &InfiniteTowerPanel::SetPlayerInfo);
    // Comes last because it may open pages straight away, and these need the callbacks set above.
    Arrive();
  }

  void OnResume() override { ShowStage(true); }
  void OnPause() override { ShowStage(false); }

  // The back key closes what lies on top first.
  void CloseClick() override {
    // Close is used here and not Hide, so that the back key also carries on whatever waits for the
    // page to be closed.
    for (TowerPage* page : Pages()) {
      if (page->IsOpen()) return page->Close();
    }
    // Within a visited scene, leaving means going back out of the scene; closing the panel alone
    // is for the case without one.
    const auto scene = GameStateManager::Instance().GetLevelManager().As<VisitedScene>();
    if (scene) return scene->GoBack();
    UIPanelCtrlBase::CloseClick();
  }

  void OnClimbInfoReceived() override {
    // Climb info that arrives under the sweep's result is not drawn. OnSweepPageClosed catches up
    // by showing everything again.
    if (sweepResultPage->IsOpen()) return;
    const auto& climb = *Tower::State().climbInfo;
    bestScoresInHistory->SetText(Join(climb.historymaxstar));
    curScores->SetText(Join(climb.todaymaxstar));
    availableStars->SetText(Join(climb.currentstar));
    // The stars of the finished floor come before the choice, and their page leads on to the
    // choice by itself. While its pop-up is open, tells_stars_ keeps further climb info from
    // opening the choice on top of it.
    if (HasArrived() && Tower::State().preFloorStarList) {
      ShowFloorAwardNotePage();
    } else if (HasArrived() && !tells_stars_) {
      ShowChooseAttributePage();
    }
    bonusBtn->SetActive(CanChoose());
    for (Node* part : {sweepGroup.Get(), starsToSpend.Get()}) part->SetActive(climb.lastresult == kRuns);
    ShowResets();
    ShowGuards();
    SetAdditionalAttribute();
  }

  void OnFloorInfoReceived() override {
    const int32_t floor = Tower::State().floorInfo->steps;
    floorNumber->SetText(TextOf("Id_General_Floor2", floor));
    passCondition->SetText(Tower::GoalOfFloor(floor));
  }

  // The guards need both halves: their names come from the floor, their stars and the one reached
  // from the climb. Either message alone may leave them out of step.
  void OnClimbInfoAndFloorInfoReceived() override {
    ShowGuards();
    if (HasArrived()) extraRewardAttributeTipPage->Show();
  }

  void OnExpandInfoReceived() override {
    mysteriousFloorBtn->SetActive(Tower::IsMysteryOpen());
    infiniteTreasureBtn->SetActive(Tower::State().expandInfo->preciousstatus > 0);
    // An open treasure page has its buttons refreshed in place, so that a purchase shows as soon
    // as the new status arrives.
    if (infiniteTreasurePage->IsOpen()) infiniteTreasurePage->SetBuyStatus();
    // The news wait while a bonus can be chosen or one of these pages is open. Closing the choice
    // or the treasure calls TellNews, and closing the sweep's result comes back here through
    // ShowAll.
    if (HasArrived() && !CanChoose() && !sweepResultPage->IsOpen() && !infiniteTreasurePage->IsOpen())
      TellNews();
  }

  void SetAdditionalAttribute() override {
    const auto gained = Where(ItemsOf(Tower::State().climbInfo->addAttList),
                              [](const auto& bonus) { return bonus->atttype > 0; });  // without merged ones
    const std::string first = gained.empty() ? "" : TextOfBonus(*gained[0]);
    // Only the first bonus is spelled out and the others are counted: with three, the text names
    // one and says 2 more.
    attributeAddition->SetText(gained.size() > 1 ? TextOf("Tower_BonusMore", first, gained.size() - 1)
                                                 : first);
    details->SetActive(!gained.empty());
  }

  // The page tells what the stars of the floor have brought, so that no pop-up has to.
  void ShowSweepResult(int32_t floor) override {
    sweepResultPage->SetData(floor);
    sweepResultPage->Open();
  }
  bool IsSweepResultShown() override { return sweepResultPage->IsOpen(); }

  // Makes up for the climb info that was held back while the page was open. Close has hidden the
  // page by now, so OnClimbInfoReceived no longer returns early.
  void OnSweepPageClosed() {
    ShowAll();
    Tower::CreateBossModels();
  }

  void OnRankBtnClicked() { Open(panels::ClimbRankingPanel); }
  void OnCurFloorAwardBtnClicked() {
    Open(panels::InfiniteTowerAwardsPreviewPanel, Tower::State().floorInfo->steps);
  }
  void OnBonusBtnClicked() { ShowPage(*chooseAttributePage); }  // for whoever has put off the choice
  void OnMysteriousFloorBtnClicked() { ShowPage(*mysteriousFloorPage); }
  void OnInfiniteTresureBtnClicked() { ShowPage(*infiniteTreasurePage); }
  void OnClickForDetailsBtnClicked() { ShowPage(*additionalAttributePage); }
  void OnSweepOutBtnClicked() {
    sweepResultPage->Record();
    Tower::SweepOut();
  }
  KXTask<> OnResetBtnClicked() {
    // With no resets left there is nothing to confirm, so the question is skipped and Reset is
    // called directly to give its reason.
    if (Tower::State().climbInfo->resetcount > 0) {
      const auto price = Tower::PriceOfReset();
      // A price goes into the question only if it is above 0; a free reset is asked about without
      // one.
      const auto asking = Ask(TextOf("Id_InfiniteTower_ManualResetTip"),
                              price && price->count > 0 ? std::optional<Amount>(*price) : std::nullopt);
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    Tower::Reset();  // which says why not
  }
  // Both conditions count: outside developer mode the toggle is hidden, and a value it may still
  // hold must not skip replays.
  void OnSkipPlay() { PvpDataCenter::SkipReplays(DeveloperMode::IsOn() && skipPlayToggle->Value()); }

 private:
  // OnOpen hides the pages listed here, and CloseClick closes the first open one in this order. A
  // new page has to be added, or it would stay open on reopening and the back key would pass it
  // by.
  std::array<TowerPage*, 6> Pages() {
    return {chooseAttributePage.Get(), additionalAttributePage.Get(), extraRewardAttributeTipPage.Get(),
            mysteriousFloorPage.Get(), infiniteTreasurePage.Get(),    sweepResultPage.Get()};
  }
  // A template because SetData is not part of TowerPage; it suits the pages whose SetData takes no
  // arguments. Filling comes before opening, so that old contents do not show.
  template <class Page>
  void ShowPage(Page& page) {
    page.SetData();
    page.Open();
  }

  static void ShowStage(bool shown) {
    // There may be no stage at the moment, in which case there is nothing to switch.
    if (const auto level = SceneStage::Current()) level->stage->SetActive(shown);
  }

  // The news wait until the loading screen is gone.
  static bool HasArrived() { return !GameStateManager::Instance().IsLoading(); }
  // Draws at once, even behind the loading screen, and repeats at intervals of 0.1 until that is
  // gone. The last round is the first in which HasArrived holds, and so the one that can bring up
  // the rewards, the choice and the news.
  void Arrive() {
    ShowAll();
    if (!HasArrived()) CallLater(&InfiniteTowerPanel::Arrive, 0.1);
  }

  // Climb, floor and expand info must all have been received, since the handlers read them
  // directly.
  void ShowAll() {
    OnClimbInfoReceived();
    OnFloorInfoReceived();
    OnClimbInfoAndFloorInfoReceived();
    OnExpandInfoReceived();
  }

  void SetPlayerInfo() {
    PlayerLook look = PlayerLook::Own();
    // The tower is fought with the duellists, so their power takes the place of the one in the
    // player's own look.
    look.power = DuellistsPower();
    player->Show(look);
  }

  // A bonus, which helps as long as the climb goes on.
  static bool CanChoose() {
    const auto& climb = *Tower::State().climbInfo;
    return climb.status == kChoiceWaits && climb.lastresult == kRuns;
  }

  // Whoever has beaten the last guards has nobody left to fight.
  static bool IsOnTop() { return ItemsOf(Tower::State().climbInfo->passStarList).size() >= kGuards; }

  void ShowGuards() {
    const InfiniteTowerState& tower = Tower::State();
    const bool runs = tower.climbInfo->lastresult == kRuns;
    // The tip and the guards exclude each other. A climb that no longer runs shows the tip, whose
    // text tells a finished tower from a defeat.
    failedTip->SetActive(!runs);
    failedTipText->SetText(
        TextOf(IsOnTop() ? "Tower_OnTop" : "Id_InfiniteTower_FailedTip", tower.floorInfo->steps));
    levelCtrlGroup->SetActive(runs);
    floorTitleGroup->SetActive(runs);
    const auto& guards = ItemsOf(tower.floorInfo->passRoleList);
    const auto& stars = ItemsOf(tower.climbInfo->passStarList);
    // The row widgets are a fixed set, so those without a guard are hidden. The list of stars can
    // be shorter than that of the guards: with two entries the third guard gets 0 stars and number
    // 3.
    for (size_t i = 0; i < levels.size(); ++i) {
      levels[i]->node().SetActive(i < guards.size());
      if (i >= guards.size()) continue;
      const auto hero = StaticDataCenter::GetHeroTemplate(guards[i]->passRole);
      levels[i]->SetData(hero ? TextOf(hero->nameType) : "", i < stars.size() ? stars[i]->starcount : 0,
                         static_cast<int32_t>(i) + 1, tower.climbInfo->pass);
    }
  }

  void ShowResets() {
    const int32_t left = Tower::State().climbInfo->resetcount;
    const auto price = Tower::PriceOfReset();
    resetTimes->SetText(TextOf("Tower_Resets", left, Tower::ResetsOfDay()));
    // A climb that has only just begun has nothing to reset, even with resets left.
    resetBtn->SetIsEnabled(left > 0 && !IsNewClimb());
    // The cost is visible only when a reset is possible and not free. The price may be missing, so
    // it is tested before its count is read.
    resetCost->node().SetActive(left > 0 && price && price->count > 0);
    if (price) resetCost->Show(*price);
  }

  // Tells what the stars of the last floor have brought. The server paid it as they were won.
  void ShowFloorAwardNotePage() {
    // Without a remembered challenge the floor is worked out from the climb, which has moved on to
    // the next one by then: standing on floor 5, the stars belong to 5 - 1 = 4. On top there is no
    // next floor, so nothing is taken off.
    InfiniteTowerState& tower = Tower::State();
    // After a new login only the climb tells which floor it was.
    const int32_t floor =
        tower.challengeFloor > 0 ? tower.challengeFloor : tower.floorInfo->steps - !IsOnTop();
    // The list is taken and not just read, because OnClimbInfoReceived leads here again for as
    // long as it is set.
    const int32_t stars = SumOf(Tower::TakeEarlierStars());
    const bool skips = PvpDataCenter::State().pvpSkipPlay;
    // With skipped replays the list is not emptied first; the rewards of the fight join those of
    // the tiers further down, and one pop-up shows them together.
    if (!skips) CommonRewardPanel::Clear();
    for (int32_t tier = 1; tier <= kGuards; ++tier) {
      // Tier 1 is listed whatever the stars. Each higher one needs its number times kStarsForTier,
      // so tier 3 takes three times as many, and exactly that is enough.
      const auto row = tier == 1 || stars >= tier * kStarsForTier ? StageOf(floor, tier, kHardest) : nullptr;
      if (!row) continue;
      const auto rewards = row->layerRewards();
      // Only the first kPaidRewardsOfTier rewards of a row are listed, and the minimum guards rows
      // that have fewer.
      for (size_t i = 0; i < std::min(rewards.size(), kPaidRewardsOfTier); ++i)
        CommonRewardPanel::AddItem(rewards[i].kind, rewards[i].id, rewards[i].count);
    }
    if (skips) AddRewardsOfFight();
    // Copied before Clear empties the shared list, so the pop-up has a list of its own.
    const auto collected = MakeShared<List<Shared<RewardData>>>(CommonRewardPanel::State().rewardList);
    CommonRewardPanel::Clear();
    if (collected->empty()) return ShowChooseAttributePage();  // an empty pop-up would never close
    // Set before the pop-up opens, so that climb info arriving meanwhile does not bring up the
    // choice. OnStarsTold takes it back.
    tells_stars_ = true;
    game::Open(
        panels::CommonRewardPanel, collected,
        TextOf(IsHighest(floor) ? "Tower_HighestCleared" : "InfiniteTower_rank_StarAwardTip", floor, stars),
        MakeShared<CallbackArgument>(Callback<>(this, &InfiniteTowerPanel::OnStarsTold)));
  }

  void OnStarsTold() {
    tells_stars_ = false;
    ShowChooseAttributePage();
  }

  // A waiting choice goes first and leaves the result of a skipped fight untaken, to be told by a
  // later call that finds no choice. If the star rewards have already taken the result,
  // AddRewardsOfFight returns false and no second pop-up appears.
  void ShowChooseAttributePage() {
    if (CanChoose()) return ShowPage(*chooseAttributePage);
    if (!PvpDataCenter::State().pvpSkipPlay) return;
    CommonRewardPanel::Clear();
    if (!AddRewardsOfFight()) return;
    // A result without any rewards counts as a defeat, which is why the list had to be cleared
    // before it was filled.
    const bool won = !CommonRewardPanel::State().rewardList.empty();
    CommonRewardPanel::ShowList(TextOf(won ? "Tower_Won" : "Tower_Lost"));
  }

  // Of a fight whose replay was skipped.
  static bool AddRewardsOfFight() {
    // False means that there was no result to tell. A result without rewards still gives true, so
    // that a defeat is told as well.
    const auto result = PvpDataCenter::TakeResult();
    if (!result) return false;
    for (const auto& part : ItemsOf(result->rewardsList)) {
      for (const auto& reward : ItemsOf(part->rewardDataList))
        CommonRewardPanel::AddItem(reward->rewardKind, reward->rewardId, reward->rewardCount);
      // A part may carry a card besides its plain rewards. An id of 0 stands for none, and a card
      // without a row is passed over.
      const auto card =
          part->cardId > 0 ? CardTemplateVODataCenter::GetTemplateVO(part->cardId, true) : nullptr;
      if (card) CommonRewardPanel::AddItem(card->itmeType, card->itmeID, card->itmeNum);
    }
    return true;
  }

  // One after the other: the floor once the treasure's page is closed.
  void TellNews() {
    // The treasure goes first and ends this call. Closing its page calls TellNews again, which
    // then finds the treasure told and moves on to the mysterious floor.
    if (Tower::TakeTreasureNews()) return OnInfiniteTresureBtnClicked();
    if (!Tower::TakeMysteryNews()) return;
    const int32_t function = StaticDataCenter::GetConstVO()->mysticalLayer;
    if (const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(function, true))
      guide::OpenFunctionCard(*row, mysteriousFloorBtn, {});
  }

  Field<PlayerTag> player{"player"};
  Field<UILabel> bestScoresInHistory{"bestScoresInHistory"}, curScores{"curScores"};
  Field<UILabel> availableStars{"availableStars"}, attributeAddition{"attributeAddition"};
  Field<Node> details{"details"};
  Field<Node> floorTitleGroup{"floorTitleGroup"};
  Field<UILabel> floorNumber{"floorNumber"}, passCondition{"passCondition"};
  Field<Node> sweepGroup{"sweepGroup"}, starsToSpend{"starsToSpend"};
  Field<Node> bonusBtn{"bonusBtn"}, mysteriousFloorBtn{"mysteriousFloorBtn"},
      infiniteTreasureBtn{"infiniteTreasureBtn"};
  Field<UIToggle> skipPlayToggle{"skipPlayToggle"};
  Field<Node> failedTip{"failedTip"};
  Field<UILabel> failedTipText{"failedTipText"}, resetTimes{"resetTimes"};
  Field<PriceCtrl> resetCost{"resetCost"};
  Field<UIButton3> resetBtn{"resetBtn"};
  Field<Node> levelCtrlGroup{"levelCtrlGroup"};
  Field<std::vector<Ref<InfiniteTowerLevelCtrl>>> levels{"levels"};
  Field<InfiniteTowerPanelChooseAttributePage> chooseAttributePage{"chooseAttributePage"};
  Field<InfiniteTowerPanelAdditionalAttributesPage> additionalAttributePage{"additionalAttributePage"};
  Field<InfiniteTowerPanelExtraRewardAttributeTipPage> extraRewardAttributeTipPage{
      "extraRewardAttributeTipPage"};
  Field<InfiniteTowerPanelMysteriousFloorPage> mysteriousFloorPage{"mysteriousFloorPage"};
  Field<InfiniteTowerPanelInfiniteTreasurePage> infiniteTreasurePage{"infiniteTreasurePage"};
  Field<InfiniteTowerPanelSweepResultPage> sweepResultPage{"sweepResultPage"};
  // True while the pop-up with the star rewards is open; it holds back the choice of a bonus until
  // the player has closed that.
  bool tells_stars_ = false;
};

const ComponentClass<InfiniteTowerLevelCtrl, &InfiniteTowerLevelCtrl::OnClick> kLevelClass;
const PanelClass<InfiniteTowerPanel, &InfiniteTowerPanel::OnRankBtnClicked,
                 &InfiniteTowerPanel::OnCurFloorAwardBtnClicked, &InfiniteTowerPanel::OnBonusBtnClicked,
                 &InfiniteTowerPanel::OnMysteriousFloorBtnClicked,
                 &InfiniteTowerPanel::OnInfiniteTresureBtnClicked,
                 &InfiniteTowerPanel::OnClickForDetailsBtnClicked, &InfiniteTowerPanel::OnSweepOutBtnClicked,
                 &InfiniteTowerPanel::OnResetBtnClicked, &InfiniteTowerPanel::OnSkipPlay>
    kTowerPanel(panels::InfiniteTowerPanel);
const PanelSample kTowerSample(panels::InfiniteTowerPanel,
                               {.player = "veteran", .before = [] {
                                  // Both news are marked as told beforehand, so that neither the
                                  // treasure's page nor the function card covers the panel in the
                                  // sample.
                                  Tower::State().isMysteryTold = Tower::State().isTreasureTold = true;
                                  GameStateManager::Instance().Start(SceneStart::Tower);
                                }});

}  // namespace
}  // namespace game::infinite_tower
