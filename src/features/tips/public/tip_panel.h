#pragma once

#include "engine/pointer.h"
#include "framework/panels/panel.h"

namespace game::tips {

// A box at the thing that was tapped. A tap anywhere closes it; one that is part of another screen hides.
class TipPanel : public UIPanelCtrlBase, public PointerTarget {
 public:
  TipPanel();
  void OpenManually(const Args& args);  // as a part of another screen
  void OnClick() override;

 protected:
  void MofifyPosition(const Ref<Node>& anchor);
  void PlaceAt(Vec3 world_point);
  void TakeTouches(bool takes);

 private:
  Field<UIWidget> box{"box"};
  bool isOpenedManually_ = false;
};

}  // namespace game::tips
