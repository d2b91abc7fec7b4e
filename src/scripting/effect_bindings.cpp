/*
 * Gives scripts control of particle effects, skeleton figures, timelines, shaking, screen fades
 * and count-downs. Each entry is a thin lambda whose parameter types make the binding layer
 * convert the arguments before the widget is called. Methods take the object as their first
 * parameter, while the fade is a plain module function without one. Completion callbacks travel
 * the other way, from the widget back into the script.
 */
#include "engine/ui/label.h"
#include "framework/anim/timeline.h"
#include "scripting/binding.h"
#include "widgets/effects/auto_fade.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/motion/shake.h"
#include "widgets/texts/count_down_timer.h"

// What scripts may do with effects, animated figures, fades and count-downs.
namespace game::scripting {
namespace {

// Arguments left out become defaults: Play on the effect alone passes time 0, an empty callback
// and delay 0. Keep the order of the parameters, because scripts pass them by position.
const BoundClass kBoundEffect(IsA<UIParticleEffect>,
                              {{"Play", [](UIParticleEffect& effect, float time, Callback<> ended,
                                           float delay) { effect.Play(time, ended, delay); }},
                               {"Stop",
                                [](UIParticleEffect& effect, bool callFunc) { effect.Stop(callFunc); }},
                               {"IsPlaying", [](UIParticleEffect& effect) { return effect.IsPlaying(); }}});

// The callback receives a SkeletonAnimation, on which the script can then use the methods bound
// just below.
const BoundClass kBoundSkeletonCtrl(IsA<SkeletonAnimationCtrl>,
                                    {{"Play",
                                      [](SkeletonAnimationCtrl& figure, Callback<SkeletonAnimation&> stands) {
                                        figure.Play(stands);
                                      }},
                                     {"Clear", [](SkeletonAnimationCtrl& figure) { figure.Clear(); }}});

// The track number is accepted and ignored, but it must keep its place: in SetAnimation(0, "run",
// true) the name is the second argument. SetAnimation hands its result back to the script,
// AddAnimation gives none.
const BoundClass kBoundSkeleton(
    IsA<SkeletonAnimation>,
    {{"SetAnimation", [](SkeletonAnimation& figure, int /*track*/, std::string name,
                         bool loops) { return figure.SetAnimation(name, loops); }},
     {"AddAnimation", [](SkeletonAnimation& figure, std::string name) { figure.AddAnimation(name); }}});

// Duration and Playing stand in the list of getters, so scripts read them as fields and do not
// call them.
const BoundClass kBoundTimeline(IsA<UTADirector>,
                                {{"Play",
                                  [](UTADirector& director, Callback<> ended) { director.Play(ended); }}},
                                {{"Duration", [](UTADirector& director) { return director.Duration(); }},
                                 {"Playing", [](UTADirector& director) { return director.Playing(); }}});

// Three vectors come first, then three numbers; a number left out at the end arrives as 0.
const BoundClass kBoundShake(
    IsA<UIShakeCtrl>,
    {{"StartShake", [](UIShakeCtrl& shake, Vec3 from, Vec3 to, Vec3 rest, float swing, float series,
                       float pause) { shake.StartShake(from, to, rest, swing, series, pause); }},
     {"StopShake", [](UIShakeCtrl& shake) { shake.StopShake(); }}});

// `covered` and `ended` are separate callbacks, and either may be nil, which becomes an empty
// Callback.
const BoundModule kBoundFade("AutoFade", {{"DoTrick", [](Callback<> covered, Callback<> ended, float out,
                                                         float in, Color color) {
                                             AutoFade::DoTrick(covered, ended, out, in, color);
                                           }}});

// The script gives a span of time, and Deadline::In turns it into a deadline when the call is
// made. The span is an integer, so a fraction throws.
const BoundClass kBoundCountDown(
    IsA<UICountDownTimer>,
    {{"StartCountDown", [](UICountDownTimer& timer, int64_t time,
                           Callback<> ended) { timer.StartCountDown(Deadline::In(time), ended); }},
     {"SetShowTimeFunc",
      [](UICountDownTimer& timer, UICountDownTimer::ShowTimeFunc show) { timer.SetShowTimeFunc(show); }}});

}  // namespace
}  // namespace game::scripting
