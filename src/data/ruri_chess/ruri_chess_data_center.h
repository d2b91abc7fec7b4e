#pragma once

#include <cstdint>
#include <vector>

#include "protocol/elitenew.h"

namespace game {

struct CBNTemplateVO;

// The round board that is explored point by point. Point 0 is the centre; point k of ring r has the id
// r * ringRate + k.
class RuriChessDataCenter {
 public:
  using Points = std::vector<int32_t>;
  static constexpr int32_t maxRing = 4;
  static constexpr int32_t ringMaxPoint = 5;  // the last position of a ring
  static constexpr int32_t ringRate = 10;
  static constexpr int32_t shieldPoint[] = {41, 43, 45};  // not shown

  // The last full answer, as later ones have changed it; null before the first.
  static const Shared<GC_Elitenew_Info_Msg>& ElitenewData();
  static void ReplacePointData(const Shared<ElitenewInfoBean>& infoBean);  // adds none
  static bool IsPointOpen(int32_t pointId);
  static Ptr<const CBNTemplateVO> GetCBNTemplate();

  // Neighbours. The outer ring connects only inwards.
  static Points GetPointOutRingIndex(int32_t curIndex);
  static Points GetPointInsideRingIndex(int32_t curIndex);
  static Points GetPointLeftIndex(int32_t curIndex);
  static Points GetPointRightIndex(int32_t curIndex);
  static Points GetCanMoveIndexs(int32_t curIndex);  // all four, in this order

  // A line is lit when either of its ends is open.
  static bool CanMoveToRight(int32_t curIndex);
  static bool CanMoveToInside(int32_t curIndex);
};

}  // namespace game
