/*
 * Shows share tasks, each with the button or mark that fits its status, and sends the player's
 * clicks to the server. A cell gets its task from the grid or straight from the panel for a single
 * task; both ways meet in SetData, which keeps the task for the click methods. A click does not
 * alter the cell itself: the list panel fills its grid again when one of the watched data types
 * arrives.
 */
#include "data/friends/social_port.h"
#include "data/items/rewards.h"
#include "data/sharing/share_data_center.h"
#include "data_types/GiveShareReward.h"
#include "data_types/ShareList.h"
#include "data_types/ShareReturn.h"
#include "data_types/UpdateShare.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ShareFundPanel.h"
#include "panels/ShareJumpPanel.h"
#include "shell/download_manager.h"
#include "shell/toast.h"
#include "tables/rows/sharing.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"

namespace game::sharing {
namespace {

// A link to post, and what the player gets for it.
class UIShareFundItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override { SetData(Data<Share>()); }

  void SetData(const Shared<Share>& share) {
    const auto row = share ? ShareTemplateVODataCenter::GetTemplateVO(share->shareid, true) : nullptr;
    if (!row) return;
    // Kept only once the row has been found. A null task, or one whose row is missing, returns
    // above and leaves the cell as it was.
    task_ = share;
    prompt->SetText(TextOf(row->shareName));
    shareRewards->ShowAwards(Rewards(row->rewards()).ToRewardData());
    // Every one of the four nodes is set on each call, because a cell may have shown a task with
    // another status before.
    unreachObj->SetActive(share->status == ShareDataCenter::kNotReached);
    shareObj->SetActive(share->status == ShareDataCenter::kReady);
    rewardObj->SetActive(share->status == ShareDataCenter::kShared);
    GainObj->SetActive(share->status == ShareDataCenter::kClaimed);
  }

  void ShareClick() {
    const auto row = ShareTemplateVODataCenter::GetTemplateVO(task_->shareid, true);
    if (!row) return;
    const std::string& package = DownloadManager::Instance().downloadPackageUrl;
    // Captures the id by value and not the cell, so the report names the task that was posted even
    // if the cell has been given another one since.
    const Callback<> posted([id = task_->shareid] { ShareCGMessage::CG_Share(id); });
    // The package address takes precedence, and the row's own link is used when that address is
    // empty. The server hears of the post through `posted`, not from here; a false result brings
    // the toast instead.
    if (!SocialPort::Get().PostLink(TextOf(row->shareDes), package.empty() ? TextOf(row->sharelink) : package,
                                    posted))
      Toast("Share_NoFeed");
  }
  void RewardClick() { ShareCGMessage::CG_Give_ShareReward(task_->shareid); }

 private:
  Field<UILabel> prompt{"prompt"};
  Field<AwardGridCtrl> shareRewards{"shareRewards"};
  Field<Node> unreachObj{"unreachObj"};
  Field<Node> shareObj{"shareObj"};
  Field<Node> rewardObj{"rewardObj"};
  Field<Node> GainObj{"GainObj"};
  Shared<Share> task_;
};

// All links that the player may post for a reward.
class UIShareFundPanel : public PanelOf<panels::ShareFundPanel> {
 public:
  void OnOpen() override {
    // The four types share one handler, which takes the whole list from the data center again, so
    // it does not matter which of them arrived or in what order.
    Watch({EmDataType::ShareList, EmDataType::UpdateShare, EmDataType::ShareReturn,
           EmDataType::GiveShareReward},
          &UIShareFundPanel::RefreshGrid);
  }

 private:
  void RefreshGrid() { grid->SetInfoList(ShareDataCenter::State().shareList, itemPerfab); }

  Field<UISuperGrid> grid{"grid"};
  Field<UIShareFundItem> itemPerfab{"itemPerfab"};
};

// One task by itself.
class UIShareJumpPanel : public PanelOf<panels::ShareJumpPanel> {
 public:
  void OnOpen(Shared<Share> given) override {
    // The panel can be opened without a task, as the sample below does when the list is empty.
    if (given) task->SetData(given);
  }

 private:
  Field<UIShareFundItem> task{"task"};
};

// The click methods are bound to the class as template arguments, so renaming one or adding
// another means changing this line too.
const ComponentClass<UIShareFundItem, &UIShareFundItem::ShareClick, &UIShareFundItem::RewardClick>
    kShareTaskClass;
const PanelClass<UIShareFundPanel> kSharePanel(panels::ShareFundPanel);
const PanelClass<UIShareJumpPanel> kShareJumpPanel(panels::ShareJumpPanel);
const PanelSample kShareJumpSample(panels::ShareJumpPanel, {.args = [] {
                                     const auto& tasks = ShareDataCenter::State().shareList;
                                     // The check for an empty list comes first because front() on
                                     // an empty vector is undefined.
                                     return tasks.empty() ? Args() : Args{tasks.front()};
                                   }});

}  // namespace
}  // namespace game::sharing
