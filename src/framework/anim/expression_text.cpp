/*
 * Cuts a text into words and codes and lays them out with widgets kept from earlier texts. SetText
 * stops the old reveal, hides the widgets, fills them piece by piece and starts RevealNext. That
 * fades in one hidden sprite and is called again by the end of the fade, until the queue is empty;
 * PlayToEnd breaks this chain.
 */
#include "framework/anim/expression_text.h"

#include <algorithm>
#include <charconv>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "framework/anim/anim_center.h"

namespace game {
namespace {

constexpr int kExpressions = 50;  // {0} to {49}
constexpr float kRevealTime = 0.1f;
constexpr float kBackMargin = 36;

bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Needs a brace at both ends. Comparing with the number written anew rejects leading zeros, as in
// {07}, and numbers too large for an int, which leave 0 behind.
bool IsKnown(const std::string& code) {
  int number = 0;
  std::from_chars(code.data() + 1, code.data() + code.size() - 1, number);
  return number < kExpressions && code == "{" + std::to_string(number) + "}";
}

// The widget used next: one of the last text, a copy of the template, or a plain one.
template <class T>
T& Next(std::vector<Ref<T>>& pool, size_t& used, const Ref<T>& prototype, Node& parent) {
  // Widgets below `used` belong to the present text. When all are taken the pool grows by one,
  // which later texts find again.
  if (used == pool.size()) {
    Node& node = prototype ? prototype->node().Clone(&parent) : parent.world().NewNode("text", &parent);
    node.SetPosition({});
    const auto widget = node.GetComponent<T>();
    pool.push_back(widget ? widget : Ref<T>(&node.AddComponent<T>()));
  }
  T& widget = *pool[used++];
  widget.node().SetActive(true);
  return widget;
}

}  // namespace

static const ComponentClass<ExpressionAndTextCtrl> kExpressionTextClass;

// "Hi {3}!" gives "Hi ", "{3}" and "!". Whether a code has a sprite is not decided here.
std::vector<LabelType> ParseSymbol(std::string_view text) {
  std::vector<LabelType> pieces;
  size_t begun = 0;
  for (size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
    const size_t close = static_cast<size_t>(
        std::find_if_not(text.begin() + static_cast<ptrdiff_t>(open) + 1, text.end(), IsDigit) -
        text.begin());
    // No digits or no closing brace: the brace stays part of the words, and the search goes on
    // right behind it. So "{{5}" gives "{" and "{5}".
    if (close == open + 1 || close == text.size() || text[close] != '}') continue;
    if (open > begun) pieces.push_back({std::string(text.substr(begun, open - begun)), TextType::Character});
    begun = close + 1;
    pieces.push_back({std::string(text.substr(open, begun - open)), TextType::Expression});
  }
  if (begun < text.size()) pieces.push_back({std::string(text.substr(begun)), TextType::Character});
  return pieces;
}

void ExpressionAndTextCtrl::SetText(std::string_view tempContent) {
  // Comes first, or the callback of the old fade would go on with the queue of the new text.
  UIAnimCenter::StopAnim(Id());
  for (const auto& label : labels_) label->node().SetActive(false);
  for (const auto& sprite : sprites_) sprite->node().SetActive(false);
  labels_used_ = sprites_used_ = 0;
  hidden_.clear();
  next_ = {};
  if (back) back->SetHeight(static_cast<float>(backHeight));
  for (const LabelType& piece : ParseSymbol(tempContent)) {
    // A code without a sprite, such as {50}, is written out as words.
    if (piece.textType == TextType::Expression && IsKnown(piece.labelText)) {
      CreateExpression(piece.labelText);
    } else {
      CreateCharacter(piece.labelText);
    }
  }
  RevealNext();
}

void ExpressionAndTextCtrl::CreateCharacter(const std::string& value) {
  const bool is_new = labels_used_ == labels_.size();
  UILabel& label = Next(labels_, labels_used_, labelTemplate, node());
  // The style is set once per label; one that is used again keeps it.
  if (is_new) {
    label.SetFontSize(fontSize);
    label.SetColor(fontColor);
    label.SetEffect(isHaveEffect ? UILabel::Effect::Outline : UILabel::Effect::None);
    label.SetEffectColor(effectColor);
  }
  label.SetText(value);
  if (back) back->SetSize(label.Size() + Vec2{kBackMargin, static_cast<float>(backHeight)});
}

void ExpressionAndTextCtrl::CreateExpression(const std::string& value) {
  UISprite& sprite = Next(sprites_, sprites_used_, spriteTemplate, node());
  const auto size = static_cast<float>(spriteSize);
  const std::string_view sample = spriteTemplate ? std::string_view(spriteTemplate->SpriteName()) : "";
  // The folder is what precedes the last slash. Without a slash rfind gives npos, and npos + 1 is
  // 0, so the prefix is empty.
  sprite.SetSprite(Join(sample.substr(0, sample.rfind('/') + 1), value));  // beside the template's own
  sprite.SetSize({size, size});
  // With a width of 100 and sprites of 40, two fit: the third would reach 120 and begins a new
  // line, `cellHeight` lower.
  if (next_.x + size > static_cast<float>(MaxLineWidth)) {
    next_ = {0, next_.y - static_cast<float>(cellHeight)};
    if (back) back->SetHeight(back->Height() + static_cast<float>(backHeight));
  }
  if (back && labels_used_ == 0 && next_ == Vec2()) {  // no words give it a size
    back->SetSize({size + kBackMargin, size + static_cast<float>(backHeight)});
  }
  sprite.node().SetPosition(Vec3(next_));
  next_.x += size;
  if (!isHaveTypeWriter) return;
  sprite.node().SetActive(false);
  hidden_.push_back(&sprite);
}

void ExpressionAndTextCtrl::RevealNext() {
  if (hidden_.empty()) return;
  const auto sprite = hidden_.front();
  // Leaves the queue before its fade starts, so the queue holds only the sprites whose turn has
  // not come.
  hidden_.pop_front();
  UIAnimCenter::StartAnim(Id(), &sprite->node(), 0.0f, 1.0f, CurveMethod::Alpha_EaseIn, kRevealTime,
                          {this, &ExpressionAndTextCtrl::RevealNext});
}

bool ExpressionAndTextCtrl::PlayToEnd() {
  // Also true while the last sprite is still fading in, as it has left the queue.
  if (hidden_.empty()) return true;
  // Brings the sprite now fading to its full alpha and drops the callback that would reveal the
  // next.
  UIAnimCenter::StopAnim(Id());
  for (const auto& sprite : std::exchange(hidden_, {})) sprite->node().SetActive(true);
  return false;
}

}  // namespace game
