/*
 * Works out what a raid mine yields, how its holder weakens, what the player is to it, and how its
 * log reads. The functions keep nothing themselves: they read the tables, the player's role and
 * the page in Raids::State(), so ClubBonusAt and RefuseSecondIn can tell only what that page
 * holds. Shares are whole numbers in ten-thousandths. For the log, KindOf picks a text with its
 * list of words, Say turns each word into a string, and LogText puts them together.
 */
#include "features/mine_raids/raid_rules.h"

#include <algorithm>
#include <array>

#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "engine/ui/markup.h"
#include "shell/format_number.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/items.h"
#include "tables/static_data_center.h"

// What a raided mine yields, and how long it can be held.
namespace game::mine_raids {
namespace {

constexpr int32_t kHourSeconds = 3600;
// The whole in ten-thousandths. As a 64-bit number it also widens the products it takes part in.
constexpr int64_t kWhole = 10000;
constexpr int32_t kHelpersShare = 1000;  // what each helper adds

bool IsPlayer(int64_t uid) { return uid == RoleDataCenter::Info().roleKey; }

// What the placeholders of an entry's text stand for, in their order.
enum Word { None, Event, Area, Page, Mine, Income, Unit, Loot, Other };
using Words = std::array<Word, 8>;

struct LogKind {
  std::string_view key;
  Words words;
};
// Words that are not listed become None, the enumerator with value 0, and Say gives an empty
// string for them.
constexpr LogKind kTaken{"GrabMain_Mail_Pick_Others", {Event, Area, Page, Mine, Income, Unit}};
constexpr LogKind kFound{"GrabMain_Mail_Pick_Empty", {Area, Page, Mine}};
constexpr LogKind kLeft{"GrabMain_Mail_GiveUp_Owner", {Area, Page, Mine, Income, Unit}};
constexpr LogKind kOwnerLeft{"GrabMain_Mail_GiveUp_Helper", {Area, Page, Mine, Other, Income, Unit}};
constexpr LogKind kSentAway{"GrabMain_Mail_Abandon_Others", {Area, Page, Other, Income, Unit}};
constexpr LogKind kLost{"GrabMain_Mail_Owner_Pick_Others",
                        {Area, Page, Mine, Other, Loot, Unit, Income, Unit}};
constexpr LogKind kDefended{"GrabMain_Mail_Pick_Others_fail", {Other, Area, Page, Mine}};
constexpr LogKind kOwnerLost{"GrabMain_Mail_Helper_Pick_Others", {Area, Page, Mine, Other, Income, Unit}};

const LogKind* KindOf(const MineLogData& entry) {
  const bool owned = OwnedMine(entry);
  switch (entry.status) {
    case kTookFromOwner: return &kTaken;
    case kFoundFree: return &kFound;
    // Whoever left by his own doing gets the plain text, be he owner or helper. A helper who lost
    // his place because somebody else gave up the mine is told who it was.
    case kWasGivenUp: return owned || IsPlayer(entry.handelUid) ? &kLeft : &kOwnerLeft;
    case kWasSentAway: return &kSentAway;
    case kAttacked:
      if (!owned) return &kOwnerLost;
      return WasLost(entry) ? &kLost : &kDefended;
    default: return nullptr;
  }
}

// What the mines yield: an item, if the row has a `produceunittimeid`, or a currency. Either is named by
// `produceunittimetype`.
std::string OreName() {
  // The first hour's row names the ore for all hours.
  const auto hour = produceTemplateVODataCenter::GetTemplateVO(1, false);
  if (!hour) return "";
  if (hour->produceunittimeid != 0) {
    const auto item = ItemTemplateVODataCenter::GetTemplateVO(hour->produceunittimetype, false);
    return item ? TextOf(item->nameID) : "";
  }
  const auto coin = coinTemplateVODataCenter::GetTemplateVO(hour->produceunittimetype, false);
  return coin ? TextOf(coin->nameID) : "";
}

std::string Say(Word word, const MineLogData& entry, const mineTemplateVO& mine) {
  switch (word) {
    case Event: return EscapeMarkup(entry.eventName);
    // Areas count from 1, the list of names from 0.
    case Area: return EntryAt(Raids::MineAreaNameList(), mine.areaid - 1);
    case Page: return std::to_string(mine.tab);
    case Mine: return TextOf(mine.name);
    case Income: return MUtils::FormatNumber(entry.income);
    case Unit: return OreName();
    case Loot: return MUtils::FormatNumber(entry.loot);
    case Other: return EscapeMarkup(entry.handelName);
    default: return "";
  }
}

}  // namespace

Relation RelationTo(const GC_Mine_Data_Msg& mine) {
  if (IsPlayer(mine.uid)) return Relation::Owner;
  const bool helps =
      std::ranges::any_of(ItemsOf(mine.helperList), [](const auto& helper) { return IsPlayer(helper->uid); });
  return helps ? Relation::Helper : Relation::None;
}

Ptr<const produceTemplateVO> HourOf(int32_t seconds) {
  // Rounds up to the hour that has begun, but at least to the first: 0 and 3600 seconds give 1,
  // 3601 gives 2.
  const int32_t hour = std::max((seconds + kHourSeconds - 1) / kHourSeconds, 1);
  if (const auto row = StaticDataCenter::GetProduceDataByID(hour)) return row;
  const auto rows = produceTemplateVODataCenter::All();
  // Taking the last row for a missing hour relies on the table being in order of hours. An empty
  // table gives null, which callers have to check.
  return rows.empty() ? nullptr : &rows.back();
}

int64_t PowerAfter(int32_t seconds, int64_t power) {
  const auto hour = HourOf(seconds);
  // Multiplied before it is divided, so that the fraction isn't lost: with a fatigue of 1500, a
  // power of 2000 becomes 2000 * 8500 / 10000 = 1700.
  return hour ? power * (kWhole - hour->fatigue) / kWhole : power;
}

int32_t LeastHours(int32_t seconds) {
  constexpr int32_t kFreeHours = 2;  // in which any time may still be chosen
  if (seconds < kFreeHours * kHourSeconds) return 1;
  // The hour must lie ahead, within the limit: 7200 seconds give 3, and 90000 give 24 rather than
  // 26.
  return std::min(seconds / kHourSeconds + 1, kMostHours);
}

int32_t ClubBonus(int32_t members) {
  const auto rows = mineClubAddTemplateVODataCenter::All();
  const auto row = std::ranges::find(rows, members, &mineClubAddTemplateVO::num);
  return row == rows.end() ? 0 : row->add;
}

int32_t ClubBonusAt(const mineTemplateVO& mine) {
  const auto page = Raids::State().CurrentMineMsg;
  return page && page->tab == mine.tab && page->areaId == mine.areaid ? ClubBonus(page->clubMemberNum) : 0;
}

int64_t OutputPerMinute(int64_t base, int64_t ratio, const Bonuses& bonuses) {
  // The bonuses multiply each other, and the ratio's own ten-thousandths are divided out at the
  // very end to keep precision. A base of 120, ratio 15000 and two helpers give 2160000; an
  // activity of 500 makes it 2268000, a club of 1000 makes it 2494800, and the result is 249.
  const int64_t helped = base * ratio * (kWhole + int64_t{bonuses.helpers} * kHelpersShare) / kWhole;
  return helped * (kWhole + bonuses.activity) / kWhole * (kWhole + bonuses.club) / kWhole / kWhole;
}

std::string BonusText(const Bonuses& bonuses) {
  std::string text;
  const auto add = [&](int32_t share, std::string_view key) {
    if (share > 0) text += Join(text.empty() ? "" : ", ", TextOf(key, PercentText(share)));
  };
  constexpr int32_t kPercent = 100;
  // `time` is in whole percent, so 5 becomes 500 to match the other shares.
  add(bonuses.time * kPercent, "GrabMineDetail_time_addition");
  add(bonuses.helpers * kHelpersShare, "GrabMineDetail_Ownhelper_addition");
  add(bonuses.activity, "GrabMineDetail_OperateActivity_addition");
  return text;
}

bool RefuseSecondIn(int32_t area) {
  const auto page = Raids::State().CurrentMineMsg;
  if (!page) return false;
  for (const auto& own : ItemsOf(page->infoList)) {
    const auto mine = StaticDataCenter::GetMineDataByID(own->mineId);
    if (!mine || mine->areaid != area) continue;
    // The message makes this a check for the moment the player acts, not for drawing.
    Toast("GrabMineDetail_ShowTips_HaveOwnMine", EntryAt(Raids::MineAreaNameList(), area - 1));
    return true;
  }
  return false;
}

std::string PlaceText(const mineTemplateVO& mine) {
  return TextOf("Raids_Place", EntryAt(Raids::MineAreaNameList(), mine.areaid - 1), mine.tab);
}

std::string LogText(const MineLogData& entry, const mineTemplateVO& mine) {
  const LogKind* kind = KindOf(entry);
  if (!kind) return "";
  std::array<std::string, 8> said;
  for (size_t i = 0; i < said.size(); ++i) said[i] = Say(kind->words[i], entry, mine);
  const std::string text =
      TextOf(kind->key, said[0], said[1], said[2], said[3], said[4], said[5], said[6], said[7]);
  // KindOf returns the addresses of the constants above, so comparing pointers is enough to
  // recognise the kind.
  const bool was_short = kind == &kLost && entry.oneHour >= 1;
  return was_short ? TextOf("Text_Pair", text, TextOf("GrabMain_Mail_Pick_Others_lessIncome")) : text;
}

}  // namespace game::mine_raids
