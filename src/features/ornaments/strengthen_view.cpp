/*
 * Lets the player pick materials for one ornament, previews the growth and sends the request. The
 * pick lives in chosen_ as keys; the list, the slots and the automatic fill all change it and then
 * call Redraw, which drops stale keys and derives slots, price, bars and attributes from the rest.
 * Strengthening checks the pick and the silver, then hands copies of the keys to a routine that
 * plays the effects before it sends. Show has to set target_ before anything is drawn, as the
 * drawing code reads it unchecked.
 */
#include "features/ornaments/strengthen_view.h"

#include <algorithm>
#include <numeric>

#include "data/lists.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "shell/ask.h"
#include "shell/audio_manager.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/ornaments.h"
#include "widgets/parts/show_text.h"

// The page that strengthens an ornament by feeding others to it.
namespace game::ornaments {
namespace {

const ComponentClass<UIOrnamentStrengthItem> kSlotClass;
const ComponentClass<UIOrnamentStrengthChooseItem> kChoiceClass;
using StrengthenView = OrnamentStrengthPanel;
const ComponentClass<StrengthenView, &StrengthenView::OnOpenOrnamentListClicked,
                     &StrengthenView::OnDeleteOrnamentClicked, &StrengthenView::OnAutoAddClicked,
                     &StrengthenView::OnQiangHuaClicked, &StrengthenView::OnBtnOKClicked>
    kStrengthenClass;

// The start value int64_t{0} keeps the sum in 64 bits. The sum is also the price, one silver for
// each point: materials giving 300 and 450 make 750 experience and cost 750 silver.
int64_t ExperienceOf(const OrnamentList& materials) {
  return std::accumulate(materials.begin(), materials.end(), int64_t{0},
                         [](int64_t sum, const auto& each) { return sum + each->provideExp; });
}

std::vector<int64_t> KeysOf(const OrnamentList& ornaments) {
  std::vector<int64_t> keys;
  for (const auto& each : ornaments) keys.push_back(each->Key());
  return keys;
}

// Gives a bar's fill from 0 to 1: 150 of 200 is 0.75, and 250 of 200 is capped at 1. A whole of 0
// gives 0 instead of a division by zero.
float Share(int64_t part, int32_t whole) {
  return whole > 0 ? static_cast<float>(std::min(1.0, static_cast<double>(part) / whole)) : 0;
}

}  // namespace

// A null material means an empty place. filled_ remembers this, because the effects are later
// started on the slots without asking which are in use.
void UIOrnamentStrengthItem::Show(const Shared<OrnamentDataInfo>& material) {
  filled_ = bool(material);
  suipianImg->node().SetActive(filled_);
  addSuiPianImg->SetActive(!filled_);
  deleteSuiPianImg->SetActive(filled_);
  if (!material) return;
  suipianImg->SetOrnamentWithOutName(*material);
  const OrnamentsInfo& record = *material->OrnamentBagInfo;
  // Ornaments that serve as experience get an empty text instead of a level. A refinement of 2
  // reads "+2", and 0 leaves the text empty.
  part::ShowText(lblEnhanceLev, {material->IsExperience() ? "" : TextOf("Level_Cell", record.lv)});
  part::ShowText(lblStarLev, {record.refinelv > 0 ? Join("+", record.refinelv) : ""});
  moveImg->SetImage(material->ornamentsTempVO->piture);
}

void UIOrnamentStrengthItem::PlayItemStrengthEffect() {
  if (filled_) strengthEffect->Play();
}

void UIOrnamentStrengthItem::PlayItemStrengthAnimation(Vec3 target) {
  if (filled_) moveToTargetAni->Play(node().WorldPosition(), target, {});
}

void UIOrnamentStrengthChooseItem::SetInfo() {
  const auto entry = Data<OrnamentStrengthChooseItemData>();
  head->Show(*entry->data);
  lblExp->SetText(TextOf("Ornament_GivesExp", entry->data->provideExp));
  // The tick comes from the record and not from the cell, so a cell that is filled anew shows the
  // right state.
  SetSelectedState(entry->is_chosen);
}

void StrengthenView::OnWake() { grid->SetItemCallbackAction({this, &StrengthenView::Tick}); }

void StrengthenView::Show(const Shared<OrnamentDataInfo>& target) {
  // Compares keys, not pointers: a fresh record of the same ornament keeps the choice and the open
  // list. Another key, or any target after Reset, empties the choice and returns to the growth
  // page.
  if (!target_ || target_->Key() != target->Key()) {
    chosen_.clear();
    ShowMaterialList(false);
  }
  target_ = target;
  Redraw();
  if (ornamentListPanel->IsActive()) FillMaterialList();
}

// Keeps the order of choosing and skips keys that no longer lead to an ornament, so the result can
// be shorter than chosen_ until Redraw has cleared those keys out.
OrnamentList StrengthenView::Chosen() const {
  OrnamentList ornaments;
  for (const int64_t key : chosen_) {
    if (const auto ornament = OrnamentDataCenter::GetOrnamentByKey(key)) ornaments.push_back(ornament);
  }
  return ornaments;
}

int32_t StrengthenView::ReachableLevel() const {
  return ornaments::ReachableLevel(target_->ornamentsTempVO->grade, RoleDataCenter::GetLevel());
}

// Guards the button handlers and explains the refusal itself, so callers just return. Growth with
// 0 experience serves only to learn whether a next level exists: needed above 0 means the present
// limit stops the ornament, otherwise it is fully grown.
bool StrengthenView::IsAtTop() const {
  const int32_t reachable = ReachableLevel();
  if (target_->OrnamentBagInfo->lv < reachable) return false;
  const Growth growth = GrowthAfter(*target_->OrnamentBagInfo, target_->ornamentsTempVO->grade, 0, reachable);
  MUtils::ShowNoticeWithoutCancel(
      TextOf(growth.needed > 0 ? "OrnamentEnhanceReachMax" : "Ornament_FullyGrown"));
  return true;
}

void StrengthenView::Redraw() {
  // Must come before the rest: slots, price and count are all built from what is left, and
  // afterwards a slot's place is the index of its key in chosen_.
  std::erase_if(chosen_, [](int64_t key) {
    const auto ornament = OrnamentDataCenter::GetOrnamentByKey(key);
    return !ornament || ornament->Wearer() != 0;
  });
  const OrnamentList materials = Chosen();
  size_t place = 0;
  // Hidden slots are included because ShowPreview hides useItems at the limit, and they still have
  // to be refreshed. Places past the last material are shown as empty.
  for (UIOrnamentStrengthItem* slot :
       useItems->GetComponentsInChildren<UIOrnamentStrengthItem>(Inactive::Include))
    slot->Show(EntryAt(materials, static_cast<int32_t>(place++)));

  const int32_t level = target_->OrnamentBagInfo->lv, reachable = ReachableLevel();
  lbltOrnamentLev->SetText(Join(TextOf("Level_Short", level), "/", reachable));
  btnQiangHua->SetIsEnabled(level < reachable);
  btnOneKeyAddMaterial->SetIsEnabled(level < reachable);
  const int64_t experience = ExperienceOf(materials);
  lblConsumeYinLiang->node().SetActive(experience > 0);
  lblConsumeYinLiang->Show(Cost{EItemType::Silver, 0, experience});
  lblChoosedExp->SetText(TextOf("Ornament_ChosenExp", experience, materials.size(), kMaxMaterials));
  ShowPreview(experience);
}

// Works out the state after feeding without changing the record. If a record at level 3 would
// reach 5, gain is 2: the label reads "+2" and the attributes are shown with that gain.
void StrengthenView::ShowPreview(int64_t experience) {
  const OrnamentsInfo& record = *target_->OrnamentBagInfo;
  const Growth growth = GrowthAfter(record, target_->ornamentsTempVO->grade, experience, ReachableLevel());
  const int32_t gain = growth.level - record.lv;
  lblOrnamentExp->SetText(growth.needed > 0 ? Format("{0:N0}/{1:N0}", growth.experience, growth.needed)
                                            : TextOf("Level_Top"));
  const bool grows = record.lv < ReachableLevel();
  useItems->SetActive(grows);
  materialsHint->SetText(TextOf(grows               ? "Ornament_MaterialsHint"
                                : growth.needed > 0 ? "OrnamentEnhanceReachMax"
                                                    : "Ornament_FullyGrown"));
  // Both bars are measured against growth.needed. With 40 in the record, and growth giving 100 of
  // 200, they stand at 0.2 and 0.5. A fully grown ornament gets a full first bar, and the second
  // stays at 0 while nothing is chosen.
  expSlider->SetValue(grows || growth.needed > 0 ? Share(record.exp, growth.needed) : 1);
  expSliderTo->SetValue(experience > 0 ? Share(growth.experience, growth.needed) : 0);
  part::ShowText(lblOrnamentLevTo, {gain > 0 ? Join("+", gain) : ""});
  ShowAttributes(*attributes, ValuesAt(*target_->ornamentsTempVO, record.lv, gain), NextIs::Gain);
}

void StrengthenView::OnOpenOrnamentListClicked() {
  if (!target_ || IsAtTop()) return;
  if (OrnamentDataCenter::GetUnwornOrnamentsExcept(target_->Key()).empty())
    return Toast("Ornament_Strength_NoOrnamentsNotEquip");
  ShowMaterialList(true);
  FillMaterialList();
  grid->ResetPosition();
}

void StrengthenView::OnDeleteOrnamentClicked(int32_t place) {
  // A tap on an empty slot ends here: with two chosen, places 0 and 1 are removed and place 2 does
  // nothing.
  if (place >= std::ssize(chosen_)) return;
  chosen_.erase(chosen_.begin() + place);
  Redraw();
}

void StrengthenView::OnAutoAddClicked() {
  if (!target_ || IsAtTop()) return;
  const OrnamentList materials = MaterialsFor(target_->Key());
  if (materials.empty()) return Toast("Ornament_Strength_NoOrnaments");
  // Replaces the whole choice, ticks made by hand included. When no materials are found, the
  // earlier choice stays.
  chosen_ = KeysOf(materials);
  Redraw();
}

void StrengthenView::ShowMaterialList(bool shown) {
  ornamentListPanel->SetActive(shown);
  growthPage->SetActive(!shown);
}

bool StrengthenView::CloseMaterialList() {
  const bool open = ornamentListPanel->IsActive();
  if (open) ShowMaterialList(false);
  return open;
}

void StrengthenView::FillMaterialList() {
  std::vector<Shared<OrnamentStrengthChooseItemData>> entries;
  for (const auto& each : OrnamentDataCenter::GetUnwornOrnamentsExcept(target_->Key())) {
    const auto& entry = entries.emplace_back(MakeShared<OrnamentStrengthChooseItemData>());
    entry->data = each;
    entry->is_chosen = Contains(chosen_, each->Key());
  }
  // Chosen entries come first, and the shared sort function orders the rest. Tick does not sort,
  // so a line keeps its place under the finger.
  std::ranges::sort(entries, [](const auto& a, const auto& b) {
    return a->is_chosen != b->is_chosen ? a->is_chosen
                                        : OrnamentDataInfo::EnhanceChooseMaterialSortFunc(a->data, b->data);
  });
  grid->SetInfoList(entries, chooseItem);
}

void StrengthenView::Tick(UISuperGridItemCtrl& cell) {
  const auto entry = cell.Data<OrnamentStrengthChooseItemData>();
  // The limit stops only additions; removing a tick works with a full choice too.
  if (!entry->is_chosen && chosen_.size() >= kMaxMaterials)
    return MUtils::ShowNoticeWithoutCancel(TextOf("Ornament_MaxChoose_FiveItems"));
  entry->is_chosen = !entry->is_chosen;
  if (entry->is_chosen) {
    chosen_.push_back(entry->data->Key());
  } else {
    std::erase(chosen_, entry->data->Key());
  }
  cell.SetSelectedState(entry->is_chosen);
  Redraw();
}

void StrengthenView::OnQiangHuaClicked() {
  if (!target_ || IsAtTop()) return;
  if (chosen_.empty()) return Toast("Ornament_Strength_NoMaterials");
  // The keys are passed by value, so the routine keeps its own copies while chosen_ may change
  // between its waits.
  if (Cost{EItemType::Silver, 0, ExperienceOf(Chosen())}.Check())
    StartRoutine(PlayAndSend(target_->Key(), chosen_));
}

// What the player has seen is what is sent, whatever arrives while the effects play.
Routine StrengthenView::PlayAndSend(int64_t target, std::vector<int64_t> materials) {
  if (std::ranges::any_of(Chosen(), [](const auto& each) { return IsPrecious(*each); })) {
    const auto asking = Ask(TextOf("Ornament_Strength_Precious"));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
  }
  // Taken only after the question, which needs touches to be answered. The token lives until the
  // routine ends, so it covers the effects and the sending.
  const BlockToken block = BlockTouches();
  const auto slots = useItems->GetComponentsInChildren<UIOrnamentStrengthItem>();
  for (UIOrnamentStrengthItem* slot : slots) slot->PlayItemStrengthEffect();
  co_await Seconds(0.5);
  for (UIOrnamentStrengthItem* slot : slots) slot->PlayItemStrengthAnimation(targetIcon->WorldPosition());
  co_await Seconds(0.62);
  strengthEffect->Play();
  co_await Seconds(0.88);
  // Sent last, about two seconds after the effects begin (0.5 + 0.62 + 0.88).
  OrnamentCGMessage::CG_Streng_Ornaments(target, materials, true);
}

void StrengthenView::StrengthSuccess() {
  Toast("Ornament_Strength_Success");
  AudioMgr::PlaySound(AudioMgr::AUDIOID_ORNAMENT_REFINE);
  // The materials are used up, so their keys go at once. A new record of the target comes in only
  // through Show.
  chosen_.clear();
  Redraw();
}

}  // namespace game::ornaments
