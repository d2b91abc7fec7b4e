#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/system/system_data_center.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "features/team_fights/light.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/TeamFightingDrawPanel.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_ctrl.h"

namespace game::team_fights {
namespace {

using Teams = TeamFightingDataCenter;

// A box, which belongs to a member of the team or to nobody.
class UITeamFightingDrawItemCtrl : public Component {
 public:
  void Close(const Shared<TeamDrawInfo>& draw) {
    draw_ = draw;
    cover->SetActive(true);
    award->node().SetActive(false);
    receiver->SetText("");
    Light(false);
  }
  void Light(bool lit) { light->SetActive(lit); }
  void TurnOver() {
    Light(false);
    cover->SetActive(!draw_);
    award->node().SetActive(bool(draw_));
    if (!draw_) return;
    turnEffect->Play();
    award->SetRewardData(MakeRewardData({EItemType::GoodieBag, draw_->boxId, 1}), {.isshowitemname = true});
    if (draw_->serverId > 0)
      receiver->SetText(SystemDataCenter::CombineLadderPlayerName(draw_->name, draw_->serverId));
  }

 private:
  Field<Node> cover{"cover"}, light{"light"};
  Field<AwardCtrl> award{"award"};
  Field<UILabel> receiver{"receiver"};
  Field<UIParticleEffect> turnEffect{"turnEffect"};
  Shared<TeamDrawInfo> draw_;
};

// The boxes that a won fight leaves: one for each member, and some for nobody.
class UITeamFightingDrawPanel : public PanelOf<panels::TeamFightingDrawPanel> {
 public:
  UITeamFightingDrawPanel() { isFullscreen = true; }

  void OnOpen() override {
    StopRoutines();
    const auto& draws = Draws();
    for (size_t i = 0; i < boxes.size(); ++i) boxes[i]->Close(i < draws.size() ? draws[i] : nullptr);
    drawBtn->SetActive(true);
    returnBtn->SetActive(false);
  }
  void CloseClick() override {
    if (returnBtn->IsActive()) LeaveFight();
  }
  void OnDrawBtnClick() {
    drawBtn->SetActive(false);
    StartRoutine(Draw());
  }
  void OnReturnBtnClick() { LeaveFight(); }

 private:
  static const List<Shared<TeamDrawInfo>>& Draws() {
    const auto result = Teams::GetFightResultMsg();
    return ItemsOf(result ? result->drawList : nullptr);
  }
  static int OwnBox() {
    const auto result = Teams::GetFightResultMsg();
    const auto& draws = Draws();
    const auto own = std::ranges::find_if(draws, [&](const auto& draw) {
      return draw->userId == result->userId && draw->serverId == result->serverId;
    });
    return own == draws.end() ? 0 : static_cast<int>(own - draws.begin());
  }

  Routine Draw() {
    RunningLight running(static_cast<int>(boxes.size()), OwnBox());
    while (!running.Done()) {
      for (size_t i = 0; i < boxes.size(); ++i) boxes[i]->Light(static_cast<int>(i) == running.place());
      co_await NextFrame();
      running.Advance(world().Clock().delta);
    }
    for (const auto& box : boxes) box->TurnOver();
    returnBtn->SetActive(true);
  }

  Field<std::vector<Ref<UITeamFightingDrawItemCtrl>>> boxes{"boxes"};
  Field<Node> drawBtn{"drawBtn"}, returnBtn{"returnBtn"};
};

const ComponentClass<UITeamFightingDrawItemCtrl> kBoxClass;
const PanelClass<UITeamFightingDrawPanel, &UITeamFightingDrawPanel::OnDrawBtnClick,
                 &UITeamFightingDrawPanel::OnReturnBtnClick>
    kDrawPanel(panels::TeamFightingDrawPanel);

}  // namespace
}  // namespace game::team_fights
