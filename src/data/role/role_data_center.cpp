/*
 * Holds the role of the logged-in player and applies the server's updates to it. SetRoleInfo
 * stores the full record and marks it loaded; until then the three bean updates are turned away by
 * CanPatch. Each of those swaps in the new bean first, compares it with the old one to find what
 * changed, and then tells screens, dots and subscribers, who so read the new values.
 */
#include "data/role/role_data_center.h"

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/dots/means_dots.h"
#include "data/guide/dialogue_logic.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_updates.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/role/role_follower.h"
#include "data/role/role_screens.h"
#include "data/role/unseen_levels.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/Reveive_GC_Update_Figure_Model.h"
#include "engine/clock.h"
#include "engine/preferences.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "framework/ui_context.h"
#include "panels/BlackMarketOpenTipPanel.h"
#include "panels/CrossArenaPanel.h"
#include "panels/MysteryLandMainPanel.h"
#include "panels/OperationHappyGoPanel.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

// Waves are numbered on through the levels: wave 305 gives 305 / 100 = 3.
constexpr int32_t kWavesPerLevel = 100;

PerLogin<RoleState> role_state;

}  // namespace

RoleState& RoleDataCenter::State() { return *role_state; }

// Raises again the flag that LevelUpShown clears, so that the panel is due once more.
void BringLevelUpBack() { role_state->isShowLevelUpPanel = true; }

bool RoleDataCenter::CanPatch(const MessageRecord& answer) {
  if (!State().loaded) LogWarning(answer.Type().name, " came before the role");
  return State().loaded;
}

void RoleDataCenter::SetRoleInfo(const Shared<GC_Loading_Role_Msg>& info) {
  State().roleInfoData = info;
  // Set before the followers run, so that CanPatch already accepts what they may cause.
  State().loaded = true;
  State().loginTime = UtcNow().time_since_epoch().count();
  UiContext::Current().SetRole(RolePort::Get().ServerId(), Info().roleKey);
  Registered<RoleFollower>::Call(&RoleFollower::loaded);
  Publish(EmDataType::PLAYERINFO);
  // A role without a club, or without its own member record, has no such data to announce.
  if (Info().clubId > 0 && Info().myInfo) Publish(EmDataType::CLUB_PERSONAL_INFO);
  RolePort::Get().RoleLoaded();
}

void RoleDataCenter::UpdataRoleBaseMsg(const GC_Update_Role_Msg& info) {
  if (!CanPatch(info)) return;
  // The old bean is held here to the end of the call, since the comparisons and the followers
  // still read it.
  const Shared<RoleInfoBean> old = std::exchange(State().roleInfoData->roleInfoBean, info.roleInfoBean);
  // The flag is only raised here, so a later update without a new level does not lose the news.
  // isVipLvUp, in contrast, is overwritten and speaks of the last update alone.
  if (old->lv != Info().lv && !BeginnersGuideLogic::HasPlayed()) State().isShowLevelUpPanel = true;
  State().isVipLvUp = old->vipLv != Info().vipLv;
  if (State().isVipLvUp) ScreenSlot<MainCityScreen>::Call(&MainCityScreen::RefreshTopBtn, EmFunctionID::VIP);
  Publish(EmDataType::PLAYERINFO);
  Publish(EmDataType::Reveive_GC_Update_Figure_Model);
  TouchDots(HeroDots::FormationCouldSendHero);  // a new level may open a place
  TouchDots(HeroDots::PvpHaveStrongHero);
  Registered<RoleFollower>::Call(&RoleFollower::updated, *old);
  // Prices, limits and locks of any screen may depend on them.
  if (old->lv != Info().lv || State().isVipLvUp) UiContext::Current().RefreshPanels();
  RolePort::Get().RoleUpdated(old->lv, State().isVipLvUp);
}

void RoleDataCenter::UpdataRoleResourceMsg(const GC_Update_RoleRes_Msg& info) {
  if (!CanPatch(info)) return;
  const Shared<RoleResBean> old = std::exchange(State().roleInfoData->roleResBean, info.roleResBean);
  const GameStateManager& game = GameStateManager::Instance();
  // The money bar celebrates new diamonds in the city and the club, but not behind these events' screens.
  if (Resources().diamond > old->diamond &&
      (game.IsIn(GameState::GS_CITY) || game.IsIn(GameState::GS_CLUB)) &&
      !IsPanelActive(panels::CrossArenaPanel) && !IsPanelActive(panels::OperationHappyGoPanel) &&
      !IsPanelActive(panels::MysteryLandMainPanel)) {
    ScreenSlot<MoneyBarScreen>::Call(&MoneyBarScreen::PlayYuanBaoEffect);
  }
  Publish(EmDataType::PLAYERINFO);
  TouchDotsOfMeans();
  HeroUpdates::FlushStrenthedHero();
}

void RoleDataCenter::UpdataRoleBattleMsg(const GC_Update_RoleWar_Msg& info) {
  if (!CanPatch(info)) return;
  const Shared<RoleWarBean> old = std::exchange(State().roleInfoData->roleWarBean, info.roleWarBean);
  // Only a step into another level counts: from 299 to 300 the quotient goes from 2 to 3, from 300
  // to 305 it stays 3.
  if (old->maxWave / kWavesPerLevel != War().maxWave / kWavesPerLevel) {
    State().isNewNormalWaveOpened = true;
    Preferences::Current().SetInt("IsNewNormalWavePlayed", 0);
    DialogueLogic::SetOpenNewWaveDlg(War().maxWave);
    Registered<RoleFollower>::Call(&RoleFollower::level_reached);
  }
  // Any change counts here, without the division. Two flags are raised because they are cleared
  // apart: TakeSpecialWaveNotice lowers just the second.
  if (old->maxWaveEssence != War().maxWaveEssence) {
    State().isNewSpecialWaveOpened = State().isNewSpecialWaveOpenedNoticePlay = true;
  }
  Publish(EmDataType::PLAYERINFO);
}

// Changes the current bean in place and does not test whether the role has come; the caller does
// that.
void RoleDataCenter::UpdateRoleName(const std::string& name) {
  Info().name = name;
  Publish(EmDataType::PLAYERINFO);
}

Ptr<const VipPrivilegeTemplateVO> RoleDataCenter::GetVipPrivilegeTemplateVo() {
  // The row of the next VIP level, not the present one: level 4 reads row 5.
  return VipPrivilegeTemplateVODataCenter::GetTemplateVO(Info().vipLv + 1, true);
}

// The reference is to the stored snapshot, which the next call overwrites.
const PlayerInfoSnap& RoleDataCenter::TakeSnap() {
  return State().playerInfoSnap = {Info().curExp, Info().lv};
}

void RoleDataCenter::CheckIsShowBlackMarket() {
  // Reading the flag also lowers it, so the panel opens once each time it is raised.
  if (!std::exchange(State().isFightOverOpenBlackMarket, false)) return;
  Open(panels::BlackMarketOpenTipPanel);
}

}  // namespace game
