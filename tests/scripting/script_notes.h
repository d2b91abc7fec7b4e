#pragma once

#include <string>
#include <string_view>

#include "scripting/domain.h"
#include "shell/script_entries.h"

namespace game::scripting {

// Runs a script beside the current package. It can report with note(value).
inline void RunScript(std::string_view source) {
  ScriptDomain::Current().Run("notes", R"(
    heard, Test = heard or {}, Test or {}
    function note(text) heard[#heard + 1] = tostring(text) end
    function Test.Take() local all = table.concat(heard, " ") heard = {} return all end)");
  ScriptDomain::Current().Run("test", source);
}

// What was noted since the last call.
inline std::string Heard() { return ILRContext::CallStaticFunc<std::string>("Test", "Take"); }

}  // namespace game::scripting
