/*
 * Checks the order of open panels and which of them are in sight, without any real panel. Tests
 * build a stack from a short text, change it, and compare the ids the stack returns, which are the
 * panels the caller has to pause, close or resume. Removing and uncovering are separate steps, so
 * a closed full screen leaves the panels below hidden until Uncover is called. The parser that
 * splits a panel's name from its arguments is tested at the end.
 */
#include "framework/panels/panel_stack.h"

#include <gmock/gmock.h>

#include "framework/panels/panel_id.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// "A* B3 Cs" opens the full screen A, then B on layer 3, then the script panel C.
PanelStack Open(std::string_view panels) {
  PanelStack stack;
  PanelStack::Entry entry;
  for (const char c : panels) {
    // A space ends an entry and resets it for the next; the last one has no space after it and is
    // pushed below the loop.
    if (c == ' ') stack.Push(std::exchange(entry, {}));
    if (c >= 'A' && c <= 'Z') entry.id = c;
    if (c >= '0' && c <= '9') entry.layer = c - '0';
    entry.fullscreen |= c == '*';
    entry.script |= c == 's';
  }
  if (!entry.id.empty()) stack.Push(entry);
  return stack;
}

std::string Text(const PanelStack& stack) {
  std::string text;
  // Reads from bottom to top, with covered panels in parentheses.
  for (const auto& entry : stack.Entries()) text += entry.shown ? entry.id : "(" + entry.id + ")";
  return text;
}

TEST(PanelStack, AFullScreenCoversDownToTheNextOne) {
  PanelStack stack = Open("A* B");
  EXPECT_THAT(stack.Push({.id = "C", .fullscreen = true}), ElementsAre("B", "A"));
  EXPECT_THAT(stack.Push({.id = "D"}), IsEmpty());
  // Only what becomes hidden now is returned, from the top down: A and B were covered by C
  // already.
  EXPECT_THAT(stack.Push({.id = "E", .fullscreen = true}), ElementsAre("D", "C"));
  EXPECT_EQ(Text(stack), "(A)(B)(C)(D)E");
  EXPECT_THAT(stack.Push({.id = "B"}), IsEmpty());  // to the top
  EXPECT_EQ(Text(stack), "(A)(C)(D)EB");
}

TEST(PanelStack, ClosingAFullScreenTakesWhatStandsOnItAndUncoversTheOneBelow) {
  PanelStack stack = Open("A* B C* D E");
  EXPECT_THAT(stack.Remove("C"), ElementsAre("D", "E"));
  EXPECT_THAT(stack.Uncover(), ElementsAre("B", "A"));
  EXPECT_EQ(Text(stack), "AB");
  EXPECT_THAT(stack.Uncover(), IsEmpty());
  EXPECT_THAT(stack.Remove("C"), IsEmpty());
}

TEST(PanelStack, ClearingKeepsWhatItShall) {
  PanelStack stack = Open("A B C* D");
  // The panels left over stay hidden, since taking others away uncovers nothing.
  EXPECT_THAT(stack.TakeAllButFirstScreen(), ElementsAre("D", "C"));
  EXPECT_THAT(stack.TakeAllButFirstScreen(), IsEmpty());
  EXPECT_EQ(Text(stack), "(A)(B)");
  stack = Open("X* A* B C");
  // X is not named but stays as well, covered by A, which is kept.
  EXPECT_THAT(stack.TakeAllBut({"A", "B"}), ElementsAre("C"));
  EXPECT_EQ(Text(stack), "(X)AB");
}

TEST(PanelStack, TheDialogsOnAPanelAreThoseThatAloneCoverIt) {
  // D is left out because of its layer 0; the rest come from the top down.
  EXPECT_THAT(Open("A* B* C D0 E").DialogsOn("B"), ElementsAre("E", "C"));
  EXPECT_THAT(Open("A* B C").DialogsOn("B"), ElementsAre("C"));
  EXPECT_THAT(Open("A* B C*").DialogsOn("A"), IsEmpty());
  EXPECT_THAT(Open("A* B").DialogsOn("X"), IsEmpty());
}

TEST(PanelStack, TheTopIsWhatLiesAboveAllElseInSight) {
  // A full screen hides what is below it, whatever the layers. Otherwise the higher layer wins,
  // and the later panel on a tie. A script panel opened last beats layer 3, but its own layer 3
  // does not keep it above a later C1.
  const std::pair<const char*, std::string> kCases[] = {
      {"", "none"},       {"A1 B3 C2*", "C"}, {"A1 B3 C2", "B"}, {"A1 B3 Cs", "C"},
      {"A1 B3s C1", "C"}, {"A1 B1", "B"},     {"A1 B1* C1", "C"}};
  for (const auto& [panels, top] : kCases) {
    const PanelStack stack = Open(panels);
    EXPECT_EQ(stack.Top() ? stack.Top()->id : "none", top) << panels;
  }
}

TEST(PanelNameParser, SplitsIdAndArguments) {
  // Empty parts are skipped, so "|| -4" gives {-4}. One bad argument, such as x or a number too
  // big for 32 bits, voids the name and the good arguments too.
  const std::tuple<const char*, std::string, std::vector<int32_t>> kCases[] = {
      {"City/HeroPanel", "City/HeroPanel", {}},
      {"City/ArenaPanel|2,3", "City/ArenaPanel", {2, 3}},
      {"City/ArenaPanel|| -4", "City/ArenaPanel", {-4}},
      {"City/ArenaPanel|2,x", "", {}},
      {"City/ArenaPanel|99999999999", "", {}},
      {"|,|", "", {}},
      {"", "", {}}};
  for (const auto& [text, name, arguments] : kCases) {
    const PanelNameParser parser(text);
    EXPECT_EQ(parser.panelName, name) << text;
    EXPECT_EQ(parser.paramsLst, arguments) << text;
  }
  EXPECT_EQ(PanelAssetName("City/HeroPanel"), "HeroPanel");
  EXPECT_EQ(PanelAssetName("IdleGuidePanel"), "IdleGuidePanel");
}

}  // namespace
}  // namespace game
