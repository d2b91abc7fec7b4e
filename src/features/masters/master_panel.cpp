/*
 * Shows which master level a hero's worn set has reached, what the next one grants, and how far
 * each piece is from it. A tab picks the kind; OnTabClick accepts it only for a full set and then
 * calls Redraw, which also runs when the hero data changes. Redraw gets the reached and next rows
 * from LevelsOf, fills the two cards, and hands PieceLevel as the target to WornPieces, whose
 * records feed the grid. Each record carries its kind and its piece, so a grid cell can decide by
 * itself where its button leads.
 */
#include "data/bag/bag_data_center.h"
#include "data/bag/refine.h"
#include "data/heroes/hero_queries.h"
#include "data/items/quality.h"
#include "data/masters/master_levels.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EquipEnhanceAndRefiningPanel.h"
#include "panels/EquipmentStrengthenMaster.h"
#include "panels/OrnamentStrengthAndRefiningPanel.h"
#include "shell/format_number.h"
#include "shell/toast.h"
#include "tables/rows/ornaments.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show_count.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/texts/attribute_line.h"

namespace game::masters {
namespace {

using enum MasterKind;

// Holds as long as the equipment kinds come before the ornament kinds in the enum.
bool IsOfEquipment(MasterKind kind) { return kind <= EquipmentRefining; }
// Each kind has a tab, in their order.
int TabOf(MasterKind kind) { return static_cast<int>(kind) - 1; }

// A worn piece on its way to the next master level.
struct MasterPiece : Record {
  MasterKind kind = EquipmentStrengthening;
  int32_t level = 0, target = 0;
  // Which one is set follows from `kind`: equipment for the equipment kinds, ornament for the
  // others. CanGoOn and OnGotoBtnClick pick the pointer by `kind`, so whoever fills this record
  // must keep the two in step.
  Shared<EquipDataInfo> equipment;  // one of the two
  Shared<OrnamentDataInfo> ornament;
};

// Shows how far a piece is, and leads to where it is strengthened or refined.
class EquipmentStrengthenMasterItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto piece = Data<MasterPiece>();
    if (piece->equipment) {
      const EquipTemplateVO& row = *piece->equipment->equipTemplateVO;
      equipIcon->SetEquipWithOutName(*piece->equipment);
      name->SetText(MUtils::Colored(MUtils::GetHeroQualityColor(row.grade), TextOf(row.nameID)));
    } else {
      const OrnamentsTemplateVO& row = *piece->ornament->ornamentsTempVO;
      equipIcon->SetOrnamentWithOutName(*piece->ornament);
      name->SetText(MUtils::Colored(MUtils::GetHeroQualityColor(row.grade), TextOf(row.nameID)));
    }
    // At least 1, since the target is 0 when the tables have no level for the kind, and the next
    // line divides by it.
    const auto target = static_cast<float>(std::max(1, piece->target));
    // Capped at a full bar: level 12 of 10 gives 1.0, while the count beside it still gets 12 and
    // 10. Level 3 of 10 gives 0.3.
    equipMasterSlider->SetValue(std::min(1.0f, static_cast<float>(piece->level) / target));
    part::ShowCount(equipMasterProcess, piece->level, piece->target);
    gotoBtn->SetActive(CanGoOn(*piece));
  }
  void OnGotoBtnClick() {
    const auto piece = Data<MasterPiece>();
    switch (piece->kind) {
      case EquipmentStrengthening:
        return Open(panels::EquipEnhanceAndRefiningPanel, kStrengthenTab, piece->equipment);
      case EquipmentRefining: return Open(panels::EquipEnhanceAndRefiningPanel, kRefineTab, piece->equipment);
      case OrnamentStrengthening: return Open(panels::OrnamentStrengthAndRefiningPanel, piece->ornament);
      case OrnamentRefining:
        // The other kinds have their function checked in CanGoOn before the button shows. For this
        // one CanGoOn asks about the ornament instead, so the function is checked at the tap.
        if (RoleDataCenter::IsFunctionOpenedAndShowTips(kOrnamentGrowth))
          Open(panels::OrnamentStrengthAndRefiningPanel, piece->ornament, true);
    }
  }

 private:
  static constexpr int32_t kStrengthening = 11, kRefining = 35, kOrnamentGrowth = 103;  // functions
  static constexpr int32_t kStrengthenTab = 1, kRefineTab = 2;

  // Not every piece can be refined. Where ornaments aren't refined yet, a tap tells.
  static bool CanGoOn(const MasterPiece& piece) {
    switch (piece.kind) {
      case EquipmentStrengthening: return RoleDataCenter::IsFunctionOpened(kStrengthening);
      case EquipmentRefining:
        return RoleDataCenter::IsFunctionOpened(kRefining) &&
               SuccinctTemplateVODataCenter::CheckHasID(piece.equipment->equipTemplateVO->equipID);
      case OrnamentStrengthening: return RoleDataCenter::IsFunctionOpened(kOrnamentGrowth);
      case OrnamentRefining: return OrnamentDataCenter::IsOrnamentCanRefine(*piece.ornament);
    }
    return false;
  }

  Field<UIIconCtrl> equipIcon{"equipIcon"};
  Field<UILabel> name{"name"};
  Field<UIProgressBar> equipMasterSlider{"equipMasterSlider"};
  Field<UILabel> equipMasterProcess{"equipMasterProcess"};
  Field<Node> gotoBtn{"gotoBtn"};
};
const ComponentClass<EquipmentStrengthenMasterItem, &EquipmentStrengthenMasterItem::OnGotoBtnClick> kPiece;

// One master level with what it grants. The piece is `MasterLevel`.
class MasterLevelCard : public Component {
 public:
  void Show(const Ptr<const EquipMasterTemplateVO>& row) {
    // Without a row, as before the first level or after the last, the card falls back on the text
    // of its own nothingKey.
    levelName->SetText(row ? TextOf(row->equipMasterNameId) : TextOf(nothingKey));
    size_t place = 0;
    std::vector<Attribute> bonuses;
    for (const Attribute& bonus : row ? row->attributes() : Entries<Attribute, 4>()) {
      // Entries with both type and value 0 count as empty. Dropping them closes the gaps, so
      // bonuses in places 1 and 3 land on the first two lines.
      if (bonus.type != 0 || bonus.value != 0) bonuses.push_back(bonus);
    }
    // Inactive lines are included, since an earlier call may have switched off lines that this row
    // needs. Bonuses beyond the number of lines aren't shown.
    for (AttributeLine* line : node().GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
      const bool used = place < bonuses.size();
      line->node().SetActive(used);
      if (used) {
        const Attribute& bonus = bonuses[place];
        line->Show(TextOf(Join("propertyName", bonus.pro)), BonusText(bonus), "",
                   MUtils::GetAttrIconID(EmHeroAttributes{bonus.pro}));
      }
      ++place;
    }
  }

 private:
  Field<UILabel> levelName{"levelName"};
  Field<std::string> nothingKey{"nothingKey"};
};
const ComponentClass<MasterLevelCard> kLevel;

// The bonuses for strengthening all that a hero wears. A "master level" is reached when each worn piece has
// its level. Opens with the hero and how many pieces of equipment and ornaments he wears.
class EquipmentStrengthenMaster : public PanelOf<panels::EquipmentStrengthenMaster> {
 public:
  // The counts are taken at opening, and Redraw doesn't renew them. Of the hero only the key is
  // kept, and his data is looked up anew at each redraw.
  void OnOpen(Shared<HeroAttributeBean> hero, int32_t equipment, int32_t ornaments) override {
    hero_ = hero->key;
    equipment_ = equipment;
    ornaments_ = ornaments;
    // Set before SelectTab below, as the first selection has to reach OnTabClick to set kind_ and
    // draw the panel.
    tabCtrl->OnTabSelected = {this, &EquipmentStrengthenMaster::OnTabClick};
    const bool full_equipment = IsComplete(EquipmentStrengthening);
    tabCtrl->SelectTab(TabOf(full_equipment ? EquipmentStrengthening : OrnamentStrengthening));
    Watch(EmDataType::HERO_DATA_LIST, &EquipmentStrengthenMaster::Redraw, WhileCovered::Rests);
  }

 private:
  // A master looks at a full set only.
  bool IsComplete(MasterKind kind) const {
    // With 3 pieces of equipment and 2 ornaments, only the ornament kinds are open.
    constexpr int32_t kEquipment = 4, kOrnaments = 2;
    return IsOfEquipment(kind) ? equipment_ >= kEquipment : ornaments_ >= kOrnaments;
  }

  void OnTabClick(int tab) {
    // Undoes TabOf: tab 2 gives the kind with value 3, which TabOf turns back into 2.
    const MasterKind kind{tab + 1};
    if (IsComplete(kind)) {
      kind_ = kind;
      return Redraw();
    }
    Toast(IsOfEquipment(kind) ? "EquipMaster_EquipFourEquip" : "EquipMaster_EquipTwoOrnament");
    // Goes back to the tab of the kind that is still shown. The check keeps it from selecting a
    // tab that would be refused here in turn.
    if (IsComplete(kind_)) tabCtrl->SelectTab(TabOf(kind_));
  }

  void Redraw() {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(hero_);
    // The hero can be gone from the data after a change, and then there is nothing left to show.
    if (!hero) return ClosePanel();
    const MasterLevels levels = LevelsOf(kind_, ReachedId(*hero->heroServerData, kind_));
    theatre->Show(*hero);
    reached->Show(levels.reached);
    next->Show(levels.next);
    masterGrid->SetInfoList(WornPieces(levels.PieceLevel()), pieceItem);
  }

  std::vector<Shared<MasterPiece>> WornPieces(int32_t target) const {
    std::vector<Shared<MasterPiece>> pieces;
    // Gives back a reference to the shared record, not to a place in the vector, so it stays good
    // when the vector grows.
    const auto add = [&](int32_t level) -> MasterPiece& {
      MasterPiece& piece = *pieces.emplace_back(MakeShared<MasterPiece>());
      piece.kind = kind_;
      piece.level = level;
      piece.target = target;
      return piece;
    };
    if (IsOfEquipment(kind_)) {
      for (const auto& worn : BagDataCenter::GetEquipsOnHero(hero_)) {
        if (!worn) continue;
        add(kind_ == EquipmentStrengthening ? worn->equipBagInfo->lv
                                            : EquipRefine::GetEquipRefineLev(worn->Key()))
            .equipment = worn;
      }
    } else {
      for (const auto& worn : OrnamentDataCenter::GetOrnamentsOnHero(hero_)) {
        if (!worn) continue;
        const OrnamentsInfo& info = *worn->OrnamentBagInfo;
        add(kind_ == OrnamentStrengthening ? info.lv : info.refinelv).ornament = worn;
      }
    }
    return pieces;
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<HeroTheatre> theatre{"theatre"};
  Field<MasterLevelCard> reached{"reached"};
  Field<MasterLevelCard> next{"next"};
  Field<UISuperGrid> masterGrid{"masterGrid"};
  Field<EquipmentStrengthenMasterItem> pieceItem{"pieceItem"};
  int64_t hero_ = 0;
  int32_t equipment_ = 0, ornaments_ = 0;
  MasterKind kind_ = EquipmentStrengthening;
};
const PanelClass<EquipmentStrengthenMaster> kMasters(panels::EquipmentStrengthenMaster);
// With 0 pieces of equipment and 2 ornaments, the panel opens on the tab for strengthening
// ornaments.
const PanelSample kMastersSample(
    panels::EquipmentStrengthenMaster,
    {.player = "veteran", .args = [] {
       constexpr int64_t kWearsOrnaments = 5001;
       return Args{HeroQueries::GetHeroDataByHeroKey(kWearsOrnaments)->heroServerData, 0, 2};
     }});

}  // namespace
}  // namespace game::masters
