#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "features/campaign/level_ring.h"

namespace game::campaign {

// The levels of one chapter as postcards on a ring, over the map. The piece is `ChapterView`.
class ChapterView : public Component {
 public:
  void Open();
  void Close() { node().SetActive(false); }
  void OnEnable() override;
  void OnDisable() override;
  void RefreshLevelGrid();
  void OnNextChapterClick() { Turn(1); }
  void OnPreChapterClick() { Turn(-1); }

 private:
  void Turn(int32_t step);
  void TurnToCurrent();

  Field<UILabel> chapterName{"chapterName"};
  Field<UILabel> chapterStarNum{"chapterStarNum"};
  Field<Node> nextChapterBtn{"nextChapterBtn"};
  Field<Node> newChapter{"newChapter"};
  Field<Node> preChapterBtn{"preChapterBtn"};
  Field<UI3DGrid> gridLevel{"gridLevel"};
  Field<UI3DBall> globe{"globe"};
  int32_t chapter_ = 1;
};

// The level that has opened last, until the player has seen it; 0 without one, and on its own map.
int32_t BrandNewLevel();
// Whether stars have earned something that waits in the chapter's levels before this one (-1) or after it
// (1).
bool HasStarsTowards(int32_t step);

}  // namespace game::campaign
