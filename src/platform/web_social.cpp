/*
 * Loads a page below the login server's "social/" and hands its text to the callback, which is not
 * called when no text came.
 */
#include "platform/web_social.h"

#include "net/net_service.h"
#include "shell/download_manager.h"

namespace game {

void WebSocial::Fetch(std::string_view page, voidfunc callback) {
  NetService::Current().GetWebPage(Join(DownloadManager::Instance().loginServerInfo, "social/", page),
                                   [callback](const std::string* text) {
                                     if (text) callback(*text);
                                   });
}

}  // namespace game
