/*
 * Keeps a log of taps and other events in two files, of which one is current. OnUpdate notices the
 * end of a touch, NoteTap describes what was touched, WriteLog adds the local time and Append
 * writes the line, changing files when the current one has grown too large. The index of the
 * current file is kept in the preferences, so that a restart goes on with the same file.
 */
#include "framework/operation_log.h"

#include "core/kx_debug.h"
#include "engine/device.h"
#include "engine/format.h"
#include "engine/input.h"
#include "engine/pointer.h"
#include "engine/preferences.h"
#include "engine/ui/label.h"
#include "framework/ui_context.h"
#include "panels/UILogPanel.h"
#include "tables/rows/base.h"

namespace game {
namespace {

constexpr std::string_view kLogIndexPreference = "korvane_opKey";

const ComponentClass<OperationLog> kOperationLogClass;

int64_t MaxLogSize() {
  const auto constants = constantTemplateVODataCenter::GetTemplateVO(1, false);
  // A missing row or a limit that is not positive falls back to 3 << 20, which is 3145728 bytes.
  return constants && constants->feedBackLog > 0 ? constants->feedBackLog : 3 << 20;
}

// The text of the notice on the screen, if the line tells that the notice has opened or closed.
std::string NoticeTips(std::string_view content) {
  const std::string id(panels::UILogPanel);
  // Other lines leave here before the panel is looked up. A panel or label that can't be found
  // adds nothing to the line.
  if (!content.ends_with("界面: " + id)) return {};  // how a line about any panel ends
  const auto panel = UIPanelManagerGlobal::Instance().TryGetPanel(id);
  const Ref<Node> label = panel ? panel->node().FindInTree("logText") : Ref<Node>();
  return label ? Join(" Tips:", label->GetComponent<UILabel>()->Text(), " ") : "";
}

bool IsUiRoot(const Node& node) {
  return UIPanelManagerGlobal::Instance().UiRoot() == &node ||
         UIPanelManagerLocal::Instance().UiRoot() == &node;
}

}  // namespace

void OperationLog::WriteLog(std::string_view content) {
  if (const Ref<OperationLog> log = Instance())
    log->Append(Format("{0:MM-dd hh:mm:ss} {1}{2}", ToLocal(UtcNow()), content, NoticeTips(content)));
}

std::string OperationLog::GetLog() { return Instance() ? KXDebug::ReadFile(Instance()->FileName()) : ""; }
int32_t OperationLog::GetAppUsedMemory() { return static_cast<int32_t>(Device::Current().UsedHeap() >> 20); }

void OperationLog::OnWake() {
  SingletonBehaviour::OnWake();
  // The comparison yields 0 or 1, so a missing or odd preference selects file 0 and the flip in
  // Append stays within the two files.
  current_file_index_ = Preferences::Current().GetInt(kLogIndexPreference) == 1;
}

void OperationLog::OnUpdate() {
  if (const auto touch = Input::Current().Primary(); touch && touch->ended) NoteTap();
}

void OperationLog::NoteTap() {
  const Ref<Node> touched = PointerEvents::Current().Selected();
  if (!touched) return;
  std::string text = "点击: ";
  // The path runs from the touched node upwards and leaves out the UI root: "ok" inside "Window"
  // reads "/ok/Window".
  for (const Node* node = touched.Get(); node && !IsUiRoot(*node); node = node->Parent())
    text += "/" + node->Name();
  // Relies on OnUpdate having found a primary touch in this same update; it is not checked again.
  const Vec2 point = Input::Current().Primary()->position;
  text += Format("({0:F1}, {1:F1}, 0.0) Memory:{2}M", point.x, point.y, GetAppUsedMemory());
  KXDebug::LogUI(text);
  WriteLog(text);
}

void OperationLog::Append(const std::string& line) {
  // The size is checked before writing, so a file may pass the limit by its last line. If op_0 is
  // over it, the index becomes 1, the old op_1 is deleted and the line starts a new op_1, while
  // op_0 stays as the earlier part.
  if (KXDebug::GetFileSize(FileName()) > MaxLogSize()) {
    current_file_index_ = 1 - current_file_index_;
    KXDebug::DeleteFile(FileName());
    Preferences::Current().SetInt(kLogIndexPreference, current_file_index_);
  }
  try {
    KXDebug::WriteFile(line, FileName());
  } catch (const GameError&) {  // reporting it would write here again
  }
}

std::string OperationLog::FileName() const { return Join("op_", current_file_index_, ".qpd"); }

}  // namespace game
