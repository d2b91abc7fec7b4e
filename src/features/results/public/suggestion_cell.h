#pragma once

#include <vector>

#include "engine/ui/label.h"
#include "widgets/buttons/button3.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game {
struct BattlefailureTemplateVO;
}

namespace game::results {

// A page of advice after a defeat: three ways to grow stronger, or a single tip.
struct FailureInfo {
  static constexpr int32_t kThreeWays = 99, kTipWithLink = 1;
  int32_t failureType = kThreeWays;
  std::vector<const BattlefailureTemplateVO*> failureList;
};

// One of the three ways.
class SuggestionTile : public Component {
 public:
  void Show(const BattlefailureTemplateVO& row);
  void OnWayClick();

 private:
  Field<UITextureCtrl> image{"image"};
  Field<UILabel> title{"title"};
  Field<Node> lock{"lock"};
  Ptr<const BattlefailureTemplateVO> row_;
};

// The piece is `Suggestions`.
class FbJieSuanLoseStongerCtrl : public Component {
 public:
  void SetInfo(const FailureInfo& info);
  void OnClickTemp();  // follows the single tip, if it leads anywhere

 private:
  void ShowTip(const BattlefailureTemplateVO& row);

  Field<Node> three_ways_{"originRoot"};
  Field<Node> single_tip_{"normalRoot"};
  Field<UITextureCtrl> image{"tipImage"};
  Field<UILabel> title{"tipTitle"};
  Field<UILabel> desLab{"desLab"};
  Field<Node> bubble_{"paopaoBg"};
  Ptr<const BattlefailureTemplateVO> tip_;
};

// Leads to a screen of the city where heroes grow stronger, once its function is open. The piece is
// `EnhanceSuggest`.
class FbEnhanceSuggestCtrl : public Component {
 public:
  void OnEnable() override;
  bool IsOpen() const;
  void OnBtnGotoClicked();

 private:
  Field<int> functionType{"functionType", 1};
  Field<UIButton3> button{"button"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblOpenDes{"lblOpenDes"};
};

}  // namespace game::results
