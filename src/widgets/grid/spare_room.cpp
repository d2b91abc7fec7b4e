#include "widgets/grid/spare_room.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/component_class.h"
#include "engine/ui/widget.h"

namespace game {

static const ComponentClass<SpareRoom> kSpareRoomClass;

SpareRoom* SpareRoom::Beside(const Node& list) {
  if (!list.Parent()) return nullptr;
  for (Node* sibling : list.Parent()->Children()) {
    if (const auto room = sibling->GetComponent<SpareRoom>(); room && sibling->IsActive()) return room.Get();
  }
  return nullptr;
}

float SpareRoom::Height() const { return node().GetComponent<UIWidget>()->Height(); }

float SpareRoom::TooLittle() const { return Height() < least ? std::floor(Height()) : 0; }

void SpareRoom::Fit() {
  // In a low room the drape would hide taller figures' heads.
  constexpr float kPlainHeight = 200, kLeastZoom = 0.6f, kMostZoom = 1.4f;
  const float height = Height();
  shown->SetActive(height >= least);
  figures->SetScale(std::clamp(height / kPlainHeight, kLeastZoom, kMostZoom));
}

}  // namespace game
