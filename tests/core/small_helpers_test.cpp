/*
 * Gathers checks of small independent helpers: digests and encodings, uploads, Arabic text,
 * geometry and collections. They share no state except the Arabic switch on KXDebug, which its
 * test turns on and off again.
 */
#include <gmock/gmock.h>
#include <zlib.h>

#include "core/arabic.h"
#include "core/collections.h"
#include "core/common_define.h"
#include "core/digest.h"
#include "core/encodings.h"
#include "core/geometry.h"
#include "core/kx_debug.h"
#include "core/system_queries.h"
#include "engine/draw/image.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using namespace MUtils;
using testing::ElementsAre;

TEST(SmallHelpers, DigestsHashesAndNames) {
  // These are the middle 16 of the 32 digits. The variant below drops the leading zero of each
  // byte, so 01 is written as 1 and the text has 31 digits.
  EXPECT_EQ(Get16Md5Capitals("abc"), "3CD24FB0D6963F7D");
  EXPECT_EQ(GetMd5WithoutZeros("abc"), "90150983CD24FB0D6963F7D28E17F72");
  // The sum wraps around at 32 bits, and this word is known for landing on the lowest value.
  EXPECT_EQ(JavaHashCode("polygenelubricants"), INT32_MIN);
  EXPECT_EQ(DecodeBase64(Encoding::Unicode, "LU4="), "中");
  EXPECT_EQ(PlatformName::AppleModelName("iPad2,6"), "iPad Mini 1G");
  // A model that is not in the table comes back unchanged.
  EXPECT_EQ(PlatformName::AppleModelName("iPad2"), "iPad2");
  constexpr int kSecondGrowthGift = 154;
  EXPECT_EQ(CommonDefine::GetTalvikLogSpot(kSecondGrowthGift),
            CommonDefine::TalvikActivityLogSpot_Gift_Growth2);
}

TEST(SmallHelpers, UploadsAreGzipAndSmallImages) {
  const TempFolder folder;
  folder.Write("a.gz", ZipCompress(std::string(1000, 'a')));
  const gzFile file = gzopen(folder.Path("a.gz").c_str(), "rb");
  char text[2000];
  EXPECT_EQ(gzread(file, text, sizeof text), 1000);
  // Reading through zlib would also pass plain data along, so this makes sure that the file really
  // was compressed.
  EXPECT_FALSE(gzdirect(file));
  gzclose(file);
  Image image(2, 1, {0, 0, 0});
  image.At(1, 0) = {200, 0, 0};
  const Image resized = Image::ReadPng(Image_Resize(image.WritePng()));
  // The two pixels are stretched over 600 columns: column 150 lies at 150 * 2 / 600 = 0.5, halfway
  // between 0 and 200. Beyond the last source pixel its colour is held.
  EXPECT_EQ(resized.At(150, 0), Rgba(100, 0, 0));
  EXPECT_EQ(resized.At(599, 299), Rgba(200, 0, 0));
}

TEST(SmallHelpers, ArabicIsTurnedAroundItsMarkup) {
  std::string lines = "a\nb c d";
  EXPECT_EQ(ArabicTransfer("لا"), "لا");
  KXDebug::Instance().arabicSupport = true;
  // The words are turned round and take their joined shapes, while the colour marks still enclose
  // their own word and the placeholder keeps its braces.
  EXPECT_EQ(ArabicTransfer("[ff0000]لا[-] {0} د"), "\uFEA9 {0} [ff0000]\uFEFB[-]");
  TransferNewlineForArabic(lines);
  KXDebug::Instance().arabicSupport = false;
  // The lines had one and three words and now have three and one; the words keep their order.
  EXPECT_EQ(lines, "a b c\nd");
}

TEST(SmallHelpers, CurvesAnglesAndVectors) {
  // At 3 the curve is halfway from 5 to 9, which gives 7. The doubled 2 is a jump from 1 to 5, and
  // the extra last value holds beyond 4. NAN takes the first value.
  const float xs[] = {2, 2, 4}, ys[] = {1, 5, 9, 7};
  const std::pair<float, float> cases[] = {{MUtils::Lerp(3, xs, ys), 7},
                                           {MUtils::Lerp(-1, xs, ys), 1},
                                           {MUtils::Lerp(11, xs, ys), 7},
                                           {MUtils::Lerp(NAN, xs, ys), 1},
                                           {RotationAngleByAxisY({1, 0, 0}, {0, 0, 1}), 90},
                                           {RotationAngleByAxisY({0, 0, 1}, {1, 0, 0}), 270},
                                           {RotationAngleByAxisY({}, {1, 0, 0}), 0},
                                           {RotateCounterClockwise({2, 1, 0}, 90).z, 2},
                                           {PointOnCircle(10, 90, {1, 0}).x, 11}};
  for (const auto& one : cases) EXPECT_NEAR(one.first, one.second, 1e-4) << "case " << &one - cases;
  // Full-width brackets and commas are read like plain ones. Too few numbers throw, but an
  // unreadable colour gives the default one.
  EXPECT_EQ(ReadVector2("（3， 4）"), Vec2(3, 4));
  EXPECT_THROW(ReadVector3("(1,2)"), GameError);
  EXPECT_EQ(HexToColor("ff0000"), Color(1, 0, 0, 1));
  for (const char* text : {"ff", "ff00zz"}) EXPECT_EQ(HexToColor(text), Color()) << text;
}

TEST(SmallHelpers, Collections) {
  std::vector<int> list = {9, 5, 1, 4, 1, 3, 0};
  // Both bounds are included, so the 9 in front and the 0 at the end stay where they are.
  QuickSort(list, 1, 5);
  EXPECT_THAT(list, ElementsAre(9, 1, 1, 3, 4, 5, 0));
  const int more[] = {11};
  EXPECT_EQ(Max(Concat<int>(list, more)), 11);
  EXPECT_EQ(Min(Where(list, [](int value) { return value > 1; })), 3);
  // An empty list gives zero instead of failing.
  EXPECT_EQ(Max(std::vector<int>()), 0);
  const std::vector<int> before = list;
  Shuffle(list);
  EXPECT_THAT(list, testing::UnorderedElementsAreArray(before));
}

}  // namespace
}  // namespace game
