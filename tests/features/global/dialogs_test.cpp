/*
 * Checks the dialogs that any screen can raise: notices, questions, choices, download progress,
 * the reconnect panel, the input blocker, and the prompts for quitting and updating. A fixture
 * sets up the program with its texts and top window, finds widgets by name and taps them at their
 * place on the screen. Callbacks made by Note write a word to a shared list, so a test can compare
 * which ones ran and in what order. Time passes only when a test runs frames or sets the server
 * clock.
 */
#include "features/global/public/dialogs.h"

#include <gmock/gmock.h>

#include "app/wiring.h"
#include "core/lifetime.h"
#include "engine/ui/dump.h"
#include "features/global/public/daily_prompt.h"
#include "features/global/public/update_prompts.h"
#include "framework/prefs/player_prefer_entries.h"
#include "net/net_service.h"
#include "panels/UILogPanel.h"
#include "panels/UILuckyValueHintPanel.h"
#include "protocol/pantheon.h"
#include "shell/ask.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/lost_server.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "support/fake_http.h"
#include "support/panels.h"
#include "support/program.h"

namespace game::global {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

// The shipped layouts and texts, with a server that never answers.
struct GlobalDialogs : testing::Test, Panels {
  GlobalDialogs() {
    program.device.AssumeNetwork();
    Localization::SetLanguage("English");
    program.content.Keep<Template>({"TopWindow"})[0]
        ->Instantiate(&root.node())
        .SetLayerOfTree(root.node().Layer());
    Settle();
  }
  // Texts and login state outlive a single test, so they are cleared here while the members are
  // still alive.
  ~GlobalDialogs() override {
    Localization::Clear();
    ResetPerLogin();
  }

  void Settle() { Frames(10); }
  // Splits the time into four equal frames, so Pass(60) makes frames of 15 seconds. Code under
  // test sees few, long steps.
  void Pass(double seconds) { Frames(4, seconds / 4); }
  void Tap(std::string_view name) {
    Settle();
    const auto rect = UISystem::RectOnScreen(*root.node().FindInTree(name)->GetComponent<UIWidget>());
    // Interface::Tap counts from the middle of the screen, hence half its size is taken off. A
    // widget that is missing or not on the screen has no rectangle, so a test must name one that
    // is shown.
    Interface::Tap(rect->Centre() - MainScreen().Size() / 2);
    Settle();
  }
  static std::vector<std::string> Texts() {
    std::vector<std::string> texts;
    for (const VisibleWidget& widget : VisibleWidgets()) {
      if (widget.type == "UILabel") texts.push_back(widget.text);
    }
    return texts;
  }
  Callback<> Note(std::string word) {
    // The callback keeps a pointer to the fixture, so it must not run after the test has ended.
    return [this, word] { heard.push_back(word); };
  }

  Program program;
  FakeHttp http{world};
  Wiring wiring{[this] { return world.Clock().real_time; }};
  std::vector<std::string> heard;
};

TEST_F(GlobalDialogs, ANoticeWhoseLoginHasEndedOnlyCloses) {
  MUtils::ShowNotice({.text = "Sell?", .ok = Note("sold"), .cancel = Note("kept")});
  Settle();
  // Ends the login while the notice is open. OK must then close it without running either
  // callback, as both belong to the login that is gone.
  ResetPerLogin();
  Tap("OKBtn");
  EXPECT_THAT(Texts(), Not(Contains("Sell?")));
  EXPECT_THAT(heard, testing::IsEmpty());
}

TEST_F(GlobalDialogs, AQuestionGoesWithTheScreenThatAsked) {
  struct Screen : Object {
    KXTask<> Wait(KXTask<bool> asking) {
      // The screen is destroyed while it waits here. Reaching the next line would mean that a dead
      // screen had been resumed, so it counts as a failure whatever the answer.
      const bool agreed = co_await asking;
      ADD_FAILURE() << "answered: " << agreed;
    }
  };
  const std::pair<const char*, KXTask<bool> (*)()> questions[] = {
      {"Sell?", [] { return Ask("Sell?"); }},
      {"Fight?", [] { return AskDaily(EMPTYPROMPTTYPE::worldbossBuyFightTimes, "Fight?"); }}};
  for (const auto& [text, ask] : questions) {
    auto screen = std::make_unique<Screen>();
    screen->Wait(ask());
    Settle();
    ASSERT_THAT(Texts(), Contains(text));
    // Queued behind the question. It has to appear once the question is withdrawn, which shows
    // that only the screen's own question goes and the queue moves on.
    MUtils::ShowNoticeWithoutCancel("The sale is over.");
    screen = nullptr;
    Settle();
    EXPECT_THAT(Texts(), Not(Contains(text)));
    EXPECT_THAT(Texts(), Contains("The sale is over."));
    Tap("OKBtn");
  }
}

TEST_F(GlobalDialogs, ADailyQuestionIsSilencedOnTheDeviceOrForTheRole) {
  constexpr int64_t kRole = 7, kOther = 8;
  const auto asks = [this](EMPTYPROMPTTYPE type, int64_t role) {
    // The role has to be set before the question, since a silenced question is looked up for the
    // current role.
    PreferRole::Current().Set(1, role);
    AskDaily(type, "Go?");
    Settle();
    const bool is_asked = !Texts().empty();
    if (is_asked) {
      Tap("checkBox");
      Tap("sureBtn");
    }
    return is_asked;
  };
  for (const auto& [type, of_role] :
       {std::pair(EMPTYPROMPTTYPE::worldbossBuyFightTimes, false), {EMPTYPROMPTTYPE::CompanionVisit, true}}) {
    EXPECT_TRUE(asks(type, kRole));
    EXPECT_FALSE(asks(type, kRole));
    // The first type is silenced for the device, so the other role is not asked either. The second
    // is silenced per role, so the other role is still asked once.
    EXPECT_EQ(asks(type, kOther), of_role);
  }
}

TEST_F(GlobalDialogs, NoticesWaitForEachOtherFatalFirstAndKeepTheirOwnButtons) {
  MUtils::ShowNotice(
      {.text = "Buy?", .ok = Note("bought"), .remindType = "City/Shop", .remind = [&](bool ticked) {
         heard.push_back(ticked ? "never" : "again");
       }});
  MUtils::ShowNotice({.text = "Sell?", .ok = Note("sold"), .cancel = Note("kept")});
  Settle();
  Tap("tipBtn");
  // Arrives while "Buy?" is open and takes its place. "Buy?" comes back afterwards with its own
  // buttons and callbacks.
  MUtils::ShowNotice(
      {.text = "Lost", .ok = Note("left"), .buttons = ENoticPanelType::SingleBtn, .fatal = true});
  // Three equal notices become one: a single tap on OK has to leave no panel open at the end.
  for (int times = 0; times < 3; ++times) MUtils::ShowNoticeWithoutCancel("Failed");
  Settle();
  EXPECT_THAT(Texts(), Not(Contains("Cancel")));
  for (const auto& [text, button] :
       {std::pair("Lost", "OKBtn"), {"Buy?", "OKBtn"}, {"Sell?", "CancelBtn"}, {"Failed", "OKBtn"}}) {
    EXPECT_THAT(Texts(), Contains(text));
    Tap(button);
  }
  // The remind callback runs before ok, hence "again" ahead of "bought". It reports no tick,
  // although tipBtn was tapped before the interruption.
  EXPECT_THAT(heard, ElementsAre("left", "again", "bought", "kept"));
  EXPECT_FALSE(context.global.IsPanelOpen(panels::UILogPanel));
}

TEST_F(GlobalDialogs, AChoiceIsLeftWithoutChoosing) {
  for (const char* way : {"closeButton", "CancelBtn"}) {
    OfferChoice({.text = "Ready?", .ok = Note("sign up"), .cancel = Note("line-up")});
    Settle();
    Tap(way);
    EXPECT_FALSE(context.global.IsPanelOpen(panels::UILogPanel));
  }
  // The close button runs no callback at all, while CancelBtn runs cancel. Two rounds therefore
  // leave a single word.
  EXPECT_THAT(heard, ElementsAre("line-up"));
}

TEST_F(GlobalDialogs, ADownloadOfGigabytesShowsItsShare) {
  // The total does not fit into a signed 32-bit integer, so the share has to be worked out in a
  // wider type: 500 million of 4000 million is 12.50%.
  MUtils::ShowDownload(500'000'000, 4'000'000'000, "{0}%", "Fetching");
  Settle();
  EXPECT_THAT(Texts(), testing::IsSupersetOf({"Fetching", "12.50%"}));
}

TEST_F(GlobalDialogs, FourTriesInARowThatFailReturnToTheLoginAndNoBlockerIsInTheWay) {
  struct Scenes : ScenePort {
    void ReturnTOLogin(Leaving) override { ++returns; }
    int returns = 0;
  } scenes;
  // Touches are blocked twice, by this token and by the blocker panel. The reconnect button must
  // still take its taps.
  const BlockToken waiting = BlockTouches();
  ForceInputCtrl::ShowForceInputPanel();
  NetService::Current().SetUrl("http://server/hr?uid=1");
  PantheonCGMessage::CG_Show_Part_Info();
  const auto fail = [&](int tries) {
    while (tries-- > 0) {
      // Waits up to 60 seconds for a try to fail and the panel to open. The check after it shows
      // that no earlier failure has returned to the login.
      for (int second = 0; second < 60 && !ReconnectPanelIsOpen(); ++second) Pass(1);
      EXPECT_EQ(scenes.returns, 0);
      Tap("reconnect");
    }
  };
  fail(3);
  // Starts the count again. Without it the first failure of the next round would be the fourth in
  // a row and return too early.
  NoteConnection();  // the connection was back
  fail(4);
  // Gives the last try time to fail as well, which brings the one expected return.
  Pass(60);
  EXPECT_EQ(scenes.returns, 1);
}

TEST_F(GlobalDialogs, AServerThatHasForgottenTheLoginIsNotAskedAgain) {
  struct Scenes : ScenePort {
    void ReturnTOLogin(Leaving) override { ++returns; }
    int returns = 0;
  } scenes;
  struct : ServerWatch {
    // Makes the reconnect button offer to sign in. One tap then returns to the login at once
    // instead of using up further tries.
    bool KnowsLogin() override { return false; }
  } watch;
  OpenReconnectPanel("It had stopped");
  Settle();
  EXPECT_THAT(Texts(), testing::IsSupersetOf({"It had stopped", "Sign in"}));
  Tap("reconnect");
  Pass(1);
  EXPECT_EQ(scenes.returns, 1);
}

TEST_F(GlobalDialogs, TheBlockerSpansAGapBetweenRequestsAndOnlyTheNewestSwitchOnOwnsItsTime) {
  ForceInputCtrl::ShowForceInputPanel("", 3);
  ForceInputCtrl::ShowForceInputPanel("Paying", 0.5f);
  // Longer than both times given above, and the blocker still shows the text of the later call.
  Pass(5);
  EXPECT_THAT(Texts(), Contains("Paying"));
  ForceInputCtrl::HideForceInputPanel();
  // A single hide ends both shows, but not at once: the blocker is still active after 2 frames and
  // gone after 8. A request that follows closely finds it still up.
  Frames(2);
  EXPECT_TRUE(ForceInputCtrl::IsActive());
  Frames(6);
  EXPECT_FALSE(ForceInputCtrl::IsActive());
}

TEST_F(GlobalDialogs, QuittingUnlocksAfterThreeSecondsAndShowsTheLuckAtStake) {
  struct Luck : LuckPort {
    // 90030000 ms are 25 hours and 30 seconds, shown as 1d 01:00 and some seconds. The spare 30
    // seconds keep the minute from changing while frames run.
    std::optional<Deadline> PetWishEnd() override { return Deadline::In(90'030'000); }
  } luck;
  context.global.OpenPanel(panels::UILuckyValueHintPanel, {true});
  Settle();
  EXPECT_THAT(Texts(), Contains(HasSubstr("1d 01:00")));
  EXPECT_THAT(Texts(), Not(Contains(HasSubstr("Treasure"))));
  EXPECT_THAT(Texts(), Contains("Quit (3)"));
  Frames(100);
  EXPECT_THAT(Texts(), Contains("Quit"));
}

TEST_F(GlobalDialogs, AWarningThatWasLeftOpenOffersNothingThatHasEnded) {
  struct Luck : LuckPort {
    std::optional<Deadline> PetWishEnd() override { return end.Passed() ? std::nullopt : std::optional(end); }
    Deadline end = Deadline::In(60'000);
  } luck;
  context.global.OpenPanel(panels::UILuckyValueHintPanel, {});
  Settle();
  EXPECT_THAT(Texts(), Contains("LuckyValue_Go"));
  // One second past the end of the 60 that the luck had left. The port now returns nothing, and
  // the open panel has to notice this by itself.
  SetServerNow(ServerNow() + 61'000);
  Settle();
  EXPECT_THAT(Texts(), Not(Contains("LuckyValue_Go")));
  EXPECT_THAT(Texts(), Contains(TextOf("LuckyValue_None")));
}

TEST_F(GlobalDialogs, TheForcedUpdateBeginsWithOkAndEndsTheGameOtherwise) {
  for (const char* button : {"OKBtn", "CancelBtn"}) {
    OpenForcedUpdatePrompt("12 MB?", Note("download"), Note("quit"));
    Tap(button);
  }
  // Each button closes the prompt and runs only its own callback, so the second round starts from
  // a fresh prompt.
  EXPECT_THAT(heard, ElementsAre("download", "quit"));
}

}  // namespace
}  // namespace game::global
