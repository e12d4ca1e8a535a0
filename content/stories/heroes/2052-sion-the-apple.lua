scene {woods, noon, lanterns = 0, music = "calm", cast = {sion, toto}}
toto(cheering, "There she is! Sion, who never misses! Look, I've got an apple on my head!", "いた！ぜったい外さないシオン！ほら、頭にリンゴをのせたよ！")
sion(cross, "Take it off.", "おろして。")
toto(puzzled, "Why? You NEVER miss.", "なんで？外さないんでしょ？")
sion(sad, "Thirty-one.", "三十一本。")
toto(puzzled, "Thirty-one what?", "なにが？")
sion(quiet, "Last night. I shot forty, and missed with thirty-one.", "ゆうべ外した数。四十本、射って。")
choose {
  {"She told you. Say something.", "トト、なにか言ってあげて。", function()
    toto(pondering, "I'm thinking! It's a big number!", "いま考えてる！けっこうな数だもん！")
  end},
  {"Then nine have hit!", "九本も当たったんだ！", function()
    sion(puzzled, "Nobody counts those.", "そっちを数える人は、いない。")
  end},
}
music "warm"
toto(startled, "My clock had THIRTY parts left over! We're nearly the same!", "ぼくの時計も、部品が三十個あまったよ！ほとんど、おそろいだ！")
sion(worried, "You are not afraid of me? Now that you know?", "……こわくないの？知ってしまって。")
toto(calm, "Why? You made me take the apple off.", "なんで？リンゴ、おろさせてくれたのに。")
sion(gentle, "...Eat it. It is a good apple.", "……食べて。いいリンゴだから。")
narrate("That night, there are three of them collecting arrows.", "その夜、矢を拾う人は、三人になった。")
theEnd()
