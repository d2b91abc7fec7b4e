#include "engine/ui/button.h"

#include "engine/scene/node.h"
#include "engine/ui/sprite.h"

namespace game {
namespace {

const ComponentClass<UIButton> kButton("UIButton");
const ComponentClass<UIButtonCustomMessage> kMessage("UIButtonCustomMessage");

// "ui/button_red" -> "ui/button_off"
std::string OffName(const std::string& name) { return name.substr(0, name.rfind('_')) + "_off"; }

}  // namespace

void UIButton::OnWake() {
  MakeTouchable(node());
  Dress();
}

void UIButton::OnDisable() {
  pressed_ = false;
  Dress();
}

void UIButton::SetWaiting(bool waiting) {
  waiting_ = waiting;
  Dress();
}

void UIButton::OnPress(bool pressed) {
  pressed_ = pressed && Enabled();
  Dress();
}

void UIButton::OnDragOver(Node& dragged) {
  if (&dragged == &node()) OnPress(true);
}

void UIButton::OnDragOut(Node& dragged) {
  if (&dragged == &node()) OnPress(false);
}

void UIButton::OnClick() {
  if (waiting_) return;
  (Enabled() ? onClick : onRefuse).Run({Value(&node())});
}

void UIButton::Dress() {
  const Ref<UIWidget> widget = node().GetComponent<UIWidget>();
  if (!widget) return;
  const bool down = pressed_ || waiting_;
  bool has_picture = false;
  if (const Ref<UISprite> sprite = widget.As<UISprite>()) {
    // A name that somebody else set is the new normal one.
    if (sprite->SpriteName() != worn_sprite_) normal_sprite_ = sprite->SpriteName();
    std::string name = normal_sprite_;
    if (!Enabled()) {
      name = disabledSprite.empty() ? OffName(name) : disabledSprite;
    } else if (down) {
      name = pressedSprite.empty() ? name + "_down" : pressedSprite;
    }
    has_picture = name != normal_sprite_ && sprite->HasSprite(name);
    worn_sprite_ = has_picture ? name : normal_sprite_;
    sprite->SetSprite(worn_sprite_);
  }
  const Vec2 way = {0, Enabled() && down ? -sinks : 0};
  widget->SetSunk(has_picture ? Vec2() : way, way);
  if (const Ref<UIBasicSprite> picture = widget.As<UIBasicSprite>()) {
    const bool gray = !Enabled() && !has_picture;
    if (gray && !gray_) defaultColor = picture->GetColor();
    if (gray != gray_) gray ? picture->SetGray(true) : picture->SetColor(defaultColor);
    gray_ = gray;
  }
}

void UIButtonCustomMessage::Send(Trigger event) {
  if (event != trigger || isInterceptEvent || functionName.empty() || !Running()) return;
  if (!target) target = &node();
  target->Send(functionName, {Value(parameter)});
}

}  // namespace game
