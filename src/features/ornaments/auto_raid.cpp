/*
 * Drives the raids as a small state machine. Update sends the request for rivals, the list of
 * rivals leads to the raid, and its result leads back to Update, which looks for the next missing
 * piece. The step tells which answer is awaited, and the wanted piece is shared through the
 * ornament data. Spoils gather in the reward popup, which is shown once when the run finishes.
 */
#include "features/ornaments/auto_raid.h"

#include <algorithm>

#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/ornaments/ornament_rules.h"
#include "enums/items.h"
#include "tables/rows/battle.h"
#include "tables/rows/ornaments.h"

// Raids other players by itself, for one missing piece of an ornament after the other.
namespace game::ornaments {
namespace {

constexpr int32_t kAutomaton = 2;    // a rival's type
constexpr int32_t kFiveTimes = 2;    // a type of raid
constexpr int32_t kFirstRivals = 0;  // of the list; a player who asks again gets others

// Takes the pieces in the row's order and returns the first that the bag lacks. Null stands both
// for no chosen ornament and for a complete one, and either ends the run.
Ptr<const OrnamentsTemplateVO> FirstMissingPiece() {
  const auto& chosen = OrnamentDataCenter::State().wantedOrnament;
  if (!chosen) return nullptr;
  const OrnamentsTemplateVO& row = *chosen->ornamentsTempVO;
  for (const int32_t id : PiecesOf(row)) {
    const auto owned = OrnamentDataCenter::GetOrnamentChipsInBag(id);
    if (!owned || owned->OrnamentChipsInfo->count < 1)
      return OrnamentsTemplateVODataCenter::GetTemplateVO(id, true);
  }
  return nullptr;
}

// Returns whether the fight brought the piece.
bool CollectSpoils(const RewardsList& fight) {
  // Everything won goes on the list, whether or not it is the wanted piece.
  for (const auto& reward : ItemsOf(fight.rewardDataList))
    CommonRewardPanel::AddItem(reward->rewardKind, reward->rewardId, reward->rewardCount);
  const auto card = fight.cardId > 0 ? CardTemplateVODataCenter::GetTemplateVO(fight.cardId, true) : nullptr;
  if (card) CommonRewardPanel::AddItem(card->itmeType, card->itmeID, card->itmeNum);
  return HasWantedPiece(fight.rewardDataList) || CardHasWantedPiece(fight.cardId);
}

}  // namespace

bool HasWantedPiece(const Shared<List<Shared<RewardData>>>& rewards) {
  const auto piece = OrnamentDataCenter::State().wantedPiece;
  return piece && std::ranges::any_of(ItemsOf(rewards), [&](const auto& reward) {
           // The kind is compared as well as the id, since an id alone does not tell what sort of
           // item it is.
           return EItemType{reward->rewardKind} == EItemType::ornaments &&
                  reward->rewardId == piece->ornamentsID;
         });
}

bool CardHasWantedPiece(int32_t card) {
  const auto piece = OrnamentDataCenter::State().wantedPiece;
  // The row stays null without a wanted piece or a card, so testing it also covers the use of
  // piece below.
  const auto row = piece && card > 0 ? CardTemplateVODataCenter::GetTemplateVO(card, true) : nullptr;
  return row && EItemType{row->itmeType} == EItemType::ornaments && row->itmeID == piece->ornamentsID;
}

void AutoRaid::Start() {
  // A second start would clear the spoils gathered so far.
  if (IsRunning()) return;
  CommonRewardPanel::Clear();
  step_ = kLooksForPiece;
}

void AutoRaid::Update() {
  // Called each frame, so this test limits every round to one request.
  if (step_ != kLooksForPiece) return;
  const auto piece = FirstMissingPiece();
  if (!piece) return Finish();
  OrnamentDataCenter::WantPiece(piece);
  // The step must change before the request is built, because FinishUnlessDone remembers the step
  // it finds.
  step_ = kWaitsForRivals;
  OrnamentCGMessage::CG_Grab_RoleList(piece->ornamentsID, kFirstRivals, true, FinishUnlessDone());
}

void AutoRaid::SetAutoGrabRoleInfoList(const Shared<GC_Grab_RoleInfoList_Msg>& msg) {
  const auto rival =
      FirstWhere(ItemsOf(msg->grabRoleInfoList), [](const auto& each) { return each->type == kAutomaton; });
  if (!rival) return Finish();
  step_ = kWaitsForResult;
  OrnamentCGMessage::CG_Grab_OrnamentsChip(rival->rolekey,
                                           OrnamentDataCenter::State().wantedPiece->ornamentsID, kFiveTimes,
                                           true, FinishUnlessDone());
}

// What came after the piece is not counted.
void AutoRaid::SetAutoGrabResult(const Shared<GC_Grab_Result_Msg>& msg) {
  for (const auto& fight : ItemsOf(msg->rewardsList)) {
    // If the third of five fights brings the piece, the spoils of the last two are not listed.
    if (CollectSpoils(*fight)) break;
  }
  step_ = kLooksForPiece;
}

void AutoRaid::Finish() {
  Stop();
  CommonRewardPanel::ShowList();
}

RequestEnded AutoRaid::FinishUnlessDone() {
  // Holds the run weakly and notes its step. A failure that arrives after the run has moved on,
  // stopped or been destroyed does nothing.
  return [run = std::weak_ptr(self_), step = step_](const RequestEnd& end) {
    const auto self = run.lock();
    if (self && end != RequestEnd::Done && (*self)->step_ == step) (*self)->Finish();
  };
}

}  // namespace game::ornaments
