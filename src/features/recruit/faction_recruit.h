#pragma once

#include <string_view>

#include "engine/ui/label.h"
#include "features/recruit/public/recruit_controls.h"

// Recruiting from one of the three camps of heroes, which these names call factions.
namespace game::recruit {

// The picture by which a camp is chosen.
class RecruitFactionItem : public Component {
 public:
  void SetInfo(int32_t faction, Callback<int32_t> callback);
  void SetSelect(bool state);
  void OnClick() { callback_(faction_); }

 private:
  Field<Node> unSelect{"unSelect"};
  Field<Node> select{"select"};
  int32_t faction_ = 0;
  Callback<int32_t> callback_;
};

// The pools of the three camps, paid with camp tickets only.
class UIRecruitDirectionalCtrl : public UIRecruitBaseCtrl {
 public:
  UIRecruitDirectionalCtrl() { recruit_type_ = RecruitType::ProphetTree; }

  void OpenPanel() override;
  void ClosePanel() override;
  void SetRecruitLimitCount(int32_t count) override;
  void OnFactionPicClick(int32_t faction);
  void OnOnceBtnClick() { RecruitHero(false); }
  void OnTenBtnClick() { RecruitHero(true); }
  void AgainRecruitHero(int32_t type) { RecruitHero(type != 0); }

  bool CheckNotWaiting();  // otherwise with a toast

 protected:
  Routine Celebrate(Shared<GC_Hero_Recruit_Msg> answer) override;

  Field<UILabel> curRecruitLimitCountLab{"curRecruitLimitCountLab"};
  int32_t curFaction_ = 0;

 private:
  void RecruitHero(bool ten);

  Field<PriceCtrl> consume1{"consume1"};
  Field<PriceCtrl> consume10{"consume10"};
};

}  // namespace game::recruit
