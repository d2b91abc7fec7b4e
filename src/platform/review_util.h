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

  // The switches for a store's review, all off in this edition.
  static constexpr bool IsHideInReview() { return false; }
  static constexpr bool IsCenterServerInReviewInIos = false;
};

}  // namespace game
