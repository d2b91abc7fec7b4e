#pragma once

#include <utility>

#include "protocol/email.h"

namespace game {

struct MailData : Record {
  explicit MailData(Shared<Email> email) : email(std::move(email)) {}
  int64_t Key() const { return email->key; }
  std::pair<bool, int64_t> Order() const;  // what is unread first, and of both the newest

  Shared<Email> email;
};
using MailList = List<Shared<MailData>>;

// The mailbox. The list's publications carry the list itself, those of one mail its answer.
class MailDataCenter {
 public:
  static constexpr int32_t DELETE = 0, ADD = 1;                        // statusType of an update
  static constexpr int32_t NON_READ = 1, READED = 2, USED_REWARD = 3;  // status

  static Shared<MailList> Mails();  // null until the server has sent some
  // Publishes the list, or requests it if there is none.
  static void RequestMailList(bool showLoadingFlower);

  static void ReceiveMailList(const Shared<GC_Get_Email_List_Msg>& msg);
  static void UpdateMailList(const Shared<GC_UpDate_Email_List_Msg>& msg);
  static void ReadEmail(const Shared<GC_Read_Email_Msg>& msg);
  static void ReceiveAnnex(const Shared<GC_Receive_Annex_Msg>& msg);
  static void ReceiveAllOver();
};

}  // namespace game
