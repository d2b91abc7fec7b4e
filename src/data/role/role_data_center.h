#pragma once

#include <cstdint>
#include <vector>

#include "protocol/role.h"

namespace game {

enum class EmFunctionID : int32_t;
struct GC_Load_OpenFunction_Msg;
struct GC_Update_OpenFunction_Msg;
struct GC_Show_Obtain_HeroIds_Msg;
struct GC_Hero_Bag_Dilatation_Msg;
struct VipPrivilegeTemplateVO;

struct PlayerInfoSnap {
  int64_t playerExp = 0;
  int32_t playerLv = 0;
};

// What lasts for one login.
struct RoleState {
  // Before the role has come, its three beans are there and empty.
  Shared<GC_Loading_Role_Msg> roleInfoData = MakeShared<GC_Loading_Role_Msg>();
  bool loaded = false;
  int64_t loginTime = 0;  // the device's, in milliseconds since 1970

  // Raised by answers, and cleared by the screen that shows the news.
  bool isNewNormalWaveOpened = false;
  bool isNewSpecialWaveOpened = false;
  bool isNewSpecialWaveOpenedNoticePlay = false;
  bool isShowLevelUpPanel = false;
  bool isFightOverOpenBlackMarket = false;
  bool isNewUser = false;

  bool isVipLvUp = false;          // with the last update
  bool isMountPhone = false;       // a phone number was bound in this login
  int32_t AnnounceMentOpened = 0;  // the server's switch for news of VIP levels
  PlayerInfoSnap playerInfoSnap;   // before the idle team's reward, whose gain is shown from there on
  // The heroes whom the server sends into duels and into the campaign's fights.
  List<Shared<RoleHeroBean>> pvpRoleHeroList, pveRoleHeroList;
};

// The role of the player who is logged in. Heads and frames are in role_looks.h, horns in broadcasts.h.
class RoleDataCenter {
 public:
  static RoleState& State();
  // Whether a new elite stage is to be announced; once.
  static bool TakeSpecialWaveNotice() {
    return std::exchange(State().isNewSpecialWaveOpenedNoticePlay, false);
  }
  static void LevelUpShown() { State().isShowLevelUpPanel = false; }
  // An update replaces its bean, so keep none of them.
  static RoleInfoBean& Info() { return *State().roleInfoData->roleInfoBean; }
  static RoleResBean& Resources() { return *State().roleInfoData->roleResBean; }
  static RoleWarBean& War() { return *State().roleInfoData->roleWarBean; }
  // Outlives the login: the settings set it before the logout, and entering the game again reads it.
  static inline bool switchServer = false;

  static void SetRoleInfo(const Shared<GC_Loading_Role_Msg>& info);
  static void UpdataRoleBaseMsg(const GC_Update_Role_Msg& info);
  static void UpdataRoleResourceMsg(const GC_Update_RoleRes_Msg& info);
  static void UpdataRoleBattleMsg(const GC_Update_RoleWar_Msg& info);
  static void UpdateRoleName(const std::string& name);
  // False, with a line in the log, for an answer that changes a role which has not come.
  static bool CanPatch(const MessageRecord& answer);

  static int32_t GetLevel() { return Info().lv; }
  static Ptr<const VipPrivilegeTemplateVO> GetVipPrivilegeTemplateVo();
  static const PlayerInfoSnap& TakeSnap();
  static void CheckIsShowBlackMarket();

  // Functions that the player unlocks.
  static bool IsFunctionOpened(int32_t functionID);
  static bool IsFunctionOpened(EmFunctionID function) {
    return IsFunctionOpened(static_cast<int32_t>(function));
  }
  static bool IsFunctionOpenedAndShowTips(int32_t functionID, bool useNotice = false, bool popTips = true);
  static bool IsFunctionOpenedAndShowTips(EmFunctionID function, bool useNotice = false,
                                          bool popTips = true) {
    return IsFunctionOpenedAndShowTips(static_cast<int32_t>(function), useNotice, popTips);
  }
  static bool IsFunctionShowed(int32_t functionID);  // its button, open or locked
  static bool IsClosedByDebt(int32_t functionID);    // closed while the role owes diamonds
  static bool IsOpenYuHunFunction(int32_t heroLv);
  static void OnOpenedFunctionDataReceived(const GC_Load_OpenFunction_Msg& msg);
  static void OnNewFunctionOpened(const GC_Update_OpenFunction_Msg& msg);

  // Every hero template that the role has ever owned, oldest first.
  static void OnReceiveOwendHeroMsg(const GC_Show_Obtain_HeroIds_Msg& msg);
  static void OnAddOwndHero(int32_t heroId);
  static bool CheckHeroIsOwend(int32_t heroId) { return GetGetHeroIndex(heroId) >= 0; }
  static int32_t GetGetHeroIndex(int32_t heroId);  // -1 for another
  static const std::vector<int32_t>& GetOwendHeroIds();

  // How many heroes the role may hold, and buying room for more.
  static void OnReceiveHeroBagCountMsg(const GC_Hero_Bag_Dilatation_Msg& msg);
  static int32_t GetHeroBagCount();
  static int32_t GetHeroBagRemainNum();
  static int32_t GetHeroBagBuyNum();
  static void ShowHeroBagBuy(bool isNotEnough);
  static void SendCG_Hero_Bag_Dilatation();
};

}  // namespace game
