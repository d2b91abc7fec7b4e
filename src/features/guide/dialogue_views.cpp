/*
 * Draws the four looks of a dialogue line and decides what a tap on each of them means. The panel
 * hands a table row to a view, which puts the player's name into the text and types it out letter
 * by letter. A tap during the typing completes the words; a later one calls
 * DialogueLogic::OnPanelClicked, except on a side tip, which never goes on by a tap, and on a line
 * with answers, which waits for DealWithChoice. Storytelling adds a slide before and after its
 * words, and ignores taps while it runs.
 */
#include "features/guide/dialogue_views.h"

#include <array>
#include <cctype>

#include "core/numbers.h"
#include "data/guide/dialogue_logic.h"
#include "data/role/role_data_center.h"
#include "engine/scene/world.h"
#include "engine/ui/markup.h"
#include "enums/guide.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/texts.h"

namespace game::guide {
namespace {

constexpr int32_t kDefaultSpeaker = 0, kNarrator = 1;  // a line's speakerPhotoID
constexpr size_t kShortNameLength = 4;
constexpr int32_t kChoiceFactor = 10000;  // a choice's value is its type times this, and what it leads to
constexpr float kTipMaskAlpha = 200.f / 255, kTipMaskFadedAlpha = 10.f / 255;

struct Choice {
  int32_t value;
  std::string_view caption;
};

// The order is a contract: it matches the order of the buttons under choices and the number given
// to DealWithChoice. A value of zero or less means that the answer is not offered.
std::array<Choice, 3> ChoicesOf(const DialogueTemplateVO& line) {
  return {{{line.choiceA, line.choiceATextID},
           {line.choiceB, line.choiceBTextID},
           {line.choiceC, line.choiceCTextID}}};
}

bool OffersChoice(const DialogueTemplateVO& line) {
  return std::ranges::any_of(ChoicesOf(line), [](const Choice& choice) { return choice.value > 0; });
}

// Counts letters, not bytes: in UTF-8 a byte of the form 10xxxxxx continues a letter, so the cut
// never falls inside one. "Marina" becomes "Mari...", while a name of four letters stays whole.
std::string Shortened(std::string_view name) {
  size_t end = 0;
  for (size_t letters = 0; end < name.size(); ++end) {
    const bool begins_letter = (static_cast<uint8_t>(name[end]) & 0xC0) != 0x80;
    if (begins_letter && ++letters > kShortNameLength) return Join(name.substr(0, end), "...");
  }
  return std::string(name);
}

std::string Spoken(std::string_view key, bool shortened = false) {
  return WithPlayerName(TextOf(key), RoleDataCenter::Info().name, shortened);
}

const ComponentClass<DialogueShowCtrl, &DialogueShowCtrl::OnWordsClicked, &DialogueShowCtrl::DealWithChoice>
    kSpeakerViewClass;
const ComponentClass<DialogueShowTipsCtrl, &DialogueShowTipsCtrl::OnWordsClicked> kSideTipViewClass;
const ComponentClass<DialogueShowTypeThree, &DialogueShowTypeThree::OnWordsClicked> kTextureViewClass;
const ComponentClass<DialogueStorytellingCtrl, &DialogueStorytellingCtrl::OnStoryClicked> kStoryViewClass;

}  // namespace

std::string WithPlayerName(std::string_view text, std::string_view playerName, bool shortened) {
  constexpr std::string_view kGreen = "[0eed00]", kColourEnds = "[-]";
  // The name is shortened before it is escaped, so that the cut cannot split an escape, and the
  // colour marks are added last, so that they are not escaped themselves.
  const std::string name =
      Join(kGreen, EscapeMarkup(shortened ? Shortened(playerName) : playerName), kColourEnds);
  std::string replaced;
  for (size_t i = 0; i < text.size(); ++i) {
    // Exactly one letter, digit or underscore may stand between the brackets, so "[1]" is replaced
    // while colour marks such as "[-]" or "[0eed00]" pass through. The inserted name is not
    // searched again.
    const bool is_mark = text[i] == '[' && i + 2 < text.size() && text[i + 2] == ']' &&
                         (std::isalnum(static_cast<uint8_t>(text[i + 1])) || text[i + 1] == '_');
    if (is_mark) {
      replaced += name;
      // Together with the loop's own step this passes all three characters of the mark.
      i += 2;
    } else {
      replaced += text[i];
    }
  }
  return replaced;
}

void TypeText(UILabel& label, std::string_view text) {
  label.SetText(text);
  label.node().GetComponent<TypewriterEffect>()->ResetToBeginning();
}

bool FinishTyping(UILabel& label) {
  TypewriterEffect& writer = *label.node().GetComponent<TypewriterEffect>();
  // Has to be read before Finish, which ends the typing and with it the answer.
  const bool was_typing = writer.IsActive();
  writer.Finish();
  return was_typing;
}

void DialogueShowCtrl::SetData(const DialogueTemplateVO& tmpl) {
  // The row is kept by pointer, not copied, because taps and answers read it later; it must
  // outlive its time on screen.
  line_ = &tmpl;
  // Speaker 0 has a fixed picture of his own, the narrator has neither picture nor name, and any
  // other number is that of a portrait.
  const bool has_portrait = tmpl.speakerPhotoID != kDefaultSpeaker && tmpl.speakerPhotoID != kNarrator;
  leftSpeaker->SetActive(tmpl.speakerPhotoID == kDefaultSpeaker);
  speakerImageCtrl->node().SetActive(has_portrait);
  if (has_portrait) speakerImageCtrl->SetImage(tmpl.speakerPhotoID);
  nameRibbon->SetActive(tmpl.speakerPhotoID != kNarrator && !tmpl.speakerNameID.empty());
  labelSpeakNameL->SetText(Spoken(tmpl.speakerNameID, true));
  TypeText(*labelSpeakContent, Spoken(tmpl.textID));
  goOnMark->SetActive(!OffersChoice(tmpl));
  // All three buttons are set for each line, so that none keeps an answer of the line before. The
  // node must have at least three children.
  auto button = choices->Children().begin();
  for (const Choice& choice : ChoicesOf(tmpl)) {
    (*button)->SetActive(choice.value > 0);
    (*button++)->GetComponentInChildren<UILabel>(Inactive::Include)->SetText(Spoken(choice.caption));
  }
}

void DialogueShowCtrl::OnWordsClicked() {
  // The order of the tests matters: typing is completed even on a line with answers, and only then
  // do the answers keep the tap from going on.
  if (line_ && !FinishTyping(*labelSpeakContent) && !OffersChoice(*line_)) DialogueLogic::OnPanelClicked();
}

void DialogueShowCtrl::DealWithChoice(int32_t n) {
  const auto dialogue = DialogueLogic::curDialogue();
  if (!line_ || !dialogue) return;
  // A value of 20005 splits into type 2 and target 5, so targets have to stay below 10000. The
  // method at throws if n is not 1 to 3.
  const int32_t value = ChoicesOf(*line_).at(n - 1).value, target = value % kChoiceFactor;
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::DialogueFinishAWord,
                                    dialogue->dialogueID * kChoiceFactor + dialogue->curStep());
  GameStateManager& game = GameStateManager::Instance();
  switch (EmDialogueChoiceType{value / kChoiceFactor}) {
    case EmDialogueChoiceType::otherDlg: return DialogueLogic::GoOnWith(target, game.IsInBattle());
    case EmDialogueChoiceType::enterWave:
      game.WaveID = target;
      WarCGMessage::CG_War_Start(/*isFast=*/0, target, /*num=*/1, true);
      // Entering a wave also finishes the dialogue.
      [[fallthrough]];
    case EmDialogueChoiceType::finishCurDlg: return DialogueLogic::FinishDialogImmediatly(true);
  }
}

void DialogueShowTipsCtrl::SetTips(const DialogueTemplateVO& temp) {
  constexpr int32_t kLeft = 0, kRight = 1;
  // Any other position leaves both tips as they are and sets only the mask.
  if (temp.position == kLeft || temp.position == kRight) {
    const bool right = temp.position == kRight;
    leftTip->SetActive(!right);
    rightTip->SetActive(right);
    const std::vector<int32_t> at = MUtils::SplitToIntList(temp.displacementA, ",");
    // "120,-40" puts the tip at x 120, y -40; with fewer than two numbers it stays where it is.
    if (at.size() >= 2)
      (right ? rightTip : leftTip)->SetPosition({static_cast<float>(at[0]), static_cast<float>(at[1]), 0});
    TypeText(right ? *rightTipText : *leftTipText, Spoken(temp.textID));
  }
  // The table gives milliseconds: 1500 holds the mask for 1.5 seconds, and zero means no mask.
  mask_time_ = static_cast<float>(temp.loseTime) / 1000;
  blackMask->node().SetActive(mask_time_ > 0);
  blackMask->SetAlpha(0);
  if (mask_time_ > 0) TweenAlpha::Start(blackMask->node(), 0.3f, kTipMaskAlpha);
}

void DialogueShowTipsCtrl::OnUpdate() {
  if (mask_time_ <= 0) return;
  mask_time_ -= world().Clock().real_delta;
  // Reached once for each tip, as the next update stops at the first test. The mask is left
  // faintly visible, not switched off.
  if (mask_time_ <= 0) TweenAlpha::Start(blackMask->node(), 1.5f, kTipMaskFadedAlpha);
}

void DialogueShowTipsCtrl::OnWordsClicked() {
  // Which side is in use is not remembered, so both are finished.
  FinishTyping(*leftTipText);
  FinishTyping(*rightTipText);
}

void DialogueShowTypeThree::SetTips(const DialogueTemplateVO& temp) {
  textureCtrl->SetTexture(temp.speakerPhotoID);
  textBg->SetActive(!temp.textID.empty());
  TypeText(*textLab, Spoken(temp.textID));
}

void DialogueShowTypeThree::OnWordsClicked() {
  // Without words there is nothing to wait for, so a picture alone goes on at the first tap,
  // whatever its typewriter says.
  if (!FinishTyping(*textLab) || !textBg->IsActive()) DialogueLogic::OnPanelClicked();
}

void DialogueStorytellingCtrl::Show(const DialogueTemplateVO& tmpl) {
  // Kept until the bars are in place, since typing starts only in FirstTweenFinish.
  text_ = Spoken(tmpl.textID);
  Slide(true, &DialogueStorytellingCtrl::FirstTweenFinish);
}

void DialogueStorytellingCtrl::Slide(bool in, void (DialogueStorytellingCtrl::*then)()) {
  sliding_ = true;
  labelText->node().SetActive(false);
  closeTip->SetActive(false);
  // Only one of the three tweens reports its end, so that the next step runs once. Assigning
  // replaces the step left from the slide before.
  tweenUp->onFinished.Assign(this, then);
  for (UITweener* tween : std::initializer_list<UITweener*>{&*tweenUp, &*tweenDown, &*blackBg}) {
    tween->Play(in);
    tween->ResetToBeginning();
  }
}

void DialogueStorytellingCtrl::FirstTweenFinish() {
  sliding_ = false;
  closeTip->SetActive(true);
  labelText->node().SetActive(true);
  TypeText(*labelText, text_);
}

void DialogueStorytellingCtrl::OnStoryClicked() {
  // A tap that finds the words complete starts the way out. Nothing clears sliding_ after that
  // until the next line has slid in, so more taps cannot go on twice.
  if (!sliding_ && !FinishTyping(*labelText)) Slide(false, &DialogueStorytellingCtrl::OnClickTweenEnd);
}

void DialogueStorytellingCtrl::OnClickTweenEnd() { DialogueLogic::OnPanelClicked(); }

}  // namespace game::guide
