/*
 * Turns the state of a fighter into bars, points and small icons. HpPartsOf works out the shares
 * of the hit-point bar, and PvPHpSlider draws them with a shadow that trails behind. The two mana
 * displays only note what is wanted when a value comes, and change their sprites step by step in
 * OnLateUpdate. PvpheroItemCtrl shows a waiting hero and opens the list of his buffs.
 */
#include "features/replay_hud/pvp_bars.h"

#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/skills.h"
#include "widgets/scene/battle_behaviours.h"

// The bars of hit points and mana over a replayed fight.
namespace game::replay_hud {
namespace {

const ComponentClass<PvPHpSlider> kHpSliderClass;
const ComponentClass<PvpMpPoint> kMpPointClass;
const ComponentClass<PvpMpSlider> kMpSliderClass;
const ComponentClass<DuelWins> kWinsClass;
const ComponentClass<PvpheroItemCtrl, &PvpheroItemCtrl::ShowAllBuff> kHeroItemClass;

constexpr float kShadowPerSecond = 3, kPointSeconds = 0.1f;
constexpr int32_t kCapBuff = 187;  // a type of buffs that limit how far hit points can rise
constexpr int32_t kWhole = 10000;

void Light(UISprite& mana, bool lit) { mana.SetColor(lit ? Color() : Color::Hex(0x6E5648, 0.35f)); }

// To catch the eye.
void Jump(Node& node, float scale) {
  // The node begins at the given scale and settles to its normal size, so a Jump that comes during
  // another starts over.
  constexpr float kSeconds = 0.25f;
  node.SetScale(scale);
  TweenScale::Start(node, kSeconds, {1, 1, 1});
}

void Change(UISprite& mana, bool lit) {
  Light(mana, lit);
  Jump(mana.node(), 1.6f);
}

}  // namespace

HpParts HpPartsOf(const replay::Fighter& hero) {
  HpParts parts;
  if (hero.originHp > hero.maxHp) {
    parts.ban = Ratio(static_cast<double>(hero.originHp - hero.maxHp), static_cast<double>(hero.originHp));
  }
  parts.more = Ratio(static_cast<double>(hero.maxHp - hero.originHp), static_cast<double>(hero.maxHp));
  // The fill is measured along the original length when the maximum was lowered: with 400 of 800
  // and an original 1000, ban is 0.2 and fill 0.5 × 0.8 = 0.4.
  parts.fill = Ratio(static_cast<double>(hero.hp), static_cast<double>(hero.maxHp)) * (1 - parts.ban);
  parts.shield = Ratio(static_cast<double>(hero.shield), static_cast<double>(hero.maxShield));
  for (const replay::Buff& buff : hero.buffs) {
    const auto row = SkillBuffTemplateVODataCenter::GetTemplateVO(buff.id, false);
    // Two stacks of 1500 put the mark at 3000 / 10000 = 0.3. If several such buffs are there, the
    // last in the list decides.
    if (row && row->type == kCapBuff)
      parts.limit = Ratio(static_cast<double>(buff.stacks) * row->percentValue, kWhole);
  }
  return parts;
}

void DuelWins::Show(int64_t wins) {
  node().SetActive(wins > 0);
  if (wins <= 0) return;
  text_->SetText(TextOf("Replay_Wins", wins));
  node().GetComponent<BattleBehaviorCombo>()->Init(node());  // whole, or the words leave their plate
  burst_->Play();
}

void PvPHpSlider::InitHp(const replay::Fighter& hero) {
  // Sets the shadow to the new hero's fill first, so that SetHp doesn't let it shrink from where
  // the last hero's stood.
  shadow_->SetValue(HpPartsOf(hero).fill);
  SetHp(hero);
}

void PvPHpSlider::SetHp(const replay::Fighter& hero) {
  const HpParts parts = HpPartsOf(hero);
  fill_->SetValue(parts.fill);
  shield_->SetValue(parts.shield);
  ban_->SetFillAmount(parts.ban);
  more_->SetFillAmount(parts.more);
  limit_->node().SetActive(parts.limit > 0);
  limit_->SetValue(parts.limit);
  // The shadow moves only when SetHp is called, so a loss trails off only if the calls go on.
  // After a fall from 1 to 0.4 a step of 0.1 seconds brings it to 0.7, the next to 0.4. When hit
  // points rise, it is lifted with the fill at once.
  const float lag = shadow_->Value() - kShadowPerSecond * world().Clock().delta;
  shadow_->SetValue(std::max(parts.fill, std::min(lag, 1.0f)));
  text_.Show(*number_, "{0:N0}", hero.hp);
}

void PvPHpSlider::ShowShare(float share) {
  // Shadow and fill get the same value, so nothing trails behind.
  shadow_->SetValue(share);
  fill_->SetValue(share);
  shield_->SetValue(0);
  ban_->SetFillAmount(0);
  more_->SetFillAmount(0);
  limit_->node().SetActive(false);
  number_->SetText(PercentText(TruncTo<int64_t>(share * kWhole)));
}

void PvPHpSlider::Jolt() { Jump(node(), 1.12f); }

size_t PvpMpPoint::PointsOf(int32_t curMp) const {
  // Whole points only: 120 mana gives 120 / 50 = 2. Negative mana counts as 0, and the number of
  // sprites is the upper limit.
  return std::min(static_cast<size_t>(std::max(curMp, 0) / SHOW_POINT), points_.size());
}

void PvpMpPoint::InitValue(int32_t curMp) {
  wanted_ = shown_ = PointsOf(curMp);
  for (size_t i = 0; i < points_.size(); ++i) Light(*points_[i], i < shown_);
}

void PvpMpPoint::OnLateUpdate() {
  // The timer also runs while nothing changes, so after a rest the first point lights at once and
  // the next ones 0.1 seconds apart.
  timer_ += world().Clock().delta;
  if (shown_ == wanted_ || timer_ < kPointSeconds) return;
  timer_ = 0;
  if (shown_ < wanted_) return Change(*points_[shown_++], true);
  while (shown_ > wanted_) Change(*points_[--shown_], false);
}

size_t PvpMpSlider::CellsOf(float percent) const {
  // A cell that is only begun counts as lit: 0.31 of 10 cells is 3.1 and lights 4.
  const float cells = std::ceil(percent * static_cast<float>(sprites_.size()));
  return std::min(TruncTo<size_t>(std::max(cells, 0.0f)), sprites_.size());
}

void PvpMpSlider::Init(float percent) {
  lit_ = CellsOf(percent);
  // A fresh cell has a delay below 0, so OnLateUpdate leaves it alone; delays still running from
  // before are dropped.
  cells_.assign(sprites_.size(), {});
  for (size_t i = 0; i < cells_.size(); ++i) Light(*sprites_[i], cells_[i].lit = i < lit_);
}

void PvpMpSlider::SetPercent(float percent) {
  constexpr float kLights = 0.1f, kGoesOut = 0.2f;
  const size_t wanted = CellsOf(percent);
  // Init must have run, as it gives cells_ its size. From 3 lit cells to 5, cells 3 and 4 light
  // after 0.3 and 0.4 seconds; back from 5 to 3, cell 4 goes out after 0.2 and cell 3 after 0.4.
  // Cells outside the change keep their delays, so the same value given again disturbs nothing.
  for (size_t i = lit_; i < wanted; ++i) cells_[i] = {true, kLights * static_cast<float>(i)};
  for (size_t i = wanted; i < lit_; ++i) cells_[i] = {false, kGoesOut * static_cast<float>(lit_ - i)};
  lit_ = wanted;
}

void PvpMpSlider::OnLateUpdate() {
  for (size_t i = 0; i < cells_.size(); ++i) {
    Cell& cell = cells_[i];
    // A delay of exactly 0, as the first cell gets, is still due and runs out with the next step
    // of time.
    if (cell.delay < 0) continue;
    cell.delay -= world().Clock().delta;
    if (cell.delay < 0) Change(*sprites_[i], cell.lit);
  }
}

void PvpheroItemCtrl::ShowAllBuff() { ShowBuffDetails(place_, node()); }

void PvpheroItemCtrl::Show(const replay::Fighter& hero) {
  place_ = hero.place;
  if (std::exchange(hero_id_, hero.entry.heroId) != hero.entry.heroId) {
    portrait_->SetPortrait(hero.entry.heroId, hero.entry.traitLv, hero.entry.skinId);
  }
  const auto id_of = [](const replay::Buff& buff) { return buff.id; };
  // Ids in their order are enough here, since the icons show no stacks.
  if (std::ranges::equal(hero.buffs, shown_buffs_, {}, id_of)) return;
  shown_buffs_.clear();
  size_t count = 0;
  for (const replay::Buff& buff : hero.buffs) {
    // Noted before the test for an icon; if buffs without one were left out, the comparison above
    // would fail at each call and the icons would be built again.
    shown_buffs_.push_back(buff.id);
    const auto row = SkillBuffTemplateVODataCenter::GetTemplateVO(buff.id, false);
    if (!row || row->iconId < 1) continue;
    UIImageCtrl& icon = icons_.At(count++, buff_icon_);
    icon.node().SetActive(true);
    icon.SetImage(row->iconId);
  }
  icons_.HideFrom(count);
}

}  // namespace game::replay_hud
