/*
 * Tracks how many heroes the role may hold, sells more places, and remembers which hero templates
 * it has owned. Both ways to buy lead to OfferPlaces, which adds up enough purchases, asks the
 * player once, and then tries one request for each. The count of places changes only when the
 * server's answer reaches OnReceiveHeroBagCountMsg.
 */
#include <algorithm>

#include "core/lifetime.h"
#include "data/heroes/hero_queries.h"
#include "data/items/cost.h"
#include "data/mirror.h"
#include "data/role/hero_room.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "protocol/heronew.h"
#include "shell/ask.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

PerLogin<std::vector<int32_t>> owned_hero_ids;

// Rows are keyed by the number of the purchase, from 1: after two purchases the next is row 3.
// Null means that no more can be bought.
Ptr<const HeroBagNumTemplateVO> PurchaseAfter(int32_t purchases) {
  return HeroBagNumTemplateVODataCenter::GetTemplateVO(purchases + 1, false);
}

// The arguments are taken by value because the coroutine outlives its caller while the question is
// open.
KXTask<> BuyPlaces(std::string question, Cost price, int32_t purchases) {
  const auto asking = Ask(question, price);
  const bool agreed = co_await asking;
  // The price is checked after the answer, since the diamonds may have changed meanwhile.
  if (!agreed || !price.Check()) co_return;
  for (; purchases > 0; --purchases) RoleDataCenter::SendCG_Hero_Bag_Dilatation();
}

// The player is told why, if he needs so many places, and buys them all at once.
void OfferPlaces(int32_t needed) {
  const int32_t room = RoleDataCenter::GetHeroBagRemainNum();  // less than none after gifts
  const int32_t free = std::max(room, 0);
  int32_t purchases = 0, places = 0, gems = 0;
  // Runs at least once, so that a plain purchase, with nothing needed, offers one step. With room
  // -2, 3 needed and 4 places a row, -2 + 4 is too few and -2 + 8 ends the loop after two
  // purchases.
  do {
    // heroBagDilatationCount counts places, not purchases, so the places gathered so far are added
    // before converting.
    const auto row = PurchaseAfter(BagPurchases(RoleDataCenter::Info().heroBagDilatationCount + places));
    if (!row)
      return MUtils::ShowNoticeWithoutCancel(needed > 0 ? TextOf("hero_bag_not_enough", free, needed)
                                                        : TextOf("HeroBagsBuysMaxTips"));
    ++purchases;
    places += row->addBagNum;
    gems += row->itemNum;
  } while (needed > 0 && room + places < needed);
  BuyPlaces(needed > 0 ? TextOf("HeroBagsFullTips", places, free, needed) : TextOf("HeroBagsBuyTips", places),
            {EItemType::Diamond, 0, gems}, purchases);
}

}  // namespace

bool CheckHeroRoom(int32_t heroes) {
  if (RoleDataCenter::GetHeroBagRemainNum() >= heroes) return true;
  OfferPlaces(heroes);
  return false;
}

void RoleDataCenter::OnReceiveOwendHeroMsg(const GC_Show_Obtain_HeroIds_Msg& msg) {
  *owned_hero_ids = ItemsOf(msg.heroIds);
}

// Skips known ids, so that an index from GetGetHeroIndex stays valid as heroes are added.
void RoleDataCenter::OnAddOwndHero(int32_t heroId) {
  if (!CheckHeroIsOwend(heroId)) owned_hero_ids->push_back(heroId);
}

int32_t RoleDataCenter::GetGetHeroIndex(int32_t heroId) {
  const auto found = std::ranges::find(*owned_hero_ids, heroId);
  return found == owned_hero_ids->end() ? -1 : static_cast<int32_t>(found - owned_hero_ids->begin());
}

const std::vector<int32_t>& RoleDataCenter::GetOwendHeroIds() { return *owned_hero_ids; }

void RoleDataCenter::OnReceiveHeroBagCountMsg(const GC_Hero_Bag_Dilatation_Msg& msg) {
  if (!CanPatch(msg)) return;
  // Compare before the new count is stored, or a rise could not be seen.
  if (msg.heroBagDilatationCount > Info().heroBagDilatationCount) Toast("HeroBag_BuyLimit");
  Info().heroBagDilatationCount = msg.heroBagDilatationCount;
}

int32_t RoleDataCenter::GetHeroBagCount() {
  const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(Info().vipLv);
  return Info().heroBagDilatationCount + (vip ? vip->heroBagNum : 0);
}

int32_t RoleDataCenter::GetHeroBagRemainNum() { return GetHeroBagCount() - HeroQueries::GetHeroDataCount(); }

int32_t RoleDataCenter::GetHeroBagBuyNum() { return BagPurchases(Info().heroBagDilatationCount); }

void RoleDataCenter::ShowHeroBagBuy(bool isNotEnough) {
  // Asks for one place more than are free: with 3 free it needs 4, so at least one purchase
  // follows.
  OfferPlaces(isNotEnough ? std::max(GetHeroBagRemainNum(), 0) + 1 : 0);
}

void RoleDataCenter::SendCG_Hero_Bag_Dilatation() {
  const auto row = PurchaseAfter(GetHeroBagBuyNum());
  if (row && Cost(EItemType::Diamond, 0, row->itemNum).Check())
    HeronewCGMessage::CG_Hero_Bag_Dilatation(true);
}

}  // namespace game
