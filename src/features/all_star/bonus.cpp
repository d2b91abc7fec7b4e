/*
 * Reads the bonus id of the running edition from the shared championship state, looks up its table
 * row and uses it in three ways: to show a badge, to raise counts and to write the text of a
 * dialog. Nothing is stored between calls, so a new edition takes effect with the next lookup. An
 * id without a row is normal: counts stay as they are and the badge is hidden.
 */
#include "features/all_star/bonus.h"

#include "data/all_star/cross_all_star_data_center.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "framework/panels/open.h"
#include "framework/panels/screen_part.h"
#include "panels/CrossServerAllStarSpeciallyTipsPanel.h"
#include "shell/texts.h"
#include "tables/rows/all_star.h"
#include "tables/rules/shares.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::all_star {
namespace {

// The edition's bonus; null if it has none.
Ptr<const csaSpeciallyTemplateVO> BonusRow(int32_t bonus) {
  return csaSpeciallyTemplateVODataCenter::GetTemplateVO(bonus, false);
}
int32_t EditionsBonus() { return CrossServAllStarDataCenter::State().specialId; }

// What is special about this edition; a tap tells more. The piece is `SpecialBonus`.
class SpecialBonus : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CrossServAllStarDataUpdate, &SpecialBonus::Redraw); }
  void OnAbout() {
    Open(panels::CrossServerAllStarSpeciallyTipsPanel, BonusText(EditionsBonus()), badge_.Get());
  }

 private:
  void Redraw() {
    const auto bonus = BonusRow(EditionsBonus());
    badge_->SetActive(bonus != nullptr);
    if (bonus) mark_->SetImage(bonus->icon);
  }

  Field<Node> badge_{"badge"};
  Field<UIImageCtrl> mark_{"buttonIcon"};
};
const ComponentClass<SpecialBonus, &SpecialBonus::OnAbout> kBonusClass;

}  // namespace

// Raises the count only if the row's type is the one asked for. Multiplying before dividing keeps
// the share of small counts, and the fraction is cut off: at a tenth of kWholeShare, 25 becomes
// 27.
int64_t WithBonus(int64_t count, EditionBonus bonus) {
  const auto row = BonusRow(EditionsBonus());
  return row && row->typeID == bonus ? count + count * row->pro / kWholeShare : count;
}

Rewards WithBonus(Rewards rewards, EditionBonus bonus) {
  for (Amount& reward : rewards) reward.count = WithBonus(reward.count, bonus);
  return rewards;
}

std::string BonusText(int32_t bonus) {
  const auto row = BonusRow(bonus);
  constexpr int32_t kPerPercent = kWholeShare / 100;
  // The share is written in whole percent. Without a row the favourites' gains still follow, and
  // the first of them then gets no line break before it.
  std::string text = row ? TextOf(row->key2, row->pro / kPerPercent) : "";
  for (const int32_t favourite : kFavouriteBlessings) {
    const std::string gain = CrossServAllStarDataCenter::GetCsaBuffShow(favourite);
    if (!gain.empty()) text += (text.empty() ? "" : "\n") + gain;
  }
  return text;
}

}  // namespace game::all_star
