/*
 * Keeps the chat lines of each channel and sends club adverts and shared gear. Lines come in two
 * ways: WorldOutContent spreads a server answer over the channels, and messages of the
 * cross-alliance room pass through LineOfRoom, which reads the sender out of their attributes.
 * Both end as WorldOutEx, numbered from a counter in the login's state, and SetTranslation later
 * finds a line by that number. Lists run from oldest to newest, and appending drops lines from the
 * front beyond the channel's cap. Screens learn of changes through the published data types.
 */
#include "data/chat/chat_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/chat/rtm_tool.h"
#include "data/club/club_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/profiles/other_player_data_center.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "data_types/UseHornContent.h"
#include "data_types/UseHornContentTranslated.h"
#include "engine/base/log.h"
#include "engine/text.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/red_points.h"
#include "enums/tasks.h"
#include "protocol/answers.h"
#include "protocol/role.h"
#include "shell/game_state.h"
#include "tables/rows/base.h"

namespace game {
namespace {

using ChatState = ChatDataCenter::Data;
PerLogin<ChatState> chat_state;

constexpr int32_t kMaxLineNumber = 10'001;
// Indexed by the value of EmTalkMsgType, so the order here must follow that enum. WorldOutContent
// walks the same indices up to kChannels.
constexpr ChatLines ChatState::*kChannelLists[ChatDataCenter::kChannels] = {
    &ChatState::worldChatList, &ChatState::clubChatList, &ChatState::redPacketList,
    &ChatState::teamChatList,  &ChatState::clubJoinList, &ChatState::crossAllenseList};

size_t CapOf(EmTalkMsgType channel) {
  const auto& constants = ConstantsOrZero<constantTemplateVO>();
  // The lower bound of 0 matters because a negative count would turn into a huge size_t. With a
  // cap of 0, AddLines takes nothing.
  return std::max(0, channel == EmTalkMsgType::Club ? constants.clubHornCount : constants.useHornCount);
}

// Drops the oldest lines so that `growth` more fit.
void Clamp(ChatLines& list, size_t growth, size_t max) {
  // With a cap of 50 and 3 lines to come, 47 may stay, so a list of 49 loses its oldest 2.
  // Limiting `growth` to `max` keeps the unsigned subtraction from wrapping around.
  const size_t kept = max - std::min(growth, max);
  if (list.size() > kept) list.erase(list.begin(), list.end() - kept);
}

// Returns whether somebody else wrote one of them.
bool AddLines(EmTalkMsgType channel, const List<Shared<WorldOut>>& all) {
  auto lines = Where(all, [&](const auto& line) { return EmTalkMsgType{line->msgtype} == channel; });
  // Without this cut one large message could outgrow the cap, as Clamp can do no more than empty
  // the list before the lines are added.
  if (lines.size() > CapOf(channel)) lines.resize(CapOf(channel));
  if (lines.empty()) return false;
  ChatLines& list = ChatDataCenter::Lines(channel);
  Clamp(list, lines.size(), CapOf(channel));
  bool of_others = false;
  for (const auto& line : lines) {
    list.push_back(MakeShared<WorldOutEx>(line));
    of_others |= !list.back()->IsMine();
  }
  // Clamp drops from the front, so the list has to be left with its oldest lines there. A stable
  // sort keeps lines of the same time in the order in which they came.
  std::stable_sort(list.begin(), list.end(),
                   [](const auto& a, const auto& b) { return a->_data->creatTime < b->_data->creatTime; });
  return of_others;
}

// From the title until the first scene stands there.
bool IsSigningIn() {
  const auto& game = GameStateManager::Instance();
  // The second half covers the loading that follows the login state, when the game is no longer in
  // it.
  return game.IsIn(GameState::GS_LOGIN) || (game.GetPrevState() == GameState::GS_LOGIN && game.IsLoading());
}

// Writes 0 if the text isn't a number, so the target has changed even when this returns false.
template <class T>
bool ReadNumber(std::string_view text, T& into) {
  const auto number = ParseNumber<T>(text);
  into = number.value_or(0);
  return number.has_value();
}

// "model:level|model:level"
bool ReadRoomHeroes(std::string_view text, List<Shared<OtherHeroBean>>& heroes) {
  for (const std::string_view entry : Split(text, '|', EmptyPieces::Dropped)) {
    const auto parts = Split(entry, ':', EmptyPieces::Kept);
    const auto hero = heroes.emplace_back(MakeShared<OtherHeroBean>());
    if (parts.size() < 2 || !ReadNumber(parts[0], hero->heroModelId) || !ReadNumber(parts[1], hero->level))
      return false;
  }
  return true;
}

// "server,name,level,head,frame,vip,role key,power[,heroes]"
bool ReadRoomSender(std::string_view attrs, WorldOut& line, GC_Other_Role_Data_Msg& card) {
  const auto fields = Split(attrs, ',', EmptyPieces::Kept);
  int32_t server = 0;
  card.heroBeanList = MakeShared<List<Shared<OtherHeroBean>>>();
  const bool read = fields.size() >= 8 && ReadNumber(fields[0], server) && ReadNumber(fields[2], line.lv) &&
                    ReadNumber(fields[3], line.image) && ReadNumber(fields[4], line.headFrameId) &&
                    ReadNumber(fields[5], line.vip) && ReadNumber(fields[6], line.uid) &&
                    ReadNumber(fields[7], card.fight) &&
                    (fields.size() == 8 || ReadRoomHeroes(fields[8], *card.heroBeanList));
  if (!read) return false;
  card.name = line.name = fields[1];
  RoomServer(card) = RoomServer(line) = static_cast<int16_t>(server);
  card.feedback = kSuccess;
  card.type = ChatDataCenter::kRoomProfile;
  card.roleId = line.uid;
  card.image = line.image;
  card.headFrameId = line.headFrameId;
  card.level = line.lv;
  return true;
}

Shared<CommonParamBean> ShareOfKind(EmTalkParamType kind) {
  const auto share = MakeShared<CommonParamBean>();
  share->type = static_cast<int32_t>(kind);
  return share;
}

// Null for a message without a readable sender. Keeps the sender's profile.
Shared<WorldOutEx> LineOfRoom(const RTMMessage& message) {
  // Messages without attributes are skipped silently, whereas unreadable ones are logged and their
  // sender is noted.
  if (message.attrs.empty()) return nullptr;
  const auto line = MakeShared<WorldOut>();
  const auto card = MakeShared<GC_Other_Role_Data_Msg>();
  if (!ReadRoomSender(message.attrs, *line, *card)) {
    RtmTool::NoteBadSender(message.fromUid);
    LogError("这条消息有问题哦：", message.attrs);
    return nullptr;
  }
  line->msgtype = static_cast<int32_t>(EmTalkMsgType::CrossAlliance);
  line->content = message.stringMessage;
  line->creatTime = message.modifiedTime;
  line->chatParam = ShareOfKind(EmTalkParamType::ShareHero);
  OtherPlayerDataCenter::ReceiveOtherRoleFromSDK(card);
  return MakeShared<WorldOutEx>(line);
}

template <class T>
Shared<List<T>> ListOfOne(T value) {
  return MakeShared<List<T>>(std::vector<T>{std::move(value)});
}

const AnswerHandlers kChatHandlers{ChatDataCenter::WorldOutContent};

}  // namespace

WorldOutEx::WorldOutEx(Shared<WorldOut> line)
    : _data(std::move(line)),
      worldOutId(chat_state->worldOutCounter = chat_state->worldOutCounter % kMaxLineNumber + 1) {}

bool WorldOutEx::IsMine() const {
  // In the club channels `uid` is compared with the player's own UID, elsewhere with the role key,
  // which is also what ReadRoomSender puts into `uid`.
  const bool of_club = Channel() == EmTalkMsgType::Club || Channel() == EmTalkMsgType::ClubJoin;
  return _data->uid == (of_club ? MUtils::GetSelfUID() : RoleDataCenter::Info().roleKey);
}

Shared<CommonParamBean> HeroShareParam(int64_t heroKey) {
  const auto share = ShareOfKind(EmTalkParamType::ShareHero);
  share->longParamList = ListOfOne(heroKey);
  return share;
}

ChatState& ChatDataCenter::State() { return *chat_state; }

ChatLines& ChatDataCenter::Lines(EmTalkMsgType channel) {
  // A negative channel becomes a huge index in this cast, so the one comparison below catches it
  // as well.
  const auto index = static_cast<size_t>(channel);
  if (index >= std::size(kChannelLists)) throw GameError(Join("There is no chat channel ", index));
  return State().*kChannelLists[index];
}

void ChatDataCenter::WorldOutContent(const Shared<GC_WorldOut_Content_Msg>& msg) {
  chat_state->freeChatTimes = msg->freeTime;
  for (int32_t index = 0; index < kChannels; ++index) {
    const EmTalkMsgType channel{index};
    // AddLines must stand first in this condition: it does the adding for every channel, and only
    // what follows is meant for the club alone. With the operands swapped, the other channels
    // would stay empty.
    if (!AddLines(channel, ItemsOf(msg->worldOutList)) || channel != EmTalkMsgType::Club) continue;
    if (IsSigningIn()) continue;  // known lines
    chat_state->hasNewClubMsg = true;
    LightClubChatDot();
  }
  Publish(EmDataType::UseHornContent);
}

void ChatDataCenter::ReadClubMessages() {
  // Takes the flag and clears it in one step, so the dot is reset only if there was something
  // unread.
  if (std::exchange(chat_state->hasNewClubMsg, false)) SetDot(EmRedPointType::CLUBCHAT_RESET, 0);
}

void ChatDataCenter::WorldOutContentFromSDK(const RTMMessage& rtmMessage) {
  const auto line = LineOfRoom(rtmMessage);
  if (!line) return;
  chat_state->crossAllenseList.push_back(line);
  // The new line is already in the list, hence a growth of 0. Nothing is sorted here, so room
  // lines stand in the order of their arrival.
  Clamp(chat_state->crossAllenseList, 0, CapOf(EmTalkMsgType::CrossAlliance));
  Publish(EmDataType::UseHornContent);
}

void ChatDataCenter::SetRoomHistory(const std::vector<RTMMessage>& newestFirst) {
  ChatLines lines;
  // The history comes newest first, while the lists run the other way.
  for (auto message = newestFirst.rbegin(); message != newestFirst.rend(); ++message) {
    if (const auto line = LineOfRoom(*message)) lines.push_back(line);
  }
  // A history without one readable line leaves the present lines alone. Otherwise it replaces them
  // all, and the new lines have new numbers and no translations.
  if (!lines.empty()) chat_state->crossAllenseList = std::move(lines);
  Publish(EmDataType::UseHornContent);
}

void ChatDataCenter::SetTranslation(EmTalkMsgType channel, int32_t worldOutId,
                                    std::optional<std::string> text) {
  // Copied before `text` is moved into the line below. No text means that the translation is taken
  // away, which is published as an empty value.
  const Value payload = text ? Value(*text) : Value();
  const auto line =
      FirstWhere(Lines(channel), [&](const auto& one) { return one->worldOutId == worldOutId; });
  if (line) line->translated = std::move(text);
  // Published even if the line has been dropped meanwhile, so that whoever waits for the
  // translation hears of its end.
  Publish(EmDataType::UseHornContentTranslated, {payload, worldOutId, static_cast<int32_t>(channel)});
}

void ChatDataCenter::ClubAdvertisment(int64_t clubId, std::string_view content, bool waits,
                                      RequestEnded ended) {
  const auto club = ClubDataCenter::State().clubInfo;
  // Without a club nothing is sent, and `ended` isn't called either.
  if (!club) return;
  const auto share = ShareOfKind(EmTalkParamType::ClubJoin);
  share->stringParamList = ListOfOne(Join(clubId));
  SystemCGMessage::CG_Send_WorldOut(static_cast<int32_t>(EmTalkMsgType::ClubJoin),
                                    Join('[', club->clubName, ']', content), *share, waits, std::move(ended));
}

// Sends nothing for a key that isn't among the player's gear. Key 55 with the content "hi" is sent
// as "[55]hi", while the share carries the template's id and the key as numbers.
void ChatDataCenter::ShareYuhun(int64_t yuhunKey, std::string_view content) {
  const auto gear = YuHunDataCenter::GetYuHunByKey(yuhunKey);
  if (!gear) return;
  const auto share = ShareOfKind(EmTalkParamType::ShareYuhun);
  share->intParamList = ListOfOne(gear->templateData->id);
  share->longParamList = ListOfOne(yuhunKey);
  SystemCGMessage::CG_Send_WorldOut(static_cast<int32_t>(EmTalkMsgType::World),
                                    Join('[', yuhunKey, ']', content), *share);
}

// All four must hold: the function is open to the role, the activity runs, the player has a club,
// and the activity has reached its fighting stage.
bool ChatDataCenter::IsCrossAllianceChatOpen() {
  return RoleDataCenter::IsFunctionOpened(EmFunctionID::CrossAlliance) &&
         ListedActivities::IsActivityOpen(ActivityType::CrossAllianceActivity) &&
         ClubDataCenter::State().isHaveClub &&
         CrossAllianceDataCenter::GetActivityStatus() == CrossAllianceActivityStatus::FIGHTING;
}

}  // namespace game
