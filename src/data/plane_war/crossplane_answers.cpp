/*
 * Folds the server's answers for the airship mode into the shared PlaneWarState and publishes
 * refreshes for the screens. The main answer and the ship answer are kept whole as base records,
 * and several later answers change parts of them, so those handlers first ask HasBase and leave
 * the state alone if it refuses. Handlers write the state before they publish, because a listener
 * may read it at once. A match needs two messages: the fight answer brings the score, and the
 * battle message then goes through TakeAirfight, which stores it for the main screen or drops it
 * after a late cancel.
 */
#include <algorithm>
#include <utility>

#include "data/has_base.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/pvp/pvp_data_center.h"
#include "data_types/PlaneWarBuyPhysicalRefresh.h"
#include "data_types/PlaneWarEquipmentRefresh.h"
#include "data_types/PlaneWarMainBaseRefresh.h"
#include "data_types/PlaneWarMatchReceiveMsg.h"
#include "data_types/PlaneWarMatchResult.h"
#include "data_types/PlaneWarPlaneUpstarRefresh.h"
#include "data_types/PlaneWarRewardRankInfoRefresh.h"
#include "data_types/PlaneWarShopInfoRefresh.h"
#include "data_types/PlaneWarTalentRefresh.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "panels/AirshipMainPanel.h"
#include "protocol/answers.h"
#include "tables/rows/plane_war.h"
#include "tables/rows/shop.h"

namespace game {
namespace {

using Airships = PlaneWarDataCenter;

constexpr int32_t kNoPilotYet = -2261;  // the error table has the match tried again
constexpr int32_t kPartFitted = 1, kPartRemoved = 2, kPartSwapped = 3;
constexpr int32_t kTalentsRaised = 1, kTalentsReset = 2;
constexpr int32_t kLowestBandEnd = -99999, kOpenBandEnd = -1;  // below any `endScore`; one without a limit

// What the player may still buy: a limit of 5 with 2 bought leaves 3, and 7 bought gives 0 instead
// of -2. A shop id without a row also counts as sold out.
int32_t StockOf(const CrossPlaneShopDData& bought) {
  const auto row = airShipshopTemplateVODataCenter::GetTemplateVO(bought.shopId, true);
  return row ? std::max(row->limitedQuantity - bought.buyNum, 0) : 0;
}

// Copies the airship shop's row into the row type of the common shop, so that these goods can be
// handled as ShopData. `ID` and `shopType` must be carried over: UpdataShopData finds the goods by
// the first and GetShopDataByType filters by the second.
Shared<ShopData> MakePlaneGoods(const airShipshopTemplateVO& row) {
  PvPshopTemplateVO common{};
  common.ID = row.id;
  common.shopType = row.shopType;
  common.itemType = row.commodityType;
  common.itemID = row.commodityId;
  common.theNumber = row.commodityNum;
  common.sellType = row.priceityType;
  common.sellID = row.priceityId;
  common.originalPrice = row.priceityNum;
  const Shared<ShopData> goods = ShopData::WithOwnRow(common);
  // The item's id, unlike `tmpl->ID`, which is that of the shop row.
  goods->id = row.commodityId;
  goods->mallInfo = MakeShared<MallInfo>();
  return goods;
}

// Sets the id, the power and the row together, because the number of unlocked slots is read from
// the row. If no row is found, the ship has no unlocked slots.
void SetPlaneLevel(int32_t planeId, int64_t power) {
  PlaneData& plane = Airships::State().planeData;
  plane.planeId = planeId;
  plane.power = power;
  plane.planeTempDatas = airShipLvlTemplateVODataCenter::GetTemplateVO(planeId, true);
}

// The answer holds the full list, so the old one is dropped and a talent that is missing from the
// answer disappears. The entries are new objects: a pointer taken from the list earlier keeps its
// old values.
void SetPlaneTalents(const Shared<List<Shared<CrossPlaneTalentRData>>>& records) {
  auto& talents = Airships::State().planeData.talentDatas;
  talents.clear();
  for (const auto& record : ItemsOf(records)) {
    const auto talent = talents.emplace_back(MakeShared<PlaneTalentData>());
    talent->talentId = record->talentId;
    talent->talentType = record->type;
    talent->talentNum = record->num;
    talent->talentTempDatas = airShipTalentLvlTemplateVODataCenter::GetTemplateVO(record->talentId, true);
  }
}

// Replaces the fitted parts as a whole. `partSeat` becomes the status, which for a fitted part is
// its slot, counted from 1.
void SetFittedParts(const Shared<List<Shared<CrossPlanePartRData>>>& records) {
  PlaneParts& parts = Airships::State().planeData.equipmentDatas;
  parts.clear();
  for (const auto& record : ItemsOf(records)) {
    const auto part = parts.emplace_back(MakeShared<PlaneEquipmentData>());
    part->equipmentId = record->partId;
    part->equipmentType = record->type;
    part->equipmentStatus = record->partSeat;
    part->equipmentGroup = record->sonType;
    part->equipmentTempDatas = airShipArmsTemplateVODataCenter::GetTemplateVO(record->partId, true);
  }
  // Must come after the loop, since the list of parts takes the slots of the fitted ones from
  // `equipmentDatas`.
  Airships::BuildPartList();
}

// Records a bought part in two places: the ship answer's list of owned parts, from which
// BuildPartList works later, and the entry in `allEquipment` that is shown now. With the first
// alone the part would stay "not owned" until the next rebuild; with the second alone the rebuild
// would lose it.
void OwnPart(const Shared<RewardData>& bought) {
  const int32_t id = bought->rewardId;
  if (const auto& ship = Airships::State().equipmentNetData) {
    auto& owned = *ship->rewardDataList;
    // A part that is already listed is not added a second time.
    if (!FirstWhere(owned, [id](const auto& each) { return each->rewardId == id; })) owned.push_back(bought);
  }
  const auto part =
      FirstWhere(Airships::State().allEquipment, [id](const auto& each) { return each->equipmentId == id; });
  // The list has not been built yet, or the arms table has no such part. There is nothing to show,
  // so no refresh goes out.
  if (!part) return;
  part->equipmentStatus = PlaneEquipmentData::kSpare;
  Publish(EmDataType::PlaneWarEquipmentRefresh);
}

// Asks again when the next stamina point is due.
void ScheduleStamina(const GC_Show_CrossPlane_Info_Msg& main) {
  constexpr char kTimer[] = "AirshipStamina";
  const auto& constants = ConstantsOrZero<airShipConsTemplateVO>();
  // A reference, so the assignment below changes the state itself.
  int64_t& due = Airships::State().physicalResetTime;
  // With the last point at 1,000,000 and 300,000 for each point, the next is due at 1,300,000. At
  // full stamina it is -1, which also stops a timer left from before.
  due = main.physical < constants.physicalMax ? main.lastPhysicalTime + constants.physicalTime : -1;
  if (due < 0) return StopLoginTimer(kTimer);
  // The season is checked when the timer ends, as it may have closed in the meantime. The answer
  // to this request comes to InitMainPanelData, which schedules the next point, and so on until
  // stamina is full.
  AskAtEnd(kTimer, Deadline::At(due), [] {
    if (Airships::IsSeasonOn()) CrossplaneCGMessage::CG_Show_CrossPlane_Info(Airships::UPDATEDATA);
  });
}

// The reward for the highest scores has no upper limit.
void OpenTopBand(const Shared<List<Shared<CrossPlaneRewardNData>>>& bands) {
  // Stays null for an empty list, which is then left as it is.
  Shared<CrossPlaneRewardNData> top;
  for (const auto& band : ItemsOf(bands)) {
    // Bands need no order: of the ends 100, 500 and 300 the second wins. Of equal ends the later
    // one does.
    if (band->endScore >= (top ? top->endScore : kLowestBandEnd)) top = band;
  }
  // Changes the record inside the message, so whoever is given the message sees the open end. It
  // waits until the loop is over, since the comparison needs the real ends.
  if (top) top->endScore = kOpenBandEnd;
}

// `why` is a MAIN_UPDATE_TYPE or, from InitMainPanelData, the number that the server sent.
void RefreshPlaneMain(int32_t why) { Publish(EmDataType::PlaneWarMainBaseRefresh, {why}); }
void PublishMatch(DataType type, int32_t step) { Publish(type, {step}); }

void GC_CrossPlane_Fight(const Shared<GC_CrossPlane_Fight_Msg>& msg) {
  // Every answer ends the running request, and the flag tells the search whether it succeeded.
  Airships::State().search.End(msg->feedback == kSuccess);
  if (msg->feedback == kSuccess) {
    // The score is kept even if the player has cancelled by now, but success is announced only
    // while the main screen still waits.
    Airships::KeepScore(msg);
    if (Airships::State().IsClickMatch) PublishMatch(EmDataType::PlaneWarMatchResult, Airships::Success);
  } else if (msg->feedback != kNoPilotYet) {
    // Unlike success, this is published whether or not the screen still waits. The code for a
    // missing pilot publishes nothing, because the search goes on.
    PublishMatch(EmDataType::PlaneWarMatchResult, Airships::Other);
  }
}

// The main screen starts the replay of a match itself, after its animation. Of one that the player has
// cancelled too late he sees only the score.
bool TakeAirfight(const Shared<GC_PVP_Battle_Msg>& msg) {
  PlaneWarState& state = Airships::State();
  // Nobody waits for a match, so this is a report, a match cancelled too late or some other
  // airfight.
  if (!state.IsClickMatch) {
    // The order matters: for a report the exchange is not reached, and the mark of the cancelled
    // match survives for the battle that it belongs to. That battle clears it, so the one after it
    // is not swallowed as well.
    if (CurrentFight().IsReport() || !std::exchange(state.isMatchCancelled, false)) return false;
    // Brings the main data up to date, as the cancelled match was fought all the same.
    CrossplaneCGMessage::CG_Show_CrossPlane_Info(Airships::UPDATEDATA);
    return true;
  }
  // Stored first, so that a listener to the step below finds the battle in the state.
  Airships::State().AirfightPVPMsg = msg;
  PublishMatch(EmDataType::PlaneWarMatchReceiveMsg, Airships::ReceiveMsg);
  return true;
}

// Constructing this constant at start-up ties airfight battles to TakeAirfight; no other code here
// calls it.
const FightRoute kAirfightRoute(EmPVPType::Airfight, TakeAirfight);

// No message ids are listed: what tells the answers apart here is the parameter type of each
// function.
const AnswerHandlers kCrossplaneHandlers{Airships::InitMainPanelData,      GC_CrossPlane_Fight,
                                         Airships::InitEquipmentPanelData, Airships::UpdatePlaneEquipmentData,
                                         Airships::UpdatePlaneTalentData,  Airships::PlaneUpstarResult,
                                         Airships::UpdateFormationData,    Airships::UpdateRewardRankInfo,
                                         Airships::UpdataShopAllData,      Airships::UpdataShopData,
                                         Airships::BuyPhysicalUpdate,      Airships::DailyRewardUpdate};

}  // namespace

// Hands the search what it needs to ask by itself: the kind of fight with the panel to go back to,
// a way to send the request, and what to do on giving up. `ended` is moved into the request so
// that its end is reported to the search. Giving up publishes the same step as a refused fight, so
// the main screen can treat both alike.
void PlaneWarDataCenter::AskForMatch() {
  State().search.Ask(
      {.pvpType = EmPVPType::Airfight, .back = {panels::AirshipMainPanel, {true}}},
      [](RequestEnded ended) { CrossplaneCGMessage::CG_CrossPlane_Fight(false, std::move(ended)); },
      [] { PublishMatch(EmDataType::PlaneWarMatchResult, Other); });
}

void PlaneWarDataCenter::InitMainPanelData(const Shared<GC_Show_CrossPlane_Info_Msg>& msg) {
  // The message itself is kept as the base record; BuyPhysicalUpdate and DailyRewardUpdate later
  // write into it.
  State().mainNetData = msg;
  // Also sets the `planeId` that InitEquipmentPanelData compares with its answer.
  SetPlaneLevel(msg->planeId, msg->fightPower);
  SetPlaneTalents(msg->crossPlaneTalentList);
  ScheduleStamina(*msg);
  State().lastFightTime = msg->lastFightTime;
  GetActivityShowEnter();  // for the activity's times
  RefreshPlaneMain(msg->showType);
}

void PlaneWarDataCenter::InitEquipmentPanelData(const Shared<GC_CrossPlane_Host_Msg>& msg) {
  // An answer for another ship level is dropped. If the state has moved on to level 12, a late
  // answer for 11 would otherwise put back the old level, talents and parts.
  if (!HasBase(State().mainNetData, *msg) || msg->planeId != State().planeData.planeId) return;
  // Must precede SetFittedParts, which rebuilds the list of parts and takes the spare ones from
  // this message.
  State().equipmentNetData = msg;
  State().planeData.surplusTalent = msg->talentNum;
  SetPlaneLevel(msg->planeId, msg->fightPower);
  SetPlaneTalents(msg->crossPlaneTalentList);
  SetFittedParts(msg->crossPlanePartList);
  Publish(EmDataType::PlaneWarEquipmentRefresh);
}

void PlaneWarDataCenter::UpdatePlaneEquipmentData(const Shared<GC_CrossPlane_Equip_Part_Msg>& msg) {
  if (!HasBase(State().equipmentNetData, *msg)) return;
  // The owned parts still come from the last ship answer, so a part that was just removed falls
  // back to spare.
  SetFittedParts(msg->crossPlanePartList);
  Publish(EmDataType::PlaneWarEquipmentRefresh);
  CrossplaneCGMessage::CG_CrossPlane_Host(false);  // for the ship's power
  if (msg->type == kPartFitted || msg->type == kPartSwapped) CommonShowTip("airShip55");
  if (msg->type == kPartRemoved) CommonShowTip("airShip56");
}

void PlaneWarDataCenter::UpdatePlaneTalentData(const Shared<GC_Update_CrossPlane_talent_Msg>& msg) {
  if (!HasBase(State().mainNetData, *msg)) return;
  // Set directly, without SetPlaneLevel, because talents leave the ship's level and its row
  // unchanged.
  State().planeData.power = msg->fightPower;
  State().planeData.surplusTalent = msg->talentNum;
  SetPlaneTalents(msg->crossPlaneTalentList);
  if (msg->type == kTalentsRaised) CommonShowTip("airShip59");
  if (msg->type == kTalentsReset) CommonShowTip("airShip58");
  // Power and talent points belong to the shared ship data, so the main, ship and talent views are
  // each told.
  RefreshPlaneMain(UPDATEDATA);
  Publish(EmDataType::PlaneWarEquipmentRefresh);
  Publish(EmDataType::PlaneWarTalentRefresh);
}

void PlaneWarDataCenter::PlaneUpstarResult(const Shared<GC_CrossPlane_UpStar_Msg>& msg) {
  if (!HasBase(State().equipmentNetData, *msg)) return;
  // The new level brings its own row, and with it perhaps more unlocked slots.
  SetPlaneLevel(msg->planeId, msg->fightPower);
  State().planeData.surplusTalent = msg->talentNum;
  // This count lives in the ship answer, hence the check for that base above. PlaneStarMaterial
  // reports it as the player's stock of the upgrade material.
  State().equipmentNetData->planeStarNum = msg->planeStarNum;
  Publish(EmDataType::PlaneWarPlaneUpstarRefresh, {"TRUE"});
  RefreshPlaneMain(UPSTAR);
  Publish(EmDataType::PlaneWarEquipmentRefresh);
  Publish(EmDataType::PlaneWarTalentRefresh);
}

// Nothing is kept in the state: the message travels with the refresh, so both lists need their
// open band before it is published.
void PlaneWarDataCenter::UpdateRewardRankInfo(const Shared<GC_Show_CrossPlane_Rank_Msg>& msg) {
  OpenTopBand(msg->finalRewardList);
  OpenTopBand(msg->dailyRewardList);
  Publish(EmDataType::PlaneWarRewardRankInfoRefresh, {msg});
}

void PlaneWarDataCenter::UpdataShopAllData(const Shared<GC_Show_CrossPlane_Shop_Msg>& msg) {
  State().shopCoinNum = msg->planeCoin;
  State().shopDatas.clear();
  for (const auto& bought : ItemsOf(msg->crossPlaneShopList)) {
    // Goods whose shop row is unknown are left out, since there would be nothing to build them
    // from.
    if (const auto row = airShipshopTemplateVODataCenter::GetTemplateVO(bought->shopId, true))
      State().shopDatas.emplace_back(MakePlaneGoods(*row))->num = StockOf(*bought);
  }
  Publish(EmDataType::PlaneWarShopInfoRefresh);
}

void PlaneWarDataCenter::UpdataShopData(const Shared<GC_CrossPlane_Buy_Item_Msg>& msg) {
  const CrossPlaneShopDData& bought = *msg->crossPlaneShopList;
  const auto goods =
      FirstWhere(State().shopDatas, [&](const auto& each) { return each->tmpl->ID == bought.shopId; });
  // If the goods are not listed, the coins stay as they were too; UpdataShopAllData sets both
  // afresh.
  if (goods) {
    State().shopCoinNum = msg->planeCoin;
    goods->num = StockOf(bought);
  }
  // Other goods may have a part's id.
  if (EItemType{msg->rewardData->rewardKind} == EItemType::PlaneWarEquipment) OwnPart(msg->rewardData);
  Publish(EmDataType::PlaneWarShopInfoRefresh);
}

void PlaneWarDataCenter::BuyPhysicalUpdate(const Shared<GC_Buy_physical_Msg>& msg) {
  // A second pointer to the same record, so the writes below reach the state.
  const auto main = State().mainNetData;
  if (!HasBase(main, *msg)) return;
  main->physical = msg->physical;
  main->lastPhysicalTime = msg->lastPhysicalTime;
  main->physicalBuyTime = msg->physicalBuyTime;
  // Comes after the new values, from which it works out the next point. A purchase that fills
  // stamina stops the timer here.
  ScheduleStamina(*main);
  Publish(EmDataType::PlaneWarBuyPhysicalRefresh, {"TRUE"});
  RefreshPlaneMain(UPDATEDATA);
}

void PlaneWarDataCenter::DailyRewardUpdate(const Shared<GC_Fetch_Daily_Reward_Msg>& msg) {
  if (!HasBase(State().mainNetData, *msg)) return;
  // The whole task list is replaced, not merged.
  State().mainNetData->crossPlaneTaskList = msg->crossPlaneTaskList;
  RefreshPlaneMain(UPDATEDATA);
}

}  // namespace game
