#pragma once

#include <optional>
#include <span>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {
class UISuperGrid;
}

namespace game::guide {

// What a mount point stands on: its own node, a point of a road, or a post of a fight.
enum class EmGuideBindType : int32_t { normal, pathPoint, towerMark };

// The first cells of the formation's list of heroes.
inline constexpr int32_t FbFomationPanelGuideId[] = {9011, 9012, 9013};

// Makes its node a thing that a step of the guide can point at, for as long as the node is in sight:
//
//   "components": [{"type": "GuideMountPointCtrl", "id": 3001}]
class GuideMountPointCtrl : public Component {
 public:
  Field<int> id{"id", 0};
  Field<Node> bindOjbect{"bindOjbect"};  // gets the pointer's touches; otherwise what takes those of its node
  Field<Node> posBindObj{"posBindObj"};  // is pointed at in its place
  Field<bool> bindUIBackground{"bindUIBackground", false};

  void RegistMountPoint();  // at once, in place of any other of this id
  // From now on it stands on a post or on a point of a road: 2xxxx or 1xxxx, as a step's finishArgument2.
  void SetSceneGuide(int32_t finishArgument2);
  EmGuideBindType guideBindType() const { return bind_type_; }
  std::optional<int32_t> BoundPost() const;

  Node& Receiver() const;
  std::optional<Rect> ScreenBox() const;

  void OnFastShow();
  void OnFastHide() { Unregister(); }
  void OnEnable() override { OnFastShow(); }
  void OnUpdate() override;
  void OnDisable() override { Unregister(); }

 private:
  void Appear();
  void Unregister();
  std::optional<Vec3> ScenePoint() const;

  EmGuideBindType bind_type_ = EmGuideBindType::normal;
  int32_t bind_argument_ = 0;
  int32_t registered_as_ = 0;
  int frames_to_register_ = 0;
};

// On the receiver of a guided drag that is not always possible.
class GuidedDrag {
 public:
  virtual bool CanBeDragged() const = 0;

 protected:
  ~GuidedDrag() = default;
};

Ref<GuideMountPointCtrl> GetMountPoint(int32_t id);
// These do nothing once the guide is finished. An id of 0 takes a cell's mount point away.
void BindUIObject(Node& go, int32_t id);
void BindUIObject(UISuperGrid& superGrid, std::span<const int32_t> ids);

// While a step shows a drag: whether it is this node's, where on the screen it leads, and the post at which
// it must end, if any.
bool MayDrag(const Node& dragged);
std::optional<Vec2> GuidedGoal();
std::optional<int32_t> GuidedPost();
// While the player learns to place his first purple hero, all steps mean the post that suits that hero.
void SetFirstPurpleHeroGuide(bool enabled);

std::optional<Rect> ScreenBoxOf(const Node& node);

}  // namespace game::guide
