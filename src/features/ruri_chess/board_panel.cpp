/*
 * Runs the panel of the board: it asks for the current run, redraws from the data center whenever
 * a watched answer arrives, and turns taps into requests. Exploring and buying stamina are
 * routines that share exploring_, so one has to end before the other can start. An explored shop,
 * or one still open with cards, leads on to the shop panel. The drawing itself doesn't change the
 * run; it reads what the data center holds.
 */
#include <ranges>

#include "data/items/cost.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/under_way.h"
#include "data_types/RuriChessGC_Elitenew_Info.h"
#include "data_types/RuriChessGC_Elitenew_explore.h"
#include "data_types/RuriChessGC_Elitenew_getReward.h"
#include "data_types/RuriChessGC_Elitenew_giveUpCard.h"
#include "data_types/RuriChessGC_Elitenew_shop_select.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/tapped_spot.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/items.h"
#include "features/ruri_chess/board.h"
#include "features/ruri_chess/cards.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RuriChess_MainPanel.h"
#include "panels/RuriChess_ShopPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/ruri_chess.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::ruri_chess {
namespace {

using Requests = ElitenewCGMessage;

// Something that has happened on the board.
class RuriChessImgAndTextCtrl : public UISuperGridItemCtrl {
 public:
  // Redraw fills the list with rows it has found, so the event is there.
  void SetInfo() override {
    const auto event = Data<EventTemplateVO>();
    iconSprite->SetImage(event->eventIcon);
    desLab->SetText(TextOf(event->eventName));
  }

 private:
  Field<UIImageCtrl> iconSprite{"eventIcon"};
  Field<UILabel> desLab{"event"};
};

// A round board that is explored from its middle to one of the corners, where the reward waits.
class RuriChessMainPanel : public PanelOf<panels::RuriChess_MainPanel> {
 public:
  void OnOpen() override {
    // A routine left from an earlier opening must not go on, and exploring_ must not keep blocking
    // taps because of it. The rings need their Begin before Redraw can call Show on their points.
    // The contents stay hidden until Redraw finds a run.
    StopRoutines();
    exploring_ = nullptr;
    for (const auto& ring : ruriRingList) ring->Begin({this, &RuriChessMainPanel::OnClickPoint});
    contents->SetActive(false);
    Watch({EmDataType::RuriChessGC_Elitenew_Info, EmDataType::RuriChessGC_Elitenew_explore,
           EmDataType::RuriChessGC_Elitenew_shop_select, EmDataType::RuriChessGC_Elitenew_getReward,
           EmDataType::RuriChessGC_Elitenew_giveUpCard},
          &RuriChessMainPanel::Redraw);
    AskWith(&RuriChessMainPanel::Request);
  }

  // The board is as large as its page allows.
  void OnLateUpdate() override {
    const float room = std::min(board->Width(), board->Height());
    // Scales only when the room has changed. A board widget of 870 by 725 has room for 725, which
    // gives a scale of 725 / 580 = 1.25.
    if (std::exchange(room_, room) != room) table->SetScale(Vec3{1, 1, 1} * (room / kBoardSize));
  }

  // Only a won run sends the request; otherwise the toast says whether the goal is still far or
  // its reward already taken. taking_ keeps a second tap from sending it again while the first is
  // under way.
  void OnClickRewardBoxBtn() {
    if (Chess::ElitenewData()->state != kWon) return Toast(GoalText());
    if (!taking_) Requests::CG_Elitenew_getReward(true, taking_.Begin());
  }
  void OnClickEnergyAllBtn() {
    if (!exploring_ || exploring_->Done()) exploring_ = StartRoutine(BuyStamina());
  }

 private:
  void Request() { Requests::CG_Elitenew_Info(true); }

  // The order of the checks decides what a tap does. A running routine swallows it, and an open
  // shop with cards comes before the tapped point, wherever the tap landed. A closed point must
  // then touch an open one, and there must be at least 1 tili, before Explore starts.
  void OnClickPoint(int32_t point) {
    if (TappedSpot::IsTooSoonToSpend() || (exploring_ && !exploring_->Done())) return;
    if (const auto shop = OpenShop()) return EnterShop(shop);
    const auto info = PointOf(point);
    if (!Chess::IsPointOpen(point)) {
      // Once the run is won or taken, the corners that are still closed can't be explored, so the
      // tap only tells about the reward.
      if (info && info->type == kCorner && Chess::ElitenewData()->state != kRuns) return Toast(GoalText());
      if (std::ranges::none_of(Chess::GetCanMoveIndexs(point), Chess::IsPointOpen)) return Toast("chess_far");
      if (Chess::ElitenewData()->tili < 1) return Toast("chess_no_tea");
      exploring_ = StartRoutine(Explore(point));
    } else if (info->type == kShop) {
      EnterShop(info);
    }
  }
  static std::string_view GoalText() {
    const int32_t state = Chess::ElitenewData()->state;
    return state == kWon ? "chess_reward_ready" : state == kTaken ? "chess_reward_taken" : "chess_reward_far";
  }
  static Shared<ElitenewInfoBean> PointOf(int32_t point) {
    return FirstWhere(ItemsOf(Chess::ElitenewData()->elitenewInfoBean),
                      [=](const auto& each) { return each->posId == point; });
  }
  // The one that its requests are about, as they don't name it. It is left before the way goes on, so that no
  // other one opens beside it.
  static Shared<ElitenewInfoBean> OpenShop() {
    // Searches from the back, so if several shops match, the last one in the list is taken. A shop
    // without cards doesn't count and blocks nothing.
    return FirstWhere(
        std::views::reverse(ItemsOf(Chess::ElitenewData()->elitenewInfoBean)), [](const auto& point) {
          return point->type == kShop && point->isOpen && !ItemsOf(point->elitenewKVBean).empty();
        });
  }
  // For a point that can still be explored, or for other cards in an open shop.
  static bool HasUseForTea() {
    // An open point counts while it has cards, a closed one unless it is a corner of a run that is
    // over. If a won run has only closed corners left and no cards, the answer is false and
    // BuyStamina stops before it asks for a price.
    const auto run = Chess::ElitenewData();
    return std::ranges::any_of(ItemsOf(run->elitenewInfoBean), [&](const auto& point) {
      return point->isOpen ? !ItemsOf(point->elitenewKVBean).empty()
                           : point->type != kCorner || run->state == kRuns;
    });
  }
  static void EnterShop(const Shared<ElitenewInfoBean>& point) {
    if (ItemsOf(point->elitenewKVBean).empty()) return Toast("chess_shop_closed");
    Open(panels::RuriChess_ShopPanel, point);
  }

  // The answer also reaches Redraw through the watch, so only a shop needs more here. Without an
  // answer the board is asked for again instead.
  Routine Explore(int32_t point) {
    const auto asking = Send<GC_Elitenew_explore_Msg>(Requests::CG_Elitenew_explore, point);
    const auto found = co_await asking;
    if (!found) co_return Requests::CG_Elitenew_Info(false);  // it may be another day's board by now
    if (found->elitenewInfoBean->type == kShop) EnterShop(found->elitenewInfoBean);
  }
  // Everything that could make the purchase pointless or impossible is checked before the player
  // is asked. Each co_return leaves the routine done, so that the next tap can start a new one.
  Routine BuyStamina() {
    const auto rules = Chess::GetCBNTemplate();
    if (!rules) co_return;
    if (!HasUseForTea()) co_return Toast("chess_all_explored");
    const Cost price(EItemType::Diamond, 0, rules->gemExpend);
    if (!price.Check()) co_return;
    const auto asking = Ask(TextOf("chess_buy_stamina"), price);
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    const auto buying = Send<GC_Elitenew_buyTili_Msg>(Requests::CG_Elitenew_buyTili);
    const auto bought = co_await buying;
    // The answer to the purchase isn't among the watched ones; the new stamina gets onto the panel
    // with this request.
    if (bought) Requests::CG_Elitenew_Info(true);
  }

  // Draws everything anew, whichever answer came in. Without a run it leaves the panel as it is,
  // and without rules the bag's limit is shown as 0.
  void Redraw() {
    const auto run = Chess::ElitenewData();
    if (!run) return;
    contents->SetActive(true);
    for (const auto& ring : ruriRingList) ring->Show();
    const auto rules = Chess::GetCBNTemplate();
    stamina->SetText(Join(run->tili));
    part::ShowCount(charms, ItemsOf(run->fightRes).size(), rules ? rules->buffCardMaxBag : 0);
    heroes->SetText(Join(ItemsOf(run->hero).size()));
    rewardDot->SetActive(run->state == kWon);
    rewardChest->SetSprite(run->state == kTaken ? "items/chest_open" : "items/chest_gold");
    goal->SetText(TextOf(GoalText()));
    std::vector<Ptr<const EventTemplateVO>> events;
    for (const int32_t id : ItemsOf(run->urgent)) {
      // An event whose row isn't found is left out of the list.
      if (const auto event = EventTemplateVODataCenter::GetTemplateVO(id, true)) events.push_back(event);
    }
    battleReportTable->SetInfoList(events, battleReportTemp);
  }

  Field<std::vector<Ref<RuriChessMainRingCtrl>>> ruriRingList{"rings"};
  Field<UIWidget> board{"board"};
  Field<Node> table{"table"};
  Field<Node> contents{"contents"}, rewardDot{"rewardDot"};
  Field<UILabel> stamina{"stamina"}, charms{"charms"}, heroes{"heroes"}, goal{"goal"};
  Field<UISprite> rewardChest{"rewardChest"};
  Field<UISuperGrid> battleReportTable{"events"};
  Field<RuriChessImgAndTextCtrl> battleReportTemp{"eventLine"};
  // The latest exploring or buying; taps on points and on the stamina button check whether it is
  // done.
  Shared<RoutineRun> exploring_;
  UnderWay taking_;
  // The room that the table was last scaled for. It starts at 0, so the first real size is
  // applied.
  float room_ = 0;
};

const ComponentClass<RuriChessImgAndTextCtrl> kEventClass;
const PanelClass<RuriChessMainPanel, &RuriChessMainPanel::OnClickRewardBoxBtn,
                 &RuriChessMainPanel::OnClickEnergyAllBtn>
    kBoardPanel(panels::RuriChess_MainPanel);
const PanelSample kBoardSample(panels::RuriChess_MainPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::ruri_chess
