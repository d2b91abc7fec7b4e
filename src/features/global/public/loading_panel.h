#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "engine/base/shared.h"
#include "engine/task.h"

namespace game {
struct LoadingShowTemplateVO;
}

namespace game::global {

// The loading screen, which lies above all screens and below notices. Without it nothing happens.
struct UILoadingPanel {
  // With `showTex` it covers the screen with an image and a tip; otherwise it is a bar with its text. The
  // image is that of the twin towers for `doubleTower`, and otherwise the tip's own.
  static void Show(bool showTex, bool doubleTower = false);
  static void Hide();  // whoever still waits is dropped
  static bool IsShown();

  // Raises the bar to at least `from` and lets it run to `to`.
  static void UpdateLoadingPercent(float from, float to);
  static void ResetLoadingPercent();
  static float Percent();
  static void ShowDownload(int64_t cur, int64_t total);
  static void SetText(std::string_view tip, std::string_view notice = {});
  static void SetNotice(std::string_view notice);  // below the tip

  static bool HasLoading();  // shown, and the bar is not full
  static KXTask<> WaitForLoadCompletion();
};

// The row whose share of the summed weights holds `draw`, which counts from 1; the only row whatever it
// weighs.
Ptr<const LoadingShowTemplateVO> PickLoadingShow(std::span<const LoadingShowTemplateVO* const> rows,
                                                 int32_t draw);

}  // namespace game::global
