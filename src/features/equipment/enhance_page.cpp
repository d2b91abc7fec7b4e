/*
 * Raises one piece of equipment level by level for gold and shows what a level brings. A tap goes
 * through the checks of Enhance, which sends a request; the answer arrives as a change of the bag,
 * which redraws the numbers and plays the gains, and as the end of the request, which sends the
 * next tap counted meanwhile. Show must have handed over a piece before the methods that read its
 * table row may run.
 */
#include <algorithm>

#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/equipment/workshop.h"
#include "protocol/send.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "tables/rows/functions.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/price.h"
#include "widgets/texts/attribute_line.h"
#include "widgets/texts/gain_animation.h"

namespace game::equipment {
namespace {

// A role of level 30 may raise its pieces to 2 * 30 = 60.
constexpr int32_t kLevelsForOneOfRole = 2;

// Which VIP level would make enhancing more successful.
std::string HigherVipHint(const VipPrivilegeTemplateVO& own) {
  using Vip = VipPrivilegeTemplateVO;
  // The order matters: the first privilege the player lacks is the one that is named, and the
  // second is looked at once strengthenCrit is not 0.
  const std::pair<int32_t Vip::*, std::string_view> privileges[] = {
      {&Vip::strengthenCrit, "EquipStrength_EnabelCritical"},
      {&Vip::repeatedlyCrit, "EquipStrength_EnabelMultipleCritical"}};
  for (const auto& [column, key] : privileges) {
    if (own.*column != 0) continue;
    for (const Vip& row : VipPrivilegeTemplateVODataCenter::All()) {
      // The first row in table order wins, so the hint names the lowest level as long as the rows
      // run upwards.
      if (row.*column > 0) return TextOf(key, row.vipLv);
    }
    return "";
  }
  return "";
}

// Shows what the level and the attributes of a piece have gained.
class EquipEnhanceAttributeChangingAnimation : public GainAnimation {
 public:
  struct Change {
    double before = 0, gain = 0;
  };
  // Of the level and two attributes.
  void Play(const std::array<Change, 3>& changes, std::string_view after_level, Callback<> ended) {
    const auto& [level, first, second] = changes;
    GainAnimation::Play({{LvLabel, LvCurValueLabel, level.before, level.gain, std::string(after_level)},
                         {Att1Label, Att1CurValueLabel, first.before, first.gain},
                         {Att2Label, Att2CurValueLabel, second.before, second.gain}},
                        std::move(ended));
  }

 private:
  Field<UILabel> LvLabel{"LvLabel"};
  Field<UILabel> Att1Label{"Att1Label"};
  Field<UILabel> Att2Label{"Att2Label"};
  Field<UILabel> LvCurValueLabel{"LvCurValueLabel"};
  Field<UILabel> Att1CurValueLabel{"Att1CurValueLabel"};
  Field<UILabel> Att2CurValueLabel{"Att2CurValueLabel"};
};
const ComponentClass<EquipEnhanceAttributeChangingAnimation> kGainsClass;

// Raises a piece's level for gold.
class UIEquipEnhanceAttPanel : public WorkshopPage {
 public:
  void OnEnable() override {
    BagDataCenter::OnEquipmentEnhanceValueChanged.AddOnce(this, &UIEquipEnhanceAttPanel::OnEquimentChanged);
  }
  void OnDisable() override {
    BagDataCenter::OnEquipmentEnhanceValueChanged.Remove(this, &UIEquipEnhanceAttPanel::OnEquimentChanged);
    // Taps that wait are dropped with the page, so the end of the running request sends nothing
    // more. under_way_ stays, since that end will clear it.
    taps_ahead_ = 0;
  }
  bool IsBusy() const override { return attributeChangeAnima->IsPlaying(); }

  void Show(const Shared<EquipDataInfo>& piece) override {
    attributeChangeAnima->Stop();
    // The same record may be shown again while taps wait, and they still count; those meant for
    // another piece must not be spent on this one.
    if (piece != piece_) taps_ahead_ = 0;
    piece_ = piece;
    content->SetActive(!!piece);
    emptyObj->SetActive(!piece);
    if (!piece) return;
    ShowLevel(piece->equipBagInfo->lv);
  }

  void OnBtnQiangHuaClicked() {
    // Three quick taps send one request and leave taps_ahead_ at 2; GoOn sends those two, one
    // after the other.
    if (!under_way_) return Enhance(false);
    ++taps_ahead_;
  }
  void OnBtnZiDongQiangHuaClicked() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::EquipAutoStrength)) Enhance(true);
  }

 private:
  static int32_t MaxLevel() { return kLevelsForOneOfRole * RoleDataCenter::GetLevel(); }
  static std::string OfCap() { return Join(" / ", MaxLevel()); }
  int64_t ValueAt(const EquipAttribute& attribute, int32_t level) const {
    return attribute.ValueAt(*piece_->equipTemplateVO, level);
  }
  Cost PriceAfter(int32_t level) const {
    const EquipTemplateVO& row = *piece_->equipTemplateVO;
    // The price belongs to the level that is reached: at level 12 it is looked up for 13.
    return {EItemType::Silver, 0, GoldForLevel(level + 1, row.grade, row.equipType)};
  }

  void ShowLevel(int32_t level) {
    const bool can_grow = level < MaxLevel();
    ShowGains(level, can_grow ? level + 1 : level);
    consume->node().SetActive(can_grow);
    consume->Show(PriceAfter(level));
    enhance->SetState(can_grow);
    ShowPrivileges(can_grow);
  }

  // The next level may lie several above, as after a quick run. Role level 30, level 12 and next
  // 13 give 12 / 60 and 13 / 60; equal levels leave the second text blank.
  void ShowGains(int32_t level, int32_t next) {
    levelLine->Show(TextOf("Enhance_Level"), Join(level, OfCap()), next > level ? Join(next, OfCap()) : "");
    const auto attributes = AttributesOf(*piece_->equipTemplateVO);
    AttributeLine* lines[] = {property1.Get(), property2.Get()};
    for (size_t i = 0; i < std::size(lines); ++i) {
      lines[i]->node().SetActive(i < attributes.size());
      if (i < attributes.size())
        lines[i]->Show(attributes[i].type, ValueAt(attributes[i], level), ValueAt(attributes[i], next));
    }
    duelNote->SetActive(std::ranges::count(attributes, EmHeroAttributes::Attack, &EquipAttribute::type) > 0);
  }

  void ShowPrivileges(bool can_grow) {
    const bool open = RoleDataCenter::IsFunctionOpened(EmFunctionID::EquipAutoStrength);
    btnQiangHua5Times->SetState(open && can_grow);
    const auto function = NewFunctionTemplateVODataCenter::GetTemplateVO(
        static_cast<int32_t>(EmFunctionID::EquipAutoStrength), false);
    // The label explains a closed function; it is blank once the function is open or when the
    // table has no row for it.
    lblOpenTips->SetText(open || !function ? ""
                                           : TextOf("Enhance_SeveralOpens", TextOf(function->clickTips)));
    const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
    higherVIPMoreRpLabel->SetText(vip ? HigherVipHint(*vip) : "");
  }

  // Each check that fails returns before under_way_ is set, and GoOn reads that as a sign that no
  // request went out.
  void Enhance(bool several) {
    if (!piece_) return;
    if (piece_->equipBagInfo->lv >= MaxLevel()) return Toast("Equip_Already_Reach_Max");
    if (!PriceAfter(piece_->equipBagInfo->lv).Check()) return;
    const int64_t key = piece_->Key();
    // The callback can outlive the page, so it holds a Ref and tests it. unmark runs first and in
    // either case, to take back what ExpectEnhancement marked for this key.
    const RequestEnded ended = [unmark = BagDataCenter::ExpectEnhancement(key),
                                page = Ref<UIEquipEnhanceAttPanel>(this)](const RequestEnd& end) {
      unmark(end);
      if (const auto quick = OutcomeOf<GC_QuickStreng_Equip_Msg>(end))
        Toast(quick->critCount > 0 ? "EquipStrength_AutoStrengthen" : "EquipStrength_SeveralLevels",
              quick->lvUp, quick->critCount);
      if (page) page->GoOn(end == RequestEnd::Done);
    };
    if (several) return EquipCGMessage::CG_QuickStreng_Equip(key, true, ended);
    under_way_ = true;
    constexpr bool kBlocksTouches = false;  // further taps count
    EquipCGMessage::CG_Streng_Equip(key, {}, {}, kBlocksTouches, ended);
  }
  void GoOn(bool is_done) {
    // Cleared first, because Enhance sets it again if it sends. Still false afterwards means that
    // the chain has ended, and the remaining taps go with it.
    under_way_ = false;
    if (is_done && taps_ahead_ > 0) {
      --taps_ahead_;
      Enhance(false);
    }
    if (!under_way_) taps_ahead_ = 0;  // refused, or a level that can't be paid
  }

  void OnEquimentChanged(const Shared<EquipBagInfo>& before, const Shared<EquipBagInfo>& after) {
    if (!piece_ || piece_->Key() != after->key || before->lv == after->lv) return;
    using Change = EquipEnhanceAttributeChangingAnimation::Change;
    std::array<Change, 3> changes = {Change(before->lv, after->lv - before->lv)};
    // Slot 0 is the level, so the attributes fill 1 and 2; there is no room for a third.
    size_t line = 1;
    for (const EquipAttribute& attribute : AttributesOf(*piece_->equipTemplateVO)) {
      const double now = static_cast<double>(ValueAt(attribute, before->lv));
      changes[line++] = {now, static_cast<double>(ValueAt(attribute, after->lv)) - now};
    }
    // The order counts: ShowLevel sets price and buttons for the new level, then ShowGains puts
    // the old one back in the lines. From 12 to 13 the price is already that of 14 while the lines
    // read 12 and 13.
    ShowLevel(after->lv);              // at once, for those who go on tapping
    ShowGains(before->lv, after->lv);  // until the values have counted up
    successEffect->Play();
    attributeChangeAnima->Play(changes, OfCap(), onChanged);
  }

  Field<Node> content{"content"};
  Field<Node> emptyObj{"emptyObj"};
  Field<AttributeLine> levelLine{"levelLine"};
  Field<AttributeLine> property1{"property1"};
  Field<AttributeLine> property2{"property2"};
  Field<Node> duelNote{"duelNote"};
  Field<PriceCtrl> consume{"consume"};
  Field<UIButton3> enhance{"enhance"};
  Field<UIButton3> btnQiangHua5Times{"btnQiangHua5Times"};
  Field<UILabel> lblOpenTips{"lblOpenTips"};
  Field<UILabel> higherVIPMoreRpLabel{"higherVIPMoreRpLabel"};
  Field<UIParticleEffect> successEffect{"successEffect"};
  Field<EquipEnhanceAttributeChangingAnimation> attributeChangeAnima{"attributeChangeAnima"};
  Shared<EquipDataInfo> piece_;
  bool under_way_ = false;
  int taps_ahead_ = 0;  // while a level is under way
};
using EnhancePage = UIEquipEnhanceAttPanel;
const ComponentClass<EnhancePage, &EnhancePage::OnBtnQiangHuaClicked,
                     &EnhancePage::OnBtnZiDongQiangHuaClicked>
    kEnhanceClass;

}  // namespace
}  // namespace game::equipment
