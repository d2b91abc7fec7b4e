/*
 * Times how encoded answers travel through the receivers into the stores and on to the dots, and
 * how compounds are found, for a player with 1,000 heroes. The answers are encoded before the
 * timed loops, so decoding, storing and judging count but the building of messages doesn't.
 * HeroBench loads the tables when it is made; the benchmarks that need a full account then call
 * OwnEverything, while the login benchmark applies its answers to the tables alone. Checks after
 * some loops turn a run on missing data into an error, so that a fast time can't come from empty
 * stores.
 */
#include <benchmark/benchmark.h>

#include <string>

#include "data/bag/bag_data_center.h"
#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/formation/main_line_up.h"
#include "data/heroes/hero_compound.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "protocol/answers.h"
#include "protocol/arena.h"
#include "protocol/bag_info.h"
#include "protocol/codec.h"
#include "protocol/ornament.h"
#include "protocol/war.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

// The tables in HeroBench spell this number out as text, so a change here must be made there too.
constexpr int kStar = 30000;  // of all heroes here
constexpr int kOwnedHeroes = 1000;
// With 1,000 heroes each form is owned five times, which gives the formulas a second hero of the
// same form to use.
constexpr int kHeroForms = 200;
constexpr int kSparePieces = 1000;
constexpr int kOrnaments = 500;
constexpr int kStacks = 5000;

// Takes the message by value, so that the feedback is set on a copy and not on the caller's
// message.
template <class Message>
Bytes Encoded(Message answer) {
  answer.feedback = kSuccess;
  Bytes bytes;
  WireWriter writer(bytes);
  WriteRecord(writer, answer);
  return bytes;
}

// Makes heroes with the keys 1 to count. The multipliers scatter levels and powers without a
// random source, so every run sees the same data: key 3 gets form 4, level 3 * 37 % 100 + 1 = 12
// and power 23757.
Bytes HeroAnswer(int count, bool first_load) {
  GC_HeroDetailedList_Show_Msg answer;
  answer.isInit = first_load;
  for (int key = 1; key <= count; ++key) {
    auto& hero = *answer.showHeroDetailedList->emplace_back(MakeShared<HeroAttributeBean>());
    hero.key = hero.getTime = key;
    hero.heroId = key % kHeroForms + 1;
    hero.lv = key * 37 % 100 + 1;
    hero.fightPower = key * 7919 % 100000;
    for (int skill = 0; skill < 6; ++skill) hero.heroSkillList->push_back(MakeShared<HeroSkill>());
  }
  return Encoded(answer);
}

// Key and item id are the same number, so a later change finds its stack by the id alone.
Shared<ItemBagInfo> StackOf(int32_t id, int32_t status) {
  auto stack = MakeShared<ItemBagInfo>();
  stack->key = stack->itemId = id;
  stack->count = 10;
  stack->statusType = status;
  return stack;
}

Bytes ItemAnswer() {
  GC_Show_ItemBagInfo_List_Msg answer;
  answer.bagType = BagDataCenter::Item;
  // 7919 shares no factor with 5000, so each id from 1 to 5000 comes exactly once but out of
  // order: 1, 2920, 839 and so on. The login benchmark's count of items relies on that.
  for (int i = 0; i < kStacks; ++i) answer.showItemBagList->push_back(StackOf(i * 7919 % kStacks + 1, 0));
  return Encoded(answer);
}

struct HeroBench : Stores {
  // The tables must be there before an answer is applied, because heroes, items and pieces name
  // their rows by id. The ids in the answers stay within the rows made here.
  HeroBench() {
    std::string heroes = "heroID,baseheroID,star,campType\n";
    for (int id = 1; id <= kHeroForms; ++id) heroes += Join(id, ",", id, ",30000,", id % 5 + 1, "\n");
    std::string formulas =
        "ID,formulaType,indexType,heroID1,heroNum1,heroType2,heroStar2,heroNum2,heroID3,heroNum3\n";
    // Form 7 gets the row 7,1,3,7,1,3,30000,2,7,1: one hero of form 7, two of type 3 with the
    // common star, and one more of form 7. Type 3 is also the campType that the hero table gives
    // to form 7.
    for (int id = 1; id <= kHeroForms; ++id)
      formulas += Join(id, ",1,", id % 5 + 1, ",", id, ",1,", id % 5 + 1, ",30000,2,", id, ",1\n");
    std::string items = "itmeID,type,sort\n";
    // Only 40 sort values exist, so 125 items share each of them.
    for (int id = 1; id <= kStacks; ++id) items += Join(id, ",8,", id % 40, "\n");
    LoadTables({{"HeroTemplateVO", heroes},
                {"formulaTemplateVO", formulas},
                {"ItemTemplateVO", items},
                {"heroLimitTemplateVO", "id,levelLimit\n30000,1\n"},
                {"OrnamentsTemplateVO", "ornamentsID,equipType\n1,5\n2,6\n"},
                {"EquipTemplateVO", "equipID,equipType\n1,1\n2,2\n3,3\n4,4\n"}});
    LoadRole();
  }

  // Hands the bytes to the receiver registered for the message's type, which must exist because
  // the result of Find is used at once. The dots are flushed here too, so their cost is part of
  // each measured answer.
  template <class Message>
  void Apply(const Bytes& bytes) {
    WireReader reader(bytes);
    (*receivers.Find(Message::kType.id))(reader);
    FlushDots();
  }

  // The first eight heroes wear a piece in every position, so that no dot can stop early.
  void FillBag() {
    GC_Show_EquipBagInfo_List_Msg bag;
    // The first 32 pieces are four for each of eight heroes: i = 5 is a piece of type 2 on hero 2.
    // The 1,000 after them have hero key 0 and are spare.
    for (int i = 0; i < kSparePieces + 32; ++i) {
      auto& piece = *bag.showEquipBagList->emplace_back(MakeShared<EquipBagInfo>());
      piece.key = i + 1;
      piece.equipId = i % 4 + 1;
      piece.count = 1;
      piece.heroKey = i < 32 ? i / 4 + 1 : 0;
    }
    Apply<GC_Show_EquipBagInfo_List_Msg>(Encoded(bag));

    GC_Get_OrnamentsInfo_List_Msg ornaments;
    // Two ornaments for each of the same eight heroes make 16: i = 5 is ornament 2 on hero 3.
    // Unlike kSparePieces, kOrnaments includes the worn ones, which leaves 484 spare.
    for (int i = 0; i < kOrnaments; ++i) {
      auto& ornament = *ornaments.updateOrnamentsList->emplace_back(MakeShared<OrnamentsInfo>());
      ornament.key = i + 1;
      ornament.itemId = i % 2 + 1;
      ornament.heroKey = i < 16 ? i / 2 + 1 : 0;
    }
    Apply<GC_Get_OrnamentsInfo_List_Msg>(Encoded(ornaments));
  }

  void OwnEverything() {
    // Heroes come first, since the pieces, the team and the line-up below refer to their keys.
    Apply<GC_HeroDetailedList_Show_Msg>(HeroAnswer(kOwnedHeroes, true));
    Apply<GC_Show_ItemBagInfo_List_Msg>(ItemAnswer());
    FillBag();
    constexpr int32_t kBattleTeam = 2;
    CommonFormation::Receive(kBattleTeam, CommonFormation::Keys{1, 2, 3, 4, 5, 6, 7, 8});
    for (int key = 1; key <= 8; ++key) {
      auto& slot = *MainLineUp::Get().slots.emplace_back(MakeShared<ArenaEmbattleInfo>());
      slot.heroKey = slot.index = key;
    }
  }
};

// From the bytes to the dots; must fit into one frame of 33 ms.
void ThousandHeroesAndFiveThousandItemsAtLogin(benchmark::State& state) {
  HeroBench bench;
  const Bytes answer = HeroAnswer(kOwnedHeroes, true), items = ItemAnswer();
  for (auto _ : state) {
    // Without this reset only the first pass would be a login, and later ones would meet heroes
    // already stored. The items aren't reset, and the check below makes sure that repeated answers
    // still leave exactly 5,000 stacks.
    HeroStore::State() = {};
    bench.Apply<GC_HeroDetailedList_Show_Msg>(answer);
    bench.Apply<GC_Show_ItemBagInfo_List_Msg>(items);
  }
  if (BagDataCenter::GetItemsInBag().size() != kStacks) state.SkipWithError("items are missing");
  if (HeroQueries::GetHeroDataCount() != kOwnedHeroes) state.SkipWithError("heroes are missing");
}
BENCHMARK(ThousandHeroesAndFiveThousandItemsAtLogin)->Unit(benchmark::kMillisecond);

// Must stay below 1 ms.
void OneOfThousandHeroesChanges(benchmark::State& state) {
  HeroBench bench;
  bench.OwnEverything();
  // Key 1 is already owned, so the answer meets a stored hero and the count stays at 1,000.
  const Bytes answer = HeroAnswer(1, false);
  for (auto _ : state) {
    bench.Apply<GC_HeroDetailedList_Show_Msg>(answer);
    FlushDots();
  }
}
BENCHMARK(OneOfThousandHeroesChanges)->Unit(benchmark::kMillisecond);

// The heroes' dots are judged again too. Must stay below 1 ms.
void OneItemChangesBesideThousandHeroes(benchmark::State& state) {
  HeroBench bench;
  bench.OwnEverything();
  GC_UpDate_ItemBagInfo_List_Msg change;
  change.bagType = BagDataCenter::Item;
  change.updateItemBagList->push_back(StackOf(1, BagDataCenter::UpdateModify));
  const Bytes answer = Encoded(change);
  for (auto _ : state) {
    bench.Apply<GC_UpDate_ItemBagInfo_List_Msg>(answer);
    FlushDots();
  }
}
BENCHMARK(OneItemChangesBesideThousandHeroes)->Unit(benchmark::kMillisecond);

// All compounds that can be made at once, and the dots of the heroes who can be compounded. Must stay below 5
// ms.
void CompoundsOfThousandHeroes(benchmark::State& state) {
  HeroBench bench;
  bench.OwnEverything();
  size_t found = 0, lit = 0;
  for (auto _ : state) {
    found = UIRedPointHeroCompoundManager::GetOneKeyCompounds(kStar).size();
    // Gathered once for each pass and shared by the thousand judgements below, as the list doesn't
    // depend on the hero being judged.
    const auto spendable =
        UIRedPointHeroCompoundManager::GetHeroAndMaterialList(HeroQueries::GetAllHero(), 0);
    lit = 0;
    for (const auto& hero : HeroQueries::GetAllHero()) {
      const HeroTemplateVO& row = *hero->heroTmpl;
      lit += UIRedPointHeroCompoundManager::JudgeHeroCanCompound(
          HeroGrowth::GetCompoundFormulaTempDataByMainMaterial(row.heroID, row.campType), hero, spendable);
    }
  }
  // Both numbers come from the last pass. The limits lie below the 1,000 heroes owned, but high
  // enough to show that the search had real work.
  if (found < 100 || lit < 900) state.SkipWithError("there is nothing to compound");
}
BENCHMARK(CompoundsOfThousandHeroes)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
