/*
 * Draws the talents of one group as a tree, either the player's own or those of somebody else
 * being shown. The panel keeps only the group; with each update Redraw picks the talents of that
 * group and fills the cells, which work out their whole look again in SetData. For the player's
 * own talents a request goes out on opening, and what it changes arrives through the watched data.
 * A click opens the popup with the talent the cell was last given.
 */
#include <algorithm>

#include "data/lists.h"
#include "data_types/EquipGiftsInit.h"
#include "data_types/EquipGiftsUpdate.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "features/talents/common.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipmentTalentStudyPanel.h"
#include "panels/EquipmentTalentStudyPopupPanel.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::talents {
namespace {

// One talent of the tree, with the lines that lead to it.
class UIEquipGiftsNodeItem : public Component {
 public:
  void SetData(const Talent& talent) {
    talent_ = talent;
    const bool own = !ShowsOthers(), learned = talent->GetCurrentLevel() > 0;
    icon->SetImage(talent->GetIconID());
    icon->SetGray(!learned);
    for (const Ref<UISprite>& line : lineSprites) line->SetColor(learned ? palette::kGold : palette::kQuiet);
    nameLabel->SetText(talent->GetName());
    part::ShowCount(levelLabel, talent->GetCurrentLevel(), talent->GetFullLevel());
    const bool full = talent->IsFullLevel();
    // A full talent is ruled out first, so conditions and items are judged only where a next level
    // exists.
    const bool can_learn = !full && talent->JudgeConditionEnough() && talent->JudgeLearnItemNumEnough();
    // Among the player's own talents, full and learnable ones share a color, and the other color
    // marks those that lack a condition or an item. Somebody else's get a third color, whatever
    // can_learn says.
    levelLabel->SetColor(!own                ? palette::kOnDark
                         : full || can_learn ? palette::kGainOnDark
                                             : palette::kLackOnDark);
    // The mark needs an idle player: once a study begins it goes from all the cells, while a
    // learnable talent keeps the color of its level.
    ready->SetActive(own && can_learn && !TalentData::ShownStudy());

    const bool queued = own && talent->GetLearnState() == EquipGiftsLearnState::QueueUp;
    queueupGo->SetActive(queued);
    // Outside the queue the label keeps its old text.
    if (queued) timeLabel->SetText(TimeLeftText(talent->GetLearnTotalTime()));
    fullLevelGo->SetActive(own && full);
    clock->Show(talent);
  }
  void OnItemClick() { Open(panels::EquipmentTalentStudyPopupPanel, talent_); }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> levelLabel{"levelLabel"};
  Field<UILabel> timeLabel{"timeLabel"};
  Field<Node> queueupGo{"queueupGo"};
  Field<Node> fullLevelGo{"fullLevelGo"};
  Field<Node> ready{"ready"};
  Field<StudyClock> clock{"clock"};
  Field<std::vector<Ref<UISprite>>> lineSprites{"lineSprites"};
  Talent talent_;
};
const ComponentClass<UIEquipGiftsNodeItem, &UIEquipGiftsNodeItem::OnItemClick> kNode;

// The tree of one kind of equipment. Opened with [the group].
class UIEquipGiftsAllNodePanel : public PanelOf<panels::EquipmentTalentStudyPanel> {
 public:
  void OnOpen(int32_t group) override {
    group_ = group;
    // Stays hidden until Redraw finds talents. For an unknown group the method returns before it
    // watches anything, so the tree remains hidden.
    tree->SetActive(false);
    const auto row = talentGroupTemplateVODataCenter::GetTemplateVO(group_, false);
    if (!row) return;
    title->SetText(TextOf(row->name));
    // The bag and the player's data are watched as well, because the conditions and items judged
    // in SetData can change with them. Redraw filters by group_, which is therefore set above, and
    // the watch stands before the request.
    Watch({EmDataType::EquipGiftsInit, EmDataType::EquipGiftsUpdate, EmDataType::ITEM_IN_SLOT,
           EmDataType::PLAYERINFO},
          &UIEquipGiftsAllNodePanel::Redraw);
    AskWith(&UIEquipGiftsAllNodePanel::AskForOwn);
  }

 private:
  void AskForOwn() {
    if (!ShowsOthers()) EquiptalentCGMessage::CG_Show_Equip_Talent(false);
  }
  void Redraw() {
    const auto talents =
        Where(TalentData::ShownTalents(), [&](const auto& each) { return each->GetGroupType() == group_; });
    tree->SetActive(!talents.empty());
    FillCells<UIEquipGiftsNodeItem>(*tree, talents);
    alreadyUpgradeLabel->SetText(TextOf("Talent_TotalLevel", TalentData::ShownLevels(group_)));
  }

  Field<UILabel> title{"title"};
  Field<UILabel> alreadyUpgradeLabel{"alreadyUpgradeLabel"};
  Field<Node> tree{"tree"};
  int32_t group_ = 0;
};
const PanelClass<UIEquipGiftsAllNodePanel> kTree(panels::EquipmentTalentStudyPanel);
const PanelSample kTreeSample(panels::EquipmentTalentStudyPanel,
                              {.player = "veteran",
                               .before = [] { EquiptalentCGMessage::CG_Study_Talent(1102, 0); },
                               .args = [] { return Args{1}; }});

}  // namespace
}  // namespace game::talents
