/*
 * Runs the board game's dialogs for a destiny card, a throw of a chosen number, the purchase of
 * dice and the daily gift. What they show comes from the shared board state and from Rules(), and
 * the outcome is left to others: the card and throw panels publish an event, while the shop panel
 * sends a message. The card panel drives DestinyCard components, which it resets on opening and
 * turns over by a routine.
 */
#include "data/items/cost.h"
#include "data/publish.h"
#include "data_types/ZillionaireExecuteEvent.h"
#include "data_types/ZillionaireThrowAnyDice.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "features/festival_board/board.h"
#include "features/happy_go/public/dice.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BigRichManBuyDice.h"
#include "panels/BigRichManDestinyBall.h"
#include "panels/BigRichManDicePonits.h"
#include "panels/BigRichManPopDicePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/festival_board.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::festival_board {
namespace {

// A card that is turned over by a tap.
class DestinyCard : public Component {
 public:
  // A turn that is still running has to be stopped first, or its later steps would show the face
  // again. The scale is set back because a turn cut short can leave the card narrow.
  void Reset() {
    StopRoutines();
    node().SetScale(1);
    back->SetActive(true);
    face->SetActive(false);
    good->Stop();
    bad->Stop();
  }
  // Narrows the card to 2% of its width, swaps back for face while it is nearly edge-on, and
  // widens it again: two halves of 0.15 s each. The routine ends as the widening starts and
  // doesn't wait for it.
  Routine TurnOver(int32_t event) {
    constexpr float kHalf = 0.15f;
    TweenScale::Start(node(), kHalf, {0.02f, 1, 1});
    co_await Seconds(kHalf);
    back->SetActive(false);
    face->SetActive(true);
    Show(event);
    TweenScale::Start(node(), kHalf, {1, 1, 1});
  }

 private:
  // Text and icon have separate sources, and either may be missing. Without a table row the icon
  // keeps its picture; without a destiny the text is empty and the good effect plays.
  void Show(int32_t event) {
    const Destiny* destiny = DestinyOf(event);
    const auto row = FirstBy<&ChessLatticeBuffTemplateVO::effectType>(event);
    if (row) icon->SetImage(row->effectIcon);
    result->SetText(destiny ? TextOf(destiny->text) : "");
    (destiny && destiny->harmful ? bad : good)->Play();
  }

  Field<Node> back{"back"};
  Field<Node> face{"face"};
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> result{"result"};
  Field<UIParticleEffect> good{"good"};
  Field<UIParticleEffect> bad{"bad"};
};

// The player turns one of three cards. Which result it bears, the server has drawn.
class ZillionaireLuckDicePanel : public PanelOf<panels::BigRichManDestinyBall> {
 public:
  void OnOpen() override {
    picked_ = false;
    goOn->SetActive(false);
    for (const auto& card : cards) card->Reset();
  }
  // However the player leaves, the move ends.
  void OnClose() override {
    Publish(EmDataType::ZillionaireExecuteEvent, {ZillionaireDataCenter::State().CurrentEventID});
  }

  void OnClickDestinyBall(int32_t place) {
    // exchange returns the old value, so the first tap gets false and goes on, while later taps on
    // whichever card end here until OnOpen clears the flag.
    if (std::exchange(picked_, true)) return;
    const auto& card = cards[static_cast<size_t>(place)];
    // The routine is started on the card, not on the panel, so that StopRoutines in the card's
    // Reset can end it.
    card->StartRoutine(card->TurnOver(ZillionaireDataCenter::State().CurrentEventID));
    // The delay outlasts both halves of the turn, 0.3 together, so the face is in full view before
    // goOn appears.
    CallLater(&ZillionaireLuckDicePanel::OfferToGoOn, 0.8);
  }

 private:
  void OfferToGoOn() { goOn->SetActive(true); }

  Field<std::vector<Ref<DestinyCard>>> cards{"cards"};
  Field<Node> goOn{"goOn"};
  bool picked_ = false;
};

// A throw whose number the player chooses.
class ZillionaireAnyDicePanel : public PanelOf<panels::BigRichManDicePonits> {
 public:
  void OnOpen() override {
    // The list starts at 0 but the faces at 1: faces[0] shows 1 and faces[5] shows 6.
    for (size_t i = 0; i < faces.size(); ++i) faces[i]->Show(static_cast<int32_t>(i) + 1);
  }
  void OnClickFace(int32_t face) {
    ClosePanel();
    Publish(EmDataType::ZillionaireThrowAnyDice, {face});
  }

 private:
  Field<std::vector<Ref<happy_go::DiceCtrl>>> faces{"faces"};
};

// More dice for gems.
class ZillionaireDiceBuyPanel : public PanelOf<panels::BigRichManBuyDice, shop::PurchasePanel> {
 public:
  void OnOpen() override {
    // A bare cast cuts off the fraction, so 0.5 is added to round: a product of 28.9999 becomes
    // 29.4999 and then 29, not 28.
    const int32_t percent = static_cast<int32_t>(Rules().diceDiscount * 100 + 0.5f);
    discount->SetText(TextOf("Board_Discount", percent, Rules().dicepRice, Rules().dicePrice));
    forSale->SetText(TextOf("LimitBuyTimes", Goods().left));
  }

 private:
  // Tells the purchase panel what is sold, what a given count costs and how many may still be
  // bought. The last is held at 0 or above: with a cap of 10 and 12 already bought it is 0, not
  // -2.
  shop::Purchase Goods() const override {
    // The cost function below takes its own copy of price, so it can be called after Goods has
    // returned.
    const Cost price(EItemType::Diamond, 0, Rules().dicepRice);  // what it costs now
    return {.thing = {EItemType::ZillionaireDice, 0, 1},
            .cost = [=](int32_t count) { return price.Times(count); },
            .left = std::max(Rules().purchaseCap - ZillionaireDataCenter::State().AlreadyBuyDiceNum, 0)};
  }
  void Order(int32_t count, const RequestEnded& ended) override {
    ZillionaireDataCenter::SendZillionaireMessage(ZillionaireMessageType::BuyNormalDice, count, ended);
  }

  Field<UILabel> discount{"discount"}, forSale{"forSale"};
};

// Every day brings some dice.
class ZillionairePopGiveDicePanel : public PanelOf<panels::BigRichManPopDicePanel> {
 public:
  void OnOpen() override { gift->SetText(TextOf("Board_DailyDice", Rules().numberDice)); }

 private:
  Field<UILabel> gift{"gift"};
};

// Nothing here reads these constants; they exist for what their constructors do when the program
// starts.
const ComponentClass<DestinyCard> kCardClass;
const PanelClass<ZillionaireLuckDicePanel, &ZillionaireLuckDicePanel::OnClickDestinyBall> kDestinyPanel(
    panels::BigRichManDestinyBall);
const PanelClass<ZillionaireAnyDicePanel, &ZillionaireAnyDicePanel::OnClickFace> kFacePanel(
    panels::BigRichManDicePonits);
const PanelClass<ZillionaireDiceBuyPanel> kBuyPanel(panels::BigRichManBuyDice);
const PanelClass<ZillionairePopGiveDicePanel> kDailyPanel(panels::BigRichManPopDicePanel);
const PanelSample kBuySample(panels::BigRichManBuyDice, {.player = "reveller", .before = AskForBoard});

}  // namespace
}  // namespace game::festival_board
