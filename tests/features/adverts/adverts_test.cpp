/*
 * Watches adverts on the chest screen, once with films that reach their end and once with a film
 * that fails. The first test follows the chest from filling to opened and signs in again to see
 * that it stays so. The second holds back the end of the film, to look at the music while it runs
 * and after it.
 */
#include "data/adverts/adverts.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "shell/audio_manager.h"
#include "support/game_test.h"

namespace game::adverts {
namespace {

class AdvertsTest : public GameTest {
 protected:
  AdvertsTest() : GameTest("reveller") {}

  static int64_t Tickets() { return OwnedCount(EItemType::NormalItem, 202); }
};

TEST_F(AdvertsTest, EachFilmFillsTheChestUntilItOpens) {
  Open("City/AdvertBaoxiangPanel");
  const int64_t tickets = Tickets();
  for (int film = 0; film < 5; ++film) {
    Tap("stepBtn");
    Settle();
    Close("Global/CommonRewardPanel");
  }
  EXPECT_TRUE(IsShown("chest/ready"));
  EXPECT_FALSE(IsShown("stepDot"));
  Tap("AdvertBaoxiangPanel/chest");
  Settle();
  EXPECT_FALSE(IsShown("chest/ready"));
  EXPECT_EQ(Tickets(), tickets + 2);
  SignInAgain();
  Open("City/AdvertBaoxiangPanel");
  EXPECT_TRUE(IsShown("opened"));
}

TEST_F(AdvertsTest, MusicComesBackWhenAFilmCannotBePlayed) {
  // Keeps the callback instead of calling it, so that the test decides when the film ends and how.
  struct Film : FilmPort {
    void Play(Callback<bool> ended) override { running = std::move(ended); }
    Callback<bool> running;
  } film;
  AudioMgr::PlayBackGround(AudioMgr::MUSIC_CITY);
  Open("City/AdvertBaoxiangPanel");
  Answer("GC_Watch_Video_Progress_Details", R"({"vipLevel": 15, "count": 5})");
  Tap("stepBtn");
  EXPECT_EQ(AudioMgr::CurrentMusic(), 0);
  EXPECT_TRUE(AudioMgr::IsMusicOn()) << "for the next start, if the game ends here";
  // False reports that the film was not played: the city music must return and the loss must be
  // sent.
  film.running(false);
  EXPECT_EQ(AudioMgr::CurrentMusic(), AudioMgr::MUSIC_CITY);
  EXPECT_THAT(Sent(), testing::Contains("CG_Look_Advertis_Loss"));
  Close("City/AdvertBaoxiangPanel");
}

}  // namespace
}  // namespace game::adverts
