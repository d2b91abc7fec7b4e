/*
 * Fills three panels of the war: the defending teams of a club, the clubs ranked by merit, and the
 * attacks of a match. The teams and the attacks arrive as an argument on opening, give way to
 * made-up data if that is switched on, are sorted, and go to a grid whose rows each read their own
 * item. The ranking asks for its data itself whenever another tab is chosen, and draws only an
 * answer that belongs to the tab on show.
 */
#include "data/club/club_data_center.h"
#include "data/club/own_club.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pets/pet_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/ClubWarRank.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/club_war/made_up.h"
#include "features/club_war/war_parts.h"
#include "features/rankings/public/server_ranking.h"
#include "framework/panels/answered_args.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubWarDefensiveFormationPanel.h"
#include "panels/ClubWarRankingPanel.h"
#include "panels/ClubWarSituationDetailsPanel.h"
#include "protocol/club.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/pets.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/live_values.h"
#include "widgets/players/beast_icon.h"
#include "widgets/players/ranking.h"

namespace game::club_war {
namespace {

// A member's place in the club's order, with the team that defends his city.
class ClubWarDefensiveFormationItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto member = Data<ClubFightMemberDetailInfo>();
    position->SetText(Join(member->position));
    player->Show({.name = member->Name,
                  .level = member->lv,
                  .vip = member->vipLv,
                  .power = member->Battle,
                  .hall = HallMembership::Of(*member)});
    own->SetActive(member->Uid == RoleDataCenter::Info().roleKey);
    // A petId of 0 or less means no pet; the icon is then emptied, so that none stays from an
    // earlier member.
    const auto pet = member->petId > 0 ? PetDataCenter::GetPetTempVO(member->petId, 0) : nullptr;
    pet ? beast->SetIcon(*pet) : beast->SetEmpty();
    auto team = ItemsOf(member->heroList);
    // The portraits follow pvpIndex, not the order of the message.
    std::ranges::stable_sort(team, {}, [](const auto& hero) { return hero->pvpIndex; });
    for (size_t i = 0; i < team.size(); ++i) {
      HeroPortraitCtrl& portrait = portraits_.At(i, sample);
      // HideFrom may have hidden this copy for a smaller team before, so it has to be switched on
      // again.
      portrait.node().SetActive(true);
      if (const auto row = StaticDataCenter::GetHeroTemplate(team[i]->heroId))
        portrait.SetPortraitWithoutName(kNoSkin, *row, team[i]->stepLv, team[i]->lv);
    }
    // Copies are kept from one member to the next. After a team of six, a team of four fills
    // copies 0 to 3, and this hides 4 and 5.
    portraits_.HideFrom(team.size());
  }

 private:
  Field<UILabel> position{"position"};
  Field<PlayerTag> player{"player"};
  Field<Node> own{"ownMark"};
  Field<BeastIconCtrl> beast{"beast"};
  Field<HeroPortraitCtrl> sample{"portrait"};
  Copies<HeroPortraitCtrl> portraits_;
};

// The teams of one of the two clubs, before the fights begin.
class ClubWarDefensiveFormationPanel : public PanelOf<panels::ClubWarDefensiveFormationPanel> {
 public:
  void OnOpen(Shared<GC_Club_Fight_Member_Detail_Info_Msg> teams) override {
    // While the made-up data is on, the argument is not touched at all.
    auto list = ItemsOf((IsMadeUp() ? MadeUpTeams() : teams)->ClubMemberInfo);
    // Members with the same position keep the order in which they came.
    std::ranges::stable_sort(list, {}, [](const auto& member) { return member->position; });
    members->SetInfoList(list, member, {.bResetPos = true});
  }

 private:
  Field<UISuperGrid> members{"members"};
  Field<ClubWarDefensiveFormationItemCtrl> member{"memberTeam"};
};

// The clubs by what they have done in the war, this week or last.
class ClubWarRankingPanel : public PanelOf<panels::ClubWarRankingPanel> {
 public:
  void OnOpen() override {
    // Without this reset, a panel opened again with shown_ still 0 would take the SelectTab(0)
    // below for a repeated choice and ask for nothing.
    shown_ = -1;
    ranking->isOfClubs = true;
    // The handler and the listener are both in place before the first tab is selected, as that
    // selection is what sends the first request.
    tabs->OnTabSelected = {this, &ClubWarRankingPanel::OnTabSelected};
    Listen(EmDataType::ClubWarRank, &ClubWarRankingPanel::RefreshTabRank);
    tabs->SelectTab(0);
  }

 private:
  void OnTabSelected(int tab) {
    if (tab == shown_) return;
    shown_ = tab;
    // The old list goes before the new one is asked for, so last week's clubs never stand under
    // this week's tab. Until the answer comes, the player's club shows rank 0 and no merit.
    ranking->Clear();
    ShowOwnClub(0, "");
    AskWith(&ClubWarRankingPanel::Ask);
  }
  // The tab's index is also the rank type that the server gets, and the answer carries it back in
  // rankType.
  void Ask() { ClubCGMessage::CG_Show_Week_Contribute_Rank(shown_); }
  void RefreshTabRank() {
    const auto answer = ClubWarDataCenter::State().clubWarRankInfo;
    // Answers can come late. If the player goes from tab 0 to tab 1 before the first answer
    // arrives, its rankType of 0 differs from shown_ and it is dropped.
    if (!answer || answer->rankType != shown_) return;
    ranking->Show(answer->rankList, &ClubWarRankInfo::contribute, [](const ClubWarRankInfo& club) {
      return TextOf("Club_LedBy", rankings::LeaderText(club.leaderName, club.vipLevel));
    });
    const auto own = FirstWhere(ItemsOf(answer->rankList), [](const auto& entry) {
      // The entry's id has to be shortened first, since the player's club is known here by its
      // short id.
      return ShortClubId(entry->clubId) == OwnShortClubId();
    });
    // A club that is not in the list gets rank 0. Its merit is still shown, because that comes
    // with the answer and not from the list.
    ShowOwnClub(own ? own->clubRank : 0, Join(answer->contribute));
  }
  // As long as the player's club is not known, its row is left as it is.
  void ShowOwnClub(int32_t rank, const std::string& merit) {
    const auto& club = ClubDataCenter::State().clubInfo;
    if (club) ranking->ShowOwn(rank, merit, {.name = club->clubName, .level = club->lv});
  }

  int32_t shown_ = -1;  // the tab, 0 for this week and 1 for the last; -1 before the first is chosen
  Field<UITabCtrl> tabs{"tabs"};
  Field<Ranking> ranking{"ranking"};
};

// An attack, as the two clubs face each other.
struct SeenAttack {
  Shared<FightInfo> attack;
  // Tells whether the attacker's club is the one drawn at the left; it says nothing about who won.
  bool fromLeft = false;
};

// One of the two players of an attack.
class AttackSide : public Component {
 public:
  // Exactly one of the won and lost marks is on, so a side can't be shown as undecided.
  void Show(const PlayerLook& look, bool has_won, bool has_attacked) {
    player->Show(look);
    won->SetActive(has_won);
    lost->SetActive(!has_won);
    attacker->SetActive(has_attacked);
  }

 private:
  Field<PlayerTag> player{"player"};
  Field<Node> won{"won"}, lost{"lost"}, attacker{"attacker"};
};

// A row of the list of attacks.
class ClubWarSituationItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto seen = Data<SeenAttack>();
    const FightInfo& fight = *seen->attack;
    // The result is the attacker's: 1 means that he won, and any other value counts as the
    // defender's win.
    const bool won = fight.result == 1;
    const PlayerLook attacker{
        .name = fight.name, .level = fight.lv, .vip = fight.vipLv, .power = fight.fightPower};
    const PlayerLook defender{
        .name = fight.uName, .level = fight.uLv, .vip = fight.uVipLv, .power = fight.UFightPower};
    // The left side wins when the attack came from there and succeeded, or came from the right and
    // failed. For a failed attack from the right both values are false, so they are equal and the
    // left has won; the right side gets the opposite.
    left->Show(seen->fromLeft ? attacker : defender, seen->fromLeft == won, seen->fromLeft);
    right->Show(seen->fromLeft ? defender : attacker, seen->fromLeft != won, !seen->fromLeft);
    stars->SetStar(fight.star);
    time->SetText(MUtils::GetTimeDescription(ServerNow() - fight.time));
  }
  void OnReviewBtnClicked() { ShowReport(*Data<SeenAttack>()->attack); }

 private:
  Field<AttackSide> left{"left"}, right{"right"};
  Field<ClubWarStarCtrl> stars{"stars"};
  Field<UILabel> time{"time"};
};

// All attacks of a match, the latest first. The player's club stands at the left.
class ClubWarSituationPanel : public PanelOf<panels::ClubWarSituationDetailsPanel> {
 public:
  void OnOpen(Shared<GC_Club_Fight_Info_Msg> situation) override {
    // The exchange comes before the first use of the argument, so everything below reads from one
    // and the same situation.
    if (IsMadeUp()) situation = MadeUpSituation();
    const MatchInfo& match = *situation->matchInfos;
    // Only a match that names the player's club second is turned. With clubs 7 and 9 and the
    // player in 9, left_club is 9, and names and stars change sides with it. If he belongs to
    // neither, the match keeps its order and the own mark stays off.
    const bool turned = match.clubId2 == OwnShortClubId();
    const int32_t left_club = turned ? match.clubId2 : match.clubId1;
    left_name->SetText(turned ? match.clubName2 : match.clubName1);
    right_name->SetText(turned ? match.clubName1 : match.clubName2);
    left_stars->SetText(Join(turned ? match.star2 : match.star1));
    right_stars->SetText(Join(turned ? match.star1 : match.star2));
    own->SetActive(left_club == OwnShortClubId());
    std::vector<SeenAttack> seen;
    for (const auto& attack : ItemsOf(situation->fightInfo))
      seen.push_back({attack, attack->cludId == left_club});
    // The greater time comes first, and attacks of the same time keep the order of the message.
    std::ranges::stable_sort(seen, std::greater(), [](const SeenAttack& each) { return each.attack->time; });
    attacks->SetInfoList(seen, attack);
  }

 private:
  Field<UILabel> left_name{"leftClub"}, right_name{"rightClub"}, left_stars{"leftStars"},
      right_stars{"rightStars"};
  Field<Node> own{"ownMark"};
  Field<UISuperGrid> attacks{"attacks"};
  Field<ClubWarSituationItemCtrl> attack{"attack"};
};

const ComponentClass<ClubWarDefensiveFormationItemCtrl> kTeamClass;
const ComponentClass<AttackSide> kAttackSideClass;
const ComponentClass<ClubWarSituationItemCtrl, &ClubWarSituationItemCtrl::OnReviewBtnClicked> kAttackClass;
const PanelClass<ClubWarDefensiveFormationPanel> kFormationPanel(panels::ClubWarDefensiveFormationPanel);
const PanelClass<ClubWarRankingPanel> kRankingPanel(panels::ClubWarRankingPanel);
const PanelClass<ClubWarSituationPanel> kSituationPanel(panels::ClubWarSituationDetailsPanel);
// This panel can't ask for its teams itself, so the sample sends the request beforehand and opens
// the panel with what was answered.
const PanelSample kFormationSample(
    panels::ClubWarDefensiveFormationPanel,
    {.player = "member",
     .before = [] { ClubfightCGMessage::CG_Club_Fight_Member_Detail_Info(/*groupId=*/0, OwnShortClubId()); },
     .args = [] { return ArgsOfAnswered(panels::ClubWarDefensiveFormationPanel); }});
// Nothing has to be fetched beforehand here: the panel asks on its own as soon as its first tab is
// selected.
const PanelSample kRankingSample(panels::ClubWarRankingPanel, {.player = "member"});
const PanelSample kSituationSample(
    panels::ClubWarSituationDetailsPanel,
    {.player = "member",
     .before = [] { ClubfightCGMessage::CG_Club_Fight_Info(OwnShortClubId()); },
     .args = [] { return ArgsOfAnswered(panels::ClubWarSituationDetailsPanel); }});

}  // namespace
}  // namespace game::club_war
