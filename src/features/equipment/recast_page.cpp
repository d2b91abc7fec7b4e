/*
 * Asks the server for a new camp for a piece, spins a wheel to the camp that was drawn, then lets
 * the player keep or drop it. The result is already in the piece's record when the spin starts, so
 * refreshes are held back until the wheel stops and then show the decision. A place on the wheel
 * is an index into camps_, which RefreshRecastState fills; the spin, the lit sector and the drawn
 * camp all rely on that order.
 */
#include "data/bag/bag_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "engine/draw/image.h"
#include "engine/scene/world.h"
#include "enums/items.h"
#include "features/equipment/forge.h"
#include "features/equipment/pieces.h"
#include "protocol/equip.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/items/price.h"

namespace game::equipment {
namespace {

// A camp on the wheel.
class UIEquipmentRecastItem : public Component {
 public:
  void SetData(const CountryTemplateVO& camp) {
    imgCamp->SetSprite(camp.Image);
    SetSelect(false);
  }
  void SetSelect(bool selected) { imgSelect->SetActive(selected); }

 private:
  Field<UISprite> imgCamp{"imgCamp"};
  Field<Node> imgSelect{"imgSelect"};
};
const ComponentClass<UIEquipmentRecastItem> kRecastItemClass;

// Empty if no new camp waits.
std::string KeepQuestion(const EquipmentInfo& piece) {
  const auto row = [](int32_t camp) { return CountryTemplateVODataCenter::GetTemplateVO(camp, false); };
  const auto now = row(piece.GetData().equipCamp), drawn = row(piece.GetData().recastCamp);
  // The question needs both names, so a missing row on either side gives no text.
  if (!now || !drawn) return "";
  const auto wearer = piece.GetOwnerHero();
  // True when the drawn camp is that of the hero who wears the piece; the question then has its
  // own wording.
  const bool suits = wearer && wearer->heroTmpl->campType == drawn->id;
  return TextOf(suits ? "Gear_KeepWearersCamp" : "Gear_KeepCamp", TextOf(now->langId), TextOf(drawn->langId));
}

// Draws a new camp for a piece, which the player then keeps or drops.
class UIEquipmentRecast : public ForgePage {
 public:
  void OnEnable() override {
    EquipmentDataCenter::Instance().ReceiveRecast.AddOnce(this, &UIEquipmentRecast::StarRecastAnim);
    EquipmentDataCenter::Instance().RefreshRecast.AddOnce(this, &UIEquipmentRecast::RefreshRecastState);
  }
  void OnDisable() override {
    EquipmentDataCenter::Instance().ReceiveRecast.Remove(this, &UIEquipmentRecast::StarRecastAnim);
    EquipmentDataCenter::Instance().RefreshRecast.Remove(this, &UIEquipmentRecast::RefreshRecastState);
    // A spin cut short isn't taken up again when the page returns.
    wheel_.Stop();
  }
  void OnUpdate() override {
    if (!wheel_.IsSpinning()) return;
    wheel_.Step(world().Clock().delta);
    Light(wheel_.Sector());
    // Step may have ended the spin, hence the second test. This refresh makes up for those that
    // were turned away during the spin.
    if (!wheel_.IsSpinning()) RefreshRecastState();
  }

  void SetData(const Shared<EquipmentInfo>& piece) override {
    piece_ = piece;
    // Must come before the refresh, which does nothing while the wheel spins and would leave the
    // former piece on show.
    wheel_.Stop();
    txtName->SetText(NameOf(*piece));
    ShowProperties(*panelProperties, GetPropertyDetailList(piece->Properties(), /*isIgnoreZeroValue=*/true));
    RefreshRecastState();
  }
  void RefreshRecastState() {
    if (!piece_ || wheel_.IsSpinning()) return;
    const EquipInfoNData& record = piece_->GetData();
    ShowProp(*itemBox, *piece_);
    EffectActiveCamp->SetActive(piece_->IsSameCampWithHero());
    // This and panelRecast exclude each other: a waiting camp must be decided before the next
    // recast is offered.
    panelConfirm->SetActive(record.recastCamp > 0);
    keepCamp->SetText(KeepQuestion(*piece_));
    panelRecast->SetActive(record.recastCamp < 1);
    camps_.clear();
    // The piece's present camp has no sector. With camps 1 to 4 and a piece of camp 2, camps_
    // holds 1, 3 and 4, and a drawn 4 is at place 2.
    for (const CountryTemplateVO& camp : CountryTemplateVODataCenter::All()) {
      if (camp.id != record.equipCamp) camps_.push_back(&camp);
    }
    size_t i = 0;
    for (auto* sector : Sectors()) {
      sector->node().SetActive(i < camps_.size());
      if (i < camps_.size()) sector->SetData(*camps_[i++]);
    }
    // Comes after the sectors are filled, because SetData clears their selection.
    Light(DrawnPlace());
    price->Show(Price());
  }
  // The piece has its new camp by now.
  void StarRecastAnim() {
    if (!piece_) return;
    // Uses the camps_ of the last refresh. If the wheel doesn't start, the result is shown at
    // once.
    if (!wheel_.Start(DrawnPlace(), static_cast<int>(camps_.size()))) RefreshRecastState();
  }

  void OnClickRecast() {
    // No second recast while the first result is still being revealed.
    if (wheel_.IsSpinning()) return;
    if (!Price().Enough()) return Toast("EquipTips10");
    EquipCGMessage::CG_Recast_Equip(piece_->ID);
  }
  void OnClickCancel() { Decide(kDrop); }
  void OnClickSave() { Decide(kKeep); }

 private:
  static Cost Price() { return {EItemType::NormalItem, StaticDataCenter::GetConstVO()->recastExpend, 1}; }
  std::vector<UIEquipmentRecastItem*> Sectors() const {
    return node().GetComponentsInChildren<UIEquipmentRecastItem>(Inactive::Include);
  }
  // Of the camp that waits for the player's decision; -1 for none.
  int DrawnPlace() const {
    const auto drawn = std::ranges::find(camps_, piece_->GetData().recastCamp, &CountryTemplateVO::id);
    return drawn == camps_.end() ? -1 : static_cast<int>(drawn - camps_.begin());
  }
  void Light(int place) const {
    // Counts down to the sector to light: place 2 reaches 0 at the third one. A place of -1 starts
    // below 0 and so clears them all.
    for (auto* sector : Sectors()) sector->SetSelect(place-- == 0);
  }
  static constexpr int32_t kDrop = 1, kKeep = 2;
  void Decide(int32_t choice) { EquipCGMessage::CG_Update_Recast_Equip(piece_->ID, choice); }

  Field<UILabel> txtName{"txtName"};
  Field<UIIconCtrl> itemBox{"itemBox"};
  Field<Node> EffectActiveCamp{"EffectActiveCamp"};
  Field<Node> panelProperties{"panelProperties"};
  Field<PriceCtrl> price{"price"};
  Field<Node> panelRecast{"panelRecast"};
  Field<Node> panelConfirm{"panelConfirm"};
  Field<UILabel> keepCamp{"keepCamp"};
  Shared<EquipmentInfo> piece_;
  // Points to rows of the camp table and owns none of them.
  std::vector<const CountryTemplateVO*> camps_;
  CampWheel wheel_;
};
using RecastPage = UIEquipmentRecast;
const ComponentClass<RecastPage, &RecastPage::OnClickRecast, &RecastPage::OnClickCancel,
                     &RecastPage::OnClickSave>
    kRecastClass;

}  // namespace
}  // namespace game::equipment
