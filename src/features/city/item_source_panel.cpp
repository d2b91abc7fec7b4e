/*
 * Shows a thing, how many the player owns and the ways to get it. The panel turns the kind and id
 * into a key, looks up the row of sources and hands them to a grid, whose items show whether each
 * source is open and lead there. Drawing an item may ask for missing level data; the panel watches
 * that data and draws again when it changes.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/items/item_info.h"
#include "data/items/quality.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/FRAGMENT_IN_SLOT.h"
#include "data_types/HERO_DEBRIS_DATA_LIST.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "features/city/item_sources.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MaterialOriginPanel.h"
#include "protocol/war.h"
#include "shell/texts.h"
#include "tables/rows/city.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::city {
namespace {

// "3/5" for a wave that may be played only so often; otherwise empty.
std::string PlayTimesOf(const OriginData& source) {
  const auto wave =
      source.IsWave() ? BattleNormalSetVODataCenter::GetTemplateVO(source.pageId, false) : nullptr;
  // Fewer than 1 replay means that the wave has no such limit, so no count is shown. Sources that
  // are not waves end here too.
  if (!wave || wave->rePlayTimes < 1) return {};
  if (EnumCollection::IsNormal(wave) && IsSourceOpen(source)) {
    BattleFieldDataCenter::RequireLevel(LevelOfWave(source.pageId));  // asks for a level that is not known
  }
  // The number left takes the colour for a lack once it falls below 1; the daily total after the
  // slash is not coloured.
  const int32_t left = FightsLeft(*wave);
  return TextOf(
      "MaterialOrigin_InstancePlayTimes",
      Join(MUtils::Colored(left < 1 ? palette::kLack : palette::kGain, Join(left)), "/", FightsADay(*wave)));
}

// One way to get the thing: a stage, a shop or an event.
class MaterialOriginListItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const OriginData source = *Data<OriginData>();
    const std::string text = TextOf(source.originA);
    // The text holds two parts, as in "Stage|Reward": the first goes to section, the second to
    // way. Without a bar, substr takes the whole text for section and way stays empty.
    const size_t bar = text.find('|');
    const bool open = IsSourceOpen(source);
    icon->SetImage(source.iconId);
    section->SetText(text.substr(0, bar));
    way->SetText(bar == text.npos ? "" : text.substr(bar + 1));
    instancePlayTimes->SetText(PlayTimesOf(source));
    openCondition->SetText(open ? "" : OpenCondition(source));
    functionUnopenTip->SetActive(!open);
    goToBtn->SetActive(open && source.showGoBtn);
  }
  void OnClick() override {
    // The button's state, set in SetInfo, decides for the whole item: a closed source, or one with
    // showGoBtn unset, ignores the tap without a sound.
    if (!goToBtn->IsActive()) return;
    SoundClick(node(), kTapSound);
    OnGoToBtnClicked();
  }
  // Passes a copy, so the jump does not depend on the grid keeping its item data while screens
  // change.
  void OnGoToBtnClicked() { GoToSource(OriginData(*Data<OriginData>())); }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> section{"section"};
  Field<UILabel> way{"way"};
  Field<UILabel> instancePlayTimes{"instancePlayTimes"};
  Field<UILabel> openCondition{"openCondition"};
  Field<Node> functionUnopenTip{"functionUnopenTip"};
  Field<Node> goToBtn{"goToBtn"};
};

// A thing with the ways to get it.
class MaterialOriginPanel : public PanelOf<panels::MaterialOriginPanel> {
 public:
  void OnOpen(int32_t id, EItemType kind, Value showsCount, int32_t grade, std::string titleKey) override {
    mItemId_ = id;
    mItemType_ = kind;
    // The count is shown unless the caller says otherwise, since an empty value is read as true.
    materialOwnedCount->SetShown(showsCount.Or(true));
    mItemGrade_ = grade;
    title->SetText(TextOf(titleKey.empty() ? "MaterialOriginPanel_title" : titleKey));
    // Without a kind there is nothing to look up, so only the title is set and no data is watched.
    if (kind == EItemType::None) return;
    Watch({EmDataType::BATTLE_FIELD_LEVEL_INFO, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO,
           EmDataType::HERO_DEBRIS_DATA_LIST, EmDataType::FRAGMENT_IN_SLOT, EmDataType::EQUIP_IN_SLOT},
          &MaterialOriginPanel::SetData);
  }

 private:
  void SetData() {
    CommonItemInfoBundle item = GetCommonItemInfo(mItemType_, ShownItemId(mItemType_, mItemId_), "", true);
    // A grade from the caller replaces the item's own, and must do so before the icon and the
    // name's colour are set. A grade of 0 leaves the item as it is.
    if (mItemGrade_ > 0) item.grade = mItemGrade_;
    materialIcon->SetInfo(item);
    materialName->SetText(Join(MUtils::GetHeroQualityColor(item.grade), item.myName, "[-]"));
    materialDesc->SetText(item.desc);
    materialOwnedCount->SetText(
        mItemType_ == EItemType::LimitHeadFrame ? "" : TextOf("MaterialOrigin_Owned", item.ownCount));
    const bool secret = item.myName.find("???") != item.myName.npos;  // a thing that nobody knows yet
    grid->SetInfoList(secret ? std::vector<OriginData>() : Sources(), originItem);
  }

  // The key has 64 bits but the table takes 32. A key out of range counts as having no row; cut
  // down instead, 4294967297 would become 1 and show the sources of another thing. Without a row
  // the list is empty and the key is logged.
  std::vector<OriginData> Sources() const {
    const int64_t key = ObtainKey(mItemType_, mItemId_);
    const auto row = std::in_range<int32_t>(key)
                         ? obtainTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(key), false)
                         : nullptr;
    if (row) return SourcesOf(*row);
    LogWarning("no row tells the sources ", key, " of a thing of kind ", static_cast<int32_t>(mItemType_));
    return {};
  }

  Field<UILabel> title{"title"};
  Field<UIIconCtrl> materialIcon{"materialIcon"};
  Field<UILabel> materialName{"materialName"};
  Field<UILabel> materialDesc{"materialDesc"};
  Field<UILabel> materialOwnedCount{"materialOwnedCount"};
  Field<UISuperGrid> grid{"grid"};
  Field<MaterialOriginListItem> originItem{"originItem"};
  int32_t mItemId_ = 0, mItemGrade_ = 0;
  EItemType mItemType_ = EItemType::None;
};

const ComponentClass<MaterialOriginListItem, &MaterialOriginListItem::OnGoToBtnClicked> kSourceRowClass;
const PanelClass<MaterialOriginPanel> kSourcePanel(panels::MaterialOriginPanel);
const PanelSample kSourceSample(panels::MaterialOriginPanel, {.args = [] {
                                  return Args{0, EItemType::Silver};
                                }});

}  // namespace
}  // namespace game::city
