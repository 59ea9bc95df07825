#include "engine/lua/Prelude.h"

namespace engine::script {

// Members are looked up by Lua code, as the runtime's compiler can inline it. Its functions end in tail
// calls, so that an error names the line of the calling script.
const char* const kPrelude = R"lua(
local native = ...
local ffi = require("ffi")
local int64, uint64 = ffi.typeof("int64_t"), ffi.typeof("uint64_t")
local helpers = {int64 = int64, uint64 = uint64}

function helpers.kind_of(value)
  return ffi.istype(int64, value) and 1 or ffi.istype(uint64, value) and 2 or 0
end

-- `find` is asked for what is neither method nor property.
local function reader(methods, getters, find)
  return function(self, key)
    local method = methods[key]
    if method ~= nil then return method end
    local get = getters[key]
    if get then return get(self) end
    if find then return find(self, key) end
  end
end

local function writer(name, setters, store)
  return function(self, key, value)
    local set = setters[key]
    if set then return set(self, value) end
    if store then return store(self, key, value) end
    error(name .. " has no member '" .. tostring(key) .. "' that can be set", 2)
  end
end

function helpers.metatable(name, methods, getters, setters, operators, finalize)
  local meta = {__eq = native.equal, __tostring = native.describe}
  for key, operator in pairs(operators) do meta[key] = operator end
  local plain = next(getters) == nil and not operators.__index
  meta.__index = plain and methods or reader(methods, getters, operators.__index)
  meta.__newindex = writer(name, setters, operators.__newindex)
  meta.__gc = finalize and native.finalize or nil
  meta.__metatable = false
  return meta
end

-- Classes of a namespace that are also globals, by name.
local opened = {}

function helpers.open(namespace)
  for name, class in pairs(rawget(_G, namespace) or {}) do
    if rawget(_G, name) == nil then
      rawset(_G, name, class)
      opened[name] = class
    end
  end
end

function helpers.publish(name, statics, getters, setters, construct)
  local class = _G
  for part in name:gmatch("[^.]+") do
    local inner = rawget(class, part)
    if type(inner) ~= "table" or class == _G and inner == opened[part] then
      inner = {}
      rawset(class, part, inner)
    end
    class = inner
  end
  for key, value in pairs(statics) do rawset(class, key, value) end
  setmetatable(class, {
    __index = reader({}, getters),
    __newindex = writer(name, setters),
    __call = construct,
  })
end

-- What resumes a routine, with the function that the routine runs.
local bodies = setmetatable({}, {__mode = "k"})

function helpers.place(written)
  local info = debug.getinfo(bodies[written] or written, "SL")
  local line = info.linedefined
  -- That of a whole file is 0: its last line says more.
  if line == 0 then
    for active in pairs(info.activelines or {}) do line = math.max(line, active) end
  end
  return info.short_src .. ":" .. line .. ":"
end

-- Called with a text, it ends the routine by that error.
function helpers.resumable(body)
  local routine = coroutine.create(body)
  local function fail(message) error(debug.traceback(routine, tostring(message)), 0) end
  local function answer(ok, ...)
    if not ok then fail((...)) end
    return coroutine.status(routine) ~= "dead", ...
  end
  local function resume(complaint)
    if not complaint then return answer(coroutine.resume(routine)) end
    local at = debug.getinfo(routine, 1, "Sl")
    fail((at and at.short_src .. ":" .. at.currentline .. ":" or helpers.place(body)) .. " " .. complaint)
  end
  bodies[resume] = body
  return resume
end

-- Files come from the program's loader only.
package.loaders = {package.loaders[1], function(name)
  local chunk, message = native.loadfile((name:gsub("%.", "/")) .. ".lua")
  return chunk or "\n\t" .. message
end}
loadfile = native.loadfile
function dofile(name)
  local chunk, message = loadfile(name)
  if not chunk then error(message, 2) end
  return chunk()
end

function print(...)
  local texts = {...}
  for i = 1, select("#", ...) do texts[i] = tostring(texts[i]) end
  native.log(table.concat(texts, "\t"))
end

Engine = Engine or {}
-- False for an object that was destroyed since the script got it; such an object can't be used any more.
Engine.IsAlive = native.alive

return helpers
)lua";

}  // namespace engine::script
