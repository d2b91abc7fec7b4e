#pragma once

#include <string>

namespace game {

// Only folders.cpp is compiled with paths in its command line, so that every checkout shares the other
// objects.
std::string SourceFolder();
const char* Python();

}  // namespace game
