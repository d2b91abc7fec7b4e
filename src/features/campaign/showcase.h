#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "widgets/items/icon_ctrl.h"

namespace game {
struct waveShowTemplateVO;
}  // namespace game

namespace game::campaign {

// Advertises a reward that lies ahead: its icon bobs, and its texts take turns. The piece is `Showcase`.
class FbWaveImportentItem : public Component, public PointerTarget {
 public:
  // Hides itself for 0, during the guide's first steps, and until the player has passed the row's wave.
  void SetData(int32_t waveShowId);
  void OnClick() override;
  void OnGiftClick() { OnClick(); }
  void OnUpdate() override;

 private:
  Field<UIIconCtrl> icon{"icon"};
  Field<UILabel> itemChedanLbl{"itemChedanLbl"};
  Ptr<const waveShowTemplateVO> row_;
  float shown_for_ = 0;
  size_t text_ = 0;
};

}  // namespace game::campaign
