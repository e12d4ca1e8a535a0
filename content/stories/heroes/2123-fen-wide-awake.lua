scene {woods, night, lanterns = 0, music = "calm", cast = {you, fen}}
fen(calm, "Forty-five. Forty-six. Forty-seven.", "四十五。四十六。四十七。")
you(cheering, "Fen! You've counted them all! To the END!", "フェン！ぜんぶ数えた！最後まで！")
fen(sad, "Yes. That's how I know something's wrong.", "うん。だから、なにかおかしいって、わかったんだ。")
fen(worried, "I can't sleep. What if I blink, and there's a hole?", "眠れないの。まばたきしたら、だれか、いなくなってそうで。")
choose {
  {"I'll keep watch. You blink.", "見てるから、まばたきして。", function()
    fen(quiet, "...That was one. Are they all there?", "……したよ。みんな、いる？")
  end},
  {"What if nobody goes?", "だれも、いなくならないよ。", function()
    fen(quiet, "That's what the sheep say. But they would.", "ひつじたちも、そう言うんだ。のんきだから。")
  end},
}
music "warm"
you(calm, "Here. One Dumpling. One Drizzle. One Other Drizzle.", "ほら。おもちが、ひとり。こさめが、ひとり。もうひとりの、こさめ。")
you(gentle, "One Doris. One Fen.", "ふわこが、ひとり。フェンが、ひとり。")
fen(sleepy, "...You've counted me...", "……ぼくも、数えてくれた……")
fen(sleepy, "...", "……すう。")
narrate("{you} gets as far as nineteen. In the morning, there are no holes.", "{you}は、十九まで数えた。朝になっても、穴はなかった。")
theEnd()
