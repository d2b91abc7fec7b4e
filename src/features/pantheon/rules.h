#pragma once

#include <span>
#include <string>
#include <vector>

#include "data/items/cost.h"
#include "data/pantheon/pantheon_data_center.h"

// The decisions of the pantheon's screens, apart from their widgets.
namespace game {
struct SkillTemplateVO;
}

namespace game::pantheon {

const statueConsTemplateVO& Settings();
Cost CostOf(std::span<const int32_t> columns);  // kind, id, count
Cost DrawCost(int32_t draws);

std::string Percentage(int32_t value);  // of the tables' whole

// The number of a quality's glow: the first one is blue, as the plainest parts are.
constexpr int32_t GlowOf(int32_t quality) { return quality - 1; }

// What one draw brought.
struct DrawCardResultData : Record {
  Shared<RewardData> reward;
  bool isFirst = false;           // never held before
  std::vector<int32_t> partList;  // the parts of its statue that the player has
};
using Draws = List<Shared<DrawCardResultData>>;
Shared<Draws> LastDraws();

// What is asked of the server to break these units up: each stack once.
Shared<List<Shared<PartResolveNData>>> ResolveList(const std::vector<PantheonPackPartsData>& chosen);
int32_t YieldOf(const std::vector<PantheonPackPartsData>& chosen);
// The units that a quick fill adds: those up to the quality, in their order, while there is room.
std::vector<PantheonPackPartsData> QuickFill(const std::vector<PantheonPackPartsData>& offered,
                                             const std::vector<PantheonPackPartsData>& chosen,
                                             int32_t highest_quality, size_t room_for);

// Attempts at a part's next star, alone or ten at once, and how each ends.
enum AttemptState { kProgress, kStage, kStar };
constexpr int32_t kTenAttempts = 10;
Cost AttemptCost(const statuePartsStarTemplateVO& row, int32_t times);

// The battle-start skill of a statue at this level.
Ptr<const SkillTemplateVO> SkillAt(int32_t statueId, int32_t level);
// The effects that a level or a skill has at this level, as text keys.
std::vector<std::string> SkillEffectsAt(const statueTemplateVO& statue, int32_t level);
// Those of the extra effects that the way from one level to another has opened.
std::vector<std::string> OpenedEffects(const statueTemplateVO& statue, int32_t from, int32_t to);

}  // namespace game::pantheon
