/*
 * Turns levels and states of a membership into image numbers and shows one image for the level and
 * one for the year. The yellow membership gets its turn only if the blue one yields neither image.
 * With 0 for both, the whole node is hidden.
 */
#include "widgets/players/diamond_marks.h"

#include <algorithm>
#include <utility>

#include "engine/scene/component_class.h"
#include "widgets/parts/show.h"

namespace game {
namespace {

const ComponentClass<UIBlueDiamondCtrl> kDiamondsClass;

constexpr int32_t kYearly = 128, kKindBits = kYearly - 1, kLuxuryYellow = 32;
constexpr int32_t kBlueYear = 9040301, kYellow = 9040500, kYellowLuxury = 9040510, kYellowYear = 9040701;
constexpr int32_t kLeastYellowStatus = 3;  // anything less is no membership

// By kind, the number before that of the first level. The last three have run out.
constexpr std::pair<int32_t, int32_t> kBlueLevels[] = {{16, 9040000}, {32, 9040100}, {64, 9040200},
                                                       {2, 9041000},  {4, 9041100},  {8, 9041200}};

}  // namespace

int32_t UIBlueDiamondCtrl::GetBlueVipImgID(int32_t level, int32_t state) {
  // The mask takes off the year's bit: state 144 is 128 + 16, so at level 3 it gives 9040000 + 3.
  // Several kinds at once match no entry and give 0.
  const auto kind = std::ranges::find(kBlueLevels, state & kKindBits, &std::pair<int32_t, int32_t>::first);
  return level < 1 || kind == std::end(kBlueLevels) ? 0 : kind->second + level;
}

int32_t UIBlueDiamondCtrl::GetBlueYearVipImgID(int32_t state) { return state & kYearly ? kBlueYear : 0; }

int32_t UIBlueDiamondCtrl::GetYellowVIPImageID(int32_t level, int32_t status) {
  if (level < 1 || status < kLeastYellowStatus) return 0;
  // At level 2, status 3 gives 9040502, and status 35, which has the bit 32, gives 9040512.
  return (status & kLuxuryYellow ? kYellowLuxury : kYellow) + level;
}

int32_t UIBlueDiamondCtrl::GetYellowYearImageID(int32_t status) { return status & kYearly ? kYellowYear : 0; }

void UIBlueDiamondCtrl::SetBlueVipInfo(const HallMembership& player) {
  int32_t level = GetBlueVipImgID(player.blue_level, player.blue_state);
  // The level is tested here because GetBlueYearVipImgID() looks at the state alone.
  int32_t year = player.blue_level > 0 ? GetBlueYearVipImgID(player.blue_state) : 0;
  if (level == 0 && year == 0 && player.yellow_level > 0) {
    level = GetYellowVIPImageID(player.yellow_level, player.yellow_state);
    year = GetYellowYearImageID(player.yellow_state);
  }
  node().SetActive(level > 0 || year > 0);
  part::ShowImage(bgBlueVipImage, level);
  part::ShowImage(bgyearImage, year);
}

}  // namespace game
