/*
 * Fills the widgets that show a soul stone in lists: its slot, the labels with set bonuses and the
 * attribute lines. Callers hand in the stone and the stones a hero wears, and the bonus labels
 * count the pieces of each set from the latter. A slot keeps its stone in yuhunInfo_, which the
 * long press and the selection mark read afterwards. The rest are small queries over the set
 * table, the guide and the stored stones.
 */
#include "features/soul_gear/cells.h"

#include "core/kx_debug.h"
#include "data/items/quality.h"
#include "data/mirror.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/small_lines.h"

// How soul stones and their sets look in lists.
namespace game::soul_gear {
namespace {

constexpr int32_t kTwoPieces = 2, kFourPieces = 4;
constexpr std::string_view kInEffect = "[00ff78]", kNotYet = "[ffffff]";

const ComponentClass<YuHunSlotCtrl> kSlotClass;
const ComponentClass<YuHunSuitSkillCtrl> kSetTextClass;

}  // namespace

void YuHunSlotCtrl::SetInfo() {
  SetYuHunData(Data<YuHunData>());
  SetSelectedState(info->bSelectedState);
}

// A negative fixationPos takes a stone of any position, otherwise the two must match. With
// fixationPos 3, a stone of position 5 is logged and the slot is drawn as empty.
void YuHunSlotCtrl::SetYuHunData(const Shared<YuHunData>& gear) {
  SetClickSelectEnable(false);
  const int32_t position = gear ? gear->templateData->position : 0;
  const bool fits = gear && (fixationPos < 0 || fixationPos == position);
  if (gear && !fits)
    KXDebug::LogUI(Format("御魂数据错误: 固定{0}位置御魂 数据为位置{1}", int{fixationPos}, position));
  yuhunInfo_ = fits ? gear : nullptr;
  lockSprite->SetActive(fits && gear->IsLocked());
  // Reads yuhunInfo_, so it has to come after the assignment above.
  ResetYuHunSelect();
  UIIconCtrl& icon = Icon();
  if (!fits) {
    icon.SetNone();
    icon.SetSecStonePos(MUtils::GetSecStonePostion(fixationPos));
    part::ShowSprite(icon.qualityBg, "ui/quality_none");
    return;
  }
  icon.SetInfo(gear->templateData->id, EItemType::Yuhun);
  if (gear->serverData->yuhunLv > 0) part::ShowText(yuHunLvLab, {"+", gear->serverData->yuhunLv});
}

void YuHunSlotCtrl::OnLongPress() {
  UISuperGridItemCtrl::OnLongPress();
  // Hero 0 keeps the put on, replace and take off buttons of the detail card hidden.
  if (showsDetailOnHold && yuhunInfo_) ShowDetail(yuhunInfo_, 0, &node(), true);
}

void YuHunSlotCtrl::ResetYuHunSelect() {
  yuHunSelectObj->SetActive(yuhunInfo_ && YuHunDataCenter::IsSelected(yuhunInfo_->Key()));
}

// Lists only bonuses in effect. Four pieces of one set and two of another give two lines in the
// upper label and one in the lower.
void YuHunSuitSkillCtrl::ShowYuHunSuitSkill(const WornYuHun& worn) {
  std::string two, four;
  for (const auto& [type, pieces] : PiecesOfSets(worn)) {
    const auto set = SecStoneTypeTemplateVODataCenter::GetTemplateVO(type, false);
    if (!set || pieces < kTwoPieces) continue;
    const auto add = [&](std::string& lines, std::string_view bonus) {
      lines += Join(lines.empty() ? "" : "\n", kInEffect,
                    TextOf("Text_Named", TextOf(set->typeName), TextOf(bonus)), "[-]");
    };
    add(two, set->twoDescribe);
    if (pieces >= kFourPieces) add(four, set->fourDescribe);
  }
  part::ShowText(suitSkillContentTwo, {two});
  part::ShowText(suitSkillContenFour, {four});
}

// Shows both bonuses whether or not they are in effect, and the colour tells which are. The count
// comes from the worn stones alone, so with three worn pieces the first line is green and the
// second white, even if this stone would be the fourth.
void YuHunSuitSkillCtrl::ShowYuHunSuitSkill(const YuHunData& gear, const WornYuHun& worn) {
  const auto* set = SetOf(gear);
  if (!set || gear.IsExpStone()) {
    part::ShowText(suitSkillContentTwo, {set ? TextOf(gear.templateData->secDescribe) : ""});
    return part::ShowText(suitSkillContenFour, {});
  }
  const int32_t pieces = PiecesOfSets(worn)[set->ID];
  const auto show = [&](const Ref<UILabel>& label, int32_t needed, std::string_view text) {
    part::ShowText(label, {pieces >= needed ? kInEffect : kNotYet,
                           TextOf("Text_Named", TextOf(Join("YuhunX", needed)), TextOf(text)), "[-]"});
  };
  show(suitSkillContentTwo, kTwoPieces, set->twoDescribe);
  show(suitSkillContenFour, kFourPieces, set->fourDescribe);
}

std::string BonusesOf(const SecStoneTypeTemplateVO& set) {
  if (set.twoDescribe.empty()) return {};
  return Join(TextOf("Text_Named", TextOf("YuhunX2"), TextOf(set.twoDescribe)), "\n",
              TextOf("Text_Named", TextOf("YuhunX4"), TextOf(set.fourDescribe)));
}

std::vector<const SecStoneTypeTemplateVO*> SetsOfStones() {
  std::vector<const SecStoneTypeTemplateVO*> sets;
  for (const auto& set : SecStoneTypeTemplateVODataCenter::All()) {
    if (set.ID != YuHunData::YHT_Exp) sets.push_back(&set);
  }
  return sets;
}

bool IsLessonOnStones() {
  const int32_t lesson = GuidePort::Get().Position().groupID;
  // A lesson of 0 is ruled out first, or it would match a constant of 0.
  return lesson != 0 && lesson == StaticDataCenter::GetConstVO()->guideSecStone_GroupID;
}

int64_t SampleWearer() { return SampleStone()->serverData->heroKey; }
Shared<YuHunData> SampleStone() {
  for (const auto& gear : YuHunDataCenter::GetNormalYuhunDatas()) {
    if (gear->serverData->heroKey != 0) return gear;
  }
  // Throws when no stone is worn instead of returning null, so callers can dereference the result.
  ThrowNone(typeid(YuHunData));
}

// Main attributes come first. With one main, three others and six lines, the first line is
// coloured, the next three are plain and the last two get null. Attributes beyond the last line
// are dropped.
void ShowAttributeLines(const Node& lines, const YuHunData& gear) {
  const Color kMainAttribute = {1, 0.6117647f, 0, 1};
  std::vector<Shared<AddAtt>> attributes = ItemsOf(gear.serverData->mainAddAtt);
  const size_t mains = attributes.size();
  for (const auto& attribute : ItemsOf(gear.serverData->assistantAddAtt)) attributes.push_back(attribute);
  size_t i = 0;
  for (AddAttCtrl* line : lines.GetComponentsInChildren<AddAttCtrl>(Inactive::Include)) {
    line->SetArrCtrlShow(i < attributes.size() ? attributes[i] : nullptr);
    // The colour is reset too, because the same line may have held a main attribute of an earlier
    // stone.
    i < mains ? line->SetLabelColor(kMainAttribute) : line->ResetLabelColor();
    ++i;
  }
}

}  // namespace game::soul_gear
