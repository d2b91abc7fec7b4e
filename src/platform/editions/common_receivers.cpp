/*
 * Turns reports from the phone and from partner SDKs into calls on the calendar, the photo picker
 * and the purchases. CommonReceivers hands out one table that pairs a receiver name and its event
 * names with reactions; the Plain entries have a single event with an empty name, so the whole
 * report is their data. Picker reactions drop what they can't read, while an unreadable payment
 * report counts as a failed payment.
 */
#include "core/calendar.h"
#include "core/split.h"
#include "data/login_timers.h"
#include "engine/files.h"
#include "engine/text.h"
#include "panels/RechrgeResultPanel.h"
#include "platform/editions/own_editions.h"
#include "platform/editions/sdk_logins.h"
#include "platform/payment/purchases.h"
#include "platform/platform_manager.h"
#include "shell/input_blocker.h"
#include "shell/native_pickers.h"

// What every edition hears: the phone's pickers, its store, and two partners.
namespace game {
namespace {

using Form = SdkReceiver::Form;

// Flooring to whole days drops the time of day, and the month goes out as 1 to 12.
void Deliver(LocalTime date) {
  const std::chrono::year_month_day day(std::chrono::floor<std::chrono::days>(date));
  Calendar::CallBack(int{day.year()}, static_cast<int32_t>(unsigned{day.month()}),
                     static_cast<int32_t>(unsigned{day.day()}));
}

// "year|month|day" of Android's picker, whose January is 0.
void OnDateSet(const SdkReport& report) {
  // A piece that is no number becomes -1, and empty pieces still count towards the three. So
  // "2024|0|15" arrives as 2024, 1, 15, while "2024|x|15" is dropped without a callback.
  std::vector<int32_t> parts;
  for (const std::string_view part : Split(report.data, '|', EmptyPieces::Kept))
    parts.push_back(ParseNumber<int32_t>(part).value_or(-1));
  if (parts.size() == 3 && std::ranges::count(parts, -1) == 0)
    Calendar::CallBack(parts[0], parts[1] + 1, parts[2]);
}

// Seconds since 1970, universal time.
void OnDateSelected(const SdkReport& report) {
  // LocalTimeOf takes milliseconds, hence the factor 1000.
  if (const auto seconds = ParseNumber<int64_t>(report.data)) Deliver(MUtils::LocalTimeOf(*seconds * 1000));
}

// The data is the photo's path; if the file can't be read, the picker hears nothing.
void OnPhotoSelected(const SdkReport& report) {
  if (report.data.empty()) return LogInfo("相册路径为空");
  if (const auto photo = ReadFile(report.data)) PhotoPicker::CallBack(*photo);
}

// This partner's every code but 1 means that the player has paid.
void OnQuorrinPay(const SdkReport& report) {
  constexpr int32_t kNotPaid = 1;
  // This test must come before the comparison with 1, since a code that gets past it and isn't 1
  // counts as paid.
  if (report.code == SdkReport::kUnreadable) return sdk::PaymentFailed();
  ForceInputCtrl::HideForceInputPanel();
  if (report.code != kNotPaid) Purchases::OnBuySuccess();
}

void AskWhetherPaid(const SdkReport&) {
  constexpr int64_t kDelay = 1500;
  StartLoginTimer("PopPayQuestionWindow", kDelay, [] { Open(panels::RechrgeResultPanel); });
}

// The table serves every edition, so a login reported while no controller exists is ignored.
void OnVantorLogin(const SdkReport& report) {
  if (PlatformManager::GetCurrentPlatformController()) sdk::Login(kVantorLogin)(report);
}

}  // namespace

// The number behind a reaction is the code of a success, if that isn't 0.
std::span<const SdkReceiver> CommonReceivers() {
  // Built on the first call and kept until the program ends, so the returned span stays valid.
  static const SdkReceiver kCommon[] = {
      {"onDateSet", {{"", OnDateSet}}, Form::Plain},
      {"OnDateSelected", {{"", OnDateSelected}}, Form::Plain},
      {"OnPhotoSelected", {{"", OnPhotoSelected}}, Form::Plain},
      {"OnVerifyingUpdate", {{"", [](const SdkReport&) { Purchases::OnVerifyingUpdate(); }}}, Form::Plain},
      {"OnQuorrinCallback",
       {{"QuorrinInit", sdk::Ready}, {"QuorrinPay", OnQuorrinPay}, {"QuorrinPayQuestion", AskWhetherPaid}}},
      {"OnVantorGameSdkCallback",
       {{"InitSDK", sdk::Ready, 2}, {"Login", OnVantorLogin, 1}, {"Pay", vantor::OnPay}}},
      {"VantorIosSendToServerSign", {{"", vantor::SignForIos}}, Form::Plain},
      {"VantorIosPayOver", {{"", vantor::PaidOnIos}}, Form::Plain}};
  return kCommon;
}

}  // namespace game
