#include "core/lifetime.h"
#include "platform/editions/own_editions.h"
#include "platform/editions/sdk_logins.h"

namespace game {
namespace {

PerLogin<Callback<>> link_posted;

}  // namespace

bool TalvikPlatform::Feed::PostLink(const std::string& text, const std::string& link, Callback<> posted) {
  *link_posted = std::move(posted);
  return Guarded("share", [&] { kTalvik.CallMethodReturnVoid("FaceBook_Share", {text, text, link, ""}); });
}

void TalvikPlatform::OnShare(const SdkReport& report) {
  if (report.good) std::exchange(*link_posted, {})();
}

}  // namespace game
