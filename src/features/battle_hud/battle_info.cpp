/*
 * Shows the counters of a running fight: hearts, coins and waves in one part, mana in the other.
 * In both, Init loads the sound and clears flying balls, OnBattleEvent only starts short effects,
 * and Refresh reads the current numbers from the world and draws them. The numbers therefore stay
 * right even if no event announced a change. Init must come first, since it fetches the text
 * formats and the monster total that Refresh uses.
 */
#include "battle/sim/wave_spawn.h"
#include "engine/ui/progress_bar.h"
#include "features/battle_hud/fly_balls.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/static_data_center.h"

namespace game::battle_hud {
namespace {

constexpr int32_t kCoinSound = 220015, kManaSound = 300030;

// Hearts, coins and the progress of the waves.
class BattleInfo : public HudPart {
 public:
  void Init(const BattleWorld& world) override {
    AudioMgr::LoadSound(kCoinSound);
    balls_->Clear();
    // A fight without hearts to lose, with a maximum of 0, hides the whole tag.
    hearts_tag_->SetActive(!IsTutorial(world) && world.values.maxHeart > 0);
    coins_tag_->SetActive(!IsTutorial(world));
    wave_format_ = TextOf("BattleHud_Wave");
    next_format_ = TextOf("BattleHud_NextWave");
    monsters_ = world.waveSpawn->TotalSpawnCount();
  }

  void OnBattleEvent(const BattleWorld& world, const battle::Event& event) override {
    if (event.kind == EventKind::MoneyBall && !IsTutorial(world))
      balls_->ShowFlyBall(event.position, static_cast<int32_t>(event.value));
    if (event.kind == EventKind::EndPointHurt) hurt_.Start();
    // A change that leads into an interval gives no bump.
    if (event.kind == EventKind::WaveChanged && !world.waveSpawn->IsInInterval()) new_wave_.Start();
  }

  void Refresh(const BattleWorld& world) override {
    hearts_text_.Show(*hearts_, std::max(0, world.values.heart));
    max_hearts_text_.Show(*max_hearts_, "/ {0}", world.values.maxHeart);
    hurt_.Apply(*heart_, 0.6f);
    coins_text_.Show(*coins_, world.values.heroRes);
    // The sound depends on the balls' own step, not on the event that launched them.
    if (balls_->UpdateStep()) PlayOnce(kCoinSound);
    RefreshWave(world);
  }

 private:
  void RefreshWave(const BattleWorld& world) {
    const battle::WaveSpawn& waves = *world.waveSpawn;
    wave_card_->SetActive(!IsDeploying(world));
    // An index below 1 is shown as 1, so 0 of 10 reads as wave 1 of 10.
    wave_text_.Show(*wave_, wave_format_, std::max(1, waves.WaveIndex()), waves.WaveCount());
    new_wave_.Apply(wave_->node());
    // With a length of 30000 and a timer at 12500, 17500 + 999 gives 18. The last millisecond
    // still counts as 1, so 0 is reached only when the time is up.
    const int32_t left = (waves.IntervalLength() - waves.Timer() + 999) / 1000;  // seconds, rounded up
    next_->node().SetActive(waves.IsInInterval() && left > 0);
    if (left > 0) next_text_.Show(*next_, next_format_, left / 60, left % 60);
    // More monsters may spawn than were counted in Init. With 20 counted, 24 spawned and 12 dead,
    // the bar stands at 12/24, not 12/20.
    progress_->SetValue(Ratio(world.enemyDiedNum, std::max(monsters_, world.enemySpawnedNum)), false);
  }

  Field<Node> hearts_tag_{"hearts"};
  Field<Node> heart_{"heart"};
  Field<UILabel> hearts_{"labelEndPointHp"};
  Field<UILabel> max_hearts_{"labelEndPointMaxHp"};
  Field<Node> coins_tag_{"goldTransObj"};
  Field<UILabel> coins_{"labelResources2"};
  Field<FlyBallManager> balls_{"moneyBalls"};
  Field<Node> wave_card_{"curBociGo"};
  Field<UILabel> wave_{"labelWaveNumber"};
  Field<UILabel> next_{"labelNextWave"};
  Field<UIProgressBar> progress_{"waveProgress"};

  std::string wave_format_, next_format_;
  NumberText hearts_text_, max_hearts_text_, coins_text_, wave_text_, next_text_;
  Bump hurt_, new_wave_;
  int32_t monsters_ = 0;
};

// The mana bar.
class EnergySliderCtrl : public HudPart {
 public:
  void Init(const BattleWorld&) override {
    AudioMgr::LoadSound(kManaSound);
    balls_->Clear();
  }

  void OnBattleEvent(const BattleWorld&, const battle::Event& event) override {
    if (event.kind == EventKind::ManaBall && event.value > 0)
      balls_->ShowFlyBall(event.position, static_cast<int32_t>(event.value));
  }

  void Refresh(const BattleWorld& world) override {
    const battle::BattleValues& values = world.values;
    node().SetActive(!IsDeploying(world));
    // The bar takes the raw values, while the label converts both of its numbers with GetMana.
    slider_->SetValue(Ratio(values.curMana, values.maxMana), false);
    text_.Show(*label_, "{0}/{1}", StaticDataCenter::GetMana(values.curMana),
               StaticDataCenter::GetMana(values.maxMana));
    full_->SetActive(values.curMana >= values.maxMana);
    if (full_->IsActive()) full_->SetScale(Breath(*this, 0.15f));
    if (balls_->UpdateStep()) PlayOnce(kManaSound);
  }

 private:
  Field<UIProgressBar> slider_{"slider"};
  Field<UILabel> label_{"slederText"};
  Field<Node> full_{"FullEffect"};
  Field<FlyBallManager> balls_{"flyBallManager"};
  NumberText text_;
};

const ComponentClass<BattleInfo> kBattleInfoClass;
const ComponentClass<EnergySliderCtrl> kEnergySliderClass;

}  // namespace
}  // namespace game::battle_hud
