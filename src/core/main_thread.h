#pragma once

#include <functional>

#include "engine/scene/routine.h"

namespace game {

// Routines that belong to no component and so outlive scene changes.
struct CoroutineManager {
  // Its first step runs at the next pass over the routines; from within a routine, in the same pass.
  static Shared<RoutineRun> StartCoroutine(Routine ie);
  static void StopCoroutine(const Shared<RoutineRun>& ie);  // null and ended ones are ignored
};

// Hands work to the main thread, from any thread. It outlives scene changes.
struct Loom {
  // Runs the action in the next frame, or once `time` seconds of game time have passed.
  static void QueueOnMainThread(std::function<void()> action, float time = 0);
};

}  // namespace game
