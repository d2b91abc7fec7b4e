/*
 * Lets members lend heroes to a castle, lets officers move them, and starts the fight against the
 * waves. One field, step_, decides what the lower half shows and what a tap means: StepAfter sets
 * it from news, and OnBottomButton opens the lists. Refreshing is split in two, the castle with
 * its slots above and the list or the information with the button below. Lending and moving are
 * sent to the server, and the screen changes when the news of them arrives.
 */
#include "data/club/club_battle_data_center.h"
#include "data/club/club_rights.h"
#include "data/club/own_club.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/pvp/fight.h"
#include "data_types/CLUB_BATTLE_BUY_CHALLENGE.h"
#include "data_types/CLUB_BATTLE_ENTER.h"
#include "data_types/CLUB_BATTLE_HERO_UPDATE.h"
#include "data_types/CLUB_BATTLE_MY_HERO.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/battle.h"
#include "enums/items.h"
#include "features/club_dungeon/castle_rules.h"
#include "features/club_dungeon/dungeon.h"
#include "features/club_dungeon/hero_card.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubFbHelpHeroPanel.h"
#include "panels/HeroDetailedAttributePanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "tables/rows/club_dungeon.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/pager.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/texts/count_down_timer.h"

namespace game::club_dungeon {
namespace {

using Dungeon = ClubBattleDataCenter;

bool MayArrange() { return club::HasRight(&JobTemplateVO::changeHero); }

// The heroes that members lend to a castle by day. In the evening its waves of monsters are fought from here.
class UIClubFbHelpHeroPanel : public PanelOf<panels::ClubFbHelpHeroPanel> {
 public:
  void OnOpen(int32_t castle) override {
    castle_ = castle;
    // Unknown makes the first refresh work the step out from the data instead of keeping one from
    // an earlier visit.
    step_ = CastleStep::Unknown;
    pager->onTurn = {this, &UIClubFbHelpHeroPanel::Turn};
    slots->SetItemCallbackAction(
        [this](UISuperGridItemCtrl& cell) { OnHeroUpItemClicked(cell.Data<ClubHeroHelpInfo>()); });
    choices->SetItemCallbackAction({this, &UIClubFbHelpHeroPanel::OnChoice});
    Watch({EmDataType::CLUB_BATTLE_HERO_UPDATE, EmDataType::CLUB_BATTLE_ENTER,
           EmDataType::CLUB_BATTLE_MY_HERO, EmDataType::CLUB_BATTLE_BUY_CHALLENGE},
          &UIClubFbHelpHeroPanel::RefreshUI);
    // The same news also reaches RefreshUI, but that keeps the Lending step. This handler resets
    // it, so the list closes once the hero is lent.
    Listen(EmDataType::CLUB_BATTLE_MY_HERO, &UIClubFbHelpHeroPanel::MyHeroHelpSuccess);
    AskWith(&UIClubFbHelpHeroPanel::AskForCastles);
  }

  void OnBottomButton() {
    using enum CastleStep;
    if (step_ == Fighting) {
      StartBattlePVE();
      return;
    }
    // The button is disabled in this case, but a tap on a free slot comes here as well through
    // OnHeroUpItemClicked.
    if (step_ == Waiting && !MayArrange()) return Toast("clubfb_change_tip");
    // Only Waiting and MayLend lead on to a list; a step that already has its list open stays.
    step_ = step_ == Waiting ? Arranging : step_ == MayLend ? Lending : step_;
    RefreshBottom();
  }

 private:
  void AskForCastles() { AskForDungeon(); }
  void RefreshUI() {
    ShowBattleHours(*time);
    // The step must be settled before RefreshBottom, which draws by it. The start of the battle
    // replaces whatever step there was, so an open list closes then.
    step_ = StepAfter(step_, Dungeon::IsFighting(), Dungeon::IsMyHeroHelped());
    RefreshTop();
    RefreshBottom();
  }

  void RefreshTop() {
    const auto row = ClubBattleTemplateVODataCenter::GetTemplateVO(castle_, true);
    title->SetText(row ? TextOf(Join(row->nameID, "_pve")) : "");
    name->SetText(row ? TextOf(Join(row->nameID, "_desc")) : "");
    pager->Show(CastleIds(), castle_);
    ShowHouse(*house, castle_);
    std::vector<Shared<ClubHeroHelpInfo>> lent = Dungeon::GetCastleHeroList(castle_);
    const auto settings = StaticDataCenter::GetClubConstVO();
    // Fills the list up with nulls, which become the free slots: 3 heroes with a helpNum of 5 give
    // two of them. More heroes than that are all kept, as the size is never lowered.
    lent.resize(std::max(lent.size(), static_cast<size_t>(settings ? settings->helpNum : 0)));
    slots->SetInfoList(lent, slot);
  }

  void RefreshBottom() {
    using enum CastleStep;
    const bool lists = step_ == Lending || step_ == Arranging;
    information->SetActive(!lists);
    list->SetActive(lists);
    cost->node().SetActive(step_ == Lending);
    if (step_ == Lending) {
      auto heroes = HeroQueries::GetHeroData();
      // Strongest first; heroes of equal power keep their order, so they do not swap places at
      // each refresh.
      std::ranges::stable_sort(heroes, std::greater(),
                               [](const auto& hero) { return hero->heroServerData->fightPower; });
      choices->SetInfoList(heroes, choice);
      if (const auto level = ClubLevelTemplateVODataCenter::GetTemplateVO(Dungeon::State().fightLevel, false))
        cost->Show(Cost(EItemType::Silver, 0, level->helpCost));
    }
    // The grid now holds lent heroes, where Lending fills it with the player's own. OnChoice reads
    // each cell by the step, so the two must agree on the type.
    if (step_ == Arranging) choices->SetInfoList(Dungeon::GetCastleHeroList(kNoPlace), choice);
    const std::string wanted =
        TextOf(Join("clubfb_info_des", castle_ % 10));  // its place in its level, from 1
    hint->SetText(wanted);
    // What follows belongs to the information part, which is hidden while a list is open.
    if (lists) return;

    const auto castle = Dungeon::GetCastleInfo(castle_);
    // The player fights only in his own castle, while its waves stand and he has not yet passed.
    // The test for null comes first, and the text below relies on it when it reads *castle.
    const bool fights = castle && castle_ == Dungeon::State().myCastleId && castle->isCompletePve == 0 &&
                        !Dungeon::State().isMyBattlePassed;
    about->SetText(step_ == Fighting && fights ? FightsLeft(*castle) : wanted);
    // The button is gone only during a battle in which the player cannot fight here. By day it
    // stays and offers to lend or to move.
    action->node().SetActive(step_ != Fighting || fights);
    action_caption->SetText(TextOf(step_ == Fighting  ? "clubfb_beginbattle"
                                   : step_ == Waiting ? "clubfb_switchhero"
                                                      : "CommunitySupport_others"));
    action->SetIsEnabled(step_ != Waiting || MayArrange());
  }

  void MyHeroHelpSuccess(bool) {
    Toast("club_myhero_up_success");
    // Without this StepAfter would keep Lending. From Unknown it arrives at Waiting, or at
    // Fighting if the battle has begun.
    step_ = CastleStep::Unknown;
    RefreshUI();
  }
  // The step is kept, so an officer can page from castle to castle with his list open and place
  // heroes as he goes. The place is an index into CastleIds, as the pager was given it.
  void Turn(int place) {
    castle_ = static_cast<int32_t>(CastleIds().at(static_cast<size_t>(place)));
    RefreshTop();
    RefreshBottom();
  }

  void OnChoice(UISuperGridItemCtrl& cell) {
    if (step_ == CastleStep::Lending) {
      Lend(cell.Data<HeroData>()->heroServerData->heroId);
    } else if (step_ == CastleStep::Arranging) {
      // The hero goes to the castle on show, which after paging may be another than the one the
      // screen opened with.
      ClubBattleCGMessage::CG_Club_Help_Hero_Up(OwnShortClubId(), cell.Data<ClubHeroHelpInfo>()->rolekey,
                                                castle_);
    }
  }
  KXTask<> Lend(int32_t hero) {
    // Read from the price on display, so the player is asked about the sum he has seen.
    const Cost price = cost->cost();
    const auto asking = Ask(TextOf("club_myhero_up"), price);
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    if (Dungeon::IsFighting()) co_return Toast("clubfb_lent_by_day");  // the battle has begun meanwhile
    if (price.Check()) ClubBattleCGMessage::CG_Club_Help_Hero(OwnShortClubId(), hero, castle_);
  }
  void OnHeroUpItemClicked(const Shared<ClubHeroHelpInfo>& lent) {
    if (!lent) {  // a free place asks for a hero, as the button does
      return step_ == CastleStep::Fighting ? Toast("clubfb_lent_by_day") : OnBottomButton();
    }
    // While heroes are being moved, a tap takes the hero out of this castle. In the other steps it
    // opens his details, if he came with them.
    if (step_ == CastleStep::Arranging)
      return ClubBattleCGMessage::CG_Club_Help_Hero_Down(OwnShortClubId(), lent->rolekey, castle_);
    if (lent->heroDetailed) Open(panels::HeroDetailedAttributePanel, lent);
  }

  // Works on the player's own castle and not on castle_. The two are the same here, since
  // RefreshBottom shows the button in battle only for his own.
  KXTask<> StartBattlePVE() {
    const auto castle = Dungeon::GetMyCastleInfo();
    if (!castle) co_return;
    if (castle->challenge == 0) {
      const Cost price = ChallengePrice();
      const auto asking = Ask(TextOf("clubfb_buy_times"), price);
      const bool agreed = co_await asking;
      if (agreed && price.Check())
        ClubBattleCGMessage::CG_Club_BuyChallenge_Info(OwnShortClubId(), castle->castleId);
      // Buying ends the tap; the fight needs another one.
      co_return;
    }
    const int32_t pve = Dungeon::CLUB_BATTLE_TYPE_PVE;
    const auto asking = Send<GC_Club_Battle_Challenge_Msg>(ClubBattleCGMessage::CG_Club_Battle_Challenge,
                                                           OwnShortClubId(), castle->castleId, pve);
    // Nothing is prepared before the server accepts, so a refusal leaves the player on this
    // screen.
    const auto accepted = co_await asking;
    if (!accepted) co_return;
    // Where the fight leads back to is set before the scene starts to change.
    PrepareFight({.type = BattleType::CLUB_BATTLE, .back = {.scene = SceneStart::ClubBattle}});
    GameStateManager::Instance().StartFight(SceneStart::ClubPVE, BattleType::CLUB_BATTLE, castle->waveId);
  }

  static constexpr int32_t kNoPlace = 0;  // of a hero that is lent to the club, but to no castle

  int32_t castle_ = 0;
  CastleStep step_ = CastleStep::Unknown;
  Field<UILabel> title{"castleTitle"}, name{"castleName"}, about{"about"}, hint{"hint"},
      action_caption{"actionCaption"};
  Field<UICountDownTimer> time{"battleTime"};
  Field<Pager> pager{"pager"};
  Field<UISuperGrid> slots{"slots"}, choices{"choices"};
  Field<ClubFbHeroItem> slot{"slot"}, choice{"choice"};
  Field<Node> information{"information"}, list{"heroList"}, house{"castleHouse"};
  Field<PriceCtrl> cost{"helpCost"};
  Field<UIButton3> action{"action"};
};

const PanelClass<UIClubFbHelpHeroPanel, &UIClubFbHelpHeroPanel::OnBottomButton> kHelpPanel(
    panels::ClubFbHelpHeroPanel);
// The argument is the id of the first castle, so the dungeon has to be asked for first.
const PanelSample kHelpSample(panels::ClubFbHelpHeroPanel,
                              {.player = "member", .before = AskForDungeon, .args = [] {
                                 return Args{FirstOf(Dungeon::State().clubCastleInfos)->castleId};
                               }});

}  // namespace
}  // namespace game::club_dungeon
