/*
 * Feeds server answers to the mail and task stores through Receive and checks the order of their
 * lists, how later changes are merged and when the mail list is requested. Keys joins the mail
 * keys into one string, so an expected order reads like "4213" as long as the keys have one digit.
 * The task test runs on the same fixture under another suite name.
 */
#include <gmock/gmock.h>

#include "data/mail/mail_data_center.h"
#include "data/tasks/task_data_center.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

struct MailTest : testing::Test, Stores {
  // The key also serves as the creation time, so a higher key is a newer mail.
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
  // Key 5 is added twice and deleted once, which leaves one copy, and the unknown change 9 keeps 6
  // out. This change also sorts again, so 4, read by now, drops behind the unread 2.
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
  Receive<GC_Receive_All_Annex_Msg>([](auto&) {});
  EXPECT_THAT(requests.Take(), testing::IsEmpty());
  // The answer to collecting all only raises a notice; the first of the two requests goes out once
  // that is confirmed.
  messages.notices.back().ok();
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

using TaskListTest = MailTest;

TEST_F(TaskListTest, ClaimableComeFirstAndOfARepeatedTaskTheLastCounts) {
  LoadTables({{"TaskTemplateVO", "taskID,priority\n1,5\n2,1\n3,5\n4,5\n"}});
  Receive<GC_Task_AllTaskList_Msg>([](auto& answer) {
    // The values are id, state, count and maximum. Task 2 leads by its later state 3, although its
    // priority differs. Tasks 4, 3 and 1 share a priority and follow by progress, with 0 of 0
    // ahead of 3 of 4 and 1 of 4. Task 99 has no row and is dropped.
    const std::tuple<int, int, int, int> tasks[] = {{1, 2, 1, 4}, {2, 2, 0, 1}, {2, 3, 0, 1},
                                                    {3, 2, 3, 4}, {4, 2, 0, 0}, {99, 3, 1, 1}};
    for (const auto& values : tasks) {
      auto& task = *answer.taskInfos_DatasList->emplace_back(MakeShared<TaskInfoData>());
      std::tie(task.taskId, task.taskState, task.count, task.maxCount) = values;
    }
  });
  std::vector<int32_t> ids;
  for (const auto& line : TaskDataCenter::GetAllTaskList()) ids.push_back(line->serverData->taskId);
  EXPECT_THAT(ids, testing::ElementsAre(2, 4, 3, 1));
  EXPECT_EQ(TaskDataCenter::GetOneStateList(ETaskState::RECEIVE).size(), 3u);
  EXPECT_FALSE(context.data.HasReceived(EmDataType::PLAYER_ALL_TASK));
}

}  // namespace
}  // namespace game
