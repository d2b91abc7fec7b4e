/*
 * Takes in the ranking answers and passes each on through Publish() under the data type for its
 * kind. The common list and the player's own rank are also kept in a state that lasts for the
 * login, while hero, equipment and ornament lists travel only with the published message. An own
 * rank from an arena ranking goes on to ShopDataCenter as well.
 */
#include "data/rankings/ranking_data_center.h"

#include "core/lifetime.h"
#include "data/publish.h"
#include "data/shop/shop_data_center.h"
#include "data_types/RANKING_EQUIPMENT.h"
#include "data_types/RANKING_HERO.h"
#include "data_types/RANKING_ORNAMNET.h"
#include "data_types/RANKING_SELF.h"
#include "data_types/RANKING_SHOW.h"
#include "protocol/answers.h"

namespace game {
namespace {

PerLogin<RankingState> rankings;

bool IsRankingWithin(int32_t rankType, ERankingType first, ERankingType last) {
  return first <= ERankingType{rankType} && ERankingType{rankType} <= last;
}

const AnswerHandlers kRankHandlers{
    RankingDataCenter::OnCommonRankListReceived, RankingDataCenter::OnCommonSelfRankDataReceived,
    RankingDataCenter::OnHeroRankListReceived, RankingDataCenter::OnEquipOrnamentListReceived};

}  // namespace

RankingState& RankingDataCenter::State() { return *rankings; }
int32_t RankingDataCenter::selfPvpRank() { return ShopDataCenter::selfPvpRank(); }
// The arena rank lives in ShopDataCenter, so it outlasts this reset.
void RankingDataCenter::OnPanelOpened() { State() = {}; }

void RankingDataCenter::OnCommonRankListReceived(const Shared<GC_Show_Rank_Msg>& msg) {
  State().rankingList = msg;
  Publish(EmDataType::RANKING_SHOW, {msg});
}

void RankingDataCenter::OnCommonSelfRankDataReceived(const Shared<GC_Self_Rank_Msg>& msg) {
  State().rankingSelfData = msg;
  // Types 12 to 14 count, both ends included. The rank is written before publishing, so that a
  // listener reading selfPvpRank() gets the new one.
  if (IsRankingWithin(msg->rankType, ERankingType::PvpLowRanking, ERankingType::PvpAdvanceRanking))
    ShopDataCenter::selfPvpRank() = msg->rank;
  Publish(EmDataType::RANKING_SELF, {msg});
}

void RankingDataCenter::OnHeroRankListReceived(const Shared<GC_HeroShow_Rank_Msg>& msg) {
  Publish(EmDataType::RANKING_HERO, {msg});
}

void RankingDataCenter::OnEquipOrnamentListReceived(const Shared<GC_EquipOrnamentsShow_Rank_Msg>& msg) {
  // Types 26 to 28 are equipment; whatever else arrives here, such as 29, goes out as ornaments.
  const bool equipment =
      IsRankingWithin(msg->rankType, ERankingType::EquipLowRanking, ERankingType::EquipAdvanceRanking);
  Publish(equipment ? EmDataType::RANKING_EQUIPMENT : EmDataType::RANKING_ORNAMNET, {msg});
}

}  // namespace game
