#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/singular.h"

namespace game {

class Node;

// Music and sound effects by their rows in SoundTemplateVO. Without a manager nothing plays.
class AudioMgr : public Singular<AudioMgr> {
 public:
  static constexpr int32_t MUSIC_PVPBATTLE = 100003, MUSIC_CITY = 100004, MUSIC_PVPCITY = 100005;
  static constexpr int32_t SOUND_WIN = 18, SOUND_LOSE = 35, SOUND_PVE_START = 27, SOUND_PVP_START = 34;
  static constexpr int32_t SOUND_MONSTER_DEAD1 = 22, SOUND_MONSTER_DEAD2 = 23, SOUND_MONSTER_DEAD3 = 24,
                           SOUND_MONSTER_DEAD4 = 25;
  static constexpr int32_t SOUND_ENDPOINT_HURT = 10000, SOUND_ENDPOINT_VOICE_NUM = 3,
                           SOUND_ENDPOINT_VOICE1 = 10001, SOUND_ENDPOINT_VOICE2 = 10002,
                           SOUND_ENDPOINT_VOICE3 = 10003;
  static constexpr int32_t SOUND_CLICKFEED = 28, LEVELUP_INBATTLE = 36;
  static constexpr int32_t AUDIOID_BUTTON = 200001, AUDIOID_TAB = 200002, AUDIOID_HERO_LEVELUP = 200003;
  static constexpr int32_t AUDIOID_EQUIP_STRENGTH = 200004, AUDIOID_EQUIP_REFINE = 200005;
  static constexpr int32_t AUDIOID_ORNAMENT_STRENGTH = 200006, AUDIOID_ORNAMENT_REFINE = 200007,
                           AUDIOID_ORNAMENT_COMPOSS = 200008;
  static constexpr int32_t AUDIOID_RECRUIT_ANIMATION = 200009, AUDIOID_RECRUIT_ROLL = 200010,
                           AUDIOID_RECRUIT_GETGREETONE = 200011, AUDIOID_TURNCARD = 200012;
  static constexpr int32_t AUDIOID_ARENA_RUNKUP = 200013, AUDIOID_ARENA_RUNK_BREAK = 200014,
                           AUDIOID_DRAW_ROLLER = 200017;
  static constexpr int32_t WISHING_TREE_SOUND = 210001, RECRUIT_SOUND = 210002, FB_LEVEL_ITEM_SOUND = 210006;

  // The sources lie below `parent`. `sound_list` is the text of sounds.json.
  AudioMgr(Node& parent, std::string_view sound_list, int channels = 16);
  ~AudioMgr();

  // One effect starts a frame, the others wait. False for id 0, a missing row, or while effects are off.
  static bool PlaySound(int32_t soundId);
  // While music is off, the id is remembered for when it is switched on.
  static bool PlayBackGround(int32_t musicId, bool loop = true);
  static void PlayOutcome(bool won);                 // in place of the fight's music
  static bool CheckSoundIsPlaying(int32_t soundID);  // or queued
  static void LoadSound(int32_t soundId);            // ahead of its first use
  static void ClearAudioMgr();  // ends a fight's music, lets effects ring out and gives the clips back

  static bool IsMusicOn();
  static bool IsVoiceOn();
  static void SetMusicOn(bool on);
  static void LetMusicPlay(bool plays);  // without touching the player's switch
  static void SetVoiceOn(bool on);

  static std::string_view ShortFileName(std::string_view name);
  static int32_t CurrentMusic();  // the id that plays or loads; 0 for silence

 private:
  class Channels;
  std::unique_ptr<Channels> channels_;
};

}  // namespace game
