scene {village, noon, lanterns = 0, music = "calm", cast = {toto, ignas}}
toto(waving, "Hello! I want to be a drake knight!", "こんにちは！ぼくも、竜騎士になりたい！")
ignas(proud, "Impossible! I am the LAST of them! It is written on the door!", "ならぬ！われこそは、最後の竜騎士！扉にも、そう書いてある！")
toto(pondering, "But if I join, you aren't.", "でも、ぼくが入ったら、最後じゃないよ。")
ignas(startled, "...", "……！")
music "warm"
ignas(quiet, "Ninety years. And nobody has ever thought of that.", "九十年。だれも、それに気づかなんだ。")
choose {
  {"What does he have to do?", "なにをすればいいの？", function()
    ignas(explaining, "Carry somebody who is tired. There is no more to it.", "疲れた者を担ぐ。それだけである。")
  end},
  {"Is he tall enough?", "背は、足りるかな？", function()
    ignas(pondering, "The armour is not. The oath does not say.", "鎧は足りぬ。誓いには、背のことは書いておらん。")
  end},
}
toto(cheering, "I've carried Fen home! On Tuesday! Well, one end of him!", "フェンを運んだことあるよ！火曜に！えっと、片側だけだけど！")
ignas(resolute, "Then kneel! ...The other knee.", "ならば、ひざまずけ！……反対の、ひざである。")
spell("aura_red", toto)
ignas(proud, "Rise, Toto, second to last of the drake knights!", "立て、トト！最後から二番目の、竜騎士よ！")
toto(quiet, "Do I get a spoon?", "匙、もらえる？")
ignas(gentle, "You get two. In case somebody asks you.", "二本やろう。次に、だれかが来たときのためにな。")
theEnd()
