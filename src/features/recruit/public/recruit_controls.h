#pragma once

#include <cstdint>
#include <string>

#include "data/recruit/recruit_data_center.h"
#include "engine/scene/component.h"
#include "widgets/items/price.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::recruit {

// The rows of PubFreeTemplateVO.
enum class EmRecruitType : int32_t {
  Junior = 1,
  Senior,
  Top,
  Junior10,
  Senior10,
  Top10,
  LimitRecruitOne,
  LimitRecruitTen,
  Friendship,
  Friendship10,
  DirectionRecruitA = 12,
  DirectionRecruitB,
  DirectionRecruitC,
  DirectionRecruitA10 = 26,
  DirectionRecruitB10,
  DirectionRecruitC10
};

// What sells one pool of heroes.
class UIRecruitBaseCtrl : public Component {
 public:
  virtual void OpenPanel() {}
  virtual void ClosePanel() {}
  virtual void SetData() {}
  virtual void SetRecruitLimitCount(int32_t /*count*/) {}
  bool Waiting();  // from the press until the result

  // Set by the panel that places the control.
  int32_t recruitCtrlOrder = 0;
  bool counts_score = false;  // its recruits fill the score bar
  EItemType consumeKind{};    // what pays
  int32_t consumeId = 0;
  int32_t background = 0;  // a texture
  std::string helpKey;

 protected:
  // Sends the request, celebrates its answer and opens the result, unless a draw is under way.
  void Draw(int32_t recruitId, bool free, bool with_diamonds);
  virtual Routine Prelude() { co_return; }  // before the request
  virtual Routine Celebrate(Shared<GC_Hero_Recruit_Msg> answer);
  // The last draw; the controls of one panel share it. It ends with a failed request and with the panel.
  virtual Shared<RoutineRun>& Drawing();

  RecruitType recruit_type_ = RecruitType::Valhalla;

 private:
  Routine RunDraw(int32_t recruitId, bool free, bool with_diamonds);
};

// A pool with a button for one hero and one for ten, paid with its item or else with diamonds.
class OnceAndTenCtrl : public UIRecruitBaseCtrl {
 public:
  void SetData() override;
  void OnPlayOnceBtnClicked();
  void OnPlayTenTimesBtnClicked();
  void AgainRecruitHero(int32_t type);  // 0 presses the once button

  // `useItemOrDiamond` 1 pays with diamonds.
  void MakeSureRecruitOne(int32_t useItemOrDiamond);
  void MakeSureRecruitTen(int32_t useItemOrDiamond);

  EmRecruitType recruitOnceID, recruitTenTimesID;

 protected:
  OnceAndTenCtrl(EmRecruitType once, EmRecruitType ten) : recruitOnceID(once), recruitTenTimesID(ten) {}
  virtual void ShowFreeCountdown(Deadline /*free*/) {}

  Field<PriceCtrl> consumeItem{"consumeItem"};
  Field<PriceCtrl> onceConsumeItem{"onceConsumeItem"};
  Field<PriceCtrl> tenTimesConsumeItem{"tenTimesConsumeItem"};
  Field<Node> onceConsumeFree{"onceConsumeFree"};
  bool repeats_by_button_ = false;  // the result's again buttons press this control's own

 private:
  using DrawPrice = RecruitDataCenter::DrawPrice;
  DrawPrice CheckPrice(int32_t pool, int32_t useItemOrDiamond, Callback<int32_t> again,
                       Callback<int32_t> again_ten);
  Routine AskAndDraw(EmRecruitType type, bool free, bool with_diamonds);
};

// The same with the time until the next free draw.
class TimedOnceAndTenCtrl : public OnceAndTenCtrl {
 protected:
  using OnceAndTenCtrl::OnceAndTenCtrl;
  void ShowFreeCountdown(Deadline free) override;

 private:
  Field<Node> countdownGroup{"countdownGroup"};
  Field<UICountDownTimer> countdownLable{"countdownLable"};
};

// The pair of buttons outside the recruit panel, for events. Its screen calls SetData(), and has the movie if
// it is a RecruitHost.
class UIRecruitItemCtrl : public TimedOnceAndTenCtrl {
 public:
  UIRecruitItemCtrl() : TimedOnceAndTenCtrl(EmRecruitType::LimitRecruitOne, EmRecruitType::LimitRecruitTen) {}
  void SetData() override;

 protected:
  Shared<RoutineRun>& Drawing() override;
  Routine Celebrate(Shared<GC_Hero_Recruit_Msg> answer) override;

 private:
  Field<Node> firstTenDiaTips{"firstTenDiaTips"};
  Field<UIImageCtrl> firstTenImage{"firstTenImage"};
  Shared<RoutineRun> drawing_;
};

}  // namespace game::recruit
