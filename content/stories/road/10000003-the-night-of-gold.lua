-- A new player's first talk, after the two openings, which have told of the lanterns. It cannot be skipped, so it is short; in the middle he gives his name.
scene {village, night, lanterns = 2, music = "calm", cast = {you, later(milia)}}
you:holds(compass)
milia:enters()
milia(pointing, "You there! Well fought! That was me, shouting advice from behind a cart.", "そこのあなた、いい戦いだったわ！荷車のかげで助言してたの、わたしよ。")
milia(proud, "I am Milia, a mage. I have read every book in the Mirror Tower.", "わたしはミリア、魔法使いよ。水鏡の塔の本は、ぜんぶ読んだわ。")
milia(sheepish, "This is my first time outside. It is bigger than described.", "外に出たのは今日がはじめて。本に書いてあるより広いのね。")
milia(explaining, "The books say one asks for the name now. So: what is yours?", "本によると、ここで名前を聞くの。というわけで、あなたの名前は？")

Vidivuvi_Timeline_Block_Begin()
Vidivuvi_Timeline_Track_Begin(Talk_TextTrackId)
Tutorial_ShowUserContract()

milia(glad, "A good name. It will look good on a title page.", "いい名前ね。本の表紙にしたら、きっと映えるわ。")
milia(pondering, "That compass of yours is broken, by the way. North is over there.", "ところで、その羅針盤、こわれてるわ。北はあっちよ。")
choose {
  {"It was my father's.", "父さんの形見なんだ。", function()
    milia(gentle, "Oh. Then it is not broken. It only has opinions.", "あ……じゃあ、こわれてないわ。自分の意見があるだけよ。")
  end},
  {"It points at the dark spot.", "灯りの消えたほうを指してる。", function()
    milia(startled, "So it does! Right where the lanterns went out!", "ほんとだわ！ランタンが消えた、ちょうどあのあたり！")
  end},
}
quake()
milia(worried, "Did the island just... sink a little?", "いま、島が……ちょっと沈んだ？")
milia(resolute, "Somebody has to follow that needle. We are somebody!", "だれかが、その針を追わなくちゃ。わたしたちだって「だれか」よ！")
milia(explaining, "Chapter one: gather companions. We have two: Toto mends, Gard shouts.", "第一章、仲間を集めるべし。ふたりはいるわ。器用なトトと、声の大きいガルド。")
milia(glad, "That is not enough yet. Come along, I have read of just the place.", "でも、まだ足りないわね。ついてきて、いい場所が本にあったの。")
theEnd()
