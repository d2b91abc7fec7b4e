#include <gmock/gmock.h>

#include "data/mail/mail_data_center.h"
#include "support/stores.h"

namespace game {
namespace {

struct MailTest : testing::Test, Stores {
  static Shared<Email> Mail(int64_t key, int32_t status, int32_t change = MailDataCenter::ADD) {
    auto mail = MakeShared<Email>();
    std::tie(mail->key, mail->createtime, mail->status, mail->statusType) =
        std::tuple(key, key, status, change);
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
    answer.getEmailList = ListOf({Mail(1, 2), Mail(2, 1), Mail(3, 3), Mail(4, 1)});
  });
  EXPECT_EQ(Keys(), "4213");
  Receive<GC_Read_Email_Msg>([](auto& answer) { answer.key = 4; });
  EXPECT_EQ(Keys(), "4213");
  Receive<GC_UpDate_Email_List_Msg>([](auto& answer) {
    answer.updateEmailList =
        ListOf({Mail(5, 1), Mail(5, 1), Mail(5, 1, MailDataCenter::DELETE), Mail(6, 1, 9)});
  });
  EXPECT_EQ(Keys(), "52413");
}

TEST_F(MailTest, TheListIsAskedForAgainAfterCollectingAllAndAfterALogOut) {
  const auto list = [this] { Receive<GC_Get_Email_List_Msg>([](auto&) {}); };
  list();
  MailDataCenter::CheckMailList(true);
  EXPECT_THAT(requests.Take(), testing::IsEmpty());
  Receive<GC_Receive_All_Annex_Msg>([](auto&) {});
  list();
  LogOut();
  MailDataCenter::CheckMailList(true);
  EXPECT_THAT(requests.Take(), testing::ElementsAre("CG_Get_EmailList", "CG_Get_EmailList"));
}

TEST_F(MailTest, ANewMailDoesNotStandForTheListThatHasYetToCome) {
  Receive<GC_UpDate_Email_List_Msg>([](auto& answer) { answer.updateEmailList = ListOf({Mail(5, 1)}); });
  MailDataCenter::CheckMailList(true);
  EXPECT_THAT(requests.Take(), testing::ElementsAre("CG_Get_EmailList"));
}

}  // namespace
}  // namespace game
