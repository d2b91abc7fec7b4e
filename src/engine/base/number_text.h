#pragma once

#include <string>

namespace game {

// The shortest decimals that read back as this number, never with an exponent.
std::string NumberText(float number);
std::string NumberText(double number);

}  // namespace game
