/*
 * Draws the war map with its territories and the player's own forts, and opens the panels that
 * belong to it. Ask requests the data, and the news that follows leads to Redraw, which rebuilds
 * marks, rally, fort places and the collect button from War::State(). Each full redraw ends by
 * setting the moment of the next Ask, so an open map keeps itself current. The members opens_ and
 * centred_ are set at opening and used up by the first news, so later news neither moves the land
 * nor opens a territory by itself. Most buttons pass War::CheckMayAct first.
 */
#include <algorithm>

#include "data/club/club_data_center.h"
#include "data/items/quality.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/system/system_data_center.h"
#include "data_types/CrossAllianceMainPanelUpdate.h"
#include "data_types/CrossAllianceRefreshClubInfo.h"
#include "data_types/CrossAllianceRefreshShieldEffect.h"
#include "data_types/CrossAllianceStrongholdUpdata.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/box.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll_view.h"
#include "features/activities/public/activity_view.h"
#include "features/cross_alliance/war_actions.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/TalkPanel.h"
#include "panels/UICrossAllianceBattleRecallPanel.h"
#include "panels/UICrossAllianceBuyPopupPanel.h"
#include "panels/UICrossAllianceClubRankingPanel.h"
#include "panels/UICrossAllianceCommonTipsPanel.h"
#include "panels/UICrossAllianceFortInfoPopupPanel.h"
#include "panels/UICrossAllianceIntroducePanel.h"
#include "panels/UICrossAllianceMainBuyPopupPanel.h"
#include "panels/UICrossAllianceMainPanel.h"
#include "panels/UICrossAllianceMainPopupPanel.h"
#include "panels/UICrossAllianceOwnClubPanel.h"
#include "panels/UICrossAllianceOwnRankingPanel.h"
#include "panels/UICrossAlliancePointPanel.h"
#include "panels/UICrossAlliancePointPopupPanel.h"
#include "panels/UICrossAllianceTaskPanel.h"
#include "panels/UICrossAllianceTextListPanel.h"
#include "panels/UICrossAllianceWarReportPanel.h"
#include "shell/format_time.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/cross_alliance.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/effect_status.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/live_values.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_alliance {
namespace {

// A territory on the map, with the club that holds it.
class TerritoryMark : public Component {
 public:
  // Redraw hands a mark to whichever territory has its index, so the texts, picture, place and
  // scale are set anew each time. A manorStage of 0 shows a fixed text in place of the club's tag.
  void Show(const Shared<TerritorData>& territory) {
    territory_ = territory;
    const auto& row = *territory->tempDatas;
    const CrossMineManorData& manor = *territory->serverData;
    node().SetActive(true);
    node().SetPosition(PointAt(row.cityX, row.cityY));
    node().SetScale({row.Zoom, row.Zoom, 1});
    picture_->SetTexture(row.cityModel);
    own_->SetActive(territory->isHaveAccredit);
    name_->SetText(row.cityType == kCentral ? TextOf(row.cityName) : NameWithForts(row, manor.peopleCount));
    club_->SetText(manor.manorStage == 0
                       ? TextOf("crossAlliance191")
                       : ClubTag(manor.clubAbbreviation, manor.clubName, manor.clubServerId));
    ShowOpening(row.cityType == kCentral);
    // A redraw comes with every piece of news. Comparing with the name already shown keeps it from
    // setting the same effect again each time.
    if (!row.cityEffect.empty() && shown_effect_ != row.cityEffect) {
      shown_effect_ = row.cityEffect;
      SetEffectStatus(true, shown_effect_, nullptr, picture_->node());
    }
  }

  // The centre has a second condition besides the general one: while it is closed, a tap gives a
  // toast and opens nothing.
  void OnClick() {
    if (!War::CheckMayAct()) return;
    if (territory_->tempDatas->cityType == kCentral && !War::IsCentreOpen()) return Toast("crossAlliance83");
    OpenTerritory(territory_->serverData->manorId);
  }

 private:
  // The total is the sum of three kinds of forts. With 2, 3 and 4 of them it is 9: a count of 9
  // taken is written in kLack, 8 in kGain. The central territory does not come here and shows its
  // plain name.
  static std::string NameWithForts(const crossAllianceCompetPTemplateVO& land, int32_t taken) {
    const int32_t forts = land.strongholdNum1 + land.strongholdNum2 + land.strongholdNum3;
    const Color ink = taken == forts ? palette::kLack : palette::kGain;
    return TextOf("crossAlliance121", TextOf(land.cityName), MUtils::Colored(ink, Join(taken)), forts);
  }
  // The same timer serves both states: its text tells whether the centre is open, and
  // CentreTimeLeft gives the time to count. Nothing happens here when it runs out; the text
  // changes with the next redraw.
  void ShowOpening(bool is_central) {
    time_plate_->SetActive(is_central);
    if (!is_central) return;
    time_->ShowAs(War::IsCentreOpen() ? "clubActivity4" : "clubActivity3");
    time_->StartCountDown(Deadline::In(War::CentreTimeLeft()));
  }

  Shared<TerritorData> territory_;
  std::string shown_effect_;
  Field<UITextureCtrl> picture_{"picture"};
  Field<UILabel> name_{"territoryName"}, club_{"club"};
  Field<UICountDownTimer> time_{"time"};
  Field<Node> own_{"own"}, time_plate_{"timePlate"};
};

// A place for one of the player's forts.
struct FortPlace {
  Shared<CrossMineFortData> fort;  // null: free
};

class FortPlaceItem : public UISuperGridItemCtrl {
 public:
  // The index counts from 0, so the first place is labelled 1. A free place leaves before anything
  // of the fort is read. A fort whose territory has no row still gets its morale and shield.
  void SetInfo() override {
    const auto fort = Data<FortPlace>()->fort;
    part::Write(number_, {nDataIndex + 1});
    free_->SetActive(!fort);
    held_->SetActive(fort != nullptr);
    if (!fort) return;
    const auto territory = crossAllianceCompetPTemplateVODataCenter::GetTemplateVO(fort->manorId, true);
    if (territory) name_->SetText(TextOf(territory->cityName));
    ShowMorale(*morale_, *caption_, fort->morale);
    shield_->SetActive(HasShield(*fort));
  }
  // The fort is tested first, so a tap on a free place does not even reach War::CheckMayAct.
  void OnClick() override {
    const auto fort = Data<FortPlace>()->fort;
    if (fort && War::CheckMayAct()) OpenOwnFort(*fort);
  }

 private:
  Field<UILabel> number_{"number"}, name_{"fortName"}, caption_{"caption"};
  Field<UIProgressBar> morale_{"progress"};
  Field<Node> free_{"free"}, held_{"held"}, shield_{"shield"};
};

// The map of the war, and what follows a fight or a report.
class UICrossAllianceMainPanel : public PanelOf<panels::UICrossAllianceMainPanel> {
 public:
  void OnOpen(int32_t opens) override {
    if (!War::CheckMayAct()) {
      War::ForgetLostFort();  // whose news may have led here
      return ClosePanel();
    }
    // Both members are set before Watch and Listen, so that Redraw and OnWarNews find the values
    // of this opening and not those of the one before.
    opens_ = MapOpens{opens};
    centred_ = false;
    ShowForts(true);
    Watch({EmDataType::CrossAllianceMainPanelUpdate, EmDataType::CrossAllianceStrongholdUpdata},
          &UICrossAllianceMainPanel::Redraw);
    // This news has two handlers: Redraw above and OnWarNews here. News of strongholds alone
    // redraws the map, but neither tells of a lost fort nor opens a territory.
    Listen(EmDataType::CrossAllianceMainPanelUpdate, &UICrossAllianceMainPanel::OnWarNews);
    Listen(EmDataType::CrossAllianceRefreshClubInfo, &UICrossAllianceMainPanel::ShowRights);
    Listen(EmDataType::CrossAllianceRefreshShieldEffect, &UICrossAllianceMainPanel::OnShield);
    // The listener above covers later changes of the club. This call sets the button for the
    // opening itself.
    ShowRights();
    AskWith(&UICrossAllianceMainPanel::Ask);
    War::NoteMapOpened();
    if (opens_ == MapOpens::Reports) Open(panels::UICrossAllianceWarReportPanel);
    // The question does not mark the hint as shown; the introduction does that when it opens. The
    // lost fort is forgotten here so that OnWarNews does not report it later.
    if (War::IsHintDue(kIntroduction)) {  // once in each war
      War::ForgetLostFort();              // that of the last one
      Open(panels::UICrossAllianceIntroducePanel);
    }
  }

  void OnReports() { OpenInWar(panels::UICrossAllianceWarReportPanel); }
  void OnOwnClub() { OpenInWar(panels::UICrossAllianceOwnClubPanel); }
  void OnPlayers() { OpenInWar(panels::UICrossAllianceOwnRankingPanel); }
  void OnClubs() { OpenInWar(panels::UICrossAllianceClubRankingPanel); }
  void OnTasks() { OpenInWar(panels::UICrossAllianceTaskPanel); }
  void OnSetRally() { OpenInWar(panels::UICrossAllianceMainPopupPanel); }
  // Chat does not go through OpenInWar, so it opens without the check of War::CheckMayAct.
  void OnChat() { Open(panels::TalkPanel, "ClubChat"); }
  // Redraw turns this button on only when the rally's id has a row in the table, which also means
  // that the base data has arrived.
  void OnGoToRally() {
    if (War::CheckMayAct()) OpenTerritory(War::State().crossAllianceBaseData->rallyId);
  }
  // The argument is the state to reach: a hidden list slides in, a visible one out. Taps during a
  // slide are dropped, as two routines would write the same padding.
  void OnFold() {
    if (!slides_) StartRoutine(SlideForts(!forts_->IsActive()));
  }
  // The list is taken anew at the tap. Redraw enables the button only while that list has entries.
  void OnCollect() { CrossmineCGMessage::CG_CrossMine_Fetch_Reward(War::CanbeChargedFortList()); }

 private:
  // Runs at opening and again at each deadline set by FollowWar, so the member list is renewed
  // together with the war.
  void Ask() {
    AskForWar();
    ClubDataCenter::RequestClubMemberLstInfo(true);
  }
  template <class Panel>
  static void OpenInWar(const Panel& panel) {
    if (War::CheckMayAct()) Open(panel);
  }

  // The fort of the last attack.
  static bool StillStands() {
    // The last report alone decides: isHold values of 1, 1, 0 give true, and 0, 0, 1 give false.
    // Without an attack or without reports the answer is false, and the empty test also has to
    // come before back().
    const auto& attack = War::State().occupyStrongholdWarReports;
    if (!attack) return false;
    const auto& reports = ItemsOf(attack->crossMineReportList);
    return !reports.empty() && reports.back()->isHold != 1;
  }

  // The land is as high as the screen, also once the window has another shape.
  void FitLand() {
    // A frame 720 high and land 1440 high give a scale of 0.5. The drag amount is read before the
    // scale changes and put back after it, so the same share of the land stays in view.
    const float scale = frame_->Height() / land_->Height(), seen = view_->DragAmount().x;
    land_->node().SetScale({scale, scale, 1});
    view_->SetDragAmount(seen, 0);
  }
  void Centre() {
    // The exchange returns the old value, so the first call after an opening goes on and later
    // ones leave at once. Without it every redraw would pull the land away from where the player
    // has dragged it.
    if (std::exchange(centred_, true)) return;
    constexpr float kSeenFirst =
        0.46F;  // a place on the land, in the middle of what the list of forts leaves
    // Widths and heights are read from here on, so the layout has to be settled first.
    ArrangeDownTo(frame_->node());
    frame_->onSizeChange.AddOnce(this, &UICrossAllianceMainPanel::FitLand);
    FitLand();
    view_->ResetPosition();
    const float width = land_->Width() * land_->node().Scale().x, screen = frame_->Width();
    const float list = forts_->IsActive() ? forts_->GetComponent<UIWidget>()->Width() : 0;
    // Land 3000 wide, a screen of 1280 and a list of 280 give 1380 - 500 = 880 hidden on the left,
    // out of 1720 that can be hidden, so the drag amount is about 0.51. Land no wider than the
    // screen would make the divisor zero or negative; the lower bound of 1 prevents that, and the
    // clamp keeps the result between 0 and 1.
    const float before = width * kSeenFirst - (screen - list) / 2;
    view_->SetDragAmount(std::clamp(before / std::max(width - screen, 1.0F), 0.0F, 1.0F), 0);
  }

  // Puts the list into its final state without movement. It also ends a slide: the flag is cleared
  // and the padding that the slide has left is taken back.
  void ShowForts(bool shown) {
    slides_ = false;
    forts_->SetActive(shown);
    side_->padding = Padding();
    side_->Invalidate();
  }
  // Over the right edge of the screen, and back.
  Routine SlideForts(bool in) {
    // The list has to be active during the whole slide, also on its way out. The flag is set after
    // this call because ShowForts clears it.
    ShowForts(true);
    slides_ = true;
    const float way = forts_->GetComponent<UIWidget>()->Width() + side_->gap;
    Routine sliding = Over(0.2f, [=, this](float done) {
      // With a list 300 wide and a gap of 10, sliding in moves the right padding from -310 to 0,
      // and sliding out from 0 to -310.
      side_->padding = Padding{.right = -way * (in ? 1 - done : done)};
      side_->Invalidate();
    });
    co_await std::move(sliding);
    // After a slide out, this hides the list and resets the padding, so the next slide starts from
    // a clean state.
    ShowForts(in);
  }

  void Redraw() {
    if (!IsWarOn()) return End();
    const CrossAllianceState& state = War::State();
    // Leaving here keeps centred_ false, so the choice about the list and the centring wait for
    // the first redraw that has data.
    if (!state.crossAllianceBaseData) return;
    // The list would cover the land for nothing as long as it is empty.
    if (!centred_)
      ShowForts(state.crossAllianceBaseData->rallyId > 0 ||
                !ItemsOf(state.crossAllianceBaseData->crossMineFortList).empty());
    // Has to follow ShowForts, because an active list narrows the part of the screen to centre in.
    // It also sets centred_, which the test above still needs as false.
    Centre();
    // Marks are used by index: 12 territories take 0 to 11, and those from 12 on, left from a
    // longer list, are hidden.
    size_t shown = 0;
    for (const auto& territory : state.allTerritoryData) marks_.At(shown++, mark_).Show(territory);
    marks_.HideFrom(shown);
    const int32_t rally = state.crossAllianceBaseData->rallyId;
    // A rally without a row, such as when none is set, gives the text for no rally and hides the
    // button that leads there.
    const auto place = crossAllianceCompetPTemplateVODataCenter::GetTemplateVO(rally, false);
    rally_->SetText(TextOf(place ? std::string_view(place->cityName) : "Alliance_NoRally"));
    go_->SetActive(place != nullptr);
    std::vector<FortPlace> places;
    for (const auto& fort : ItemsOf(state.crossAllianceBaseData->crossMineFortList)) places.push_back({fort});
    // Fills up with places whose fort is null, which FortPlaceItem shows as free. With room for 5
    // and 2 forts held, the grid gets 2 held places and 3 free ones.
    places.resize(War::strongholdMaxCount);
    own_forts_->SetInfoList(places, place_);
    collect_->SetIsEnabled(!War::CanbeChargedFortList().empty());
    FollowWar();
    ShowCollected();
  }
  // With all that the map has opened.
  void End() {
    // A panel that the map can open is closed with the war only if it is named here. The chat and
    // the introduction are not in the list.
    constexpr std::string_view kOpened[] = {
        panels::UICrossAllianceCommonTipsPanel, panels::UICrossAllianceBattleRecallPanel,
        panels::UICrossAllianceBuyPopupPanel,   panels::UICrossAllianceMainBuyPopupPanel,
        panels::UICrossAllianceMainPopupPanel,  panels::UICrossAlliancePointPopupPanel,
        panels::UICrossAllianceTextListPanel,   panels::UICrossAllianceFortInfoPopupPanel,
        panels::UICrossAlliancePointPanel,      panels::UICrossAllianceTaskPanel,
        panels::UICrossAllianceWarReportPanel,  panels::UICrossAllianceOwnClubPanel,
        panels::UICrossAllianceOwnRankingPanel, panels::UICrossAllianceClubRankingPanel};
    activities::LeaveEnded(*this, {std::begin(kOpened), std::end(kOpened)}, kWarIsOver);
  }

  // Asks again at the end, and before that whenever something changes by itself: others take forts, one has
  // more to collect, the troops are stronger, or the shield falls.
  void FollowWar() {
    const auto& constants = War::Constants();
    const FortShieldData& shield = War::State().fortShieldData;
    // Starts from the end of the war or the regular pause, whichever is sooner; each follow can
    // only bring it nearer. If the pause were 60 seconds and a fort had more to collect in 20, the
    // next Ask would come in 20.
    Deadline first = std::min(Deadline::At(War::State().activityEndTime), Deadline::In(kNewsPause));
    const auto follow = [&first](int64_t moment) {
      const Deadline due = Deadline::At(moment);
      // Moments that have passed are left out. Otherwise the deadline would be over at once, and
      // each answer would lead straight to another question.
      if (!due.Passed()) first = std::min(first, due);
    };
    if (War::CurrentPhysical() < constants.strength)
      follow(War::StrengthRefreshTime() + constants.restoreStrength);
    if (shield.GetShieldStatus() == FortShieldStatus::Opened)
      follow(shield.shieldStartTime + constants.holdFastTime);
    // A fort last emptied at 1000 with an interval of 600 counts until 1600. If it is left alone
    // for longer, it no longer sets a moment, and the regular pause takes over.
    for (const auto& fort : ItemsOf(War::State().crossAllianceBaseData->crossMineFortList))
      follow(fort->lastFetchTime + constants.timeInterval);
    // The lambda holds the panel's pointer, so the callback is bound to the panel's scope.
    AskAtEnd("AllianceWar", first, Callback<>(&Scope(), [this] { Ask(); }));
  }

  // Tells whoever has lost a fort since he was here last, and leads him back to where he has attacked.
  void OnWarNews() {
    // The stored value is 1 when a loss has yet to be told, and 0 stands in when nothing is
    // stored. It is forgotten before the notice appears, so the next news does not repeat it.
    if (PlayerPreferEntries::GetInt(War::MainCityCrossAllianceLostTip, 0) == 1) {
      War::ForgetLostFort();
      MUtils::ShowNoticeWithoutCancel(TextOf("crossAlliance103"));
    }
    // The exchange uses up the wish of this opening, so later news does not open the territory
    // again after the player has closed it.
    if (std::exchange(opens_, MapOpens::Nothing) == MapOpens::Territory)
      ShowTerritory(StillStands() ? FortOpens::Chosen : FortOpens::Nothing);
  }

  // Runs at opening and whenever news of the club comes, so a change of rank shows while the map
  // is open.
  void ShowRights() { set_rally_->SetActive(ClubDataCenter::IsLeaderOrVice()); }
  void OnShield() { raised_->Play(); }

  MapOpens opens_ = MapOpens::Nothing;
  // The first is true once the land has been placed for this opening, the second while SlideForts
  // is moving the list.
  bool centred_ = false, slides_ = false;
  Field<UIWidget> frame_{"mapFrame"}, land_{"land"};
  Field<UIScrollView> view_{"mapView"};
  // The pattern that Redraw passes to marks_ for each territory's mark.
  Field<TerritoryMark> mark_{"territory"};
  Copies<TerritoryMark> marks_;
  Field<UILabel> rally_{"rally"};
  Field<Node> go_{"goToRally"}, set_rally_{"setRally"}, forts_{"ownForts"};
  Field<UIBox> side_{"side"};
  Field<UISuperGrid> own_forts_{"fortPlaces"};
  Field<FortPlaceItem> place_{"fortPlace"};
  Field<UIButton3> collect_{"collect"};
  Field<UIParticleEffect> raised_{"raised"};
};

// What the war is about. It opens by itself once in each.
class UICrossAllianceIntroducePanel : public PanelOf<panels::UICrossAllianceIntroducePanel> {
 public:
  void OnOpen() override { War::NoteHintShown(kIntroduction); }
};

const ComponentClass<TerritoryMark, &TerritoryMark::OnClick> kMarkClass;
const ComponentClass<FortPlaceItem> kPlaceClass;
// Button handlers reach the panel as template arguments, so one that is not listed here is not
// connected to this class.
const PanelClass<UICrossAllianceMainPanel, &UICrossAllianceMainPanel::OnReports,
                 &UICrossAllianceMainPanel::OnOwnClub, &UICrossAllianceMainPanel::OnPlayers,
                 &UICrossAllianceMainPanel::OnClubs, &UICrossAllianceMainPanel::OnTasks,
                 &UICrossAllianceMainPanel::OnSetRally, &UICrossAllianceMainPanel::OnChat,
                 &UICrossAllianceMainPanel::OnGoToRally, &UICrossAllianceMainPanel::OnFold,
                 &UICrossAllianceMainPanel::OnCollect>
    kMapPanel(panels::UICrossAllianceMainPanel);
const PanelClass<UICrossAllianceIntroducePanel> kIntroductionPanel(panels::UICrossAllianceIntroducePanel);

// Marks the introduction as shown before the sample opens the map; otherwise it could open on top.
// The empty arguments leave the map without a special purpose.
Args AfterIntroduction() {
  War::NoteHintShown(kIntroduction);
  return {};
}
const PanelSample kMapSample(panels::UICrossAllianceMainPanel, {.player = "leader",
                                                                .before = War::RequestMainPanelData,
                                                                .args = AfterIntroduction});

}  // namespace
}  // namespace game::cross_alliance
