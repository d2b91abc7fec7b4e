#include "platform/login/game_notice.h"

#include "data/role/store_review.h"
#include "enums/game_flow.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "net/net_service.h"
#include "panels/Announcement.h"
#include "platform/analytics.h"
#include "platform/login/level_manager_login.h"
#include "platform/login/login_urls.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"

namespace game {
namespace {

constexpr PlayerPreferEntries::Global<std::string> kSeenNews{"SeenNews"};
// Seconds that the news may hold the player at the title. He can read them later.
constexpr double kPatience = 5;

void TakeNotice(const std::string* text) {
  if (!text) return;
  LevelManagerLogin::GetInstance().AnnouncementSave = *text;
  if (text->empty() || !GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) return;
  kSeenNews.Set(*text);
  Open(panels::Announcement, *text);
}

// By itself it opens only with something new; the title's button shows it again.
void TakeUnseenNotice(const std::string* text) {
  ForceInputCtrl::Hide();
  LevelManagerLogin::GetInstance().is_news_awaited = false;
  if (!text || kSeenNews.Get() != *text) return TakeNotice(text);
  LevelManagerLogin::GetInstance().AnnouncementSave = *text;
}

}  // namespace

void GameNoticeRequest::OpenGameNotice(bool needWait) {
  if (IsIOSAuditServer()) return;  // a store's reviewers see the bare game
  Analytics::Get().Track("ThinkingHaveAnnouncement", {{"Key_Announcement", "有公告"}});
  if (needWait) LevelManagerLogin::GetInstance().is_news_awaited = true;
  NetService::Current().GetWebPage(
      login_urls::GameNotice(), {&LevelManagerLogin::GetInstance(), needWait ? TakeUnseenNotice : TakeNotice},
      kPatience);
}

}  // namespace game
