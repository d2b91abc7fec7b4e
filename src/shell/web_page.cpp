/*
 * Tries the ways in turn: a text that is no web address is shown as a tip, an address goes to the
 * device, and one that does not open is copied to the clipboard with a notice.
 */
#include "shell/web_page.h"

#include "engine/device.h"
#include "shell/notices.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"

namespace game {

void OpenWebPage(std::string_view address) {
  Device& device = Device::Current();
  if (!Device::IsWebAddress(address)) return UIPopTipsManager::PopText(address);
  if (device.OpenAddress(address)) return;
  device.SetClipboard(address);
  MUtils::ShowNoticeWithoutCancel(TextOf("WebPage_Copied", address));
}

}  // namespace game
