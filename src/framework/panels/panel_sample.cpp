/*
 * Keeps one sample opening per panel id, registered by static PanelSample objects and looked up by
 * Has and Of.
 */
#include "framework/panels/panel_sample.h"

#include <map>
#include <string>

#include "engine/base/log.h"

namespace game {
namespace {

auto& SampleOpenings() {
  static auto* openings = new std::map<std::string, PanelSample::Opening, std::less<>>();
  return *openings;
}

}  // namespace

PanelSample::PanelSample(std::string_view id, Opening opening) {
  // The first sample stays; a second one is logged and dropped.
  if (!SampleOpenings().emplace(id, opening).second) LogError("panel ", id, " already has a sample");
}

bool PanelSample::Has(std::string_view id) { return SampleOpenings().contains(id); }

PanelSample::Opening PanelSample::Of(std::string_view id) {
  // An unknown id gets the default player and null functions, so callers must test these before
  // calling.
  return Has(id) ? SampleOpenings().find(id)->second : Opening();
}

}  // namespace game
