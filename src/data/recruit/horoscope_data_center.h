#pragma once

#include <utility>

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/vow.h"

namespace game {

struct ArtifactTemplateVO;
struct HeroTemplateVO;
struct vowRewardGroupTemplateVO;

// A reward that the player may put into the hero slot or the artifact slot.
struct HoroscopeReplaceAwardData : Record {
  int32_t index = 0;
  Shared<RewardData> data;
  Ptr<const ArtifactTemplateVO> artifactTemplate;
  Ptr<const HeroTemplateVO> heroTemplate;  // of an artifact: its owner's

  void FindTemplates();
  bool MatchCondition(int32_t campType) const;
};

// One line of the list of chances.
struct HoroscopeLottoProbData : Record {
  std::string name;
  int32_t count = 0;
  float rate = 0;  // percent
  int32_t showType = 0;
  Shared<RewardData> data;
};

struct HoroscopeState {
  bool IsHoroscope = false;  // a draw is being shown
  bool NoItemTip = false;
  int32_t HoroscopeOpenState = 0;  // 1: the vow is open
  Deadline RefreshTime;
  int32_t ReplaceAwardPosition = 0;
  std::vector<Shared<VowIndexInfoBean>> awardList;
  std::vector<Shared<VowDrawAwardInfo>> lottoRewardList;
  std::vector<Shared<HoroscopeReplaceAwardData>> heroReplaceAwardList, artifactReplaceAwardList;
};

// The vow: a draw from a board of award slots.
class HoroscopeDataCenter {
 public:
  static constexpr int32_t HERO_POSITION = 1, ARTIFACT_POSITION = 2;

  static HoroscopeState& State();
  static bool CheckOpen();  // otherwise with a toast
  // From a draw until its screen closes, heroes come without a reveal of their own.
  static void ShowDraws(bool shown) { State().IsHoroscope = shown; }
  static void NoteLackingItems() { State().NoItemTip = true; }
  static bool TakeNoItemTip() { return std::exchange(State().NoItemTip, false); }  // told once
  static void ReceiveHoroscopeInitMessage(const Shared<GC_Show_VowDetail_Msg>& msg);
  static void ReceiveHoroscopeReplaceAwardMessage(const Shared<GC_Vow_Switch_AwardData_Msg>& msg);
  static void ReceiveHoroscopeAwardResultMessage(const Shared<GC_Vow_Luck_Draw_Msg>& msg);
  static void ReceiveHoroscopeOpenStateMessage(const Shared<GC_Vow_Open_Status_Msg>& msg);
  static void UpdateReplaceAward(const Shared<RewardData>& data, int32_t group);

  static Shared<VowIndexInfoBean> GetAwardBean(int32_t position);
  static Shared<RewardData> GetRewardDataByPosition(int32_t pos);
  // The place of this reward among the choices of a tab, which is a slot's position; 0 if it is not there.
  static int32_t GetDataIndex(int32_t tab, const HoroscopeReplaceAwardData& data);

  // Rates are hundredths of a percent. Group 0 is any group.
  static int32_t GetItemRate(int32_t itemId, int32_t group);
  static int32_t GetTotalRate();
  static std::vector<Shared<HoroscopeLottoProbData>> GetLottoProbListData();  // a line for each slot

  static Ptr<const vowRewardGroupTemplateVO> GetVowTemplate(int32_t itemId);
  static std::string GetVowTemplate(const RewardData& data);  // the name of its effect
};

}  // namespace game
