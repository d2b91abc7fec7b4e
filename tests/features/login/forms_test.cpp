/*
 * Checks the text functions behind the login forms without starting a game. The form checks return
 * the text key of the first fault, or an empty string when there is none; the others cut long
 * texts into pages and chunks and turn a raw announcement string into sorted notices.
 */
#include <gmock/gmock.h>

#include "features/login/account_checks.h"
#include "features/login/agreement_pages.h"
#include "features/login/public/announcement.h"

namespace game::login {
namespace {

TEST(AccountForms, TheFirstFaultIsTold) {
  // Several rows hold more than one fault and so fix the order of the checks. "abc" without a
  // password asks for the password before its length is judged, and seven Chinese characters are
  // too long before they are Chinese, while six get the Chinese fault. A password may have 12
  // characters but not 13.
  const std::pair<std::string_view, std::string_view> cases[] = {
      {SignInFault("abcdef", "123456789012"), ""},
      {SignInFault("abc", ""), "Enter_Password"},
      {SignInFault("abcde", "1"), "Account_Length_Short"},
      {SignInFault("一二三四五六", "123456"), "Account_Cannot_Chinese"},
      {SignInFault("一二三四五六七", "123456"), "Account_Length_Long"},
      {SignInFault("ab一二cd", "123456"), ""},
      {SignInFault("wick@example.org", "123456"), ""},
      {SignInFault("abcdef", "1234567890123"), "Password_Length_Long"},
      {RegistrationFault("abcdef", "123456", "", false), "Enter_Telephone"},
      {RegistrationFault("abcdef", "123456", "a@b", false), "Enter_Correct_Email"},
      {RegistrationFault("abcdef", "123456", "a@b.c", false), "Read_Agreenmnet_First"},
      {CodeRequestFault("jane.doe+play@mail.example.com"), ""},
      {CodeRequestFault("jane..doe@example.com"), "Enter_Correct_Telephone"},
      {CodeRequestFault("a@b"), "Enter_Correct_Telephone"},
      {CodeRequestFault("a@b..c"), "Enter_Correct_Telephone"},
      {CodeRequestFault("a@"), "Enter_Correct_Telephone"},
      {CodeRegistrationFault("a@b.c", "x", "123456", false), "Read_Agreenmnet_First"},
      {CodeRegistrationFault("a@b.c", "x", "123456", true), "Enter_Correct_VarifyCode"},
      {RecoveryFault("ab一", "a@b.c"), "Account_Cannot_Chinese"}};
  // The difference of the two addresses is the row's index, which names the failing case.
  for (const auto& each : cases) EXPECT_EQ(each.first, each.second) << "case " << &each - cases;
}

TEST(AgreementText, IsPagedAndChunked) {
  // The function passed in says whether a page fits. "one two " has 8 bytes and fits into 9, so
  // the cut comes after that space.
  EXPECT_THAT(SplitText("one two three", [](std::string_view page) { return page.size() <= 9; }),
              testing::ElementsAre("one two ", "three"));
  // Even when nothing fits, a page takes one whole character. This keeps the split moving forward
  // and never cuts inside a multi-byte character.
  EXPECT_THAT(SplitText("一二", [](std::string_view) { return false; }), testing::ElementsAre("一", "二"));
  std::string lines;
  for (int i = 0; i < 6; ++i) lines += std::string(50, 'x') + "\n\n";
  // Each line has 50 letters and two line breaks, of which one remains: four lines give 4 * 51 =
  // 204, the other two 102.
  EXPECT_THAT(TextChunks(lines), testing::ElementsAre(testing::SizeIs(204), testing::SizeIs(102)));
}

TEST(Announcements, AreSortedAndBrokenOnesSkipped) {
  std::vector<std::string> shown;
  // The third field sorts, higher first, so b and c with 5 come before a with 1. The fifth is the
  // texture and counts as 0 when absent. One entry has too few fields and one a ? for a number, so
  // both are dropped. A written \n becomes a line break.
  for (const auto& notice : ReadNotices("a&x&1&0|b&y\\nz&5&1&7&more|short&x&2|bad&x&?&0|c&x&5&2|")) {
    shown.push_back(notice->title + notice->info + std::to_string(notice->textureID));
  }
  EXPECT_THAT(shown, testing::ElementsAre("by\nz7", "cx0", "ax0"));
}

}  // namespace
}  // namespace game::login
