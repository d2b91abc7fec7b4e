/*
 * Keeps the latest answer of the timed recruit for the login and serves its parts to callers.
 * Nothing is copied out in advance: each query reads the stored message, so a new answer changes
 * all results at once.
 */
#include "data/recruit/limit_god_hero.h"

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/OperationActivity_NEWLIMITRECRUIT.h"
#include "protocol/answers.h"

namespace game {
namespace {

PerLogin<LimitGodHeroState> limited;

const AnswerHandlers kLimitedRecruitHandlers{LimitGodHeroDataCenter::RecievemsgData};

}  // namespace

LimitGodHeroState& LimitGodHeroDataCenter::State() { return *limited; }

void LimitGodHeroDataCenter::RecievemsgData(const Shared<GC_Show_NewLimitRecruitDetail_Msg>& msg) {
  limited->limitGodHeroMsg = msg;
  Publish(EmDataType::OperationActivity_NEWLIMITRECRUIT);
}

int64_t LimitGodHeroDataCenter::GetCountDownTime() {
  // An end at 7000 seen at 9000 gives -2000, whereas 0 may also mean that no answer has come.
  return limited->limitGodHeroMsg ? limited->limitGodHeroMsg->endTime - ServerNow() : 0;
}

std::string LimitGodHeroDataCenter::GetActivityDes() {
  return limited->limitGodHeroMsg ? limited->limitGodHeroMsg->dec : "";
}

Shared<RewardData> LimitGodHeroDataCenter::GetLuckGiftReward() {
  return limited->limitGodHeroMsg ? limited->limitGodHeroMsg->luckGiftReward : nullptr;
}

// The result is a reference into the stored message, so a caller should not keep it past the next
// answer.
const List<Shared<NewLimitRecruitHeroBean>>& LimitGodHeroDataCenter::GetNewLimitHeroList() {
  return ItemsOf(limited->limitGodHeroMsg ? limited->limitGodHeroMsg->nsewLimitRecruitHeroList : nullptr);
}

Shared<NewLimitRecruitHeroBean> LimitGodHeroDataCenter::GetRecruitHeroBeanByIndex(int32_t tempIndex) {
  return EntryAt(GetNewLimitHeroList(), tempIndex);
}

int32_t LimitGodHeroDataCenter::GetHeroBeanIndexByHeroId(int32_t tempHeroId) {
  // A miss comes back negative and is raised to 0. An empty list gives 0 too, so the hero at that
  // index may still be null.
  return std::max(
      IndexWhere(GetNewLimitHeroList(), [&](const auto& hero) { return hero->heroId == tempHeroId; }), 0);
}

}  // namespace game
