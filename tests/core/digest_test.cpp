/*
 * Compares MD5 with known digests and takes Base64 both ways, with inputs whose lengths need two,
 * one or no padding signs.
 */
#include "core/digest.h"

#include <gtest/gtest.h>

#include "core/base64.h"

namespace game {
namespace {

TEST(DigestTest, MatchesPublishedValues) {
  EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Md5("message digest"), "f96b697d7cb7938d525a2f31aaf161d0");
  for (const auto& [bytes, text] : {std::pair("", ""), {"f", "Zg=="}, {"fo", "Zm8="}, {"foob", "Zm9vYg=="}}) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
}

}  // namespace
}  // namespace game
