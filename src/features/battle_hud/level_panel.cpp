/*
 * Draws two parts of the battle HUD: the boss's hit points as a stack of coloured bars, and the
 * level's goal with its score, reward, clock and stars. Init sets each part up from the world,
 * battle events then leave flags and sums behind, and Refresh combines these with what it reads
 * from the world. The boss part leaves the arithmetic of the bars to BossHpStack, which must be
 * updated before its bars are read. The level part turns the time left into a share and hands it
 * to the star progress.
 */
#include "battle/sim/actors/monster.h"
#include "battle/sim/report.h"
#include "battle/sim/wave_spawn.h"
#include "data/campaign/stage_rules.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/progress_bar.h"
#include "enums/battle.h"
#include "features/battle_hud/fly_balls.h"
#include "features/battle_hud/level_score.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/daily_trials.h"
#include "tables/rows/waves.h"
#include "tables/rules/shares.h"
#include "tables/rules/trials.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/parts/show.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::battle_hud {
namespace {

// A bar takes its strip by its index modulo 3: bar 0 is red, bar 1 gold, bar 2 green and bar 3 red
// again. The 3 in Refresh has to match the length of this array.
constexpr std::string_view kBossStrips[] = {"ui/strip_red", "ui/strip_gold", "ui/strip_green"};
constexpr int32_t kHurrySeconds = 10;
constexpr float kArrivalSeconds = 2;

// The boss with its hit points, from its arrival to its end.
class BossInfoCtrl : public HudPart {
 public:
  // Fills in the picture and name from the wave's boss rows before a boss arrives. With several
  // boss rows the last one stays, until InitBossHp replaces it with the boss that really came.
  void Init(const BattleWorld& world) override {
    boss_ = nullptr;
    for (const int32_t id : world.waveSpawn->GetMonsterIDs()) {
      const auto row = MonsterTemplateVODataCenter::GetTemplateVO(id, false);
      if (!row || row->boss == 0) continue;
      icon_->SetImage(row->pictureID);
      name_->SetText(TextOf(row->nameID));
      arrival_->Init();
    }
    Show(false);
  }

  // The flag waits for InitBossHp, which plays the arrival effect. An event with the value 0 takes
  // it back.
  void OnBattleEvent(const BattleWorld&, const battle::Event& event) override {
    if (event.kind == EventKind::BossChanged) just_born_ = event.value != 0;
  }

  // A new boss is taken on before the check for activity, because InitBossHp is what shows the
  // hidden node; the other way round the early return would keep it hidden for good. Once boss_ is
  // null, the stack is fed a health of 0 and the trail runs out.
  void Refresh(const BattleWorld& world) override {
    if (world.curBossAI && world.curBossAI != boss_) InitBossHp(*world.curBossAI);
    if (!node().IsActive()) return;
    stack_.Update(boss_ ? boss_->actorInfo.hpPer1() : 0,
                  this->world().Clock().real_delta);  // also while somebody speaks
    // The part gives its place back only when the trail has run down too, so a boss's last loss is
    // still seen.
    Show(!stack_.IsDrained());
    const BossHpStack::Bar top = stack_.Top();
    top_->SetValue(top.fill, false);
    top_->node().GetComponent<UISprite>()->SetSprite(kBossStrips[top.index % 3]);
    // The strip beneath has the colour of the next bar down: with bar 4 on top in gold, bar 3
    // shows red. Index 0 has to be caught first, since -1 % 3 is -1 in C++ and would read before
    // the array.
    under_->SetSprite(top.index > 0 ? kBossStrips[(top.index - 1) % 3] : "");
    trail_->SetValue(stack_.Trail(), false);
    count_->SetShown(top.index > 0);
    count_text_.Show(*count_, "x{0}", top.index + 1);
    light_->SetActive(stack_.IsFilling());
  }

 private:
  // The fresh stack begins at zero and fills up over the next updates. A boss that is no MonsterAI
  // gets a single bar and keeps the picture set earlier.
  void InitBossHp(battle::ActorAIBase& boss) {
    boss_ = boss;
    const auto* monster = boss.As<battle::MonsterAI>();
    stack_ = BossHpStack(monster ? monster->enemyTemp->blood : 1);
    if (monster) icon_->SetImage(monster->enemyTemp->pictureID);
    name_->SetText(TextOf(boss.actorInfo.name));
    Show(true);
    // Taking the flag and clearing it in one step plays the effect once for each announced boss.
    if (std::exchange(just_born_, false)) arrival_->Play(kArrivalSeconds, {});
  }

  // Exactly one of the two bars is active after each call.
  void Show(bool shown) {
    node().SetActive(shown);
    replaces_->SetActive(!shown);
  }

  Field<Node> replaces_{"replaces"};  // the bar whose place it takes
  Field<UIProgressBar> top_{"foreground"};
  Field<UISprite> under_{"foregroundBack"};
  Field<UIProgressBar> trail_{"foregroundShallow"};
  Field<UIImageCtrl> icon_{"bossIcon"};
  Field<UILabel> name_{"bossName"};
  Field<UILabel> count_{"lastNumLabel"};
  Field<Node> light_{"lightEffect"};
  Field<UIParticleEffect> arrival_{"effectBoss"};
  battle::ActorRef boss_;
  BossHpStack stack_;
  NumberText count_text_;
  bool just_born_ = false;
};

// The time that is left in an elite level, and the stars that it is worth.
class UIStarProgress : public Component {
 public:
  // `progress` is the share of time left, while the marks are ten-thousandths of it. The first
  // mark is 0, so the first star stands at the very left of the bar.
  void SetProgress(float progress, const constantTemplateVO& constants) {
    const int32_t marks[] = {0, constants.eliteBattleTimeStar2, constants.eliteBattleTimeStar3};
    const int32_t lit = LitStars(progress, marks[1], marks[2]);
    const float width = bar_->foreground->Width();
    bar_->SetValue(progress, false);
    int32_t index = 0;
    for (UISprite* star : {&*star1_, &*star2_, &*star3_}) {
      // This has to come before the next line, which moves index on to the next star.
      part::ShowStar(*star, index < lit);
      // Positions count from the bar's middle: on a width of 400, a mark of 2500 gives 400 * (0.25
      // - 0.5) = -100.
      const Vec3 place{width * (Ratio(marks[index++], kWholeShare) - 0.5f), 2, 0};
      if (!(star->node().Position() == place)) star->node().SetPosition(place);
    }
  }

 private:
  Field<UIProgressBar> bar_{"sprProgress"};
  Field<UISprite> star1_{"sprStar1"};
  Field<UISprite> star2_{"sprStar2"};
  Field<UISprite> star3_{"sprStar3"};
};

// What the level is about: its goal, score and time limit.
class UIBattleLevelPanel : public HudPart {
 public:
  // goal_ has to be known before total_, the target's words and the groups, which all depend on
  // it. Outside daily battles there is no reward row, and RewardFor then gives 0.
  void Init(const BattleWorld& world) override {
    const auto daily = DailyInstanceOf(world);
    reward_ = daily ? RewardTemplateVODataCenter::GetTemplateVO(daily->rewardType, true) : nullptr;
    // A factor below 1 counts as 1, so that it can't wipe out the reward.
    factor_ = daily ? std::max(1, RewardFactorOf(world.setup.waveId)) : 1;
    goal_ = GoalOf(world);
    score_ = killed_ = 0;
    total_ = TotalOf(goal_, world);
    score_group_->SetActive(goal_ != Goal::None);
    reward_group_->SetActive(daily && goal_ != Goal::None);
    // ShowCountDownTime asks whether this node is active, so the condition is decided here alone.
    stars_->node().SetActive(EnumCollection::IsElite(&world.waveData) && world.limitTime > 0);
    time_group_->SetActive(world.limitTime > 0);
    const bool escorted = goal_ == Goal::Npc && !daily;
    const std::string_view target = TargetKey(goal_, daily);
    target_->SetText(TextOf(target));
    // Where there are no words to read, the figures show from the first Refresh.
    is_told_ = target.empty();
    score_icon_->HideImage();  // the pictures below are in none of its atlases
    score_icon_->node().GetComponent<UISprite>()->SetSprite(escorted ? "marks/health" : "items/chest_wood");
    if (daily) reward_icon_->SetImage(daily->rewardIcon);
    if (daily) score_icon_->SetImage(daily->monsterIcon);
    score_text_.Forget();
    if (goal_ != Goal::None) balls_->Clear();
  }

  // A box event carries the count so far, not an increment, because ShowScore takes the largest
  // number that landed and adds nothing up. A kill event carries the score of the fallen in `id`,
  // which is summed here.
  void OnBattleEvent(const BattleWorld&, const battle::Event& event) override {
    if (goal_ == Goal::Boxes && event.kind == EventKind::BoxObtained)
      FlyToFigures(event.position, static_cast<int32_t>(event.value));
    if (goal_ != Goal::Kills || event.kind != EventKind::EnemyKilled) return;
    // The number over the enemy is the difference between two totals, so the numbers add up to the
    // reward label even if TrialReward rounds or grows in steps. If the total goes from 100 to
    // 120, it shows 20; without a gain it shows nothing.
    const int64_t before = RewardFor(killed_);
    killed_ += event.id;
    const int64_t gained = RewardFor(killed_) - before;
    if (gained > 0) Fight().ShowScore(event.position, static_cast<int32_t>(gained));
    FlyToFigures(event.position, killed_);
  }

  void Refresh(const BattleWorld& world) override {
    constexpr float kSecondsToRead = 6;  // then the words make room for the figures
    node().SetActive(!IsDeploying(world) && (goal_ != Goal::None || world.limitTime > 0));
    // score_ is still that of the previous Refresh here, since ShowScore runs afterwards. For
    // health goals the first loss of hit points also brings up the figures.
    ShowFigures(is_told_ || score_ > 0 || world.BattleTime() >= kSecondsToRead);
    if (goal_ != Goal::None) ShowScore(world);
    if (world.limitTime > 0) ShowCountDownTime(world);
  }

 private:
  enum class Goal { None, Boxes, Kills, Npc, Boss };

  static Goal GoalOf(const BattleWorld& world) {
    // The order matters: an elite wave has no goal whatever its game mode, and a box wave is
    // recognised before the mode is looked at.
    if (EnumCollection::IsElite(&world.waveData)) return Goal::None;
    if (EnumCollection::IsBox(&world.waveData)) return Goal::Boxes;
    switch (EBattleGameMode{world.waveData.gameMode}) {
      case EBattleGameMode::DAILY_SILVER:
      case EBattleGameMode::DAILY_EXP: return Goal::Kills;
      case EBattleGameMode::NPC:
      case EBattleGameMode::DAILY_NPC: return Goal::Npc;
      case EBattleGameMode::DAILY_BOSS: return Goal::Boss;
      default: return Goal::None;
    }
  }

  // What the goal takes in all: boxes, the monsters' scores, or the hit points of an NPC or a boss.
  static int32_t TotalOf(Goal goal, const BattleWorld& world) {
    if (goal == Goal::Boxes) return world.waveData.npcLv;  // which has their number in such waves
    // Health goals are measured in ten-thousandths lost, so their total is the whole share.
    return goal == Goal::Kills ? world.waveSpawn->GetTotalScoreMonster() : kWholeShare;
  }

  // For a daily battle the view points into the row's own string, so it must not outlive the row.
  // Init uses it at once.
  static std::string_view TargetKey(Goal goal, Ptr<const DailyInstanceTemplateVO> daily) {
    if (goal == Goal::Boxes) return "box_level_target_des";
    if (goal == Goal::Npc && !daily) return "escort_level_target_des";
    return daily && (goal == Goal::Kills || goal == Goal::Npc) ? std::string_view(daily->targetDes) : "";
  }

  // Cuts the reading time short: the first ball brings up the figures even before the six seconds
  // are over.
  void FlyToFigures(Vec3 from, int32_t score) {
    ShowFigures(true);
    balls_->ShowFlyBall(from, score);
  }

  // In the place of the words, which don't come back.
  void ShowFigures(bool shown) {
    // Refresh passes this flag back in, so once true it stays true until Init.
    is_told_ = shown;
    target_->node().SetActive(!shown);
    figures_->SetActive(shown);
  }

  // Boxes count when their ball lands; monsters as soon as they fall, since the fight may end before their
  // death is told. The label shows what is left.
  void ShowScore(const BattleWorld& world) {
    const int32_t landed = balls_->UpdateStep().value_or(0);
    const int32_t fallen = goal_ == Goal::Kills ? world.record->GetScoreMonsterDead() : 0;
    // The largest source wins, so the score never drops when a slower one reports less: with
    // killed_ at 30 and a ball of 20 landing, it stays 30. killed_ and fallen are 0 unless the
    // goal is kills.
    score_ = std::max({score_, landed, killed_, fallen});
    const battle::ActorRef measured = goal_ == Goal::Npc    ? world.npcAI
                                      : goal_ == Goal::Boss ? world.curBossAI
                                                            : nullptr;
    // Here the score is replaced, not raised, so it falls again if the actor is healed. When the
    // actor is gone, the last score stays.
    if (measured) score_ = kWholeShare - measured->actorInfo.hpPer10000();
    // A score beyond the total leaves 0, not a negative rest.
    const int32_t left = std::max(0, total_ - score_);
    const bool is_of_health = goal_ == Goal::Npc || goal_ == Goal::Boss;
    bar_->SetValue(Ratio(left, total_), false);
    if (is_of_health) {
      constexpr int32_t kPercent = kWholeShare / 100;
      // With ten-thousandths, kPercent is 100: 4950 left gives 5000 / 100 = 50%, and 4949 gives
      // 49%.
      score_text_.Show(*score_label_, "{0}%", (left + kPercent / 2) / kPercent);  // rounded
    } else {
      score_text_.Show(*score_label_, "{0} / {1}", left, total_);
    }
    // TrialReward is given the hit points left for a health goal, and the score reached for the
    // others.
    reward_text_.Show(*reward_label_, RewardFor(is_of_health ? left : score_));
  }
  int64_t RewardFor(int32_t result) const { return reward_ ? factor_ * TrialReward(*reward_, result) : 0; }

  void ShowCountDownTime(const BattleWorld& world) {
    // Past the limit the clock stands at 0.
    const float left = std::max(0.0f, world.limitTime - world.BattleTime());
    time_text_.ShowClock(*time_, TruncTo<int32_t>(left));
    // The clock cuts off fractions, so the colour changes just as it goes from 10 to 9: exactly 10
    // seconds left still has the usual colour.
    time_->SetColor(left < kHurrySeconds ? palette::kLack : palette::kText);
    // Refresh calls this only with a limit above 0, so the share has a proper divisor.
    if (stars_->node().IsActive()) stars_->SetProgress(Ratio(left, world.limitTime), world.constants);
  }

  Field<UILabel> target_{"labelTarget"};
  Field<Node> figures_{"figures"};
  Field<Node> score_group_{"daily_Score"};
  Field<UIImageCtrl> score_icon_{"daily_imageScore"};
  Field<UILabel> score_label_{"daily_labelScore"};
  Field<UIProgressBar> bar_{"daily_sliderScore"};
  Field<FlyBallManager> balls_{"scoreFlyBallManager"};
  Field<Node> reward_group_{"dailyScoreObj"};
  Field<UIImageCtrl> reward_icon_{"daily_imageScore_left"};
  Field<UILabel> reward_label_{"daily_labelScore_left"};
  Field<UIStarProgress> stars_{"starProgress"};
  Field<Node> time_group_{"goLimitTime"};
  Field<UILabel> time_{"labelTime"};

  Goal goal_ = Goal::None;
  Ptr<const RewardTemplateVO> reward_;
  // Both are in the goal's own unit: boxes, monsters' scores or ten-thousandths of hit points.
  int32_t score_ = 0, total_ = 0;
  int32_t factor_ = 1;    // of an event that multiplies the reward
  int32_t killed_ = 0;    // the score of all who fell
  bool is_told_ = false;  // what the goal is
  NumberText score_text_, reward_text_, time_text_;
};

const ComponentClass<BossInfoCtrl> kBossInfoClass;
const ComponentClass<UIStarProgress> kStarProgressClass;
const ComponentClass<UIBattleLevelPanel> kLevelPanelClass;

}  // namespace
}  // namespace game::battle_hud
