#pragma once

#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "framework/panels/subscriptions.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/diamond_marks.h"

namespace game {

class MessageRecord;

// What lists show of a player. Zeroes are left out; frame 0 is the default frame.
struct PlayerLook {
  static constexpr int64_t kHiddenPower = -1;  // shown as question marks

  // Of any record that speaks of a player, or of a club. It must outlive the look.
  static PlayerLook Of(const MessageRecord& entry);
  static PlayerLook Own();  // with the flag of the player's club

  std::string_view name = {};
  int32_t image = 0;
  int32_t headFrameId = 0;
  int32_t nameColor = 0;
  int32_t level = 0;
  int32_t vip = 0;
  int64_t power = 0;
  std::string_view clubFlag = {};
  HallMembership hall = {};
};

// Beside a `RoleSummary` or a `Ranking`: the player is as strong there as the team with which a mode is
// fought.
class TeamOfMode : public Component {
 public:
  Field<std::string> team{"team"};  // as CommonFormation names it

  static int64_t PowerAt(const Node& node, int64_t otherwise);
};

// A player's head in its frame, with name, level and marks. The pieces are `PlayerHead` and `PlayerTag`.
//
//   player->Show(PlayerLook::Of(*entry));
class PlayerTag : public Component {
 public:
  Field<UIImageCtrl> roleImg{"roleImg"};
  Field<UIImageCtrl> roleImgFrame{"roleImgFrame"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> labelPower{"labelPower"};
  Field<UIWidget> powerMark{"powerMark"};
  Field<UIWidget> vipMark{"vipMark"};
  Field<UILabel> labelVip{"labelVip"};
  Field<UIBlueDiamondCtrl> diamonds{"diamonds"};

  void Show(const PlayerLook& player);
};

// The player's own tag, which follows the role's data. The piece is `RoleSummary`.
class UIRoleAttInfoCtrl : public PlayerTag {
 public:
  Field<UILabel> labelExp{"labelExp"};
  Field<UIProgressBar> sliderExp{"sliderExp"};

  void SetExp();
  void OnEnable() override;
  void OnDisable() override { subscriptions_.End(); }

 private:
  Subscriptions subscriptions_;
};

// The crown of one of the ladder's first three places.
class HeadIconFrameCtrl : public Component {
 public:
  Field<UIImageCtrl> headIconFrame{"headIconFrame"};

  void SetHeadIconFrame(int64_t roleKey);
  bool GetIsHaveHeadFrame() const { return isHaveHeadFrame_; }

 private:
  bool isHaveHeadFrame_ = false;
};

}  // namespace game
