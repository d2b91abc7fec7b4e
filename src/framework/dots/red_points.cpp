/*
 * Sorts red point entries into one list per kind and publishes the lists through the event
 * dispatcher under string keys. Entries from a message and those from PutIn take the same path
 * through HandleRedPointMessage. The lists and the payloads that the dispatcher remembers are
 * dropped separately: RemoveAllData forgets the payloads, and a change of role clears the lists.
 */
#include "framework/dots/red_points.h"

#include <algorithm>

#include "enums/red_points.h"
#include "shell/script_entries.h"

namespace game {
namespace {

std::string KeyOf(const RedPointInfo& entry) { return DotKey(static_cast<EmRedPointType>(entry.type)); }

// Leaves out isLight, because an unlit entry has to match the lit one that it puts out. The type
// needs no test, as each list holds one kind.
bool IsSame(const RedPointInfo& a, const RedPointInfo& b) {
  return a.param1 == b.param1 && a.param2 == b.param2 && a.param3 == b.param3 && a.param4 == b.param4 &&
         a.param5 == b.param5;
}

}  // namespace

std::string DotKey(EmRedPointType type) {
  const std::string_view name = NameOf(type);
  return name.empty() ? std::to_string(static_cast<int>(type)) : std::string(name);
}

std::string DotKey(EmRedPointType type, int64_t number) { return DotKey(type) + std::to_string(number); }

std::string KnownDotKey(const std::string& name) {
  return name == "MICROTIPS" ? DotKey(EmRedPointType::MICROTIPS) : name;
}

void RedPointManager::HandleRedPointMessage(const GC_Red_Point_Msg& msg) {
  if (!msg.redPointsList) return;
  const RedPointList& entries = *msg.redPointsList;
  // The whole message is merged before anything is published, so that handlers see finished lists.
  for (const auto& entry : entries) Merge(entry);
  for (size_t i = 0; i < entries.size(); ++i) {
    // Publishes at the last entry of a run of one type: types 3, 3, 5 publish at the second and
    // the third entry.
    if (i + 1 < entries.size() && entries[i + 1]->type == entries[i]->type) continue;
    const std::string key = KeyOf(*entries[i]);
    const auto list = redPointDic_.find(key);
    // A list that has become empty is published too, which puts the dot out. A kind that was never
    // lit has no list and stays silent.
    if (list != redPointDic_.end()) eventDispatcher.DispatchEvent(key, MakePayload(list->second));
  }
}

void RedPointManager::CheckHeroFigureRedpoint() {
  const std::string key = DotKey(EmRedPointType::Role_Figure);
  const auto found = redPointDic_.find(key);
  if (found == redPointDic_.end()) return;
  // Scripts read 1 as lit and 2 as no longer lit.
  eventDispatcher.DispatchEvent(key, MakePayload(found->second->empty() ? 2 : 1));
}

void RedPointManager::Merge(const Shared<RedPointInfo>& entry) {
  const bool lit = entry->isLight > 0;
  // Creates a null slot for a new kind. It is filled or erased before the return, since other
  // methods dereference each list they find.
  Shared<RedPointList>& list = redPointDic_[KeyOf(*entry)];
  if (!list) {
    // A kind is known from its first lit entry on.
    if (lit) {
      list = MakeShared<RedPointList>(RedPointList{entry});
    } else {
      redPointDic_.erase(KeyOf(*entry));
    }
    return;
  }
  // A lit entry that is known already changes nothing, and so does an unlit one that is not known.
  const auto known = std::ranges::find_if(*list, [&](const auto& other) { return IsSame(*other, *entry); });
  if (known == list->end()) {
    if (lit) list->push_back(entry);
  } else if (!lit) {
    list->erase(known);
  }
}

void RedPointManager::DispatcherAllRedPoint() {
  for (int value = 1; value < static_cast<int>(EmRedPointType::EnumLast); ++value) {
    const std::string key = DotKey(static_cast<EmRedPointType>(value));
    // Without this test, kinds that were never published would now send null to their handlers.
    if (eventDispatcher.HasData(key)) eventDispatcher.DispatchEvent(key, eventDispatcher.GetData(key));
  }
}

void RedPointManager::PutIn(EmRedPointType type, int isLight, int64_t param1) {
  auto entry = MakeShared<RedPointInfo>();
  entry->type = static_cast<int32_t>(type);
  entry->isLight = isLight;
  entry->param1 = param1;
  const auto msg = MakeShared<GC_Red_Point_Msg>();
  msg->redPointsList = MakeShared<RedPointList>(RedPointList{entry});
  HandleRedPointMessage(*msg);
  ILRContext::CallStaticFunc("ILRRedPointManager", "HandleRedPointMessage", {msg});
}

void RedPointManager::OperationActiviyModeExchange(int activityId, int isLight) {
  PutIn(EmRedPointType::OperationActivity, isLight, activityId);
}

void RedPointManager::OperationActiviyModeExchange(const std::vector<int>& activityIds) {
  // The first call uses up the turn even with an empty list; RemoveAllData gives a new one.
  if (std::exchange(exchanges_told_, true)) return;
  for (const int id : activityIds) OperationActiviyModeExchange(id, 1);
}

void RedPointManager::OperationActivityResetGiftBag(int isLight, bool newDay) {
  PutIn(EmRedPointType::ACTIVITY_RESET, newDay ? isLight : 0);
}

void RedPointManager::ClubContributClicked(int isLight) {
  constexpr int64_t kContribution = 2;  // among the dots of a club
  PutIn(EmRedPointType::ClubRedPoint, isLight, kContribution);
}

// Dots of the server are lit by exactly 1.
void RedPointManager::LadderMatchGetReward(int count) {
  PutIn(EmRedPointType::LadderMatchReward, count > 0 ? 1 : 0);
}

void RedPointManager::RemoveAllData() {
  exchanges_told_ = false;
  eventDispatcher.ForgetPayloads();
}

void RedPointManager::SetRole(int serverID, int64_t roleKey) {
  const std::pair role(serverID, roleKey);
  // The exchange stores the new role and returns the old one, so a role that logs in again keeps
  // its lists.
  if (std::exchange(role_, role) != role) redPointDic_.clear();
}

}  // namespace game
