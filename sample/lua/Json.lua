-- Converts Lua tables to JSON texts and back. The program needs the functions jsonEncode and jsonDecode.
local escapes = {['"'] = '"', ["\\"] = "\\", ["/"] = "/", b = "\b", f = "\f", n = "\n", r = "\r", t = "\t"}
local constants = {["true"] = true, ["false"] = false}

local function Quote(text)
  return '"' .. text:gsub('[%c"\\]', function(c) return ("\\u%04x"):format(c:byte()) end) .. '"'
end

-- True if the keys of `list` are exactly 1 to n. The empty table counts as a list.
local function IsList(list)
  local count = 0
  for _ in pairs(list) do count = count + 1 end
  for i = 1, count do
    if list[i] == nil then return false end
  end
  return true
end

function jsonEncode(value)
  if type(value) == "string" then return Quote(value) end
  if type(value) ~= "table" then return tostring(value) end
  local parts = {}
  if IsList(value) then
    for i, element in ipairs(value) do parts[i] = jsonEncode(element) end
    return "[" .. table.concat(parts, ",") .. "]"
  end
  for key, element in pairs(value) do parts[#parts + 1] = Quote(tostring(key)) .. ":" .. jsonEncode(element) end
  return "{" .. table.concat(parts, ",") .. "}"
end

-- `Read` and `ReadText` get the text and the position at which a value begins. They return the value and the
-- position after it. `depth` is the number of lists and objects around the value.
local Read
-- Texts come from other clients, too. Without this limit it takes long to refuse one that is only nested.
local deepest = 50

-- The character with this code, in UTF-8.
local function ToCharacter(code)
  local function Rest(unit) return 0x80 + math.floor(code / unit) % 0x40 end
  if code < 0x80 then return string.char(code) end
  if code < 0x800 then return string.char(0xC0 + math.floor(code / 0x40), Rest(1)) end
  if code < 0x10000 then return string.char(0xE0 + math.floor(code / 0x1000), Rest(0x40), Rest(1)) end
  return string.char(0xF0 + math.floor(code / 0x40000), Rest(0x1000), Rest(0x40), Rest(1))
end

-- Reads the escape "\uXXXX" at `at`. Characters beyond 0xFFFF are written as two escapes.
local function ReadEscape(text, at)
  local code = tonumber(text:match("^\\u(%x%x%x%x)", at) or error("an unknown escape"), 16)
  local second = tonumber(text:match("^\\u(%x%x%x%x)", at + 6) or 0, 16)
  if code >= 0xD800 and code < 0xDC00 and second >= 0xDC00 and second < 0xE000 then
    return ToCharacter(0x10000 + (code - 0xD800) * 0x400 + second - 0xDC00), at + 12
  end
  if code >= 0xD800 and code < 0xE000 then code = 0xFFFD end -- half a pair
  return ToCharacter(code), at + 6
end

local function ReadText(text, at)
  local parts = {}
  while true do
    local from, to, mark = text:find('(["\\])', at)
    if not from then error("a text without an end") end
    parts[#parts + 1] = text:sub(at, from - 1)
    if mark == '"' then return table.concat(parts), to + 1 end
    local kind = text:sub(to + 1, to + 1)
    if kind == "u" then
      parts[#parts + 1], at = ReadEscape(text, to)
    else
      parts[#parts + 1] = escapes[kind] or error("an unknown escape")
      at = to + 2
    end
  end
end

local function ReadList(text, at, close, readElement)
  at = text:match("^%s*()", at)
  if text:sub(at, at) == close then return at + 1 end
  while true do
    at = text:match("^%s*()", readElement(text:match("^%s*()", at)))
    local mark = text:sub(at, at)
    at = at + 1
    if mark == close then return at end
    if mark ~= "," then error("',' is missing at " .. at) end
  end
end

function Read(text, at, depth)
  if depth > deepest then error("nested too deeply") end
  at = text:match("^%s*()", at)
  local first = text:sub(at, at)
  if first == '"' then return ReadText(text, at + 1) end
  local made = {}
  if first == "[" then
    return made, ReadList(text, at + 1, "]", function(place)
      made[#made + 1], place = Read(text, place, depth + 1)
      return place
    end)
  elseif first == "{" then
    return made, ReadList(text, at + 1, "}", function(place)
      local key
      key, place = ReadText(text, place + 1)
      made[key], place = Read(text, text:match("^%s*:()", place), depth + 1)
      return place
    end)
  end
  local word, behind = text:match("^([%w%.%+%-]+)()", at)
  if word == "null" then return nil, behind end
  if constants[word] ~= nil then return constants[word], behind end
  return tonumber(word) or error("no value at " .. at), behind
end

function jsonDecode(text)
  return (Read(text, 1, 0))
end
