/*
 * Draws the meditation room and the talents behind it: the kinds of equipment with their total
 * levels and the running study, and a list of attributes with their bonuses. The talents drawn
 * come from TalentData, which may hold another player's; the main panel then leaves out what
 * belongs to the own study and, on closing, puts the own talents back. The main panel watches for
 * talent data and redraws its groups by hand, while the attribute list is built once at opening.
 * The room's doors come from a table, and places without a row show as unknown.
 */
#include <algorithm>
#include <set>

#include "data/role/role_data_center.h"
#include "data_types/EquipGiftsInit.h"
#include "data_types/EquipGiftsUpdate.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "enums/guide.h"
#include "features/guide/public/mount_point.h"
#include "features/talents/common.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipmentTalentAttributetPanel.h"
#include "panels/EquipmentTalentInletPanel.h"
#include "panels/EquipmentTalentPanel.h"
#include "panels/EquipmentTalentStudyPanel.h"
#include "panels/UIPantheonMainUIPanel.h"
#include "panels/UIResonanceCrystalPanel.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/functions.h"
#include "tables/rows/talents.h"
#include "widgets/effects/named_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/attribute_line.h"

namespace game::talents {
namespace {

// The talents of one kind of equipment.
class UIEquipGiftsMainItem : public Component {
 public:
  // Called by the main panel, since a group watches no data itself. The name and clock of the
  // running study go to the group it belongs to; the rest get an empty text and null, which clear
  // what an earlier study left.
  void Redraw() {
    const auto row = talentGroupTemplateVODataCenter::GetTemplateVO(groupType, true);
    if (!row) return;
    const int32_t level = TalentData::ShownLevels(groupType);
    nameLabel->SetText(TextOf(row->name));
    levelLabel->SetText(TextOf("Talent_TotalLevel", level));
    ShowGlow(level);
    const Talent studied = ShowsOthers() ? nullptr : TalentData::ShownStudy();
    const bool here = studied && studied->GetGroupType() == groupType;
    learnNameLabel->SetText(here ? studied->GetName() : "");
    clock->Show(here ? studied : nullptr);
  }
  void OnItemClick() { Open(panels::EquipmentTalentStudyPanel, int32_t{groupType}); }

 private:
  // At most one glow is played, and the other is stopped each time. With limits of 20 and 50,
  // level 19 has none, 20 to 49 the low one, and 50 the high one alone. Without the table row both
  // stop.
  void ShowGlow(int32_t level) {
    const auto limits = talentConsTemplateVODataCenter::GetTemplateVO(1, true);
    const bool high = limits && level >= limits->showNeedNum2, low = limits && level >= limits->showNeedNum1;
    high ? highLevelEffect->Play() : highLevelEffect->Stop();
    low && !high ? lowlevelEffect->Play() : lowlevelEffect->Stop();
  }

  Field<int> groupType{"groupType", 0};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> levelLabel{"levelLabel"};
  Field<UILabel> learnNameLabel{"learnNameLabel"};
  Field<StudyClock> clock{"clock"};
  Field<UIParticleEffect> lowlevelEffect{"lowlevelEffect"};
  Field<UIParticleEffect> highLevelEffect{"highLevelEffect"};
};
const ComponentClass<UIEquipGiftsMainItem, &UIEquipGiftsMainItem::OnItemClick> kGroup;

// The four kinds of equipment. It also shows another player's talents, whose answer opens it.
class UIEquipGiftsMainPanel : public PanelOf<panels::EquipmentTalentPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::EquipGiftsInit, &UIEquipGiftsMainPanel::Redraw);
    Watch(EmDataType::EquipGiftsUpdate, &UIEquipGiftsMainPanel::Redraw);
    AskWith(&UIEquipGiftsMainPanel::AskForOwn);
  }
  void OnClose() override {
    // Goes back to the own talents before the red dots are worked out, so that they don't rest on
    // another player's.
    TalentData::ReturnToOwn();
    TalentData::HandleRedPoint();
  }

 private:
  void AskForOwn() {
    if (!ShowsOthers()) EquiptalentCGMessage::CG_Show_Equip_Talent(false);
  }
  void Redraw() {
    equipDecomposeGo->SetActive(!ShowsOthers());
    learnQueueUpGo->SetActive(!ShowsOthers());
    for (auto* group : node().GetComponentsInChildren<UIEquipGiftsMainItem>()) group->Redraw();
  }

  Field<Node> equipDecomposeGo{"equipDecomposeGo"};
  Field<Node> learnQueueUpGo{"learnQueueUpGo"};
};
const PanelClass<UIEquipGiftsMainPanel> kMain(panels::EquipmentTalentPanel);
const PanelSample kMainSample(panels::EquipmentTalentPanel, {.player = "collector"});

// One attribute with what all talents add to it.
class UIEquipGiftsAttriOverviewItem : public UISuperGridItemCtrl {
 public:
  // The cell's datum is the attribute's number, which also names its text: 5 gives propertyName5.
  // Without a bonus it reads +0 in the quiet colour.
  void SetInfo() override {
    const int32_t attribute = *Data<int32_t>();
    const auto total = TalentData::ShownBonus(attribute);
    line->Show(TextOf(Join("propertyName", attribute)),
               total ? BonusText(total->displayKind, total->Shown()) : "+0", "",
               MUtils::GetAttrIconID(EmHeroAttributes{attribute}));
    line->value->SetColor(total ? palette::kGain : palette::kQuiet);
  }

 private:
  Field<AttributeLine> line{"line"};
};
const ComponentClass<UIEquipGiftsAttriOverviewItem> kOverviewItem;

// All attributes, those with a bonus first.
class UIEquipGiftsAttriOverviewPanel : public PanelOf<panels::EquipmentTalentAttributetPanel> {
 public:
  // Gathers the attributes that the tables can raise, so those without a bonus yet are listed too.
  // The set drops repeats and sorts by number.
  void OnOpen() override {
    std::set<int32_t> attributes;
    for (const talentTemplateVO& row : talentTemplateVODataCenter::All()) {
      attributes.insert(row.number1);
      // number2 is left out unless the row says that it exists.
      const bool has_second_bonus = row.doesItExist > 0;
      if (has_second_bonus) attributes.insert(row.number2);
    }
    for (const talentTypeTemplateVO& row : talentTypeTemplateVODataCenter::All())
      attributes.insert(row.number);
    attributes.erase(0);
    std::vector lines(attributes.begin(), attributes.end());
    // Stable, so both halves keep their rising order: with bonuses on 5 and 9, the list 2, 5, 7, 9
    // becomes 5, 9, 2, 7.
    std::ranges::stable_partition(lines, [](int32_t each) { return !!TalentData::ShownBonus(each); });
    attributeList->SetInfoList(lines, attribute, {.bResetPos = true});
  }

 private:
  Field<UISuperGrid> attributeList{"attributeList"};
  Field<UIEquipGiftsAttriOverviewItem> attribute{"attribute"};
};
const PanelClass<UIEquipGiftsAttriOverviewPanel> kOverview(panels::EquipmentTalentAttributetPanel);
const PanelSample kOverviewSample(panels::EquipmentTalentAttributetPanel,
                                  {.player = "collector",
                                   .before = [] { EquiptalentCGMessage::CG_Show_Equip_Talent(); }});

// One way out of the meditation room.
class UIEquipGiftsEntranceItem : public Component {
 public:
  void SetData(const meditationSpaceTemplateVO& row) {
    function_ = row.functionId;
    const bool open = RoleDataCenter::IsFunctionOpened(function_);
    picture->SetTexture(row.pictureId1);
    picture->SetGray(!open);
    PlayNamed(*effect, open ? row.pictureEffect1 : "");
    nameLabel->SetText(TextOf(row.nameId));
    description->SetText(TextOf(row.functionDesID));
    lock->SetActive(!open);
    const auto function = NewFunctionTemplateVODataCenter::GetTemplateVO(function_, false);
    part::ShowText(opens, {open || !function ? "" : TextOf(function->clickTips)});
    // A closed door follows no dots, so it can't draw the player to something not yet open.
    FollowDots(node(), open ? News() : "");
    constexpr int32_t kPantheonMountPoint = 214201;
    guide::BindUIObject(node(), EmFunctionID{function_} == EmFunctionID::Pantheon ? kPantheonMountPoint : 0);
  }
  // A way out for which the table has no row yet.
  void ShowUnknown() {
    // function_ stays 0 in a cell that SetData never reached, and OnItemClick stops at that. The
    // opening text is emptied, as for an open door, and not filled as for a closed one.
    constexpr int32_t kCave = 9390004;
    node().SetActive(true);
    picture->SetTexture(kCave);
    picture->SetGray(true);
    host->SetActive(false);
    nameLabel->SetText(TextOf("skinTips08"));
    description->SetText(TextOf("Talent_LostKey"));
    part::ShowText(opens, {});
  }
  // Read off the opening text, which SetData fills for closed doors alone, so it must be asked
  // after the doors are filled.
  bool IsClosed() const { return opens->node().IsActive(); }
  // So that the doors stand at one height, whether they are open or not.
  void KeepLine(bool kept) { opensLine->SetActive(kept); }
  void OnItemClick() {
    if (function_ == 0 || !RoleDataCenter::IsFunctionOpenedAndShowTips(function_)) return;
    switch (EmFunctionID{function_}) {
      case EmFunctionID::EquipGifts: return Open(panels::EquipmentTalentPanel);
      case EmFunctionID::ResonanceCrystal: return Open(panels::UIResonanceCrystalPanel);
      case EmFunctionID::Pantheon: return Open(panels::UIPantheonMainUIPanel);
      // A function that the switch doesn't know does nothing; a new door needs a case here and its
      // dots in News.
      default: return;
    }
  }

 private:
  // The dots in one string with commas, as handed to FollowDots: the talents' door follows four,
  // the other two doors two each.
  std::string_view News() const {
    switch (EmFunctionID{function_}) {
      case EmFunctionID::EquipGifts: return "EquipGiftsPage1,EquipGiftsPage2,EquipGiftsPage3,EquipGiftsPage4";
      case EmFunctionID::ResonanceCrystal: return "ResonanceCrystalRedPoint,ResonanceArtifactRedPoint";
      case EmFunctionID::Pantheon: return "PantheonRedPoint,FreeStatueDraw";
      default: return "";
    }
  }

  Field<UITextureCtrl> picture{"picture"};
  Field<UIParticleEffect> effect{"effect"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> description{"description"};
  Field<Node> lock{"lock"}, host{"host"};
  Field<UILabel> opens{"opens"};
  Field<Node> opensLine{"opensLine"};
  int32_t function_ = 0;
};
const ComponentClass<UIEquipGiftsEntranceItem, &UIEquipGiftsEntranceItem::OnItemClick> kEntranceItem;

// The meditation room, which leads to the talents, the resonance crystal and the pantheon.
class UIEquipGiftsEntrancePanel : public PanelOf<panels::EquipmentTalentInletPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::NEW_FUNCTION_OPEN, &UIEquipGiftsEntrancePanel::ShowDoors);
    ShowDoors();  // before the guide points at one
    if (RoleDataCenter::IsFunctionOpened(EmFunctionID::EquipGifts))
      BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstOpenFunction,
                                        static_cast<int32_t>(EmFunctionID::EquipGifts));
  }

 private:
  // Runs in steps whose order matters. FillCells gives the table's rows to the cells; those still
  // off become unknown doors, so 3 rows in 4 cells leave one. Then the opening line is kept for
  // all doors if one is closed, which can't be known before all are filled.
  void ShowDoors() {
    FillCells<UIEquipGiftsEntranceItem>(node(), meditationSpaceTemplateVODataCenter::All());
    // Spare cells are switched off, so the search must include inactive ones.
    const auto doors = node().GetComponentsInChildren<UIEquipGiftsEntranceItem>(Inactive::Include);
    for (UIEquipGiftsEntranceItem* door : doors) {
      if (!door->node().IsActive()) door->ShowUnknown();
    }
    const bool any_closed = std::ranges::any_of(doors, &UIEquipGiftsEntranceItem::IsClosed);
    for (UIEquipGiftsEntranceItem* door : doors) door->KeepLine(any_closed);
  }
};
const PanelClass<UIEquipGiftsEntrancePanel> kEntrance(panels::EquipmentTalentInletPanel);
const PanelSample kEntranceSample(panels::EquipmentTalentInletPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::talents
