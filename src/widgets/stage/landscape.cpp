/*
 * Swaps the hills of a layout for a copy of a scenery template and back, destroying the old copy
 * before it makes the next.
 */
#include "widgets/stage/landscape.h"

#include "engine/scene/component_class.h"

namespace game {
namespace {

const ComponentClass<Landscape> kLandscapeClass;

}  // namespace

void Landscape::OnWake() {
  if (!shown_) Show(scenery.Get());
}

void Landscape::Show(const Ref<Template>& scenery) {
  if (scenery == shown_) return;
  shown_ = scenery;
  if (view_) view_->Destroy();
  view_ = nullptr;
  far_->SetActive(!scenery);
  near_->SetActive(!scenery);
  if (!scenery) return;
  view_ = &scenery->Instantiate(&node());
  view_->SetSiblingIndex(far_->SiblingIndex());
  const auto ground = view_->Find("ground");
  if (!ground || groundAt == 0) return;
  // With groundAt 120 and a ground at 80, every part rises by 40.
  const Vec3 up = {0, groundAt - ground->Position().y};
  for (Node* part : view_->Children()) part->SetPosition(part->Position() + up);
}

}  // namespace game
