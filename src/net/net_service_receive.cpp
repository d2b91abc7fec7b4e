#include <algorithm>

#include "net/compression.h"
#include "net/net_log.h"
#include "net/net_service.h"

namespace game {
namespace {

struct Message {
  int16_t id;
  ByteView payload;
};

Message ReadMessage(WireReader& reader) {
  constexpr int32_t kHeader = sizeof(int32_t) + sizeof(int16_t);  // counted in the length
  const auto length = reader.Read<int32_t>();
  const auto id = reader.Read<int16_t>();
  if (length < 0) throw GameError(Join("message ", id, " of ", length, " bytes"));
  return {id, reader.ReadBytes(static_cast<size_t>(std::max(length - kHeader, 0)))};
}

std::string Hex(ByteView bytes) {
  constexpr size_t kShown = 64;
  constexpr char kDigits[] = "0123456789ABCDEF";
  std::string text;
  for (const uint8_t byte : bytes.first(std::min(bytes.size(), kShown))) {
    if (!text.empty()) text += '-';
    text += kDigits[byte >> 4];
    text += kDigits[byte & 15];
  }
  return bytes.size() > kShown ? text + "..." : text;
}

}  // namespace

void NetService::OnRequestFinished(const HttpReply& reply) {
  if (reply.Ok()) {
    ReceiveMsgFromServer(AsBytes(reply.body));
  } else if (reply.error == HttpError::Status) {
    LogNet(NetLog::Detail, "HTTP ", reply.status);
  }
}

// What cannot be read costs one line; its requests stay in flight and are sent again.
void NetService::ReceiveMsgFromServer(ByteView body) {
  if (body.empty()) return LogNet(NetLog::Error, "an empty reply");
  Bytes data(body.begin(), body.end());
  try {
    if (NET_MESSAGE_ENCODE) data = transform_.Decode(data);
    if (NET_MESSAGE_COMPRESS) {
      LogNet(NetLog::Detail, "unpacking, in bytes: ", data.size());
      data = Uncompress(data);
    }
  } catch (const GameError& error) {
    return LogNet(NetLog::Error, "a reply of ", data.size(), " bytes cannot be unpacked: ", Hex(data), " ",
                  error.what());
  }
  ReadBlocks(data);
}

// A block is taken whole, and only then retires its request: of a cut one the server keeps the answers.
void NetService::ReadBlocks(ByteView data) {
  WireReader reader(data);
  while (reader.Left() >= sizeof(int16_t)) {
    const auto serial = reader.Read<int16_t>();
    const auto found = std::ranges::find(waitForCallbackList_, serial, &Request::serialID);
    if (found == waitForCallbackList_.end()) {
      return LogNet(NetLog::Warning, "<<== an answer to request ", serial,
                    ", which nobody waits for, in a reply of ", data.size(), " bytes");
    }
    AnswerBlock block;
    try {
      block.count = reader.Read<uint8_t>();
      const size_t start = reader.Position();
      for (int i = 0; i < block.count; ++i) ReadMessage(reader);
      const ByteView messages = data.subspan(start, reader.Position() - start);
      block.messages.assign(messages.begin(), messages.end());
    } catch (const GameError& error) {
      return LogNet(NetLog::Error, "the answer to request ", serial, " is broken, in a reply of ",
                    data.size(), " bytes: ", error.what());
    }
    block.request = std::move(*found);
    waitForCallbackList_.erase(found);
    // The server repeats what it said to the first posting, so its time may be old.
    if (block.request.messageID == kTimeRequest && block.request.sendTimes > 1) askTimeAt_ = 0;
    const ReplyTime time = {serial, block.request.messageID, block.request.sendTimes,
                            ports_.now() - block.request.sendRealtime};
    receivedMsgList_.push_back(std::move(block));
    LogNet(NetLog::Detail, "<<== the answer to request ", serial, " after ", time.seconds,
           " s, in a reply of ", data.size(), " bytes");
    if (ports_.answered) ports_.answered(time);  // it may send something, too
  }
}

// An answer may log the player out: then the rest belongs to nobody.
void NetService::AnalysisAllMsgs() {
  const std::weak_ptr login = login_;
  while (!login.expired() && !receivedMsgList_.empty()) {
    AnswerBlock block = std::move(receivedMsgList_.front());
    receivedMsgList_.pop_front();
    block_end_ = {RequestEnd::Done};
    AnalysisMsg(block);
    // An open transaction's answer is still to come, unless the server refused it here and now.
    const Sender& sender = block.request.sender;
    const bool open = sender && std::ranges::count(asyncMarkList_, sender, &AsyncMsgMark::sender) > 0;
    RequestEnd end = std::exchange(block_end_, {RequestEnd::Done});
    if (!open || end != RequestEnd::Done) End(sender, std::move(end));
  }
}

void NetService::AnalysisMsg(const AnswerBlock& block) {
  const std::weak_ptr login = login_;
  WireReader reader(block.messages);
  bool answered = false;
  for (int i = 0; i < block.count && !login.expired(); ++i) {
    const Message message = ReadMessage(reader);
    const AnswerReceiver* receiver = receivers_.Find(message.id);
    if (!receiver) {
      LogNet(NetLog::Error, "request ", block.request.serialID, ": nothing receives its answer ", message.id);
      continue;
    }
    // After an answer of the request's own, the general refusal is about something else.
    constexpr int kGeneralRefusal = 13403;
    const bool is_listed = receivers_.Expects(block.request.messageID, message.id);
    answer_is_own_ = is_listed || (message.id == kGeneralRefusal && !answered);
    answered |= is_listed;
    try {
      WireReader payload(message.payload);
      (*receiver)(payload);
      LogNet(NetLog::Info, "request ", block.request.serialID, ": received answer ", message.id);
    } catch (const UnreadableAnswer&) {
      LogCurrentException(Join("answer ", message.id));
      if (block_end_ == RequestEnd::Done) block_end_.how = RequestEnd::Unreadable;
    } catch (...) {
      LogCurrentException(Join("answer ", message.id));
    }
    answer_ = nullptr;
  }
}

void NetService::ReceiveFeedback(int32_t feedback) {
  if (answer_is_own_) NoteAnswer(block_end_, feedback);
}

void NetService::RemoveRequestBeanFromList(const std::vector<int16_t>& serials) {
  std::erase_if(requestBeanLst_, [&](int16_t serial) { return std::ranges::count(serials, serial) > 0; });
}

}  // namespace game
