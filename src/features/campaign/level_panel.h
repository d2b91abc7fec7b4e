#pragma once

#include "data/campaign/map_position.h"
#include "data/campaign/open_map.h"
#include "engine/ui/label.h"
#include "features/campaign/level_map.h"
#include "features/campaign/map_camera.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_of.h"
#include "panels/UIFbLevelPanel.h"
#include "shell/screen_slot.h"
#include "shell/tokens.h"
#include "widgets/boards/cloud_wipe.h"
#include "widgets/buttons/tabs.h"

namespace game::campaign {

// The campaign's map. It opens the detail panel of its difficulty on top of itself. Besides the story there
// is the nightmare copy, in which the same stages are played again as harder trials.
class UIFbLevelPanel : public PanelOf<panels::UIFbLevelPanel>, public OpenMap {
 public:
  static Ptr<UIFbLevelPanel> instance() { return ScreenSlot<UIFbLevelPanel>::Get(); }  // null while closed

  UIFbLevelPanel() { isFullscreen = true; }
  void OnOpen(int32_t wave, int32_t marked) override;
  void OnClose() override;

  bool IsArriving() const override;
  Vec3 PlaceOfStageToWin() const override;

  FbLevelMap& curLevelMap() const { return *levelMap; }
  void RefreshData();  // after a change of the position
  int ChosenStage() const;
  void ChooseStage(int waveID);
  void ChangeWaveMap(int32_t key);
  // Goes to a wave of the nightmare copy or of the story, while clouds hide the map. `then` runs once the map
  // has changed.
  void TravelTo(bool nightmareCopy, int32_t waveID, Callback<> then = {});

  void OnBtnNextUnitClicked() { Step(1); }
  void OnBtnPreUnitClicked() { Step(-1); }
  void OnTitleClick();
  void OnOpenRank();
  void OnOpenHeroPanel();
  void OnTaskBtnClicked();
  void OnEmHelpBtnClicked();

 private:
  Routine Enter();
  void ResumeNightmareCopy();
  void OnMapLoaded();
  void PlayNewLevelOpenAnim();
  void Redraw();
  void ShowTitle();
  void ShowControls();
  void Step(int step);
  void OnDifficultyTabTapped(int tab);
  void OnCopyTabTapped(int tab);
  Routine AskForTrials();

  Field<FbLevelMap> levelMap{"levelMap"};
  Field<FbLevelMapCameraControl> cameraControl{"cameraControl"};
  Field<CloudWipe> clouds{"clouds"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblBattleNumber{"lblBattleNumber"};
  Field<Node> chapterMark{"chapterMark"};
  Field<guide::GuideMountPointCtrl> newLevel{"newLevel"};
  Field<UITabCtrl> switchDifficultyCtrl{"switchDifficultyCtrl"};
  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<Node> nightmareEffect{"nightmareEffect"};
  Field<Node> btnNextUnit{"btnNextUnit"};
  Field<Node> btnPreUnit{"btnPreUnit"};
  Field<Node> starsAfter{"starsAfter"}, starsBefore{"starsBefore"};
  Field<Node> rankBtn{"rankBtn"};
  Field<Node> heroBtn{"heroBtn"};
  Field<Node> taskBtn{"taskBtn"};
  Field<Node> emHelpBtnObj{"emHelpBtnObj"};
  std::vector<int32_t> shown_waves_;
  bool shows_story_ = true;
  std::string_view detail_;  // the id of the open detail panel
  PictureToken picture_;     // of what was there before, until the map and its details are
};

// Selects the wave, on its own map.
void ShowWave(int32_t waveID);

// Base of the two panels that lie on the map. The way back closes the map with them.
class MapDetailPanel : public UIPanelCtrlBase {
 public:
  void CloseClick() override;
  virtual void SetLevelInfo() = 0;
  virtual void OnReturnMap() {}  // to the view of the whole chapter

 protected:
  // Without a map, as for a link, the arguments say where the player is.
  void Attach(int32_t waveID);
};

}  // namespace game::campaign
