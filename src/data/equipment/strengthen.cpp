/*
 * Lets the player choose what to consume to strengthen one piece, previews the outcome and sends
 * the choice to the server. The controller holds the materials in lines, each with its count of
 * chosen units; experience, gold, level and bar are worked out from these counts at each call, so
 * a changed count needs no further update. When the bag changes, FollowBag rebuilds the lines and
 * carries the counts over. The red points run the same one-click choice on a controller of their
 * own and look at its preview.
 */
#include "data/equipment/strengthen.h"

#include "data/bag/bag_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/items/owned.h"
#include "data/items/rewards.h"
#include "enums/items.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/equip.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/equipment.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr char kSpareLegendsKey[] = "CanUseLegendEquipmentSwitchKey";
constexpr std::pair<EquipmentError, std::string_view> kEquipmentErrorTexts[] = {
    {EquipmentError::GOLD_NOT_ENOUGH, "NOT_ENOUGH_TIPS"},
    {EquipmentError::MAX_LEVEL, "EQUIPMENT_STRENGTHTHEN_MAX_LEVEL_TEXT"},
    {EquipmentError::MATERIAL_NOT_ENOUGH, "EQUIPMENT_STRENGTHEN_NO_EQUIPMENT"},
    {EquipmentError::MAX_EXP_INPREVIEW, "EQUIPMENT_TIPS_SELECT_MAX_EXP"},
    {EquipmentError::SELECTEEDALL, "EQUIPMENT_TIPS_SELECTEEDALL"},
    {EquipmentError::CANNOT_SELECT_LEGEND, "EQUIPMENT_CANNOTSELECT_LEGEND_EQUIPMENT"},
    {EquipmentError::STRENGTHEN_SELECT_TIPS, "EQUIPMENT_STRENGTHEN_SELECT_TIPS"},
    {EquipmentError::NOT_WEARED, "EquipTips3"},
    {EquipmentError::BESTWEAREDEQUIPMENT, "EquipTips1"},
    {EquipmentError::FINER_MAKES_WEAKER, "EquipTips_FinerStays"},
    {EquipmentError::NO_EQUIPMENT_TO_WEAR, "EquipTips2"}};

Ptr<const EquipmentInfo> AsPiece(const PropInfo& prop) { return dynamic_cast<const EquipmentInfo*>(&prop); }

// Items first, the cheapest first.
auto MaterialOrder(const Shared<EquipmentMaterial>& material) {
  const PropInfo& prop = material->GetProp();
  const auto piece = AsPiece(prop);
  // False sorts before true, which puts items ahead of pieces. The one-click choice walks the
  // lines from the front, so this order also decides what is used up first.
  return std::tuple(bool(piece), prop.Conf.quality, piece ? piece->GetLevel() : 0, prop.Conf.confID);
}

}  // namespace

void EquipmentTools::ShowErrorTips(EquipmentError code) {
  // A code without an entry, such as NONE, shows nothing.
  for (const auto& [error, key] : kEquipmentErrorTexts) {
    if (error == code) Toast(key);
  }
}

void EquipmentTools::ShowAddExpTips(int64_t exp) {
  UIPopTipsManager::PopText(FlowTextData{.text = Format("{0} +{1:N0}", TextOf("EquipStrengthenExpTips"), exp),
                                         .color = "88FF7F",
                                         .bgActive = false});
}

int64_t EquipmentTools::GetStrengthenAddExp(const PropInfo& prop) {
  if (const auto piece = AsPiece(prop)) {
    const EquipmentLevels levels(prop.Conf.quality);
    const auto level = levels.GetLevelData(piece->GetData().totalStrengExp);
    // The level is looked up among those of the consumed piece's own quality. With a materialExp
    // of 50 and a curStrengExp of 30 it gives 80.
    return level ? int64_t{level->materialExp} + piece->GetData().curStrengExp : 0;
  }
  const auto row = FirstBy<&ItemExeTemplateVO::ItemId>(prop.Conf.confID);
  return row ? row->exe : 0;
}

int64_t EquipmentTools::GetNeedMoney(int64_t curExp, int64_t targetExp) {
  // The price is proportional to the experience added, so the price of one unit can be had by
  // counting from 0.
  return (targetExp - curExp) * StaticDataCenter::GetConstVO()->equipMoneyRate;
}

bool EquipmentMaterial::IsLegendQuality() const {
  return AsPiece(GetProp()) && AsPiece(GetProp())->IsLegendQuality();
}

void EquipmentMaterial::ChangeSelectCount(int64_t plusSelectCount) {
  // With 3 chosen of 5, adding 4 gives 5 and taking away 4 gives 0.
  selectCount = std::max<int64_t>(0, std::min(selectCount + plusSelectCount, HaveCount()));
}

// The levels and the last level are read through piece_, so it must stay declared before them.
UIStrengthenDataController::UIStrengthenDataController(Shared<EquipmentInfo> piece)
    : piece_(std::move(piece)), levels_(piece_->Conf.quality), last_level_(piece_->GetLevel()) {
  RefreshMaterials();
}

void UIStrengthenDataController::RefreshMaterials() {
  materials_.clear();
  const auto add = [this](std::vector<Shared<PropInfo>> props) {
    if (props.empty()) return;
    EquipmentMaterial& material = *materials_.emplace_back(MakeShared<EquipmentMaterial>());
    material.PropList = std::move(props);
    material.unitExp = EquipmentTools::GetStrengthenAddExp(material.GetProp());
  };
  for (const auto& stack : BagDataCenter::GetEquipmentEXPItems()) add({MakeShared<PropItemInfo>(*stack)});
  for (EquipmentList& kind : EquipmentDataCenter::GroupByEqualEquipment()) {
    // The piece cannot be its own material. If it was the only one of its kind, the list is now
    // empty and add drops it, since GetProp needs a first element.
    std::erase(kind, piece_);
    add({kind.begin(), kind.end()});
  }
  std::ranges::stable_sort(materials_, {}, MaterialOrder);
}

void UIStrengthenDataController::FollowBag() {
  // These lines are shared, so they and their counts outlive the clearing in RefreshMaterials.
  const Materials chosen = GetSelectedMaterials();
  RefreshMaterials();
  // The lines are built anew, so props are matched by kind and key; the kind keeps an item and a
  // piece with equal keys apart. One common prop is enough to match a line, and ChangeSelectCount
  // cuts the old count to what is left.
  const auto identity = [](const auto& prop) { return std::pair(prop->GetPropConfType(), prop->ID); };
  for (const auto& before : chosen) {
    for (const auto& material : materials_) {
      const auto& props = material->PropList;
      if (std::ranges::find_first_of(props, before->PropList, {}, identity, identity) != props.end())
        material->ChangeSelectCount(before->selectCount);
    }
  }
}

UIStrengthenDataController::Materials UIStrengthenDataController::GetSelectedMaterials() const {
  // Copies the list but not the lines: a change to a returned material changes the controller's
  // own.
  Materials chosen = materials_;
  std::erase_if(chosen, [](const auto& material) { return material->selectCount == 0; });
  return chosen;
}

int64_t UIStrengthenDataController::GetExpBySelectedProps() const {
  int64_t exp = 0;
  for (const auto& material : materials_) exp += material->unitExp * material->selectCount;
  return exp;
}

bool UIStrengthenDataController::IsExistLegendInSelectedEquipments() const {
  return std::ranges::any_of(GetSelectedMaterials(),
                             [](const auto& material) { return material->IsLegendQuality(); });
}

StrengthenPreviewInfo UIStrengthenDataController::GetPreviewStrengthenInfo() const {
  StrengthenPreviewInfo preview;
  preview.TotalExp = piece_->GetData().totalStrengExp + GetExpBySelectedProps();
  preview.NeedMoney = EquipmentTools::GetNeedMoney(piece_->GetData().totalStrengExp, preview.TotalExp);
  // Stops at the piece's highest level even where TotalExp goes beyond it. Without levels
  // LevelData stays at its zeros.
  if (const auto level = levels_.GetLevelData(preview.TotalExp, piece_->GetMaxLevel()))
    preview.LevelData = *level;
  preview.IsLevelUpInPreview = preview.LevelData.Level > piece_->GetLevel();
  preview.IsLastProcess = preview.LevelData.Level >= piece_->GetMaxLevel();
  // Zeros are kept here so that both lists line up by index; the loop then leaves out attributes
  // that are zero at the new level.
  const auto now = GetPropertyDetailList(piece_->Properties(), /*isIgnoreZeroValue=*/false);
  const auto next =
      GetPropertyDetailList(piece_->GetProperties(preview.LevelData.Level), /*isIgnoreZeroValue=*/false);
  for (size_t i = 0; i < next.size(); ++i) {
    if (next[i].Value == 0) continue;
    preview.CurProperties.push_back(now[i]);
    preview.NextProperties.push_back(next[i]);
  }
  FillBar(preview);
  return preview;
}

// At the highest level the bar stays full on the one before.
void UIStrengthenDataController::FillBar(StrengthenPreviewInfo& preview) const {
  const std::vector<EquipmentLevelUpData>& levels = levels_.Levels();
  const int32_t max_level = piece_->GetMaxLevel();
  for (size_t i = 0; i < levels.size(); ++i) {
    const EquipmentLevelUpData& level = levels[i];
    // The bool counts as 1: a piece at its highest level 5 starts the search at level 4, others at
    // their own.
    if (level.Level < piece_->GetLevel() - piece_->IsMaxLevel()) continue;
    // Experience that exactly completes a level shows as a full bar. For a level from 100 to 300,
    // a total of 200 gives 0.5 and 300 gives 1, unless the piece already has the next level and
    // the search began there.
    const bool fills_bar = level.Holds(preview.TotalExp) || preview.TotalExp == level.MaxExp;
    // IsEnd is tested first, which keeps i + 1 within the list. The level just below the highest
    // is taken for any experience beyond it.
    if (!fills_bar && (level.IsEnd || levels[i + 1].Level < max_level)) continue;
    preview.LastLevel = level.Level;
    preview.NextLevel = level.Level + 1;
    preview.MaxExp = level.MaxExp;
    // The divisor is at least 1, as a level may have no cost.
    preview.SliderValue =
        static_cast<float>(preview.TotalExp - level.MinExp) / static_cast<float>(std::max(1, level.UpExp));
    return;
  }
}

UIStrengthenDataController::OneClick UIStrengthenDataController::SelectMaterialWithOneClick() {
  if (piece_->IsMaxLevel()) return {EquipmentError::MAX_LEVEL};
  const int64_t own_exp = piece_->GetData().totalStrengExp;
  // Counts what is already chosen, so another click after a level is reached goes for the one
  // after it.
  int64_t exp = own_exp + GetExpBySelectedProps();
  const auto reached = levels_.GetLevelData(exp);
  if (!reached) return {EquipmentError::MATERIAL_NOT_ENOUGH};
  if (reached->IsEnd) return {EquipmentError::MAX_EXP_INPREVIEW};
  // Reads exp by reference, so the gold left shrinks as the loop below adds units.
  const auto gold_left = [&] {
    return OwnedCount(EItemType::Silver) - EquipmentTools::GetNeedMoney(own_exp, exp);
  };
  if (gold_left() < 0) return {EquipmentError::GOLD_NOT_ENOUGH};

  const bool spare_legends = SparesLegends();
  // Stands if no line adds anything. NONE only means that something was chosen, not that the next
  // level is reached.
  OneClick click = {EquipmentError::MATERIAL_NOT_ENOUGH};
  for (size_t i = 0; i < materials_.size() && exp < reached->MaxExp; ++i) {
    EquipmentMaterial& material = *materials_[i];
    // Lines without experience could not help and would divide by zero below.
    if (material.unitExp <= 0 || (spare_legends && material.IsLegendQuality())) continue;
    // Rounded up: 250 missing at 100 a unit takes 3 units, or as many as are left to choose.
    const int64_t wanted = std::min(material.GetCanSelectCount(),
                                    (reached->MaxExp - exp + material.unitExp - 1) / material.unitExp);
    const int64_t price = EquipmentTools::GetNeedMoney(0, material.unitExp);
    // At a price of 20 with 50 gold left, 2 units are affordable. A price of 0 sets no limit.
    const int64_t units = price > 0 ? std::min(wanted, gold_left() / price) : wanted;
    if (units > 0) {
      material.ChangeSelectCount(units);
      exp += units * material.unitExp;
      click = {EquipmentError::NONE, static_cast<int32_t>(i)};
    }
    // Fewer than wanted means that gold has run short, which ends the search. It is an error only
    // if this click chose nothing before.
    if (units < wanted) return click.endIndex < 0 ? OneClick{EquipmentError::GOLD_NOT_ENOUGH} : click;
  }
  return click;
}

void UIStrengthenDataController::SendStrengthenMessage() const {
  List<int64_t> keys;
  List<Shared<RewardData>> items;
  for (const auto& material : GetSelectedMaterials()) {
    if (AsPiece(material->GetProp())) {
      // Pieces go by key, one for each unit, while a stack of items goes as one entry with its
      // count. The index stays within PropList as long as a piece's Count is 1.
      for (int64_t i = 0; i < material->selectCount; ++i) keys.push_back(material->PropList[i]->ID);
    } else {
      items.push_back(
          MakeRewardData({EItemType::ExpItem, material->GetProp().Conf.confID, material->selectCount}));
    }
  }
  EquipCGMessage::CG_Streng_Equip(piece_->ID, keys, items);
}

bool UIStrengthenDataController::SparesLegends() {
  // Legends are spared until the player turns this off.
  return PlayerPreferEntries::GetBool(kSpareLegendsKey, true);
}
void UIStrengthenDataController::SpareLegends(bool spare) {
  PlayerPreferEntries::SetBool(kSpareLegendsKey, spare);
}

bool IsShowStrengthenRedPoint(const Shared<EquipmentInfo>& piece) {
  if (piece->IsMaxLevel()) return false;
  UIStrengthenDataController trial(piece);
  // The result is not used, because units may be chosen without completing a level; the preview
  // decides. Only the trial's counts change.
  trial.SelectMaterialWithOneClick();
  return trial.GetPreviewStrengthenInfo().IsLevelUpInPreview;
}

bool IsExistStrengthenEquipments(const HeroData& hero) {
  // Each piece looked at builds its own list of materials from the bag; the search stops at the
  // first that can rise.
  return std::ranges::any_of(EquipmentParts(hero).GetHeroWearsEquipments(), IsShowStrengthenRedPoint);
}

}  // namespace game
