/*
 * Shows the festival board and plays out each throw that the server decides. A throw button or the
 * chosen-dice message leads to Throw, which blocks touches and sends the request; the answer
 * starts the Move routine, which rolls the dice, walks the piece and stops at the last cell.
 * Commit then makes the throw final in the store and redraws the board. Until then the store keeps
 * the old position, from which the walk starts. The flag walks_ marks this span: it holds off
 * further throws, board redraws and the end of the festival.
 */
#include <algorithm>
#include <cmath>

#include "data/festival_board/zillionaire_data_center.h"
#include "data/system/system_data_center.h"
#include "data_types/ZillionaireBuyDice.h"
#include "data_types/ZillionaireExecuteEvent.h"
#include "data_types/ZillionaireGiftBag.h"
#include "data_types/ZillionaireInit.h"
#include "data_types/ZillionaireIntegralList.h"
#include "data_types/ZillionaireThrowAnyDice.h"
#include "data_types/ZillionaireThrowDice.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "engine/ui/tween.h"
#include "enums/functions.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/festival_board/board.h"
#include "features/happy_go/public/dice.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BigRichManBuyDice.h"
#include "panels/BigRichManDestinyBall.h"
#include "panels/BigRichManDicePonits.h"
#include "panels/BigRichManGridTipsPanel.h"
#include "panels/BigRichManPopDicePanel.h"
#include "panels/BigRichManReward.h"
#include "panels/ZillionairePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/festival_board.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::festival_board {
namespace {

using Store = ZillionaireDataCenter;
constexpr float kPitch = 104;  // from cell to cell

// A cell of the board. A tap tells what it does.
class ZillionaireGridItem : public Component {
 public:
  void Show(const Shared<ZillionaireGridData>& cell) {
    cell_ = cell;
    const auto& row = cell->gridTemplate;
    // The cell is kept even without a row, but nothing is drawn, and OnClickGrid checks for the
    // row again.
    if (!row) return;
    const int32_t lv = cell->chessGird->level;
    paper->SetImage(row->backTexture);
    picture->SetImage(row->latticeTexture);
    level->SetShown(cell->IsShowLevel);
    level->SetText(TextOf("Level_Cell", lv));
    const int32_t gives =
        cell->gridType == ZillionaireGridType::IntegralGrid ? cell->IntegralNum : cell->ItemNum;
    // The amount is shown only together with the level; other cells get an empty text.
    part::ShowText(count, {cell->IsShowLevel ? Format("{0:N0}", gives) : ""});
    // The effect plays only for a change from a level shown before. From 2 to 3 it is rise, from 3
    // to 2 fall; on the first showing level_ is 0 and neither plays.
    if (level_ > 0 && lv != level_) (lv > level_ ? rise : fall)->Play();
    level_ = lv;
  }
  void OnClickGrid() {
    if (cell_ && cell_->gridTemplate)
      Open(panels::BigRichManGridTipsPanel, cell_->gridTemplate->tipsName, cell_->gridTemplate->tipsContent,
           Ref<Node>(&node()));
  }

 private:
  Field<UIImageCtrl> paper{"paper"};
  Field<UIImageCtrl> picture{"picture"};
  Field<UILabel> level{"level"};
  Field<UILabel> count{"count"};
  Field<UIParticleEffect> rise{"rise"};
  Field<UIParticleEffect> fall{"fall"};
  Shared<ZillionaireGridData> cell_;
  int32_t level_ = 0;  // that was shown last
};

// A picture with some words that goes its way and is gone.
class ZillionaireAwardPopPanel : public Component {
 public:
  void Fly(int32_t image, std::string_view text, Vec3 from, Vec3 to, float seconds) {
    node().SetActive(true);
    // The start is set before the tween begins, which is given only the destination.
    node().SetPosition(from);
    picture->SetImage(image);
    part::ShowText(words, {text});
    TweenPosition::Start(node(), seconds, to);
    StartRoutine(End(seconds), "end");
  }

 private:
  Routine End(float seconds) {
    co_await Seconds(seconds);
    node().SetActive(false);
  }

  Field<UIImageCtrl> picture{"picture"};
  Field<UILabel> words{"words"};
};

// A round course of cells. The server throws the dice, and tells what comes of it.
class ZillionairePanel : public PanelOf<panels::ZillionairePanel> {
 public:
  void OnOpen() override {
    // Clears whatever an earlier opening left of a walk or a touch block.
    Stop();
    over_ = false;
    if (Store::State().ZillionaireCountdown.Passed()) return HandleActivityEnd();
    // Stays hidden until the first board data arrives and RefreshPanel shows it.
    content->SetActive(false);
    dice->Show(happy_go::DiceCtrl::kSides);
    Watch(EmDataType::ZillionaireInit, &ZillionairePanel::RefreshPanel);
    Watch(EmDataType::ZillionaireBuyDice, &ZillionairePanel::ShowCounts);
    Watch(EmDataType::ZillionaireGiftBag, &ZillionairePanel::ShowGiftBags);
    Watch(EmDataType::ZillionaireIntegralList, &ZillionairePanel::ShowCounts);
    Listen(EmDataType::ZillionaireThrowDice, &ZillionairePanel::OnThrown);
    Listen(EmDataType::ZillionaireThrowAnyDice, &ZillionairePanel::HandleClickAnyDice);
    // This is how a move that stopped for the destiny ball gets committed. Outside a move Commit
    // does nothing.
    Listen(EmDataType::ZillionaireExecuteEvent, &ZillionairePanel::Commit);
    AskWith(&ZillionairePanel::Ask);
  }
  // What was thrown is the player's, seen or not.
  void OnClose() override {
    // Has to be read before Stop, which clears walks_.
    if (walks_) Store::CommitThrow();
    Stop();
  }

  void OnClickNormalDice() {
    if (Store::State().NormalDiceNum < 1) return Toast("chessPlay24");
    Throw(ZillionaireMessageType::ThrowNormalDice, 0);
  }
  void OnClickAnyDice() {
    if (Store::State().AnyDiceNum < 1) return Toast("Board_NoChosen");
    Open(panels::BigRichManDicePonits);
  }
  void OnClickBuyDice() {
    if (Store::State().AlreadyBuyDiceNum >= Rules().purchaseCap) return Toast("chessPlay23");
    Open(panels::BigRichManBuyDice);
  }

 private:
  void Ask() {
    // No new board is requested during a walk, whose steps still rest on the position from before
    // the throw.
    if (walks_) return;
    AskForBoard();
    ChessplayCGMessage::CG_ChessPlay_Score_Award_List(true);
  }
  void RefreshPanel() {
    content->SetActive(true);
    activities::ShowTimeLeft(*countDown, Store::State().ZillionaireCountdown.End(),
                             {this, &ZillionairePanel::HandleActivityEnd});
    ShowGiftBags();
    // Time and gift bags may change during a walk, but redrawing the board would pull the piece
    // out of it. Commit redraws it afterwards.
    if (walks_) return;
    ShowBoard();
    // The order matters: AnnounceDice is called only on a new day, and its result decides whether
    // the popup opens.
    if (SystemDataCenter::newDay() && Store::AnnounceDice()) Open(panels::BigRichManPopDicePanel);
  }
  void ShowBoard() {
    for (const auto& data : Store::State().AllGridData) {
      const int32_t id = data->chessGird->grildId;
      // Ids outside 1 to the last cell are skipped. An id of 0 would wrap to a huge index in the
      // next line.
      if (id < 1 || id > Rules().end) continue;
      // The same id gets the same copy each time, so the copy can compare the new level with the
      // one it showed last.
      ZillionaireGridItem& one = cells_.At(static_cast<size_t>(id) - 1, cell);
      one.node().SetActive(true);
      one.node().SetPosition(PositionOf(id, kPitch));
      one.Show(data);
    }
    // Puts the piece on the store's current cell, which after a commit is where the walk ended.
    MovePiece(PositionOf(Store::State().CurrentGridID, kPitch));
    const Destiny* held = DestinyOf(Store::State().CacheEventID);
    part::ShowText(destiny, {held ? TextOf(held->text) : ""});
    ShowCounts();
  }
  void ShowCounts() {
    const auto show = [](UILabel& label, int32_t count) {
      label.SetText(Join(count));
      // A count of 0 is drawn in the colour for what is lacking.
      label.SetColor(count > 0 ? palette::kText : palette::kLack);
    };
    show(*normalDice, Store::State().NormalDiceNum);
    show(*anyDice, Store::State().AnyDiceNum);
    score->SetText(Format("{0:N0}", Store::State().CurrentIntegral));
    rewards->Show(Store::State().CurrentIntegral, PointRewards(Store::State()));
  }
  void ShowGiftBags() { giftBagBtn->SetActive(!Store::State().ZillionaireGiftBagList.empty()); }

  void HandleClickAnyDice(int32_t face) { Throw(ZillionaireMessageType::ThrowAnyDice, face); }
  void Throw(ZillionaireMessageType dice_kind, int32_t face) {
    // A throw is refused while another is being requested or played out.
    if (touches_ || walks_) return;
    if (Store::State().ZillionaireCountdown.Passed()) return HandleActivityEnd();
    touches_ = BlockTouches();
    // What was thrown comes before the end of the request.
    Store::SendZillionaireMessage(dice_kind, face, {&Scope(), [this](const RequestEnd&) {
                                                      // If no walk has begun by now, the request brought
                                                      // no throw, and the touch block has to be lifted
                                                      // here. Otherwise the move lifts it.
                                                      if (!walks_) Stop();
                                                    }});
  }
  void OnThrown(const Shared<GC_ChessPlay_Operate_Msg>& thrown) {
    // Set before the routine starts, so that the end of the request finds it.
    walks_ = true;
    StartRoutine(Move(thrown), "move");
  }
  void Stop() {
    StopRoutine("move");
    walks_ = false;
    // Dropping the token lets touches through again.
    touches_ = nullptr;
  }

  Routine Move(Shared<GC_ChessPlay_Operate_Msg> thrown) {
    const ZillionaireState& board = Store::State();
    // Worked out before the commit, while CurrentGridID is still the cell the piece stands on.
    const std::vector<int32_t> way = WayOf(*thrown, board.CurrentGridID, Rules().end);
    const bool forward = LeadsForward(*thrown);
    dice->node().GetComponent<UISprite>()->SetColor(Store::IsChosen(*thrown) ? palette::kGold : Color());
    // If the store has no dice number, the length of the way stands in: four cells roll a 4.
    dice->Roll(board.ThrowDiceNum > 0 ? board.ThrowDiceNum : static_cast<int32_t>(way.size()));
    co_await Seconds(happy_go::DiceCtrl::kSeconds + 0.3);
    Routine walking = Walk(way, forward);
    co_await std::move(walking);
    const auto landing = way.empty() ? nullptr : Store::GetGridDataByID(way.back());
    // A cell acts only on a piece that came forward to it. An empty way has no landing cell, and
    // the move goes straight on to its commit.
    const bool acts = landing && forward && board.thrown;
    if (acts && landing->gridType == ZillionaireGridType::DestinyGrid) {
      // Touches are freed for the ball's panel, while walks_ stays set, so no other throw can
      // begin before the commit.
      touches_ = nullptr;
      Open(panels::BigRichManDestinyBall);  // which ends the move when it closes
      co_return;
    }
    if (acts && landing->gridType == ZillionaireGridType::SpecialPlaceGrid) Toast("chessPlay32");
    co_await Seconds(0.4);
    Commit();
  }
  // Hops from cell to cell, and gathers on the way forward.
  Routine Walk(std::vector<int32_t> way, bool forward) {
    Vec3 from = PositionOf(Store::State().CurrentGridID, kPitch);
    const bool jumps = skip->Value();
    for (size_t step = 0; step < way.size(); ++step) {
      const Vec3 to = PositionOf(way[step], kPitch);
      // When the next cell lies straight above or below, the piece keeps the side it faced.
      if (to.x != from.x) piece->SetScale({to.x < from.x ? -1.0f : 1.0f, 1, 1});  // it looks ahead
      // The pitch of 104 divided by the speed: 208 gives half a second for each cell. A speed of 0
      // counts as 1, so there is no division by zero.
      const float seconds = jumps ? 0.06f : kPitch / static_cast<float>(std::max(Rules().pieceSpeed, 1));
      constexpr float kHop = 20;
      Routine hopping = Over(seconds, [=, this](float done) {
        // The sine adds a hop to the straight line: 0 at both ends and 20 halfway.
        MovePiece(Lerp(from, to, done) + Vec3{0, std::sin(done * kPi) * kHop, 0});
      });
      co_await std::move(hopping);
      from = to;
      // Only the last cell counts as the one where the piece stays. On the way back nothing is
      // gathered.
      if (forward) ShowGain(way[step], step + 1 == way.size());
    }
  }
  void MovePiece(Vec3 to) {
    constexpr float kAboveMiddle = 26;  // of the cell on which it stands
    piece->SetPosition(to + Vec3{0, kAboveMiddle, 0});
  }

  void ShowGain(int32_t cell_id, bool stays) {
    const auto data = Store::GetGridDataByID(cell_id);
    const auto gain = data ? GainOf(*data, stays, Store::State().CacheEventID) : std::nullopt;
    if (!gain) return;
    const Vec3 at = PositionOf(cell_id, kPitch);
    Pop(gain->image, TextOf("Board_Gain", gain->name, gain->count), at, at + Vec3{0, 50, 0}, 1.2f);
    // Points send a second picture, without words, to the score.
    if (data->gridType == ZillionaireGridType::IntegralGrid) Pop(gain->image, "", at, PlaceOf(*score), 0.6f);
  }
  void Pop(int32_t image, std::string_view text, Vec3 from, Vec3 to, float seconds) {
    constexpr size_t kAtOnce = 12;
    // Twelve copies are used in turn, so the thirteenth pop takes over the first copy even if that
    // is still in flight.
    pops_.At(next_pop_++ % kAtOnce, pop).Fly(image, text, from, to, seconds);
  }
  Vec3 PlaceOf(const UILabel& label) const { return board->FromWorld(label.node().WorldPosition()); }

  // Once for each throw, however it comes to its end.
  void Commit() {
    if (!walks_) return;
    // Kept in a local before the commit, because its rewards are needed afterwards.
    const auto thrown = Store::State().thrown;
    Store::CommitThrow();
    Stop();
    ShowBoard();
    // A count still running from the last throw would write over the number that ShowBoard has
    // just set.
    StopRoutine("earned");
    if (thrown && !ItemsOf(thrown->effectsRewardList).empty())
      StartRoutine(ShowEarned(thrown->effectsRewardList->front()->rewardCount), "earned");
    // An end that came during the walk was put off and is carried out now.
    if (over_ || Store::State().ZillionaireCountdown.Passed()) HandleActivityEnd();
  }

  // Points have brought dice, which fly to the others and are counted there.
  Routine ShowEarned(int64_t dice_earned) {
    constexpr float kFlight = 0.8f, kCounting = 0.5f;
    const auto write = [this](int64_t to_come) {
      // The store already includes the new dice, so those still to come are taken off, down to 0
      // at the least. With 7 in the store and 3 earned, the label shows 4 during the flight and
      // then counts up to 7.
      normalDice->SetText(Join(std::max<int64_t>(Store::State().NormalDiceNum - to_come, 0)));
    };
    write(dice_earned);
    Pop(Rules().dicePiece1, TextOf("Board_Gain", TextOf(Rules().diceWord1), dice_earned), PlaceOf(*score),
        PlaceOf(*normalDice), kFlight);
    co_await Seconds(kFlight);
    Routine counting = Over(kCounting, [=](float done) {
      write(dice_earned - static_cast<int64_t>(done * static_cast<float>(dice_earned)));
    });
    co_await std::move(counting);
  }

  void HandleActivityEnd() {
    // Noted even during a walk, so that Commit can come back to it.
    over_ = true;
    if (walks_) return;  // the move under way comes first
    activities::LeaveEnded(*this,
                           {panels::BigRichManReward, panels::BigRichManDicePonits, panels::BigRichManBuyDice,
                            panels::BigRichManDestinyBall},
                           "chessPlay35");
  }

  Field<Node> content{"content"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<Node> board{"board"};
  Field<ZillionaireGridItem> cell{"cell"};
  Field<Node> piece{"piece"};
  Field<ZillionaireAwardPopPanel> pop{"pop"};
  Field<happy_go::DiceCtrl> dice{"dice"};
  Field<UILabel> destiny{"destiny"};
  Field<UILabel> score{"score"};
  Field<RewardBar> rewards{"rewards"};
  Field<UILabel> normalDice{"normalDice"};
  Field<UILabel> anyDice{"anyDice"};
  Field<UIToggle> skip{"skip"};
  Field<Node> giftBagBtn{"giftBagBtn"};
  Copies<ZillionaireGridItem> cells_;
  Copies<ZillionaireAwardPopPanel> pops_;
  size_t next_pop_ = 0;
  bool walks_ = false;  // what was thrown has not been committed yet
  bool over_ = false;   // the festival has ended, though the next one may have begun
  BlockToken touches_;  // from a throw to the end of the walk
};

const ComponentClass<ZillionaireGridItem, &ZillionaireGridItem::OnClickGrid> kCellClass;
const ComponentClass<ZillionaireAwardPopPanel> kPopClass;
const PanelClass<ZillionairePanel, &ZillionairePanel::OnClickNormalDice, &ZillionairePanel::OnClickAnyDice,
                 &ZillionairePanel::OnClickBuyDice>
    kBoardPanel(panels::ZillionairePanel);
// Calls AnnounceDice beforehand; RefreshPanel asks it again before it opens the dice popup.
const PanelSample kBoardSample(panels::ZillionairePanel,
                               {.player = "reveller", .before = [] { Store::AnnounceDice(); }});

constexpr city::TimedEvent kFestivalBoardEvents[] = {
    {.function = EmFunctionID::Zillionaire,
     .left = [] { return ZillionaireDataCenter::State().ZillionaireCountdown.Left(); },
     .visited = "ZillionaireRedPoint",
     .served = "Zillionaire"}};
const city::TimedEvents kFestivalBoardListed(kFestivalBoardEvents);

}  // namespace
}  // namespace game::festival_board
