#pragma once

#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "features/campaign/showcase.h"
#include "framework/dots/dot_widgets.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/stage/model.h"

namespace game {
struct BattleNormalSetVO;
}  // namespace game

namespace game::campaign {

enum class FBWaveOpenState : int32_t { CLOSE, OPEN, NEW };

// Of the stars that the record has for a stage, those that the last fight has won and the map has yet to
// count.
int32_t StarsToCount(int32_t waveID);
// The stage that a first win has opened stays closed until then.
bool AwaitsStars(int32_t waveID);

// One stage on the map, with the road points that lead to it.
class FbLevelNormalItem : public Component {
 public:
  Field<Color> roadOpenColor{"roadOpenColor", Color{159 / 255.f, 190 / 255.f, 247 / 255.f, 1}};
  Field<Color> roadCloseColor{"roadCloseColor", Color{106 / 255.f, 121 / 255.f, 149 / 255.f, 1}};
  std::vector<Ref<UISprite>> roadPointsList;

  void Link(int32_t waveID);  // 0 hides it
  void Redraw();
  int32_t WaveID() const;
  Node& Stars() const { return *stars; }
  // Shows that many stars, whatever the record says, until ReleaseStars().
  void HoldStars(int32_t count);
  void ReleaseStars() { HoldStars(-1); }

  // Closed until the road has grown to it.
  Routine PlayOpenEffect();
  // The idle team leaves, or arrives.
  Routine PlayHangOff();
  void AwaitCamp() { moving_camp_ = true; }  // keeps it away until PlayHangUp()
  Routine PlayHangUp();
  void OnStageClick();

 private:
  FBWaveOpenState OpenState() const;
  void SetSpriteButton(FBWaveOpenState state);
  void ShowRoadPoints(bool open);
  void ShowBoss();
  void ShowCamp(bool shown);
  void ShowGarrison();
  void ShowFirstKill();
  void SetNightmareProgress();
  void SetRedPoint();

  Field<UISprite> spriteButton{"spriteButton"};
  Field<UILabel> labelWaveNumber{"labelWaveNumber"};
  Field<UISprite> emblem{"emblem"};
  Field<Node> chosen{"chosen"};
  Field<Node> stars{"stars"};
  Field<UISprite> namePlate{"namePlate"};
  Field<UILabel> labelOpenLevel{"labelOpenLevel"};
  Field<UIModel> boss{"boss"};
  Field<Node> camp{"camp"};
  Field<UIModel> camper{"camper"};
  Field<UIProgressBar> slider{"slider"};
  Field<UILabel> stepsDone{"stepsDone"};
  Field<Node> firstKill{"firstKill"};
  Field<UILabel> labelFirstKill{"labelFirstKill"};
  Field<Node> goHeroItemFlag{"goHeroItemFlag"};
  Field<UIIconCtrl> itemIconCtrl{"itemIconCtrl"};
  Field<FbWaveImportentItem> importentItem{"importentItem"};
  Field<UIRedPointServerDetail> news{"news"};
  Field<Node> effectOpenLevel{"effectOpenLevel"};
  Ptr<const BattleNormalSetVO> wave_;
  int32_t held_stars_ = -1;
  bool opening_ = false, moving_camp_ = false;
};

}  // namespace game::campaign
