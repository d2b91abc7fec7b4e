/*
 * Takes the server's answers about the alliance war, writes them into the shared
 * CrossAllianceState and publishes events telling the screens what to read again. The main answer
 * is the base: it fills the territories and the shield, and the later answers on strength, rally
 * and shield patch that stored message instead of replacing it. Answers about forts change both
 * the list on screen and the player's own records inside the main answer, which are separate
 * objects. Fort records are overwritten in place, so pointers held elsewhere keep working. State
 * is written before the event that announces it.
 */
#include <algorithm>
#include <map>

#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/has_base.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/CrossAllianceMainPanelUpdate.h"
#include "data_types/CrossAllianceOpenShieldCallBack.h"
#include "data_types/CrossAllianceRechargeInfoUpdate.h"
#include "data_types/CrossAllianceRefreshAllRank.h"
#include "data_types/CrossAllianceRefreshDailyTask.h"
#include "data_types/CrossAllianceRefreshHonor.h"
#include "data_types/CrossAllianceRefreshShieldInfo.h"
#include "data_types/CrossAllianceRefreshStrength.h"
#include "data_types/CrossAllianceRefreshWarRecord.h"
#include "data_types/CrossAllianceRefreshWarReport.h"
#include "data_types/CrossAllianceStrongholdUpdata.h"
#include "enums/tasks.h"
#include "panels/UICrossAllianceWarReportPanel.h"
#include "protocol/answers.h"
#include "protocol/system.h"
#include "shell/texts.h"
#include "tables/rows/cross_alliance.h"

namespace game {
namespace {

// Messages call a territory a manor, and the shield of the player's forts a stick.
using AllianceWar = CrossAllianceDataCenter;
using FortsByPlace = std::map<std::pair<int32_t, int32_t>, Shared<CrossMineFortData>>;

// As operType, this says that the answer lists every fort of the territory and replaces the list
// on screen. With any other value the answer only updates forts already listed there.
constexpr int32_t kWholeTerritory = 0;

// The fort id alone is no key across the map: it is built from tier and number, so territories 1
// and 2 can both have a fort 203. The pairs {1, 203} and {2, 203} keep them apart.
std::pair<int32_t, int32_t> PlaceOf(const CrossMineFortData& fort) { return {fort.manorId, fort.fortId}; }

// In place, for the screens that hold the fort or its defenders. Its place and its shield stay.
void TakeFortValues(CrossMineFortData& held, const CrossMineFortData& from) {
  // A shallow copy, taken for its old pointer to the defender list. The assignment below replaces
  // that pointer along with all the other fields, and nothing else here would remember it.
  const CrossMineFortData before = held;
  held = from;
  held.manorId = before.manorId;
  held.fortId = before.fortId;
  held.stickState = before.stickState;
  // The old list object goes back in before its contents are overwritten. Without this, the record
  // would share the list of the message, and a screen holding the former list would go on showing
  // the former defenders.
  held.otherHeroList = before.otherHeroList;
  *held.otherHeroList = *from.otherHeroList;
}

// Of several entries for one fort, the last counts.
FortsByPlace ByPlace(const AllianceWar::Forts& forts) {
  // Every entry must be non-null, as each is dereferenced for its key. The map shares the fort
  // objects with the message and does not copy them.
  FortsByPlace places;
  for (const auto& fort : forts) places[PlaceOf(*fort)] = fort;
  return places;
}

// The main answer has records of its own for the player's forts, and "collect all" reads those.
void PatchOwnForts(const FortsByPlace& changes) {
  // Before the first main answer there are no own records to patch, and the change is dropped
  // here. A change whose uniqueHumanId differs from the own record is skipped too, so that another
  // player's defenders never end up in a record of the player's own.
  const auto& main = AllianceWar::State().crossAllianceBaseData;
  if (!main) return;
  for (const auto& own : ItemsOf(main->crossMineFortList)) {
    const auto change = changes.find(PlaceOf(*own));
    if (change != changes.end() && change->second->uniqueHumanId == own->uniqueHumanId)
      TakeFortValues(*own, *change->second);
  }
}

void RefreshHeldForts(const AllianceWar::Forts& changes) {
  std::unordered_map<int32_t, Shared<CrossMineFortData>> first_by_id;
  for (const auto& fort : changes) first_by_id.try_emplace(fort->fortId, fort);
  for (const auto& held : AllianceWar::State().strongholdListData) {
    if (const auto change = first_by_id.find(held->fortId); change != first_by_id.end())
      TakeFortValues(*held, *change->second);
  }
}

// Builds the shield anew from the main message, so the caller must have put the new stick fields
// into it first. SetStatus goes last in the chain because it judges by the times and the state
// that SetTime has just stored.
void RebuildShield(const GC_Show_CrossMine_Info_Msg& main) {
  AllianceWar::GetActivityStatus();  // the shield's season counts from the start that this stores
  AllianceWar::State()
      .fortShieldData.ClearData()
      .SetTime(main.stickOpenTime, main.stickState, main.lastStickEndTime)
      .SetStatus();
}

// Sends a line to the club chat naming the rally territory. If the table has no row for the id,
// the line still goes out, with an empty name.
void AnnounceRally(int32_t territoryId) {
  const auto territory = crossAllianceCompetPTemplateVODataCenter::GetTemplateVO(territoryId, true);
  CommonParamBean no_hero;  // a chat line may be about a hero; this one is about none
  no_hero.type = static_cast<int32_t>(EmTalkParamType::ShareHero);
  SystemCGMessage::CG_Send_WorldOut(static_cast<int32_t>(EmTalkMsgType::Club),
                                    TextOf("crossAlliance129", territory ? TextOf(territory->cityName) : ""),
                                    no_hero);
}

// Each handler defined below has to be listed here; none is called by name elsewhere in this file.
// The list has no other key, so a handler's parameter type is what ties it to its message.
const AnswerHandlers kCrossmineHandlers{
    AllianceWar::CreateAllTerritorData,        AllianceWar::CreateAllStrongholdData,
    AllianceWar::GC_Update_CrossMine_Fort,     AllianceWar::UpdateCrossAllianceStrength,
    AllianceWar::GC_Update_CrossMine_physical, AllianceWar::UpdateCrossAllianceChargeInfo,
    AllianceWar::GC_CrossMine_Occupy_Fort,     AllianceWar::GC_Show_CrossMine_Reports,
    AllianceWar::GC_Show_CrossMine_Record,     AllianceWar::GC_Show_CrossMine_Rank,
    AllianceWar::GC_Show_CrossMine_Task,       AllianceWar::GC_Set_CrossMine_Rally,
    AllianceWar::GC_CrossMine_Honor,           AllianceWar::GC_Open_CrossMine_Stick};

}  // namespace

// Pairs table rows and manors by position, not by id. With 9 rows and 8 manors the whole answer is
// refused and the former state stays; with 10 manors the tenth is ignored.
void CrossAllianceDataCenter::CreateAllTerritorData(const Shared<GC_Show_CrossMine_Info_Msg>& msg) {
  const auto rows = crossAllianceCompetPTemplateVODataCenter::All();
  const auto& manors = ItemsOf(msg->crossMineManorList);
  if (manors.size() < rows.size())
    return LogWarning(msg->Type().name, " has ", manors.size(), " manors for ", rows.size(), " territories");
  // Stored only after the size check, so a refused answer cannot become the base that later
  // answers patch.
  State().crossAllianceBaseData = msg;
  auto& territories = State().allTerritoryData;
  territories.resize(rows.size());
  for (size_t i = 0; i < rows.size(); ++i) {
    // Existing entries are reused and only their contents change, so whoever holds a TerritorData
    // sees the new values. Slots added by the resize start out null and get their object here.
    if (!territories[i]) territories[i] = MakeShared<TerritorData>();
    territories[i]->tempDatas = &rows[i];
    territories[i]->serverData = manors[i];
    // Worked out only when a main answer arrives. The fort handlers below change fort records but
    // leave this flag as it is.
    territories[i]->isHaveAccredit = HoldsFortIn(manors[i]->manorId);
  }
  RebuildShield(*msg);
  Publish(EmDataType::CrossAllianceMainPanelUpdate, {"TRUE"});
  Publish(EmDataType::CrossAllianceRefreshStrength);
  Publish(EmDataType::CrossAllianceRefreshShieldInfo);
  UpdateLostFortRedPoint();
}

// Handles both a full listing of one territory and a partial refresh, as operType tells. Either
// way the player's own records are patched as well.
void CrossAllianceDataCenter::CreateAllStrongholdData(const Shared<GC_Show_CrossMine_Manor_Msg>& msg) {
  State().allStrongholdData = msg;
  Forts& forts = *msg->crossMineFortList;
  PatchOwnForts(ByPlace(forts));
  if (msg->operType == kWholeTerritory) {
    // Sorts the list inside the message itself, which allStrongholdData now holds too. The screen
    // list then shares the same fort objects, so later updates in place show through both.
    std::ranges::stable_sort(forts, {}, [](const auto& fort) { return fort->fortId; });
    State().strongholdListData = forts;
  } else {
    RefreshHeldForts(forts);
  }
  Publish(EmDataType::CrossAllianceStrongholdUpdata);
}

// Updates only forts that are already on screen or in the player's own records; a fort found in
// neither is ignored and nothing is added. The match is by territory and fort id together.
void CrossAllianceDataCenter::GC_Update_CrossMine_Fort(const Shared<GC_Update_CrossMine_Fort_Msg>& msg) {
  const FortsByPlace changes = ByPlace(ItemsOf(msg->crossMineFort));
  for (const auto& held : State().strongholdListData) {
    if (const auto change = changes.find(PlaceOf(*held)); change != changes.end())
      TakeFortValues(*held, *change->second);
  }
  PatchOwnForts(changes);
  Publish(EmDataType::CrossAllianceStrongholdUpdata);
}

// The event goes out even if there is no base to patch; the values of the message are then not
// kept.
void CrossAllianceDataCenter::UpdateCrossAllianceStrength(const Shared<GC_CrossMine_BuyProp_Msg>& msg) {
  if (const auto main = State().crossAllianceBaseData; HasBase(main, *msg)) {
    main->physical = msg->physical;
    main->buyTime = msg->buyTime;
    main->lastPhysicalTime = msg->lastPhysicalTime;
  }
  Publish(EmDataType::CrossAllianceRefreshStrength);
}

void CrossAllianceDataCenter::GC_Update_CrossMine_physical(
    const Shared<GC_Update_CrossMine_physical_Msg>& msg) {
  // Unlike the answer to a purchase, this one carries no buyTime, so the stored count stays.
  if (const auto main = State().crossAllianceBaseData; HasBase(main, *msg)) {
    main->physical = msg->physical;
    main->lastPhysicalTime = msg->lastPhysicalTime;
  }
  Publish(EmDataType::CrossAllianceRefreshStrength);
}

void CrossAllianceDataCenter::UpdateCrossAllianceChargeInfo(const Shared<GC_Show_CrossMine_Charge_Msg>& msg) {
  State().crossAllianceChargeList = ItemsOf(msg->crossMineChargeList);
  Publish(EmDataType::CrossAllianceRechargeInfoUpdate);
  Publish(EmDataType::CrossAllianceRefreshStrength);
}

// Shares crossAllianceWarReportList with GC_Show_CrossMine_Reports, so whichever answer comes last
// decides its contents. The panel opens only when isPlayFight is 0 and there is at least one
// report; otherwise the data is just stored, and no event is published in either case.
void CrossAllianceDataCenter::GC_CrossMine_Occupy_Fort(const Shared<GC_CrossMine_Occupy_Fort_Msg>& msg) {
  State().crossAllianceWarReportList = ItemsOf(msg->crossMineReportList);
  State().occupyStrongholdWarReports = msg;
  if (msg->isPlayFight == 0 && !State().crossAllianceWarReportList.empty())
    Open(panels::UICrossAllianceWarReportPanel, msg->crossMineReportList);
}

void CrossAllianceDataCenter::GC_Show_CrossMine_Reports(const Shared<GC_Show_CrossMine_Reports_Msg>& msg) {
  State().crossAllianceWarReportList = ItemsOf(msg->crossMineReportList);
  Publish(EmDataType::CrossAllianceRefreshWarReport, {"TRUE"});
}

// The records travel with the event and are not kept in State(), so a screen that opens later has
// to ask for them again.
void CrossAllianceDataCenter::GC_Show_CrossMine_Record(const Shared<GC_Show_CrossMine_Record_Msg>& msg) {
  Publish(EmDataType::CrossAllianceRefreshWarRecord, {msg->crossMineRecordList});
}

void CrossAllianceDataCenter::GC_Show_CrossMine_Rank(const Shared<GC_Show_CrossMine_Rank_Msg>& msg) {
  State().allRankInfo = msg;
  Publish(EmDataType::CrossAllianceRefreshAllRank, {"TRUE"});
}

void CrossAllianceDataCenter::GC_Show_CrossMine_Task(const Shared<GC_Show_CrossMine_Task_Msg>& msg) {
  State().dailyTaskData = msg;
  Publish(EmDataType::CrossAllianceRefreshDailyTask);
}

// A rallyId of 0 or less is stored like any other but sends no chat line. The main panel is
// refreshed in both cases, and without a main answer nothing happens at all.
void CrossAllianceDataCenter::GC_Set_CrossMine_Rally(const Shared<GC_Set_CrossMine_Rally_Msg>& msg) {
  const auto main = State().crossAllianceBaseData;
  if (!HasBase(main, *msg)) return;
  main->rallyId = msg->rallyId;
  if (msg->rallyId > 0) AnnounceRally(msg->rallyId);
  Publish(EmDataType::CrossAllianceMainPanelUpdate, {"TRUE"});
}

void CrossAllianceDataCenter::GC_CrossMine_Honor(const Shared<GC_CrossMine_Honor_Msg>& msg) {
  State().honorData = msg;
  State().isFirstActivity = msg->heroCode == 0;  // no earlier war has left a hero to honour
  Publish(EmDataType::CrossAllianceRefreshHonor);
}

// Copies the new fields into the stored main answer first, because RebuildShield reads them from
// there. The callback event goes last, when both the main answer and the shield hold the new
// values.
void CrossAllianceDataCenter::GC_Open_CrossMine_Stick(const Shared<GC_Open_CrossMine_Stick_Msg>& msg) {
  const auto main = State().crossAllianceBaseData;
  if (!HasBase(main, *msg)) return;
  main->isStick = msg->isStick;
  main->stickState = msg->stickState;
  main->stickOpenTime = msg->stickOpenTime;
  main->lastStickEndTime = msg->lastStickEndTime;
  RebuildShield(*main);
  Publish(EmDataType::CrossAllianceRefreshShieldInfo);
  Publish(EmDataType::CrossAllianceMainPanelUpdate, {"TRUE"});
  Publish(EmDataType::CrossAllianceOpenShieldCallBack, {true});
}

}  // namespace game
