/*
 * Keeps the latest answers of the gift activity for the login and derives from them the named
 * boxes and whether buying is over. The data answer rebuilds the boxes before it is published, so
 * listeners find them ready. The award answer is stored first, because ShowAward() reads it from
 * the state to decide on a pop-up.
 */
#include "data/recruit/hero_gift.h"

#include "core/lifetime.h"
#include "data/items/reward_popup.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data_types/HeroGiftAwardInfo.h"
#include "data_types/HeroGiftInfo.h"
#include "panels/HeroGiftUIPanel.h"
#include "panels/UIOrnamentPickPanel.h"
#include "protocol/answers.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr int32_t kGiftBoxes = 4;
constexpr int32_t kLargeGift = 2;

PerLogin<HeroGiftState> gifts;

const AnswerHandlers kGiftHandlers{HeroGiftDataCenter::ReceiveHeroGiftData,
                                   HeroGiftDataCenter::ReceiveHeroGiftLargeAwardData};

}  // namespace

HeroGiftState& HeroGiftDataCenter::State() { return *gifts; }

void HeroGiftDataCenter::ReceiveHeroGiftData(const Shared<GC_Show_Hero_Gift_Data_Msg>& msg) {
  gifts->heroGift = msg;
  if (!msg) return;
  // Either sign is enough: a status of 1, or a count of 4 boxes bought.
  gifts->isAlreadyBuy = msg->status == 1 || msg->buyNUm == kGiftBoxes;
  CollectHeroGiftBoxData();
  Publish(EmDataType::HeroGiftInfo);
}

void HeroGiftDataCenter::ReceiveHeroGiftLargeAwardData(const Shared<GC_Get_Hero_Gift_Award_Msg>& msg) {
  gifts->heroAward = msg;
  ShowAward();
  Publish(EmDataType::HeroGiftAwardInfo);
}

void HeroGiftDataCenter::CollectHeroGiftBoxData() {
  auto& boxes = gifts->heroGiftBoxList;
  // Every call builds the list anew, so repeated answers do not add the boxes twice.
  boxes.clear();
  if (!gifts->heroGift) return;
  for (const auto& gift : *gifts->heroGift->list) {
    auto box = MakeShared<HeroGiftBox>();
    // The size before the push gives the number, so the first box asks for
    // OperationHeroGift_Box_Name01 and the second for the one ending in 02.
    box->boxName = Localization::Get(Join("OperationHeroGift_Box_Name0", boxes.size() + 1));
    box->heroGiftBean = gift;
    boxes.push_back(std::move(box));
  }
}

// While the gifts' screen is open, its light finds a box before it shows it. No pop-up may cover the screen
// of the ornament raids, which shows by itself what they bring.
void HeroGiftDataCenter::ShowAward() {
  const auto& award = gifts->heroAward;
  if (!award || IsPanelActive(panels::UIOrnamentPickPanel)) return;
  // A large gift, type 2, pops up even over the gifts' own screen.
  if (award->type != kLargeGift && IsLocalPanelOpen(panels::HeroGiftUIPanel)) return;
  CommonRewardPanel::Show(award->rewardList);
}

}  // namespace game
