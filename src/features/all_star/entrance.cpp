/*
 * Shows the four sections of the championship between servers and leads to their screens. Tables
 * in stage order decide which door is open, which dots are followed and when cheering begins;
 * DoorOf answers the first of these both for drawing a section and for entering it. The page fills
 * its grid again on each update of the shared state, and each cell compares its section with the
 * running one. Entering works out the door anew from the current stage and may first have to wait
 * for the list of the qualified.
 */
#include "features/all_star/entrance.h"

#include <algorithm>

#include "data/go_to.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/modes.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServAllStarPopularityRankingPanel.h"
#include "panels/CrossServAllStarScorebattle_Battle.h"
#include "panels/CrossServAllStarScorebattle_Rank.h"
#include "panels/CrossServerAllStarChampionshipsMatchPanel.h"
#include "panels/CrossServerAllStarEntranceUIpanel.h"
#include "panels/CrossServerAllStarGroupPhasePanel.h"
#include "panels/CrossServerAllStarHonorPanel.h"
#include "panels/CrossServerAllStarPreheatingEndPanel.h"
#include "panels/CrossServerAllStarQualifyingPanel.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/all_star.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/named_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

// The order is shared: a cell's index chooses its section here and its lights in kLights, and the
// index plus 1 is its step in the table of texts and pictures. A change here has to be made in all
// three.
constexpr Section kSections[] = {Section::CSASSUI_Prebattle, Section::CSASSUI_Scorebattle,
                                 Section::CSASSUI_Teambattle, Section::CSASSUI_Champoinbattle};

// Where a section leads from a stage on, until its next line.
struct DoorRow {
  Section section;
  Stage from;
  SectionDoor door;
};
constexpr std::string_view kNotNow = "csaClickTips35", kGroupsAreDrawn = "csaClickTips14";
// The rows of a section must stand in rising order of stage, because DoorOf takes the last one
// that has begun. A door stays as it is until a later row replaces it, so the ranking of the
// battle for scores remains open through all later stages.
constexpr DoorRow kDoors[] = {
    {Section::CSASSUI_Prebattle, Stage::CSASS_Prebattle, {panels::CrossServerAllStarQualifyingPanel}},
    {Section::CSASSUI_Prebattle, Stage::CSASS_Prebattle_Over, {panels::CrossServerAllStarPreheatingEndPanel}},
    {Section::CSASSUI_Prebattle, Stage::CSASS_Scorebattle, {{}, kNotNow}},
    {Section::CSASSUI_Scorebattle, Stage::CSASS_Prebattle_Over, {panels::CrossServAllStarScorebattle_Rank}},
    {Section::CSASSUI_Teambattle, Stage::CSASS_Teambattle_Loot, {{}, kGroupsAreDrawn}},
    {Section::CSASSUI_Teambattle, Stage::CSASS_Teambattle_Show, {panels::CrossServerAllStarGroupPhasePanel}},
    {Section::CSASSUI_Champoinbattle,
     Stage::CSASS_Championbattle_Show,
     {panels::CrossServerAllStarChampionshipsMatchPanel}}};

// The dots of a section, each from a stage on; the first section's end with its own time.
struct DotRow {
  Section section;
  // Both ends belong to the range.
  Stage from, to;
  std::string_view key;
};
constexpr Stage kEnd = Stage::CSASS_Championbattle_Over;
constexpr DotRow kDots[] = {
    {Section::CSASSUI_Prebattle, Stage::CSASS_Prebattle, Stage::CSASS_Prebattle_Over,
     "CrossServAllStar_Prebattle_FightTimes"},
    {Section::CSASSUI_Prebattle, Stage::CSASS_Prebattle, Stage::CSASS_Prebattle_Over,
     "CrossServAllStar_prebattle_ChallengeBox"},
    {Section::CSASSUI_Teambattle, Stage::CSASS_Teambattle_Show, kEnd, "CrossServAllStar_CanBetTimes"},
    {Section::CSASSUI_Champoinbattle, Stage::CSASS_Championbattle_Show, kEnd,
     "CrossServAllStar_CanBetTimes"}};
// Each section that is asked for its dots needs a row here, since DotsOf uses the row it finds
// without a check.
constexpr std::pair<Section, Stage> kCheeringFrom[] = {
    {Section::CSASSUI_Prebattle, Stage::CSASS_Prebattle},
    {Section::CSASSUI_Scorebattle, Stage::CSASS_Scorebattle},
    {Section::CSASSUI_Teambattle, Stage::CSASS_Teambattle_Show},
    {Section::CSASSUI_Champoinbattle, Stage::CSASS_Championbattle_Show}};

// Each section has lights of its own, which rise behind its picture and glitter around it.
struct SectionLights {
  std::string_view rising, around;
};
constexpr SectionLights kLights[] = {
    {"CrossServerAllStarEntrance_SpecialEffects_green02",
     "CrossServerAllStarEntrance_SpecialEffects_green01"},
    {"CrossServerAllStarEntrance_SpecialEffects_blue02", "CrossServerAllStarEntrance_SpecialEffects_blue01"},
    {"CrossServerAllStarEntrance_SpecialEffects_red02", "CrossServerAllStarEntrance_SpecialEffects_red01"},
    {"CrossServerAllStarEntrance_SpecialEffects_yellow02",
     "CrossServerAllStarEntrance_SpecialEffects_yellow01"}};

// Before and after the fights of its section, the clock of the page tells what comes.
bool Fights(Stage stage) {
  return stage == Stage::CSASS_Prebattle || stage == Stage::CSASS_Scorebattle ||
         stage == Stage::CSASS_Teambattle || stage == Stage::CSASS_Championbattle;
}

std::string DotsOf(Section section, Stage stage) {
  std::string dots;
  for (const DotRow& row : kDots) {
    // Each key brings its own comma, so the pair for cheering can be added without looking at what
    // comes before. The groups at CSASS_Teambattle_Show thus get the dot for bets, then the two
    // for cheering.
    if (row.section == section && row.from <= stage && stage <= row.to) dots += Join(row.key, ',');
  }
  const auto cheering = std::ranges::find(kCheeringFrom, section, &std::pair<Section, Stage>::first);
  // Only the first section loses its cheering dots again. The others keep them from their first
  // stage on.
  const bool over = section == Section::CSASSUI_Prebattle && stage > Stage::CSASS_Prebattle_Over;
  if (stage < cheering->second || over) return dots;
  return dots + "CrossServAllStar_CanEncourageTimes,CrossServAllStar_EncourageReward";
}

// A section of the championship, with its time and the way to its screen.
class SectionItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const Stage stage = WorldStars::State().crtStatus;
    const Section now = WorldStars::GetUIStatus(stage);
    // Set before the table is read, so that entering still knows its section if the row is
    // missing.
    section_ = kSections[nDataIndex];
    const auto rows = AllBy<&csbTSTemplateVO::step>(nDataIndex + 1);
    if (rows.empty()) return;
    const csbTSTemplateVO& row = *rows.front();
    picture_->SetTexture(row.textureIngId);
    icon_->SetImage(row.iconID);
    KeepPlaying(*rising_, kLights[nDataIndex].rising);
    KeepPlaying(*around_, kLights[nDataIndex].around);
    name_->SetText(TextOf(row.value));
    about_->SetText(TextOf(row.explain));
    time_->SetText(Join(TextOf(row.key), row.time));

    // At the last stage nothing runs any more, which turns the final from running into over.
    const bool runs = section_ == now && stage != kEnd;
    // Before the qualifying begins no section is over. While the groups run, the two sections
    // before them are over, the groups run and the final still shows its time.
    const bool over = stage >= Stage::CSASS_Prebattle && section_ <= now && !runs;
    // A countdown that has passed is hidden at once, though the next stage may not have arrived
    // yet.
    const bool fights = runs && Fights(stage) && !WorldStars::State().statusCountDown.Passed();
    left_->node().SetActive(fights);
    left_->ShowAs("WorldStar_Left");
    if (fights) left_->StartCountDown(WorldStars::State().statusCountDown);
    over_->SetActive(over);
    time_->node().SetActive(!runs && !over);
    // Whether the player is in the battle for scores doesn't matter here: it only exchanges one
    // panel for another and never opens or closes a door.
    const bool opens = !DoorOf(section_, stage, false).panel.empty();
    // Exactly one of the two buttons is shown. A running section with an open door gets the first;
    // otherwise the second appears, disabled if there is nothing to look at.
    enter_->SetActive(runs && opens);
    look_->node().SetActive(!runs || !opens);
    look_->SetIsEnabled(opens);
    FollowDots(node(), DotsOf(section_, stage));
  }
  void SetSelectedState(bool selected) override { chosen_->SetActive(selected); }

  void OnClick() override {
    SoundClick(node(), kTapSound);
    OnEnter();
  }
  // Entering is a routine because it may have to wait for an answer.
  void OnEnter() { StartRoutine(Enter()); }

 private:
  Routine Enter() {
    // Read at the tap and not kept from the last drawing, so the door fits the stage of this
    // moment.
    const Stage stage = WorldStars::State().crtStatus;
    const SectionDoor door = DoorOf(section_, stage, WorldStars::SelfIsInScoreBattle());
    if (!door.refusal.empty()) {
      Toast(door.refusal);
      co_return;
    }
    // The list of the qualified comes with its own stage.
    if (door.panel == panels::CrossServerAllStarPreheatingEndPanel && !HasQualified()) {
      const auto asking = Send(CrossallstarCGMessage::CG_Cross_AllStar_Request_stage_info,
                               static_cast<int32_t>(Stage::CSASS_Prebattle_Over));
      co_await asking;
      if (!HasQualified()) co_return;
    }
    GoTo(door.panel);
  }

  static bool HasQualified() {
    const auto answer = WorldStars::GetPlayerPerBattle(Stage::CSASS_Prebattle_Over);
    // A missing answer and an empty list both count as not having it.
    return answer && !ItemsOf(answer->crossSucRankBean).empty();
  }

  Section section_ = Section::CSASSUI_None;
  Field<UITextureCtrl> picture_{"picture"};
  Field<UIImageCtrl> icon_{"stageIcon"};
  Field<UIParticleEffect> rising_{"rising"}, around_{"around"};
  Field<UILabel> name_{"stageName"}, about_{"stageAbout"}, time_{"stageTime"};
  Field<UICountDownTimer> left_{"stageLeft"};
  Field<Node> over_{"stageOver"}, chosen_{"chosen"}, enter_{"enter"};
  Field<UIButton3> look_{"look"};
};

// The championship between servers, from which all of its screens are reached.
class CrossServAllStarMainPanel : public PanelOf<panels::CrossServerAllStarEntranceUIpanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarMainPanel::Redraw);
  }

  void OnclickHonerBtn() {
    if (WorldStars::GetSessionCount() < 1) return Toast("csaClickTips31");
    Open(panels::CrossServerAllStarHonorPanel);
  }
  void OnClickCurryRankBtn() {
    const Stage stage = WorldStars::State().crtStatus;
    // Both ends are included: the ranking can be seen from the qualifying up to the fights of the
    // final, and the stage is handed on as a number.
    if (stage < Stage::CSASS_Prebattle || stage > Stage::CSASS_Championbattle) return Toast("csaClickTips58");
    Open(panels::CrossServAllStarPopularityRankingPanel, static_cast<int32_t>(stage));
  }

 private:
  void Redraw() {
    const Stage stage = WorldStars::State().crtStatus;
    day_->SetText(stage == Stage::CSASS_None
                      ? ""
                      : TextOf("csaClickTips41", DayOfEvent(WorldStars::GetTimeSinceActivityStart())));
    sections_->SetInfoList(std::vector(std::begin(kSections), std::end(kSections)), section_);
    // Before the championship no section may be running, which gives a negative index. The grid is
    // then given the first section instead, and the mark is taken off again right after.
    const int32_t running =
        IndexWhere(kSections, [&](Section each) { return each == WorldStars::GetUIStatus(stage); });
    sections_->SelectItem(std::max(running, 0), {.reposition = false});
    if (running < 0) sections_->ClearSelectState();
  }

  Field<UILabel> day_{"day"};
  Field<UISuperGrid> sections_{"sections"};
  Field<SectionItem> section_{"section"};
};

const ComponentClass<SectionItem, &SectionItem::OnEnter> kSectionClass;
const PanelClass<CrossServAllStarMainPanel, &CrossServAllStarMainPanel::OnclickHonerBtn,
                 &CrossServAllStarMainPanel::OnClickCurryRankBtn>
    kMainPanel(panels::CrossServerAllStarEntranceUIpanel);
const PanelSample kMainSample(panels::CrossServerAllStarEntranceUIpanel, {.player = "star2"});

}  // namespace

SectionDoor DoorOf(Section section, Stage stage, bool in_score_battle) {
  // Until one of its rows has begun, a section is refused. A row replaces panel and refusal
  // together, so an open door has no refusal left over. At CSASS_Scorebattle the qualifying passes
  // through two panels and ends with its refusal.
  SectionDoor door{{}, kNotNow};
  for (const DoorRow& row : kDoors) {
    if (row.section == section && row.from <= stage) door = row.door;
  }
  // Only the panel is exchanged, and only during this one stage. The refusal is already empty,
  // since the section's row began at an earlier stage.
  if (section == Section::CSASSUI_Scorebattle && stage == Stage::CSASS_Scorebattle && in_score_battle)
    door.panel = panels::CrossServAllStarScorebattle_Battle;
  return door;
}

int32_t DayOfEvent(int64_t seconds) {
  constexpr int64_t kDaySeconds = 86400;
  // Rounds up, so a day that has begun counts in full: 1 and 86400 seconds give day 1, 86401 gives
  // day 2. Zero and negative times are raised to day 1.
  return static_cast<int32_t>(std::max<int64_t>((seconds + kDaySeconds - 1) / kDaySeconds, 1));
}

}  // namespace game::all_star
