/*
 * Leads the player from the kinds of team fight to a level, and from there to a team or a match.
 * The main panel lists the kinds; entering one opens its levels, or the team panel if the player
 * already has a team. The level panel keeps the list, the newest open place and the chosen place,
 * and passes the id of the chosen row on. Locked levels can be looked at, but Chosen stops them
 * from being used. The panel with the two wheels stands apart from this path.
 */
#include "core/split.h"
#include "data/help.h"
#include "data/items/rewards.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/TeamFightingCreateTeamPanel.h"
#include "panels/TeamFightingInstancePanel.h"
#include "panels/TeamFightingMainPanel.h"
#include "panels/TeamFightingTeamPanel.h"
#include "panels/TeamFightingTimePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/rows/team_fights.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/lists/scroll_picker.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::team_fights {
namespace {

using Teams = TeamFightingDataCenter;

// Gathers the rewards of all the spoils that a wave names and joins equal ones. The ids are a
// comma-separated text: "12,,15" gives 12 and 15, as empty pieces are dropped. A piece that is no
// number is looked up as 0, and ids without a row are skipped. An unknown wave has no spoils.
Rewards SpoilsOf(int32_t wave_id) {
  Rewards things;
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(wave_id, true);
  for (const std::string_view id : Split(wave ? wave->spoils : "", ',', EmptyPieces::Dropped)) {
    const auto row =
        BattleSpoilsTemplateVODataCenter::GetTemplateVO(ParseNumber<int32_t>(id).value_or(0), false);
    if (!row) continue;
    const Rewards drops(row->rewards());
    things.insert(things.end(), drops.begin(), drops.end());
  }
  return things.Merged();
}

// A kind of fight, which is open on some days of the week.
class UITeamFightingMainItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<TeamFightingTemplateVO>();
    nameLabel->SetText(TextOf(row->teamNameId1));
    openDayLabel->SetText(TextOf(row->openNameId));
    const bool open = Teams::IsOpenToday(*row);
    picture->SetTexture(row->teamTypePic);
    picture->SetGray(!open);
    closed->SetActive(!open);
    enterBtn->SetActive(open);
    awards->ShowAwards(SpoilsOf(row->battleId).ToRewardData());
  }
  void OnEnterClick() {
    const auto row = Data<TeamFightingTemplateVO>();
    // Asked again at the click, because the day may have changed since the cell was drawn.
    if (!Teams::IsOpenToday(*row)) return Toast("TeamFightingTeamPanel_TodayNotOpen");
    // A player with a team is taken to it, whichever kind was clicked. The toast only explains why
    // another kind appears, and the levels are reached only without a team.
    if (Teams::State().teamId > 0) {
      if (WaitsElsewhere(*row)) Toast("TeamFight_InTeam");
      return Open(panels::TeamFightingTeamPanel);
    }
    Open(panels::TeamFightingInstancePanel, row->teamType);
  }

 private:
  // The player's team, as far as it has been seen since the login.
  static bool WaitsElsewhere(const TeamFightingTemplateVO& kind) {
    const auto team = Teams::State().showTeamDataMsg;
    const auto level = team ? TeamFightingTemplateVODataCenter::GetTemplateVO(team->modelId, false) : nullptr;
    // All three must hold: the level is known, it is of another kind, and the team's time has not
    // run out. If the team or its level is unknown the answer is false, which costs only the
    // toast.
    return level && level->teamType != kind.teamType && !team->time.Passed();
  }

  Field<UILabel> nameLabel{"kindName"}, openDayLabel{"openDays"};
  Field<UITextureCtrl> picture{"picture"};
  Field<Node> closed{"closed"}, enterBtn{"enterBtn"};
  Field<AwardGridCtrl> awards{"awards"};
};

// Team fights: three players win boxes together. All kinds of them, of which some are open today.
class UITeamFightingMainPanel : public PanelOf<panels::TeamFightingMainPanel> {
 public:
  void OnOpen() override {
    kinds->SetInfoList(Teams::GetTeamMainList(), kind, {.bResetPos = true});
    // The list is filled first, since the selection is an index into it.
    kinds->SelectItem(Teams::GetTeamMainListOpenIndex());
    AskWith(&UITeamFightingMainPanel::Ask);
  }

 private:
  void Ask() { TeamServerCGMessage::CG_Show_Open_Level(true); }

  Field<UISuperGrid> kinds{"kinds"};
  Field<UITeamFightingMainItemCtrl> kind{"kind"};
};

// A level in the list.
class UITeamFightingInstanceItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    content->SetText(TextOf(Data<TeamFightingTemplateVO>()->teamNameId2));
    // The newest open level is a place in the list, counted from 0. If it is 2, the places 0 to 2
    // are open and 3 is the first with a lock.
    lock->SetActive(nDataIndex > Teams::GetOpenNewLevelByType(Data<TeamFightingTemplateVO>()->teamType));
    // Takes the mark from the state stored with the entry, so a cell that is given another entry
    // does not keep the old mark.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { mark->SetActive(selected); }

 private:
  Field<UILabel> content{"content"};
  Field<Node> lock{"lock"}, mark{"mark"};
};

// The levels of a kind. A team is formed for one of them.
class UITeamFightingInstancePanel : public PanelOf<panels::TeamFightingInstancePanel> {
 public:
  void OnOpen(int32_t type) override {
    levels_ = Teams::GetTeamCurLevelList(type);
    newest_ = Teams::GetOpenNewLevelByType(type);
    draws->SetText(
        TextOf("TeamFight_Draws", Teams::State().CurDrawCount, StaticDataCenter::GetConstVO()->bonusNum));
    instanceGrid->SetItemCallbackAction({this, &UITeamFightingInstancePanel::OnItemClick});
    instanceGrid->SetInfoList(levels_, level, {.bResetPos = true});
    // Chooses the newest open level, or the last one if the number goes beyond the list: 7 with
    // five levels gives 4. An empty list gives -1, which hides the details. Select reads levels_
    // and newest_, so both are set before it.
    Select(std::min(newest_, static_cast<int32_t>(levels_.size()) - 1));
  }

  void OnFormTeamClick() {
    // Chosen is asked before the panel closes, so a locked level leaves the panel open with its
    // toast.
    if (const auto row = Chosen()) {
      ClosePanel();
      Open(panels::TeamFightingTeamPanel, row->id, /*create=*/true);
    }
  }
  void OnMatchClick() {
    if (const auto row = Chosen()) {
      ClosePanel();
      Open(panels::TeamFightingTimePanel, row->id);
    }
  }

 private:
  void OnItemClick(UISuperGridItemCtrl& cell) { Select(cell.nDataIndex); }
  void Select(int32_t index) {
    // Stored even when it is negative, so that Chosen finds nothing to use.
    selected_ = index;
    details->SetActive(index >= 0);
    if (index < 0) return;
    // The old mark is cleared first, so that one level at most stays marked.
    instanceGrid->ClearSelectState();
    instanceGrid->SelectItem(index);
    const TeamFightingTemplateVO& row = *levels_[static_cast<size_t>(index)];
    title->SetText(TextOf(row.teamNameId1));
    description->SetText(TextOf(row.battleMode));
    picture->SetTexture(row.battlePic);
    // A locked level is shown in full, with a gray picture and a shadow, so the player can see
    // what it will give.
    picture->SetGray(index > newest_);
    shadow->SetActive(index > newest_);
    rewardDot->SetActive(index <= newest_);
    spoils->SetActive(Teams::State().CurDrawCount > 0);  // whoever has drawn all his boxes only helps
    awards->ShowAwards(SpoilsOf(row.battleId).ToRewardData());
  }
  // Null, and the player is told, if it is still locked.
  Ptr<const TeamFightingTemplateVO> Chosen() const {
    // Nothing is chosen, as with an empty list, so there is nothing to tell the player. An index
    // of 0 or more comes from the list itself and fits levels_.
    if (selected_ < 0) return nullptr;
    if (selected_ <= newest_) return levels_[static_cast<size_t>(selected_)];
    Toast("TeamFightingTeamPanel_JoinButMyNotOpen");
    return nullptr;
  }

  Field<UILabel> title{"title"}, draws{"draws"}, description{"description"};
  Field<UITextureCtrl> picture{"picture"};
  Field<Node> shadow{"shadow"}, details{"details"}, rewardDot{"rewardDot"}, spoils{"spoils"};
  Field<UISuperGrid> instanceGrid{"levels"};
  Field<UITeamFightingInstanceItemCtrl> level{"level"};
  Field<AwardGridCtrl> awards{"awards"};
  Teams::Rows levels_;
  int32_t newest_ = 0;     // the place of the last one that is open
  int32_t selected_ = -1;  // the same of the chosen one
};

// An entry of the two wheels below.
class UITeamFightingCreateItemCtrl : public UIScrollPickerItemCtrlBase {
 public:
  void SetInfo(const UIScrollPickerItemInfo& info) override {
    // Reads the entry as a string, so both wheels must be filled with strings, as OnOpen below
    // does.
    content->SetText(*info.mDataBase.As<std::string>());
  }

 private:
  Field<UILabel> content{"content"};
};

// Two wheels for a new team: its wave, and the levels of those who may join. Nothing uses the choice yet.
class UITeamFightingCreateTeamPanel : public PanelOf<panels::TeamFightingCreateTeamPanel> {
 public:
  void OnOpen() override {
    constexpr int kChoices = 10, kFirstLevel = 10;
    constexpr int kShownWave = 3, kShownLevels = 4;
    std::vector<std::string> waves, levels;
    // The waves run from 1 to 10. The level ranges start one apart and overlap: "10-20", "11-21"
    // and so on up to "19-29".
    for (int i = 0; i < kChoices; ++i) {
      waves.push_back(Join(i + 1));
      levels.push_back(Join(kFirstLevel + i, "-", kFirstLevel + i + kChoices));
    }
    wavePicker->Set(waves, item, kShownWave);
    levelPicker->Set(levels, item, kShownLevels);
  }

 private:
  Field<UIScrollPickerCtrl> wavePicker{"wavePicker"}, levelPicker{"levelPicker"};
  // One template serves both wheels.
  Field<UITeamFightingCreateItemCtrl> item{"choice"};
};

const ComponentClass<UITeamFightingMainItemCtrl, &UITeamFightingMainItemCtrl::OnEnterClick> kKindClass;
const ComponentClass<UITeamFightingInstanceItemCtrl> kLevelClass;
const ComponentClass<UITeamFightingCreateItemCtrl> kChoiceClass;
const PanelClass<UITeamFightingMainPanel> kMainPanel(panels::TeamFightingMainPanel);
const PanelClass<UITeamFightingInstancePanel, &UITeamFightingInstancePanel::OnFormTeamClick,
                 &UITeamFightingInstancePanel::OnMatchClick>
    kLevelsPanel(panels::TeamFightingInstancePanel);
const PanelClass<UITeamFightingCreateTeamPanel> kFormPanel(panels::TeamFightingCreateTeamPanel);
const PanelSample kMainSample(panels::TeamFightingMainPanel, {.player = "veteran"});
// The open levels are asked for first, as the panel reads the newest one when it opens. The kind
// comes from a function, so today's is looked up when the sample needs it, not while the constants
// are built.
const PanelSample kLevelsSample(panels::TeamFightingInstancePanel,
                                {.player = "veteran",
                                 .before = [] { TeamServerCGMessage::CG_Show_Open_Level(); },
                                 .args = [] { return Args{Teams::FirstLevelToday().teamType}; }});

}  // namespace
}  // namespace game::team_fights
