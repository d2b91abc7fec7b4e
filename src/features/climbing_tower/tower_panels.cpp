/*
 * Runs the climbing tower's panels from the shared state of ClimbTowerDataCenter. The entrance
 * asks for that state, redraws as it changes and opens the level panel with the current layer.
 * There the player can throw dice for another buff or go on to the formation screen, and saving a
 * formation starts the fight. The winners' panel works apart from this: it asks for one layer's
 * history and shows the list that arrives.
 */
#include <algorithm>

#include "data/formation/common_formation.h"
#include "data/items/cost.h"
#include "data/items/owned.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data_types/ClimbTowerBoxStatus.h"
#include "data_types/ClimbTowerBuffID.h"
#include "data_types/ClimbTowerInitData.h"
#include "data_types/ClimbTowerWinnerList.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "enums/battle.h"
#include "enums/items.h"
#include "features/climbing_tower/layer_item.h"
#include "features/formation/public/formation.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/ClimbRankingWinnerPanel.h"
#include "panels/ClimbTowerLevelInfoPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/climbing_tower.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/hero_row.h"
#include "widgets/items/award_grid.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/model.h"

namespace game::climbing_tower {
namespace {

using Tower = ClimbTowerDataCenter;
constexpr int32_t kDice = 1014;  // an item that draws another luck, which strengthens the player's team here

// An ID without a row in the table reads as no buff.
std::string BuffName() {
  const auto buff =
      EndlessTowerBuffTemplateVODataCenter::GetTemplateVO(Tower::State().CurrentTowerBuffID, false);
  return buff ? TextOf(buff->buffName) : TextOf("ClimbTower_NoBuff");
}

// Whether no throw of the dice could bring more of the bonus that stands.
bool HasBestBuff() {
  const auto buff =
      EndlessTowerBuffTemplateVODataCenter::GetTemplateVO(Tower::State().CurrentTowerBuffID, false);
  // Only rows with the same `pro` are compared: a buff of value 10 is the best if no such row has
  // more than 10, even when a row of another `pro` has 20. Equal values don't count as better.
  // Without a buff the result is false, so OnDiceClick throws without asking.
  return buff && std::ranges::none_of(EndlessTowerBuffTemplateVODataCenter::All(), [&](const auto& row) {
           return row.pro == buff->pro && row.value > buff->value;
         });
}

// The tower with the layers around the current one, and its chest, which fills again and again.
class ClimbEntercePanel : public PanelOf<panels::ClimbEntercePanel> {
 public:
  void OnOpen() override {
    // Forgets the layer of an earlier opening. If that ID were kept and still current, Redraw
    // would take the layers as listed and skip ShowLayers.
    shown_layer_ = 0;
    Watch({EmDataType::ClimbTowerInitData, EmDataType::ClimbTowerBuffID, EmDataType::ClimbTowerBoxStatus},
          &ClimbEntercePanel::Redraw);
    AskWith(&ClimbEntercePanel::Ask);
  }

  void OnChallengeClick() {
    // A layer without a template has nothing for the level panel to show, so the click is ignored.
    if (const auto layer = Tower::State().CurrentTowerData; layer && layer->towerTemplate) {
      Open(panels::ClimbTowerLevelInfoPanel, layer);
    }
  }
  // Nothing is redrawn here; the chest changes on screen when ClimbTowerBoxStatus does.
  void OnBoxClick() { TowerCGMessage::CG_Tower_RewardReceive(true); }
  void OnBoxRefused() { Toast("ClimbTower_ChestFills"); }  // its button is off

 private:
  void Ask() { TowerCGMessage::CG_Tower_Info(true); }

  void Redraw() {
    const ClimbTowerState& tower = Tower::State();
    // This must come before the exchange below: with an empty list shown_layer_ stays as it is,
    // and the layers are still listed once they arrive.
    if (tower.TowerDataList.empty()) return;
    // exchange stores the new ID and returns the old one. A move from layer 5 to 6 compares 5 with
    // 6 and lists the layers; a later change of buff or chest compares 6 with 6 and leaves the
    // carousel where the player scrolled it.
    if (std::exchange(shown_layer_, tower.CurrentTowerLayerID) != tower.CurrentTowerLayerID) ShowLayers();
    ShowBox();
    const auto row = tower.CurrentTowerData->towerTemplate;
    detail_->SetActive(bool(row));
    on_top_->SetActive(!row);
    // The current ID is then one past the last layer beaten: an ID of 101 gives 100 in the text.
    if (!row) return beaten_->SetText(TextOf("ClimbTower_AllBeaten", tower.CurrentTowerLayerID - 1));
    layer_name_->SetText(TextOf("ClimbTower_Layer", row->ID));
    power_->SetText(Format("{0:N0}", row->advicePower));
    awards_->ShowAwards(Rewards(row->rewards()).ToRewardData());
    buff_->SetText(BuffName());
    ShowGuards(row->modelShow);
  }
  // Some of those who wait on the current layer, first the one on its sign.
  void ShowGuards(int32_t sign) {
    std::vector<std::string_view> figures;
    const auto guard = Tower::State().CurrentRobotData;
    for (const auto& bean : ItemsOf(guard ? guard->heroBeanList : nullptr)) {
      const auto hero = StaticDataCenter::GetHeroTemplate(bean->heroModelId);
      // A hero missing from the table is left out before stands are given out, so no gap appears
      // between the figures.
      if (!hero) continue;
      // The hero on the sign goes to the front and the others keep their order: A, B, C with B on
      // the sign become B, A, C.
      figures.insert(hero->piture == sign ? figures.begin() : figures.end(), ModelAssetOf(hero->model, true));
    }
    // Stands are filled in the order of the children. With three stands and two figures the third
    // stand is hidden; with five figures the last two are not shown.
    for (size_t i = 0; Node * stand : guards_->Children()) {
      const bool taken = i < figures.size();
      stand->SetActive(taken);
      if (taken) stand->GetComponentInChildren<UIModel>(Inactive::Include)->Appear(figures[i]);
      ++i;
    }
  }
  // Lists the layers, and moves up to the current one.
  void ShowLayers() {
    const ClimbTowerState& tower = Tower::State();
    const auto current = std::ranges::find(tower.TowerDataList, tower.CurrentTowerData);
    // The items must be made before the scroll, which looks one up by the layer's index in this
    // same list.
    layers_->SetInfoList(tower.TowerDataList, layer_);
    if (current != tower.TowerDataList.end()) {
      layers_->ScrollTo(*layers_->itemGoList().at(current - tower.TowerDataList.begin()));
    }
  }
  void ShowBox() {
    // This is the time at which the chest is full: until it passes, the button is off and the
    // countdown shows.
    const Deadline full = Tower::State().CurrentBoxStatus;
    box_->SetIsEnabled(full.Passed());
    box_time_->node().SetActive(!full.Passed());
    box_time_->StartCountDown(full);
  }

  Field<UICircleScrollLoopCtrl> layers_{"layers"};
  Field<Node> layer_{"layer"}, detail_{"detail"}, guards_{"guards"}, on_top_{"onTop"};
  Field<UILabel> layer_name_{"layerTitle"}, power_{"power"}, buff_{"buff"}, beaten_{"beaten"};
  Field<AwardGridCtrl> awards_{"awards"};
  Field<UIButton3> box_{"box"};
  Field<UICountDownTimer> box_time_{"boxTime"};
  int32_t shown_layer_ = 0;  // the current one, when the layers were listed
};

// Who guards a layer, and what he guards.
class ClimbTowerLevelInfoPanel : public PanelOf<panels::ClimbTowerLevelInfoPanel> {
 public:
  void OnOpen(Shared<OneLayerTowerData> layer) override {
    towerData_ = layer;
    // The guard comes from the tower's state and not from the layer passed in, so this panel suits
    // the current layer only.
    const auto guard = Tower::State().CurrentRobotData;
    // Leaving before Watch matters, because Redraw uses towerData_ without a check.
    if (!towerData_ || !towerData_->towerTemplate || !guard) return;
    const EndlessTowerTemplateVO& row = *towerData_->towerTemplate;
    levelLabel->SetText(TextOf("ClimbTower_Layer", row.ID));
    powerLabel->SetText(Format("{0:N0}", row.advicePower));
    guards_->Show(guard->heroBeanList);
    awards_->ShowAwards(Rewards(row.rewards()).ToRewardData());
    Watch({EmDataType::ClimbTowerBuffID, EmDataType::ITEM_IN_SLOT}, &ClimbTowerLevelInfoPanel::Redraw);
  }

  void OnBattleClick() {
    if (!towerData_ || !towerData_->towerTemplate) return;
    // The deadline is tested at the tap, since Redraw changes only the caption and leaves the
    // button on.
    if (!ReadyAt(*towerData_).Passed()) return Toast("ClimbTower_GuardNotReady");
    // Copied out so that the callback needs nothing of this panel, which closes right after the
    // formation screen opens.
    const int32_t layer = towerData_->towerTemplate->ID;
    formation::Open(
        {.tag = std::string(CommonFormation::PVPClimbTowerTag),
         .onSaved =
             [layer] {
               // The formation is read inside the callback, so the team sent is the one just
               // saved. BeginFight is an argument and therefore runs before the message is sent.
               TowerCGMessage::CG_Tower_Fight(
                   layer, CommonFormation::GetFormation(CommonFormation::PVPClimbTowerTag), true,
                   BeginFight({.type = BattleType::CLIMBTOWER_BATTLE, .back = {panels::ClimbEntercePanel}}));
             },
         .opponent = Tower::State().CurrentRobotData,
         .closeAfterSave = false});
    ClosePanel();
  }
  KXTask<> OnDiceClick() {
    if (!Cost(EItemType::NormalItem, kDice, 1).Check()) co_return;
    // The question comes only when a throw can't improve the bonus. Nothing has been sent by then,
    // so a refusal costs no dice.
    if (HasBestBuff()) {
      const auto asking = Ask(TextOf("ClimbTower_AskSpin", BuffName()));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    const auto spinning = Send(TowerCGMessage::CG_Tower_Dice);
    const auto spun = co_await spinning;
    // The effect plays only if the request succeeded. The new buff and the number of dice left
    // reach the labels through the watches set in OnOpen.
    if (spun) drawn_->Play();
  }

 private:
  void Redraw() {
    // One field serves as both the button's caption and its countdown, so each redraw picks one of
    // the two.
    if (const Deadline ready = ReadyAt(*towerData_); ready.Passed()) {
      fight_->SetText(TextOf("ClimbTower_Fight"));
    } else {
      fight_->StartCountDown(ready);
    }
    buff_->SetText(BuffName());
    dice_->SetText(TextOf("ClimbTower_Dice", OwnedCount(EItemType::NormalItem, kDice)));
  }

  Field<UILabel> levelLabel{"title"}, powerLabel{"powerLabel"};
  Field<UILabel> buff_{"buff"}, dice_{"dice"};
  Field<UIParticleEffect> drawn_{"drawnEffect"};
  Field<UICountDownTimer> fight_{"fightCaption"};
  Field<HeroRow> guards_{"guards"};
  Field<AwardGridCtrl> awards_{"awards"};
  Shared<OneLayerTowerData> towerData_;
};

// Who has beaten the current layer first.
class ClimbRankingWinnerPanel : public PanelOf<panels::ClimbRankingWinnerPanel> {
 public:
  void OnOpen() override {
    // Registered ahead of the request so that the reply finds a listener. The winners come as the
    // handler's argument and aren't read from the tower's state.
    Listen(EmDataType::ClimbTowerWinnerList, &ClimbRankingWinnerPanel::ShowWinners);
    AskWith(&ClimbRankingWinnerPanel::Ask);
  }

 private:
  // Above the last layer there is none to beat.
  void Ask() {
    const int32_t last = StaticDataCenter::GetConstVO()->endlessTower_Maxlevel;
    // With 100 as the last layer, a current ID of 101 asks for layer 100, while 40 asks for 40.
    // The title and the request share the number.
    const int32_t layer = std::min(Tower::State().CurrentTowerLayerID, last);
    title_->SetText(TextOf("ClimbTower_WinnersOf", layer));
    TowerCGMessage::CG_Tower_History(layer, true);
  }
  void ShowWinners(const Shared<List<Shared<TowerRankInfo>>>& winners) {
    ranking_->Show(winners, [](const TowerRankInfo& winner) { return MUtils::GetTime(winner.towerTime); });
  }

  Field<UILabel> title_{"title"};
  Field<Ranking> ranking_{"ranking"};
};

const PanelClass<ClimbEntercePanel, &ClimbEntercePanel::OnChallengeClick, &ClimbEntercePanel::OnBoxClick,
                 &ClimbEntercePanel::OnBoxRefused>
    kEntrance(panels::ClimbEntercePanel);
const PanelClass<ClimbTowerLevelInfoPanel, &ClimbTowerLevelInfoPanel::OnBattleClick,
                 &ClimbTowerLevelInfoPanel::OnDiceClick>
    kLayer(panels::ClimbTowerLevelInfoPanel);
const PanelClass<ClimbRankingWinnerPanel> kWinners(panels::ClimbRankingWinnerPanel);
// The tower's data is requested first because Ask takes the layer from it.
const PanelSample kWinnersSample(panels::ClimbRankingWinnerPanel,
                                 {.player = "veteran", .before = [] { TowerCGMessage::CG_Tower_Info(); }});
// The argument is a function so that the current layer is read when the sample opens, not when
// this constant is built.
const PanelSample kLayerSample(panels::ClimbTowerLevelInfoPanel,
                               {.player = "veteran",
                                .before = [] { TowerCGMessage::CG_Tower_Info(); },
                                .args = [] { return Args{Tower::State().CurrentTowerData}; }});

}  // namespace
}  // namespace game::climbing_tower
