/*
 * Keeps the one context that the look-ups ask; it starts as a do-nothing object and null brings
 * that back.
 */
#include "tables/lookup_context.h"

#include "tables/rows/functions.h"

namespace game {
namespace {

LookupContext nothing;
LookupContext* current = &nothing;

}  // namespace

std::vector<NewFunctionTemplateVO> LookupContext::OtherOpenings(int32_t) const { return {}; }

LookupContext& Lookups() { return *current; }
void SetLookupContext(LookupContext* context) { current = context ? context : &nothing; }

}  // namespace game
