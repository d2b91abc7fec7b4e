/*
 * Sends the player's moves in the mine contest and keeps the map page that the server answers
 * with. Most moves go through one operation request; those that lead to a fight add the saved
 * line-up and a way back to the mines. Each page overwrites the shared state, then tells the
 * screens, which read it from there, and resets the notification for leaving the mine. Revenge
 * takes another path: it notes the wanted player, requests his mine and opens the answer, after a
 * question if someone else holds it. The remaining functions derive deadlines and comparisons from
 * the state and the tables.
 */
#include "data/mines/mineral_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/formation/common_formation.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/profiles/other_player_data_center.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/role/role_screens.h"
#include "data/system/notification_manager.h"
#include "data_types/MineralBattleReportData.h"
#include "data_types/MineralData.h"
#include "data_types/MineralInfo.h"
#include "engine/base/math.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "panels/MineralInfoPanel.h"
#include "panels/MineralPanel.h"
#include "protocol/answers.h"
#include "protocol/pvp.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/mines.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kMineReport = 50;  // a kind of fight report
// Indexed by tier: 0 has no sprite, 1 to 4 have one each.
constexpr std::string_view kTierSprites[] = {"", "build_00", "build_01", "build_02", "build_03"};

PerLogin<MineralState> minerals;

// Sends an empty line-up, for moves without a fight; Attack() sends the saved one.
void Operate(MineralDataCenter::RequestType type, int32_t page, int32_t mine = 0,
             std::string_view param = "") {
  MineralCGMessage::CG_Mineral_Operate(page, mine, param, type, {}, true);
}

// Without a saved line-up the request carries an empty one.
CommonFormation::Keys LoadMineLineUp() {
  return CommonFormation::LoadFormation(CommonFormation::PVPFormaionTag_Mineral)
      .value_or(CommonFormation::Keys());
}

// The mines open where the player has his own.
RequestEnded BeginMineFight(std::string report = {}, std::function<void()> failed = {},
                            std::optional<bool> won = {}) {
  constexpr int32_t kOwnMine = 1, kMinesFunction = static_cast<int32_t>(EmFunctionID::Mineral);
  return BeginFight({.back = {panels::MineralPanel, {kOwnMine}, "", kMinesFunction},
                     .report = std::move(report),
                     .isWon = won},
                    std::move(failed));
}

// If the fight fails to begin, the page is requested again, so that the map shows how the mine
// stands now. `page` is captured by value because the callback runs after this function has
// returned.
void Attack(MineralDataCenter::RequestType type, int32_t page, int32_t mine, std::string_view param = "") {
  MineralCGMessage::CG_Mineral_Operate(page, mine, param, type, LoadMineLineUp(), true,
                                       BeginMineFight({}, [page] { MineralDataCenter::Refresh(page); }));
}

// Before the first page the mine is null; afterwards an ID of 0 stands for none.
bool HasOwnMine() { return minerals->myMineral && minerals->myMineral->ID > 0; }

// What a mine has produced is counted on from then.
void StampArrival(MineralBean& mine) { mine.arrivedAt = ServerNow(); }

void GC_Requset_Mineral_Data(const Shared<GC_Requset_Mineral_Data_Msg>& msg) {
  StampArrival(*msg->MyMineralBean);
  MineralDataCenter::ReceivedPlayerBeanForRevenge(msg->MyMineralBean);
}

void GC_Role_Fight_Data(const Shared<GC_Role_Fight_Data_Msg>& msg) {
  MineralDataCenter::ReceivedBattleReport(msg->roleFightBeanList);
}

const AnswerHandlers kMineralHandlers{MineralDataCenter::UpdateMineralMap, GC_Requset_Mineral_Data,
                                      GC_Role_Fight_Data};

}  // namespace

MineralState& MineralDataCenter::State() { return *minerals; }

void MineralDataCenter::Refresh(int32_t pageID) {
  // Page 0 leads to the player's own mine, where the mark of a new mine is still wanted; going to
  // another page drops it.
  if (pageID != 0) State().newMineralGet = false;
  Operate(RT_Refresh, pageID);
}

void MineralDataCenter::ShowOthers() {
  State().newMineralGet = false;
  Operate(RT_Refresh, State().curPage, 0, "1");
}

void MineralDataCenter::Seize(int32_t pageID, int32_t mineralID, bool hasMan, RequestEnded ended) {
  if (hasMan) return Attack(RT_Seize, pageID, mineralID, "1");
  // An unheld mine needs no fight, but the line-up is sent all the same.
  MineralCGMessage::CG_Mineral_Operate(pageID, mineralID, "0", RT_Seize, LoadMineLineUp(), true,
                                       [pageID, ended](const RequestEnd& end) {
                                         // On a refusal the page is requested before the caller
                                         // hears of it.
                                         if (end == RequestEnd::Refused) Refresh(pageID);
                                         ended(end);
                                       });
}

void MineralDataCenter::Grab(int32_t pageID, int32_t mineralID) { Attack(RT_Grab, pageID, mineralID); }

void MineralDataCenter::Request(int32_t pageID, int32_t mineralID, std::string_view info) {
  Operate(RT_Request, pageID, mineralID, info);
}

void MineralDataCenter::Kick(int32_t pageID, int32_t mineralID, int64_t roleid) {
  Operate(RT_Kick, pageID, mineralID, std::to_string(roleid));
}

void MineralDataCenter::Accept(int32_t pageID, int64_t roleID) {
  Operate(RT_Accept, pageID, 0, std::to_string(roleID));
}

void MineralDataCenter::Refuse(int32_t pageID, int64_t roleID) {
  Operate(RT_Refuse, pageID, 0, std::to_string(roleID));
}

void MineralDataCenter::RequestByType(RequestType rt) { Operate(rt, 0); }

void MineralDataCenter::Revenge(int64_t roleId) {
  // Has to be set before the answer comes, as ReceivedPlayerBeanForRevenge() compares the mine's
  // holder with it.
  State().revengeRoleId = roleId;
  MineralCGMessage::CG_Requset_Mineral_Data(roleId, true);
}

void MineralDataCenter::WatchBattleReport(int64_t battleReportId, bool won) {
  PvpCGMessage::CG_PVP_Battle_Report(kMineReport, battleReportId, true,
                                     BeginMineFight(Join(battleReportId), {}, won));
}

void MineralDataCenter::RequestMasterDetail(int64_t roleId, int32_t type) {
  OtherPlayerDataCenter::RequestOtherRole(roleId, type);
}

void MineralDataCenter::UpdateMineralMap(const Shared<GC_MineralMap_Init_Msg>& msg) {
  MineralState& state = State();
  // The own mine and those of the page are all stamped, since FindBean() may hand out either and
  // GetNextCoinTime() counts from the stamp.
  StampArrival(*msg->MyMineralBean);
  for (const auto& mine : ItemsOf(msg->MineralMapBeanList->MineralList)) StampArrival(*mine);
  state.worldTime = msg->worldRunTime;
  state.bigEvtTime = msg->endFreezeTime;
  state.seizeFailedTime = msg->endOccupFaiureTime;
  state.grabFailedTime = msg->endlootFaiureTime;
  state.seizeSuccessTime = msg->endOccupSucTime;
  state.requestCD = msg->endApplyTime;
  // Never more pages than the table has maps: a count of 12 with 10 rows gives 10.
  state.totalPage = std::min(msg->count, static_cast<int32_t>(MineralMapTemplateVODataCenter::All().size()));
  state.lootTimes = msg->lootTimes;
  state.todayClearCDTimes = msg->clearSucCdTimes;
  state.myPage = msg->mapId;
  state.mapData = msg->MineralMapBeanList;
  // Must run before the own mine is replaced below. The first page of a login has nothing to
  // compare with and so marks nothing.
  if (state.myMineral && state.myMineral->ID != msg->MyMineralBean->ID) state.newMineralGet = true;
  state.myMineral = msg->MyMineralBean;
  state.mineralApplyBean = state.myMineral->MineralApplyBean;
  // Without a row for the map, the page number stays as it was.
  if (const auto map = MineralMapTemplateVODataCenter::GetTemplateVO(state.mapData->ID, true))
    state.curPage = map->mapID;
  // Neither publication has a payload, so both wait until the state is complete.
  Publish(EmDataType::MineralData);
  Publish(EmDataType::MineralInfo);
  NotificationManager::SetMineralNotify(LeftTimeToOff().Left());
}

void MineralDataCenter::ReceivedBattleReport(const Shared<List<Shared<RoleFightBean>>>& battleReports) {
  Publish(EmDataType::MineralBattleReportData, {battleReports});
}

// Takes the bean by value, because the coroutine needs it after the player has answered and the
// caller's reference may be gone by then.
KXTask<> MineralDataCenter::ReceivedPlayerBeanForRevenge(Shared<MineralBean> bean) {
  // The player sought may no longer be the main holder of this mine; then the panel opens only if
  // the user agrees.
  if (bean->mainMineralMaster->roleId != State().revengeRoleId) {
    const auto asking = Ask(TextOf("MineralRevengeWarning"));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
  }
  Open(panels::MineralInfoPanel, bean);
}

Shared<MineralBean> MineralDataCenter::FindBean(int32_t mineralID) {
  // The own mine is found even while another page is shown. If neither it nor the page has the ID,
  // the result is null.
  if (State().myMineral && State().myMineral->ID == mineralID) return State().myMineral;
  const auto page = State().mapData;
  return FirstWhere(ItemsOf(page ? page->MineralList : nullptr),
                    [&](const auto& mine) { return mine->ID == mineralID; });
}

bool MineralDataCenter::TakeNewMine(const MineralBean& mine) {
  // The exchange comes last, so asking about any other mine doesn't use up the mark.
  return State().myMineral && State().myMineral->ID == mine.ID && std::exchange(State().newMineralGet, false);
}

Deadline MineralDataCenter::LeftTimeToOff() {
  return HasOwnMine() ? State().myMineral->getOutTime : Deadline();
}

// When the main or the accessory output next falls due. An empty deadline means that there is no
// bean or that a table row is missing.
Deadline MineralDataCenter::GetNextCoinTime(const Shared<MineralBean>& bean, bool mainMineral) {
  const auto mine = bean ? MineralTemplateVODataCenter::GetTemplateVO(bean->templateId, true) : nullptr;
  if (!mine) return {};
  const auto output = MineralRewardItemTemplateVODataCenter::GetTemplateVO(
      mainMineral ? mine->mineralRewardId : mine->accessoryMineralIRewardId, true);
  if (!output) return {};
  const int64_t produced = mainMineral ? bean->occupyTime : bean->accessorOccupyTime;
  // Part of the interval had passed on arrival: with an arrival at 100000, a reward time of 60000
  // and 45000 already produced, the next output is due at 115000.
  return Deadline::At(bean->arrivedAt + output->rewardTime - produced);
}

// Uses the first protecting buff of the player's own mine; buffs without a table row are passed
// over.
Deadline MineralDataCenter::GetProtectLeftTime() {
  if (!HasOwnMine()) return {};
  const auto protection = FirstWhere(ItemsOf(State().myMineral->buffList), [](const auto& buff) {
    const auto row = MineralBuffTemplateVODataCenter::GetTemplateVO(buff->ID, true);
    return row && MineralBuffType{row->buffType} == MineralBuffType::MBT_Protect;
  });
  return protection ? protection->endTime : Deadline();
}

std::string_view MineralDataCenter::GetSpriteNameByTier(int32_t tier) { return EntryAt(kTierSprites, tier); }

MineralDataCenter::Strength MineralDataCenter::CompareWithMineTeam(int64_t opponentFight) {
  LoadMineLineUp();  // makes totalPower() that of this team
  return CompareStrength(opponentFight, CommonFormation::totalPower());
}

// In single precision: doubles would move the bounds.
MineralDataCenter::Strength MineralDataCenter::CompareStrength(int64_t opponentFight, int64_t myFight) {
  const auto constants = StaticDataCenter::GetConstVO();
  if (!constants) return kSimilar;
  // A power of 0 is taken as 1, which avoids a division by zero.
  const float share = static_cast<float>(opponentFight) / static_cast<float>(myFight == 0 ? 1 : myFight);
  // The player's lead in ten-thousandths of his own power: 750 against his 1000 gives 2500, and
  // 1500 against 1000 gives -5000.
  const auto lead = TruncTo<int32_t>((1 - share) * 10000);
  // Both bounds are strict, so a lead exactly on one still counts as similar: -5000 is stronger
  // with a nameColorHarder of 4999, but similar with 5000.
  return lead < -constants->nameColorHarder ? kStronger
         : lead > constants->nameColorLoser ? kWeaker
                                            : kSimilar;
}

}  // namespace game
