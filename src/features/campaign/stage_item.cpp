/*
 * Draws one stage on the campaign map, plays its animations and answers the tap on it. Link binds
 * the item to a wave and clears what an animation left behind; Redraw then derives the look from
 * OpenState, the stars and the data centers. The held stars and the two animation flags let a
 * caller or a routine keep part of the old look while Redraw may run at any moment. StarsToCount
 * and AwaitsStars compare the last fight with the present totals, so that fresh stars and the next
 * stage can appear after the map does.
 */
#include "features/campaign/stage_item.h"

#include "core/text_checks.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/nightmare_copy.h"
#include "data/campaign/stage_rules.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/pvp/fight.h"
#include "data/role/city_dots.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"
#include "engine/ui/markup.h"
#include "engine/ui/tween.h"
#include "features/campaign/idle_team.h"
#include "features/campaign/level_panel.h"
#include "features/campaign/stage_actions.h"
#include "framework/anim/capped_time.h"
#include "framework/anim/curves.h"
#include "framework/anim/entrance.h"
#include "panels/HardBattleFieldChooseDifficultyPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/stage/stand_figure.h"

namespace game::campaign {
namespace {

constexpr float kOpeningStep = 0.2f, kCampMove = 0.45f;
constexpr float kBossHeight = 104, kCamperHeight = 84;

struct StageSprites {
  std::string_view button, emblem;
};
// By difficulty. A stage without an emblem shows its number.
constexpr StageSprites kStageSprites[] = {
    {"ui/round_teal", ""}, {"ui/round_plum", "marks/crown"}, {"ui/round_dark", "marks/skull"}};

// For vanishing, the progress is reversed before the curve is applied, so a node folds along the
// same path on which it grew: a quarter of the way through, it has the scale of 0.75.
Routine ScaleIn(Ref<Node> node, float seconds, bool appears) {
  return Over(seconds, [=](float done) {
    node->SetScale(UpdateScale({0, 0, 1}, {1, 1, 1}, appears ? done : 1 - done, CurveMethod::Scale_Appear));
  });
}

int32_t ModelOfIdleLeader() {
  const HeroList team = IdleTeam();
  // An idle team without heroes gives model 0, the same value ShowBoss passes for a wave without a
  // boss.
  return team.empty() ? 0 : HeroSkins::GetHeroModel(team.front());
}

// Plays a position tween forwards while the mouse is over the node, and back when it leaves.
class FbMouseHover : public Component, public PointerTarget {
 public:
  void OnHover(bool over) override { mTw->Play(over); }

 private:
  Field<TweenPosition> mTw{"mTw"};
};

const ComponentClass<FbMouseHover> kHoverClass;

}  // namespace

int32_t StarsToCount(int32_t waveID) {
  const auto& fought = LastFight().stage;
  if (!fought || fought->waveID != waveID) return 0;
  // The level's total now less the one before the fight, which is credited to the fought wave: 13
  // - 10 = 3. The clamp keeps a stage from counting more stars than it has, or fewer than 0.
  const int32_t gain =
      BattleFieldDataCenter::GetNormalStarTotalNumberByLevelID(LevelOfWave(waveID)) - fought->stars;
  return std::clamp(gain, 0, BattleFieldDataCenter::StarsOf(waveID));
}

bool AwaitsStars(int32_t waveID) {
  const auto& fought = LastFight().stage;
  if (!fought || MUtils::GetNextBattleFieldId(fought->waveID) != waveID) return false;
  // True only if all stars of the fought stage are new, that is, on its first win. Going from 1
  // star to 3 gains 2, which is not 3, so the next stage was open already and does not wait.
  const int32_t gain = StarsToCount(fought->waveID);
  return gain > 0 && gain == BattleFieldDataCenter::StarsOf(fought->waveID);
}

int32_t FbLevelNormalItem::WaveID() const { return wave_ ? wave_->waveID : 0; }

void FbLevelNormalItem::Link(int32_t waveID) {
  wave_ = BattleNormalSetVODataCenter::GetTemplateVO(waveID, false);
  // A negative number means that no stars are held back; 0 is a real value and shows none.
  held_stars_ = -1;
  opening_ = moving_camp_ = false;
  // An animation cut short by the new link may have left either node at a partial scale.
  for (Node* animated : {&spriteButton->node(), &*camp}) animated->SetScale(1);
  effectOpenLevel->SetActive(false);
  Redraw();
}

void FbLevelNormalItem::HoldStars(int32_t count) {
  held_stars_ = count;
  Redraw();
}

FBWaveOpenState FbLevelNormalItem::OpenState() const {
  using enum FBWaveOpenState;
  if (!BattleFieldDataCenter::IsSelectNormal()) {
    const auto steps = NightmareCopy::GetNightmareWaveData(WaveID());
    // Off the normal map the steps decide: none to click is closed, one to fight is new, and a
    // stage with only passed steps to click is open.
    if (!steps || !steps->HasStepToClick()) return CLOSE;
    return steps->HasStepToFight() ? NEW : OPEN;
  }
  // A stage whose way is free still counts as closed while its opening plays, or while the stars
  // that unlocked it wait to be counted.
  if (opening_ || AwaitsStars(WaveID()) || !ObstacleTo(*wave_).empty()) return CLOSE;
  // Stages of a higher difficulty are new until they have a star. Normal ones go by
  // IsNewNormalWave instead.
  if (!EnumCollection::IsNormal(wave_)) return BattleFieldDataCenter::StarsOf(WaveID()) == 0 ? NEW : OPEN;
  return BattleFieldDataCenter::IsNewNormalWave(WaveID()) ? NEW : OPEN;
}

void FbLevelNormalItem::Redraw() {
  // Elite and nightmare stages come into sight one level ahead of the player.
  const bool in_sight =
      wave_ && (EnumCollection::IsNormal(wave_) ||
                wave_->levelID <= LevelOfWave(FurthestWaveOf(DifficultyOfWave(WaveID()))) + 1);
  // If the furthest wave of that difficulty lies in level 105, stages of level 106 are shown and
  // those of 107 are not.
  node().SetActive(in_sight);
  for (const auto& point : roadPointsList) point->node().SetActive(in_sight);
  // An item without a wave is never in sight, so the code below can read wave_ without a test.
  if (!in_sight) return;

  const FBWaveOpenState state = OpenState();
  const bool open = state != FBWaveOpenState::CLOSE, story = BattleFieldDataCenter::IsSelectNormal();
  const int32_t won = BattleFieldDataCenter::StarsOf(WaveID());
  // A held count comes first. Otherwise the new stars are left out: with 3 won and 2 of them just
  // gained, 1 is shown until the others are counted.
  const int32_t earned = held_stars_ >= 0 ? held_stars_ : won - StarsToCount(WaveID());
  SetSpriteButton(state);
  // PlayOpenEffect colours the points one by one, and a redraw in between would set them all back
  // to the closed colour.
  if (!opening_) ShowRoadPoints(open);
  chosen->SetActive(open && story && MapPosition::Current().curWaveID == WaveID());
  // Goes by the stars won and not by those shown, so the row is already there, empty, when
  // counting starts.
  stars->SetActive(story && open && won > 0);
  part::ShowStars(*stars, earned);
  const bool too_low = story && !StageConditions::Of(*wave_).level;
  labelOpenLevel->SetText(too_low ? ObstacleTo(*wave_) : TextOf(wave_->levelInfoName));
  labelOpenLevel->SetColor(open ? palette::kText : palette::kQuietOnDark);
  namePlate->SetSprite(open ? "ui/plate" : "ui/plate_dark");
  ShowBoss();
  const HangUpDataCenter& idle = HangUpDataCenter::State();
  // While the move of the camp is still to be shown, it stays at the wave it had before. A redraw
  // during the folding leaves it alone.
  if (!moving_camp_)
    ShowCamp(story && (idle.hangAnim ? idle.hangAnim->hangWaveIDBefore : idle.waveId) == WaveID());
  ShowGarrison();
  ShowFirstKill();
  SetNightmareProgress();
  SetRedPoint();
  // The advert goes away with the first star shown; the 0 makes SetData hide it.
  importentItem->SetData(story && earned == 0 ? wave_->waveShow : 0);
}

void FbLevelNormalItem::SetSpriteButton(FBWaveOpenState state) {
  StageSprites sprites = kStageSprites[static_cast<int>(DifficultyOfWave(WaveID())) - 1];
  if (!BattleFieldDataCenter::IsSelectNormal()) sprites.button = "ui/round_plum";
  if (EnumCollection::IsNormalBoss(wave_)) sprites.emblem = "marks/skull";
  // The order matters, as later rules overwrite earlier ones: a new normal boss gets the red
  // button and keeps its skull, while a closed stage loses both to the grey button and the lock.
  if (state == FBWaveOpenState::NEW) sprites.button = "ui/round_red";
  if (state == FBWaveOpenState::CLOSE) sprites = {"ui/round_off", "marks/lock"};
  spriteButton->SetSprite(sprites.button);
  part::ShowSprite(emblem, sprites.emblem);
  labelWaveNumber->SetText(sprites.emblem.empty() ? Join(NumberInLevel(WaveID())) : "");
}

void FbLevelNormalItem::ShowRoadPoints(bool open) {
  for (const auto& point : roadPointsList) {
    point->SetColor(open ? roadOpenColor : roadCloseColor);
    point->node().SetScale(1);
  }
}

void FbLevelNormalItem::ShowBoss() {
  const auto monster = MonsterTemplateVODataCenter::GetTemplateVO(wave_->bossID, false);
  StandFigure(*boss, monster ? monster->model : 0, kBossHeight);
}

void FbLevelNormalItem::ShowCamp(bool shown) {
  const auto garrison = BattleFieldDataCenter::GetNightmareBattleWaveInfoByID(WaveID());
  const auto guard = garrison ? HeroQueries::GetHeroDataByKey(garrison->stationedHeroKey) : nullptr;
  // A stationed hero shows the camp even when shown is false, and takes the place of the idle
  // team's leader in it.
  camp->SetActive(shown || guard);
  if (camp->IsActive())
    StandFigure(*camper, guard ? HeroSkins::GetHeroModel(guard) : ModelOfIdleLeader(), kCamperHeight);
}

// A conquered nightmare stage without a garrison shows what one would bring in.
void FbLevelNormalItem::ShowGarrison() {
  const auto record = BattleFieldDataCenter::GetNightmareBattleWaveInfoByID(WaveID());
  const auto income = BattleHardTemplateVODataCenter::GetTemplateVO(WaveID(), false);
  // A key below 1 means that no hero is stationed. The flag needs both rows, which is why income
  // can be read below once it is active.
  goHeroItemFlag->SetActive(record && income && record->star >= BattleFieldDataCenter::kMaxStars &&
                            record->stationedHeroKey < 1);
  if (goHeroItemFlag->IsActive())
    itemIconCtrl->SetInfo(income->item1ID, income->item1Type, income->item1Count);
}

void FbLevelNormalItem::ShowFirstKill() {
  const auto first = BattleFieldDataCenter::GetFirstKillInfoByWaveID(WaveID(), false, true);
  firstKill->SetActive(bool(first));
  // The name is cut first and escaped afterwards. The other way round, the cut could split an
  // escape sequence, and the added signs would count towards the length.
  if (first)
    labelFirstKill->SetText(EscapeMarkup(
        MUtils::TruncateString(first->roleName, StaticDataCenter::GetConstVO()->player_name_max, "..")));
}

void FbLevelNormalItem::SetNightmareProgress() {
  const auto steps =
      BattleFieldDataCenter::IsSelectNormal() ? nullptr : NightmareCopy::GetNightmareWaveData(WaveID());
  const int32_t count = steps ? steps->GetThisWaveDifficultyNum() : 0;
  // A count above 0 implies that steps exists, so it is tested first.
  slider->node().SetActive(count > 0 && steps->HasStepToClick());
  // Also keeps the division below from having 0 as its divisor. With 2 of 5 steps passed the
  // slider stands at 0.4.
  if (count == 0) return;
  slider->SetValue(static_cast<float>(steps->GetPassedStepNum()) / static_cast<float>(count));
  part::ShowCount(stepsDone, steps->GetPassedStepNum(), count);
}

void FbLevelNormalItem::SetRedPoint() {
  // The old registration goes before the wave changes, so the dot is not left tied to the previous
  // one. It then stays off unless the main panel's dots are active.
  news->UnRegister();
  news->Show(false);
  news->SetParams(WaveID());
  if (IsMainUIPanelRedPointActive_Instance()) news->Register();
}

Routine FbLevelNormalItem::PlayOpenEffect() {
  // Set before the redraw, so that OpenState still answers closed and the stage waits behind its
  // lock while the road grows.
  opening_ = true;
  ShowRoadPoints(false);
  Redraw();
  co_await CappedSeconds(1);
  // Each point finishes before the next begins: four points take 4 x 0.2 = 0.8 seconds after the
  // pause.
  for (const Ref<UISprite>& point : roadPointsList) {
    point->SetColor(roadOpenColor);
    Routine growing = ScaleIn(&point->node(), kOpeningStep, true);
    co_await std::move(growing);
  }
  // Must be cleared before the redraw, or the stage would be drawn closed once more and the effect
  // would play over the lock.
  opening_ = false;
  Redraw();
  effectOpenLevel->SetActive(true);
  effectOpenLevel->GetComponent<UIEntrance>()->Play();
  Routine growing = ScaleIn(&spriteButton->node(), kOpeningStep, true);
  co_await std::move(growing);
}

Routine FbLevelNormalItem::PlayHangOff() {
  moving_camp_ = true;
  Routine folding = ScaleIn(camp, kCampMove, false);
  co_await std::move(folding);
  moving_camp_ = false;
  // The folding ends at scale 0, so the scale is restored for the next time the camp appears.
  // ShowCamp then hides it, unless a garrison keeps it there.
  camp->SetScale(1);
  ShowCamp(false);
}

Routine FbLevelNormalItem::PlayHangUp() {
  // The camp must be active and have its figure before it can be seen growing.
  ShowCamp(true);
  Routine unfolding = ScaleIn(camp, kCampMove, true);
  co_await std::move(unfolding);
  moving_camp_ = false;
}

void FbLevelNormalItem::OnStageClick() {
  if (!wave_) return;
  if (!BattleFieldDataCenter::IsSelectNormal()) {
    if (OpenState() == FBWaveOpenState::CLOSE) return Toast("battleHellNotOpen");
    return Open(panels::HardBattleFieldChooseDifficultyPanel, NightmareCopy::GetNightmareWaveData(WaveID()));
  }
  // CheckStage shows the tip itself, so a refusal needs no further message.
  if (!CheckStage(*wave_, node())) return;
  // A won stage is selected first: it is more often looked at, swept or garrisoned than fought.
  const bool looks =
      MapPosition::Current().curWaveID != WaveID() && BattleFieldDataCenter::StarsOf(WaveID()) > 0;
  // The choice is made before this call, since it compares with the wave that was current until
  // now. A tap on a won stage elsewhere on the map thus selects it and a second tap enters; a
  // stage without stars is entered at the first.
  ShowWave(WaveID());
  if (!looks) EnterStage(*wave_, node());
}

static const ComponentClass<FbLevelNormalItem, &FbLevelNormalItem::OnStageClick> kStageItemClass;

}  // namespace game::campaign
