-- Texts. Every one is written in English and in Japanese; "{you}" stands for the player's name.

local LINE_WIDTH = 42 -- in Latin letters; a Japanese one takes two

local function chosen(en, ja)
  if type(en) ~= "string" or type(ja) ~= "string" then error("expected a text in English and in Japanese", 4) end
  return TALK_LANGUAGE == "ja" and ja or en
end
local function inLanguage(en, ja) return (chosen(en, ja):gsub("{you}", Talk_GetUserName)) end

-- How gladly a line ends after each of these. An English mark counts where a space follows it.
local PAUSES = {["."] = 16, ["!"] = 16, ["?"] = 16, [":"] = 10, [","] = 7, ["。"] = 16, ["！"] = 16, ["？"] = 16, ["、"] = 7}

-- The player may call himself "<b>": that is no markup.
local function plain(letters) return (table.concat(letters):gsub("<", "<lt>")) end

-- A page has two lines at most, and the log counts only the breaks that are written: so it is broken here, near the middle. The player may
-- call himself "WWWWWWWW": each letter of his name takes two.
local function pageOf(en, ja)
  local letters, widthUpTo = {}, {[0] = 0}
  local function add(text, least)
    for letter in text:gmatch("[^\128-\191][\128-\191]*") do
      letters[#letters + 1] = letter
      widthUpTo[#letters] = widthUpTo[#letters - 1] + math.max(math.min(#letter, 2), least)
    end
  end
  for text, name in chosen(en, ja):gsub("{you}", "\0"):gmatch("([^\0]*)(\0?)") do
    add(text, 1)
    if name ~= "" then add(Talk_GetUserName(), 2) end
  end
  local width, best, bestCost = widthUpTo[#letters], nil, math.huge
  if width <= LINE_WIDTH then return plain(letters) end

  for at = 2, #letters - 1 do
    local isSpace = letters[at] == " "
    local pause = isSpace and (PAUSES[letters[at - 1]] or 0) or #letters[at] > 1 and letters[at + 1] ~= "」" and PAUSES[letters[at]]
    local first, second = widthUpTo[isSpace and at - 1 or at], width - widthUpTo[at]
    if pause then
      local tooLong = math.max(first - LINE_WIDTH, second - LINE_WIDTH, 0)
      local cost = math.abs(first - second) - 2 * pause + 100 * tooLong
      if cost < bestCost then best, bestCost = at, cost end
    end
  end
  if best then letters[best] = letters[best] == " " and "\n" or letters[best] .. "\n" end
  return plain(letters)
end
