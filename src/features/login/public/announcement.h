#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "engine/ui/scroll_view.h"
#include "framework/panels/panel.h"
#include "widgets/lists/collapsible_list.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::login {

enum class NoticeType : int32_t { NORMAL, HOT, NEW, END };

struct NoticeInfo : Record {
  std::string title;
  std::string info;
  int32_t index = 0;
  NoticeType type = NoticeType::NORMAL;
  int32_t textureID = 0;
};

// "title&text&index&type[&image]|...", the highest index first. Broken entries are skipped.
std::vector<Shared<NoticeInfo>> ReadNotices(std::string_view text);

class UIAnnouncementItem;

// The news at the title: a list whose entries unfold. The argument is their text; without it the player has
// asked for the last one.
class UIAnnouncement : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override;
  void OnClose() override;
  void CloseClick() override;
  void OnClickClose() { CloseClick(); }

 private:
  void OnItemClicked(CollapsibleItem& item);
  void Select(const Ref<UIAnnouncementItem>& item);
  void UnfoldSelected();

  Field<UICollapsibleListCtrl> listCtrl{"listCtrl"};
  Field<UIScrollView> infoScrollView{"infoScrollView"};
  Field<UITextureCtrl> textureImage{"textureImage"};
  Ref<UIAnnouncementItem> selectedItem_;
  std::vector<Shared<NoticeInfo>> notices_;
  bool opened_by_player_ = false;  // not by itself
};

}  // namespace game::login
