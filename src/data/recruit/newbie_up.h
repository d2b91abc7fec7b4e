#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/items/item_entry.h"
#include "data/items/rewards.h"
#include "protocol/newbierecruitup.h"

namespace game {

struct nbOnTrackConsTemplateVO;
struct nbOnTrackHeroGroupTemplateVO;
struct nbOnTrackRecommandSetTemplateVO;

// One or two heroes that a beginner may choose to be favoured.
struct NewbieUpHeroGroupData : Record {
  Ptr<const nbOnTrackHeroGroupTemplateVO> groupTemplate;

  int32_t GetID() const;
  bool IsSelect() const;
  std::vector<Shared<ItemInfo>> GetItemInfoList() const;
};

// A recommended line-up that players can like.
struct NewbieUpRecommendHeroGroupData : Record {
  Ptr<const nbOnTrackRecommandSetTemplateVO> recommendTemplate;
  Shared<NewbieRecruitSimpleNData> myPraiseData, totalPraiseData;  // null without likes

  int32_t GetGroupID() const;
  std::string GetTitle() const;
  std::string GetDescription() const;
  Rewards GetRewardList() const;  // its heroes
  bool DoILikeIt() const { return myPraiseData && myPraiseData->num > 0; }
  int32_t GetTotalPraiseNum() const { return totalPraiseData ? totalPraiseData->num : 0; }
};

struct NewbieUpState {
  Shared<GC_Show_NewbieRecruit_Up_Info_Msg> newbieUpInitMsg;
  Shared<GC_NewbieRecruit_Up_Agree_Info_Msg> newbieUpUpdateMsg;
  std::vector<Shared<NewbieUpHeroGroupData>> HeroGroupLists;
  std::vector<Shared<NewbieUpRecommendHeroGroupData>> RecommendHeroGroupLists;
  bool IsPopPanel = false;  // the introduction has popped up
};

// The event that raises a beginner's chances for a chosen group of heroes. Before its answers, queries return
// null, 0 or false.
class NewbieUpControl {
 public:
  static constexpr int64_t OneDay = 86'400'000, SeventyTowHours = 3 * OneDay;

  static NewbieUpState& State();
  static void OnReceiveNewbieUpMsg(const Shared<GC_Show_NewbieRecruit_Up_Info_Msg>& msg);
  static void OnReceiveNewbieUpUpdateMsg(const Shared<GC_NewbieRecruit_Up_Agree_Info_Msg>& msg);
  // These three log what is missing.
  static Shared<GC_Show_NewbieRecruit_Up_Info_Msg> GetInitMsg();
  static Shared<GC_NewbieRecruit_Up_Agree_Info_Msg> GetUpdateMsg();
  static Ptr<const nbOnTrackConsTemplateVO> GetConTemplate();

  static bool CheckNewbieUpIsOpen();
  // True at most once in a login, on a day's first visit, unless the player has asked for three days' peace.
  static bool CheckCanPopPanel();
  static int64_t GetCountdown();  // milliseconds; negative after the end
  static int32_t LengthInDays();  // the event's length; a begun day counts

  static bool IsInfinityPool() { return GetRecruitCount() == -1; }
  static int32_t GetRecruitCount();  // draws made; -1 in the unlimited pool
  static int32_t GetRemainCount();
  static bool HasChosenNoGroup();
  static bool IsSelectHero(int32_t id);
  static Shared<NewbieUpHeroGroupData> GetCurrentSelectHero();  // null in the unlimited pool
  static const auto& GetAllSelectHeroList() { return State().HeroGroupLists; }

  static const auto& GetAllRecommendHeroList() { return State().RecommendHeroGroupLists; }
  static Shared<NewbieUpRecommendHeroGroupData> GetRecommendHeroGroupData(int32_t groupId);
  static Shared<NewbieRecruitSimpleNData> GetMyPraiseData(int32_t groupId);
  static Shared<NewbieRecruitSimpleNData> GetTotalPraiseData(int32_t groupId);
};

}  // namespace game
