scene {summit, night, lanterns = 0, music = "calm", cast = {you, aurel}}
aurel(gazing, "Is it a clear night? I see only porridge.", "今夜は、晴れておるか？わしには、おかゆにしか見えん。")
you(gazing, "It's clear. Agnes is out. Bertram looks pale.", "晴れてるよ。アグネスがいる。バートラムは、顔色が悪い。")
aurel(glad, "He always does. You have learned them well.", "いつものことじゃ。よう覚えたのう。")
aurel(quiet, "And my wife?", "それで、妻は？")
you(sad, "Not yet. She's late.", "まだ。遅れてる。")
choose {
  {"They owe you a favour.", "星に、貸しがあるんでしょ。", function()
    aurel(sheepish, "I have spent them all. On thunder.", "もう使いきってしもうた。雷にな。")
  end},
  {"I'll tell you when she comes.", "出てきたら、教えるよ。", function()
    aurel(gentle, "Do. And tell her I combed my beard.", "たのむ。ひげをとかしたと、伝えておくれ。")
  end},
}
music()
narrate("Then, one after the other, the stars go dim. All but one.", "そのとき、星がひとつ、またひとつ、暗くなった。残ったのは、ひとつだけ。")
spell("aura_yellow", aurel)
music "warm"
aurel(startled, "...Oh. There you are, dear.", "……おお。そこにおったか、おまえ。")
you(quiet, "They've all made way for her.", "みんなが、場所をあけてくれたんだ。")
aurel(gentle, "All that light, and they put it out for an old man. I shall owe them something.", "年寄りひとりのために、灯りを消すとはな。こんどは、わしの借りじゃ。")
aurel(laughing, "She says it is time for bed!", "早う寝ろと言うておる！")
theEnd()
