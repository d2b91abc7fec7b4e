/*
 * Stands in for the dice screen and logs what the data center calls on it while club dice answers
 * arrive. One test plays a whole round and compares the log, which proves both the order of the
 * calls and the state visible during each.
 */
#include "data/club/club_screens.h"
#include "data/club/club_shake_dice_data_center.h"
#include "shell/screen_slot.h"
#include "support/club_stores.h"

namespace game {
namespace {

using testing::ElementsAre;

struct ClubDiceTest : ClubStores, ClubDiceScreen {
  void ShowShakeResultBegin(bool isChange, bool) override { Note(isChange ? "change" : "throw"); }
  void ShowShakeResultEnd() override { Note("end"); }
  bool IsInSight() override { return in_sight; }
  void ResetPreShakeDiceCount() override { told.push_back("reset"); }
  void ShowRankPanelInfo(const List<Shared<ClubDiceRankBean>>&) override { told.push_back("clubs"); }
  void RefreshRankGrid(const List<Shared<ClubDiceRoleBean>>&) override { told.push_back("members"); }
  // Reads the counts during the callback, since "throw 2>5" can only be told while the previous
  // count is still stored.
  void Note(std::string_view step) {
    const auto& dice = ClubShakeDiceDataCenter::State();
    told.push_back(Join(step, ' ', dice.preShakeDiceCount, '>', dice.shakeDiceData->imageCount));
  }
  // So many sixes lie on the table, which messages call images.
  template <class Answer>
  void Sixes(int32_t count) {
    Receive<Answer>([=](auto& answer) { answer.imageCount = count; });
  }

  Names told;
  bool in_sight = true;
  // Declared after the log and the flag, so this handle is released before them on destruction.
  Shared<Record> filling = ScreenSlot<ClubDiceScreen>::Fill(*this);
};

TEST_F(ClubDiceTest, TheScreenSeesThePreviousCountOnAThrowButNotOnTheSettlement) {
  // The throw and the settlement that precede the entry reach no callback, so no 9 appears in the
  // log.
  Sixes<GC_Club_Start_Dice_Msg>(9);
  Sixes<GC_Club_Accounts_Dice_Msg>(9);
  Sixes<GC_Club_Enter_Dice_Msg>(2);
  Sixes<GC_Club_Start_Dice_Msg>(5);
  Sixes<GC_Club_Change_Dice_Msg>(6);
  Sixes<GC_Club_Accounts_Dice_Msg>(0);
  Receive<GC_Club_Dice_Rank_Msg>();
  // Out of sight, the screen hears nothing of the next message.
  in_sight = false;
  Receive<GC_Club_Show_Image_Msg>();
  EXPECT_THAT(told, ElementsAre("throw 2>5", "change 5>6", "end 0>0", "reset", "clubs"));
}

}  // namespace
}  // namespace game
