/*
 * Answers the battle scene's questions and passes on its news. FillSetup gathers what a fight
 * starts with, SavePlacement keeps where the heroes stand, and the report goes to the server by
 * the kind of fight. The server's result comes back later as battleJieSuanMsg, which OpenResult
 * shows. Since that answer may fail or stay away, the reports end in LeaveIfUnjudged, which offers
 * a way out of the finished fight. The team rules above them build the same debuffs' modifiers
 * without a battle.
 */
#include "app/campaign_battles.h"

#include "app/dungeon_battles.h"
#include "battle/sim/battle.h"
#include "battle/sim/report.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/world.h"
#include "battle/view/level_manager_battle.h"
#include "battle/view/running_battle.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/nightmare_copy.h"
#include "data/campaign/war_end.h"
#include "data/club/club_battle_data_center.h"
#include "data/daily_trials/daily_instance_data_center.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/guide/dialogue_logic.h"
#include "data/items/rewards.h"
#include "data/pvp/fight.h"
#include "enums/battle.h"
#include "enums/items.h"
#include "features/guide/public/guide_engine.h"
#include "framework/panels/open.h"
#include "framework/ui_context.h"
#include "panels/BattlePanel.h"
#include "panels/FbJieSuanUIpanel.h"
#include "platform/analytics.h"
#include "protocol/warhighest.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "tables/rows/campaign.h"
#include "tables/rows/daily_trials.h"
#include "tables/rules/waves.h"

namespace game {
namespace {

using battle::PVEEffectManager;
using battle::PVEEffectType;

constexpr std::string_view kReportStamp = "lamplight1";  // the server takes any ten characters
constexpr Reward kTutorialReward = {static_cast<int32_t>(EItemType::Diamond), 0, 100};

// A trial has debuffs only, so the list of buffs stays empty.
PVEEffectManager ModifiersOfTrial(int32_t step) {
  return {BattleType::NEWNIGHTMARE_BATTLE, NightmareCopy::DebuffsOfTrial(step), {}};
}

// Both lists are empty while an expedition card is being fought, so these modifiers then change
// nothing.
PVEEffectManager LabyrinthModifiers() {
  return {BattleType::ELITE_BATTLE, LabyrinthDebuffs(), LabyrinthBuffs()};
}

std::optional<TeamCondition> ConditionOf(const PVEEffectManager& modifiers) {
  const auto condition = modifiers.GetModifyValue(PVEEffectType::PVEET_DeployBeforeBattleCondition);
  if (!condition) return {};
  return TeamCondition{condition->target, condition->targetValue, condition->amount};
}

// Runs when the player answers a notice, by which time the battle may be gone; then there is
// nothing to leave. The tutorial wave leads straight to the city.
void LeaveBattle() {
  GameStateManager& game = GameStateManager::Instance();
  if (!game.IsInPveBattle()) return;
  game.WaveID == kTutorialWave ? game.Start(SceneStart::City) : LeaveFight();
}

void LeadOutWith(std::string_view textKey) { MUtils::ShowNoticeWithoutCancel(TextOf(textKey), LeaveBattle); }

// Looks at both managers: the battle's own panel must be on top of the local one, and the global
// one must show nothing.
bool IsNothingOverTheBattle() {
  return UIPanelManagerLocal::Instance().IsTopPanel(panels::BattlePanel) &&
         !UIPanelManagerGlobal::Instance().GetTopPanel();
}

// The server sends the result of an accepted report when it likes.
Routine AwaitResult() {
  constexpr double kPatience = 10;
  // Each round waits ten seconds, then looks again. It gives up when the result has come, the
  // fight is gone or not over, or a scene is loading. If a panel covers the battle, it waits
  // another round instead of putting the notice over it, so the notice comes after 10, 20 or more
  // seconds.
  do {
    co_await Seconds(kPatience);
    // Asked for anew after each wait, because the fight can end during it.
    const auto fight = battle::RunningBattle::Get();
    const bool has_result = static_cast<bool>(BattleFieldDataCenter::State().battleJieSuanMsg);
    if (has_result || !fight || !fight->Sim().IsOver() || GameStateManager::Instance().IsLoading()) co_return;
  } while (!IsNothingOverTheBattle());
  LeadOutWith("Result_NotConfirmed");
}

// The fight is over and its scene has no buttons left, so a report without a result needs a way out.
void LeaveIfUnjudged(const RequestEnd& end) {
  // An end other than Done or Dropped shows the notice at once. These two go on to wait for the
  // result.
  if (end != RequestEnd::Done && end != RequestEnd::Dropped) return LeadOutWith("Result_NotConfirmed");
  // Also after a new login, which leaves the battle where it is. The wait ends with the scene.
  if (const auto scene = LevelManagerBattle::instance()) scene->StartRoutine(AwaitResult());
}

}  // namespace

int32_t CampaignTeamRules::TrialTeamSize(int32_t step, int32_t usual) {
  return ModifiersOfTrial(step).GetModifyValue(usual, PVEEffectType::PVEET_DeployBeforeBattle);
}

std::optional<TeamCondition> CampaignTeamRules::TrialCondition(int32_t step) {
  return ConditionOf(ModifiersOfTrial(step));
}

int32_t CampaignTeamRules::EliteTeamSize(int32_t usual) {
  return LabyrinthModifiers().GetModifyValue(usual, PVEEffectType::PVEET_DeployBeforeBattle);
}

std::optional<TeamCondition> CampaignTeamRules::EliteCondition() { return ConditionOf(LabyrinthModifiers()); }

void CampaignBattles::FillSetup(battle::BattleSetup& setup) {
  // A result left from the last fight would make AwaitResult stop at once, and OpenResult could
  // show it for this one.
  BattleFieldDataCenter::State().battleJieSuanMsg = nullptr;
  if (setup.battleType == BattleType::NEWNIGHTMARE_BATTLE) {
    setup.debuffBoxes = NightmareCopy::DebuffsOfTrial(CurrentFight().trial);
    if (const auto step = hardConfigureTemplateVODataCenter::GetTemplateVO(CurrentFight().trial, true))
      setup.nightmareHpRatio = NightmareWaveDifficultyData(*step).GetDifficultyRatio();
  }
  // The remembered posts go in first, since FillDungeonSetup clears them for modes that bring lent
  // heroes.
  if (const auto remembered = BattleFieldDataCenter::GetPlacement(LevelOfWave(setup.waveId), setup.waveId)) {
    for (const auto& post : *remembered->HeroXYInfoList)
      setup.placement.push_back({post->key, post->coordId});
  }
  FillDungeonSetup(setup);
}

// Each mode has one place for its posts, and the order of the checks picks it. Modes without one
// fall through to the check for normal and daily battles and save nothing.
void CampaignBattles::SavePlacement(const battle::BattleSetup& setup,
                                    std::span<const battle::Placement> placement) {
  List<Shared<HeroXYInfo>> posts;
  for (const auto& [key, post] : placement) {
    HeroXYInfo& info = *posts.emplace_back(MakeShared<HeroXYInfo>());
    info.key = key;
    info.coordId = post;
  }
  const auto castle = ClubBattleDataCenter::GetMyCastleInfo();
  // A club battle is saved only with a castle whose isHelp is 1. Without that it reaches the last
  // check, which ends it.
  if (setup.battleType == BattleType::CLUB_BATTLE && castle && castle->isHelp == 1)
    return ClubBattleDataCenter::SetMyCastlePveHero(posts);
  if (setup.battleType == BattleType::WARHIGHEST_BATTLE)
    return WarhighestCGMessage::CG_WarHighest_Hero_In(GameStateManager::Instance().LevelID, posts, true);
  if (setup.battleType != BattleType::NORMAL_BATTLE && setup.battleType != BattleType::DAILY_BATTLE) return;
  const int32_t level = LevelOfWave(setup.waveId);
  // The server is told only while the guide still holds the player; the local memory, which
  // FillSetup reads, is written either way.
  if (!BeginnersGuideLogic::IsPlayerFree()) WarCGMessage::CG_War_Hero_In(level, setup.waveId, posts, false);
  BattleFieldDataCenter::RememberPlacement(level, setup.waveId, posts);
}

void CampaignBattles::Reached(battle::BattleStep step, int32_t waveId) {
  using enum battle::BattleStep;
  Analytics& analytics = Analytics::Get();
  switch (step) {
    case Entered: return analytics.SendAnalyticsEvt(PublisherEvent::BattleEntered);
    case Begun: return analytics.StartFight(waveId);
    case Won:
    case Lost: return analytics.EndFight(waveId, step == Won);
    case Left: return analytics.SendAnalyticsEvt(PublisherEvent::BattleLeft);
  }
}

void CampaignBattles::CG_War_Report(battle::WaveRecord& wr) {
  // The senders share all arguments from wr.ep on. `leading` takes those that a sender wants
  // before them, such as the war type of a trial.
  const auto send = [&](auto sender, auto... leading) {
    sender(leading..., wr.ep, kReportStamp, wr.HeroDiedNum(), wr.stationedNum, wr.upLvNum, wr.SkillNum(),
           wr.sellHeroNum, wr.goldNum, *wr.warReportInfo, *wr.warReportUser, wr.warReportHero, {}, {},
           wr.warReportInteractSkill, true, LeaveIfUnjudged);
  };
  switch (CurrentFight().type) {
    case BattleType::ELITE_BATTLE:
      // An expedition card runs as an elite battle too, so its finish is reported in addition,
      // ahead of the fight's report.
      if (EliteCopyManager::IsFighting()) EliteCopyManager::SendCardFinished(wr.ep);
      return send(WarCGMessage::CG_Lamp_War_Report);
    case BattleType::NEWNIGHTMARE_BATTLE:
      // Overwrites the wave in the caller's record: trials are reported by their number.
      wr.warReportInfo->waveId = CurrentFight().trial;
      return send(WarCGMessage::CG_Relation_War_Report, NightmareCopy::kWarType);
    default: return send(WarCGMessage::CG_War_Report);
  }
}

void CampaignBattles::CG_WarDaily_End(int32_t value) {
  const auto instance = DailyInstanceDataCenter::State().curInstance;
  WarDailyEnd end;
  // Without a current instance the report goes out with id 0.
  end.warDailyId = instance ? instance->ID : 0;
  end.warDailyValue = value;
  WarDailyCGMessage::CG_WarDaily_End(end, true, LeaveIfUnjudged);
}

// The server does not judge the tutorial.
void CampaignBattles::EndTutorialWave() {
  guide::CheckFinishNewWave();
  DialogueLogic::SetOpenNewWaveDlg(BattleFieldDataCenter::kFirstWave);
  // Builds the message that the server would send, a win with full stars and the fixed reward, and
  // gives it to the same handler, so the tutorial takes the path of other results.
  const auto end = MakeShared<GC_War_End_Msg>();
  end->feedback = kSuccess;
  end->win = 1;
  end->star = BattleFieldDataCenter::kMaxStars;
  end->waveId = GameStateManager::Instance().WaveID;
  end->RewardsList->emplace_back(MakeShared<RewardsInfo>())->rewardDataList =
      Rewards{kTutorialReward}.ToRewardData();
  WarGCHandler::GC_War_End(end);
}

void CampaignBattles::OpenResult() {
  Open(panels::FbJieSuanUIpanel, BattleFieldDataCenter::State().battleJieSuanMsg);
}

void CampaignBattles::LeadOut(std::string_view textKey) { LeadOutWith(textKey); }

// The result is built while the fight's ending plays, and opens at once.
void CampaignBattles::OnReceivePveBattleRecord(const Shared<GC_War_End_Msg>& msg) {
  constexpr std::string_view kResult = panels::FbJieSuanUIpanel;
  // Only gets the panel ready; OpenResult later opens it with the message.
  ManagerOf(kResult).GetPanel(std::string(kResult), false);
  // Only a `win` of 1 counts as a victory.
  LevelManagerBattle::OnReceivePveBattleRecord(msg->win == 1);
}

}  // namespace game
