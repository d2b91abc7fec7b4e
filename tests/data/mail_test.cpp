/*
 * Checks the mail store against server answers: the order of the list, the merging of updates and
 * the conditions under which the list is requested again. Mails are built with the store's own
 * status and change constants, are read back through Keys as a string of one-digit keys, and
 * requests.Take shows what was sent since it was last called.
 */
#include <gmock/gmock.h>

#include "data/mail/mail_data_center.h"
#include "support/stores.h"

namespace game {
namespace {

struct MailTest : testing::Test, Stores {
  static constexpr int32_t kNoChange = 9;  // a statusType that the game doesn't know
  static Shared<Email> Mail(int64_t key, int32_t status = MailDataCenter::NON_READ,
                            int32_t change = MailDataCenter::ADD) {
    auto mail = MakeShared<Email>();
    mail->key = key;
    // With the key as creation time, a higher key means a newer mail.
    mail->createtime = key;
    mail->status = status;
    mail->statusType = change;
    return mail;
  }
  static std::string Keys() {
    std::string keys;
    for (const auto& mail : *MailDataCenter::Mails()) keys += std::to_string(mail->Key());
    return keys;
  }
};

TEST_F(MailTest, UnreadComeFirstAndReadingMovesNothingUntilTheNextChange) {
  Receive<GC_Get_Email_List_Msg>([](auto& answer) {
    answer.getEmailList =
        ListOf({Mail(1, MailDataCenter::READED), Mail(2), Mail(3, MailDataCenter::USED_REWARD), Mail(4)});
  });
  // Unread 4 and 2 come first, newest first; 3 and 1 follow in the same way, although their
  // statuses differ.
  EXPECT_EQ(Keys(), "4231");
  Receive<GC_Read_Email_Msg>([](auto& answer) { answer.key = 4; });
  EXPECT_EQ(Keys(), "4231");
  Receive<GC_UpDate_Email_List_Msg>([](auto& answer) {
    answer.updateEmailList =
        ListOf({Mail(5), Mail(5), Mail(5, MailDataCenter::NON_READ, MailDataCenter::DELETE),
                Mail(6, MailDataCenter::NON_READ, kNoChange)});
  });
  // Of two copies of 5 one delete removes one, and 6 is ignored for its unknown change. The read 4
  // now stands behind 2.
  EXPECT_EQ(Keys(), "52431");
}

TEST_F(MailTest, TheListIsAskedForAgainAfterCollectingAllAndAfterALogOut) {
  const auto gift = Mail(1);
  gift->rewardDataList = ListOf({MakeShared<RewardData>()});
  const auto list = [&] {
    Receive<GC_Get_Email_List_Msg>([&](auto& answer) { answer.getEmailList = ListOf({gift, Mail(2)}); });
  };
  list();
  MailDataCenter::RequestMailList(true);
  EXPECT_THAT(requests.Take(), testing::IsEmpty());
  Receive<GC_Receive_All_Annex_Msg>([](auto&) {});
  // The gift has the lower key and so is the older mail, which puts it at the back.
  EXPECT_EQ(MailDataCenter::Mails()->back()->email->status, MailDataCenter::USED_REWARD);
  list();
  LogOut();
  MailDataCenter::RequestMailList(true);
  EXPECT_THAT(requests.Take(), testing::ElementsAre("CG_Get_EmailList", "CG_Get_EmailList"));
}

TEST_F(MailTest, ANewMailDoesNotStandForTheListThatHasYetToCome) {
  // An update fills the store before the list was received. If that counted as the list, the older
  // mails would not be requested.
  Receive<GC_UpDate_Email_List_Msg>([](auto& answer) { answer.updateEmailList = ListOf({Mail(5)}); });
  MailDataCenter::RequestMailList(true);
  EXPECT_THAT(requests.Take(), testing::ElementsAre("CG_Get_EmailList"));
}

}  // namespace
}  // namespace game
