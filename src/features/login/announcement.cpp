/*
 * Reads a text of news entries and shows them as a folding list with one picture. OnOpen takes the
 * text from its argument or, if there is none, from the copy saved in the login; ReadNotices
 * parses and sorts it, and each cell looks up its notice by index. A click goes through
 * OnItemClicked, which moves selectedItem_, folds the former item and leaves it to UnfoldSelected
 * to open the new one.
 */
#include "features/login/public/announcement.h"

#include <algorithm>

#include "core/split.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "features/login/title.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "panels/Announcement.h"
#include "platform/analytics.h"
#include "platform/login/game_notice.h"

// The news at the title.
namespace game::login {
namespace {

// The text writes a line break as two characters, a backslash and an n. The search resumes at the
// replaced spot, where the new single character cannot match again.
std::string WithLineBreaks(std::string text) {
  for (size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, "\n");
  return text;
}

using Notices = std::vector<Shared<NoticeInfo>>;

}  // namespace

// One piece of news, whose text unfolds below its title.
class UIAnnouncementItem : public UICollapsibleListItemCtrlBase {
 public:
  void SetData(int itemIndex, const CellData& userData) override {
    noticeData = userData.As<Notices>()->at(itemIndex);
    titleLabel->SetText(noticeData->title);
    contentLabel->SetText(noticeData->info);
    // A type other than HOT or NEW shows neither mark, even a number outside the enum, which
    // ReadNotices lets through.
    hot->SetActive(noticeData->type == NoticeType::HOT);
    fresh->SetActive(noticeData->type == NoticeType::NEW);
  }

  Shared<NoticeInfo> noticeData;

 private:
  Field<UILabel> titleLabel{"titleLabel"};
  Field<UILabel> contentLabel{"contentLabel"};
  Field<Node> hot{"hot"};
  Field<Node> fresh{"fresh"};
};

namespace {

const ComponentClass<UIAnnouncementItem> kAnnouncementItem;
const PanelClass<UIAnnouncement, &UIAnnouncement::OnClickClose> kAnnouncementPanel(panels::Announcement);
const PanelSample kAnnouncementSample(panels::Announcement, {.before = [] {
                                        OpenStage();
                                        GameNoticeRequest::OpenGameNotice(false);
                                      }});

}  // namespace

void UIAnnouncement::OnOpen(const Args& args) {
  // No argument means that the player asked for the news himself; otherwise args[0] holds the
  // text. CloseClick uses the flag to report the matching event.
  opened_by_player_ = args.empty();
  Analytics::Get().SendAnalyticsEvt(opened_by_player_ ? PublisherEvent::NoticeOpenedByPlayer
                                                      : PublisherEvent::NoticeShown);
  auto notices = ReadNotices(opened_by_player_ ? Login().AnnouncementSave : args[0].Text());
  if (notices.empty()) LogWarning("no notice");
  // A text without a usable entry leaves notices_ as it was, so the list may show what was read
  // before.
  if (!notices.empty()) notices_ = std::move(notices);
  // Must come before Select, which shows the image again once a picture has been set.
  textureImage->node().SetActive(false);
  listCtrl->Set(static_cast<int>(notices_.size()), CellData(notices_), 0, true);
  listCtrl->onItemClick = {this, &UIAnnouncement::OnItemClicked};
  // An empty list has no front item, so nothing is selected then.
  Select(notices_.empty() ? nullptr : listCtrl->itemList.front().As<UIAnnouncementItem>());
  infoScrollView->ResetPosition();
}

void UIAnnouncement::CloseClick() {
  Analytics::Get().SendAnalyticsEvt(opened_by_player_ ? PublisherEvent::NoticeClosedByPlayer
                                                      : PublisherEvent::NoticeClosed);
  UIPanelCtrlBase::CloseClick();
}

void UIAnnouncement::OnClose() {
  Analytics::Get().Track("ThinkingCloseAnnouncement", {{"Key_Announcement", "关闭公告"}});
}

// The open one folds before another unfolds.
void UIAnnouncement::OnItemClicked(CollapsibleItem& item) {
  infoScrollView->DisableSpring();
  // Kept before Select overwrites selectedItem_; the lines below need both the old and the new
  // item.
  const Ref<UIAnnouncementItem> before = selectedItem_;
  Select(Ref(&item).As<UIAnnouncementItem>());
  if (!before || before->isCollapsed) return UnfoldSelected();
  // A click on the open item only folds it. For another item the unfolding waits for the callback
  // of the fold.
  before->HideClick(before == selectedItem_ ? Callback<>()
                                            : Callback<>(this, &UIAnnouncement::UnfoldSelected));
}

void UIAnnouncement::Select(const Ref<UIAnnouncementItem>& item) {
  selectedItem_ = item;
  const int32_t picture = item ? item->noticeData->textureID : 0;
  if (picture > 0 && textureImage->SetTexture(picture)) textureImage->node().SetActive(true);
}

void UIAnnouncement::UnfoldSelected() {
  // Needs a selected item. The index is copied into the callback, because another click may have
  // moved selectedItem_ by the time it runs.
  const int index = selectedItem_->myIndex;
  selectedItem_->isCollapsed = false;
  listCtrl->Collapsible(index, false, {this, [this, index] { listCtrl->ScrollIntoView(index); }});
}

std::vector<Shared<NoticeInfo>> ReadNotices(std::string_view text) {
  std::vector<Shared<NoticeInfo>> notices;
  for (const std::string_view entry : Split(text, '|', EmptyPieces::Dropped)) {
    // Empty fields must count, as a field's place gives its meaning: "A&&3&1" is titled A, has no
    // text, index 3 and type HOT.
    const auto fields = Split(entry, '&', EmptyPieces::Kept);
    if (fields.size() < 4) continue;
    const auto index = ParseNumber<int32_t>(fields[2]), type = ParseNumber<int32_t>(fields[3]);
    if (!index || !type) continue;
    const auto& notice = notices.emplace_back(MakeShared<NoticeInfo>());
    notice->title = fields[0];
    notice->info = WithLineBreaks(std::string(fields[1]));
    notice->index = *index;
    notice->type = static_cast<NoticeType>(*type);
    // A missing or unreadable picture number becomes 0, for no picture, and does not cost the
    // entry.
    if (fields.size() > 4) notice->textureID = ParseNumber<int32_t>(fields[4]).value_or(0);
  }
  // Stable, so that equal indices keep the order of the text: 1, 5, 5 becomes the two fives as
  // they stood, then the 1.
  std::ranges::stable_sort(notices, std::greater(),
                           [](const Shared<NoticeInfo>& notice) { return notice->index; });
  return notices;
}

}  // namespace game::login
