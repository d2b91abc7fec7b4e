/*
 * Runs the two panels of the battle for scores: one with the player's opponent and past fights,
 * the other with the contenders, and each can open the other. Both request the answer of the score
 * stage, and redraw from what `WorldStars` holds when the data update is announced. `Scores` is
 * the way to that answer and may give null, so the panels also have to draw without it. The
 * functions at the end do the sums and the order of the contenders, and know nothing of the
 * panels.
 */
#include <algorithm>
#include <cmath>

#include "data/formation/common_formation.h"
#include "data/heroes/hero_data.h"
#include "data/heroes/hero_skins.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/role/server_label.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "enums/modes.h"
#include "features/all_star/championship.h"
#include "features/all_star/duels.h"
#include "features/all_star/own_team.h"
#include "features/all_star/popularity.h"
#include "features/all_star/scores.h"
#include "features/all_star/star_player.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServAllStarOtherPlayerShowPanel.h"
#include "panels/CrossServAllStarScorebattle_Battle.h"
#include "panels/CrossServAllStarScorebattle_Rank.h"
#include "panels/CrossServerAllStarEntranceUIpanel.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/live_values.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

// The numbers are compared by order and also end the keys of the texts,
// "CrossServerAllStar_period_1" to "CrossServerAllStar_period_4", so they can't be renumbered
// alone.
enum Pairing : int32_t { kMatching = 1, kWaiting, kFighting, kEnded };  // how far the present fight is

// Gives null when the answer held for the stage isn't of this type, so the caller has to test it.
Shared<GC_Cross_Scorebattle_msg_Msg> Scores() {
  const auto answer = WorldStars::GetDataByStatus(Stage::CSASS_Scorebattle, false);
  return answer.Is<GC_Cross_Scorebattle_msg_Msg>() ? answer.As<GC_Cross_Scorebattle_msg_Msg>() : nullptr;
}

// The answer carries the opponent as single fields; this gathers them into the type that
// `StarPlayer` draws, with one hero in the list. His VIP level isn't part of it and is handed to
// `ShowStar` separately.
Shared<AllStarRoleInfo> OpponentOf(const GC_Cross_Scorebattle_msg_Msg& state) {
  const auto opponent = MakeShared<AllStarRoleInfo>();
  opponent->roleKey = state.targetUid;
  opponent->roleName = state.targetName;
  opponent->image = state.targetImage;
  opponent->serverId = state.targetServerId;
  opponent->battlevalue = state.targetFightPower;
  opponent->popularity = state.targetPop;
  const auto hero = opponent->heroInfoList->emplace_back(MakeShared<ArenaHeroInfo>());
  hero->heroId = state.targetHeroId;
  hero->skinId = state.targetSkinId;
  return opponent;
}

// The player with the team that he has set, or else with that of the campaign.
Shared<CrossArenaRankBean> OwnCard() {
  const auto card = MakeShared<CrossArenaRankBean>();
  const auto& role = RoleDataCenter::Info();
  // A power above 0 tells that a team has been set for this championship.
  const bool set = CommonFormation::GetFormationPower(CommonFormation::CrossServAllStarFormationTag) > 0;
  card->roleId = role.roleKey;
  card->name = role.name;
  card->fight = OwnPower();
  const auto hero = CommonFormation::GetFormationFirstHeroData(
      set ? CommonFormation::CrossServAllStarFormationTag : CommonFormation::BattleFormationTag);
  // Without a first hero the card still has name and power, and its hero and skin stay at their
  // defaults.
  if (!hero) return card;
  card->heroId = hero->heroTmpl->heroID;
  card->skinId = HeroSkins::ShownSkinOf(hero);
  return card;
}

// Five opponents in a row. The server fights with the player's team.
class CrossServAllStarScorebattle_Battle : public PanelOf<panels::CrossServAllStarScorebattle_Battle> {
 public:
  // The casts in both callbacks rely on lines whose entry is a `CrossWarLogBean`, the type from
  // which `ShowFights` makes them.
  void OnOpen() override {
    fights_->onReplay = [](const DuelLine& line) {
      ReplayForScores(*line.entry.As<CrossWarLogBean>(),
                      {.panel = panels::CrossServAllStarScorebattle_Battle,
                       .below = panels::CrossServerAllStarEntranceUIpanel});
    };
    fights_->onTap = [](const DuelLine& line) {
      profiles::Open(line.entry.As<CrossWarLogBean>()->targetRoleKey, OtherPlayerInfoType::CrossServ);
    };
    AskWith(&CrossServAllStarScorebattle_Battle::Ask);
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarScorebattle_Battle::Redraw);
  }
  void OnClickFightTeam() {
    SetTeam(Section::CSASSUI_Scorebattle, {this, &CrossServAllStarScorebattle_Battle::OnTeam});
  }
  void OnClickScoreMain() {
    ClosePanel();
    Open(panels::CrossServAllStarScorebattle_Rank);
  }

 private:
  void Ask() { WorldStars::RequestDataByStatus(Stage::CSASS_Scorebattle); }
  // The list of the fights shows it, too.
  void OnTeam() {
    // Draws the new team at once from the local formation, then asks the server, whose answer
    // brings the list of fights up to date.
    Redraw();
    Ask();
  }
  // Works in two parts: up to the early return it can draw without an answer, with a score of 0
  // and no fights. What follows needs both the answer and the championship's constants.
  void Redraw() {
    const auto state = Scores();
    const auto rules = WorldStars::Constants();
    const auto own = OwnCard();
    // `OwnCard` knows nothing of popularity, which comes with the answer.
    if (state) own->popularity = state->myPop;
    own_->ShowStar(*own, RoleDataCenter::Info().vipLv);
    const bool runs = state && WorldStars::State().crtStatus == Stage::CSASS_Scorebattle;
    // While the server is still matching, or has named no target, the panel shows the sign for an
    // unknown opponent. Outside the score stage neither is shown.
    const bool known = runs && state->period > kMatching && state->targetUid != 0;
    opponent_->node().SetActive(known);
    unknown_->SetActive(runs && !known);
    if (known) opponent_->ShowStar(*OpponentOf(*state), state->targetVip);
    pairing_->SetActive(runs);
    score_->SetText(TextOf("interfaceId144", state ? state->myScore : 0));
    // Cleared first, so that the rise of an earlier answer doesn't stay when this one has none or
    // the method returns early.
    rise_->SetText("");
    ShowFights(state ? ItemsOf(state->warLogList) : List<Shared<CrossWarLogBean>>());
    if (!state || !rules) return;
    if (state->riseScore != 0) rise_->SetText(TextOf("WorldStar_Rise", ChangeText(0, state->riseScore)));
    const auto prize = PrizeOf(rules->pointMatchReward).ToRewardData();
    if (!prize->empty()) award_->SetRewardData(prize->front());

    const auto fought = static_cast<int32_t>(ItemsOf(state->warLogList).size());
    // Counts the fight that is to come: with 2 fought out of 5 it reads "3/5". The minimum keeps
    // it at "5/5" once the fifth is in the list.
    number_->SetText(TextOf("interfaceId139",
                            Join(std::min(fought + 1, rules->pointMatchNum), "/", rules->pointMatchNum)));
    // When the countdown has run out before a new answer comes, a fight that was under way is
    // shown as ended.
    const int32_t period = state->period == kFighting && state->countdown.Passed() ? kEnded : state->period;
    // The clamp keeps the key within the four texts; a period of 0 reads as 1.
    state_->SetText(
        TextOf(Join("CrossServerAllStar_period_", std::clamp<int32_t>(period, kMatching, kEnded))));
    left_->StartCountDown(state->countdown);
  }
  void ShowFights(List<Shared<CrossWarLogBean>> fights) {
    // Puts the latest round on top. Fights of the same round keep the order in which they came.
    std::ranges::stable_sort(fights, std::ranges::greater(), [](const auto& fight) { return fight->round; });
    std::vector<DuelLine> lines;
    for (const auto& fight : fights) {
      DuelLine line = DuelOf(fight, "", "target");
      for (PlayerLook& player : line.players) player.level = 0;  // the names need the room
      line.title = TextOf("AllStar32_WhatRound", fight->round);
      line.note = MUtils::GetTimeDescription(fight->battleTime);
      // A result of 1 is a win of the first side; another value gives the win to the second.
      line.winner = fight->result == 1 ? 0 : 1;
      // Judged by the scores and not by the winner: going from 100 to 85 marks a loss for that
      // side, and its mark reads "-15".
      line.losses = {fight->score < fight->lastScore, fight->targetScore < fight->targetLastScore};
      line.marks = {ChangeText(fight->lastScore, fight->score),
                    ChangeText(fight->targetLastScore, fight->targetScore)};
      line.hasReplay = true;
      lines.push_back(std::move(line));
    }
    fights_->Show(lines);
  }

  Field<StarPlayer> own_{"ownStar"}, opponent_{"opponentStar"};
  Field<Node> unknown_{"nobody"}, pairing_{"pairing"};
  Field<UILabel> score_{"ownScore"}, rise_{"rise"}, number_{"fightNumber"}, state_{"fightState"};
  Field<AwardCtrl> award_{"prize"};
  Field<UICountDownTimer> left_{"left"};
  Field<DuelList> fights_{"fights"};
};

// The score stage itself doesn't count as over; a later one does, by the order of `Stage`.
bool ScoresAreOver() { return WorldStars::State().crtStatus > Stage::CSASS_Scorebattle; }

// `OwnCard` fills `roleId` from the same key, so the card put in for a player who watches is
// recognized as his own too.
bool IsSelf(const CrossArenaRankBean& player) { return player.roleId == RoleDataCenter::Info().roleKey; }

// The colour of a bar that shows so many percent of the best score.
std::string_view StripOf(int32_t rate) {
  // The upper bounds belong to the lower colour: 40 is still green, 41 to 70 are gold, and 71 is
  // red.
  if (rate <= 40) return "ui/strip_green";
  return rate <= 70 ? "ui/strip_gold" : "ui/strip_red";
}

// One of the contenders with his score. A player who hasn't qualified stands among them as somebody who
// watches.
class ContenderItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto player = Data<CrossArenaRankBean>();
    star_->ShowStar(*player);
    const int32_t rate = ScoreRate(player->score, BestScore());
    // The bar takes a fraction, so 85 percent becomes 0.85.
    rate_->SetValue(static_cast<float>(rate) / 100, false);
    strip_->SetSprite(StripOf(rate));
    // Follows the rate, so players who share the best score are marked together.
    leads_->SetActive(rate >= 100);
    score_->SetText(TextOf("WorldStar_Points", player->score));
    rate_->node().SetActive(!OnlyWatches());
    own_->SetActive(IsSelf(*player));
    you_->SetText(TextOf(OnlyWatches() ? "WorldStar_YouWatch" : "ArenaRanked_You"));
    cheer_->SetActive(!OnlyWatches() && !ScoresAreOver());
  }
  void OnClick() override {
    // A tap does nothing before the score stage, nor on the player's own card when he merely
    // watches.
    if (WorldStars::State().crtStatus < Stage::CSASS_Scorebattle || OnlyWatches()) return;
    SoundClick(node(), kTapSound);
    Open(panels::CrossServAllStarOtherPlayerShowPanel, Data<CrossArenaRankBean>());
  }
  void OnClickInspireBtn() {
    // The button is hidden when the item is drawn after the stage, but the stage can end while it
    // is still on the screen.
    if (ScoresAreOver()) return Toast("interfaceId152");
    const auto player = Data<CrossArenaRankBean>();
    CheerFor(player->roleId, player->name);
  }

 private:
  // True for one card at most in meaning: the player's own, and there when he isn't among the
  // contenders.
  bool OnlyWatches() const {
    return IsSelf(*Data<CrossArenaRankBean>()) && !WorldStars::SelfIsInScoreBattle();
  }
  // Looks through the list of the qualified and that of the latest answer, since the ranking may
  // be drawn from either. Without players it stays 0, for which `ScoreRate` gives 0.
  static int32_t BestScore() {
    int32_t best = 0;
    if (const auto players = WorldStars::GetScoreBattlePlayers()) {
      for (const auto& player : *players) best = std::max(best, player->score);
    }
    if (const auto state = Scores()) {
      for (const auto& player : ItemsOf(state->crossArenaRankBean)) best = std::max(best, player->score);
    }
    return best;
  }

  Field<StarPlayer> star_{"star"};
  Field<UIProgressBar> rate_{"progress"};
  Field<UISprite> strip_{"strip"};
  Field<UILabel> score_{"caption"}, you_{"you"};
  Field<Node> own_{"own"}, cheer_{"cheer"}, leads_{"leads"};
};

// The contenders, four at a time beside the player.
class CrossServAllStarScorebattle_Rank : public PanelOf<panels::CrossServAllStarScorebattle_Rank> {
 public:
  void OnOpen() override {
    // Opening the panel starts again with the strongest.
    first_ = 0;
    AskWith(&CrossServAllStarScorebattle_Rank::Ask);
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarScorebattle_Rank::Redraw);
  }
  void OnClickFightTeam() {
    SetTeam(Section::CSASSUI_Scorebattle, {this, &CrossServAllStarScorebattle_Rank::Ask});
  }
  void OnClickChangeShowBtn() {
    // Grows without a bound here, because `Contenders` wraps it round the list.
    first_ += kOthers;
    Redraw();
  }
  void OnClickFightReport() {
    // Tested first, so somebody who doesn't take part reads that and not that the stage hasn't
    // come.
    if (!WorldStars::SelfIsInScoreBattle()) return Toast("csaClickTips30");
    if (WorldStars::State().crtStatus < Stage::CSASS_Scorebattle) return Toast("csaClickTips65");
    ClosePanel();
    Open(panels::CrossServAllStarScorebattle_Battle);
  }

 private:
  void Ask() { WorldStars::RequestDataByStatus(Stage::CSASS_Scorebattle); }
  void Redraw() {
    const auto state = Scores();
    // Until the answer has players of its own, those known from the qualification are shown.
    const auto known = state && !ItemsOf(state->crossArenaRankBean).empty()
                           ? state->crossArenaRankBean
                           : WorldStars::GetScoreBattlePlayers();
    auto shown = Contenders(ItemsOf(known), RoleDataCenter::Info().roleKey, first_);
    const bool takes_part = WorldStars::SelfIsInScoreBattle();
    // `Contenders` finds no player of his own key in this case, so his card is put in by hand. He
    // then stands first just as a contender does.
    if (!takes_part) shown.insert(shown.begin(), OwnCard());
    players_->SetInfoList(shown, player_);
    for (Node* part : {arrival_.Get(), fights_.Get()}) part->SetActive(takes_part);
    // The team can be changed until the scores are over, whereas the two parts above stay for a
    // contender.
    team_->SetActive(takes_part && !ScoresAreOver());
    const auto rules = WorldStars::Constants();
    if (!rules) return;
    const auto prize = PrizeOf(rules->pointMatchReward).ToRewardData();
    if (!prize->empty()) award_->SetRewardData(prize->front());
  }

  size_t first_ = 0;
  Field<UISuperGrid> players_{"players"};
  Field<ContenderItem> player_{"contender"};
  Field<Node> arrival_{"arrival"}, team_{"team"}, fights_{"fights"};  // of those who take part
  Field<AwardCtrl> award_{"prize"};
};

const ComponentClass<ContenderItem, &ContenderItem::OnClickInspireBtn> kContenderClass;
const PanelClass<CrossServAllStarScorebattle_Battle, &CrossServAllStarScorebattle_Battle::OnClickFightTeam,
                 &CrossServAllStarScorebattle_Battle::OnClickScoreMain>
    kScoreBattle(panels::CrossServAllStarScorebattle_Battle);
const PanelClass<CrossServAllStarScorebattle_Rank, &CrossServAllStarScorebattle_Rank::OnClickFightTeam,
                 &CrossServAllStarScorebattle_Rank::OnClickChangeShowBtn,
                 &CrossServAllStarScorebattle_Rank::OnClickFightReport>
    kScoreRanking(panels::CrossServAllStarScorebattle_Rank);
const PanelSample kScoreSample(panels::CrossServAllStarScorebattle_Battle, {.player = "star4"});
const PanelSample kScoreRankSample(panels::CrossServAllStarScorebattle_Rank, {.player = "star4"});

}  // namespace

void ReplayForScores(const CrossWarLogBean& fight, WayBack back) {
  const int64_t own = RoleDataCenter::Info().roleKey;
  std::optional<bool> won;  // by the player, if he was in it
  // The result is told from the first side, so for the target it is turned round: with own key as
  // target and a result other than 1, both comparisons are false, and false equals false means he
  // won. For a fight between others `won` stays unset.
  if (own == fight.roleKey || own == fight.targetRoleKey) won = (own == fight.roleKey) == (fight.result == 1);
  Replay(EmBattleResultStatus::CROSS_ALLSTAR_SCORE_SUCC, fight.logId, std::move(back), won);
}

// The minus comes with the number itself: 100 to 130 gives "+30", 100 to 85 gives "-15", and no
// change gives "0".
std::string ChangeText(int32_t before, int32_t after) {
  return Join(after > before ? "+" : "", after - before);
}

// A best score of 0 or less gives 0 and is not divided by. Otherwise it rounds to the nearest
// whole: 2 of 3 gives 67. Under the usual rounding mode a half goes to the even number, so 1 of 8
// gives 12.
int32_t ScoreRate(int32_t score, int32_t best) {
  return best <= 0 ? 0
                   : static_cast<int32_t>(
                         std::nearbyint(static_cast<float>(score) * 100 / static_cast<float>(best)));
}

// Sorts by the strength of the team, not by score, and parts the player from the others, so that
// his place doesn't depend on `first`.
std::vector<Shared<CrossArenaRankBean>> Contenders(std::vector<Shared<CrossArenaRankBean>> players,
                                                   int64_t own, size_t first) {
  std::ranges::stable_sort(players, std::ranges::greater(), [](const auto& player) { return player->fight; });
  std::vector<Shared<CrossArenaRankBean>> shown, others;
  for (const auto& player : players) (player->roleId == own ? shown : others).push_back(player);
  // The page wraps round: with 6 others, `first` 4 shows numbers 4, 5, 0 and 1. With fewer than
  // four nobody is shown twice, and with none the loop doesn't run, so there is no remainder by
  // zero.
  for (size_t i = 0; i < std::min(kOthers, others.size()); ++i)
    shown.push_back(others[(first + i) % others.size()]);
  return shown;
}

}  // namespace game::all_star
