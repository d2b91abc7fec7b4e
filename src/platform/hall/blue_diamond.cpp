/*
 * Reads a membership record and tells when it can be renewed. Read stores how far the server's
 * clock is from the device's, and Now adds it back, so end times are compared with the server's
 * time.
 */
#include "platform/hall/blue_diamond.h"

#include <cstdlib>
#include <nlohmann/json.hpp>

#include "core/calendar.h"

namespace game {
namespace {

constexpr int64_t kRenewalTime = 3 * 86400;

}  // namespace

std::optional<BlueDiamondInfo> BlueDiamondInfo::Read(const std::string& vipinfo) {
  const auto record = nlohmann::json::parse(vipinfo, nullptr, false);
  if (!record.is_object()) return std::nullopt;
  // A field that is missing or is no integer counts as 0, so the text "1" leaves a flag false.
  const auto number = [&](const char* name) {
    const auto found = record.find(name);
    return found != record.end() && found->is_number_integer() ? found->get<int64_t>() : 0;
  };
  return BlueDiamondInfo{.mBlueVipLevel = static_cast<int32_t>(number("blueVipLevel")),
                         .mIsBlueVip = number("isBlueVip") != 0,
                         .mVipValidTime = number("vipValidTime"),
                         .mIsBlueYearVip = number("isBlueYearVip") != 0,
                         .mYearVipValidTime = number("yearVipValidTime"),
                         .mIsSuperBlueVip = number("isSuperBlueVip") != 0,
                         .mSuperVipValidTime = number("superVipValidTime"),
                         .mTimeDelta = number("serverTime") - MUtils::UnixSeconds()};
}

bool BlueDiamondInfo::isCanRenewal() const {
  // A membership ending at 1000000 can be renewed from 740801 to 1259199; exactly three days away
  // is too far.
  return mIsBlueVip && std::abs(mVipValidTime - Now()) < kRenewalTime;
}

int64_t BlueDiamondInfo::Now() const { return MUtils::UnixSeconds() + mTimeDelta; }

}  // namespace game
