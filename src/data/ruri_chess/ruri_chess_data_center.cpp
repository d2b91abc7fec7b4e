/*
 * Holds the run on the board as the server last told it and works out how the board's points
 * connect. A full info answer replaces the run, while the later answers change it in place and are
 * dropped, unpublished, when HasBase refuses them. The neighbour functions are plain arithmetic on
 * point ids and return an empty list where there is no neighbour. The checks for lit lines combine
 * them with the open points of the run.
 */
#include "data/ruri_chess/ruri_chess_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/has_base.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/RuriChessGC_Elitenew_Info.h"
#include "data_types/RuriChessGC_Elitenew_explore.h"
#include "data_types/RuriChessGC_Elitenew_getReward.h"
#include "data_types/RuriChessGC_Elitenew_giveUpCard.h"
#include "data_types/RuriChessGC_Elitenew_shop_select.h"
#include "protocol/answers.h"
#include "tables/rows/ruri_chess.h"

namespace game {
namespace {

using Chess = RuriChessDataCenter;

// Six positions, 0 to 5, so ring 1 has the ids 10 to 15 and the ids 16 to 19 are unused.
constexpr int32_t kPointsOfRing = Chess::ringMaxPoint + 1;

PerLogin<Shared<GC_Elitenew_Info_Msg>> chess_run;

int32_t RingOf(int32_t point) { return point / Chess::ringRate; }

// Steps wrap around within the ring: from 15 one step leads to 10 + (5 + 1) % 6 = 10. A step to
// the left is given as five to the right, so the remainder is never taken of a negative number.
Chess::Points AlongRing(int32_t point, int32_t steps) {
  if (point == 0 || RingOf(point) == Chess::maxRing) return {};
  // The braces make a list that holds this one id; parentheses would make a list of that length.
  return {RingOf(point) * Chess::ringRate + (point % Chess::ringRate + steps) % kPointsOfRing};
}

bool IsLineLit(int32_t point, const Chess::Points& other_end) {
  return Chess::IsPointOpen(point) || std::ranges::any_of(other_end, Chess::IsPointOpen);
}

// -1 for a point that the run lacks.
int32_t IndexOfPoint(int32_t id) {
  if (!*chess_run) return -1;
  return IndexWhere(ItemsOf((*chess_run)->elitenewInfoBean),
                    [=](const auto& point) { return point->posId == id; });
}

void GC_Elitenew_Info(const Shared<GC_Elitenew_Info_Msg>& msg) {
  *chess_run = msg;
  Publish(EmDataType::RuriChessGC_Elitenew_Info, {msg});
}

void GC_Elitenew_explore(const Shared<GC_Elitenew_explore_Msg>& msg) {
  // This shares the run with chess_run rather than copying its fields, so the changes below show
  // in ElitenewData.
  const auto run = *chess_run;
  if (!HasBase(run, *msg)) return;
  run->tili = msg->tili;
  run->keyNum = msg->keyNum;
  run->state = msg->state;
  run->urgent = msg->urgent;
  Chess::ReplacePointData(msg->elitenewInfoBean);
  Publish(EmDataType::RuriChessGC_Elitenew_explore, {msg});
}

void GC_Elitenew_shop_select(const Shared<GC_Elitenew_shop_select_Msg>& msg) {
  const auto run = *chess_run;
  if (!HasBase(run, *msg)) return;
  run->hero = msg->hero;
  run->fightRes = msg->fightRes;
  Publish(EmDataType::RuriChessGC_Elitenew_shop_select, {msg});
}

void GC_Elitenew_getReward(const Shared<GC_Elitenew_getReward_Msg>& msg) {
  if (!HasBase(*chess_run, *msg)) return;
  (*chess_run)->state = msg->state;
  Publish(EmDataType::RuriChessGC_Elitenew_getReward, {msg});
}

void GC_Elitenew_giveUpCard(const Shared<GC_Elitenew_giveUpCard_Msg>& msg) {
  if (!HasBase(*chess_run, *msg)) return;
  (*chess_run)->fightRes = msg->fightRes;
  Publish(EmDataType::RuriChessGC_Elitenew_giveUpCard, {msg});
}

const AnswerHandlers kChessHandlers{GC_Elitenew_Info, GC_Elitenew_explore, GC_Elitenew_shop_select,
                                    GC_Elitenew_getReward, GC_Elitenew_giveUpCard};

}  // namespace

const Shared<GC_Elitenew_Info_Msg>& Chess::ElitenewData() { return *chess_run; }

void Chess::ReplacePointData(const Shared<ElitenewInfoBean>& infoBean) {
  const int32_t index = IndexOfPoint(infoBean->posId);
  // An index of 0 or more also proves that there is a run, so it must be checked before the run is
  // dereferenced. IsPointOpen relies on the same order.
  if (index >= 0) (*ElitenewData()->elitenewInfoBean)[static_cast<size_t>(index)] = infoBean;
}

bool Chess::IsPointOpen(int32_t pointId) {
  const int32_t index = IndexOfPoint(pointId);
  return index >= 0 && EntryAt(*ElitenewData()->elitenewInfoBean, index)->isOpen > 0;
}

// Null without a run, so callers must check before they use the row.
Ptr<const CBNTemplateVO> Chess::GetCBNTemplate() {
  return ElitenewData() ? CBNTemplateVODataCenter::GetTemplateVO(ElitenewData()->modelId, true) : nullptr;
}

// The centre connects to all six points of ring 1, 10 to 15. Elsewhere the position stays and the
// ring grows, as from 12 to 22, until ring 4, which has nothing outside it.
Chess::Points Chess::GetPointOutRingIndex(int32_t curIndex) {
  if (curIndex != 0) return RingOf(curIndex) < maxRing ? Points{curIndex + ringRate} : Points();
  Points first_ring;
  for (int32_t position = 0; position < kPointsOfRing; ++position) first_ring.push_back(ringRate + position);
  return first_ring;
}

// Every point of ring 1 leads to the centre; further out the position stays, as from 23 to 13.
Chess::Points Chess::GetPointInsideRingIndex(int32_t curIndex) {
  if (curIndex == 0) return {};
  return {RingOf(curIndex) == 1 ? 0 : curIndex - ringRate};
}

Chess::Points Chess::GetPointLeftIndex(int32_t curIndex) { return AlongRing(curIndex, kPointsOfRing - 1); }
Chess::Points Chess::GetPointRightIndex(int32_t curIndex) { return AlongRing(curIndex, 1); }

// Lists the links of the board whether or not the points are open: 12 gives 22, 0, 11, 13, and 41
// gives only 31.
Chess::Points Chess::GetCanMoveIndexs(int32_t curIndex) {
  Points all;
  for (const auto side :
       {GetPointOutRingIndex, GetPointInsideRingIndex, GetPointLeftIndex, GetPointRightIndex}) {
    for (const int32_t point : side(curIndex)) all.push_back(point);
  }
  return all;
}

// Right and inward lines cover the whole board, since the left line of 12 is the right one of 11
// and its outward line is the inward one of 22.
bool Chess::CanMoveToRight(int32_t curIndex) { return IsLineLit(curIndex, GetPointRightIndex(curIndex)); }
bool Chess::CanMoveToInside(int32_t curIndex) {
  return IsLineLit(curIndex, GetPointInsideRingIndex(curIndex));
}

}  // namespace game
