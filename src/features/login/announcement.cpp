#include "features/login/announcement.h"

#include <algorithm>

#include "engine/text.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/login/title.h"
#include "panels/Announcement.h"
#include "platform/analytics.h"
#include "platform/login/game_notice.h"
#include "tables/text.h"
#include "ui/framework/panels/panel_class.h"
#include "ui/framework/panels/panel_sample.h"
#include "ui/widgets/grid/super_grid.h"
#include "ui/widgets/pictures/texture_ctrl.h"

namespace game::login {
namespace {

std::string WithLineBreaks(std::string text) {
  for (size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, "\n");
  return text;
}

class UIAnnouncementItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto notice = Data<NoticeInfo>();
    titleLabel->SetText(notice->title);
    contentLabel->SetText(notice->expanded ? notice->info : "");
    fold->SetSprite(notice->expanded ? "marks/glyph_up" : "marks/glyph_down");
    hot->SetActive(notice->type == NoticeType::HOT);
    fresh->SetActive(notice->type == NoticeType::NEW);
  }

 private:
  Field<UILabel> titleLabel{"titleLabel"};
  Field<UILabel> contentLabel{"contentLabel"};
  Field<UISprite> fold{"fold"};
  Field<Node> hot{"hot"};
  Field<Node> fresh{"fresh"};
};

// The argument is the announcement's text; without it the player has asked for the last one.
class UIAnnouncement : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override {
    isCustomOpen_ = args.empty();
    Analytics::Get().SendAnalyticsEvt(isCustomOpen_ ? PublisherEvent::NoticeOpenedByPlayer
                                                    : PublisherEvent::NoticeShown);
    auto notices = ReadNotices(isCustomOpen_ ? Login().AnnouncementSave : args[0].Text());
    if (notices.empty()) LogWarning("no notice");
    if (!notices.empty()) notices_ = std::move(notices);
    textureImage->node().SetActive(false);
    listCtrl->SetItemCallbackAction({this, &UIAnnouncement::OnItemClicked});
    Expand(notices_.empty() ? nullptr : notices_.front());
    listCtrl->ResetPosition();
  }
  void OnClose() override {
    Analytics::Get().SendAnalyticsEvt(isCustomOpen_ ? PublisherEvent::NoticeClosedByPlayer
                                                    : PublisherEvent::NoticeClosed);
    Analytics::Get().Track("ThinkingCloseAnnouncement", "Key_Announcement", "关闭公告");
  }

 private:
  void OnItemClicked(UISuperGridItemCtrl& cell) {
    const auto notice = cell.Data<NoticeInfo>();
    const int index = cell.nDataIndex;
    Expand(notice->expanded ? nullptr : notice);
    listCtrl->SelectItem(index);
  }
  // Collapses all others.
  void Expand(const Shared<NoticeInfo>& chosen) {
    for (const auto& notice : notices_) notice->expanded = notice == chosen;
    if (chosen && chosen->textureID > 0 && textureImage->SetTexture(chosen->textureID)) {
      textureImage->node().SetActive(true);
    }
    listCtrl->SetInfoList(notices_, item, {.varyH = true});
  }

  Field<UISuperGrid> listCtrl{"listCtrl"};
  Field<UIAnnouncementItem> item{"item"};
  Field<UITextureCtrl> textureImage{"textureImage"};
  std::vector<Shared<NoticeInfo>> notices_;
  bool isCustomOpen_ = false;
};

const ComponentClass<UIAnnouncementItem> kAnnouncementItem("UIAnnouncementItem");
const PanelClass<UIAnnouncement> kAnnouncementPanel(UIPanelDefine::Announcement,
                                                    {{"OnClickClose", &UIAnnouncement::ClosePanel}});
const PanelSample kAnnouncementSample(UIPanelDefine::Announcement, {.before = [] {
                                        OpenStage();
                                        GameNoticeRequest::OpenGameNotice(false);
                                      }});

}  // namespace

std::vector<Shared<NoticeInfo>> ReadNotices(std::string_view text) {
  std::vector<Shared<NoticeInfo>> notices;
  for (const std::string_view entry : Split(text, '|', EmptyPieces::Dropped)) {
    const auto fields = Split(entry, '&', EmptyPieces::Kept);
    if (fields.size() < 4) continue;
    const auto index = ParseNumber<int32_t>(fields[2]), type = ParseNumber<int32_t>(fields[3]);
    if (!index || !type) continue;
    const auto& notice = notices.emplace_back(MakeShared<NoticeInfo>());
    notice->title = fields[0];
    notice->info = WithLineBreaks(std::string(fields[1]));
    notice->index = *index;
    notice->type = static_cast<NoticeType>(*type);
    if (fields.size() > 4) notice->textureID = ParseNumber<int32_t>(fields[4]).value_or(0);
  }
  std::ranges::stable_sort(notices, std::greater(),
                           [](const Shared<NoticeInfo>& notice) { return notice->index; });
  return notices;
}

}  // namespace game::login
