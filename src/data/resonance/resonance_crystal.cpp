/*
 * Keeps the client's picture of the hero crystal and answers questions about it for the screens
 * and the red dots. The init answer fills the state and rebuilds two lists from it, the baseline
 * heroes and the slots. Later answers only replace one slot's record, the gear mark or the unlock
 * count. The slot queries apply the shared rules in crystal to the built list, so they find no
 * slots until the init answer has come.
 */
#include "data/resonance/resonance_crystal.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_follower.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/ResonanceCrystalBuySlot.h"
#include "data_types/ResonanceCrystalInit.h"
#include "data_types/ResonanceCrystalOperate.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/resonance.h"

namespace game {
namespace {

using HeroCrystal = ResonanceCrystalDataCenter;

PerLogin<ResonanceCrystalState> hero_crystal;

void BuildBaselineHeroes() {
  auto& baseline = hero_crystal->BaselineHeroList;
  baseline.clear();
  for (const int64_t key : hero_crystal->BaselineHeroKeyList) {
    baseline.push_back(MakeShared<ResonanceCrystalBaselineHeroData>());
    baseline.back()->heroData = HeroQueries::GetHeroDataByKey(key);
    // An unowned key keeps its entry, with key and level 0. It sorts behind every hero above level
    // 0 and still counts in JudgeBaselineHeroNumIsReached.
    if (!baseline.back()->heroData)
      LogInfo("ResonanceCrystalBaselineHeroData() heroData is null,key = ", key);
  }
  using Baseline = ResonanceCrystalBaselineHeroData;
  // Levels 80, 100 and 100 with keys 1, 3 and 2 end up in the key order 2, 3, 1, the lower key
  // first among equals.
  crystal::SortBaseline(baseline, &Baseline::GetLevel, &Baseline::GetKey);
}

void BuildHeroSlots() {
  if (crystalPositionTemplateVODataCenter::All().empty())
    LogInfo("ResonanceCrystalDataCenter GetAllSlotData  tempArray is null");
  const auto settings = HeroCrystal::GetCrystalConsTemplate();
  // Without settings the count is 0, which leaves the crystal with no slots at all.
  crystal::Build(hero_crystal->AllSlotDataList, settings ? settings->positionNum : 0,
                 hero_crystal->ServerSlotDataList);
}

bool IsAmongHighest(int64_t hero) {
  return std::ranges::any_of(hero_crystal->BaselineHeroList,
                             [&](const auto& entry) { return entry->GetKey() == hero; });
}

// Shared by the selection list and the red dot, so that both rule out the same heroes.
bool MayEnterCrystal(const Shared<HeroData>& hero) {
  return !hero->IsTrial() && !IsAmongHighest(hero->Key()) && !HeroCrystal::JudgeHeroInTheSlot(hero->Key());
}

const AnswerHandlers kHeroCrystalHandlers{HeroCrystal::ReceiveResonanceCrystalsInitMsg,
                                          HeroCrystal::ReceiveResonanceCrystalOperateMsg,
                                          HeroCrystal::ReceiveResonanceCrystalBuySlotMsg};

// The hook calls UpdateDot and not HandleRedPoint, so it refreshes the dot even after the slots
// were shown.
const Registered<HeroFollower> kCrystalHeroes{
    {.left = ResonanceCrystalDataCenter::UpdateDot, .lends_level = HeroCrystal::JudgeHeroInTheSlot}};

}  // namespace

// Compares with the current count, so a bought slot opens without a rebuild of the list. With 3
// unlocked, positions 1 to 3 are open.
bool ResonanceCrystalOneSlotData::SlotIsUnlock() const { return hero_crystal->UnlockSlotNum >= GetPosID(); }

Shared<HeroData> ResonanceCrystalOneSlotData::GetHeroData() const {
  return SlotHaveHero() ? HeroQueries::GetHeroDataByKey(GetHeroKey()) : nullptr;
}

ResonanceCrystalState& ResonanceCrystalDataCenter::State() { return *hero_crystal; }

void ResonanceCrystalDataCenter::ReceiveResonanceCrystalsInitMsg(
    const Shared<GC_Show_Crystal_Info_Msg>& msg) {
  State().UnlockSlotNum = msg->posNum;
  State().AutoDemountEquipMark = msg->autoDownEquipStatus;
  State().BaselineHeroKeyList = *msg->heroKeys;
  State().ServerSlotDataList = *msg->crystalPosList;
  // The order matters: both builders read the lists stored above, and the dot reads what they
  // build. Run earlier, they would work on the previous keys and records.
  BuildBaselineHeroes();
  BuildHeroSlots();
  HandleRedPoint();
  TouchDots(HeroDots::CheckMainCityHeroRP);
  Publish(EmDataType::ResonanceCrystalInit, {msg});
}

void ResonanceCrystalDataCenter::ReceiveResonanceCrystalOperateMsg(
    const Shared<GC_Crystal_Hero_Operate_Msg>& msg) {
  State().AutoDemountEquipMark = msg->autoDownEquipStatus;
  // Replaces the record of the slot with the same position; a position without a slot is ignored.
  // The baseline heroes stay as the init answer left them.
  crystal::Update(State().AllSlotDataList, msg->crystalPosList);
  TouchDots(HeroDots::CheckMainCityHeroRP);
  const bool soul_gear_came_off = msg->mitamaType == 1;
  if (msg->operateType == static_cast<int32_t>(ResonanceCrystalOperateType::TakeOut) && soul_gear_came_off)
    Toast("crystalTips28");
  Publish(EmDataType::ResonanceCrystalOperate, {msg});
}

void ResonanceCrystalDataCenter::ReceiveResonanceCrystalBuySlotMsg(
    const Shared<GC_Crystal_Buy_Pos_Msg>& msg) {
  State().UnlockSlotNum = msg->posNum;
  Publish(EmDataType::ResonanceCrystalBuySlot, {msg});
}

Ptr<const crystalConsTemplateVO> ResonanceCrystalDataCenter::GetCrystalConsTemplate() {
  const auto row = crystalConsTemplateVODataCenter::GetTemplateVO(1, true);
  if (!row) LogError("ResonanceCrystalDataCenter GetCrystalConsTemplate() crystalConsTemplateVO is null");
  return row;
}

int32_t ResonanceCrystalDataCenter::GetClearCountdownCost() {
  const auto settings = GetCrystalConsTemplate();
  // A price of three numbers ending in 20 costs 20; a text with fewer than three numbers costs 0.
  return settings ? ReadCrystalPrice(settings->spend).count : 0;
}

Shared<ResonanceCrystalBaselineHeroData> ResonanceCrystalDataCenter::GetBaselineHeroData(int32_t posId) {
  const auto settings = GetCrystalConsTemplate();
  // Position 1 is index 0, the highest level. Positions beyond heroNum give null even if the
  // server sent more keys.
  return settings && posId <= settings->heroNum ? EntryAt(State().BaselineHeroList, posId - 1) : nullptr;
}

bool ResonanceCrystalDataCenter::JudgeBaselineHeroNumIsReached() {
  const auto settings = GetCrystalConsTemplate();
  return settings && std::ssize(State().BaselineHeroList) == settings->heroNum;
}

bool ResonanceCrystalDataCenter::JudgeIsBaselineHero(int64_t heroKey) {
  // Until the function is opened no hero counts as baseline, whatever keys the server sent.
  return RoleDataCenter::IsFunctionOpened(EmFunctionID::ResonanceCrystal) && IsAmongHighest(heroKey);
}

Shared<CrystalPos> ResonanceCrystalDataCenter::GetServerData(int32_t posId) {
  return crystal::RecordAt(State().ServerSlotDataList, posId);
}

int32_t ResonanceCrystalDataCenter::GetInSlotHeroNum() {
  return crystal::CountFilled(State().AllSlotDataList);
}

bool ResonanceCrystalDataCenter::JudgeSlotCanUnlock(int32_t posId) {
  // With 3 slots unlocked, position 4 passes and 5 does not. Positions 1 to 3 pass too, so this
  // does not tell whether a slot is still locked.
  return crystal::CanUnlock(posId, State().UnlockSlotNum);
}

bool ResonanceCrystalDataCenter::JudgeHeroInTheSlot(int64_t heroKey) {
  return crystal::Holds(State().AllSlotDataList, heroKey);
}

bool ResonanceCrystalDataCenter::HasFreeSlot() { return crystal::HasFreeSlot(State().AllSlotDataList); }

HeroList ResonanceCrystalDataCenter::GetHeroDataList(int32_t selectCamp) {
  return Where(HeroQueries::GetHeroData(selectCamp, false), MayEnterCrystal);
}

std::string ResonanceCrystalDataCenter::LevelTextChangeColor(std::string_view lv, int64_t heroKey) {
  return crystal::LevelText(State().AllSlotDataList, lv, heroKey);
}

bool ResonanceCrystalDataCenter::JudgeCanShowRedPoint() {
  // The walk over the heroes comes last, and runs only if some slot is unlocked, empty and cooled
  // down.
  return !State().ShowOnceRedPoint && HasFreeSlot() &&
         std::ranges::any_of(HeroQueries::GetAllHero(), MayEnterCrystal);
}

void ResonanceCrystalDataCenter::HandleRedPoint() {
  if (!State().AlreadyHandleRedPoint) UpdateDot();
}

void ResonanceCrystalDataCenter::UpdateDot() {
  SetDot(EmRedPointType::ResonanceCrystalRedPoint, JudgeCanShowRedPoint());
}

}  // namespace game
