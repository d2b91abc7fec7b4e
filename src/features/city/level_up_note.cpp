/*
 * Keeps track of the last level the player has been told of, and congratulates on those gained
 * since. NoteLevel records the level for this login and on the device, RecallUnseenLevels picks up
 * a note missed in an earlier session, and ShowLevelUp adds up the gems and opens the panel, which
 * records the level in turn.
 */
#include "data/activities/unlocked_gifts.h"
#include "features/city/public/level_up.h"

#include "core/lifetime.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/role/unseen_levels.h"
#include "engine/preferences.h"
#include "engine/ui/label.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/LevelUpNotepanel.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/functions.h"
#include "tables/rows/role.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/award_grid.h"

namespace game::city {
namespace {

PerLogin<int32_t> noted_level;

// Server and role are part of the key, so characters that share a device do not overwrite each
// other's level.
std::string SeenLevelKey() {
  return Join(RolePort::Get().ServerId(), "_", RoleDataCenter::Info().roleKey, "_SeenLevel");
}

// Congratulates on a new level, with the gems that it has brought.
class LevelUpNotePanel : public PanelOf<panels::LevelUpNotepanel> {
 public:
  void OnOpen(int32_t reached, AwardList rewards) override {
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::LevelUpNotePanelOpened);
    // Must come before NoteLevel, which stores nothing on the device while a level-up is waiting
    // to be shown.
    RoleDataCenter::LevelUpShown();
    NoteLevel();
    const int32_t curLv = reached > 0 ? reached : RoleDataCenter::GetLevel();
    level->SetText(Join(curLv));
    labelLevelTo->SetText(TextOf("playerLvUp", curLv));
    titleEffect->Play();
    award->node().SetActive(rewards && !rewards->empty());
    if (rewards && !rewards->empty()) award->SetRewardData(rewards->front());
  }
  // An offer that came with the new level has waited for the note.
  void OnClose() override { PopUpWaitingGift(); }
  void OnOkBtnClicked() { CloseClick(); }

 private:
  Field<UILabel> level{"level"};
  Field<UILabel> labelLevelTo{"labelLevelTo"};
  Field<UIParticleEffect> titleEffect{"titleEffect"};
  Field<AwardCtrl> award{"award"};
};

const PanelClass<LevelUpNotePanel, &LevelUpNotePanel::OnOkBtnClicked> kLevelUpPanel(panels::LevelUpNotepanel);
const PanelSample kLevelUpSample(panels::LevelUpNotepanel, {.args = [] {
                                   return Args{12, Rewards{{EItemType::Diamond, 0, 20}}.ToRewardData()};
                                 }});

}  // namespace

void NoteLevel() {
  *noted_level = RoleDataCenter::GetLevel();
  Preferences& stored = Preferences::Current();
  const std::string key = SeenLevelKey();
  // A level still waiting for its note is not stored, so the older value survives a restart and
  // RecallUnseenLevels can find the gap.
  if (RoleDataCenter::State().isShowLevelUpPanel || stored.GetInt(key) == *noted_level) return;
  stored.SetInt(key, *noted_level);
  stored.Save();
}

void RecallUnseenLevels() {
  const int32_t seen = Preferences::Current().GetInt(SeenLevelKey()), level = RoleDataCenter::GetLevel();
  // A level noted in this login, no stored level, or nothing gained since means there is nothing
  // to recall. During a guide it is left for a later call.
  if (*noted_level > 0 || seen <= 0 || seen >= level || !BeginnersGuideLogic::IsPlayerFree()) return;
  *noted_level = seen;
  BringLevelUpBack();
  for (const NewFunctionTemplateVO& row : NewFunctionTemplateVODataCenter::All()) {
    // The seen level is excluded and the current one included: from 10 to 12, functions of levels
    // 11 and 12 are announced.
    if (row.openLv > seen && row.openLv <= level && RoleDataCenter::IsFunctionOpened(row.ID))
      BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, row.ID);
  }
}

void ShowLevelUp() {
  if (!RoleDataCenter::State().isShowLevelUpPanel) return NoteLevel();
  const int32_t level = RoleDataCenter::GetLevel(), noted = *noted_level;
  int64_t gems = 0;
  // With 10 noted and 12 reached, the gems of 11 and 12 are added. If nothing lower is noted, the
  // current level alone counts.
  for (int32_t reached = noted > 0 && noted < level ? noted + 1 : level; reached <= level; ++reached) {
    if (const auto row = StaticDataCenter::GetPlayerExpTemplateVO(reached)) gems += row->getDiamond;
  }
  Rewards rewards;
  // Without gems the list stays empty, and the panel hides its award.
  if (gems > 0) rewards.emplace_back(static_cast<int32_t>(EItemType::Diamond), 0, gems);
  Open(panels::LevelUpNotepanel, level, rewards.ToRewardData());
}

}  // namespace game::city
