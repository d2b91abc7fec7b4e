#pragma once

#include "features/ornaments/ornament_head.h"
#include "framework/anim/arrival.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/price.h"

namespace game::ornaments {

// Something that refining uses up, with how much of it there is.
class OrnamentRefineMaterialItem : public Component {
 public:
  void Show(const Cost& cost, int64_t owned);
  bool Enough() const { return owned_ >= cost_.count; }
  void OnMaterialItemClicked();  // shows where to get more

 private:
  Field<UIIconCtrl> consumeMaterialIcon{"consumeMaterialIcon"};
  Field<UILabel> lblConsumeMatNumber{"lblConsumeMatNumber"};
  Cost cost_;
  int64_t owned_ = 0;
};

// Tells what one more refine level has brought.
class OrnamentRefineSucessDlg : public Component {
 public:
  void SetData(const OrnamentsInfo& before, const OrnamentsInfo& after);
  void OnClick() { sheet->Leave(); }

 private:
  Field<UIArrival> sheet{"sheet"};
  Field<UIIconCtrl> upToOrnamentImage{"upToOrnamentImage"};
  Field<UILabel> upFromOrnamentStar{"upFromOrnamentStar"};
  Field<UILabel> upToOrnamentStar{"upToOrnamentStar"};
  Field<Node> attributes{"attributes"};
};

// Raises the refine level of an ornament, one step at a time.
class OrnamentRefiningPanel : public Component {
 public:
  void Show(const Shared<OrnamentDataInfo>& ornament);
  void OnJingLianClicked();  // refines

 private:
  std::string LevelHint() const;
  void ShowCosts(Ptr<const RefineTemplateVO> step);

  Field<UILabel> lblrefiningLevNow{"lblrefiningLevNow"};
  Field<UILabel> lblrefiningLevNext{"lblrefiningLevNext"};
  Field<Node> nextRefining{"nextRefining"};
  Field<UILabel> lblNextRefineLev{"lblNextRefineLev"};
  Field<Node> attributes{"attributes"};
  Field<Node> objReachMaxLev{"objReachMaxLev"};
  Field<Node> costs{"costs"};
  Field<OrnamentRefineMaterialItem> material{"material"};
  Field<OrnamentRefineMaterialItem> copies{"copies"};
  Field<PriceCtrl> lblconsumeMoney{"lblconsumeMoney"};
  Field<UIButton3> btnRefining{"btnRefining"};
  Shared<OrnamentDataInfo> ornament_;
  Ptr<const RefineTemplateVO> step_;
  int32_t needed_level_ = 0;  // of the player, where that is what is missing
};

}  // namespace game::ornaments
