#pragma once

#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "protocol/activity.h"
#include "protocol/newguide.h"
#include "support/mode_test.h"

namespace game {

// A member of a club whose id needs more than 32 bits, at a time that only the test moves.
struct ClubStores : ModeTest {
  static constexpr int64_t kOwnKey = 1, kClubId = (int64_t{1} << 32) + 70007;
  static constexpr int32_t kShortClubId = 70007;

  ClubStores() {
    SetServerNow(10'000);
    RoleDataCenter::Info().clubId = kClubId;
  }

  template <class Range, class Field>
  static std::vector<int64_t> Column(const Range& records, Field field) {
    std::vector<int64_t> values;
    for (const auto& record : records) values.push_back((*record).*field);
    return values;
  }
  // The first numbers of the last request.
  template <class... Fields>
  std::vector<int64_t> LastRequest() {
    WireReader reader(requests.last_body);
    return {reader.Read<Fields>()...};
  }

  // The payload, as text, that `act` publishes under the type; "-" if it publishes nothing.
  std::string PublishedBy(DataType type, const std::function<void()>& act) {
    std::string payload = "-";
    const DynamicDataCenter::DataReceiveDelegate note = [&](const Args& args) {
      payload.clear();
      for (const Value& value : args) payload += value.Text();
    };
    context.data.RemoveDataMark(type);
    context.data.RequestData(type, note, false, false);
    act();
    while (context.data.HasDeliveries()) context.data.Update();
    context.data.RemoveCallBack(type, note);
    return payload;
  }

  void OpenFunction(EmFunctionID function) {
    Receive<GC_Load_OpenFunction_Msg>(
        [=](auto& answer) { Add(answer.openFunctionList).openFunctionId = static_cast<int32_t>(function); });
    requests.Take();
  }
  static ActivityList& ListActivity(ActivityType type, int64_t startTime) {
    const auto entry = MakeShared<ActivityList>();
    entry->type = static_cast<int32_t>(type);
    entry->startTime = startTime;
    ActivityStore::State().activityList = {MakeShared<OperationActiviyData>(entry)};
    return *entry;
  }
};

}  // namespace game
