#include "battle/sim/buffs/buff.h"
#include "battle/sim/buffs/buff_manager.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/skills/table_values.h"
#include "battle/sim/snapshot.h"
#include "battle/sim/world.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

constexpr int32_t kReachesHeroes = 1;      // in `auraTarget`; any other value reaches the monsters
constexpr int32_t kTicksBetweenLooks = 4;  // of a halo that is always active; nobody sees the difference

}  // namespace

const ActorList& BuffInfo::SideList() const {
  return buffTempVO->auraTarget == kReachesHeroes ? myActor->world.heroList : myActor->world.monsterList;
}

// All halos of a kind look around in the same tick, and where they overlap, the first is enough. What they
// gave ends by itself: see HasLeftHalo().
void BuffInfo::ProcessHalo() {
  if (haloActive <= 0) return;
  if (buffTempVO->auraTrigger >= 1) {
    --haloActive;
  } else if ((myActor->world.tick + buffTempVO->buffId) % kTicksBetweenLooks != 0) {
    return;
  }
  const std::string_view ids = buffTempVO->auraBuff;
  if (ids.empty()) return;
  const Handle<BuffInfo> halo = *this;
  BattleWorld& world = myActor->world;
  Snapshot found(world);
  world.PlacesOf(buffTempVO->auraTarget == kReachesHeroes)
      .FindForHalo(world.tick, myActor->position, static_cast<float>(buffTempVO->auraRadius),
                   buffTempVO->buffId, found.actors);
  ForEachId(ids, [&](int32_t id) {
    for (const ActorRef& actor : found) {
      if (!actor || !halo) continue;
      if (const Ptr<BuffInfo> buff = actor->buffManager.AddBuff(*skillEffectAISource, id)) buff->halo_ = halo;
    }
  });
}

bool BuffInfo::HasLeftHalo() const {
  if (halo_.Id() == 0 || (isActive && age_ <= kTicksBetweenLooks)) return false;
  // No other halo of its kind reaches the actor, or it would have renewed the buff.
  const BuffInfo* halo = halo_.Get();
  if (!halo || !halo->isActive) return true;
  const auto radius = static_cast<float>(halo->buffTempVO->auraRadius);
  return SquaredDistance(halo->myActor->position, myActor->position) > radius * radius;
}

void BuffInfo::CheckHaloActiveCondition(int32_t conditionType, int32_t param) {
  if (conditionType == buffTempVO->auraTrigger) haloActive = param;
}

EffectRef BuffInfo::DrawLine(ActorAIBase& from, ActorAIBase& to, EffectPoint point) const {
  const EffectRef line = from.world.effects->PlayEffect(buffTempVO->showId, from, EffectPlayType::HITDAMAGE);
  if (!line) return nullptr;
  line->duration = 0;
  line->SetConnection({from, point}, {to, point});
  return line;
}

void BuffInfo::UpdateTemptationLine() {
  ActorAIBase* caster = Caster();
  if (!std::exchange(has_line_, true)) {
    if (caster) lines_.push_back(DrawLine(*caster, *myActor, EffectPoint::Head));
  } else if (!caster || !caster->IsAlive() || !myActor->IsAlive()) {
    for (EffectRef& line : lines_) StopEffect(line);
  }
}

// Takes the first free carrier in reach, else the nearest one that already links to another.
void BuffInfo::SearchConnection() {
  if (connectToId != 0) return;
  const float reach = 2 * static_cast<float>(buffTempVO->auraRadius);
  Ptr<BuffInfo> chosen;
  float nearest = std::numeric_limits<float>::max();
  for (ActorAIBase* actor : SideList()) {
    const float distance = SquaredDistance(actor->position, myActor->position);
    if (actor == myActor.Get() || distance > reach * reach) continue;
    const Ptr<BuffInfo> other = actor->buffManager.Find(BuffType::Connection);
    if (!other || other->stackNum == 0 || other->connectFromId != 0) continue;
    if (other->connectToId == 0) return ConnectTo(*other);
    if (distance >= nearest) continue;
    nearest = distance;
    chosen = other;
  }
  if (chosen) ConnectTo(*chosen);
}

void BuffInfo::ConnectTo(BuffInfo& other) {
  ActorAIBase& partner = *other.myActor;
  if (connectFromId == partner.Id()) return;  // the two already share a line
  const EffectRef line = DrawLine(*myActor, partner, EffectPoint::Center);
  for (BuffInfo* end : {this, &other}) {
    partner.world.effects->PlayEffect(buffTempVO->showId, *end->myActor, EffectPlayType::FLIGHT);
    end->lines_.push_back(line);
  }
  connectToId = partner.Id();
  other.connectFromId = myActor->Id();
}

void BuffInfo::TransportDmg(float damage) {
  if (damage <= 0 || lines_.empty()) return;
  for (const ActorRef& actor : Snapshot(myActor->world, SideList())) {
    if (!actor || actor.Get() == myActor.Get()) continue;
    const Ptr<BuffInfo> link = actor->buffManager.Find(BuffType::Connection);
    if (!link || (link->connectToId == 0 && link->connectFromId == 0)) continue;
    actor->Hurt(myActor.Get(), damage);
    actor->ShowDamageNumber(TruncTo<int32_t>(damage), false, false);
  }
}

}  // namespace game::battle
