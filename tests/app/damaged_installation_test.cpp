/*
 * Checks what a player is told when the game's files are damaged or cannot be opened. The first
 * test starts the real program on a folder of links with one file changed, and looks at its exit
 * code and output. The others stay in this process, where one layout fails to load or no file
 * handles are left.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/app.h"
#include "engine/base/error.h"
#include "framework/panels/open.h"
#include "panels/FeedBackListPanel.h"
#include "resources/bundle_map.h"
#include "shell/game_content.h"
#include "shell/no_room.h"
#include "support/game_test.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;

const std::string kMap = "InPackBundleMap.txt", kTables = "staticdatacenter.bundle";

struct Damage {
  std::string file;
  std::optional<std::string> left;  // none if it is gone
  std::string said;
};

// A file that cannot be read counts as empty.
std::string Installed(const std::string& file) {
  return ReadFile(ProgramFolder() / "content" / file).value_or("");
}

TEST(DamagedInstallation, IsNamedAtTheStart) {
  // Programs started by std::system() inherit this.
  setenv("ASAN_OPTIONS", "detect_leaks=0", 1);  // the graphics driver loses a few bytes when it is unloaded
  const std::string install = "Please install the game again.\n";
  const std::string map = Installed(kMap), tables = Installed(kTables);
  // Files are missing, cut short, or zeroed in whole or in the middle with their length kept. An
  // emptied Setting.txt must not stop the game.
  std::vector<Damage> cases = {
      {"fonts.bundle", std::nullopt, install + "(fonts.bundle)"},
      {"panels_login.bundle", Installed("panels_login.bundle").substr(0, 1000),
       install + "(panels_login.bundle)"},
      {"panels.bundle", std::string(Installed("panels.bundle").size(), '\0'), install},
      {kTables, std::string(tables).replace(tables.size() / 2, 4000, 4000, '\0'), install},  // a bad sector
      {kMap, std::nullopt, install},
      {"Setting.txt", "", "panel: City/MailPanel\n"}};  // which may be edited
  const size_t lists = map.find(BundleMap::BUNDLE_INFO_PREFIX);
  // The map is cut off at several places, among them right before its first bundle entry, a little
  // into it, at the middle and near the end.
  for (const size_t kept :
       {size_t{905}, lists, lists + 5, map.size() / 2, map.size() / 2 + 1, map.size() - 9})
    cases.push_back({kMap, map.substr(0, kept), install + "(InPackBundleMap.txt)"});
  for (const auto& [file, left, said] : cases) {
    SCOPED_TRACE(Join(file, " ", left ? left->size() : 0));
    const TempFolder folder, content;
    for (const auto& each : std::filesystem::directory_iterator(ProgramFolder() / "content"))
      std::filesystem::create_symlink(each.path(), content.Path(each.path().filename()));
    // This removes the link and not its target. Without it the write below would go through the
    // link and damage the installed file itself.
    std::filesystem::remove(content.Path(file));
    if (left) content.Write(file, *left);
    const int status =
        std::system(Join("./game --headless --fast --panels all --data '", folder.Path(), "' --content '",
                         content.Path(), "' >'", folder.Path("said"), "' 2>&1")
                        .c_str());
    // Damage has to end the program with 1.
    EXPECT_EQ(WEXITSTATUS(status), file == "Setting.txt" ? 0 : 1);
    EXPECT_THAT(folder.Read("said"), HasSubstr(said));
  }
}

// Everything but one layout, as if its package had gone while the game runs.
class AllButOne : public AssetProvider {
 public:
  explicit AllButOne(GameContent& content) : content_(content) {}
  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type, LoadPriority priority) override {
    // The one layout gives a null asset, and the other requests pass through.
    return name == "FeedBackListPanel" ? KXTask<Ref<Asset>>(Ref<Asset>())
                                       : content_.Load(name, type, priority);
  }

 private:
  GameContent& content_;
};

class DamagedScreenTest : public GameTest {};

TEST_F(DamagedScreenTest, IsToldToWhoeverOpensIt) {
  const AllButOne content(Content());
  Open(panels::FeedBackListPanel);
  EXPECT_FALSE(IsOpen(panels::FeedBackListPanel));
  EXPECT_THAT(Texts(), Contains(HasSubstr("install the game again")));
  TakeErrors();
}

TEST_F(DamagedScreenTest, IsNotBlamedWhereTheSystemOpensNoMoreFiles) {
  rlimit usual = {};
  getrlimit(RLIMIT_NOFILE, &usual);
  // Only the soft limit is lowered, since an ordinary process could not raise the hard one again.
  const rlimit few = {67, usual.rlim_max};
  setrlimit(RLIMIT_NOFILE, &few);
  std::vector<int> files;
  // Copies of one handle use up the rest, until dup() fails.
  for (int file = dup(STDERR_FILENO); file >= 0; file = dup(STDERR_FILENO)) files.push_back(file);
  const std::string said = UnlessFewFiles("It is damaged.");
  // The handles and the limit come back before anything is expected, so that a failure can be
  // reported and later tests run as usual.
  for (const int file : files) close(file);
  setrlimit(RLIMIT_NOFILE, &usual);
  EXPECT_THAT(said, HasSubstr("only 67 files at a time"));
  // With handles to spare, the given text comes back unchanged.
  EXPECT_EQ(UnlessFewFiles("It is damaged."), "It is damaged.");
}

}  // namespace
}  // namespace game
