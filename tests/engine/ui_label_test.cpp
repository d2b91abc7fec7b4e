/*
 * Checks how labels measure, break, colour and reveal their text. Most tests set a text with
 * markup on a label and compare its size, lines, colour or drawn corners; others call the
 * functions for tags, links and inks directly. Sizes can be read right after the call that sets
 * them, while drawn letters need a frame first. Where the game itself has to answer, for
 * translations or opened links, a small port inside the test stands in for it.
 */
#include "engine/ui/label.h"

#include <gmock/gmock.h>

#include "engine/scene/palette.h"
#include "engine/ui/localize.h"
#include "engine/ui/markup.h"
#include "engine/ui/port.h"
#include "engine/ui/typewriter.h"
#include "support/interface.h"

namespace game {
namespace {

using testing::ElementsAre;

class UILabelTest : public testing::Test, protected Interface {
 protected:
  UILabelTest() { UILabel::SetDefaultFont(&font); }
  // A size of 0 leaves that side free, so the label takes it from its text.
  UILabel& Label(std::string_view text, Vec2 size = {}) {
    auto& label = Add<UILabel>("label");
    label.SetSize(size);
    label.SetText(text);
    return label;
  }
  // How many letters show, and how strongly the last one does.
  static std::pair<size_t, float> Shown(const UILabel& label) {
    const Quads& quads = label.GetDrawCall()->GetQuads();
    size_t letters = 0;
    uint8_t last = 0;
    // A letter has four corners of one quad, so the first of each four is enough. Letters with an
    // alpha of 0 are drawn but not yet shown.
    for (size_t i = 0; i < quads.size(); i += 4) {
      if (quads[i].color.a == 0) continue;
      ++letters;
      last = quads[i].color.a;
    }
    return {letters, static_cast<float>(last) / 255};
  }
};

TEST_F(UILabelTest, SizesAreRightInTheCallThatSetsTheText) {
  UILabel& free = Label("four");
  EXPECT_EQ(free.Size(), Vec2(40, 20));
  UILabel& wrapped = Label("", {30, 0});
  // The tags take no room: "ab cd" would be 50 wide, so within 30 it breaks into two lines, 20
  // wide and 40 high in all. The label keeps the width it was given.
  wrapped.SetText("[ff0000]ab[-] cd");
  EXPECT_EQ(wrapped.PrintedSize(), Vec2(20, 40));
  EXPECT_EQ(wrapped.Size(), Vec2(30, 40));
  // With both sides given, the size stays and the letters shrink: sixteen of them would need 160,
  // twice the width.
  UILabel& shrunk = Label("sixteen letters.", {80, 20});
  EXPECT_LE(shrunk.PrintedSize().x, 80);
  EXPECT_EQ(shrunk.Size(), Vec2(80, 20));
  // Told once, before the next picture.
  int told = 0;
  free.onSizeChange.Add(Callback<>([&] { ++told; }));
  // Reports the size the label got before the callback was added. The two texts below then share
  // one report, which makes two.
  Frame();
  free.SetText("a");
  free.SetText("ab");
  Frames(2);
  EXPECT_EQ(told, 2);
}

TEST_F(UILabelTest, OneLineBecomesTwoBeforeItsLettersAreTooSmallToRead) {
  struct Case {
    std::string_view text;
    float width;
    size_t lines;
  };
  // The change to two lines lies somewhere between 100 and 88 wide. Digits stay together even at
  // 70, where the letters have already been broken. SizeWithin and Layout have to decide alike, or
  // the text would not fit the height and Complete would be false.
  for (const auto& [text, width, lines] : {Case{"WWWWWWWWWWWWWW", 100, 1}, Case{"WWWWWWWWWWWWWW", 88, 2},
                                           Case{"WWWWWWWWWWWWWW", 70, 2}, Case{"12345678901234", 70, 1}}) {
    UILabel& label = Label(text);
    label.Set("maxLines", 1);
    label.SetSize({width, label.SizeWithin(width).y});
    EXPECT_EQ(label.Layout().Lines().size(), lines) << text;
    EXPECT_LE(label.PrintedSize().x, width);
    EXPECT_TRUE(label.Layout().Complete());
  }
}

TEST_F(UILabelTest, TagsColourTheTextBetweenThem) {
  const Color plain = Color::Hex(0x102030);
  std::vector<TextRun> runs;
  // Colours form a stack: the first [-] returns from green to red, the second to the plain colour.
  // Unknown tags stay as text in the run of the f, and an empty run closes the list at 43, the
  // length of the text.
  ParseMarkup("a[ff0000]b[00ff00]c[-]d[-]e[u]f[no tag][/u]", plain, runs);
  std::vector<std::pair<int, Color>> seen;
  for (const TextRun& run : runs) {
    if (!run.hidden) seen.emplace_back(run.start, run.color);
  }
  const Color red = Color::Hex(0xff0000), green = Color::Hex(0x00ff00);
  EXPECT_THAT(seen,
              ElementsAre(std::pair(0, plain), std::pair(9, red), std::pair(18, green), std::pair(22, red),
                          std::pair(26, plain), std::pair(30, plain), std::pair(43, plain)));
  // Tags go even without a partner, while [3] and the unfinished [ff are ordinary text.
  EXPECT_EQ(WithoutMarkup("[u][url=x]a[/url] [3][-]\U0001F600[ff"), "a [3]\U0001F600[ff");
  // Equal lengths mean that nothing of the escaped text was taken for a tag.
  EXPECT_EQ(WithoutMarkup(EscapeMarkup("[goto=City]")).size(), EscapeMarkup("[goto=City]").size());
}

TEST_F(UILabelTest, GlaringColoursBecomeInksThatSuitTheGround) {
  struct Case {
    uint32_t tag;
    Color on_paper, on_dark;
  };
  for (const auto& [tag, on_paper, on_dark] : {Case{0xff0000, palette::kLack, palette::kLackOnDark},
                                               Case{0xff1c61, palette::kLack, palette::kLackOnDark},
                                               Case{0x4dff30, palette::kGain, palette::kGainOnDark},
                                               Case{0x35692c, palette::kGain, palette::kGainOnDark},
                                               Case{0xffffff, palette::kText, Color::Hex(0xffffff)}}) {
    // True stands for a paper ground, false for a dark one. Near shades meet in the same ink, and
    // white turns into the text colour on paper only.
    EXPECT_EQ(palette::Ink(Color::Hex(tag), true), on_paper) << std::hex << tag;
    EXPECT_EQ(palette::Ink(Color::Hex(tag), false), on_dark) << std::hex << tag;
  }
}

TEST_F(UILabelTest, LinksAreFoundByCharacterAndByPlace) {
  const std::string text = "go [goto=City/Shop][u]there[/u][/goto] now";
  const auto at = [&](std::string_view part) { return GotoAt(text, static_cast<int>(text.find(part))); };
  EXPECT_EQ(at("there"), "City/Shop");
  EXPECT_EQ(at("go "), "");
  EXPECT_EQ(at("now"), "");
  EXPECT_EQ(GotoAt(text, -1), "");
  EXPECT_EQ(GotoAt("[goto=City there", 14), "");
  // The closing tag counts in capitals too. Character 24 is the n of "now", just outside the link.
  EXPECT_EQ(GotoAt("[goto=City]there[/GOTO] now", 24), "");

  UILabel& label = Label(text);  // printed as "go there now", 120 wide around the middle
  const auto world = [&](float x) { return label.node().ToWorld().Point({x, 0}); };
  // Letters are 10 wide and the text begins at -60, so "there" covers -30 to 20 and "now" covers
  // 30 to 60.
  EXPECT_EQ(label.GetGotoAtPosition(world(-20)), "City/Shop");
  EXPECT_EQ(label.GetGotoAtPosition(world(50)), "");
  EXPECT_EQ(label.GetGotoAtPosition(world(500)), "");

  struct Game : UIPort {
    void OpenPanel(std::string_view id) override { opened = id; }
    std::string opened;
  } game;
  label.node().AddComponent<OpenURLOnClick>();
  MakeTouchable(label.node());
  Tap({50, 0});
  EXPECT_EQ(game.opened, "");
  Tap({-20, 0});
  EXPECT_EQ(game.opened, "City/Shop");

  std::string written = "The Shop and the shop";
  int index = 5;  // behind the first "Shop"
  // The search ignores case and starts at the index, so the first "Shop" at 4 is passed over. The
  // text keeps its own spelling, and the index moves behind the link, ready for the next search.
  EXPECT_TRUE(UITextMarkup::InsertGotolink(written, index, "SHOP", "City/Shop"));
  EXPECT_EQ(written, "The Shop and the [goto=City/Shop][u]shop[/u][/goto]");
  EXPECT_EQ(static_cast<size_t>(index), written.size());
  EXPECT_FALSE(UITextMarkup::InsertGotolink(written, index, "shop", ""));
}

TEST_F(UILabelTest, GrayKeepsTheFirstColour) {
  UILabel& label = Label("text");
  label.SetColor({0.8f, 0.4f, 0.2f, 1});
  const Color before = label.GetColor();
  label.SetGray(true);
  // A second call must not darken again: each channel is halved once and alpha stays. Switching
  // back twice must likewise do no more than once.
  label.SetGray(true);
  EXPECT_EQ(label.GetColor(), (Color{0.4f, 0.2f, 0.1f, 1}));
  EXPECT_TRUE(label.Gray());
  label.SetGray(false);
  EXPECT_EQ(label.GetColor(), before);
  label.SetGray(false);
  EXPECT_EQ(label.GetColor(), before);
}

TEST_F(UILabelTest, TheTypewriterWritesLettersAndSkipsTags) {
  UILabel& label = Label("a[ff0000]b[-].cd");
  auto& writer = label.node().AddComponent<TypewriterEffect>();
  writer.charsPerSecond = 10;
  writer.delayOnPeriod = 0.5f;
  int finished = 0;
  writer.onFinished.Add(Callback<>([&] { ++finished; }));
  const auto after = [&](double seconds) {
    Frame(seconds);
    return Shown(label).first;
  };
  // A letter takes 0.1 seconds and tags take none. The full stop comes at 0.3 and adds a rest of
  // 0.5, so c appears at 0.9 and d at 1.0, between the last two readings at 0.95 and 1.05.
  EXPECT_EQ(after(0.15), 1u);
  EXPECT_EQ(after(0.1), 2u);
  EXPECT_EQ(after(0.1), 3u);
  EXPECT_EQ(after(0.4), 3u);  // rests behind the full stop
  EXPECT_EQ(after(0.2), 4u);
  EXPECT_EQ(finished, 0);
  EXPECT_EQ(after(0.1), 5u);
  EXPECT_EQ(finished, 1);

  writer.fadeInTime = 0.2f;
  writer.ResetToBeginning();
  // With fading, the second letter begins at 0.1, so at 0.15 it has 0.05 / 0.2 = a quarter of its
  // strength.
  Frame(0.15);
  EXPECT_EQ(Shown(label).first, 2u);
  EXPECT_NEAR(Shown(label).second, 0.25f, 0.01f);
  // Reports the end within the call, though the letters show in full only after the next frame.
  writer.Finish();
  EXPECT_EQ(finished, 2);
  Frame();
  EXPECT_EQ(Shown(label), std::pair(size_t(5), 1.0f));
}

TEST_F(UILabelTest, TextsFollowTheLanguage) {
  struct Game : UIPort {
    std::string Localized(std::string_view key) override { return language + std::string(key); }
    float LetterSpacing() override { return 3; }
    bool IsReviewServer() override { return review; }
    std::string language = "en ";
    bool review = false;
  } game;
  UILabel& label = Label("Hello");
  auto& localize = label.node().AddComponent<UILocalize>();  // without a key, the text is the key
  EXPECT_EQ(label.Text(), "en Hello");
  EXPECT_EQ(label.Spacing(), Vec2(3, 0));
  // The first text is kept as the key. Were the shown text translated again, the result would be
  // "de en Hello".
  game.language = "de ";
  root.node().Broadcast("OnLocalize");
  EXPECT_EQ(label.Text(), "de Hello");
  // This key takes the place of the usual one as long as the port reports a review server.
  localize.iOSPreviewKey = "Plain";
  game.review = true;
  root.node().Broadcast("OnLocalize");
  EXPECT_EQ(label.Text(), "de Plain");
}

}  // namespace
}  // namespace game
