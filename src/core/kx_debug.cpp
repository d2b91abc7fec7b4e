/*
 * Filters messages by channel before they reach the engine's log, and keeps text files in the
 * persistent folder. Titled messages all end in BySwitch, to which ByLevel passes a level
 * comparison as a plain on or off. The channel levels and the collected texts live in the one
 * instance. LoadShownTexts has to run before AddShownText and SaveShownTexts, which do nothing
 * until then.
 */
#include "core/kx_debug.h"

#include <algorithm>

#include "core/calendar.h"
#include "core/split.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/scene/world.h"

namespace game {
namespace {

// The time of a line that begins an entry. A trace may mention "[Error]" too, but without a time after it.
std::optional<LocalTime> EntryTime(std::string_view line) {
  for (const std::string_view mark : {"[Error]", "[Exception]"}) {
    if (line.starts_with(mark)) return MUtils::ReadDateTime(line.substr(mark.size()));
  }
  return std::nullopt;
}

std::string JoinLines(std::span<const std::string> lines) {
  std::string text;
  for (const std::string& line : lines) text += line + "\n";
  return text;
}

}  // namespace

void KXDebug::ByLevel(Text title, DebugLevel KXDebug::*channel, Text text, DebugLevel level) {
  // debugT starts at Warning, which is 1, so a LogT call with its default level Info, which is 2,
  // prints nothing until the channel is raised.
  BySwitch(title, Instance().*channel >= level, text, level);
}

void KXDebug::BySwitch(Text title, bool on, Text text, DebugLevel level) {
  if (!on) return;
  // Messages may come while there is no world and hence no clock; they carry time 0.
  const double time = World::Exists() ? World::Current().Clock().time : 0;
  const LogKind kind = level == Error ? LogKind::Error : level == Warning ? LogKind::Warning : LogKind::Info;
  Log(kind, Format("[{0}]  {1,6:N2}  {2}", title, time, text));
}

void KXDebug::LogNet(Text text, DebugLevel level) {
  if (Instance().debugNet >= level) CommonPrintLog(text, level);
}

void KXDebug::LogDownLoad(Text text, DebugLevel level) {
  if (Instance().debugDownLoad >= level) CommonPrintLog(text, level);
}

void KXDebug::CommonPrintLog(Text text, DebugLevel level) {
  Log(level <= Error ? LogKind::Error : LogKind::Info, text);
}

void KXDebug::WriteFile(Text data, Text name) {
  const Path file = PersistentFolder() / name;
  LogT(Join(file.string(), "  -->  ", data), Detail);
  if (!AppendToFile(file, Join(data, "\n"))) throw GameError(Join("can't write ", file.string()));
}

int64_t KXDebug::GetFileSize(Text name) { return FileSize(PersistentFolder() / name); }

bool KXDebug::DeleteFile(Text name) {
  const Path file = PersistentFolder() / name;
  return FileExists(file) && game::DeleteFile(file);
}

std::string KXDebug::ReadFile(Text name) { return ReadText(PersistentFolder() / name).value_or(""); }

KXDebug::Lines KXDebug::ReadLines(Text filePath) {
  const std::string text = ReadFile(filePath);
  const std::vector<Text> lines = SplitLines(text);
  // The views point into `text`, which ends with this function, so each line is copied into a
  // string of its own.
  return {lines.begin(), lines.end()};
}

std::optional<std::string> KXDebug::LastErrorEntry(std::span<const std::string> lines, int64_t recent) {
  // Goes backwards, so the first line found with a time begins the last entry. Trace lines below
  // it have none and are passed over.
  for (size_t line = lines.size(); line-- > 0;) {
    const auto time = EntryTime(lines[line]);
    if (!time) continue;
    const auto entry = lines.subspan(line);
    const auto gap = std::ranges::find(entry, "");
    const bool is_recent = (ToLocal(UtcNow()) - *time).count() < recent;
    // The distance is 0 if there is no empty line and 1 if it is the last line. Nothing follows in
    // either case, so even an old entry is returned whole. For an old entry of a heading, an empty
    // line and a trace the distance is 2, and only the trace is returned.
    const bool ends_with_gap = entry.end() - gap <= 1;
    if (is_recent || ends_with_gap) return JoinLines(entry);
    return JoinLines({gap + 1, entry.end()});
  }
  return std::nullopt;
}

void KXDebug::LoadShownTexts(Text filePath) {
  // A missing file still sets the list, and that is what lets AddShownText start collecting on a
  // first run. Loading again replaces what was collected so far.
  if (Instance().writeMutilanguageFile) Instance().shown_texts_ = ReadLines(filePath);
}

void KXDebug::AddShownText(Text content) {
  std::optional<Lines>& lines = Instance().shown_texts_;
  if (Instance().writeMutilanguageFile && lines && std::ranges::find(*lines, content) == lines->end())
    lines->emplace_back(content);
}

void KXDebug::SaveShownTexts(Text filePath) {
  KXDebug& self = Instance();
  if (!self.writeMutilanguageFile || !self.shown_texts_) return;
  const Path file = PersistentFolder() / filePath;
  // The qualifier matters: within the class the plain name means the member that appends. The list
  // already holds the texts of the loaded file, so writing it whole keeps them.
  if (!game::WriteFile(file, JoinLines(*self.shown_texts_)))
    throw GameError(Join("can't write ", file.string()));
  const std::string message = Join("多语言文本已保存: ", file.string());
  self.fileSaved(message);
  LogInfo(message);
}

std::string KXDebug::ToDecimalString(std::span<const uint8_t> bytes) {
  std::string text;
  for (const uint8_t byte : bytes) text += Join("  ", byte, " ");
  return text;
}

}  // namespace game
