/*
 * Plays one trial of a panel in a running game and tells the listener what is wrong with it.
 * TryPanel hands four kinds of trial to other functions and the rest to a Trial, whose Run signs
 * in, opens the panel, looks at it, presses its buttons and closes it. The steps share the game
 * and its log of sent requests, which reading empties, so a step reads it once before a tap to
 * clear it and again afterwards. A step may close the panel, so the later ones ask for it anew and
 * reopen it where they need it.
 */
#include "panels/panel_trial.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "app/sample_session.h"
#include "data/lists.h"
#include "engine/scene/box_collider.h"
#include "engine/ui/button.h"
#include "engine/ui/dump.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/system.h"
#include "engine/ui/toggle.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "net/net_service.h"
#include "panels/ITEMPOPTIPS.h"
#include "panels/UILogPanel.h"
#include "panels/haste_trial.h"
#include "panels/picture_faults.h"
#include "panels/promise_trial.h"
#include "panels/resize_trial.h"
#include "panels/shown_counts.h"
#include "panels/sight.h"
#include "panels/stale_trial.h"
#include "panels/text_faults.h"
#include "panels/tried_panel.h"
#include "shell/input_blocker.h"
#include "shell/texts.h"
#include "support/toasts.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game {
namespace {

// Leave lets this pass twice, so four seconds go by before it judges what is left over.
constexpr double kClosingSeconds = 2;
constexpr double kSentAgainSeconds = 6;  // after which a request goes out once more
constexpr double kGivingUpSeconds = 35;  // the session has asked three times by then
// Whose words go on by themselves.
constexpr std::string_view kTalkers[] = {"City/TeamPanel", "City/UIEliteTranscriptPopup",
                                         "Global/UICombineHornPanel", "Harem/HaremSleepActivityPanel"};
constexpr std::string_view kNoHurry = "Club/ClubWorldBossUIPanel";  // its reward grows until the week ends

// What stands in the panel's fields, and which of its switches are on, by their places.
std::map<std::string, std::string> Choices(const Node& panel) {
  std::map<std::string, std::string> choices;
  for (const UIInput* input : panel.GetComponentsInChildren<UIInput>()) {
    // The number in a stepper is no choice worth keeping, so a refused press may set it back.
    const bool is_count = bool(input->node().GetComponentInParent<CountStepper>());
    if (input->node().IsActiveInScene() && !is_count) choices[PlaceOf(input->node(), panel)] = input->Value();
  }
  for (const UIToggle* toggle : panel.GetComponentsInChildren<UIToggle>()) {
    // Group 0 means that the toggle stands alone. Those of a group switch one another off, so a
    // change there says nothing about a lost choice.
    if (toggle->node().IsActiveInScene() && toggle->group == 0)
      choices[PlaceOf(toggle->node(), panel)] = toggle->Value() ? "on" : "off";
  }
  return choices;
}

// The buttons that hand out something now, by their places.
std::set<std::string> Collectable(const Node& panel) {
  std::set<std::string> places;
  for (const UIButton* button : panel.GetComponentsInChildren<UIButton>()) {
    const auto caption = button->node().GetComponentInChildren<UILabel>();
    // The caption is compared with the text of the current language, so this works in whichever
    // language the trial runs.
    if (button->node().IsActiveInScene() && !button->node().UiHidden() && button->Enabled() && caption &&
        caption->Text() == TextOf("Task_Claim"))
      places.insert(PlaceOf(button->node(), panel));
  }
  return places;
}

bool HasDot(const Node& node) {
  return std::ranges::any_of(node.GetComponentsInChildren<DotMark>(),
                             [](const DotMark* dot) { return dot->Running() && !dot->node().UiHidden(); });
}

class Trial {
 public:
  Trial(RunningGame& game, const std::string& id, const PanelTrial& trial, const TrialListener& listener)
      : game_(game), id_(id), trial_(trial), listener_(listener) {}

  void Run(ServerProcess& server) {
    // The size is set before anything opens, so that the panel is laid out for the screen of this
    // trial.
    MainScreen().pixel_width = trial_.screen.pixel_width;
    MainScreen().pixel_height = trial_.screen.pixel_height;
    Begin("signing in");
    // With empty lists, a panel that has no sample of its own is tried by a player who owns
    // nothing; one with a sample keeps the player of that sample.
    const bool owns_nothing = trial_.serving == Serving::EmptyLists && !PanelSample::Has(id_);
    game_.SignIn(owns_nothing ? "newcomer" : PanelSample::Of(id_).player, server);
    SwitchLanguage();
    Begin("opening");
    panel_.Prepare();
    // This comes after signing in and preparing, which would otherwise meet the refusals or the
    // silence meant for the panel.
    game_.Serve(trial_.serving);
    if (trial_.kind == PanelTrial::ReadsNames) return ReadNames();
    // Toasts are caught from before the opening; Press empties the catch before each button.
    if (trial_.serving == Serving::Refusing) tips_.emplace();
    Open();
    // Both branches have to be void, hence the void() for panels whose words change without any
    // answer.
    if (trial_.kind == PanelTrial::Waits) return Contains(kTalkers, id_) ? void() : FindHastyWords();
    if (Panel()) {
      Look();
      if (trial_.kind == PanelTrial::Presses && trial_.serving == Serving::Usual) {
        TapCells();
        TurnTabs();
      }
      // Turning the tabs may have closed the panel, so it is asked for again.
      if (trial_.kind == PanelTrial::Presses && Panel())
        panel_.PressEach([this](const std::string& path) { Press(path); });
      // A question counts as a trade even if nothing was dealt, since the presses here close it
      // without agreeing.
      if (asks_ || !game_.Dealings().empty()) listener_.trades();
    } else if (trial_.serving == Serving::Usual) {
      listener_.finds("it does not open, or closes at once");
    }
    // This has to come before Leave, because it is what brings the answers back and ends the
    // waiting.
    if (trial_.serving == Serving::Silent) WaitInVain();
    if (trial_.kind == PanelTrial::Presses) Leave();
    Begin("ending");
  }

 private:
  void Begin(const std::string& step) {
    // Errors that have gathered belong to the step before, so they are told before the listener
    // hears of the new one.
    for (const std::string& error : game_.TakeErrors()) {
      // With a silent server, the session logs each transaction that it gives up.
      if (trial_.serving != Serving::Silent || error.find("got no answer") == error.npos)
        listener_.finds(error);
    }
    listener_.begins(step);
  }

  void SwitchLanguage() {
    // Read before the switch, since the check below can tell a change only by comparing.
    const std::string before = TextOf("Login_LanguageTitle");
    if (Localization::SetLanguage(trial_.language)) return;
    game_.Settle();
    if (TextOf("Login_LanguageTitle") == before)
      listener_.finds("Login_LanguageTitle says what it said in the language before");
  }

  Ref<UIPanelCtrlBase> Panel() const { return panel_.Panel(); }
  void Open() { panel_.Open(); }
  void CloseOthers(bool itself_too) { panel_.CloseOthers(itself_too); }

  void Look() {
    ReadTexts();
    // Refused, unanswered or empty requests leave lists and pictures bare for good reason, so
    // these are judged with the usual answers alone.
    if (trial_.serving == Serving::Usual) {
      FindEmptyLists();
      for (const std::string& fault : PictureFaults(Panel()->node())) listener_.finds(fault);
      if (trial_.kind == PanelTrial::Presses) {
        for (const std::string& fault : CountFaults(id_, Panel()->node())) listener_.finds(fault);
      }
    }
    for (const std::string& path : panel_.Buttons()) {
      // A button that exists but has no point for a finger is not reported as reached.
      if (const auto node = panel_.Find(path); node && PointToTap(*node)) listener_.reaches(path);
    }
  }

  // A blank screen looks sound to every other check.
  void FindEmptyLists() {
    for (const UISuperGrid* list : Panel()->node().GetComponentsInChildren<UISuperGrid>()) {
      const Node& node = list->node();
      if (node.IsActiveInScene() && !node.UiHidden() && list->itemInfoCount() == 0)
        listener_.finds(Join("the list ", node.Name(), " has no items"));
    }
  }

  // What players wrote is no markup, and can be read however wide it is.
  void ReadNames() {
    game_.SignInAgain();
    panel_.Prepare();
    Open();
    // Cuts the first tag off the name: "[x]Ann" would leave "Ann".
    const std::string_view name = kTaggedName.substr(kTaggedName.find(']') + 1);
    if (!Panel()) return;
    for (const UILabel* label : Panel()->node().GetComponentsInChildren<UILabel>()) {
      // A label that does not say whether it reads markup counts as one that does.
      const std::string text = label->Get("markup").Or(true) ? WithoutMarkup(label->Text()) : label->Text();
      const size_t at = text.find(name);
      // With the name "[x]Ann", a label that keeps the brackets has a "]" right before "Ann". One
      // that takes them for markup shows "Ann" alone; the text before it is then empty, does not
      // end with "]", and the fault is told.
      if (at != text.npos && !text.substr(0, at).ends_with(']'))
        listener_.finds(Join("the label ", PlaceOf(label->node(), Panel()->node()),
                             " takes a name's brackets for markup"));
    }
    ReadTexts();
  }

  void ReadTexts() {
    if (!Panel()) return;
    for (const std::string& fault : TextFaults(Panel()->node())) listener_.finds(fault);
  }

  // What is true for the first cell of a list holds for the second, and a cell that does something gets the
  // tap.
  void TapCells() {
    // Paths are kept instead of pointers, because a tap may close the panel and the next one then
    // works on newly opened nodes.
    std::vector<std::string> lists;
    for (const UISuperGrid* list : Panel()->node().GetComponentsInChildren<UISuperGrid>()) {
      if (list->node().IsActiveInScene() && list->itemInfoCount() > 1)
        lists.push_back(list->node().Path().substr(Panel()->node().Path().size() + 1));
    }
    for (const std::string& list : lists) {
      Begin("tapping cells of " + list);
      const Response first = Tap(list + "/0"), second = Tap(list + "/1");
      // In a ranking the second may be the player himself, on whom a tap does nothing.
      if (first == Response::Acts && second == Response::None && Tap(list + "/2") != Response::Acts)
        listener_.finds("its second cell answers no tap");
    }
  }

  // Acts means that something opened, the panel closed or a request went out; Changes, that merely
  // the look of the screen differs; None, that neither happened.
  enum class Response { None, Changes, Acts, Unknown };

  // Unknown if no finger reaches the cell.
  Response Tap(const std::string& path) {
    // A pop-up left from the tap before would cover the cell, and would be counted as opened by
    // this one.
    EndPopUps();
    if (!Panel()) Open();
    const Ref<Node> cell = Panel() ? Panel()->node().Find(path) : nullptr;
    const auto point = cell ? PointToTap(*cell) : std::nullopt;
    if (!point) return Response::Unknown;
    const auto item = cell->GetComponent<UISuperGridItemCtrl>();
    // The cell has a handler of its own, so a tap on it is meant to do something.
    const bool is_chosen =
        item && (item->handlers.onClickAction || !item->handlers.clickFunctionName.empty());
    // True if the finger meets something other than the cell itself, such as an icon that lies on
    // it. This must be asked before the tap, which may change what lies there.
    const bool is_covered = PointerEvents::Current().HitAt(*point).node != &*cell;
    game_.Sent();
    const std::string before = DumpWidgets();
    game_.Tap(cell->Path());
    const std::set<std::string> opened = panel_.Others();
    // The cell has a handler, yet the tap went to what covers it and opened nothing but the tip.
    if (is_chosen && is_covered && opened == std::set{std::string(panels::ITEMPOPTIPS)})
      listener_.finds("a tap on a cell only tells what its icon is");
    // The log was emptied before the tap, so whatever it holds now was sent by this tap.
    const bool acts = !opened.empty() || !Panel() || !game_.Sent().empty();
    const Response response = acts                      ? Response::Acts
                              : DumpWidgets() != before ? Response::Changes
                                                        : Response::None;
    EndPopUps();
    if (!Panel()) Open();
    return response;
  }

  // What can be collected on one tab has a dot there while another one is open.
  void TurnTabs() {
    if (id_ == kNoHurry) return;
    Begin("turning its tabs");
    if (!Panel()) Open();
    // Looked up anew each time, since a tap may close the panel and make its bars invalid. A
    // closed panel yields no bars, which ends the loops.
    const auto bars = [this] {
      return Panel() ? Panel()->node().GetComponentsInChildren<UITabCtrl>() : std::vector<UITabCtrl*>();
    };
    struct Look {
      std::set<std::string> collectable;
      std::vector<bool> dots;  // by tab
    };
    for (size_t number = 0; number < bars().size(); ++number) {
      std::map<std::string, Look> looks;  // by the open tab
      std::vector<std::string> names;
      for (size_t tab = 0; number < bars().size() && tab < bars()[number]->cellList.size(); ++tab) {
        const Ref<UITabCellCtrl> cell = bars()[number]->cellList[tab];
        // The number keeps tabs with equal names apart. Inactive tabs are named as well, so that a
        // place in names is also a place in dots.
        names.push_back(cell->node().Name() + " " + std::to_string(tab + 1));
        if (!cell->node().IsActiveInScene()) continue;
        PointerEvents::Notify(&cell->node(), &PointerTarget::OnClick);
        game_.Settle();
        game_.Pass(TriedPanel::kPressSeconds);
        CloseOthers(false);
        // The tap has closed the panel or taken this bar away, so there is nothing left to look
        // at.
        if (number >= bars().size()) break;
        const UITabCtrl& bar = *bars()[number];
        // A tab that did not open, for instance because it is locked, gets no entry in looks and
        // is not judged below.
        if (bar.curSelect() != static_cast<int>(tab)) continue;
        Look& look = looks[names.back()];
        look.collectable = Collectable(Panel()->node());
        // One entry for each cell, inactive ones too, to match the numbering of names.
        for (const auto& each : bar.cellList) look.dots.push_back(HasDot(each->node()));
      }
      for (size_t tab = 0; tab < names.size(); ++tab) {
        for (const auto& [open, look] : looks) {
          // A tab is not compared with itself, nor if it never opened. As contains is asked first,
          // the lookup below adds nothing to the map that is being walked.
          if (open == names[tab] || !looks.contains(names[tab]) || look.dots.at(tab)) continue;
          // If the first tab offers a and the second a and b, then b is hidden while the first is
          // open. Without a dot on the second tab at that time, the player is not told of b.
          std::set<std::string> hidden = looks[names[tab]].collectable;
          for (const std::string& seen : look.collectable) hidden.erase(seen);
          if (hidden.empty()) continue;
          listener_.finds(
              Join("no dot on ", names[tab], " tells that ", *hidden.begin(), " can be collected there"));
          // One fault for a tab is enough, even if it lacks its dot beside several others.
          break;
        }
      }
    }
  }

  void Press(const std::string& path) {
    Begin("pressing " + path);
    const Ref<Node> node = panel_.Find(path);
    const bool is_icon = trial_.serving == Serving::Usual && node && node->GetComponent<UIIconCtrl>();
    // FindSecondEffects counts all that is open and sent, so both start from nothing.
    if (is_icon) {
      EndPopUps();
      game_.Sent();
    }
    std::map<std::string, std::string> choices;
    if (trial_.serving == Serving::Refusing) {
      // The fields are filled before Choices records them, so that there is something to lose.
      // What the filling itself sends or says is cleared next.
      WriteEverywhere();
      choices = Choices(Panel()->node());
      game_.Sent();
      tips_->texts.clear();
    }
    panel_.Press(path);
    if (is_icon) FindSecondEffects();
    // A press that sends nothing was not refused anything, so its toasts and changes are its own
    // affair.
    if (trial_.serving == Serving::Refusing && !game_.Sent().empty()) FindFalseSuccess(choices);
    // Has to be asked before CloseOthers takes the question away.
    asks_ |= panel_.Others().contains(std::string(panels::UILogPanel));
    CloseOthers(false);
    ReadTexts();
    // Leaves the panel open for the next button.
    if (!Panel()) Open();
  }

  void WriteEverywhere() {
    for (UIInput* input : Panel()->node().GetComponentsInChildren<UIInput>()) {
      // Fields that already hold something keep it; the others get a "1", which reads as a number
      // and as a text.
      if (input->node().IsActiveInScene() && input->Value().empty()) input->SetValue("1");
    }
  }

  // The server has refused what the press asked for.
  void FindFalseSuccess(const std::map<std::string, std::string>& before) {
    const std::string refusal = TextOf("error_not_possible");
    // That an order is under way, and that the wheel is at rest.
    const std::string no_thanks[] = {TextOf("直充通道。。。"), TextOf("advertTips15")};
    const bool told = std::ranges::count(tips_->texts, refusal) > 0;
    // Without the refusal among the toasts, nothing shows that the server turned this request
    // down.
    if (!told) return;
    for (const std::string& text : tips_->texts) {
      if (text != refusal && !Contains(no_thanks, text))
        listener_.finds(Join("refused, it says \"", text, "\""));
    }
    if (!Panel()) {
      // Choices writes switches as "on" or "off", so other values come from a field. Closing loses
      // what was written, while a switch is quickly set again.
      const auto is_text = [](const auto& choice) { return choice.second != "on" && choice.second != "off"; };
      if (std::ranges::any_of(before, is_text)) listener_.finds("refused, it closes with what was written");
      return;
    }
    const auto now = Choices(Panel()->node());
    for (const auto& [place, choice] : before) {
      // Places that have gone from the panel are passed over. A field that held "1" and is now
      // empty is told as changed from "1" to "".
      if (now.contains(place) && now.at(place) != choice)
        listener_.finds(
            Join("refused, ", place, " changes from \"", choice, "\" to \"", now.at(place), "\""));
    }
  }

  // One prize may follow another.
  void EndPopUps() {
    // A bound, so that pop-ups which keep following one another cannot hold up the trial.
    constexpr int kMost = 10;
    for (int closed = 0; closed < kMost; ++closed) {
      game_.Settle();
      if (panel_.Others().empty()) return;
      CloseOthers(false);
    }
  }

  // An icon in a row tells what it is, or does what the row does.
  void FindSecondEffects() {
    std::vector<std::string> sent = game_.Sent();
    // Sorting brings equal requests together: a, b, a becomes a, a, b, where adjacent_find meets
    // the pair.
    std::ranges::sort(sent);
    if (const auto twice = std::ranges::adjacent_find(sent); twice != sent.end())
      listener_.finds(Join("one tap sends twice ", *twice));
    const std::set<std::string> opened = panel_.Others();
    if (opened.contains(std::string(panels::ITEMPOPTIPS)) && opened.size() > 1)
      listener_.finds("one tap shows a tip and opens something else");
  }

  // What a screen says while it waits for its data has to be true afterwards, too.
  void FindHastyWords() {
    // Taken before the answers are let through. The next six seconds make the waiting request go
    // out again, and one more lets the panel show what came.
    const std::set<std::string> before = Sentences();
    game_.Serve(Serving::Usual);
    game_.Pass(kSentAgainSeconds);
    game_.Settle();
    game_.Pass(1);
    const std::set<std::string> after = Sentences();
    for (const std::string& sentence : before) {
      // If the panel has closed meanwhile, its sentences are gone for another reason and none is
      // told.
      if (Panel() && !after.contains(sentence)) listener_.finds(Join("it says too soon \"", sentence, "\""));
    }
  }
  std::set<std::string> Sentences() const {
    std::set<std::string> sentences;
    for (const VisibleWidget& widget : VisibleWidgets()) {
      const bool is_own = Panel() && widget.node->IsUnder(&Panel()->node());
      // More than one space means at least three words, so "Please wait" is no sentence here.
      // Texts with digits are left out, since counts and clocks change by themselves.
      const bool is_sentence = std::ranges::count(widget.text, ' ') > 1 &&
                               widget.text.find_first_of("0123456789") == std::string::npos;
      if (is_own && widget.type == "UILabel" && is_sentence) sentences.insert(widget.text);
    }
    return sentences;
  }

  // Then the player reconnects, and the answers come after all.
  void WaitInVain() {
    Begin("waiting for answers");
    game_.Pass(kGivingUpSeconds);
    const PointerEvents& pointer = PointerEvents::Current();
    // Judged while the server is still silent, after the session has given up. A block held
    // together with urgent is accepted.
    if (pointer.ignoreAll.Held() && !pointer.urgent.Held()) listener_.finds("touches stay blocked");
    // Answers have to be on again before the resending, or the requests would go unanswered once
    // more.
    game_.Serve(Serving::Usual);
    NetService::Current().ResendExceptionPackage();
    game_.Settle();
    // Late answers may open something over the panel.
    CloseOthers(false);
    game_.Settle();
  }

  void Leave() {
    Begin("closing");
    for (int round = 0; round < 2; ++round) {  // a closing panel may open another
      CloseOthers(true);
      game_.Pass(kClosingSeconds);
    }
    const std::pair<bool, std::string_view> leftovers[] = {
        {PointerEvents::Current().ignoreAll.Held() || !PointerEvents::Current().Enabled(),
         "touches stay blocked"},
        {ForceInputCtrl::IsActive(), "the input blocker stays up"},
        {UiContext::Current().drags.Held(), "drags stay blocked"},
        {World::Current().Clock().scale == 0, "the game stays paused"}};
    // Told after both rounds, so that a block held during a closing movement has had time to end.
    for (const auto& [left, fault] : leftovers) {
      if (left) listener_.finds(std::string(fault));
    }
    FindSubscriptions();
  }

  // Those that end only with the closed panel's nodes, and those that every opening adds to.
  void FindSubscriptions() {
    // Closes the panel together with its nodes, gives the game two frames to clear up, and returns
    // the subscriptions that are left.
    const auto destroyed = [this] {
      ManagerOf(id_).ClosePanel(id_, true);
      CloseOthers(true);
      game_.Frames(2);
      return DynamicDataCenter::Current().SubscribedTypes();
    };
    // Must be read before destroyed() runs: what is here but not in once ended with the nodes and
    // not with the closing.
    const std::vector<DataType> closed = DynamicDataCenter::Current().SubscribedTypes();
    const std::vector<DataType> once = destroyed();
    ReportSurplus(closed, once);
    if (trial_.serving != Serving::Usual) return;
    Begin("opening again");
    Open();
    // The panel has now been opened and destroyed a second time. If more subscriptions are left
    // than after the first time, each opening leaves some behind.
    ReportSurplus(destroyed(), once);
  }

  void ReportSurplus(const std::vector<DataType>& more, const std::vector<DataType>& fewer) {
    for (const DataType type : more) {
      // Counts are compared, since a type may be subscribed to several times by rights: with 5, 5,
      // 7 against 5, 7, type 5 is told and 7 is not.
      if (std::ranges::count(more, type) <= std::ranges::count(fewer, type)) continue;
      listener_.finds(Join("a subscription to EmDataType ", static_cast<int>(type), " outlives the panel"));
    }
  }

  // The trial keeps references to what TryPanel was given, so it must not outlive that call.
  RunningGame& game_;
  const std::string& id_;
  const PanelTrial& trial_;
  const TrialListener& listener_;
  // Built from game_ and id_, so it has to be declared after them.
  TriedPanel panel_{game_, id_};
  bool asks_ = false;
  // Empty unless the trial refuses; Press uses it under that same condition.
  std::optional<CaughtToasts> tips_;  // while all is refused
};

}  // namespace

void TryPanel(RunningGame& game, ServerProcess& server, const std::string& id, const PanelTrial& trial,
              const TrialListener& listener) {
  // Presses, Looks, Waits and ReadsNames go on to Trial below. The page is passed to two kinds
  // only; the others take no notice of it.
  if (trial.kind == PanelTrial::LeavesOpen) return TryLeftOpen(game, server, id, listener);
  if (trial.kind == PanelTrial::Pays) return TryPromises(game, server, id, trial.page, listener);
  if (trial.kind == PanelTrial::Hurries) return TryHaste(game, server, id, trial.page, listener);
  if (trial.kind == PanelTrial::Resizes) return TryResizing(game, server, id, listener);
  Trial(game, id, trial, listener).Run(server);
}

}  // namespace game
