-- Who plays, where he stands, and what he does while somebody speaks.

-- How others take a line: with that face, and some with a start.
local amused = {eye = {Happy = 1}}
local alarmed = {brow = {Sad = 0.5}, mouth = {Open = 0.5}, starts = true}
local concerned = {brow = {Sad = 0.8}, mouth = {Sad = 0.7}}
local daunted = {brow = {Sad = 0.6}, starts = true}
local stirred = {brow = {Angry = 0.5}}

-- How a line is said: the gesture, the face, what pops up, the voice's cue, whether the camera comes close, and how it is heard. Giants have
-- ways of their own.
calm = {gesture = "Tell"}
explaining = {gesture = "Explain"}
offering = {gesture = "Offer"}
pointing = {gesture = "Point", brow = {Angry = 0.3}}
pondering = {gesture = "Ponder", mouth = {Sad = 1}}
puzzled = {gesture = "Scratch", brow = {Sad = 1}, mouth = {Sad = 1}}
gazing = {gesture = "Lookout", up = 0.5}
waving = {gesture = "Wave", eye = {Happy = 1}, mouth = {Open = 1}, voice = "101", heard = amused}
glad = {gesture = "Nod", eye = {Happy = 1}, giant = "Wag"}
laughing = {gesture = "Laugh", eye = {Happy = 1}, mouth = {Open = 1}, voice = "012", giant = "Wag", heard = amused}
cheering = {gesture = "Cheer", eye = {Happy = 1}, mouth = {Open = 1}, mark = "joy", voice = "014", giant = "Wag", heard = amused}
proud = {gesture = "Akimbo", brow = {Angry = 0.5}, voice = "010"}
cross = {gesture = "Akimbo", brow = {Angry = 1}, mouth = {Sad = 1}, giant = "Bellow", heard = daunted}
resolute = {gesture = "Resolve", brow = {Angry = 1}, voice = "004", isClose = true, giant = "Bellow", heard = stirred}
startled = {gesture = "Start", mouth = {Open = 1}, mark = "surprise", voice = "003", isClose = true, heard = alarmed}
sheepish = {gesture = "Scratch", eye = {Happy = 1}, brow = {Sad = 1}, mark = "sweat", heard = amused}
wincing = {gesture = "Start", eyeState = "Hurt", brow = {Sad = 1}, mouth = {Open = 1}, voice = "005", giant = "Cower", heard = alarmed}
worried = {gesture = "Clasp", brow = {Sad = 1}, mouth = {Sad = 1}, giant = "Cower", heard = concerned}
sad = {gesture = "Droop", brow = {Sad = 1}, mouth = {Sad = 1}, isClose = true, giant = "Cower", heard = concerned}
gentle = {gesture = "Clasp", brow = {Sad = 0.5}, isClose = true}
quiet = {gesture = "Idle", isClose = true}
sleepy = {gesture = "Doze", eye = {Shut = 1}, mark = "sleep"}
bowing = {gesture = "Bow", eye = {Shut = 1}}

local company = {} -- those who have a place on the stage, from left to right; a giant stands behind them
local giant, lastSpeaker
local isSomethingNew -- the next line is about it, so the camera does not leave it for the speaker's face

local Player = {}
Player.__index = Player

local shade = setmetatable({assets = {Model = "storyassets/shade.quelm"}}, Player) -- of what lies at the front of the stage
local lying

local function bind(player)
  if player.id then return end
  player.id = newId("player")
  for kind, name in pairs(player.assets) do Vidivuvi_Puppet_BindAsset(need(Asset[kind], name), player.id) end
end

local function scaleTo(player, size) Vidivuvi_Puppet_Scaling(player.id, size, size, size) end

local function standAt(player, x, y, z, turn)
  bind(player)
  player.x, player.y, player.z, player.turn = x, y, z, turn
  Vidivuvi_FlowLine_Bind(FLOW_LINES, player.id, "Stage")
  Vidivuvi_Puppet_Translate(player.id, x, y, z)
  Vidivuvi_Puppet_Rotate(player.id, 0, 180 - turn, 0)
end

local function show(player, isShown)
  player.isShown = isShown
  Vidivuvi_Puppet_SetActive(player.id, isShown)
  if not (isShown and player.hasFace) then return end
  Vidivuvi_Puppet_SetAutoBlinkParameter(player.id, 1.5, 5)
  Vidivuvi_Puppet_SwitchAutoBlink(player.id, true)
end

-- What comes to the front of the stage casts a shadow there, until it is taken away.
local function layDown(thing)
  standAt(shade, thing.x, -0.03, thing.z - 0.05, 0)
  scaleTo(shade, 0.3)
  show(shade, true)
  lying = thing
end

local function liftUp()
  if lying then show(shade, false) end
  lying = nil
end

local function sign(number) return number > 0 and 1 or number < 0 and -1 or 0 end

-- Where the camera comes close to one, the others make room: no half of a head looks in from the side. All come back with frameAll.
local function clearFrameFor(speaker)
  local everybody = {table.unpack(company)}
  everybody[#everybody + 1] = giant
  if lying then everybody[#everybody + 1], everybody[#everybody + 2] = lying, shade end
  for _, player in ipairs(everybody) do
    local away = (not speaker or player == speaker) and 0 or player.x < speaker.x and -9 or 9
    Vidivuvi_Puppet_Translate(player.id, player.x + away, player.y, player.z)
  end
end

-- Three who are to meet are a pair as long as one of them has not come, or has gone.
local function frameAll()
  clearFrameFor(nil)
  if giant then return frame(0, 1.35, 0, 1.75) end
  local left, right = math.huge, -math.huge
  for _, player in ipairs(company) do
    if player.isShown then left, right = math.min(left, player.x), math.max(right, player.x) end
  end
  if right - left > 1.5 then return frame(0, 0.95, 0, 1.66) end
  frame(#company < 3 and 0 or (left + right) / 2, 0.95, 0, 1.26)
end

-- There is more room before a face than behind it.
local function frameOne(player)
  if player == giant and player.tall < 2 then return frameAll() end
  clearFrameFor(player)
  if player == giant then return frame(player.x, player.portrait.height, player.z, player.portrait.reach) end
  frame(player.x - sign(player.x) * 0.07, player.tall * 0.66, player.z, math.max(0.64, player.tall * 0.42))
end

-- Nobody turns so far that the house cannot see his face. The neck turns by 58 degrees at most; who listens turns his body, too.
local function lookAt(player, other, degrees, up, late)
  local wanted = other and other ~= player and sign(other.x - player.x) * degrees or player.turn * 0.5
  if not up then up = other and other.tall > player.tall + 1 and 0.4 or 0 end
  alongside()
  if late then Vidivuvi_WaitFor_Time(late) end
  Vidivuvi_Puppet_LookAt(player.id, (player.turn - wanted) / 58, up, 0.3)
end

local function wear(player, mood)
  alongside()
  Vidivuvi_Puppet_SwitchAutoBlink(player.id, not (mood.eye or mood.eyeState))
  Vidivuvi_Puppet_Eye(player.id, mood.eye or {})
  Vidivuvi_Puppet_Mouth(player.id, mood.mouth or {}, 0)
  Vidivuvi_Puppet_PlayEyeAnimation(player.id, mood.eyeState or "Idle")
  Vidivuvi_Puppet_Brow(player.id, mood.brow or {}, 0.2)
end

-- Who holds something shows it in place of these; and a blade in place of those that bring a hand to the face.
local SHOWS = {Idle = true, Tell = true, Explain = true, Nod = true}
local WOULD_CUT = {Ponder = true, Resolve = true, Scratch = true}

local function gesture(player, mood)
  alongside()
  if not player.hasFace then return Vidivuvi_Puppet_PlayAnimation(player.id, "Mood", mood.giant or "Idle", 0.3) end
  local isShown = player.held and not player.held.grip.on and (SHOWS[mood.gesture] or player.held == sword and WOULD_CUT[mood.gesture])
  Vidivuvi_Puppet_PlayAnimation(player.id, "", isShown and "Offer" or mood.gesture, 0.25)
  if mood.mark then effectAt("stories/ef_" .. mood.mark, player.x + (player.x > 0 and -0.45 or 0.45), player.tall + 0.1, player.z - 0.3, 1) end
end

-- Who only listens turns to who speaks, each in his own way and a moment after the one before him.
local WAYS_TO_LISTEN = 3
local function listen(player, place, speaker, late)
  local way = "Listen" .. place % WAYS_TO_LISTEN + 1
  local x = speaker and speaker.x or 0
  alongside()
  Vidivuvi_WaitFor_Time(late)
  if speaker and speaker.mood.heard and speaker.mood.heard.starts then Vidivuvi_Puppet_PlayAnimation(player.id, "", "Jolt", 0.1) end
  Vidivuvi_Puppet_PlayAnimation(player.id, "", way .. (x > player.x and "Left" or x < player.x and "Right" or ""), 0.4)
end

-- Tells everybody what to do during a page, whatever he did before: a branch cannot know that. Who has just spoken keeps his face.
local function direct(speaker, mood)
  local everybody = {table.unpack(company)}
  everybody[#everybody + 1] = giant
  if speaker then speaker.mood = mood end
  for place, player in ipairs(everybody) do
    local own = player == speaker and mood or player.reaction
    local late = player ~= speaker and 0.12 * place or nil
    local listens = player.hasFace and not (own or player.habit or player.held)
    if player.isShown and listens then listen(player, place, speaker, late) end
    if player.isShown and not listens then gesture(player, own or player.habit or calm) end
    if player.isShown and player.hasFace then
      wear(player, own or speaker and mood.heard or player == lastSpeaker and player.mood or calm)
      if player == speaker then
        lookAt(player, lastSpeaker ~= player and lastSpeaker or player.partner, 24, mood.up)
      else
        lookAt(player, speaker, listens and 22 or 42, own and own.up, late)
      end
    end
    player.reaction = nil
  end
  if speaker and lastSpeaker ~= speaker then speaker.partner = lastSpeaker end
  lastSpeaker = speaker
end

local function moveMouth(player, state)
  if player.hasFace then return Vidivuvi_Puppet_PlayMouthAnimation(player.id, state, 0) end
  Vidivuvi_Puppet_PlayAnimation(player.id, "Mouth", state, 0.1)
end

local function page(speaker, mood, text)
  Vidivuvi_Timeline_Block_Begin()
  track(Talk_TextTrackId)
  if speaker and not isSomethingNew and (mood.isClose or speaker == giant and mood ~= calm) then frameOne(speaker) else frameAll() end
  if speaker then isSomethingNew = false end
  Vidivuvi_Signal_Reset("said")
  Vidivuvi_Dialogue_Page_Begin(false)
  if speaker then Vidivuvi_Dialogue_Speech(speaker.name) else Vidivuvi_Dialogue_Narration() end
  Vidivuvi_Dialogue_Word(text, false)
  Vidivuvi_Signal_Send("said")
  Vidivuvi_Dialogue_Page_End(false)
  direct(speaker, mood)
  if not speaker then return end

  alongside()
  moveMouth(speaker, "Talk")
  Vidivuvi_Signal_Receive("said")
  moveMouth(speaker, "Idle")
  if mood.voice and speaker.voice then
    alongside()
    Vidivuvi_AudioPlayer_Play(need(Asset.AudioLibrary, speaker.voice), mood.voice, Audio.CV, 2)
  end
end

-- --- For stories ---

-- milia(proud, "I have read about this.", "本で読んだわ。")
function Player:__call(mood, en, ja)
  if type(mood) ~= "table" then error("expected a mood before the line", 2) end
  if not self.isShown then error(self.name .. " is not on the stage", 2) end
  page(self, mood, pageOf(en, ja))
end

function narrate(en, ja) page(nil, calm, pageOf(en, ja)) end

-- How he takes the next line.
function Player:is(mood) self.reaction = mood end

-- How he listens from now on.
function Player:stays(mood) self.habit = mood end

-- Has a place in the scene, and comes later.
function later(player) return {player = player} end

-- scene {hill, evening, lanterns = 2, music = "calm", cast = {you, later(milia)}, giant = vento}
-- The curtain rises on the players; with `sky = true` on the sky above them, until lookDown.
function scene(plan)
  if set then curtainDown() end
  setStage(plan[1], plan[2], plan.lanterns)
  for _, player in ipairs(company) do show(player, false) end
  if giant then show(giant, false) end
  liftUp()
  company, giant, lastSpeaker = {}, plan.giant, nil

  local count = #plan.cast
  local spacing = giant and 2.3 or count < 3 and 1.16 or 1.08
  for index, entry in ipairs(plan.cast) do
    local player, x = entry.player or entry, (index - (count + 1) / 2) * spacing
    company[index] = player
    standAt(player, x, 0, x == 0 and 0.35 or 0, -sign(x) * (giant and 42 or 26))
    show(player, not entry.player)
  end
  if giant then
    standAt(giant, 0, 0, 3, 0)
    show(giant, true)
  end
  frameAll()
  Vidivuvi_Dialogue_SpeechRate(TALK_LANGUAGE == "ja" and 22 or 42)
  Talk_SetAutoModeWaitTime(2.2)
  music(plan.music)

  Talk_ReadyToStart()
  beat()
  Vidivuvi_Effect_Curtain_SetColor(0, 0, 0, 0, 0.5)
  if plan.sky then
    alongside()
    crane("Above")
  end
end

-- choose {{"Yes.", "うん。", function() ... end}, {"No.", "ううん。", function() ... end}}
-- The last page stays to be read. Branches only talk: who stands where and holds what must be the same after each.
function choose(answers)
  local key, items, asker = newId("choice"), {}, lastSpeaker
  for index, answer in ipairs(answers) do items[index] = pageOf(answer[1], answer[2]) end
  Vidivuvi_Timeline_Block_Begin()
  track(Talk_TextTrackId)
  frameAll()
  Vidivuvi_Dialogue_Choose(key, items)
  for index, answer in ipairs(answers) do
    Vidivuvi_ConditionalBranch_Begin(key, function(chosen) return chosen == index end)
    lastSpeaker = asker
    answer[3]()
    Vidivuvi_ConditionalBranch_End()
  end
  return key
end

-- Later in the story: only for who gave that answer.
function ifChosen(key, index, play)
  Vidivuvi_ConditionalBranch_Begin(key, function(chosen) return chosen == index end)
  play()
  Vidivuvi_ConditionalBranch_End()
end

local function walk(player, way, direction)
  beat()
  show(player, true)
  frameAll()
  Vidivuvi_FlowLine_Bind(FLOW_LINES, player.id, "Walker")
  Vidivuvi_Puppet_Rotate(player.id, 0, 180 - direction * 75, 0)
  Vidivuvi_Puppet_LookAt(player.id, 0, 0, 0)
  Vidivuvi_Puppet_PlayAnimation(player.id, "", "Walk", 0.1)
  alongside()
  Vidivuvi_FlowLine_Start(FLOW_LINES, "Walker", way)
end

-- By the nearer side of the stage.
function Player:enters()
  walk(self, self.x < 0 and "FromLeft" or "FromRight", self.x < 0 and 1 or -1)
  standAt(self, self.x, self.y, self.z, self.turn)
  Vidivuvi_Puppet_PlayAnimation(self.id, "", "Idle", 0.15)
end

function Player:leaves()
  walk(self, self.x < 0 and "ToLeft" or "ToRight", self.x < 0 and -1 or 1)
  show(self, false)
  standAt(self, self.x, self.y, self.z, self.turn)
end

function Player:holds(thing)
  Vidivuvi_Timeline_Block_Begin()
  track("action")
  if self.held then show(self.held, false) end
  self.held = thing
  if not thing then return end
  if thing == lying then liftUp() end
  for _, other in ipairs(company) do
    if other ~= self and other.held == thing then other.held = nil end
  end
  bind(thing)
  Vidivuvi_Puppet_Attach(self.id, thing.grip.on or "RightWeapon", thing.id)
  Vidivuvi_Puppet_Translate(thing.id, 0, thing.grip.height or 0.03, thing.grip.ahead or 0.05)
  Vidivuvi_Puppet_Rotate(thing.id, thing.grip.pitch or 0, 0, 0)
  show(thing, true)
end

-- Everybody turns to look at it.
local function drawEyes(thing)
  for _, player in ipairs(company) do
    if player.isShown then
      alongside()
      Vidivuvi_Puppet_LookAt(player.id, 0, 0, 0.2)
      Vidivuvi_Puppet_LookAtTarget(player.id, thing.id, 0.4)
    end
  end
end

-- The middle of the stage's front; where somebody stands in the middle, beside him.
local function middle() return #company % 2 == 0 and 0 or -0.5 end

local function placeInFront(thing)
  beat()
  liftUp()
  frameAll()
  standAt(thing, middle(), 0, -0.7, 0)
  show(thing, true)
  isSomethingNew = true
end

-- Things and small creatures come to the front of the stage.
function Player:popsUp()
  placeInFront(self)
  layDown(self)
  effectAt("actions/ef_exit_gold", self.x, 0, -0.7, 0.45)
  playSound("pop")
  drawEyes(self)
end

function Player:falls()
  placeInFront(self)
  Vidivuvi_FlowLine_Bind(FLOW_LINES, self.id, "Flier")
  Vidivuvi_FlowLine_Start(FLOW_LINES, "Flier", "Fall")
  Vidivuvi_FlowLine_Bind(FLOW_LINES, self.id, "Stage")
  beat()
  layDown(self)
  effectAt("actions/ef_dust_gold", self.x, 0, -0.7, 0.5)
  playSound("thud")
  drawEyes(self)
end

function Player:floatsAway()
  for _, player in ipairs(company) do
    if player.held == self then player.held = nil end
  end
  beat()
  frameAll()
  standAt(self, middle(), 0.8, -0.4, 0)
  show(self, true)
  Vidivuvi_FlowLine_Bind(FLOW_LINES, self.id, "Flier")
  Vidivuvi_FlowLine_Start(FLOW_LINES, "Flier", "Float")
  show(self, false)
  playSound("chime")
  for _, player in ipairs(company) do lookAt(player, nil, 0, 0.8) end
end

function Player:vanishes()
  beat()
  frameAll()
  if self == lying then liftUp() end
  show(self, false)
  effectAt("actions/ef_exit_gold", self.x, 0, self.z, 0.45)
  playSound("pop")
end

-- In a flash of gold a giant is no larger than that.
function Player:shrinksTo(tall)
  beat()
  frameAll()
  flash(1, 0.93, 0.72, function()
    scaleTo(self, tall / self.tall)
    self.tall = tall
    standAt(self, 0, 0, 0.6, 0)
  end)
  isSomethingNew = true
  playSound("chime")
end

-- An effect of content/effects/actions.yaml about him, or at the front of the stage: spell("pillar_blue", milia).
function spell(effect, player, sound)
  beat()
  frameAll()
  effectAt("actions/ef_" .. effect, player and player.x or 0, 0, player and player.z or -0.7, 0.6)
  playSound(sound or "chime")
end

function quake(sound)
  beat()
  frameAll()
  crane("Shake")
  playSound(sound or "rumble")
  for _, player in ipairs(company) do
    if player.isShown then
      gesture(player, wincing)
      wear(player, wincing)
    end
  end
end

function blast(effect)
  quake("bang")
  effectAt("actions/ef_" .. effect, 0, 0.3, -0.4, 0.8)
end

-- Gold rises about him, until it is told to stop.
local GLITTER = "actions/ef_sparkle_gold"
function glitter(player)
  Vidivuvi_Timeline_Block_Begin()
  if player then return effectAt(GLITTER, player.x, 0, player.z, 0.8) end
  beat()
  Vidivuvi_Effect_Stop(effects[GLITTER])
end

-- No curtain falls: the last picture is the sky, and a story's reward is shown before it.
function theEnd()
  music()
  if set.seesSky then pause(0.8) else lookUp() end
end
