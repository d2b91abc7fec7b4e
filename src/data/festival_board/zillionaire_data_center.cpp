/*
 * Keeps one login's copy of the dice board, filled by the server's answers. A throw takes effect
 * in two steps: its answer is first held and published, and CommitThrow later moves the position,
 * score, levels and dice count into the state. A new answer about the whole board replaces all
 * that and drops a throw still held, because it already contains the result. AllGridData wraps the
 * same records as AllGridList, so a level set through one shows in the other. Whoever changes the
 * dice count or the countdown must refresh the red point afterwards.
 */
#include "data/festival_board/zillionaire_data_center.h"

#include <algorithm>

#include "core/calendar.h"
#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/items/holding.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data_types/TimeLimitEntryUpdate.h"
#include "data_types/ZillionaireBuyDice.h"
#include "data_types/ZillionaireGiftBag.h"
#include "data_types/ZillionaireInit.h"
#include "data_types/ZillionaireIntegralList.h"
#include "data_types/ZillionaireThrowDice.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "tables/by_column.h"
#include "tables/rows/festival_board.h"

namespace game {
namespace {

PerLogin<ZillionaireState> zillionaire;

// Takes the last row's level, not the largest, so it is the maximum only while the rows of a
// reward come in rising level order. Without rows the answer is 0.
template <class Row>
int32_t LastGridLevel(int32_t rewardId) {
  const auto rows = AllBy<&Row::rewardId>(rewardId);
  return rows.empty() ? 0 : rows.back()->level;
}

template <class Row>
void TakeGridLevel(const ZillionaireGridData& grid, Ptr<const Row>& held, int32_t& count,
                   int32_t Row::*column) {
  const auto row = FirstBy<&Row::rewardId, &Row::level>(grid.gridTemplate->rewardId, grid.chessGird->level);
  if (!row) return;
  held = row;
  count = (*row).*column;
}

// Whatever is not a normal award is read as an integral grid, which holds because both callers
// stop first unless IsShowLevel is set.
void TakeGridReward(ZillionaireGridData& grid) {
  if (grid.gridType == ZillionaireGridType::NormalAwardGrid) {
    TakeGridLevel(grid, grid.normalGirdAwardTemplate, grid.ItemNum, &ChessRewardTemplateVO::item);
  } else {
    TakeGridLevel(grid, grid.integralGridAwardTemplate, grid.IntegralNum, &ChessFractionTemplateVO::integral);
  }
}

void TakeLevel(const ChessGrild& change) {
  if (const auto grid = ZillionaireDataCenter::GetGridDataByID(change.grildId)) grid->SetLevel(change.level);
}

// Event ids are the enum's numbers: 4, 5 and 6 act at once, while 1, 2, 3 and 7 wait for the next
// throw.
bool IsImmediateDestiny(int32_t eventId) {
  using enum ZillionaireDestinyResult;
  const ZillionaireDestinyResult result{eventId};
  return result == RandomGirdLevelAddOne || result == RandomGridLevelMinusOne || result == ReturnStartPoint;
}

void HoldThrow(const Shared<GC_ChessPlay_Operate_Msg>& msg) {
  zillionaire->thrown = msg;
  zillionaire->CurrentEventID = msg->eventId;
  Publish(EmDataType::ZillionaireThrowDice, {msg});
}

const AnswerHandlers kZillionaireHandlers{ZillionaireDataCenter::ReceiveZillionaireInitMsg,
                                          ZillionaireDataCenter::ReceiveZillionaireRollDIceMsg,
                                          ZillionaireDataCenter::ReceiveZillionaireGiftBagMsg,
                                          ZillionaireDataCenter::ReceiveZillionaireIntegralListMsg};

// Counts the normal dice alone. A held throw changes the number only in CommitThrow.
const Registered<Holding> kFestivalDice{
    {EItemType::ZillionaireDice, kAsCell, [](int32_t) -> int64_t { return zillionaire->NormalDiceNum; }}};

bool IsFestivalOn() { return !zillionaire->ZillionaireCountdown.Passed(); }
const Registered<TopicFunction> kFestivalFunction{
    {.id = EmFunctionID::Zillionaire, .has_data = IsFestivalOn}};

}  // namespace

// After an early return gridType is still None and IsShowLevel false, which turns SetLevel into a
// no-op.
ZillionaireGridData::ZillionaireGridData(Shared<ChessGrild> grid) : chessGird(std::move(grid)) {
  if (!chessGird) return;
  gridTemplate = ChessLatticeTemplateVODataCenter::GetTemplateVO(chessGird->grildId, true);
  if (!gridTemplate) {
    KXDebug::LogUI(Join("ChessLatticeTemplateVO is null :", chessGird->grildId));
    return;
  }
  gridType = ZillionaireGridType{gridTemplate->latticeType};
  const bool gives_items = gridType == ZillionaireGridType::NormalAwardGrid;
  IsShowLevel = gives_items || gridType == ZillionaireGridType::IntegralGrid;
  if (!IsShowLevel) return;
  MaxGridLevel = gives_items ? LastGridLevel<ChessRewardTemplateVO>(gridTemplate->rewardId)
                             : LastGridLevel<ChessFractionTemplateVO>(gridTemplate->rewardId);
  TakeGridReward(*this);
}

void ZillionaireGridData::SetLevel(int32_t level) {
  if (!IsShowLevel) return;
  // Writes into the record shared with AllGridList. With MaxGridLevel 3, a level of 5 is stored as
  // 3, and the reward row is then looked up for 3.
  chessGird->level = std::min(level, MaxGridLevel);
  TakeGridReward(*this);
}

ZillionaireState& ZillionaireDataCenter::State() { return *zillionaire; }

void ZillionaireDataCenter::SendZillionaireMessage(ZillionaireMessageType message, int32_t value,
                                                   const RequestEnded& ended) {
  // Clears the number left by an earlier throw, so that it cannot be taken for this one's; a
  // ThrowDiceNum message sets it anew.
  State().ThrowDiceNum = 0;
  ChessplayCGMessage::CG_ChessPlay_Operate(static_cast<int32_t>(message), value, true, ended);
}

void ZillionaireDataCenter::ReceiveZillionaireInitMsg(const Shared<GC_ChessPlay_Msg>& msg) {
  ZillionaireState& board = State();
  board.thrown = nullptr;
  board.RandomGridLevelChangeList.clear();
  board.ZillionaireCountdown = msg->endTime;
  board.CurrentGridID = msg->nowGrild;
  board.CurrentIntegral = msg->nowScore;
  board.CurrentEventID = msg->eventId;
  board.NormalDiceNum = msg->griddleCount;
  board.AnyDiceNum = msg->allocateGriddleCount;
  board.AlreadyBuyDiceNum = msg->buyGriddleCount;
  HoldCurrentEvent();
  board.AllGridList = ItemsOf(msg->ChessGrildList);
  // Sorted before BuildAllGridData, which carries this order over into AllGridData.
  std::ranges::stable_sort(board.AllGridList, {}, [](const auto& grid) { return grid->grildId; });
  BuildAllGridData();
  DispatchZillionaireRedPoint();
  Publish(EmDataType::ZillionaireInit, {msg});
  Publish(EmDataType::TimeLimitEntryUpdate);
  if (!msg->endTime.Passed())  // the next festival follows
    AskAtEnd("FestivalBoard", msg->endTime, [] { ChessplayCGMessage::CG_ChessPlay(); });
}

// Throws and random level changes wait for CommitThrow, while purchases and plain counter changes
// apply at once.
void ZillionaireDataCenter::ReceiveZillionaireRollDIceMsg(const Shared<GC_ChessPlay_Operate_Msg>& msg) {
  using enum ZillionaireMessageType;
  ZillionaireState& board = State();
  switch (ZillionaireMessageType{msg->type}) {
    case ThrowNormalDice:
    case ThrowAnyDice: HoldThrow(msg); break;
    case BuyNormalDice:
      // The fields change meaning with the type: for a purchase extendValue is the stock of normal
      // dice, for a normal throw value is.
      board.NormalDiceNum = msg->extendValue;
      board.AlreadyBuyDiceNum = msg->value;
      Publish(EmDataType::ZillionaireBuyDice, {msg});
      break;
    case RnadomGirdLevelChange: board.RandomGridLevelChangeList = ItemsOf(msg->CrossChessGrildList); break;
    case AnyDiceNumChange: board.AnyDiceNum = msg->value; break;
    case NormalDiceNumChange: board.NormalDiceNum = msg->value; break;
    case ThrowDiceNum: board.ThrowDiceNum = msg->value; break;
  }
  DispatchZillionaireRedPoint();
}

void ZillionaireDataCenter::ReceiveZillionaireGiftBagMsg(const Shared<GC_ChessPlay_Gift_Msg>& msg) {
  State().ZillionaireGiftBagList = ItemsOf(msg->chessPlayGiftList);
  Publish(EmDataType::ZillionaireGiftBag, {msg});
}

void ZillionaireDataCenter::ReceiveZillionaireIntegralListMsg(
    const Shared<GC_ChessPlay_Score_Award_List_Msg>& msg) {
  State().ZillionaireIntegralList = ItemsOf(msg->chessPlayScoreAwardList);
  Publish(EmDataType::ZillionaireIntegralList, {msg});
}

void ZillionaireDataCenter::CommitThrow() {
  ZillionaireState& board = State();
  // Taking the throw out of the state makes a second call do nothing until another throw arrives.
  const auto thrown = std::exchange(board.thrown, nullptr);
  if (!thrown) return;
  HoldCurrentEvent();
  board.CurrentGridID = thrown->nowGrild;
  board.CurrentIntegral = thrown->nowScore;
  // The random changes go first, so if the last crossed grid is among them, the level from the
  // throw's own list stands. Of the crossed grids only that last one is updated.
  for (const auto& change : std::exchange(board.RandomGridLevelChangeList, {})) TakeLevel(*change);
  const auto& way = ItemsOf(thrown->CrossChessGrildList);
  if (!way.empty()) TakeLevel(*way.back());
  if (!IsChosen(*thrown)) {
    board.NormalDiceNum = thrown->value;
  } else {
    board.AnyDiceNum = thrown->value;
    // It takes none of the normal dice, but its points may have earned some.
    if (!ItemsOf(thrown->effectsRewardList).empty()) board.NormalDiceNum = thrown->extendValue;
  }
  DispatchZillionaireRedPoint();
}

// Event 1 is cached as 1; event 5 acts at once and is cached as 0, so the next throw finds nothing
// pending.
void ZillionaireDataCenter::HoldCurrentEvent() {
  State().CacheEventID = IsImmediateDestiny(State().CurrentEventID) ? 0 : State().CurrentEventID;
}

Shared<ZillionaireGridData> ZillionaireDataCenter::GetGridDataByID(int32_t gridId) {
  return FirstWhere(State().AllGridData,
                    [=](const auto& grid) { return grid->chessGird->grildId == gridId; });
}

// Makes new wrappers, so a grid taken from GetGridDataByID before a rebuild is no longer the one
// in the list.
void ZillionaireDataCenter::BuildAllGridData() {
  State().AllGridData.clear();
  for (const auto& grid : State().AllGridList)
    State().AllGridData.push_back(MakeShared<ZillionaireGridData>(grid));
}

void ZillionaireDataCenter::DispatchZillionaireRedPoint() {
  SetDot(EmRedPointType::Zillionaire, State().NormalDiceNum > 0 && !State().ZillionaireCountdown.Passed());
}

}  // namespace game
