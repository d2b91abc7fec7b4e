/*
 * Registers the dots of city buttons as components and adds to the common dot what each needs.
 */
#include "framework/dots/waiting.h"

#include "engine/scene/component_class.h"
#include "framework/panels/open.h"
#include "panels/UITaskNewPanel.h"

namespace game {
namespace {

const ComponentClass<UIRedPointActivity> kActivityDot;
const ComponentClass<UIRedPointNewFunction> kNewFunctionDot;
const ComponentClass<UIRedPointTask, &UIRedPointTask::OnBtnClick> kTaskDot;

constexpr int kTaskFunction = 4;

}  // namespace

void UIRedPointActivity::OnWake() {
  // Set first, so that the names are in place when the base wakes.
  eventkey = "SignInCanSign,CanStrengthRaise";
  RedPointOf::OnWake();
}

void UIRedPointNewFunction::Show(bool lit) {
  RedPointOf::Show(lit);
  // Unlit brings both back. A layout may leave out either field.
  if (taskGo) taskGo->SetActive(!lit);
  if (button) button->SetEnabled(!lit);
}

void UIRedPointTask::OnBtnClick() { Open(panels::UITaskNewPanel, kTaskFunction); }

}  // namespace game
