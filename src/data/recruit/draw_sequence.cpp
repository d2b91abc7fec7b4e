#include "data/recruit/draw_sequence.h"

#include "data/lists.h"

// Callbacks are copied and called last, since the screen may clear the sequence from within them.
namespace game {

bool DrawSequence::TakeRequest() {
  if (recruitStatus != TenRecruitStatus::START) return false;
  recruitStatus = TenRecruitStatus::WAIT;
  return true;
}

void DrawSequence::AddBatch(const std::vector<Shared<RecruitHeroInfo>>& heroes) {
  curShowIndex = 0;
  ++curRecruitTimes;
  curRecruitHeroData = heroes;
  allRecruitHeroData.push_back({heroes});
}

void DrawSequence::ShowNext() {
  if (recruitResultStatus != RecruitResultStatus::SHOW) return;
  recruitResultStatus = RecruitResultStatus::WAIT;
  const auto hero = EntryAt(curRecruitHeroData, curShowIndex++);
  if (allRecruitHeroData.empty()) return;
  if (const auto show = showRecruitResult; hero && show) return show(hero);
  if (curRecruitTimes >= allRecruitTimes) return End();
  const bool paused = recruitStatus == TenRecruitStatus::PAUSE;
  if (paused) recruitResultStatus = RecruitResultStatus::PAUSE;
  const auto finish = showHeroFinish;
  finish(!paused);
}

void DrawSequence::End() {
  recruitStatus = TenRecruitStatus::END;
  recruitResultStatus = RecruitResultStatus::END;
  const auto finish = showHeroFinish;
  finish(false);
}

}  // namespace game
