/*
 * Checks what the debug log prints, and how error logs, collected texts and ini files are kept on
 * disk. The files lie in the test's own folders. Some tests switch flags on the shared KXDebug
 * instance and must switch them back.
 */
#include "core/kx_debug.h"

#include <gmock/gmock.h>

#include "core/calendar.h"
#include "core/config_ini.h"
#include "support/log.h"
#include "support/own_folders.h"

namespace game {
namespace {

struct LogFiles : testing::Test, OwnFolders {
  LoggedLines log;
};

// Each channel has its own limit: T lets a warning through, while the net channel hides one and
// prints an exception. The kind handed to the listener differs by channel too, and the net line
// carries neither tag nor time.
TEST_F(LogFiles, AChannelPrintsUpToItsLevel) {
  using Line = std::pair<LogKind, std::string>;
  std::vector<Line> lines;
  SetLogListener([&](LogKind kind, std::string_view text) { lines.emplace_back(kind, text); });
  KXDebug::LogT("hidden", DebugLevel::Detail);
  KXDebug::LogAnim("hidden");
  KXDebug::LogNet("hidden", DebugLevel::Warning);
  KXDebug::LogRecharge("hidden", DebugLevel::Error);
  KXDebug::LogT("x", DebugLevel::Warning);
  KXDebug::LogLoad("y", DebugLevel::Exception);
  KXDebug::LogNet("z", DebugLevel::Exception);
  EXPECT_THAT(lines,
              testing::ElementsAre(Line(LogKind::Warning, "[T]    0.00  x"),
                                   Line(LogKind::Info, "[Load]    0.00  y"), Line(LogKind::Error, "z")));
}

TEST_F(LogFiles, TheLastEntryBeginsAtTheLastHeaderWithATime) {
  const auto last = [] { return KXDebug::LastErrorEntry(KXDebug::ReadLines("e.txt"), 60'000); };
  EXPECT_FALSE(KXDebug::DeleteFile("e.txt"));
  EXPECT_EQ(last(), std::nullopt);
  KXDebug::WriteFile("[Exception]2020/01/01 00:00:00\r\nold\n[Error] in a trace\n", "e.txt");
  // The line about a trace has no time after its mark, so it does not begin an entry. Line ends
  // become plain newlines and one is added after the last line, hence the two at the end.
  EXPECT_EQ(last(), "[Exception]2020/01/01 00:00:00\nold\n[Error] in a trace\n\n");
  KXDebug::WriteFile("after", "e.txt");
  EXPECT_EQ(last(), "after\n");
  const std::string recent = "[Error]" + MUtils::WriteDateTime(ToLocal(UtcNow())) + "\nnew\n\nmore";
  KXDebug::WriteFile(recent, "e.txt");
  // An empty line inside an entry does not end it.
  EXPECT_EQ(last(), recent + "\n");
}

TEST_F(LogFiles, UsedTextsAreCollectedOnceAcrossRuns) {
  persistent.Write("texts.txt", "a = 1\n");
  KXDebug::Instance().writeMutilanguageFile = true;
  KXDebug::LoadShownTexts("texts.txt");
  // Reading another file in between must not disturb the texts already loaded.
  KXDebug::ReadLines("e.txt");
  // The second b = 2 is a repeat and a = 1 came from the file, so just one line is added.
  for (const char* line : {"b = 2", "a = 1", "b = 2"}) KXDebug::AddShownText(line);
  KXDebug::SaveShownTexts("texts.txt");
  KXDebug::Instance().writeMutilanguageFile = false;
  EXPECT_EQ(persistent.Read("texts.txt"), "a = 1\nb = 2\n");
}

TEST_F(LogFiles, AnIniFileKeepsItsOtherLines) {
  persistent.Write("a.ini", "; note\r\n[One]\r\nKey = 1\r\n\r\n[two]\r\nother=2");
  const ConfigIni ini(persistent.Path("a.ini"));
  // Sections and keys are found whatever their case. A key of another section is not found, so the
  // next read gives an empty text.
  EXPECT_EQ(ini.ReadIniContent("one", "key"), "1");
  EXPECT_EQ(ini.ReadIniContent("one", "other"), "");
  // The new key goes below the last line of its section and above the empty line that parts it
  // from the next.
  ini.WriteIniContent("one", "other", "3");
  ini.WriteIniContent("two", "other", "a=b");
  ini.WriteIniContent("three", "k", "4");
  // A value with a line break is refused, since its second line would be read as a section.
  EXPECT_FALSE(ini.WriteIniContent("one", "k", "x\n[two]"));
  EXPECT_EQ(persistent.Read("a.ini"), "; note\n[One]\nKey = 1\nother=3\n\n[two]\nother=a=b\n[three]\nk=4\n");
}

}  // namespace
}  // namespace game
