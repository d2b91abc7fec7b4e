/*
 * Shows the rewards for points, explains a cell of the board and sells gift bags. The points and
 * bag panels watch a data type and redraw from the shared board state in the handler, so the
 * drawing code must bear being run again and again. Only the points panel also requests its data.
 * A bag's cell reads its own record through Data() and finds the product to charge for by the
 * record's statusId.
 */
#include <algorithm>

#include "data/charge/charge_data_center.h"
#include "data_types/ZillionaireGiftBag.h"
#include "data_types/ZillionaireIntegralList.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/activities/public/activity_view.h"
#include "features/festival_board/board.h"
#include "features/tips/public/tip_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/BigRichManGiftBagPanel.h"
#include "panels/BigRichManGridTipsPanel.h"
#include "panels/BigRichManReward.h"
#include "panels/ZillionairePanel.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/pack_list.h"
#include "widgets/items/reward_list.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::festival_board {
namespace {

using Store = ZillionaireDataCenter;

// What points earn. It comes by itself.
class ZillionaireIntegralPanel : public PanelOf<panels::BigRichManReward> {
 public:
  void OnOpen() override {
    // This has to be set before SetPanelInfo first shows the list. It relies on each line's entry
    // being a ChessPlayScoreAwardBean and on each row having a node named "chest".
    rewards->onRow = [](const RewardLine& line, Node& row) {
      row.FindInTree("chest")->GetComponent<UIImageCtrl>()->SetImage(
          line.entry.As<ChessPlayScoreAwardBean>()->iconId);
    };
    // The watch is set before the request goes out, so the answer finds a handler in place.
    Watch(EmDataType::ZillionaireIntegralList, &ZillionaireIntegralPanel::SetPanelInfo);
    AskWith(&ZillionaireIntegralPanel::Ask);
  }

 private:
  void Ask() { ChessplayCGMessage::CG_ChessPlay_Score_Award_List(true); }
  void SetPanelInfo() {
    score->SetText(TextOf("Board_Points", Store::State().CurrentIntegral));
    rewards->Show(PointRewards(Store::State()));
  }

  Field<UILabel> score{"score"};
  Field<RewardList> rewards{"rewards"};
};

// What a cell of the board is.
class ZillionaireGridTipsPanel : public PanelOf<panels::BigRichManGridTipsPanel, tips::TipPanel> {
 public:
  // The name and text are keys that TextOf turns into words. The tip is placed last, when it
  // already has its final content. The cell may be an empty Ref, as the sample below shows.
  void OnOpen(std::string name, std::string text, Ref<Node> cell) override {
    cellName->SetText(TextOf(name));
    cellText->SetText(TextOf(text));
    MofifyPosition(cell);
  }

 private:
  Field<UILabel> cellName{"cellName"};
  Field<UILabel> cellText{"cellText"};
};

// A bag for money, with the time until which it is sold.
class ZillionaireGiftBagItem : public UISuperGridItemCtrl {
 public:
  // Also serves as the callback given to ShowTimeLeft, so it may run again on a cell that is
  // already filled. Each run works out anew whether the sale is over.
  void SetInfo() override {
    const auto bag = Data<ChessPlayGiftbean>();
    const auto product = Product();
    // Price and experience both come from the product, so without one the method leaves before it
    // touches a field.
    if (!product) return;
    bagName->SetText(TextOf(bag->giftName));
    picture->SetTexture(bag->iconId);
    awards->ShowAwards(bag->rewardData);
    // What is shown is how many are left: a limit of 5 with 2 bought gives 3.
    left->SetText(TextOf("LimitedTimeGift_Limit", bag->limitTimes - bag->getBugTimes));
    experience->SetText(TextOf("VIP_VipAddExp", product->getVIPExp));
    // One deadline governs the button, the timer's visibility and the countdown, so that they
    // agree on when the sale ends.
    const Deadline end = Deadline::At(bag->surplusTime);
    buy->label->SetText(PriceOf(product));
    buy->SetIsEnabled(!end.Passed());
    countDown->node().SetActive(!end.Passed());
    activities::ShowTimeLeft(*countDown, end.End(), {this, &ZillionaireGiftBagItem::SetInfo});
  }
  void OnClickBuy() {
    // The product is looked up again at the tap instead of being kept from SetInfo. If there is
    // none by then, the tap does nothing.
    if (const auto product = Product()) ChargeDataCenter::ChooseWayToCharge(*product);
  }

 private:
  // The result may be empty, so both callers test it before they use it.
  ChargeDataCenter::Product Product() const {
    return ChargeDataCenter::GetChargeTemplateVOByStatus(Data<ChessPlayGiftbean>()->statusId);
  }

  Field<UILabel> bagName{"bagName"};
  Field<UITextureCtrl> picture{"bagPicture"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<UILabel> left{"left"};
  Field<UILabel> experience{"experience"};
  Field<UIButton3> buy{"buy"};
};

// The bags that the player's walks have put on sale.
class ZillionaireGiftBagPanel : public PanelOf<panels::BigRichManGiftBagPanel> {
 public:
  void OnOpen() override { Watch(EmDataType::ZillionaireGiftBag, &ZillionaireGiftBagPanel::RefreshPanel); }

 private:
  void RefreshPanel() {
    // A copy is sorted, so the list in the shared state keeps its order.
    auto list = Store::State().ZillionaireGiftBagList;
    // An empty list closes the panel, whether it comes at opening or later, when the last bag has
    // gone.
    if (list.empty()) return ClosePanel();
    // Bags with the same indexId stay in the order in which they came: 3a, 1, 3b becomes 1, 3a,
    // 3b.
    std::ranges::stable_sort(list, {}, [](const auto& bag) { return bag->indexId; });
    bags->SetInfoList(list, sample);
  }

  Field<UISuperGrid> bags{"bags"};
  Field<ZillionaireGiftBagItem> sample{"bag"};
};

// The buy handler is registered with the cell's class and not the panel's, since a tap concerns
// the bag of that one cell.
const ComponentClass<ZillionaireGiftBagItem, &ZillionaireGiftBagItem::OnClickBuy> kBagClass;
const PanelClass<ZillionaireIntegralPanel> kPointsPanel(panels::BigRichManReward);
const PanelClass<ZillionaireGridTipsPanel> kTipPanel(panels::BigRichManGridTipsPanel);
const PanelClass<ZillionaireGiftBagPanel> kBagsPanel(panels::BigRichManGiftBagPanel);
const PanelSample kPointsSample(panels::BigRichManReward, {.player = "reveller", .before = AskForBoard});
const PanelSample kTipSample(panels::BigRichManGridTipsPanel,
                             {.player = "reveller",
                              .before =
                                  [] {
                                    Store::AnnounceDice();
                                    // The board has to be open before the arguments are made,
                                    // because they point to one of its cells.
                                    Open(panels::ZillionairePanel);
                                  },
                              .args =
                                  [] {
                                    // The panel is looked up when the function runs, not when the
                                    // sample is built at start-up. If the board isn't open, the
                                    // tip gets an empty Ref.
                                    const auto board = UIPanelManagerLocal::Instance().TryGetPanel(
                                        std::string(panels::ZillionairePanel));
                                    // The search goes in two steps so that "4" is sought only
                                    // below "board", not in the whole panel. An open board must
                                    // have both nodes.
                                    return Args{std::string("Board_Destiny"),
                                                std::string("Board_DestinyAbout"),
                                                board ? board->node().FindInTree("board")->FindInTree("4")
                                                      : Ref<Node>()};
                                  }});
const PanelSample kBagsSample(panels::BigRichManGiftBagPanel, {.player = "reveller", .before = AskForBoard});

}  // namespace
}  // namespace game::festival_board
