/*
 * Fills cells and small widgets from the veteran player's data and from records built by hand,
 * then checks their texts, icons and effects. Each test shows one layout, reaches its widgets by
 * node name through Part and Find, and lets loads end before it takes a picture and reads the
 * results. Several widgets are filled twice, to see that nothing of the first filling stays. The
 * last test also feeds server answers into the stores and follows taps to other screens.
 */
#include "app/widget_gallery.h"
#include "data/artifacts/artifact.h"
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_helpers.h"
#include "data/ladder/ladder_data_center.h"
#include "data/role/role_data_center.h"
#include "data/soul_gear/soul_gear.h"
#include "data_types/FIRST_RECHARGE_DATA.h"
#include "engine/draw/particle_system.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rows/heroes_growth.h"
#include "tables/rows/ornaments.h"
#include "tables/rows/skins.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/heroes/fate_cells.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/heroes/skill_cells.h"
#include "widgets/items/equipment_cells.h"
#include "widgets/meters.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/small_lines.h"
#include "widgets/waiting/hero_cells.h"
#include "widgets/waiting/item_cells.h"
#include "widgets/waiting/lines.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;

struct WidgetGalleryCellsTest : WidgetGalleryTest {
  WidgetGalleryCellsTest() : WidgetGalleryTest("veteran") {}
  static const Shared<HeroData>& Hero(size_t index) { return HeroQueries::GetAllHero().at(index); }
  // Makes a separate entry on each call, so that a test can change the flags of one without
  // changing another made from the same hero.
  static Shared<ItemInfo> Entry(size_t index) {
    return MUtils::MakeItemInfo(Hero(index)->Key(), EItemType::Hero, 0);
  }
};

TEST_F(WidgetGalleryCellsTest, HeroCellsShowTheirStates) {
  Show("HeroCells");
  std::vector<Shared<ItemInfo>> entries;
  for (size_t i = 0; i < 8; ++i) entries.push_back(Entry(i));
  // All states are set before the first cell is shown. The tip "Floor 20" of entry 2 is looked for
  // among the captions below, along with the texts for a hero in a team and one who is away.
  entries[0]->isCheck = true;
  entries[0]->whichTeam = 2;
  entries[1]->heroType = ItemInfo::HeroType::Formation;
  entries[2]->heroType = ItemInfo::HeroType::UnOpen;
  entries[2]->customLockTips = "Floor 20";
  entries[3]->sourceType = ItemInfo::HeroSourceType::Trial;
  entries[3]->showType = ItemInfo::ShowType::ST_All;
  entries[4]->isGrey = entries[4]->isDoubleTowerOnHook = true;
  entries[5]->canBeCompoundMaterial = true;
  entries[6]->itemType = static_cast<int32_t>(EItemType::MaterialHero);
  entries[6]->itemId = 41;
  // An entry with no hero behind it. It is offered as the last choice and again in the third
  // place, so both kinds of cell have to cope with it.
  entries[7]->heroKey = entries[7]->itemId = 0;
  const auto choices = Find("choices").GetComponentsInChildren<UIChooseHeroItem>();
  // The loop goes by the cells of the layout, not by the entries: the layout may hold at most
  // eight choices, and the call on choices[6] needs at least seven.
  for (size_t i = 0; i < choices.size(); ++i) choices[i]->Show(entries[i]);
  choices[6]->SetChooseNum(3);

  const auto places = Find("places").GetComponentsInChildren<UIHeroRendererCtrl>();
  entries[1]->HideOption = ItemInfo::EHideOption::None;
  places[0]->Show(entries[0]);
  places[1]->Show(entries[1]);
  // The place has already shown entry 1 as an icon. Once the model is loaded, the icon must be
  // hidden, and both are checked after the frames have run.
  places[1]->Load(Hero(1)->heroTmpl->model);
  places[2]->Show(entries[7]);
  const auto heads = Find("heads").GetComponentsInChildren<AverageLevelItemCtrl>();
  heads[0]->SetData(Hero(0), 1, true);
  heads[1]->SetData(Hero(1), 999, false);
  // A head without a hero still writes its level, so "60" is expected among the texts. Of the
  // other two, only the one given true may light its effect.
  heads[2]->SetData(nullptr, 60, false);
  Part<HeroListItemTmpCtrl>("light").Show(Hero(2));
  Part<HeroPortraitCtrl>("elite").SetPortrait(*Hero(3));
  // Fills the same portrait a second time, now from bare values without a hero, so the picture
  // shows this filling and not the one above.
  Part<HeroPortraitCtrl>("elite").SetPortrait(
      {.pictureId = 1003, .camp = 2, .star = 120000, .level = 160, .isEliteTranscriptHero = true});
  Part<HeroDebrisListItemCtrl>("debris").Show(HeroFragments::GetHeroDebrisData().at(0));
  Part<ChooseHeroItemCtrl>("team").Show(Hero(0));
  Settle();
  Frames(55);
  LeavePicture("hero_cells");
  EXPECT_THAT(Texts("choices"),
              IsSupersetOf({TextOf("Cell_InSomeTeam"), TextOf("Cell_Away"), Join("Floor 20")}));
  EXPECT_TRUE(places[1]->ModelPanel->IsLoaded());
  EXPECT_FALSE(places[1]->heroIcon->uiSprite().IsShown());
  EXPECT_TRUE(heads[0]->effect->IsActive());
  EXPECT_FALSE(heads[1]->effect->IsActive());
  EXPECT_THAT(Texts("heads"), Contains("60"));
}

TEST_F(WidgetGalleryCellsTest, ItemCellsShowWhatThePlayerHolds) {
  Show("ItemCells");
  const auto equip = BagDataCenter::GetEquipsInBag().at(0);
  const auto fragment = BagDataCenter::GetFragmentInBag().at(0);
  const auto material = MakeShared<HeroMaterialNData>();
  material->heroMaterialId = 41;
  material->count = 2;
  const OrnamentsTemplateVO& ornament = OrnamentsTemplateVODataCenter::All().back();
  // One call for each way to refill an icon; the position in the array picks the icon, so the
  // layout needs at least ten. The lambdas hold the locals above by reference and must run while
  // those are alive.
  const std::function<void(UIIconCtrl&)> kCalls[] = {
      [&](UIIconCtrl& icon) { icon.SetEquipWithOutName(*equip); },
      [&](UIIconCtrl& icon) { icon.SetFragmentWithOutName(*fragment); },
      [&](UIIconCtrl& icon) { icon.SetItemWithOutName(*BagDataCenter::GetItemsInBag().at(0)); },
      [&](UIIconCtrl& icon) { icon.SetMaterialHeroWithOutName(HeroMaterialData(material)); },
      [&](UIIconCtrl& icon) { icon.SetHeroFragmentWithOutName(*HeroFragments::GetHeroDebrisData().at(0)); },
      [&](UIIconCtrl& icon) { icon.SetSkinWithOutName(skinTemplateVODataCenter::All().front()); },
      [&](UIIconCtrl& icon) { icon.SetOrnamentWithOutName(ornament); },
      [&](UIIconCtrl& icon) { icon.SetOrnamentChips(ornament, 4); },
      [&](UIIconCtrl& icon) { icon.SetArtifactDebrisData(54001, 12); },
      [&](UIIconCtrl& icon) { icon.SetArtifactDebrisData(987654, 1); }};
  const auto icons = Find("icons").GetComponentsInChildren<UIIconCtrl>();
  for (size_t i = 0; i < std::size(kCalls); ++i) {
    // Every icon is an artifact with the caption 77 before it is refilled. A setter that forgets
    // to reset something is caught by one of the later checks: the old id, the text "77", a hidden
    // icon or a particle system that stayed.
    icons[i]->SetInfo(35001, EItemType::Artifact, 77, true, 6);
    if (i % 2 == 0) Settle();  // the others are refilled while the artifact's effect loads
    kCalls[i](*icons[i]);
    EXPECT_NE(icons[i]->itemId(), 35001) << "a tap on icon " << i << " tells of the thing before";
  }
  // ElementsAre with one matcher allows exactly one error, the one about the unknown artifact
  // 987654. The other nine refills must therefore have logged nothing.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("987654")));

  Part<EquipListItemCtrl>("equip").Show(equip);
  Part<EquipmentDetailedItemCtrl>("choice").Show(equip);
  Part<EquipmentDetailedItemCtrl>("choice").SetSelectedState(true);
  Part<EquipFragmentListItemCtrl>("fragment").Show(fragment);
  const auto fate = MakeShared<FateItemData>();
  fate->fateTmpl = &StoryTemplateVODataCenter::All().front();
  Part<FateItemCtrl>("fate").SetInfo(fate);
  // A copy of the record, so that hasGot changes for this one alone and the list gets a row of
  // each kind.
  const auto active = MakeShared<FateItemData>(*fate);
  active->hasGot = true;
  Part<UIDynamicListCtrl>("bonds").SetList(2, MakeShared<FateList>(FateList{fate, active}));
  auto& other = Part<UIOtherEquipCtrl>("other");
  other.iconImg->SetImage(equip->equipTemplateVO->piture);
  other.ename->SetText(TextOf(equip->equipTemplateVO->nameID));
  Settle();
  Frames(10);
  LeavePicture("item_cells");
  // Icons with an even index had loaded their effect before the refill, those with an odd index
  // had not. Neither a finished effect nor one that arrives late may be left.
  EXPECT_FALSE(Find("icons").GetComponentInChildren<ParticleSystem>()) << "the artifacts' effects are gone";
  EXPECT_THAT(Texts("icons"), testing::Not(Contains("77")));
  for (const UIIconCtrl* icon : icons) EXPECT_TRUE(icon->iconImg->uiSprite().IsShown());
  EXPECT_THAT(Texts("bonds"), testing::SizeIs(2));
  EXPECT_THAT(Texts("equip"), Contains(Join("Lv.", equip->equipBagInfo->lv)));
}

TEST_F(WidgetGalleryCellsTest, LinesShowTheirRecordsAndAClosedClubFunctionSaysWhy) {
  Show("Lines");
  RoleInfoBean& role = RoleDataCenter::Info();
  // The offer shows once its function and the first purchase's gift are there. The player was second in last
  // week's ladder, which gives him a frame.
  EXPECT_FALSE(IsShown("offer"));
  Answer("GC_Update_OpenFunction", R"({"openFunctionList": [{"openFunctionId": 179}]})");
  UiContext::Current().data.ReceiveData(EmDataType::FIRST_RECHARGE_DATA);
  Answer("GC_LastWeek_Rank_Data", Join(R"({"uid": [1, )", role.roleKey, ", 3, 4]}"));
  Part<PlayerTag>("champion").Show(PlayerLook::Of(role));
  auto& frame = Part<HeadIconFrameCtrl>("champion");
  // 4 is the last of the four uids in the answer above, and fourth place earns no frame. The
  // player's own key stands second and does. Asking in this order also shows that one control can
  // go from no frame to a frame.
  frame.SetHeadIconFrame(4);
  EXPECT_FALSE(frame.GetIsHaveHeadFrame());
  frame.SetHeadIconFrame(role.roleKey);
  EXPECT_TRUE(frame.GetIsHaveHeadFrame());
  CommonItemInfoBundle border;
  border.iconID = 8007;
  border.myName = "Gilt Edge";
  border.desc = "For the ladder's best.";
  Part<UIHeadFrameCtrl>("headFrame").SetData(border);
  // Of the expected text "17/22" only the 17 is passed in here; the control has to find the 22
  // itself.
  Part<ClubNameCtrl>("club").SetData("Paper [b]Moon", 2, 17, true);
  const auto bet = MakeShared<Rolemammon>();
  bet->name = "Marigold";
  bet->diamond = 880;
  Part<BettingItemCtrl>("bettingItem").Show(bet);
  const auto bonus = MakeShared<AddAtt>();
  bonus->attid = 1;
  bonus->atttype = 2;
  bonus->attvalue = 120;
  Part<AddAttCtrl>("bonus").SetArrCtrlShow(bonus);
  // The full amount comes first and the present one second, so this writes "4/10". The slider
  // after it gets more than its full amount, 12 of 10.
  Part<SliderCtrl>("half").SetSlider(10, 4);
  Part<SliderCtrl>("full").SetSlider(10, 12);
  HeroSkillInfo skill;
  skill.skillName = "Paper Storm";
  // This sentence is also row 0 of "texts" further down, where it has to wrap and make the row
  // higher than 70.
  skill.skillDesc = "A whirl of confetti strikes every monster on the road, and slows it for three seconds.";
  Part<HeroSkillDesCtrl>("skillItem").SetData(skill);

  // Zeroed rows with only the needed fields set. The steps point into this array instead of
  // copying it, so it has to stay alive while the grid may read them.
  GrowupStarTemplateVO rows[2] = {};
  rows[0].prompt = "fate_old_friends_about";
  rows[0].risingStar = rows[1].risingStar = "fate_old_friends";
  rows[1].unlockSkill = 1;
  std::vector<Shared<HeroUpgradeInstruction>> steps;
  using Step = HeroUpgradeInstruction;
  // The unlocked and the locked step share rows[0], which has a prompt; the next step takes
  // rows[1], which unlocks a skill. The first element spells out std::pair because the list's type
  // is deduced from it, and the bare braces after it rely on that.
  for (const auto& [status, row] :
       {std::pair(Step::kUnlocked, &rows[0]), {Step::kNext, &rows[1]}, {Step::kLocked, &rows[0]}}) {
    steps.push_back(MakeShared<Step>());
    steps.back()->heroTmpl = Hero(0)->heroTmpl;
    steps.back()->growupTmpl = row;
    steps.back()->status = status;
  }
  Part<UISuperGrid>("steps").SetInfoList(steps, Ref(&Part<HeroUpgradeInstructionCtrl>("steps")),
                                         {.varyH = true});
  Part<UISuperGrid>("texts").SetInfoList(std::vector<std::string>{skill.skillDesc, skill.skillName},
                                         Ref(&Part<UICommonTextItemCtrl>("texts")), {.varyH = true});
  // At club level 1 only one of the two buttons lets its tap through, so entered ends at 1. The
  // text about level 3 gives the reason for the other.
  role.clubId = 1;
  role.clubLv = 1;
  int entered = 0;
  for (const char* button : {"hall", "war"}) {
    Part<ClubFunctionBtnCtrl>(button).clickHandle.Add([&] { ++entered; });
    Tap(button);
  }
  LeavePicture("lines");
  EXPECT_EQ(entered, 1);
  EXPECT_TRUE(IsShown("offer"));
  EXPECT_GT(Find("texts/listView/listGrid/0").GetComponent<UIWidget>()->Height(), 70) << "the text wraps";
  EXPECT_THAT(Texts(),
              IsSupersetOf({TextOf("club_opens_at_level_3"), Join("17/22"), Join("+ 120"), Join("4/10")}));
  // The links are tapped last because each opens a screen over the lines checked above. The help
  // panel is closed again so that it does not cover the next link.
  Tap("refundLink");
  EXPECT_TRUE(IsOpen("Global/UIHelpPanel"));
  Close("Global/UIHelpPanel");
  Tap("goTo");
  EXPECT_TRUE(IsOpen("City/RecruitUIpanel"));
}

}  // namespace
}  // namespace game
