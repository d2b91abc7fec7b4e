#include <optional>

#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "data/items/owned.h"
#include "data/items/quality.h"
#include "enums/items.h"
#include "features/tips/public/tip_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ITEMPOPTIPS.h"
#include "panels/UICommonTipsPanel.h"
#include "shell/texts.h"
#include "tables/rows/items.h"
#include "widgets/parts/show_text.h"

namespace game::tips {
namespace {

std::optional<int64_t> HeldCount(EItemType kind, int32_t id) {
  if (kind == EItemType::StatuePart || kind == EItemType::HeroDebris || kind == EItemType::flag)
    return OwnedCount(kind, id);
  // The id of a currency, which is its kind, or of an airship's part may also be that of an item. A
  // portrait's frame is one that never lies in the bag.
  if (kind == EItemType::PlaneWarEquipment || kind == EItemType::LimitHeadFrame ||
      IsCurrency(static_cast<int32_t>(kind)) || !ItemTemplateVODataCenter::CheckHasID(id))
    return {};
  return OwnedCount(EItemType::NormalItem, id);
}

// Tells what a tapped thing is, and how many of it the player has. Opened with [kind, id, anchor, whether the
// count shows], or without arguments for SetContent().
class UIItemDetailTipsPanel : public PanelOf<panels::ITEMPOPTIPS, TipPanel>, public ItemTipScreen {
 public:
  void OnOpen(EItemType kind, int32_t id, Ref<Node> at, Value showsCount) override {
    TakeTouches(true);
    item_name_.reset();
    if (kind == EItemType{} && id == 0) return;
    const CommonItemInfoBundle item = GetCommonItemInfo(kind, id);
    item_name_ = item.myName;
    grade_ = item.grade;
    ShowName();
    ShowDescription(item.desc);
    const std::optional<int64_t> count = HeldCount(kind, id);
    numLabel->SetText(TextOf("BackpackHoldingQuantity", count.value_or(0)));
    numLabel->SetShown(showsCount.Or(count.has_value()));
    MofifyPosition(at);
  }

  void SetContent(const std::string& title, const std::string& description, const Ref<Node>& at,
                  bool hover) override {
    nameLable->SetText(title);
    ShowDescription(description);
    numLabel->SetShown(false);
    MofifyPosition(at);
    TakeTouches(!hover);
  }

  // Also holds for the next item, until the tip is closed. 0 is the item's own quality.
  void SetGrade(int32_t quality) override {
    wantGrade_ = quality;
    if (item_name_) ShowName();
  }

  void OnClick() override {
    wantGrade_ = 0;
    TipPanel::OnClick();
  }
  void OnClose() override { wantGrade_ = 0; }

 private:
  void ShowName() {
    nameLable->SetText(
        MUtils::Colored(MUtils::GetItemQualityColor(wantGrade_ > 0 ? wantGrade_ : grade_), *item_name_));
  }
  void ShowDescription(std::string_view text) {
    part::ShowText(textLable, {text});
    lineTrans->SetActive(!text.empty());
  }

  Field<UILabel> nameLable{"nameLable"};
  Field<Node> lineTrans{"lineTrans"};
  Field<UILabel> textLable{"textLable"};
  Field<UILabel> numLabel{"numLabel"};
  std::optional<std::string> item_name_;
  int32_t grade_ = 0;
  int32_t wantGrade_ = 0;
};

// Any text in such a box. Opened with [text, world position].
class UICommonTipsPanel : public PanelOf<panels::UICommonTipsPanel, TipPanel> {
 public:
  void OnOpen(std::string text, Vec3 at) override {
    textLable->SetText(text);
    PlaceAt(at);
  }

 private:
  Field<UILabel> textLable{"textLable"};
};

const PanelClass<UIItemDetailTipsPanel> kItemTip(panels::ITEMPOPTIPS);
const PanelSample kItemTipSample(panels::ITEMPOPTIPS, {.args = [] { return Args{8, 202, nullptr}; }});
const PanelClass<UICommonTipsPanel> kCommonTip(panels::UICommonTipsPanel);
const PanelSample kCommonTipSample(panels::UICommonTipsPanel, {.args = [] {
                                     return Args{TextOf("diamondNegativeNumber3"), Vec3()};
                                   }});

}  // namespace
}  // namespace game::tips
