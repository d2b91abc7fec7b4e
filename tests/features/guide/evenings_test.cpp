/*
 * Plays whole evenings in different orders and follows each card and pointing hand as a player
 * would, to see that lessons come when they can be done and do not come twice. A test does deeds,
 * returns to the city, and lets Learn work off what appears there. Learn notes the functions it
 * was told of, and separately those that had been open before. These notes last for the whole
 * test, also across new sign-ins and later days, so the expectations speak about all evenings
 * together.
 */
#include <set>

#include "app/back_key.h"
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "engine/input.h"
#include "engine/ui/dump.h"
#include "features/guide/announcements.h"
#include "features/guide/beginners_guide.h"
#include "framework/ui_context.h"
#include "panels/UIAchieveTaskPanel.h"
#include "support/evening_test.h"
#include "tables/rows/functions.h"

namespace game::guide {
namespace {

enum Deed {
  Fight,
  FightAndLeaveAtTheCard,
  FightAndDress,
  CollectCamp,
  CollectTasks,
  DressByHimself,
  Restart
};

// An evening after the first steps, in the order in which somebody likes to do things.
class LearningTest : public EveningTest {
 protected:
  // The two longer deeds begin with a plain fight and differ in what follows: one signs in again
  // while the card is unanswered, the other dresses before the city has been seen.
  void Do(Deed deed) {
    switch (deed) {
      case Fight:
        Recruit();
        Train();
        // Read at the moment of the fight, so that a later fight takes the stage reached by then.
        return FightToTheResult(RoleDataCenter::War().maxWave);
      case FightAndLeaveAtTheCard:
        Do(Fight);
        EnterCity();
        Frames(kFramesToPoint);
        EXPECT_FALSE(IsShown("LevelUpNotepanel")) << "the result has told of the level";
        EXPECT_TRUE(IsShown("OpenFunctionShinePanel"));
        return SignInAgain();
      case FightAndDress:  // on the map, before the city can tell of the gear
        Do(Fight);
        LeaveFight();
        FinishLoading();
        Frames(kFramesToPoint);
        return Dress();
      case CollectCamp: LetHoursPass(1); return WarCGMessage::CG_Get_On_Hook_Reward(0);
      case CollectTasks: return Collect();
      case DressByHimself: return Dress();
      case Restart: return SignInAgain();
    }
  }
  // Waits for loading to end, so that callers can look for cards at once.
  void EnterCity() {
    Settle();
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
    FinishLoading();
  }

  static constexpr int kFramesToPoint = 60;

  // The second tap comes before the hand points at what the first one opens.
  void TapTwice(std::string_view name) {
    // Found once for both taps, so the second hits the same spot even if the first has changed the
    // screen. A name that cannot be tapped throws here and fails the test.
    const Vec2 point = PointToTap(name).value();
    for (int tap = 0; tap < 2; ++tap) {
      Input::Current().Down(0, point);
      Frames(2);
      Input::Current().Up(0, point);
      Frames(3);
    }
  }

  // Takes rewards, confirms each card, and does what the hand then points at.
  void Learn() {
    // Bounds the loop, so that a lesson which never ends fails the expectation below instead of
    // hanging the test.
    constexpr int kMaxTaps = 30;
    for (int tap = 0; tap < kMaxTaps; ++tap) {
      Frames(kFramesToPoint);
      if (IsShown("BeginnersGuidePanel/clickArea")) {
        TapTwice("BeginnersGuidePanel/clickArea");
        was_at_rehearsals_ |= IsOpen(panels::UIAchieveTaskPanel);
      } else if (IsShown("OpenFunctionShinePanel/close (1)")) {
        // Read before the card is closed, since the current tip may be another one afterwards.
        learned_.push_back(GetCurNewFunctionTip()->ID);
        if (HasBeenOpen(learned_.back())) late_.push_back(learned_.back());
        // Both ways have to do.
        learned_.size() % 2 == 0 ? Tap("OpenFunctionShinePanel/close (1)")
                                 : ReturnUtil::AndroidEscapeForReturn();
      } else if (IsShown("LevelUpNotepanel/ok")) {
        Tap("LevelUpNotepanel/ok");
      } else if (IsShown("CommonRewardPanel/collect")) {
        Tap("CommonRewardPanel/collect");
      } else if (IsPlaying()) {
        // The guide is busy but asks for nothing yet. This uses up one turn and waits for the next
        // frames.
        continue;
      } else {
        break;
      }
      Settle();
    }
    EXPECT_FALSE(IsPlaying()) << testing::PrintToString(Texts());
    UIPanelManagerLocal::Instance().ClearPanelWithoutMainCity();
    Settle();
  }

  static bool WearsGear(const Shared<HeroData>& hero) {
    // Gear slots can hold empty pointers, so the number of entries says nothing; at least one must
    // be filled.
    const auto worn = BagDataCenter::GetEquipsOnHero(hero->Key());
    return std::ranges::any_of(worn, &Shared<EquipDataInfo>::operator bool);
  }

  std::vector<int32_t> learned_, late_;
  bool was_at_rehearsals_ = false;
};

class EveningsTest : public LearningTest, public testing::WithParamInterface<std::vector<Deed>> {};

TEST_P(EveningsTest, EachLessonCanBeDoneWhenItComes) {
  constexpr int32_t kTasks = 4, kGear = 10;
  EnterCity();
  for (const Deed deed : GetParam()) {
    Do(deed);
    EnterCity();
    Learn();
  }
  EXPECT_THAT(learned_, testing::IsSupersetOf({kTasks, kGear}));
  // A set drops repeats: 4, 10, 4 would leave two entries against three.
  EXPECT_EQ(std::set(learned_.begin(), learned_.end()).size(), learned_.size()) << "a card came twice";
  EXPECT_TRUE(std::ranges::any_of(HeroQueries::GetAllHero(), WearsGear));
  // These deeds interrupt or delay the cards, so a lesson may then rightly come late. Only orders
  // without them have to leave late_ empty.
  constexpr Deed kMakeLate[] = {FightAndLeaveAtTheCard, FightAndDress, Restart};
  if (std::ranges::find_first_of(GetParam(), kMakeLate) == GetParam().end()) {
    EXPECT_THAT(late_, testing::IsEmpty()) << "these had only just opened";
  }
}

// What comes once the first steps are long over.
class LaterLessonsTest : public LearningTest {
 protected:
  static constexpr int32_t kStrengthening = 11, kLimitedEvents = 215;

  void PlayFirstEvening() {
    constexpr int kMaxFights = 15;
    // Stops as soon as the limited events are open. The upper bound keeps a broken progression
    // from fighting on for ever.
    for (int fight = 0; fight < kMaxFights && !RoleDataCenter::IsFunctionOpened(kLimitedEvents); ++fight) {
      for (const Deed deed : {Fight, CollectTasks}) Do(deed);
      LearnAll();
    }
    Dress();
  }
  // A lesson leads elsewhere, and the next one waits in the city.
  void LearnAll() {
    // Repeats until a round teaches nothing new. Starting one above the present count forces the
    // first round: with two lessons learned, 3 differs from 2 and a round runs, and a third lesson
    // brings another. Then 3 equals 3 and the loop ends.
    for (size_t before = learned_.size() + 1; std::exchange(before, learned_.size()) != learned_.size();) {
      EnterCity();
      Learn();
    }
  }
  size_t TimesLearned(int32_t function) const { return std::ranges::count(learned_, function); }
  static int32_t GearLevels() {
    int32_t levels = 0;
    for (const auto& piece : BagDataCenter::GetEquipsInBag()) levels += piece->equipBagInfo->lv;
    return levels;
  }
};

// The counts are checked again after a third evening, because a lesson that has been done must not
// return with a new day.
TEST_F(LaterLessonsTest, TheFirstEveningLeadsToTheRehearsalsAndTheSecondToStrengthening) {
  PlayFirstEvening();
  EXPECT_EQ(TimesLearned(kLimitedEvents), 1);
  EXPECT_TRUE(was_at_rehearsals_);
  EXPECT_EQ(TimesLearned(kStrengthening), 0) << "there has been enough to learn";

  ComeBackAfter(24);
  LearnAll();
  EXPECT_EQ(TimesLearned(kStrengthening), 1);
  EXPECT_GT(GearLevels(), 0);

  ComeBackAfter(24);
  LearnAll();
  EXPECT_EQ(TimesLearned(kStrengthening), 1);
  EXPECT_EQ(TimesLearned(kLimitedEvents), 1);
}

TEST_F(LaterLessonsTest, StrengtheningComesUntilThePlayerHasDoneOrLeftIt) {
  PlayFirstEvening();
  const auto comes = [this] {
    EnterCity();
    Pass(2);
    // The tip is read only while the card is shown. Its id matters because a card for another
    // function may stand there instead.
    return IsShown("OpenFunctionShinePanel") && GetCurNewFunctionTip()->ID == kStrengthening;
  };
  // Goes into the lesson as far as its first tap and stops there, so that each case can break off
  // in its own way.
  const auto begin = [this] {
    Tap("OpenFunctionShinePanel/close (1)");
    Frames(kFramesToPoint);
    Tap("BeginnersGuidePanel/clickArea");
    Frames(kFramesToPoint);
  };
  ComeBackAfter(24);
  ASSERT_TRUE(comes());
  begin();
  // An ended game and a refusal are told apart: after a new sign-in in the middle the lesson
  // returns, but after a tap beside the target it stays away, even after the next sign-in.
  SignInAgain();
  ASSERT_TRUE(comes()) << "the game has ended in the middle of it";
  begin();
  Tap("BeginnersGuidePanel/maskBg");
  EXPECT_FALSE(IsPlaying());
  EXPECT_FALSE(comes());
  SignInAgain();
  EXPECT_FALSE(comes()) << "he did not want it";
}

TEST_F(LaterLessonsTest, WhoeverHasStrengthenedGearNeedsNoLesson) {
  PlayFirstEvening();
  // The gear is strengthened before the day on which the lesson would come, and that has to count
  // as having learned it.
  EquipCGMessage::CG_Streng_Equip(BagDataCenter::GetEquipsInBag().front()->Key(), {}, {});
  Settle();
  ComeBackAfter(24);
  LearnAll();
  EXPECT_EQ(TimesLearned(kStrengthening), 0);
}

using OnTheMapTest = EveningTest;

TEST_F(OnTheMapTest, OnlyWhatHasJustOpenedIsNews) {
  constexpr int kFights = 4, kFramesOfAToast = 120;
  for (int fight = 0; fight < kFights; ++fight) {
    Recruit();
    Train();
    FightToTheResult(RoleDataCenter::War().maxWave);
    LeaveFight();
    FinishLoading();
  }
  // Toasts from the fights must have gone, or their words would be mistaken for news below.
  Frames(kFramesOfAToast);
  ForgetAnnouncements();  // what has opened until now is a lesson that comes late
  LookForLateLessons();
  Frames(10);
  // The note of a new level would stand before the late lesson.
  if (IsShown("LevelUpNotepanel/ok")) Tap("LevelUpNotepanel/ok");
  ASSERT_TRUE(GetCurNewFunctionTip() && HasBeenOpen(GetCurNewFunctionTip()->ID));
  const auto is_news = testing::Contains(testing::HasSubstr("now open"));
  EXPECT_THAT(Texts(), testing::Not(is_news));
  // The server opens one more function while the player is on the map, and this alone may be
  // called new.
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 27}]})");
  Frames(10);
  EXPECT_THAT(Texts(), is_news);
}

// The fourth order collects before the first fight and restarts three times, once at its very end.
// The third and sixth hold up a card in the middle, and the others run without a delay.
INSTANTIATE_TEST_SUITE_P(
    Orders, EveningsTest,
    testing::Values(std::vector{Fight, Fight, Fight, Fight, Fight},
                    std::vector{Fight, Fight, Fight, CollectCamp, CollectTasks, Fight},
                    std::vector{Fight, FightAndLeaveAtTheCard, Fight, Fight, Fight},
                    std::vector{CollectTasks, Fight, Restart, Fight, Fight, Restart, Fight, Restart},
                    std::vector{Fight, Fight, Fight, Fight, DressByHimself, CollectCamp, Fight, Fight},
                    std::vector{Fight, Fight, Fight, FightAndDress, Fight, Fight, Fight}));

}  // namespace
}  // namespace game::guide
