/*
 * Answers what several arena panels ask: whether a match may begin, how a dan is drawn, and where
 * a change of points puts the player. It keeps no state, but reads the arena's shared state and
 * the setting rows. WhyNoMatch needs the season data to be loaded.
 */
#include "features/cross_arena/arena_rules.h"

#include <algorithm>

#include "core/deadline.h"
#include "engine/text.h"
#include "shell/texts.h"

namespace game::cross_arena {
namespace {

using Arena = CrossArenaDataCenter;

// A missing row and a value that is no number both count as 0.
int64_t Setting(int32_t id) {
  const auto row = CrossArenaConsTemplateVODataCenter::GetTemplateVO(id, true);
  return row ? ParseNumber<int64_t>(row->value).value_or(0) : 0;
}

}  // namespace

void ShowDan(UITextureCtrl& badge, Ptr<const CrossArenaCodeTemplateVO> dan) {
  // Without a dan the badge is hidden, and a later call with one shows it again.
  badge.node().SetActive(dan != nullptr);
  if (!dan) return;
  badge.SetTexture(dan->rankIcon);
  Arena::SetSmallDanIcon(badge.node(), dan->rankLevel);
}

std::string NameOf(Ptr<const CrossArenaCodeTemplateVO> dan) { return dan ? TextOf(dan->rankName) : ""; }

std::string_view WhyNoMatch() {
  constexpr int32_t kQuietEnd = 4;  // the setting's id: how long before its end a season begins no match
  const CrossArenaState& season = Arena::State();
  // With an end at 10000 and a setting of 600, 9400 still allows a match and 9401 doesn't.
  if (ServerNow() > season.endTime - Setting(kQuietEnd)) return "crossArena98";
  // fightCountdown is a moment, not a duration, and that moment itself still refuses.
  if (season.crossArenaMainPanelData->fightCountdown >= ServerNow()) return "crossArena94";
  return {};
}

std::string_view LackingTeams() {
  if (!Arena::IsCanFight(*Arena::LoadFormations(ArenaFormationType::FIGHT, /*isCheck=*/true)))
    return "crossArena102";
  if (!Arena::IsCanFight(*Arena::LoadFormations(ArenaFormationType::DEFENSE, /*isCheck=*/true)))
    return "crossArena103";
  return {};
}

// Takes the points from before the change. With a dan from 1200 and the next from 1500,
// After(1180, 30) gives from 0, as 1180 lies below the dan, to 10 and full 300.
Standing Standing::After(int32_t points, int32_t change) {
  const auto dan = Arena::GetDanInfoByScore(points + change);
  if (!dan) return {};
  const auto next = Arena::GetDanInfoByScore(dan->codeTop + 1);
  // Above the highest dan the lookup gives the same row again.
  const bool is_highest = next == dan;
  return {.dan = dan,
          .next = is_highest ? nullptr : next,
          .from = std::max(points - dan->codeLower, 0),
          .to = points + change - dan->codeLower,
          .full = is_highest ? 0 : next->codeLower - dan->codeLower};
}

}  // namespace game::cross_arena
