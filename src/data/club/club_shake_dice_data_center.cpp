/*
 * Keeps the round that the enter message brought and patches it as throws, changed throws and the
 * settlement arrive. Each of these patches first asks HasBase about the stored round, then updates
 * it, drives the dice screen and publishes the message. Rankings, member images and the best
 * player are not stored: they go straight to the screen or to Publish.
 */
#include "data/club/club_shake_dice_data_center.h"

#include "core/lifetime.h"
#include "data/club/club_screens.h"
#include "data/has_base.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/ShakeBestPlayer.h"
#include "data_types/ShakeData.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"

namespace game {
namespace {

using ClubDice = ClubShakeDiceDataCenter;

PerLogin<ClubShakeDiceState> club_dice;

// Null also for a screen that exists but is out of sight, so callers need a single test.
Ptr<ClubDiceScreen> DiceScreenInSight() {
  const auto screen = ScreenSlot<ClubDiceScreen>::Get();
  return screen && screen->IsInSight() ? screen : nullptr;
}

// The screen times its animation by the difference of the two counts, so it is called in between.
void ShowThrow(int32_t imageCount, bool isChange) {
  // Needs a stored round, which the callers have checked. If the last throw gave 2 and this one
  // gives 4, the screen is called with imageCount at 4 and preShakeDiceCount still at 2; only then
  // does the latter become 4.
  club_dice->shakeDiceData->imageCount = imageCount;
  ScreenSlot<ClubDiceScreen>::Call(&ClubDiceScreen::ShowShakeResultBegin, isChange, /*isFirstOpen=*/false);
  club_dice->preShakeDiceCount = imageCount;
}

void GC_Club_Dice_Rank(const Shared<GC_Club_Dice_Rank_Msg>& msg) {
  if (const auto screen = DiceScreenInSight()) screen->ShowRankPanelInfo(ItemsOf(msg->clubDiceRankList));
}

void GC_Club_Show_Image(const Shared<GC_Club_Show_Image_Msg>& msg) {
  if (const auto screen = DiceScreenInSight()) screen->RefreshRankGrid(ItemsOf(msg->clubDiceRoleList));
}

const AnswerHandlers kClubDiceHandlers{ClubDice::SetShakeDiceInfo,
                                       ClubDice::SetShakeDiceBestPlayerInfo,
                                       ClubDice::UpdateShakeOneTimesInfo,
                                       ClubDice::UpdateChangeOneTimesInfo,
                                       ClubDice::UpdateCompleteOneTimesInfo,
                                       GC_Club_Dice_Rank,
                                       GC_Club_Show_Image};

}  // namespace

ClubShakeDiceState& ClubShakeDiceDataCenter::State() { return *club_dice; }

void ClubShakeDiceDataCenter::RemoveAllData() {
  *club_dice = {};
  Unpublish({EmDataType::ShakeData, EmDataType::ShakeBestPlayer});
}

void ClubShakeDiceDataCenter::SetShakeDiceInfo(const Shared<GC_Club_Enter_Dice_Msg>& msg) {
  // The message itself becomes the state, so later patches change this same object.
  club_dice->shakeDiceData = msg;
  // Both counts start out equal, so the first throw is measured against what the round showed on
  // entering.
  club_dice->preShakeDiceCount = msg->imageCount;
  Publish(EmDataType::ShakeData, {msg});
}

void ClubShakeDiceDataCenter::SetShakeDiceBestPlayerInfo(const Shared<GC_Club_Dice_Best_Msg>& msg) {
  Publish(EmDataType::ShakeBestPlayer, {msg});
}

void ClubShakeDiceDataCenter::UpdateShakeOneTimesInfo(const Shared<GC_Club_Start_Dice_Msg>& msg) {
  const auto round = club_dice->shakeDiceData;
  // If HasBase refuses, nothing is patched, shown or published.
  if (!HasBase(round, *msg)) return;
  round->gameStatus = msg->gameStatus;
  round->gameTimes = msg->gameTimes;
  ShowThrow(msg->imageCount, /*isChange=*/false);
  Publish(EmDataType::ShakeData, {msg});
}

void ClubShakeDiceDataCenter::UpdateChangeOneTimesInfo(const Shared<GC_Club_Change_Dice_Msg>& msg) {
  const auto round = club_dice->shakeDiceData;
  if (!HasBase(round, *msg)) return;
  // A changed throw moves only the change counters and the images; the game's status and times
  // stay as the last start message left them.
  round->changeShakeTimes = msg->changeShakeTimes;
  round->payChangeShakeTimes = msg->payChangeShakeTimes;
  ShowThrow(msg->imageCount, /*isChange=*/true);
  Publish(EmDataType::ShakeData, {msg});
}

void ClubShakeDiceDataCenter::UpdateCompleteOneTimesInfo(const Shared<GC_Club_Accounts_Dice_Msg>& msg) {
  const auto round = club_dice->shakeDiceData;
  if (!HasBase(round, *msg)) return;
  round->gameStatus = msg->gameStatus;
  round->payChangeShakeTimes = 0;
  // The settlement sets both counts at once, which leaves no difference between them to animate.
  round->imageCount = club_dice->preShakeDiceCount = msg->imageCount;
  ScreenSlot<ClubDiceScreen>::Call(&ClubDiceScreen::ShowShakeResultEnd);
  Publish(EmDataType::ShakeData, {msg});
  // The result view has a count of its own, which the assignment to the store above does not
  // reach.
  if (const auto screen = DiceScreenInSight()) screen->ResetPreShakeDiceCount();
}

}  // namespace game
