/*
 * Previews and sends the strengthening of one piece with chosen materials. SetData comes first: it
 * makes chosen_, which RefreshStrengthPre and ShowMaterials use unchecked. Taps and holds on a
 * cell change the selectCount of its material, then call RefreshStrengthPre on the page found
 * among the cell's parents. That stores a new preview_, from which RefusalOf judges the next
 * choice and Strengthen takes the price, so a changed count without a refresh leaves both working
 * with old numbers. Strengthen sends the choice once its checks have passed, and RefreshAll and
 * FollowBag redraw the page when data changes.
 */
#include <optional>

#include "data/equipment/equipment_data_center.h"
#include "data/equipment/strengthen.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/world.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/equipment/forge.h"
#include "features/equipment/pieces.h"
#include "framework/panels/subscriptions.h"
#include "framework/pointer_callbacks.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"

namespace game::equipment {
namespace {

// A kind of material. Tapping it chooses one more; holding it, faster and faster.
class StrengthenPropBox : public UISuperGridItemCtrl {
 public:
  void OnWake() override;
  void SetInfo() override;

 private:
  void OnPressed(Node& pressed, bool down);
  void OnHeld(int direction);
  void OnTapped(int direction);
  void Change(int64_t count);

  Field<UIIconCtrl> itemBox{"boxItem"};
  Field<Node> btnMinus{"btnMinus"};
  Field<UILabel> txtNum{"txtNum"};
  // Real time of the latest press, from which OnHeld works out how long the hold has lasted.
  double pressed_at_ = 0;
  int64_t gained_ = 0;  // experience, since the press
  // The first makes OnTapped ignore the click that ends a hold; the second limits a hold to one
  // error tip. A new press clears both.
  bool was_held_ = false, has_refused_ = false;
};
const ComponentClass<StrengthenPropBox> kPropBoxClass;

// Strengthens a piece with the experience of other pieces and items, which are used up.
class UIEquipmentStrength : public ForgePage {
 public:
  void OnEnable() override {
    EquipmentDataCenter::Instance().RefreshStrengthenData.AddOnce(this, &UIEquipmentStrength::RefreshAll);
    bag_.Watch({EmDataType::ITEM_IN_SLOT, EmDataType::EQUIP_REFINE_DATA, EmDataType::PLAYERINFO},
               {this, &UIEquipmentStrength::FollowBag});
  }
  void OnDisable() override {
    // Undoes what OnEnable set up, so that data changes do not redraw a disabled page.
    EquipmentDataCenter::Instance().RefreshStrengthenData.Remove(this, &UIEquipmentStrength::RefreshAll);
    bag_.End();
  }

  void SetData(const Shared<EquipmentInfo>& piece) override {
    piece_ = piece;
    // Builds a new controller for this piece instead of reusing the one made for the piece before.
    chosen_.emplace(piece);
    btnSwitch->SetValue(UIStrengthenDataController::SparesLegends(), false);
    txtName->SetText(NameOf(*piece));
    ShowMaterials({.bResetPos = true});
  }
  void RefreshAll() {
    // The subscription starts in OnEnable, which does not wait for SetData, so there may be no
    // controller yet.
    if (!chosen_) return;
    chosen_->RefreshMaterials();
    ShowMaterials({});
    effectStrengthen->Play();
  }

  // Why no more of a material can be chosen.
  EquipmentError RefusalOf(const EquipmentMaterial& material) const {
    // The order decides which reason is told when several hold: a piece at its top level gives
    // MAX_LEVEL even if the material is used up too. CANNOT_SELECT_LEGEND comes last, so it means
    // that nothing else stands in the way.
    if (piece_->IsMaxLevel()) return EquipmentError::MAX_LEVEL;
    if (preview_.IsLastProcess) return EquipmentError::MAX_EXP_INPREVIEW;
    if (material.GetCanSelectCount() < 1) return EquipmentError::SELECTEEDALL;
    const bool spared = material.IsLegendQuality() && UIStrengthenDataController::SparesLegends();
    return spared ? EquipmentError::CANNOT_SELECT_LEGEND : EquipmentError::NONE;
  }

  void Onbtn_oneClickaddClicked() {
    if (!chosen_) return;
    // Read before ShowMaterials, which replaces preview_. If the total goes from 1200 to 1500, the
    // tip tells of 300.
    const int64_t before = preview_.TotalExp;
    const auto click = chosen_->SelectMaterialWithOneClick();
    if (click.error != EquipmentError::NONE) return EquipmentTools::ShowErrorTips(click.error);
    ShowMaterials({});
    if (preview_.TotalExp > before) EquipmentTools::ShowAddExpTips(preview_.TotalExp - before);
    // Follows ShowMaterials, which hands the grid its list. A negative index selects no cell.
    if (click.endIndex >= 0) content->SelectItem(click.endIndex);
  }
  void Onbtn_strengthClicked() {
    if (chosen_) StartRoutine(Strengthen());
  }
  // Redraws nothing, since RefusalOf reads the setting afresh at each tap or hold. Strengthen asks
  // about chosen legendary pieces whatever the setting is.
  void OnChangeValue(bool spare) { UIStrengthenDataController::SpareLegends(spare); }

  void RefreshStrengthPre() {
    // The one place that sets preview_; call it after any change to what is chosen. It needs
    // chosen_, so SetData must have run.
    preview_ = chosen_->GetPreviewStrengthenInfo();
    const bool rises = preview_.IsLevelUpInPreview, chose = !chosen_->GetSelectedMaterials().empty();
    // Without a rise the second list is empty, so no next values are handed over.
    ShowProperties(*levelUpProperties, preview_.CurProperties,
                   rises ? preview_.NextProperties : std::vector<PropertyValue>());
    ShowStars(*panelStar, piece_->GetLevel(), piece_->GetMaxLevel());
    panelStarArrow->SetActive(rises);
    panelStarTo->SetActive(rises);
    ShowStars(*panelStarTo, preview_.LevelData.Level, piece_->GetMaxLevel());

    const std::string next = TextOf("Text_Pair", TextOf("ATTR_STRENGTHEN_LEVEL"),
                                    Join(preview_.NextLevel, preview_.IsLastProcess ? " (MAX)" : ""));
    // At the top level this label takes the text of the next level and txt_lvup stays empty.
    // Otherwise a LastLevel of 0 reads as not strengthened, while a LastLevel of 3 with a
    // NextLevel of 5 puts 3 here and 5 in txt_lvup.
    txt_lv->SetText(piece_->IsMaxLevel() ? next  // which it has reached
                    : preview_.LastLevel < 1
                        ? TextOf("TEXT_NOTSTRENGTHEN")
                        : TextOf("Text_Pair", TextOf("ATTR_STRENGTHEN_LEVEL"), preview_.LastLevel));
    txt_lvup->SetText(piece_->IsMaxLevel() ? "" : next);
    expSlider->SetValue(preview_.SliderValue);
    expStrip->SetSprite(chose ? "ui/strip_gold" : "ui/strip_green");  // gold: not gained yet
    txtExpProgress->SetText(piece_->IsMaxLevel()
                                ? TextOf("EQUIPMENT_STRENGTHTHEN_MAX_LEVEL_TEXT")
                                : Format("{0:N0}/{1:N0}", preview_.TotalExp, preview_.MaxExp));
    txt_money->node().SetActive(chose);
    txt_money->Show({EItemType::Silver, 0, preview_.NeedMoney});
    btn_strength->SetState(chose);
    // The hint shows only while nothing is chosen; from then on the enabled button takes its
    // place.
    redPoint->SetActive(!chose && IsShowStrengthenRedPoint(piece_));
  }

 private:
  Routine Strengthen() {
    // The first check that fails is the one told, so missing silver is mentioned only when the
    // piece can still rise and something is chosen. The price comes from the stored preview_.
    const EquipmentError refusal =
        piece_->IsMaxLevel()                                       ? EquipmentError::MAX_LEVEL
        : chosen_->GetSelectedMaterials().empty()                  ? EquipmentError::STRENGTHEN_SELECT_TIPS
        : !Cost(EItemType::Silver, 0, preview_.NeedMoney).Enough() ? EquipmentError::GOLD_NOT_ENOUGH
                                                                   : EquipmentError::NONE;
    if (refusal != EquipmentError::NONE) {
      EquipmentTools::ShowErrorTips(refusal);
      co_return;
    }
    // This is why the method is a routine: it waits for the answer without blocking. A refusal
    // leaves the choice as it was.
    if (chosen_->IsExistLegendInSelectedEquipments()) {
      const auto asking = Ask(TextOf("EQUIPMENT_TIPS_SELECTED_LEGENDEQUIPMENT"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // Nothing is redrawn here; that is left to RefreshAll and FollowBag.
    chosen_->SendStrengthenMessage();
  }

  void FollowBag() {
    if (!chosen_) return;
    // The controller takes in the changed bag before the grid and the preview are drawn from it.
    chosen_->FollowBag();
    ShowMaterials({});
  }
  void ShowMaterials(GridUpdate how) {
    ShowProp(*curEquipmentBox, *piece_);
    // Only SetData passes bResetPos, so choosing materials or a change in the bag does not ask the
    // grid to go back to its start.
    content->SetInfoList(chosen_->GetMaterials(), equipmentItem, how);
    RefreshStrengthPre();
  }

  Field<UIIconCtrl> curEquipmentBox{"curEquipmentBox"};
  Field<UILabel> txtName{"txtName"};
  Field<UILabel> txt_lv{"txt_lv"};
  Field<UILabel> txt_lvup{"txt_lvup"};
  Field<Node> panelStar{"panelStar"};
  Field<Node> panelStarArrow{"panelStarArrow"};
  Field<Node> panelStarTo{"panelStarTo"};
  Field<Node> levelUpProperties{"levelUpProperties"};
  Field<UIProgressBar> expSlider{"expSlider"};
  Field<UISprite> expStrip{"strip"};
  Field<UILabel> txtExpProgress{"txtExpProgress"};
  Field<UISuperGrid> content{"content"};
  Field<StrengthenPropBox> equipmentItem{"equipmentItem"};
  Field<PriceCtrl> txt_money{"txt_money"};
  Field<UIToggle> btnSwitch{"btnSwitch"};
  Field<UIButton3> btn_strength{"btn_strength"};
  Field<Node> redPoint{"redPoint"};
  Field<UIParticleEffect> effectStrengthen{"effectStrengthen"};
  Shared<EquipmentInfo> piece_;
  // Empty until the first SetData. Handlers that can run earlier test it before use.
  std::optional<UIStrengthenDataController> chosen_;
  Subscriptions bag_;
  StrengthenPreviewInfo preview_;
};
using StrengthPage = UIEquipmentStrength;
const ComponentClass<StrengthPage, &StrengthPage::Onbtn_oneClickaddClicked,
                     &StrengthPage::Onbtn_strengthClicked, &StrengthPage::OnChangeValue>
    kStrengthClass;

void StrengthenPropBox::OnWake() {
  // The icon and the minus button share the handlers and differ in direction, 1 or -1. The
  // callbacks copy direction, because the parameter is gone by the time they run.
  const auto listen = [this](Node& node, int direction) {
    auto& pointer = UIMouseEvent::On<UIMouseClick>(node);
    pointer.MouseEventUpDown = {this, &StrengthenPropBox::OnPressed};
    pointer.OnLongPressDownCallBack = Callback<>(this, [=, this] { OnHeld(direction); });
    pointer.MouseActon = Callback<>(this, [=, this] { OnTapped(direction); });
  };
  listen(itemBox->node(), 1);
  listen(*btnMinus, -1);
}

void StrengthenPropBox::SetInfo() {
  const auto material = Data<EquipmentMaterial>();
  ShowProp(*itemBox, material->GetProp());
  btnMinus->SetActive(material->selectCount > 0);
  // With something chosen, the text gets both the chosen and the owned count; otherwise the owned
  // count alone.
  if (material->selectCount > 0) {
    part::ShowCount(txtNum, material->selectCount, material->HaveCount());
  } else {
    part::Write(txtNum, {material->HaveCount()});
  }
}

void StrengthenPropBox::OnPressed(Node&, bool down) {
  if (down) {
    pressed_at_ = world().Clock().real_time;
    was_held_ = has_refused_ = false;
  } else if (gained_ > 0) {
    EquipmentTools::ShowAddExpTips(gained_);
  }
  // Cleared on press and on release. OnTapped clears it too after its own tip, so a gain is told
  // once, whichever of the two runs first.
  gained_ = 0;
}

void StrengthenPropBox::OnHeld(int direction) {
  constexpr double kBeforeRepeat = 0.5;
  const double held = world().Clock().real_time - pressed_at_;
  // A press at 10.0 ignores a call at 10.3 and acts on one at 10.6. Until then was_held_ stays
  // false, so a short press still counts as a tap.
  if (held < kBeforeRepeat) return;
  // Set before the refusal is looked at, so the click that ends a refused hold does not tell the
  // error again.
  was_held_ = true;
  const auto material = Data<EquipmentMaterial>();
  const auto refusal = node().GetComponentInParent<StrengthPage>()->RefusalOf(*material);
  // Taking away is not subject to a refusal. HeldStep turns the length of the hold into the size
  // of the step, and direction gives its sign: a step of 5 on the minus button becomes -5.
  if (direction < 0 || refusal == EquipmentError::NONE) return Change(direction * HeldStep(held));
  // A spared legend stops a hold without a word, though a tap does tell it. Other reasons are told
  // once per hold, as std::exchange sets the flag while reading it.
  if (refusal != EquipmentError::CANNOT_SELECT_LEGEND && !std::exchange(has_refused_, true))
    EquipmentTools::ShowErrorTips(refusal);
}

// A click that ends a long press is none.
void StrengthenPropBox::OnTapped(int direction) {
  // Reading the flag also clears it, so one hold swallows one click.
  if (std::exchange(was_held_, false)) return;
  SoundClick(direction > 0 ? itemBox->node() : *btnMinus, kTapSound);
  const auto refusal = node().GetComponentInParent<StrengthPage>()->RefusalOf(*Data<EquipmentMaterial>());
  if (direction > 0 && refusal != EquipmentError::NONE) return EquipmentTools::ShowErrorTips(refusal);
  Change(direction);
  // After a tap on the minus button gained_ is still 0, so no tip appears.
  if (gained_ > 0) EquipmentTools::ShowAddExpTips(gained_);
  gained_ = 0;
}

void StrengthenPropBox::Change(int64_t count) {
  EquipmentMaterial& material = *Data<EquipmentMaterial>();
  // ChangeSelectCount decides how far the count really moves, so the old count is kept to measure
  // it. If nothing moved, there is nothing to redraw.
  const int64_t before = material.selectCount;
  material.ChangeSelectCount(count);
  if (material.selectCount == before) return;
  // Going from 2 to 5 at a unitExp of 100 adds 300; going from 5 to 2 adds 0, not -300.
  gained_ += std::max<int64_t>(0, material.selectCount - before) * material.unitExp;
  SetInfo();
  // Must follow the change at once: during a hold the next OnHeld asks RefusalOf, which reads the
  // preview made here.
  node().GetComponentInParent<StrengthPage>()->RefreshStrengthPre();
}

}  // namespace
}  // namespace game::equipment
