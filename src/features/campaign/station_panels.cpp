/*
 * Draws the garrison of a won stage and the two dialogs that change it, one adding time and one
 * choosing the hero. Each panel is opened with the wave's number and sends its requests to the
 * server with it; none of them changes the garrison by itself. The answer comes back as a
 * GC_Update_StationedInfo_Msg, which the garrison's panel keeps as its state and redraws from. The
 * rows of both dialogs are grid cells that look up their panel through their parents, so they have
 * to sit beneath it.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_texts.h"
#include "data/items/item_info.h"
#include "data/items/rewards.h"
#include "data_types/BATTLE_STATION_INFO.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "features/campaign/stage_actions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ChooseHeroFbNightmareWavePanel.h"
#include "panels/FbNightmareAddTimeUIpanel.h"
#include "panels/FbNightmareWaveUIpanel.h"
#include "panels/HeroInfoPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/campaign.h"
#include "tables/rows/heroes.h"
#include "tables/rows/waves.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/write.h"
#include "widgets/texts/count_down_timer.h"

namespace game::campaign {
namespace {

// What a longer time with that id adds to the rewards; kind 0 if there is none.
Amount ExtraRewardOf(int32_t waveID, int32_t timeId) {
  const auto row = BattleHardTemplateVODataCenter::GetTemplateVO(waveID, false);
  // Time ids count from 1 and the list from 0, so id 2 reads extraRewards()[1]. Id 0, an id past
  // the end and a wave without a row all give an empty Amount, which both callers filter out by
  // its kind or its count.
  if (!row || timeId < 1 || timeId > std::ssize(row->extraRewards())) return {};
  return row->extraRewards()[timeId - 1];
}

// The garrison of a nightmare stage that was won with all stars: a hero who guards it for a time and earns
// rewards there.
class FbNightmareStationPanel : public PanelOf<panels::FbNightmareWaveUIpanel> {
 public:
  void OnOpen(int32_t wave) override {
    wave_ = wave;
    // A fresh message stands in until the server answers, so that Redraw and OnAddTimeBtnClick
    // have a state to read from the start.
    state_ = MakeShared<GC_Update_StationedInfo_Msg>();
    Redraw();
    // Listening begins before the question is asked, so the answer cannot come in unheard.
    Listen(EmDataType::BATTLE_STATION_INFO, &FbNightmareStationPanel::SetStationInfo);
    AskWith(&FbNightmareStationPanel::AskForGarrison);
  }

  void OnClickSeletedHeroToStation() { Open(panels::ChooseHeroFbNightmareWavePanel, wave_); }
  void OnClickGetAward() { WarCGMessage::CG_Income_StationedInfo(wave_); }
  void OnClickCancelStation() { StartRoutine(AskToRecall()); }
  void OnFightAgainBtnClick() {
    if (const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(wave_, true))
      FightAtOnce(*wave, *btnFightAgain);
  }
  void OnAddTimeBtnClick() {
    // Hero keys count from 1 here; anything lower means that nobody is stationed and there is no
    // time to extend.
    if (state_->stationedHerokey < 1) return Toast("FbNightmareWave_NeedSendHero");
    Open(panels::FbNightmareAddTimeUIpanel, wave_);
  }

 private:
  void AskForGarrison() { WarCGMessage::CG_Show_StationedInfo(wave_); }
  void SetStationInfo(const Shared<GC_Update_StationedInfo_Msg>& msg) {
    // An answer for another wave must not replace this one's state. Dropping null here also keeps
    // state_ valid for Redraw, which reads it without a test.
    if (!msg || msg->waveId != wave_) return;
    state_ = msg;
    Redraw();
  }

  // Works everything out from state_, which has three phases: nobody stationed, a hero whose time
  // still runs, and a hero whose income is ready. Exactly one of btnSelectedStation,
  // btnCancelStation and btnStationGet shows in each, in that order.
  void Redraw() {
    const bool manned = state_->stationedHerokey >= 1, running = manned && !state_->incomeCd.Passed();
    // The hero can be missing even though a key is set. The portrait and goNoHero go by the hero
    // that was found, while the buttons go by the key.
    const auto hero = manned ? HeroQueries::GetHeroDataByHeroKey(state_->stationedHerokey) : nullptr;
    heroIconCtrl->node().SetActive(bool(hero));
    if (hero) heroIconCtrl->SetPortrait(*hero);
    goNoHero->SetActive(!hero);
    part::Write(lblCurAddGet, {manned ? state_->stationedIncome : 0, "%"});
    // Ends the counting of an earlier draw before the text is replaced.
    lblStationTime->SetCounting(false);
    lblStationTime->ShowAs("Station_Remaining");
    lblStationTime->SetText(TextOf(manned ? "Station_Ready" : "Station_Unmanned"));
    // Redraw is also the timer's callback: once incomeCd has passed it finds running false and
    // swaps the cancel button for the one that collects, without a message from the server.
    if (running) lblStationTime->StartCountDown(state_->incomeCd, {this, &FbNightmareStationPanel::Redraw});
    btnSelectedStation->SetActive(!manned);
    btnCancelStation->SetActive(running);
    btnStationGet->SetActive(manned && !running);
    // Stays enabled while nobody is stationed, so that a click can say that a hero is needed. A
    // timeId of 1 or more means the one extension is used up, and after the time has passed there
    // is nothing left to extend.
    btnAddTime->SetIsEnabled(state_->timeId < 1 && (running || !manned));

    const auto row = BattleHardTemplateVODataCenter::GetTemplateVO(wave_, true);
    Rewards rewards = row ? Rewards(row->rewards()) : Rewards();
    // Added even when it is empty; the next step removes amounts without a kind, so a timeId of 0
    // leaves just the row's own rewards.
    rewards.push_back(ExtraRewardOf(wave_, state_->timeId));
    std::erase_if(rewards, [](const Amount& reward) { return reward.kind == EItemType{}; });
    awardCtrl->ShowAwards(rewards.ToRewardData());
  }

  Routine AskToRecall() {
    const auto asking = Ask(TextOf("Station_RecallQuestion"));
    const bool agreed = co_await asking;
    // Both answers send a message: agreeing recalls the hero, refusing asks for the station's
    // state again.
    agreed ? WarCGMessage::CG_Cancel_StationedInfo(wave_) : WarCGMessage::CG_Show_StationedInfo(wave_);
  }

  Field<HeroPortraitCtrl> heroIconCtrl{"heroIconCtrl"};
  Field<Node> goNoHero{"goNoHero"};
  Field<UILabel> lblCurAddGet{"lblCurAddGet"};
  Field<UICountDownTimer> lblStationTime{"lblStationTime"};
  Field<AwardGridCtrl> awardCtrl{"awardCtrl"};
  Field<Node> btnSelectedStation{"btnSelectedStation"};
  Field<Node> btnCancelStation{"btnCancelStation"};
  Field<Node> btnStationGet{"btnStationGet"};
  Field<UIButton3> btnAddTime{"btnAddTime"};
  Field<Node> btnFightAgain{"btnFightAgain"};
  int32_t wave_ = 0;
  Shared<GC_Update_StationedInfo_Msg> state_;
};

// Extends a garrison's time, once.
class FbNightmareAddTimePanel : public PanelOf<panels::FbNightmareAddTimeUIpanel> {
 public:
  void OnOpen(int32_t wave) override {
    // Has to be set before the grid is filled, because each StationTimeOption asks for it through
    // WaveID() to find its extra reward.
    wave_ = wave;
    // The grid gets pointers to the table's rows, not copies; Choose and StationTimeOption read
    // them back under the same type.
    std::vector<Ptr<const BattleHardAddTemplateVO>> rows;
    for (const BattleHardAddTemplateVO& row : BattleHardAddTemplateVODataCenter::All()) rows.push_back(&row);
    options->SetInfoList(rows, option);
    options->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) { Choose(cell); });
    // 0 means that nothing is chosen. A choice from an earlier opening is forgotten, and the
    // confirm button waits for Choose.
    time_id_ = 0;
    confirmBtn->SetIsEnabled(false);
  }

  int32_t WaveID() const { return wave_; }

  void OnConfirmBtnClick() {
    const auto row = BattleHardAddTemplateVODataCenter::GetTemplateVO(time_id_, true);
    // Without a row or when the cost check fails nothing is sent, and the panel stays open with
    // its choice.
    if (!row || !Cost(EItemType::Diamond, 0, row->addCost).Check()) return;
    // Its answer carries no station, so the garrison's panel has to be told anew.
    WarCGMessage::CG_AddTime_StationedInfo(wave_, time_id_);
    WarCGMessage::CG_Show_StationedInfo(wave_);
    ClosePanel();
  }

 private:
  void Choose(UISuperGridItemCtrl& cell) {
    // Keeps the row's ID and not the cell, so confirming looks the row up again.
    time_id_ = cell.Data<BattleHardAddTemplateVO>()->ID;
    options->NotifySelect(cell.nDataIndex);
    confirmBtn->SetIsEnabled(true);
  }

  Field<UISuperGrid> options{"options"};
  Field<Node> option{"option"};
  Field<UIButton3> confirmBtn{"confirmBtn"};
  int32_t wave_ = 0, time_id_ = 0;
};

// A longer time with its price, and what it adds to the rewards.
class StationTimeOption : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<BattleHardAddTemplateVO>();
    // The same option can add something different in each wave, as its ID picks an entry from that
    // wave's own list.
    const Amount extra =
        ExtraRewardOf(node().GetComponentInParent<FbNightmareAddTimePanel>()->WaveID(), row->ID);
    const std::string name = GetCommonItemInfo(extra.kind, extra.id).myName;
    addTimeText->SetText(TextOf("CommonLabel_hoursnum", row->addHour));
    // Without an extra reward the text stays empty instead of naming a count of 0.
    showText->SetText(extra.count > 0 ? TextOf("Text_Pair", TextOf(row->addDesplayID),
                                               Join(name, Format(" ×{0:N0}", extra.count)))
                                      : "");
    addCost->Show(Cost{EItemType::Diamond, 0, row->addCost});
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { tick->SetActive(selected); }

 private:
  Field<UILabel> addTimeText{"addTimeText"};
  Field<UILabel> showText{"showText"};
  Field<PriceCtrl> addCost{"addCost"};
  Field<Node> tick{"tick"};
};

// The heroes who could guard a wave, strongest first.
class FbWaveChooseHeroPanel : public PanelOf<panels::ChooseHeroFbNightmareWavePanel> {
 public:
  void OnOpen(int32_t wave) override {
    wave_ = wave;
    // Nothing else calls RefreshHeroList, so the first filling of the list depends on this line as
    // much as the later ones.
    Watch(EmDataType::HERO_DATA_LIST, &FbWaveChooseHeroPanel::RefreshHeroList);
  }

  void Station(const HeroData& hero) {
    // 0 is the value before OnOpen has set a wave.
    if (wave_ <= 0) return;
    WarCGMessage::CG_StationedInfo(wave_, hero.Key());
    ClosePanel();
  }

 private:
  void RefreshHeroList() {
    HeroList heroes = HeroQueries::GetHeroData();
    // Done before the sort, so that neither the comparison nor the cells meet a hero without a
    // heroTmpl.
    std::erase_if(heroes, [](const auto& hero) { return !hero->heroTmpl; });
    // SortHeroByPower gives a negative number when a comes first. The stable sort leaves heroes
    // that compare equal in the order of GetHeroData.
    std::ranges::stable_sort(
        heroes, [](const auto& a, const auto& b) { return HeroOrder::SortHeroByPower(a, b) < 0; });
    heroListGrid->SetInfoList(heroes, heroItem);
  }

  Field<UISuperGrid> heroListGrid{"heroListGrid"};
  Field<Node> heroItem{"heroItem"};
  int32_t wave_ = 0;
};

// A hero with the share by which he raises the rewards.
class FbWaveChooseHeroItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto hero = Data<HeroData>();
    // Power and income share both come from the server's record, so the cell needs a hero that has
    // one.
    const HeroAttributeBean& record = *hero->heroServerData;
    portrait->SetPortrait(*hero);
    labelName->SetText(NameWithAdvances(*hero));
    part::Write(powerValue, {Format("{0:N0}", record.fightPower)});
    lblAddBuff->SetText(TextOf("Station_Bonus", record.stationedIncome));
    objStation->SetActive(IsStationed());
    chooseBtn->SetIsEnabled(!IsStationed());
  }

  void OnChooseBtnClicked() {
    // Asked again at the click, since the hero may have been stationed after the cell was drawn.
    if (IsStationed()) return Toast("Station_Busy");
    node().GetComponentInParent<FbWaveChooseHeroPanel>()->Station(*Data<HeroData>());
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    Open(panels::HeroInfoPanel, 0, Data<HeroData>()->Key());
  }

 private:
  bool IsStationed() const {
    return BattleFieldDataCenter::IsThisHeroInNightmareStationByHeroKey(Data<HeroData>()->Key());
  }

  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> powerValue{"powerValue"};
  Field<UILabel> lblAddBuff{"lblAddBuff"};
  Field<Node> objStation{"objStation"};
  Field<UIButton3> chooseBtn{"chooseBtn"};
};

// Serves all three samples, because each of the panels takes a wave's number as its only argument.
constexpr PanelSample::Opening kAtTheFirstStation{.player = "veteran", .args = [] { return Args{10161}; }};

const PanelClass<FbNightmareStationPanel, &FbNightmareStationPanel::OnClickSeletedHeroToStation,
                 &FbNightmareStationPanel::OnClickGetAward, &FbNightmareStationPanel::OnClickCancelStation,
                 &FbNightmareStationPanel::OnFightAgainBtnClick, &FbNightmareStationPanel::OnAddTimeBtnClick>
    kStationPanel(panels::FbNightmareWaveUIpanel);
const PanelSample kStationSample(panels::FbNightmareWaveUIpanel, kAtTheFirstStation);

const ComponentClass<StationTimeOption> kTimeOptionClass;
const PanelClass<FbNightmareAddTimePanel, &FbNightmareAddTimePanel::OnConfirmBtnClick> kAddTimePanel(
    panels::FbNightmareAddTimeUIpanel);
const PanelSample kAddTimeSample(panels::FbNightmareAddTimeUIpanel, kAtTheFirstStation);

const ComponentClass<FbWaveChooseHeroItem, &FbWaveChooseHeroItem::OnChooseBtnClicked> kGuardItemClass;
const PanelClass<FbWaveChooseHeroPanel> kChooseGuardPanel(panels::ChooseHeroFbNightmareWavePanel);
const PanelSample kChooseGuardSample(panels::ChooseHeroFbNightmareWavePanel, kAtTheFirstStation);

}  // namespace
}  // namespace game::campaign
