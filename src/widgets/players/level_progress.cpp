/*
 * Shows a player's level and experience and plays their rise. Before() reckons back from what
 * RoleDataCenter holds now, and FillFrom() draws that older state and starts Fill(), which climbs
 * to the present one level at a time. The gain therefore has to be booked before ShowGain() is
 * called. shown_ is the state drawn last, from which each step goes on.
 */
#include "widgets/players/level_progress.h"

#include <cmath>

#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "framework/anim/capped_time.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/role.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<LevelProgress> kLevelProgressClass;

int64_t ExperienceOf(int32_t level) {
  const auto row = PlayerExpTemplateVODataCenter::GetTemplateVO(level, false);
  return row ? row->exp : 0;
}

}  // namespace

bool IsLastLevel(int32_t level) { return !PlayerExpTemplateVODataCenter::CheckHasID(level + 1); }

void part::ShowExperience(const Ref<UIProgressBar>& bar, const Ref<UILabel>& numbers,
                          const PlayerInfoSnap& role) {
  const bool is_last = IsLastLevel(role.playerLv);
  const int64_t full = ExperienceOf(role.playerLv);
  if (bar) bar->SetValue(is_last ? 1 : Ratio(static_cast<double>(role.playerExp), static_cast<double>(full)));
  if (is_last) return Write(numbers, {TextOf("Level_Top")});
  ShowCount(numbers, role.playerExp, full);
}

PlayerInfoSnap LevelProgress::Before(int64_t gained) {
  // Experience starts at 0 in each level, so a negative rest borrows from the level below: 30 at
  // level 5 less 50 is -20, and if level 4 takes 100, that makes 80 at level 4.
  PlayerInfoSnap before{RoleDataCenter::Info().curExp - gained, RoleDataCenter::GetLevel()};
  while (before.playerExp < 0 && before.playerLv > 1) before.playerExp += ExperienceOf(--before.playerLv);
  // At level 1 there is nothing left to borrow from.
  before.playerExp = std::max<int64_t>(before.playerExp, 0);
  return before;
}

void LevelProgress::FillFrom(PlayerInfoSnap before, float delay) {
  // A filling still under way would go on drawing over the new start.
  StopRoutines();
  levelGift->SetActive(false);
  Draw(before);
  StartRoutine(Fill(delay));
}

void LevelProgress::ShowGain(const Rewards& rewards, float delay) {
  int64_t gained = 0;
  for (const Amount& reward : rewards) {
    if (reward.kind == EItemType::PlayerExp) gained += reward.count;
  }
  node().SetActive(gained > 0);
  if (gained > 0) FillFrom(Before(gained), delay);
}

void LevelProgress::Draw(PlayerInfoSnap shown) {
  shown_ = shown;
  playerLv->SetText(TextOf("Mineral_Lv", shown.playerLv));
  part::ShowExperience(playerExpBar, playerExpLbl, shown);
}

Routine LevelProgress::Fill(float delay) {
  co_await Seconds(delay);
  int64_t diamonds = 0;
  while (true) {
    // Asked anew for each level, so a level that comes during the filling is played too.
    const bool rises = shown_.playerLv < RoleDataCenter::GetLevel();
    const int64_t from = shown_.playerExp,
                  to = rises ? ExperienceOf(shown_.playerLv) : RoleDataCenter::Info().curExp;
    // The ends are copied into the lambda and stay fixed for this stretch: from 80 to 100, half
    // the time draws 90.
    Routine filling = Over(ANIM_TIME, [=, this](float done) {
      Draw({from + std::llround(static_cast<double>(to - from) * done), shown_.playerLv});
    });
    co_await std::move(filling);
    if (!rises) co_return;
    Draw({0, shown_.playerLv + 1});
    AudioMgr::PlaySound(AudioMgr::AUDIOID_HERO_LEVELUP);
    if (const auto row = PlayerExpTemplateVODataCenter::GetTemplateVO(shown_.playerLv, false))
      diamonds += row->getDiamond;
    levelGift->SetActive(diamonds > 0);
    // The sum of all levels passed since this filling began, not the last one's gems alone.
    lvUpGain->ShowGain({EItemType::Diamond, 0, diamonds});
  }
}

}  // namespace game
