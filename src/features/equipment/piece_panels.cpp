/*
 * Two panels for camp equipment: one describes a single piece and lets the player forge, replace
 * or take it off, the other lists what can go on one part of a hero and sends the choice to the
 * server. The tips panel closes itself before it opens the next panel or sends its request. In the
 * replace panel the grid's items keep no hero of their own: they find the panel above them, ask it
 * for the worn piece and the camp to compare with, and hand a tap back to it. Both panels close at
 * once in OnOpen when what they describe is null, so their other methods use it unchecked.
 */
#include "data/equipment/equipment_data_center.h"
#include "data/equipment/strengthen.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_updates.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/palette.h"
#include "engine/text.h"
#include "features/equipment/pieces.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIEquipmentForge.h"
#include "panels/UIEquipmentReplace.h"
#include "panels/UIEquipmentTips.h"
#include "protocol/equip.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/equipment.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show_text.h"
#include "widgets/stage/model.h"
#include "widgets/texts/attribute_line.h"

namespace game::equipment {
namespace {

// The piece must have a table row. PercentText takes countryAdd as it is stored, while CampNote
// below divides the same column by 100 itself.
std::string CampBonus(const EquipmentInfo& piece, const CountryTemplateVO& camp) {
  return TextOf(camp.langId2, PercentText(piece.Row()->countryAdd));
}

// Describes a piece. Opened with its hero, too, it changes what the hero wears.
class UIEquipmentTips : public PanelOf<panels::UIEquipmentTips> {
 public:
  void OnOpen(Shared<EquipmentInfo> piece, Shared<HeroData> hero) override {
    piece_ = piece;
    hero_ = hero;
    // A piece without a table row closes the panel as well, because Class() and CampBonus read the
    // row unchecked.
    if (!piece_ || !piece_->Row()) return ClosePanel();
    title->SetText(TextOf(piece_->Conf.name));
    ShowProp(*boxItem, *piece_);
    EffectActiveCamp->SetActive(piece_->IsSameCampWithHero());
    txtType->SetText(MUtils::GetHeroTypeName(Class()));
    MUtils::SetHeroTypeIcon(Class(), Ref<UISprite>(imgType));
    ShowValues();
    ShowCamp();
    // Forging takes a hero as well as a piece that can be strengthened or recast. UIItemBox opens
    // this panel with the piece alone, and then all three buttons stay hidden and the panel just
    // describes.
    const bool can_forge = piece_->IsCanStrenthen() || piece_->IsCanRecast();
    btnForge->SetActive(hero_ && can_forge);
    btnReplace->SetActive(!!hero_);
    btnTakeOff->SetActive(!!hero_);
    // The red dot alone follows these data. Values and camp are drawn once, at opening.
    Watch({EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO}, &UIEquipmentTips::ShowDot);
  }

  // piece_ is read after ClosePanel, here and in the two handlers below, so closing must leave the
  // fields intact.
  void OnClickForge() {
    ClosePanel();
    Open(panels::UIEquipmentForge, piece_);
  }
  void OnClickReplace() {
    ClosePanel();
    Open(panels::UIEquipmentReplace, hero_, piece_->GetPartType());
  }
  void OnClickTakeOff() {
    ClosePanel();
    // The expectation is an argument, so it exists before the request goes out and a quick reply
    // can't come ahead of it.
    EquipCGMessage::CG_Unsnatch_Equip(piece_->ID, hero_->Key(), true,
                                      HeroUpdates::ExpectEquipmentChange(hero_->Key()));
  }
  // The quality number serves directly as the chest grade.
  void OnClickSources() { ShowChestSources(piece_->Conf.quality); }
  void ShowProfessionalTips() {
    MUtils::ShowTextTip(MUtils::GetHeroTypeName(Class()), MUtils::GetHeroTypeContent(Class()),
                        &imgType->node());
  }
  // A piece without a camp row shows no tip.
  void ShowCampTips() {
    if (const auto camp = Camp())
      MUtils::ShowTextTip(TextOf(camp->langId), CampBonus(*piece_, *camp), &imgCampType->node());
  }

 private:
  // A piece that can be recast but not strengthened gets no dot, although its forge button is
  // shown.
  void ShowDot() {
    btnForgeRedPoint->SetActive(hero_ && piece_->IsCanStrenthen() && IsShowStrengthenRedPoint(piece_));
  }
  int32_t Class() const { return HeroClassOf(piece_->Row()->career); }
  // Null when the piece's camp has no row; both callers test for it.
  Ptr<const CountryTemplateVO> Camp() const {
    return CountryTemplateVODataCenter::GetTemplateVO(piece_->GetData().equipCamp, false);
  }
  // ShowProperties first fills the lines and hides the spare ones, then this pass rewrites each
  // filled value with a plus sign and a colour: 850 becomes "+850". Both passes walk the same
  // lines in the same order, inactive ones included, so index i means the same attribute in both.
  void ShowValues() {
    const auto values = GetPropertyDetailList(piece_->Properties(), /*isIgnoreZeroValue=*/true);
    ShowProperties(*propertyPanel, values);
    size_t i = 0;
    for (const AttributeLine* line :
         propertyPanel->GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
      // The lines from here on have no value and are already hidden.
      if (i == values.size()) break;
      line->value->SetText(Format("+{0:N0}", values[i++].Value));
      line->value->SetColor(piece_->IsSameCampWithHero() ? palette::kGain : palette::kText);
    }
  }
  void ShowCamp() {
    const auto camp = Camp();
    campPanel->SetActive(!!camp);
    // Set before the early return, so that no bonus text of an earlier piece is left behind.
    txtDescription->SetText(camp ? CampBonus(*piece_, *camp) : "");
    if (!camp) return;
    txtCampType->SetText(TextOf(camp->langId));
    imgCampType->SetSprite(camp->ImageId);
    // The bonus is quiet, not green with gain, while the piece's camp doesn't match its hero's.
    txtDescription->SetColor(piece_->IsSameCampWithHero() ? palette::kGain : palette::kQuiet);
  }

  Field<UILabel> title{"title"};
  Field<UIIconCtrl> boxItem{"boxItem"};
  Field<Node> EffectActiveCamp{"EffectActiveCamp"};
  Field<UILabel> txtType{"txtType"};
  Field<UISprite> imgType{"imgType"};
  Field<Node> propertyPanel{"propertyPanel"};
  Field<Node> campPanel{"campPanel"};
  Field<UILabel> txtCampType{"txtCampType"};
  Field<UISprite> imgCampType{"imgCampType"};
  Field<UILabel> txtDescription{"txtDescription"};
  Field<Node> btnForge{"btnForge"};
  Field<Node> btnForgeRedPoint{"btnForgeRedPoint"};
  Field<Node> btnReplace{"btnReplace"};
  Field<Node> btnTakeOff{"btnTakeOff"};
  Shared<EquipmentInfo> piece_;
  Shared<HeroData> hero_;
};
const PanelClass<UIEquipmentTips, &UIEquipmentTips::OnClickForge, &UIEquipmentTips::OnClickReplace,
                 &UIEquipmentTips::OnClickTakeOff, &UIEquipmentTips::OnClickSources,
                 &UIEquipmentTips::ShowProfessionalTips, &UIEquipmentTips::ShowCampTips>
    kTipsPanel(panels::UIEquipmentTips);
const PanelSample kTipsSample(panels::UIEquipmentTips,
                              {.player = "veteran", .args = [] {
                                 // The piece comes from those that nobody wears; the hero is there
                                 // so that the buttons show.
                                 const auto hero = FirstOf(HeroQueries::GetAllHero());
                                 return Args{SamplePiece(&EquipmentInfo::IsCanRecast), hero};
                               }});

// What a piece gives a hero of this camp, with what that is more or less than the worn one's.
std::string ComparedValues(const EquipmentInfo& piece, const Shared<EquipmentInfo>& worn, int32_t camp) {
  // The two lists are compared by index, so zeros are kept in both: leaving them out would shift
  // one list against the other. With nothing worn, empty properties stand in for the other side.
  const auto values = GetPropertyDetailList(piece.PropertiesFor(camp), /*isIgnoreZeroValue=*/false);
  const auto others = GetPropertyDetailList(worn ? worn->PropertiesFor(camp) : BattleProperties(),
                                            /*isIgnoreZeroValue=*/false);
  std::string text;
  for (size_t i = 0; i < values.size(); ++i) {
    const double gain = values[i].Value - others[i].Value;
    // Left out just when neither piece has the attribute. If the new piece has 0 and the worn one
    // 50, the line still appears, as "+0 (-50)", because the hero would lose something.
    if (values[i].Value == 0 && gain == 0) continue;
    text += Format("{0}{1} +{2:N0}", text.empty() ? "" : "\n", values[i].Name, values[i].Value);
    // With nothing worn the gain equals the whole value and would repeat it. Otherwise 120 against
    // a worn 100 reads "+120 (+20)"; a loss brings its own minus sign, so its format adds none.
    if (!worn || gain == 0) continue;
    text += " " + MUtils::Colored(gain > 0 ? palette::kGain : palette::kLack,
                                  Format(gain > 0 ? "(+{0:N0})" : "({0:N0})", gain));
  }
  return text;
}

// A piece that the hero may wear, and who wears it now.
class UIEquipmentReplaceItem : public UISuperGridItemCtrl {
 public:
  // Both bodies stand below UIEquipmentReplace, because they call its members.
  void SetInfo() override;
  void OnClickWear();

 private:
  Field<UIIconCtrl> boxItem{"boxItem"};
  Field<UILabel> txtDescription{"txtDescription"};
  Field<UILabel> txtValues{"txtValues"};
  Field<UILabel> ownCamp{"ownCamp"};
  Field<Node> btnReplace{"btnReplace"};
  Field<Node> btnWear{"btnWear"};
  Field<UIIconCtrl> wearer{"wearer"};
};
const ComponentClass<UIEquipmentReplaceItem, &UIEquipmentReplaceItem::OnClickWear> kReplaceItemClass;

// Chooses what a hero wears on one part of his body.
class UIEquipmentReplace : public PanelOf<panels::UIEquipmentReplace> {
 public:
  void OnOpen(Shared<HeroData> hero, EquipmentPartType part) override {
    hero_ = hero;
    part_ = part;
    if (!hero_) return ClosePanel();
    guest->Load(ModelAssetOf(HeroSkins::GetHeroModel(hero_), /*niceModel=*/true));
    equipsGrid->scrollview()->ResetPosition();
    // Redraw reads hero_ and part_, so both are set before it is registered.
    Watch(EmDataType::EQUIP_REFINE_DATA, &UIEquipmentReplace::Redraw);
    Redraw();
  }
  // Looked up anew at each call, so a redraw sees the current piece. Null if the part is bare.
  Shared<EquipmentInfo> Worn() const { return EquipmentParts(*hero_).GetPart(part_); }
  int32_t Camp() const { return hero_->heroTmpl->campType; }
  // Empty for a piece of another camp.
  std::string CampNote(const EquipmentInfo& piece) const {
    if (piece.GetData().equipCamp != Camp()) return "";
    // A stored 1500 is told as 15.
    return TextOf("Gear_OwnCamp", piece.Row()->countryAdd / 100);  // of ten-thousandths
  }
  void OnClickSources() {
    const auto worn = Worn();
    // Points to one grade above what is worn: quality 3 asks for 4, and a bare part asks for 1.
    // Past the highest grade, ShowChestSources falls back to the last chest.
    ShowChestSources(1 + (worn ? worn->Conf.quality : 0));
  }
  // The panel's closing is tied to the expected equipment change, not to the tap, so it stays open
  // while the request is under way.
  void Wear(const EquipmentInfo& piece) {
    const int64_t hero = hero_->Key();
    EquipCGMessage::CG_Dress_Equip(piece.ID, hero, true,
                                   CloseWhenDone(*this, HeroUpdates::ExpectEquipmentChange(hero)));
  }

 private:
  void Redraw() {
    const auto own = Worn();
    myItem->SetActive(!!own);
    if (own) {
      ShowProp(*boxMyItem, *own);
      txtName->SetText(NameOf(*own));
      part::ShowText(ownCampNow, {CampNote(*own)});
      // Measured for this hero's camp, as the list's values are, so that the two can be compared.
      ShowProperties(*myItem, GetPropertyDetailList(own->PropertiesFor(Camp()), /*isIgnoreZeroValue=*/true));
    }
    // Each item calls Worn() again when it is filled, so refilling the list also refreshes the
    // comparisons.
    equipsGrid->SetInfoList(EquipmentDataCenter::GetDataListByPart(*hero_, part_), replaceItem);
  }

  Field<UIModel> guest{"guest"};  // who will wear it
  Field<Node> myItem{"myItem"};
  Field<UIIconCtrl> boxMyItem{"boxMyItem"};
  Field<UILabel> txtName{"txtName"};
  Field<UILabel> ownCampNow{"ownCampNow"};
  Field<UISuperGrid> equipsGrid{"equipsGrid"};
  Field<UIEquipmentReplaceItem> replaceItem{"replaceItem"};
  Shared<HeroData> hero_;
  EquipmentPartType part_ = {};
};
const PanelClass<UIEquipmentReplace, &UIEquipmentReplace::OnClickSources> kReplacePanel(
    panels::UIEquipmentReplace);
constexpr int64_t kSampleHero = 5006, kSampleWearer = 5023;  // of one class
const PanelSample kReplaceSample(
    panels::UIEquipmentReplace,
    {.player = "veteran",
     .before =
         [] {
           // Dressing both heroes first gives the sample a worn piece to compare with and pieces
           // that have another wearer.
           for (const int64_t hero : {kSampleHero, kSampleWearer}) EquipCGMessage::CG_QuickDress_Equip(hero);
         },
     .args =
         [] {
           return Args{HeroQueries::GetHeroDataByHeroKey(kSampleHero), EquipmentPartType::Weapon};
         }});

void UIEquipmentReplaceItem::SetInfo() {
  const auto piece = Data<EquipmentInfo>();
  ShowProp(*boxItem, *piece);
  txtDescription->SetText(NameOf(*piece));
  const auto panel = node().GetComponentInParent<UIEquipmentReplace>();
  txtValues->SetText(ComparedValues(*piece, panel->Worn(), panel->Camp()));
  ownCamp->SetText(panel->CampNote(*piece));
  const auto hero = piece->GetOwnerHero();
  wearer->node().SetActive(!!hero);
  // Wrapped as a PropHeroInfo, the type by which ShowProp tells a hero from an item.
  if (hero) ShowProp(*wearer, PropHeroInfo(hero));
  // Exactly one of the two buttons shows: replace if some hero wears the piece, wear if it is
  // free.
  btnReplace->SetActive(!!hero);
  btnWear->SetActive(!hero);
}

// The request is the same whether or not another hero wears the piece.
void UIEquipmentReplaceItem::OnClickWear() {
  node().GetComponentInParent<UIEquipmentReplace>()->Wear(*Data<EquipmentInfo>());
}

}  // namespace
}  // namespace game::equipment
