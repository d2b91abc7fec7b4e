/*
 * The dialogs take one of two paths. Tasks and shield watch a data event, ask the server when they
 * open, and fill their changing parts from the war state once the answer is there. The gathering
 * place and the yields of a territory are drawn at once, from table rows and the state already
 * held, with no request on opening. Grid cells get their entry through Data in SetInfo. Of the two
 * confirming dialogs, the shield closes only after its request ends as Done, while the gathering
 * place closes right after sending.
 */
#include "core/split.h"
#include "data/club/club_data_center.h"
#include "data/items/item_info.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/CrossAllianceRefreshDailyTask.h"
#include "data_types/CrossAllianceRefreshShieldEffect.h"
#include "data_types/CrossAllianceRefreshShieldInfo.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "features/cross_alliance/war_actions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICrossAllianceMainPopupPanel.h"
#include "panels/UICrossAlliancePointPopupPanel.h"
#include "panels/UICrossAllianceTaskPanel.h"
#include "panels/UICrossAllianceTextListPanel.h"
#include "panels/UIHelpPanel.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/cross_alliance.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/reward_list.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

// The small dialogs of the map: the day's tasks, the shield, where the club gathers, and what a territory
// yields.
namespace game::cross_alliance {
namespace {

using TerritoryRow = crossAllianceCompetPTemplateVO;

// What the war asks of the player today.
class UICrossAllianceRewardPanel : public PanelOf<panels::UICrossAllianceTaskPanel> {
 public:
  void OnOpen() override {
    // The id is the server's taskId, put into the line by Redraw. Nothing is marked as collected
    // here; the line changes when the refreshed tasks arrive.
    tasks_->onCollect = [](const RewardLine& task) { CrossmineCGMessage::CG_Fetch_CrossMine_Task(task.id); };
    // The watch is set up before the request, so that the answer cannot be missed.
    Watch(EmDataType::CrossAllianceRefreshDailyTask, &UICrossAllianceRewardPanel::Redraw);
    AskWith(&UICrossAllianceRewardPanel::Ask);
  }

 private:
  void Ask() { CrossmineCGMessage::CG_Show_CrossMine_Task(); }
  void Redraw() {
    const auto& answer = War::State().dailyTaskData;
    // Before the first answer there is no task data, and the panel stays unfilled.
    if (!answer) return;
    reset_->ShowAs("Task_NewIn");
    reset_->StartCountDown(Deadline::At(answer->resetTime));
    std::vector<RewardLine> lines;
    for (const auto& task : ItemsOf(answer->crossMineTaskList)) {
      const auto row = crossAllianceTaskTemplateVODataCenter::GetTemplateVO(task->taskId, true);
      // A task without a row in the table has neither title nor rewards, so it is left out and the
      // others still show.
      if (!row) continue;
      constexpr int32_t kOpen = 0, kCollected = 2;
      // State 0 is still open and 2 is collected; a value between them, 1, is done with its reward
      // waiting. The row's times serves both as the number in the title and as the goal of the
      // progress.
      lines.push_back({.id = task->taskId,
                       .title = TextOf(row->descId, row->times),
                       .rewards = row->rewards(),
                       .state = RewardLine::StateOf(task->state != kOpen, task->state == kCollected),
                       .have = task->taskProgress,
                       .need = row->times});
    }
    tasks_->Show(std::move(lines));
  }

  Field<RewardList> tasks_{"rewards"};
  Field<UICountDownTimer> reset_{"reset"};
};

// One effect of the shield.
class ShieldLine : public UISuperGridItemCtrl {
 public:
  // The entry is a text key, not the text itself.
  void SetInfo() override { text_->SetText(TextOf(*Data<std::string>())); }

 private:
  Field<UILabel> text_{"effect"};
};

// Raises the shield over the player's forts, once in a while.
class UiCrossAllianceShieldPanel : public PanelOf<panels::UICrossAllianceTextListPanel> {
 public:
  void OnOpen() override {
    std::vector<std::string> effects;
    // One text key for each piece between commas. Empty pieces are dropped, so "a,,b" gives two
    // lines and no blank one.
    for (const auto key : Split(War::Constants().buffWord, ',', EmptyPieces::Dropped))
      effects.emplace_back(key);
    effects_->SetInfoList(effects, effect_);
    // Hidden until ShowState has the war data, so that the shield cannot be raised before its
    // state is known.
    raise_->node().SetActive(false);
    cooling_->ShowAs("Alliance_ShieldAgain");
    Watch(EmDataType::CrossAllianceRefreshShieldInfo, &UiCrossAllianceShieldPanel::ShowState);
    AskWith(&UiCrossAllianceShieldPanel::Ask);
  }

  // Checks the state again at the click, since it may have changed after the button was drawn. An
  // open shield or one that is cooling falls to the default and does nothing, as the panel already
  // tells of it.
  void OnRaise() {
    const auto& main = War::State().crossAllianceBaseData;
    switch (War::State().fortShieldData.GetShieldStatus()) {
      case FortShieldStatus::ShieldIsClose: return Toast("crossAllianceShield15");
      case FortShieldStatus::ShieldTimesNotenough: return Toast("crossAllianceShield14");
      case FortShieldStatus::Openable: break;
      default: return;
    }
    // The shield needs a fort to cover. Missing war data is treated like having none.
    if (!main || ItemsOf(main->crossMineFortList).empty()) return Toast("crossAllianceShield16");
    CrossmineCGMessage::CG_Open_CrossMine_Stick(true, RequestEnded(&Scope(), [this](const RequestEnd& end) {
                                                  // After any other end the panel stays open and no
                                                  // effect is announced.
                                                  if (end != RequestEnd::Done) return;
                                                  ClosePanel();
                                                  Publish(EmDataType::CrossAllianceRefreshShieldEffect,
                                                          {"TRUE"});
                                                }));
  }

 private:
  // The shield's state is read from the war state, so the request for the whole war is used here.
  // It serves the opening and also the end of the cooling time.
  void Ask() { AskForWar(); }
  void ShowState() {
    // Without the base data the status would mean nothing, so the button stays hidden.
    if (!War::State().crossAllianceBaseData) return;
    const FortShieldStatus status = War::State().fortShieldData.GetShieldStatus();
    raise_->node().SetActive(true);
    raise_->SetIsEnabled(status == FortShieldStatus::Openable);
    // Caption and countdown take turns: exactly one of them is active after this.
    const bool cools = status == FortShieldStatus::ShieldCoolCD;
    caption_->node().SetActive(!cools);
    cooling_->node().SetActive(cools);
    if (cools) {
      // When the time is up the server is asked again instead of the button being enabled here.
      // Its answer leads back into ShowState, which then draws the new status.
      return cooling_->AskAtEnd(Deadline::At(War::State().fortShieldData.CooledAt()),
                                {&Scope(), [this] { Ask(); }});
    }
    // The last key takes whatever is left, ShieldIsClose among it. Cooling never gets this far.
    caption_->SetText(TextOf(status == FortShieldStatus::Openable               ? "crossAllianceShield6"
                             : status == FortShieldStatus::Opened               ? "crossAllianceShield7"
                             : status == FortShieldStatus::ShieldTimesNotenough ? "crossAllianceShield8"
                                                                                : "crossAllianceShield9"));
  }

  Field<UISuperGrid> effects_{"effects"};
  Field<ShieldLine> effect_{"shieldLine"};
  Field<UIButton3> raise_{"raise"};
  Field<UILabel> caption_{"raiseCaption"};
  Field<UICountDownTimer> cooling_{"cooling"};
};

// A territory to gather at, with the number of its forts of each tier.
class RallyItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const TerritoryRow& row = *Data<TerritoryRow>();
    picture_->SetImage(row.cityIcon);
    name_->SetText(TextOf(row.cityName));
    size_t tier = 0;
    for (const auto& slot : row.strongholds()) {
      // Type 0 marks an unused slot. A type that the table does not know ends as null as well, and
      // both hide the slot.
      const auto fort = slot.strongholdTpye == 0
                            ? nullptr
                            : crossAllianceCityTemplateVODataCenter::GetTemplateVO(slot.strongholdTpye, true);
      // The index moves on for hidden slots too, which keeps label and slot in step. The counts
      // field must hold at least as many labels as the row has slots.
      const Ref<UILabel>& count = counts_.at(tier++);
      // The label's parent also holds the fort's picture, so switching it off hides the whole
      // tier. The picture is found through the same parent below.
      count->node().Parent()->SetActive(fort != nullptr);
      if (!fort) continue;
      count->SetText(Join(slot.strongholdNum));
      count->node().Parent()->GetComponentInChildren<UIImageCtrl>()->SetImage(fort->model);
    }
    // The mark is set again from info on each fill, so a cell given another territory does not
    // keep the former one's mark.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen_->SetActive(selected); }

 private:
  Field<UIImageCtrl> picture_{"territoryIcon"};
  Field<UILabel> name_{"territoryName"};
  Field<std::vector<Ref<UILabel>>> counts_{"counts"};
  Field<Node> chosen_{"chosen"};
};

// Where the club's leaders call its members to.
class UICrossAllianceTerritoryListPanel : public PanelOf<panels::UICrossAllianceMainPopupPanel> {
 public:
  void OnOpen() override {
    // Pointers into the table, not copies, so the rows must outlive the grid that shows them.
    std::vector<Ptr<const TerritoryRow>> rows;
    for (const TerritoryRow& row : crossAllianceCompetPTemplateVODataCenter::All()) {
      // A central territory is listed only while the centre is open.
      if (War::IsCentreOpen() || row.cityType != kCentral) rows.emplace_back(&row);
    }
    territories_->SetItemCallbackAction({this, &UICrossAllianceTerritoryListPanel::OnTerritory});
    territories_->SetInfoList(rows, territory_);
    const auto& main = War::State().crossAllianceBaseData;
    // 0 stands for no gathering place, and also for war data that has not come.
    rally_ = main ? main->rallyId : 0;
    const int32_t at = IndexWhere(rows, [this](const auto& row) { return row->id == rally_; });
    // Starts on the present place if it is listed. With rally_ 7 in the third row, chosen_ becomes
    // 7 and item 2 is selected. If it is not listed, as with a central one while the centre is
    // closed, nothing is chosen and the button stays disabled.
    chosen_ = at < 0 ? kNone : rally_;
    if (at >= 0) territories_->SelectItem(at);
    sure_->SetIsEnabled(chosen_ != kNone);
    sure_->label->SetText(TextOf("crossAlliance78"));
  }

  void OnSure() {
    if (chosen_ == kNone) return Toast("Alliance_ChooseRally");
    // chosen_ goes out as it is, and 0 asks for the present place to be given up.
    CrossmineCGMessage::CG_Set_CrossMine_Rally(ShortClubId(RoleDataCenter::Info().clubId), chosen_);
    ClosePanel();
  }

 private:
  // Kept apart from 0, which is a real choice: -1 means that nothing has been picked, 0 gives the
  // place up, and other values are the id of a territory.
  static constexpr int32_t kNone = -1;

  // Choosing the present one gives it up.
  void OnTerritory(UISuperGridItemCtrl& cell) {
    // With rally_ 5, a click on 5 sets chosen_ to 0 and the button to crossAlliance149, while a
    // click on 3 sets chosen_ to 3 and the button to crossAlliance78.
    const int32_t territory = cell.Data<TerritoryRow>()->id;
    territories_->SelectItem(cell.nDataIndex);
    const bool ends = territory == rally_;
    chosen_ = ends ? 0 : territory;
    sure_->SetIsEnabled(true);
    sure_->label->SetText(TextOf(ends ? "crossAlliance149" : "crossAlliance78"));
  }

  int32_t rally_ = 0, chosen_ = kNone;
  Field<UISuperGrid> territories_{"territories"};
  Field<RallyItem> territory_{"rallyItem"};
  Field<UIButton3> sure_{"sure"};
};

// What the forts of one tier yield.
class TierItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto tier = Data<StrongholdData>();
    picture_->SetImage(tier->icon);
    name_->SetText(Join(TextOf(tier->name), " ", TextOf("crossAlliance171", tier->level)));
    // The first reward is the tier's daily supplies and the rest are the special things, so the
    // table must give at least one reward and keep this order.
    output_->SetText(
        TextOf("Alliance_SuppliesADay", MUtils::FormatNumber(tier->rewards.front()->rewardCount)));
    chance_->SetText(TextOf("Alliance_ChanceIs", TextOf(tier->probabilityWord)));
    const auto special = MakeShared<List<Shared<RewardData>>>();
    // Leaves out the supplies: of supplies, A and B, the grid gets A and B.
    special->assign(tier->rewards.begin() + 1, tier->rewards.end());
    awards_->ShowAwards(special);
  }

  // With which chance each of the special things comes.
  void OnHelp() {
    const auto tier = Data<StrongholdData>();
    std::string text = Join(TextOf("crossAlliance150", PercentText(tier->outputProbab)), "\n",
                            TextOf("crossAlliance140"), "\n");
    // The params are weights, and the chance of each is its share of their sum. A param that is no
    // number adds nothing. The sum has 64 bits, so many large weights cannot overflow it.
    int64_t all = 0;
    for (const auto& reward : tier->rewards) all += ParseNumber<int32_t>(reward->param).value_or(0);
    for (const auto& reward : tier->rewards) {
      const auto weight = ParseNumber<int32_t>(reward->param);
      // Skips rewards without a weight, and keeps a sum of 0 from being divided by. A weight of 0
      // beside others is still listed, with a chance of zero.
      if (!weight || all == 0) continue;
      // A weight of 30 in a sum of 120 gives 0.25, which P2 writes as 25 percent with two
      // decimals. The cast to double is needed, as whole numbers would divide to 0.
      text +=
          Join(GetCommonItemInfo(reward->rewardKind, reward->rewardId).myName, " ×", reward->rewardCount, " ",
               TextOf("crossAlliance141", Format("{0:P2}", static_cast<double>(*weight) / all)), "\n");
    }
    Open(panels::UIHelpPanel, text);
  }

 private:
  Field<UIImageCtrl> picture_{"fortPicture"};
  Field<UILabel> name_{"tierName"}, output_{"output"}, chance_{"chance"};
  Field<AwardGridCtrl> awards_{"awards"};
};

// What a territory brings the club that holds it, and the player who holds one of its forts.
class UICrossAllianceTerritoryCheckInfoPanel : public PanelOf<panels::UICrossAlliancePointPopupPanel> {
 public:
  void OnOpen(int32_t territory) override {
    const TerritoryInfoData about = War::CreateTerritoryData(territory);
    // An id without a row leaves the panel unfilled, because everything below reads from that row.
    if (!about.tempData) return;
    const TerritoryRow& row = *about.tempData;
    title_->SetText(TextOf(row.cityName));
    occupied_->SetText(TextOf("crossAlliance22", PercentText(row.allianceBonus1)));
    // The second bonus comes on top of the first: where they stand for 10 and 5 percent, this line
    // shows 15.
    exclusive_->SetText(TextOf("crossAlliance24", PercentText(row.allianceBonus1 + row.allianceBonus2)));
    boxes_->SetText(TextOf("crossAlliance25", PercentText(row.allianceBonus3)));
    tiers_->SetInfoList(about.strongholdDatas, tier_);
  }

 private:
  Field<UILabel> title_{"title"}, occupied_{"occupied"}, exclusive_{"exclusive"}, boxes_{"moreBoxes"};
  Field<UISuperGrid> tiers_{"tiers"};
  Field<TierItem> tier_{"tier"};
};

const ComponentClass<ShieldLine> kLineClass;
const ComponentClass<RallyItem> kRallyClass;
// OnHelp belongs to the cell and not to the panel, so it is registered here and explains the tier
// of the cell that was clicked.
const ComponentClass<TierItem, &TierItem::OnHelp> kTierClass;
const PanelClass<UICrossAllianceRewardPanel> kTaskPanel(panels::UICrossAllianceTaskPanel);
const PanelClass<UiCrossAllianceShieldPanel, &UiCrossAllianceShieldPanel::OnRaise> kShieldPanel(
    panels::UICrossAllianceTextListPanel);
const PanelClass<UICrossAllianceTerritoryListPanel, &UICrossAllianceTerritoryListPanel::OnSure> kRallyPanel(
    panels::UICrossAllianceMainPopupPanel);
const PanelClass<UICrossAllianceTerritoryCheckInfoPanel> kAboutPanel(panels::UICrossAlliancePointPopupPanel);
const PanelSample kTaskSample(panels::UICrossAllianceTaskPanel, {.player = "leader"});
const PanelSample kShieldSample(panels::UICrossAllianceTextListPanel, {.player = "leader"});
// The panel sends no request of its own when it opens, so the sample asks for the war first to
// have the present gathering place in the state.
const PanelSample kRallySample(panels::UICrossAllianceMainPopupPanel,
                               {.player = "leader", .before = [] { AskForWar(); }});
const PanelSample kAboutSample(panels::UICrossAlliancePointPopupPanel,
                               {.player = "leader", .args = [] { return Args{1}; }});

}  // namespace
}  // namespace game::cross_alliance
