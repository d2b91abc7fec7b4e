/*
 * Plays the banners of a battle and holds its result back while a win is celebrated. OnBattleEvent
 * picks a banner, PlayBattleEffect starts it from zero, and each Refresh moves it on, clears it
 * when its time is up and counts down to the result. The end of a fight sets celebrates_;
 * HoldBackResult reads it to tell its caller whether to wait and notes the waiting in
 * result_waits_. The tap or the countdown then shows the result.
 */
#include "features/battle_hud/battle_effects.h"

#include "data/guide/dialogue_logic.h"
#include "data/pvp/fight.h"
#include "engine/animation/easing.h"
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "features/results/public/damage_rank.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rules/waves.h"

namespace game::battle_hud {

struct BattleEffects::Banner {
  std::string_view text, ribbon, mark, fan;
  float seconds;  // 0: it stays
  float height;   // above the middle of the screen
  float scale;
  bool dims;
};

namespace {

using Banner = BattleEffects::Banner;
constexpr Banner kStartBanner{"BattleHud_Start", "ui/ribbon", "marks/power", "ui/fan_gold", 1.5f, 0, 1, true};
// These two play during the fight, so they keep out of its way.
constexpr Banner kLastWaveBanner{"BattleHud_LastWave", "ui/ribbon_plum", "", "", 3, -190, 0.7f, false};
constexpr Banner kBossBanner{"BattleHud_BossWave", "ui/ribbon", "", "", 3, -190, 0.7f, false};
// With 0 seconds Refresh never takes these down; HoldBackResult, the tap to continue or the next
// Init does.
constexpr Banner kWinBanner{"BattleHud_Won", "ui/ribbon_teal", "marks/trophy", "ui/fan_gold", 0, 40, 1, true};
constexpr Banner kLossBanner{"BattleHud_Lost", "ui/ribbon_plum", "marks/skull", "", 0, 40, 1, true};

constexpr Banner kTrialBanner{"BattleHud_TrialOver", "ui/ribbon", "", "", 0, 40, 1, true};

constexpr float kUnfoldSeconds = 0.28f, kFoldSeconds = 0.18f;
constexpr float kCoverAlpha = 0.5f;
constexpr float kAutoContinueSeconds = 3;
constexpr int32_t kFirstWave = 10101;
constexpr int32_t kTopHeroes = 3;
constexpr int32_t kWonSound = 300035;

const Banner& LastWaveBanner(const BattleWorld& world) {
  return EnumCollection::IsNormalBoss(&world.waveData) ? kBossBanner : kLastWaveBanner;
}

const ComponentClass<BattleEffects, &BattleEffects::OnClickContinueShowResult,
                     &BattleEffects::ShowDmgInformation>
    kEffectsClass;

}  // namespace

// Clears the banner and the celebration of an earlier battle, so that neither carries over into
// this one.
void BattleEffects::Init(const BattleWorld& world) {
  top_heroes_->SetActive(world.setup.waveId != kFirstWave);
  playing_ = nullptr;
  celebrates_ = result_waits_ = false;
  last_wave_ = TextOf(LastWaveBanner(world).text);
  caption_->SetText(last_wave_);
  continue_format_ = TextOf("Tap_To_Continue");
}

void BattleEffects::OnBattleEvent(const BattleWorld& world, const battle::Event& event) {
  if (event.kind == EventKind::FightCalled) PlayBattleEffect(kStartBanner, TextOf(kStartBanner.text));
  if (event.kind == EventKind::LastWave) PlayBattleEffect(LastWaveBanner(world), last_wave_);
  if (event.kind == EventKind::BattleEnded) PlayBattleEndEffect(world, event.value != 0);
}

void BattleEffects::PlayBattleEffect(const Banner& banner, std::string_view text) {
  playing_ = &banner;
  seconds_ = 0;
  caption_->SetText(text);
  ribbon_->SetSprite(banner.ribbon);
  mark_->SetSprite(banner.mark);
  fan_->SetSprite(banner.fan);
  banner_->node().SetPosition({0, banner.height, 0});
}

// A loss leads to its result at once; after a win the heroes get a moment to cheer.
void BattleEffects::PlayBattleEndEffect(const BattleWorld& world, bool isWin) {
  const bool is_trial = CurrentFight().type == BattleType::DAILY_BATTLE;  // which pays for what was done
  // A trial has its own banner whether it is won or lost, yet a won one can still celebrate below.
  const Banner& banner = is_trial ? kTrialBanner : isWin ? kWinBanner : kLossBanner;
  PlayBattleEffect(banner, TextOf(banner.text));
  celebrates_ = isWin && !IsTutorial(world) && battle::UsesResultPanel();
  if (celebrates_) AudioMgr::PlaySound(kWonSound);
  autoContinueTime_ = kAutoContinueSeconds;
}

bool BattleEffects::IsStartEffectOver(const BattleWorld& world) const {
  return !playing_ && (world.IsStarting() || world.battleSceneState == battle::EBattleState::PREPARING);
}

// The parameter stays unnamed: called `world`, it would hide the world() that the body uses for
// the clock.
void BattleEffects::Refresh(const BattleWorld&) {
  seconds_ += world().Clock().delta;
  if (playing_ && playing_->seconds > 0 && seconds_ >= playing_->seconds) playing_ = nullptr;
  // The fight rests during a dialogue, which would half hide a low banner; that comes afterwards.
  banner_->node().SetActive(playing_ && (playing_->dims || !DialogueLogic::IsPlaying()));
  cover_->node().SetActive(playing_ && playing_->dims);
  if (playing_) AnimateBanner();
  ending_->SetActive(celebrates_);
  if (celebrates_) CountDownToResult();
}

// `coming` grows while the banner unfolds and `staying` shrinks while it folds: for the start
// banner of 1.5 seconds, `coming` is a half at 0.14 and `staying` a half at 1.41. A banner without
// a time limit keeps `staying` at 1. Needs playing_ to be set.
void BattleEffects::AnimateBanner() {
  const float coming = Ratio(seconds_, kUnfoldSeconds);
  const float staying = playing_->seconds > 0 ? Ratio(playing_->seconds - seconds_, kFoldSeconds) : 1;
  const float scale = playing_->scale;
  // The floor of 0.01 keeps the height from shrinking to zero or below.
  banner_->node().SetScale({scale, scale * std::max(0.01f, Ease(Easing::Overshoot, coming) * staying), 1});
  banner_->SetAlpha(staying);
  cover_->SetAlpha(kCoverAlpha * coming * staying);
  fan_->node().SetAngles({0, 0, -60 * Ease(Easing::EaseOut, Ratio(seconds_, 1))});
}

void BattleEffects::CountDownToResult() {
  // The countdown rests while the damage ranking is open, so the result does not cut in on a
  // player who is reading it.
  if (!results::IsTopDamageOpen()) autoContinueTime_ -= world().Clock().delta;
  continue_text_.Show(*continue_, continue_format_, std::max(0, WholeSeconds(autoContinueTime_)));
  if (autoContinueTime_ <= 0) OnClickContinueShowResult();
}

// Without a celebration the banner goes at once and the caller is told not to wait. Otherwise
// banner and result stay until the tap or the end of the countdown.
bool BattleEffects::HoldBackResult() {
  if (!celebrates_) playing_ = nullptr;
  return result_waits_ = celebrates_;
}

void BattleEffects::OnClickContinueShowResult() {
  celebrates_ = false;
  // A tap before HoldBackResult only ends the celebration, after which HoldBackResult answers
  // false. The exchange clears the flag as it reads it, so a second tap does not show the result
  // again.
  if (!std::exchange(result_waits_, false)) return;
  playing_ = nullptr;
  Fight().ShowResult();
}

void BattleEffects::ShowDmgInformation() {
  results::OpenDamageRank(Fight().Sim().World().totalDamageDic, kTopHeroes);
}

}  // namespace game::battle_hud
