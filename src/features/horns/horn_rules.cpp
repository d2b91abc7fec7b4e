/*
 * Decides when a broadcast is due, keeps the waiting ones in order, and builds their text. For the
 * text, the parameters are turned into arguments in which a marked number stands for each badge.
 * The format then puts them where the language wants them, and WithGaps replaces the marks by
 * spaces and notes the middle of each gap.
 */
#include "features/horns/horn_rules.h"

#include <algorithm>
#include <cmath>

#include "core/split.h"
#include "data/mirror.h"
#include "engine/text.h"
#include "engine/ui/markup.h"
#include "shell/texts.h"
#include "widgets/players/diamond_marks.h"

namespace game::horns {
namespace {

constexpr int64_t kUsualInterval = 5000;
constexpr size_t kVipGap = 10, kBlueGap = 4;
constexpr char kBadgeMark = '\x01';  // around a badge's number, while the text is formatted

using Badges = std::vector<HornText::Badge>;

// Players choose names and words: they are never markup.
std::string Literal(std::string_view text) {
  std::string line(text);
  // Control characters become spaces, since a kBadgeMark inside a name would upset the alternation
  // on which WithGaps relies. The unsigned type keeps bytes above 127 from counting as negative.
  std::replace_if(
      line.begin(), line.end(), [](unsigned char letter) { return letter < ' '; }, ' ');
  return EscapeMarkup(line);
}

// The number is the badge's index in the list, so a badge is still found if the format reorders
// the arguments.
std::string PlaceOf(HornText::Badge badge, Badges& badges) {
  badges.push_back(badge);
  return Join(kBadgeMark, badges.size() - 1, kBadgeMark);
}

// "{state,level}}name"
std::string NameWithDiamonds(std::string_view name, Badges& badges) {
  // In "{1,3}}Ann" open is 0, close 4 and end 5, which gives state 1, level 3 and the name "Ann".
  // If a brace or a number is missing, the whole string is taken as the name.
  const size_t open = name.find('{'), close = name.find('}');
  const size_t end = open < close && close != name.npos ? name.find('}', close + 1) : name.npos;
  if (end == name.npos) return Literal(name);
  const auto numbers = Split(name.substr(open + 1, close - open - 1), ',', EmptyPieces::Kept);
  if (numbers.size() < 2) return Literal(name);
  const auto state = ParseNumber<int32_t>(numbers[0]), level = ParseNumber<int32_t>(numbers[1]);
  if (!state || !level) return Literal(name);
  using Marks = UIBlueDiamondCtrl;
  std::string places;
  for (const int32_t image : {Marks::GetBlueYearVipImgID(*state), Marks::GetBlueVipImgID(*level, *state)}) {
    if (*level > 0 && image > 0) places += PlaceOf({.imageID = image}, badges);
  }
  return places + Literal(name.substr(end + 1));
}

// Plain text, "$key", or "name<VIP level>".
std::string ArgumentOf(std::string_view param, Badges& badges) {
  const size_t open = param.find('<'), close = param.find('>');
  constexpr size_t kMostDigits = 2;
  // "Ann<5>" is a name with level 5, while "Ann<100>" has too many digits and stays plain text.
  const bool marked = close != param.npos && open < close && close - open - 1 <= kMostDigits;
  const auto level = marked ? ParseNumber<int32_t>(param.substr(open + 1, close - open - 1)) : std::nullopt;
  if (level) {
    const std::string name = NameWithDiamonds(param.substr(0, open), badges);
    // Level 0 removes the brackets but adds no badge.
    return *level < 1 ? name : name + PlaceOf({.viplv = *level}, badges);
  }
  if (!param.starts_with('$')) return Literal(param);
  return HasText(param.substr(1)) ? TextOf(param.substr(1)) : Literal(param.substr(1));
}

HornText WithGaps(std::string_view marked, const Badges& badges) {
  HornText line;
  bool is_number = true;
  for (const std::string_view piece : Split(marked, kBadgeMark, EmptyPieces::Kept)) {
    // Flipped before use, so the first piece is text and the next a number. Empty pieces must be
    // kept for this, or a badge at the very start would be read as text.
    is_number = !is_number;
    if (!is_number) {
      line.text += piece;
      continue;
    }
    auto& badge = line.badges.emplace_back(badges.at(ParseNumber<size_t>(piece).value_or(0)));
    const size_t gap = badge.imageID > 0 ? kBlueGap : kVipGap;
    // Computed before the spaces are added: after 6 characters, a VIP badge sits at 11 and a blue
    // one at 8.
    badge.character = static_cast<int>(LengthOf(line.text) + gap / 2);
    line.text.append(gap, ' ');
  }
  return line;
}

}  // namespace

HornCarrier::HornCarrier(Shared<Broadcast> broadCast, Lasts lasts, double now)
    : broadCast_(std::move(broadCast)),
      lasts_(lasts),
      playLeftTimes_(broadCast_->count),
      began_(now),
      next_step_(now) {
  if (broadCast_->intervaltime <= 0) broadCast_->intervaltime = kUsualInterval;
}

bool HornCarrier::ShowBroadCast(double now, bool busy) {
  if (ended_ || now < next_step_) return false;
  // The turn moves on even when the player is busy, so that showing is put off by a full interval,
  // but the count stays as it was.
  next_step_ = now + static_cast<double>(broadCast_->intervaltime) / 1000;
  if (busy) return false;
  if (lasts_ == Lasts::Count) {
    // With a count of 3 the third showing sets ended_ and is still shown. A count of 0 also gives
    // one showing.
    ended_ = playLeftTimes_-- <= 1;
    return true;
  }
  const int64_t window = broadCast_->invalidtime - broadCast_->createtime;  // 0 has no end
  // Time is compared in whole seconds. A window of 10000 ms ends at the first due call from 10 s
  // on, and unlike the last counted showing, that call shows nothing.
  ended_ = window != 0 && std::floor(now - began_) * 1000 >= static_cast<double>(window);
  return !ended_;
}

void HornQueue::Add(Shared<Broadcast> notice) {
  const auto is_higher = [](const auto& a, const auto& b) { return a->priority > b->priority; };
  // upper_bound puts a newcomer behind those of equal priority, so they run in order of arrival.
  waitingLst_.insert(std::upper_bound(waitingLst_.begin(), waitingLst_.end(), notice, is_higher), notice);
  // Priorities 5, 5, 1, 1, 1 and a new 5 make six, and the first 1 goes. A newcomer that alone has
  // the lowest priority is dropped itself.
  if (waitingLst_.size() > MESSAGE_POOL_MAX_COUNT)
    waitingLst_.erase(
        std::lower_bound(waitingLst_.begin(), waitingLst_.end(), waitingLst_.back(), is_higher));
}

Shared<Broadcast> HornQueue::Take() {
  if (Empty()) return nullptr;
  const Shared<Broadcast> first = waitingLst_.front();
  waitingLst_.erase(waitingLst_.begin());
  return first;
}

HornText TextOfBroadcast(const Broadcast& info) {
  const std::string format = Localization::Get(info.triggerid);
  Badges badges;
  std::vector<std::string> arguments;
  for (const auto& param : ItemsOf(info.paramList)) arguments.push_back(ArgumentOf(param->param, badges));
  // Without arguments the text is not formatted, so braces in it stay as they are.
  if (arguments.empty()) return {format, {}};
  const auto text = TryFormat(format, std::vector<FormatArg>(arguments.begin(), arguments.end()));
  // The text takes another number of parameters than the server has sent.
  if (!text) LogError("小喇叭的客户端与服务器参数个数对不上,", info.triggerid, " Error:", format);
  // If formatting fails, the line is empty and has no badges.
  return WithGaps(text.value_or(""), badges);
}

}  // namespace game::horns
