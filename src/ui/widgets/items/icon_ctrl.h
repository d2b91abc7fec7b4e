#pragma once

#include "data/items/item_info.h"
#include "engine/ui/label.h"
#include "ui/widgets/pictures/image_ctrl.h"

namespace game {

// The frame around a thing of a quality, such as "ui/quality_blue".
std::string_view QualityFrame(int32_t grade, bool isGold = false);

// A thing of any kind, as cells show it: a picture in the frame of its quality, with its name and how many
// there are. A layout leaves out what it doesn't show.
class UIIconCtrl : public Component, public PointerTarget {
 public:
  Field<UIImageCtrl> iconImg{"iconImg"};
  Field<UIImageCtrl> heroLevelImg{"heroLevelImg"};  // on the picture
  Field<UISprite> qualityBg{"qualityBg"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblNumber{"lblNumber"};
  Field<UIWidget> heroFragmentMark{"heroFragmentMark"};
  Field<UIWidget> skinFragmentMark{"skinFragmentMark"};  // none: the other one
  Field<UILabel> heroLv{"heroLv"};
  Field<UILabel> secStonePos{"secStonePos"};

  Field<bool> showZeroCount{"showZeroCount", false};
  // Methods of a node that are called with the icon.
  Field<Node> msgReceiver{"msgReceiver"};
  Field<std::string> functionName{"functionName"};
  Field<std::string> longPressFunctionName{"longPressFunctionName"};

  void SetInfoWithJudge(const CommonItemInfoBundle& info, bool formateNum = true);
  // Nothing, for what nobody knows.
  void SetInfo(int id, int type, int64_t count, bool formateNum = true);
  void SetNone();
  void SetGray(bool gray);
  const CommonItemInfoBundle& Info() const { return info_; }

  void OnClick() override { Tell(functionName); }
  void OnLongPress() override { Tell(longPressFunctionName); }

 private:
  void Tell(const std::string& function);

  CommonItemInfoBundle info_;
};

}  // namespace game
