/*
 * Shows the player's VIP score and, level by level, what VIP brings: privileges, rewards, a chest
 * and a daily gift. VipLevelPage does the paging: it settles which level is on view, updates pager
 * and title, and passes the table row of that level to Show, which each derived page fills in its
 * own way. Data changes and page turns both end in Redraw, so a page is always drawn whole. The
 * chosen level lives in level_ while the page is enabled and falls back to the player's own
 * afterwards.
 */
#include "features/charge/vip_levels.h"

#include <algorithm>

#include "data/charge/vip_gift_screen.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/SHOP_BUY.h"
#include "features/charge/products.h"
#include "framework/panels/open.h"
#include "panels/TotalShop.h"
#include "protocol/vip.h"
#include "shell/percent.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/charge.h"
#include "tables/rows/items.h"
#include "tables/rows/shop.h"
#include "tables/rows/tasks.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game::charge {
namespace {

// The contents of a gift pack; nothing for item 0.
void ShowPack(AwardGridCtrl& awards, int32_t item) {
  const auto pack = item > 0 ? ItemTemplateVODataCenter::GetTemplateVO(item, true) : nullptr;
  // Without a pack the grid isn't touched and keeps what it showed before, so callers hide the
  // part around it when the item is 0.
  if (pack) awards.ShowGiftItem(pack->useID);
}

// The player's VIP level, and how near he is to the next one.
class VipScoreCtrl : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::PLAYERINFO, &VipScoreCtrl::SetData); }

 private:
  void SetData() {
    const int32_t level = RoleDataCenter::Info().vipLv, points = RoleDataCenter::Info().vipIntegral;
    const VipGoal goal = NextVipLevel(level);
    curVip->SetText(TextOf("PlayerTag_Vip", level));
    // At the highest level the goal is the start of that same level, so the first number can
    // exceed the second, as in 1,200/1,000.
    score->SetText(Format("{0:N0}/{1:N0}", points, goal.points));
    slider->SetValue(Ratio(points, goal.points), false);
    // With 700 points and a goal of 1000 at level 5, this tells of 300 points left to level 5.
    upgrade->SetText(goal.reached ? TextOf("Vip_Highest")
                                  : TextOf("Vip_PointsLeft", goal.points - points, goal.level));
  }

  Field<UILabel> curVip{"curVip"};
  Field<UILabel> score{"score"};
  Field<UIProgressBar> slider{"slider"};
  Field<UILabel> upgrade{"upgrade"};
};
const ComponentClass<VipScoreCtrl> kScoreClass;

// One thing that a VIP level brings.
class VipPrivilegeItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto row = Data<vipExhibitionTemplateVO>();
    icon->SetImage(row->icon);
    // The IDs of the level rows begin with 1 for level 0, so an entry of level 3 reads row 4.
    // Without such a row the text stays empty.
    const auto level = VipPrivilegeTemplateVODataCenter::GetTemplateVO(row->vip + 1, true);
    // Each text takes the number that it tells of.
    tips->SetText(level ? TextOf(row->tips, level->buyPhysical, level->heroBagNum,
                                 PercentText(level->hangupRewardRatio), PercentText(level->gold1RewardRatio),
                                 level->arenaFreeCount, level->bossFightTimes, level->mysticalShop,
                                 level->treasureTimes)
                        : "");
    newMark->SetActive(row->type == kNew);
    upMark->SetActive(row->type == kImproved);
  }

 private:
  static constexpr int32_t kNew = 1, kImproved = 2;
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> tips{"tips"};
  Field<Node> newMark{"newMark"};
  Field<Node> upMark{"upMark"};
};
const ComponentClass<VipPrivilegeItem> kPrivilegeClass;

// What a VIP level brings: as pictures, or line by line where the layout has no list of them.
class VipPrivilegeCtrl : public VipLevelPage {
 private:
  void Show(const VipPrivilegeTemplateVO& row) override {
    if (exhibition) {
      std::vector<Ptr<const vipExhibitionTemplateVO>> shown;
      for (const auto* each : AllBy<&vipExhibitionTemplateVO::vip>(row.vipLv)) shown.emplace_back(each);
      // Scrolls back to the start only when the level differs from the one drawn last, so a redraw
      // after a data change keeps the player's place. The initial -1 matches no level, which makes
      // the first drawing reset too.
      exhibition->SetInfoList(shown, privilege, {.bResetPos = std::exchange(shown_, row.vipLv) != row.vipLv});
    }
    part::Write(privileges, {TextOf(row.vipPrivilegeTypeID)});
    const Rewards reached = RewardsForReaching(row.vipLv);
    // No task for this level means no rewards, and the part disappears.
    reachedPart->SetActive(!reached.empty());
    levelRewards->ShowAwards(reached.ToRewardData());
    dailyPart->SetActive(row.vipDailyGift > 0);
    ShowPack(*dailyRewards, row.vipDailyGift);
  }

  Field<UISuperGrid> exhibition{"exhibition"};
  Field<VipPrivilegeItem> privilege{"privilege"};
  Field<UILabel> privileges{"privileges"};
  Field<Node> reachedPart{"reachedPart"};
  Field<AwardGridCtrl> levelRewards{"levelRewards"};
  Field<Node> dailyPart{"dailyPart"};
  Field<AwardGridCtrl> dailyRewards{"dailyRewards"};
  int32_t shown_ = -1;  // the level
};
const ComponentClass<VipPrivilegeCtrl> kPrivilegesClass;

// The chest that each VIP level may buy, and the gift that it gets every day.
class UIVipGifTab : public VipLevelPage, public VipGiftScreen {
 public:
  void OnEnable() override {
    // The value returned by Fill is held for as long as the tab is enabled, and OnDisable drops
    // it. Keep the two in step.
    slot_ = ScreenSlot<VipGiftScreen>::Fill(*this);
    VipLevelPage::OnEnable();
    // The base class redraws for PLAYERINFO alone, but the chest's button also depends on what has
    // been bought.
    Watch(EmDataType::SHOP_BUY, &UIVipGifTab::Redraw);
    AskWith(&UIVipGifTab::Ask);
  }
  void OnDisable() override {
    slot_ = nullptr;
    VipLevelPage::OnDisable();
  }
  // The claim button reads hasGetDailyVipGifBag while drawing, so a new status needs a full redraw
  // to show.
  void OnDailyGiftStatusUpdate() override { Redraw(); }

  void OnBuyBtnClicked() { Open(panels::TotalShop, kGiftsTab); }
  void OnClaimClick() { VipCGMessage::CG_Draw_VipDailyGift(true); }

 private:
  static constexpr int32_t kGiftsTab = 2;

  void Ask() { VipCGMessage::CG_Show_VipDailyGift(true); }

  void Show(const VipPrivilegeTemplateVO& row) override {
    const int32_t own_level = RoleDataCenter::Info().vipLv;
    // May be null, when the shop has no chest for this level. Price and worth then vanish, and the
    // buy button is disabled but keeps the caption Vip_ToChest.
    const auto offer = ShopDataCenter::FindShopDataByVipLv(row.vipLv);
    chestPart->SetActive(row.vipGift > 0);
    ShowPack(*chestRewards, row.vipGift);
    chestPrice->node().SetActive(offer != nullptr);
    if (offer) chestPrice->Show(offer->CostOf(1));
    part::ShowText(chestWorth, {offer ? TextOf("shop_original_price", offer->tmpl->price) : ""});
    // Exactly one of buy and recharge is visible: at level 4 the pages up to 4 show the buy
    // button, and from 5 on the way to recharge.
    buy->node().SetActive(own_level >= row.vipLv);
    buy->SetIsEnabled(offer && offer->isCanBuy());
    buy->label->SetText(TextOf(offer && !offer->isCanBuy() ? "Shop_Bought" : "Vip_ToChest"));
    recharge->SetActive(own_level < row.vipLv);

    dailyPart->SetActive(row.vipDailyGift > 0);
    ShowPack(*dailyRewards, row.vipDailyGift);
    const bool own = own_level == row.vipLv, collected = ChargeDataCenter::State().hasGetDailyVipGifBag;
    // Only the gift of the player's exact level can be claimed, once it isn't collected yet. At
    // level 4, page 4 offers it, page 3 says that there is a better one, and page 5 names the
    // level it takes.
    claim->SetIsEnabled(own && !collected);
    const std::string_view own_caption = collected ? "Task_button_gained" : "Vip_CollectGift";
    claim->label->SetText(own                     ? TextOf(own_caption)
                          : own_level > row.vipLv ? TextOf("Vip_BetterGift")
                                                  : TextOf("VIP_get_buy", row.vipLv));
  }

  Field<Node> chestPart{"chestPart"};
  Field<AwardGridCtrl> chestRewards{"chestRewards"};
  Field<PriceCtrl> chestPrice{"chestPrice"};
  Field<UILabel> chestWorth{"chestWorth"};
  Field<UIButton3> buy{"buyChest"};
  Field<Node> recharge{"recharge"};
  Field<Node> dailyPart{"dailyPart"};
  Field<AwardGridCtrl> dailyRewards{"dailyRewards"};
  Field<UIButton3> claim{"claim"};
  Shared<Record> slot_;
};
const ComponentClass<UIVipGifTab, &UIVipGifTab::OnBuyBtnClicked, &UIVipGifTab::OnClaimClick> kGiftsClass;

}  // namespace

Rewards RewardsForReaching(int32_t vip) {
  constexpr int32_t kReachType = 3, kVipLevel = 14;  // a task's type and condition
  // All three columns must match, with value2 holding the VIP level. The first matching task wins,
  // and a level without one yields empty rewards.
  const auto task = FirstBy<&TaskTemplateVO::type, &TaskTemplateVO::conditions, &TaskTemplateVO::value2>(
      kReachType, kVipLevel, vip);
  return task ? Rewards(task->rewards()) : Rewards();
}

void VipLevelPage::OnEnable() {
  // The pager counts places from 0 at lowestLevel: if that is 1, place 2 means level 3. After a
  // turn level_ holds that level, so the page no longer follows the player's own level when his
  // data change.
  pager->onTurn = [this](int place) {
    level_ = lowestLevel + place;
    Redraw();
  };
  Watch(EmDataType::PLAYERINFO, &VipLevelPage::Redraw);
}

void VipLevelPage::OnDisable() {
  // Lets the next opening begin with the player's own level again, unless another is set before
  // the page is drawn.
  level_ = kOwn;
  ScreenPart::OnDisable();
}

void VipLevelPage::Redraw() {
  const auto own = RoleDataCenter::GetVipPrivilegeTemplateVo();
  // Never below lowestLevel, even without a privilege row, because std::clamp needs its lower
  // bound not to exceed the upper one.
  const int32_t highest = std::max<int32_t>(own ? own->previewLimit : 0, lowestLevel);
  // With lowestLevel 1 and a preview limit of 8, a player of level 0 sees page 1, and a requested
  // level 12 ends at 8.
  const int32_t level =
      std::clamp<int32_t>(level_ == kOwn ? RoleDataCenter::Info().vipLv : level_, lowestLevel, highest);
  std::vector<int64_t> levels;
  for (int32_t each = lowestLevel; each <= highest; ++each) levels.push_back(each);
  pager->Show(std::move(levels), level);
  levelTitle->SetText(TextOf("Vip_Privilege_title", level));
  const int32_t id = level + 1;  // the first row is that of level 0
  // If the row is missing, Show isn't called: pager and title have moved on, but the rest keeps
  // the contents of the level drawn before.
  if (const auto row = VipPrivilegeTemplateVODataCenter::GetTemplateVO(id, true)) Show(*row);
}

}  // namespace game::charge
