#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/app.h"
#include "engine/base/error.h"
#include "framework/panels/open.h"
#include "panels/FeedBackListPanel.h"
#include "shell/game_content.h"
#include "shell/no_room.h"
#include "support/game_test.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;

struct Damage {
  const char* file;
  int kept;  // bytes; -1: the file is gone
  std::string said;
};

TEST(DamagedInstallation, IsNamedAtTheStart) {
  setenv("ASAN_OPTIONS", "detect_leaks=0", 1);  // the graphics driver loses a few bytes when it is unloaded
  const std::string install = "Please install the game again.\n";
  const Damage kCases[] = {{"fonts.bundle", -1, install + "(fonts.bundle)"},
                           {"panels_login.bundle", 1000, install + "(panels_login.bundle)"},
                           {"InPackBundleMap.txt", -1, install},
                           {"InPackBundleMap.txt", 905, install},
                           {"Setting.txt", 0, "panel: City/MailPanel\n"}};  // which may be edited
  for (const auto& [file, kept, said] : kCases) {
    SCOPED_TRACE(Join(file, " ", kept));
    const TempFolder folder, content;
    for (const auto& each : std::filesystem::directory_iterator(ProgramFolder() / "content"))
      std::filesystem::create_symlink(each.path(), content.Path(each.path().filename()));
    const std::string whole = content.Read(file);
    std::filesystem::remove(content.Path(file));
    if (kept >= 0) content.Write(file, whole.substr(0, static_cast<size_t>(kept)));
    const int status =
        std::system(Join("./game --headless --fast --panels all --data '", folder.Path(), "' --content '",
                         content.Path(), "' >'", folder.Path("said"), "' 2>&1")
                        .c_str());
    EXPECT_EQ(WEXITSTATUS(status), file == std::string_view("Setting.txt") ? 0 : 1);
    EXPECT_THAT(folder.Read("said"), HasSubstr(said));
  }
}

// Everything but one layout, as if its package had gone while the game runs.
class AllButOne : public AssetProvider {
 public:
  explicit AllButOne(GameContent& content) : content_(content) {}
  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type, LoadPriority priority) override {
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
  const rlimit few = {67, usual.rlim_max};
  setrlimit(RLIMIT_NOFILE, &few);
  std::vector<int> files;
  for (int file = dup(STDERR_FILENO); file >= 0; file = dup(STDERR_FILENO)) files.push_back(file);
  const std::string said = UnlessFewFiles("It is damaged.");
  for (const int file : files) close(file);
  setrlimit(RLIMIT_NOFILE, &usual);
  EXPECT_THAT(said, HasSubstr("only 67 files at a time"));
  EXPECT_EQ(UnlessFewFiles("It is damaged."), "It is damaged.");
}

}  // namespace
}  // namespace game
