/*
 * Registers two functions for scripts under one module name; each passes its group and step on to
 * the guide engine unchanged.
 */
#include "features/guide/public/guide_engine.h"
#include "scripting/binding.h"

// The beginners' guide, for scripts.
namespace game {
namespace {

const scripting::BoundModule kGuide(
    "BeginnersGuideLogic",
    {{"TestOpenAGuide", [](int32_t group, int32_t step) { guide::TestOpenAGuide(group, step); }},
     {"ChangeInterruptRecoveryGroup",
      [](int32_t group, int32_t step) { guide::ChangeInterruptRecoveryGroup(group, step); }}});

}  // namespace
}  // namespace game
