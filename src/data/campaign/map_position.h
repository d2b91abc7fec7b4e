#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

enum class EmFunctionID : int32_t;

// `Nightmare` is the third page, with its garrisons. The mode of difficulty steps is FbMode::Nightmare.
enum class EmFbDifficulty : int32_t { Normal = 1, Elite, Nightmare };

EmFbDifficulty DifficultyOfWave(int32_t waveID);  // Normal for a wave without a row
int32_t ReachedWaveOf(EmFbDifficulty difficulty);
// The same, but for elite and nightmare waves that still wait for the role's level.
int32_t FurthestWaveOf(EmFbDifficulty difficulty);
EmFunctionID FunctionOf(EmFbDifficulty difficulty);  // which opens it; none for the normal waves
int32_t GetMaxNormalChapterID();  // the next chapter, too, once the last wave before it is won

// Where the player is on the campaign map. It lasts for one login.
struct MapPosition {
  static MapPosition& Current();

  bool isNormal() const { return curDifficulty == EmFbDifficulty::Normal; }
  // A normal map shows a level, the others a chapter.
  int32_t MapKey() const { return isNormal() ? curLevelID : curChapterID; }
  std::vector<int32_t> WavesOnMap() const;  // in the order of the road
  int32_t MaxChapterID() const;
  bool TakeNewWave() const;  // whether one of this kind is to be shown to open; once

  // On the asked wave, as far as the player has come; without one, on the furthest.
  void OpenAt(std::optional<int32_t> waveID, std::optional<int32_t> arrowWaveID);
  void GoToWave(int32_t waveID);
  void GoToMap(int32_t key);  // on its furthest open wave
  void TurnToMap(
      int32_t key);  // the same with the arrow; going on, the player leaves the trial he has fought
  void PointAt(int32_t waveID) { curShowArrowWaveID = waveID; }
  void NoteUnlocking(int32_t levelID) { enterMaxLevel = levelID; }
  void NoteTrial(int32_t waveID) { triedWaveID = waveID; }
  void LeaveTrials() { triedWaveID = 0; }
  // The key of the open map that many steps along the road, or 0.
  int32_t Neighbour(int32_t step) const;
  // To the present chapter, or to the furthest that the player has reached in that difficulty. False, without
  // a change, if it has not begun, and for elite waves of the newest chapter that are still closed.
  bool ChangeDifficulty(EmFbDifficulty difficulty);

  EmFbDifficulty curDifficulty = EmFbDifficulty::Normal;
  int32_t curChapterID = 0, curLevelID = 0, curWaveID = 0;
  int32_t curShowArrowWaveID = 0;  // the wave at which an arrow points
  int32_t triedWaveID = 0;     // whose trial was fought last; the second page opens there until he goes on
  int32_t enterMaxLevel = -1;  // the newest level whose unlocking was shown
};

bool IsLevelOpen(int32_t levelID);  // in the selected copy mode

}  // namespace game
