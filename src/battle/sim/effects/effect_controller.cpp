/*
 * Hands out effects from a pool and runs those that play. GetEffectData takes a holder from
 * spare_, or grows the pool, and starts it; the Play operations then place it. Update ticks the
 * running ones and moves the ended ones back to spare_. A second pool lends actor lists to
 * projectiles.
 */
#include "battle/sim/effects/effect_controller.h"

#include "battle/sim/world.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

constexpr size_t kEffectsPerGrowth = 512;

}  // namespace

EffectController::EffectController(BattleWorld& world) : world_(world) {
  CreateEmptyEffectData(kEffectsPerGrowth);
  spare_lists_.resize(16);
  for (std::vector<ActorRef>& list : spare_lists_) list.reserve(128);
}

void EffectController::CreateEmptyEffectData(size_t count) {
  // A holder is in one of the two lists at a time, so room for all of them in both means that
  // moving one never allocates. The pointers stay valid because a deque does not move its elements
  // when it grows at the end.
  for (auto* list : {&in_use_, &spare_}) list->reserve(holders_.size() + count);
  for (size_t i = 0; i < count; ++i) spare_.push_back(&holders_.emplace_back(world_));
}

EffectData* EffectController::GetEffectData(int32_t effectID, EffectPlayType type, bool must) {
  if (effectID <= 0) return nullptr;
  const auto row = EffectTemplateVODataCenter::GetTemplateVO(effectID, must);
  // Tested before a holder is taken, so a role without an asset costs nothing.
  if (!row || MatchEffectName(*row, type).empty()) return nullptr;
  if (spare_.empty()) CreateEmptyEffectData(kEffectsPerGrowth);
  EffectData* effect = spare_.back();
  spare_.pop_back();
  in_use_.push_back(effect);
  // Ids start at 1, because 0 marks an ended effect.
  effect->Start(++last_id_, *row, type);
  return effect;
}

EffectRef EffectController::PlayEffect(int32_t effectID, ActorAIBase& actor, EffectPlayType efPoType,
                                       bool must) {
  EffectData* effect = GetEffectData(effectID, efPoType, must);
  if (!effect) return nullptr;
  effect->SetTransform(actor);
  return *effect;
}

EffectRef EffectController::PlayEffect(int32_t effectID, Vec3 position, Vec3 forward, EffectPlayType epType) {
  EffectData* effect = GetEffectData(effectID, epType, true);
  if (!effect) return nullptr;
  effect->position = position + effect->offset;
  effect->forward = forward;
  return *effect;
}

// Hits start and stop other effects, so holders are reused only after the walk.
void EffectController::Update() {
  // The count is fixed first: an effect started during the walk is appended and gets its first
  // update in the next tick. The index also survives a list that has grown meanwhile.
  for (size_t i = 0, count = in_use_.size(); i < count; ++i) {
    if (in_use_[i]->Id() != 0) in_use_[i]->Update();
  }
  // erase_if keeps the order of the rest, on which ForEachPlaying relies.
  std::erase_if(in_use_, [this](EffectData* effect) {
    if (effect->Id() != 0) return false;
    effect->attackAI.Recycle();
    spare_.push_back(effect);
    return true;
  });
}

std::vector<ActorRef> EffectController::BorrowList() {
  // When all are lent the borrower gets an empty list that grows by itself, and ReturnList adds it
  // to the pool.
  if (spare_lists_.empty()) return {};
  std::vector<ActorRef> list = std::move(spare_lists_.back());
  spare_lists_.pop_back();
  return list;
}

void EffectController::ReturnList(std::vector<ActorRef>& list) {
  if (list.capacity() == 0) return;
  list.clear();
  // The caller is left with a list without capacity, so returning it twice adds nothing.
  spare_lists_.push_back(std::exchange(list, {}));
}

}  // namespace game::battle
