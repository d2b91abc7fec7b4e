#include "data/activities/limited_offers.h"

#include <algorithm>
#include <set>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/activities/activity_centre.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/limit_activity_data.h"
#include "data/charge/charge_data_center.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/OperationNewActivity.h"
#include "enums/activities.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/activity.h"

namespace game {
namespace {

constexpr ActivityType kNeverLimited[] = {ActivityType::RECRUIT_DOUBLE, ActivityType::NewEliteGift,
                                          ActivityType::NewCopyEliteGift};
constexpr int32_t kFirstChargeDone = 2;
constexpr PlayerPreferEntries::Text kOffersSeen{"LimitedOffersSeen"};  // their names, "|" after each

// The places of a gift's values in its progress text.
enum GiftPart : size_t { kBoughtPart, kLimitPart, kOwnEndPart, kEndPart };
constexpr size_t kResidentGiftParts = 8, kListedGiftParts = 2;

// A limited activity as it was when a cycle ended. A copy, since the record itself takes the next details.
struct SeenOffer {
  ActivityType type;
  std::set<std::string> gifts;  // their `jumpTo`
};

// The outcomes of its requests end with it, at logout.
struct OfferCycle : Object {
  // A server's activity by its id, or a resident one by its activityType; the two may be the same number.
  using Wait = std::pair<bool, int32_t>;

  std::set<Wait> waits;
  std::vector<Callback<>> callers;
  std::optional<std::vector<SeenOffer>> seen;  // no value before the first cycle has ended
};
PerLogin<OfferCycle> offer_cycle;

void CallCallers() {
  for (const Callback<>& caller : std::exchange(offer_cycle->callers, {})) Guarded("limited offers", caller);
}

std::vector<SeenOffer> Snapshot(const ActivityStore::Activities& offers) {
  std::vector<SeenOffer> seen;
  for (const auto& offer : offers) {
    seen.push_back({offer->Type(), {}});
    for (const auto& item : offer->Items()) seen.back().gifts.insert(item->jumpTo);
  }
  return seen;
}

// The status id of the offer's first new gift; 0 for a new offer without gifts; no value if nothing is new.
std::optional<int32_t> NewGiftOf(const OperationActiviyData& offer, const std::vector<SeenOffer>& seen) {
  if (!offer.activityItemDetail) return std::nullopt;
  std::optional<int32_t> found;
  bool type_known = false;
  for (const SeenOffer& old : seen) {
    if (old.type != offer.Type()) continue;
    type_known = true;
    const auto is_new = [&](const auto& item) { return !old.gifts.contains(item->jumpTo); };
    if (const auto gift = FirstWhere(offer.Items(), is_new)) found = IntOrZero(gift->jumpTo);
  }
  if (type_known) return found;
  return offer.Items().empty() ? 0 : IntOrZero(offer.Items().front()->jumpTo);
}

// What the panel is to select, or no value if the button needs no mark.
std::optional<int32_t> FindNewOffer(const ActivityStore::Activities& offers) {
  if (!PlayerPreferEntries::FisrtLimitActivityNew.Get()) return 0;
  const auto& seen = offer_cycle->seen;
  if (offers.empty() || !seen) return std::nullopt;
  if (seen->empty()) return 0;
  for (const auto& offer : offers) {
    if (const auto gift = NewGiftOf(*offer, *seen)) return gift;
  }
  return std::nullopt;
}

bool IsSoldOut(const ProgressParts& gift) { return gift.Int(kBoughtPart) >= gift.Int(kLimitPart); }

// Until when it is sold; `usual` is the end of an offer whose gifts have none of their own.
int64_t EndOf(const OperationActiviyData& offer, const ProgressParts& gift, int64_t usual) {
  if (offer.IsResident()) return gift.Long(kEndPart);
  return offer.Type() == ActivityType::SpecialGiftBag3 ? gift.Long(kOwnEndPart) : usual;
}

bool HasGiftOnSale(const Shared<OperationActiviyData>& offer) {
  return std::ranges::any_of(offer->Items(), [&](const auto& item) {
    const ProgressParts gift(item->progress);
    if (gift.size() < (offer->IsResident() ? kResidentGiftParts : kListedGiftParts) || IsSoldOut(gift))
      return false;
    return EndOf(*offer, gift, offer->activityItemDetail->endTime) > ServerNow();
  });
}

// Another one for each edition of an activity. The gifts of resident ones pop up by themselves.
std::vector<std::string> NamesOfOffers() {
  std::vector<std::string> names;
  for (const auto& offer : LimitedOffers::GetLimitOperationActivityList()) {
    const ActivityList& entry = *offer->activityListData;
    if (!offer->IsResident()) names.push_back(Join(entry.activityId, "-", entry.endTime, "|"));
  }
  return names;
}

}  // namespace

ActivityStore::Activities LimitedOffers::GetLimitOperationActivityList() {
  return Where(State().activityList, [](const Activity& activity) {
    const ActivityList& entry = *activity->activityListData;
    return entry.activityKind == kCentreKind && Contains(State().LimitActivityID, entry.type) &&
           !Contains(kNeverLimited, activity->Type()) && ActivityCentre::CheckActivityIsShowInPanel(activity);
  });
}

void LimitedOffers::RequestLimitActivityData(const Callback<>& callback) {
  if (callback && !Contains(offer_cycle->callers, callback)) offer_cycle->callers.push_back(callback);
  RequestDetails();
}

// Each wait ends with its request, not with a publication: the hub merges those, and a refusal has none.
void LimitedOffers::RequestDetails() {
  const Activities offers = Where(LimitedOffers::GetLimitOperationActivityList(),
                                  [](const Activity& offer) { return !offer->HasEnded(); });
  if (offers.empty()) {
    CallCallers();
    return LimitedOffers::MarkNewOffers();
  }
  for (const Activity& offer : offers) {
    const bool resident = offer->IsResident();
    const int32_t number =
        resident ? offer->activityListData->activityType : offer->activityListData->activityId;
    offer_cycle->waits.emplace(resident, number);
    const RequestEnded ended(&*offer_cycle, [=](const RequestEnd&) {
      if (offer_cycle->waits.erase({resident, number})) EndCycleOnceAnswered();
    });
    const auto send =
        resident ? ActivityCGMessage::CG_Resident_Activity : ActivityCGMessage::CG_Show_ActivityDetail;
    send(number, true, ended);
  }
}

void LimitedOffers::EndCycleOnceAnswered() {
  if (!offer_cycle->waits.empty()) return;
  LimitedOffers::MarkNewOffers();
  CallCallers();
}

void LimitedOffers::MarkNewOffers() {
  const Activities offers = GetLimitOperationActivityList();
  if (const auto target = FindNewOffer(offers)) {
    State().hasNewOffer = true;
    SelectNext(*target);
    if (PlayerPreferEntries::FisrtLimitActivityNew.Get())
      PlayerPreferEntries::FisrtLimitActivityNew.Set(false);
  }
  offer_cycle->seen = Snapshot(offers);
  Publish(EmDataType::OperationNewActivity);
}

int64_t LimitedOffers::GetLimitActivityLessTime() {
  int64_t least = 0;
  for (const Activity& offer : GetLimitOperationActivityList()) {
    for (const auto& item : offer->Items()) {
      const ProgressParts gift(item->progress);
      if (gift.size() < (offer->IsResident() ? kResidentGiftParts : kListedGiftParts) || IsSoldOut(gift))
        continue;
      const int64_t left = EndOf(*offer, gift, offer->activityListData->endTime) - ServerNow();
      if (least < 1 || (left > 0 && left < least)) least = left;
    }
  }
  return least;
}

bool LimitedOffers::IsAnyOnSale() {
  const auto& chain = State().activityGiftChain;
  return RoleDataCenter::Info().isLimitActivity == 1 ||
         (chain && !ItemsOf(chain->giftChainBeanList).empty()) ||
         std::ranges::any_of(GetLimitOperationActivityList(), HasGiftOnSale) ||
         std::ranges::any_of(State().giftBagDataByGM,
                             [](const auto& gift) { return gift->surplusTime > ServerNow(); });
}

bool LimitedOffers::HasLimitActivity() {
  const auto& first_charge = ChargeDataCenter::State().firstRechargeDayInfo;
  return (first_charge && first_charge->chargeFirst < kFirstChargeDone) || IsAnyOnSale();
}

void LimitedOffers::LimitOffersSeen() { State().hasNewOffer = false; }

void LimitedOffers::SelectNext(int32_t product) { State().offerToSelect = product; }

int32_t LimitedOffers::TakeSelected() { return std::exchange(State().offerToSelect, 0); }

bool LimitedOffers::HasUnseenOffer() {
  const std::string seen = kOffersSeen.Get();
  if (seen.empty()) NoteOffersSeen();
  return !seen.empty() && std::ranges::any_of(NamesOfOffers(), [&](const std::string& name) {
    return seen.find(name) == std::string::npos;
  });
}

void LimitedOffers::NoteOffersSeen() {
  std::string seen;
  for (const std::string& name : NamesOfOffers()) seen += name;
  kOffersSeen.Set(seen);
}

}  // namespace game
