#include <gmock/gmock.h>
#include <sys/wait.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/base/error.h"
#include "engine/files.h"
#include "support/folders.h"
#include "support/temp_folder.h"

namespace game {
namespace {

// The program itself, as ./play starts it.
TEST(Start, GivesThePictureOfAPanelOrSaysWhyNot) {
  setenv("ASAN_OPTIONS", "detect_leaks=0", 1);  // the graphics driver loses a few bytes when it is unloaded
  const struct {
    std::string options;
    int exit_code;
    std::string said;
  } kCases[] = {{"--until city", 0, "1230 GS_CITY"},  // STATE_INGAME of the start-up
                {"--until city --player veteran", 0, "arrived"},
                {"--until city --server http://127.0.0.1:1", 1, "The server can't be reached"},
                {"--panel City/HeroPanel", 0, ""},
                {"--panel City/HeroPanel --player veteran --tap HeroPanel/closeButton", 0, ""},
                {"--panel City/HeroPanel --player nobody", 1, "there is no sample player nobody"},
                {"--panels all", 0, "panel: City/MailPanel\n"},
                {"--tap nothing", 1, "no finger reaches \"nothing\""},
                {"--panel City/Nowhere", 1, "error: there is no panel \"City/Nowhere\"\n"}};
  for (const auto& [options, exit_code, said] : kCases) {
    SCOPED_TRACE(options);
    const TempFolder folder;
    const std::string command =
        Join("./game --headless --fast --data '", folder.Path(), "' --screenshot '", folder.Path("seen.png"),
             "' ", options, " >'", folder.Path("said"), "' 2>&1");
    const int status = std::system(command.c_str());
    EXPECT_TRUE(WIFEXITED(status));
    EXPECT_EQ(WEXITSTATUS(status), exit_code);
    EXPECT_THAT(folder.Read("said"), testing::HasSubstr(said));
    EXPECT_EQ(FileExists(folder.Path("seen.png")), exit_code == 0);
  }
}

// What `cmake --install` leaves can be moved, and needs neither the sources nor the build.
TEST(Start, NeedsOnlyWhatIsInstalled) {
  setenv("ASAN_OPTIONS", "detect_leaks=0", 1);
  const TempFolder folder;
  const std::string made = folder.Path("made"), moved = folder.Path("moved there");
  ASSERT_EQ(std::system(Join("cmake --install . --strip --prefix '", made, "' >/dev/null").c_str()), 0);
  std::filesystem::rename(made, moved);
  // Lays an empty folder over the checkout, where the system lets everybody do so.
  std::string hide =
      Join("unshare -rm sh -c 'mount -t tmpfs none \"$0\" && exec \"$@\"' '", SourceFolder(), "' ");
  if (std::system(Join(hide, "true 2>/dev/null").c_str()) != 0) hide.clear();
  const std::string play = Join("'", moved, "/bin/paper-lanterns' --headless --fast --until city --data '",
                                folder.Path("data"), "'");
  EXPECT_EQ(std::system(Join("cd / && ", hide, play).c_str()), 0);
}

// A phone has little memory; docs/start.md names these goals.
TEST(Start, IsLightInTheCity) {
  constexpr int kMostForTextures = 120;  // MB
  const TempFolder folder;
  const std::string command = Join("./game --headless --fast --until city --data '", folder.Path(), "' >'",
                                   folder.Path("said"), "' 2>&1");
  ASSERT_EQ(std::system(command.c_str()), 0);
  const std::string said = folder.Read("said");
  const size_t end = said.find("  at rest");
  ASSERT_NE(end, said.npos) << said;
  const size_t line = said.rfind('\n', end) + 1;
  int textures = 0, other = 0;
  ASSERT_EQ(std::sscanf(said.c_str() + line, "%*s %*s %*s %*s %*s %d %d", &textures, &other), 2) << said;
  EXPECT_LE(textures, kMostForTextures) << said;
#ifndef __SANITIZE_ADDRESS__  // which takes much itself
  constexpr int kMostElse = 100;
  EXPECT_LE(other, kMostElse) << said;
#endif
}

}  // namespace
}  // namespace game
