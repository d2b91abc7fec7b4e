#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/signal.h"
#include "protocol/recruit.h"

namespace game {

enum class TenRecruitStatus { START, WAIT, PAUSE, END };
enum class RecruitResultStatus { SHOW, WAIT, PAUSE, END };

struct AllRecruitHeroData {
  std::vector<Shared<RecruitHeroInfo>> recruitHeroData;
};

// Draws of ten, one after another: each batch is shown hero by hero before the next is requested.
class DrawSequence {
 public:
  struct Screen {
    Callback<const Shared<RecruitHeroInfo>&> show;  // which calls ShowHero() once the hero has been seen
    Callback<bool> finish_batch;                    // with whether NextBatch() is to be called
  };

  int64_t Batches() const { return batches_; }
  bool WithGems() const { return with_gems_; }
  const std::vector<AllRecruitHeroData>& Drawn() const { return drawn_; }  // oldest first
  TenRecruitStatus Status() const { return requests_; }
  bool IsShowing() const { return shown_ > 0; }  // the batch that came last

  void Begin(int64_t batches, bool with_gems, Screen screen);
  void Pause();  // after the batch that is under way
  // These two return whether another batch is requested now.
  bool GoOn();
  bool NextBatch();
  void ShowHero();  // the next one, with the next frame
  void Clear();

  // For the store.
  bool TakeRequest();  // true once for each batch that is due
  void AddBatch(const std::vector<Shared<RecruitHeroInfo>>& heroes);
  void ShowNext();
  void End();

 private:
  int64_t batches_ = 0;
  bool with_gems_ = false;
  Screen screen_;
  std::vector<AllRecruitHeroData> drawn_;
  int32_t shown_ = 0;  // heroes of the last batch
  TenRecruitStatus requests_ = TenRecruitStatus::END;
  RecruitResultStatus showing_ = RecruitResultStatus::END;
};

}  // namespace game
