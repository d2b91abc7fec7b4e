/*
 * Keeps one ticket per login, set when the request begins and put back to its defaults before the
 * caller's `failed` runs.
 */
#include "data/pvp/fight_ticket.h"

#include "core/lifetime.h"
#include "data/under_way.h"

namespace game {
namespace {

struct AskedFight {
  FightTicket ticket;
  UnderWay request;
};
PerLogin<AskedFight> asked_fight;

}  // namespace

FightTicket& CurrentFight() { return asked_fight->ticket; }

RequestEnded BeginFight(const FightTicket& ticket, std::function<void()> failed) {
  CurrentFight() = ticket;
  return asked_fight->request.Begin(0, [failed = std::move(failed)] {
    CurrentFight() = {};
    if (failed) failed();
  });
}

}  // namespace game
