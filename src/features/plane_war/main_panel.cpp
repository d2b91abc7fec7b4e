/*
 * Shows the player's airship with its crew, parts, score and daily rewards, starts fights, and has
 * a small second panel that tells of a changed score. Opening sends requests, and Redraw fills the
 * widgets from the shared Airships state whenever a refresh event comes. A fight goes from
 * OnFight, over BuyFuel if fuel is short, to Search and TakeOff, and then to the search widget.
 * The match result and the fight's message must both be in before ShowFound, and the widget's
 * onFight callback ends the path in Fight. Leaving the panel or cancelling ends the search through
 * EndSearch.
 */
#include "core/deadline.h"
#include "core/split.h"
#include "data/activities/activity_record.h"
#include "data/items/cost.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/self_uid.h"
#include "data_types/PlaneWarEquipmentRefresh.h"
#include "data_types/PlaneWarMainBaseRefresh.h"
#include "data_types/PlaneWarMatchReceiveMsg.h"
#include "data_types/PlaneWarMatchResult.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "features/city/public/timed_event.h"
#include "features/plane_war/part_cells.h"
#include "features/plane_war/price.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AirshipAttributePanel.h"
#include "panels/AirshipBattleJiesuanPanel.h"
#include "panels/AirshipEquipmentPanel.h"
#include "panels/AirshipHeroChoosePanel.h"
#include "panels/AirshipMainPanel.h"
#include "panels/AirshipRankingPanel.h"
#include "panels/AirshipShopPanel.h"
#include "panels/AirshipStarUpPanel.h"
#include "panels/AirshipTalentPanel.h"
#include "panels/AirshipWarReportPanel.h"
#include "panels/UICrossAllianceCommonTipsPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/plane_war.h"
#include "tables/rules/shares.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/items/reward_list.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/players/opponent_search.h"
#include "widgets/stage/plane_model.h"
#include "widgets/texts/season_clock.h"

// The air war: players of all servers let their airships fight each other for a season.
namespace game::plane_war {
namespace {

const airShipConsTemplateVO& Constants() { return ConstantsOrZero<airShipConsTemplateVO>(); }

// The player's airship with its crew and parts, and the way into a fight. Opens with true after one.
class UIPlaneWarMainPanel : public PanelOf<panels::AirshipMainPanel> {
 public:
  void OnOpen(bool after_fight) override {
    // Outside the season the panel closes before any callback, listener or request is set up.
    if (!Airships::CheckActivityOpen()) return ClosePanel();
    // The widget and the shared match state may still hold a search from an earlier opening. Both
    // are reset before the new callbacks go in.
    search_->Stop();
    EndSearch();
    search_->onAsk = Airships::AskForMatch;
    search_->onCancel = {this, &UIPlaneWarMainPanel::EndSearch};
    search_->onFight = {this, &UIPlaneWarMainPanel::Fight};
    // The season may end while the panel is open, so it is checked again at the tap. The id sent
    // is the number of fights the box needs, as ShowBoxes sets it.
    boxes_->onCollect = [](const RewardLine& box) {
      if (Airships::CheckActivityOpen()) CrossplaneCGMessage::CG_Fetch_Daily_Reward(box.id);
    };
    crew_->SetItemCallbackAction([this](UISuperGridItemCtrl&) { OnCrew(); });
    parts_->SetItemCallbackAction({this, &UIPlaneWarMainPanel::OnPart});
    Watch({EmDataType::PlaneWarMainBaseRefresh, EmDataType::PlaneWarEquipmentRefresh},
          &UIPlaneWarMainPanel::Redraw);
    // Redraw takes no arguments, so the same event is heard a second time for the reason it
    // carries.
    Listen(EmDataType::PlaneWarMainBaseRefresh, &UIPlaneWarMainPanel::OnNews);
    Listen(EmDataType::PlaneWarMatchResult, &UIPlaneWarMainPanel::OnMatch);
    Listen(EmDataType::PlaneWarMatchReceiveMsg, &UIPlaneWarMainPanel::FightWhenReady);
    // The reason has to be set before AskWith, because AskForShip reads it for the request. After
    // a fight it is FIGHT_BACK, which keeps OnNews from announcing the score change.
    why_ = after_fight ? Airships::FIGHT_BACK : Airships::SELF_OPEN;
    AskWith(&UIPlaneWarMainPanel::AskForShip);
  }

  void OnPause() override {
    // During take-off the search widget has not been started yet. The routine is stopped, or it
    // would start the search on a paused panel, and the match that Search has begun is cancelled
    // here.
    if (taking_off_ && !taking_off_->Done()) {
      taking_off_->Stop();
      EndSearch();
    }
    search_->GiveUp();
  }

  void OnFight() {
    // The check for mainNetData has to come before HasFuel and Search, which both read through it
    // without a check of their own.
    if (!Airships::CheckActivityOpen() || !Airships::State().mainNetData || !Airships::IsCanFight()) return;
    if (!Airships::IsCanFightForFormation()) return Toast("airShip48");
    // With enough fuel the search starts at once. Otherwise BuyFuel asks the player first and
    // calls Search itself when the purchase succeeds.
    if (HasFuel()) return Search();
    StartRoutine(BuyFuel());
  }
  void OnCrew() { OpenInSeason(panels::AirshipHeroChoosePanel); }
  void OnTalents() { OpenInSeason(panels::AirshipTalentPanel); }
  void OnStarUp() { OpenInSeason(panels::AirshipStarUpPanel); }
  void OnRanking() { OpenInSeason(panels::AirshipRankingPanel); }
  void OnReports() { OpenInSeason(panels::AirshipWarReportPanel); }
  void OnShop() { OpenInSeason(panels::AirshipShopPanel); }
  void OnShip() { OpenInSeason(panels::AirshipAttributePanel, MUtils::GetSelfUID()); }
  void OnFuel() {
    constexpr int32_t kFuelTip = 7;
    Open(panels::UICrossAllianceCommonTipsPanel, kFuelTip, Ref<Node>(&fuel_->node()));
  }

 private:
  // Buttons stay on screen when the season ends, so the panels behind them open through this
  // check, made at each tap.
  template <class Panel, class... Values>
  static void OpenInSeason(const Panel& panel, const Values&... values) {
    if (Airships::CheckActivityOpen()) Open(panel, values...);
  }
  void OnPart(UISuperGridItemCtrl& cell) {
    // The group index counts from 1 and the parts panel counts its slots from 0, hence the minus
    // one: the second side gun opens slot 1.
    const auto slot = cell.Data<Part>();
    OpenInSeason(panels::AirshipEquipmentPanel, slot->equipmentType,
                 Airships::GetEquipmentGroupIndex(slot->equipmentType, slot->equipmentGroup) - 1);
  }

  void AskForShip() {
    // The opening reason goes out once. The exchange leaves UPDATEDATA behind, so a repeated
    // request is not taken for a new visit.
    CrossplaneCGMessage::CG_Show_CrossPlane_Info(std::exchange(why_, Airships::UPDATEDATA));
    CrossplaneCGMessage::CG_CrossPlane_Host(false);
  }
  void OnNews(int32_t why) {
    // The flag is only ever raised here, so a later refresh with another reason can't drop a
    // pop-up that is still owed. With SELF_OPEN and a change of -12 it becomes true and stays so
    // until OnShipStands takes it.
    tells_score_ |= why == Airships::SELF_OPEN && Airships::State().mainNetData->changeScore != 0;
  }
  // The pop-up blurs what stands behind it, which shall not be an empty sky.
  void OnShipStands(float) {
    constexpr double kUntilDrawn = 0.1;
    // Redraw passes this callback each time it shows the model, so the flag is cleared as it is
    // read. One change of score thus opens one pop-up.
    if (std::exchange(tells_score_, false)) CallLater(&UIPlaneWarMainPanel::TellScore, kUntilDrawn);
  }
  void TellScore() { Open(panels::AirshipBattleJiesuanPanel); }

  void Redraw() {
    const PlaneWarState& state = Airships::State();
    const auto& main = state.mainNetData;
    const auto level = state.planeData.planeTempDatas;
    // Events may come before the data is complete. Without the ship's row or the main data nothing
    // is drawn, and the next refresh tries again. ShowBoxes relies on this check.
    if (!main || !level) return;
    // While an opponent is sought, it is away.
    if (!state.IsClickMatch) ShowPlaneModel(state.planeData, {this, &UIPlaneWarMainPanel::OnShipStands});
    name_->SetText(TextOf(level->key));
    part::ShowStars(stars_->node(), level->star);
    power_->SetText(Format("{0:N0}", state.planeData.power));
    // Talent types count from 1 and the labels from 0, so type 1 goes to talents_[0]. The number
    // of labels in the layout decides how many types are shown.
    for (int32_t talent = 1; talent <= std::ssize(talents_); ++talent)
      talents_[static_cast<size_t>(talent - 1)]->SetText(Join(state.planeData.GetTalentNumByType(talent)));
    // A rank below 1 means there is no place to show, so a dash stands in for the number.
    rank_->SetText(main->rank < 1 ? "–" : Format("{0:N0}", main->rank));
    score_->SetText(Format("{0:N0}", main->score));
    part::ShowCount(fuel_, main->physical, Constants().physicalMax);
    season_->Show(Deadline::At(state.startActivityTime), Deadline::At(state.endActivityTime));
    ShowBoxes();
    ShowFittings();
  }

  // The table has a value for each number of fights; further ones change nothing.
  static float FillAfter(int32_t fights) {
    const auto& steps = Constants().progressBar;
    // An empty table has to leave here, as the clamp below would get an upper bound of -1. With
    // six values the last index is 5, so 9 fights read the same value as 5.
    if (steps.empty()) return 0;
    const auto last = static_cast<int32_t>(steps.size()) - 1;
    return Ratio(steps[static_cast<size_t>(std::clamp(fights, 0, last))], kWholeShare);
  }

  void ShowBoxes() {
    const auto& main = *Airships::State().mainNetData;
    // Needs and rewards are two lists matched by position: the first need belongs to the first
    // reward. The shorter list decides how many boxes there are.
    const auto needs = Split(Constants().challengeNum, ',', EmptyPieces::Dropped);
    const Rewards rewards = Rewards::Parse(Constants().challengeReward, '|');
    std::vector<RewardLine> boxes;
    for (size_t i = 0; i < needs.size() && i < rewards.size(); ++i) {
      const int32_t need = ParseNumber<int32_t>(needs[i]).value_or(0);
      const auto task = FirstWhere(ItemsOf(main.crossPlaneTaskList),
                                   [need](const auto& one) { return one->rewardId == need; });
      // A box without a task is treated like one in state 0: both flags are false. State 1 gives
      // true and false, which is reached but not collected, and state 2 gives true and true.
      constexpr int32_t kOpen = 0, kCollected = 2;
      boxes.push_back(
          {.id = need,
           .rewards = {rewards[i]},
           .state = RewardLine::StateOf(task && task->state != kOpen, task && task->state == kCollected),
           .need = need});
    }
    boxes_->Show(main.dareNum, boxes, FillAfter(main.dareNum));
    // The last box's need serves as the day's goal, so the table should list needs in rising
    // order. With a last need of 20, 12 fights show as 12 of 20 and 25 fights as 20 of 20. Without
    // boxes both numbers are 0.
    const int64_t most = boxes.empty() ? 0 : boxes.back().need;
    fights_->SetText(TextOf("airShip6", std::min<int64_t>(main.dareNum, most), most));
  }

  void ShowFittings() {
    const PlaneWarState& state = Airships::State();
    // Equipment has its own data, which may be absent while the main data is there. The crew and
    // parts then stay as they are, and the rest of the panel is still drawn.
    if (!state.equipmentNetData) return;
    crew_->SetInfoList(Airships::SavedCrew(), hero_);
    PlaneParts slots;
    // This order is the order of the cells, as all three kinds share one grid. Maxima of 1, 2 and
    // 3 ask for the main gun first, then two side guns, then three pieces of armour. OnPart reads
    // the kind from the cell, not from its position.
    const std::pair<PlaneEquipmentType, int32_t> kinds[] = {
        {PlaneEquipmentType::MAIN_GUN, Constants().mainGunMax},
        {PlaneEquipmentType::SECOND_GUN, Constants().auxiliarGunMax},
        {PlaneEquipmentType::THIRD_GUN, Constants().armorMax}};  // which is armour
    for (const auto& [kind, count] : kinds) {
      const PlaneParts some = state.planeData.GetEquipmentByType(static_cast<int32_t>(kind), count);
      slots.insert(slots.end(), some.begin(), some.end());
    }
    parts_->SetInfoList(slots, part_);
  }

  static bool HasFuel() { return Airships::State().mainNetData->physical >= Constants().physicalDeduction; }
  Routine BuyFuel() {
    // The daily limit comes before the question, so nobody is asked to agree to a purchase that
    // would then be refused.
    if (Airships::State().mainNetData->physicalBuyTime >= Constants().physicalDailyNum) {
      Toast("airShip128");
      co_return;
    }
    const Cost price = PriceIn(Constants().physicalPrice);
    const auto asking = Ask(TextOf("airShip41"), price);
    const bool agreed = co_await asking;
    // The answer can take any length of time, so the season and the fuel are looked at again after
    // it. The price is checked only once the player has agreed.
    if (!agreed || !Airships::CheckActivityOpen()) co_return;
    if (HasFuel()) {  // some has come meanwhile
      Search();
      co_return;
    }
    if (!price.Check()) co_return;
    CrossplaneCGMessage::CG_Buy_physical(true, RequestEnded(&Scope(), [this](const RequestEnd& end) {
                                           // The search waits for the purchase to be done. Any
                                           // other ending leaves the player on the panel with no
                                           // search begun.
                                           if (end == RequestEnd::Done) Search();
                                         }));
  }

  // The longer the better the player is.
  void Search() {
    // The score picks the row with the waiting bounds. They are in milliseconds and lose their
    // fraction: 5500 becomes 5 seconds. Without a row both bounds are 0.
    const auto band = Airships::GetShipCodeTemplate(Airships::State().mainNetData->score);
    const auto seconds = [](int64_t milliseconds) { return static_cast<int32_t>(milliseconds / 1000); };
    Airships::BeginMatch();
    // A failed match comes back here for another try. An old success must not remain, or
    // FightWhenReady could pair it with a message from a different match.
    matched_ = false;
    // The handle is kept so that OnPause can stop the take-off midway.
    taking_off_ =
        StartRoutine(TakeOff(band ? seconds(band->waitTimeDown) : 0, band ? seconds(band->waitTimeTop) : 0));
  }
  Routine TakeOff(int32_t least, int32_t most) {
    if (!search_->node().IsActive()) {  // otherwise it has left already
      // The token lives until the end of this block, so touches are held off during the exit
      // animation and allowed again before the search starts.
      const BlockToken block = BlockTouches();
      PlayExitAnim();
      co_await RealSeconds(PLAN_EXIT_ANIMATION_TIME);
    }
    search_->Start(least, most);
  }
  void OnMatch(int32_t step) {
    // A result can arrive after the player has cancelled, and is then dropped. Otherwise Fail
    // searches again, Success waits for the fight's message, and any other step gives up.
    if (!Airships::State().IsClickMatch) return;
    if (step == Airships::Fail) return Search();
    if (step != Airships::Success) return search_->GiveUp();
    matched_ = true;
    FightWhenReady();
  }
  // The match and its fight come in either order.
  void FightWhenReady() {
    // Both events call this. If the message comes first, matched_ is still false and nothing
    // happens, and OnMatch calls again once the result is in.
    if (matched_ && Airships::State().AirfightPVPMsg) search_->ShowFound();
  }
  void Fight() {
    Airships::EndMatch();
    // The message is read without a check, since ShowFound, which leads here, is called only when
    // it is present.
    PvpDataCenter::SetPvpBattleInfo(*Airships::State().AirfightPVPMsg);
  }
  void EndSearch() {
    // The ship comes back only if CancelMatch reports true, so calling this with no search running
    // changes nothing on screen. The empty callback means this return doesn't set off the score
    // pop-up.
    if (Airships::CancelMatch()) ShowPlaneModel(Airships::State().planeData, {});
  }

  // The first flag says that a match succeeded and its fight is awaited, the second that the score
  // pop-up is still owed.
  bool matched_ = false, tells_score_ = false;
  Shared<RoutineRun> taking_off_;
  int32_t why_ = Airships::SELF_OPEN;  // the reason that goes with the next request
  Field<UILabel> name_{"shipName"}, power_{"power"}, rank_{"rank"}, score_{"score"}, fuel_{"fuelNum"},
      fights_{"fightsToday"};
  Field<std::vector<Ref<UILabel>>> talents_{"talents"};
  Field<UIWidget> stars_{"stars"};
  Field<SeasonClock> season_{"season"};
  Field<RewardBar> boxes_{"rewardBar"};
  Field<UISuperGrid> crew_{"crew"}, parts_{"parts"};
  Field<UIChooseHeroItem> hero_{"heroItem"};
  Field<PartItem> part_{"shipPart"};
  Field<OpponentSearch> search_{"search"};
};

// How the score has moved since the player was last here.
class UIPlaneWarScoreChangePanel : public PanelOf<panels::AirshipBattleJiesuanPanel> {
 public:
  void OnOpen() override {
    const auto& main = Airships::State().mainNetData;
    // This panel sends no request of its own. Without main data the labels keep what they had.
    if (!main) return;
    score_->SetText(Format("{0:N0}", main->score));
    const int32_t change = main->changeScore;
    // A gain needs its plus added, while a loss brings its own minus: 15 becomes +15 and -8 stays
    // -8. Zero would count as a gain, but the main panel doesn't open this one for it.
    change_->SetText(
        MUtils::Colored(change < 0 ? palette::kLack : palette::kGain, Join(change < 0 ? "" : "+", change)));
  }

 private:
  Field<UILabel> score_{"score"}, change_{"change"};
};

const PanelClass<UIPlaneWarMainPanel, &UIPlaneWarMainPanel::OnFight, &UIPlaneWarMainPanel::OnCrew,
                 &UIPlaneWarMainPanel::OnTalents, &UIPlaneWarMainPanel::OnStarUp,
                 &UIPlaneWarMainPanel::OnRanking, &UIPlaneWarMainPanel::OnReports,
                 &UIPlaneWarMainPanel::OnShop, &UIPlaneWarMainPanel::OnShip, &UIPlaneWarMainPanel::OnFuel>
    kMainPanel(panels::AirshipMainPanel);
const PanelClass<UIPlaneWarScoreChangePanel> kScorePanel(panels::AirshipBattleJiesuanPanel);
// After a first visit, which has told of the attacks.
const PanelSample kMainSample(panels::AirshipMainPanel,
                              {.player = "collector", .before = [] {
                                 CrossplaneCGMessage::CG_Show_CrossPlane_Info(Airships::SELF_OPEN);
                               }});
const PanelSample kScoreSample(panels::AirshipBattleJiesuanPanel,
                               {.player = "veteran", .before = [] {
                                  // The score panel only reads the shared state, so the data is
                                  // requested before it opens.
                                  CrossplaneCGMessage::CG_Show_CrossPlane_Info(Airships::UPDATEDATA);
                                }});

constexpr city::TimedEvent kRiftWarEvents[] = {
    {.function = EmFunctionID::PlaneWar,
     .left = [] { return Airships::State().endActivityTime - ServerNow(); },
     .served =
         "CrossPlane_DailyChallenges,CrossPlane_ChallengesReward,CrossPlane_Equipment,CrossPlane_Talent"}};
const city::TimedEvents kRiftWarListed(kRiftWarEvents);

}  // namespace
}  // namespace game::plane_war
