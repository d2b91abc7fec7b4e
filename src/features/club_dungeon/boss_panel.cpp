/*
 * Shows a castle's boss with its ranking and cheers, and edits the ordered team that fights it.
 * Both screens read the shared Dungeon data and draw again on news of it; fights, purchases and
 * cheers are sent to the server, and no count is changed here by hand. Team edits stay inside the
 * line-up screen until a save succeeds, which writes them to Dungeon, where the boss screen finds
 * them through SavedTeam. The functions at the end put made-up lendings into Dungeon for the two
 * panel samples.
 */
#include <algorithm>

#include "data/club/club_battle_data_center.h"
#include "data/club/own_club.h"
#include "data/items/cost.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_BATTLE_BUY_CHALLENGE.h"
#include "data_types/CLUB_BATTLE_ENTER.h"
#include "data_types/CLUB_BATTLE_HERO_UPDATE.h"
#include "data_types/CLUB_BATTLE_MY_INSPIRE.h"
#include "data_types/CLUB_BATTLE_PVP_RANK.h"
#include "data_types/CLUB_BATTLE_STATUS.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/activities/public/activity_view.h"
#include "features/club_dungeon/castle_rules.h"
#include "features/club_dungeon/dungeon.h"
#include "features/club_dungeon/hero_card.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubFbEntrancePanel.h"
#include "panels/ClubFbPVPPanel.h"
#include "panels/ClubFbPvpLineUpPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "tables/rows/club_dungeon.h"
#include "tables/rows/heroes.h"
#include "tables/rules/shares.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/pager.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/display_model_manager.h"

namespace game::club_dungeon {
namespace {

using Dungeon = ClubBattleDataCenter;

// How much stronger so much cheering makes the heroes.
int32_t PercentOf(const ClubInspirePVPTemplateVO& cheering) { return cheering.attribute * 100 / kWholeShare; }

// With nothing saved yet this gives an empty team, so callers test Members().empty() and need no
// null check of their own.
LentTeam SavedTeam() {
  const auto saved = Dungeon::GetPvpHerosInList();
  return saved ? LentTeam(*saved) : LentTeam();
}

// The boss of a castle, whom its members fight once its waves are beaten, with the heroes that were lent
// there.
class UIClubFbPVPPanel : public PanelOf<panels::ClubFbPVPPanel> {
 public:
  void OnOpen(int32_t castle) override {
    // Redraw and the button handlers look the castle up by id_, so it is set before anything can
    // call them.
    id_ = castle;
    pager->onTurn = {this, &UIClubFbPVPPanel::Turn};
    Watch({EmDataType::CLUB_BATTLE_ENTER, EmDataType::CLUB_BATTLE_PVP_RANK,
           EmDataType::CLUB_BATTLE_BUY_CHALLENGE, EmDataType::CLUB_BATTLE_MY_INSPIRE},
          &UIClubFbPVPPanel::Redraw);
    Listen(EmDataType::CLUB_BATTLE_STATUS, &UIClubFbPVPPanel::LeaveBattle);
    AskWith(&UIClubFbPVPPanel::AskForCastles);
  }

  // The checks run in a fixed order, and the first that fails decides what the player sees. The
  // empty team comes before the waves, so a team can be chosen while the waves still stand. Having
  // no fights left comes last, so nobody is asked to pay for a castle where he could not fight
  // anyway.
  void OnFightBtnClicked() {
    const auto castle = Dungeon::GetCastleInfo(id_);
    if (!castle) return;
    if (id_ != Dungeon::State().myCastleId) return Toast("clubbattle_pve_posted_canotfight_noheroin");
    if (SavedTeam().Members().empty()) return OnChangeTeamClicked();
    if (castle->isCompletePve == 0) return Toast("club_battle_pve_uncomplatetoday");
    if (castle->isCompletePvP == 1) return Toast("club_battle_pvp_complatetoday");
    if (castle->challenge == 0) {
      // The tap is spent on the purchase. No fight follows by itself; the player taps again once
      // he has fights.
      OnBuyFightTimesClicked();
      return;
    }
    // Here id_ is the player's own castle. The way back names this same castle and puts the
    // entrance screen below it, so that leaving the fight ends where it began.
    ClubBattleCGMessage::CG_Club_Battle_Challenge(
        OwnShortClubId(), id_, Dungeon::CLUB_BATTLE_TYPE_PVP, true,
        BeginFight(
            {.pvpType = EmPVPType::ClubBoss,
             .back = {
                 .panel = panels::ClubFbPVPPanel, .args = {id_}, .below = panels::ClubFbEntrancePanel}}));
  }
  void OnChangeTeamClicked() { Open(panels::ClubFbPvpLineUpPanel); }

  KXTask<> OnBuyFightTimesClicked() {
    const auto castle = Dungeon::GetCastleInfo(id_);
    // Fights are sold only when none are left, so a castle with one fight still open ends here
    // without a question.
    if (!castle || castle->challenge != 0) co_return;
    // The price is taken once, before the question, so the sum the player agrees to is the one
    // that is checked and not one read again after the wait.
    const Cost price = ChallengePrice();
    const auto asking = Ask(TextOf("clubfb_buy_times"), price);
    const bool agreed = co_await asking;
    if (agreed && price.Check()) ClubBattleCGMessage::CG_Club_BuyChallenge_Info(OwnShortClubId(), id_);
  }

  void OnNoCheer() { Toast("club_battle_pvp_complatetoday"); }  // its button is off
  // Buys the next cheer. Rows are found by the number of cheers, so after 3 cheers row 4 is the
  // one for sale, and a missing row 4 means that the table ends. With a VIP limit of 3 the test 3
  // >= 3 refuses as well, but with its own text. The table is asked first, so a player at its end
  // is not told that his VIP level holds him back.
  KXTask<> OnInspireBtnClick() {
    const int32_t made = Dungeon::State().myInspireCount;
    const auto next = ClubInspirePVPTemplateVODataCenter::GetTemplateVO(made + 1, false);
    if (!next) {
      Toast("club_battle_pvp_inspire_count_max");
      co_return;
    }
    const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(RoleDataCenter::Info().vipLv);
    if (!vip) co_return;
    if (made >= vip->clubInspire) {
      Toast("club_battle_pvp_inspire_count_max_vip");
      co_return;
    }
    const Cost price(EItemType::Diamond, 0, next->cost);
    // The percentage is that of the whole next row, on the same scale as the bonus in
    // ShowInspireInfo, not the gain over the present row.
    const auto asking = Ask(TextOf("club_battle_ask_inspire", PercentOf(*next)), price);
    const bool agreed = co_await asking;
    if (agreed && price.Check()) ClubBattleCGMessage::CG_Club_Battle_Inspire(OwnShortClubId());
  }

 private:
  // AskWith takes a member function, so the shared request is wrapped in one.
  void AskForCastles() { AskForDungeon(); }
  // The castles are free for the next one once it has ended.
  void LeaveBattle(bool changed) {
    // News that leaves the status as it was does nothing, and neither does a change into the
    // battle. The line-up screen is passed along because it is opened from this one.
    if (changed && !Dungeon::IsFighting())
      activities::LeaveEnded(*this, {panels::ClubFbPvpLineUpPanel}, "clubfb_battle_over");
  }
  void Redraw() {
    const auto castle = Dungeon::GetCastleInfo(id_);
    // Before the castles have arrived there is nothing to draw; the news that brings them calls
    // this again.
    if (!castle) return;
    pager->Show(CastleIds(), id_);
    ShowHouse(*house, id_);
    ShowBattleHours(*time);
    if (const auto row = ClubBattleTemplateVODataCenter::GetTemplateVO(id_, true)) {
      name->SetText(TextOf(Join(row->nameID, "_pvp")));
      about->SetText(TextOf(row->PVPLevelDes));
    }
    if (const auto hero = StaticDataCenter::GetHeroTemplate(castle->bossId))
      stage->Show(hero->model, false, EmModelDisplayType::ClubBossModelDisplayInfo);
    // The sort works on a list made here, so the order of the one in Dungeon stays untouched.
    // Entries of equal rank keep the order in which they came.
    auto ranked =
        MakeShared<List<Shared<ClubBattlePvpRankInfo>>>(ItemsOf(castle->clubBattleRPvpRankInfoList));
    std::ranges::stable_sort(*ranked, {}, [](const auto& entry) { return entry->rank; });
    ranking->Show(ranked, [](const ClubBattlePvpRankInfo& entry) {
      return TextOf("club_pvpresult_remainHp", entry.percentageHp);
    });

    const bool is_own = id_ == Dungeon::State().myCastleId;
    // Unbeaten waves do not count here: the button stays visible and OnFightBtnClicked explains
    // the refusal.
    const bool may_fight = is_own && castle->isCompletePvP != 1;
    // One label serves both cases, the fights left or the reason why there are none to be had.
    fights->SetText(may_fight ? FightsLeft(*castle) : TextOf(WhyNot(is_own)));
    fight->node().SetActive(may_fight);
    // With an empty team the same button opens the line-up screen, so its caption has to change
    // along with that branch of OnFightBtnClicked.
    fight_caption->SetText(
        TextOf(SavedTeam().Members().empty() ? "OrnamentPick_doubtful" : "WorldBoss_Button_Fight"));
    change_team->SetActive(may_fight);
    // Once the boss is beaten the cheers of the player's own castle stay in view, but no more can
    // be bought.
    cheering->SetActive(is_own);
    inspire->SetIsEnabled(castle->isCompletePvP == 0);
    finished->SetActive(castle->isFinishPvp == 1);
    ShowInspireInfo();
  }

  // Redraw asks this only when may_fight is false, so for the player's own castle the one reason
  // left is a beaten boss. For another castle the order matters: a hero without a place is named
  // first, then one who stands elsewhere, and last a player who has lent none and can only watch.
  static std::string_view WhyNot(bool is_own) {
    if (is_own) return "club_battle_pvp_complatetoday";
    if (Dungeon::IsMyHeroUnplaced()) return "clubfb_unplaced_tonight";
    return Dungeon::IsMyHeroHelped() ? "clubbattle_pve_posted_canotfight_noheroin" : "clubfb_onlywatch";
  }

  void ShowInspireInfo() {
    const int32_t made = Dungeon::State().myInspireCount;
    // This is the row of the cheers already made, where OnInspireBtnClick takes the one after it.
    // A count without a row shows 0 percent.
    const auto row = ClubInspirePVPTemplateVODataCenter::GetTemplateVO(made, false);
    inspired->SetText(TextOf("club_battle_pvp_inspire_count", made));
    bonus->SetText(TextOf("club_battle_pvp_inspire_percent", row ? PercentOf(*row) : 0));
  }

  // The place is an index into the list that Redraw gave to the pager, so both must use CastleIds
  // in the same order: with castles 21, 22 and 23, place 1 is castle 22. A place outside the list
  // makes at() throw.
  void Turn(int place) {
    id_ = static_cast<int32_t>(CastleIds().at(static_cast<size_t>(place)));
    Redraw();
  }

  // The castle on show. Paging changes it, so it need not be the player's own.
  int32_t id_ = 0;
  Field<Pager> pager{"pager"};
  Field<UILabel> name{"castleName"}, about{"about"}, fights{"fightTimes"}, inspired{"inspireTimes"};
  Field<UILabel> bonus{"inspirePercentage"}, fight_caption{"fightLabel"};
  Field<UIButton3> fight{"fight"}, inspire{"inspire"};
  Field<Node> cheering{"cheering"}, change_team{"changeTeam"}, finished{"finished"}, house{"castleHouse"};
  Field<Ranking> ranking{"ranking"};
  Field<DisplayModelManager> stage{"stage"};
  Field<UICountDownTimer> time{"battleTime"};
};

// Which of the castle's lent heroes fight the boss, and in what order.
class UIClubFbPvpLineUpPanel : public PanelOf<panels::ClubFbPvpLineUpPanel> {
 public:
  void OnOpen() override {
    // Both start equal. Edits touch team_ alone, and the difference between the two enables the
    // save button and decides whether closing asks first.
    team_ = saved_ = SavedTeam();
    for (const auto& place : places) place->onTap = {this, &UIClubFbPvpLineUpPanel::DownHero};
    free->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) {
      // Add fails only for want of a place, so the text about a full team fits each refusal.
      if (!team_.Add(cell.Data<ClubHeroHelpInfo>()->rolekey)) return Toast("Auto_battleTeamFull_tips");
      RefreshList();
    });
    Watch(EmDataType::CLUB_BATTLE_HERO_UPDATE, &UIClubFbPvpLineUpPanel::RefreshList);
  }

  void AutoUpHero() {
    std::vector<int64_t> strongest;
    // Nothing is sorted here. Fill takes the first eight keys as they come, so the order of this
    // list decides who gets a place.
    for (const auto& lent : Dungeon::GetCastleHeroList(kNoCastle)) strongest.push_back(lent->rolekey);
    team_.Fill(strongest);
    RefreshList();
  }
  void OnRemoveAll() {
    team_.Clear();
    RefreshList();
  }
  void OnSave() { SaveFormation(false); }

  void CloseClick() override {
    // The comparison includes the order: the same heroes in other places count as a change, since
    // they fight in turn.
    if (team_ == saved_) return ClosePanel();
    AskAndClose();
  }

 private:
  // A no drops the edits. A yes closes the screen only after the save has succeeded; with an empty
  // team SaveFormation refuses, and the screen stays open.
  KXTask<> AskAndClose() {
    const auto asking = Ask(TextOf("Arena_SaveOrNot"));
    const bool saves = co_await asking;
    saves ? SaveFormation(true) : ClosePanel();
  }

  void SaveFormation(bool closes) {
    if (team_.Members().empty()) return Toast("Id_Arena_FormationCannotBeEmpty");
    // The callback keeps this copy. If the player edits team_ while the request is under way, what
    // is recorded as saved is still what was sent, and the later edits show up as unsaved.
    const LentTeam team = team_;
    ClubBattleCGMessage::CG_Club_Battle_Pvp_HeroIn(OwnShortClubId(), Dungeon::State().myCastleId,
                                                   team.ToPlacements(), true,
                                                   {&Scope(), [this, team, closes](const RequestEnd& end) {
                                                      // After a failure both teams stay as they are, so
                                                      // the player can simply save again.
                                                      if (end != RequestEnd::Done) return;
                                                      // SavedTeam reads from here, so the boss screen
                                                      // finds the new team without asking the server for
                                                      // it.
                                                      Dungeon::SavePvpHerosInList(team.ToPlacements());
                                                      saved_ = team;
                                                      Toast("Id_General_SaveSucceed");
                                                      closes ? ClosePanel() : RefreshList();
                                                    }});
  }

  void DownHero(const Shared<ClubHeroHelpInfo>& lent) {
    // The members behind the removed one move up a place, so the team has no gaps.
    team_.Remove(lent->rolekey);
    RefreshList();
  }

  // Splits the lent heroes into those still free for the grid and those in the team, and must
  // follow each change to team_ because nothing else redraws them.
  void RefreshList() {
    std::vector<Shared<ClubHeroHelpInfo>> others;
    for (const auto& lent : Dungeon::GetCastleHeroList(kNoCastle)) {
      if (!team_.Has(lent->rolekey)) others.push_back(lent);
    }
    free->SetInfoList(others, sample);
    const auto& members = team_.Members();
    for (size_t i = 0; i < places.size(); ++i)
      places[i]->SetHeroHelpInfo(i < members.size() ? Dungeon::GetHeroInfo(members[i]) : nullptr);
    count->SetText(TextOf("clubfb_free_places", LentTeam::kPlaces - members.size(), LentTeam::kPlaces));
    save->SetIsEnabled(team_ != saved_);
  }

  LentTeam team_, saved_;
  Field<std::vector<Ref<ClubFbHeroItem>>> places{"places"};
  Field<UISuperGrid> free{"freeHeroes"};
  Field<ClubFbHeroItem> sample{"freeHero"};
  Field<UILabel> count{"totalCount"};
  Field<UIButton3> save{"save"};
};

// OnBuyFightTimesClicked is not among these handlers, since it is reached only through
// OnFightBtnClicked.
const PanelClass<UIClubFbPVPPanel, &UIClubFbPVPPanel::OnFightBtnClicked,
                 &UIClubFbPVPPanel::OnChangeTeamClicked, &UIClubFbPVPPanel::OnInspireBtnClick,
                 &UIClubFbPVPPanel::OnNoCheer>
    kBossPanel(panels::ClubFbPVPPanel);
const PanelClass<UIClubFbPvpLineUpPanel, &UIClubFbPvpLineUpPanel::AutoUpHero,
                 &UIClubFbPvpLineUpPanel::OnRemoveAll, &UIClubFbPvpLineUpPanel::OnSave>
    kLineUpPanel(panels::ClubFbPvpLineUpPanel);

// As if the player had lent a hero to the first castle.
int32_t StandInCastle() {
  // The sample needs at least one castle with a hero in it: the player's made-up hero borrows the
  // details of the first one there. The castle's id is returned as the argument for the panel.
  const int32_t castle = FirstOf(Dungeon::State().clubCastleInfos)->castleId;
  const auto own = MakeShared<ClubHeroHelpInfo>();
  own->rolekey = RoleDataCenter::Info().roleKey;
  own->roleName = RoleDataCenter::Info().name;
  own->castleId = castle;
  own->heroDetailed = FirstOf(Dungeon::GetCastleHeroList(castle))->heroDetailed;
  Dungeon::ReceiveHeroInfo(own);
  return castle;
}
// As if all others had lent theirs to the same one, but for him whose hero the player has had, and four were
// chosen.
void GatherInCastle(int32_t castle) {
  // StandInCastle must have run before, because the player's own hero is looked up below and
  // copied without a null check.
  const int64_t self = RoleDataCenter::Info().roleKey;
  std::vector<Shared<ClubHeroHelpInfo>> others;
  std::vector<int64_t> castles = CastleIds();
  castles.push_back(0);  // whose heroes have no place yet
  for (const int64_t each : castles) {
    for (const auto& lent : Dungeon::GetCastleHeroList(static_cast<int32_t>(each))) {
      // Copies are gathered before any is sent back through ReceiveHeroInfo, so the lists are not
      // changed while they are being walked.
      if (lent->rolekey != self) others.push_back(MakeShared<ClubHeroHelpInfo>(*lent));
    }
  }
  // Ordering by key makes the choice below the same however the lists were ordered.
  std::ranges::sort(others, {}, &ClubHeroHelpInfo::rolekey);
  const auto own = MakeShared<ClubHeroHelpInfo>(*Dungeon::GetHeroInfo(self));
  own->heroDetailed = others.back()->heroDetailed;
  Dungeon::ReceiveHeroInfo(own);
  std::vector<int64_t> chosen = {self};
  for (const auto& lent : others) {
    // The last one, whose details the player's hero now has, goes next door: for castle 21 he
    // lands in 22 and all the others in 21.
    lent->castleId = lent == others.back() ? castle + 1 : castle;
    Dungeon::ReceiveHeroInfo(lent);
    // The player comes first, followed by the three others with the lowest keys.
    if (chosen.size() < 4) chosen.push_back(lent->rolekey);
  }
  LentTeam team;
  team.Fill(chosen);
  Dungeon::SavePvpHerosInList(team.ToPlacements());
}
// The castles must have been asked for before the arguments are made, as StandInCastle reads them.
const PanelSample kBossSample(panels::ClubFbPVPPanel, {.player = "leader",
                                                       .before = AskForDungeon,
                                                       .args = [] { return Args{StandInCastle()}; }});
const PanelSample kLineUpSample(panels::ClubFbPvpLineUpPanel,
                                {.player = "leader", .before = AskForDungeon, .args = [] {
                                   GatherInCastle(StandInCastle());
                                   return Args();
                                 }});

}  // namespace
}  // namespace game::club_dungeon
