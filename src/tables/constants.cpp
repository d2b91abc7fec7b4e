#include "tables/rows/all_star.h"
#include "tables/rows/base.h"
#include "tables/rows/club.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Looked up each time, since the tables may be loaded anew.
template <class Row>
Ptr<const Row> FirstRow() {
  return DataCenter<Row>::GetTemplateVO(1, true);
}

// One unit of a column as a float. Everything is multiplied by it: dividing could differ in the last bit.
template <int32_t constantTemplateVO::*column>
float Unit() {
  return 1.0f / static_cast<float>((*StaticDataCenter::GetConstVO()).*column);
}

}  // namespace

Ptr<const constantTemplateVO> StaticDataCenter::GetConstVO() { return FirstRow<constantTemplateVO>(); }
Ptr<const ClubGeneralTemplateVO> StaticDataCenter::GetClubConstVO() {
  return FirstRow<ClubGeneralTemplateVO>();
}
Ptr<const AllStarConstantTemplateVO> StaticDataCenter::GetAllStarVO() {
  return FirstRow<AllStarConstantTemplateVO>();
}

int32_t StaticDataCenter::maxFormationSize() { return GetConstVO()->maxFormationSize; }
int32_t StaticDataCenter::pvpBattleHeroSize() { return GetConstVO()->pvpBattleHeroSize; }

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
