/*
 * Holds the great beast and the player's souls for one login and works out from both which dots to
 * light. Beast answers replace the whole pet. Soul answers all end in UpdateBeastSoulData, the
 * full list after emptying the store and a partial one on top of what is there. Either way
 * listeners are told and CheckBeastSoulDots is handed to TouchDots, because both dots depend on
 * what is worn as well as on what is owned.
 */
#include "data/beasts/god_beast_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/items/holding.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/BeasSoulData.h"
#include "data_types/BeastData.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "framework/ui_context.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "tables/rows/beasts.h"

namespace game {
namespace {

// Compared with the server's statusType, so the order is fixed: 0 removes, 1 adds, 2 sets the
// count.
enum SoulChange { kSoulRemoved, kSoulAdded, kSoulCounted };

PerLogin<Shared<Pet>> great_beast;
PerLogin<Mirror<BeastSoulData, &BeastSoulData::Id>> beast_souls;

// The event goes out even with no positions, carrying a count of 0, so that listeners also learn
// when nothing better is left.
void CheckBeastSoulDots() {
  const std::vector<int32_t> positions = GodBeastDataCenter::HigherSoulsToEquip();
  UiContext::Current().redPoints.eventDispatcher.DispatchEvent(
      DotKey(EmRedPointType::GodBeastHigherSoulToEquip),
      MakePayload(static_cast<int32_t>(positions.size()),
                  MakeShared<List<Value>>(positions.begin(), positions.end())));
  SetDot(EmRedPointType::GodBeastSoulCanCompound, GodBeastDataCenter::IsAnyEquipedSoulTypeCouldCompound());
}

// Three copies at level 9 qualify; level 10 never does, however many there are.
bool CanCompound(const BeastSoulData& soul) {
  return soul.svrData->count >= GodBeastDataCenter::kSoulsToCompound &&
         soul.tmpl->flagLv < GodBeastDataCenter::MAX_SOUL_LV;
}

void AddBeastSoul(const Flag& change) {
  const auto row = FlagTemplateVODataCenter::GetTemplateVO(change.id, true);
  // An id without a row is dropped here, so each stored soul has a tmpl and the comparisons can
  // use it unchecked.
  if (!row) return;
  const auto soul = MakeShared<BeastSoulData>();
  // A copy of its own, since later updates write the count into it and must not alter the message.
  soul->svrData = MakeShared<Flag>(change);
  soul->tmpl = row;
  beast_souls->Append(soul);
}

template <class Answer>
void OnBeastData(const Shared<Answer>& msg) {
  *great_beast = msg->pet;
  Publish(EmDataType::BeastData);
  TouchDots(CheckBeastSoulDots);
}

void OnBeastSoulDataReceived(const Shared<GC_Get_FlagList_Msg>& msg) {
  // The screen gets the list while the store still has the old souls; after the Replace below
  // there would be nothing to compare it with.
  const auto screen = ScreenSlot<BeastSoulCompoundScreen>::Get();
  if (screen && screen->isCompoundAll()) screen->OnCompoundAllFinished(msg);
  beast_souls->Replace({});
  // The store is empty at this point, so an entry gets in only with kSoulAdded; another status
  // just logs a warning.
  GodBeastDataCenter::UpdateBeastSoulData(ItemsOf(msg->flagList));
}

void OnBeastSoulDataUpdated(const Shared<GC_Update_FlagList_Msg>& msg) {
  GodBeastDataCenter::UpdateBeastSoulData(ItemsOf(msg->flagList));
}

const AnswerHandlers kBeastHandlers{OnBeastData<GC_Get_PetList_Msg>, OnBeastData<GC_Update_PetList_Msg>,
                                    OnBeastSoulDataReceived, OnBeastSoulDataUpdated};

int64_t CountSouls(int32_t id) { return GodBeastDataCenter::GetSoulCount(id); }
const Registered<Holding> kSoulHolding{{EItemType::flag, kAsGoods | kAsCell, CountSouls}};

}  // namespace

const std::vector<Shared<BeastSoulData>>& GodBeastDataCenter::Souls() { return beast_souls->All(); }

Shared<BeastSoulData> GodBeastDataCenter::GetBeasSoulDataById(int32_t id) { return beast_souls->Find(id); }

int32_t GodBeastDataCenter::GetSoulCount(int32_t soulID) {
  const auto soul = beast_souls->Find(soulID);
  return soul ? soul->svrData->count : 0;
}

// 0 stands for no type, which is also the answer for an empty position.
int32_t GodBeastDataCenter::GetSoulType(int32_t id) {
  const auto row = FlagTemplateVODataCenter::GetTemplateVO(id, false);
  return row ? row->flagMold : 0;
}

const Shared<Pet>& GodBeastDataCenter::Beast() { return *great_beast; }

std::array<int32_t, 5> GodBeastDataCenter::WornSouls() {
  return Beast() ? WornSouls(*Beast()) : std::array<int32_t, 5>();
}

std::array<int32_t, 5> GodBeastDataCenter::WornSouls(const Pet& beast) {
  return {beast.flagid1, beast.flagid2, beast.flagid3, beast.flagid4, beast.flagid5};
}

// Empty positions hold 0, so without the first test id 0 would count as worn.
bool GodBeastDataCenter::IsBeastSoulEquiped(int32_t id) { return id > 0 && Contains(WornSouls(), id); }

bool GodBeastDataCenter::ThereIsBeastSoulToCompound() { return bool(beast_souls->FindIf(CanCompound)); }

// The soul that can be compounded need not be the worn one: sharing its flagMold is enough, at
// whatever level below the maximum.
bool GodBeastDataCenter::IsAnyEquipedSoulTypeCouldCompound() {
  const auto worn = WornSouls();
  return bool(beast_souls->FindIf([&](const BeastSoulData& soul) {
    return CanCompound(soul) && std::ranges::any_of(worn, [&](int32_t id) {
             return id > 0 && GetSoulType(id) == soul.tmpl->flagMold;
           });
  }));
}

// Say position 1 wears type 2 at level 3 and position 2 type 5 at level 6. An owned type 5 at
// level 7 then improves position 2 but not position 1, as its type is taken there. An empty
// position counts as level 0, and one soul can be the reason for several positions.
std::vector<int32_t> GodBeastDataCenter::HigherSoulsToEquip() {
  const auto worn = WornSouls();
  std::vector<int32_t> positions;
  for (size_t place = 0; place < worn.size(); ++place) {
    const auto row = FlagTemplateVODataCenter::GetTemplateVO(worn[place], false);
    const auto better = beast_souls->FindIf([&](const BeastSoulData& soul) {
      if (soul.tmpl->flagMold == 0 || soul.tmpl->flagLv <= (row ? row->flagLv : 0)) return false;
      for (size_t other = 0; other < worn.size(); ++other) {
        if (other != place && GetSoulType(worn[other]) == soul.tmpl->flagMold) return false;
      }
      return true;
    });
    // Positions are counted from 1, array places from 0.
    if (better) positions.push_back(static_cast<int32_t>(place) + 1);
  }
  return positions;
}

void GodBeastDataCenter::UpdateBeastSoulData(const std::vector<Shared<Flag>>& soulList) {
  for (const auto& change : soulList) {
    const auto owned = beast_souls->Find(change->id);
    if (owned && change->statusType == kSoulRemoved) {
      beast_souls->Remove(change->id);
    } else if (owned) {
      // The count is the new total and not a difference: 3 owned and a change with 5 leave 5.
      if (change->statusType == kSoulAdded || change->statusType == kSoulCounted)
        owned->svrData->count = change->count;
    } else if (change->statusType == kSoulAdded) {
      AddBeastSoul(*change);
    } else {
      // Reached when a soul that isn't owned is to be removed or counted; the rest of the list
      // still goes through.
      LogWarning("There is no Data, can't do operate : ", change->statusType);
    }
  }
  // Once for the whole list, so listeners never see it half applied.
  Publish(EmDataType::BeasSoulData);
  TouchDots(CheckBeastSoulDots);
}

}  // namespace game
