/*
 * Fills the card that tells what a team is up against: a stage with its first reward, an opponent
 * with his heroes, or the buffs for a world boss. Show goes through these parts in turn, and each
 * hides its own nodes when it has nothing to tell, so one card can be reused for another request.
 * ShowOdds stands apart because it needs the power of the player's own team; Show leaves the plate
 * behind the opponent's power as it was.
 */
#include "features/formation/match_card.h"

#include <algorithm>
#include <span>

#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/items/item_tips.h"
#include "data/mines/mineral_data_center.h"
#include "data/mirror.h"
#include "data/world_boss/world_boss_data_center.h"
#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "engine/text.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rows/campaign.h"
#include "tables/rows/heroes.h"
#include "tables/rows/waves.h"
#include "tables/rows/world_boss.h"
#include "tables/static_data_center.h"
#include "widgets/heroes/hero_portrait.h"

namespace game::formation {
namespace {

const ComponentClass<MatchCard, &MatchCard::OnOffensive> kMatchCardClass;

// Takes only the first of the wave's spoils, then the experience if there is some. Spoils that are
// no number are looked up as id 0, and a missing template adds nothing.
Rewards FirstWinOf(const BattleNormalSetVO& wave) {
  Rewards rewards;
  const auto spoils =
      BattleSpoilsTemplateVODataCenter::GetTemplateVO(ParseNumber<int32_t>(wave.spoils).value_or(0), false);
  if (spoils && !spoils->rewards().empty()) rewards.emplace_back(spoils->rewards()[0]);
  if (wave.PlayerExp != 0) rewards.emplace_back(EItemType::PlayerExp, 0, wave.PlayerExp);
  return rewards;
}

}  // namespace

// Takes at most 7 heroes, the length of kHeroes, as the span cannot give more. Seven is one above
// kDuellists and so brings up the card's large layout. The roleId must not be 0, which Show reads
// as no opponent.
Shared<MineralMaster> SampleRival(size_t heroes) {
  const auto rival = MakeShared<MineralMaster>();
  rival->roleId = 1;
  rival->roleName = "Tobin";
  rival->image = 1013;
  rival->fight = 48260;
  constexpr int32_t kHeroes[] = {10134, 10085, 10045, 10126, 10194, 10324, 10034};
  for (const int32_t id : std::span(kHeroes).first(heroes)) {
    OtherHeroBean& hero = *rival->heroBeanList->emplace_back(MakeShared<OtherHeroBean>());
    hero.heroModelId = id;
    hero.level = 60;
  }
  return rival;
}

void MatchCard::Show(const Request& request, const ModeRule& mode) {
  ShowFirstWin(request);
  // Needs a mode that has opponents as well as a real one in the request: a roleId of 0 counts as
  // nobody.
  const bool has_opponent =
      mode.opponent != ModeRule::Opponent::None && request.opponent && request.opponent->roleId != 0;
  opponentRoot->SetActive(has_opponent);
  if (has_opponent) ShowOpponent(*request.opponent, mode);
  ShowWorldBossBuffs(mode.boss_buffs);
}

void MatchCard::OnOffensive() {
  MUtils::ShowTextTip(TextOf("Offensive_Title"), TextOf("Offensive_Content"), offensive);
}

// The root's children are the places for the buffs. Where they are too few, the highest ids have them.
void MatchCard::ShowWorldBossBuffs(bool shown) {
  std::vector<int32_t> ids = shown ? ItemsOf(WorldBossDataCenter::State().buffIDs) : List<int32_t>();
  std::ranges::sort(ids, std::greater());
  const auto& places = worldBossBuffRoot->Children();
  // All places are hidden first, so buffs from an earlier call do not linger, and a call with
  // shown false ends with none.
  for (Node* place : places) place->SetActive(false);
  size_t free = places.size();
  for (const int32_t id : ids) {
    const auto bought = worldBossBuyBuffTemplateVODataCenter::GetTemplateVO(id, true);
    const auto buff = worldBossBuffTemplateVODataCenter::GetTemplateVO(id, true);
    // An id without both table rows, or with a level below 1, is passed over without using up a
    // place.
    if (!bought || !buff || bought->lvl < 1 || free == 0) continue;
    // Fills from the last child backwards: with four places and ids 5, 7 and 9, 9 goes to
    // places[3], 7 to places[2], 5 to places[1], and places[0] stays hidden. Thus the ids rise in
    // the order of the children.
    Node& place = *places[--free];
    place.SetActive(true);
    place.GetComponent<UIImageCtrl>()->SetImage(buff->smalIconID);
    place.GetComponentInChildren<UILabel>(Inactive::Include)->SetText(Join(bought->lvl));
  }
}

// An elite copy's reward may hold points for the pass, which stand apart.
void MatchCard::TakePassPoints(Rewards& rewards) {
  const auto pass = ListedActivities::GetActivityByTYpe(ActivityType::NEWCOPYBATTLEPASSACTIVITY);
  const auto points = std::ranges::find(rewards, EItemType::NewCopyBattlePassPoint, &Amount::kind);
  // Set before the early return, so that points from an earlier request disappear. Without a
  // listed pass the points are hidden, yet still taken out of the rewards below.
  newCopyBattlePassGo->SetActive(pass && pass->activityListData && points != rewards.end());
  if (points == rewards.end()) return;
  // The count has to be read before erase, which invalidates the iterator.
  newCopyBattlePassPoint->SetText(Join(points->count));
  rewards.erase(points);
}

void MatchCard::ShowOdds(const Request& request, int64_t ownPower) {
  constexpr const char* kPlates[] = {"ui/plate_red", "ui/plate_dark", "ui/plate_teal"};  // by Strength
  // An opponent whose power is hidden gets the plate for similar strength, as a comparison would
  // give away what the question marks conceal.
  const bool compares =
      request.opponent && ModeRule::Of(request.tag).opponent != ModeRule::Opponent::PowerHidden;
  enemyPowerfulBg->SetSprite(
      kPlates[compares ? MineralDataCenter::CompareStrength(request.opponent->fight, ownPower)
                       : MineralDataCenter::kSimilar]);
}

void MatchCard::ShowFirstWin(const Request& request) {
  const auto wave = request.wave != 0 ? StaticDataCenter::GetBattleNormalTemplate(request.wave) : nullptr;
  stageName->SetText(wave ? TextOf(wave->levelInfoName) : "");
  Rewards rewards = Rewards::Parse(request.award, ',', '|');
  TakePassPoints(rewards);
  // Tests the request's text, not the parsed list: an award of nothing but pass points leaves the
  // list empty by now, and must not be replaced by the wave's own reward.
  if (wave && request.trial == 0 && request.award.empty()) rewards = FirstWinOf(*wave);
  awardTrans->SetActive(!rewards.empty());
  awards->ShowAwards(rewards.ToRewardData());
  // Stars for the wave mean that it was won before, so the mark shows even if the request does not
  // report the award as taken.
  readyGet->SetActive(request.awardTaken || (wave && BattleFieldDataCenter::StarsOf(request.wave) > 0));
}

void MatchCard::ShowOpponent(const MineralMaster& rival, const ModeRule& mode) {
  const std::string name(Localization::Get(rival.roleName));
  opponent->Show({.name = name,
                  .image = rival.image,
                  .headFrameId = rival.headFrameId,
                  .nameColor = rival.nameColor,
                  .hall = HallMembership::Of(rival)});
  opponentPowerLbl->SetText(mode.opponent == ModeRule::Opponent::PowerHidden ? "??????"
                                                                             : Format("{0:N0}", rival.fight));

  const auto& heroes = ItemsOf(rival.heroBeanList);
  opponentFormationGrid->node().SetActive(!heroes.empty());
  std::vector<int32_t> ids;
  for (const auto& hero : heroes) ids.push_back(hero->heroModelId);
  constexpr size_t kDuellists = 6;  // of a player; some teams of the towers have more, and stand closer
  // Six heroes stand in 3 columns at zoom 0.56; a seventh changes this to 4 columns at 0.42.
  const bool is_large = heroes.size() > kDuellists;
  opponentFormationGrid->columns = is_large ? 4 : 3;
  opponentFormationGrid->Invalidate();
  size_t place = 0;
  // Inactive cells must be included, since an earlier call with fewer heroes may have switched
  // them off.
  for (HeroPortraitCtrl* cell :
       opponentFormationGrid->node().GetComponentsInChildren<HeroPortraitCtrl>(Inactive::Include)) {
    // Four heroes still show six cells, the last two empty; eight heroes show eight.
    cell->node().SetActive(place < std::max(kDuellists, heroes.size()));
    cell->node().GetComponent<UIWidget>()->zoom = is_large ? 0.42f : 0.56f;
    const auto hero = place < heroes.size() ? heroes[place] : nullptr;
    // Counted before the check of the row, so a hero without a table row leaves an empty cell and
    // the next one keeps his own place.
    ++place;
    const auto row = hero ? StaticDataCenter::GetHeroTemplate(hero->heroModelId) : nullptr;
    if (!row) {
      cell->SetEmpty();
      continue;
    }
    cell->SetPortraitWithoutName(hero->skinCode, *row, 0, hero->level);
  }
  ShowHalo(*oppoAuroraSp, ids, false);
}

}  // namespace game::formation
