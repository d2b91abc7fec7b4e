/*
 * Runs the board on which a piece walks as far as the dice say. A click blocks further touches and
 * sends a request; the server's answer starts a routine that rolls the dice, moves the piece cell
 * by cell, shows what was found and then asks for fresh details. Those details redraw the panel
 * and put the piece where the server has it. While walks_ is set the routine owns the board and
 * the piece, so a redraw leaves them alone and no details are asked for.
 */
#include <algorithm>
#include <cmath>

#include "data/happy_go/happy_go.h"
#include "data/items/cost.h"
#include "data/items/item_tips.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/OperationActivityReward.h"
#include "data_types/OperationHappyGoDetail.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/reward_state.h"
#include "features/city/public/timed_event.h"
#include "features/happy_go/board.h"
#include "features/happy_go/public/dice.h"
#include "features/offers/public/box_row.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationHappyGoPanel.h"
#include "panels/OperationHappyGoPanel_mora.h"
#include "shell/ask.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/happy_go.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/reward_list.h"
#include "widgets/texts/count_down_timer.h"

namespace game::happy_go {
namespace {

constexpr float kPitch = 106;  // from cell to cell

struct RoadLook {
  Road road;
  std::string_view sprite;
};
// Roads that are missing here get no sprite. Item shows its item instead, and Start shows neither.
constexpr RoadLook kLooks[] = {
    {Road::Again, "items/dice"}, {Road::Duel, "marks/attack"}, {Road::Double, "marks/star"}};

// A cell of the board: a thing to win, or something that happens there.
class RoadCell : public Component {
 public:
  // The same cell is shown again with another row in the next round, so both pictures are switched
  // on or off each time. Only the pointer to the row is kept, which must stay valid as long as the
  // cell can be clicked.
  void Show(const HappyGoTemplateVO& row) {
    row_ = &row;
    const auto look = std::ranges::find(kLooks, Road{row.roadType}, &RoadLook::road);
    const bool is_item = Road{row.roadType} == Road::Item;
    itemCtrl->node().SetActive(is_item);
    if (is_item) itemCtrl->SetInfo(row.itemId, row.itemType, row.itemNum);
    specialSprite->node().SetActive(look != std::end(kLooks));
    if (look != std::end(kLooks)) specialSprite->SetSprite(look->sprite);
  }
  void OnSpecialSpriteClicked() {
    if (row_) Toast(Join("HappyGo_Tips", row_->roadType));
  }

 private:
  Field<UIIconCtrl> itemCtrl{"item"};
  Field<UISprite> specialSprite{"special"};
  Ptr<const HappyGoTemplateVO> row_;
};
const ComponentClass<RoadCell, &RoadCell::OnSpecialSpriteClicked> kCellClass;

// A board on which the player throws the dice. The server knows where the piece stands.
class UIOperationHappyGoPanel : public PanelOf<panels::OperationHappyGoPanel>, public HappyGoScreen {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::HAPPYGO)) return;
    // The result of a throw reaches this panel through the HappyGoScreen interface, so the panel
    // has to be registered before a throw is possible.
    Keep(ScreenSlot<HappyGoScreen>::Fill(*this));
    // Clears what an earlier opening may have left: a routine, the walking flag or the block on
    // touches.
    Stop();
    // Forgets the duel that was opened before, so that one still pending opens again with the
    // panel.
    duel_ = 0;
    Watch(EmDataType::OperationHappyGoDetail, &UIOperationHappyGoPanel::Redraw);
    // A collected reward changes the boxes, so the details are asked for again.
    Listen(EmDataType::OperationActivityReward, &UIOperationHappyGoPanel::Ask);
    AskWith(&UIOperationHappyGoPanel::Ask);
  }
  void OnClose() override { Stop(); }

  void OnPlayBtnClicked() {
    // Nothing happens before the details are there, during a throw, or once all rounds are walked.
    if (!Detail() || touches_ || place_.done) return;
    // A pending duel comes before the next throw, so the click leads back to it.
    if (Detail()->fingerGuessingId > 0) return Open(panels::OperationHappyGoPanel_mora);
    // The item is checked only when no free throw is left.
    if (FreeThrows() < 1 && !Top().Check()) return;
    // Taken before the request is sent, so that a second click can't send another one.
    touches_ = BlockTouches();
    // What was thrown comes before the end of the request.
    ActivityCGMessage::CG_HappyGo_Dice(true, {&Scope(), [this](const RequestEnd&) {
                                                // If no walk is under way when the request ends,
                                                // nothing else would lift the block. During a walk,
                                                // Throw() does it at its end.
                                                if (!walks_) Stop();
                                              }});
  }
  void OnPlayResultReceivedFromSvr(const Shared<GC_HappyGo_Dice_Msg>& thrown) override {
    // Started under the name that Stop() uses to end it.
    StartRoutine(Throw(thrown->stepNum), "throw");
  }

 private:
  static const Shared<GC_Show_HappyGo_ActivityDetail_Msg>& Detail() {
    return HappyGoDataCenter::GetHappyGoDetail();
  }
  // Reads the details, so they must be there. With 3 free throws a day and a count of 1, 2 are
  // left; 0 or less means that a throw costs an item.
  static int32_t FreeThrows() { return StaticDataCenter::GetConstVO()->happyGOFreeTime - Detail()->count; }
  static Cost Top() { return {EItemType::NormalItem, StaticDataCenter::GetConstVO()->happyGOItemId, 1}; }
  void Ask() {
    // An answer during the walk would be of no use for the board. Throw() asks once it is over.
    if (!walks_) HappyGoDataCenter::RequestDataFromServer();
  }
  // Ends a throw at whatever point it is: the routine, the flag, and the block, which is lifted by
  // letting go of the token.
  void Stop() {
    StopRoutine("throw");
    walks_ = false;
    touches_ = nullptr;
  }

  void Redraw() {
    content->SetActive(!!Detail());
    if (!Detail()) return;
    activities::CloseAtEnd(*countDownTimer, Detail()->endTime);
    ShowThrows();
    ShowHero();
    ShowRewards();
    // The details may already hold the place where the walk will end. Going on here would make the
    // piece jump there at once.
    if (walks_) return;
    // If the table has no such row, the piece stays where it was.
    if (const auto row = HappyGoTemplateVODataCenter::GetTemplateVO(Detail()->gridId, true))
      place_ = PlaceOf(*row);
    ShowBoard();
    MovePiece(PositionOf(place_.cell, kPitch));
    const int32_t duel = Detail()->fingerGuessingId;
    // Opens the panel once for each duel. If the id goes from 0 to 5 it opens, a further redraw
    // with 5 does nothing, and a return to 0 makes it ready for the next. As this comes after the
    // return for walks, a duel waits until the piece has arrived.
    if (std::exchange(duel_, duel) != duel && duel > 0) Open(panels::OperationHappyGoPanel_mora);
  }
  void ShowThrows() {
    const int32_t free = FreeThrows();
    throws->SetText(free > 0 ? TextOf("HappyGo_RemainFreeTimes", free)
                             : TextOf("HappyGo_Dice", Top().Owned()));
    freeThrow->SetActive(free > 0);
  }
  void ShowHero() {
    const auto hero = HappyGoDataCenter::GetFavorHeroVO();
    portrait->node().SetActive(!!hero);
    if (hero) portrait->SetPortrait(*hero);
    constexpr int32_t kTaken = 2;
    std::vector<RewardLine> steps;
    for (const auto& step : ItemsOf(HappyGoDataCenter::GetFavorRewardDataList())) {
      // The first flag is false throughout, so a step is shown as taken or not, but not as one to
      // collect.
      steps.push_back({.id = step->activityItemId,
                       .rewards = step->itemRewardList,
                       .state = RewardLine::StateOf(false, step->rewardState == kTaken),
                       .need = static_cast<int64_t>(HappyGoDataCenter::GetFavorValue(*step))});
    }
    favour->Show(Detail()->favor, steps);
  }
  void ShowRewards() {
    Rewards collected;
    // A code is a row's id, raised by `chance` if the reward was doubled. CollectedReward() takes
    // it apart.
    for (const int32_t code : ItemsOf(Detail()->allReward))
      collected.push_back(CollectedReward(code, StaticDataCenter::GetConstVO()->chance));
    found->SetActive(!collected.empty());
    awardGrid->ShowAwards(collected.Merged().ToRewardData());
    std::vector<offers::BoxLook> looks;
    for (const auto& box : ItemsOf(Detail()->activityItemBeanList)) {
      const Rewards rewards(box->itemRewardList);
      // Both numbers come as texts. The count is capped, so 12 throws for a box that needs 10 read
      // as 10 of 10.
      const int32_t needed = IntOrZero(box->progress), thrown = std::min(IntOrZero(box->param), needed);
      looks.push_back({rewards.empty() ? "" : CaptionOf(rewards.front()),
                       activities::StateOf(box->rewardState), TextOf("HappyGo_After", thrown, needed)});
    }
    boxes->onSelect = {this, &UIOperationHappyGoPanel::OnBox};
    boxes->Show(looks, -1);
  }
  static std::string CaptionOf(const Amount& reward) {
    return Format("{0} ×{1:N0}", GetCommonItemInfo(reward.kind, reward.id).myName, reward.count);
  }
  // A box that is ready is collected. Any other shows what its first reward is, if it has one.
  void OnBox(int32_t place) {
    const auto box = EntryAt(ItemsOf(Detail()->activityItemBeanList), place);
    if (!box) return;
    if (activities::StateOf(box->rewardState) == RewardState::Collect)
      return ActivityCGMessage::CG_Get_ActivityReward(Detail()->activityId, box->activityItemId, 1, true);
    if (!ItemsOf(box->itemRewardList).empty())
      MUtils::ShowItemPoptips(box->itemRewardList->front(), &boxes->node());
  }

  // Shows the round in place_, which must be set before the call.
  void ShowBoard() {
    round->SetText(TextOf(Join("HappyGo_Round", place_.round)));
    done->SetActive(place_.done);
    throws->SetShown(!place_.done);
    play->node().SetActive(!place_.done);
    for (const HappyGoTemplateVO* row : AllBy<&HappyGoTemplateVO::level>(place_.round)) {
      // The number less one is the index of the copy, so a row outside the board must be left out:
      // a 0 would wrap round to a huge index.
      if (row->number < 1 || row->number > kCells) continue;
      RoadCell& one = cells_.At(static_cast<size_t>(row->number) - 1, cell);
      one.node().SetActive(true);
      one.node().SetPosition(PositionOf(row->number, kPitch));
      one.Show(*row);
    }
  }
  void MovePiece(Vec3 to) {
    constexpr float kAboveMiddle = 26;  // of the cell on which it stands
    piece->SetPosition(to + Vec3{0, kAboveMiddle, 0});
  }

  // The next round's cells lie there as soon as the piece is past the start.
  Routine Throw(int32_t steps) {
    // Set before the first wait, so that a redraw during the roll already leaves the piece alone.
    walks_ = true;
    dice->Roll(steps);
    // Lets the dice come to rest before the piece moves.
    co_await Seconds(DiceCtrl::kSeconds + 0.3);
    // The way is worked out once, from the place before the throw, so place_ can change inside the
    // loop.
    for (const Place& next : Walk(place_, steps)) {
      const Vec3 from = PositionOf(place_.cell, kPitch), to = PositionOf(next.cell, kPitch);
      constexpr float kStepSeconds = 0.35f, kHop = 22;
      Routine hopping = Over(kStepSeconds, [=, this](float done) {
        // Adds an arc to the straight way: no height at either end and the full kHop in the
        // middle, where the sine is 1.
        MovePiece(Lerp(from, to, done) + Vec3{0, std::sin(done * kPi) * kHop, 0});
      });
      co_await std::move(hopping);
      // The end of the last round leads to cell 1 of that same round, so the round's number alone
      // wouldn't show the change.
      const bool new_round = next.round != place_.round || next.done;
      // Must come before ShowBoard(), which reads it.
      place_ = next;
      if (new_round) ShowBoard();
    }
    // Before the new details are asked for, since the reward shown depends on the double flag in
    // the present ones.
    Arrive();
    // Has to come before Ask(), which does nothing as long as walks_ is set.
    Stop();
    Ask();
  }
  // Only announces what the cell means; nothing is sent from here. A duel is left out, as its
  // panel opens from Redraw() when the details arrive.
  void Arrive() {
    const auto row = FirstWhere(AllBy<&HappyGoTemplateVO::level>(place_.round),
                                [this](const auto* one) { return one->number == place_.cell; });
    if (!row || place_.done) return;
    if (Road{row->roadType} == Road::Item) {
      CommonRewardPanel::Clear();
      CommonRewardPanel::AddItem(row->itemType, row->itemId,
                                 row->itemNum * (Detail()->isDouble != 0 ? 2 : 1));
      CommonRewardPanel::ShowList();
    } else if (Road{row->roadType} == Road::Again || Road{row->roadType} == Road::Double) {
      MUtils::ShowNoticeWithoutCancel(TextOf(Join("HappyGo_Tips", row->roadType)));
    }
  }

  Field<Node> content{"content"};
  Field<UICountDownTimer> countDownTimer{"timeLeft"};
  Field<RoadCell> cell{"cell"};
  Field<Node> piece{"piece"};
  Field<DiceCtrl> dice{"dice"};
  Field<UILabel> round{"round"};
  Field<UILabel> throws{"throws"};
  Field<UIButton3> play{"play"};
  Field<Node> freeThrow{"freeThrow"};
  Field<Node> done{"done"};
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<RewardBar> favour{"favour"};
  Field<Node> found{"found"};
  Field<AwardGridCtrl> awardGrid{"awards"};
  Field<offers::BoxRow> boxes{"boxes"};
  // Copies of `cell`, held by the cell's number less one and used again in each round.
  Copies<RoadCell> cells_;
  // Follows the piece step by step during a walk, and is taken from the server's details at other
  // times.
  Place place_;
  int32_t duel_ = 0;  // that has been opened
  bool walks_ = false;
  BlockToken touches_;  // from a throw to the end of the walk
};
const PanelClass<UIOperationHappyGoPanel, &UIOperationHappyGoPanel::OnPlayBtnClicked> kBoardPanel(
    panels::OperationHappyGoPanel);
const PanelSample kBoardSample(panels::OperationHappyGoPanel, {.player = "reveller"});

constexpr city::TimedEvent kHappyGoEvents[] = {{.activity = ActivityType::HAPPYGO, .served = "HappyGo"}};
const city::TimedEvents kHappyGoListed(kHappyGoEvents);

}  // namespace
}  // namespace game::happy_go
