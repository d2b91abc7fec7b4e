/*
 * Runs the money tree screen through a round: choosing a tree, paying, a countdown, the catching
 * game and the award. Answers from the server move it on: the tree info fills the choice, the
 * challenge starts the countdown and the award message shows the result. CatchField advances
 * CatchGame and adds each catch to the gold counter in the data center, from which the claim and
 * the award texts are later drawn. While the countdown or the game runs, new tree info is ignored,
 * leaving needs a confirmation and the end of the event is put off.
 */
#include <algorithm>
#include <cmath>
#include <optional>

#include "data/activities/activity_list.h"
#include "data/charge/charge_data_center.h"
#include "data/lists.h"
#include "data/money_tree/money_tree_data_center.h"
#include "data/under_way.h"
#include "data_types/MoneyTreeChallenge.h"
#include "data_types/MoneyTreeInfo.h"
#include "data_types/MoneyTreeShowAward.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/money_tree/catch_game.h"
#include "features/offers/public/box_row.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MoneyTreePanel.h"
#include "panels/UIHelpPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/rows/money_tree.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/pack_list.h"
#include "widgets/items/price.h"
#include "widgets/live_values.h"

namespace game::money_tree {
namespace {

using Trees = MoneyTreeDataCenter;

// A diamond on its way down, with its value.
class FallingGem : public Component {
 public:
  void Show(const CatchGame::Gem& gem) {
    node().SetActive(true);
    // The game's coordinates are used unchanged, so the parent's origin has to be where CatchGame
    // measures from, the middle of the upper edge.
    node().SetPosition({gem.at.x, gem.at.y, 0});
    text_.Show(*value, "×{0}", gem.value);
  }

 private:
  Field<UILabel> value{"value"};
  NumberText text_;
};
const ComponentClass<FallingGem> kGemClass;

// Where the diamonds fall. A finger anywhere on it moves the pot.
class CatchField : public Component, public PointerTarget {
 public:
  void Begin() {
    pot_at_ = unplayed_ = 0;
    caught_.Forget();
    left_.Forget();
    // Has to come before the game is made, because the game takes the value of each diamond from
    // the data center as it drops.
    Trees::SetMoneyTreeDiamondValues();
    // CatchGame halves the width it is given, so diamonds start within the same range that the pot
    // is held to. A widget 720 wide has a Reach of 260; the game gets 520 and drops between -260
    // and 260.
    game_.emplace(world().Chance(), Trees::State().totalDropCount, Trees::GetCurDropDiamondNum, 2 * Reach());
    Draw();
  }
  // May be called with no game running, as OnClose does.
  void End() {
    game_.reset();
    gems_.HideFrom(0);
  }
  bool IsPlaying() const { return game_.has_value(); }
  Callback<> onOver;

  void OnDrag(Vec2 delta) override {
    // A drag of 40 moves the pot by 60, up to the edge of its range. The widget must be at least
    // 200 wide, or the bounds of the clamp would change places.
    pot_at_ = std::clamp(pot_at_ + delta.x * kDragSpeed, -Reach(), Reach());
  }
  void OnUpdate() override {
    if (!game_ || node().HiddenInTree()) return;  // it waits below another screen
    // The game moves in fixed steps of a thirtieth of a second, whatever the frame rate. A frame
    // of 0.05 seconds plays one step and carries about 0.017 over to the next frame; a slow frame
    // may play several.
    for (unplayed_ += CappedDelta(); unplayed_ >= CatchGame::kStep; unplayed_ -= CatchGame::kStep) {
      const int32_t caught = game_->Step(pot_at_);
      if (caught > 0) Trees::SetCurReceiveGold(Trees::curReceiveGold() + caught);
    }
    Draw();
    // The game is over when the time is up and no diamond is left in the air, so play goes on for
    // a moment after the clock shows 0.
    if (!game_->Over()) return;
    // The game is dropped before the callback, so whoever is called finds IsPlaying() false.
    End();
    onOver();
  }

 private:
  static constexpr float kDragSpeed = 1.5f, kMargin = 100;

  float Reach() const { return node().GetComponent<UIWidget>()->Width() / 2 - kMargin; }
  void Draw() {
    pot->SetPosition({pot_at_, CatchGame::kMouthHeight, 0});
    size_t shown = 0;
    // Copies are matched to diamonds by position in the list, not by identity. When one is caught,
    // those after it move up to other copies, so every copy is filled afresh on each draw and the
    // surplus is hidden.
    for (const CatchGame::Gem& one : game_->Gems()) gems_.At(shown++, gem).Show(one);
    gems_.HideFrom(shown);
    caught_.Show(*caught, Trees::curReceiveGold());
    // Rounded up, so 14.2 seconds left reads 15 and 0 appears only when the time is used up.
    left_.Show(*left, static_cast<int64_t>(std::ceil(game_->Left())));
  }

  Field<FallingGem> gem{"gem"};
  Field<Node> pot{"pot"};
  Field<UILabel> caught{"caught"};
  Field<UILabel> left{"left"};
  Copies<FallingGem> gems_;
  NumberText caught_, left_;
  std::optional<CatchGame> game_;
  float pot_at_ = 0;
  float unplayed_ = 0;  // time that is too short for another step of the game
};
const ComponentClass<CatchField> kFieldClass;

// Trees that rain diamonds when they are shaken, one after the other. The pot to catch them in costs money.
class UIMoneyTreePanel : public PanelOf<panels::MoneyTreePanel> {
 public:
  void OnOpen() override {
    // Nothing is visible until the tree info arrives. This also clears a part left from before,
    // since ReceiveMoneyTreeInfo does nothing while the game, the countdown or the award is
    // showing.
    Show(nullptr);
    Watch(EmDataType::MoneyTreeInfo, &UIMoneyTreePanel::ReceiveMoneyTreeInfo);
    Listen(EmDataType::MoneyTreeChallenge, &UIMoneyTreePanel::ReceiveServerToStart);
    Listen(EmDataType::MoneyTreeShowAward, &UIMoneyTreePanel::ReceiveAwardInfo);
    AskWith(&UIMoneyTreePanel::AskForTrees);
    // Cleared before AwaitEnd is watched, because that can lead to End, which sets it.
    over_ = false;
    Watch(EmDataType::OperationActivityShowItemDetail, &UIMoneyTreePanel::AwaitEnd);
    // Jump events that lack their detail are asked for it, as AwaitEnd can't decide without it.
    for (const auto& event : ListedActivities::GetAllOperationActiveityList()) {
      if (LeadsOn(*event) && !event->activityJumpDetail) activities::RequestDetail(*event, false);
    }
  }
  void OnClose() override {
    field->End();
    round_ = nullptr;
  }
  // A round is paid for, so nobody leaves it by accident.
  void CloseClick() override {
    if (!IsInRound()) return ClosePanel();
    // A second click while the question is still open does not ask again.
    if (!ending_ || ending_->Done()) ending_ = StartRoutine(EndEarly());
  }

  void OnHelpClick() { Open(panels::UIHelpPanel, TextOf("MoneyTree_Help", PriceOf(Pot()))); }
  void OnDoubleChange() { ShowPrice(); }
  void OnStartBtnClick() {
    // Boxes count from 0 and trees from 1. With tree 3 next, the box at index 1 is tree 2 and gets
    // the message for a played tree, while index 3 is tree 4 and is still locked.
    const int32_t chosen = trees->Selected() + 1, next = Trees::State().treeLv;
    if (!Trees::State().isBuyPot) return potOffer->Show(true);
    if (chosen != next)
      return Toast(chosen < next ? "MoneyTree_LastLvTreePlayed" : "MoneyTree_NextLvTreeNeverPlayed");
    // A request that is still under way blocks another one, so a double tap doesn't pay twice. The
    // cost checked is the one that ShowPrice last put on the button.
    if (!asking_ && price->cost().Check())
      GoldtreeCGMessage::CG_Challenge_GoldTree(next, Trees::State().isDouble, true, asking_.Begin());
  }
  void OnBuyMoneyTreePotBtnClick() {
    if (const auto product = Pot()) ChargeDataCenter::ChooseWayToCharge(*product);
  }
  void CloseBuyPotObj() { potOffer->Show(false); }
  // Ends a round however it went: after the award was seen, after a failed claim, or when the
  // tree's row is missing. The award must be hidden before the trees are asked for, since tree
  // info is ignored while it is open.
  void CloseAwardObj() {
    round_ = nullptr;
    if (over_) return activities::LeaveEnded(*this);
    Show(nullptr);
    AskForTrees();
  }

 private:
  // The server takes a round for cut off once the trees are asked for.
  void AskForTrees() {
    if (!asking_ && !IsInRound()) GoldtreeCGMessage::CG_Show_GoldTree(true);
  }
  static bool LeadsOn(const OperationActiviyData& event) {
    return ActivtyTemplateType{event.activityListData->modelType} == ActivtyTemplateType::Jump;
  }
  // Only its detail tells which event leads here.
  void AwaitEnd() {
    const auto leads_here = [this](const auto& event) {
      return event->activityJumpDetail && event->activityJumpDetail->jumpTo == PanelID();
    };
    const auto is_untold = [](const auto& event) { return LeadsOn(*event) && !event->activityJumpDetail; };
    const auto& events = ListedActivities::GetAllOperationActiveityList();
    const auto event = FirstWhere(events, leads_here);
    // The end is certain only when no event leads here and none is still without its detail. If
    // one jump event leads elsewhere and another is untold, the panel stays.
    if (!event && std::ranges::none_of(events, is_untold)) return End();
    activities::WhenEnded(*this, event, {this, &UIMoneyTreePanel::End});
  }
  static ChargeDataCenter::Product Pot() {
    return ChargeDataCenter::GetChargeTemplateVOByStatus(StaticDataCenter::GetConstVO()->moneyTreeStatusId);
  }
  // One part of the screen at a time; null for none.
  void Show(const Node* part) {
    // Plain nodes are compared directly and dialogs by their own node, so passing null matches
    // none and hides all five.
    for (Node* one : {choice.Get(), leadIn.Get(), play.Get()}) one->SetActive(one == part);
    for (InnerDialog* one : {award.Get(), potOffer.Get()}) one->Show(&one->node() == part);
  }

  void ReceiveMoneyTreeInfo() {
    if (play->IsActive() || leadIn->IsActive() || award->IsOpen()) return;
    // An open pot offer stays in front while the pot is not bought; once it is, the choice takes
    // its place.
    if (!potOffer->IsOpen() || Trees::State().isBuyPot) Show(choice.Get());
    const int32_t next = Trees::State().treeLv;  // below 1 once all are shaken
    std::vector<offers::BoxLook> looks;
    for (const MoneyTreeTemplateVO& tree : MoneyTreeTemplateVODataCenter::All()) {
      // With tree 3 next, trees 1 and 2 are marked as collected and the others as not yet.
      const bool shaken = next < 1 || tree.ID < next;
      // No tree gives anything for free.
      looks.push_back(
          {TextOf("MoneyTree_Level", tree.ID), shaken ? RewardState::Collected : RewardState::NotYet});
    }
    trees->onSelect = [this](int32_t) { ShowPrice(); };
    trees->Show(looks, next - 1);
    offer->SetActive(next > 0);
    done->SetActive(next < 1);
    potPrice->label->SetText(PriceOf(Pot()));
    needsPot->SetText(Trees::State().isBuyPot ? "" : TextOf("MoneyTree_NeedsPot", PriceOf(Pot())));
    // Comes after the boxes are shown, because it reads which of them is selected.
    ShowPrice();
  }
  void ShowPrice() {
    const auto tree = Trees::GetMoneyTreeVOBuyLv(trees->Selected() + 1);
    if (!tree) return;
    for (UISprite* shown : {tallTree.Get(), shakenTree.Get()})
      shown->SetSprite(trees->pictures[std::min<size_t>(trees->Selected(), trees->pictures.size() - 1)]);
    Trees::ChoosePlay(twice->Value());
    twiceText->SetText(TextOf(tree->payDiamond > 0 ? "MoneyTree_Double" : "MoneyTree_DoubleForFree",
                              StaticDataCenter::GetPercent(tree->paytimes), tree->payDiamond));
    most->SetText(TextOf("MoneyTree_CanDropTip", tree->dropmax));
    // The surcharge is added while the toggle is on: a tree for 100 with a surcharge of 30 costs
    // 130, otherwise 100.
    price->Show({EItemType::Diamond, 0, tree->useDiamond + (twice->Value() ? tree->payDiamond : 0)});
  }

  void ReceiveServerToStart() {
    // CatchField adds to this counter, so it has to start the round at zero.
    Trees::SetCurReceiveGold(0);
    round_ = StaySignedIn();
    beginning_ = StartRoutine(LeadIn());
  }
  Routine LeadIn() {
    Show(leadIn.Get());
    // Counts 5, 4, 3, 2, 1 with a second for each, so play begins five seconds after the server's
    // answer.
    for (int32_t second = kLeadIn; second > 0; --second) {
      count->SetText(Join(second));
      co_await Seconds(1);
    }
    // The field has to be visible, because a hidden one doesn't advance its game.
    Show(play.Get());
    field->onOver = {this, &UIMoneyTreePanel::Claim};
    field->Begin();
  }
  // The field begins to play inside LeadIn, before that routine is done, so there is no gap
  // between countdown and game in which the round seems to be over.
  bool IsInRound() const { return (beginning_ && !beginning_->Done()) || field->IsPlaying(); }
  Routine EndEarly() {
    // Held until this routine ends, so the game rests while the question is open, whatever the
    // answer.
    const PauseToken pause = PauseGame();
    const auto asking = Ask(TextOf("MoneyTree_AskToEnd"));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    // During the countdown, stopping it keeps the field from starting after the claim. What has
    // been caught so far is then claimed, even if it is nothing.
    beginning_->Stop();
    field->End();
    Claim();
  }
  // Success needs no handling here, as the award message brings up the result. Any other end
  // closes the round, or the player would be left without a screen.
  void Claim() {
    GoldtreeCGMessage::CG_Award_GoldTree(Trees::State().treeLv, Trees::State().isDouble,
                                         Trees::GetPlayOverGoldNum(), true,
                                         {&Scope(), [this](const RequestEnd& end) {
                                            if (end != RequestEnd::Done) CloseAwardObj();
                                          }});
  }
  // A round that is under way still counts.
  void End() {
    over_ = true;
    // During a round or an open award only the flag is set, and CloseAwardObj leaves the panel
    // later.
    if (!IsInRound() && !award->IsOpen()) activities::LeaveEnded(*this);
  }
  void ReceiveAwardInfo() {
    const auto tree = Trees::GetMoneyTreeVO();
    if (!tree) return CloseAwardObj();
    Show(&award->node());
    // The factor is just for its line of text; the total comes from the same call that supplied
    // the claimed amount.
    const int32_t factor = Trees::State().isDouble ? tree->paytimes : tree->freeTimes;
    caughtLine->SetText(Join(Trees::curReceiveGold()));
    factorLine->SetText(TextOf("MoneyTree_Times", StaticDataCenter::GetPercent(factor)));
    totalLine->SetText(Join(Trees::GetPlayOverGoldNum()));
  }

  static constexpr int32_t kLeadIn = 5;  // seconds

  StayToken round_;  // until what was caught has been seen
  Field<Node> choice{"choice"};
  Field<UISprite> tallTree{"tallTree"}, shakenTree{"tree"};
  Field<offers::BoxRow> trees{"boxes"};
  Field<Node> offer{"offer"};
  Field<Node> done{"done"};
  Field<UILabel> most{"most"}, needsPot{"needsPot"};
  Field<UIToggle> twice{"twice"};
  Field<UILabel> twiceText{"twiceText"};
  Field<PriceCtrl> price{"start"};
  Field<Node> leadIn{"leadIn"};
  Field<UILabel> count{"count"};
  Field<Node> play{"play"};
  Field<CatchField> field{"field"};
  Field<InnerDialog> potOffer{"potOffer"};
  Field<UIButton3> potPrice{"buyPot"};
  Field<InnerDialog> award{"award"};
  Field<UILabel> caughtLine{"caughtLine"};
  Field<UILabel> factorLine{"factorLine"};
  Field<UILabel> totalLine{"totalLine"};
  Shared<RoutineRun> beginning_, ending_;  // of a round
  UnderWay asking_;                        // for a round
  bool over_ = false;
};
const PanelClass<UIMoneyTreePanel, &UIMoneyTreePanel::OnDoubleChange, &UIMoneyTreePanel::OnStartBtnClick,
                 &UIMoneyTreePanel::OnBuyMoneyTreePotBtnClick, &UIMoneyTreePanel::CloseBuyPotObj,
                 &UIMoneyTreePanel::CloseAwardObj, &UIMoneyTreePanel::OnHelpClick>
    kTreePanel(panels::MoneyTreePanel);
const PanelSample kTreeSample(panels::MoneyTreePanel, {.player = "reveller"});

}  // namespace
}  // namespace game::money_tree
