#pragma once

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/typewriter.h"

namespace game {

enum class TextType { Character, Expression };

// A piece of a text in which codes such as {12} stand for small sprites.
struct LabelType {
  std::string labelText;
  TextType textType;
  bool operator==(const LabelType&) const = default;
};
std::vector<LabelType> ParseSymbol(std::string_view text);

// Shows such a text: its words as labels at one place, its sprites on a line that wraps. Speech bubbles use
// it. The widgets of one text are used again by the next.
class ExpressionAndTextCtrl : public Component {
 public:
  Field<int> cellHeight{"cellHeight", 30};
  Field<int> MaxLineWidth{"MaxLineWidth", 100};
  Field<int> spriteSize{"spriteSize", 40};
  Field<float> fontSize{"fontSize", 18};
  Field<Color> fontColor{"fontColor"};
  Field<Color> effectColor{"effectColor"};
  Field<bool> isHaveEffect{"isHaveEffect", false};          // an outline
  Field<bool> isHaveTypeWriter{"isHaveTypeWriter", false};  // the sprites appear one after another
  Field<UIWidget> back{"back"};                             // grows with the text
  Field<int> backHeight{"backHeight", 0};
  Field<UILabel> labelTemplate{"labelTemplate"};  // copied, if there is one
  Field<UISprite> spriteTemplate{"spriteTemplate"};

  void SetText(std::string_view tempContent);
  // Shows at once what is still to appear. True if nothing was.
  bool PlayToEnd();

 private:
  void CreateCharacter(const std::string& value);
  void CreateExpression(const std::string& value);
  void RevealNext();

  std::vector<Ref<UILabel>> labels_;
  std::vector<Ref<UISprite>> sprites_;
  size_t labels_used_ = 0;
  size_t sprites_used_ = 0;
  std::deque<Ref<UISprite>> hidden_;
  Vec2 next_;
};

}  // namespace game
