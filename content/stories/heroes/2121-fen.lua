scene {hill, noon, lanterns = 0, music = "calm", cast = {milia, fen}}
sheep:popsUp()
fen(calm, "Eleven... twelve... thir...", "じゅういち……じゅうに……じゅう……")
fen(sleepy, "...", "……すう。")
milia(cross, "Fen! The tax office wants the number of your sheep by tonight!", "フェン！今夜までに、ひつじの数を役場に届けるんでしょう！")
fen(sheepish, "Sorry. It's counting sheep, you see. It's a hard trade.", "ごめん。ひつじを数えるとね、どうしても。たいへんな仕事なんだ。")
milia(proud, "Stand aside. I have read tax law for pleasure. One, two, three, four...", "まかせて。税法を趣味で読んだ女よ。一ぴき、二ひき、三びき……")
milia(sleepy, "...five...", "……よんひき……")
pause(0.8)
milia(startled, "I was resting my glasses! But how do you ever know if one is missing?", "めがねを休ませてただけよ！でも、いなくなっても、わからないじゃない。")
music "warm"
fen(quiet, "Oh, I never miss one. I miss Dumpling. Or Drizzle. Or Other Drizzle.", "「一ぴき」はいなくならないよ。いなくなるのは、おもちとか、こさめとか。")
fen(gentle, "There's a hole in the flock, just their shape. You can't not see it.", "群れに、その子の形の穴があくんだ。見えないわけないよ。")
choose {
  {"Write down their names instead.", "数の代わりに、名前を書こう。", function()
    narrate("The tax office gets nine pages. The clerk sleeps wonderfully.", "役場には九枚の書類が届いた。係の人は、ぐっすり眠れたという。")
  end},
  {"Which one is this?", "この子は、なんて名前？", function()
    fen(pondering, "That's just a cloud. But she thinks she's one of us, so: Doris.", "それは、ただの雲。でも本人はひつじのつもりだから、ふわこ。")
  end},
}
fen(glad, "I do it with you lot too, every evening. So far, no holes.", "みんなのことも、毎晩そうやって見てるよ。いまのところ、穴はなし。")
theEnd()
