/*
 * Drives a single cover over the screen: its alpha rises to 1, one callback runs behind it, and it
 * falls to 0 before the second callback. DoTrick stores both callbacks and starts the routine,
 * which changes the alpha frame by frame. While fading_ is set, DoTrick drops further requests
 * along with their callbacks.
 */
#include "widgets/effects/auto_fade.h"

#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/panel.h"
#include "engine/ui/root.h"

namespace game {

static const ComponentClass<AutoFade> kAutoFadeClass;

AutoFade& AutoFade::Instance() {
  constexpr int kAboveEverything = 30000;
  Node& root = UIRoot::All().at(0)->node();
  if (const Ref<Node> found = root.Find("AutoFade")) return *found->GetComponent<AutoFade>();
  Node& cover = root.world().NewNode("AutoFade", &root);
  cover.AddComponent<UIPanel>().SetSortingOrder(kAboveEverything);
  AutoFade& fade = cover.AddComponent<AutoFade>();
  fade.SetAlpha(0);
  return fade;
}

void AutoFade::DoTrick(FadeCallBack fadeincallback, FadeCallBack finishcallback, float aFadeOutTime,
                       float aFadeInTime, Color aColor) {
  AutoFade& fade = Instance();
  if (fade.fading_) return;
  fade.fadeCallBack_ = std::move(fadeincallback);
  fade.finCallBack_ = std::move(finishcallback);
  fade.StartFade(aFadeOutTime, aFadeInTime, aColor);
}

void AutoFade::StartFade(float aFadeOutTime, float aFadeInTime, Color aColor) {
  fading_ = true;
  SetColor(aColor.WithAlpha(0));
  StopRoutines();
  StartRoutine(Fade(aFadeOutTime, aFadeInTime));
}

Routine AutoFade::Fade(float out_time, float in_time) {
  co_await FadeTo(1, out_time);
  Guarded("fade", [this] { std::exchange(fadeCallBack_, {})(); });  // the screen must not stay covered
  co_await FadeTo(0, in_time);
  // Cleared before the last callback, so that this one can start another fade through DoTrick. The
  // member is emptied before the call, so a callback stored meanwhile survives.
  fading_ = false;
  std::exchange(finCallBack_, {})();
}

Routine AutoFade::FadeTo(float alpha, float seconds) {
  constexpr double kRounding = 1e-6;
  for (double done = 0; done < 1;) {
    co_await NextFrame();
    // The small extra outweighs rounding: 0.5 seconds at 0.1 per frame end with the fifth frame,
    // not a sixth. A time of 0 or less takes one frame.
    done = seconds > 0 ? done + static_cast<double>(world().Clock().delta / seconds) + kRounding : 1;
    SetAlpha(Lerp(1 - alpha, alpha, static_cast<float>(done)));
  }
}

void AutoFade::Fill(Quads& quads, const Matrix& to) const {
  const Vec2 reach = MainScreen().Size() * 2;
  for (const Vec2 corner : {Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}}) {
    quads.push_back({to.Point(Vec3(corner * reach)), {0.5f, 0.5f}, GetColor().WithAlpha(1)});
  }
}

}  // namespace game
