/*
 * Holds two panels: the details over an elite or nightmare map, and the page before a fight
 * against a wave's guarding team. The first reads the map's current position at each refresh,
 * fills the stage sheet and star boxes from it, and shows or hides the nightmare controls. Its
 * fight button hands the sheet's wave to FightAtOnce, which opens the second panel instead when
 * the wave still awaits its check. The second keeps the row found in OnOpen and sends the request
 * from it.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/formation/common_formation.h"
#include "data/items/item_tips.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "data_types/BATTLE_STATION_GETREWARD.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/label.h"
#include "features/campaign/level_panel.h"
#include "features/campaign/stage_actions.h"
#include "features/campaign/stage_sheet.h"
#include "features/campaign/star_boxes.h"
#include "features/formation/public/formation.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbChallengeUIpanel.h"
#include "panels/FbNightmareWaveUIpanel.h"
#include "panels/FbResetUIPanel.h"
#include "panels/FbSpecialWaveDetailUIpanel.h"
#include "panels/FormationPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "shell/texts.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "widgets/parts/show_count.h"

namespace game::campaign {
namespace {

// What lies on an elite or nightmare chapter's map.
class FbSpecialWaveDetailPanel : public PanelOf<panels::FbSpecialWaveDetailUIpanel, MapDetailPanel> {
 public:
  // Only the wave is used. Difficulty and chapter are taken from MapPosition at each refresh, so
  // they follow the map and not the arguments.
  void OnOpen(bool /*ofNightmare*/, int32_t /*level*/, int32_t wave) override {
    Attach(wave);
    Watch(EmDataType::BATTLE_FIELD_LEVEL_INFO, &FbSpecialWaveDetailPanel::SetLevelInfo);
    Watch(EmDataType::PLAYERINFO, &FbSpecialWaveDetailPanel::SetLevelInfo);
    Listen(EmDataType::BATTLE_STATION_GETREWARD, &FbSpecialWaveDetailPanel::OnIncomeCollected);
  }

  void SetLevelInfo() override {
    const MapPosition& position = MapPosition::Current();
    const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(position.curWaveID, true);
    // A refresh may come while the map is on a normal chapter or on a wave without a row; the
    // panel then keeps what it last drew.
    if (position.isNormal() || !wave) return;
    const bool nightmare = position.curDifficulty == EmFbDifficulty::Nightmare;
    sheet->Show(*wave);
    // The total is what the whole chapter can yield: if kMaxStars is 3, a map of 8 waves has 24.
    starAwardCtrl->SetAwardBoxData(
        StarBoxes::Of(position.curDifficulty, position.curChapterID),
        BattleFieldDataCenter::kMaxStars * static_cast<int32_t>(position.WavesOnMap().size()));
    // Both difficulties share this panel, so each piece is switched on every refresh instead of
    // only being turned on.
    eliteBar->SetActive(!nightmare);
    goNightmarePrompt->SetActive(nightmare);
    totalFightTimesObj->SetActive(nightmare);
    // A nightmare stage can take a garrison once it has all its stars, the same bar that
    // ShowGarrison in stage_item.cpp sets for its income flag.
    stationBtn->SetActive(nightmare &&
                          BattleFieldDataCenter::StarsOf(wave->waveID) >= BattleFieldDataCenter::kMaxStars);
    part::ShowCount(labelTotalFightTimes, FightsLeft(*wave), FightsADay(*wave));
  }

  // The stage on the map leads to the formation.
  void OnBtnFightClicked() {
    // The wave comes from the sheet, so the stage fought is the one on display. Without a wave the
    // tap does nothing.
    if (const auto wave = sheet->Wave()) FightAtOnce(*wave, sheet->node());
  }

  void OnBuZhengBtnClicked() { formation::Open({.tag = std::string(CommonFormation::BattleFormationTag)}); }
  void OnStationClick() { Open(panels::FbNightmareWaveUIpanel, MapPosition::Current().curWaveID); }
  void OnNightmareAllGetClick() { WarCGMessage::CG_QuickIncome_StationedInfo(); }
  void OnOneKeySendHeroBtnClick() { WarCGMessage::CG_QuickGarrison_StationedInfo(); }
  // Two arguments select the form of FbResetUIPanel that takes a difficulty: it finds the furthest
  // wave by itself, and the 0 tells it to buy a fight rather than reset one.
  void OnJYOrEMBuyFightTimesBtnClicked() {
    constexpr int32_t kBuysFight = 0;
    Open(panels::FbResetUIPanel, static_cast<int32_t>(MapPosition::Current().curDifficulty), kBuysFight);
  }

 private:
  void OnIncomeCollected() {
    // The income can arrive when the level map is not open, and then there is nothing to refresh.
    if (const auto map = UIFbLevelPanel::instance()) map->RefreshData();
  }

  Field<StageSheet> sheet{"sheet"};
  Field<FbStarAwardsCtrl> starAwardCtrl{"starAwardCtrl"};
  Field<Node> eliteBar{"eliteBar"};
  Field<Node> goNightmarePrompt{"goNightmarePrompt"};
  Field<Node> stationBtn{"stationBtn"};
  Field<Node> totalFightTimesObj{"totalFightTimesObj"};
  Field<UILabel> labelTotalFightTimes{"labelTotalFightTimes"};
};

// The robot team that guards a wave.
class FbChallengeUIpanel : public PanelOf<panels::FbChallengeUIpanel> {
 public:
  void OnOpen(int32_t wave) override {
    // The panel must be opened with a wave that has a row in this table, as check_ is read here
    // and again on entering.
    check_ = BattlePvPCheckTemplateVODataCenter::GetTemplateVO(wave, true);
    lblWaveDes->SetText(TextOf(check_->descPvPCheck));
    // The boss's name is a text key too, so it is looked up first and then put into the title.
    lblName->SetText(TextOf("FbChallengeUIpanel_NameTitle", TextOf(check_->bossName)));
  }

  void OnEnterBtnClicked() {
    GameStateManager::Instance().WaveID = check_->ID;  // where the map opens afterwards
    // BeginFight is evaluated as an argument, so the fight and its way back to the level map are
    // set up before the request is sent.
    WarCGMessage::CG_Pvp_CheckInfo(check_->ID, true, BeginFight({.back = {.scene = SceneStart::LevelMap}}));
    ClosePanel();
  }
  void OnBuZhengBtnClicked() { Open(panels::FormationPanel); }

 private:
  Field<UILabel> lblWaveDes{"lblWaveDes"};
  Field<UILabel> lblName{"lblName"};
  Ptr<const BattlePvPCheckTemplateVO> check_;
};

const PanelClass<FbSpecialWaveDetailPanel, &FbSpecialWaveDetailPanel::OnBtnFightClicked,
                 &FbSpecialWaveDetailPanel::OnBuZhengBtnClicked, &FbSpecialWaveDetailPanel::OnStationClick,
                 &FbSpecialWaveDetailPanel::OnNightmareAllGetClick,
                 &FbSpecialWaveDetailPanel::OnOneKeySendHeroBtnClick,
                 &FbSpecialWaveDetailPanel::OnJYOrEMBuyFightTimesBtnClicked>
    kSpecialWavePanel(panels::FbSpecialWaveDetailUIpanel);
// SetLevelInfo reads the map's position, so the sample opens the level map on the same wave first.
const PanelSample kSpecialWaveSample(panels::FbSpecialWaveDetailUIpanel,
                                     {.player = "veteran",
                                      .before = [] { Open(panels::UIFbLevelPanel, 10161); },
                                      .args =
                                          [] {
                                            return Args{false, 101, 10161};
                                          }});

const PanelClass<FbChallengeUIpanel, &FbChallengeUIpanel::OnEnterBtnClicked,
                 &FbChallengeUIpanel::OnBuZhengBtnClicked>
    kChallengePanel(panels::FbChallengeUIpanel);
const PanelSample kChallengeSample(panels::FbChallengeUIpanel,
                                   {.player = "veteran", .args = [] { return Args{10361}; }});

}  // namespace
}  // namespace game::campaign
