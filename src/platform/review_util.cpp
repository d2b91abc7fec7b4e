/*
 * Swaps the splash, the publishing lines and the login background when the platform code is that
 * of the one channel with its own. Each loader also sets up the ordinary look, so callers use the
 * same call in both cases and learn from the result which one applied.
 */
#include "platform/review_util.h"

#include "core/split.h"
#include "data/role/store_review.h"
#include "engine/draw/texture.h"
#include "engine/files.h"
#include "engine/text.h"
#include "platform/platform_manager.h"
#include "shell/download_manager.h"
#include "shell/resource_facade.h"
#include "widgets/stage/display_model_manager.h"

namespace game {
namespace {

constexpr int32_t kChannelLoginModel = 10042;

// The widget is taken by value, so the coroutine has its own reference to test after the wait.
KXTask<> ShowChannelSplash(Ref<UITexture> widget) {
  const auto loading = ResourceManagerNew::Instance().GetAsset<Texture>("t_bg_splash_loading.png");
  const Ref<Texture> texture = co_await loading;
  // The screen may have closed while the picture was loading.
  if (!widget) co_return;
  // If loading fails, the widget is shown with the texture it already had.
  if (texture) widget->SetTexture(texture);
  widget->node().SetActive(true);
}

}  // namespace

bool ReviewUtil::IsReviewed(int32_t package) {
  return IsIOSAuditServer() && DownloadManager::Instance().Setting("storePackage") == Join(package);
}

bool ReviewUtil::IsChannel() {
  return PlatformManager::platformType() == PlatformManager::PLATFORM_HOBRIN_ANDROID;
}

bool ReviewUtil::LoadChannelSplash(const Ref<UITexture>& texture) {
  // On the channel the widget stays hidden until its own picture is there, or the ordinary one
  // would show first.
  texture->node().SetActive(!IsChannel());
  if (IsChannel()) ShowChannelSplash(texture);
  return IsChannel();
}

bool ReviewUtil::LoadCopyrightInfo(const Ref<UILabel>& lblRightTop, const Ref<UILabel>& lblRightBottom) {
  lblRightTop->node().SetActive(true);
  lblRightBottom->node().SetActive(true);
  if (!IsChannel()) return false;
  const std::string text = ReadText(PackagedFolder() / "_publish.txt").value_or("");
  // "A * B" puts A at the top and B at the bottom. Empty pieces are kept so that "*B" still finds
  // B in second place. Without a file or a second piece, the label concerned keeps its text.
  const auto lines = Split(text, '*', EmptyPieces::Kept);
  if (!text.empty()) lblRightTop->SetText(TrimBlanks(lines[0]));
  if (lines.size() > 1) lblRightBottom->SetText(TrimBlanks(lines[1]));
  return true;
}

bool ReviewUtil::LoadChannelLoginBg() {
  constexpr char kChannelBackground[] = "t_loginbg_channel.png";
  // The channel's picture is used only if the resources have it; otherwise the ordinary background
  // is set and the channel's model is shown as well.
  if (IsChannel() && ResourceManagerNew::Instance().HasAsset(kChannelBackground)) {
    DisplayModelManager::SetLoginBgName(kChannelBackground);
    return true;
  }
  DisplayModelManager::SetLoginBgName("t_loginbg.png");
  if (IsChannel())
    DisplayModelManager::ShowModel(kChannelLoginModel, true, EmModelDisplayType::LoginMalrunDisplayInfo);
  return IsChannel();
}

}  // namespace game
