#pragma once

#include "engine/pointer.h"
#include "framework/panels/panel.h"

namespace game::tips {

// A box at the thing that was tapped. A tap anywhere closes it, and presses the button that it meets there;
// one that is part of another screen hides.
class TipPanel : public UIPanelCtrlBase, public PointerTarget {
 public:
  TipPanel();
  void OpenManually(const Args& args);  // as a part of another screen
  void OnClick() override;
  void OnUpdate() override;

 protected:
  void MofifyPosition(const Ref<Node>& anchor);
  void PlaceAt(Vec3 world_point);
  void TakeTouches(bool takes);

 private:
  void Leave() { std::exchange(isOpenedManually_, false) ? node().SetActive(false) : ClosePanel(); }
  Ref<Node> ButtonBeneath() const;  // which the tap would have pressed without the tip

  Field<UIWidget> box{"box"};
  Ref<Node> opener_;               // the control whose tap has shown it
  Ref<UIPanelCtrlBase> asked_on_;  // the screen with that control
  Vec2 screen_;                    // the size for which it was placed
  bool isOpenedManually_ = false;
};

}  // namespace game::tips
