#pragma once

#include <cstdint>
#include <optional>
#include <vector>

namespace game {

// `Nightmare` is the third page, with its garrisons. The mode of difficulty steps is FbMode::Nightmare.
enum class EmFbDifficulty : int32_t { Normal = 1, Elite, Nightmare };

EmFbDifficulty DifficultyOfWave(int32_t waveID);  // Normal for a wave without a row
int32_t FurthestWaveOf(EmFbDifficulty difficulty);
int32_t GetMaxNormalChapterID();

// Where the player is on the campaign map. It lasts for one login.
struct MapPosition {
  static MapPosition& Current();

  bool isNormal() const { return curDifficulty == EmFbDifficulty::Normal; }
  // A normal map shows a level, the others a chapter.
  int32_t MapKey() const { return isNormal() ? curLevelID : curChapterID; }
  std::vector<int32_t> WavesOnMap() const;  // in the order of the road
  int32_t MaxChapterID() const;

  // On the asked wave, as far as the player has come; without one, on the furthest.
  void OpenAt(std::optional<int32_t> waveID, std::optional<int32_t> arrowWaveID);
  void GoToWave(int32_t waveID);
  void GoToMap(int32_t key);  // on its furthest open wave
  // The key of the open map that many steps along the road, or 0.
  int32_t Neighbour(int32_t step) const;
  // False, without a change, if the player has not reached this chapter in that difficulty.
  bool ChangeDifficulty(EmFbDifficulty difficulty);

  EmFbDifficulty curDifficulty = EmFbDifficulty::Normal;
  int32_t curChapterID = 0, curLevelID = 0, curWaveID = 0;
  int32_t curShowArrowWaveID = 0;
  int32_t triedWaveID = 0;     // on the second page, until the player goes on
  int32_t enterMaxLevel = -1;  // the newest level whose unlocking was shown
};

bool IsLevelOpen(int32_t levelID);  // in the selected copy mode

}  // namespace game
