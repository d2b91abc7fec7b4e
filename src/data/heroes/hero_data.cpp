#include "data/heroes/hero_data.h"

namespace game {

HeroData::HeroData(Shared<HeroAttributeBean> record)
    : heroTmpl(HeroTemplateVODataCenter::GetTemplateVO(record->heroId, true)),
      heroServerData(std::move(record)) {}

Shared<RewardData> MakeRewardData(Reward reward) {
  auto data = MakeShared<RewardData>();
  data->rewardKind = reward.kind;
  data->rewardId = reward.id;
  data->rewardCount = reward.count;
  return data;
}

}  // namespace game
