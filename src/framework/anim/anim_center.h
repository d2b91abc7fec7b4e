#pragma once

#include <vector>

#include "engine/base/signal.h"
#include "engine/base/singular.h"
#include "engine/scene/node.h"
#include "engine/ui/widget.h"
#include "framework/anim/curves.h"

namespace game {

// Runs the short animations that code starts: a node's position, scale or alpha goes from one value to
// another along a curve. Time advances by the fixed frame step, so a slow frame does not skip anything.
//
// An animation belongs to a key, normally the id of the widget that started it, and to its node. Started
// again on the same key and node it begins anew, and its earlier callback is never called.
class UIAnimCenter : public Singular<UIAnimCenter> {
 public:
  static constexpr float DEFAULT_ANIM_TIME = 0.2f;

  // From one value to another; the first is applied at once.
  static void StartAnim(int instID, Ref<Node> trans, Vec3 from, Vec3 to, CurveMethod method, float duration,
                        Callback<> callback = {}, bool isLoop = false);
  // From where the node is.
  static void StartAnim(int instID, Ref<Node> trans, Vec3 to, CurveMethod method, float duration,
                        Callback<> callback = {}, bool isLoop = false);
  // Around where the node is, or from nothing to its own scale.
  static void StartAnim(int instID, Ref<Node> trans, CurveMethod method, float duration,
                        Callback<> callback = {}, bool isLoop = false);
  // The alpha of the node's widget, which shows itself for it, and hides again if it ends at 0.
  static void StartAnim(int instID, Ref<Node> trans, float alphaFrom, float alphaTo, CurveMethod method,
                        float duration, Callback<> callback = {}, bool isLoop = false);

  // Ends all animations of a key at their end values, without their callbacks. What loops starts over.
  static void StopAnim(int instID);
  // Puts the nodes of a key back to the start values; callbacks are called.
  static void ResetAnim(int instID);
  // Forgets everything and touches nothing.
  static void Clear();

  void Tick();  // once a frame
  bool Idle() const { return running_.empty(); }

 private:
  struct AnimValues {
    int instID = 0;
    Ref<Node> trans;
    float timer = 0;
    float duration = 0;
    bool isLoop = false;
    Vec3 from, to;
    CurveMethod method = CurveMethod::Pos_Linear;
    Callback<> callback;
    Ref<UIWidget> widget;
    float alphaFrom = 0, alphaTo = 0;
    bool over = false;  // leaves the list when nobody walks it

    void ApplyStart();
    void Apply();
    void ApplyEnd();
  };
  enum class Then { StayAtEnd, BackToStart };

  AnimValues& Begin(int instID, Ref<Node> trans, CurveMethod method, float duration, Callback<> callback,
                    bool isLoop);
  const AnimValues* FindRunning(const Ref<Node>& trans, CurveMethod method) const;
  void Finish(size_t index, Then then);
  template <class Visit>
  void Walk(Visit visit);

  std::vector<AnimValues> running_;  // in the order in which they were first started
  int walks_ = 0;
};

}  // namespace game
