/*
 * Explains where heroes stand: one panel shows how the level of a leading hero depends on the
 * others and which bonuses his level brings, the other ranks heroes by how many players use them.
 * The first picks a leader when it opens and redraws from him whenever the hero list changes. The
 * second fills its grid straight from a table, and each cell looks up the hero rows it needs. The
 * small templates at the top search the tables in file order, which the search for the start of a
 * stage depends on.
 */
#include <algorithm>

#include "core/geometry.h"
#include "core/strings/parsing.h"
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_order.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/scene/palette.h"
#include "engine/ui/play_sound.h"
#include "features/heroes/common.h"
#include "features/heroes/info_screen.h"
#include "features/heroes/public/hero_screens.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AverageLevelPanel.h"
#include "panels/HeroRankingPanel.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/parts/show_text.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/attribute_line.h"
#include "widgets/texts/rank_mark.h"

namespace game::heroes {
namespace {

// The first row that fits, in file order.
template <class Row>
Ptr<const Row> FirstRow(auto fits) {
  const auto rows = DataCenter<Row>::All();
  const auto found = std::ranges::find_if(rows, fits);
  // The pointer outlives the local rows, so it counts on All() giving a view of rows that the
  // table keeps. Null means that no row fits.
  return found == rows.end() ? nullptr : &*found;
}

// Falls back to the first row when the id is missing, so the result is null only for an empty
// table.
template <class Row>
Ptr<const Row> RowOrFirst(int32_t id) {
  const Ptr<const Row> row = DataCenter<Row>::GetTemplateVO(id, false);
  return row ? row : FirstRow<Row>([](const Row&) { return true; });
}

// All levels of a stage share the same next, and the first of them in file order is its start. If
// levels 1 to 40 have 1 and level 41 is the first with 2, stage 2 starts at 41.
Ptr<const LevelPropertyTemplateVO> StartOfStage(int32_t stage) {
  return FirstRow<LevelPropertyTemplateVO>([stage](const auto& row) { return row.next == stage; });
}

void ShowBonuses(Node& block, const LevelPropertyTemplateVO& row, Color color) {
  const std::pair<std::string_view, int32_t> bonuses[] = {
      {row.typeDes1, row.value1}, {row.typeDes2, row.value2}, {row.typeDes3, row.value3}};
  size_t i = 0;
  // Pairs the lines with the bonuses by position, so the block may hold no more than three. A
  // bonus without a name hides its line.
  for (AttributeLine* line : block.GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
    const auto& [name, value] = bonuses[i++];
    line->node().SetActive(!name.empty());
    const int32_t attribute = name.empty() ? 0 : StringUtility::stringToInt(name);  // propertyName101
    if (!name.empty()) line->Show(EmHeroAttributes{attribute}, value);
    line->value->SetColor(color);
  }
}

// Why a hero must wait for the player's other leading heroes.
class AverageLevelPanel : public PanelOf<panels::AverageLevelPanel> {
 public:
  void OnOpen(bool blocked, Shared<HeroData> leader) override {
    blocked_ = blocked;
    // Without a given leader the hero of the highest level takes his place. The player may have
    // none at all, and then Redraw shows the empty state.
    leader_ = leader ? leader : HeroOrder::GetMaxLevelHero();
    tipEffect->SetActive(leader_ && leader_->heroServerData->lv <= Constants().averageLevel_tipsMaxLevel);
    Watch(EmDataType::HERO_DATA_LIST, &AverageLevelPanel::Redraw);
  }
  void OnClose() override { leader_ = nullptr; }
  void OnClickHelpBtn() {
    tipEffect->SetActive(false);
    ShowHelp("averageLevel_Help");
  }

 private:
  void Redraw() {
    const auto stage = leader_ ? RowOrFirst<LevelPropertyTemplateVO>(leader_->heroServerData->lv) : nullptr;
    content->SetActive(!!stage);
    emptyObj->SetActive(!stage);
    if (!stage) return;
    ShowHeroes();
    ShowStages(*stage);
  }
  void ShowHeroes() {
    StandHero(*guest, leader_->heroTmpl->heroID);
    // The limit belongs to the level that the leader wants to reach: at level 60 the row of level
    // 61 says how high the others must be.
    const int32_t next_level = leader_->heroServerData->lv + 1;
    const auto confine = RowOrFirst<LevelConfineTemplateVO>(next_level);
    // No row means a minimum of 0, which keeps every hero in the list.
    const int32_t needed = confine ? confine->minLevel : 0;
    HeroList heroes = HeroOrder::GetMemberHeroList(leader_);
    std::erase_if(heroes, [needed](const auto& hero) { return hero->heroServerData->lv < needed; });
    // The leader goes in after the others are sorted out, so his own level can't remove him, and
    // he always takes the first cell, which is drawn as his.
    heroes.insert(heroes.begin(), leader_);

    const auto cells = node().GetComponentsInChildren<AverageLevelItemCtrl>(Inactive::Include);
    // Heroes beyond the last cell are dropped. With eight cells and ten heroes the text counts 8,
    // so the number shown can't exceed what is asked for.
    heroes.resize(std::min(heroes.size(), cells.size()));
    for (size_t i = 0; i < cells.size(); ++i) {
      const Shared<HeroData> hero = i < heroes.size() ? heroes[i] : nullptr;
      cells[i]->SetData(hero, needed, i == 0);
      // The callback holds the hero of this drawing. An empty cell gets null, which the click
      // handler ignores.
      cells[i]->SetCallbackAction([this, hero](UISuperGridItemCtrl&) { OnClickHeroIcon(hero); });
    }
    const std::string name = TextOf(leader_->heroTmpl->nameType);
    leaderNeedLbl->SetText(TextOf("UpGradeRestriction1", name));
    crtConditionLbl->SetText(TextOf("UpGradeRestriction2", heroes.size()));
    part::ShowText(needConditionLbl,
                   {blocked_ ? TextOf("UpGradeRestriction3", name, next_level, needed) : ""});
    // The number of cells is also the number of heroes required, so the condition is met once each
    // cell has one.
    needConditionLbl->SetColor(heroes.size() < cells.size() ? palette::kLack : palette::kGain);
    effectAfterLvupLbl->SetText(TextOf("UpGradeRestriction4", name));
  }
  // A fight gives each leading hero the bonus of his own level.
  void ShowStages(const LevelPropertyTemplateVO& stage) {
    // The present bonuses stand out only if the leader is among the heroes who get them; otherwise
    // they are drawn in the quiet colour.
    const bool enjoys_it = HeroOrder::IsInTopEight(leader_->Key());
    // Finds a row in any case, since the stage's own row has this next.
    const int32_t begins_at = StartOfStage(stage.next)->ID;
    const auto next = StartOfStage(stage.next + 1);
    crtLbl->SetText(TextOf("UpGradeRestriction5", TextOf("Level_Short", begins_at)));
    ShowBonuses(*currentBonuses, stage, enjoys_it ? palette::kGain : palette::kQuiet);
    nextLbl->SetText(TextOf("UpGradeRestriction6", TextOf("Level_Short", next ? Join(next->ID) : "???")));
    nextBonuses->SetActive(!!next);
    maxStageLabel->SetActive(!next);
    if (next) ShowBonuses(*nextBonuses, *next, palette::kText);
  }
  void OnClickHeroIcon(const Shared<HeroData>& hero) {
    tipEffect->SetActive(false);
    const auto screen = ScreenSlot<ShownHeroScreen>::Get();
    // Without a hero in the cell or a hero screen to switch, the panel stays open.
    if (!hero || !screen) return;
    screen->SetDataByHeroKey(hero->Key());
    ClosePanel();
  }

  Field<UIModel> guest{"guest"};
  Field<Node> content{"content"};
  Field<Node> emptyObj{"emptyObj"};
  Field<UILabel> leaderNeedLbl{"leaderNeedLbl"};
  Field<UILabel> crtConditionLbl{"crtConditionLbl"};
  Field<UILabel> needConditionLbl{"needConditionLbl"};
  Field<UILabel> effectAfterLvupLbl{"effectAfterLvupLbl"};
  Field<UILabel> crtLbl{"crtLbl"};
  Field<UILabel> nextLbl{"nextLbl"};
  Field<Node> currentBonuses{"currentBonuses"};
  Field<Node> nextBonuses{"nextBonuses"};
  Field<Node> maxStageLabel{"maxStageLabel"};
  Field<Node> tipEffect{"tipEffect"};
  Shared<HeroData> leader_;
  bool blocked_ = false;
};
const PanelClass<AverageLevelPanel, &AverageLevelPanel::OnClickHelpBtn> kAveragePanel(
    panels::AverageLevelPanel);
const PanelSample kAverageSample(panels::AverageLevelPanel, {.player = "veteran", .args = [] {
                                                               return Args{1, HeroOrder::GetMaxLevelHero()};
                                                             }});

// A hero, and how many players use him.
class UIHeroRankingItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const heroUseTemplateVO& use = Usage();
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(use.heroID, true);
    // Despite its name, heroLevel holds the id of a hero row. It picks the portrait here and the
    // card in OnClick.
    const auto form = HeroTemplateVODataCenter::GetTemplateVO(use.heroLevel, false);
    const auto word = heroWordTemplateVODataCenter::GetTemplateVO(use.heroID, false);
    rank->SetRank(use.id);
    heroUse->SetText(
        use.heroUse == 0
            ? TextOf("heroRank5")
            : Format("{0:0.##}%", StaticDataCenter::GetPercent(static_cast<int32_t>(use.heroUse)) * 100));
    heroUse->SetColor(MUtils::HexToColor(use.colour));
    heroDes->SetText(word ? TextOf("Text_Pair", TextOf("heroRank3"), TextOf(word->heroWord)) : "");
    // If the hero's row is missing, his rank and use still appear, but portrait, name and class
    // stay untouched.
    if (!hero) return;
    portrait->SetPortrait(form ? *form : *hero);
    heroTitle->SetText(TextOf(hero->nameType));
    heroJob->SetText(ClassName(*hero));
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    const int32_t form = Usage().heroLevel;
    ShowHeroCard(form, HeroGrowth::GetHeroMaxLevel(form), HeroGrowth::GetHeroMaxStep(form));
  }

 private:
  // A hero that the table names twice has its first row both times.
  const heroUseTemplateVO& Usage() const {
    // The search can't fail, because the entry's own row comes from the same table and has this
    // heroID.
    return *FirstRow<heroUseTemplateVO>(
        [id = Data<heroUseTemplateVO>()->heroID](const auto& row) { return row.heroID == id; });
  }

  Field<RankMark> rank{"rank"};
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> heroTitle{"heroTitle"};
  Field<UILabel> heroJob{"heroJob"};
  Field<UILabel> heroDes{"heroDes"};
  Field<UILabel> heroUse{"heroUse"};
};
const ComponentClass<UIHeroRankingItem> kRankingItemClass;

// The heroes whom players use most.
class UIHeroRankingPanel : public PanelOf<panels::HeroRankingPanel> {
 public:
  void OnOpen() override {
    // The entries keep the order of the table; nothing is sorted here.
    itemGrid->SetInfoList(heroUseTemplateVODataCenter::All(), heroRankingItem, {.bResetPos = true});
  }

 private:
  Field<UISuperGrid> itemGrid{"itemGrid"};
  Field<UIHeroRankingItem> heroRankingItem{"heroRankingItem"};
};
const PanelClass<UIHeroRankingPanel> kRankingPanel(panels::HeroRankingPanel);

}  // namespace
}  // namespace game::heroes
