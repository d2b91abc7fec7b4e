#pragma once

#include <deque>
#include <vector>

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "framework/panels/still.h"
#include "shell/pop_tips.h"

namespace game {

// A message that rises to the middle of the screen, rests there for a moment and is gone. It moves in real
// time.
class FlyTipsCtrl : public Component {
 public:
  Field<UISprite> noticeBg{"noticeBg"};
  Field<UILabel> noticeST{"noticeST"};

  void Init(const FlowTextData& data, Vec3 startlocal);
  bool isActived() const { return isActived_ && node().IsActive(); }
  bool LeavesRoom() const { return !isActived() || HasRisen(); }  // for the next one below
  bool Rests() const { return isActived() && node().Position().y >= 0; }
  void End();

  void OnUpdate() override;

 private:
  bool HasRisen() const;

  float rest_ = 0;  // seconds left at the end of its way, by which it can be read
  bool isActived_ = false;
};

// A message that opens in its place and closes after a while.
class PopTipsCtrl : public Component {
 public:
  Field<UILabel> noticeST{"noticeST"};
  Field<float> flowTime{"flowTime", 0.5f};
  Field<float> stateTime{"stateTime", 2};

  void Init(const FlowTextData& data, Vec3 startlocal);
  void HideAffer() { node().SetActive(false); }
};

// Shows the messages of the whole program, from a node above all screens. A layout may bring samples of both
// kinds; without them they are torn strips of paper.
class PopTipsView : public Component, public UIPopTipsManager::View, public ShownMessages {
 public:
  Field<FlyTipsCtrl> flyTipsPrefab{"flyTipsPrefab"};
  Field<PopTipsCtrl> popTipsCtrl{"popTipsCtrl"};

  void Pop(const FlowTextData& data, bool bfly) override;
  Node* Strips() override { return &node(); }
  void OnWake() override;
  void OnUpdate() override;
  void OnDisable() override { waiting_.clear(); }

 private:
  std::deque<FlowTextData> waiting_;
  std::vector<Ref<FlyTipsCtrl>> tips_;
};

}  // namespace game
