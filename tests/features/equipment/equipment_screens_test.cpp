/*
 * Plays through the equipment screens as a player would: strengthening, enhancing, refining,
 * promoting, recasting, wearing and comparing pieces. A test opens a panel with its arguments,
 * taps nodes by name, and then compares the texts on the screen with the data centres behind it.
 * Several sign in again afterwards, to see that a change outlives the session. Others let the
 * server refuse or keep silent, or read the requests that were sent. Pieces, heroes and counts
 * come from the player the fixture signs in with, so the tests depend on what that player owns.
 */
#include "data/bag/refine.h"
#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/role/developer_mode.h"
#include "data/role/role_data_center.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/panel.h"
#include "enums/items.h"
#include "framework/ui_context.h"
#include "panels/HeroAttributePanel.h"
#include "protocol/equip.h"
#include "shell/game_content.h"
#include "support/game_test.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/waiting/item_cells.h"

namespace game::equipment {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::SizeIs;

constexpr std::string_view kWorkshop = "City/EquipEnhanceAndRefiningPanel";
constexpr std::string_view kForge = "Equipment/UIEquipmentForge";
constexpr int32_t kWhetstone = 104;
constexpr int64_t kOsric = 5006, kMarlow = 5023;
// Keys of the player's own pieces, and ids of kinds of pieces.
constexpr int64_t kForgedPiece = 8501, kSpareWeapon = 8507, kPlainAxe = 31003, kRefinedAxe = 31004;
constexpr int32_t kPlainAxesId = 1004, kMaterialId = 1002, kMadeId = 1003;
// The page is the first argument of the workshop, the piece to work on the second.
constexpr int32_t kEnhancingPage = 1, kRefiningPage = 2;  // of the workshop

class EquipmentScreensTest : public GameTest {
 protected:
  EquipmentScreensTest() : GameTest("veteran") {}

  // Looked up anew at each call, so a test sees the present record even if an answer has replaced
  // the earlier one.
  static Shared<EquipmentInfo> Piece(int64_t key) { return EquipmentDataCenter::GetDataByID(key); }
  static Shared<EquipDataInfo> Equip(int64_t key) { return BagDataCenter::GetEquipByKey(key); }
  static int32_t Copies(int32_t id) { return EquipRefine::CountUntouchedEquips(id); }
  // The grade comes first, then the four saved values; a roll that has not been saved is not among
  // them.
  static std::vector<int32_t> Refined(int64_t key) {
    const EquipFinishSuccinct& kept = *EquipRefine::GetEquipRefineInfoByKey(key)->equipFinishSuccinct;
    return {kept.grade, kept.curValue1, kept.curValue2, kept.curValue3, kept.curValue4};
  }
  static int64_t Gold() { return OwnedCount(EItemType::Silver); }
};

TEST_F(EquipmentScreensTest, APieceIsStrengthenedWithMaterialsAndStaysSo) {
  const int64_t gold = Gold();
  Open(kForge, {Piece(kForgedPiece)});
  Tap("btn_oneclickadd");
  Tap("btn_strength");
  EXPECT_EQ(Piece(kForgedPiece)->GetLevel(), 1);
  const int64_t gold_left = Gold();
  // The price is left open here; it only has to be more than nothing, and the same after the next
  // sign-in.
  EXPECT_LT(gold_left, gold);
  SignInAgain();
  EXPECT_EQ(Piece(kForgedPiece)->GetLevel(), 1);
  EXPECT_EQ(Gold(), gold_left);
}

TEST_F(EquipmentScreensTest, APieceIsEnhancedAndRefinedAndStaysSo) {
  const int64_t stones = OwnedCount(EItemType::NormalItem, kWhetstone);
  Open(kWorkshop, {kEnhancingPage, Equip(kPlainAxe)});
  Tap("enhance");
  EXPECT_EQ(Equip(kPlainAxe)->equipBagInfo->lv, 1);
  // The line shows the present level and the next one. The data already say 1, but the screen
  // still shows the step from 0 to 1 and moves on to 1 and 2 when its counting is done.
  EXPECT_THAT(Texts("levelLine"), testing::IsSupersetOf({"0 / 160", "1 / 160"}));  // still counting up
  Frames(180);                                                                     // no long one may skip it
  EXPECT_THAT(Texts("levelLine"), testing::IsSupersetOf({"1 / 160", "2 / 160"}));
  Tap("refineTab");
  // Chooses the other way of refining and then ten times at once, so that one tap on the button
  // below uses up ten whetstones.
  Tap("masterly");
  Tap("openTimes");
  Tap("refine10TimesItem/button");
  Tap("btnRefine");
  EXPECT_FALSE(IsShown("btnRefine"));  // nothing was lost
  Tap("btnSaveRefineAtt");
  // Kept as a plain copy of the numbers, to be compared with what the next sign-in brings.
  const auto refined = Refined(kPlainAxe);
  EXPECT_THAT(refined, Contains(testing::Gt(0)));
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kWhetstone), stones - 10);
  SignInAgain();
  EXPECT_EQ(Refined(kPlainAxe), refined);
  EXPECT_EQ(Equip(kPlainAxe)->equipBagInfo->lv, 1);
  EXPECT_EQ(Copies(kPlainAxesId), 1);  // its stack has lost it
}

TEST_F(EquipmentScreensTest, AFullPieceIsPromotedAndShowsWhatItGained) {
  Open(kWorkshop, {kRefiningPage, Equip(kRefinedAxe)});
  Tap("upLevelBtn");
  // Promotion raises the grade to 2 and starts all four values again from zero.
  EXPECT_THAT(Refined(kRefinedAxe), ElementsAre(2, 0, 0, 0, 0));
  EXPECT_THAT(Texts("promoted"), Contains("Refined +2"));
  Tap("promotedOk");
  EXPECT_FALSE(IsShown("promoted"));
}

TEST_F(EquipmentScreensTest, EachQuickTapEnhances) {
  Open(kWorkshop, {kEnhancingPage, Equip(kPlainAxe)});
  // The taps come faster than the answers, and still each must count: three taps, three levels.
  TapQuickly("enhance", 3);
  EXPECT_EQ(Equip(kPlainAxe)->equipBagInfo->lv, 3);
}

TEST_F(EquipmentScreensTest, TapsThatWaitAreForgottenWithTheirPage) {
  Open(kWorkshop, {kEnhancingPage, Equip(kPlainAxe)});
  // With a silent server the first request stays open and the later taps have to wait. Closing the
  // page must drop them.
  Serve(Serving::Silent);
  TapQuickly("enhance", 3);
  Close(kWorkshop);
  Serve(Serving::Usual);
  Pass(30);  // until the request is sent again
  Settle();
  // The request under way may still succeed when it is repeated, so one level is allowed; two
  // would mean that a waiting tap survived.
  EXPECT_LE(Equip(kPlainAxe)->equipBagInfo->lv, 1);
}

TEST_F(EquipmentScreensTest, ARefusedEnhancingIsNotCelebratedLater) {
  Open(kWorkshop, {kEnhancingPage, Equip(kPlainAxe)});
  Serve(Serving::Refusing);
  Tap("enhance");
  // The key of the changed piece must stay 0. If a refusal left it set, whatever reads it next
  // would take the piece for enhanced.
  EXPECT_EQ(BagDataCenter::State().equipmentChangedKey, 0);
}

TEST_F(EquipmentScreensTest, APieceCannotPassTwiceTheRolesLevel) {
  // Written straight into the client's record, which puts the piece exactly at its limit; one
  // level more would exceed it.
  Equip(kPlainAxe)->equipBagInfo->lv = 2 * RoleDataCenter::GetLevel();
  Open(kWorkshop, {kEnhancingPage, Equip(kPlainAxe)});
  // Called for its side effect: it empties the list of requests, so that the check below sees only
  // those of the two buttons.
  Sent();
  for (const char* button : {"enhance", "btnQiangHua5Times"}) Tap(button);
  EXPECT_THAT(Sent(), testing::IsEmpty());
  EXPECT_THAT(Texts(), Contains("A piece cannot pass twice your own level."));
}

TEST_F(EquipmentScreensTest, TheSmithMakesOnePieceOutOfThree) {
  const int32_t materials = Copies(kMaterialId), made = Copies(kMadeId);
  // The numbers below rest on this: of seven pieces six are used up for two new ones, and one is
  // left over.
  ASSERT_EQ(materials, 7);
  Open("City/EquipmentBuildPanel");
  Tap("equipGrid/listGrid/1/iconCtrl");
  Tap("compound");
  Pass(1.1);
  Settle();
  EXPECT_EQ(std::pair(Copies(kMaterialId), Copies(kMadeId)), std::pair(materials - 6, made + 2));
  SignInAgain();
  EXPECT_EQ(std::pair(Copies(kMaterialId), Copies(kMadeId)), std::pair(materials - 6, made + 2));
}

TEST_F(EquipmentScreensTest, AHeroWearsForgesAndTakesOffAPiece) {
  const auto hero = HeroQueries::GetHeroDataByHeroKey(kMarlow);
  // Reads the hero's parts at each call, so the same lambda tells the state before and after every
  // step.
  const auto worn = [&] { return EquipmentParts(*hero).GetPart(EquipmentPartType::Weapon); };
  ASSERT_FALSE(worn());
  Open("City/HeroInfoPanel", {1, kMarlow});
  Tap("weapon/secondEmpty");
  Tap("equipsGrid/listGrid/0/btnWear");
  // Wearing a piece closes the list of choices by itself.
  EXPECT_FALSE(IsOpen("Equipment/UIEquipmentReplace"));
  ASSERT_TRUE(worn());
  EXPECT_TRUE(IsShown("weapon/boxItem/EffectActiveCamp"));  // they are of one camp
  Tap("weapon/boxItem");
  Tap("btnForge");
  EXPECT_TRUE(IsOpen(kForge));
  // The forge must go first, because the next tap is meant for the hero's panel below it.
  Close(kForge);
  Tap("weapon/boxItem");
  Tap("btnTakeOff");
  EXPECT_FALSE(worn());
}

TEST_F(EquipmentScreensTest, APieceOfTheBagChangesHandsWithoutACopy) {
  // Lists the wearer of each bag entry with this key. An entry too many would add an element, so
  // ElementsAre with one hero checks both who wears the piece and that it exists once.
  const auto wearers = [] {
    std::vector<int64_t> heroes;
    for (const auto& piece : BagDataCenter::GetEquipsInBag()) {
      if (piece->Key() == kRefinedAxe) heroes.push_back(piece->equipBagInfo->heroKey);
    }
    return heroes;
  };
  // The second round gives the piece to Marlow while Osric still wears it, without taking it off
  // first.
  for (const int64_t hero : {kOsric, kMarlow}) {
    EquipCGMessage::CG_Dress_Equip(kRefinedAxe, hero);
    Settle();
    EXPECT_THAT(wearers(), ElementsAre(hero));
  }
  EquipCGMessage::CG_Unsnatch_Equip(kRefinedAxe, kMarlow);
  Settle();
  // Hero key 0 means that nobody wears it; the piece itself stays in the bag.
  EXPECT_THAT(wearers(), ElementsAre(0));
}

TEST_F(EquipmentScreensTest, OtherPiecesAreComparedWithTheWornOne) {
  // He wears the spare weapon, and another one is offered. 56 * 1.3 = 72.8 is shown as 72 and 28 *
  // 1.3 = 36.4 as 36, so fractions are cut off. The differences of -16 and -8 put the worn weapon
  // at 88 and 44.
  EquipCGMessage::CG_Dress_Equip(kSpareWeapon, kOsric);
  Open("Equipment/UIEquipmentReplace",
       {HeroQueries::GetHeroDataByHeroKey(kOsric), EquipmentPartType::Weapon});
  // It is made for his camp, and so gives him 30% more than 56 and 28.
  EXPECT_THAT(Texts("equipsGrid"), Contains("Duel Attack +72 (-16)\nAttack +36 (-8)"));
}

TEST_F(EquipmentScreensTest, APieceIsTakenFromItsWearerWhoIsShownWithCampAndStars) {
  // Marlow wears the weapon, but the list is opened for Osric, so its first row shows a piece that
  // belongs to somebody else.
  EquipCGMessage::CG_Dress_Equip(kSpareWeapon, kMarlow);
  Open("Equipment/UIEquipmentReplace",
       {HeroQueries::GetHeroDataByHeroKey(kOsric), EquipmentPartType::Weapon});
  for (const std::string_view mark : {"iconImg", "campType", "heroStar"})
    EXPECT_TRUE(IsShown(Join("equipsGrid/listGrid/0/wearer/", mark))) << mark;
  Tap("equipsGrid/listGrid/0/wearer");
  EXPECT_FALSE(IsOpen(panels::HeroAttributePanel)) << "which would tell of a bare one";
  Tap("equipsGrid/listGrid/0/btnReplace");
  EXPECT_EQ(Piece(kSpareWeapon)->GetOwnerHero()->Key(), kOsric);
}

TEST_F(EquipmentScreensTest, AFatedHeroLeadsToItsCardOrItsSources) {
  // The prefab is tried without the screen it belongs to, so it gets a panel of its own below the
  // UI root, and then the root's layer for its whole tree.
  Node& sheet = World::Current().NewNode("sheet", UIPanelManagerLocal::Instance().UiRoot().Get());
  sheet.AddComponent<UIPanel>();
  Node& node = Content().Keep<Template>({"FatedHero.prefab"})[0]->Instantiate(&sheet);
  node.SetLayerOfTree(sheet.Parent()->Layer());
  const auto fated = MakeShared<EuipmentsFatedHeroData>();
  fated->heroID = HeroQueries::GetHeroDataByHeroKey(kMarlow)->heroTmpl->heroID;
  for (const auto& [owned, panel] :
       {std::pair(false, "City/MaterialOriginPanel"), {true, "Global/HeroAttributePanel"}}) {
    // The same object is changed and shown again, so the second round also checks that Show
    // replaces what the first one set up.
    fated->isOwned = owned;
    node.GetComponent<EquipmentFatedHeroCtrl>()->Show(fated);
    Tap("fatedHero/heroIcon");
    EXPECT_TRUE(IsOpen(panel)) << panel;
    Close(panel);
  }
}

TEST_F(EquipmentScreensTest, ACostumeForATimeTellsWhatIsLeftThoughNobodyWearsIt) {
  Open("City/EquipmentBagPanel");
  Tap("skinTab");
  EXPECT_THAT(Texts("skinItemGrid"), Contains("4d 23:59 left"));
  Tap("skinItemGrid/2/icon");
  // Only the beginning is compared, because the time runs on while the test does.
  EXPECT_THAT(Texts("skinLeftTimer"), ElementsAre(testing::StartsWith("4d 23:")));
}

TEST_F(EquipmentScreensTest, OnlyGoodPiecesAreOfferedForRefining) {
  // The same axe is good enough for enhancing but not for refining; being the piece the workshop
  // was opened with does not put it among the choices.
  for (const auto& [page, offers_axe] : {std::pair(kEnhancingPage, true), {kRefiningPage, false}}) {
    Open(kWorkshop, {page, Equip(kRefinedAxe)});
    Tap("choose");
    EXPECT_EQ(std::ranges::count(Texts("choices"), "Wayfarer's Axe") > 0, offers_axe) << page;
    Close(kWorkshop);
  }
}

TEST_F(EquipmentScreensTest, TheWorkshopOpensWithOnePlainRefine) {
  Open(kWorkshop, {kRefiningPage, Equip(kPlainAxe)});
  // These choices are made only to be left behind: after reopening, the request must carry type 1
  // and one time again.
  Tap("masterly");
  Tap("openTimes");
  Tap("refine10TimesItem/button");
  Close(kWorkshop);
  Open(kWorkshop, {kRefiningPage, Equip(kPlainAxe)});
  Sent();
  Tap("btnRefine");
  EXPECT_THAT(Sent(), ElementsAre(Join("CG_Succinct_Equip equipKey=", kPlainAxe, " type=1 times=1")));
}

TEST_F(EquipmentScreensTest, AutomaticRefiningEndsWithARefusal) {
  // Toggled here and once more at the end, so the mode is as it was found. The checks between are
  // EXPECTs, which do not leave the test early.
  DeveloperMode::Toggle();
  Open(kWorkshop, {kRefiningPage, Equip(kPlainAxe)});
  Sent();
  Serve(Serving::Refusing);
  Tap("btnAutoRefine");
  // One request and no more: the refusal stops the series instead of starting the next round.
  EXPECT_THAT(Sent(), SizeIs(1));
  EXPECT_THAT(Texts("btnAutoRefine"), ElementsAre("Automatic"));
  DeveloperMode::Toggle();
}

TEST_F(EquipmentScreensTest, ARecastCampIsTaken) {
  const auto piece = Piece(kSpareWeapon);
  ASSERT_EQ(piece->Conf.quality, StaticDataCenter::GetConstVO()->recastQuality);  // just good enough
  Open(kForge, {piece});
  Tap("tabRecast");
  // Taken as a number before the recast, so a later change of the record cannot alter it.
  const int32_t before = piece->GetData().equipCamp;
  Tap("btnRecast");
  // The new camp is known as soon as the answer arrives, and lies in recastCamp until it is saved.
  // The wheel only shows it, and the button to save stays hidden until the wheel rests.
  const int32_t drawn = Piece(kSpareWeapon)->GetData().recastCamp;
  EXPECT_NE(drawn, before);
  EXPECT_FALSE(IsShown("btnSave"));
  Frames(30 * 8);  // the wheel comes to rest
  EXPECT_THAT(Texts("panelConfirm"), Contains(testing::StartsWith("Change its camp from Tide to ")));
  Tap("btnSave");
  EXPECT_EQ(Piece(kSpareWeapon)->GetData().equipCamp, drawn);
}

TEST_F(EquipmentScreensTest, ARecastSaysWhetherTheNewCampIsTheWearers) {
  // Gives a different camp from 1 to 5: 3 becomes 4, and 5 wraps round to 1.
  const int32_t camp = HeroQueries::GetHeroDataByKey(kOsric)->heroTmpl->campType, other = camp % 5 + 1;
  for (const auto& [now, drawn] : {std::pair(camp, other), {other, camp}}) {
    // Works on a copy and hands it back through SetData, so both cases are set up without a
    // request or a random draw.
    const auto record = MakeShared<EquipInfoNData>(Piece(kSpareWeapon)->GetData());
    record->heroKey = kOsric, record->equipCamp = now, record->recastCamp = drawn;
    Piece(kSpareWeapon)->SetData(record);
    Open(kForge, {Piece(kSpareWeapon)});
    Tap("tabRecast");
    EXPECT_EQ(Texts("keepCamp").front().ends_with("which is its wearer's?"), drawn == camp);
    Close(kForge);
  }
}

// Signs in with another player, whose shelves for these two tabs are empty, so that the button of
// the empty page is there to tap.
class EmptyShelfTest : public GameTest {
 protected:
  EmptyShelfTest() : GameTest("reveller") {}
};

TEST_F(EmptyShelfTest, LeadsToWhereItsThingsComeFrom) {
  for (const auto& [tab, page] : {std::pair{"artifactTab", "bagItemRoot"}, {"skinTab", "skinItemRoot"}}) {
    Open("City/EquipmentBagPanel");
    Tap(tab);
    Tap(std::string(page) + "/empty/button");
    EXPECT_TRUE(IsOpen("City/UIFbLevelPanel")) << tab;
    Close("City/UIFbLevelPanel");
  }
}

}  // namespace
}  // namespace game::equipment
