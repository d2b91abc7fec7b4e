#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/tumbling.h"

// The rows of the wipe-out-thief event, each joined with the server's record of it.
namespace game {

struct CommonItemInfoBundle;
struct TumblingBossTemplateVO;
struct TumblingRewardTemplateVO;
struct TumblingShopTemplateVO;
struct TumblingTeamTemplateVO;
struct WipeOutThierTeamData;

// One boss of one team. Only the boss being fought has a server record; the others give 0 or null.
struct WipeOutThierBossData : Record {
  WipeOutThierBossData(const WipeOutThierTeamData& team, const TumblingBossTemplateVO& row);

  bool IsCurrentFightBoss() const { return bossData != nullptr; }
  int32_t GetBossID() const;
  std::string GetBossName() const;
  int32_t GetBossTexture() const;
  int64_t GetNowHp() const { return bossData ? bossData->nowbossHP : 0; }
  int64_t GetTotalHp() const { return bossData ? bossData->totalBossHP : 0; }  // -1 for the last boss
  int64_t GetTotalHurt() const { return bossData ? bossData->totalBossHurt : 0; }
  Shared<List<Shared<TumblingBuffData>>> GetBossBuff() const {
    return bossData ? bossData->tumblingBuffDataList : nullptr;
  }

  int32_t teamId;  // not the team itself, which a cell's boss may outlive
  Shared<TumblingBossData> bossData;
  Ptr<const TumblingBossTemplateVO> bossTemplate;
};

// Without a server record, a team has rank 0 and no bosses.
struct WipeOutThierTeamData : Record {
  explicit WipeOutThierTeamData(const TumblingTeamTemplateVO& row);

  Shared<TumblingBossData> GetServerBossData(int32_t bossId) const;
  int32_t GetTeamID() const;
  int32_t GetTeamRank() const { return teamData ? teamData->rank : 0; }
  std::string GetTeamName() const;
  static int32_t GetTotalBossNum();
  static int32_t GetLastBossIndex() { return GetTotalBossNum() - 1; }
  Shared<WipeOutThierBossData> GetCurrentFightBoss() const;
  int32_t GetCurrentBossIndex() const;    // or -1
  int32_t GetCurrentFightBossID() const;  // or 0

  Ptr<const TumblingTeamTemplateVO> teamTemplate;
  Shared<TumblingTeamData> teamData;
  std::vector<Shared<WipeOutThierBossData>> bossList;  // those beaten, then the current one
};

// One reward of a pool.
struct WipeOutThierAwardPond : Record {
  explicit WipeOutThierAwardPond(Shared<RewardData> reward) : rewardData(std::move(reward)) {}

  Shared<RewardData> GetRewardData() const { return rewardData; }
  std::string GetItemName() const;  // in its quality's colour

  Shared<RewardData> rewardData;
};

// A pool of the draw, from which the player chooses one reward.
struct WipeOutThierAwardData : Record {
  explicit WipeOutThierAwardData(Shared<ActivityItemBean> bean);

  bool IsSelectAward() const { return !itemBean->param.empty(); }
  int32_t GetSelectAwardIndex() const;  // from 1; -1 while none is chosen
  Shared<WipeOutThierAwardPond> GetSelectAward() const;
  const std::vector<Shared<WipeOutThierAwardPond>>& GetJackpotList() const { return awardPond; }
  int32_t GetItemID() const { return itemBean->activityItemId; }

  Shared<ActivityItemBean> itemBean;
  std::vector<Shared<WipeOutThierAwardPond>> awardPond;
};

// The rewards of one band of ranks.
struct WipeOutThierRankAwardData : Record {
  explicit WipeOutThierRankAwardData(const TumblingRewardTemplateVO& row);

  Shared<List<Shared<RewardData>>> GetListData() const { return dataList; }
  Ptr<const TumblingRewardTemplateVO> GetTemplate() const { return rewardTemplate; }

  Ptr<const TumblingRewardTemplateVO> rewardTemplate;
  Shared<List<Shared<RewardData>>> dataList;
};

struct WipeOutThierShopData : Record {
  explicit WipeOutThierShopData(const TumblingShopTemplateVO& row) : shopTemplate(&row) {
    UpdateServerData();
  }

  void UpdateServerData();
  Ptr<const TumblingShopTemplateVO> GetTemplate() const { return shopTemplate; }
  CommonItemInfoBundle GetItemBundle() const;
  int32_t GetLimitCount() const;  // purchases left
  bool IsSellOut() const { return shopData && GetLimitCount() == 0; }

  Ptr<const TumblingShopTemplateVO> shopTemplate;
  Shared<TumblingShopData> shopData;  // null until something is bought
};

}  // namespace game
