#include "panels/UIExceptionPanel.h"
#include "support/game_test.h"
#include "support/own_folders.h"

namespace game::global {
namespace {

class ExceptionPanelTest : public GameTest, public OwnFolders {};

TEST_F(ExceptionPanelTest, ShowsTheLast300Lines) {
  std::string file;
  for (int line = 1; line <= 1000; ++line) file += Join(line, "\n");
  persistent.Write("error_out.txt", file);
  Open(panels::UIExceptionPanel);
  EXPECT_EQ(Texts("exceptions").at(0), file.substr(file.find("701\n")));
}

}  // namespace
}  // namespace game::global
