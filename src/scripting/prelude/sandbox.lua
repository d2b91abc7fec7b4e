-- Takes away what would reach files or escape the limits on time and memory.
load, loadfile, dofile, collectgarbage, string.dump = nil, nil, nil, nil, nil

-- Finalisers and message handlers run without the instruction hook.
local set_metatable = setmetatable
function setmetatable(object, meta)
  if meta and rawget(meta, "__gc") ~= nil then error("__gc is not allowed", 2) end
  return set_metatable(object, meta)
end

function xpcall(call, handler, ...)
  local results = table.pack(pcall(call, ...))
  if results[1] then return table.unpack(results, 1, results.n) end
  return false, handler(results[2])
end

-- A coroutine that the hook has ended would close its variables without it; pcall brings it back.
local function rethrow(ok, ...)
  if not ok then error((...), 0) end
  return ...
end
local protect = pcall
for _, name in ipairs({"create", "wrap"}) do
  local make = coroutine[name]
  coroutine[name] = function(body) return make(function(...) return rethrow(protect(body, ...)) end) end
end

function print(...)
  local words = table.pack(...)
  for i = 1, words.n do words[i] = tostring(words[i]) end
  Host.Log(table.concat(words, "\t"))
end

function TextOf(key, ...) return Host.Text(key, {...}) end

EmDataType = setmetatable({}, {__index = function(_, name) return Host.DataType(name) end})
