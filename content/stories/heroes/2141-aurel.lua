scene {ruins, night, lanterns = 0, music = "calm", cast = {you, aurel}}
aurel(gazing, "Evening, Agnes. Evening, Bertram. You are looking pale, Bertram.", "こんばんは、アグネス。やあ、バートラム。顔色が悪いぞ。")
you(calm, "Is it true the stars owe you favours?", "星に貸しがあるって、ほんとう？")
aurel(proud, "Most of them. People look at the same dozen, you see. I look at the rest.", "たいていの星にな。みな有名な星しか見ん。残りは、わしが見てやった。")
aurel(explaining, "Sixty years of it. They are touchingly grateful. Agnes, would you?", "六十年もな。いじらしいほど恩に着る。アグネス、ひとつたのむ。")
spell("pillar_yellow", nil, "bang")
you(startled, "With that you could have asked for anything!", "そんな力があるなら、なんだって願えたのに！")
music "warm"
aurel(quiet, "I asked once. For one more winter with my wife. They do not do that sort.", "一度だけ願ったよ。妻と、もうひと冬をと。それは扱っておらんそうじゃ。")
aurel(gentle, "But next night there was a small new one. They had all clubbed together.", "じゃが次の晩、東の空に小さな星が増えた。みなで光を出しあったらしい。")
choose {
  {"Which one is it?", "どの星？", function()
    aurel(gazing, "There. The one that comes out late, and blames me for it.", "あれじゃ。いつも遅れて出てきて、わしのせいにする。")
  end},
  {"What is her name?", "なんて名前？", function()
    aurel(glad, "I just say 'dear'. It would be odd to change now.", "「おまえ」と呼んでおる。いまさら変えるのも、へんじゃろう。")
  end},
}
aurel(calm, "My eyes are going, {you}. Somebody ought to know where they all are.", "目が弱ってきてな、{you}。だれかに場所を覚えてほしいんじゃ。")
you(gazing, "Good evening, Agnes. Good evening, Bertram. ...Good evening, madam.", "こんばんは、アグネス。バートラム。……こんばんは、奥さん。")
aurel(laughing, "She likes you. She says you need a haircut.", "気に入ったそうじゃ。髪を切れと言うておる。")
theEnd()
