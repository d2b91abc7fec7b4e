#pragma once

#include "engine/ui/event_list.h"
#include "engine/ui/label.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/pictures/image_ctrl.h"

namespace game {

struct CommonItemInfoBundle;

// A text of any length, from a list of strings with `varyH`. The piece is `TextItem`.
class UICommonTextItemCtrl : public UISuperGridItemCtrl {
 public:
  Field<UILabel> lblText{"lblText"};

  void SetInfo() override;
};

// A button that says why its club function is closed.
class ClubFunctionBtnCtrl : public Component, public PointerTarget {
 public:
  Field<int> functionID{"functionID", 0};
  Field<EventList> clickHandle{"clickHandle"};

  void OnWake() override { MakeTouchable(node()); }
  void OnClick() override;
};

// The link to the rules of refunds. The piece is `RefundLink`.
class DetailDescriptionCtrl : public Component {
 public:
  Field<UILabel> lblBtnName{"lblBtnName"};

  void OnDetailBtnClick();
  void OnStart() override;
};

// One of the player's head frames. The piece is `HeadFrameItem`.
class UIHeadFrameCtrl : public Component {
 public:
  Field<UIImageCtrl> headFrameIcon{"headFrameIcon"};
  Field<UILabel> headFramename{"headFramename"};
  Field<UILabel> desc{"desc"};

  void SetData(const CommonItemInfoBundle& bundle);
};

// Puts its children on a circle, on both sides of its top.
class MakeTopCircleTitle : public Component {
 public:
  Field<float> changeAngle{"changeAngle", 50};  // degrees from child to child
  Field<float> radius{"radius", 50};

  void SetObjectsPos();
  void OnStart() override { SetObjectsPos(); }
};

}  // namespace game
