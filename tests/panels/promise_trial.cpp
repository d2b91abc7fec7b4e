#include "panels/promise_trial.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <limits>
#include <regex>
#include <vector>

#include "app/server_process.h"
#include "data/items/cost.h"
#include "data/items/item_info.h"
#include "data/items/owned.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"
#include "enums/items.h"
#include "framework/panels/open.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_manager.h"
#include "panels/CommonRewardPanel.h"
#include "panels/UILogPanel.h"
#include "panels/growth_promises.h"
#include "panels/panel_trial.h"
#include "panels/sight.h"
#include "panels/text_faults.h"
#include "panels/tried_panel.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "support/running_game.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/price.h"
#include "widgets/money/money_ctrl.h"

namespace game {
namespace {

constexpr int kCount = 2;    // of what is bought, sold or used at once
constexpr int kForAll = 50;  // prices of one, for what is done to all at once
constexpr int kMostQuestions = 3, kMostPopUps = 8, kMostWaits = 8, kMostFree = 6;

// What gives something else than stands beside it, and may. Some also take something else.
constexpr bool kAlsoPrice = true;
constexpr struct {
  std::string_view panel, button;
  bool is_price_excused = false;
} kExcused[] = {
    // draws by chance, beside all that they may bring
    {"City/ClimbTowerLevelInfoPanel", "roll"},
    {"City/DirectionalRecruitEntranceUIpanel", "onceBtn"},
    {"City/DirectionalRecruitEntranceUIpanel", "tenBtn"},
    {"City/OperationCardsPanel", "egg"},
    {"City/RoulettePanel", "oneBtn"},
    {"City/RoulettePanel", "tenBtn"},
    {"City/TreasureRewardPanel", "again"},
    // goes on as long as there is something to pay with, beside the price of one step
    {"City/ArtifactDetailsPanel", "advBtn10", kAlsoPrice},
    {"City/EquipEnhanceAndRefiningPanel", "btnQiangHua5Times", kAlsoPrice},
    {"City/PetPanel", "autoObj", kAlsoPrice},
    {"City/RecruitContinuityPanel", "screenSound", kAlsoPrice},
    // ends with the star, for which fewer attempts may be enough
    {"City/StatuePartsTenUpPopup", "upStar", kAlsoPrice},
    // purchases whose rewards are collected later
    {"City/FirstChargePanel", "recharge"},
    {"City/PrivilegePanel", "buyCard"},
    {"City/RechargeCompilationPanel", "buyCard"},
    {"City/RechargeArtifactBattlePass", "buy"},
    {"City/RechargeHeroBattlePass", "buy"},
    {"City/RechargeLampGodBattlePassPanel", "buy"},
    // the camp goes on finding things
    {"City/FbIdleAwardPanel", "getBtn"},
    // all that is ready, beside what comes with the last of them
    {"City/OperationActivity", "takeAll"},
    // beside what a better throw or a higher place brings
    {"Club/ShakeDicePanel", "takeAward"},
    {"City/ArenaPanel", "applaudAll"},
    // heroes are born, not given, and parts lie in cells of their own
    {"City/OneKeyCompoundPanel", "upStarsBtn"},
    {"City/StatuePartsDecomposePanel", "break", kAlsoPrice},
    // counts only what is spare
    {"City/OrnamentRefiningMaterialNotEnoughPanel", ""},
};

// Some things have several kinds, such as a gift that lies among the items.
bool IsSameThing(const Amount& a, const Amount& b) {
  if (a.kind == b.kind && (a.id == b.id || IsCurrency(static_cast<int32_t>(a.kind)))) return true;
  const ItemAppearance one = AppearanceOf(a.kind, a.id), other = AppearanceOf(b.kind, b.id);
  return !one.nameID.empty() && one.nameID == other.nameID && one.iconID == other.iconID;
}

std::string Told(const Amount& amount) {
  return Join(amount.count, " ", GetCommonItemInfo(amount.kind, amount.id).myName);
}

// Each thing once: what was taken, or what was given.
std::vector<Amount> Sum(const std::vector<Amount>& dealings, int sign) {
  std::vector<Amount> sums;
  for (const Amount& each : dealings) {
    if (each.count * sign <= 0) continue;
    auto same = std::ranges::find_if(sums, [&](const Amount& sum) { return IsSameThing(sum, each); });
    if (same == sums.end()) same = sums.insert(same, {each.kind, each.id, 0});
    same->count += std::abs(each.count);
  }
  return sums;
}

bool HasButton(const Node& node, const Node& besides) {
  return std::ranges::any_of(node.GetComponentsInChildren<UIButton>(), [&](const UIButton* button) {
    const Node& other = button->node();
    return IsInSight(other) && !besides.IsUnder(&other) && !other.IsUnder(&besides);
  });
}

// Of a list, whose cells are called by their numbers.
bool IsCell(const Node& node) {
  const std::string& name = node.Name();
  return !name.empty() && name.find_first_not_of("0123456789") == name.npos;
}

// What is shown goes with the buttons that are nearest to it, but not across the edge of a cell.
bool BelongsTo(const Node& button, const Node& shown, const Node& panel) {
  const Node* above = &shown;
  while (above != &panel && above->Parent() && !IsCell(*above) && !HasButton(*above, shown))
    above = above->Parent();
  if (!button.IsUnder(above)) return false;
  for (const Node* each = &button; each != above; each = each->Parent()) {
    if (IsCell(*each) && !shown.IsUnder(each)) return false;
  }
  return true;
}

// An amount as it is written: "500", "12.3K", and of "3/5" what is needed.
struct Mark {
  Amount thing;
  std::string count;
  int distance;  // from the button
};

std::string Needed(std::string_view text) {
  const std::string plain = WithoutMarkup(text);
  return plain.substr(plain.find('/') + 1);
}

std::vector<Mark> PricesFor(const Node& button, const Node& panel) {
  std::vector<Mark> prices;
  for (const PriceCtrl* price : panel.GetComponentsInChildren<PriceCtrl>()) {
    const bool tells_owned = price->cost().count == price->cost().Owned();
    if (IsInSight(price->node()) && price->amount && !tells_owned)
      prices.push_back({price->cost(), Needed(price->amount->Text()), Distance(button, price->node())});
  }
  for (const UIIconCtrl* icon : panel.GetComponentsInChildren<UIIconCtrl>()) {
    if (!icon->lblNumber || !IsInSight(icon->lblNumber->node())) continue;
    const std::string& number = icon->lblNumber->Text();
    if (number.find('/') != number.npos)
      prices.push_back(
          {{icon->itemType(), icon->itemId(), 0}, Needed(number), Distance(button, icon->node())});
  }
  return prices;
}

std::vector<Amount> RewardsIn(const Node& panel, const std::function<bool(const Node&)>& counts) {
  std::vector<Amount> rewards;
  for (const AwardCtrl* award : panel.GetComponentsInChildren<AwardCtrl>()) {
    const auto& reward = award->GetRewardData();
    if (reward && reward->rewardCount > 0 && IsInSight(award->node()) && counts(award->node()))
      rewards.push_back({reward->rewardKind, reward->rewardId, reward->rewardCount});
  }
  return rewards;
}

// Of the nearest ones alone, since others tell of a better place or another day.
std::vector<Amount> RewardsFor(const Node& button, const Node& panel) {
  int nearest = std::numeric_limits<int>::max();
  RewardsIn(panel, [&](const Node& award) {
    if (BelongsTo(button, award, panel)) nearest = std::min(nearest, Distance(button, award));
    return false;
  });
  return RewardsIn(panel, [&](const Node& award) {
    return BelongsTo(button, award, panel) && Distance(button, award) == nearest;
  });
}

// The number beside a picture of money that belongs to no widget of its own.
std::vector<Amount> PicturedFor(const Node& button, const Node& panel) {
  constexpr std::pair<std::string_view, EItemType> kPictures[] = {{"items/gold", EItemType::Silver},
                                                                  {"items/gem", EItemType::Diamond}};
  std::vector<Amount> pictured;
  for (const UISprite* sprite : panel.GetComponentsInChildren<UISprite>()) {
    const auto kind = std::ranges::find_if(
        kPictures, [&](const auto& each) { return sprite->SpriteName().starts_with(each.first); });
    const Node& node = sprite->node();
    if (kind == std::end(kPictures) || !IsInSight(node) || node.GetComponentInParent<PriceCtrl>() ||
        node.GetComponentInParent<UIIconCtrl>() || node.GetComponentInParent<UIMoneyCtrl>() ||
        !BelongsTo(button, node, panel))
      continue;
    for (const Node* beside : node.Parent()->Children()) {
      const auto label = beside->GetComponent<UILabel>();
      std::string number = label && IsInSight(*beside) ? WithoutMarkup(label->Text()) : "";
      std::erase(number, ',');
      if (!number.empty() && number.find_first_not_of("0123456789") == number.npos)
        pictured.emplace_back(kind->second, 0, std::stoll(number));
    }
  }
  return pictured;
}

std::string TextsIn(const Node& panel) {
  std::string texts;
  for (const UILabel* label : panel.GetComponentsInChildren<UILabel>()) {
    if (IsInSight(label->node())) texts += WithoutMarkup(label->Text()) + " | ";
  }
  return texts;
}

bool Names(const std::string& texts, int64_t count) {
  const std::regex number(Join("(^|[^0-9.,])(", count, "|", Format("{0:N0}", count), "|",
                               MUtils::FormatNumber(count), ")($|[^0-9.,KMB]|[.,]($|[^0-9]))"));
  return std::regex_search(texts, number);
}

class PromiseTrial {
 public:
  PromiseTrial(RunningGame& game, ServerProcess& server, const std::string& id, size_t page,
               const TrialListener& listener)
      : game_(game), server_(server), panel_(game, id), page_(page), listener_(listener) {}

  void Run() {
    listener_.begins("opening");
    listener_.has_pages(panel_.Begin(server_, page_));
    if (panel_.Panel() && !IsExcused("")) CompareOwned(panel_.Panel()->node());
    if (page_ > 0 && panel_.Panel()) {  // the other trials see the first pages only
      game_.Frames(30);
      for (const std::string& fault : TextFaults(panel_.Panel()->node())) listener_.finds(fault);
    }
    TellErrors();
    panel_.PressEach([this](const std::string& button) {
      for (int times = 0; times < kMostFree && Press(button) && panel_.Panel(); ++times) continue;
    });
    if (!idle_.empty()) PressIdleFirst();
    TellErrors();
  }

 private:
  enum class Promise { Price, Reward };
  bool IsExcused(std::string_view button, Promise promise = Promise::Reward) const {
    return std::ranges::any_of(kExcused, [&](const auto& each) {
      return each.panel == panel_.Id() && button.starts_with(each.button) &&
             button.size() <= each.button.size() + 1 && (promise == Promise::Reward || each.is_price_excused);
    });
  }

  // Those of the first page are told by the other trials.
  void TellErrors() {
    for (const std::string& error : game_.TakeErrors()) {
      if (page_ > 0) listener_.finds(error);
    }
  }

  // "You have 3" beside a thing.
  void CompareOwned(const Node& panel) {
    const std::string words = TextOf("Bag_Owned", "");
    const auto icons = panel.GetComponentsInChildren<UIIconCtrl>();
    for (const UILabel* label : panel.GetComponentsInChildren<UILabel>()) {
      const std::string text = WithoutMarkup(label->Text());
      if (icons.empty() || !IsInSight(label->node()) || !text.starts_with(words) ||
          text.find_first_not_of("0123456789.,KMB", words.size()) != text.npos)
        continue;
      const UIIconCtrl& icon = **std::ranges::min_element(
          icons, {}, [&](const UIIconCtrl* each) { return Distance(label->node(), each->node()); });
      const int64_t owned = OwnedCount(icon.itemType(), icon.itemId());
      if (icon.itemType() != 0 && !Names(text, owned))
        listener_.finds(Join("says \"", text, "\", but there are ", owned));
    }
  }

  // Whether the button has one now.
  bool HasPrice(const std::string& path) const {
    constexpr int kNear = 2;
    const Ref<Node> button = panel_.Find(path);
    return button && IsInSight(*button) &&
           std::ranges::any_of(PricesFor(*button, panel_.Panel()->node()),
                               [](const Mark& price) { return price.distance <= kNear; });
  }

  // Returns whether it was free this time, and may cost something the next.
  bool Press(const std::string& path) {
    listener_.begins("pressing " + path);
    for (CountStepper* stepper : panel_.Panel()->node().GetComponentsInChildren<CountStepper>()) {
      if (stepper->node().IsActiveInScene()) stepper->Add(kCount - stepper->Count());
    }
    panel_.Provide(server_, path, idle_first_ ? kForAll : 1);
    game_.Frames(2);
    const Node& panel = panel_.Panel()->node();
    const Ref<Node> button = panel_.Find(path);
    if (!button) return false;
    if (button->GetComponent<AwardCtrl>()) return false;  // only tells what it is
    std::vector<Mark> prices = PricesFor(*button, panel);
    const std::vector<Amount> promised = RewardsFor(*button, panel);
    const auto own = button->GetComponent<UIButton3>();
    const bool settles = own && own->settles;
    growth_.Read(panel);
    const std::vector<Amount> pictured = PicturedFor(*button, panel);
    std::string texts = TextsIn(panel);
    game_.Dealings();
    game_.Sent();
    panel_.Press(path);
    FinishDeed();
    const bool answers = !panel_.Panel() || !panel_.Others().empty();
    CompareDialogs(prices);
    const bool asks = Agree(prices, texts);
    const std::vector<Amount> dealings = game_.Dealings(), given = Sum(dealings, 1);
    const std::vector<Amount> told = ClosePopUps();
    const std::string name = path.substr(path.rfind('/') + 1);
    if (!IsExcused(name, Promise::Price)) {
      for (const Amount& paid : Sum(dealings, -1)) ComparePrice(paid, prices, texts);
    }
    if (!dealings.empty() && !IsExcused(name)) {
      for (const Amount& reward : promised) CompareReward(given, reward, "shows");
      for (const Amount& reward : given) ComparePictured(reward, pictured);
      for (const Amount& reward : told) CompareReward(given, reward, "tells of");
      if (panel_.Panel()) Find(growth_.BrokenIn(panel_.Panel()->node()));
    }
    const std::vector<std::string> sent = game_.Sent();
    const auto takes_money = [](const std::string& request) {
      return request.starts_with("CG_Charge_Direct");
    };
    const auto takes_gems = [](const Amount& paid) {
      return paid.kind == EItemType::Diamond && paid.count < 0;
    };
    if (!settles && !asks &&
        (std::ranges::any_of(sent, takes_money) || std::ranges::any_of(dealings, takes_gems)))
      listener_.finds("buys for whoever only taps on");
    const bool is_idle = sent.empty() && dealings.empty() && !answers;
    if (!panel_.Panel()) panel_.Open();
    if (const Ref<Node> idle = panel_.Find(path); idle && is_idle && idle->GetComponent<UIButton3>())
      idle_.push_back(path);
    return !is_idle && Sum(dealings, -1).empty() && HasPrice(path);
  }

  // What is done for all at once has nothing left to do after each of them.
  void PressIdleFirst() {
    panel_.Begin(server_, page_);
    idle_first_ = true;
    for (const std::string& button : std::exchange(idle_, {})) {
      if (panel_.Find(button) && IsInSight(*panel_.Find(button))) Press(button);
    }
  }

  // Touches are blocked while the player sees what the request is about.
  void FinishDeed() {
    for (int wait = 0; wait < kMostWaits && PointerEvents::Current().ignoreAll.Held(); ++wait) {
      game_.Pass(TriedPanel::kPressSeconds);
      game_.Settle();
    }
  }

  Ref<UIPanelCtrlBase> Other(std::string_view id) const {
    const bool is_open = panel_.Id() != id && game_.IsOpen(id);
    return is_open ? ManagerOf(id).TryGetPanel(std::string(id)) : nullptr;
  }

  // The price of one on the button, and in the dialog that it opens.
  void CompareDialogs(const std::vector<Mark>& prices) {
    for (const std::string& id : panel_.Others()) {
      const Ref<UIPanelCtrlBase> dialog = Other(id);
      const auto steppers =
          dialog ? dialog->node().GetComponentsInChildren<CountStepper>() : std::vector<CountStepper*>();
      if (steppers.size() != 1) continue;
      steppers.front()->Add(1 - steppers.front()->Count());
      game_.Frames(2);
      for (const PriceCtrl* price : dialog->node().GetComponentsInChildren<PriceCtrl>()) {
        if (!IsInSight(price->node()) || !price->amount) continue;
        for (const Mark& own : prices) {
          if (own.distance == 0 && IsSameThing(own.thing, price->cost()) &&
              own.count != Needed(price->amount->Text()))
            listener_.finds(Join("shows the price ", own.count, ", but opens ", id, " with ",
                                 Needed(price->amount->Text())));
        }
      }
    }
  }

  // What a question names comes before all else. Returns whether there was one.
  bool Agree(std::vector<Mark>& prices, std::string& texts) {
    for (int questions = 0; questions < kMostQuestions; ++questions) {
      const Ref<UIPanelCtrlBase> question = Other(panels::UILogPanel);
      const Ref<Node> ok = question ? question->node().FindInTree("OKBtn") : nullptr;
      if (!ok) return questions > 0;
      texts += TextsIn(question->node());
      const auto cost = question->node().FindInTree("costItem")->GetComponent<UIIconCtrl>();
      if (IsInSight(cost->node()))
        prices.push_back({{cost->itemType(), cost->itemId(), 0}, cost->lblNumber->Text(), -1});
      if (panel_.Panel()) panel_.Panel()->Refresh();  // its data comes anew while he is asked
      game_.Settle();
      PointerEvents::Notify(ok, &PointerTarget::OnClick);
      game_.Settle();
      game_.Pass(TriedPanel::kPressSeconds);
      FinishDeed();
    }
    return true;
  }

  // Returns what they tell the player to have received. One may follow another.
  std::vector<Amount> ClosePopUps() {
    constexpr double kAllShown = 3;  // seconds
    std::vector<Amount> told;
    for (int closed = 0; closed < kMostPopUps && !panel_.Others().empty(); ++closed) {
      if (const auto pop_up = Other(panels::CommonRewardPanel)) {
        game_.Pass(kAllShown);
        for (const Amount& each : RewardsIn(pop_up->node(), [](const Node&) { return true; }))
          told.push_back(each);
      }
      if (growth_.Any()) game_.Pass(kAllShown);  // which counts up
      for (const std::string& id : panel_.Others()) {
        if (const auto pop_up = Other(id)) Find(growth_.ToldOtherwiseIn(pop_up->node()));
      }
      panel_.CloseOthers(false);
      game_.Settle();
    }
    return Sum(told, 1);
  }

  void Find(const std::vector<std::string>& faults) {
    for (const std::string& fault : faults) listener_.finds(fault);
  }

  // Where no price names the thing, a text has to.
  void ComparePrice(const Amount& paid, std::vector<Mark> prices, const std::string& texts) {
    std::erase_if(prices, [&](const Mark& price) { return !IsSameThing(price.thing, paid); });
    if (prices.empty()) {
      if (paid.count > 1 && !Names(texts, paid.count)) listener_.finds("takes untold " + Told(paid));
      return;
    }
    const int nearest = std::ranges::min(prices, {}, &Mark::distance).distance;
    std::erase_if(prices, [=](const Mark& price) { return price.distance > nearest; });
    if (!std::ranges::count(prices, MUtils::FormatNumber(paid.count), &Mark::count))
      listener_.finds(Join("shows the price ", prices.front().count, ", but takes ", Told(paid)));
  }

  void ComparePictured(const Amount& given, std::vector<Amount> pictured) {
    std::erase_if(pictured, [&](const Amount& each) { return !IsSameThing(each, given); });
    if (!pictured.empty() && !std::ranges::count(pictured, given.count, &Amount::count))
      listener_.finds(Join("shows ", Told(pictured.front()), ", but gives ", given.count));
  }

  void CompareReward(const std::vector<Amount>& given, const Amount& reward, std::string_view says) {
    const auto found =
        std::ranges::find_if(given, [&](const Amount& each) { return IsSameThing(each, reward); });
    const int64_t count = found == given.end() ? 0 : found->count;
    if (count != reward.count) listener_.finds(Join(says, " ", Told(reward), ", but gives ", count));
  }

  RunningGame& game_;
  ServerProcess& server_;
  TriedPanel panel_;
  size_t page_;
  const TrialListener& listener_;
  GrowthPromises growth_;
  std::vector<std::string> idle_;  // buttons with words that did nothing
  bool idle_first_ = false;
};

}  // namespace

void TryPromises(RunningGame& game, ServerProcess& server, const std::string& id, size_t page,
                 const TrialListener& listener) {
  PromiseTrial(game, server, id, page, listener).Run();
}

}  // namespace game
