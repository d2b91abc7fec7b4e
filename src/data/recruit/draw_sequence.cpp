/*
 * Steps through a series of draws by means of two states: requests_ says whether a batch is due,
 * showing_ whether a hero is. Begin() makes the first batch due, TakeRequest() hands that out
 * once, and AddBatch() stores the heroes that came. Each ShowHero() then lets one ShowNext() pass,
 * which shows a hero or closes the batch.
 */
#include "data/recruit/draw_sequence.h"

#include "data/lists.h"

// Callbacks are copied and called last, since the screen may clear the sequence from within them.
namespace game {

void DrawSequence::Begin(int64_t batches, bool with_gems, Screen screen) {
  Clear();
  batches_ = batches;
  with_gems_ = with_gems;
  screen_ = std::move(screen);
  requests_ = TenRecruitStatus::START;
}

// A batch that is due but not yet taken cannot be paused, since that would lose its START.
void DrawSequence::Pause() {
  if (requests_ == TenRecruitStatus::WAIT) requests_ = TenRecruitStatus::PAUSE;
}

bool DrawSequence::GoOn() {
  if (requests_ != TenRecruitStatus::PAUSE) return false;
  requests_ = TenRecruitStatus::WAIT;
  // While heroes are still being shown, lifting the pause is enough: ShowNext() will find no pause
  // and report true to finish_batch.
  return showing_ == RecruitResultStatus::PAUSE && NextBatch();
}

// The showing side leaves its pause too, so that a second GoOn() cannot ask for the batch again.
bool DrawSequence::NextBatch() {
  const bool paused = requests_ == TenRecruitStatus::PAUSE;
  showing_ = paused ? RecruitResultStatus::PAUSE : RecruitResultStatus::WAIT;
  if (!paused) requests_ = TenRecruitStatus::START;
  return !paused;
}

void DrawSequence::ShowHero() { showing_ = RecruitResultStatus::SHOW; }

void DrawSequence::Clear() {
  *this = {};
  // The member defaults are END, which would pass for a finished series.
  requests_ = TenRecruitStatus::WAIT;
  showing_ = RecruitResultStatus::WAIT;
}

bool DrawSequence::TakeRequest() {
  if (requests_ != TenRecruitStatus::START) return false;
  requests_ = TenRecruitStatus::WAIT;
  return true;
}

void DrawSequence::AddBatch(const std::vector<Shared<RecruitHeroInfo>>& heroes) {
  shown_ = 0;
  drawn_.push_back({heroes});
}

void DrawSequence::ShowNext() {
  if (showing_ != RecruitResultStatus::SHOW) return;
  showing_ = RecruitResultStatus::WAIT;
  if (drawn_.empty()) return;
  // With ten heroes, calls 1 to 10 show indexes 0 to 9, and the eleventh finds none and closes the
  // batch.
  const auto hero = EntryAt(drawn_.back().recruitHeroData, shown_++);
  if (const auto show = screen_.show; hero && show) return show(hero);
  if (std::ssize(drawn_) >= batches_) return End();
  const bool paused = requests_ == TenRecruitStatus::PAUSE;
  if (paused) showing_ = RecruitResultStatus::PAUSE;
  const auto finish = screen_.finish_batch;
  finish(!paused);
}

void DrawSequence::End() {
  requests_ = TenRecruitStatus::END;
  showing_ = RecruitResultStatus::END;
  const auto finish = screen_.finish_batch;
  finish(false);
}

}  // namespace game
