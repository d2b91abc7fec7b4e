/*
 * Checks when offers may open by themselves in the city and when their buttons are there. The
 * fixture opens the functions first, because a button needs both its function and its data; a test
 * then sends an answer and counts the panels that opened. These counts come from StandInPanels,
 * which records the openings of the panels added to it. The tests of limited offers also depend on
 * what was seen earlier, within a login and within a day, so the order of their visits matters.
 */
#include "data/activities/limited_offers.h"
#include "data/recruit/recruit_egg.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/city/button_rules.h"
#include "framework/ui_context.h"
#include "panels/BagPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/OperationLimitActivityPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/UIRechargeRebateOperationPanel.h"
#include "panels/UIRecruitEggPanel.h"
#include "protocol/system.h"
#include "shell/game_state.h"
#include "support/game_test.h"
#include "support/stand_in_panels.h"

namespace game::city {
namespace {

class CityOffersTest : public GameTest {
 protected:
  // All functions that offers belong to are open.
  CityOffersTest() {
    using enum EmFunctionID;
    for (const EmFunctionID function :
         {OperationActivity, LvRedPacket, LevelRecommend, LevelPreferential, StageGift, Survey, LimitActivity,
          VadiPowerActivity, SearchTreasureActivity})
      OpenFunction(function);
  }

  void OpenFunction(EmFunctionID function) {
    Answer("GC_Update_OpenFunction",
           Join(R"({"openFunctionList": [{"openFunctionId": )", static_cast<int32_t>(function), "}]}"));
  }

  // The activity's id and its type get the same number, which is enough where a test lists one
  // activity of a type.
  static std::string Listing(ActivityType type) {
    const auto id = static_cast<int32_t>(type);
    return Join(R"({"activityList": [{"operType": 1, "activityId": )", id, R"(, "type": )", id, "}]}");
  }
  static bool IsEnabled(EmFunctionID function) { return IsButtonEnabled(static_cast<int32_t>(function), {}); }
  // How many panels open by themselves when this answer comes.
  size_t PopupsAfter(std::string_view answer, const std::string& fields) {
    Answer(answer, fields);
    Settle();
    const std::vector<std::string> opened = stand_ins.Take();
    if (!opened.empty()) UIPanelManagerLocal::Instance().GetTopPanel()->ClosePanel();
    return opened.size();
  }

  StandInPanels stand_ins;
};

// The server sells one more limited offer, which is new with each edition.
class LimitedOffersTest : public CityOffersTest {
 protected:
  // The order matters: the panel is known before anything can open it, the day's first login is
  // used up, and the offers on sale now are marked as seen. After that only an Edition() can count
  // as new.
  LimitedOffersTest() {
    stand_ins.Add("City/LimitActivityPanel");
    ComeFromLogin();  // not the first one of the day
    LimitedOffers::NoteOffersSeen();
  }

  // The function and the flag for limited offers are sent again after each login, since without
  // them no offer could open.
  void ComeFromLogin() {
    SignInAgain();
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
    OpenFunction(EmFunctionID::LimitActivity);
    Answer("GC_Update_Limit_Package", R"({"isLimitActivity": 1})");
  }
  // Editions share the activity's id and differ in the end time alone: 4000000000001 for the
  // first, 4000000000002 for the second. It is this time that makes an offer new.
  static std::string Edition(int number) {
    constexpr auto kKind = static_cast<int32_t>(ActivityType::NEWBARGAINPRICE_GIFT);
    return Join(R"({"activityList": [{"operType": 1, "activityId": 9000, "activityKind": 1, "type": )", kKind,
                R"(, "endTime": )", 4000000000000 + number, "}]}");
  }
};

TEST_F(LimitedOffersTest, NewOnesOpenOnceALoginAndThreeTimesADay) {
  // The first visit opens edition 1. Edition 2 comes in the same login and has to wait for the
  // next one, where it opens. One more login with edition 2 brings nothing new. Edition 3 is the
  // third opening, so edition 4 stays shut although it is new.
  const struct {
    bool from_login;
    int edition;
    size_t popups;
  } visits[] = {{true, 1, 1}, {false, 2, 0}, {true, 2, 1}, {true, 2, 0}, {true, 3, 1}, {true, 4, 0}};
  for (const auto& [from_login, edition, popups] : visits) {
    if (from_login) {
      ComeFromLogin();
    } else {
      SystemCGMessage::CG_Sys_GetTime();  // as the game does from time to time
      // Covering and uncovering the city makes a visit without a login, which is a chance for a
      // pop-up that must not be used here.
      Open(panels::BagPanel);
      Close(panels::BagPanel);
    }
    EXPECT_EQ(PopupsAfter("GC_Show_Activity", Edition(edition)), popups) << edition;
  }
}

TEST_F(LimitedOffersTest, NewOnesWaitUntilNothingCoversTheCity) {
  Open(panels::BagPanel);
  // Emptied so that only what the coming answer opens is counted.
  stand_ins.Take();
  Answer("GC_Show_Activity", Edition(1));
  Pass(1);
  EXPECT_THAT(stand_ins.Take(), testing::IsEmpty());
  Close(panels::BagPanel);
  // The offer was held back, not dropped: it opens within a second of the bag's closing, without a
  // second answer.
  Pass(1);
  EXPECT_EQ(stand_ins.Take().size(), 1u);
}

TEST_F(CityOffersTest, TheStageGiftOpensInTheCityWhenTheServerAsksUntilItIsFinished) {
  stand_ins.Add("City/OperationSecondsKillPanel");
  GameStateManager::Instance().Start(SceneStart::City);
  // The listing may open something by itself. PopupsAfter() takes that away before the cases are
  // counted.
  PopupsAfter("GC_Show_Activity", Listing(ActivityType::STAGEGIFT));
  // Not to be shown and not taken: no panel, but a button. To be shown: one panel and the button.
  // Taken: neither, even though the server still asks to show it.
  for (const auto& [show, taken, popups] : {std::tuple(0, 0, 0u), {1, 0, 1}, {1, 1, 0}}) {
    const std::string gift =
        Join(R"({"islogin": 1, "activityItemId": 3, "seckillGifList": [{"id": 3}], "isShow": )", show,
             R"(, "isGet": )", taken, "}");
    EXPECT_EQ(PopupsAfter("GC_Show_SeckillGift_Detail", gift), popups);
    EXPECT_EQ(IsEnabled(EmFunctionID::StageGift), taken == 0);
  }
}

TEST_F(CityOffersTest, AnActivitysButtonAppearsWithItsAnswer) {
  // The function that the button opens, and the answer that brings it.
  using enum EmFunctionID;
  const std::tuple<EmFunctionID, const char*, std::string> cases[] = {
      {Survey, "GC_Show_Activity", Listing(ActivityType::SurveyList)},
      {VadiPowerActivity, "GC_Show_Activity", Listing(ActivityType::THORPOWERACTIVITY)},
      {SearchTreasureActivity, "GC_Show_Activity", Listing(ActivityType::SearchTreasure)},
      {LvRedPacket, "GC_FeeLv_Info", R"({"isOpen": 1})"},
      {instanceMaterialExhange, "GC_Exchange_Data", R"({"lastTime": 60})"},
      {LevelRecommend, "GC_Update_Level_Recommend", R"({"lvRecommend": 1})"},
      {LevelPreferential, "GC_Show_Recommend_Preferential", R"({"lvPreferential": 1})"},
      {LimitActivity, "GC_Gift_Chain", R"({"giftChainBeanList": [{}]})"}};
  // These two answers switch off what the player may have from the login. Otherwise the buttons
  // could be enabled before their own answer has come.
  Answer("GC_Gift_Chain", R"({"giftChainBeanList": []})");
  Answer("GC_Show_Recommend_Preferential", R"({"lvRecommend": 0, "lvPreferential": 0})");
  for (const auto& [function, answer, fields] : cases) {
    // Looked at just before the answer, so a case also fails if the answer of an earlier one has
    // already brought its button.
    EXPECT_FALSE(IsEnabled(function)) << answer;
    Answer(answer, fields);
    EXPECT_TRUE(IsEnabled(function)) << answer;
  }
}

class PatronTest : public GameTest {
 protected:
  PatronTest() : GameTest("patron") {}
};

TEST_F(PatronTest, TheCardOfTheEggsComesOnlyToTheCityAndNotAfterTheyWereSeen) {
  for (const bool sees_them : {false, true}) {
    // A day passes for each round, so the second one does not inherit that the card was shown in
    // the first.
    ComeBackAfter(24);
    GameStateManager::Instance().Start(SceneStart::City);
    RecruitEggDataCenter::SetTrigger(RecruitEggDataCenter::TriggerType::LOGIN);
    if (sees_them) {
      // Goes on frame by frame and stops as soon as the city can be used. Settle() could run long
      // enough for the card to open before the player gets to the recruiting panel.
      do Frames(1);
      while (!IsShown("bottomGroup/mail"));
      Open(panels::RecruitPanel);
      EXPECT_FALSE(IsOpen(panels::UIRecruitEggPanel));
      Close(panels::RecruitPanel);
    }
    // The same wait for both rounds: the card opens in it if the eggs were not seen, and must stay
    // away if they were.
    Pass(2);
    Settle();
    EXPECT_EQ(IsOpen(panels::UIRecruitEggPanel), !sees_them);
  }
}

TEST_F(PatronTest, TheOffersButtonStaysWhileAnyIsOnSale) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  const auto is_offered = [] {
    return IsButtonEnabled(static_cast<int32_t>(EmFunctionID::LimitActivity), {});
  };
  constexpr auto kOffers = panels::OperationLimitActivityPanel;
  int bought = 0;
  // The first one last. What is sold out keeps its place until the player comes back.
  for (Open(kOffers); IsOpen(kOffers) && bought < 20; Open(kOffers), ++bought) {
    EXPECT_TRUE(is_offered()) << bought;
    // With two rows or more the second is bought; when just one is left, the tap falls to the
    // first.
    Tap(IsShown("giftList/1/buyGift") ? "giftList/1/buyGift" : "giftList/0/buyGift");
    // A purchase can bring a reward and a rebate panel above the offers. Both are closed first, so
    // that the offers can be closed and opened afresh.
    if (IsOpen(panels::CommonRewardPanel)) Close(panels::CommonRewardPanel);
    if (IsOpen(panels::UIRechargeRebateOperationPanel)) Close(panels::UIRechargeRebateOperationPanel);
    Close(kOffers);
  }
  // The panel refuses to open once nothing is on sale, and that ends the loop: eight purchases,
  // then a ninth opening that fails. The limit of 20 only stops a loop that would not end.
  EXPECT_EQ(bought, 8) << "with the packs of the VIP levels that the others bring";
  EXPECT_FALSE(is_offered());
}

}  // namespace
}  // namespace game::city
