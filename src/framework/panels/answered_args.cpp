/*
 * Remembers the arguments with which panels were opened, by panel id, so that they can still be
 * had after the panel has closed.
 */
#include "framework/panels/answered_args.h"

#include <map>
#include <string>

#include "core/lifetime.h"
#include "engine/base/error.h"
#include "engine/scene/node.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_places.h"
#include "framework/ui_context.h"

namespace game {

static PerLogin<std::map<std::string, Args>> answered_args;  // by the panel's id

Args ArgsOfAnswered(std::string_view id) {
  const std::string panel(id);
  // An open panel refreshes the stored copy on each call. A closed one yields the copy of an
  // earlier call, and without one this throws.
  if (const auto open = UIPanelManagerLocal::Instance().TryGetPanel(panel))
    (*answered_args)[panel] = open->node().GetComponent<PanelHistory>()->args;
  if (!answered_args->contains(panel)) throw GameError("no answer has opened the panel");
  return answered_args->at(panel);
}

}  // namespace game
