/*
 * Ties the shops to the server's answers and to the functions that the player opens. Opening one
 * sends a request, and the answer is then published or stored by a handler. For the special offers
 * this forms a cycle: the answer sets a timer, and the timer asks again when the goods are
 * renewed.
 */
#include "data/publish.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_data_center.h"
#include "data/shop/shop_dots.h"
#include "data_types/PRICE_SHOP_SHOW.h"
#include "enums/functions.h"
#include "protocol/answers.h"
#include "protocol/black_marketeer.h"
#include "protocol/mystery_shop.h"
#include "protocol/special_price_shop.h"

namespace game {
namespace {

constexpr int32_t kOpenToAll = 1;  // the other special offers are for clubs

// The answer's content is not used; its arrival alone raises the flag.
void GC_War_BlackMarketeer(const Shared<GC_War_BlackMarketeer_Msg>&) {
  RoleDataCenter::State().isFightOverOpenBlackMarket = true;
}

void GC_Show_SpecialPriceShop(const Shared<GC_Show_SpecialPriceShop_Msg>& msg) {
  Publish(EmDataType::PRICE_SHOP_SHOW, {msg});
  // An answer for a club shop must not move the timer, which asks only for the shop open to all.
  if (msg->shopType == kOpenToAll) PriceShopUpdate(msg->reFreshcdTime);
}

const AnswerHandlers kShopHandlers{ShopDataCenter::ShowMallList, ShopDataCenter::BuyMall,
                                   GC_War_BlackMarketeer, GC_Show_SpecialPriceShop};

void OpenMysteryShop() {
  CheckMainCityShopRP();
  MysteryShopCGMessage::CG_Show_MysteryShop(true);
}
void OpenSpecialOffers() { SpecialPriceShopCGMessage::CG_Show_SpecialPriceShop(kOpenToAll, true); }
const Registered<TopicFunction> kShopFunctions{
    {.id = EmFunctionID::MysteriousShop, .opened = OpenMysteryShop, .has_city_dot = true},
    {.id = EmFunctionID::Store, .opened = OpenSpecialOffers}};

}  // namespace
}  // namespace game
