/*
 * Checks the text form of a bundle map: lines of name, file, size, digest and raw mark, then a
 * base64 block with the names of assets and dependencies. Texts written by hand settle what the
 * reader accepts and refuses, a round trip ties the writer to it, and random damage tries the
 * reader on broken input.
 */
#include "resources/bundle_map.h"

#include <gmock/gmock.h>

#include "core/base64.h"
#include "engine/base/error.h"
#include "engine/base/random.h"
#include "support/scale.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

BundleMap Read(std::string_view text) {
  BundleMap map;
  map.ReadFrom(text);
  return map;
}

TEST(BundleMapTest, ReadsBytesWrittenByHand) {
  // The lengths are given because the bytes contain zeros, and a plain literal would end at the
  // first of them.
  const std::string block =
      std::string("\2\0\0\0\1a\2bc\1\0\0\0\1y", 15) + std::string("\0\0\0\0\377\377\377\377", 8);
  // The reader skips a byte order mark, carriage returns, spaces around a number and fields after
  // the fifth. A raw mark of 01 doesn't count as 1, and lines after the block are ignored.
  const BundleMap map = Read(
      "\xEF\xBB\xBFx:x_1.ab:10:d1:0\r\nraw:v/film.mp4: +7 :d2:1\ry:y.ab:3:d3:01:more\n"
      "&BundleInfo%?" +
      ToBase64(block) + "\nx:never:read\n");
  ASSERT_EQ(map.Bundles().size(), 3u);
  const BundleMapItem& x = *map.BundleMapItemFromName("x");
  EXPECT_EQ(x.ToString(), "x:x_1.ab");
  EXPECT_EQ(x.Size, 10);
  EXPECT_EQ(x.MD5, "d1");
  EXPECT_THAT(x.Assets, ElementsAre("a", "bc"));
  EXPECT_THAT(x.Dependencies, ElementsAre("y"));
  EXPECT_TRUE(map.BundleMapItemFromName("raw")->IsRaw);
  EXPECT_EQ(map.BundleMapItemFromName("raw")->Size, 7);
  EXPECT_FALSE(map.BundleMapItemFromName("y")->IsRaw);
  EXPECT_THAT(map.BundleMapItemFromName("y")->Assets, IsEmpty());
  EXPECT_EQ(map.BundleMapItemFromName("z"), nullptr);
}

TEST(BundleMapTest, AnEmptyLineEndsTheMapAndTheLaterNameWins) {
  const BundleMap map = Read("a:1:1:m:0\na:2:1:m:0\n\nb:b:1:m:0\n");
  // Both entries of the same name stay in the list, and the lookup prefers the later one.
  // Appending below works the other way round: the map's own entry wins over the added one.
  EXPECT_EQ(map.Bundles().size(), 2u);
  EXPECT_EQ(map.BundleMapItemFromName("a")->FinalName, "2");

  BundleMap both = Read("b:own:1:m:0\n");
  both.AppendBundMap(Read("b:other:1:m:0\nc:c:1:m:0\n"));
  EXPECT_EQ(both.BundleMapItemFromName("b")->FinalName, "own");
  EXPECT_EQ(both.Bundles().size(), 2u);
  EXPECT_THAT(Read("").Bundles(), IsEmpty());
}

TEST(BundleMapTest, WritesWhatItReads) {
  BundleMap map;
  // The length of a name with 300 letters doesn't fit into one byte.
  map.Add(std::make_shared<BundleMapItem>(
      BundleMapItem{"ui", "ui.bundle", 5, "m", false, {std::string(300, 'n'), "b.png"}, {"fonts"}}));
  map.Add(std::make_shared<BundleMapItem>(BundleMapItem{"film", "film", 6, "m", true, {}, {}}));
  const BundleMap read = Read(map.Write());
  EXPECT_EQ(read.BundleMapItemFromName("ui")->Assets, map.Bundles()[0]->Assets);
  EXPECT_EQ(read.BundleMapItemFromName("ui")->Dependencies, map.Bundles()[0]->Dependencies);
  EXPECT_EQ(read.Write(), map.Write());
}

TEST(BundleMapTest, AnyDamageEndsInAnErrorOrAMap) {
  BundleMap map;
  for (const char* name : {"a", "b", "c"}) {
    auto item = std::make_shared<BundleMapItem>();
    *item = {name, name, 1, "m", false, {"x.png", std::string(200, 'y')}, {"a", "b"}};
    map.Add(item);
  }
  const std::string whole = map.Write();
  Random chance(5);
  for (int run = 0; run < Runs(20000); ++run) {
    std::string text = whole;
    for (int changes = chance.Int(1, 4); changes > 0; --changes)
      text[static_cast<size_t>(chance.Int(0, static_cast<int32_t>(text.size())))] =
          static_cast<char>(chance.Int(0, 256));
    // Any other exception fails the test, and so does a file name that leads out of the folder.
    // The fixed seed lets a failure be repeated.
    try {
      const BundleMap read = Read(text);
      for (const auto& item : read.Bundles()) ASSERT_TRUE(StaysInFolder(item->FinalName));
    } catch (const GameError&) {
    }
  }
}

TEST(BundleMapTest, RefusesMalformedAndHostileMaps) {
  // A space inside a number is refused, and so are sizes that are negative or don't fit into 32
  // bits. File names may not climb out of the folder with either kind of slash, be empty or end in
  // a slash.
  for (const std::string text : {
           "a:b:1:m", "a:b:x:m:0", "a:b:1 2:m:0", "a:b:99999999999:m:0", "a:b:-1:m:0", "a:../b:1:m:0",
           "a:/etc/b:1:m:0", "a:x/../../b:1:m:0", "a:x\\..\\b:1:m:0", "a::1:m:0", "a:b/:1:m:0",
           "a:b:1:m:0\n&BundleInfo%:@@@@", "a:b:1:m:0\n&BundleInfo%:AAA",
           "a:b:1:m:0\n&BundleInfo%:AAAA",          // ends inside the count
           "a:b:1:m:0\n&BundleInfo%:////fwAAAAA=",  // two thousand million names
           "a:b:1:m:0\n&BundleInfo%:AQAAAP////8P",  // a name of four thousand million letters
       }) {
    EXPECT_THROW(Read(text), GameError) << text;
  }
  try {
    Read("a:b:1:m:0\nb:b:y:m:0\n");
  } catch (const GameError& error) {
    EXPECT_THAT(error.what(), HasSubstr("line 2"));
  }
}

}  // namespace
}  // namespace game
