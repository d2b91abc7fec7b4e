/*
 * Shows the player's stock of universal fragments beside that of the wanted hero's fragments, and
 * sends the requests to convert them. Redraw does the main work: it finds the hero, the fitting
 * template row and the owned count, which it leaves in owned_ for the buttons to check. A click
 * changes no count here; the numbers move when the watched data changes and Redraw runs again.
 */
#include "data/items/owned.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data_types/HERO_DEBRIS_DATA_LIST.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICommonlyFragmentPanel.h"
#include "protocol/heronew.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "widgets/items/icon_ctrl.h"

namespace game::reward {
namespace {

// Which of them a hero takes depends on how often he was awakened. The last row for that counts.
Ptr<const UniversalFragmentTemplateVO> UniversalFragmentOf(const HeroTemplateVO& hero) {
  Ptr<const UniversalFragmentTemplateVO> found;
  // The row must be bound by reference, since a pointer to a copy would dangle once the loop moves
  // on. Null comes back when no row fits the hero.
  for (const UniversalFragmentTemplateVO& row : UniversalFragmentTemplateVODataCenter::All()) {
    if (row.isGold == hero.reincarnation) found = &row;
  }
  return found;
}

// Turns universal fragments into those of one hero. Opened with [the fragments that are needed].
class UICommonlyFragmentPanel : public PanelOf<panels::UICommonlyFragmentPanel> {
 public:
  void OnOpen(Shared<RewardData> wanted) override {
    // Set before the watches, because Redraw reads it and closes the panel when it is null.
    wanted_ = wanted;
    Watch(EmDataType::ITEM_IN_SLOT, &UICommonlyFragmentPanel::Redraw);
    Watch(EmDataType::HERO_DEBRIS_DATA_LIST, &UICommonlyFragmentPanel::Redraw);
  }
  void OnExchangeOnceClick() { Exchange(1, 1); }
  // With one fragment BatchSize still says ten, but the minimum of 2 makes Exchange refuse before
  // anything is sent.
  void OnExchangeTenClick() { Exchange(BatchSize(), 2); }  // for a single one there is the other button

 private:
  // Dereferences wanted_, so Redraw tests that for null before it calls this.
  int32_t HeroId() const { return HeroOfFragment(wanted_->rewardId); }
  // What the second button exchanges: ten, or all if there are fewer.
  int32_t BatchSize() const {
    constexpr int32_t kBatch = 10;
    // Owning 7 gives 7 and owning 25 gives 10. Owning 0 or 1 also gives 10, so the button keeps
    // its usual label.
    return owned_ >= 2 && owned_ < kBatch ? static_cast<int32_t>(owned_) : kBatch;
  }

  // Here times is the number that is sent, while needed is just the least stock for which the
  // button works.
  void Exchange(int32_t times, int32_t needed) {
    if (owned_ < needed) return Toast("commonly_fragment_item_less");
    HeronewCGMessage::CG_Convert_HeroFragment(times, HeroId());
  }

  void Redraw() {
    const auto hero = wanted_ ? HeroTemplateVODataCenter::GetTemplateVO(HeroId(), true) : nullptr;
    if (!hero) return ClosePanel();
    const auto universal = UniversalFragmentOf(*hero);
    // Has to come before the labels below, as BatchSize reads owned_. Without a fitting row it is
    // 0, and both buttons only show the toast.
    owned_ = universal ? OwnedCount(EItemType::NormalItem, universal->universalFragmentID) : 0;
    titleLabel->SetText(universal ? TextOf(universal->explainID) : "");
    commonlyFragmentItemCtrl->SetInfo(
        universal ? universal->universalFragmentID : 0,
        static_cast<int32_t>(universal ? EItemType::NormalItem : EItemType::None), 0);
    itemCount->SetText(TextOf("commonly_fragment_itemnum", owned_));
    exchangeTenLabel->SetText(TextOf("commonly_fragment_exchange_ten", BatchSize()));

    const int64_t have = OwnedCount(wanted_->rewardKind, wanted_->rewardId);
    heroFragment->SetInfo(wanted_->rewardId, wanted_->rewardKind, 0);
    heroCount->SetText(TextOf(
        "commonly_fragment_heronum",
        MUtils::Colored(have < wanted_->rewardCount ? palette::kLack : palette::kGain,
                        Join(MUtils::FormatNumber(have), "/", MUtils::FormatNumber(wanted_->rewardCount)))));
  }

  Field<UILabel> titleLabel{"titleLabel"};
  Field<UIIconCtrl> commonlyFragmentItemCtrl{"commonlyFragmentItemCtrl"};
  Field<UILabel> itemCount{"itemCount"};
  Field<UIIconCtrl> heroFragment{"heroFragment"};
  Field<UILabel> heroCount{"heroCount"};
  Field<UILabel> exchangeTenLabel{"exchangeTen"};
  Shared<RewardData> wanted_;
  int64_t owned_ = 0;
};

const PanelClass<UICommonlyFragmentPanel, &UICommonlyFragmentPanel::OnExchangeOnceClick,
                 &UICommonlyFragmentPanel::OnExchangeTenClick>
    kFragmentExchange(panels::UICommonlyFragmentPanel);
const PanelSample kFragmentExchangeSample(
    panels::UICommonlyFragmentPanel, {.player = "veteran", .args = [] {
                                        return Args{MakeRewardData({EItemType::HeroDebris, 1003400, 50})};
                                      }});

}  // namespace
}  // namespace game::reward
