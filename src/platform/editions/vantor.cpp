/*
 * Gets a signature from the login server, hands it to the Vantor SDK and reports the finished
 * purchase. On Android both steps arrive through OnPay and are told apart by the report's code; on
 * iOS SignForIos and PaidOnIos take one each. Sign serves both, led by a Signature row.
 */
#include "core/kx_debug.h"
#include "core/split.h"
#include "engine/http.h"
#include "engine/text.h"
#include "enums/payment.h"
#include "platform/editions/own_editions.h"
#include "platform/editions/sdk_logins.h"
#include "platform/payment/purchases.h"
#include "shell/download_manager.h"
#include "shell/input_blocker.h"
#include "shell/notices.h"

namespace game::vantor {
namespace {

// Payments by the SDK called Vantor, on both kinds of phones.

constexpr int32_t kWantsSignature = 1;
constexpr std::string_view kPaidOnAndroid = "00", kPaidOnIos = "1";

struct Signature {
  std::string_view script;
  EmPayOrderReturnCode signed_;
  CSharpCallJavaBridge sdk;
  std::string_view method;
};
constexpr Signature kAndroid = {"vanTorAndroidSignature.py",
                                EmPayOrderReturnCode::VANTORANDROIDSIGNATURE_SUCC, kVantor, "realPay"};
constexpr Signature kIos = {"vanTorIosSignature.py", EmPayOrderReturnCode::VANTORIOSSIGNATURE_SUCC,
                            CSharpCallJavaBridge("VantorIosSdk"), "RealPay"};

// The SDK gets the signature back, then what it has given for it.
void Sign(const Signature& kind, Args given) {
  const DownloadManager& settings = DownloadManager::Instance();
  const std::string url =
      Join(settings.loginServerInfo, kind.script, "?") +
      settings.SignedQuery({{"appId", settings.AppId}, {"gameCode", std::string(DownloadManager::gameCode)}});
  // The row is captured by reference, so it must outlive the request, as the two constants do. The
  // lambda is mutable because the arguments are extended inside it.
  Http::Current().Send({.url = url}, [&kind, given = std::move(given)](const HttpReply& reply) mutable {
    // A failed request counts as an empty reply: it holds no number, so the code shown is -1.
    const auto parts = Split(reply.Ok() ? std::string_view(reply.body) : "", '&', EmptyPieces::Kept);
    const auto code = ParseNumber<int32_t>(parts[0]);
    KXDebug::LogRecharge(Join(kind.script, " ", code.value_or(-1)));
    if (code != static_cast<int32_t>(kind.signed_) || parts.size() < 2) {
      // Input is released here only on failure. After a success it stays as it is until OnPay or
      // PaidOnIos hears the result.
      ForceInputCtrl::HideForceInputPanel();
      return MUtils::ShowNoticeWithoutCancel(Purchases::TextOfCode(code.value_or(-1)));
    }
    // Android thus gets the signature alone, iOS the signature and then the data of its report.
    given.insert(given.begin(), Value(parts[1]));
    kind.sdk.CallMethodReturnVoid(kind.method, given);
  });
}

}  // namespace

void OnPay(const SdkReport& report) {
  if (report.code == SdkReport::kUnreadable) return sdk::PaymentFailed();
  if (report.code == kWantsSignature) return Sign(kAndroid, {});
  ForceInputCtrl::HideForceInputPanel();
  if (report.data == kPaidOnAndroid) Purchases::OnBuySuccess();
}

void SignForIos(const SdkReport& report) { Sign(kIos, {report.data}); }

void PaidOnIos(const SdkReport& report) {
  ForceInputCtrl::HideForceInputPanel();
  if (report.data == kPaidOnIos) Purchases::OnBuySuccess();
}

}  // namespace game::vantor
