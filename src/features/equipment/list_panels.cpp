/*
 * Shows the player's equipment, artifacts and skins as grids from which one is picked. The panels
 * share a pattern: opening sets the callbacks, the first fill comes from selecting a tab or from a
 * direct Redraw, and in the panels that watch data a change fills the grid again from the data
 * centers. GearTile draws the cells of several of these grids by asking which kind of record it
 * holds. A click on a cell with a callback leads to the details of its record; the lists
 * themselves change no data.
 */
#include "data/artifacts/artifact_card.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_tips.h"
#include "data/role/role_data_center.h"
#include "data/skins/skin_data_center.h"
#include "data_types/ArtifactData.h"
#include "data_types/BAG_COMPOSE_EQUIP.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "data_types/FRAGMENT_IN_SLOT.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/SkinDataUpdate.h"
#include "engine/ui/localize.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/equipment/detail.h"
#include "features/equipment/pieces.h"
#include "features/equipment/workshop.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ChooseEquipmentPanel.h"
#include "panels/EquipmentBagPanel.h"
#include "panels/SkinTipsPanel.h"
#include "panels/UIEquipDetailPanel.h"
#include "panels/UIEquipListPanel.h"
#include "panels/UIEquipmentBag.h"
#include "protocol/bag_info.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/rows/skins.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/bag_item.h"
#include "widgets/items/equipment_cells.h"
#include "widgets/texts/count_down_timer.h"

namespace game::equipment {
namespace {

// All equipment of the bag, worn or not, and the fragments that make more.
class UIEquipListPanel : public PanelOf<panels::UIEquipListPanel> {
 public:
  void OnOpen(int32_t tab) override {
    // Must be set before SelectTab, since the selection is what fills the grid for the first time.
    tabCtrl->OnTabSelected = {this, &UIEquipListPanel::OnTabSelected};
    tabCtrl->SelectTab(tab);
    Watch(EmDataType::EQUIP_IN_SLOT, &UIEquipListPanel::Redraw, WhileCovered::Rests);
    Watch(EmDataType::EQUIP_REFINE_DATA, &UIEquipListPanel::Redraw, WhileCovered::Rests);
    Watch(EmDataType::FRAGMENT_IN_SLOT, &UIEquipListPanel::Redraw, WhileCovered::Rests);
    Listen(EmDataType::BAG_COMPOSE_EQUIP, &UIEquipListPanel::ShowEquipDetail);
  }

 private:
  // A new tab starts at its top, while a change of data asks for no reset, so the player is not
  // thrown back.
  void OnTabSelected(int) { Show({.bResetPos = true}); }
  void Redraw() { Show({}); }
  void Show(GridUpdate how) {
    strengthenMountPointer->SetParent(&node());  // their cells may go with the old list
    refineMountPointer->SetParent(&node());
    if (tabCtrl->curSelect() == 0) {
      const BagDataCenter::Equips pieces = Sorted(BagDataCenter::GetEquipsInBag());
      equipGrid->SetInfoList(pieces, equipItem, how);
      ShowGuideMountPoint(pieces);
    } else {
      BagDataCenter::Fragments fragments = BagDataCenter::GetFragmentInBag();
      // Stable, so stacks with an equal order stay as the bag lists them.
      std::ranges::stable_sort(fragments, {}, [](const auto& stack) { return stack->Order(); });
      fragmentGrid->SetInfoList(fragments, fragmentItem, how);
    }
  }
  // The guide of a function that has opened points at the first button for it.
  void ShowGuideMountPoint(const BagDataCenter::Equips& pieces) {
    constexpr int32_t kFirstFunctionGuide = 8000;
    // Such a guide group is 8000 plus the number of the function: group 8012 means function 12.
    const int32_t function = GuidePort::Get().Position().groupID - kFirstFunctionGuide;
    // Hidden first: each early return below, and a PlaceAt without a cell, then leaves no pointer
    // at a stale place.
    strengthenMountPointer->SetActive(false);
    refineMountPointer->SetActive(false);
    if (pieces.empty()) return;
    // The first piece will do for strengthening, whatever function the guide is at; for refining a
    // piece must be found that allows it.
    PlaceAt(*strengthenMountPointer, 0, &EquipListItemCtrl::objStrengthenBtn);
    if (EmFunctionID{function} != EmFunctionID::EquipmentRefine) return;
    const auto refinable =
        std::ranges::find_if(pieces, [](const auto& piece) { return EquipRefine::IsEquipCanRefine(*piece); });
    if (refinable == pieces.end()) return;
    const int place = static_cast<int>(refinable - pieces.begin());
    // The piece may be far down the list; PlaceAt needs its cell, so it is selected first. The
    // place serves both calls, as the grid was filled from the same sorted list.
    equipGrid->SelectItem(place);
    PlaceAt(*refineMountPointer, place, &EquipListItemCtrl::objRefineBtn);
  }
  // The button is given as a pointer to a member, so one method serves both buttons of a cell. The
  // pointer node becomes a child of the button, at its origin, and thus moves with it.
  void PlaceAt(Node& pointer, int place, Field<Node> EquipListItemCtrl::*button) {
    const auto cell = equipGrid->GetItemObjectByDataIndex(place).As<EquipListItemCtrl>();
    if (!cell) return;
    pointer.SetParent(&*((*cell).*button));
    pointer.SetPosition({});
    pointer.SetActive(true);
  }
  void ShowEquipDetail(Shared<GC_Compose_BagInfo_Msg> made) {
    if (made) Open(panels::UIEquipDetailPanel, made->itemId);
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UISuperGrid> equipGrid{"equipGrid"};
  Field<EquipListItemCtrl> equipItem{"equipItem"};
  Field<Node> strengthenMountPointer{"strengthenMountPointer"};
  Field<Node> refineMountPointer{"refineMountPointer"};
  Field<UISuperGrid> fragmentGrid{"fragmentGrid"};
  Field<EquipFragmentListItemCtrl> fragmentItem{"fragmentItem"};
};
const PanelClass<UIEquipListPanel> kListPanel(panels::UIEquipListPanel);
const PanelSample kListSample(panels::UIEquipListPanel, {.player = "veteran"});

// A piece, an artifact or a skin with its name, and by what it differs from others of its kind: its level,
// and who wears it.
class GearTile : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto record = Data<Record>();
    // A tile may be filled again with another record, so the dot of the last one is cleared; an
    // artifact may set it again.
    dot->SetActive(false);
    if (record.Is<ArtifactDataInfo>()) {
      const auto artifact = record.As<ArtifactDataInfo>();
      ShowOwnArtifact(*icon, artifact);
      dot->SetActive(CanGrow(*artifact));
      lblName->SetText(TextOf(artifact->artifactTempVO->artifactName));
      ShowWearer("Artifact_AlreadyEquip", artifact->artifactBagInfo->heroKey);
    } else if (record.Is<SkinData>()) {
      const auto skin = record.As<SkinData>();
      icon->SetSkinWithOutName(*skin);
      const auto row = skinTemplateVODataCenter::GetTemplateVO(skin->skinId, true);
      lblName->SetText(row ? TextOf(row->nameKey) : "");
      ShowWearer("Enhance_WornBy", skin->heroKey);
      ShowTimeLeft(skin->limitTime);
    } else {
      // What is neither artifact nor skin is taken for equipment, so a new kind of record needs
      // its branch before this.
      const auto piece = record.As<EquipDataInfo>();
      icon->SetEquipWithOutName(*piece);
      icon->SetHerolv(piece->equipBagInfo->lv);
      lblName->SetText(NameOf(*piece->equipTemplateVO));
    }
  }

 private:
  // The line keeps its height without a wearer, so that the icons beside each other stand level.
  void ShowWearer(std::string_view key, int64_t hero_key) {
    // Key 0 means nobody wears it. A key whose hero is not found gives the same blank line.
    const auto hero = hero_key != 0 ? HeroQueries::GetHeroDataByHeroKey(hero_key) : nullptr;
    wearer->SetText(hero ? TextOf(key, TextOf(hero->heroTmpl->nameType)) : "");
    wearer->node().SetActive(true);
  }

  // Costumes that stay have none.
  void ShowTimeLeft(Deadline end) {
    // Set either way, since the tile may have shown another deadline before.
    timeLeft->node().SetActive(!end.Passed());
    timeLeft->ShowAs("GearBag_TimeLeft");
    timeLeft->StartCountDown(end);
  }

  Field<UIIconCtrl> icon{"icon"};
  Field<Node> dot{"dot"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> wearer{"wearer"};
  Field<UICountDownTimer> timeLeft{"timeLeft"};
};
const ComponentClass<GearTile, &GearTile::OnClick> kGearTileClass;

// What a hero could put into a slot.
class ChooseEquipmentPanel : public PanelOf<panels::ChooseEquipmentPanel> {
 public:
  void OnOpen(int32_t position, Value current, Shared<HeroData> hero, int32_t action) override {
    position_ = position;
    // Holds null when the slot is empty or the caller passed no equipment; Redraw and OnCellClick
    // both test for that.
    current_ = current.Or(Shared<EquipDataInfo>());
    hero_ = hero;
    action_ = action;
    title->SetText(TextOf(IsForArtifacts() ? "ArtifactName" : "ChooseEquipmentPanel_title"));
    nothing->key = IsForArtifacts() ? "Choose_NoArtifact" : "EquipTips4";
    nothing->OnLocalize();
    equipsGrid->SetItemCallbackAction({this, &ChooseEquipmentPanel::OnCellClick});
    Watch(EmDataType::EQUIP_IN_SLOT, &ChooseEquipmentPanel::Redraw);
    Watch(EmDataType::ArtifactData, &ChooseEquipmentPanel::Redraw);
    Redraw();
  }

 private:
  bool IsForArtifacts() const { return position_ == static_cast<int32_t>(EmEquipPosition::SHENQI); }

  void Redraw() {
    if (IsForArtifacts()) {
      // The artifact list closes itself this way: putting one on changes ArtifactData, which leads
      // here, and the hero now wears one.
      if (hero_ && ArtifactDataCenter::GetArtifactOnHero(hero_->Key())) return ClosePanel();  // done
      const auto artifacts = hero_ ? ArtifactDataCenter::GetArtifactListByHeroID(hero_->heroTmpl->baseheroID)
                                   : std::vector<Shared<ArtifactDataInfo>>();
      return equipsGrid->SetInfoList(artifacts, gearTile);
    }
    BagDataCenter::Equips pieces = BagDataCenter::GetUnwornEquips(position_);
    const auto id = [](const auto& piece) { return piece->equipTemplateVO->equipID; };
    // Copies of the worn piece go too, as the template ID is compared, not the key: with 205 worn,
    // a list of 301, 205, 204 leaves 301 and 204.
    if (current_) std::erase_if(pieces, [&](const auto& piece) { return id(piece) == id(current_); });
    // Highest ID first; copies of one kind keep their order.
    std::ranges::stable_sort(pieces, std::greater(), id);
    equipsGrid->SetInfoList(pieces, gearTile);
  }

  void OnCellClick(UISuperGridItemCtrl& cell) {
    if (IsForArtifacts()) return ShowArtifactCard(cell.Data<ArtifactDataInfo>(), hero_);
    const auto action = MakeShared<DetailAction>();
    // An action from the caller wins. At 0 or below the slot decides: with a piece in it the new
    // one replaces it, otherwise it is put on.
    action->kind = action_ > 0 ? DetailAction::Kind{action_}
                   : current_  ? DetailAction::Replace
                               : DetailAction::PutOn;
    // Bound to Scope() because it captures this, and the detail panel may still hold the action
    // when this panel is gone.
    action->done = Callback<>(&Scope(), [this] { ClosePanel(); });
    Open(panels::UIEquipDetailPanel, cell.Data<EquipDataInfo>(), current_, hero_, action, true);
  }

  Field<UILabel> title{"title"};
  Field<UISuperGrid> equipsGrid{"equipsGrid"};
  Field<GearTile> gearTile{"gearTile"};
  Field<UILocalize> nothing{"nothing"};
  int32_t position_ = 0, action_ = 0;
  Shared<EquipDataInfo> current_;
  Shared<HeroData> hero_;
};
const PanelClass<ChooseEquipmentPanel> kChoosePanel(panels::ChooseEquipmentPanel);
const PanelSample kChooseSample(
    panels::ChooseEquipmentPanel,
    {.player = "veteran", .args = [] {
       constexpr int32_t kWeapon = 1;
       return Args{kWeapon, nullptr, FirstOf(HeroQueries::GetAllHero()), int32_t{DetailAction::PutOn}};
     }});

// The unworn equipment, the artifacts and the hero skins.
class UIEquipBagPanel : public PanelOf<panels::EquipmentBagPanel> {
 public:
  void OnOpen(int32_t tab) override {
    // OnTabWanted selects the tab itself after checking it, so a closed one can refuse with a
    // message.
    tabCtrl->CheckTabCanSelected = {this, &UIEquipBagPanel::OnTabWanted};
    tabCtrl->OnTabSelected = [this](int) { Show({.bResetPos = true}); };
    gearGrid->SetItemCallbackAction(
        [](UISuperGridItemCtrl& cell) { Open(panels::UIEquipDetailPanel, cell.Data<EquipDataInfo>()); });
    bagItemGrid->SetItemCallbackAction({this, &UIEquipBagPanel::OnBagItemClick});
    skinItemGrid->SetItemCallbackAction({this, &UIEquipBagPanel::OnSkinItemClick});
    // A caller may ask for a tab that is still closed; it then gets the equipment, for which
    // IsOpen is always true.
    tabCtrl->SelectTab(IsOpen(tab) ? tab : kEquipment);
    // Some of these matter less for the lists than for the tabs they may open: Show grays the tabs
    // anew on each redraw.
    Watch({EmDataType::EQUIP_IN_SLOT, EmDataType::EQUIP_REFINE_DATA, EmDataType::ArtifactData,
           EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO, EmDataType::HERO_DATA_LIST,
           EmDataType::NEW_FUNCTION_OPEN, EmDataType::SkinDataUpdate},
          &UIEquipBagPanel::Redraw);
  }

 private:
  // The values index cellList, so they must follow the order of the tabs.
  enum Tab { kEquipment, kArtifacts, kSkins };

  static bool IsOpen(int tab) {
    if (tab == kSkins) return RoleDataCenter::IsFunctionOpened(EmFunctionID::Skin);
    if (tab != kArtifacts) return true;
    // Artifacts need more than the function: the player must have one already, or a legendary hero
    // must have reached the star that the constants name.
    return RoleDataCenter::IsFunctionOpened(EmFunctionID::Artifact) &&
           (!ArtifactDataCenter::GetServerArtifactList(0).empty() ||
            HeroQueries::HasLegendaryHeroFromStar(StaticDataCenter::GetConstVO()->artifact_Unlock_Star));
  }
  // Selects it, or says why not.
  void OnTabWanted(int tab) {
    if (IsOpen(tab)) return tabCtrl->SelectTab(tab);
    const auto function = tab == kSkins ? EmFunctionID::Skin : EmFunctionID::Artifact;
    // A closed function gets its own tips and ends here. The toast is for artifacts whose function
    // is open while the other condition of IsOpen fails; skins have no other condition.
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(function)) Toast("clickTipsshenqi");
  }

  void Redraw() { Show({}); }
  void Show(GridUpdate how) {
    for (const Tab tab : {kArtifacts, kSkins}) tabCtrl->cellList[tab]->SetGray(!IsOpen(tab));
    switch (tabCtrl->curSelect()) {
      case kEquipment: return ShowEquipment(how);
      case kArtifacts:
        return bagItemGrid->SetInfoList(ArtifactDataCenter::GetServerArtifactList(0), artifactTile, how);
      case kSkins: return ShowSkins(how);
    }
  }
  // What any hero can wear, and beside it what is made for one camp.
  void ShowEquipment(GridUpdate how) {
    const BagDataCenter::Equips gear = Sorted(BagDataCenter::GetEquipsNotInHero());
    const EquipmentList pieces = EquipmentDataCenter::GetBagEquipments();
    // With neither kind the gear part stays up with its empty grid; with pieces alone it goes. The
    // two headings need both kinds, so 3 gear and 0 pieces show one grid without a heading.
    gearPart->SetActive(!gear.empty() || pieces.empty());
    piecesPart->SetActive(!pieces.empty());
    forAll->SetActive(!gear.empty() && !pieces.empty());
    forCamps->SetActive(!gear.empty() && !pieces.empty());
    gearGrid->SetInfoList(gear, gearItem, how);
    equipGrid->SetInfoList(pieces, pieceBox, how);
  }
  void ShowSkins(GridUpdate how) {
    SkinDataCenter::Skins skins = SkinDataCenter::GetAllSkin();
    std::ranges::stable_sort(skins, {}, [](const Shared<SkinData>& skin) {
      const auto row = skinTemplateVODataCenter::GetTemplateVO(skin->skinId, false);
      // Pairs compare sort first and skinId second, and a skin without a row counts as 0. A sort
      // of 1 for skin 12 and 2 for skin 7, with no row for skin 9, gives 9, 12, 7.
      return std::pair(row ? row->sort : 0, skin->skinId);
    });
    skinItemGrid->SetInfoList(skins, skinTile, how);
  }

  void OnBagItemClick(UISuperGridItemCtrl& cell) { ShowArtifactCard(cell.Data<ArtifactDataInfo>()); }
  void OnSkinItemClick(UISuperGridItemCtrl& cell) {
    Open(panels::SkinTipsPanel, cell.Data<SkinData>()->skinKey);
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<Node> gearPart{"gearPart"}, piecesPart{"piecesPart"};
  Field<Node> forAll{"forAll"};  // the heading, while there are both kinds
  Field<UISuperGrid> gearGrid{"gearGrid"};
  Field<GearTile> gearItem{"gearItem"};
  Field<Node> forCamps{"forCamps"};
  Field<UISuperGrid> equipGrid{"equipGrid"};
  Field<UIItemBox> pieceBox{"pieceBox"};
  Field<UISuperGrid> bagItemGrid{"bagItemGrid"};
  Field<GearTile> artifactTile{"artifactTile"};
  Field<UISuperGrid> skinItemGrid{"skinItemGrid"};
  Field<GearTile> skinTile{"skinTile"};
};
const PanelClass<UIEquipBagPanel> kBagPanel(panels::EquipmentBagPanel);
const PanelSample kBagSample(panels::EquipmentBagPanel, {.player = "veteran"});

// The pieces alone. Its other tabs wait for kinds of gear that do not exist yet.
class UIEquipmentBag : public PanelOf<panels::UIEquipmentBag> {
 public:
  void OnOpen() override {
    tacCtrl->OnTabSelected = {this, &UIEquipmentBag::OnTabTypeClick};
    tacCtrl->SelectTab(0);
  }

 private:
  void OnTabTypeClick(int index) {
    // Another tab gets an empty list rather than no call, so the pieces of tab 0 do not stay on
    // view.
    equipmentPanel->SetInfoList(index == 0 ? EquipmentDataCenter::GetBagEquipments() : EquipmentList(),
                                pieceBox, {.bResetPos = true});
  }

  Field<UITabCtrl> tacCtrl{"tacCtrl"};
  Field<UISuperGrid> equipmentPanel{"equipmentPanel"};
  Field<UIItemBox> pieceBox{"pieceBox"};
};
const PanelClass<UIEquipmentBag> kPieceBagPanel(panels::UIEquipmentBag);
const PanelSample kPieceBagSample(panels::UIEquipmentBag, {.player = "veteran"});

}  // namespace
}  // namespace game::equipment
