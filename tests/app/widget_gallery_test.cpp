#include "app/widget_gallery.h"

#include "engine/draw/particle_system.h"
#include "engine/ui/system.h"
#include "ui/widgets/effects/particle_effect.h"
#include "ui/widgets/effects/skeleton_animation.h"
#include "ui/widgets/heroes/hero_stars.h"
#include "ui/widgets/items/award_ctrl.h"
#include "ui/widgets/lists/collapsible_list.h"

namespace game {
namespace {

// How many pixels differ in a part of the screen, which counts from the lower left corner.
int ChangedPixels(const Image& a, const Image& b, const Rect& part) {
  int changed = 0;
  for (int y = 0; y < a.height; ++y) {
    for (int x = 0; x < a.width; ++x) {
      const Vec2 point = {static_cast<float>(x), static_cast<float>(y)};
      changed += part.Contains(point) && std::abs(a.At(x, y).r - b.At(x, y).r) > 2;
    }
  }
  return changed;
}

TEST_F(WidgetGalleryTest, EffectsPlayAndStayInsideTheirScrollView) {
  Show("Effects");
  auto gem = MakeShared<RewardData>();
  gem->rewardKind = 8;
  gem->rewardId = 202;
  gem->rewardCount = 3;
  Part<UIHorizontalCollapsibleListCtrl>("side").Set(5, {}, 1);
  Part<HeroStarQualityCtrl>("ownStars").SetStar(12 * kOneStar);
  Part<AwardCtrl>("precious").SetRewardData(gem, {.showimportant = true});
  Part<UIParticleEffect>("rising").Load();
  Settle();
  Frames(30);
  Part<UIParticleEffect>("rising").Play();
  Frames(14);
  Part<AwardCtrl>("named").SetRewardData(gem, {.isshowitemname = true, .showimportant = true});
  Frames(7);
  const Image playing = Picture("effects");
  EXPECT_GT(Part<ParticleSystem>("rising").Count(), 3);
  EXPECT_TRUE(Part<SkeletonAnimationCtrl>("monster").skeletonAnimation());

  Part<UIParticleEffect>("clipped").Stop();
  Frames(1, 0);
  const Image stopped = Picture("effects_stopped");
  const Rect view = *UISystem::RectOnScreen(Part<UIWidget>("scrollClip"));
  EXPECT_GT(ChangedPixels(playing, stopped, view), 1000);
  EXPECT_EQ(ChangedPixels(playing, stopped, {view.x, view.Top() + 1, view.width, 100}), 0);
}

}  // namespace
}  // namespace game
