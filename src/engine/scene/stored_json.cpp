/*
 * Reads text into JSON, JSON into engine values, and call texts into path, method and arguments.
 * ReadStored() collects its errors and returns an empty object, while ReadCall() throws and leaves
 * the report to its caller; its arguments go through ToValue().
 */
#include "engine/scene/stored_json.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace game {

StoredJson ReadStored(std::string_view text, std::string_view file, std::vector<std::string>& errors) {
  try {
    // What reads the result recurses.
    const auto limit_depth = [](int depth, StoredJson::parse_event_t, StoredJson&) {
      constexpr int kMaxDepth = 128;
      if (depth > kMaxDepth) throw GameError("nested too deeply");
      return true;
    };
    StoredJson json =
        StoredJson::parse(text, limit_depth, /*allow_exceptions=*/true, /*ignore_comments=*/true);
    if (json.is_object()) return json;
    errors.push_back(Join(file, ": this is no object in { }"));
  } catch (const StoredJson::parse_error& error) {
    const auto line = std::count(text.begin(), text.begin() + std::min(error.byte, text.size()), '\n') + 1;
    errors.push_back(Join(file, ": line ", line, ": ", error.what()));
  } catch (const std::exception& error) {  // too deep, or a number beyond all bounds
    errors.push_back(Join(file, ": ", error.what()));
  }
  return StoredJson::object();
}

Value ToValue(const StoredJson& json) {
  switch (json.type()) {
    case StoredJson::value_t::boolean: return json.get<bool>();
    case StoredJson::value_t::number_integer:
    case StoredJson::value_t::number_unsigned: {
      const auto number = json.get<int64_t>();
      // Whole numbers take the narrower type if it holds them: 5 becomes an int32_t, 3000000000
      // stays an int64_t.
      if (number == static_cast<int32_t>(number)) return static_cast<int32_t>(number);
      return number;
    }
    case StoredJson::value_t::number_float: return json.get<double>();
    case StoredJson::value_t::string: return json.get<std::string>();
    case StoredJson::value_t::array: {
      auto list = MakeShared<List<Value>>();
      for (const StoredJson& item : json) list->push_back(ToValue(item));
      return Value(list);
    }
    // Null and nested objects become an empty value.
    default: return {};
  }
}

MethodCall ReadCall(std::string_view text) {
  const size_t colon = text.find(':');
  if (colon == std::string_view::npos) throw GameError(Join("\"", text, "\" is not \"path:Method\""));
  const size_t open = std::min(text.find('(', colon), text.size());
  MethodCall call = {
      std::string(text.substr(0, colon)), std::string(text.substr(colon + 1, open - colon - 1)), {}};
  if (open < text.size()) {
    // Put in square brackets, the arguments are a JSON list: (3, "a)") is parsed as [3, "a)"]. The
    // last closing parenthesis ends them, so a text may contain one.
    const std::string_view args = text.substr(open + 1, text.rfind(')') - open - 1);
    for (const StoredJson& arg : StoredJson::parse(Join("[", args, "]"))) call.args.push_back(ToValue(arg));
  }
  return call;
}

}  // namespace game
