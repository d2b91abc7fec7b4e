/*
 * Shows what waits on a labyrinth cell and carries the player's answer to the server. A popup
 * serves chests, heaps, finds and walls, a second panel the stranger, and a third a charm just
 * gained. The first two act on the cell only when the player stands on it and otherwise send him
 * there through the Walk slot; their routines wait for the server's reply before they change what
 * is shown. The stranger's panel follows the progress number in each reply, so it can be left and
 * opened again at any stage.
 */
#include "data/items/item_info.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/labyrinth/charm_card.h"
#include "features/labyrinth/rules.h"
#include "features/labyrinth/walk.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIEliteTranscriptBuffRewardPanel.h"
#include "panels/UIEliteTranscriptNPCTalk.h"
#include "panels/UIEliteTranscriptPopup.h"
#include "protocol/send.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::labyrinth {
namespace {

using Requests = EliteTranscriptCGMessage;

// A chest, a heap, a find or a wall: what it is, and a button to go there.
class UIEliteTranscriptPopup : public PanelOf<panels::UIEliteTranscriptPopup> {
 public:
  void OnOpen(Shared<GridData> cell) override {
    // A ShowFind left from an earlier opening would otherwise write its find over this cell's
    // texts.
    StopRoutines();
    data_ = cell;
    titleIcon->SetImage(cell->iconName);
    title->SetText(TextOf(cell->gridNameKey));
    const Reach reach = ReachOf(*cell);
    // A cell next to the player gets the button even when it is done, the one he stands on only
    // while something is left there. A wall has none in either case.
    const bool in_reach = reach == Reach::Next || (reach == Reach::Here && !IsDone(*cell));
    content->SetText(TextOf(AboutOf(*cell)));
    action->SetActive(in_reach && EventOf(*cell) != Event::Wall);
    // The general text stays until the server has told what the find is, and for good if there is
    // no reply or nothing in its list.
    if (EventOf(*cell) == Event::Find) StartRoutine(ShowFind());
  }
  void OnClickTwoBtn_2() {
    // The one button does two things: here it takes what the cell holds, from elsewhere it closes
    // the popup and walks.
    if (Run::IsCurGrid(*data_)) {
      StartRoutine(Take());
      return;
    }
    // Copied because the panel, to which data_ belongs, is closed before the walk begins.
    const auto cell = data_;
    ClosePanel();
    ScreenSlot<Walk>::Call(&Walk::WalkInto, cell);
  }

 private:
  static std::string_view AboutOf(const GridData& cell) {
    switch (EventOf(cell)) {
      case Event::Chest: return "lampTips43";
      case Event::Heap: return IsDone(cell) ? "lampTips47" : "lampTips46";  // it was empty
      case Event::Find: return "lampTips49";
      default: return "lampTips48";
    }
  }
  Routine ShowFind() {
    const auto asking =
        Send<GC_Show_Lattice_Info_Msg>(Requests::CG_Show_Lattice_Info, PosOf(*data_), std::string());
    const auto info = co_await asking;
    const auto hidden = info ? EntryAt(ItemsOf(info->lampTypeInfo->rewardDataList), 0) : nullptr;
    if (!hidden) co_return;
    const auto thing = GetCommonItemInfo(hidden->rewardKind, hidden->rewardId);
    title->SetText(thing.myName);
    titleIcon->SetImage(thing.iconID);
    content->SetText(thing.desc);
  }
  Routine Take() {
    const auto asking =
        Send<GC_Finish_Lattice_Info_Msg>(Requests::CG_Finish_Lattice_Info, PosOf(*data_), std::string());
    const auto taken = co_await asking;
    if (!taken) co_return;
    // An empty heap keeps the popup open and fills it again, so that text and button follow the
    // state that the cell has after the reply.
    if (EventOf(*data_) == Event::Heap && ItemsOf(data_->rewardDataList).empty()) co_return OnOpen(data_);
    ClosePanel();
  }

  Field<UILabel> title{"title"}, content{"message"};
  Field<UIImageCtrl> titleIcon{"titleIcon"};
  Field<Node> action{"action"};
  Shared<GridData> data_;
};

// A stranger with three doors, boxes or riddles. What is behind them only the server knows.
class UIEliteTranscriptNPCTalk : public PanelOf<panels::UIEliteTranscriptNPCTalk> {
 public:
  // With an offer the gift is shown at once and the cell isn't read, so it may be null. Without
  // one the cell must be set: if the player stands on it the server is asked what the stranger
  // says, otherwise the button leads there.
  void OnOpen(Shared<GridData> cell, Shared<GC_Lamp_NPC_Award_Msg> offer) override {
    StopRoutines();
    cell_ = cell;
    offer_ = offer;
    chosen_ = 0;
    is_given_ = offer_ != nullptr;
    if (offer_) {
      return Show({.text = "lampTips57",
                   .button = kThanks,
                   .reward = EntryAt(ItemsOf(offer_->npcInfo->rewardList), 0)});
    }
    if (Run::IsCurGrid(*cell_)) {
      // An empty View hides text, choices, reward, charm and button until Listen has its reply.
      Show({});
      StartRoutine(Listen());
    } else {
      Show({.text = "lampTips50", .button = "lampTips34"});
    }
  }

  // Who only closes this takes what he was given all the same.
  void CloseClick() override {
    // While a request of the button is on its way, closing sends nothing, or the same gift would
    // be asked for twice.
    if (is_given_ && (!asking_ || asking_->Done())) {
      if (offer_) {
        // Sent without waiting for the reply, since the panel closes right after.
        Requests::CG_Get_Lamp_NPC_Award(*offer_->npcInfo->posInfo);
      } else {
        Requests::CG_Finish_Lattice_Info(PosOf(*cell_), "");
        AskForCharms();
      }
    }
    UIPanelCtrlBase::CloseClick();
  }

  void OnClickChoose(int32_t choice) {
    chosen_ = choice;
    // i is raised before it is compared, so marks count from 1 as choices do: choice 2 lights the
    // second mark, and 0 puts all of them out.
    for (int32_t i = 0; const auto& mark : marks) mark->SetActive(++i == choice);
  }
  void OnClickSureBtn() {
    if (asking_ && !asking_->Done()) return;
    if (offer_) {
      asking_ = StartRoutine(TakeOffer());
    } else if (!Run::IsCurGrid(*cell_)) {
      // The panel opens anew on arrival, which then takes the branch for the player's own cell and
      // starts Listen.
      ScreenSlot<Walk>::Call(&Walk::StepOnto, cell_,
                             Callback<>(&Scope(), [this] { OnOpen(cell_, nullptr); }));
    } else if (!choices->IsActive()) {
      // With no choices on show the button just accepts what is there, which is an empty answer.
      // With choices, 0 means that none is picked yet and brings only a toast, while the second
      // door is sent as "2".
      asking_ = StartRoutine(Answer(""));
    } else if (chosen_ == 0) {
      Toast("lampTips90");
    } else {
      asking_ = StartRoutine(Answer(Join(chosen_)));
    }
  }

 private:
  static constexpr std::string_view kThanks = "Bag_button_sure";

  // What one stage shows. A part left at its default is hidden, so nothing of the stage before
  // stays on the panel.
  struct View {
    std::string_view text = {}, button = {};
    bool choices = false;
    Shared<RewardData> reward = {};
    int32_t charm = 0;
  };
  void Show(const View& view) {
    content->SetText(TextOf(view.text));
    content->node().SetActive(!view.text.empty());
    choices->SetActive(view.choices);
    // Forgets an earlier pick, which could otherwise be sent as the answer to a new question.
    if (view.choices) OnClickChoose(0);
    reward->node().SetActive(view.reward != nullptr);
    if (view.reward) reward->SetRewardData(view.reward);
    charm->node().SetActive(view.charm > 0);
    if (view.charm > 0) charm->ShowCharm(view.charm);
    sureBtn->node().SetActive(!view.button.empty());
    sureBtn->label->SetText(TextOf(view.button));
  }
  void ShowOutcome(const LampSelectBean& outcome) {
    // From here on CloseClick collects the gift too, so this must be set whichever outcome is
    // shown.
    is_given_ = true;
    constexpr int32_t kThing = 1, kCharm = 2;
    if (outcome.selectIndex == kThing) {
      Show({.text = "lampTips54", .button = kThanks, .reward = EntryAt(ItemsOf(outcome.rewardList), 0)});
    } else if (outcome.selectIndex == kCharm) {
      Show({.text = "lampTips63", .button = kThanks, .charm = EntryAt(ItemsOf(outcome.buffIds), 0)});
    } else {
      Show({.text = "lampTips56", .button = kThanks});
    }
  }
  // Both Listen and Answer end here. Progress 0 asks for a choice and 1 shows what came of it; any
  // other number means that the stranger is done, so the panel closes.
  void ShowStage(int32_t progress, const LampSelectBean& outcome) {
    constexpr int32_t kToChoose = 0, kToTake = 1;
    if (progress == kToChoose)
      return Show({.text = "lampTips55", .button = "Bag_button_sure", .choices = true});
    if (progress == kToTake) return ShowOutcome(outcome);
    ClosePanel();
    AskForCharms();
  }
  // What the stranger gave may have been one.
  static void AskForCharms() { Requests::CG_Get_Layer_Function_Info(kCharms, true); }

  Routine Listen() {
    const auto asking =
        Send<GC_Show_Lattice_Info_Msg>(Requests::CG_Show_Lattice_Info, PosOf(*cell_), std::string());
    const auto info = co_await asking;
    // Without a reply the panel stays as blank as Show({}) left it, and can only be closed.
    if (info) ShowStage(info->progress, *info->lampTypeInfo->selectInfo);
  }
  Routine Answer(std::string answer) {
    const auto asking =
        Send<GC_Finish_Lattice_Info_Msg>(Requests::CG_Finish_Lattice_Info, PosOf(*cell_), answer);
    const auto answered = co_await asking;
    if (answered) ShowStage(answered->progress, *answered->lampTypeInfo->selectInfo);
  }
  Routine TakeOffer() {
    const auto asking =
        Send<GC_Get_Lamp_NPC_Award_Msg>(Requests::CG_Get_Lamp_NPC_Award, *offer_->npcInfo->posInfo);
    const auto taken = co_await asking;
    // When the request fails the panel stays open, so the button can be pressed again.
    if (taken) ClosePanel();
  }

  Field<UILabel> content{"message"};
  Field<Node> choices{"chooseObj"};
  Field<std::vector<Ref<Node>>> marks{"marks"};
  Field<AwardCtrl> reward{"reward"};
  Field<UIEquipmentHouseItem> charm{"charm"};
  Field<UIButton3> sureBtn{"sureBtn"};
  Shared<GridData> cell_;  // null for a gift
  Shared<GC_Lamp_NPC_Award_Msg> offer_;
  // The latest request of the button. Listen isn't kept here, so it doesn't hold back a click.
  Shared<RoutineRun> asking_;
  int32_t chosen_ = 0;
  bool is_given_ = false;  // shows what the stranger gave
};

// A charm that the player has just gained.
class UIEliteTranscriptBuffRewardPanel : public PanelOf<panels::UIEliteTranscriptBuffRewardPanel> {
 public:
  void OnOpen(int32_t charm) override { item->ShowCharm(charm); }

 private:
  Field<UIEquipmentHouseItem> item{"charm"};
};

const PanelClass<UIEliteTranscriptPopup, &UIEliteTranscriptPopup::OnClickTwoBtn_2> kPopup(
    panels::UIEliteTranscriptPopup);
const PanelClass<UIEliteTranscriptNPCTalk, &UIEliteTranscriptNPCTalk::OnClickChoose,
                 &UIEliteTranscriptNPCTalk::OnClickSureBtn>
    kStrangerPanel(panels::UIEliteTranscriptNPCTalk);
const PanelClass<UIEliteTranscriptBuffRewardPanel> kCharmPanel(panels::UIEliteTranscriptBuffRewardPanel);
const PanelSample kPopupSample(panels::UIEliteTranscriptPopup,
                               {.player = "veteran", .before = AskForRun, .args = [] {
                                  // The lambda puts the search off until it is called, because no
                                  // run is known yet when this constant is built.
                                  return Args{FirstCell(Event::Find)};
                                }});
const PanelSample kStrangerSample(panels::UIEliteTranscriptNPCTalk,
                                  {.player = "veteran", .before = AskForRun, .args = [] {
                                     return Args{FirstCell(Event::Stranger)};
                                   }});
const PanelSample kCharmSample(panels::UIEliteTranscriptBuffRewardPanel,
                               {.player = "veteran", .args = [] { return Args{7311}; }});

}  // namespace
}  // namespace game::labyrinth
