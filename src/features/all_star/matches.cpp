/*
 * Shows the knockout matches of the all-star contest as lists of the present round, as brackets,
 * as announcements, and as the single fights of one match. The panels ask for a section's rounds
 * or rely on what is stored, and redraw from WorldStars whenever CrossServAllStarDataUpdate comes
 * in, so they keep hardly any data of their own. Lists and brackets hand a chosen match to the
 * fights panel, which starts the replay and says where to return. The panels of the groups also
 * depend on AreaOf, which turns a match's group number into one of the area tabs.
 */
#include <algorithm>
#include <utility>

#include "data/formation/common_formation.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/server_label.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/modes.h"
#include "features/all_star/duels.h"
#include "features/all_star/own_team.h"
#include "features/all_star/popularity.h"
#include "features/all_star/rounds.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServAllStarPopularityRankingPanel.h"
#include "panels/CrossServerAllStarChampionshipsMatchPanel.h"
#include "panels/CrossServerAllStarChoiceScenePanel.h"
#include "panels/CrossServerAllStarEntranceUIpanel.h"
#include "panels/CrossServerAllStarExhibitionPanel.h"
#include "panels/CrossServerAllStarGroupPanel.h"
#include "panels/CrossServerAllStarGroupPhasePanel.h"
#include "panels/CrossServerAllStarGroupPhaseWarSituationPanel.h"
#include "panels/CrossServerAllStarGuessMainPanel.h"
#include "panels/CrossServerAllStarTheFinalPanel.h"
#include "panels/CrossServerAllStarViewFightPanel.h"
#include "shell/texts.h"
#include "tables/rows/all_star.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_row.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"

namespace game::all_star {
namespace {

constexpr int32_t kAreas = 4;  // the groups are played in four areas, each with a bracket of its own
constexpr Section kGroups = Section::CSASSUI_Teambattle, kFinal = Section::CSASSUI_Champoinbattle;

void ShowFights(const WorldMatch& match) { Open(panels::CrossServerAllStarViewFightPanel, match); }

// A match is the player's own if one of its players has his cross-server role key. HomeArea finds
// his tab with this, and the match list puts his match on top. The match must not be null.
bool IsOwnMatch(const WorldMatch& match) {
  return std::ranges::any_of(ItemsOf(match->allStarRoleList), [](const auto& player) {
    return player->roleKey == WorldStars::State().crossServRoleKey;
  });
}

// Turns the areas to the one where the player plays, once that is known. Then he stays where he looks.
class HomeArea {
 public:
  void Turn(UITabCtrl& areas) {
    const auto matches = WorldStars::GetPlayer16();
    // The order of the two tests matters: while no matches are known the flag stays unset, so a
    // later update can still turn the tab. It is set before SelectTab, so a redraw started by the
    // tab change returns here at once. A player without a match uses up his turn as well.
    if (matches.empty() || std::exchange(turned_, true)) return;
    const auto own = FirstWhere(matches, IsOwnMatch);
    // Areas count from 1 and tabs from 0: group 7 lies in area (7 - 1) / 4 + 1 = 2, which is tab
    // 1.
    if (own) areas.SelectTab(AreaOf(own->group) - 1);
  }

 private:
  // The panels replace the whole HomeArea when they open, which clears this, so each opening may
  // turn the tab once again.
  bool turned_ = false;
};

// How popular a player is, with a medal for the crowd's three favourites, how far his blessings have grown,
// and cheers for him. The piece is `MatchFan`.
class MatchFan : public Component {
 public:
  void Show(const Shared<AllStarRoleInfo>& player) {
    // A role key of 0 counts as nobody, just like null. All that follows tests player_ alone, so
    // an empty seat clears what the piece showed for an earlier player.
    player_ = player && player->roleKey != 0 ? player : nullptr;
    cheer_->SetActive(player_ != nullptr);
    fans_->SetText(player_ ? Join(player_->popularity) : "");
    const int32_t place = player_ ? WorldStars::GetPopularRank(player_->roleKey) : 0;
    // Place 2 shows marks/medal_2, while 0 for nobody, or a place from 4 on, clears the sprite.
    part::ShowSprite(medal_, 1 <= place && place <= 3 ? Join("marks/medal_", place) : "");
    const auto blessings = player_ ? WorldStars::MakeBuffStrToListInt(player_->buff) : std::vector<int32_t>();
    // The number of labels sets the length of the loop, so there must be at least as many icons as
    // labels. One id is looked up in both tables, for the icon in the first and for the level in
    // the second. An id without a row clears its icon and its text.
    for (size_t i = 0; i < levels_.size(); ++i) {
      const int32_t id = EntryAt(blessings, static_cast<int32_t>(i));
      const auto blessing = csaBuffTemplateVODataCenter::GetTemplateVO(id, false);
      const auto level = csaBuyBuffTemplateVODataCenter::GetTemplateVO(id, false);
      part::ShowImage(icons_[i], blessing ? blessing->iconID : 0);
      part::ShowText(levels_[i], {level ? Join(level->lvl) : ""});
    }
  }
  void InspirePlayer() {
    if (player_) CheerFor(player_->roleKey, player_->roleName);
  }

 private:
  Shared<AllStarRoleInfo> player_;
  Field<Node> cheer_{"cheer"};
  Field<UILabel> fans_{"fans"};
  Field<UISprite> medal_{"medal"};
  Field<std::vector<Ref<UIImageCtrl>>> icons_{"icons"};  // of the blessings
  Field<std::vector<Ref<UILabel>>> levels_{"levels"};
};

// Both players of a match. The piece is `MatchCheers`.
class MatchCheers : public Component {
 public:
  void Show(const WorldMatch& match) {
    node().SetActive(WorldStars::State().crtStatus != Stage::CSASS_Championbattle_Over);  // then it is quiet
    first_->Show(EntryAt(ItemsOf(match->allStarRoleList), 0));
    second_->Show(EntryAt(ItemsOf(match->allStarRoleList), 1));
  }

 private:
  Field<MatchFan> first_{"firstFan"}, second_{"secondFan"};
};

// The matches of the present round, with all that the player can do for himself or others.
template <const auto& id, Section section>
class MatchesPanel : public PanelOf<id> {
 public:
  // The handlers are set before the first tab is chosen, as choosing may already draw. TurnHome
  // then moves on to the player's own area if the matches are known. If they are not, a later
  // Redraw does it.
  void OnOpen() override {
    home_ = {};
    this->AskWith(&MatchesPanel::Ask);
    matches->onReplay = [](const DuelLine& line) { ShowFights(line.entry.As<AllstarBattleInfo>()); };
    matches->onRow = [](const DuelLine& line, Node& row) {
      // Inactive pieces are searched too, because MatchCheers::Show switches its own node off once
      // the championship is over and has to be found again when the row is next filled.
      row.GetComponentInChildren<MatchCheers>(Inactive::Include)->Show(line.entry.As<AllstarBattleInfo>());
    };
    // This copies the handler, so it has to follow the line that sets onReplay.
    matches->onTap = matches->onReplay;
    areas->OnTabSelected = [this](int) { Redraw(); };
    areas->SelectTab(0);
    TurnHome();
    this->Watch(EmDataType::CrossServAllStarDataUpdate, &MatchesPanel::Redraw);
  }

  void OnFormation() { SetTeam(section, {this, &MatchesPanel::OnTeam}); }
  void OnBet() {
    // The groups count as over at any stage that the enum puts after CSASS_Teambattle, the final
    // only at its very end. Betting then opens on the history: from the groups during the final
    // the panel gets 2 and 1, from the final itself 0 and 2.
    const Stage stage = WorldStars::State().crtStatus;
    const bool over =
        section == kGroups ? stage > Stage::CSASS_Teambattle : stage == Stage::CSASS_Championbattle_Over;
    constexpr int32_t kHistory = 2, kFromGroups = 1, kFromFinal = 2;
    Open(panels::CrossServerAllStarGuessMainPanel, over ? kHistory : 0,
         section == kGroups ? kFromGroups : kFromFinal);
  }
  void OnFans() {
    Open(panels::CrossServAllStarPopularityRankingPanel,
         static_cast<int32_t>(section == kGroups ? Stage::CSASS_Teambattle : Stage::CSASS_Championbattle));
  }

 private:
  void Ask() { AskForRounds(section); }
  // The matches show it to everybody, too.
  void OnTeam() {
    // The own power is drawn anew at once, without waiting for the answer to Ask, which brings the
    // matches up to date.
    Redraw();
    Ask();
  }
  void TurnHome() {
    // Only the groups are split into areas. For the final, Shown returns before it reads the tab.
    if (section == kGroups) home_.Turn(*areas);
  }
  void Redraw() {
    TurnHome();
    const auto rules = WorldStars::Constants();
    const bool takes_part =
        section == kGroups ? WorldStars::IsTeamBattleHasMe() : WorldStars::IsChampionBattleHasMe();
    const bool drawn = !(section == kGroups ? WorldStars::GetPlayer16() : WorldStars::GetPlayer2()).empty();
    // Nobody is an onlooker before the draw is known. Until then a player who takes no part still
    // sees the team button, his power and the prize.
    const bool looks_on = drawn && !takes_part;
    PlayerLook look = PlayerLook::Own();
    if (!looks_on) look.power = 0;  // told below, as that of the team that fights here
    own->Show(look);
    power->SetText(Format("{0:N0}", OwnPower()));
    // The player is an onlooker, out, or neither. He can't be both, since one needs takes_part to
    // be false and the other needs it to be true. One who is out keeps his power and prize lines
    // but loses the team and blessings parts.
    const bool is_out = takes_part && !HasMatchesLeft();
    blessings->SetActive(takes_part && !is_out);  // which are of no use any more
    team->SetActive(!looks_on && !is_out);
    for (Node* part : {power_line.Get(), prize_line.Get()}) part->SetActive(!looks_on);
    part::ShowText(onlooker, {looks_on ? TextOf("csaClickTips30")
                              : is_out ? TextOf(WordsAfterMatches())
                                       : ""});
    // The prize stays as it was while the rules are not loaded or the reward is empty. Of several
    // rewards only the first is shown.
    if (rules) {
      const auto prize =
          PrizeOf(section == kGroups ? rules->groupMatchReward : rules->championMatchReward).ToRewardData();
      if (!prize->empty()) award->SetRewardData(prize->front());
    }
    auto shown = Shown();
    // The stable form keeps the others in their order: A, B, own, C becomes own, A, B, C.
    std::ranges::stable_partition(shown, IsOwnMatch);  // which is looked for first
    std::vector<DuelLine> lines;
    for (const WorldMatch& match : shown) lines.push_back(LineOf(match));
    matches->Show(lines);
  }
  // Gives the matches of the section's present round, or none until they may be seen. That takes a
  // known round state, a stage that has reached the section's show stage, and progress other than
  // 0. After the championship the progress no longer matters.
  WorldStars::Matches Shown() const {
    const auto state = RoundStateOf(section);
    const Stage stage = WorldStars::State().crtStatus;
    const bool known =
        state && (state->progress != 0 || stage == Stage::CSASS_Championbattle_Over) &&
        stage >= (section == kGroups ? Stage::CSASS_Teambattle_Show : Stage::CSASS_Championbattle_Show);
    if (!known) return {};
    if (section == kFinal) return WorldStars::GetBattleInfo(state->round);
    // The tab index is raised to 0 in case no tab is selected yet.
    const auto bracket = WorldStars::GetTeamBattleData(kAreas, std::max(areas->curSelect(), 0));
    // Rounds count from 1 and the bracket from 0. The clamp keeps the index within the three
    // rounds of the groups: round 0 gives index 0, round 2 gives 1, and round 5 gives 2.
    return bracket[std::clamp(state->round, 1, 3) - 1];
  }

  HomeArea home_;
  Field<DuelList> matches{"matches"};
  Field<UITabCtrl> areas{"tabs"};
  Field<PlayerTag> own{"ownTag"};
  Field<UILabel> power{"teamPower"};
  Field<Node> blessings{"blessingsPart"};
  Field<Node> power_line{"powerLine"}, prize_line{"prizeLine"}, team{"team"};  // of those who take part
  Field<UILabel> onlooker{"onlooker"};
  Field<AwardCtrl> award{"prize"};
};
class CrossServAllStarGroupListPanel
    : public MatchesPanel<panels::CrossServerAllStarGroupPhasePanel, kGroups> {};
class CrossServAllStarChampionListPanel
    : public MatchesPanel<panels::CrossServerAllStarChampionshipsMatchPanel, kFinal> {};

// The score of a match in a bracket, and whether it is being played. The piece is `MatchState`.
class MatchState : public Component {
 public:
  // A null match is allowed and clears both parts, which the blank cells of a bracket need.
  void Show(const WorldMatch& match) {
    score_->SetText(match ? LineOf(match).score : "");
    fighting_->SetActive(match && IsUnderWay(*match));
  }

 private:
  static bool IsUnderWay(const AllstarBattleInfo& match) {
    // The round tells the section: 1 to 3 belong to the groups, 4 and above to the final. A match
    // is under way only if its round is the present one, that round is being played and the match
    // has no winner yet, so a decided match stops showing as fought before its round ends.
    const auto state = RoundStateOf(match.round <= kRoundsOfGroups ? kGroups : kFinal);
    return state && state->round == match.round && state->progress == RoundState::kUnderWay &&
           !WinnerOf(match);
  }
  static constexpr int32_t kRoundsOfGroups = 3;

  Field<UILabel> score_{"score"};
  Field<Node> fighting_{"fighting"};
};

// What both brackets do alike.
void SetUp(Bracket& bracket) {
  bracket.onMatch = [](const BracketMatch& match, Node& cell) {
    // Cells added by RoundOfBracket to fill up a round have no entry. They still go through Show
    // with null, which clears them.
    const auto entry = match.entry ? match.entry.As<AllstarBattleInfo>() : nullptr;
    cell.GetComponentInChildren<MatchState>(Inactive::Include)->Show(entry);
  };
  bracket.onReplay = [](const BracketMatch& match) { ShowFights(match.entry.As<AllstarBattleInfo>()); };
  bracket.onPlayer = [](const Shared<MessageRecord>& player) {
    profiles::Open(player.As<AllStarRoleInfo>(), OtherPlayerInfoType::CrossServ);
  };
}

BracketRound RoundOfBracket(std::string_view name, const WorldStars::Matches& matches, size_t room) {
  BracketRound round{TextOf(name)};
  for (const WorldMatch& match : matches) round.matches.push_back(TreeMatchOf(match));
  // Each round gets exactly as many cells as the tree has room for: with one known match and room
  // for 4, three blank ones follow. Matches beyond the room would be cut off.
  round.matches.resize(room);
  return round;
}

// The way through the groups, an area on each page.
class CrossServAllStarGroupTreePanel : public PanelOf<panels::CrossServerAllStarGroupPhaseWarSituationPanel> {
 public:
  void OnOpen() override {
    home_ = {};
    AskWith(&CrossServAllStarGroupTreePanel::Ask);
    SetUp(*bracket_);
    areas_->OnTabSelected = [this](int) { Redraw(); };
    areas_->SelectTab(0);
    home_.Turn(*areas_);
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarGroupTreePanel::Redraw);
  }

 private:
  void Ask() { AskForRounds(kGroups); }
  void Redraw() {
    home_.Turn(*areas_);
    // The pairings are held back until the draw stage has passed. Up to then an empty bracket is
    // used in their place.
    const bool drawn = WorldStars::State().crtStatus > Stage::CSASS_Teambattle_Loot;
    const auto area = drawn ? WorldStars::GetTeamBattleData(kAreas, std::max(areas_->curSelect(), 0))
                            : WorldStars::Bracket();
    // Each area has a quarter of the groups' matches: 4 of 16, then 2 of 8, then the one that
    // decides it.
    bracket_->Show({RoundOfBracket("WorldStar_Round1", area[0], 4),
                    RoundOfBracket("WorldStar_Round2", area[1], 2),
                    RoundOfBracket("WorldStar_Round3", area[2], 1)});
  }

  HomeArea home_;
  Field<Bracket> bracket_{"bracket"};
  Field<UITabCtrl> areas_{"tabs"};
};

// The last four, and the match for the third place.
class CrossServAllStarChampionTreePanel : public PanelOf<panels::CrossServerAllStarExhibitionPanel> {
 public:
  void OnOpen() override {
    AskWith(&CrossServAllStarChampionTreePanel::Ask);
    SetUp(*bracket_);
    third_->onReplay = [](const DuelLine& line) { ShowFights(line.entry.As<AllstarBattleInfo>()); };
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarChampionTreePanel::Redraw);
  }

 private:
  void Ask() { AskForRounds(kFinal); }
  void Redraw() {
    const auto matches = WorldStars::GetChampionBattleData();
    // The lists come by their part in the bracket: index 0 holds the semi-finals, 1 the final and
    // 2 the match for the third place, which is drawn as a plain list outside the tree.
    bracket_->Show(
        {RoundOfBracket("interfaceId86", matches[0], 2), RoundOfBracket("interfaceId88", matches[1], 1)});
    std::vector<DuelLine> lines;
    for (const WorldMatch& match : matches[2]) lines.push_back(LineOf(match));
    third_->Show(lines);
  }

  Field<Bracket> bracket_{"bracket"};
  Field<DuelList> third_{"third"};
};

// A player and the area in which the draw has put him.
class GroupPlayerItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto match = Data<AllstarBattleInfo>();
    // Redraw of the panel enters each match twice in a row, so an even index means the first
    // player and an odd one the second: index 5 is the third match and its player 1. Changing the
    // doubling there breaks this.
    const auto player = EntryAt(ItemsOf(match->allStarRoleList), nDataIndex % 2);
    if (!player) return;
    player_->Show({.name = player->roleName, .image = player->image, .headFrameId = player->headframeId});
    server_->SetText(MUtils::ServerIdFormatString(player->serverId));
    // While the draw is still going on, the area is left blank.
    area_->SetText(WorldStars::State().crtStatus == Stage::CSASS_Teambattle_Loot
                       ? ""
                       : TextOf("interfaceId122", AreaOf(match->group)));
  }

 private:
  Field<PlayerTag> player_{"player"};
  Field<UILabel> server_{"server"}, area_{"area"};
};

// The city announces who plays in a round of the groups.
class CrossServAllStarGroupPlayerPanel : public PanelOf<panels::CrossServerAllStarGroupPanel> {
 public:
  void OnOpen() override {
    AskWith(&CrossServAllStarGroupPlayerPanel::Ask);
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarGroupPlayerPanel::Redraw);
  }

 private:
  void Ask() { AskForRounds(kGroups); }
  void Redraw() {
    const auto state = WorldStars::GetPlayerTeamBattle();
    if (!state) return;
    // The round also picks the words below, so it must stay within 1 to 3: round 0 is announced as
    // the first and round 4 as the third.
    const int32_t round = std::clamp(state->curRound, 1, 3);
    WorldStars::Matches twice;  // an entry for each player
    for (const WorldMatch& match : WorldStars::GetBattleInfo(round)) twice.insert(twice.end(), 2, match);
    players_->SetInfoList(twice, player_);
    constexpr std::pair<std::string_view, std::string_view> kWords[] = {
        {"csaTips68", "csaTips69"}, {"csaTips70", "csaTips71"}, {"csaTips72", "csaTips73"}};
    title_->SetText(TextOf(kWords[round - 1].first));
    about_->SetText(TextOf(kWords[round - 1].second));
  }

  Field<UISuperGrid> players_{"players"};
  Field<GroupPlayerItem> player_{"groupPlayer"};
  Field<UILabel> title_{"title"}, about_{"about"};
};

// The city announces the semi-finals, and then the final.
class CrossServAllStarChampionStartPanel : public PanelOf<panels::CrossServerAllStarTheFinalPanel> {
 public:
  void OnOpen() override {
    AskWith(&CrossServAllStarChampionStartPanel::Ask);
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarChampionStartPanel::Redraw);
  }

 private:
  void Ask() { AskForRounds(kFinal); }
  void Redraw() {
    const auto state = RoundStateOf(kFinal);
    // Rounds count on from the three of the groups, so the semi-finals are round 4 and the final
    // is round 5. Without a round state the semi-finals are announced.
    constexpr int32_t kBeforeLast = 4, kLast = 5;  // rounds
    const bool last = state && state->round >= kLast;
    std::vector<DuelLine> lines;
    for (const WorldMatch& match : WorldStars::GetBattleInfo(last ? kLast : kBeforeLast))
      lines.push_back(LineOf(match));
    pairs_->Show(lines);
    title_->SetText(TextOf(last ? "csaTips76" : "csaTips74"));
    about_->SetText(TextOf(last ? "csaTips77" : "csaTips75"));
  }

  Field<DuelList> pairs_{"pairs"};
  Field<UILabel> title_{"title"}, about_{"about"};
};

// The teams of a match, and its fights. `kind` is what their replays are asked for as.
template <const auto& id>
class MatchFightsPanel : public PanelOf<id> {
 protected:
  void ShowFightsOf(const Shared<AllstarBattleInfo>& match, EmBattleResultStatus kind) {
    match_ = match;
    kind_ = kind;
    // Redraw reads both players without a check, so a null match or one with fewer than two
    // players closes the panel before Watch is reached.
    if (!match || ItemsOf(match->allStarRoleList).size() < 2) return this->ClosePanel();
    this->Watch(EmDataType::CrossServAllStarDataUpdate, &MatchFightsPanel::Redraw);
  }

 private:
  void Redraw() {
    // The stored match of the same group is preferred, since it may have gained fights after the
    // panel was opened. The one passed in serves when none is found.
    const WorldMatch latest = MatchOf(match_->group);
    const WorldMatch match = latest ? latest : match_;
    first_team->Show(match->allStarRoleList->At(0)->heroInfoList);
    second_team->Show(match->allStarRoleList->At(1)->heroInfoList);
    // The handler keeps the match of this very drawing, so a report id is looked up among the same
    // fights from which the lines were made. Each redraw replaces it.
    fights->onReplay = [this, match](const DuelLine& line) { Show(match, line.id); };
    std::vector<DuelLine> lines;
    for (const MatchFight& fight : FightsOf(*match)) {
      // The line of the whole match supplies the two players, and then id, title, score and winner
      // are set for the single fight. The score is cleared because it counts the match. Titles are
      // numbered from the lines made so far, so the first fight gets 0 + 1 = 1.
      DuelLine line = LineOf(match);
      line.id = fight.report;
      line.title = FightName(static_cast<int32_t>(lines.size()) + 1);
      line.score.clear();
      line.winner = fight.winner == ItemsOf(match->allStarRoleList).front()->roleKey ? 0 : 1;
      lines.push_back(std::move(line));
    }
    fights->Show(lines);
  }

  void Show(const WorldMatch& match, int64_t report) const {
    const auto fight =
        FirstWhere(FightsOf(*match), [&](const MatchFight& one) { return one.report == report; });
    constexpr int32_t kHistory = 2, kFromFinal = 2;
    WayBack back{.below = panels::CrossServerAllStarEntranceUIpanel};
    // The kind is tested before the match, because only the kind tells that the player came from
    // his bets. Otherwise the match itself decides between the list of the groups and that of the
    // final.
    if (kind_ == EmBattleResultStatus::CROSS_ALLSTAR_GUESS_SUCCESS) {
      back.panel = panels::CrossServerAllStarGuessMainPanel;
      back.args = {kHistory, kFromFinal};
    } else if (ReportKindOf(*match) == EmBattleResultStatus::CROSS_ALLSTAR_GROUP_SUCC) {
      back.panel = panels::CrossServerAllStarGroupPhasePanel;
    } else {
      back.panel = panels::CrossServerAllStarChampionshipsMatchPanel;
    }
    Replay(kind_, report, std::move(back), OwnResult(*match, fight));
  }

  WorldMatch match_;
  EmBattleResultStatus kind_ = {};

  Field<HeroRow> first_team{"firstTeam"}, second_team{"secondTeam"};
  Field<DuelList> fights{"fights"};
};

// Null is accepted here because the panels work out the kind before ShowFightsOf has had a chance
// to turn a null match down.
EmBattleResultStatus KindOf(const WorldMatch& match) {
  return match ? ReportKindOf(*match) : EmBattleResultStatus{};
}

// The fights of a match that is in a list of matches, and of one that the player has bet on.
class CrossServAllStarFightHistoryPanel : public MatchFightsPanel<panels::CrossServerAllStarViewFightPanel> {
 public:
  void OnOpen(Shared<AllstarBattleInfo> match) override { ShowFightsOf(match, KindOf(match)); }
};
class CrossServAllStarBattleReplayPanel
    : public MatchFightsPanel<panels::CrossServerAllStarChoiceScenePanel> {
 public:
  void OnOpen(Value /*reports*/, Shared<AllstarBattleInfo> match, Value kind) override {
    // A kind given by the caller wins, which is how a replay is marked as coming from the bets.
    // Without one the kind follows from the match.
    ShowFightsOf(match, EmBattleResultStatus{kind.Or(static_cast<int32_t>(KindOf(match)))});
  }
};

void AskForGroups() { WorldStars::RequestDataByStatus(Stage::CSASS_Teambattle); }
// Without any matches an empty one is passed, and the fights panel then closes itself for want of
// two players.
Args FirstMatch() {
  const auto matches = WorldStars::GetPlayer16();
  return {matches.empty() ? MakeShared<AllstarBattleInfo>() : matches.front()};
}

const ComponentClass<MatchFan, &MatchFan::InspirePlayer> kFanClass;
const ComponentClass<MatchCheers> kCheersClass;
const ComponentClass<MatchState> kStateClass;
const ComponentClass<GroupPlayerItem> kGroupPlayerClass;
const PanelClass<CrossServAllStarGroupListPanel, &CrossServAllStarGroupListPanel::OnFormation,
                 &CrossServAllStarGroupListPanel::OnBet, &CrossServAllStarGroupListPanel::OnFans>
    kGroupsPanel(panels::CrossServerAllStarGroupPhasePanel);
const PanelClass<CrossServAllStarChampionListPanel, &CrossServAllStarChampionListPanel::OnFormation,
                 &CrossServAllStarChampionListPanel::OnBet, &CrossServAllStarChampionListPanel::OnFans>
    kFinalPanel(panels::CrossServerAllStarChampionshipsMatchPanel);
const PanelClass<CrossServAllStarGroupTreePanel> kGroupTree(
    panels::CrossServerAllStarGroupPhaseWarSituationPanel);
const PanelClass<CrossServAllStarChampionTreePanel> kFinalTree(panels::CrossServerAllStarExhibitionPanel);
const PanelClass<CrossServAllStarGroupPlayerPanel> kGroupPlayers(panels::CrossServerAllStarGroupPanel);
const PanelClass<CrossServAllStarChampionStartPanel> kFinalStart(panels::CrossServerAllStarTheFinalPanel);
const PanelClass<CrossServAllStarFightHistoryPanel> kMatchFights(panels::CrossServerAllStarViewFightPanel);
const PanelClass<CrossServAllStarBattleReplayPanel> kBetFights(panels::CrossServerAllStarChoiceScenePanel);
const PanelSample kGroupsSample(panels::CrossServerAllStarGroupPhasePanel, {.player = "star7"});
const PanelSample kFinalSample(panels::CrossServerAllStarChampionshipsMatchPanel, {.player = "star9"});
const PanelSample kGroupTreeSample(panels::CrossServerAllStarGroupPhaseWarSituationPanel,
                                   {.player = "star8"});
const PanelSample kFinalTreeSample(panels::CrossServerAllStarExhibitionPanel, {.player = "star10"});
const PanelSample kGroupPlayersSample(panels::CrossServerAllStarGroupPanel, {.player = "star6"});
const PanelSample kFinalStartSample(panels::CrossServerAllStarTheFinalPanel, {.player = "star8"});
const PanelSample kMatchFightsSample(panels::CrossServerAllStarViewFightPanel,
                                     {.player = "star8", .before = AskForGroups, .args = FirstMatch});
const PanelSample kBetFightsSample(panels::CrossServerAllStarChoiceScenePanel,
                                   {.player = "star8", .before = AskForGroups, .args = [] {
                                      // The place of the reports is filled with null, and the kind
                                      // is left out, so OnOpen derives it from the match.
                                      return Args{nullptr, FirstOf(FirstMatch())};
                                    }});

}  // namespace

// Group numbers start at 1 and run on through the rounds, so the number alone tells the round, and
// each round needs its own formula.
int32_t AreaOf(int32_t group) {
  // Sixteen matches in the first round, eight in the second, and one for each area in the third.
  if (group <= 16) return (group - 1) / 4 + 1;
  // Two matches for each area: group 22 gives (22 - 17) / 2 + 1 = 3, with the division rounding
  // down.
  if (group <= 24) return (group - 17) / 2 + 1;
  // In the third round the number counts the areas directly, so group 27 gives 3.
  return group <= 30 ? group - 24 : 1;
}

}  // namespace game::all_star
