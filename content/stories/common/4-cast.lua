-- All who can be put on the stage. Only those whom a story uses are loaded for it.

local function hero(en, ja, person, bones, tall, skin)
  local look = {person, bones, skin or 1}
  return setmetatable({
    name = inLanguage(en, ja), tall = tall, hasFace = true, voice = "soundassets/voices/ch_" .. person .. ".sheet.bytes",
    assets = {
      Model = QV_AssetNameGenerator_CharacterModel(table.unpack(look)),
      AnimatorController = QV_AssetNameGenerator_CharacterAnimatorController(table.unpack(look)),
      FacialAnimatorController = QV_AssetNameGenerator_FacialAnimatorController(table.unpack(look)),
      LookAtAnimatorController = QV_AssetNameGenerator_LookAtAnimatorController(table.unpack(look)),
    },
  }, Player)
end

-- A giant plays with a gentler face than he fights with.
-- The portrait says at what height the camera looks at him when he speaks, and how far to either side.
local function boss(en, ja, figure, race, tall, portrait)
  local assets = {
    Model = "storyassets/giants/" .. figure .. ".quelm",
    AnimatorController = QV_AssetNameGenerator_EnemyAnimatorController(0, race, 1, 1),
  }
  return setmetatable({name = inLanguage(en, ja), tall = tall, portrait = portrait, assets = assets}, Player)
end

-- The grip says how it lies in a hand, or where it is worn.
local function thing(model, grip) return setmetatable({name = model, grip = grip or {}, assets = {Model = model}}, Player) end

-- In the first talk he has no name yet.
you = Talk_GetUserName() ~= "" and hero("{you}", "{you}", 1, 11, 1.7) or hero("You", "あなた", 1, 11, 1.7)
miliaInFinery = hero("Milia", "ミリア", 2, 12, 1.7, 2)

warden = boss("Stone Warden", "石の番人", "warden", 5, 3.6, {height = 2.2, reach = 1.5})
elder = boss("Elder Tree", "森の古老", "elder", 13, 5, {height = 2.2, reach = 1.7})
vento = boss("Vento", "ヴェント", "vento", 6, 3.8, {height = 2.42, reach = 1.72})

-- As content/art/figures/props.yaml numbers them.
lantern = thing(QV_AssetNameGenerator_ObjectModel(1), {height = -0.46})
darkLantern = thing(QV_AssetNameGenerator_ObjectModel(2), {height = -0.46})
compass = thing(QV_AssetNameGenerator_ObjectModel(3), {on = "Spine", height = 0.12, ahead = 0.2})  -- over the small one that he always wears
book = thing(QV_AssetNameGenerator_ObjectModel(4))
letter = thing(QV_AssetNameGenerator_ObjectModel(5))
pearl = thing(QV_AssetNameGenerator_ObjectModel(6))
sheep = thing(QV_AssetNameGenerator_ObjectModel(7))
zadezede = thing("artassets/models/zadezede/quelms/small.quelm")
sword = thing(QV_AssetNameGenerator_WeaponModel(1, 11, 1), {height = 0, pitch = -55})

-- A name that means nothing is a slip of the pen, and not nothing.
setmetatable(_G, {__index = function(_, name) error("there is no " .. name, 2) end})

-- The heroes follow from content/heroes: the one of sion.yaml is sion.
