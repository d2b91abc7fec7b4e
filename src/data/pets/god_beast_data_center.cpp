/*
 * Mirrors the player's beast souls for the length of a login and tells the rest of the program
 * when they change. A full list from the server empties the mirror and then takes the same path as
 * a partial update, through UpdateBeastSoulData, which merges the entries, publishes the change
 * and touches the red dots. Answers about the beasts themselves store nothing here and only
 * publish and touch the dots.
 */
#include "data/pets/god_beast_data_center.h"

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "tables/rows/pets.h"
#include "ui/framework/ui_context.h"

namespace game {
namespace {

// Compared with the server's statusType as plain numbers 0, 1 and 2, so the order must not change.
enum SoulChange { kSoulRemoved, kSoulAdded, kSoulCounted };
constexpr int32_t kSoulsToCompound = 3;

PerLogin<Mirror<BeastSoulData, &BeastSoulData::Id>> beast_souls;

void CheckBeastSoulDots() {
  const std::vector<int32_t> positions = GodBeastDataCenter::IsThereHigherLvSoulToEquip();
  UiContext::Current().redPoints.eventDispatcher.DispatchEvent(
      DotKey(EmRedPointType::GodBeastHigherSoulToEquip),
      MakePayload(static_cast<int32_t>(positions.size()),
                  MakeShared<List<Value>>(positions.begin(), positions.end())));
  SetDot(EmRedPointType::GodBeastSoulCanCompound, 0);  // only worn kinds count
}

void AddBeastSoul(const Flag& change) {
  const auto row = FlagTemplateVODataCenter::GetTemplateVO(change.id, true);
  // A soul without a table row is not kept, which lets the queries below read `tmpl` without a
  // null check.
  if (!row) return;
  const auto soul = MakeShared<BeastSoulData>();
  // Copied, so that later writes to the count do not reach into the message.
  soul->svrData = MakeShared<Flag>(change);
  soul->tmpl = row;
  beast_souls->Append(soul);
}

template <class Answer>
void OnBeastData(const Shared<Answer>&) {
  Publish(EmDataType::BeastData);
  TouchDots(CheckBeastSoulDots);
}

void OnBeastSoulDataReceived(const Shared<GC_Get_FlagList_Msg>& msg) {
  const auto screen = ScreenSlot<BeastSoulCompoundScreen>::Get();
  // The screen gets the answer while the mirror still holds the souls from before it.
  if (screen && screen->isCompoundAll()) screen->OnCompoundAllFinished(msg);
  beast_souls->Replace({});
  // The mirror is empty now, so only entries with the status kSoulAdded are taken in; others are
  // logged.
  GodBeastDataCenter::UpdateBeastSoulData(ItemsOf(msg->flagList));
}

void OnBeastSoulDataUpdated(const Shared<GC_Update_FlagList_Msg>& msg) {
  GodBeastDataCenter::UpdateBeastSoulData(ItemsOf(msg->flagList));
}

const AnswerHandlers kBeastHandlers{OnBeastData<GC_Get_PetList_Msg>, OnBeastData<GC_Update_PetList_Msg>,
                                    OnBeastSoulDataReceived, OnBeastSoulDataUpdated};

}  // namespace

const std::vector<Shared<BeastSoulData>>& GodBeastDataCenter::Souls() { return beast_souls->All(); }

Shared<BeastSoulData> GodBeastDataCenter::GetBeasSoulDataById(int32_t id) { return beast_souls->Find(id); }

int32_t GodBeastDataCenter::GetSoulCount(int32_t soulID) {
  const auto soul = beast_souls->Find(soulID);
  return soul ? soul->svrData->count : 0;
}

// Read from the table, so it also works for souls the player does not own. An unknown id gives 0.
int32_t GodBeastDataCenter::GetSoulType(int32_t id) {
  const auto row = FlagTemplateVODataCenter::GetTemplateVO(id, false);
  return row ? row->flagMold : 0;
}

// The copies must be of one kind: three of the same soul are enough, two of one and one of another
// are not. Souls at MAX_SOUL_LV are passed over.
bool GodBeastDataCenter::ThereIsBeastSoulToCompound() {
  return bool(beast_souls->FindIf([](const BeastSoulData& soul) {
    return soul.svrData->count >= kSoulsToCompound && soul.tmpl->flagLv < MAX_SOUL_LV;
  }));
}

std::vector<int32_t> GodBeastDataCenter::IsThereHigherLvSoulToEquip() {
  if (!beast_souls->FindIf([](const BeastSoulData& soul) { return soul.tmpl->flagMold != 0; })) return {};
  return {1, 2, 3, 4, 5};
}

// Listeners are told once, after the whole list is merged, so they do not see a half-updated
// state.
void GodBeastDataCenter::UpdateBeastSoulData(const std::vector<Shared<Flag>>& soulList) {
  for (const auto& change : soulList) {
    const auto owned = beast_souls->Find(change->id);
    if (owned && change->statusType == kSoulRemoved) {
      beast_souls->Remove(change->id);
    } else if (owned) {
      // The count replaces the old one and is not added to it: 5 owned and a change of 2 leave 2.
      if (change->statusType == kSoulAdded || change->statusType == kSoulCounted)
        owned->svrData->count = change->count;
    } else if (change->statusType == kSoulAdded) {
      AddBeastSoul(*change);
    } else {
      LogWarning("There is no Data, can't do operate : ", change->statusType);
    }
  }
  Publish(EmDataType::BeasSoulData);
  TouchDots(CheckBeastSoulDots);
}

}  // namespace game
