/*
 * Checks how Localization looks up texts and switches languages. The files come from FakeAssets,
 * either at once or when a test lets them arrive, which makes it possible to have two switches
 * under way together.
 */
#include "shell/texts.h"

#include <gmock/gmock.h>

#include "engine/package.h"
#include "support/fake_assets.h"
#include "support/log.h"

namespace game {
namespace {

struct Texts : testing::Test {
  using Language = Localization;
  Texts() {
    assets.assets = {
        {"English.txt", &english}, {"German.txt", &german}, {"English_GameUpdate.txt", &startup}};
    assets.at_once = true;
    // The texts are global, so each test starts from none and then loads English.
    Language::Clear();
    Language::SetLanguage("English");
  }
  ~Texts() override { Language::Clear(); }

  TextAsset english{"left = {0} of {1} left\nbuy = Buy"}, german{"buy = Kaufen"}, startup{"ok = OK"};
  FakeAssets assets;
  LoggedLines log;
};

TEST_F(Texts, AKeyGivesItsTextAndAnUnknownOneItself) {
  // Drops what the fixture's own loading may have logged.
  log.Take();
  EXPECT_EQ(TextOf("left", 2, 5), "2 of 5 left");
  EXPECT_EQ(TextOf("ok"), "OK");
  EXPECT_EQ(Language::Get("Said by the server"), "Said by the server");
  EXPECT_THAT(log.Take(), testing::IsEmpty());
  EXPECT_EQ(TextOf("lost"), "lost");
  // The startup texts are a set of their own: buy is in English.txt but not there.
  EXPECT_EQ(Language::GetStartupText("buy"), "buy");
  EXPECT_THAT(log.Take(), testing::ElementsAre("no text for the key lost", "buyis not found in dict"));
}

TEST_F(Texts, ALanguageWithoutFilesReadsEnglishAndOneThatIsNotOfferedIsLeft) {
  EXPECT_TRUE(Language::SetLanguage("English"));
  EXPECT_FALSE(Language::SetLanguage("Korean"));
  EXPECT_EQ(Language::curLanguage(), "Korean");
  EXPECT_EQ(TextOf("buy"), "Buy");
  EXPECT_EQ(Language::LanguageCode("Korean"), 23);
  EXPECT_EQ(Language::LanguageCode("Elvish"), 42);
  Language::KeepToOffered("English,,German");
  EXPECT_EQ(Language::curLanguage(), "English");
}

TEST_F(Texts, OfTwoSwitchesTheLaterCountsAndAFailedOneChangesNothing) {
  assets.at_once = false;
  Language::SetLanguage("Korean");
  Language::SetLanguage("German");
  EXPECT_EQ(TextOf("buy"), "Buy");
  // German was chosen last, so the files for Korean change nothing although they come later.
  for (const char* file : {"German.txt", "Korean.txt", "English.txt"}) assets.Arrive(file);
  EXPECT_EQ(TextOf("buy"), "Kaufen");

  assets.at_once = true;
  // Thai has no file, and now the English one to fall back on is gone too, so the switch fails as
  // a whole.
  assets.assets.erase("English.txt");
  Language::SetLanguage("Thai");
  EXPECT_EQ(Language::curLanguage(), "German");
  EXPECT_EQ(TextOf("buy"), "Kaufen");
}

}  // namespace
}  // namespace game
