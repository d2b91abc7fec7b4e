#pragma once

#include <string>

#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "engine/ui/typewriter.h"
#include "tables/rows/guide.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"

// The four looks of a line of dialogue.
namespace game::guide {

// Puts the player's name in place of each one letter or digit in square brackets. A long name may be cut.
std::string WithPlayerName(std::string_view text, std::string_view playerName, bool shortened);

void TypeText(UILabel& label, std::string_view text);
bool FinishTyping(UILabel& label);  // returns whether there was something left

// What somebody says, with his picture. The player may be given up to three answers.
class DialogueShowCtrl : public Component {
 public:
  void SetData(const DialogueTemplateVO& tmpl);
  void OnWordsClicked();
  void DealWithChoice(int32_t n);  // from 1

 private:
  Field<Node> nameRibbon{"nameRibbon"};
  Field<UILabel> labelSpeakNameL{"labelSpeakNameL"};
  Field<UILabel> labelSpeakContent{"labelSpeakContent"};
  Field<Node> leftSpeaker{"leftSpeaker"};
  Field<UIImageCtrl> speakerImageCtrl{"speakerImageCtrl"};
  Field<Node> choices{"choices"};
  Field<Node> goOnMark{"goOnMark"};
  Ptr<const DialogueTemplateVO> line_;
};

// A hint at the left or the right, beside a game that goes on.
class DialogueShowTipsCtrl : public Component {
 public:
  void SetTips(const DialogueTemplateVO& temp);
  void OnWordsClicked();
  void OnUpdate() override;

 private:
  Field<Node> leftTip{"leftTip"}, rightTip{"rightTip"};
  Field<UILabel> leftTipText{"leftTipText"}, rightTipText{"rightTipText"};
  Field<UIWidget> blackMask{"blackMask"};
  float mask_time_ = 0;
};

// A large picture, with or without words.
class DialogueShowTypeThree : public Component {
 public:
  void SetTips(const DialogueTemplateVO& temp);
  void OnWordsClicked();

 private:
  Field<UITextureCtrl> textureCtrl{"textureCtrl"};
  Field<UILabel> textLab{"textLab"};
  Field<Node> textBg{"textBg"};
};

// Narration between two bars that slide in and out.
class DialogueStorytellingCtrl : public Component {
 public:
  void Show(const DialogueTemplateVO& tmpl);
  void OnStoryClicked();

 private:
  void Slide(bool in, void (DialogueStorytellingCtrl::*then)());
  void FirstTweenFinish();
  void OnClickTweenEnd();

  Field<UILabel> labelText{"labelText"};
  Field<Node> closeTip{"closeTip"};
  Field<TweenPosition> tweenUp{"tweenUp"}, tweenDown{"tweenDown"};
  Field<TweenAlpha> blackBg{"blackBg"};
  std::string text_;
  bool sliding_ = false;
};

}  // namespace game::guide
