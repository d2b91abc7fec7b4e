#include <gmock/gmock.h>

#include "protocol/harem.h"
#include "shell/texts.h"
#include "support/heroes.h"

namespace game {
namespace {

using testing::ElementsAre;

using CompanionsTest = HeroStoreTest;

TEST_F(CompanionsTest, ACompanionsFavourIsToastedOnlyWhenItRises) {
  Localization::Install("Harem_ReceiveFavor = +{0}");
  GC_Harem_Interact_Msg interact;
  interact.harems->haremId = 10;
  interact.harems->favor = 20;
  GC_Show_Harem_Info_Msg list;
  list.harems->push_back(interact.harems);
  Receive(list);
  Receive(interact);
  interact.harems->favor = 25;
  Receive(interact);
  EXPECT_THAT(messages.Take(), ElementsAre("tip +5"));
  Localization::Clear();
}

}  // namespace
}  // namespace game
