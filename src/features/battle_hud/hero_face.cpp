/*
 * Shows a hero's head and quality frame, and shades both by whether the hero can be had or has
 * fallen.
 */
#include "features/battle_hud/hero_face.h"

#include "data/items/item_helpers.h"
#include "features/battle_hud/hud_part.h"
#include "tables/rows/heroes.h"
#include "ui/widgets/pictures/image_ctrl.h"

namespace game::battle_hud {
namespace {

// By stars.
constexpr std::string_view kFaceFrames[] = {"ui/quality_white", "ui/quality_white",  "ui/quality_green",
                                            "ui/quality_blue",  "ui/quality_purple", "ui/quality_orange",
                                            "ui/quality_red"};

const ComponentClass<HeroFace> kHeroFaceClass("HeroFace");

}  // namespace

void HeroFace::Show(const HeroTemplateVO& hero, int32_t skinId) {
  // The ten thousands of star pick the frame: 50000 takes index 5, orange. Values outside the
  // table take its first or last entry.
  frame_->SetSprite(kFaceFrames[std::clamp<int32_t>(hero.star / 10000, 0, std::size(kFaceFrames) - 1)]);
  head_->SetImage(MUtils::GetIcon(hero.heroID, skinId));
}

void HeroFace::SetState(bool available, bool dead) {
  for (UISprite* sprite : {&*frame_, &head_->uiSprite()}) {
    // The dead are grayed at full brightness instead of being dimmed as well.
    sprite->SetColor(ShadeOf(available || dead));
    sprite->ShowGray(dead);
  }
}

}  // namespace game::battle_hud
