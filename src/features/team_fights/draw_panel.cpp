/*
 * Presents the boxes of a fight result whose owners are already settled; the draw here is only a
 * show. Opening lays out the contents and the other members' names, but holds back which box is
 * the player's. The draw button covers all boxes, runs a light over them and turns them over, now
 * with all receivers and the own box lit. Only then does the return button appear, and closing is
 * ignored until it does. Everything is read from the stored result, so that must be received
 * before the panel opens.
 */
#include <algorithm>
#include <array>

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
#include "engine/ui/markup.h"
#include "enums/items.h"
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
  // What there is, and what the others have got.
  void Show(const Shared<TeamDrawInfo>& draw, bool own) {
    draw_ = draw;
    own_ = own;
    if (draw)
      award->SetRewardData(MakeRewardData({EItemType::GoodieBag, draw->boxId, 1}), {.isshowitemname = true});
    // The player's own box shows its content but not its receiver, which would give away the
    // outcome before the draw.
    ShowContent(!own);
  }
  void Cover() {
    cover->SetActive(true);
    award->node().SetActive(false);
    ShowReceiver(false);
  }
  void Light(bool lit) { light->SetActive(lit); }
  void TurnOver() {
    // ShowContent puts the light out, so the own box has to be lit after it.
    ShowContent(true);
    Light(own_);
    if (draw_) turnEffect->Play();
  }

 private:
  void ShowContent(bool with_receiver) {
    Light(false);
    // A place without a box stays covered, before the draw and after it. Its award may still hold
    // old data, but its node is hidden.
    cover->SetActive(!draw_);
    award->node().SetActive(bool(draw_));
    // A server id of 0 means that nobody gets the box, so no name is shown.
    ShowReceiver(with_receiver && draw_ && draw_->serverId > 0);
  }
  void ShowReceiver(bool shown) {
    taken->SetActive(shown);
    // The name is a player's own text, so it is escaped before a label that reads markup gets it.
    receiver->SetText(
        shown ? EscapeMarkup(SystemDataCenter::CombineLadderPlayerName(draw_->name, draw_->serverId)) : "");
  }

  Field<Node> cover{"cover"}, light{"light"}, taken{"taken"};
  Field<AwardCtrl> award{"award"};
  Field<UILabel> receiver{"receiver"};
  Field<UIParticleEffect> turnEffect{"turnEffect"};
  Shared<TeamDrawInfo> draw_;
  bool own_ = false;
};

// The boxes that a won fight leaves: one for each member, and some for nobody.
class UITeamFightingDrawPanel : public PanelOf<panels::TeamFightingDrawPanel> {
 public:
  UITeamFightingDrawPanel() { isFullscreen = true; }

  void OnOpen() override {
    // A draw still running from an earlier opening would go on moving the light over the new
    // boxes.
    StopRoutines();
    const auto& draws = Draws();
    // Places beyond the end of the list get null, and draws beyond the number of places are not
    // shown. An OwnBox of -1 equals no index, so then no box is marked as own.
    for (size_t i = 0; i < boxes.size(); ++i)
      boxes[i]->Show(i < draws.size() ? draws[i] : nullptr, static_cast<int>(i) == OwnBox());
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
    // The user id and the server id must both match. The result is read only when there is a draw
    // to compare, so a missing one is not touched here.
    const auto own = std::ranges::find_if(draws, [&](const auto& draw) {
      return draw->userId == result->userId && draw->serverId == result->serverId;
    });
    return own == draws.end() ? -1 : static_cast<int>(own - draws.begin());
  }

  Routine Draw() {
    for (const auto& box : boxes) box->Cover();
    // Takes place 0 when no box is the player's. That affects only the running light, as TurnOver
    // lights by own_.
    RunningLight running(static_cast<int>(boxes.size()), std::max(OwnBox(), 0));
    while (!running.Done()) {
      // The light is set before the wait, so each place is seen for at least one frame before the
      // time moves on.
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
const PanelSample kDrawSample(
    panels::TeamFightingDrawPanel, {.before = [] {
      const auto won = MakeShared<GC_Fight_Result_Msg>();
      constexpr std::array<int32_t, 6> kBoxes{401, 402, 407, 302, 402, 401};
      for (const std::string_view name : {"Hazel", "", "Everglow", "", "Tallow", ""}) {
        TeamDrawInfo& box = *won->drawList->emplace_back(MakeShared<TeamDrawInfo>());
        box.name = name;
        box.serverId = name.empty() ? 0 : 1;
        // The size already counts the new box, so ids run from 1 and the index into kBoxes is one
        // less. The third box takes the result's own user id, and with server 1 on both sides
        // OwnBox can recognize it.
        box.userId = name == "Everglow" ? won->userId : std::ssize(*won->drawList);
        box.boxId = kBoxes[won->drawList->size() - 1];
      }
      won->serverId = 1;
      Teams::ReceiveFightResult(won);
    }});

}  // namespace
}  // namespace game::team_fights
