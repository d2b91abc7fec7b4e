/*
 * Puts rankings on screens of their own: three panels that show a single ranking, and one with a
 * tab for each ranking on offer. Tabs() builds that list from the player's arena bracket and the
 * ranking table, and the chosen tab's type goes to ServerRanking::Ask, which requests the places
 * and fills the rows. RankedHero adds a hero's portrait to rows that are about one. A tap on a
 * place asks for the player's or the club's details.
 */
#include <algorithm>

#include "data/heroes/hero_queries.h"
#include "data/profiles/other_player_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "features/formation/public/formation.h"
#include "features/rankings/public/server_ranking.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/EliteCopyRankPanel.h"
#include "panels/FbRankPanel.h"
#include "panels/RankingPanel.h"
#include "panels/TotalRankingPanel.h"
#include "protocol/club.h"
#include "protocol/read_fields.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/rankings.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/parts/show_text.h"
#include "widgets/players/rank_row_part.h"

namespace game::rankings {
namespace {

// Screens that show one ranking and nothing else.
template <const auto& id>
class OneRankingPanel : public PanelOf<id> {
 protected:
  Field<ServerRanking> ranking{"ranking"};
};

class UIFbRankPanel : public OneRankingPanel<panels::FbRankPanel> {
 public:
  void OnOpen() override { ranking->Ask(ERankingType::FbRanking); }
};
class UIEliteCopyRankPanel : public OneRankingPanel<panels::EliteCopyRankPanel> {
 public:
  void OnOpen() override { ranking->Ask(ERankingType::EliteCopyRanking); }
};
// Any ranking; the level's, if none is asked for.
class UIRankingPanel : public OneRankingPanel<panels::RankingPanel> {
 public:
  void OnOpen(int32_t type) override {
    ranking->Ask(type == 0 ? ERankingType::LevelRanking : ERankingType{type});
  }
};

// A ranking of the whole server, or of the players in the player's own bracket of the arena.
struct Tab {
  // The type that is really requested; for a bracket's tab it differs from `asked`.
  ERankingType type;
  std::string_view name;
  ERankingType asked = type;  // what leads here, in whichever bracket the player is
};

// The bracket's tabs come first, then the table's in its own order. The list depends on the
// player's bracket and on opened functions, so it is built anew whenever it is needed and an index
// into an older one may no longer fit.
std::vector<Tab> Tabs() {
  constexpr int32_t kClubs = 7, kClubFunction = 29, kBrackets = 3, kNoTab = 1;
  // The types of a bracket follow each other from the lowest on.
  using enum ERankingType;
  constexpr Tab kOfBracket[] = {
      {FightPowerLowRanking, "Ranking_Power"},   {PveStarsLowRanking, "Ranking_Stars"},
      {HeroFightLowRanking, "Ranking_Hero"},     {EquipLowRanking, "Ranking_Equipment"},
      {OrnamentLowRanking, "Ranking_Ornaments"}, {PvpLowRanking, "Ranking_Arena"}};
  std::vector<Tab> tabs;
  const int32_t bracket = RoleDataCenter::War().rankLv;
  // Outside 1 to 3 there are no bracket tabs. A bracket of 0 would otherwise count back to the
  // type before the lowest one.
  if (bracket >= 1 && bracket <= kBrackets) {
    for (const Tab& tab : kOfBracket) {
      // In bracket 3 the power tab requests FightPowerLowRanking + 2 but keeps
      // FightPowerLowRanking as `asked`, so callers can name the lowest type without knowing the
      // bracket. This holds only while the enum keeps a bracket's types next to each other.
      tabs.push_back({ERankingType{static_cast<int32_t>(tab.type) + bracket - 1}, tab.name, tab.type});
    }
  }
  for (const RankTemplateVO& row : RankTemplateVODataCenter::All()) {
    // The clubs' ranking gets no tab until the club function is opened; ShowTabs adds it when that
    // happens.
    if (row.rankTAG == kNoTab || (row.rankID == kClubs && !RoleDataCenter::IsFunctionOpened(kClubFunction)))
      continue;
    tabs.push_back({ERankingType{row.rankType}, row.rankNameID});
  }
  return tabs;
}

// The hero whom a place is about, if it is one.
class RankedHero : public RankRowPart {
 public:
  void Show(const MessageRecord& entry, int64_t) override {
    ShowHero(static_cast<int32_t>(ReadNumber(entry, {"heroId"})));
  }
  // The own row comes without an entry to read a hero from, so the player's strongest hero is
  // looked up here. Of several with equal power the first is taken.
  void ShowOwn(int64_t) override {
    const auto type = node().GetComponentInParent<ServerRanking>()->asked();
    // Compares by the enum's order, so the brackets' hero rankings must stay in one run.
    const bool is_of_heroes =
        ERankingType::HeroFightLowRanking <= type && type <= ERankingType::HeroFightAdvanceRanking;
    const HeroList& heroes = HeroQueries::GetAllHero();
    const auto best = std::ranges::max_element(
        heroes, {}, [](const auto& hero) { return hero->heroServerData->fightPower; });
    const bool has_hero = is_of_heroes && best != heroes.end();
    // Passing 0 hides the portrait in rankings that aren't about heroes, and when the player has
    // no hero.
    ShowHero(has_hero ? (*best)->heroServerData->heroId : 0);
    if (has_hero) NameOwnHero(**best);
  }

 private:
  void ShowHero(int32_t id) {
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(id, false);
    hero_->node().SetActive(hero != nullptr);
    if (hero) hero_->SetPortrait(*hero);
  }
  // Below the player's name, where the entries of the others name theirs.
  void NameOwnHero(const HeroData& hero) {
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero.heroServerData->heroId, false);
    const auto detail = node().GetComponentInParent<RankRow>()->node().FindInTree("detail");
    if (row && detail)
      part::ShowText(detail->GetComponent<UILabel>(),
                     {Join(TextOf(row->nameType), " ", TextOf("Level_Short", hero.heroServerData->lv))});
  }

  Field<HeroPortraitCtrl> hero_{"hero"};
};

// The tab of a ranking.
class RankingTabItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    name_->SetText(TextOf(Data<Tab>()->name));
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { mark_->SetActive(selected); }

 private:
  Field<UILabel> name_{"tabName"};
  Field<Node> mark_{"selected"};
};

// All rankings, a tab each. Opens with the type of one, or the first.
class UITotalRankingPanel : public PanelOf<panels::TotalRankingPanel> {
 public:
  void OnOpen(int32_t wanted) override {
    const std::vector<Tab> tabs = Tabs();
    // Searched by `asked`, not by `type`, so a caller's lowest-bracket type finds the tab of the
    // player's own bracket. An unknown type, or a 0 that matches no tab, ends at the first tab.
    const auto first = std::ranges::find(tabs, ERankingType{wanted}, &Tab::asked);
    ranking_->ranking().onTap = {this, &UITotalRankingPanel::OnEntry};
    tabs_->SetItemCallbackAction({this, &UITotalRankingPanel::OnTab});
    // The grid needs its list before Select, which reads the tab back from it by index.
    tabs_->SetInfoList(tabs, tab_, {.bResetPos = true});
    Select(first == tabs.end() ? 0 : static_cast<int>(first - tabs.begin()));
    Watch(EmDataType::NEW_FUNCTION_OPEN, &UITotalRankingPanel::ShowTabs);
  }

 private:
  void ShowTabs() {
    const std::vector<Tab> tabs = Tabs();
    tabs_->SetInfoList(tabs, tab_);
    // A new tab can shift the others, so the shown ranking is found again by its real type rather
    // than by its old index. If it has gone, no tab is notified.
    const auto shown = std::ranges::find(tabs, ranking_->asked(), &Tab::type);
    if (shown != tabs.end()) tabs_->NotifySelect(static_cast<int>(shown - tabs.begin()));
  }
  void OnTab(UISuperGridItemCtrl& cell) { Select(cell.nDataIndex); }
  void Select(int index) {
    const auto tab = tabs_->GetBaseData<Tab>(index);
    // There is no data if the list is empty, and then nothing is asked for.
    if (!tab) return;
    tabs_->SelectItem(index);
    ranking_->Ask(tab->type);
  }

  void OnEntry(const Shared<MessageRecord>& entry) {
    // Players' entries are RankInfo records with a role key; the rest are clubs, known by their
    // `id`. The place's hero is set as the default before the player's details are requested.
    if (entry.Is<RankInfo>()) {
      formation::SetDefaultShowHeroID(static_cast<int32_t>(ReadNumber(*entry, {"heroId"})));
      OtherPlayerDataCenter::RequireOtherPlayInfo(entry.As<RankInfo>()->roleKey);
    } else {
      ClubCGMessage::CG_Show_Club_Info(ReadNumber(*entry, {"id"}), true);
    }
  }

  Field<UISuperGrid> tabs_{"tabs"};
  Field<RankingTabItem> tab_{"tab"};
  Field<ServerRanking> ranking_{"ranking"};
};

const ComponentClass<RankedHero> kHeroClass;
const ComponentClass<RankingTabItem> kTabClass;
const PanelClass<UIFbRankPanel> kFbPanel(panels::FbRankPanel);
const PanelClass<UIEliteCopyRankPanel> kEliteCopyPanel(panels::EliteCopyRankPanel);
const PanelClass<UIRankingPanel> kRankingPanel(panels::RankingPanel);
const PanelClass<UITotalRankingPanel> kTotalPanel(panels::TotalRankingPanel);

}  // namespace
}  // namespace game::rankings
