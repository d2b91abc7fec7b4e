/*
 * Three panels about one verse. The detail panel shows its holder and leads to the fight, the box
 * and the other two panels, which show the box's rewards and the record fights. The detail and
 * reward panels are handed the same shared OneLevelData, so a box record stored by one is there
 * for the other. The report panel gets only a level id and asks the server for its fights. A ready
 * box is collected by a routine that plays the effect first and sends the request afterwards.
 */
#include "data/formation/common_formation.h"
#include "data_types/LostBattleHymnBattlefieldReport.h"
#include "data_types/LostBattleHymnUpdateData.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/battle_hymn/rules.h"
#include "features/formation/public/formation.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/LostBattleHymnRewardPanel.h"
#include "panels/LostBattleHymnTaskPanel.h"
#include "panels/UILostBattleHymnDetailPanel.h"
#include "protocol/send.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/battle_hymn.h"
#include "tables/rows/heroes.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/items/award_grid.h"
#include "widgets/players/report_list.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/stage/model.h"
#include "widgets/stage/stand_figure.h"

namespace game::battle_hymn {
namespace {

// A verse: who holds it, what is told of it, and the box that it leaves to whoever wins.
class LostBattleHymnLevelDetailPanel : public PanelOf<panels::UILostBattleHymnDetailPanel> {
 public:
  // StopRoutines comes first because OpenBox reads level_ only after its wait. A run left over
  // from another verse would otherwise ask for the reward of this one.
  void OnOpen(Shared<OneLevelData> level) override {
    StopRoutines();
    // Without a run to wait for, the first click on a ready box can start one at once.
    opening_ = nullptr;
    level_ = level;
    const elegyOutpostTemplateVO& row = *level->levelData;
    levelName->SetText(TextOf(row.outpostName));
    const bool is_won = level->state == OutpostState::Won;
    descriptionLabel->SetText(TextOf(is_won ? row.describe2 : row.describe1));
    fightBtn->SetActive(level->state == OutpostState::Current);
    rewardTip->SetActive(!is_won);
    // The hero's looks and the team's level come from two lookups by the same robot id. If either
    // is missing, neither the theatre nor the skills are touched.
    const auto team = Hymn::GetElegyRobotData(row.robotID);
    if (const auto hero = Hymn::GetHeroData(row.robotID); hero && team) {
      theatre->Show(*hero, EmModelDisplayType::LostBattleHymnDetail);
      DisplayModelManager::PlayHeroBornSound(hero->heroID);
      skills->Show(hero->heroID, team->lv);
    }
    // OnRecord handles records that arrive later; ShowBox draws from what the verse already has.
    Listen(EmDataType::LostBattleHymnUpdateData, &LostBattleHymnLevelDetailPanel::OnRecord);
    ShowBox();
  }
  // The page under this panel is in sight again now, so the book may celebrate a verse that was
  // won meanwhile.
  void OnClose() override { ScreenSlot<Book>::Call(&Book::Celebrate); }

  // The callback keeps the level's id by value, so the fight that follows a save is for the verse
  // that was clicked, whatever the panel shows by then.
  void OnClickFight() {
    const int32_t level = level_->levelData->ID;
    // The same team as in the climbing tower.
    formation::Open({.tag = std::string(CommonFormation::PVPClimbTowerTag),
                     .onSaved = [level] { Hymn::Fight(level); },
                     .opponent = Hymn::State().CurrentRobotData,
                     .closeAfterSave = false});
  }
  // Only a ready box is collected. A closed or opened one leads to the list of its rewards
  // instead. While a run of OpenBox isn't done, further clicks do nothing, so one box isn't asked
  // for twice.
  void OnClickBox() {
    if (BoxOf(*level_) != kReady) return Open(panels::LostBattleHymnRewardPanel, level_);
    if (!opening_ || opening_->Done()) opening_ = StartRoutine(OpenBox());
  }
  void OnClickBattlefiedReport() { Open(panels::LostBattleHymnTaskPanel, level_->levelData->ID); }

 private:
  // The request goes out after 1.4 seconds of the effect, so closing or reopening the panel before
  // that can still change what is sent.
  Routine OpenBox() {
    constexpr double kOpening = 1.4;  // seconds
    boxOpenEffect->Play();
    co_await Seconds(kOpening);
    const auto asking =
        Send(ElegyCGMessage::CG_Request_Elegy, int32_t{kReward}, level_->levelData->ID, List<int64_t>());
    co_await asking;
    // A new record stops the effect through ShowBox, but a request may end without one, and then
    // this line does it.
    boxOpenEffect->Stop();
  }
  // Records of other verses arrive here too and must not be stored in this one. The redraw is
  // harmless for them, since it reads only level_.
  void OnRecord(const Shared<ElegyHistoryBean>& record) {
    if (record && record->passId == level_->levelData->ID) level_->levelRewardData = record;
    ShowBox();
  }
  // Closed and ready boxes share the violet chest, and the dot tells them apart.
  void ShowBox() {
    const BoxState box = BoxOf(*level_);
    boxOpenEffect->Stop();
    chest->SetSprite(box == kOpened ? "items/chest_open" : "items/chest_violet");
    boxDot->SetActive(box == kReady);
    // Indexed by BoxState, so the order must stay closed, ready, opened. BoxOf returns nothing
    // outside these three, which keeps the index in range.
    constexpr std::string_view kTexts[] = {"elegy_box_closed", "elegy_box_ready", "elegy_box_opened"};
    boxLabel->SetText(TextOf(kTexts[box]));
  }

  Field<HeroTheatre> theatre{"theatre"};
  Field<HeroSkillCells> skills{"skills"};
  Field<UILabel> levelName{"title"}, descriptionLabel{"description"}, boxLabel{"boxLabel"};
  Field<UISprite> chest{"chest"};
  Field<Node> fightBtn{"fightBtn"}, rewardTip{"rewardTip"}, boxDot{"boxDot"};
  Field<UIParticleEffect> boxOpenEffect{"boxOpenEffect"};
  Shared<OneLevelData> level_;
  Shared<RoutineRun> opening_;
};

// Leaves the figure as it is if the robot has no hero.
void StandHolder(UIModel& guest, const OneLevelData& level) {
  if (const auto hero = Hymn::GetHeroData(level.levelData->robotID)) StandHero(guest, hero->heroID);
}

// What the box of a verse may bring, or has brought.
class LostBattleHymnRewardPanel : public PanelOf<panels::LostBattleHymnRewardPanel> {
 public:
  void OnOpen(Shared<OneLevelData> level) override {
    StandHolder(*guest, *level);
    // The note on chances is for verses still to be won.
    labelTipText->SetActive(level->state != OutpostState::Won);
    awards->ShowAwards(level->GetRewardData());
  }

 private:
  Field<UIModel> guest{"guest"};
  Field<Node> labelTipText{"chances"};
  Field<AwardGridCtrl> awards{"awards"};
};

// Who has won a verse fastest, and who with the weakest team. Both fights can be watched.
class LostBattleHymnBattlefieldReportPanel : public PanelOf<panels::LostBattleHymnTaskPanel> {
 public:
  // level_ must be set before AskWith, because Ask sends it. The empty list clears the lines of a
  // verse shown earlier until the answer is there.
  void OnOpen(int32_t level) override {
    level_ = level;
    if (const auto verse = Hymn::GetLevelDataByLevelID(level)) StandHolder(*guest, *verse);
    reports->Show({});
    reports->onReplay = {this, &LostBattleHymnBattlefieldReportPanel::Replay};
    Listen(EmDataType::LostBattleHymnBattlefieldReport, &LostBattleHymnBattlefieldReportPanel::ShowReports);
    AskWith(&LostBattleHymnBattlefieldReportPanel::Ask);
  }

 private:
  void Ask() { ElegyCGMessage::CG_Request_Elegy(kReports, level_, {}, true); }
  // Gives at most two lines, the fastest fight before the one with the weakest team, and an empty
  // list if nobody has won yet.
  void ShowReports(const Shared<GC_Elegy_Report_Msg>& answer) {
    std::vector<ReportLine> lines;
    // The age is kept from going below zero: with a server time of 1000 and a pass time of 1003 it
    // is 0, not -3.
    const auto add = [&](const Shared<ElegyVideoBean>& video, std::string_view text) {
      // A record without a player's id stands for no fight and gets no line.
      if (video && video->roleId > 0)
        lines.push_back({.entry = video,
                         .won = true,
                         .outcome = TextOf(text),
                         .age = std::max<int64_t>(ServerNow() - video->passTime, 0)});
    };
    add(answer->fastVideo, "elegyVideo2");
    add(answer->lowFightVideo, "elegyVideo3");
    reports->Show(std::move(lines));
  }
  // The cast holds because ShowReports puts nothing but ElegyVideoBean into the entries.
  void Replay(const ReportLine& line) { Hymn::Replay(level_, *line.entry.As<ElegyVideoBean>()); }

  Field<UIModel> guest{"guest"};
  Field<ReportList> reports{"reports"};
  int32_t level_ = 0;
};

// Handed to the samples as a function, so the current verse is looked up when it is called and not
// while the constants below are set up.
Args SampleVerse() { return {Hymn::GetLevelDataByLevelID(Hymn::State().CurrentLevelID)}; }

const PanelClass<LostBattleHymnLevelDetailPanel, &LostBattleHymnLevelDetailPanel::OnClickFight,
                 &LostBattleHymnLevelDetailPanel::OnClickBox,
                 &LostBattleHymnLevelDetailPanel::OnClickBattlefiedReport>
    kDetailPanel(panels::UILostBattleHymnDetailPanel);
const PanelClass<LostBattleHymnRewardPanel> kRewardPanel(panels::LostBattleHymnRewardPanel);
const PanelClass<LostBattleHymnBattlefieldReportPanel> kReportPanel(panels::LostBattleHymnTaskPanel);
const PanelSample kDetailSample(panels::UILostBattleHymnDetailPanel,
                                {.player = "veteran", .before = AskForHymn, .args = SampleVerse});
const PanelSample kRewardSample(panels::LostBattleHymnRewardPanel,
                                {.player = "veteran", .before = AskForHymn, .args = SampleVerse});
// Needs no book data first, since OnOpen goes without the guest if the verse isn't known.
const PanelSample kReportSample(panels::LostBattleHymnTaskPanel,
                                {.player = "veteran", .args = [] { return Args{1}; }});

}  // namespace
}  // namespace game::battle_hymn
