/*
 * Shows the ladder with its rivals, ranking and rewards, and the two panels that tell of a
 * promotion and a new season. The main panel sets up its lists, watches the ladder's data and then
 * asks for all of it; each answer redraws its part from the shared state in LadderDataCenter. Taps
 * to fight, applaud, refresh or collect only send requests, and the screen changes when new data
 * arrives. The match info matters most: it brings the rivals, may close the panel and decides
 * which news is told. Ranks are found by points, through the rows of the dans.
 */
#include <algorithm>

#include "data/formation/duellists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/profiles/other_player_data_center.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "data_types/LadderMatchInfo.h"
#include "data_types/LadderMatchRank.h"
#include "data_types/LadderMatchRefreshInfo.h"
#include "data_types/LadderMatchShowAward.h"
#include "engine/ui/play_sound.h"
#include "features/ladder/ladder_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UILadderMatchPanel.h"
#include "panels/UILadderMatchPanel_GoHigher.h"
#include "panels/UILadderMatchPanel_NewSeason.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/heroes.h"
#include "tables/rows/ladder.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/price.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/model.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/season_clock.h"

namespace game::ladder {
namespace {

using Ladder = LadderDataCenter;
using Line = LadderMatchRewardData;

// Tells the player why, if not.
bool MayPlay() {
  // Tested first, so that a closed ladder is named as the reason rather than a lack of matches.
  if (!Ladder::IsCheckLadderMatchOpen()) {
    Toast("LadderMatch_DontOpen");
    return false;
  }
  if (Ladder::GetLadderMatchInfo()->surplusChallengeTime > 0) return true;
  Toast("Fb_Wave_FightTimes_NotEnough");
  return false;
}

// A rival whom the player may fight once.
class LadderRivalItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto rival = Data<LadderMathRivalInfo>();
    const std::string name = SystemDataCenter::CombineLadderPlayerName(rival->name, rival->serverID);
    // A copy made for this view, so the record keeps its plain name without the server.
    PlayerLook look = PlayerLook::Of(*rival);
    look.name = name;
    player_->Show(look);
    medal_->SetHeadIconFrame(rival->roleKey);
    dan_->SetText(DanName(rival->integral));
    // Points without a dan leave the badge as it was.
    if (const auto dan = Ladder::GetDanVO(rival->integral)) badge_->SetTexture(dan->ladderPicture);
    // The rival's data has just the picture, so his hero is the first one in the table with the
    // same picture. Without a match the figure gets an empty name.
    const auto hero = FirstBy<&HeroTemplateVO::piture>(rival->image);  // of his portrait
    const std::string_view figure = hero ? ModelAssetOf(hero->model, /*niceModel=*/true) : "";
    // The cell is filled again at every redraw of the list; loading only on a change spares a
    // model that already stands there.
    if (figure != figure_->AssetName()) figure_->Load(figure);
    awards_->ShowAwards(rival->rewardList);
    // Any other status shows neither the button to fight nor the mark of the beaten.
    constexpr int32_t kBeaten = 0, kWaiting = 1;
    challenge_->SetActive(rival->status == kWaiting);
    beaten_->SetActive(rival->status == kBeaten);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    const auto rival = Data<LadderMathRivalInfo>();
    OtherPlayerDataCenter::RequireOtherPlayInfoInLadderMatch(rival->roleKey, rival->serverID);
  }
  void GoToFight() {
    // MayPlay has already told the player why not, so nothing is said here.
    if (!MayPlay()) return;
    const auto rival = Data<LadderMathRivalInfo>();
    // BeginFight is given the ladder as the panel to come back to.
    LadderMatchCGMessage::CG_Ladder_Challenge(rival->roleKey, rival->serverID, true,
                                              BeginFight({.back = {panels::UILadderMatchPanel}}));
  }

 private:
  Field<PlayerTag> player_{"player"};
  Field<HeadIconFrameCtrl> medal_{"headFrameCtrl"};
  Field<UILabel> dan_{"dan"};
  Field<UITextureCtrl> badge_{"rivalBadge"};
  Field<UIModel> figure_{"figure"};
  Field<AwardGridCtrl> awards_{"awards"};
  Field<Node> challenge_{"challenge"}, beaten_{"beaten"};
};

// One of the best three, whom everybody may applaud.
class LadderStarItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto star = Data<LadderMatchRank>();
    rank_->SetRank(star->ranking);
    PlayerLook look = PlayerLook::Of(*star);
    look.vip = 0;  // the name needs the room
    player_->Show(look);
    part::Write(applause_, {star->kneelNum});
    // The button goes by the player's own record of applause, not by the count, which includes
    // everybody's.
    const bool done = Ladder::HasApplauded(star->rolekey);
    applaud_->SetIsEnabled(!done);
  }
  void OnDianZanClick() {  // on "applaud"
    const auto star = Data<LadderMatchRank>();
    LadderMatchCGMessage::CG_Kneel(star->rolekey, star->serverID, star->serverName, true);
  }

 private:
  Field<RankMark> rank_{"rank"};
  Field<PlayerTag> player_{"player"};
  Field<UILabel> applause_{"applause"};
  Field<UIButton3> applaud_{"applaud"};
};

// The ladder: rivals to fight, the ranking and the rewards. The points of won matches lift the player from
// one rank, here called a dan, to the next.
class UILadderMatchPanel : public PanelOf<panels::UILadderMatchPanel> {
 public:
  void OnOpen() override {
    // Comes before the watching and asking below, which work on the ladder's data.
    Ladder::InitData();
    tabs_->SelectTab(0);
    ranking_->onTap = [](const Shared<MessageRecord>& entry) {
      const auto player = entry.As<LadderMatchRank>();
      OtherPlayerDataCenter::RequireOtherPlayInfoInLadderMatch(player->rolekey, player->serverID);
    };
    for (RewardList* list : {honours_.Get(), promotions_.Get()}) {
      // A single line claims just its own id; the buttons for all of them go through ClaimAll.
      list->onCollect = [](const RewardLine& line) { Claim({line.id}); };
    }
    // Promotions and dans belong to a rank and show its badge, places show a crown, and honours
    // need no picture of this kind.
    for (RewardList* list : {promotions_.Get(), dans_.Get()}) list->onRow = ShowBadge;
    places_->onRow = ShowCrown;
    Watch(EmDataType::LadderMatchInfo, &UILadderMatchPanel::ShowMatch);
    Watch(EmDataType::LadderMatchRefreshInfo, &UILadderMatchPanel::ShowRivals);
    // Watches the match info too, because the player's own line shows his current points, which
    // can change without a new ranking.
    Watch({EmDataType::LadderMatchRank, EmDataType::LadderMatchInfo}, &UILadderMatchPanel::ShowRanking);
    Watch(EmDataType::LadderMatchShowAward, &UILadderMatchPanel::ShowRewards);
    // Asks last, when the handlers above are in place to draw the answers.
    AskWith(&UILadderMatchPanel::Ask);
  }

  KXTask<> OnRefreshBtnClick() {
    if (!Ladder::GetLadderMatchInfo()) co_return Ask();  // the first answer was refused
    // A refresh also needs a match left to play, since new rivals would be of no use without one.
    if (!MayPlay()) co_return;
    // Kept for comparison after the question; the control may show another price by then.
    const Cost price = price_->cost();
    if (!price.Check()) co_return;
    const auto asking = AskForGems(TextOf("LadderMatch_RefreshQuestion"), price);
    const bool agreed = co_await asking;
    // The price can change while the question is open, for ShowRivals sets it anew with each
    // update. If the player agreed to 20 and it now stands at 40, nothing is sent, so he pays no
    // price he has not seen.
    if (agreed && price == price_->cost()) Ladder::RefreshRivals();
  }
  void OnAllHonours() { ClaimAll(Line::kHonour); }
  void OnAllPromotions() { ClaimAll(Line::kPromotion); }

 private:
  void Ask() {
    // One request for each kind of data that OnOpen watches: the match, the ranking and the
    // rewards.
    LadderMatchCGMessage::CG_Show_Ladder_Match_Info(true);
    LadderMatchCGMessage::CG_Show_Ladder_Match_Rank(true);
    LadderMatchCGMessage::CG_Ladder_Match_Show_Reward(true);
  }

  static void Claim(const std::vector<int32_t>& rewards) {
    LadderMatchCGMessage::CG_Ladder_Match_Get_Reward(rewards, true);
  }
  static void ClaimAll(Line::Type type) {
    const auto rewards = Ladder::GetCurCanGetReward(type);
    // All the ids go out in one request. An empty list is answered with a toast, and no request is
    // sent.
    rewards.empty() ? Toast("LabberHonor_Not_Get_Award") : Claim(rewards);
  }

  static void ShowBadge(const RewardLine& line, Node& row) {
    // The condition of such a reward is the id of a dan, which leads to the picture.
    const auto dan = LadderDanTemplateVODataCenter::GetTemplateVO(
        line.entry.As<Line>()->localData->rewardConditions, true);
    // Hidden children are searched as well, so the picture is found while it or its parent is
    // switched off.
    if (dan) row.GetComponentInChildren<UITextureCtrl>(Inactive::Include)->SetTexture(dan->ladderPicture);
  }

  // What the place puts on the portrait.
  static void ShowCrown(const RewardLine& line, Node& row) {
    const auto crown =
        RankPictureTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(line.place), false);
    // A place without a row in the table gets image 0, so the control is set for every row.
    part::ShowImage(row.GetComponentInChildren<UIImageCtrl>(Inactive::Include),
                    crown ? crown->rankPictureID : 0);
  }

  void ShowMatch() {
    // Runs with every update, so a ladder that closes while the panel is open closes the panel
    // too.
    if (!Ladder::IsCheckLadderMatchOpen()) {
      Toast("LadderMatch_DontOpen");
      return ClosePanel();
    }
    const auto info = Ladder::GetLadderMatchInfo();
    const auto dan = Ladder::GetMyDanVO(), next = Ladder::GetMyNextDanVO();
    // The rows are used unchecked below, so nothing is drawn until all three are there.
    if (!info || !dan || !next) return;
    TellNews();
    // The same standing appears in four places of the panel.
    for (UILabel* label : {standing_.Get(), dan_now_.Get(), place_now_.Get(), own_dan_.Get()})
      label->SetText(OwnStanding());
    for (UITextureCtrl* badge : {badge_.Get(), own_badge_.Get()}) badge->SetTexture(dan->ladderPicture);
    // The bar measures all the player's points against those the next dan asks for, not just the
    // points since the last one: 300 of 400 fill three quarters.
    const int32_t goal = next->ladderIntegral;
    progress_->SetValue(Ratio(info->integral, goal), false);
    // At the top GetMyNextDanVO gives the same row as GetMyDanVO, so the pointers tell. A count
    // towards a goal would make no sense there.
    if (next == dan) {  // the highest, which leads to no other
      points_->SetText(Format("{0:N0}", info->integral));
    } else {
      part::ShowCount(points_, info->integral, goal);
    }
    power_->SetText(Format("{0:N0}", DuellistsPower()));
    matches_->SetText(Join(info->surplusChallengeTime));
    for (UILabel* label : {medals_.Get(), honour_medals_.Get()}) label->SetText(Join(info->medalDay));
    clock_->Show({}, info->surplusTime);
    // The rivals come within the match info, so they have to be drawn again with it.
    ShowRivals();
    ShowRewards();
  }
  // The second waits until the first is closed.
  static void TellNews() {
    const auto tell_of_season = [] {
      if (Ladder::TakeNewSeason()) Open(panels::UILadderMatchPanel_NewSeason);
    };
    // Without a promotion the season's news comes at once. Otherwise TakeNewSeason is not called
    // until the first panel closes, which keeps the two from lying on each other.
    if (!Ladder::TakeDanUp()) return tell_of_season();
    Open(panels::UILadderMatchPanel_GoHigher);
    WhenPanelCloses(panels::UILadderMatchPanel_GoHigher, tell_of_season);
  }

  void ShowRivals() {
    const auto info = Ladder::GetLadderMatchInfo();
    if (!info) return;
    auto rivals = ItemsOf(info->rivalInfo);
    // The weakest rival comes first. The sort is stable, so rivals of equal power keep the order
    // of the list and do not jump about between updates.
    std::ranges::stable_sort(rivals, {}, [](const auto& rival) { return rival->fightPower; });
    rivals_->SetInfoList(rivals, rival_);
    // The price depends on how often the player has refreshed. OnRefreshBtnClick reads it back
    // from this control.
    price_->Show(RefreshCost(info->refTime));
    // The number may fall below 0 once more refreshes were made than are free; -2 is shown as 0.
    free_->SetText(TextOf("LadderMatch_RemainFreeCount", std::max(FreeRefreshes(info->refTime), 0)));
    const Deadline pause = Ladder::State().refreshCdTime;
    // While the pause lasts, the button is off and the countdown visible; afterwards it is the
    // other way round.
    refresh_->SetIsEnabled(pause.Passed());
    pause_->node().SetActive(!pause.Passed());
    pause_->StartCountDown(pause);
  }

  void ShowRanking() {
    const auto data = Ladder::GetRankData();
    if (!data) return;
    const auto ranked = MakeShared<List<Shared<LadderMatchRank>>>();
    for (const auto& entry : ItemsOf(data->ladderMatchRankList)) {
      // Names are changed on copies. The stored entries are drawn again at the next update, and a
      // name changed in place would get its server a second time.
      LadderMatchRank& shown = *ranked->emplace_back(MakeShared<LadderMatchRank>(*entry));
      if (entry->serverID > 0)
        shown.name = SystemDataCenter::CombineLadderPlayerName(entry->name, entry->serverID);
    }
    ranking_->Show(ranked, &LadderMatchRank::integral,
                   [](const LadderMatchRank& entry) { return DanName(entry.integral); });
    const int32_t points = Ladder::State().curIntegral;
    // A rank below 0 has no place to show, so the text names the length of the list instead: with
    // 100 entries it is given 100.
    if (data->rank < 0) {  // below the places that are listed
      ranking_->ShowOwn(TextOf("UILadderMatchPanel_FuzzyRank", ranked->size()), points, DanName(points));
    } else {
      ranking_->ShowOwn(data->rank, points);
    }
    constexpr size_t kStars = 3;
    auto stars = ItemsOf(data->ladderMatchRankList);
    // Relies on the list starting with the best. The smaller number is taken because resize would
    // otherwise add empty entries: two players stay two, fifty become three.
    stars.resize(std::min(stars.size(), kStars));
    stars_->SetInfoList(stars, star_);
  }

  void ShowRewards() {
    honours_->Show(RewardsOf(Line::kHonour));
    promotions_->Show(RewardsOf(Line::kPromotion));
    places_->Show(RewardsOf(Line::kRank));
    auto dans = RewardsOf(Line::kDan);
    // Turned round on a copy of its own, so that this list starts with the last dan.
    std::ranges::reverse(dans);
    dans_->Show(std::move(dans));
    // The second entry takes its type from the first, which therefore spells out std::tuple.
    for (const auto& [type, dot, collect] :
         {std::tuple(Line::kHonour, honours_dot_.Get(), all_honours_.Get()),
          {Line::kPromotion, promotions_dot_.Get(), all_promotions_.Get()}}) {
      // The same test as in ClaimAll, so dot and button agree with what a claim would send.
      const bool waits = !Ladder::GetCurCanGetReward(type).empty();
      dot->SetActive(waits);
      collect->SetIsEnabled(waits);
    }
  }

  Field<UITabCtrl> tabs_{"tabs"};
  Field<UILabel> standing_{"standing"}, points_{"points"}, power_{"power"}, matches_{"matches"},
      medals_{"medals"};
  Field<UILabel> honour_medals_{"honourMedals"}, dan_now_{"danNow"}, place_now_{"placeNow"},
      own_dan_{"ownDan"};
  Field<UITextureCtrl> badge_{"badge"}, own_badge_{"ownBadge"};
  Field<UIProgressBar> progress_{"progress"};
  Field<SeasonClock> clock_{"season"};
  Field<UISuperGrid> rivals_{"rivals"}, stars_{"bestThree"};
  // Handed to the grid with the list of rivals, as star_ is with the best three.
  Field<LadderRivalItem> rival_{"rival"};
  Field<LadderStarItem> star_{"star"};
  // Also holds the price that a refresh will cost, not just its picture.
  Field<PriceCtrl> price_{"price"};
  Field<UILabel> free_{"free"};
  Field<UIButton3> refresh_{"refresh"};
  Field<UICountDownTimer> pause_{"pause"};
  Field<Ranking> ranking_{"ranking"};
  Field<UIButton3> all_honours_{"allHonours"}, all_promotions_{"allPromotions"};
  Field<Node> honours_dot_{"honoursDot"}, promotions_dot_{"promotionsDot"};
  Field<RewardList> honours_{"honours"}, promotions_{"promotions"}, places_{"places"}, dans_{"dans"};
};

// Tells the player which dan he has.
template <const auto& id>
class DanPanel : public PanelOf<id> {
 protected:
  void Show(std::string_view key) {
    const auto dan = Ladder::GetMyDanVO();
    // Without a dan the badge and the message stay as the panel came.
    if (!dan) return;
    badge->SetTexture(dan->ladderPicture);
    // The key's text takes the name of the dan as its parameter.
    message->SetText(TextOf(key, TextOf(dan->ladderNameID)));
  }

 private:
  Field<UITextureCtrl> badge{"badge"};
  Field<UILabel> message{"message"};
};

// Tells of a promotion, with what the new rank brings and what the next one would.
class LadderDanUpPanel : public DanPanel<panels::UILadderMatchPanel_GoHigher> {
 public:
  void OnOpen() override {
    Show("LadderMatch_UpDanTip");
    const auto dan = Ladder::GetMyDanVO(), next = Ladder::GetMyNextDanVO();
    // The message above is shown even if the rewards cannot be.
    if (!dan || !next) return;
    now_->ShowAwards(RewardsOfDan(dan->ladderID).ToRewardData());
    // At the highest dan both rows are the same, and the part about the next one is hidden;
    // filling it below then does no harm.
    higher_->SetActive(next != dan);
    next_->ShowAwards(RewardsOfDan(next->ladderID).ToRewardData());
  }

 private:
  Field<AwardGridCtrl> now_{"rewardsNow"}, next_{"rewardsNext"};
  Field<Node> higher_{"higher"};
};

// Tells that a new season has begun, and at which rank.
class LadderNewSeasonPanel : public DanPanel<panels::UILadderMatchPanel_NewSeason> {
 public:
  void OnOpen() override { Show("LadderMatch_NewOpenTip"); }
};

// GoToFight belongs to the button in the cell, while a tap on the cell itself goes to OnClick and
// asks about the player.
const ComponentClass<LadderRivalItem, &LadderRivalItem::GoToFight> kRivalClass;
const ComponentClass<LadderStarItem, &LadderStarItem::OnDianZanClick> kStarClass;
const PanelClass<UILadderMatchPanel, &UILadderMatchPanel::OnRefreshBtnClick,
                 &UILadderMatchPanel::OnAllHonours, &UILadderMatchPanel::OnAllPromotions>
    kLadderPanel(panels::UILadderMatchPanel);
const PanelClass<LadderDanUpPanel> kDanUp(panels::UILadderMatchPanel_GoHigher);
const PanelClass<LadderNewSeasonPanel> kNewSeason(panels::UILadderMatchPanel_NewSeason);

void AskForLadder() {
  // The samples open without the ladder's own OnOpen before them, so the data is set up here. Both
  // small panels need the match info to know the player's dan.
  Ladder::InitData();
  LadderMatchCGMessage::CG_Show_Ladder_Match_Info();
}
const PanelSample kDanUpSample(panels::UILadderMatchPanel_GoHigher,
                               {.player = "veteran", .before = AskForLadder});
const PanelSample kSeasonSample(panels::UILadderMatchPanel_NewSeason,
                                {.player = "veteran", .before = AskForLadder});
const PanelSample kLadderSample(panels::UILadderMatchPanel,
                                {.player = "veteran", .before = AskForLadder, .args = [] {
                                   Ladder::TakeNewSeason();  // its news would lie above the ladder
                                   return Args{};
                                 }});

}  // namespace
}  // namespace game::ladder
