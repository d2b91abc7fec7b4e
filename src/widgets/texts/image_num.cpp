/*
 * Lays out a number as a row of digit sprites, from the last digit leftwards. ShowNum first picks
 * sprites and gathers widths, since the anchor needs the whole width before a digit can be placed.
 * Sprites are kept from call to call, and those left over get an empty name.
 */
#include "widgets/texts/image_num.h"

#include "engine/scene/world.h"
#include "framework/layout/completion.h"

namespace game {

static const ComponentClass<ImageNumCtrl> kNumber;

std::string ImageNumCtrl::NameOf(char digit) const {
  if (zeroStart || textPreContent.empty()) return textPreContent + digit;
  if (digit < '9') return textPreContent + static_cast<char>(digit + 1);
  // The prefix's last character gives way to the 1 of "10".
  return textPreContent.substr(0, textPreContent.size() - 1) + "10";
}

void ImageNumCtrl::ShowNum(int64_t number) {
  const std::string text = number < 0 ? "" : std::to_string(number);
  while (digits_.size() < text.size()) {
    digits_.push_back(&node().world().NewNode("digit", &node()).AddComponent<UISprite>());
  }
  std::vector<float> widths;
  float whole = 0;
  for (size_t i = 0; i < digits_.size(); ++i) {
    UISprite& digit = *digits_[i];
    digit.SetAtlas(atlas);
    digit.SetSprite(i < text.size() ? NameOf(text[text.size() - 1 - i]) : "");
    digit.SetSize({SpriteWidth, SpriteHeight});
    if (i < text.size()) whole += widths.emplace_back(IntervalWidth > 0 ? IntervalWidth : digit.Width());
  }
  // The digits stand in the middle of their places.
  float right = anchor == ImageNumAnchor::Left ? whole : anchor == ImageNumAnchor::Center ? whole / 2 : 0;
  // Centred, three digits 20 wide start with right at 30 and stand at 20, 0 and -20.
  for (size_t i = 0; i < widths.size(); ++i) {
    digits_[i]->node().SetPosition({right - widths[i] / 2, 0});
    right -= widths[i];
  }
}

}  // namespace game
