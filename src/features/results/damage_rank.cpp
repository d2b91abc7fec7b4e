/*
 * Ranks heroes by damage and shows them as rows with bars measured against the best one.
 * OpenDamageRank copies the figures into a shared list and picks one of two panels by the limit;
 * the panel sorts and cuts the list, and each grid cell animates itself from the delay in its row.
 * The limited panel also occupies a screen slot, which is how IsTopDamageOpen knows of it.
 */
#include "features/results/public/damage_rank.h"

#include <algorithm>

#include "battle/sim/world.h"
#include "engine/scene/world.h"
#include "engine/ui/progress_bar.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PVEDamageRankFirstPanel.h"
#include "panels/PVEDamageRankPanel.h"
#include "shell/format_number.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/live_values.h"
#include "widgets/texts/rank_mark.h"

namespace game::results {
namespace {

using DamageList = List<battle::HeroDamage>;

// The delay is counted per rank; the fade and the bar start together when a row's delay is over.
constexpr float kRowDelay = 0.2f, kRowFadeSeconds = 0.15f, kBarSeconds = 0.5f;

// A row of the ranking.
struct DamageData {
  battle::HeroDamage hero;
  int32_t rank = 0;
  double firstDmg = 0;   // the first hero's damage, which fills a whole bar
  float delayAnim = -1;  // negative: shown at once
};

// Ties keep the order of the input but still get different ranks. With limit 3, the damages 2140,
// 18650, 0 and 9320 become 18650, 9320 and 2140, with delays of 0.2, 0.4 and 0.6 seconds. A limit
// of 0 or less keeps all rows and leaves the delay at -1.
std::vector<DamageData> RankByDamage(const DamageList& heroes, int32_t limit) {
  std::vector<DamageData> rows;
  for (const battle::HeroDamage& hero : heroes) rows.push_back({hero});
  std::stable_sort(rows.begin(), rows.end(),
                   [](const DamageData& a, const DamageData& b) { return a.hero.damage > b.hero.damage; });
  if (limit > 0 && std::ssize(rows) > limit) rows.resize(limit);
  int32_t rank = 0;
  for (DamageData& row : rows) {
    row.rank = ++rank;
    // Taken after sorting, so the front row holds the highest damage; cutting the tail does not
    // change it.
    row.firstDmg = rows.front().hero.damage;
    if (limit > 0) row.delayAnim = static_cast<float>(rank) * kRowDelay;
  }
  return rows;
}

// A hero with his damage, and a bar that compares it with the best one.
class PveDamageRankItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<DamageData>();
    rank_->SetRank(row->rank);
    damage_->SetText(MUtils::FormatNumber(TruncTo<int64_t>(row->hero.damage)));
    // A hero without a table row still gets a rank, a damage and a bar; only the portrait is
    // hidden and the name left empty.
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(row->hero.heroId, false);
    const Shared<HeroAttributeBean>& record = row->hero.record;
    face_->SetShown(static_cast<bool>(hero));
    if (hero) face_->SetPortrait(*hero, record.Get());
    if (record) face_->SetSourceType(ItemInfo::HeroSourceType{record->isTrial});
    name_->SetText(TextOf(hero ? hero->nameType : ""));
    share_ = Ratio(row->hero.damage, row->firstDmg);
    // The row's clock starts below zero by its delay: rank 2 starts at -0.4 and begins to appear
    // when it reaches 0. A row without a delay starts at the end, so OnUpdate leaves it alone.
    seconds_ = row->delayAnim > 0 ? -row->delayAnim : kBarSeconds;
    ShowEntrance();
  }

  void OnUpdate() override {
    // The frame that passes the end is still drawn; from the next one on, the row costs nothing.
    if (seconds_ >= kBarSeconds) return;
    seconds_ += world().Clock().real_delta;
    ShowEntrance();
  }

 private:
  // Needs share_ and seconds_ to be set. One clock drives both effects, so a row is fully faded in
  // after 0.15 seconds while its bar grows on until 0.5.
  void ShowEntrance() {
    node().GetComponent<UIWidget>()->SetAlpha(Ratio(seconds_, kRowFadeSeconds));
    bar_->SetValue(share_ * Ratio(seconds_, kBarSeconds), false);
  }

  Field<RankMark> rank_{"rank"};
  Field<HeroPortraitCtrl> face_{"iconCtl"};
  Field<UILabel> name_{"heroName"};
  Field<UIProgressBar> bar_{"progress"};
  Field<UILabel> damage_{"damageLbl"};
  float share_ = 0, seconds_ = kBarSeconds;
};

// The ranking of all heroes, or of the best few.
class PveDamageRankPanel : public PanelOf<panels::PVEDamageRankPanel> {
 public:
  void OnOpen(Value damage, int32_t limit) override {
    // The argument is read back as exactly this shared type, so whoever opens the panel must pass
    // a Shared<DamageList>, as OpenDamageRank and the samples do.
    grid_->SetInfoList(RankByDamage(*damage.As<Shared<DamageList>>(), limit), item_);
  }

 private:
  Field<UISuperGrid> grid_{"rankGrid"};
  Field<PveDamageRankItem> item_{"rankItem"};
};

// The same above the end of a fight, which waits as long as it is open.
class PveDamageRankFirstPanel : public PveDamageRankPanel {
 public:
  void OnOpen(Value damage, int32_t limit) override {
    // Keep ties the slot to this panel, so that IsTopDamageOpen holds for as long as the panel is
    // open.
    Keep(ScreenSlot<PveDamageRankFirstPanel>::Fill(*this));
    PveDamageRankPanel::OnOpen(damage, limit);
  }
};

Shared<DamageList> SampleDamage() {
  auto heroes = MakeShared<DamageList>();
  heroes->assign({{10093, 10093, 2140}, {10182, 10182, 18650}, {10052, 10052, 0}, {10153, 10153, 9320}});
  return heroes;
}

const ComponentClass<PveDamageRankItem> kRankItemClass;
const PanelClass<PveDamageRankPanel> kRankPanel(panels::PVEDamageRankPanel);
const PanelClass<PveDamageRankFirstPanel> kTopRankPanel(panels::PVEDamageRankFirstPanel);
const PanelSample kRankSample(panels::PVEDamageRankPanel, {.args = [] { return Args{SampleDamage()}; }});
const PanelSample kTopRankSample(panels::PVEDamageRankFirstPanel, {.args = [] {
                                   return Args{SampleDamage(), 3};
                                 }});

}  // namespace

void OpenDamageRank(std::span<const battle::HeroDamage> totalDamageDic, int32_t limit) {
  // Copied, because the span only borrows the caller's memory and the panel may read the list
  // after this call has returned.
  auto heroes = MakeShared<DamageList>();
  heroes->assign(totalDamageDic.begin(), totalDamageDic.end());
  Open(limit > 0 ? panels::PVEDamageRankFirstPanel : panels::PVEDamageRankPanel, heroes, limit);
}

bool IsTopDamageOpen() { return static_cast<bool>(ScreenSlot<PveDamageRankFirstPanel>::Get()); }

}  // namespace game::results
