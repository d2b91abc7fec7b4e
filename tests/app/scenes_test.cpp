/*
 * Drives the state manager from scene to scene and checks the controller calls, panels, back key
 * and sound that go with it. ScenesTest swaps the battle and city controllers for recorders that
 * write into the shared list scene_calls, so a load can be compared step by step. PanelScenesTest
 * puts the recorders aside and walks through scenes that open a panel, under different server
 * behaviour. Loading is spread over frames, so a test lets frames pass before it reads how a load
 * ended.
 */
#include "app/scenes/mode_port.h"
#include "data/campaign/battle_field_data_center.h"
#include "engine/audio/audio.h"
#include "engine/input.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "features/global/public/loading_panel.h"
#include "panels/ArenaPanel_new.h"
#include "panels/ClubArmyBossPanel.h"
#include "panels/ClubCreateUIPanel.h"
#include "panels/GameExitPanel.h"
#include "panels/MailPanel.h"
#include "panels/MainCityPanel.h"
#include "panels/UILadderMatchPanel.h"
#include "protocol/club.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/level_manager.h"
#include "support/scene_test.h"
#include "tables/rows/loading.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr int32_t kFirstLevel = 101, kUnknownWave = 987654;
constexpr int32_t kFirstWave = BattleFieldDataCenter::kFirstWave;  // of the first level

// Global because the game builds the controllers from their class, and a test holds no object that
// it could ask.
std::vector<std::string> scene_calls;  // what the scenes were told
bool scene_throws = false;

// The letter makes two distinct classes to register and marks their entries, as in "B StartLevel".
template <char kName>
class RecordingScene : public LevelManagerBase {
 public:
  void InitUIPanel() override { Note("InitUIPanel"); }
  void InitializeLevel() override {
    // Thrown before the note, so a failed attempt leaves no entry.
    if (scene_throws) throw GameError("broken");
    Note("InitializeLevel");
  }
  void PreLoadMonsters() override { Note("PreLoadMonsters"); }
  void PreLoadUI() override { Note("PreLoadUI"); }
  void StartLevel() override { Note("StartLevel"); }
  void Release(bool half) override { Note(half ? "Release half" : "Release"); }

 private:
  static void Note(std::string_view call) { scene_calls.push_back(Join(kName, " ", call)); }
};

class ScenesTest : public GameTest {
 protected:
  ScenesTest() {
    SetClassOfController(SceneController::Battle, ClassOf<RecordingScene<'B'>>());
    SetClassOfController(SceneController::City, ClassOf<RecordingScene<'C'>>());
    // Reset before the first load, since a test that left it set would break the next one's start.
    // That load's own calls are cleared below, so a test sees only what it caused.
    scene_throws = false;
    game.Start(SceneStart::City);
    Settle();
    scene_calls.clear();
  }
  ~ScenesTest() override {
    SetClassOfController(SceneController::Battle, battle_);
    SetClassOfController(SceneController::City, city_);
  }

  GameStateManager& game = GameStateManager::Instance();

 private:
  // Members are initialized before the constructor's body runs, so these still name the classes
  // from before the swap, which the destructor puts back.
  const ClassInfo& battle_ = ClassOfController(SceneController::Battle);
  const ClassInfo& city_ = ClassOfController(SceneController::City);
};

TEST_F(ScenesTest, AFullLoadCallsTheStepsInOrderBehindItsTip) {
  // Taken before the load, because this reference turns empty once the city's node is destroyed.
  const Ref<Node> city = LevelManagerBase::LevelNode();
  game.StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, kFirstWave + 1);
  game.Start(SceneStart::City);  // ignored during the load
  Frames(1);
  EXPECT_THAT(Texts("LoadingScreen"), ElementsAre(testing::HasSubstr("Mana")));
  Settle();
  // The new controller sets up its UI before the old one is released, and the new level is built
  // only after that.
  EXPECT_THAT(scene_calls, ElementsAre("B InitUIPanel", "C Release", "B InitializeLevel", "B PreLoadMonsters",
                                       "B PreLoadUI", "B StartLevel"));
  EXPECT_EQ(game.GetCurState(), GameState::GS_BATTLE_PVE);
  EXPECT_EQ(game.LevelID, kFirstLevel);
  EXPECT_FALSE(city);
  EXPECT_EQ(LevelManagerBase::LevelNode()->Name(), "meadow");
  EXPECT_FALSE(game.GetLevelManager(GameState::GS_CITY));
  EXPECT_FALSE(global::UILoadingPanel::IsShown());
}

TEST_F(ScenesTest, TheSameLevelStaysAndTheRememberedPanelOpens) {
  const Ref<Node> city = LevelManagerBase::LevelNode();
  game.StartWithPanel(SceneStart::CommonDefine, panels::MailPanel, false);
  Settle();
  Settle();
  EXPECT_EQ(LevelManagerBase::LevelNode(), city);
  EXPECT_THAT(scene_calls, testing::Contains("C Release"));
  ASSERT_TRUE(IsOpen(panels::MailPanel));

  Input::Current().KeyDown(Key::Escape);
  // Without the key going up, the next KeyDown would not be a fresh press. The first press closes
  // the mail panel; the second finds none to close and brings up the exit panel.
  Input::Current().KeyUp(Key::Escape);
  Settle();
  EXPECT_FALSE(IsOpen(panels::MailPanel));
  Input::Current().KeyDown(Key::Escape);
  Settle();
  EXPECT_TRUE(IsOpen(panels::GameExitPanel));
}

TEST_F(ScenesTest, TheBackKeyWaitsForWhatWasAskedForBeforeIt) {
  game.StartWithPanel(SceneStart::CommonDefine, panels::MailPanel, false);
  Settle();
  Settle();
  ClubCGMessage::CG_ReFresh_Club_Name();  // whose answer opens a dialog
  // The key comes down while the request is unanswered. It is held back until the dialog has
  // opened and then closes that dialog, so the mail panel beneath survives.
  Input::Current().KeyDown(Key::Escape);
  Input::Current().KeyUp(Key::Escape);
  Settle();
  Settle();
  EXPECT_TRUE(IsOpen(panels::MailPanel));
  EXPECT_FALSE(IsOpen(panels::ClubCreateUIPanel));
}

TEST_F(ScenesTest, AFastLoadKeepsTheBattlesController) {
  game.StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, kFirstWave);
  Settle();
  scene_calls.clear();
  game.StartLevelMapScene(kFirstWave);
  Settle();
  // Unlike a full load, this one skips InitializeLevel and both preloads, and the battle gets
  // Release with half set.
  EXPECT_THAT(scene_calls, ElementsAre("C InitUIPanel", "B Release half", "C StartLevel"));
  EXPECT_TRUE(game.IsIn(GameState::GS_LEVELMAP));
  EXPECT_FALSE(LevelManagerBase::LevelNode());
  TakeErrors();  // of the map's panel, which is not the subject
}

TEST_F(ScenesTest, AnUnknownWaveChangesNothing) {
  game.StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, kUnknownWave);
  // Checked without Settle: the wave is refused before any load begins.
  EXPECT_TRUE(game.IsIn(GameState::GS_CITY));
  EXPECT_FALSE(game.IsLoading());
  EXPECT_THAT(TakeErrors(), testing::SizeIs(1));
}

TEST_F(ScenesTest, AStepThatKeepsFailingLeadsBackToTheLogin) {
  scene_throws = true;
  game.StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, kFirstWave);
  Settle();
  // One error for each attempt: the step is tried three times before the dialog comes up.
  EXPECT_THAT(TakeErrors(), testing::SizeIs(3));
  Tap("UILogPanel/OKBtn");
  Settle();
  EXPECT_TRUE(game.IsIn(GameState::GS_LOGIN));
  EXPECT_FALSE(global::UILoadingPanel::IsShown());
}

class PanelScenesTest : public SceneTest {
 protected:
  PanelScenesTest() : SceneTest("member") {}
};

TEST_F(PanelScenesTest, EndInTheCityWithTheirLastPanel) {
  using enum GameState;
  GameStateManager& game = GameStateManager::Instance();
  const struct {
    SceneStart scene;
    GameState state;
    std::string_view panel;
    Serving serving = Serving::Usual;
  } cases[] = {{SceneStart::Arena, GS_ARENA, panels::ArenaPanel_new},
               {SceneStart::Arena, GS_ARENA, panels::ArenaPanel_new, Serving::Refusing},
               {SceneStart::Arena, GS_ARENA, panels::ArenaPanel_new, Serving::Silent},
               {SceneStart::ArmyBoss, GS_CLUB_ARMY_BOSS, panels::ClubArmyBossPanel},
               {SceneStart::LadderMatch, GS_LADDER_MATCH, panels::UILadderMatchPanel}};
  for (const auto& each : cases) {
    // Each round starts from the level map, so reaching the city at the end shows that closing the
    // panel led there. The serving changes only once the map stands, and is set back for the next
    // round.
    game.StartLevelMapScene(kFirstWave);
    Until(GS_LEVELMAP);
    Serve(each.serving);
    game.Start(each.scene);
    Until(each.state);
    ASSERT_TRUE(IsOpen(each.panel)) << each.panel;
    Close(each.panel);
    Until(GS_CITY);
    EXPECT_TRUE(IsOpen(panels::MainCityPanel));
    Serve(Serving::Usual);
  }
}

// Several flags may be set at once, so the order of the rules inside PvpMapOf matters; these pairs
// pin it down.
TEST(PvpMaps, TheLaterRuleWins) {
  EXPECT_EQ(PvpMapOf({}), "PVPBattle");
  EXPECT_EQ(PvpMapOf({.lostBattleHymn = true, .clubBoss = true}), "PVPBattle02");
  EXPECT_EQ(PvpMapOf({.clubBoss = true, .worldBoss = true}), "PVPBattle03");
  EXPECT_EQ(PvpMapOf({.airfight = true, .doubleTowerTeam = 1}), "PVPBattle");
  EXPECT_EQ(PvpMapOf({.airfight = true, .doubleTowerTeam = 3}), "PVPBattle04");
}

TEST(LoadingTips, AreDrawnByWeight) {
  LoadingShowTemplateVO rows[3] = {};
  rows[0].weight = 1;
  rows[2].weight = 3;
  const LoadingShowTemplateVO* const list[] = {&rows[0], &rows[1], &rows[2]};
  // The weights 1, 0 and 3 add up to 4, and draws count from 1. Draw 1 falls to row 0, draws 2 to
  // 4 to row 2, and row 1 is never drawn. Draw 5 lies past the sum and yields nothing.
  for (const auto& [draw, index] : {std::pair(1, 0), {2, 2}, {4, 2}}) {
    EXPECT_EQ(&*global::PickLoadingShow(list, draw), &rows[index]);
  }
  EXPECT_FALSE(global::PickLoadingShow(list, 5));
}

class SoundTest : public GameTest {
 protected:
  // The music's first, then those of effects.
  static auto Sources() {
    return World::Current().FindComponent<AudioSource>()->node().GetComponentsInChildren<AudioSource>();
  }
};

TEST_F(SoundTest, MusicThatIsRequestedWhileOffPlaysOnceItIsOn) {
  AudioMgr::PlayBackGround(AudioMgr::MUSIC_CITY);
  Frames(3);
  EXPECT_EQ(AudioMgr::CurrentMusic(), AudioMgr::MUSIC_CITY);
  AudioMgr::SetMusicOn(false);
  // The call returns false, yet the id is remembered and starts when music is switched on.
  EXPECT_FALSE(AudioMgr::PlayBackGround(AudioMgr::MUSIC_PVPBATTLE));
  AudioMgr::SetMusicOn(true);
  Frames(3);
  EXPECT_EQ(AudioMgr::CurrentMusic(), AudioMgr::MUSIC_PVPBATTLE);
  AudioMgr::ClearAudioMgr();
  EXPECT_EQ(AudioMgr::CurrentMusic(), 0);
}

TEST_F(SoundTest, MusicThatIsSwitchedOffWhileItLoadsStaysSilent) {
  AudioMgr::ClearAudioMgr();
  AudioMgr::PlayBackGround(AudioMgr::MUSIC_PVPCITY);
  // Comes before any frame has passed, so the music is still loading and must not start when it
  // arrives.
  AudioMgr::SetMusicOn(false);
  Frames(3);
  EXPECT_FALSE(World::Current().FindComponent<AudioSource>()->IsPlaying());
  AudioMgr::SetMusicOn(true);
}

TEST_F(SoundTest, EffectsOfOneFrameAreAllHeard) {
  for (const int32_t id : {AudioMgr::SOUND_WIN, AudioMgr::SOUND_WIN, AudioMgr::SOUND_LOSE}) {
    EXPECT_TRUE(AudioMgr::PlaySound(id));
  }
  Frames(6);
  EXPECT_TRUE(AudioMgr::CheckSoundIsPlaying(AudioMgr::SOUND_WIN));
  EXPECT_TRUE(AudioMgr::CheckSoundIsPlaying(AudioMgr::SOUND_LOSE));
  Pass(10);
  EXPECT_FALSE(AudioMgr::CheckSoundIsPlaying(AudioMgr::SOUND_WIN));
  AudioMgr::SetVoiceOn(false);
  EXPECT_FALSE(AudioMgr::PlaySound(AudioMgr::SOUND_WIN));
}

TEST_F(SoundTest, TheLastBlowOfAFightRingsOut) {
  AudioMgr::PlayBackGround(AudioMgr::MUSIC_PVPBATTLE);
  AudioMgr::PlaySound(AudioMgr::SOUND_WIN);
  Frames(6);
  // Ends the music but lets running effects play out.
  AudioMgr::ClearAudioMgr();
  Frames(6);
  EXPECT_TRUE(AudioMgr::CheckSoundIsPlaying(AudioMgr::SOUND_WIN));
  EXPECT_EQ(AudioMgr::CurrentMusic(), 0);
}

TEST_F(SoundTest, AClickIsHeardBeforeTheScreenIsBuiltThatItOpens) {
  // Loaded ahead, so that PlaySound can start it within the call; no frame passes before the
  // check.
  AudioMgr::LoadSound(AudioMgr::AUDIOID_BUTTON);
  Frames(3);
  AudioMgr::PlaySound(AudioMgr::AUDIOID_BUTTON);
  EXPECT_TRUE(std::ranges::any_of(Sources(), [](const AudioSource* source) {
    return source->group == SoundGroup::Voice && source->IsPlaying();
  }));
}

TEST_F(SoundTest, MusicFollowsTheFanfareAndGoesOnWhereAFightHasBrokenItOff) {
  // Played once instead of looped, after which the city's music takes over. Twenty frames of half
  // a second make 10 seconds, and the second twenty carry the city's music past second 10. The
  // fight then interrupts it, and the position checked below shows that it resumed rather than
  // restarted.
  AudioMgr::PlayBackGround(AudioMgr::SOUND_WIN, false);
  Frames(20, 0.5);
  EXPECT_EQ(AudioMgr::CurrentMusic(), AudioMgr::MUSIC_CITY);
  Frames(20, 0.5);
  AudioMgr::PlayBackGround(AudioMgr::MUSIC_PVPBATTLE);
  Frames(3);
  AudioMgr::ClearAudioMgr();
  AudioMgr::PlayBackGround(AudioMgr::MUSIC_CITY);
  Frames(3);
  EXPECT_GT(Sources().front()->SecondsInto(), 10);
  AudioMgr::ClearAudioMgr();
  EXPECT_EQ(AudioMgr::CurrentMusic(), AudioMgr::MUSIC_CITY) << "it is no fight's";
}

}  // namespace
}  // namespace game
