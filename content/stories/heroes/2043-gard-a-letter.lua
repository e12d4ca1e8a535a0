scene {village, evening, music = "calm", cast = {you, gard}}
gard:holds(letter)
gard(worried, "A letter from the forest gate. I've had it for three days. I dare not open it.", "森の門から手紙だ。三日も持っている。こわくて、開けられん。")
you(calm, "Shall I read it to you?", "読んであげようか？")
gard(resolute, "YES! BUT SOFTLY!", "たのむ！！小さな声でな！！")
you:holds(letter)
you(offering, "'Dear Mister Gard, I am the girl with the mushrooms. I am nineteen now.'", "「ガルドさんへ。きのこ採りの子です。もう十九になりました」")
you(offering, "'I keep the gate. I shout every night. So far, they have all come home.'", "「いまは、わたしが門番です。毎晩叫んでいます。みんな、帰ってきます」")
music "warm"
choose {
  {"Are you crying?", "泣いてる？", function()
    gard(startled, "IT'S THE INK! I'M ALLERGIC TO INK!", "インクだ！！インクに弱いのだ！！")
  end},
  {"There's a question, too.", "質問も、書いてあるよ。", function()
    gard(worried, "Is it a hard one?", "むずかしい質問か？")
  end},
}
you(offering, "'My voice is gone by midnight. How did you do it for twenty years?'", "「わたしの声は、夜中でかれます。どうやって、二十年も続けたのですか」")
gard(quiet, "Honey. Ginger. And you think of the one who is still out there.", "はちみつと、しょうが。それから、まだ帰らぬ者の顔を思うことだ。")
gard(gentle, "I will write that down myself. She should hear who it is from.", "返事は、自分で書く。だれの声か、わかるようにな。")
narrate("It is a short letter. All the same, it needs two envelopes.", "短い返事だった。それでも、封筒がふたつ、必要だった。")
theEnd()
