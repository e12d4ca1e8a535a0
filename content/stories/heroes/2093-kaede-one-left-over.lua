scene {hill, evening, music = "calm", cast = {you, kaede}}
kaede:holds(letter)
kaede(puzzled, "I've got one left over. There's a mistake in the address.", "手紙が一通、あまっちゃった。宛名がまちがってるの。")
you(calm, "What does it say?", "なんて書いてある？")
kaede(pondering, "'Kaede.' But that's me. I'm the post. The post doesn't GET post.", "「カエデさま」。でも、あたしは郵便だよ。郵便に、郵便は来ないよ。")
choose {
  {"Open it. Slowly.", "開けてみて。ゆっくり。", function()
    kaede(wincing, "Slowly. All right. Corner first. This is TORTURE!", "ゆっくり、だね。角から、そーっと……うう、じれったい！")
    kaede(startled, "The whole village has signed it!", "村のみんなの名前が書いてある！")
  end},
  {"Who is it from?", "だれから？", function()
    kaede(startled, "From everybody! They've all signed! There's hardly room for the letter!", "みんなから！名前だらけ！手紙を書く場所が、ほとんどないよ！")
  end},
}
music "warm"
kaede(offering, "'Nothing for you! Just thought you should know quickly!'", "「きみ宛てはなし！いち早くお知らせしようと思って！」")
kaede(quiet, "...That's what I always say.", "……これ、あたしがいつも言うやつだ。")
kaede(gentle, "So that's how it feels. At this end.", "もらうほうって、こんな気持ちなんだね。")
kaede(resolute, "I'll read it again. And I'll do it SITTING DOWN.", "もう一回、読む。こんどは、すわって読む！")
narrate("The fastest courier of the Cloudsea takes an hour over one line.", "雲海いちばんの配達人は、その一行に、一時間かけた。")
theEnd()
