#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace game {

// A paid membership of the game hall. All times are seconds since 1970.
struct BlueDiamondInfo {
  int32_t mBlueVipLevel = 0;  // 0: none
  bool mIsBlueVip = false;
  int64_t mVipValidTime = 0;
  bool mIsBlueYearVip = false;
  int64_t mYearVipValidTime = 0;
  bool mIsSuperBlueVip = false;
  int64_t mSuperVipValidTime = 0;
  int64_t mTimeDelta = 0;  // how far the server's clock is ahead of the device's

  static std::optional<BlueDiamondInfo> Read(const std::string& vipinfo);  // a JSON object

  int32_t GetLevel() const { return mBlueVipLevel; }
  bool IsBlueVip() const { return mIsBlueVip && mVipValidTime > Now(); }
  bool IsLuxuryBlueVip() const { return IsSuperLuxuryBlueVip(); }  // the hall tells of one luxury grade only
  bool IsSuperLuxuryBlueVip() const { return mIsSuperBlueVip && mSuperVipValidTime > Now(); }
  bool IsYearBlueVip() const { return mIsBlueYearVip && mYearVipValidTime > Now(); }
  bool isCanRenewal() const;  // for three days before and after its end

 private:
  int64_t Now() const;
};

}  // namespace game
