/*
 * Defines one static ComponentClass object for each of the two component types.
 */
#include "framework/property_data.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {

static const ComponentClass<UIPropertyData> kPropertyDataClass;
static const ComponentClass<UIFieldInfos> kFieldInfosClass;

}  // namespace game
