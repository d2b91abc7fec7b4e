/*
 * Runs the main screen of the twin towers: it asks for the player's status, draws the level, its
 * rewards, the vitality and the difficulty, and sends two teams into the fight. The contents stay
 * hidden until Redraw finds the status, the level and the chapter together, and the click handlers
 * count on that data being there. A fight starts in OnClickFight, passes through the formation
 * screen and comes back to SendTeams once the teams are saved. Vitality is watched separately, so
 * that buying some redraws just that part.
 */
#include "core/collections.h"
#include "data/activities/unlocked_gifts.h"
#include "data/formation/common_formation.h"
#include "data/items/item_tips.h"
#include "data/lists.h"
#include "data/pvp/fight.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "data_types/DoubleClimbTowerBuyVit.h"
#include "data_types/DoubleClimbTowerInitData.h"
#include "engine/ui/markup.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/formation/public/formation.h"
#include "features/twin_towers/public/difficulty_mark.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DoubleTowerBuffPanel.h"
#include "panels/DoubleTowerBuyPopupPanel.h"
#include "panels/DoubleTowerMainPanel.h"
#include "panels/DoubleTowerWarReportPanel.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/twin_towers.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/named_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/count_down_timer.h"

namespace game::twin_towers {
namespace {

using Tower = DoubleClimbTowerDataCenter;

// A level in the row of those around the present one.
class DoubleTowerLevelItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto level = Data<DoubleTowerLevelData>();
    // A passed level can still be the current one, when it is the last of all. It must then look
    // passed, so being current is not enough.
    const bool is_next = level->IsCurrentLevel() && !level->IsPassed();
    icon->SetImage(level->GetCurrentIconID());
    icon->SetGray(level->IsPassed());
    levelNumber->SetText(Tower::GetChapterLevelName(level->GetLevelID()));
    current->SetActive(is_next);
    passed->SetActive(level->IsPassed());
    // Exactly one of the three marks is on: passed, current or locked.
    locked->SetActive(!is_next && !level->IsPassed());
  }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> levelNumber{"levelNumber"};
  Field<Node> current{"current"}, passed{"passed"}, locked{"locked"};
};
const ComponentClass<DoubleTowerLevelItem> kLevelItemClass;

// Of the level's difficulty, which ends the list: the one before it, itself and the three after it.
Tower::Levels LevelsAround(const DoubleTowerLevelData& level) {
  constexpr int32_t kBefore = 1, kAfter = 3;
  const int32_t id = level.GetLevelID();
  // The window is cut by id: for level 10 it holds 9 to 13. At either end of the difficulty's list
  // it is simply shorter, so the first entry may be the level itself.
  return Where(Tower::GetLevelDataListByDifficult(level.GetCurrentDifficultLevel()), [=](const auto& each) {
    return each->GetLevelID() >= id - kBefore && each->GetLevelID() <= id + kAfter;
  });
}

// Two teams climb side by side: each level has an enemy for either of them.
class DoubleTowerMainPanel : public PanelOf<panels::DoubleTowerMainPanel> {
 public:
  void OnOpen() override {
    // These are reset on opening, so that a panel opened again hides its old contents, glitters
    // anew and moves its row once more.
    contents->SetActive(false);
    glitters_for_ = 0;
    has_moved_on_ = false;
    recovery->ShowAs("doubleTower22");
    // Both watchers are in place before the status is asked for, so the answer finds them ready.
    Watch(EmDataType::DoubleClimbTowerInitData, &DoubleTowerMainPanel::Redraw);
    Watch(EmDataType::DoubleClimbTowerBuyVit, &DoubleTowerMainPanel::ShowVitality);
    AskWith(&DoubleTowerMainPanel::Ask);
    PopUpWaitingGift();
  }

  void OnClickFight() {
    const auto constants = Tower::GetConstantTemplate();
    // Too little vitality turns the click into an offer to buy some. The text passed along is
    // shown only if no more can be bought.
    if (Tower::GetInitMsg()->physical < constants->depletePower) return BuyVitality("doubleTower16");
    const auto level = Tower::GetCurrentLevelData();
    const auto chapter = level->GetChapterData();
    // The formation screen gets the slots, the locked-slot texts and the enemy of each team, and
    // calls SendTeams after saving. Without buffs the name of the rules panel stays empty.
    formation::OpenTeams(
        {.teams = {TeamOf(1, chapter->GetFirstTeamLimitNum(), level->GetFirstTeamMonster()),
                   TeamOf(2, chapter->GetSecondTeamLimitNum(), level->GetSecondMonster())},
         .onSaved = {this, &DoubleTowerMainPanel::SendTeams},
         .rules = chapter->GetBuffList().empty() ? "" : std::string(panels::DoubleTowerBuffPanel)});
  }
  void OnFightRefused() { Toast("TwinTowers_AllPassed"); }  // the fight's button is off
  void OnClickBuyVit() { BuyVitality("doubleTower21"); }
  void OnClickVitTip() { MUtils::ShowItemPoptips(EItemType::DoubleTowerVit, 0, &vitality->node()); }
  void OnClickBattlefield() {
    // If nobody has passed the level, there is no report to open.
    if (Tower::GetInitMsg()->peopleNum < 1) return Toast("doubleTower61");
    Open(panels::DoubleTowerWarReportPanel);
  }

 private:
  // The order matters: TeamOf picks a tag by team number, and SendTeams sends the teams in this
  // order.
  static constexpr std::string_view kTags[] = {CommonFormation::DoubleTowerFirstTeamTag,
                                               CommonFormation::DoubleTowerSecondTeamTag};

  void Ask() { TeamclimbCGMessage::CG_Show_TeamClimb_Info(); }

  void BuyVitality(std::string_view why_not) {
    // With a limit of 3, two purchases still open the popup, and the third is the last: after it
    // the player sees the reason instead.
    if (Tower::GetInitMsg()->physicalBuyTime >= Tower::GetConstantTemplate()->staminaTop)
      return Toast(why_not);
    Open(panels::DoubleTowerBuyPopupPanel);
  }

  static formation::TeamsRequest::Team TeamOf(int32_t number, int32_t slots, Shared<MineralMaster> enemy) {
    std::vector<std::string> locks;
    // Slots count from 1, and those up to `slots` are open. With 3 open slots and a formation of
    // 5, the loop writes texts for slots 4 and 5.
    for (int32_t slot = slots + 1; slot <= StaticDataCenter::maxFormationSize(); ++slot) {
      // If some difficulty opens the slot, the text names it; otherwise a general text stands in.
      const auto opens = Tower::GetDifficultTemplateByTeam(number, slot);
      locks.push_back(opens ? TextOf("TwinTowers_SlotOpens", opens->ID) : TextOf("EquipDetailPanel_btn04"));
    }
    // Team numbers begin at 1, the tags at index 0.
    return {.tag = std::string(kTags[number - 1]),
            .slots = slots,
            .locks = std::move(locks),
            .opponent = std::move(enemy)};
  }

  // Sends what the formation screen has saved, read back by tag, so it must run after the saving.
  // A team with no saved formation goes out with an empty list of heroes.
  void SendTeams() {
    List<Shared<TeamClimbBattleNData>> teams;
    for (const auto tag : kTags) {
      const auto team = teams.emplace_back(MakeShared<TeamClimbBattleNData>());
      team->battleType = CommonFormation::ConvertTag(tag);
      *team->heroKeys = CommonFormation::LoadFormation(tag).value_or(CommonFormation::Keys());
    }
    Tower::EnterLevel();
    // BeginFight runs while the arguments are being built, so the fight is set up before the
    // request leaves.
    TeamclimbCGMessage::CG_TeamClimb_Fight(
        teams, true, BeginFight({.pvpType = EmPVPType::DoubleTower, .back = {panels::DoubleTowerMainPanel}}));
  }

  void Redraw() {
    const auto status = Tower::GetInitMsg();
    const auto level = Tower::GetCurrentLevelData();
    const auto chapter = Tower::GetCurrentChapterData();
    // Any of the three may be missing before the status arrives. The panel then stays as it is,
    // and the next change tries again.
    if (!status || !level || !chapter) return;
    contents->SetActive(true);
    levelName->SetText(TextOf("doubleTower6", Tower::GetChapterLevelName(level->GetLevelID())));
    const auto levels = LevelsAround(*level);
    levelGrid->SetInfoList(levels, levelItem);
    // The row begins with an earlier level only if there is one in this difficulty; on its first
    // level there is nothing to move away.
    const bool is_behind = levels.front()->GetLevelID() < level->GetLevelID();
    // The flag is touched only when there is a level to leave behind. The first such redraw gets
    // false from the exchange and starts the move; later ones get true and leave the row alone.
    if (is_behind && !std::exchange(has_moved_on_, true)) StartRoutine(MoveOn());
    awardGrid->ShowAwards(level->GetLevelReward());
    // Players choose their own names, so these are escaped; otherwise markup in a name would
    // change how the label is drawn. An empty name means that nobody has passed yet.
    const auto or_nobody = [](const std::string& name) {
      return name.empty() ? TextOf("doubleTower12") : EscapeMarkup(name);
    };
    firstPasser->SetText(or_nobody(status->playerName));
    lowestPasser->SetText(or_nobody(status->lowestPlayerName));
    passers->SetText(Join(status->peopleNum));
    buffBtn->SetActive(!chapter->GetBuffList().empty());
    const bool is_over = level->IsPassed();  // only the last one is, and then no key is needed
    fightBtn->SetIsEnabled(!is_over);
    allPassed->SetActive(is_over);
    for (Node* part : {buyBtn.Get(), cost.Get(), bringsMore.Get()}) part->SetActive(!is_over);
    ShowVitality();
    ShowDifficulty(*chapter);
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::DoubleTowerChapterAward, status->passId);
  }

  // The level that was passed last leaves the row, if there are more than fit into it.
  Routine MoveOn() {
    constexpr float kDelay = 0.4f, kTime = 0.3f;
    co_await Seconds(kDelay);  // by then the row may have become shorter
    // Moves to the last item without selecting it. The count is read after the wait, so it fits
    // the row as it is then.
    levelGrid->SelectItem(levelGrid->itemInfoCount() - 1, {.beSelect = false, .inTime = kTime});
  }

  void ShowVitality() {
    const auto status = Tower::GetInitMsg();
    const auto constants = Tower::GetConstantTemplate();
    // This also runs on its own after a purchase, so it checks its data itself instead of relying
    // on Redraw.
    if (!status || !constants) return;
    part::ShowCount(vitality, status->physical, constants->powerLimit);
    fightCost->SetText(Join("-", constants->depletePower));
    // The countdown shows only while vitality is below its limit and a level is left to climb.
    // With a limit of 100, a player at 100 or, after buying, at 120 sees none.
    const bool recovers =
        status->physical < constants->powerLimit && !Tower::GetCurrentLevelData()->IsPassed();
    recovery->node().SetActive(recovers);
    if (recovers) recovery->StartCountDown(Deadline::In(Tower::GetVitRecoverTime()));
  }

  // One that the last fight has opened appears with a flourish. The higher ones glitter.
  void ShowDifficulty(const DoubleTowerChapterData& chapter) {
    const auto row = chapter.GetDifficultTemplateVO();
    // A missing row leaves the emblem unchanged, and the glitters below are then given an empty
    // name.
    difficulty->Show(row);
    const int32_t reached = chapter.GetCurrentDifficultLevel();
    // The glitters start only when the difficulty differs from the one they were last played for.
    // After opening, the field is 0: reaching 2 plays them once, and the next redraw finds 2 and
    // lets them run on.
    if (std::exchange(glitters_for_, reached) != reached) {
      PlayNamed(*firstGlitter, row ? row->difficultyIconEffect1 : "");
      PlayNamed(*secondGlitter, row ? row->difficultyIconEffect2 : "");
    }
    // Asked on every redraw, apart from the glitters, as it concerns the climb itself and not what
    // the panel showed before.
    if (Tower::TakeAscent()) newDifficulty->Play();
  }

  Field<Node> contents{"contents"}, buffBtn{"buffBtn"};
  Field<Node> allPassed{"allPassed"}, buyBtn{"buyBtn"}, cost{"cost"}, bringsMore{"bringsMore"};
  Field<DifficultyMark> difficulty{"difficulty"};
  Field<UIParticleEffect> newDifficulty{"newDifficulty"};
  Field<UIParticleEffect> firstGlitter{"firstGlitter"}, secondGlitter{"secondGlitter"};
  Field<UILabel> levelName{"levelName"}, firstPasser{"firstPasser"}, lowestPasser{"lowestPasser"};
  Field<UILabel> passers{"passers"}, vitality{"vitality"}, fightCost{"fightCost"};
  Field<UICountDownTimer> recovery{"recovery"};
  Field<UISuperGrid> levelGrid{"levelGrid"};
  Field<DoubleTowerLevelItem> levelItem{"levelItem"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<UIButton3> fightBtn{"fightBtn"};
  int32_t glitters_for_ = 0;  // a difficulty
  bool has_moved_on_ = false;
};

const PanelClass<DoubleTowerMainPanel, &DoubleTowerMainPanel::OnClickFight,
                 &DoubleTowerMainPanel::OnFightRefused, &DoubleTowerMainPanel::OnClickBuyVit,
                 &DoubleTowerMainPanel::OnClickVitTip, &DoubleTowerMainPanel::OnClickBattlefield>
    kMainPanel(panels::DoubleTowerMainPanel);
const PanelSample kMainSample(panels::DoubleTowerMainPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::twin_towers
