#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/template.h"
#include "features/campaign/stage_item.h"
#include "shell/asset_provider.h"
#include "shell/tokens.h"

namespace game::campaign {

// The landscape of one level or chapter with its stages. The layout of each, its mark set, is loaded when it
// is shown; the stage items are made once and move from mark to mark.
class FbLevelMap : public Component {
 public:
  // Shows the map of the current position. `opened` runs once it is there, perhaps inside the call.
  void Open(Callback<> opened);
  void Close();
  bool IsLoading() const { return marks_.Waiting(); }
  void SetLevelItemsState();

  Ref<FbLevelNormalItem> GetWaveItem(int32_t waveId) const;  // null if the wave is not on this map
  Vec3 PlaceOfStageToWin() const;       // the furthest one that still has stars to win; zero without one
  void OpenLevelStart(int32_t waveId);  // ignored while another stage opens
  void UpdateHangWaveInfo();            // plays the idle team's last move, once

 private:
  void OnMarksLoaded(const Ref<Asset>& asset);
  void LinkItemMarks();
  void CreateRoadPoints(FbLevelNormalItem& item, const std::vector<Vec3>& places);
  void PlayArrowEffect();
  Routine MoveIdleTeam(int32_t from, int32_t to);
  Routine OpenStage(Ref<FbLevelNormalItem> item);

  Field<Node> markSets{"markSets"};
  Field<Node> prefabRoadPoint{"prefabRoadPoint"};
  Field<FbLevelNormalItem> prefabItem{"prefabItem"};
  Field<Node> effectArrow{"effectArrow"};
  AssetUse marks_{ClassOf<Template>()};
  Ref<Node> level_mark_;
  std::vector<Ref<FbLevelNormalItem>> items_;
  std::vector<int32_t> waves_;
  Callback<> opened_;
  BlockToken loading_;
  bool opens_stage_ = false;
};

}  // namespace game::campaign
