#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/value.h"

namespace game {

// What templates and clips are written in. Keeps the order of the file, so that errors and things come as
// written.
using StoredJson = nlohmann::ordered_json;

// An object in { }, which may have comments. Anything else is reported in `errors`, with its line, and reads
// as an empty one.
StoredJson ReadStored(std::string_view text, std::string_view file, std::vector<std::string>& errors);

Value ToValue(const StoredJson& json);

// "path:Method" or "path:Method(3, \"text\")".
struct MethodCall {
  std::string path, method;
  Args args;
};
MethodCall ReadCall(std::string_view text);

}  // namespace game
