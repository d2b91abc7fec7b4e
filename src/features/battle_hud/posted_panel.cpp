/*
 * Runs the HUD while heroes are being placed, before the fight begins. Refresh decides whether the
 * panel is seen at all, then updates the count, the glow of the fight button and the hint. The
 * button handlers start the fight, open a tip or leave. Those that lead to a city screen go
 * through LeaveForCity, and checks that may refuse come before it, so a refusal leaves the player
 * and the placement where they are.
 */
#include "features/battle_hud/posted_panel.h"

#include "battle/sim/posts.h"
#include "battle/view/level_manager_battle.h"
#include "data/arena/arena_data_center.h"
#include "data/pvp/fight.h"
#include "data/pvp/journey.h"
#include "data/role/debts.h"
#include "data/role/role_data_center.h"
#include "engine/draw/screen.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "features/results/public/fight_place.h"
#include "panels/FormationPanel.h"
#include "panels/PVEPanel_CampTip.h"
#include "panels/RecruitPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/UITaskNewPanel.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/texts.h"

namespace game::battle_hud {
namespace {

// Leaving also saves the placement.
void LeaveDeployment() { Fight().Do({.kind = CommandKind::Leave}); }

// The Leave command goes out before the scene changes, since it is what saves the placement.
// Without a panel name the city itself is started.
void LeaveForCity(std::string_view panel, Args args = {}) {
  LeaveDeployment();
  panel.empty() ? GameStateManager::Instance().Start(SceneStart::City) : OpenInCity(panel, std::move(args));
}

// What the player is told to do next: to choose a post, a hero for it, or to begin the fight.
std::string_view HintKey(const BattleWorld& world) {
  // When nobody more can be sent in, the hint is about beginning the fight; otherwise it is about
  // the next hero.
  if (!world.posts->CanSendInHero()) {
    const int32_t placed = world.posts->HeroNumOnTower();
    if (placed == 0 || world.values.banLevelUp) return "";  // the words promise promotions
    // Scripted heroes don't count as the player's own. With 5 own heroes, 3 placed gives the first
    // hint below, and all 5 placed the second.
    const auto own = std::ranges::count(world.setup.heroes, false, &battle::HeroEntry::scripted);
    return placed < own ? "BattleHud_HintReady" : "BattleHud_HintAll";
  }
  const std::optional<int32_t> post = Fight().SelectedPost();
  // A selected post without a hero asks for the hero. With no post selected, or an occupied one,
  // the player is told to choose a post.
  return post && !world.posts->GetTowerByTowerId(*post)->myHero ? "BattleHud_HintHero" : "BattleHud_HintPost";
}

// In the other modes the heroes are lent, however strong the player's own are.
bool FightsWithOwnHeroes() {
  using enum BattleType;
  const BattleType type = CurrentFight().type;
  return type != CLUB_BATTLE && type != WARHIGHEST_BATTLE && type != TEAMFIGHTING_BATTLE;
}

using Posted = UIBattlePostedPanel;
const ComponentClass<Posted, &Posted::onFightBtnClick, &Posted::onBackBtnClick, &Posted::onMainCityBtnClick,
                     &Posted::OnRecruitNow, &Posted::OnFormationBtnClick, &Posted::OnTaskBtnClick,
                     &Posted::OnStarBtnClick, &Posted::OnClickCampTip, &Posted::onTipMarkBtnClick,
                     &Posted::onPopCloseBtnClick>
    kPostedClass;

// A narrow screen shows the whole field.
bool WantsDragTip(const BattleWorld& world) {
  constexpr int32_t kDragTipWave = 201;
  // Width divided by height: 1024 x 768 gives 1.33 and gets no tip, 1920 x 1080 gives 1.78 and
  // gets it.
  constexpr float kNarrowScreen = 1.34f;
  const Ref<LevelManagerBattle> level = LevelManagerBattle::instance();
  const Vec2 screen = MainScreen().Size();
  return world.setup.waveId == kDragTipWave && level && level->isFirstPlay &&
         screen.x / screen.y > kNarrowScreen;
}

}  // namespace

void CallFight() { Fight().Do({.kind = CommandKind::StartFight}); }

// What is set here stays for the whole placement; what changes with the heroes belongs in Refresh.
// The count's format is looked up once, as Refresh needs it each time.
void UIBattlePostedPanel::Init(const BattleWorld& world) {
  const results::FightPlace place = results::PlaceOfFight(world.setup.waveId);
  level_name_->SetText(place.level);
  wave_name_->SetText(place.stage);
  count_format_ = TextOf("BattleHud_HeroCount");
  help_->SetActive(false);
  camp_tip_->SetActive(IsFunctionOpen(EmFunctionID::BattleCampTip));
  ways_->SetActive(BeginnersGuideLogic::IsBeginnersGuideFinished() && FightsWithOwnHeroes());
  team_way_->SetActive(CurrentFight().team.empty());  // one of the fight's own is chosen before it
  if (WantsDragTip(world)) drag_tip_->StartBgDragTip();
}

void UIBattlePostedPanel::Refresh(const BattleWorld& world) {
  // The tutorial fight never shows this panel. The node's own state then serves as the test for
  // the early return, which spares the rest of the work.
  node().SetActive(IsDeploying(world) && !IsTutorial(world));
  if (!node().IsActive()) return;
  const int32_t placed = world.posts->HeroNumOnTower();
  count_text_.Show(*count_, count_format_, placed, world.values.deployHeroMax);
  // The glow invites to fight only if somebody is placed and the guide leaves the player free.
  glow_->SetActive(placed > 0 && BeginnersGuideLogic::IsPlayerFree());
  glow_->SetScale(Breath(*this, 0.1f));
  const std::string_view key = HintKey(world);
  const bool is_led = GuidePort::Get().IsStepActive();  // by the guide, who says it himself
  hint_->SetActive(!key.empty() && !is_led && BeginnersGuideLogic::IsPlayerFree());
  // The text is looked up again only when the key changes. Keeping a view is fine because HintKey
  // returns literals, which live as long as the program; a key built at run time would need a
  // string here.
  if (std::exchange(hint_key_, key) != key) hint_text_->SetText(TextOf(key));
}

void UIBattlePostedPanel::onFightBtnClick() { CallFight(); }

// The order matches LeaveForCity: first the command that saves, then the way out, which here is
// LeaveFight and not a start of the city.
void UIBattlePostedPanel::onBackBtnClick() {
  LeaveDeployment();
  LeaveFight();
}

void UIBattlePostedPanel::onMainCityBtnClick() { LeaveForCity(""); }

void UIBattlePostedPanel::OnRecruitNow() {
  constexpr EmFunctionID kRecruit = EmFunctionID::GodClub;
  // The debt is checked only if the function is open, so the player is told of one hindrance at a
  // time.
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(kRecruit) && CheckNoDebt(static_cast<int32_t>(kRecruit)))
    LeaveForCity(panels::RecruitPanel);
}

// At the first empty slot.
void UIBattlePostedPanel::OnFormationBtnClick() {
  const auto& team = ArenaDataCenter::GetMyFormation();
  const auto is_at = [](int32_t place) { return [place](const auto& hero) { return hero->index == place; }; };
  // Places count from 1. With heroes at 1, 2 and 4 the search stops at 3; with 1 to 5 all taken it
  // gives 6.
  int32_t place = 1;
  while (std::ranges::any_of(team, is_at(place))) ++place;
  LeaveForCity(panels::FormationPanel, {place});
}

void UIBattlePostedPanel::OnTaskBtnClick() {
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Task))
    LeaveForCity(panels::UITaskNewPanel, {static_cast<int32_t>(EmFunctionID::Task)});
}

void UIBattlePostedPanel::OnStarBtnClick() {
  LeaveForCity(panels::UIFbLevelPanel, {RoleDataCenter::War().maxWave});
}

void UIBattlePostedPanel::OnClickCampTip() { Open(panels::PVEPanel_CampTip); }

}  // namespace game::battle_hud
