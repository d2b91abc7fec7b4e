/*
 * Declares the fortune stick page and the row for a drawn stick. The page's owner passes the
 * server's answers to the public Show methods, and the private ones lay them out.
 */
#pragma once

#include "data/under_way.h"
#include "engine/accelerometer.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/offerings/offering_rules.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/screen_part.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/motion/shake.h"
#include "widgets/stage/display_model_manager.h"

namespace game::offerings {

// A drawn stick. The piece is `FortuneStick`.
class ImpressBallotRecordItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;

 private:
  Field<UILabel> turn{"turn"}, number{"number"}, prize{"prize"};
};

// The page on which fortune sticks are drawn from their cup.
class ImpressBallotPanel : public ScreenPart {
 public:
  void OnEnable() override;
  void OnUpdate() override;
  void OnDisable() override;

  void ShowSticks(int32_t left);
  void ShowDrawn(const GC_Show_Ballot_Msg& answer);
  // Takes shared ownership, unlike its neighbours, because Reveal still needs the answer after
  // this call has returned.
  void ShowDraw(const Shared<GC_Ballot_Msg>& answer);
  void ShowLucky(const GC_Show_Ranks_Msg& answer);

  void OnBallotClicked();
  void OnCloseResult();

 private:
  void Ask();
  void Redraw();
  void ShowButtons();
  // Takes the list by value because sorting reorders it; the caller's list keeps its order.
  void ShowList(Sticks sticks) { records->SetInfoList(LatestFirst(std::move(sticks)), record); }
  Routine Reveal(Shared<GC_Ballot_Msg> answer);
  void ShowResult(const GC_Ballot_Msg& answer);

  Field<UILabel> sticksLeft{"sticksLeft"}, topPrize{"topPrize"}, severalNote{"severalNote"};
  Field<UIButton3> draw{"draw"}, drawAgain{"drawAgain"};
  Field<UISuperGrid> records{"records"}, prizes{"prizes"}, lucky{"lucky"}, results{"results"};
  Field<ImpressBallotRecordItem> record{"record"}, resultStick{"resultStick"};
  Field<Node> prizeItem{"prizeItem"}, luckyItem{"luckyItem"}, one{"one"}, several{"several"};
  Field<InnerDialog> result{"result"};
  Field<UILabel> resultNumber{"resultNumber"}, resultPrize{"resultPrize"}, resultLeft{"resultLeft"};
  Field<UIParticleEffect> resultSparks{"resultSparks"};
  // Null until Redraw has obtained a cup, so each use checks it.
  Ref<UIShakeCtrl> cup_;
  // The number from the server's latest answer; it isn't counted down when a draw is sent.
  int32_t left_ = 0;
  UnderWay drawing_;
  // True from ShowDraw until ShowResult; meanwhile neither Ask nor another draw goes out.
  bool revealing_ = false;
  // Filled only between OnEnable and OnDisable.
  std::optional<Accelerometer> accelerometer_;
  Shake shake_;
};

}  // namespace game::offerings
