#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "data/pvp/lent_heroes.h"
#include "data/under_way.h"
#include "protocol/team_server.h"

namespace game {

struct GC_War_End_Msg;
struct RedPointInfo;
struct TeamFightingTemplateVO;

// What lasts for one login.
struct TeamFightingState {
  int32_t CurDrawCount = 0;  // reward draws left
  int64_t teamId = 0;
  Shared<GC_War_End_Msg> warEndMsg;
  Shared<GC_Fight_Result_Msg> fightResultMsg;
  Shared<GC_Show_Open_Level_Msg> openLevelMsg;
  Shared<GC_Show_Team_Data_Msg> showTeamDataMsg;
  HeroBeans battleHeroDataList;  // of all members
  UnderWay banRequest;

  // Set by the screens.
  int32_t startMemberCount = 3;  // without so many members a team can't start
  int32_t curChooseIndex = 0;    // the slot of chooseHeroDataList that is being chosen
  HeroBeans chooseHeroDataList;
  int32_t quickJoinTeamVOId = 0;  // the row to open once the quick join succeeds
  Ptr<const TeamFightingTemplateVO> curTeamVO;
  int32_t CurBattleId = 0;  // a wave id
};

// Several players pool their heroes for one battle.
class TeamFightingDataCenter {
 public:
  using Rows = std::vector<const TeamFightingTemplateVO*>;

  static TeamFightingState& State();
  static void ExpectQuickJoin(int32_t level) { State().quickJoinTeamVOId = level; }
  static void RemoveAllData();

  static void ReceiveShowTeamData(const Shared<GC_Show_Team_Data_Msg>& msg);
  static void ReceivePrepareTeam(const Shared<GC_Prepare_Team_Msg>& msg) { State().teamId = msg->teamId; }
  static void ReceiveOpenLevelData(const Shared<GC_Show_Open_Level_Msg>& msg);
  static void ReceiveFightResult(const Shared<GC_Fight_Result_Msg>& msg) { State().fightResultMsg = msg; }
  static void ReceiveInviteTeam(const Shared<GC_Invite_Team_Msg>& msg);
  static void ReceiveQuickJoinTeam(const Shared<GC_Quick_Join_Team_Msg>& msg);
  static void ReceiveWarEnd(const Shared<GC_War_End_Msg>& msg);
  static void ReceiveTeamRedPointInfo(const std::vector<Shared<RedPointInfo>>& list);

  // Bars the team from matching, or lifts the bar. Does nothing while such a request is under way.
  static void RequestBanOnMatch();

  static void ChooseHeroFor(int32_t place);  // of the player's own, from the hero list
  static void ChooseHero(const Shared<HeroAttributeBean>& hero);
  static void ForgetChoice() { State().chooseHeroDataList.clear(); }
  static void ForgetTeam() { State().teamId = 0; }  // which has broken up
  static bool TakeLevel();                          // of the team shown, for the fight that begins
  static void RequestFight(RequestEnded ended);     // for the whole team

  static Rows GetTeamMainList();  // the first row of each team type
  static int32_t GetTeamMainListOpenIndex();
  static const TeamFightingTemplateVO& FirstLevelToday() {
    return *GetTeamMainList().at(static_cast<size_t>(GetTeamMainListOpenIndex()));
  }
  static Rows GetTeamCurLevelList(int32_t type);
  static bool IsOpenToday(const TeamFightingTemplateVO& level);
  static int32_t GetOpenNewLevelByType(int32_t type);
  static bool IsInShownTeam();  // whether the player is a member of the team shown
  static Shared<GC_Fight_Result_Msg> GetFightResultMsg() { return State().fightResultMsg; }
  static bool HasDraw();  // whether the last fight has earned one

  static const HeroBeans& GetTeamHeroList() { return State().battleHeroDataList; }
  static Shared<HeroAttributeBean> GetHeroServerDataByKey(int64_t key) {
    return LentHeroWithKey(GetTeamHeroList(), key);
  }
  static std::vector<LentTowerHero> GetCurLevelHeroTowerList() { return LentTowerHeroes(GetTeamHeroList()); }
};

}  // namespace game
