/*
 * Keeps the numbers and words that float over a fight, and paints them as quads from one font
 * texture. InitFont sets each sign and word once; Show adds a tip and makes room for it; Update
 * ages the tips and drops the finished ones; Draw builds each number from the prepared signs. The
 * list runs from oldest to newest, and the limits, the stacking and the choice of what to hide all
 * rest on that order. Tips that belong together share a stack number.
 */
#include "battle/view/battle_tips.h"

#include <charconv>

#include "battle/view/tip_behaviours.h"
#include "engine/draw/texture.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "shell/texts.h"

namespace game::battle {
namespace {

// The position of a sign here is also its index in signs_, so InitFont and Draw must use the same
// string.
constexpr std::string_view kTipSigns = "0123456789+-,";
constexpr float kTipFontSize = 32, kWordGap = 7, kSkillTotalSeconds = 1.5f;
// Limits for a tip of size 1; is_beside scales them by the size of the tip that needs the room.
constexpr float kPushWidth = 96, kPushTop = 36, kPushBottom = -18;
constexpr float kUnderCeiling = 18;  // clears a health bar that is held there too
constexpr float kDeepestSink = 52;
constexpr int kMaxPushes = 25;
constexpr int kMostInStack = 3;  // a crowd's columns would hide it

// What a tip is made of. A gain has a plus before its number.
enum class TipForm { Word, WordAndNumber, Gain, GainAndWord };

struct TipLook {
  Color color;
  std::string_view word;
  float size;
  TipForm form = TipForm::WordAndNumber;
};
// By battleTipsType; the words are keys of texts.
constexpr TipLook kTipLooks[kTipTypes] = {
    {kCream, "", 0.7f},                                        // Damage
    {palette::kLackOnDark, "", 0.7f},                          // Hurt
    {palette::kGainOnDark, "pveword3", 0.7f, TipForm::Word},   // Dodge
    {palette::kGold, "pveword2", 0.95f},                       // Crit
    {Color::Hex(0xA9D8FF), "pveword6", 0.7f},                  // Block
    {palette::kGainOnDark, "pveword8", 0.7f},                  // Cure
    {palette::kGold, "suanli01", 0.7f, TipForm::GainAndWord},  // Res
    {kCream, "", 1, TipForm::Gain},                            // Score
    {palette::kGold, "pveword4", 0.8f, TipForm::Word},         // CastInterrupt
    {palette::kGold, "pveword7", 1.1f},                        // SkillTotal
    {Color::Hex(0xA9D8FF), "", 0.6f},                          // Shield
    {Color::Hex(0xFFDA47), "pveword6", 0.8f},                  // BlockedCrit
    {kCream, "", 1},                                           // Grave
    {kCream, "", 0.9f, TipForm::Word},                         // DeadWord
};

const TipLook& LookOfTip(const BattleTip& tip) { return kTipLooks[static_cast<size_t>(tip.type)]; }

// These neither push others nor are pushed.
bool StandsAlone(battleTipsType type) {
  using enum battleTipsType;
  // Such a tip keeps the stack number it got in Show, so Draw treats it as a stack of one.
  return type == SkillTotal || type == Grave || type == DeadWord;
}

// Gives nothing once a tip is over, which is how Update knows what to remove. A grave has a pose
// at any age, so it stays until Hide takes it or a full list pushes it out.
std::optional<TipPose> PoseOfTip(const BattleTip& tip) {
  using enum battleTipsType;
  if (tip.type == Grave) return TipPose();
  if (tip.type == DeadWord) return TipPoseAt(BehaviorType::DeadWord, tip.age);
  if (tip.type != SkillTotal) return TipPoseAt(BehaviorType::BlowOut, tip.age);
  return tip.age < kSkillTotalSeconds ? TipPoseAt(BehaviorType::None, tip.age) : std::nullopt;
}

}  // namespace

void BattleTipsMgr::InitFont(Ref<Font> font) {
  // Without a font the signs stay blank, and Draw then paints nothing.
  if (!font) return;
  TextStyle plain;
  plain.font = font;
  plain.size = kTipFontSize;
  TextStyle outlined = plain;
  outlined.top = outlined.bottom = kInk;
  outlined.layers[0] = {.color = kInk, .offset = {0.5f, -1}, .grow = 3.2f};
  Quads painted;
  const auto set = [&](Lettering& lettering, std::string_view text) {
    lettering.outline.Set(text, outlined);
    lettering.letters.Set(text, plain);
    lettering.outline.AddQuads(painted);
  };
  // All signs and words share one font, because Draw puts them all into the quads of the texture
  // that the first sign uses.
  for (size_t i = 0; i < signs_.size(); ++i) set(signs_[i], kTipSigns.substr(i, 1));
  for (size_t i = 0; i < kTipTypes; ++i) {
    if (!kTipLooks[i].word.empty()) set(words_[i], TextOf(kTipLooks[i].word));
  }
  // The keys count from 1 but the array from 0: a tip with value 0 reads "pvedeadword1".
  for (int32_t i = 0; i < kDeadWords; ++i) set(dead_words_[i], TextOf(Join("pvedeadword", i + 1)));
}

void BattleTipsMgr::Show(battleTipsType type, Vec2 at, int64_t value) {
  const bool is_total = type == battleTipsType::SkillTotal;
  // A new total replaces the old one, so at most one is on show.
  if (is_total) std::erase_if(tips_, [&](const BattleTip& tip) { return tip.type == type; });
  // Clears an earlier grave at exactly this point, so that graves do not pile up there.
  if (type == battleTipsType::Grave) Hide(type, at);
  if (type == battleTipsType::DeadWord &&
      std::ranges::count(tips_, type, &BattleTip::type) >= std::ptrdiff_t{DEADWORD_MAX})
    return;
  // A full list gives up its oldest tip. Tips are added only here, one at a time, so the size
  // cannot jump past the limit.
  if (tips_.size() == ORIGINDMGCOUNT) tips_.erase(tips_.begin());
  // Each tip starts a stack of its own; ArrangeTipsPosition may swap that number for a
  // neighbour's. `origin` keeps the point asked for, while `y` changes as the tip is pushed.
  BattleTip tip = {type, value, at, at.y, 0, ++last_stack_};
  if (!StandsAlone(type)) ArrangeTipsPosition(tip);
  tips_.push_back(tip);
}

void BattleTipsMgr::Hide(battleTipsType type, Vec2 at) {
  // The comparison is exact, so the caller must pass the same point that it gave to Show.
  std::erase_if(tips_, [&](const BattleTip& tip) { return tip.type == type && tip.origin == at; });
}

// The new tip joins the stack of the latest one that is shown near it, and pushes that stack up, past the
// numbers over its neighbours.
void BattleTipsMgr::ArrangeTipsPosition(BattleTip& newTip) {
  // Tells whether `tip` is in the way of `other` if that stood at height y. At a size of 0.7 this
  // means less than 67.2 to either side, less than 25.2 above and less than 12.6 below.
  const auto is_beside = [](const BattleTip& tip, const BattleTip& other, float y) {
    const Vec2 offset = Vec2{tip.origin.x - other.origin.x, tip.y - y} / LookOfTip(other).size;
    return !StandsAlone(tip.type) && std::abs(offset.x) < kPushWidth && offset.y > kPushBottom &&
           offset.y < kPushTop;
  };
  const auto near = std::find_if(tips_.rbegin(), tips_.rend(),
                                 [&](const BattleTip& tip) { return is_beside(tip, newTip, newTip.y); });
  if (near == tips_.rend()) return;
  newTip.stack = near->stack;
  // Heights are counted afresh from the new tip, newest first, rather than added to the old ones.
  // With sizes of 0.7 and a new tip at 100, the latest of the stack goes to 125.2 and the one
  // before it to 150.4.
  float y = newTip.y;
  int pushes = 0;
  for (auto tip = tips_.rbegin(); tip != tips_.rend() && pushes < kMaxPushes; ++tip) {
    if (tip->stack != newTip.stack) continue;
    const auto is_in_the_way = [&](const BattleTip& other) {
      return other.stack != newTip.stack && is_beside(other, *tip, y);
    };
    // One step is taken in any case. The first three tips go on stepping while a tip of another
    // stack is in the way; older ones, which Draw hides once the new tip is in, skip that search.
    do {
      y += kPushTop * LookOfTip(*tip).size;
    } while (pushes < kMostInStack && std::ranges::any_of(tips_, is_in_the_way));
    tip->y = y;
    ++pushes;
  }
}

void BattleTipsMgr::Update(float realSeconds, float gameSeconds) {
  // A total ages with the game, so it lasts longer when the fight is slowed; the others fade at
  // the same speed for the player whatever the pace.
  for (BattleTip& tip : tips_) tip.age += tip.type == battleTipsType::SkillTotal ? gameSeconds : realSeconds;
  // This also keeps Draw's call of value() sound, as tips without a pose are gone before painting.
  std::erase_if(tips_, [](const BattleTip& tip) { return !PoseOfTip(tip); });
}

void BattleTipsMgr::Draw(StagePen& pen) const {
  const Ref<Texture> glyphs = signs_[0].letters.Lines().empty() ? nullptr : signs_[0].letters.GetTexture();
  if (!glyphs || tips_.empty()) return;
  Quads& quads = pen.QuadsOf(*glyphs, Material::Plain());
  const float ceiling = pen.Ceiling() - kUnderCeiling;
  // The total of a skill stays readable among the numbers that it adds up.
  for (const bool totals : {false, true}) {
    for (const BattleTip& tip : tips_) {
      if ((tip.type == battleTipsType::SkillTotal) != totals) continue;
      // A stack that reaches the ceiling sinks a little. Its oldest tips hide, so that the newest stay with
      // their actor.
      float top = tip.y, bottom = tip.y;
      int shown = 0;
      bool is_shown = false;
      // Finds the highest and lowest of the newest three in this stack. They must all sink by the
      // same amount, or their spacing would change.
      for (auto other = tips_.rbegin(); other != tips_.rend() && shown < kMostInStack; ++other) {
        if (other->stack != tip.stack) continue;
        ++shown;
        is_shown |= &*other == &tip;
        top = std::max(top, other->y);
        bottom = std::min(bottom, other->y);
      }
      if (!is_shown) continue;
      // With the ceiling at 500, tips from 510 to 560 sink by min(60, 10 + 52) = 60, and the top
      // one just fits. If the top is at 600, the sink stops at 62: the lowest rests at 448, and
      // the top one, at 538, is left out.
      const float sink =
          std::min(std::max(top - ceiling, 0.0f), std::max(bottom - ceiling, 0.0f) + kDeepestSink);
      // The 1 gives slack for rounding when a tip lands right on the ceiling.
      if (tip.y - sink <= ceiling + 1) Draw(quads, tip, pen, sink);
    }
  }
}

// Lines up the pieces from left to right at the font's size, centres them, then scales, turns and
// moves the finished quads as one.
void BattleTipsMgr::Draw(Quads& quads, const BattleTip& tip, const StagePen& pen, float sink) const {
  const Rect& view = pen.view;
  const TipLook& look = LookOfTip(tip);
  const TipPose pose = PoseOfTip(tip).value();
  const bool is_gain = look.form == TipForm::Gain || look.form == TipForm::GainAndWord;

  struct Piece {
    const Lettering* lettering;
    float x;
  };
  // The longest number takes 19 digits, 6 commas and a sign; with a word that makes 27 pieces, so
  // 32 are enough.
  std::array<Piece, 32> pieces;
  size_t count = 0;
  float width = 0;
  const auto append = [&](const Lettering& lettering, float gap = 0) {
    pieces[count++] = {&lettering, width += gap};
    width += lettering.letters.Size().x;
  };
  const bool is_dead_word = tip.type == battleTipsType::DeadWord;
  // For a dead word the value is an index into the texts, not a number, so it must stay within
  // that array.
  const Lettering& word =
      is_dead_word ? dead_words_[static_cast<size_t>(tip.value)] : words_[static_cast<size_t>(tip.type)];
  // The word is read before its number, but after a gain.
  const bool has_word = is_dead_word || !look.word.empty(), is_left = is_gain == word.letters.RightToLeft();
  // In a script read from left to right, a gain has its word on the right and other forms on the
  // left. Right-to-left words swap both cases.
  if (has_word && is_left) append(word);
  float gap = count > 0 && word.letters.Size().x > kTipFontSize ? kWordGap : 0;  // none after a mere sign
  // The gap is handed to the first piece after the word and reset by the exchange, so the signs of
  // a number stand close together.
  if (is_gain && tip.value > 0) append(signs_[kTipSigns.find('+')], std::exchange(gap, 0));
  // A zero is left out except in a gain: a blocked hit of 0 shows just its word.
  if (look.form != TipForm::Word && (tip.value != 0 || is_gain)) {
    char digits[21];
    const auto end = std::to_chars(digits, std::end(digits), tip.value).ptr;
    for (const char* digit = digits; digit != end; ++digit) {
      append(signs_[kTipSigns.find(*digit)], std::exchange(gap, 0));
      // `left` counts this digit too, so 1234 gets its comma after the 1, where four are left. The
      // minus is excluded because -123 would otherwise become -,123.
      if (const auto left = end - digit; left > 1 && left % 3 == 1 && *digit != '-')
        append(signs_[kTipSigns.find(',')]);
    }
  }
  if (has_word && !is_left) append(word, count > 0 ? kWordGap : 0);

  // The letters are painted at one size and scaled as quads.
  const size_t first = quads.size();
  const float top = signs_[0].letters.Size().y / 2;
  // All outlines go down before any letter, or the outline of one piece would cover the edge of
  // the piece before it.
  for (const bool outline : {true, false}) {
    for (const auto& [lettering, x] : std::span(pieces).first(count)) {
      const Matrix to = StagePose({x - width / 2, top}, {1, 1});
      if (outline) {
        // Squaring makes the outline fade ahead of its letter: at an alpha of 0.5 it is at 0.25.
        lettering->outline.AddQuads(quads, to, Color().WithAlpha(pose.alpha * pose.alpha));
      } else {
        lettering->letters.AddQuads(quads, to, look.color.WithAlpha(pose.alpha));
      }
    }
  }
  // The half width is capped at half the view, since clamp needs its lower bound not to exceed the
  // upper; a tip wider than the view is centred. The pose's scale is left out, so a tip does not
  // shift sideways as it grows.
  const float scale = look.size * pose.scale, half = std::min(width * look.size, view.width) / 2;
  const Vec2 at = {std::clamp(tip.origin.x, view.x + half, view.Right() - half),
                   tip.y - sink + pose.rise * look.size};
  const Matrix to = StagePose(at, {scale, scale}, tip.type == battleTipsType::Crit ? 6 : 0);
  // The list may already hold quads of other tips, so only the corners added since `first` are
  // moved.
  for (Vertex& vertex : std::span(quads).subspan(first)) {
    vertex.position = to.Point(vertex.position);
    vertex.on_pixel = 0;
  }
}

void StageTips::ShowTip(battleTipsType type, Vec3 point, int64_t value) {
  tips_.Show(type, table_.ToStage(point), value);
}

void StageTips::ShowDeadWord(Vec3 point) {
  // The random number travels as the tip's value, and Draw uses it to pick the text.
  ShowTip(battleTipsType::DeadWord, point, World::Current().Chance().Int(0, BattleTipsMgr::kDeadWords));
}

}  // namespace game::battle
