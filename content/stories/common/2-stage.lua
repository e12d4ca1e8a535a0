-- The stage: its place and hour, camera, curtain, sounds and effects. Each helper here is a moment of its own, which a tap hurries.

local Asset, Audio = Talk_AssetTypeId, Talk_AudioTypeId
local track = Vidivuvi_Timeline_Track_Begin

local function need(kind, name)
  Vidivuvi_RegisterAsset(kind, name)
  return name
end

local serial = 0
local function newId(kind)
  serial = serial + 1
  return kind .. serial
end

local FLOW_LINES = need(Asset.FlowLine, QV_AssetNameGenerator_FlowLine(0))
local SOUNDS = need(Asset.AudioLibrary, QV_AssetNameGenerator_AudioLibrary(0))

-- Something happens, and nobody speaks.
local function beat()
  Vidivuvi_Timeline_Block_Begin()
  track(Talk_TextTrackId)
  Vidivuvi_Dialogue_Page_Begin(true)
  Vidivuvi_Dialogue_Page_Visibility(false)
  track("action")
end

-- Beside whatever else happens in this block.
local function alongside() track(newId("aside")) end

local function playSound(cue)
  alongside()
  Vidivuvi_AudioPlayer_Play(SOUNDS, cue, Audio.SE, 1)
end

local effects = {}
local function effectAt(name, x, y, z, size)
  local id = effects[name]
  if not id then
    id = "effect " .. name
    effects[name] = id
    Vidivuvi_Puppet_BindAsset(need(Asset.Effect, QV_AssetNameGenerator_Effect(name)), id)
  end
  alongside()
  Vidivuvi_Puppet_Translate(id, x, y, z)
  Vidivuvi_Puppet_Scaling(id, size, size, size)
  Vidivuvi_Effect_Play(id)
end

-- --- Place and hour ---

-- Themes and locations, as the files of stages/ have them.
village, hill, woods, ruins, summit = {1, 9101}, {1, 9102}, {2, 9103}, {3, 9104}, {4, 9105}
noon, evening, night = 1, 2, 3

local FLOCKS = 3
local set -- the stage that is shown: its location, its camera, and its flocks of lanterns

local function showLanterns(count)
  for index, flock in ipairs(set.flocks) do Vidivuvi_Puppet_SetActive(flock, index <= count) end
end

local function objectOf(location, name, point)
  local id = newId(name)
  Vidivuvi_Location_BindToPuppet(location, name, id)
  Vidivuvi_FlowLine_Bind(FLOW_LINES, id, point)
  return id
end

-- Behind the curtain. `lanterns` is how full the sky is, from 0 to 3.
local function setStage(place, hour, lanterns)
  Vidivuvi_Timeline_Block_Begin()
  track("action")
  if set then
    showLanterns(0)
    Vidivuvi_Puppet_SetActive(set.camera, false)
    Vidivuvi_Location_SetLocationActive(set.location, false)
  end
  local location = need(Asset.Location, QV_AssetNameGenerator_MapScene(place[1], place[2], 1, hour))
  Vidivuvi_Location_SetLocationActive(location, true)
  set = {location = location, camera = objectOf(location, "Camera", "Crane"), flocks = {}}
  for index = 1, FLOCKS do set.flocks[index] = objectOf(location, "Lanterns" .. index, "Sky") end
  showLanterns(lanterns or 1)
end

-- Sees so many metres to either side of a point, from a little above it.
local function frame(x, y, z, reach)
  local distance, pitch = reach / 0.205, 5
  Vidivuvi_Puppet_Translate(set.camera, x, y + distance * math.tan(math.rad(pitch)), z - distance)
  Vidivuvi_Puppet_Rotate(set.camera, pitch, 0, 0)
end

local function crane(way)
  set.seesSky = way == "Above" or way == "Ascend"
  Vidivuvi_FlowLine_Start(FLOW_LINES, "Crane", way)
end

-- --- For stories ---

local playing
-- "calm", "warm" or "tense"; silence without one.
function music(piece)
  Vidivuvi_Timeline_Block_Begin()
  track("action")
  if playing then Vidivuvi_AudioPlayer_Stop(playing, "BGM", Audio.BGM, 0) end
  playing = piece and need(Asset.AudioLibrary, "soundassets/talk/" .. piece .. ".sheet.bytes")
  if playing then Vidivuvi_AudioPlayer_Play(playing, "BGM", Audio.BGM, 0) end
end

function pause(seconds)
  beat()
  Vidivuvi_WaitFor_Time(seconds)
end

-- The camera goes up to the sky, and stays there until it is told to come down.
function lookUp()
  beat()
  crane("Ascend")
end

function lookDown()
  beat()
  crane("Descend")
end

function lanternsGoOut(left)
  beat()
  Vidivuvi_Effect_Curtain_SetColor(0.04, 0.03, 0.09, 0.7, 0.25)
  showLanterns(left)
  Vidivuvi_Effect_Curtain_SetColor(0.04, 0.03, 0.09, 0, 0.7)
  playSound("snuff")
end

function lanternsRise(count)
  beat()
  showLanterns(count)
  Vidivuvi_FlowLine_Start(FLOW_LINES, "Sky", "Rise")
  playSound("chime")
end

-- Everything is of one colour for a moment; what `meanwhile` changes is not seen changing.
local function flash(r, g, b, meanwhile)
  Vidivuvi_Effect_Curtain_SetColor(r, g, b, 1, 0.25)
  if meanwhile then meanwhile() end
  Vidivuvi_Effect_Curtain_SetColor(r, g, b, 0, 0.8)
end

function curtainDown()
  beat()
  Vidivuvi_Effect_Curtain_SetColor(0, 0, 0, 1, 0.8)
end
