/*
 * Builds the two screens about the idle team's earnings. The preview shows what one wave would
 * yield and sends the team there; the award screen shows what the team has gathered. Collecting
 * passes through the award screen twice: opened without a list, it shows the waiting finds and
 * asks HangUpDataCenter to collect them, and the answer then opens it again with the collected
 * list. Both screens draw their hourly rates through ShowHourlyYield and do so again when the
 * player's info changes.
 */
#include "core/durations.h"
#include "core/every.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/map_position.h"
#include "data/items/item_info.h"
#include "data/role/role_data_center.h"
#include "data_types/HangUpRefreshToCity.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/campaign/idle_battle.h"
#include "features/campaign/idle_camp.h"
#include "features/campaign/level_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbIdleAwardPanel.h"
#include "panels/FbIdleRewardPanel.h"
#include "panels/FbWaveDetailAwardpanel.h"
#include "shell/audio_manager.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/item_marks.h"
#include "widgets/money/money_bar.h"
#include "widgets/players/level_progress.h"

namespace game::campaign {
namespace {

// `row` has a picture with a text for each of the three resources.
void ShowHourlyYield(const Node& row, Ptr<const IdleearnTemplateVO> earnings) {
  // Without a template the list of yields is empty, which hides the whole row. The index moves on
  // only where a yield is shown: with two yields and three cells, cells 0 and 1 are filled, and
  // the third finds i at 2 and is hidden.
  const Rewards yields = earnings ? HourlyYieldOf(*earnings) : Rewards();
  for (size_t i = 0; const auto& cell : row.Children()) {
    cell->SetActive(i < yields.size());
    if (i >= yields.size()) continue;
    const Amount& yield = yields[i++];
    MUtils::SetSprite(cell->GetComponentInChildren<UISprite>(), AppearanceOf(yield.kind, yield.id).iconID);
    cell->GetComponentInChildren<UILabel>()->SetText(
        TextOf("Campaign_PerHour", Join("+", MUtils::FormatNumber(yield.count))));
  }
}

AwardList IdleFindsOf(const IdleearnTemplateVO& earnings) {
  Rewards finds = earnings.drops();
  // This drop has its own fields beside drops(), and a type of 0 or less means that there is none.
  // It has to join before the merge to be counted with the others. SortIdleRewards then orders the
  // list in place, so the insertion at the front does not settle the final order.
  if (earnings.itemDropType1 > 0)
    finds.emplace(finds.begin(), earnings.itemDropType1, earnings.itemDropId1, earnings.itemDropReward1);
  const AwardList list = finds.Merged().ToRewardData();
  SortIdleRewards(*list);
  return list;
}

// What the idle team would earn on a wave, and the button that sends it there.
class FbWaveDetailAwardPanel : public PanelOf<panels::FbWaveDetailAwardpanel> {
 public:
  void OnOpen(int32_t wave) override {
    wave_ = BattleNormalSetVODataCenter::GetTemplateVO(wave, false);
    // An unknown wave leaves the panel open but unfilled. wave_ is null then, and OnHangUp answers
    // with a toast instead of moving the team.
    if (!wave_) return;
    earnings_ = IdleearnTemplateVODataCenter::GetTemplateVO(wave_->IdleID, true);
    title->SetText(TextOf("LevelidelInfo_title", TextOf(wave_->levelInfoName)));
    lasts->SetText(TextOf("Campaign_CampLasts", HangUpDataCenter::State().HangUpTimePool() / kHour));
    // ShowYield reads earnings_, so the template has to be looked up before this. It may be null;
    // the hourly row is hidden then and the grid gets an empty list.
    Watch(EmDataType::PLAYERINFO, &FbWaveDetailAwardPanel::ShowYield);
    awardGrid->ShowAwards(earnings_ ? IdleFindsOf(*earnings_) : Rewards().ToRewardData());
    hangUpBtn->SetIsEnabled(wave_->waveID != HangUpDataCenter::State().waveId);
  }

  void OnHangUp() {
    if (!wave_) return Toast("LevelError");
    HangUpDataCenter::State().ChangeIdleWave(wave_->waveID);
    // The map is turned only if the new camp lies in another level than the current one.
    if (LevelOfWave(wave_->waveID) != MapPosition::Current().curLevelID) ShowWave(wave_->waveID);
    ClosePanel();
  }

 private:
  void ShowYield() { ShowHourlyYield(*getReward, earnings_); }

  Field<UILabel> title{"title"};
  Field<UILabel> lasts{"lasts"};
  Field<Node> getReward{"getReward"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<UIButton3> hangUpBtn{"hangUpBtn"};
  Ptr<const BattleNormalSetVO> wave_;
  Ptr<const IdleearnTemplateVO> earnings_;
};

// What the idle team has gathered: the rewards that have just been collected, with the experience that they
// brought, or else those that wait.
class FbIdleAwardPanel : public PanelOf<panels::FbIdleRewardPanel> {
 public:
  void OnOpen(AwardList collected, int64_t idleTime) override {
    // The list alone decides the mode until the panel is opened again. After a collection neither
    // the timer nor the listener is started, so the time and the finds stay as they were handed
    // in.
    collected_ = !!collected;
    AudioMgr::PlaySound(FB_IDLE_SOUND);
    if (collected_) {
      ShowFinds(collected);
      totalTimeLbl->SetText(TimeLeftText(idleTime));
      full->SetActive(idleTime >= HangUpDataCenter::State().HangUpTimePool());
    } else {
      ShowWaiting();
      StartRoutine(Every(1, [this] { ShowTime(); }), "time");
      Listen(EmDataType::HangUpRefreshToCity, &FbIdleAwardPanel::ShowWaiting);  // at each step of the team
    }
    battle->BeginBattle(HangUpDataCenter::State().waveId);
    titleEffect->Play();
    Watch(EmDataType::PLAYERINFO, &FbIdleAwardPanel::ShowYield);
    getText->SetText(TextOf(collected_ ? "Campaign_Splendid" : "Campaign_Collect"));

    const PlayerInfoSnap& snap = RoleDataCenter::State().playerInfoSnap;
    // The bar starts from the saved snapshot only after a collection, and only if the snapshot
    // holds a player level above 0. Otherwise it starts from Before(0).
    levelProgress->FillFrom(collected_ && snap.playerLv > 0 ? snap : LevelProgress::Before(0),
                            kExperienceDelay);
  }

  void OnClose() override { battle->Release(); }

  void OnNothingYet() { Toast("NotEnoughIdleRes"); }
  // One button serves both modes. While the finds wait, it sends the request and plays no effect;
  // after a collection it requests nothing more and plays the coins, and the camp's own effect too
  // if the map's detail panel is there and contains an IdleCamp.
  void OnGetAward() {
    ClosePanel();
    if (!collected_) return HangUpDataCenter::State().Collect();
    UIMoneyPanel::PlayCoinEffect();
    const auto detail = ScreenSlot<MapDetailPanel>::Get();
    if (const auto camp = detail ? detail->node().GetComponentInChildren<IdleCamp>() : nullptr)
      camp->PlayResGainEffect();
  }

 private:
  void ShowTime() {
    totalTimeLbl->SetText(TimeLeftText(HangUpDataCenter::State().HangUpTimePassed()));
    full->SetActive(HangUpDataCenter::State().LeftTimeToFull() <= 0);
  }
  void ShowWaiting() {
    const HangUpDataCenter& idle = HangUpDataCenter::State();
    ShowFinds(idle.HasRes() ? MakeShared<HangUpDataCenter::RewardList>(idle.awardRes) : nullptr);
  }
  // Null means that nothing was found. The pointer is tested and not the length, so an empty list
  // would still show the grid and enable the button.
  void ShowFinds(const AwardList& finds) {
    awardGrid->node().SetActive(bool(finds));
    nothingYet->SetActive(!finds);
    getBtn->SetIsEnabled(bool(finds));
    if (finds) awardGrid->ShowAwards(finds);
  }
  void ShowYield() { ShowHourlyYield(*rewardRewards, HangUpDataCenter::State().hangData); }

  static constexpr int32_t FB_IDLE_SOUND = 210007;
  static constexpr float kExperienceDelay = 1.2f;  // seconds

  Field<FbModelDisplayManager> battle{"battle"};
  Field<UILabel> totalTimeLbl{"totalTimeLbl"};
  Field<Node> full{"full"};
  Field<Node> rewardRewards{"rewardRewards"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<Node> nothingYet{"nothingYet"};
  Field<LevelProgress> levelProgress{"levelProgress"};
  Field<UIParticleEffect> titleEffect{"titleEffect"};
  Field<UIButton3> getBtn{"getBtn"};
  Field<UILabel> getText{"getText"};
  bool collected_ = false;
};

const PanelClass<FbWaveDetailAwardPanel, &FbWaveDetailAwardPanel::OnHangUp> kIdlePreviewPanel(
    panels::FbWaveDetailAwardpanel);
const PanelSample kIdlePreviewSample(panels::FbWaveDetailAwardpanel, {.args = [] { return Args{10107}; }});

const PanelClass<FbIdleAwardPanel, &FbIdleAwardPanel::OnGetAward, &FbIdleAwardPanel::OnNothingYet>
    kIdleAwardPanel(panels::FbIdleAwardPanel);
// The answer to a collection opens the same panel under another id.
const struct CollectedLayout {
  CollectedLayout() { PanelClasses::Add(panels::FbIdleRewardPanel, ClassOf<FbIdleAwardPanel>(), __FILE__); }
} kCollectedLayout;
// The sample passes a list and a time, so OnOpen takes the branch of a finished collection.
const PanelSample kIdleRewardSample(panels::FbIdleRewardPanel, {.args = [] {
                                      return Args{Rewards{{EItemType::Silver, 0, 4677},
                                                          {EItemType::PlayerExp, 0, 141},
                                                          {EItemType::HeroExp, 0, 141}}
                                                      .ToRewardData(),
                                                  int64_t{8100000}};
                                    }});

}  // namespace
}  // namespace game::campaign
