/*
 * Describes a piece of equipment with its training, attributes, suit and wearer, and offers at
 * most one action on it. `UIEquipDetailPanel` sorts out what it was opened with and fills one
 * `EquipmentDetailPanel`, or two when there is a worn piece to compare. Each of these takes its
 * lines from `DetailLines` and hands the suit to `UIEquipSuitPanel`, whose items can open the same
 * panel for their own piece. For another player's hero, an `OthersGear` is passed all the way down
 * and tells what he wears.
 */
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_updates.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/talents/equip_gifts_data_center.h"
#include "engine/scene/palette.h"
#include "enums/items.h"
#include "features/equipment/detail.h"
#include "features/equipment/public/suit.h"
#include "features/equipment/workshop.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIEquipDetailPanel.h"
#include "panels/UIRetrieveResultPanel.h"
#include "protocol/common.h"
#include "protocol/equip.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/items/others_gear.h"
#include "widgets/texts/attribute_line.h"

namespace game::equipment {
namespace {

// Null for what he doesn't wear, and where the hero is the player's.
Shared<HeroEquipInfo> PieceIn(const Shared<OthersGear>& others, int32_t equip) {
  constexpr int32_t kEquipment = 1;  // HeroEquipInfo::type
  // The type is compared as well as the id, since the entries aren't all equipment.
  return FirstWhere(ItemsOf(others), [=](const auto& piece) {
    return piece->type == kEquipment && piece->templateId == equip;
  });
}

// A piece of a suit, grey unless the hero wears it.
class SuitEquipItem : public Component {
 public:
  void SetInfo(int32_t equip, bool worn, int64_t hero, const Shared<OthersGear>& others) {
    equip_ = equip;
    // Without a wearer the click finds no key, and the panel shows a preview of the piece.
    hero_ = worn ? hero : 0;
    others_ = others;
    iconctrl->SetInfo(equip, EItemType::EquipmentAndDebris);
    iconctrl->SetGray(!worn);
  }
  void OnClick() {
    // Another player's piece isn't in the bag, so it has to be looked for first.
    if (const auto his = PieceIn(others_, equip_)) return ShowOthersPiece(*his, others_);
    int64_t key = 0;
    for (const auto& piece : BagDataCenter::GetEquipsOnHero(hero_)) {
      // Hero 0 means that nobody wears it, so no match may count then. The key also stays 0 if a
      // fragment's suit is shown as worn but the hero lacks this piece.
      if (piece && piece->equipTemplateVO->equipID == equip_ && hero_ != 0) key = piece->Key();
    }
    // The key travels in the place of the worn piece, and `OnOpen` reads it there.
    Open(panels::UIEquipDetailPanel, equip_, key);
  }

 private:
  Field<UIIconCtrl> iconctrl{"iconctrl"};
  int32_t equip_ = 0;
  int64_t hero_ = 0;
  Shared<OthersGear> others_;
};
const ComponentClass<SuitEquipItem, &SuitEquipItem::OnClick> kSuitItemClass;

// The suit's pieces, and what two, three and four of them give.
class UIEquipSuitPanel : public EquipSuit {
 public:
  void OpenEquipSuitPanel(int32_t equip, bool fragment, int64_t hero) override {
    Show(equip, fragment, hero, nullptr);
  }
  // With `others`, of another player's hero who wears these.
  void Show(int32_t equip, bool fragment, int64_t hero, const Shared<OthersGear>& others) {
    const auto suit = SuitOf(equip);
    node().SetActive(!!suit);
    // Most of what follows needs the suit, so a piece without one just hides this part.
    if (!suit) return;
    lblSuitName->SetText(TextOf(suit->namelange));
    const std::vector<int32_t> worn = WornBy(hero);
    int32_t count = 0;
    size_t i = 0;
    const auto members = suit->equips();
    // Items and members are matched by position, so there must not be more items than the suit has
    // pieces. Hidden items are included to keep the positions fixed.
    for (auto* item : node().GetComponentsInChildren<SuitEquipItem>(Inactive::Include)) {
      const int32_t member = members[i++];
      // A fragment's suit is shown in full colour, and all its pieces count towards the tiers.
      // Otherwise a piece counts if either source of worn equipment has it.
      const bool is_worn = fragment || std::ranges::count(worn, member) > 0 || PieceIn(others, member);
      count += is_worn;
      item->SetInfo(member, is_worn, hero, others);
    }
    // `SuitTiers` gives exactly three tiers, one for each label. A further tier would need a label
    // here.
    UILabel* labels[] = {tier2.Get(), tier3.Get(), tier4.Get()};
    for (size_t place = 0; const SuitTier& tier : SuitTiers(*suit)) {
      labels[place]->SetText(TextOf("Detail_SuitTier", tier.pieces, tier.text));
      // Lower tiers stay lit: with three pieces worn, the tiers of two and three are coloured and
      // that of four is quiet.
      labels[place++]->SetColor(count >= tier.pieces ? palette::kGain : palette::kQuiet);
    }
  }

 private:
  Field<UILabel> lblSuitName{"lblSuitName"};
  Field<UILabel> tier2{"tier2"};
  Field<UILabel> tier3{"tier3"};
  Field<UILabel> tier4{"tier4"};
};
const ComponentClass<UIEquipSuitPanel> kSuitClass;

// How far a piece has been enhanced and refined; empty if it has not.
std::string TrainingOf(const EquipDataInfo& piece, const Shared<HeroEquipInfo>& his) {
  // A preview has no bag record and counts as untrained.
  const int32_t level = piece.equipBagInfo ? piece.equipBagInfo->lv : 0;
  const int32_t own_grade = piece.equipBagInfo ? EquipRefine::GetEquipRefineLev(piece.Key()) : 0;
  // For another player's piece the grade comes from his record, in place of the one in the
  // player's bag.
  const int32_t grade = his ? his->traitLv : own_grade;
  // Either one is enough to show both: level 0 with grade 2 is still written out in full.
  return level + grade > 0 ? Join(TextOf("Level_Short", level), "   ", GradeText(grade)) : "";
}

// What that has added to an attribute.
std::string TrainedGain(const EquipDataInfo& piece, EmHeroAttributes type) {
  // Attributes outside this table have no trained value, and the end is tested before it is used.
  const auto attribute = std::ranges::find(kEquipAttributes, type, &EquipAttribute::type);
  if (!piece.equipBagInfo || attribute == std::end(kEquipAttributes)) return "";
  // The trained value less the base in the row: 150 against a base of 120 adds " +30". The space
  // in front is there because the text is joined straight to the line's value.
  const int64_t gain = attribute->ValueOf(piece) - (*piece.equipTemplateVO).*attribute->base;
  return gain > 0 ? " " + MUtils::Colored(palette::kGain, Format("+{0:N0}", gain)) : "";
}

// Describes one piece, for a hero if one is given.
class EquipmentDetailPanel : public Component {
 public:
  // Refills everything at each call, since the same component may have described another piece
  // before. A null `action` hides the button, and a null `hero` means that the piece is shown for
  // nobody in particular.
  void RefreshDetail(const Shared<EquipDataInfo>& piece, const Shared<HeroData>& hero,
                     const Shared<DetailAction>& action, bool with_talents,
                     const Shared<OthersGear>& others = nullptr) {
    piece_ = piece;
    hero_ = hero;
    action_ = action;
    const EquipTemplateVO& row = *piece->equipTemplateVO;
    // 0 if nobody wears it, or if it is only a preview.
    const int64_t wearer_key = piece->equipBagInfo ? piece->equipBagInfo->heroKey : 0;
    icon->SetEquipWithOutName(*piece);
    nameLabel->SetText(NameOf(row));
    typeText->SetText(TextOf(row.typeID));
    trainedText->SetText(TrainingOf(*piece, PieceIn(others, row.equipID)));
    const auto wearer = wearer_key != 0 ? HeroQueries::GetHeroDataByHeroKey(wearer_key) : nullptr;
    heroIcon->node().SetActive(!!wearer);
    if (wearer) heroIcon->SetPortrait(*wearer);
    // Empty bonuses leave the plain values of the row, with no line marked as raised.
    ShowLines(DetailLines(row, with_talents
                                   ? EquipGiftsDataCenter::GetTotalAttributeBonusByGroupType(row.equipType)
                                   : TalentBonuses()));
    const int64_t hero_key = hero ? hero->Key() : 0;
    const bool is_fragment = row.fragment == 1;
    // The suit is counted on the hero who wears the piece, and only failing that on the one it is
    // shown for.
    equipSuitPanel->Show(row.equipID, is_fragment, wearer ? wearer_key : hero_key, others);
    button->node().SetActive(!!action);
    // The number of the kind is part of the text key: Replace is 1 and gives
    // "EquipDetailPanel_btn01". Reordering the enum would therefore change the labels.
    if (action)
      actionName->SetText(TextOf(Join("EquipDetailPanel_btn0", static_cast<int32_t>(action->kind))));
  }

  void OnBtnClick() {
    // Taken out before the panel closes, so a second click finds null and does nothing.
    const auto action = std::exchange(action_, nullptr);  // closing ends it
    if (!action) return;
    node().GetComponentInParent<UIPanelCtrlBase>()->ClosePanel();
    if (action->kind == DetailAction::Source) {
      MUtils::ShowItemSources(EItemType::EquipmentAndDebris, piece_->equipTemplateVO->equipID);
    } else if (hero_ && piece_->equipBagInfo) {
      PutOnOrTakeOff(action->kind == DetailAction::TakeOff);
    }
    action->done();
  }

 private:
  // Sends only what would change something. A piece worn by a different hero can be put on this
  // one, but not taken off through him.
  void PutOnOrTakeOff(bool takes_off) {
    const int64_t hero = hero_->Key();
    const bool is_worn = piece_->equipBagInfo->heroKey == hero;
    if (takes_off && is_worn) {
      EquipCGMessage::CG_Unsnatch_Equip(piece_->Key(), hero, true, HeroUpdates::ExpectEquipmentChange(hero));
    } else if (!takes_off && !is_worn) {
      EquipCGMessage::CG_Dress_Equip(piece_->Key(), hero, true, HeroUpdates::ExpectEquipmentChange(hero));
    }
  }

  void ShowLines(const std::vector<DetailLine>& details) {
    size_t i = 0;
    for (auto* line : porpertys->GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
      line->node().SetActive(i < details.size());
      // Not a break, because the lines left over from a longer description still have to be
      // hidden. Details beyond the last line aren't shown.
      if (i == details.size()) continue;
      const DetailLine& detail = details[i++];
      line->Show(TextOf(Join("propertyName", detail.attribute)),
                 Join(detail.value, TrainedGain(*piece_, EmHeroAttributes{detail.attribute})), "",
                 MUtils::GetAttrIconID(EmHeroAttributes{detail.attribute}));
      // Green for talents colours the whole value, while the gain from training brings its own
      // colour.
      line->value->SetColor(detail.raised ? palette::kGain : palette::kText);
    }
  }

  Field<UIIconCtrl> icon{"icon"};
  Field<HeroPortraitCtrl> heroIcon{"heroIcon"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> typeText{"typeText"};
  Field<UILabel> trainedText{"trainedText"};
  Field<Node> porpertys{"porpertys"};
  Field<UIEquipSuitPanel> equipSuitPanel{"equipSuit"};
  Field<UIButton3> button{"button"};
  Field<UILabel> actionName{"actionName"};
  Shared<EquipDataInfo> piece_;
  Shared<HeroData> hero_;
  Shared<DetailAction> action_;
};
const ComponentClass<EquipmentDetailPanel, &EquipmentDetailPanel::OnBtnClick> kDetailClass;

// Describes a piece, and beside it the one that the hero wears now. A piece is given as its record, or by the
// id of its row and then, in place of the worn one, its key. For another player's hero, all that he wears
// comes in the hero's place.
class UIEquipDetailPanel : public PanelOf<panels::UIEquipDetailPanel> {
 public:
  // The arguments are loosely typed, and each `Or` gives its fallback where the value is of
  // another kind. `worn` may thus be a record or a key, and `forHero` one of the player's heroes
  // or another player's gear.
  void OnOpen(Value piece, Value worn, Value forHero, Shared<DetailAction> action,
              bool withTalents) override {
    const auto hero = forHero.Or(Shared<HeroData>());
    // What is taken apart shows them, too.
    const bool talents = withTalents || IsLocalPanelOpen(panels::UIRetrieveResultPanel);
    auto offered = piece.Or(Shared<EquipDataInfo>());
    // Only reached when an id was given, so `worn` is read as a key here.
    if (!offered) offered = PieceOf(piece.Or(0), worn.Or(int64_t{0}));
    // Neither the bag nor the table knows the piece, so there is nothing to describe.
    if (!offered) return ClosePanel();
    const auto current = worn.Or(Shared<EquipDataInfo>());
    detailPanel1->node().SetActive(!!current);
    // The worn piece is there to compare and gets no action; the button belongs to the offered
    // one.
    if (current) detailPanel1->RefreshDetail(current, hero, nullptr, talents);
    detailPanel2->RefreshDetail(offered, hero, action, talents, forHero.Or(Shared<OthersGear>()));
  }

 private:
  Field<EquipmentDetailPanel> detailPanel1{"detailPanel1"};
  Field<EquipmentDetailPanel> detailPanel2{"detailPanel2"};
};
const PanelClass<UIEquipDetailPanel> kDetailPanel(panels::UIEquipDetailPanel);
const PanelSample kDetailSample(panels::UIEquipDetailPanel,
                                {.player = "veteran",
                                 .before =
                                     [] {
                                       // Dresses the hero first, because the arguments below take
                                       // the front of what he wears, which must not be empty.
                                       const int64_t hero = FirstOf(HeroQueries::GetAllHero())->Key();
                                       for (const int64_t piece : {31002, 31006})
                                         EquipCGMessage::CG_Dress_Equip(piece, hero);
                                     },
                                 .args =
                                     [] {
                                       const auto action = MakeShared<DetailAction>();
                                       action->kind = DetailAction::Replace;
                                       const auto hero = FirstOf(HeroQueries::GetAllHero());
                                       const auto worn = BagDataCenter::GetEquipsOnHero(hero->Key()).front();
                                       // The key decides: id 1005 is used only if the bag has no
                                       // piece 31004.
                                       return Args{PieceOf(1005, 31004), worn, hero, action};
                                     }});

}  // namespace
}  // namespace game::equipment
