scene {woods, evening, music = "calm", cast = {milia, gard}}
gard(proud, "WHAT A PEACEFUL EVENING!", "なんとも静かな夕べだな！！")
quake("whoosh")
milia(wincing, "It was. Gard, must you always shout?", "さっきまではね。ガルド、どうしていつも大声なの？")
gard(explaining, "Habit! I kept the forest gate for twenty years. Thick fog, every night.", "くせだ！森の門番を二十年やってな。あそこは毎晩、ひどい霧だった。")
milia(pondering, "And you shouted to scare off the wolves.", "それで、オオカミを追いはらうために？")
gard(calm, "No. So that people could find the gate.", "いや。門の場所が、わかるようにだ。")
music "warm"
gard(quiet, "One night I had a cold, and kept quiet. A girl was out picking mushrooms.", "ひと晩だけ、かぜで黙っていた。その夜、きのこ採りの子がもどらなかった。")
gard(sad, "We found her at dawn, twenty steps from the wall. Blue with cold, but alive.", "見つけたのは夜明けだ。壁から二十歩の所で、こごえていた。生きてはいた。")
gard(quiet, "She said, 'I was listening for you.'", "その子が言うんだ。「おじさんの声を、さがしてたの」と。")
milia(gentle, "...And you have not been quiet since.", "……それから、ずっと大声なのね。")
gard(worried, "I could try to stop. If it bothers you all.", "迷惑なら、やめる努力はするが。")
choose {
  {"Don't you dare.", "やめたら、だめだよ。", function()
    gard(laughing, "HA! ORDERS ARE ORDERS!", "はっはっは！！命令とあらば、しかたない！")
  end},
  {"Only while we sleep.", "寝てるあいだだけ、おねがい。", function()
    gard(sheepish, "Ah. I'm told I snore in the same spirit.", "むう。いびきも同じ心がけだと、よく言われる。")
  end},
}
milia(glad, "Come to think of it, I have not been lost once since you joined us.", "そういえば、あなたが来てから、一度も迷子になってないわ。")
theEnd()
