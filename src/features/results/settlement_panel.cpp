#include "battle/sim/actors/hero.h"
#include "battle/sim/battle.h"
#include "battle/sim/posts.h"
#include "battle/sim/wave_spawn.h"
#include "battle/sim/world.h"
#include "battle/view/running_battle.h"
#include "data/formation/common_formation.h"
#include "data/items/rewards.h"
#include "data/pvp/fight.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "features/results/failure_pages.h"
#include "features/results/public/damage_rank.h"
#include "features/results/public/fight_place.h"
#include "features/results/public/first_look.h"
#include "features/results/result_rules.h"
#include "features/results/win_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbJieSuanUIpanel.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/waves.h"
#include "tables/rules/heroes.h"
#include "tables/rules/waves.h"

namespace game::results {

// Coins that could have bought help are worth more as advice than growing is.
static bool LeftCoinsUnspent(const battle::BattleWorld& world) {
  constexpr int32_t kMany = 150;
  return world.values.heroRes >= kMany &&
         (world.posts->CanSendInHero() ||
          std::any_of(world.heroList.begin(), world.heroList.end(), [&](const battle::ActorAIBase* actor) {
            const auto* hero = actor->As<battle::HeroAI>();
            return hero && world.posts->CheckLevelUp(*hero) == battle::Refusal::None;
          }));
}

// Whether fliers and ghosts have come past a team with few shooters. With more of them, others would help as
// little.
static bool LacksShooters(const battle::BattleWorld& world) {
  constexpr int kEnough = 3;
  const auto shoots = [](const battle::ActorAIBase* actor) {
    return actor->As<battle::HeroAI>() && !actor->isMelee;
  };
  return world.heartsLostToFliers > 0 &&
         std::count_if(world.heroList.begin(), world.heroList.end(), shoots) < kEnough;
}

// Whether half of the team's power is in heroes who hold monsters up, but fell few of them.
static bool HasTooManyWards(const battle::BattleWorld& world) {
  constexpr int32_t kWard = 4;
  int64_t all = 0, wards = 0;
  for (const battle::HeroEntry& hero : world.setup.heroes) {
    if (hero.scripted) continue;
    all += hero.heroBean->fightPower;
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero.heroBean->heroId, true);
    if (row && HeroClassOf(row->heroType) == kWard) wards += hero.heroBean->fightPower;
  }
  return wards > 0 && 2 * wards >= all;
}

// Whether several of the team are so far behind the best one that they hold nobody up.
static bool HasStragglers(const battle::BattleWorld& world) {
  constexpr int32_t kFar = 3, kSeveral = 2;
  const std::vector<battle::HeroEntry>& heroes = world.setup.heroes;
  int32_t best = 0;
  for (const battle::HeroEntry& hero : heroes)
    if (!hero.scripted) best = std::max(best, hero.heroBean->lv);
  return std::ranges::count_if(heroes, [=](const battle::HeroEntry& hero) {
           return !hero.scripted && hero.heroBean->lv * kFar < best;
         }) >= kSeveral;
}

static int64_t TeamPower() {
  CommonFormation::UpdateFormationPower(CommonFormation::BattleFormationTag);
  return CommonFormation::totalPower();
}

static bool IsTooStrong(const BattleNormalSetVO& wave, int64_t power) {
  return CurrentFight().type == BattleType::NORMAL_BATTLE && power < wave.powerLimit;
}

// What was missed while the lanterns still burnt. Where nothing says so, growing is the advice.
static std::string_view MissedGoal(const battle::BattleWorld& world) {
  if (EnumCollection::IsBox(&world.waveData)) return "box_level_target_des";
  if (world.limitTime > 0 && world.BattleTime() >= world.limitTime) return "Result_TimeRanOut";
  const bool escorts = EBattleGameMode{world.waveData.gameMode} == EBattleGameMode::NPC;
  return escorts ? "escort_level_target_des" : "BattlefailureEnhanceStrength";
}

// The defeat, with ways to grow stronger. Its buttons are there from the start.
class FbJieSuanLoseUIPanel : public Component {
 public:
  void SetInfo() {
    const GameStateManager& game = GameStateManager::Instance();
    entrance->Play();
    place->SetText(PlaceOfFight(game.WaveID).Text());
    const FailureInfo ways = WaysToGrow(CurrentFight().type);
    const bool may_grow = ways.failureType == FailureInfo::kThreeWays;  // or all fight with the same heroes
    if (!may_grow) titleTips->SetText("");
    if (const auto fight = battle::RunningBattle::Get()) ExplainDefeat(fight->Sim().World());
    if (game.WaveID == kTutorialWave) goOn->SetText(TextOf("Result_TryAgain"));
    CountDefeat(game.WaveID);
    suggestions->SetInfo(ways);
    // What is still closed is no help to somebody who has just lost.
    for (const auto& way : waysToGrow->GetComponentsInChildren<FbEnhanceSuggestCtrl>(Inactive::Include))
      way->node().SetActive(may_grow && way->IsOpen());
  }
  void OnBtnRefightClicked() { ContinueAfterDefeat(); }
  void OnBtnReturnToCityClicked() { GameStateManager::Instance().Start(SceneStart::City); }

 private:
  void ExplainDefeat(const battle::BattleWorld& world) {
    const battle::WaveSpawn& waves = *world.waveSpawn;
    if (CurrentFight().type != BattleType::WARHIGHEST_BATTLE)  // whose places are waves already
      place->SetText(TextOf("Result_LostInWave", place->Text(), waves.WaveIndex(), waves.WaveCount()));
    if (world.values.heart > 0) {
      headline->SetText(TextOf("Result_NotThisTime"));
      titleTips->SetText(TextOf(MissedGoal(world)));
    } else if (LacksShooters(world)) {
      titleTips->SetText(TextOf("Result_LostToFliers"));
    } else if (HasTooManyWards(world)) {
      titleTips->SetText(TextOf("Result_TooManyWards"));
    } else if (LeftCoinsUnspent(world)) {
      titleTips->SetText(TextOf("Result_CoinsLeft", world.values.heroRes));
    } else if (const int64_t power = TeamPower(); IsTooStrong(world.waveData, power)) {
      titleTips->SetText(TextOf("FB_WaveActivePower", power, world.waveData.powerLimit));
    } else if (HasStragglers(world)) {
      titleTips->SetText(TextOf("Result_Stragglers"));
    }
  }

  Field<UIEntrance> entrance{"titleObj"};
  Field<UILabel> headline{"headline"}, place{"place"}, titleTips{"titleTips"}, goOn{"goOn"};
  Field<FbJieSuanLoseStongerCtrl> suggestions{"suggestions"};
  Field<Node> waysToGrow{"waysToGrow"};
};

// What follows every fight against a wave. Its argument is the server's GC_War_End.
class FbJieSuanUIpanel : public PanelOf<panels::FbJieSuanUIpanel> {
 public:
  void OnOpen(Value result) override {
    first_look_.Begin();
    const Shared<GC_War_End_Msg> msg = ResultIn(result);
    // Without a result there is nothing to celebrate, but the defeat's buttons lead back.
    const bool won = msg && msg->win == 1;
    winPanel->node().SetActive(won);
    losePanel->node().SetActive(!won);
    // A lesson that leads away would cover it.
    dmgRankBtn->SetActive(battle::RunningBattle::Get() && BeginnersGuideLogic::IsPlayerFree() &&
                          GameStateManager::Instance().GetCurState() != GameState::GS_ADGAME);
    Guarded("opening the result", [&] { won ? winPanel->SetInfo(msg) : losePanel->SetInfo(); });
    AudioMgr::PlayOutcome(won);
  }

  // Closing it would leave the player on a battlefield that has nothing to tap.
  void CloseClick() override {
    const bool won = winPanel->node().IsActive();
    if (won && !winPanel->ShowsAll()) {
      winPanel->GoOn();
      first_look_.Begin();  // at what this tap has brought
    } else if (first_look_.IsOver()) {
      won ? winPanel->GoOn() : losePanel->OnBtnRefightClicked();
    }
  }

  void OnDmgRankBtn() {
    if (const auto fight = battle::RunningBattle::Get()) OpenDamageRank(fight->Sim().World().totalDamageDic);
  }

 private:
  static Shared<GC_War_End_Msg> ResultIn(const Value& result) {
    if (result.Is<Shared<GC_War_End_Msg>>()) return result.As<Shared<GC_War_End_Msg>>();
    LogError(result.IsNone() ? "account data is null" : " Data is not GC_War_End_Msg !");
    return nullptr;
  }

  Field<FbJieSuanWinUIPanel> winPanel{"winPanel"};
  Field<FbJieSuanLoseUIPanel> losePanel{"losePanel"};
  Field<Node> dmgRankBtn{"dmgRankBtn"};
  FirstLook first_look_;
};

static const ComponentClass<FbJieSuanLoseUIPanel, &FbJieSuanLoseUIPanel::OnBtnRefightClicked,
                            &FbJieSuanLoseUIPanel::OnBtnReturnToCityClicked>
    kLoseViewClass;
static const PanelClass<FbJieSuanUIpanel, &FbJieSuanUIpanel::OnDmgRankBtn> kSettlementPanel(
    panels::FbJieSuanUIpanel);

static Args SampleResult() {
  const auto end = MakeShared<GC_War_End_Msg>();
  end->win = 1;
  end->waveId = GameStateManager::Instance().WaveID = 10103;
  end->star = 2;
  end->RewardsList->emplace_back(MakeShared<RewardsInfo>())->rewardDataList =
      Rewards::Parse("1,1,380;4,4,72;3,3,60;2,1,5;8,111,1").ToRewardData();
  return {end};
}
static const PanelSample kSettlementSample(panels::FbJieSuanUIpanel, {.args = SampleResult});

}  // namespace game::results
