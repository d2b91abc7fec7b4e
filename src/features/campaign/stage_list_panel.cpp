/*
 * Lists the campaign's waves under one tab per difficulty and starts fights from the list.
 * Choosing a tab walks the chain of linked wave rows into waves_, hands it to the grid and scrolls
 * close to the furthest wave or the one asked for. Each row reads its wave's stars, rewards and
 * obstacle when SetInfo runs, so the listeners refresh the rows by setting the same list again.
 * The tab index, DifficultyOf and kDifficulties must keep to one order.
 */
#include <algorithm>

#include "data/campaign/battle_field_data_center.h"
#include "data/formation/common_formation.h"
#include "data/items/cost.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/formation/public/formation.h"
#include "panels/UIFbLevelPanel.h"
#include "protocol/physical.h"
#include "protocol/war.h"
#include "shell/texts.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "ui/framework/panels/panel_class.h"
#include "ui/widgets/buttons/tabs.h"
#include "ui/widgets/grid/super_grid.h"
#include "ui/widgets/items/award_grid.h"
#include "ui/widgets/items/price.h"

namespace game::campaign {
namespace {

using Progress = BattleFieldDataCenter;
using Wave = Ptr<const BattleNormalSetVO>;

// In the order of the tabs.
struct Difficulty {
  // Added to a level id times 100 to give the first wave of the difficulty's chain.
  int32_t first_in_level;
  // The field of the role's war data that holds the highest wave id open at this difficulty.
  int32_t RoleWarBean::*furthest;
};
constexpr Difficulty kDifficulties[] = {{1, &RoleWarBean::maxWave},
                                        {Progress::ELITE_WAVE_ID, &RoleWarBean::maxWaveEssence},
                                        {Progress::NIGHTMARE_WAVE_ID, &RoleWarBean::maxHardWave}};

Wave FindRow(int32_t id) { return BattleNormalSetVODataCenter::GetTemplateVO(id, false); }

int DifficultyOf(Wave wave) {
  // The result indexes kDifficulties and picks the tab, so the numbers must follow the order of
  // both.
  return EnumCollection::IsElite(wave) ? 1 : EnumCollection::IsNightmare(wave) ? 2 : 0;
}

int32_t FurthestWave(int difficulty) { return RoleDataCenter::War().*kDifficulties[difficulty].furthest; }

std::vector<Wave> WavesOf(int difficulty) {
  std::vector<Wave> waves;
  // If the first level were 101, the first tab's chain would start at 101 * 100 + 1 = 10101.
  // Without such a row the list stays empty.
  Wave wave = FindRow(LevelOfWave(Progress::kFirstWave) * 100 + kDifficulties[difficulty].first_in_level);
  while (wave) {
    waves.push_back(wave);
    // Ids rise along the road, so a faulty link cannot make a cycle.
    wave = wave->nextWaveID > wave->waveID ? FindRow(wave->nextWaveID) : nullptr;
  }
  return waves;
}

// Why the wave cannot be fought; empty if it can.
std::string ObstacleTo(Wave wave) {
  // The first check that fails gives the reason. The furthest wave itself passes, since only
  // higher ids are refused here.
  if (wave->waveID > FurthestWave(DifficultyOf(wave))) return TextOf("FB_PreWaveNotPass");
  if (RoleDataCenter::GetLevel() < wave->activeLevel) return TextOf("FB_WaveActiveLv", wave->activeLevel);
  if (Progress::GetWaveRemainTimes(wave) < 1) return TextOf("Fb_Wave_FightTimes_NotEnough");
  return {};
}

class StageRow : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const Wave wave = Data<BattleNormalSetVO>();
    const auto place = BattleLevelInfoVODataCenter::GetTemplateVO(wave->levelID, true);
    const std::string region = place ? TextOf(place->levelInfoName) : "";
    stageName->SetText(TextOf(wave->levelInfoName));
    stagePlace->SetText(EnumCollection::IsNormal(wave) ? Join(region, " ", NumberInLevel(wave->waveID))
                                                       : region);

    int32_t earned = Progress::StarsOf(wave->waveID);
    // The count falls with each child: with 2 earned and 3 children the tests see 2, 1 and 0, so
    // two are lit and the third is off.
    for (const auto& star : stars->Children()) {
      star->GetComponent<UISprite>()->SetSprite(earned-- > 0 ? "marks/star" : "marks/star_off");
    }
    const Rewards gains{{EItemType::Silver, 0, wave->money}, {EItemType::PlayerExp, 0, wave->PlayerExp}};
    awards->ShowAwards(gains.ToRewardData());

    const std::string why = ObstacleTo(wave);
    obstacle->SetText(why);
    entry->SetActive(why.empty());
    stamina->Show(Cost{EItemType::Strength, 0, wave->powerCast});
  }

  void OnBtnFightClicked() {
    // Taken by value, because onSaved runs later and must not depend on what the row holds by
    // then.
    const int32_t id = Data<BattleNormalSetVO>()->waveID;
    formation::Open({.tag = std::string(CommonFormation::BattleFormationTag),
                     .onSaved = [id] { WarCGMessage::CG_War_Start(0, id, 1); },
                     .wave = id});
  }

 private:
  Field<UILabel> stageName{"stageName"};
  Field<UILabel> stagePlace{"stagePlace"};
  Field<Node> stars{"stars"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UILabel> obstacle{"obstacle"};
  Field<Node> entry{"entry"};
  Field<PriceCtrl> stamina{"stamina"};
};

// The campaign's stages by difficulty. Argument, optional: the wave to bring into sight.
class UIFbLevelPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override {
    const Wave asked = !args.empty() && args[0].Is<int32_t>() ? FindRow(args[0].As<int32_t>()) : nullptr;
    // Must be set before the tab is selected, as OnTabSelected reads it and uses it up. 0 means
    // that no known wave was asked for.
    asked_wave_ = asked ? asked->waveID : 0;
    PhysicalCGMessage::CG_Show_Physical();  // stamina comes back on the server only
    tabCtrl->OnTabSelected = {this, &UIFbLevelPanel::OnTabSelected};
    tabCtrl->SelectTab(DifficultyOf(asked));
    Listen(EmDataType::BATTLE_FIELD_LEVEL_INFO, &UIFbLevelPanel::RefreshData);
    Listen(EmDataType::BATTLE_FIELD_WAR_INFO, &UIFbLevelPanel::RefreshData);
  }

 private:
  void OnTabSelected(int difficulty) {
    waves_ = WavesOf(difficulty);
    int32_t shown = FurthestWave(difficulty);
    for (const Wave& wave : waves_) {
      if (difficulty == 0 && wave->waveID <= shown) Progress::IsExistLevelInfo(wave->levelID);
    }
    // An asked wave beyond the furthest one is capped to it. The exchange clears the request, so
    // later tab changes go to the furthest wave.
    if (asked_wave_ != 0) shown = std::min(shown, std::exchange(asked_wave_, 0));
    grid->SetInfoList(waves_, stage, {.bResetPos = true});
    // Centres the row before the shown wave: if that is the sixth, before is 5 and index 4, the
    // fifth row, is centred. For the first two waves the reset position at the top is enough.
    const auto before = std::ranges::count_if(waves_, [&](Wave wave) { return wave->waveID < shown; });
    if (before > 1) grid->SelectItem(static_cast<int>(before) - 1, {.bcenter = true, .beSelect = false});
  }
  void RefreshData() { grid->SetInfoList(waves_, stage); }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UISuperGrid> grid{"grid"};
  Field<StageRow> stage{"stage"};
  std::vector<Wave> waves_;
  int32_t asked_wave_ = 0;
};

const ComponentClass<StageRow> kStageRowClass("StageRow",
                                              {{"OnBtnFightClicked", &StageRow::OnBtnFightClicked}});
const PanelClass<UIFbLevelPanel> kStageListPanel(UIPanelDefine::UIFbLevelPanel);

}  // namespace
}  // namespace game::campaign
