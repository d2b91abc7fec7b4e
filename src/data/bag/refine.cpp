/*
 * Keeps refining records by piece key for one login and turns them into attribute values. The
 * server's full list replaces all records, the other answers change one, and each publishes
 * EQUIP_REFINE_DATA once the record is up to date. A record joins the roll that waits for
 * confirmation with the values already kept. Queries by key ask IsEquipRefine first, since
 * RefineRecord creates what it does not find.
 */
#include "data/bag/refine.h"

#include <unordered_map>

#include "core/lifetime.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "tables/rows/base.h"
#include "tables/rows/equipment.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

PerLogin<std::unordered_map<int64_t, Shared<EquipRefineInfo>>> refine_records;

const Shared<EquipRefineInfo>& RefineRecord(int64_t key) {
  Shared<EquipRefineInfo>& record = (*refine_records)[key];
  if (!record) record = MakeShared<EquipRefineInfo>();
  return record;
}

template <class Test>
BagDataCenter::Equips EquipsWhere(Test test) {
  BagDataCenter::Equips entries = BagDataCenter::GetEquipsInBag();
  std::erase_if(entries, [&](const Shared<EquipDataInfo>& entry) { return !test(*entry); });
  return entries;
}

void ReceiveEquipRefineDatas(const Shared<GC_Equip_SuccinctInfo_Msg>& msg) {
  // A piece may be in one list or in both, so each pass fills its half of the record and leaves
  // the other at its zeros.
  refine_records->clear();
  for (const auto& roll : ItemsOf(msg->equipCurSuccinctList))
    RefineRecord(roll->key)->equipCurSuccinct = roll;
  for (const auto& done : ItemsOf(msg->equipFinishSuccinctList))
    RefineRecord(done->key)->equipFinishSuccinct = done;
  Publish(EmDataType::EQUIP_REFINE_DATA);
}

void OnRefineRolled(const Shared<GC_Succinct_Equip_Msg>& msg) {
  RefineRecord(msg->equipCurSuccinct->key)->equipCurSuccinct = msg->equipCurSuccinct;
  Publish(EmDataType::EQUIP_REFINE_DATA);
}

void OnRefineConfirmed(const Shared<GC_SuccinctConfirm_Equip_Msg>& msg) {
  EquipRefineInfo& record = *RefineRecord(msg->equipFinishSuccinct->key);
  record.equipFinishSuccinct = msg->equipFinishSuccinct;
  EquipCurSuccinct& roll = *record.equipCurSuccinct;
  roll.value1 = roll.value2 = roll.value3 = roll.value4 = 0;
  Publish(EmDataType::EQUIP_REFINE_DATA);
}

void OnRefinePromoted(const Shared<GC_SuccinctPromotion_Equip_Msg>& msg) {
  // Held by value, so the record lives through the screen's call even if the map is cleared
  // meanwhile.
  const Shared<EquipRefineInfo> record = RefineRecord(msg->equipFinishSuccinct->key);
  record->equipFinishSuccinct = msg->equipFinishSuccinct;
  ScreenSlot<EquipRefineScreen>::Call(&EquipRefineScreen::GradeRaised, record);
  Publish(EmDataType::EQUIP_REFINE_DATA);
}

const AnswerHandlers kRefineHandlers{ReceiveEquipRefineDatas, OnRefineRolled, OnRefineConfirmed,
                                     OnRefinePromoted};

}  // namespace

Shared<EquipRefineInfo> EquipRefine::GetEquipRefineInfoByKey(int64_t key) {
  // An unknown key gets a blank record that is not stored, so asking does not make IsEquipRefine
  // true afterwards.
  return IsEquipRefine(key) ? RefineRecord(key) : MakeShared<EquipRefineInfo>();
}

bool EquipRefine::IsEquipRefine(int64_t key) { return refine_records->contains(key); }

int32_t EquipRefine::GetEquipRefineLev(int64_t key) {
  return IsEquipRefine(key) ? RefineRecord(key)->equipFinishSuccinct->grade : 0;
}

std::array<int32_t, 4> EquipRefine::ConfirmedValues(const EquipRefineInfo& info) {
  const EquipFinishSuccinct& done = *info.equipFinishSuccinct;
  return {done.curValue1, done.curValue2, done.curValue3, done.curValue4};
}

int32_t EquipRefine::RaisedLimit(int32_t base, int32_t grade) {
  const auto stage = SuccinctslimitTemplateVODataCenter::GetTemplateVO(grade, false);
  const int64_t chance = StaticDataCenter::GetConstVO()->chance;
  // The stage limit is a share on top of the whole that chance stands for: base 40, chance 100 and
  // a stage limit of 50 give 40 * 150 / 100 = 60. A grade without a row keeps the base.
  return stage ? static_cast<int32_t>(base * (chance + stage->succinctStagelimit) / chance) : base;
}

// Each grade that is passed adds its cap to the confirmed value.
int32_t EquipRefine::GetEquipmentRefineAttValue(const SuccinctTemplateVO& row, const EquipRefineInfo& info,
                                                int32_t attType) {
  const int32_t grade = info.equipFinishSuccinct->grade;
  const int64_t chance = StaticDataCenter::GetConstVO()->chance;
  // Grade 0 has passed nothing, and the first cap counts as one whole. With chance 100, grade 3
  // and stage limits of 10 and 20 for grades 1 and 2, the sum is 100 + 110 + 120 = 330, so a limit
  // of 50 brings 165.
  int64_t caps = grade < 1 ? 0 : chance;  // all together, in shares of the first
  for (const auto& passed : SuccinctslimitTemplateVODataCenter::All()) {
    if (passed.ID >= 1 && passed.ID < grade) caps += chance + passed.succinctStagelimit;
  }
  const auto limits = row.limits();
  for (size_t i = 0; i < limits.size(); ++i) {
    // The slot of the matching limit also picks the confirmed value, so both lists must keep the
    // same order. An attribute that the row does not list gives 0.
    if (limits[i].succinct == attType)
      return static_cast<int32_t>(caps * limits[i].limit / chance) + ConfirmedValues(info)[i];
  }
  return 0;
}

bool EquipRefine::IsEquipTrained(const EquipDataInfo& entry) {
  return entry.equipBagInfo && (entry.equipBagInfo->lv > 0 || IsEquipRefine(entry.equipBagInfo->key));
}

bool EquipRefine::IsEquipCanRefine(const EquipDataInfo& entry) { return entry.equipTemplateVO->grade > 1; }

BagDataCenter::Equips EquipRefine::GetEquipCanRefine() { return EquipsWhere(IsEquipCanRefine); }

BagDataCenter::Equips EquipRefine::GetEquipsWorthRefining() {
  return EquipsWhere([](const EquipDataInfo& entry) {
    return entry.equipTemplateVO->grade >= 3 && entry.equipTemplateVO->equipType >= 1 &&
           entry.equipTemplateVO->equipType <= BagDataCenter::kEquipPositions;
  });
}

int32_t EquipRefine::CountUntouchedEquips(int32_t id) {
  int32_t copies = 0;
  for (const auto& entry : BagDataCenter::GetEquipsInBag()) {
    const EquipBagInfo& piece = *entry->equipBagInfo;
    if (piece.equipId != id || piece.lv != 0 || piece.heroKey != 0) continue;
    // A record alone does not rule a piece out: with grade 0 and four zero values, as when only a
    // roll waits, it still counts as untouched.
    const bool refined = GetEquipRefineLev(piece.key) != 0 ||
                         ConfirmedValues(*GetEquipRefineInfoByKey(piece.key)) != std::array<int32_t, 4>{};
    if (!refined) copies += piece.count;
  }
  return copies;
}

int32_t EquipRefine::CountMaterials(int32_t id) {
  // Id 120300 is read as a fragment, 1203 as a whole piece.
  const bool is_fragment = id % 100 == 0;  // its id is that of the whole piece and two zeros
  return is_fragment ? BagDataCenter::GetFragmentDataCountByID(id) : CountUntouchedEquips(id);
}

}  // namespace game
