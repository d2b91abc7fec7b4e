#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "core/deadline.h"
#include "engine/task.h"
#include "protocol/mineral.h"

namespace game {

// What the last page of the map said.
struct MineralState {
  int64_t worldTime = 0;  // how long the mine world had run by then
  Deadline bigEvtTime;    // of the world event in force
  Deadline seizeFailedTime, grabFailedTime, seizeSuccessTime, requestCD;  // cool-downs
  int32_t totalPage = 0, curPage = 0, myPage = 0;
  int32_t lootTimes = 0, todayClearCDTimes = 0;  // used today
  Shared<MineralMapBean> mapData;
  Shared<MineralBean> myMineral;                            // ID 0: the player has no mine
  Shared<List<Shared<MineralApplyBean>>> mineralApplyBean;  // its own list of applicants
  bool newMineralGet = false;                               // the own mine is another than before

  int64_t revengeRoleId = 0;
};

// The mine contest: a paged map of mines that players seize, rob or join.
class MineralDataCenter {
 public:
  enum RequestType : int32_t {
    RT_None,
    RT_Refresh,
    RT_Seize,
    RT_Grab,
    RT_Request,
    RT_Kick,
    RT_Accept,
    RT_Refuse,
    RT_ReportList,
    RT_ClearSeizeCoolDown,
  };
  enum Strength : int32_t { kStronger, kSimilar, kWeaker };  // of an opponent

  static MineralState& State();

  // The server answers these with a page, or with the reports.
  static void Refresh(int32_t pageID);  // 0: where the player's own mine is
  static void ShowOthers();             // on a page that has more mines than it shows
  // `hasMan`: by a fight with its holder. Otherwise `ended` hears of it.
  static void Seize(int32_t pageID, int32_t mineralID, bool hasMan, RequestEnded ended = {});
  static void Grab(int32_t pageID, int32_t mineralID);
  static void Request(int32_t pageID, int32_t mineralID, std::string_view info);
  static void Kick(int32_t pageID, int32_t mineralID, int64_t roleid);
  static void Accept(int32_t pageID, int64_t roleID);
  static void Refuse(int32_t pageID, int64_t roleID);
  static void RequestBattleReport() { RequestByType(RT_ReportList); }
  static void RequestByType(RequestType rt);

  static void Revenge(int64_t roleId);  // the answer opens that player's mine
  static void WatchBattleReport(int64_t battleReportId, bool won);
  static void RequestMasterDetail(int64_t roleId, int32_t type);

  static void UpdateMineralMap(const Shared<GC_MineralMap_Init_Msg>& msg);
  static void ReceivedBattleReport(const Shared<List<Shared<RoleFightBean>>>& battleReports);
  static KXTask<> ReceivedPlayerBeanForRevenge(Shared<MineralBean> bean);

  static Shared<MineralBean> FindBean(int32_t mineralID);
  static bool TakeNewMine(const MineralBean& mine);  // whether the player has just gained it; true once
  static Deadline LeftTimeToOff();                   // when the player has to leave his mine
  static Deadline GetNextCoinTime(const Shared<MineralBean>& bean, bool mainMineral);
  static Deadline GetProtectLeftTime();
  static std::string_view GetSpriteNameByTier(int32_t tier);

  // How an opponent's power compares with `myFight`, or with that of the team that is saved for the mines.
  static Strength CompareWithMineTeam(int64_t opponentFight);
  static Strength CompareStrength(int64_t opponentFight, int64_t myFight);
};

// One line of what the screens tell about the player's mine.
struct MineralMyInfo : Record {
  std::string name, desc;
  int64_t timer = 0;                                               // milliseconds
  MineralDataCenter::RequestType rt = MineralDataCenter::RT_None;  // what its button sends
};

}  // namespace game
