/*
 * Plays the phone's side of sign-in, payment and sign-out for each edition of the game, and checks
 * what the game asks of the SDK and of the login centre. One row of kEditionCases is one edition:
 * its texts are either fed to the game through Say, as if the SDK had called back, or compared
 * with what the scripted phone and network have recorded. The single test takes the steps in the
 * order of play and skips those for which a row has no text.
 */
#include "enums/game_flow.h"
#include "scripted_phone.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// The rows name their fields, and C++ wants such names in the order of declaration, so moving a
// member here breaks rows. An empty text means that its check is left out: the first row has no
// login messages, and the first two have no logout. Success is not spelled alike: some SDKs report
// it with code 1 and others with code 0, while two keep code at 5 and tell it by status, which is
// 1 in one and 0 in the other. A new row has to follow its own SDK, not its neighbour.
struct EditionCase {
  int32_t code;
  // Looked for among the calls recorded by the time LoginIn returns. Where it is empty, the calls
  // are not looked at, which does not mean that there are none.
  std::string_view login_call = "";  // what the SDK is asked when the player signs in
  // The method that the SDK calls, and its messages: signed in, failed, too little said.
  std::string_view method = "", login = "", failure = "", broken = "";
  std::string_view address = "";  // at the login centre, where the game then signs in
  // Each one given holds the order number 9000000077, alone or inside a longer field, so it can be
  // checked that the payment belongs to the order that was granted.
  std::string_view pay_call = "";
  // Named apart from `method`, since an SDK may report payments through another callback: one row
  // signs in through OnPQRTLoginResult and is paid through OnSendBuyProductSendResult.
  std::string_view pay_method = "", paid = "";
  // Here the SDK tells the game of the logout, not the other way round; the test makes no call of
  // its own to sign out.
  std::string_view logout_method = "", logout = "";
};

// GoogleTest finds this by its name and the type's namespace, and shows the code where a failure
// names its parameter. Without it the struct would be printed as raw bytes.
void PrintTo(const EditionCase& edition, std::ostream* out) { *out << edition.code; }

// The user u1 with the token "s3cr3t=", in the channel ch and the app app. The signatures are those of the
// key "KEY".
const EditionCase kEditionCases[] = {
    {.code = PlatformManager::PLATFORM_APPSTORE,
     .pay_call = "SDKBuyProduct 9000000077,6,gems",
     .pay_method = "OnSendBuyProductSendResult",
     .paid = "gems#s3cr3t"},
    {.code = PlatformManager::PLATFORM_VANTOR,
     .method = "OnVantorGameSdkCallback",
     .login = R"({"callbackType": "Login", "code": 1, "data": ""})",
     .failure = R"({"callbackType": "Login", "code": 0, "data": ""})",
     .broken = R"({"callbackType": "Login", s3cr3t)",
     .address = "loginAndroidRealMi.py?"
                "sdkUin=u1&sdkToken=s3cr3t%3D&gameCode=6&safeMd5=224BAF337FA18ABF&serverShowEnum=2",
     .pay_call = "pay 1222,6,1000,9000000077,Six gems,gems,1,Wick,appName,http://c/chargeAndroidVanTor.py",
     .pay_method = "OnVantorGameSdkCallback",
     .paid = R"({"callbackType": "Pay", "code": 0, "data": "00"})"},
    {.code = PlatformManager::PLATFORM_GOOGLEPLAY,
     .method = "OnGoogleCallback",
     .login = R"({"callbackType": "GoogleLogin", "code": 0, "data": "s3cr3t=|cid"})",
     .failure = R"({"callbackType": "GoogleLogin", "code": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "GoogleLogin", "code": 0, "data": "s3cr3t="})",
     .address = "loginAndroidgoogle.py?"
                "sdkToken=s3cr3t%3D&gameCode=6&safeMd5=34E86C956CCF10EF&serverShowEnum=2&clientId=cid",
     .pay_call = "GooglePay 9000000077,gems,6",
     .pay_method = "OnGoogleCallback",
     .paid =
         R"({"callbackType": "GooglePay", "code": 0, "data": "9000000077|sig|6|G1|pkg|gems|1|0||s3cr3t"})",
     .logout_method = "OnGoogleCallback",
     .logout = R"({"callbackType": "GoogleLogout", "code": 0, "data": ""})"},
    {.code = PlatformManager::PLATFORM_QUICKSDK,
     .login_call = "login",
     .method = "OnQuickSDKCallback",
     .login = R"({"callbackType": "Login", "code": 1, "data": "ch|u1|s3cr3t="})",
     .failure = R"({"callbackType": "Login", "code": 0, "data": "ch|u1|s3cr3t="})",
     .broken = R"({"callbackType": "Login", "code": 1, "data": "ch|s3cr3t="})",
     .address = "loginQuickSdk.py?"
                "sdkUin=u1&sdkToken=s3cr3t%3D&channelType=ch&gameCode=6&safeMd5=CD1CC9F02012423F&sdkAppId="
                "app&serverShowEnum=2",
     .pay_call = "pay 9000000077,元宝,600,6,gems",
     .pay_method = "OnQuickSDKCallback",
     .paid = R"({"callbackType": "Pay", "code": 1, "data": {}})",
     .logout_method = "OnQuickSDKCallback",
     .logout = R"({"callbackType": "Logout", "code": 1, "data": ""})"},
    {.code = PlatformManager::PLATFORM_QUICKSDK_IOS,
     .method = "OnQuickLoginResult",
     .login = "0#ch|u1|s3cr3t=",
     .failure = "1#s3cr3t=",
     .broken = "0#ch|s3cr3t=",
     .address = "loginIosQuickSdk.py?"
                "sdkUin=u1&sdkToken=s3cr3t%3D&channelType=ch&gameCode=6&safeMd5=F67E4FC6A3539187&sdkAppId="
                "04996716&serverShowEnum=2",
     .pay_method = "OnQuickPayResult",
     .paid = "0#ok",
     .logout_method = "OnQuickLogoutResult",
     .logout = "0#"},
    {.code = PlatformManager::PLATFORM_YIJIE,
     .login_call = "login",
     .method = "OnYiJieSDKCallback",
     .login = R"({"callbackType": "Login", "code": 1, "data": "ch|u1|s3cr3t="})",
     .failure = R"({"callbackType": "Login", "code": 0, "data": "ch|u1|s3cr3t="})",
     .broken = R"({"callbackType": "Login", "code": 1, "data": "ch|s3cr3t="})",
     .address = "loginYiJieSdk.py?"
                "sdkUin=u1&sdkToken=s3cr3t%3D&channelType=ch&gameCode=6&safeMd5=CD1CC9F02012423F&sdkAppId="
                "app&serverShowEnum=2",
     .pay_call = "pay 元宝,1,600,9000000077,",
     .pay_method = "OnYiJieSDKCallback",
     .paid = R"({"callbackType": "Pay", "code": 1, "data": {}})",
     .logout_method = "OnYiJieSDKCallback",
     .logout = R"({"callbackType": "Logout", "code": 1, "data": ""})"},
    {.code = PlatformManager::PLATFORM_FENDREL,
     .method = "OnFendrelCallback",
     .login = R"({"callbackType": "UserLogin", "code": 0, "data": "u1|s3cr3t=|ch|0"})",
     .failure = R"({"callbackType": "UserLogin", "code": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "UserLogin", "code": 0, "data": "u1|s3cr3t=|ch"})",
     .address =
         "loginFendrelSdk.py?"
         "sdkUin=u1&sdkToken=s3cr3t%3D&channelType=ch&gameCode=6&safeMd5=9213D99D497EE594&serverShowEnum=2",
     .pay_method = "OnFendrelCallback",
     .paid = R"({"callbackType": "FendrelPay", "code": 0, "data": ""})",
     .logout_method = "OnFendrelCallback",
     .logout = R"({"callbackType": "SwitchUser", "code": 1, "data": ""})"},
    {.code = PlatformManager::PLATFORM_PQRT_IOS,
     .method = "OnPQRTLoginResult",
     .login = "0#ch|u1|s3cr3t=",
     .failure = "1#s3cr3t=",
     .broken = "s3cr3t=",
     .address = "loginPqrtIosSdk.py?"
                "sdkUin=u1&sdkToken=s3cr3t%3D&channelType=ch&gameCode=6&safeMd5=E9D965FD071893EF&sdkAppId="
                "8368119544&serverShowEnum=2",
     .pay_call = "SDKBuyProduct 9000000077,6,gems",
     .pay_method = "OnSendBuyProductSendResult",
     .paid = "gems#s3cr3t",
     .logout_method = "OnPQRTLogoutResult",
     .logout = "0#"},
    {.code = PlatformManager::PLATFORM_TESSARY,
     .method = "OnTessaryCallback",
     .login = R"({"callbackType": "TessaryLogin", "code": 0, "data": "u1|s3cr3t=|app"})",
     .failure = R"({"callbackType": "TessaryLogin", "code": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "TessaryLogin", "code": 0, "data": "u1|s3cr3t="})",
     .address =
         ""
         "loginXR.py?sdkUin=u1&sdkToken=s3cr3t%3D&gameCode=6&safeMd5=224BAF337FA18ABF&serverShowEnum=2",
     .pay_method = "OnTessaryCallback",
     .paid = R"({"callbackType": "TessaryPay", "code": 0, "data": ""})",
     .logout_method = "OnTessaryCallback",
     .logout = R"({"callbackType": "TessaryLogout", "code": 0, "data": ""})"},
    {.code = PlatformManager::PLATFORM_MOB,
     .method = "OnMobCallback",
     .login = R"({"callbackType": "MobLogin", "code": 0, "data": "u1|s3cr3t=|app"})",
     .failure = R"({"callbackType": "MobLogin", "code": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "MobLogin", "code": 0, "data": "u1|s3cr3t="})",
     .address =
         ""
         "loginMob.py?sdkToken=s3cr3t%3D&sdkAppId=app&gameCode=6&safeMd5=CEE25834E54A40B3&serverShowEnum=2",
     .pay_method = "OnMobCallback",
     .paid = R"({"callbackType": "MobPay", "code": 0, "data": ""})",
     .logout_method = "OnMobCallback",
     .logout = R"({"callbackType": "MobLogout", "code": 0, "data": ""})"},
    {.code = PlatformManager::PLATFORM_NURVO,
     .login_call = "Login",
     .method = "OnNurvoCallback",
     .login = R"({"callbackType": "NurvoLogin", "code": 0, "data": "s3cr3t="})",
     .failure = R"({"callbackType": "NurvoLogin", "code": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "NurvoLogin", "code": "s3cr3t=", "data": "s3cr3t="})",
     .address = "loginNurvo.py?"
                "sdkUin=&sdkToken=&gameCode=6&sdkAppId=&safeMd5=E205AF82067ED8D0&serverShowEnum=2&data=",
     .pay_call = "Pay gems,Six gems,,100,DMNURVO_9000000077,1,Wick,12,7,Moth Market,1,,600",
     .pay_method = "OnNurvoCallback",
     .paid = R"({"callbackType": "NurvoPay", "code": 0, "data": ""})",
     .logout_method = "OnNurvoCallback",
     .logout = R"({"callbackType": "NurvoLogout", "code": 0, "data": ""})"},
    {.code = PlatformManager::PLATFORM_NURVOIOS,
     .method = "OnNurvoIOSCallback",
     .login = R"({"callbackType": "NurvoIOSLogin", "code": 0, "data": "u1|s3cr3t="})",
     .failure = R"({"callbackType": "NurvoIOSLogin", "code": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "NurvoIOSLogin", "code": 0, "data": "s3cr3t="})",
     .address = "loginNurvoIOS.py?"
                "sdkUin=u1&sdkToken=s3cr3t%3D&gameCode=6&sdkAppId=798324584175401858&safeMd5="
                "BE1F43EB7CB357ED&serverShowEnum=2",
     .pay_method = "OnNurvoIOSCallback",
     .paid = R"({"callbackType": "NurvoIOSPay", "code": 0, "data": ""})",
     .logout_method = "OnNurvoIOSCallback",
     .logout = R"({"callbackType": "NurvoIOSLogout", "code": 0, "data": ""})"},
    {.code = PlatformManager::PLATFORM_NEWNURVOIOS,
     .method = "OnNewNurvoIOSCallback",
     .login = R"({"callbackType": "NewNurvoIOSLogin", "code": 0, "data": "u1|s3cr3t="})",
     .failure = R"({"callbackType": "NewNurvoIOSLogin", "code": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "NewNurvoIOSLogin", "code": 0, "data": "s3cr3t="})",
     .address = "loginNurvoIOS.py?"
                "sdkUin=u1&sdkToken=s3cr3t%3D&gameCode=6&sdkAppId=234778386083081782&safeMd5="
                "BE285D93B31D86F4&serverShowEnum=2",
     .pay_method = "OnNewNurvoIOSCallback",
     .paid = R"({"callbackType": "NewNurvoIOSPay", "code": 0, "data": ""})",
     .logout_method = "OnNewNurvoIOSCallback",
     .logout = R"({"callbackType": "NewNurvoIOSLogout", "code": 0, "data": ""})"},
    {.code = PlatformManager::PLATFORM_TALVIK,
     .login_call = "Brenlow_Login",
     .method = "OnTalvikGameSdkCallback",
     .login = R"({"callbackType": "Login", "code": 5, "status": 1, "data": "s3cr3t=|u1|Wick"})",
     .failure = R"({"callbackType": "Login", "code": 5, "status": 0, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "Login", "code": 5, "status": 1, "data": "s3cr3t=|u1"})",
     .address = "loginEaTV.py?"
                "app_id=5227518727078558&sdkUin=u1&sdkToken=s3cr3t%3D&serviceId=svc&gameCode=6&safeMd5="
                "F10AB7E8ADDF2BFB&serverShowEnum=2",
     .pay_call = "Brenlow_Pay gems,600,2,Six gems,1,600 "
                 "pieces,http://c/chargeEaTV.py,9000000077|5227518727078558,12,3",
     .pay_method = "OnTalvikGameSdkCallback",
     .paid = R"({"callbackType": "Pay", "code": 5, "status": 1, "data": {"pbid": "p", "ssid": "s"}})",
     .logout_method = "OnTalvikGameSdkCallback",
     .logout = R"({"callbackType": "Logout", "code": 5, "status": 1, "data": ""})"},
    {.code = PlatformManager::PLATFORM_ARDESK,
     .method = "OnArdeskAndroidCallback",
     .login = R"({"callbackType": "ArdeskLogin", "code": 5, "status": 0, "data": "u1|s3cr3t=|app"})",
     .failure = R"({"callbackType": "ArdeskLogin", "code": 5, "status": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "ArdeskLogin", "code": 5, "status": 0, "data": "u1|s3cr3t="})",
     .address =
         "loginArdesk.py?"
         "sdkUin=u1&sdkToken=s3cr3t%3D&sdkAppId=app&gameCode=6&safeMd5=925BDA9A3D7749D7&serverShowEnum=2",
     .pay_method = "OnArdeskCallback",
     .paid = R"({"callbackType": "ArdeskPay", "code": 0, "data": ""})",
     .logout_method = "OnArdeskCallback",
     .logout = R"({"callbackType": "ArdeskLogout", "code": 0, "data": ""})"},
    {.code = PlatformManager::PLATFORM_BRENLOW,
     .method = "OnBrenlowGameCallback",
     .login = R"({"callbackType": "BrenlowLogin", "code": 0, "data": "u1|s3cr3t="})",
     .failure = R"({"callbackType": "BrenlowLogin", "code": 1, "data": "s3cr3t="})",
     .broken = R"({"callbackType": "BrenlowLogin", "code": 0, "data": "s3cr3t="})",
     .address = "loginAndroidTvNew.py?"
                "sdkUin=u1&sdkToken=s3cr3t%3D&serviceId=&gameCode=6&sdkAppId=&safeMd5=224BAF337FA18ABF&"
                "serverShowEnum=2",
     .pay_method = "OnBrenlowGameCallback",
     .paid = R"({"callbackType": "BrenlowCongzi", "code": 0, "data": ""})",
     .logout_method = "OnBrenlowGameCallback",
     .logout = R"({"callbackType": "BrenlowLogout", "code": 0, "data": ""})"},
};

// WithParamInterface adds the parameter alone. TestWithParam would bring in testing::Test a second
// time, beside the one that the fixture PhoneTest already has.
struct EditionsTest : PhoneTest, testing::WithParamInterface<EditionCase> {};

// The checks are EXPECT and not ASSERT, so a step that fails is reported and the later ones still
// run. A first failure can therefore draw others after it, and is the one to read first.
TEST_P(EditionsTest, LogsInPaysAndLogsOut) {
  const EditionCase& edition = GetParam();
  // What the phone answers when the game asks it, set before Begin so that the answers are there
  // from the start. Some rows need them: the second one's login message has empty data, yet its
  // address holds u1 and the token. The app id is given in braces and appears in addresses as
  // plain app, and svc comes back as a serviceId.
  phone.results = {
      {"getSDKAppID", "{app}"}, {"getServiceId", "svc"}, {"getUID", "u1"}, {"getSessionID", "s3cr3t="}};
  Begin(edition.code);

  GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
  PlatformManager::LoginIn();
  if (!edition.login_call.empty()) {
    // Contains, because the phone may have been asked other things as well, such as the values
    // above.
    EXPECT_THAT(phone.Take(), Contains(edition.login_call));
  }
  if (!edition.login.empty()) {
    // Set by hand before each message, so that finding it false afterwards shows that the message
    // itself lifted the block. If it were left as it was, the check could pass without anything
    // having happened.
    blocked = true;
    Say(std::string(edition.method), std::string(edition.failure));
    EXPECT_FALSE(blocked);
    blocked = true;
    // Throws away what the failure has brought up, so that the notice expected below must come
    // from the broken message.
    messages.Take();
    Say(std::string(edition.method), std::string(edition.broken));
    EXPECT_FALSE(blocked);
    EXPECT_THAT(messages.Take(), Contains("notice no login"));
    // Asked is not called between the two bad messages, so this covers both: neither a failure nor
    // a message that lacks a part may lead to a request at the login centre. It has to come before
    // the good message, which does cause one.
    EXPECT_THAT(Asked(), IsEmpty());
    Say(std::string(edition.method), std::string(edition.login));
    // ElementsAre with one element demands exactly one request, so a login that is sent twice
    // fails, too.
    EXPECT_THAT(Asked(), ElementsAre(Join("http://c/", edition.address)));
  }

  // From here on the player is in the game. The state is set directly, so the purchase does not
  // depend on an answer to the login, which this test never gives.
  GameStateManager::Instance().SetCurState(GameState::GS_CITY);
  // Empties the record, so that the payment call looked for below cannot be one left from signing
  // in.
  phone.Take();
  Purchases::SDKRecharge(gems);
  EXPECT_TRUE(blocked);
  // The purchase blocks the screen until the order is granted, hence the checks on both sides of
  // this line. The number is too large for 32 bits, which end at 4294967295; cut down to them,
  // 9000000077 would become 410065485, and the comparisons below would fail.
  GrantOrder(9000000077);
  EXPECT_FALSE(blocked);
  if (!edition.pay_call.empty()) {
    EXPECT_THAT(phone.Take(), Contains(edition.pay_call));
  }
  // Drops the requests made so far, since has_receipt below takes any request in the list as the
  // sending of a receipt.
  http.Clear();
  if (!edition.paid.empty()) {
    // The granted order has just lifted the block, so it is set again to see that the payment
    // message lifts it, too.
    blocked = true;
    Say(std::string(edition.pay_method), std::string(edition.paid));
    const bool has_receipt = !http.requests.empty();  // which a store gives, and the login server checks
    if (has_receipt) {
      // The reply for Google Play differs from that for the other stores. It has to be given
      // before the checks below, which expect the payment to be finished, with or without a
      // receipt.
      Reply(edition.code == PlatformManager::PLATFORM_GOOGLEPLAY ? kGoogleReceiptTaken : kReceiptTaken);
    }
    EXPECT_FALSE(blocked);
    // Both ways end alike: the game asks after exactly one order, the one granted above.
    EXPECT_THAT(Polled(), ElementsAre(9000000077));
  }

  if (!edition.logout.empty()) {
    Say(std::string(edition.logout_method), std::string(edition.logout));
    // Exactly one, so a logout that is handled twice fails as well as one that is ignored.
    EXPECT_EQ(returns, 1);
  }
}

// The code becomes part of the test's name, so a single edition can be picked with a filter such
// as *Code followed by its number. GoogleTest wants these names to be unique and made of letters,
// digits and underscores, so two rows may not share a code, and a negative one would not do.
INSTANTIATE_TEST_SUITE_P(All, EditionsTest, testing::ValuesIn(kEditionCases),
                         [](const auto& edition) { return Join("Code", edition.param.code); });

}  // namespace
}  // namespace game
