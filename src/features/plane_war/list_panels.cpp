/*
 * Each panel here registers for its event first and then asks the server for its data, so it is
 * ready when the answer comes. The shop draws from the shared state of PlaneWarDataCenter, while
 * the other panels draw straight from the answer's message. Taps on a report or on a ranked player
 * go through ShowShipOf, which opens the attribute panel with that player's id. That panel
 * remembers the id, asks for the ship and ignores answers about other ships.
 */
#include "core/deadline.h"
#include "data/items/item_tips.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/pvp/fight.h"
#include "data/role/self_uid.h"
#include "data/role/server_label.h"
#include "data_types/PlaneWarPlaneInfoRefresh.h"
#include "data_types/PlaneWarReportInfoRefresh.h"
#include "data_types/PlaneWarRewardRankInfoRefresh.h"
#include "data_types/PlaneWarShopInfoRefresh.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/plane_war/part_cells.h"
#include "features/shop/public/goods_cell.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AirshipAttributePanel.h"
#include "panels/AirshipMainPanel.h"
#include "panels/AirshipRankingPanel.h"
#include "panels/AirshipShopPanel.h"
#include "panels/AirshipWarReportPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "tables/rows/plane_war.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_attributes.h"
#include "widgets/items/item_marks.h"
#include "widgets/items/reward_list.h"
#include "widgets/parts/show.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/players/ranking.h"
#include "widgets/players/report_list.h"
#include "widgets/texts/attribute_line.h"

// The lists of the air war: its shop, the player's reports, the ranking and the values of an airship.
namespace game::plane_war {
namespace {

// Both the reports and the ranking come through here, so the activity check holds for either way
// to a ship.
void ShowShipOf(int64_t player) {
  if (Airships::CheckActivityOpen()) Open(panels::AirshipAttributePanel, player);
}

// An offer that is sold one at a time.
class AirshipGoodsCell : public shop::UIShopItemDetail {
 public:
  void SetInfo() override {
    // The base fills the cell first, and the limit is then written into promptLabel. With 3 left
    // the text gets the 3; at 0 or less it is empty.
    UIShopItemDetail::SetInfo();
    const int32_t left = Data<ShopData>()->GetCanBuyNum();
    promptLabel->SetText(left > 0 ? TextOf("SHOP_ITEM_LIMIT", left) : "");
  }
  void OnBuy() { StartRoutine(AskAndBuy()); }

 private:
  Routine AskAndBuy() {
    // Taken before the wait, so the purchase concerns the offer that was asked about even if the
    // cell gets other data meanwhile.
    const auto offer = Data<ShopData>();
    if (!CheckOne()) co_return;
    // The cost shown is that of one piece and must match the amount passed to Buy.
    const auto asking = Ask(BuyQuestion(offer->Goods()), offer->CostOf(1));
    const bool agreed = co_await asking;
    if (agreed) offer->Buy(1);
  }
};

// What the coins of the war buy.
class UIPlaneWarShopPanel : public PanelOf<panels::AirshipShopPanel> {
 public:
  void OnOpen(int32_t tab) override {
    tabs_->OnTabSelected = [this](int) { Redraw(); };
    tabs_->SelectTab(tab);
    Watch(EmDataType::PlaneWarShopInfoRefresh, &UIPlaneWarShopPanel::Redraw);
    AskWith(&UIPlaneWarShopPanel::Ask);
  }

 private:
  void Ask() { CrossplaneCGMessage::CG_Show_CrossPlane_Shop(); }
  void Redraw() {
    // Tabs map to consecutive shop types: tab 0 asks for type 33 and tab 2 for type 35. The order
    // of the tabs must therefore follow the types.
    constexpr int32_t kFirstShop = 33;
    goods_->SetInfoList(Airships::GetShopDataByType(kFirstShop + tabs_->curSelect()), cell_);
  }

  Field<UITabCtrl> tabs_{"tabs"};
  Field<UISuperGrid> goods_{"goodsGrid"};
  Field<AirshipGoodsCell> cell_{"goods"};
};

// The player's latest air fights.
class UIPlaneWarReportPanel : public PanelOf<panels::AirshipWarReportPanel> {
 public:
  void OnOpen() override {
    reports_->onReplay = &UIPlaneWarReportPanel::Replay;
    reports_->onTap = [](const ReportLine& line) { ShowShipOf(ReportOf(line)->enemyUniqueHumanId); };
    Listen(EmDataType::PlaneWarReportInfoRefresh, &UIPlaneWarReportPanel::ShowReports);
    about_->SetText(TextOf("airShip125", ConstantsOrZero<airShipConsTemplateVO>().personalBattleNum));
    AskWith(&UIPlaneWarReportPanel::Ask);
  }

 private:
  void Ask() { CrossplaneCGMessage::CG_Show_CrossPlane_Report(); }
  // Recovers the report from the line's general entry. This relies on ShowReports, which puts the
  // received report there and the renamed copy into rival.
  static Shared<CrossPlaneReportRData> ReportOf(const ReportLine& line) {
    return line.entry.As<CrossPlaneReportRData>();
  }
  static void Replay(const ReportLine& line) {
    if (!Airships::CheckActivityOpen()) return;
    const auto report = ReportOf(line);
    // BeginFight is an argument of this call, so it runs before the request is made. The same
    // combatBackKey goes into both, and back names the report panel with the main panel below it.
    CrossplaneCGMessage::CG_CrossPlane_PlayReport(
        report->combatBackKey, true,
        BeginFight({.pvpType = EmPVPType::Airfight,
                    .back = {.panel = panels::AirshipWarReportPanel, .below = panels::AirshipMainPanel},
                    .report = report->combatBackKey,
                    .isWon = report->isWin == 1}));
  }
  // Names tell the server, since the rivals come from all of them.
  static Shared<CrossPlaneReportRData> RivalOf(const CrossPlaneReportRData& report) {
    // Works on a copy, so the server's name is added for display only and the received report
    // keeps the plain name.
    const auto rival = MakeShared<CrossPlaneReportRData>(report);
    rival->enemyName = Join(report.enemyName, " (", MUtils::ServerIdFormatString(report.enemyServerId), ')');
    return rival;
  }
  void ShowReports(const Shared<GC_Show_CrossPlane_Report_Msg>& answer) {
    constexpr int32_t kOwnAttack = 0;  // a reportType
    std::vector<ReportLine> lines;
    for (const auto& report : ItemsOf(answer->crossPlaneReportList)) {
      // A reportType of 0 is the player's own attack, and any other value gets the second text.
      const std::string kind = TextOf(report->reportType == kOwnAttack ? "airShip110" : "airShip111");
      lines.push_back({.entry = report,
                       .rival = RivalOf(*report),
                       .won = report->isWin == 1,
                       .outcome = Join(kind, "\n", ReportLine::PointsText(report->changeScore)),
                       .age = ServerNow() - report->battleTime});
    }
    reports_->Show(std::move(lines));
  }

  Field<ReportList> reports_{"reports"};
  Field<UILabel> about_{"about"};
};

// The best airships, and what scores bring.
class UIPlaneWarRewardPanel : public PanelOf<panels::AirshipRankingPanel> {
 public:
  void OnOpen() override {
    // Empties the ranking so that no earlier entries stand there until the answer arrives.
    ranking_->Clear();
    ranking_->onTap = [](const Shared<MessageRecord>& entry) {
      ShowShipOf(entry.As<CrossPlaneRankNData>()->uniqueHumanId);
    };
    tabs_->SelectTab(0);
    Listen(EmDataType::PlaneWarRewardRankInfoRefresh, &UIPlaneWarRewardPanel::ShowAnswer);
    AskWith(&UIPlaneWarRewardPanel::Ask);
  }

 private:
  void Ask() { CrossplaneCGMessage::CG_Show_CrossPlane_Rank(); }
  using Bands = Shared<List<Shared<CrossPlaneRewardNData>>>;

  static std::vector<RewardLine> LinesOf(const Bands& bands) {
    std::vector<RewardLine> lines;
    for (const auto& band : ItemsOf(bands)) {
      // A negative endScore marks a band without an upper limit. A band from 1000 to 1999 is
      // titled with both numbers, one from 2000 to -1 with only the 2000.
      lines.push_back({.title = band->endScore < 0 ? TextOf("airShip131", band->startScore)
                                                   : TextOf("Text_Range", band->startScore, band->endScore),
                       .rewards = band->rewardDataList});
    }
    return lines;
  }
  void ShowAnswer(const Shared<GC_Show_CrossPlane_Rank_Msg>& answer) {
    ranking_->Show(answer->crossPlaneRankList, &CrossPlaneRankNData::score);
    // The player's own rank can be null in the answer, and then nothing is shown for it.
    if (const auto& own = answer->myCrossPlaneRank) ranking_->ShowOwn(own);
    final_->Show(LinesOf(answer->finalRewardList));
    daily_->Show(LinesOf(answer->dailyRewardList));
  }

  Field<UITabCtrl> tabs_{"tabs"};
  Field<Ranking> ranking_{"ranking"};
  Field<RewardList> final_{"finalRewards"}, daily_{"dailyRewards"};
};

// Ties an attribute's kind, which gives its name and icon, to the member of HeroAttributeBean that
// holds its value. With is_chance set, the value is written by ChanceText and not as a plain
// number.
struct ShipAttribute {
  EmHeroAttributes kind;
  int32_t HeroAttributeBean::*value;
  bool is_chance = false;
};
// The order matters: entry i fills the i-th AttributeLine found in the panel. An entry added here
// needs a line there too, or it is not shown.
constexpr ShipAttribute kShipAttributes[] = {{EmHeroAttributes::Attack, &HeroAttributeBean::attack},
                                             {EmHeroAttributes::PhyDefense, &HeroAttributeBean::armor},
                                             {EmHeroAttributes::HP, &HeroAttributeBean::hp},
                                             {EmHeroAttributes::SPEED, &HeroAttributeBean::speed},
                                             {EmHeroAttributes::Critical, &HeroAttributeBean::crit, true},
                                             {EmHeroAttributes::Dodge, &HeroAttributeBean::dodge, true}};

// A player's airship in numbers.
class UIPlaneWarPlaneTipsPanel : public PanelOf<panels::AirshipAttributePanel> {
 public:
  void OnOpen(int64_t player) override {
    // Must be set before AskWith, because Ask sends this id and ShowShip compares answers with it.
    player_ = player;
    // Hidden until the right answer arrives, so values of a ship shown earlier are not taken for
    // this one's.
    contents_->SetActive(false);
    parts_->SetItemCallbackAction([](UISuperGridItemCtrl& cell) {
      MUtils::ShowItemPoptips(EItemType::PlaneWarEquipment, cell.Data<Part>()->equipmentId, &cell.node());
    });
    Listen(EmDataType::PlaneWarPlaneInfoRefresh, &UIPlaneWarPlaneTipsPanel::ShowShip);
    AskWith(&UIPlaneWarPlaneTipsPanel::Ask);
  }

 private:
  void Ask() { CrossplaneCGMessage::CG_Show_Plane_Detail(player_); }
  void ShowShip(const Shared<GC_Show_Plane_Detail_Msg>& ship) {
    // An answer for a ship asked about earlier can still come in after another player's was
    // opened; it is dropped here.
    if (ship->uniqueHumanId != player_) return;
    contents_->SetActive(true);
    // A local PlaneData given only this ship's level, so that the slots counted below are those of
    // the ship shown and not of the player's own.
    PlaneData places;
    places.planeTempDatas = airShipLvlTemplateVODataCenter::GetTemplateVO(ship->planeId, true);
    if (const auto level = places.planeTempDatas) {
      picture_->SetTexture(level->icon);
      part::ShowStars(*stars_, level->star);
    }
    const HeroAttributeBean& values = *ship->heroAttributeBean;
    power_->SetText(Format("{0:N0}", values.fightPower));
    const auto lines = attributes_->GetComponentsInChildren<AttributeLine>(Inactive::Include);
    // Stops at the shorter of the two, so neither the lines nor the table is read past its end.
    for (size_t i = 0; i < std::min(lines.size(), std::size(kShipAttributes)); ++i) {
      const auto& [kind, member, is_chance] = kShipAttributes[i];
      const int32_t value = values.*member;
      // The text's key is built from the number of the kind: a kind of 5 would read
      // "propertyName5".
      lines[i]->Show(TextOf(Join("propertyName", static_cast<int32_t>(kind))),
                     is_chance ? ChanceText(value) : Format("{0:N0}", value), "",
                     MUtils::GetAttrIconID(kind));
    }
    // Talents absent from the answer are not visited below, so all labels start at 0 and lose any
    // earlier number.
    for (const auto& label : talents_) label->SetText("0");
    for (const auto& talent : ItemsOf(ship->crossPlaneTalentList)) {
      // Talent types count from 1 and labels from 0, so type 2 goes to label 1. A type without a
      // label is skipped.
      if (const auto label = EntryAt(talents_, talent->type - 1)) label->SetText(Join(talent->num));
    }
    PlaneParts parts;
    for (const auto& fitted : ItemsOf(ship->crossPlanePartList)) {
      // Leaves out parts in seats that this level does not have for their type: with 2 slots,
      // seats 1 and 2 are kept and seat 3 is dropped.
      if (fitted->partSeat > places.GetEquipmentSoltNumByType(fitted->type)) continue;
      const auto part = parts.emplace_back(MakeShared<Part>());
      part->equipmentId = fitted->partId;
      part->equipmentType = fitted->type;
      // Here equipmentStatus carries the seat, which the sort below relies on.
      part->equipmentStatus = fitted->partSeat;
      part->equipmentGroup = fitted->sonType;
      part->equipmentTempDatas = airShipArmsTemplateVODataCenter::GetTemplateVO(fitted->partId, true);
    }
    // Orders by type and then by seat, whatever the order in the answer: (2, 1), (1, 2), (1, 1)
    // becomes (1, 1), (1, 2), (2, 1).
    std::ranges::stable_sort(
        parts, {}, [](const auto& part) { return std::pair(part->equipmentType, part->equipmentStatus); });
    parts_->SetInfoList(parts, part_);
  }

  int64_t player_ = 0;
  Field<Node> contents_{"contents"}, stars_{"stars"};
  Field<UITextureCtrl> picture_{"shipPicture"};
  Field<UILabel> power_{"power"};
  Field<Node> attributes_{"attributes"};
  Field<std::vector<Ref<UILabel>>> talents_{"talents"};
  Field<UISuperGrid> parts_{"parts"};
  Field<PartItem> part_{"shipPart"};
};

const ComponentClass<AirshipGoodsCell, &AirshipGoodsCell::OnBuy> kGoodsClass;
const PanelClass<UIPlaneWarShopPanel> kShopPanel(panels::AirshipShopPanel);
const PanelClass<UIPlaneWarReportPanel> kReportPanel(panels::AirshipWarReportPanel);
const PanelClass<UIPlaneWarRewardPanel> kRankingPanel(panels::AirshipRankingPanel);
const PanelClass<UIPlaneWarPlaneTipsPanel> kShipPanel(panels::AirshipAttributePanel);
const PanelSample kShopSample(panels::AirshipShopPanel, {.player = "veteran"});
const PanelSample kReportSample(panels::AirshipWarReportPanel, {.player = "veteran"});
const PanelSample kRankingSample(panels::AirshipRankingPanel, {.player = "veteran"});
// OnOpen needs a player's id, so this sample passes the player's own. It is read inside a
// function, when the arguments are asked for, and not while this constant is being built.
const PanelSample kShipSample(panels::AirshipAttributePanel,
                              {.player = "collector", .args = [] { return Args{MUtils::GetSelfUID()}; }});

}  // namespace
}  // namespace game::plane_war
