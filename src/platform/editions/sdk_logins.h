/*
 * Holds the bridges to the SDKs' Java classes and one SdkLogin row for each way of logging in.
 * Take fills the names in `values`, `fixed` and `asked`; Address then looks the same names up for
 * the query and the signature. A name that matches none of them becomes an empty text without any
 * error, so spelling has to agree within a row. The order in `signature` matters too, as the
 * values are joined without separators. Reactions and SdkAccount point to these rows instead of
 * copying them.
 */
#pragma once

#include "platform/editions/sdk_login.h"

// The SDKs' classes, and how each puts its login to the login centre. SdkLogin tells what the texts mean; the
// 6 in all of them is the game's code.
namespace game {

inline constexpr CSharpCallJavaBridge kGoogle("com.korvane.lurch.GooglePlayGameSdk");
inline constexpr CSharpCallJavaBridge kQuick("com.korvane.wodra.qk.QuickSDKGameSdk");
inline constexpr CSharpCallJavaBridge kYiJie("com.korvane.wodra.yijie.YiJieGameSdk");
inline constexpr CSharpCallJavaBridge kVantor("com.korvane.wodraz.official.VantorGameSdk");
inline constexpr CSharpCallJavaBridge kNurvo("com.korvane.nurvo.NurvoSDK");
inline constexpr CSharpCallJavaBridge kTalvik("com.korvane.ostra.TalvikGameSdk");
// Used by the login below and by PayTalvik, which appends it to the order, so both name the same
// app.
inline constexpr std::string_view kTalvikApp = "5227518727078558";

// There is no uin: the token alone stands for the player. The client goes into the address but
// isn't signed.
inline const SdkLogin kGoogleLogin = {
    .values = "token|client",
    .address =
        "loginAndroidgoogle.py?sdkToken={token}&gameCode=6&safeMd5={sign}&serverShowEnum=2&clientId={client}",
    .signature = "token 6",
    .remembered = &LoginAccount::isGoogleLogin};
// With no `values`, Take accepts whatever data the report has and fetches both values from the
// SDK's methods at that moment.
inline const SdkLogin kVantorLogin = {
    .address =
        "loginAndroidRealMi.py?sdkUin={uin}&sdkToken={token}&gameCode=6&safeMd5={sign}&serverShowEnum=2",
    .signature = "uin token 6",
    .asked = {{"uin", "getUID"}, {"token", "getSessionID"}},
    .sdk = kVantor};
// The report's order isn't the signed one: "330|42|abc" is signed as 42, abc, 330, then the app
// and 6. The app comes from the SDK during Take.
inline const SdkLogin kQuickLogin = {
    .values = "channel|uin|token",
    .address =
        "loginQuickSdk.py?sdkUin={uin}&sdkToken={token}&channelType={channel}&gameCode=6&safeMd5={sign}"
        "&sdkAppId={app}&serverShowEnum=2",
    .signature = "uin token channel app 6",
    .asked = {{"app", "getSDKAppID"}},
    .sdk = kQuick};
// Signs the same values as kQuickLogin, but has no bridge to ask, so the app is fixed here.
inline const SdkLogin kQuickPhoneLogin = {
    .values = "channel|uin|token",
    .address =
        "loginIosQuickSdk.py?sdkUin={uin}&sdkToken={token}&channelType={channel}&gameCode=6&safeMd5={sign}"
        "&sdkAppId={app}&serverShowEnum=2",
    .signature = "uin token channel app 6",
    .fixed = {{"app", "04996716"}}};
// Matches kQuickLogin except for the script and the bridge.
inline const SdkLogin kYiJieLogin = {
    .values = "channel|uin|token",
    .address =
        "loginYiJieSdk.py?sdkUin={uin}&sdkToken={token}&channelType={channel}&gameCode=6&safeMd5={sign}"
        "&sdkAppId={app}&serverShowEnum=2",
    .signature = "uin token channel app 6",
    .asked = {{"app", "getSDKAppID"}},
    .sdk = kYiJie};
// The guest value is neither sent nor signed, yet it counts: Take refuses a report of only three
// pieces. It can still be read through SdkAccount::Get.
inline const SdkLogin kFendrelLogin = {
    .values = "uin|token|channel|guest",
    .address =
        "loginFendrelSdk.py?sdkUin={uin}&sdkToken={token}&channelType={channel}&gameCode=6&safeMd5={sign}"
        "&serverShowEnum=2",
    .signature = "uin token channel 6"};
// Built like kQuickPhoneLogin, with its own script and app.
inline const SdkLogin kPqrtLogin = {
    .values = "channel|uin|token",
    .address =
        "loginPqrtIosSdk.py?sdkUin={uin}&sdkToken={token}&channelType={channel}&gameCode=6&safeMd5={sign}"
        "&sdkAppId={app}&serverShowEnum=2",
    .signature = "uin token channel app 6",
    .fixed = {{"app", "8368119544"}}};
// The app has to be in the report, though neither the address nor the signature uses it.
inline const SdkLogin kTessaryLogin = {
    .values = "uin|token|app",
    .address = "loginXR.py?sdkUin={uin}&sdkToken={token}&gameCode=6&safeMd5={sign}&serverShowEnum=2",
    .signature = "uin token 6"};
// Here the uin is the value that is required but not sent; token and app are both signed.
inline const SdkLogin kMobLogin = {
    .values = "uin|token|app",
    .address = "loginMob.py?sdkToken={token}&sdkAppId={app}&gameCode=6&safeMd5={sign}&serverShowEnum=2",
    .signature = "token app 6"};
// This login centre knows the player by other means: all values stay empty.
inline const SdkLogin kNurvoLogin = {
    .address =
        "loginNurvo.py?sdkUin={uin}&sdkToken={token}&gameCode=6&sdkAppId={app}&safeMd5={sign}"
        "&serverShowEnum=2&data={data}",
    .signature = "uin token 6 app"};
// The app is signed after the game's code, not before it as in the rows with a channel.
inline const SdkLogin kNurvoPhoneLogin = {
    .values = "uin|token",
    .address =
        "loginNurvoIOS.py?sdkUin={uin}&sdkToken={token}&gameCode=6&sdkAppId={app}&safeMd5={sign}"
        "&serverShowEnum=2",
    .signature = "uin token 6 app",
    .fixed = {{"app", "798324584175401858"}}};
// Differs from the row above only by its app. It must stay below that row, whose texts it reads
// while being initialised; a change there applies here too.
inline const SdkLogin kNewNurvoPhoneLogin = {.values = kNurvoPhoneLogin.values,
                                             .address = kNurvoPhoneLogin.address,
                                             .signature = kNurvoPhoneLogin.signature,
                                             .fixed = {{"app", "234778386083081782"}}};
// The app is sent but not signed, while the service, asked from the SDK, is both. The name is only
// stored.
inline const SdkLogin kTalvikLogin = {.values = "token|uin|name",
                                      .address =
                                          "loginEaTV.py?app_id={app}&sdkUin={uin}&sdkToken={token}&serviceId="
                                          "{service}&gameCode=6&safeMd5={sign}"
                                          "&serverShowEnum=2",
                                      .signature = "uin token service 6",
                                      .fixed = {{"app", kTalvikApp}},
                                      .asked = {{"service", "getServiceId"}},
                                      .sdk = kTalvik};
// The app comes with the report, as its third value, so nothing is fixed or asked here.
inline const SdkLogin kArdeskLogin = {
    .values = "uin|token|app",
    .address =
        "loginArdesk.py?sdkUin={uin}&sdkToken={token}&sdkAppId={app}&gameCode=6&safeMd5={sign}"
        "&serverShowEnum=2",
    .signature = "uin token 6 app"};
// In the signed text the game's code stands between service and app, whereas the address has it in
// another place; the two orders are independent.
inline const SdkLogin kBrenlowLogin = {
    .values = "uin|token",
    .address =
        "loginAndroidTvNew.py?sdkUin={uin}&sdkToken={token}&serviceId={service}&gameCode=6&sdkAppId={app}"
        "&safeMd5={sign}&serverShowEnum=2",
    .signature = "uin token service 6 app"};

}  // namespace game
