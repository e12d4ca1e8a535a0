-- Texts. Every one is written in English and in Japanese; "{you}" stands for the player's name.

local LINE_WIDTH = 42 -- in Latin letters; a Japanese one takes two

local function inLanguage(en, ja)
  if type(en) ~= "string" or type(ja) ~= "string" then error("expected a text in English and in Japanese", 4) end
  return (string.gsub(TALK_LANGUAGE == "ja" and ja or en, "{you}", Talk_GetUserName))
end

-- How gladly a line ends after each of these. An English mark counts where a space follows it.
local PAUSES = {["."] = 16, ["!"] = 16, ["?"] = 16, [":"] = 10, [","] = 7, ["。"] = 16, ["！"] = 16, ["？"] = 16, ["、"] = 7}

-- The player may call himself "<b>": that is no markup.
local function plain(letters) return (table.concat(letters):gsub("<", "<lt>")) end

-- A page has two lines at most, and the log counts only the breaks that are written: so it is broken here, near the middle.
local function pageOf(en, ja)
  local letters, widthUpTo = {}, {[0] = 0}
  for letter in inLanguage(en, ja):gmatch("[^\128-\191][\128-\191]*") do
    letters[#letters + 1] = letter
    widthUpTo[#letters] = widthUpTo[#letters - 1] + math.min(#letter, 2)
  end
  local width, best, bestCost = widthUpTo[#letters], nil, math.huge
  if width <= LINE_WIDTH then return plain(letters) end

  for at = 2, #letters - 1 do
    local isSpace = letters[at] == " "
    local pause = isSpace and (PAUSES[letters[at - 1]] or 0) or #letters[at] > 1 and letters[at + 1] ~= "」" and PAUSES[letters[at]]
    local first, second = widthUpTo[isSpace and at - 1 or at], width - widthUpTo[at]
    if pause and math.max(first, second) <= LINE_WIDTH then
      local cost = math.abs(first - second) - 2 * pause
      if cost < bestCost then best, bestCost = at, cost end
    end
  end
  if best then letters[best] = letters[best] == " " and "\n" or letters[best] .. "\n" end
  return plain(letters)
end
