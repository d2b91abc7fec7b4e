/*
 * Plays out an event met on the journey, in two panels. The dialogue offers the event's choices,
 * sends the chosen one to the server, shows the closing words and, when closed, hands over what
 * was found before the journey goes on. The choice of a hand game opens the second panel instead,
 * which sends the hand as the choice and shows both hands. It reports back through the
 * EventDialogue slot, with a result or with the wish to choose again, so both ways end in the same
 * dialogue.
 */
#include "data/items/reward_popup.h"
#include "data/mirror.h"
#include "data/mystery_land/mystery_land_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/sprite.h"
#include "features/mystery_land/journey.h"
#include "features/mystery_land/land_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MysteryLandEventPanel.h"
#include "panels/MysteryLandMorraPanel.h"
#include "protocol/send.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/mystery_land.h"
#include "widgets/items/price.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/player_name.h"

namespace game::mystery_land {
namespace {

using Land = MysteryLandDataCenter;

// Tells the server the player's choice in the event that waits, whose id it calls `moldeId`.
KXTask<Outcome<GC_Select_Incident_Msg>> Choose(int32_t result) {
  // Point and id are read from the shared state at the time of the call, so its data must be set
  // by then.
  return Send<GC_Select_Incident_Msg>(ActivityCGMessage::CG_Select_Incident, Land::State().data->point,
                                      Land::State().data->moldeId, result);
}

// A choice with its price, if it has one.
class ChoiceCell : public Component {
 public:
  void Show(const Choice& choice) {
    text->SetText(TextOf(choice.text));
    const bool costs = choice.price.count > 0;
    price->node().SetActive(costs);
    if (costs) price->Show(choice.price);
  }

 private:
  Field<UILabel> text{"caption"};
  Field<PriceCtrl> price{"price"};
};

// Somebody or something on the road, and what the player makes of it.
class MysteryLandEventPanel : public PanelOf<panels::MysteryLandEventPanel>, public EventDialogue {
 public:
  void OnOpen(int32_t event) override {
    // Puts this panel in the slot through which the hand game reports back.
    Keep(ScreenSlot<EventDialogue>::Fill(*this));
    event_ = MysteryLandEventTemplateVODataCenter::GetTemplateVO(event, true);
    // The other methods use event_ without a check, so an unknown id ends here.
    if (!event_) return ClosePanel();
    speakerPhoto->SetTexture(event_->head);
    speakerNameLabel->SetText(TextOf(event_->headName));
    speakerWordLabel->SetText(TextOf(event_->headDesc));
    eventLabel->SetText(TextOf(event_->eventDesc));
    ChooseAgain();
  }
  void CloseClick() override {  // without a choice the event waits
    // The leave node is shown by ShowEndWords and hidden by ChooseAgain, so it tells whether the
    // event has been answered. It is read before the panel closes.
    const bool is_over = leave->IsActive();
    ClosePanel();
    if (!is_over) return;
    const Callback<> go_on([] { ScreenSlot<Journey>::Call(&Journey::GoOn); });
    // The find is taken out of the member, so it can't be handed over a second time. The journey
    // goes on when the reward popup is closed, not before.
    CommonRewardPanel::Show(std::exchange(found_, nullptr), {.closed = go_on});
  }

  void MakeChoice(int32_t choice) {
    const auto choices = ChoicesOf(*event_);
    // Choices count from 1: with three of them, 1 to 3 are valid and 3 reads index 2.
    if (choice < 1 || choice > std::ssize(choices)) return;
    const Cost& price = choices[static_cast<size_t>(choice) - 1].price;
    // A price the player can't pay leaves the choices on screen.
    if (price.count > 0 && !price.Check()) return;
    // Hidden before anything is sent, so no second choice can be tapped while the answer is
    // awaited.
    choiceDialogue->SetActive(false);
    // Nothing is sent for this choice itself; the hand game sends the hand that is played.
    if (IsHandGame(*event_) && choice == kHandGameChoice) return Open(panels::MysteryLandMorraPanel);
    StartRoutine(Answer(choice));
  }

  // What was found is handed over after them.
  void ShowEndWords(int32_t choice, const Found& found) override {
    found_ = found;
    speakerWordLabel->SetText(TextOf(ClosingWords(*event_, choice)));
    eventLabel->SetText("");  // it was about the choice
    leave->SetActive(true);
  }
  // Serves the opening, a failed request and a hand game closed without a result.
  void ChooseAgain() override {
    const auto choices = ChoicesOf(*event_);
    for (size_t i = 0; i < cells.size(); ++i) {
      // Cells beyond the number of choices are hidden, so a shorter event shows nothing of a
      // longer one before it.
      cells[i]->node().SetActive(i < choices.size());
      if (i < choices.size()) cells[i]->Show(choices[i]);
    }
    choiceDialogue->SetActive(true);
    leave->SetActive(false);
  }

 private:
  Routine Answer(int32_t choice) {
    const auto asking = Choose(choice);
    const auto answered = co_await asking;
    if (!answered) co_return ChooseAgain();
    ShowEndWords(choice, answered->list);
  }

  Field<UITextureCtrl> speakerPhoto{"speakerPhoto"};
  Field<UILabel> speakerNameLabel{"speakerNameLabel"}, speakerWordLabel{"speakerWordLabel"};
  Field<UILabel> eventLabel{"eventLabel"};
  Field<Node> choiceDialogue{"choiceDialogue"}, leave{"leave"};
  Field<std::vector<Ref<ChoiceCell>>> cells{"cells"};
  Ptr<const MysteryLandEventTemplateVO> event_;
  Found found_;
};

// Stone, scissors, paper against whoever stands in the way.
class MysteryLandMorraPanel : public PanelOf<panels::MysteryLandMorraPanel> {
 public:
  void OnOpen() override {
    StopRoutines();
    // Without this, closing before a hand is played would report the result of an earlier game.
    // The old find may stay, since it is passed on only together with a result.
    played_ = {};
    playing_ = nullptr;
    const RoleInfoBean& player = RoleDataCenter::Info();
    // The name is escaped so that markup characters in it appear as plain text.
    MUtils::SetPlayerName(player.nameColor, leftPlayerNameLabel, EscapeMarkup(player.name));
    const auto event =
        MysteryLandEventTemplateVODataCenter::GetTemplateVO(Land::State().data->moldeId, false);
    rightPlayerNameLabel->SetText(event ? TextOf(event->headName) : "");
    hands->SetActive(true);
    result->SetActive(false);
    back->SetActive(false);
  }
  // Without a result the player may choose anew.
  void CloseClick() override {
    // Neither the request nor the reveal can be interrupted, so a result the server has already
    // given is not lost.
    if (playing_ && !playing_->Done()) return;
    ClosePanel();
    if (played_) {
      // The result's number stands in for the choice, and ClosingWords picks the text by it.
      ScreenSlot<EventDialogue>::Call(&EventDialogue::ShowEndWords, static_cast<int32_t>(*played_), found_);
    } else {
      ScreenSlot<EventDialogue>::Call(&EventDialogue::ChooseAgain);
    }
  }
  void OnHand(int32_t code) {
    // One hand at a time. After a failed request the routine is done, so another hand can be
    // tried; after an answer the hands are hidden.
    if (!playing_ || playing_->Done()) playing_ = StartRoutine(Play(code));
  }

 private:
  Routine Play(int32_t code) {
    const auto asking = Choose(code);
    const auto answer = co_await asking;
    // The hands are still showing, as they are hidden only once an answer is there.
    if (!answer) co_return;
    hands->SetActive(false);
    result->SetActive(true);
    outcome->SetText(TextOf("HappyGo_Ready"));
    Show(kStone, kStone);  // the fists, before they open
    co_await Seconds(1);
    // C_result is the player's own hand, on the left, and S_result the opponent's.
    Show(answer->C_result, answer->S_result);
    played_ = ResultOf(answer->C_result, answer->S_result);
    outcome->SetText(TextOf(*played_ == HandResult::Won    ? "HappyGo_Won"
                            : *played_ == HandResult::Lost ? "HappyGo_Lost"
                                                           : "HappyGo_Drawn"));
    found_ = answer->list;
    back->SetActive(true);
  }
  void Show(int32_t own, int32_t other) {
    leftItem->SetSprite(OperationHappyGoMorraDataCenter::GetMorraImageName(HandOf(own)));
    rightItem->SetSprite(OperationHappyGoMorraDataCenter::GetMorraImageName(HandOf(other)));
  }

  Field<UILabel> leftPlayerNameLabel{"leftPlayerNameLabel"}, rightPlayerNameLabel{"rightPlayerNameLabel"},
      outcome{"outcome"};
  Field<Node> hands{"hands"}, result{"result"}, back{"back"};
  Field<UISprite> leftItem{"leftItem"}, rightItem{"rightItem"};
  Shared<RoutineRun> playing_;
  std::optional<HandResult> played_;
  Found found_;
};

const ComponentClass<ChoiceCell> kChoiceClass;
const PanelClass<MysteryLandEventPanel, &MysteryLandEventPanel::MakeChoice> kEventPanel(
    panels::MysteryLandEventPanel);
const PanelClass<MysteryLandMorraPanel, &MysteryLandMorraPanel::OnHand> kHandPanel(
    panels::MysteryLandMorraPanel);
// The argument is the event id that OnOpen looks up.
const PanelSample kEventSample(panels::MysteryLandEventPanel, {.args = [] { return Args{21}; }});

}  // namespace
}  // namespace game::mystery_land
