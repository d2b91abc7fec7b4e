/*
 * Plays expeditions on a board of cards that lie face down. Turning a card costs provisions and
 * shows a guard, a rival, a box, an omen or the lord, whose defeat opens the way to the next
 * layer. A fight goes from the card through the choice of a team to the result and back to the
 * board. The tests follow this path, leave it halfway, or change the client's cards and the
 * server's behaviour to reach rare states. The last ones are about the guide's words on a first
 * visit, which need a board that has not been explained yet.
 */
#include "app/back_key.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/formation/common_formation.h"
#include "data/heroes/hero_queries.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/lists.h"
#include "data/pvp/fight.h"
#include "data/pvp/pvp_data_center.h"
#include "engine/ui/sprite.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "features/expedition/layer_rules.h"
#include "features/guide/public/elite_dialogue_box.h"
#include "panels/BattleFormationPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/EliteCopyPanel.h"
#include "panels/EliteCopyPanel_help.h"
#include "panels/FbJieSuanUIpanel.h"
#include "panels/ITEMPOPTIPS.h"
#include "panels/TeamFightingMainPanel.h"
#include "protocol/elite_transcript.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "support/fight_test.h"
#include "tables/rows/guide.h"

namespace game::expedition {
namespace {

using testing::ElementsAre;
using testing::Matches;
using Layer = EliteCopyManager;
using Kind = EnumEliteCopyCardType;

constexpr int32_t kAgainstRival = 2;  // a card's fightType

class ExpeditionTest : public FightTest {
 protected:
  ExpeditionTest() : FightTest("veteran") {
    // Marks the first help and the tips of the eight kinds of cards as seen, so none of them opens
    // over the board and catches a tap.
    Layer::SetEliteCopyTipState(Layer::FirstOpenTipShow, 1);
    for (int kind = 1; kind <= 8; ++kind) Layer::SetEliteCopyTipState(TipOf(Kind{kind}), 1);
    OpenBoard();
  }
  void OpenBoard() {
    Open(panels::EliteCopyPanel);
    Pass(3);  // the cards are dealt
  }
  // Places count from 1 like boxId, but their nodes count from 0; place 1 is places/0.
  void TurnOver(int32_t place) {
    Tap(Join("places/", place - 1));
    Frames(40);  // the card shows itself first
  }
  static int32_t Provisions() { return Layer::State().EliteCopyInfoData->tili; }
};

TEST_F(ExpeditionTest, TheLordOpensTheWayToTheNextLayer) {
  const int32_t provisions = Provisions();
  TurnOver(Layer::GetBoxBeanByType(Kind::Boss)->boxId);
  EXPECT_EQ(Provisions(), provisions - 1);
  Tap("fightInfo/fight");
  ConfirmTeam();
  // Drops the requests made so far, so the one that reports the end of the fight must come from
  // the fight itself.
  Sent();
  PlayFight();
  EXPECT_THAT(Sent(), testing::Contains(testing::StartsWith("CG_Elisitcopy_finish")));
  Tap("refightBtn");
  FinishLoading();
  ASSERT_TRUE(IsOpen(panels::EliteCopyPanel));
  // The lord gives back more than the one that turning his card has cost.
  EXPECT_GT(Provisions(), provisions);
  Pass(3);
  Settle();
  Pass(3);  // the other cards have turned over by themselves
  EXPECT_TRUE(Layer::CheckGetAllCard());
  if (IsOpen(panels::CommonRewardPanel)) Tap("collect");

  // After four descents the way is closed, so the first round stays on layer 1. With three the
  // same taps lead down, which the label tells after the loop.
  for (const int before : {4, 3}) {  // times that the player has gone deeper today
    EXPECT_THAT(Texts("layerLabel"), ElementsAre("Layer 1"));
    WillHold("expedition_ways", Join(R"({"down": )", before, "}"));
    Tap("nextBtn");
    Tap("OKBtn");  // the guards stay behind
    EXPECT_EQ(Matches(testing::Contains("The way down opens again tomorrow."))(Texts()), before == 4);
    Pass(3);
  }
  EXPECT_THAT(Texts("layerLabel"), ElementsAre("Layer 2"));
  SignInAgain();
  OpenBoard();
  EXPECT_THAT(Texts("layerLabel"), ElementsAre("Layer 2"));
}

TEST_F(ExpeditionTest, WhoeverLeavesWhileACardTurnsHearsWhatLayBelowIt) {
  // Taps without the frames that TurnOver waits for, so the back key comes while the card is still
  // turning.
  Tap(Join("places/", Layer::GetBoxBeanByType(Kind::Box)->boxId - 1));
  EXPECT_FALSE(IsOpen(panels::CommonRewardPanel));
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  EXPECT_FALSE(IsOpen(panels::EliteCopyPanel));
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
}

TEST_F(ExpeditionTest, AFightThatIsNotBegunIsForgotten) {
  constexpr int32_t kStage = 10301;
  TurnOver(Layer::GetBoxBeanByType(Kind::Boss)->boxId);
  Tap("fightInfo/fight");
  // Closing the choice of a team must also drop the fight prepared for the card. Otherwise the
  // campaign's sweep that follows could be taken for a fight of the expedition, and its one win
  // would not be counted.
  Tap("CommonFormationPanel/closeButton");
  WarCGMessage::CG_War_Start(/*isFast=*/1, kStage, 1);
  Settle();
  EXPECT_EQ(BattleFieldDataCenter::FindWave(kStage)->num, 1) << "the sweep belongs to the campaign";
}

TEST_F(ExpeditionTest, AFightThatATeamMateBeginsMeanwhileKeepsItsWayBack) {
  TurnOver(Layer::GetBoxBeanByType(Kind::Boss)->boxId);
  Tap("fightInfo/fight");
  // Another fight takes the place of the prepared one. The choice of a team has to close, but
  // without wiping out the way back that now belongs to the new fight.
  PrepareFight({.type = BattleType::TEAMFIGHTING_BATTLE, .back = {panels::TeamFightingMainPanel}});
  GameStateManager::Instance().StartFight(SceneStart::TeamFightingPve, BattleType::TEAMFIGHTING_BATTLE,
                                          10301);
  EXPECT_FALSE(IsOpen(panels::BattleFormationPanel));
  EXPECT_EQ(CurrentFight().back.panel, panels::TeamFightingMainPanel);
}

TEST_F(ExpeditionTest, ABeginnerAloneBeatsNoGuard) {
  // Takes the hero with the least power and saves him as the whole team, so the defeat does not
  // hang on chance.
  const HeroList heroes = HeroQueries::GetHeroData(/*Camp=*/0, /*includeElite=*/false);
  const auto beginner = *std::ranges::min_element(
      heroes, {}, [](const auto& hero) { return hero->heroServerData->fightPower; });
  CommonFormation::SaveFormation(CommonFormation::EliteCopyFormationTarget, std::array{beginner->Key()});
  // Rivals are left out, because they fight by way of the PvP data and not as guards.
  const auto card = FirstWhere(*Layer::State().EliteCopyInfoData->checkpointBoxBean, [](const auto& each) {
    return Kind{each->status} == Kind::EliteMonster && each->fightType != kAgainstRival;
  });
  TurnOver(card->boxId);
  Tap("fightInfo/fight");
  ConfirmTeam();
  PlayFight();
  EXPECT_TRUE(IsShown("losePanel"));
}

TEST_F(ExpeditionTest, WhoeverIsHiredForTheLabyrinthKeepsHisPlaceInItsTeam) {
  constexpr auto kTeam = CommonFormation::EliteCopyFormationTarget;
  constexpr int32_t kHired = 2;  // one of the lists of a run
  EliteTranscriptCGMessage::CG_Show_Lamp_Info(0);
  EliteTranscriptCGMessage::CG_Get_Layer_Function_Info(kHired);
  Settle();
  auto team = *CommonFormation::LoadFormation(kTeam);
  // Puts a hero hired in the labyrinth into the second slot of the expedition's team, where he
  // cannot fight.
  const int64_t hired = team[1] = EliteTranscriptDataCenter::EliteTranscriptDatas()->heros->front()->Key();
  CommonFormation::SaveFormation(kTeam, team);
  Settle();
  TurnOver(Layer::GetBoxBeanByType(Kind::Boss)->boxId);
  Tap("fightInfo/fight");
  Tap("item 0/portrait");
  ConfirmTeam();
  // Two are missing in the fight: the hired one, and the first hero, whom the tap on his portrait
  // has taken out.
  const size_t own = team.size() - 2;
  EXPECT_EQ(CurrentFight().team.size(), own);
  SignInAgain();
  // Only the slot the player emptied himself may change. The hired hero keeps the second one, even
  // after a new sign-in.
  team[0] = CommonFormation::kEmptySlot;
  EXPECT_EQ(CommonFormation::GetFormation(kTeam), team) << hired;
}

TEST_F(ExpeditionTest, ARivalMeetsTheTeamThatWasChosen) {
  const auto card = FirstWhere(*Layer::State().EliteCopyInfoData->checkpointBoxBean,
                               [](const auto& each) { return each->fightType == kAgainstRival; });
  ASSERT_TRUE(card);
  TurnOver(card->boxId);
  Tap("fightInfo/fight");
  Tap("item 0/portrait");
  ConfirmTeam();
  // The tap took one hero out, so the player's side must hold the five that remain and not the
  // team as it was saved.
  EXPECT_EQ(PvpDataCenter::State().leftInfo.heroBeanList->size(), 5);
}

TEST_F(ExpeditionTest, ACardRisesAtTheTouchAndLiesDownAgainAfterARefusal) {
  const Node& sheet = Find("places/0/sheet");
  // A refusal must lay the card down at its usual size. With a silent server no answer comes, so
  // the second tap shows it still raised.
  Serve(Serving::Refusing);
  Tap("places/0");
  EXPECT_EQ(sheet.Scale().x, 1);
  Serve(Serving::Silent);
  Tap("places/0");
  EXPECT_GT(sheet.Scale().x, 1);
}

TEST_F(ExpeditionTest, ATapTurnsWhatALostRequestHasLeftFaceDown) {
  // Sets the lord as turned and beaten on the client alone, as if the request that turns the other
  // cards had been lost.
  for (const auto& card : *Layer::State().EliteCopyInfoData->checkpointBoxBean)
    if (Kind{card->status} == Kind::Boss) card->isOpen = card->isKill = 1;
  // Without provisions an ordinary card could not be turned; once the lord is beaten the request
  // must go out all the same.
  Layer::SetStamina(0);
  const auto hidden = FirstWhere(*Layer::State().EliteCopyInfoData->checkpointBoxBean,
                                 [](const auto& each) { return each->isOpen == 0; });
  Sent();
  Tap(Join("places/", hidden->boxId - 1));
  EXPECT_THAT(Sent(), testing::Contains(testing::StartsWith("CG_Elisitcopy_open")));
}

TEST_F(ExpeditionTest, ATurnedOmenTellsWhatItDoes) {
  const auto omen = FirstWhere(*Layer::State().EliteCopyInfoData->checkpointBoxBean,
                               [](const auto& each) { return Kind{each->status} == Kind::SpecialEvent; });
  ASSERT_TRUE(omen);
  TurnOver(omen->boxId);
  Pass(3);
  // The first tap turned the card; this second one, on the open card, asks what it does.
  Tap(Join("places/", omen->boxId - 1));
  EXPECT_TRUE(IsOpen(panels::ITEMPOPTIPS));
}

TEST_F(ExpeditionTest, ABoxThatWasEmptiedTurnsGrey) {
  const auto box = FirstWhere(*Layer::State().EliteCopyInfoData->checkpointBoxBean,
                              [](const auto& each) { return Kind{each->status} == Kind::HappinessBox; });
  ASSERT_TRUE(box);
  TurnOver(box->boxId);
  Pass(3);
  // The grey picture lies over the box and is fully visible once the box has been emptied.
  EXPECT_EQ(Find(Join("places/", box->boxId - 1, "/usedUp")).GetComponent<UIWidget>()->Alpha(), 1);
}

TEST_F(ExpeditionTest, WhatAFightBringsIsShownBefore) {
  CheckpointBoxBean card;
  card.status = static_cast<int32_t>(Kind::Boss);
  // Asks the rule directly with a card made by hand; the 1 is the layer.
  EXPECT_EQ(SpoilsOf(card, 1).provisions, 4);
  EXPECT_FALSE(SpoilsOf(card, 1).drops.empty());
  card.state = 1;  // once won, it drops nothing more
  EXPECT_TRUE(SpoilsOf(card, 1).drops.empty());
}

// Starts from the board that the base class has opened and goes back to the city, so that the next
// opening counts as the first. Other lessons are answered as finished, and only the first help is
// marked as unseen.
class FirstVisitTest : public ExpeditionTest {
 protected:
  FirstVisitTest() {
    Close(panels::EliteCopyPanel);
    GameStateManager::Instance().Start(SceneStart::City);
    FinishLoading();
    Answer("GC_Load_Newguide", R"({"step": 999, "detailedStep": 999, "eventIdList": []})");
    Layer::SetEliteCopyTipState(Layer::FirstOpenTipShow, 0);
    // Qualified, because the plain name would find the fixture's own Open.
    game::Open(panels::EliteCopyPanel);
    Pass(3);
    EXPECT_FALSE(IsShown("dialogue")) << "the help comes first";
    Close(panels::EliteCopyPanel_help);
    Pass(2);
  }
};

TEST_F(FirstVisitTest, IsExplainedBelowTheCards) {
  for (const std::string_view line : {"Story_Expedition_1", "Story_Expedition_2"}) {
    EXPECT_THAT(Texts("dialogue"), ElementsAre(TextOf(line)));
    Tap("dialogue/paper");
    // Gives the next line time to be written; a tap before that would only complete it.
    Pass(1.2);
  }
  EXPECT_FALSE(IsShown("dialogue"));
  TurnOver(1);
  EXPECT_EQ(Provisions(), 11);
}

TEST_F(FirstVisitTest, ItsWordsLieBelowWhatThePlayerOpens) {
  for (const bool by_key : {true, false}) {
    Tap("chestBtn");
    // The back key and the tap must reach the treasures on top. If one went through to the
    // dialogue, its first line would be gone below.
    by_key ? ReturnUtil::AndroidEscapeForReturn() : Tap("treasures/back");
    Frames(30);
    EXPECT_FALSE(IsShown("treasures"));
  }
  EXPECT_THAT(Texts("dialogue"), ElementsAre(TextOf("Story_Expedition_1")));
}

TEST_F(FirstVisitTest, ItsWordsAreGoneWhenThePlayerComesBack) {
  Tap("EliteCopyPanel/closeButton");
  Open(panels::EliteCopyPanel);
  EXPECT_FALSE(IsShown("dialogue"));
  // A lesson that was broken off must not keep the cards locked.
  TurnOver(1);
}

TEST_F(FirstVisitTest, WhoeverLeavesBeforeItIsExplainedGoesOnPlaying) {
  Tap("EliteCopyPanel/closeButton");
  // A whole campaign fight is played, since a lesson left halfway could block the way to its
  // result.
  FightToTheResult(10301);
  EXPECT_TRUE(IsOpen(panels::FbJieSuanUIpanel));
  EXPECT_NE(GuidePort::Get().Position().groupID, 1040) << "another lesson can begin";
}

TEST_F(ExpeditionTest, ALineOfAnyLengthIsWrittenInASecond) {
  DialogueTemplateVO line;
  line.textID = "lampTips17";
  // The line has to be long; a short one would be finished in a second at any speed.
  ASSERT_GT(TextOf(line.textID).size(), 200u);
  bool goes_on = false;
  ScreenSlot<guide::EliteDialogueBox>::Call(&guide::EliteDialogueBox::ShowDialogue, line,
                                            Callback<>([&] { goes_on = true; }));
  // Comes at once, while the line is still being written.
  Tap("dialogue/paper");
  EXPECT_FALSE(goes_on) << "the tap writes the rest";
  // Begins the same line afresh, and this time lets it finish. After 1.2 seconds nothing is left
  // to write, so one tap goes on.
  ScreenSlot<guide::EliteDialogueBox>::Call(&guide::EliteDialogueBox::ShowDialogue, line,
                                            Callback<>([&] { goes_on = true; }));
  Pass(1.2);
  Tap("dialogue/paper");
  EXPECT_TRUE(goes_on);
}

}  // namespace
}  // namespace game::expedition
