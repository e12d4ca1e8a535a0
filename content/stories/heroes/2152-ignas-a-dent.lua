scene {village, evening, music = "calm", cast = {you, ignas}}
ignas(startled, "Somebody has slept in the drake's bed! There is a DENT in the straw!", "竜の寝床に、だれかが寝た跡がある！わらが、へこんでおるのだ！")
you(calm, "How big is the dent?", "どのくらいの？")
ignas(pondering, "...About like a loaf.", "……パンひとつほどである。")
zadezede:popsUp()
ignas(resolute, "Halt! You glow! Are you a drake?", "止まれ！光っておるな！そなた、竜か？")
narrate("It sneezes. A little gold comes out.", "それは、くしゃみをした。金が、すこし出た。")
choose {
  {"It's a Zadezede.", "ザデゼデだよ。", function()
    ignas(sad, "Not a drake, then. ...Does it look tired to you?", "竜ではないのか。……だが、疲れて見えぬか？")
  end},
  {"Yes. A very small one.", "うん。とても小さい竜。", function()
    ignas(sheepish, "You are kind. But I know what they look like. From the spoons.", "かたじけない。だが、竜なら知っておる。匙の絵でな。")
  end},
}
music "warm"
ignas(gentle, "We have sworn to carry the tired. Nobody has said how big they must be.", "われらは、疲れた者を担ぐと誓った。大きさは、誓いに書いておらん。")
zadezede:vanishes()
narrate("He carries it three times round the yard. It weighs nothing. He walks with care.", "騎士は、それを担いで庭を三周した。軽かったが、そっと、そっと歩いた。")
ignas(proud, "After ninety years, there is a GUEST in the straw! Tell everybody!", "九十年目にして、わらに客が来た！皆に知らせよ！")
ignas(bowing, "Softly. It is asleep.", "静かにな。寝ておる。")
theEnd()
