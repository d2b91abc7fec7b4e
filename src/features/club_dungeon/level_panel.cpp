/*
 * Lists the difficulties of the club dungeon and shows the rewards of one of them. The panel gives
 * the grid the whole table again when the selected level is signalled, and each cell works out
 * from the shared Dungeon state whether it is chosen and open. A tap on a cell asks Dungeon for
 * that level's rewards. An officer's tap on a tick sends a request and leaves the state alone, so
 * the mark moves when new data has come and the list is filled again.
 */
#include "data/club/club_battle_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/club_rights.h"
#include "data/club/club_screens.h"
#include "data/club/own_club.h"
#include "data/items/rewards.h"
#include "data_types/CLUB_BATTLE_SEL_LEVEL.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/toggle.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubFBSelectedLevelPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "tables/rows/club_dungeon.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"

namespace game::club_dungeon {
namespace {

using Dungeon = ClubBattleDataCenter;

// The member pointer names the column of the job table that grants this right.
bool MayChoose() { return club::HasRight(&JobTemplateVO::chooseCopy); }

// A difficulty of the dungeon. An officer ticks that of the next battle.
class ClubSelectedLevelItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto level = Data<ClubLevelTemplateVO>();
    const bool open = IsOpen(), chosen = level->levelID == Dungeon::State().selectLevel;
    constexpr std::string_view kPlaces[] = {"props/pine_blue", "props/pine", "props/pine_snow"};
    // Level IDs count from 1 and the pictures repeat: level 4 gives (4 - 1) % 3 = 0 and so the
    // first picture again.
    place->SetSprite(kPlaces[static_cast<size_t>(level->levelID - 1) % std::size(kPlaces)]);
    name->SetText(TextOf(level->levelName));
    already_open->SetActive(open);
    condition->node().SetActive(!open);
    condition->SetText(Condition());
    // Officers get a tick box on every level, other members just on the chosen one, where it
    // serves as a mark.
    choice->node().SetActive(MayChoose() || chosen);
    choice->SetValue(chosen, false);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    Dungeon::ShowOneLevelReward(Data<ClubLevelTemplateVO>()->levelID);
  }

  // The tick follows the server's answer.
  void SetCheckBoxState() {
    const auto level = Data<ClubLevelTemplateVO>();
    const bool chosen = level->levelID == Dungeon::State().selectLevel;
    // Puts the tick back to what the state says before anything else, since the tap may have
    // changed it and the request below can still be refused.
    choice->SetValue(chosen, false);
    if (chosen || !MayChoose()) return;
    if (!Dungeon::IsFighting()) return Toast("club_selectedlevel_fighttime_limit");
    if (!IsOpen()) return UIPopTipsManager::PopText(Condition());
    ClubBattleCGMessage::CG_Club_Level_Info(OwnShortClubId(), level->levelID);
  }

 private:
  // The openLevel of the row is the club level that this difficulty needs. If the club has reached
  // it and the level is still closed, what is missing is progress in the dungeon, and the other
  // text says so.
  std::string Condition() const {
    const int32_t needed = Data<ClubLevelTemplateVO>()->openLevel;
    return ClubDataCenter::ClubLevel() < needed ? TextOf("CLUB_SELECTEDLEVEL_SHOWLEVEL", needed)
                                                : TextOf("club_selectedlevel_openlevel_limit_byWave");
  }
  // Here openLevel comes from the dungeon's state and is the highest level ID that is open, unlike
  // the column of the same name that Condition reads.
  bool IsOpen() const { return Data<ClubLevelTemplateVO>()->levelID <= Dungeon::State().openLevel; }

  Field<UILabel> name{"levelName"}, condition{"openCondition"};
  Field<UISprite> place{"place"};
  Field<Node> already_open{"alreadyOpen"};
  Field<UIToggle> choice{"choice"};
};

// The difficulties of the dungeon, and what one of them gives.
class UIClubBattleSelectedPanel : public PanelOf<panels::ClubFBSelectedLevelPanel>, public ClubFbLevelScreen {
 public:
  void OnOpen() override {
    Watch(EmDataType::CLUB_BATTLE_SEL_LEVEL, &UIClubBattleSelectedPanel::ShowBattleList);
    ShowLevelAwards(Dungeon::State().selectLevel);
  }

  void ShowLevelAwards(int32_t levelID) override {
    // An unknown ID empties the name and leaves the award rows untouched.
    const auto level = ClubLevelTemplateVODataCenter::GetTemplateVO(levelID, false);
    shown->SetText(level ? TextOf(level->levelName) : "");
    if (!level) return;
    power->ShowAwards(Rewards(level->powerRewards()).ToRewardData());
    win->ShowAwards(Rewards(level->winRewards()).ToRewardData());
    pass->ShowAwards(Rewards(level->passRewards()).ToRewardData());
  }

 private:
  // Rows of the table don't say which level is chosen or open, so a change of state needs every
  // cell's SetInfo to run again.
  void ShowBattleList() { levels->SetInfoList(ClubLevelTemplateVODataCenter::All(), sample); }

  Field<UISuperGrid> levels{"levels"};
  Field<ClubSelectedLevelItemCtrl> sample{"level"};
  Field<UILabel> shown{"shownLevel"};
  Field<AwardGridCtrl> power{"awardPower"}, win{"awardWin"}, pass{"awardAllPass"};
};

// The tick's handler is handed over here, as nothing in the class calls it.
const ComponentClass<ClubSelectedLevelItemCtrl, &ClubSelectedLevelItemCtrl::SetCheckBoxState> kLevelClass;
const PanelClass<UIClubBattleSelectedPanel> kLevelPanel(panels::ClubFBSelectedLevelPanel);
const PanelSample kLevelSample(panels::ClubFBSelectedLevelPanel,
                               {.player = "leader", .before = Dungeon::RequestEnterBattle});

}  // namespace
}  // namespace game::club_dungeon
