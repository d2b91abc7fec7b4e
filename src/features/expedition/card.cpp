/*
 * Draws one card of the board and animates it. The picture follows card_, which SetInfo and
 * ShowFound replace before they redraw. Both animated ways to open a card, TurnOver and Reveal,
 * call ShowFound midway, which shows it in full colour, and end with SetInfo, which then fades it
 * to grey if it is used up. Motion is applied to the sheet, whose local origin is its resting
 * place.
 */
#include "features/expedition/card.h"

#include "data/expedition/elite_copy_manager.h"
#include "data/items/item_tips.h"
#include "engine/scene/component_class.h"
#include "engine/ui/tween.h"
#include "enums/modes.h"
#include "features/guide/public/mount_point.h"
#include "framework/anim/capped_time.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/expedition.h"
#include "tables/static_data_center.h"

namespace game::expedition {
namespace {

using Kind = EnumEliteCopyCardType;

constexpr int32_t kBeaten = 1, kEventEnded = 3;  // a card's isKill
constexpr int32_t kLordsCard = 17200005;         // for the guide
constexpr float kHalfTurn = 0.15f, kDealTime = 0.15f, kCollectTime = 0.2f;

const ComponentClass<EliteCopyCardsCtrl, &EliteCopyCardsCtrl::TellOfOmen> kCardClass;

// From some layer on, the lord's card gives itself away.
bool IsRestless(const CheckpointBoxBean& card) {
  // Without layer data no card is restless. If eliteBattleShowBoss were 10, a face-down lord would
  // lie still on layer 9 and shake from layer 10 on.
  const auto layer = EliteCopyManager::State().EliteCopyInfoData;
  return layer && card.isOpen == 0 && Kind{card.status} == Kind::Boss &&
         layer->checkpointId >= StaticDataCenter::GetConstVO()->eliteBattleShowBoss;
}

}  // namespace

bool IsFight(const CheckpointBoxBean& card) {
  return Kind{card.status} == Kind::EliteMonster || Kind{card.status} == Kind::Boss;
}

bool IsBeaten(const CheckpointBoxBean& card) { return IsFight(card) && card.isKill == kBeaten; }

// isKill is read by kind: 1 finishes a fight but not an omen, which needs 3. The three boxes count
// even face down, so SetInfo asks IsFaceUp first.
bool IsUsedUp(const CheckpointBoxBean& card) {
  switch (Kind{card.status}) {
    case Kind::Box:
    case Kind::HappinessBox:
    case Kind::LoseBox: return true;
    case Kind::SpecialEvent: return card.isKill == kEventEnded;
    default: return IsBeaten(card);
  }
}

void EliteCopyCardsCtrl::SetInfo(const Shared<CheckpointBoxBean>& card) {
  // Straight after ShowFound the grey fades in over 0.3 seconds; otherwise it changes at once.
  const bool was_new = std::exchange(is_new_, false);
  card_ = card;
  Show();
  Fade(IsFaceUp() && IsUsedUp(*card_), was_new);
}

void EliteCopyCardsCtrl::ShowFound(const Shared<CheckpointBoxBean>& card) {
  card_ = card;
  is_new_ = true;
  Show();
  Fade(false, /*slowly=*/false);
}

void EliteCopyCardsCtrl::Fade(bool used, bool slowly) {
  constexpr float kFading = 0.3f;
  // faded_ holds the last target, so asking for the same one again starts no tween.
  if (std::exchange(faded_, used) != used) TweenAlpha::Start(*usedUp, slowly ? kFading : 0, used ? 1 : 0);
}

void EliteCopyCardsCtrl::Show() {
  back->SetActive(!IsFaceUp());
  contents->SetActive(IsFaceUp());
  sheet->StopShake();
  sheet->node().SetAngles({});
  const bool is_restless = card_ && IsRestless(*card_);
  if (is_restless) sheet->StartShakeWithResetPos({0, 0, -3}, {0, 0, 3}, {});
  guide::BindUIObject(node(), is_restless ? kLordsCard : 0);
  // Beyond this point card_ is not null. A face-down card keeps its old pictures inside the
  // inactive contents.
  if (!IsFaceUp()) return;
  const auto show = [](Field<UISprite>& icon, Field<UISprite>& grey, std::string_view sprite) {
    icon->SetSprite(sprite);
    grey->SetSprite(sprite);
    grey->SetGray(true);
  };
  greyFace->SetGray(true);
  show(iconImg, greyIcon, EliteCopyManager::GetCardIconName(Kind{card_->status}));
  const auto event = Kind{card_->status} == Kind::SpecialEvent
                         ? ChallengeEventTemplateVODataCenter::GetTemplateVO(card_->specialId, true)
                         : nullptr;
  iconType->node().SetActive(event != nullptr);
  greyType->node().SetActive(event != nullptr);
  if (event)
    show(iconType, greyType,
         EliteCopyManager::GetSpecialEventIconName(EnumEliteCopySpecialEvent{event->EventType}));
}

void EliteCopyCardsCtrl::Lift(bool lifted) {
  constexpr float kLifted = 1.08f;
  constexpr int kAboveOthers = 50;
  sheet->node().SetScale(lifted ? kLifted : 1);
  // Inactive parts are included because Reveal changes sides while the card is lifted, and the new
  // side must lie on top too.
  for (UIWidget* part : sheet->node().GetComponentsInChildren<UIWidget>(Inactive::Include))
    part->SetDepth(lifted ? kAboveOthers : 0);
}

// Taking card by value keeps it alive across the waits. The sides are swapped when the sheet has
// narrowed to no width, so the change is not seen.
Routine EliteCopyCardsCtrl::TurnOver(Shared<CheckpointBoxBean> card) {
  AudioMgr::PlaySound(AudioMgr::AUDIOID_TURNCARD);
  const auto narrow = [this](float width) { sheet->node().SetScale(Vec3(width, 1, 1)); };
  Routine closing = Over(kHalfTurn, [&](float part) { narrow(1 - part); });
  co_await std::move(closing);
  ShowFound(card);
  Routine opening = Over(kHalfTurn, narrow);
  co_await std::move(opening);
  SetInfo(card);
}

Routine EliteCopyCardsCtrl::Reveal(Shared<CheckpointBoxBean> card, Vec3 where) {
  constexpr float kFall = 0.15f, kAppear = 0.2f, kStay = 0.25f, kLarge = 1.8f;
  // The inner function copies its values because the animation goes on after glide has returned.
  // Halfway through the fall, at part 0.5, the sheet is at y -125 with alpha 0.5.
  const auto glide = [this](float seconds, Vec3 from, Vec3 to, float alpha, float alpha_then) {
    return Over(seconds, [=, this](float part) {
      sheet->node().SetPosition(from + (to - from) * part);
      sheet->node().GetComponent<UIWidget>()->SetAlpha(alpha + (alpha_then - alpha) * part);
    });
  };
  const Vec3 middle = node().FromWorld(where), below = {0, -250, 0};
  Lift(true);
  sheet->StopShake();
  AudioMgr::PlaySound(AudioMgr::AUDIOID_TURNCARD);
  Routine falling = glide(kFall, {}, below, 1, 0);
  co_await std::move(falling);
  ShowFound(card);
  sheet->node().SetScale(kLarge);
  Routine appearing = glide(kAppear, middle, middle, 0, 1);
  co_await std::move(appearing);
  Routine staying = CappedSeconds(kStay);
  co_await std::move(staying);
  Routine leaving = glide(kFall, middle, middle + below, 1, 0);
  co_await std::move(leaving);
  // Scale and depth go back while the sheet is transparent, so the jump from 1.8 to 1 is not seen.
  Lift(false);
  Routine returning = glide(kFall, below, {}, 0, 1);
  co_await std::move(returning);
  SetInfo(card);
}

void EliteCopyCardsCtrl::Deal(Vec3 from, float delay) {
  Lift(false);
  sheet->node().SetWorldPosition(from);
  // Keeps the card unseen at its starting point until its delay has passed.
  sheet->node().GetComponent<UIWidget>()->SetAlpha(0);
  TweenPosition::Start(sheet->node(), kDealTime, {}).delay = delay;
  TweenAlpha::Start(sheet->node(), kDealTime, 1).delay = delay;
}

void EliteCopyCardsCtrl::Collect(Vec3 to, float delay) {
  TweenPosition::Start(sheet->node(), kCollectTime, node().FromWorld(to)).delay = delay;
  TweenAlpha::Start(sheet->node(), kCollectTime, 0).delay = delay;
}

void EliteCopyCardsCtrl::TellOfOmen() {
  const auto event =
      card_ ? ChallengeEventTemplateVODataCenter::GetTemplateVO(card_->specialId, false) : nullptr;
  if (!event) return;
  const std::string_view about = IsUsedUp(*card_) ? "Expedition_OmenOver" : event->EventDesID;
  MUtils::ShowTextTip(TextOf(event->EventNameID), TextOf(about), &node());
}

}  // namespace game::expedition
