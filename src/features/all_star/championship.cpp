/*
 * Gives the championship's screens a clock that follows the shared state, a reader for prizes
 * written as text and a way to request a recorded fight. The clock draws itself again on each
 * update of that state, while the two functions work from their arguments alone.
 */
#include "features/all_star/championship.h"

#include <algorithm>

#include "core/numbers.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/component_class.h"
#include "enums/battle.h"
#include "framework/panels/screen_part.h"
#include "protocol/pvp.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

// Which stage runs, and what is left of it. The piece is `StageClock`.
class StageClock : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CrossServAllStarDataUpdate, &StageClock::Redraw); }

 private:
  void Redraw() {
    const CrossAllStarState& championship = WorldStars::State();
    UICountDownTimer& timer = *node().GetComponent<UICountDownTimer>();
    // A negative status counts as stage 0, so the joined name never holds a minus sign.
    const int32_t stage = std::max(static_cast<int32_t>(championship.crtStatus), 0);
    timer.ShowAs(Join("WorldStar_Stage", stage));
    timer.StartCountDown(championship.statusCountDown);
  }
};
const ComponentClass<StageClock> kClockClass;

}  // namespace

Rewards PrizeOf(std::string_view text) {
  const std::vector<int32_t> parts = MUtils::SplitToIntList(text, ",");
  // The text has the id first but an amount takes the kind first, so "7,1,50" becomes {1, 7, 50}.
  // Fewer than three numbers give no prize, and further ones are ignored.
  return parts.size() < 3 ? Rewards() : Rewards{{parts[1], parts[0], parts[2]}};
}

void Replay(EmBattleResultStatus kind, int64_t report, WayBack back, std::optional<bool> won) {
  // BeginFight stands among the arguments, so it has run before the request is made.
  PvpCGMessage::CG_PVP_Battle_Report(static_cast<int32_t>(kind), report, true,
                                     BeginFight({.type = BattleType::CROSSSERVER_ALLSTAR_BATTLE,
                                                 .back = std::move(back),
                                                 .report = Join(report),
                                                 .isWon = won}));
}

}  // namespace game::all_star
