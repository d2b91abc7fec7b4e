/*
 * Sells further fights and cheers, sends cheers for a player and shows how near the reward for
 * cheering is. The panels read what is left from the shared championship state, draw themselves
 * again on its updates and close once their last stage has passed. The two shops share one
 * template, which turns a price table into a purchase, and differ in table, item, last stage and
 * request. Sending cheers checks the count first, then waits for the answer before it reports the
 * gain and closes.
 */
#include "data/items/cost.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/all_star/bonus.h"
#include "features/all_star/championship.h"
#include "features/shop/public/purchase_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/CrossServerAllStarBuyFightTimesPanel.h"
#include "panels/CrossServerAllStarBuyInspireTimesPanel.h"
#include "panels/CrossServerAllStarInspirePanel.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "tables/rules/prices.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/parts/show_text.h"

namespace game::all_star {
namespace {

constexpr int32_t kFightItem = 9102, kCheerItem = 9103;

// With a word, once the part of the championship is over that a dialog belongs to.
bool IsOver(Stage last) {
  // Stages are compared by their order, and the last stage itself still counts as open.
  const bool over = WorldStars::State().crtStatus > last;
  if (over) Toast("interfaceId152");
  return over;
}

// How near the player is to the reward for cheering, which he collects here. The piece is `CheeringReward`.
class CheeringReward : public ScreenPart {
 public:
  void OnEnable() override { Watch(EmDataType::CrossServAllStarDataUpdate, &CheeringReward::Redraw); }
  void OnCollect() { CrossallstarCGMessage::CG_Cross_AllStar_Request_buy(kCheeringReward, 1, true); }

 private:
  void Redraw() {
    const auto rules = WorldStars::Constants();
    if (!rules) return;
    const CrossAllStarState& championship = WorldStars::State();
    const auto prize = PrizeOf(rules->inspireRewardID).ToRewardData();
    // Only the first amount is shown. A text without a readable prize leaves the picture as it
    // was.
    if (!prize->empty()) award_->SetRewardData(prize->front());
    const int32_t cheers = championship.haveInspireTimes;
    // While the flag is set the label counts, as in 3/10. Once it is off, a fixed text takes the
    // place of the numbers.
    cheers_->SetText(championship.canGetInspireReward
                         ? TextOf("csaInterfaceId11", Join(cheers, "/", rules->inspireNum))
                         : TextOf("csaClickTips38"));
    // Reaching the number exactly is enough, but the flag must be set too, so a high count alone
    // doesn't bring the button back.
    collect_->node().SetActive(championship.canGetInspireReward && cheers >= rules->inspireNum);
  }

  Field<AwardCtrl> award_{"award"};
  Field<UILabel> cheers_{"cheers"};
  Field<UIButton3> collect_{"collect"};
};
const ComponentClass<CheeringReward, &CheeringReward::OnCollect> kCheeringClass;

// Sells further fights of the qualifying, or further cheers. Each is dearer than the one before.
template <const auto& id>
class TriesPanel : public PanelOf<id, shop::PurchasePanel> {
 public:
  void OnOpen() override { this->Watch(EmDataType::CrossServAllStarDataUpdate, &TriesPanel::ShowLeft); }

 protected:
  // Asked again on each update, so it has to read the current number and not one kept from the
  // opening.
  virtual std::string LeftText() const = 0;
  virtual Stage LastStage() const = 0;
  template <class Row>
  static shop::Purchase Tries(int32_t item, const PriceTiers& prices, int32_t bought) {
    // Row chooses the table. Its first row gives the currency, while the amounts come from the
    // tiers in prices. An empty table gives an empty purchase.
    const auto tiers = DataCenter<Row>::All();
    if (tiers.empty()) return {};
    const Row& currency = tiers.front();
    // The price depends on what was bought before: three more after two are asked for as Cost(2,
    // 3). The number bought is fixed when the purchase is made, and only the count varies later.
    return {.thing = {EItemType::NormalItem, item, 1}, .cost = [=, &currency](int32_t count) {
              return Cost(currency.itemType, currency.itemID, prices.Cost(bought, count));
            }};
  }

 private:
  void ShowLeft() {
    // The return keeps the label from being written once the panel is closing. The base class
    // depends on a template argument, so its methods are found only through this->.
    if (IsOver(LastStage())) return this->ClosePanel();
    left->SetText(LeftText());
  }

  Field<UILabel> left{"triesLeft"};
};

// Sells further fights of the qualifying.
class CrossServAllStarBuyFightTimesPanel : public TriesPanel<panels::CrossServerAllStarBuyFightTimesPanel> {
  // May be null, so both users check it: the label then shows 0 and the goods are empty.
  static Shared<GC_Cross_Prebattle_msg_Msg> Qualifying() {
    return WorldStars::GetPlayerPerBattle(Stage::CSASS_Prebattle);
  }
  Stage LastStage() const override { return Stage::CSASS_Prebattle; }
  std::string LeftText() const override {
    return TextOf("csaClickTips62", Qualifying() ? Qualifying()->canfightTimes : 0);
  }
  shop::Purchase Goods() const override {
    const auto state = Qualifying();
    // Without the answer the number bought is unknown, and with it the tier at which the price
    // starts.
    if (!state) return {};
    return Tries<csaBatNumTemplateVO>(kFightItem, AllStarFightPrices(), state->buyTimes);
  }
  void Order(int32_t count, const RequestEnded& ended) override {
    CrossallstarCGMessage::CG_Cross_AllStar_Request_buy(kMoreFights, count, true, ended);
  }
};

// Sells further cheers.
class CrossServAllStarBuyInspireTimesPanel
    : public TriesPanel<panels::CrossServerAllStarBuyInspireTimesPanel> {
  // Cheers are sold for much longer than fights, up to and including the stage of the final.
  Stage LastStage() const override { return Stage::CSASS_Championbattle; }
  std::string LeftText() const override {
    return TextOf("csaInterfaceId15", WorldStars::State().levelInspireTimes);
  }
  shop::Purchase Goods() const override {
    // Unlike the fights, the number of cheers bought stands in the shared state itself, so no
    // answer of a stage is needed.
    return Tries<csaInspireNumTemplateVO>(kCheerItem, AllStarInspirePrices(),
                                          WorldStars::State().buyInspireTimes);
  }
  void Order(int32_t count, const RequestEnded& ended) override {
    CrossallstarCGMessage::CG_Cross_AllStar_Request_buy(kMoreCheers, count, true, ended);
  }
};

// Cheers for a player, who becomes more popular by it.
class CrossServAllStarInspirePanel : public PanelOf<panels::CrossServerAllStarInspirePanel> {
 public:
  // The first two numbers are ignored, since Redraw takes what is left from the shared state,
  // which stays current while the panel is open.
  void OnOpen(int32_t /*left*/, int32_t /*bought*/, int64_t player, std::string name) override {
    player_ = player;
    part::ShowText(name_, {name});
    // Redraw keeps the count it finds, so the count must start from 1 for each player.
    count_->Reset(1, 1, 1);  // whatever the one before was given
    count_->onLimit = [](CountStepper::Limit limit) {
      using enum CountStepper::Limit;
      if (limit == MoreAtMax || limit == TypedAboveMax) Toast("csaClickTips25");
    };
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarInspirePanel::Redraw);
  }

  KXTask<> OnClickSureBtn() {
    const auto count = static_cast<int32_t>(count_->Count());
    // Held against the state at the moment of the tap: with 3 left, a count of 4 is refused here
    // and nothing is sent.
    if (count > WorldStars::State().levelInspireTimes) {
      Toast("csaClickTips25");
      co_return;
    }
    // The comparison becomes 0 up to the battle for scores and 1 from the stage after it.
    const int32_t between_servers = WorldStars::State().crtStatus > Stage::CSASS_Scorebattle;
    const auto rules = WorldStars::Constants();
    // Worked out before the wait, so the message tells the gain by the rules and the bonus at the
    // time of sending. The factor is widened first, so the product is formed in 64 bits. At 10 for
    // a cheer, 3 cheers give 30 before the bonus.
    const int64_t gained = WithBonus(rules ? int64_t{rules->inspirePopularity} * count : 0, kMoreForCheering);
    const auto cheering =
        Send(CrossallstarCGMessage::CG_Cross_AllStar_Inspire, between_servers, player_, int64_t{count});
    const auto cheered = co_await cheering;
    // After a failure the panel stays open with its count, so the player can try again.
    if (!cheered) co_return;
    Toast("csaClickTips11", gained);
    ClosePanel();
  }

 private:
  void Redraw() {
    if (IsOver(Stage::CSASS_Championbattle)) return ClosePanel();
    const int32_t left = WorldStars::State().levelInspireTimes;
    left_->SetText(TextOf("csaInterfaceId15", left));
    // Only the upper limit follows the state. The count chosen so far is handed back, so an update
    // doesn't throw the player back to 1.
    count_->Reset(1, left, std::max<int64_t>(count_->Count(), 1));
  }

  int64_t player_ = 0;
  Field<UILabel> name_{"cheered"}, left_{"cheersLeft"};
  Field<CountStepper> count_{"stepper"};
};

const PanelClass<CrossServAllStarBuyFightTimesPanel> kMoreFightsPanel(
    panels::CrossServerAllStarBuyFightTimesPanel);
const PanelClass<CrossServAllStarBuyInspireTimesPanel> kCheersPanel(
    panels::CrossServerAllStarBuyInspireTimesPanel);
const PanelClass<CrossServAllStarInspirePanel, &CrossServAllStarInspirePanel::OnClickSureBtn> kInspirePanel(
    panels::CrossServerAllStarInspirePanel);
// The qualifying's data is requested first, because both the label and the price of this panel are
// read from it.
const PanelSample kMoreFightsSample(panels::CrossServerAllStarBuyFightTimesPanel,
                                    {.player = "star2", .before = [] {
                                       WorldStars::RequestDataByStatus(Stage::CSASS_Prebattle);
                                     }});
const PanelSample kCheersSample(panels::CrossServerAllStarBuyInspireTimesPanel, {.player = "star3"});
// The arguments follow the order of OnOpen, so the first two have no effect on what is shown.
const PanelSample kInspireSample(panels::CrossServerAllStarInspirePanel,
                                 {.player = "star3", .args = [] {
                                    return Args{5, 0, int64_t{30'010'001}, std::string("Amber Ash")};
                                  }});

}  // namespace
}  // namespace game::all_star
