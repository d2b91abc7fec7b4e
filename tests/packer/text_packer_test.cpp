/*
 * Packs small text folders and reads the result back, to pin down how topics merge and how English
 * fills the gaps of another language.
 */
#include "text_packer.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/files.h"
#include "support/temp_folder.h"

namespace game {
namespace {

TEST(TextPacker, JoinsTopicsLetsEnglishStandInAndRefusesContradictions) {
  const TempFolder temp;
  const Path texts = temp.Path();
  // The first " = " divides key from value, so sum keeps its second one; blank has no value and is
  // left out.
  WriteFile(texts / "English/mail.txt",
            "\xEF\xBB\xBFtake = Take\r\n// note = no\nsum = 1+1 = 2\\nSo.\nblank =\n");
  WriteFile(texts / "English/shop.txt", "buy = Buy\ntake = Take");
  WriteFile(texts / "German/shop.txt", "buy = Kaufen");
  EXPECT_EQ(ReadDictionary(PackTexts(texts / "German")),
            (Dictionary{{"buy", "Kaufen"}, {"sum", "1+1 = 2\nSo."}, {"take", "Take"}}));

  WriteFile(texts / "English/bag.txt", "buy = Purchase");
  EXPECT_THROW(PackTexts(texts / "English"), GameError);
}

}  // namespace
}  // namespace game
