/*
 * Keeps the letters of a login in a keyed list that stays absent until the server's first full
 * answer. Changes to the list are sorted and published as the whole list, while reading one letter
 * or taking its contents only patches that letter's status and publishes the answer. Opening the
 * mail function asks for the list: one that is held is published at once, otherwise a request goes
 * out and its answer does the publishing.
 */
#include "data/mail/mail_data_center.h"

#include <optional>

#include "core/lifetime.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data_types/CHECK_ANNEX.h"
#include "data_types/CHECK_MAIL.h"
#include "data_types/GET_MAIL_LIST.h"
#include "data_types/UPDATE_MAIL_LIST.h"
#include "enums/functions.h"
#include "protocol/answers.h"
#include "shell/toast.h"

namespace game {
namespace {

using Mailbox = Mirror<MailData, &MailData::Key>;
PerLogin<std::optional<Mailbox>> mailbox;

// Callers make sure that there is a mailbox, as it is dereferenced unchecked. Sorting comes first
// because the payload is the list itself, not a copy.
void PublishMails(DataType type) {
  (*mailbox)->SortBy(&MailData::Order);
  Publish(type, {(*mailbox)->Share()});
}

// Doesn't sort, so a letter that has just been read keeps its place until the list is next
// published. An unknown key changes nothing.
void SetMailStatus(int64_t key, int32_t status) {
  if (*mailbox) (*mailbox)->Patch(key, [=](MailData& mail) { mail.email->status = status; });
}

// The things themselves are shown as rewards.
void GC_Receive_All_Annex(const Shared<GC_Receive_All_Annex_Msg>&) { MailDataCenter::ReceiveAllOver(); }

const AnswerHandlers kMailHandlers{MailDataCenter::ReceiveMailList, MailDataCenter::UpdateMailList,
                                   MailDataCenter::ReadEmail, MailDataCenter::ReceiveAnnex,
                                   GC_Receive_All_Annex};

const Registered<TopicFunction> kMailFunction{
    {.id = EmFunctionID::Email, .opened = [] { MailDataCenter::RequestMailList(true); }}};

}  // namespace

// False sorts before true, and the negated time puts late before early: unread letters from 100
// and 200 and a read one from 300 come out as 200, 100, 300.
std::pair<bool, int64_t> MailData::Order() const {
  return {email->status != MailDataCenter::NON_READ, -email->createtime};
}

Shared<MailList> MailDataCenter::Mails() { return *mailbox ? (*mailbox)->Share() : nullptr; }

void MailDataCenter::RequestMailList(bool showLoadingFlower) {
  if (*mailbox) return PublishMails(EmDataType::GET_MAIL_LIST);
  EmailCGMessage::CG_Get_EmailList(showLoadingFlower);
}

void MailDataCenter::ReceiveMailList(const Shared<GC_Get_Email_List_Msg>& msg) {
  // Starts a new list, so whoever still holds an earlier payload keeps the old letters.
  Mailbox& mails = mailbox->emplace();
  for (const auto& email : ItemsOf(msg->getEmailList)) mails.Append(MakeShared<MailData>(email));
  PublishMails(EmDataType::GET_MAIL_LIST);
}

void MailDataCenter::UpdateMailList(const Shared<GC_UpDate_Email_List_Msg>& msg) {
  if (!*mailbox) return;  // the full list, which whoever shows the mails asks for, holds these too
  Mailbox& mails = **mailbox;
  for (const auto& email : ItemsOf(msg->updateEmailList)) {
    if (email->statusType == DELETE) mails.Remove(email->key, Match::First);
    if (email->statusType == ADD) mails.Append(MakeShared<MailData>(email));
  }
  PublishMails(EmDataType::UPDATE_MAIL_LIST);
}

void MailDataCenter::ReadEmail(const Shared<GC_Read_Email_Msg>& msg) {
  SetMailStatus(msg->key, READED);
  Publish(EmDataType::CHECK_MAIL, {msg});
}

void MailDataCenter::ReceiveAnnex(const Shared<GC_Receive_Annex_Msg>& msg) {
  // The status changes even if the answer brings no rewards; then a toast takes the place of the
  // publication.
  SetMailStatus(msg->key, USED_REWARD);
  if (ItemsOf(msg->rewardDataList).empty()) return Toast("maiEmptyPrompt");
  Publish(EmDataType::CHECK_ANNEX, {msg});
}

// What was in the letters has left them, whether or not their list comes anew.
void MailDataCenter::ReceiveAllOver() {
  if (*mailbox) {
    for (const auto& mail : **mailbox) {
      // A letter without rewards keeps its status, so an unread one stays unread.
      if (!ItemsOf(mail->email->rewardDataList).empty()) mail->email->status = USED_REWARD;
    }
    PublishMails(EmDataType::UPDATE_MAIL_LIST);
  }
  // Sent directly, since RequestMailList() would only publish the list that is already held.
  EmailCGMessage::CG_Get_EmailList(true);
}

}  // namespace game
