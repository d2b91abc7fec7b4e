/*
 * Lists what happened in the mines, with one tab for the player's own entries and one for
 * everybody's. Ask requests the log for the chosen tab, and the answer comes back as one of two
 * events, whose handlers fill separate grids from the same type of message. EntriesOf drops
 * entries whose mine isn't in the tables, and the cells rely on that when they use the mine's row.
 * From an own entry the player can watch the fight or, after a lost mine, strike back; both set
 * the way back to the map with FightAt.
 */
#include <algorithm>

#include "data/items/cost.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data_types/GrabMyMail.h"
#include "data_types/GrabOtherMail.h"
#include "data_types/OccupyMineSuccess.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "features/mine_raids/raid_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/GrabMineMessagePanel.h"
#include "panels/GrabMinePanle.h"
#include "protocol/pvp.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"

namespace game::mine_raids {
namespace {

// A fight for an entry's mine, from which the player comes back to its page of the map.
Fight FightAt(const MineLogData& entry, std::string report = {}) {
  // Without a row for the mine, the way back leads to page 1 of area 1.
  const auto mine = StaticDataCenter::GetMineDataByID(entry.mineId);
  return {.back = {panels::GrabMinePanle, {mine ? mine->tab : 1, mine ? mine->areaid : 1}},
          .report = std::move(report)};
}

// Something that has happened to the player in a mine.
class GrabMineMessageMyItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<MineLogData>();
    const auto mine = StaticDataCenter::GetMineDataByID(entry->mineId);
    title->SetText(TextOf(Join("GrabMain_Mail_Status", entry->status)));
    age->SetText(MUtils::GetTimeDesc(entry->createTime));
    content->SetText(LogText(*entry, *mine));
    // Striking back needs an attack that cost the player a mine of his own, and an attacker to
    // name in the request, so an entry with uid 0 offers none. OnFightBtnClicked relies on the
    // price that is set here.
    const bool may_fight_back =
        entry->status == kAttacked && OwnedMine(*entry) && WasLost(*entry) && entry->handelUid != 0;
    revenge->SetActive(may_fight_back);
    if (may_fight_back) price->Show(Cost{EItemType{mine->costtype}, 0, mine->costnum});
    replay->SetActive(entry->videoId > 0);
  }
  void OnViewVideoBtnClicked() {
    const auto entry = Data<MineLogData>();
    constexpr int32_t kRaidReport = 0;  // a kind of fight report
    Fight fight = FightAt(*entry, Join(entry->videoId));
    // An attack that took the mine is a win in the report but a defeat for the player, so isWon
    // becomes false.
    if (entry->status == kAttacked) fight.isWon = !WasLost(*entry);  // the attacker has the report's result
    PvpCGMessage::CG_PVP_Battle_Report(kRaidReport, entry->videoId, true, BeginFight(std::move(fight)));
  }
  void OnFightBtnClicked() {
    const auto entry = Data<MineLogData>();
    const auto mine = StaticDataCenter::GetMineDataByID(entry->mineId);
    // The cost is checked first; RefuseSecondIn is asked only when the player can pay. Either one
    // can end the tap before anything is sent.
    if (!price->cost().Check() || RefuseSecondIn(mine->areaid)) return;
    MineCGMessage::CG_Mine_BeatBack(entry->mineId, entry->handelUid, true, BeginFight(FightAt(*entry)));
  }

 private:
  Field<UILabel> title{"entryTitle"};
  Field<UILabel> age{"age"};
  Field<UILabel> content{"entryText"};
  Field<Node> revenge{"revengePart"};
  Field<PriceCtrl> price{"price"};
  Field<Node> replay{"replay"};
};

// Something that has happened to others.
class GrabMineMessageOtherItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<MineLogData>();
    const auto mine = StaticDataCenter::GetMineDataByID(entry->mineId);
    age->SetText(MUtils::GetTimeDesc(entry->createTime));
    // The names in the entry go through EscapeMarkup, so that markup inside them shows as plain
    // text; the mine's name comes from the tables.
    content->SetText(TextOf("GrabMain_Mail_OtherMsg", EscapeMarkup(entry->handelName),
                            EscapeMarkup(entry->eventName), PlaceText(*mine), TextOf(mine->name)));
  }

 private:
  Field<UILabel> age{"age"};
  Field<UILabel> content{"entryText"};
};

// The news of the mines: the player's own, and everybody's.
class GrabMineMessagePanel : public PanelOf<panels::GrabMineMessagePanel> {
 public:
  void OnOpen() override {
    // The handlers are registered before the first tab is selected, since that selection leads to
    // the first request.
    Listen(EmDataType::GrabMyMail, &GrabMineMessagePanel::ShowOwn);
    Listen(EmDataType::GrabOtherMail, &GrabMineMessagePanel::ShowOthers);
    // A mine taken while the log is open asks for the chosen tab again.
    Listen(EmDataType::OccupyMineSuccess, &GrabMineMessagePanel::Ask);
    tabs->OnTabSelected = [this](int) { AskWith(&GrabMineMessagePanel::Ask); };
    tabs->SelectTab(0);
  }

 private:
  // Tab 0 asks for log 1 and tab 1 for log 2. The tab is read from the control, so that the event
  // above can call this without knowing it.
  void Ask() { MineCGMessage::CG_Mine_LogData(tabs->curSelect() + 1); }
  // The latest first. A mine that the tables have lost has no news.
  static std::vector<Shared<MineLogData>> EntriesOf(const GC_Mine_MyLog_Msg& answer) {
    std::vector<Shared<MineLogData>> entries;
    for (const auto& entry : ItemsOf(answer.logList)) {
      if (StaticDataCenter::GetMineDataByID(entry->mineId)) entries.push_back(entry);
    }
    // Entries of the same time stay in the order they came: times 10, 30, 30 become 30, 30, 10
    // with the two 30s not swapped.
    std::ranges::stable_sort(entries, std::greater(), [](const auto& entry) { return entry->createTime; });
    return entries;
  }
  void ShowOwn(const Shared<GC_Mine_MyLog_Msg>& answer) {
    ownLog->SetInfoList(EntriesOf(*answer), ownEntry, {.varyH = true});
  }
  void ShowOthers(const Shared<GC_Mine_MyLog_Msg>& answer) {
    othersLog->SetInfoList(EntriesOf(*answer), othersEntry, {.varyH = true});
  }

  Field<UITabCtrl> tabs{"tabs"};
  Field<UISuperGrid> ownLog{"ownLog"};
  Field<GrabMineMessageMyItem> ownEntry{"ownEntry"};
  Field<UISuperGrid> othersLog{"othersLog"};
  Field<GrabMineMessageOtherItem> othersEntry{"othersEntry"};
};

const ComponentClass<GrabMineMessageMyItem, &GrabMineMessageMyItem::OnViewVideoBtnClicked,
                     &GrabMineMessageMyItem::OnFightBtnClicked>
    kOwnEntryClass;
const ComponentClass<GrabMineMessageOtherItem> kOthersEntryClass;
const PanelClass<GrabMineMessagePanel> kLogPanel(panels::GrabMineMessagePanel);
const PanelSample kLogSample(panels::GrabMineMessagePanel, {.player = "veteran"});

}  // namespace
}  // namespace game::mine_raids
