/*
 * Sets up hero tables and plays the server's part for tests of the hero data. The constructor
 * resets the constants and then loads the tables in a way that keeps them. Tests build records
 * with Hero and hand them over by ReceiveHeroes, which wraps them in a successful answer.
 */
#pragma once

#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

#include "data/dots/dots.h"
#include "data/heroes/hero_data.h"
#include "protocol/heronew.h"
#include "support/constants.h"
#include "support/stores.h"
#include "support/tables.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {

// A logged-in player without heroes.
//
// Hero lines: 10 to 12 (camp 1, three to five stars, awakens into 20), 20 (camp 2, six stars, legendary),
// 30 (camp 1, three stars).
struct HeroStoreTest : testing::Test, Stores {
  using Bean = Shared<HeroAttributeBean>;

  HeroStoreTest() {
    LoadTables({});
    Constants() = {};
    Constants().chance = 10000;
    Constants().refreshTime = 5;
    Tables({});
  }

  static constantTemplateVO& Constants() { return EditConstants(); }

  static void Tables(std::map<std::string, std::string> texts) {
    // emplace leaves an entry that is already there, so a test that passes its own HeroTemplateVO
    // replaces all of these lines, not single ones.
    texts.emplace(
        "HeroTemplateVO",
        "heroID,baseheroID,star,nextStar,campType,heroQuality,canStar,reincarnationhero,KXattack,hp,"
        "model,heroRarity,storyID\n"
        "10,10,30000,11,1,1,1,20,100,1000,7,1,101|102\n11,10,40000,12,1,1,1,20,100,1000,7,1,\n"
        "12,10,50000,0,1,1,0,20,100,1000,7,1,\n20,20,60000,0,2,3,0,10,200,2000,8,3,0\n"
        "30,30,30000,0,1,1,0,0,50,500,9,2,\n");
    texts.emplace("HeroFragmentTemplateVO", "heroID,star,synthesis\n1000,30000,30\n3000,30000,20\n");
    LoadTablesKeepingConstants(std::move(texts));
  }

  static Bean Hero(int64_t key, int32_t id, int32_t level = 1, int64_t power = 0) {
    auto record = MakeShared<HeroAttributeBean>();
    // The key is also the getTime, so a hero with a higher key has a later one.
    record->key = record->getTime = key;
    record->heroId = id;
    record->lv = level;
    record->fightPower = power;
    return record;
  }

  template <class Message>
  void Receive(const Message& answer) {
    Stores::Receive<Message>([&](Message& sent) {
      sent = answer;
      // Set after the copy, so the answer reports success whatever feedback the test's message
      // had.
      sent.feedback = kSuccess;
    });
  }

  void ReceiveHeroes(std::vector<Bean> records, bool first_load = true) {
    GC_HeroDetailedList_Show_Msg answer;
    answer.isInit = first_load;
    *answer.showHeroDetailedList = std::move(records);
    Receive(answer);
  }

  // Keeps the order of the list, so tests can check sorting too.
  static std::vector<int64_t> KeysOf(const HeroList& heroes) {
    std::vector<int64_t> keys;
    for (const auto& hero : heroes) keys.push_back(hero->Key());
    return keys;
  }

  void RefuseLastRequest() { requests.last_ended({RequestEnd::Refused, -1002}); }
};

}  // namespace game
