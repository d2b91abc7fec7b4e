#include "tables/lookup_context.h"

namespace game {
namespace {

LookupContext nothing;
LookupContext* current = &nothing;

}  // namespace

LookupContext& Lookups() { return *current; }
void SetLookupContext(LookupContext* context) { current = context ? context : &nothing; }

}  // namespace game
