/*
 * Timed animations for result screens: one merely waits, one reveals the children of its node in
 * turn, and one reveals a given number of items and lets their numbers run. Play hands the Run
 * routine and the end callback to Restart. The two that reveal things first hide them all and then
 * switch them on piece by piece.
 */
#include "engine/scene/component_class.h"
#include "features/results/public/result_animations.h"
#include "framework/anim/capped_time.h"

// They wait for a result screen whose layout names them.
namespace game::results {
namespace {

// Only takes its time; the title moves by a clip.
class FbJieSuanWinTitleAnimation : public ResultAnimation {
 public:
  Field<float> playTime{"playTime", 1};
  void Play(Callback<> del) { Restart(Run(), std::move(del)); }
  Routine Run() { co_await Seconds(playTime); }
};
class FbJieSuanLostTitleAnimation : public FbJieSuanWinTitleAnimation {};

// The node's children appear one after the other, each with the effect.
class FbJieSuanCardAnimation : public ResultAnimation {
 public:
  Field<float> activeStartDelayTime{"activeStartDelayTime", 0.1f};
  Field<float> activeTime{"activeTime", 0.2f};
  Field<float> activeEndDelayTime{"activeEndDelayTime", 0.2f};
  Field<Node> appearEffect{"appearEffect"};

  void Play(Callback<> del) { Restart(Run(), std::move(del)); }
  Routine Run();

 private:
  void PlayAppearEffect(Ptr<Node> card);
};

// The first `num` items appear one after the other, and the numbers of awards roll up. A row arranges and
// centres them.
class FbJieSuanWinAwardArrayAnimation : public ResultAnimation {
 public:
  Field<std::vector<Ref<Node>>> moveObjArray{"moveObjArray"};
  Field<float> positionTime{"positionTime", 0.2f};
  Field<float> playNumberTime{"playNumberTime", 0.5f};
  Field<float> positionEndDelayTime{"positionEndDelayTime", 0.1f};

  void Play(Callback<> del, int32_t num, bool isAward) { Restart(Run(num, isAward), std::move(del)); }
  Routine Run(int32_t num, bool isAward);
};

const ComponentClass<FbJieSuanWinTitleAnimation> kWinTitleClass;
const ComponentClass<FbJieSuanLostTitleAnimation> kLostTitleClass;
const ComponentClass<FbJieSuanCardAnimation> kCardsClass;
const ComponentClass<FbJieSuanWinAwardArrayAnimation> kArrayClass;

}  // namespace

// A card moves the effect to its place and shows it; null hides the effect again.
void FbJieSuanCardAnimation::PlayAppearEffect(Ptr<Node> card) {
  if (!appearEffect) return;
  appearEffect->SetActive(card != nullptr);
  if (card) appearEffect->SetWorldPosition(card->WorldPosition());
}

Routine FbJieSuanCardAnimation::Run() {
  std::vector<Ref<Node>> cards;
  for (Node* child : node().Children()) {
    // Only children that are active at the start take part, so hidden ones stay hidden. The effect
    // is left out, or it would be revealed as a card itself.
    if (child->IsActive() && child != appearEffect.Get()) cards.emplace_back(child)->SetActive(false);
  }
  for (const Ref<Node>& card : cards) {
    co_await CappedSeconds(activeStartDelayTime);
    card->SetActive(true);
    PlayAppearEffect(card.Get());
    // With the default times a card takes 0.1 + 0.2 + 0.2 = 0.5 seconds, and four cards about two.
    co_await CappedSeconds(activeTime + activeEndDelayTime);
    PlayAppearEffect(nullptr);
  }
}

Routine FbJieSuanWinAwardArrayAnimation::Run(int32_t num, bool isAward) {
  // A copy, because the list is shortened below and moveObjArray has to stay whole for the next
  // run.
  std::vector<Ref<Node>> items = moveObjArray;
  for (const Ref<Node>& item : items) item->SetActive(false);
  // Of 5 items, a num of 8 shows all 5 and a num of -1 shows none. Hiding comes before the cut, so
  // the items left out are hidden as well.
  items.resize(std::min(items.size(), static_cast<size_t>(std::max(num, 0))));
  for (const Ref<Node>& item : items) {
    item->SetActive(true);
    const auto numbers =
        isAward ? item->GetComponentsInChildren<NumberEffect>() : std::vector<NumberEffect*>();
    const Ref<NumberEffect> number = numbers.empty() ? nullptr : numbers.front();
    // The value has to be read before it is set to 0; it is given back once the item has had its
    // positionTime.
    const double target = number ? number->numValue() : 0;
    if (number) {
      number->SetNumValue(0);
      number->SetNumEnd();
    }
    co_await CappedSeconds(positionTime);
    if (number) number->SetNumValue(target);
    // By default an item with a number waits 0.5 + 0.1 seconds here, one without only 0.1.
    co_await CappedSeconds((number ? playNumberTime : 0.f) + positionEndDelayTime);
  }
}

}  // namespace game::results
