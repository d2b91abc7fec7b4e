#include "tables/rows/constants.h"
#include "tables/rows/all_star.h"
#include "tables/rows/clubs.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Row 1 of a table, kept from the first time that it is there.
template <class Row>
Ptr<const Row> FirstRow() {
  static Ptr<const Row> row;
  if (!row) row = DataCenter<Row>::GetTemplateVO(1, true);
  return row;
}

// One unit of a column as a float. Everything is multiplied by it: dividing could differ in the last bit.
template <int32_t constantTemplateVO::*column>
float Unit() {
  static float unit = 0;
  if (unit == 0)
    unit = 1.0f / static_cast<float>((*constantTemplateVODataCenter::GetTemplateVO(1, true)).*column);
  return unit;
}

template <int32_t constantTemplateVO::*column>
int32_t Count() {
  static int32_t count = 0;
  if (count == 0) count = (*StaticDataCenter::GetConstVO()).*column;
  return count;
}

}  // namespace

Ptr<const constantTemplateVO> StaticDataCenter::GetConstVO() { return FirstRow<constantTemplateVO>(); }
Ptr<const ClubGeneralTemplateVO> StaticDataCenter::GetClubConstVO() {
  return FirstRow<ClubGeneralTemplateVO>();
}
Ptr<const AllStarConstantTemplateVO> StaticDataCenter::GetAllStarVO() {
  return FirstRow<AllStarConstantTemplateVO>();
}

int32_t StaticDataCenter::maxFormationSize() { return Count<&constantTemplateVO::maxFormationSize>(); }
int32_t StaticDataCenter::pvpBattleHeroSize() { return Count<&constantTemplateVO::pvpBattleHeroSize>(); }

float StaticDataCenter::GetPercent(int32_t chance) {
  return Unit<&constantTemplateVO::chance>() * static_cast<float>(chance);
}
float StaticDataCenter::GetTime(int32_t time) {
  return Unit<&constantTemplateVO::time>() * static_cast<float>(time);
}
float StaticDataCenter::GetFrameTime(int32_t frame) {
  return Unit<&constantTemplateVO::frameRate>() * static_cast<float>(frame);
}
std::vector<float> StaticDataCenter::GetFrameTime(std::span<const int32_t> frames) {
  std::vector<float> times;
  for (const int32_t frame : frames) times.push_back(GetFrameTime(frame));
  return times;
}

}  // namespace game
