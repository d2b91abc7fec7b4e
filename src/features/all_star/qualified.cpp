/*
 * Lists the players who have come through the qualifying, lets the crowd cheer for them, and
 * announces the end of that stage. Both panels ask for the same data, that of the stage after the
 * qualifying, and redraw themselves when the championship's data changes. The announcement leads
 * on to the list, and a tap there goes to CheerFor.
 */
#include "data/mirror.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/modes.h"
#include "features/all_star/championship.h"
#include "features/all_star/popularity.h"
#include "features/all_star/star_player.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServerAllStarPreheatingEndPanel.h"
#include "panels/CrossServerAllStarPreheatingEndTipsPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/texts/rank_mark.h"

namespace game::all_star {
namespace {

// Can be null, so whoever uses it has to check first.
Shared<GC_Cross_Prebattle_msg_Msg> Qualified() {
  return WorldStars::GetPlayerPerBattle(Stage::CSASS_Prebattle_Over);
}

void AskForQualified() { WorldStars::RequestDataByStatus(Stage::CSASS_Prebattle_Over); }

// A player who has qualified, with the way to cheer for him.
class QualifiedItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto player = Data<CrossArenaRankBean>();
    star_->ShowStar(*player);
    rank_->SetRank(player->rank);
    // Settled when the item is filled, so a later change of stage shows on the button only once
    // the item is filled again.
    cheer_->SetIsEnabled(WorldStars::State().crtStatus == Stage::CSASS_Prebattle_Over);
  }
  void OnEncourage() {
    // The stage may have moved on since the item was drawn, so the tap is checked anew against the
    // current one.
    if (WorldStars::State().crtStatus != Stage::CSASS_Prebattle_Over) return Toast("csaClickTips36");
    const auto player = Data<CrossArenaRankBean>();
    CheerFor(player->roleId, player->name);
  }

 private:
  Field<StarPlayer> star_{"star"};
  Field<RankMark> rank_{"rank"};
  Field<UIButton3> cheer_{"cheer"};
};

// Who has qualified. Everybody may cheer for them until the battle for scores.
class CrossServAllStarPrebattleEndPanel : public PanelOf<panels::CrossServerAllStarPreheatingEndPanel> {
 public:
  void OnOpen() override {
    AskWith(&CrossServAllStarPrebattleEndPanel::Ask);
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarPrebattleEndPanel::Redraw);
  }

 private:
  void Ask() { AskForQualified(); }
  void Redraw() {
    // Without an answer ItemsOf is handed null rather than a field of a missing message.
    const auto answer = Qualified();
    players_->SetInfoList(ItemsOf(answer ? answer->crossSucRankBean : nullptr), player_);
  }

  Field<UISuperGrid> players_{"players"};
  // Handed to the grid together with the list, as the item in which a player is shown.
  Field<QualifiedItem> player_{"qualified"};
};

// The city announces that the qualifying is over.
class QualifyingOverPanel : public PanelOf<panels::CrossServerAllStarPreheatingEndTipsPanel> {
 public:
  void OnOpen() override {
    AskWith(&QualifyingOverPanel::Ask);
    Watch(EmDataType::CrossServAllStarDataUpdate, &QualifyingOverPanel::Redraw);
  }
  void OnLook() {
    // The announcement goes first, so it does not stay open along with the list.
    ClosePanel();
    Open(panels::CrossServerAllStarPreheatingEndPanel);
  }

 private:
  void Ask() { AskForQualified(); }
  void Redraw() {
    // The player's own entry in the battle for scores tells whether he is through. A missing entry
    // reads as not qualified, so the text can still change at the next redraw when the entry
    // arrives.
    message_->SetText(
        TextOf(WorldStars::GetSelfScoreBattle() ? "WorldStar_YouQualified" : "WorldStar_OthersQualified"));
  }

  Field<UILabel> message_{"message"};
};

const ComponentClass<QualifiedItem, &QualifiedItem::OnEncourage> kQualifiedClass;
const PanelClass<CrossServAllStarPrebattleEndPanel> kEndPanel(panels::CrossServerAllStarPreheatingEndPanel);
const PanelClass<QualifyingOverPanel, &QualifyingOverPanel::OnLook> kTipsPanel(
    panels::CrossServerAllStarPreheatingEndTipsPanel);
const PanelSample kEndSample(panels::CrossServerAllStarPreheatingEndPanel, {.player = "star3"});
const PanelSample kTipsSample(panels::CrossServerAllStarPreheatingEndTipsPanel, {.player = "star3"});

}  // namespace
}  // namespace game::all_star
