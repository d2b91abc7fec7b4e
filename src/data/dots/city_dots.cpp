/*
 * Turns what the role owns, has bought and has already looked at into the dots of the city's
 * buttons. The checks read the current state and publish their result with SetDot. What must hold
 * for a whole game day is kept in the role's preferences through DailyGate, while the PerLogin
 * values only prevent repeats within one login. The shop and the privileges have a check that
 * lights and one that puts out, and the second belongs to the moment at which the player looks.
 */
#include "data/dots/city_dots.h"

#include <algorithm>

#include "core/lifetime.h"
#include "core/split.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/arena/arena_data_center.h"
#include "data/charge/charge_data_center.h"
#include "data/dots/dots.h"
#include "data/login_timers.h"
#include "data/privileges/funds.h"
#include "data/role/role_data_center.h"
#include "data/role/role_looks.h"
#include "data/role/role_screens.h"
#include "data/role/seen_looks.h"
#include "data/shop/shop_data_center.h"
#include "data/system/game_days.h"
#include "data/system/system_data_center.h"
#include "engine/text.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "framework/dots/red_points.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/arena.h"
#include "protocol/special_price_shop.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/competition.h"
#include "tables/rows/constants.h"
#include "tables/rows/players.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// These strings are the keys under which the times are stored. Changing one, even its spelling,
// would lose the stored time and open that gate again.
constexpr DailyGate kShopDotGate{"mainCityShopTimeRp"}, kPrivilegeDotGate{"mainCityPriviligeTimeRp"};

// The server time of the last check that lit the shop's dot, or 0 when there is nothing to close.
PerLogin<int64_t> shop_dot_lit_at;
PerLogin<bool> growth_fund_asked_for;
// The answer that DispatchNewDayEvent got last, by which it recognises a repeat.
PerLogin<bool> new_day_told;

// Everybody begins with one, so without a list of seen ones only a second one is news.
template <class Bean>
void CheckLooks(EmRedPointType dot, const std::map<int32_t, Shared<Bean>>& owned, int64_t Bean::*gained,
                const std::string& seen_text, bool (*is_listed)(int32_t id)) {
  if (IsIOSAuditServer()) return SetDot(dot, 0);  // the store's reviewers are shown none
  const auto seen = SeenLooks(seen_text);
  if (!seen) return SetDot(dot, owned.size() > 1);
  // A look is news if it is unknown and listed, or if it was gained after the noted time: noted
  // with 100 and gained again at 250, it lights the dot once more. A known look is not asked
  // whether it is listed.
  SetDot(dot, std::ranges::any_of(owned, [&](const auto& look) {
           const auto found = seen->find(look.first);
           return found == seen->end() ? is_listed(look.first) : found->second < (*look.second).*gained;
         }));
}

bool IsHeadListed(int32_t id) {
  const auto row = PlayerHeadPortraitTemplateVODataCenter::GetTemplateVO(id, false);
  return row && row->display != 0;
}

bool IsCityDotShown(MainCityScreen::Dot dot) {
  return ScreenSlot<MainCityScreen>::Call(&MainCityScreen::IsDotShown, dot);
}

}  // namespace

// A preference that holds no number, as before the first closing, leaves the gate open.
bool DailyGate::IsOpen() const {
  const auto closed_at = ParseNumber<int64_t>(PlayerPreferEntries::GetString(preference, ""));
  return !closed_at || MUtils::IsNewDay(*closed_at);
}

void DailyGate::Close() const { Close(ServerNow()); }
// Takes the time so that a dot can be charged to the day on which it was lit. Lit just before the
// day changes and seen just after, it then leaves the new day's gate open.
void DailyGate::Close(int64_t server_time) const {
  PlayerPreferEntries::SetString(preference, std::to_string(server_time));
}

bool IsShowRedPoint() { return RoleDataCenter::IsFunctionOpened(EmFunctionID::RedPoint); }

bool IsIOSAuditServer() {
  const auto servers = Split(StaticDataCenter::GetConstVO()->auditServiceID_IOS, ',', EmptyPieces::Dropped);
  // A piece that is not a number parses to nothing, which equals no server's id.
  return std::ranges::any_of(
      servers, [](std::string_view id) { return ParseNumber<int32_t>(id) == RolePort::Get().ServerId(); });
}

// Lighting does not close the gate, so the dot comes back at each check until
// CheckMainCityShopCloseRP runs. Each lit check also moves the noted time forward.
void CheckMainCityShopRP() {
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::MysteriousShop)) return;
  const bool lit = kShopDotGate.IsOpen();
  *shop_dot_lit_at = lit ? ServerNow() : 0;
  SetDot(EmRedPointType::MysteryShop, lit);
}

void CheckMainCityShopCloseRP() {
  SetDot(EmRedPointType::MysteryShop, 0);
  // Only a dot that was really lit uses up the day. The exchange resets the time, so a second call
  // does not write the gate again.
  if (*shop_dot_lit_at > 0) kShopDotGate.Close(std::exchange(*shop_dot_lit_at, 0));
}

void CheckMainCityPrivilegeRP() {
  if (!IsShowRedPoint()) return;
  // While this is 0 the fund's state is asked for, once in a login. The flag is exchanged last in
  // the condition, so a check made before the function opens does not spend that one request.
  const int32_t bought = GrowthFundDataCenter::State().IsActive;
  // The fund has a dot of its own.
  if (bought == 0 && RoleDataCenter::IsFunctionOpened(EmFunctionID::GrowthFund) &&
      !std::exchange(*growth_fund_asked_for, true))
    LevelupfundCGMessage::CG_Show_LevelUpFund(true);
  const auto runs = [](const auto& card) { return card->endTime > ServerNow(); };
  // A bought fund or one month card that still runs is enough to do without the reminder.
  if (bought == 1 || !kPrivilegeDotGate.IsOpen() ||
      std::ranges::any_of(ChargeDataCenter::State().monthCardList, runs))
    return;
  SetDot(EmRedPointType::MainCityPrivilegeNoBuy, 1);
  SetDot(EmRedPointType::GrowthFoundation, 0);  // one of the two doors is enough
  // Closed as soon as the dot is lit, unlike the shop's gate. Later checks on the same day return
  // above and leave the dot as it is.
  kPrivilegeDotGate.Close();
}

void DispatchNewDayEvent() {
  const bool is_new = SystemDataCenter::newDay(), is_told = std::exchange(*new_day_told, is_new);
  // Only a repeated true is skipped. For the answers true, true, false, true the flags are written
  // at the first, third and fourth call.
  if (is_new && is_told) return;  // the city asks at every return, but what was seen stays out
  ActivityStore::State().newDayRedpoint = is_new;
  ChargeDataCenter::State().newDayPrivileRedpoint = is_new;
}

// What the player has seen stays out for today.
void CheckMainCityPricilegeCloseRP() {
  // Stays false at the next return to the city, because DispatchNewDayEvent does not write a
  // repeated new day.
  ChargeDataCenter::State().newDayPrivileRedpoint = false;
  SetDot(EmRedPointType::MonthCardCanAward, 0);
  SetDot(EmRedPointType::MainCityPrivilegeNoBuy, 0);
  SetDot(EmRedPointType::GrowthFoundation, 0);
}

// Every unseen frame counts as listed, while an icon must also have a row that displays it.
void CheckHeadFrame() {
  CheckLooks(EmRedPointType::HeadFrame, RoleLooks::Get().playerHeadFrameDic, &HeadFrameBean::obtainTime,
             PlayerPreferEntries::AlreadyHadHeadFrame.Get(), [](int32_t) { return true; });
}

void CheckHeadIcon() {
  CheckLooks(EmRedPointType::HeadIcon, RoleLooks::Get().playerHeadDic, &HeadBean::createTime,
             PlayerPreferEntries::AlreadyHadHeadIcon.Get(), IsHeadListed);
}

void FirstRechargeCanGet() {
  const auto& offer = ChargeDataCenter::State().firstRechargeDayInfo;
  // An offer that has not arrived counts as no gift, so the dot goes out.
  const bool gift_waits = offer && offer->chargeFirst != 0 && offer->status == 1;
  SetDot(EmRedPointType::FirstRechargeCanGet, gift_waits);
}

void NewFunctionOpen(bool isHave) {
  isHave ? SetDot(EmRedPointType::NewFunctionOpen, 1) : ClearDot(EmRedPointType::NewFunctionOpen);
}

void TellOfUnlockedOffer(const GC_Arena_History_Msg& msg) {
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::Arena)) return;
  // Finds offers whose required rank was passed by this very climb. With rank 50 and upRank 30, an
  // offer for 60 is 10 behind and counts; one for 80 is 30 behind and was open before; one for 40
  // gives -10 and is still out of reach. An upRank of 0 unlocks nothing.
  const auto unlocked = [&](const Shared<ShopData>& offer) {
    const int64_t behind = int64_t{offer->tmpl->ranking} - msg.rank;
    return behind >= 0 && behind < msg.upRank && offer->GetCanBuyNum() != 0;
  };
  // An arena's shop has the number of its level.
  if (std::ranges::any_of(ShopDataCenter::ShopList(ArenaDataCenter::State().arenaLv), unlocked)) {
    Toast("RewardShopCanBuy_tip");
  }
}

void PriceShopUpdate(Deadline renewed) {
  constexpr int32_t kOpenToAll = 1;  // the other shops are for clubs
  const std::string key = DotKey(EmRedPointType::PriceShopUpdate);
  // The old dot and wait go first, so a new deadline replaces the earlier one, and a deadline that
  // has passed leaves neither.
  ClearDot(EmRedPointType::PriceShopUpdate);
  StopLoginTimer(key);
  if (!renewed.Passed())
    AskAtEnd(key, renewed, [] { SpecialPriceShopCGMessage::CG_Show_SpecialPriceShop(kOpenToAll, true); });
}

bool IsMainUIPanelRedPointActive_Instance() {
  // Without a city screen this one answers true, so the caller must not take it as proof that a
  // dot is visible.
  return !ScreenSlot<MainCityScreen>::Get() || IsCityDotShown(MainCityScreen::Dot::Instance);
}
bool IsMainUIPanelRedPointActive_Activity() { return IsCityDotShown(MainCityScreen::Dot::Activity); }
bool IsMainUIPanelRedPointActive_OperationActivity() {
  return IsCityDotShown(MainCityScreen::Dot::OperationActivity);
}
bool IsMainUIPanelRedPointActive_Formation() { return IsCityDotShown(MainCityScreen::Dot::Formation); }
bool IsSceneUIPanelRedPointActive_OrnamentGrab() {
  return ScreenSlot<CitySceneScreen>::Call(&CitySceneScreen::IsOrnamentDotShown);
}

}  // namespace game
