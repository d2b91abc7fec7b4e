/*
 * Fits a picture into the height that a list leaves free. OnWake stores the scales of the layout,
 * and Fit then works from these on each update, so that shrinking in one frame doesn't add up in
 * the next. Zoom sizes the figures as a whole; after that Fit shrinks or hides single ones that
 * would reach into the drape.
 */
#include "widgets/grid/spare_room.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/component_class.h"
#include "engine/ui/widget.h"

namespace game {

static const ComponentClass<SpareRoom> kSpareRoomClass;

// The first active one among the list's siblings, or null if there is none or the list has no
// parent.
SpareRoom* SpareRoom::Beside(const Node& list) {
  if (!list.Parent()) return nullptr;
  for (Node* sibling : list.Parent()->Children()) {
    if (const auto room = sibling->GetComponent<SpareRoom>(); room && sibling->IsActive()) return room.Get();
  }
  return nullptr;
}

float SpareRoom::Height() const { return node().GetComponent<UIWidget>()->Height(); }

float SpareRoom::TooLittle() const { return IsEnough() ? 0 : std::floor(Height()); }

void SpareRoom::OnWake() {
  for (Node* child : figures->Children()) {
    if (const auto picture = child->GetComponent<UIWidget>()) scenery_.push_back({picture, child->Scale().x});
  }
  drape_scale_ = drape->Scale().x;
  Fit();
}

// In a low room the drape would hide taller figures' heads, and a narrow one would cut those at its ends.
float SpareRoom::Zoom(Vec2 room) const {
  constexpr float kPlainHeight = 200, kLeastZoom = 0.6f, kMostZoom = 1.4f, kLeastOfNarrow = 0.85f;
  const float zoom = std::clamp(room.y / kPlainHeight, kLeastZoom, kMostZoom);
  // Starts at 1 so that the division below holds without scenery, too.
  float reach = 1;
  for (const auto& [picture, scale] : scenery_) {
    reach = std::max(reach, std::abs(picture->node().Position().x) + picture->Width() * scale / 2);
  }
  // With a room of 400 by 300 and a reach of 180, the height allows 1.4 but the width only 200 /
  // 180 = 1.11. Narrowness alone never goes below 0.85, while a low room may.
  return std::min(zoom, std::max(kLeastOfNarrow, room.x / 2 / reach));
}

void SpareRoom::Fit() {
  constexpr float kFrame = 8, kDrape = 36, kHorizon = 0.42f;  // figures stand around the horizon's middle
  constexpr float kSmallest = 0.5f;                           // of its size in the layout
  const Vec2 room = node().GetComponent<UIWidget>()->Size();
  shown->SetActive(IsEnough());
  const float zoom = Zoom(room);
  figures->SetScale(zoom);
  const float short_drape = std::min(1.0f, zoom);
  drape->SetScale(drape_scale_ * short_drape);
  // Height between horizon and drape, divided by the zoom because the figures' positions and sizes
  // are in their parent's units.
  const float sky = (room.y * (1 - kHorizon) - kFrame - kDrape * short_drape) / zoom;
  for (const auto& [picture, scale] : scenery_) {
    // Only the part above the pivot grows towards the drape.
    const float height = picture->Height() * (1 - PartOf(picture->GetPivot()).y);
    const float fit = (sky - picture->node().Position().y) / std::max(1.0f, height);
    // A piece of scale 0.8 shrinks down to 0.4 and is hidden if even that is too tall.
    picture->node().SetActive(fit >= scale * kSmallest);
    picture->node().SetScale(std::clamp(fit, scale * kSmallest, scale));
  }
}

}  // namespace game
