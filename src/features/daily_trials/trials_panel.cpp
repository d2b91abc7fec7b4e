/*
 * Lets the player pick a trial and a difficulty, then fight or sweep it. The day's status from the
 * server leads to ShowTrials, which lists the trials and keeps or makes a choice; ChooseTrial
 * fills the difficulties and ChooseDifficulty sets the row. That row and its type are the state
 * that the buttons, the tries and the requests work from, and until a row is set they hold back. A
 * fight passes through the formation panel to Challenge, and the battle starts only when the
 * server's answer arrives in EnterBattle.
 */
#include "core/numbers.h"
#include "core/split.h"
#include "data/daily_trials/daily_instance_data_center.h"
#include "data/formation/common_formation.h"
#include "data/help.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "data_types/DAILY_INSTANCE_CHALLEGE.h"
#include "data_types/DAILY_INSTANCE_CHALLEGE_TIME.h"
#include "data_types/DailyInstanceStatus.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/battle.h"
#include "features/daily_trials/trial_rules.h"
#include "features/formation/public/formation.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BattleFormationPanel.h"
#include "panels/DailyInstancePanel.h"
#include "panels/UIDailyBuyChallege.h"
#include "shell/format_time.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/daily_trials.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/stage/landscape.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/count_down_timer.h"

namespace game::daily_trials {
namespace {

using Trials = DailyInstanceDataCenter;

// A trial, with the weekdays on which it opens.
class UIDailyInstanceType : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto trial = Data<Trial>();
    image->SetImage(trial->row->icon);
    image->SetGray(!trial->isOpen);
    nameLabel->SetText(TextOf(trial->row->instanceNameID1));
    days->SetText(TextOf(trial->row->openNameID));
    notOpenObj->SetActive(!trial->isOpen);
    // A level above 0 means that the player's VIP level does not admit the trial. Otherwise it is
    // closed for another reason, such as the weekday, and gets the general text.
    whyClosed->SetText(trial->vipLevel > 0 ? TextOf("VipOpen_At", trial->vipLevel)
                                           : TextOf("DailyTrials_Closed"));
    // SetInfo can run again with another trial, so the dot lets go of the old type before it takes
    // the new one.
    redpointServ->UnRegister();
    redpointServ->SetParams(trial->type);
    redpointServ->Register();
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { obj_select->SetActive(selected); }

 private:
  Field<UIImageCtrl> image{"image"};
  Field<UILabel> nameLabel{"nameLabel"}, days{"days"}, whyClosed{"whyClosed"};
  Field<Node> notOpenObj{"notOpenObj"}, obj_select{"obj_select"};
  Field<UIRedPointServerCondition> redpointServ{"redpointServ"};
};

// A difficulty of the chosen trial.
class UIDailyInstanceItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<DailyInstanceTemplateVO>();
    // A row is listed from its showLv but can be fought only from openLv. In between it is grey
    // and names the level it needs.
    const bool locked = RoleDataCenter::Info().lv < row->openLv;
    levelImage->SetImage(row->level);
    levelImage->SetGray(locked);
    nameLabel->SetText(TextOf(row->instanceNameID2));
    rankingLabel->SetText(locked ? TextOf("DailyInstanceLimitLevel", row->openLv) : "");
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { select->SetActive(selected); }

 private:
  Field<UIImageCtrl> levelImage{"levelImage"};
  Field<UILabel> nameLabel{"nameLabel"}, rankingLabel{"rankingLabel"};
  Field<Node> select{"select"};
};

// What a trial can bring: "kind|id|least|most".
class TrialReward : public Component {
 public:
  // Hides itself unless the text holds four numbers. "1|20|5|9" shows the item of kind 1 and id 20
  // with the range 5 to 9.
  void Show(std::string_view text) {
    const std::vector<int32_t> parts = MUtils::SplitToIntList(text, "|");
    node().SetActive(parts.size() >= 4);
    if (parts.size() < 4) return;
    // The amount is 0 because the range has its own label.
    const Amount reward(parts[0], parts[1], 0);
    award->SetRewardData(MakeRewardData(reward));
    range->SetText(TextOf("Text_Range", parts[2], parts[3]));
    name->SetText(GetCommonItemInfo(reward.kind, reward.id).ColoredName());
  }

 private:
  Field<AwardCtrl> award{"award"};
  Field<UILabel> range{"range"}, name{"rewardName"};
};

// The dungeons that open on some weekdays: which one, how hard, and then a fight or a sweep.
class UIDailyInstancePanel : public PanelOf<panels::DailyInstancePanel> {
 public:
  void OnOpen(int32_t type) override {
    type_ = type;
    // Without a row the first ShowTrials must go through ChooseTrial, even if the type passed in
    // is open. Otherwise the difficulties would stay unfilled.
    row_ = nullptr;
    vip_ = RoleDataCenter::Info().vipLv;
    typeGrid->SetItemCallbackAction({this, &UIDailyInstancePanel::OnTrialClick});
    difficultyGrid->SetItemCallbackAction({this, &UIDailyInstancePanel::OnDifficultyClick});
    Watch(EmDataType::DailyInstanceStatus, &UIDailyInstancePanel::ShowTrials);
    Watch(EmDataType::DAILY_INSTANCE_CHALLEGE_TIME, &UIDailyInstancePanel::ShowTries);
    Watch(EmDataType::PLAYERINFO, &UIDailyInstancePanel::FollowVip);
    Listen(EmDataType::DAILY_INSTANCE_CHALLEGE, &UIDailyInstancePanel::EnterBattle);
    countDownCtrl->ShowAs("DailyTrials_NextDay");
    AskWith(&UIDailyInstancePanel::Ask);
  }

  // Only opens the team choice; the request to fight goes out from Challenge once the team is
  // saved.
  void OnChallegeClick() {
    if (!MayEnter()) return;
    formation::Open({.tag = std::string(CommonFormation::DailyInstanceTag),
                     .onSaved = {this, &UIDailyInstancePanel::Challenge},
                     .wave = row_->battleID});
  }
  void OnFightRefused() {
    // MayEnter tells its own reasons for a refusal. If it finds none, the level is what keeps the
    // fight button disabled, as ShowTries checks just level and tries.
    if (MayEnter()) Toast("DialyInstanceLevelNotice");
  }
  // Sweeps: collects the rewards of a trial that was won once, without a fight.
  void OnSaodangNew() {
    if (MayEnter()) WarDailyCGMessage::CG_WarDaily_Sweeps(row_->ID, 1, true);
  }
  // The same after a look at the team, of which the server is told.
  void OnSaoDangClick() {
    if (!MayEnter()) return;
    // The formation panel is told to stay open after saving, since SweepWithTeam closes it itself
    // before the sweep is asked for.
    formation::Open({.tag = std::string(CommonFormation::DailyInstanceTag),
                     .onSaved = {this, &UIDailyInstancePanel::SweepWithTeam},
                     .wave = row_->battleID,
                     .closeAfterSave = false});
  }
  void OnSweepRefused() { Toast(Left() < 1 ? "DailyInstanceChallegeLess" : "DailyInstanceNotFighted"); }
  void OnAddChallegeClick() {
    // A chosen row means that type_ is a trial from the list and not just the argument of OnOpen.
    if (row_) Open(panels::UIDailyBuyChallege, type_);
  }
  void OnHelpClick() {
    if (row_) ShowHelp(row_->battleMode);
  }

 private:
  // The refusals go from the lasting to the passing: first the level, then VIP, then the weekday,
  // so a player below the level is not told to wait for another day. A click on the trial already
  // chosen does nothing, which keeps the chosen difficulty.
  void OnTrialClick(UISuperGridItemCtrl& cell) {
    const auto trial = cell.Data<Trial>();
    if (RoleDataCenter::Info().lv < trial->openLevel) return Toast("DialyInstanceLevelNotice");
    if (trial->vipLevel > 0) return Toast("VipOpen_At", trial->vipLevel);
    if (!trial->isOpen) return Toast(trial->row->openNameID);
    if (trial->type != type_ || !row_) ChooseTrial(cell.nDataIndex);
  }
  void OnDifficultyClick(UISuperGridItemCtrl& cell) { ChooseDifficulty(cell.nDataIndex); }

  // A choice that is still open stays.
  void ShowTrials() {
    // Until the server has told the day's status there is nothing to list; the watch on that
    // status calls this again.
    if (!Trials::State().openStatus) return;
    trials_ = TrialsFor(Visitor::Player(), ItemsOf(Trials::State().openStatus->WarDailyTypes));
    typeGrid->SetInfoList(trials_, typeItem);
    countDownCtrl->StartCountDown(SystemDataCenter::dailyRefresh);
    // Finds the present type among the open trials. With 5 and 2 open, type 2 gives index 1 and
    // stays; type 7, closed today, gives a negative index, and the first entry is chosen instead.
    const int32_t chosen =
        IndexWhere(trials_, [&](const auto& trial) { return trial->isOpen && trial->type == type_; });
    // Enough because TrialsFor sorts the open ones to the front.
    const bool any_open = !trials_.empty() && trials_.front()->isOpen;
    choice->SetActive(any_open);
    noneOpen->SetActive(!any_open);
    if (!any_open) return;
    if (chosen < 0 || !row_) return ChooseTrial(std::max(chosen, 0));
    // The list was set anew, so the mark is put back, but without moving the grid under the
    // player's finger.
    typeGrid->SelectItem(chosen, {.reposition = false});
    ShowTries();
  }

  // The index counts in trials_, which must be the list the grid shows. The type is set first,
  // because the requests and ChooseDifficulty read it.
  void ChooseTrial(int32_t index) {
    type_ = trials_[index]->type;
    typeGrid->SelectItem(index);
    const Difficulties difficulties = DifficultiesOf(type_, RoleDataCenter::Info().lv);
    difficultyGrid->SetInfoList(difficulties.rows, difficultyItem, {.bResetPos = true});
    AskForTries();
    WarDailyCGMessage::CG_WarDaily_Show_Hero(type_, true);
    // Starts at the hardest difficulty the player may fight. If none is open yet, -1 becomes 0 and
    // the first locked one is shown.
    ChooseDifficulty(std::max(difficulties.hardestOpen, 0));
  }

  void ChooseDifficulty(int32_t index) {
    // The row comes from the grid's list, so that list must be set before this is called. If there
    // is no row at the index, row_ is null and the rest is skipped.
    row_ = difficultyGrid->GetBaseData<DailyInstanceTemplateVO>(index);
    difficultyGrid->SelectItem(index);
    if (!row_) return;
    // Types count from 1 and sceneries from 0. Type 0 wraps round to a huge number, fails the
    // bound and shows no scenery.
    const auto kind = static_cast<size_t>(type_ - 1);
    niche->Show(kind < sceneries.size() ? sceneries[kind] : nullptr);
    titleLabel->SetText(TextOf(row_->instanceNameID1));
    goal->SetText(TextOf(row_->targetDes));
    // Runs over the widgets and not the texts, so that a widget without a text of its own is
    // hidden and does not keep the reward of the last difficulty.
    for (size_t i = 0; i < rewards.size(); ++i)
      rewards[i]->Show(i < row_->bounsShow.size() ? std::string_view(row_->bounsShow[i]) : "");
    ShowFigures();
    ShowTries();
  }

  // "x,y,z|x,y,z" places them.
  void ShowFigures() {
    constexpr float kHeight = 170;
    const std::vector<int32_t> models = MUtils::SplitToIntList(row_->skeleton, ",");
    // Empty pieces are kept so that each place stays with its figure. In "10,0,0||-10,0,0" the
    // second figure is not moved and the third still gets its own place.
    const auto places = Split(row_->skeletonAxis, '|', EmptyPieces::Kept);
    for (size_t i = 0; i < figures.size(); ++i) {
      const auto place = i < places.size() ? MUtils::SplitToIntList(places[i], ",") : std::vector<int32_t>();
      if (place.size() == 3) figures[i]->node().SetPosition(Vec3(place[0], place[1], place[2]));
      StandFigure(*figures[i], i < models.size() ? models[i] : 0, kHeight);
    }
  }

  // A card or a higher VIP level, bought meanwhile, brings further tries, and the level perhaps a trial.
  void FollowVip() {
    const int32_t level = RoleDataCenter::Info().vipLv;
    // Stores the new level and compares the old one in one step. A rise from 4 to 5 asks the
    // server again; other changes to the player's info leave the level equal and ask nothing.
    if (std::exchange(vip_, level) < level) Ask();
  }
  void Ask() {
    WarDailyCGMessage::CG_WarDaily_Info(true);
    // On opening no row is chosen yet, so only the status is asked for; ChooseTrial then asks for
    // the tries of the type it picks.
    if (row_) AskForTries();
  }
  void AskForTries() { WarDailyCGMessage::CG_WarDaily_ChallengeTimes(type_, true); }
  int32_t Left() const {
    const auto counts = Trials::GetSubCustomsCountData(type_);
    // Counts that have not arrived are taken as 0, so MayEnter refuses until they do.
    return counts ? counts->surplusFightCount : 0;
  }

  // Runs both when the counts arrive and when the choice changes, in whichever order, and waits
  // until there is a row as well as counts.
  void ShowTries() {
    const auto counts = Trials::GetSubCustomsCountData(type_);
    if (!row_ || !counts) return;
    const bool reached = RoleDataCenter::Info().lv >= row_->openLv;
    part::ShowCount(numLabel, Left(), Trials::DailyInstanceAllTimes(type_));
    numLabel->SetColor(Left() > 0 ? palette::kText : palette::kLack);
    challegeBtn->SetIsEnabled(reached && Left() > 0);
    // Looks for an entry of this very difficulty whose sweepStatus is 1; entries of the trial's
    // other difficulties do not count.
    const auto best = FirstWhere(Trials::State().warDailyEndList, [&](const auto& end) {
      return end->warDailyId == row_->ID && end->sweepStatus == 1;
    });
    const bool is_won = best != nullptr;
    // The plain sweep button stays visible but disabled when a won difficulty cannot be swept now,
    // so a tap can still tell why. The one with the team is hidden instead.
    const bool may_sweep = reached && counts->isFirst > 0 && Left() > 0;
    saoDangBtn->node().SetActive(is_won);
    saoDangBtn->SetIsEnabled(may_sweep);
    sweepTeam->SetActive(is_won && may_sweep);
    swept->node().SetActive(is_won);
    if (is_won) swept->SetText(TextOf("DailyTrials_Swept", SweepReward(*row_, best->warDailyValue)));
    // Stays enabled when a card or a higher VIP level is needed, since the panel it opens gives
    // that advice.
    buyChallegeTimesBtn->SetIsEnabled(MoreTries::Of(type_).Asked() != MoreTries::Answer::NoneLeft);
  }

  // The day may have ended meanwhile.
  bool MayEnter() {
    // Only the first reason that applies is told. The row is checked first, as the type means
    // little without one.
    std::string_view refusal;
    if (!row_) {
      refusal = "DailyInstance_NotChoose_Wave";
    } else if (!Trials::CheckDailyIsOpen(type_)) {
      refusal = "DailyTrials_Closed";
    } else if (Left() < 1) {
      refusal = "DailyInstanceChallegeLess";
    }
    if (!refusal.empty()) Toast(refusal);
    return refusal.empty();
  }

  void SweepWithTeam() {
    CloseGlobalPanel(panels::BattleFormationPanel);  // later it would take the rewards with it
    // The team goes out before the sweep request. OnSaodangNew then checks once more whether the
    // trial may be entered.
    Trials::SendSavedTeam(type_);
    OnSaodangNew();
  }
  void Challenge() {
    // Checked again, since the day can end or the tries run out while the team is being chosen.
    if (!MayEnter()) return;
    // Handed over before the request is sent, because EnterBattle takes the row from the shared
    // state. The player could have chosen another row_ by the time the answer comes.
    Trials::SetInstance(row_);
    // The way back names this panel with the present type, so OnOpen receives the same trial after
    // the fight.
    WarDailyCGMessage::CG_WarDaily_Challenge(
        row_->ID, true,
        BeginFight({.type = BattleType::DAILY_BATTLE,
                    .back = {panels::DailyInstancePanel, {type_}},
                    .team = MUtils::MakeXYInfoToArenaEmbattleInfo(
                        CommonFormation::GetFormation(CommonFormation::DailyInstanceTag))}));
  }
  void EnterBattle() {
    const auto row = Trials::State().curInstance;
    if (row)
      GameStateManager::Instance().StartFight(SceneStart::Battle, BattleType::DAILY_BATTLE, row->battleID);
  }

  Field<UICountDownTimer> countDownCtrl{"countDownCtrl"};
  Field<UISuperGrid> typeGrid{"typeGrid"}, difficultyGrid{"difficultyGrid"};
  Field<UIDailyInstanceType> typeItem{"typeItem"};
  Field<UIDailyInstanceItem> difficultyItem{"difficultyItem"};
  Field<Node> choice{"choice"}, noneOpen{"noneOpen"}, sweepTeam{"sweepTeam"};
  Field<Landscape> niche{"niche"};
  Field<std::vector<Ref<Template>>> sceneries{"sceneries"};  // of each kind of trial
  Field<UILabel> titleLabel{"titleLabel"}, goal{"goal"}, swept{"swept"}, numLabel{"numLabel"};
  Field<std::vector<Ref<UIModel>>> figures{"figures"};
  Field<std::vector<Ref<TrialReward>>> rewards{"rewards"};
  Field<UIButton3> challegeBtn{"challegeBtn"}, saoDangBtn{"saoDangBtn"};
  Field<UIButton3> buyChallegeTimesBtn{"buyChallegeTimesBtn"};
  std::vector<Shared<Trial>> trials_;
  int32_t type_ = 0, vip_ = 0;
  // Null until a difficulty is chosen. Whatever uses it checks it first or runs only after such a
  // check.
  Ptr<const DailyInstanceTemplateVO> row_;
};

const ComponentClass<UIDailyInstanceType> kTypeClass;
const ComponentClass<UIDailyInstanceItem> kDifficultyClass;
const ComponentClass<TrialReward> kRewardClass;
const PanelClass<UIDailyInstancePanel, &UIDailyInstancePanel::OnChallegeClick,
                 &UIDailyInstancePanel::OnFightRefused, &UIDailyInstancePanel::OnSaodangNew,
                 &UIDailyInstancePanel::OnSaoDangClick, &UIDailyInstancePanel::OnSweepRefused,
                 &UIDailyInstancePanel::OnAddChallegeClick, &UIDailyInstancePanel::OnHelpClick>
    kTrialsPanel(panels::DailyInstancePanel);
const PanelSample kTrialsSample(panels::DailyInstancePanel, {.player = "veteran"});

}  // namespace
}  // namespace game::daily_trials
