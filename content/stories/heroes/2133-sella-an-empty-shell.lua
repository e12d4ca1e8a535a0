scene {summit, evening, music = "calm", cast = {you, sella}}
narrate("For four days, Sella has been sitting in front of the same shell.", "セラは、もう四日、同じ貝の前にすわっている。")
you(calm, "Still shut?", "まだ開かない？")
sella(calm, "She's thinking about it. I've told her about my knees.", "考えてるところなの。わたし、ひざの話をしたわ。")
you(puzzled, "You TALK to it?", "貝に、話しかけるの？")
sella(explaining, "One can't just sit there wanting things, dear.", "ほしいほしいって、すわってるだけじゃ、失礼でしょう。")
choose {
  {"I could tell it a joke.", "冗談なら、話せるよ。", function()
    sella(laughing, "The one with the goat? She's heard it. Twice. She liked it.", "ヤギの話？もう二回もしたの。気に入ってたわ。")
  end},
  {"I could tell it a secret.", "秘密を、話そうか。", function()
    you(quiet, "I don't always know where we're going, either.", "ほんとは、ぼくも、行き先がわからない日がある。")
  end},
}
narrate("On the fifth day, the shell opens. There is nothing in it.", "五日目、貝が開いた。中は、からっぽだった。")
you(sad, "All that waiting. And not even a small one.", "あんなに待ったのに。小さな真珠も、ないなんて。")
music "warm"
sella(gentle, "A pearl is a hurt. This one hasn't any.", "真珠は、痛みなのよ。この子には、痛みがなかったの。")
sella(glad, "She only wanted company. They're my favourites.", "だれかと、いたかっただけ。いちばん好きな貝だわ。")
sella(sheepish, "Now help me up. My knees really are dreadful.", "さ、起こしてちょうだい。ひざは、ほんとうに悪いの。")
theEnd()
