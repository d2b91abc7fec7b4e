/*
 * Lets the player trade things for others in two panels, one for spare gear and one for the finds
 * of an event. Both turn their table rows into the same Exchange entries, so one kind of cell
 * draws them, with its materials, its gain and its button. A click on the button goes through the
 * grid to the panel, which sends the request unless one is already under way. Changes in the bag
 * or of the player redraw the lists. After a successful exchange the event panel also shows the
 * gain and asks for the new counts.
 */
#include <algorithm>

#include "data/activities/activity_list.h"
#include "data/activities/activitydata_center.h"
#include "data/bag/bag_data_center.h"
#include "data/bag/refine.h"
#include "data/items/cost.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/under_way.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/OperationActivityExchangeData.h"
#include "data_types/OperationActivityExchangeEquipData.h"
#include "data_types/OperationActivityExchangeRequest.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/palette.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationActivityEquipExchangePanel.h"
#include "panels/OperationActivityInstanceMaterialExchangePanel.h"
#include "shell/format_number.h"
#include "shell/toast.h"
#include "tables/rows/small_events.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::small_events {
namespace {

// Must differ from 0, which means that all the times are used up.
constexpr int32_t kNoLimit = -1;

// What may be given away: no gear that a hero wears, and neither gear nor ornaments that were worked on.
int64_t FreeCount(const Amount& cost) {
  if (cost.kind == EItemType::ornaments)
    return OrnamentDataCenter::CountRefineMaterials(cost.id) +
           OrnamentDataCenter::GetOrnamentChipCount(cost.id);
  if (cost.kind == EItemType::EquipmentAndDebris) return EquipRefine::CountMaterials(cost.id);
  return Cost(cost).Owned();
}

// Something that the player may get for other things.
struct Exchange : Record {
  // Uses the same count as the materials on show, so the button agrees with their colours. An
  // exchange without costs can be paid, since all_of holds for an empty list.
  bool CanPay() const {
    return std::ranges::all_of(costs, [](const Amount& cost) { return FreeCount(cost) >= cost.count; });
  }

  int32_t id = 0;
  std::vector<Amount> costs;
  Amount gain;
  // An exchange that doesn't set these has no limit, as is the case for all those of the gear
  // panel.
  int32_t left = kNoLimit, limit = 0;
};

// A material with how many of it there are, and are needed.
class ExchangeMaterial : public Component {
 public:
  void Show(const Amount& cost) {
    const int64_t owned = FreeCount(cost);
    // The icon gets a count of 0, because the label carries the numbers.
    award->SetRewardData(MakeRewardData({cost.kind, cost.id, 0}));
    count->SetText(Join(MUtils::FormatNumber(owned), "/", MUtils::FormatNumber(cost.count)));
    // Having just enough counts as enough: 5 of 5 is shown as a gain, 4 of 5 as a lack.
    count->SetColor(owned < cost.count ? palette::kLack : palette::kGain);
  }

 private:
  Field<AwardCtrl> award{"award"};
  Field<UILabel> count{"count"};
};

// An exchange with its materials, its gain and the button that makes it.
class ExchangeRow : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto exchange = Data<Exchange>();
    for (size_t i = 0; i < exchange->costs.size(); ++i) {
      ExchangeMaterial& cell = materials_.At(i, material);
      // The cell may have been hidden by HideFrom for an exchange with fewer costs, so it has to
      // be switched on again.
      cell.node().SetActive(true);
      cell.Show(exchange->costs[i]);
    }
    // Cells are counted from 0. If the row had three costs before and has one now, this hides
    // cells 1 and 2.
    materials_.HideFrom(exchange->costs.size());
    gain->SetRewardData(MakeRewardData(exchange->gain), {.isshowitemname = true});
    part::ShowText(
        times, {exchange->left == kNoLimit ? "" : TextOf("Exchange_Left", exchange->left, exchange->limit)});
    times->SetColor(exchange->left == 0 ? palette::kLack : palette::kGain);
    // The check is for 0 and not for more than 0, so that -1, which stands for no limit, passes.
    exchangeBtn->SetIsEnabled(exchange->left != 0 && exchange->CanPay());
  }
  // A click on the row itself does nothing, so that nobody trades by accident. The button calls
  // the base method instead, which brings the click to the panel.
  void OnClick() override {}
  void OnExchangeBtnClick() { UISuperGridItemCtrl::OnClick(); }

 private:
  Field<ExchangeMaterial> material{"material"};
  Field<AwardCtrl> gain{"gain"};
  Field<UILabel> times{"times"};
  Field<UIButton3> exchangeBtn{"exchangeBtn"};
  Copies<ExchangeMaterial> materials_;
};

// Spare gear for something better.
class OperationActivityEquipExchangePanel : public PanelOf<panels::OperationActivityEquipExchangePanel> {
 public:
  void OnOpen() override {
    grid->SetItemCallbackAction({this, &OperationActivityEquipExchangePanel::OnExchange});
    // The gear that is worn, the bag and the player's own values all bear on what can be paid, so
    // each of them redraws the rows.
    Watch({EmDataType::OperationActivityExchangeEquipData, EmDataType::EQUIP_IN_SLOT,
           EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO},
          &OperationActivityEquipExchangePanel::Redraw);
    activities::CloseWithEvent(*this, ActivityType::EQUIP_EXCHANGE);
  }

 private:
  void Redraw() {
    std::vector<Ptr<const EquipExchangeTemplateVO>> rows;
    for (const auto& row : EquipExchangeTemplateVODataCenter::All()) rows.emplace_back(&row);
    // Sorts pointers, which leaves the table as it is. Equal sort values keep the table's order.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->sort; });
    std::vector<Shared<Exchange>> exchanges;
    for (const auto& row : rows) {
      const auto exchange = exchanges.emplace_back(MakeShared<Exchange>());
      exchange->id = row->exchangeId;
      // A gear exchange has a single cost. Its left stays at kNoLimit, so the row shows no number
      // of times.
      exchange->costs = {{row->itemType1, row->itemId1, row->itemNum1}};
      exchange->gain = {row->rewardType, row->rewardId, row->rewardNum};
    }
    grid->SetInfoList(exchanges, exchangeRow);
  }
  void OnExchange(UISuperGridItemCtrl& cell) {
    // One mark serves the whole panel, so a second click on this or another row sends nothing
    // while a request is under way.
    if (!asking_) ActivityCGMessage::CG_Do_Equip_Exchage(cell.Data<Exchange>()->id, true, asking_.Begin());
  }

  Field<UISuperGrid> grid{"grid"};
  Field<ExchangeRow> exchangeRow{"exchangeRow"};
  UnderWay asking_;
};

// Finds of the event for rewards, each a limited number of times.
class OperationActivityInstanceMaterialExchangePanel
    : public PanelOf<panels::OperationActivityInstanceMaterialExchangePanel> {
 public:
  void OnOpen() override {
    grid->SetItemCallbackAction({this, &OperationActivityInstanceMaterialExchangePanel::OnExchange});
    const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::EXCHANGE_ACTIVITY);
    // The activity may be missing from the list, and the notice is then empty.
    notice->SetText(activity ? TextOf(activity->activityListData->activityNotice) : "");
    const auto& offers = ActivityExchangeTemplateVODataCenter::All();
    const int32_t shown = offers.empty() ? 0 : offers.front().texture;  // the first offer has it for all
    pictureFrame->SetActive(shown > 0);
    if (shown > 0) picture->SetTexture(shown);
    Listen(EmDataType::OperationActivityExchangeData,
           &OperationActivityInstanceMaterialExchangePanel::UpdateMyMsgPanel);
    Listen(EmDataType::OperationActivityExchangeRequest,
           &OperationActivityInstanceMaterialExchangePanel::ExchangeRequestSucc);
    Watch({EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO},
          &OperationActivityInstanceMaterialExchangePanel::Redraw);
    // Comes after the listeners, so that they are in place for the answer.
    AskWith(&OperationActivityInstanceMaterialExchangePanel::Ask);
  }

 private:
  void Ask() { ActivityCGMessage::CG_Exchange_Data(true); }
  // Both ids have to match for a record to count. No record means that the exchange wasn't made
  // yet, which gives 0.
  static int32_t Done(const ActivityExchangeTemplateVO& row) {
    const auto record = FirstWhere(ActivitydataCenter::State().HaveExchangeList, [&](const auto& each) {
      return each->activityId == row.activityId && each->exchangeId == row.exchangeId;
    });
    return record ? record->exchangeNum : 0;
  }

  void UpdateMyMsgPanel(const Shared<GC_Exchange_Data_Msg>& answer) {
    // Has to be set before Redraw, which picks its rows by it.
    activity_ = answer->activityId;
    const Deadline end = answer->lastTime;
    // An answer for an event that is over closes the panel before anything is drawn.
    if (end.Passed()) {
      Toast("Exchange_is_over");
      return ClosePanel();
    }
    activities::ShowTimeLeft(*countDown, end.End());
    Redraw();
  }

  void Redraw() {
    std::vector<Shared<Exchange>> exchanges;
    for (const auto& row : ActivityExchangeTemplateVODataCenter::All()) {
      if (row.activityId != activity_) continue;
      const auto exchange = exchanges.emplace_back(MakeShared<Exchange>());
      exchange->id = row.exchangeId;
      for (const Reward& cost : row.costs()) exchange->costs.emplace_back(cost);
      exchange->gain = {row.rewardType, row.rewardId, row.rewardNum};
      exchange->limit = row.time;
      // The lower bound matters beyond looks. With 5 times allowed and 2 done, 3 are left. With 6
      // done the difference would be -1, which is kNoLimit, and the exchange would seem to be free
      // of any limit.
      exchange->left = std::max(row.time - Done(row), 0);
    }
    grid->SetInfoList(exchanges, exchangeRow);
  }
  void OnExchange(UISuperGridItemCtrl& cell) {
    const int32_t id = cell.Data<Exchange>()->id;
    // Requests are marked by id here, so one exchange can be asked for while another is still
    // waiting.
    if (!asking_.Has(id)) ActivityCGMessage::CG_Request_Exchange(id, true, asking_.Begin(id));
  }
  void ExchangeRequestSucc(const Shared<GC_Request_Exchange_Msg>& answer) {
    // The answer brings the id of the exchange, and the reward to show is looked up in the table.
    if (const auto row = ActivityExchangeTemplateVODataCenter::GetTemplateVO(answer->exchangeId, true))
      CommonRewardPanel::Show(Rewards{{row->rewardType, row->rewardId, row->rewardNum}}.ToRewardData());
    // The number of times done comes with the exchange data, so it is asked for again. Its answer
    // goes to UpdateMyMsgPanel, which redraws the rows.
    Ask();
  }

  Field<Node> pictureFrame{"pictureFrame"};
  Field<UITextureCtrl> picture{"picture"};
  Field<UILabel> notice{"notice"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<UISuperGrid> grid{"grid"};
  Field<ExchangeRow> exchangeRow{"exchangeRow"};
  UnderWay asking_;  // by exchange
  // Stays 0 until the first answer, and until then Redraw finds no rows of the event to list.
  int32_t activity_ = 0;
};

const ComponentClass<ExchangeMaterial> kMaterial;
const ComponentClass<ExchangeRow, &ExchangeRow::OnExchangeBtnClick> kRow;
const PanelClass<OperationActivityEquipExchangePanel> kGearPanel(panels::OperationActivityEquipExchangePanel);
const PanelClass<OperationActivityInstanceMaterialExchangePanel> kMaterialPanel(
    panels::OperationActivityInstanceMaterialExchangePanel);
const PanelSample kGearSample(panels::OperationActivityEquipExchangePanel, {.player = "reveller"});
const PanelSample kMaterialSample(panels::OperationActivityInstanceMaterialExchangePanel,
                                  {.player = "reveller"});

}  // namespace
}  // namespace game::small_events
