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

// Draws of ten, one after another: each batch is shown hero by hero before the next is requested. The screen
// sets the fields to start it, and sets recruitResultStatus to SHOW whenever it is ready for the next hero.
struct DrawSequence {
  int32_t curShowIndex = 0;
  int32_t curRecruitTimes = 0;
  int64_t allRecruitTimes = 0;
  bool isUseDiamond = false;
  std::vector<Shared<RecruitHeroInfo>> curRecruitHeroData;
  std::vector<AllRecruitHeroData> allRecruitHeroData;
  TenRecruitStatus recruitStatus = TenRecruitStatus::END;
  RecruitResultStatus recruitResultStatus = RecruitResultStatus::END;
  Callback<const Shared<RecruitHeroInfo>&> showRecruitResult;
  Callback<bool> showHeroFinish;  // with whether another batch follows

  bool TakeRequest();  // true once for each batch that is due
  void AddBatch(const std::vector<Shared<RecruitHeroInfo>>& heroes);
  void ShowNext();
  void End();
};

}  // namespace game
