/*
 * Hands out two paths that are defined as macros when compiling.
 */
#include "support/folders.h"

namespace game {

std::string SourceFolder() { return SOURCE_FOLDER; }
const char* Python() { return PYTHON; }

}  // namespace game
