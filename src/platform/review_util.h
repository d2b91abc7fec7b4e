#pragma once

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"

namespace game {

// The splash, the publishing lines and the login background of the one channel that has its own. Each loader
// returns IsChannel().
struct ReviewUtil {
  static bool IsChannel();
  static bool LoadChannelSplash(const Ref<UITexture>& texture);
  static bool LoadCopyrightInfo(const Ref<UILabel>& lblRightTop, const Ref<UILabel>& lblRightBottom);
  static bool LoadChannelLoginBg();

  // Whether this is the store's package with that number while the store reviews it. It then shows less.
  static constexpr int32_t kSecondPackage = 2, kFifthPackage = 5;
  static bool IsReviewed(int32_t package);

  // Off in this edition.
  static constexpr bool IsCenterServerInReviewInIos = false;
};

}  // namespace game
