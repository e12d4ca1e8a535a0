scene {village, evening, lanterns = 1, music = "calm", cast = {you, later(kaede)}}
kaede:holds(letter)
kaede:enters()
kaede(waving, "Post! From the skyfarers' exam! It's heavy! Failing isn't usually heavy!", "郵便でーす！空師の試験から！重いよ！不合格って、ふつう軽いのに！")
you:holds(letter)
you(sad, "'Due north: not reached. See the complaints enclosed.'", "「真北に着かず。同封の苦情を見よ」")
you(puzzled, "Complaints? Who from?", "苦情？だれから？")
kaede(proud, "One's from that postman you found. He's my uncle. He wrote six pages!", "きみが見つけた郵便屋さん、あたしのおじさんなんだ。六枚も書いてたよ！")
you(quiet, "'He was late for his exam because of me. Because of him, I am home.'", "「彼が遅れたのは、わたしのせいだ。わたしが家にいるのは、彼のおかげだ」")
choose {
  {"There are forty of them.", "四十通もある。", function()
    kaede(startled, "That one's just a hoof print. It's a good one, though.", "これ、ひづめのあとだけだよ。いいひづめだけど。")
  end},
  {"What does the examiner say?", "試験官は、なんて？", function()
    kaede(sheepish, "His is the longest. You found him as well, didn't you?", "あの人のが、いちばん長いよ。きみ、試験官も見つけたでしょ。")
  end},
}
music "warm"
you(offering, "'We cannot pass him. So we have made a new licence. Class: Finder.'", "「合格にはできない。よって、新しい免許を作った。種別は、見つけ師」")
kaede(cheering, "Number one! You're number ONE!", "免許番号、一番！きみが一番だよ！")
you(startled, "There's a second sheet. 'Number nought. Awarded late.'", "もう一枚ある。「番号、ゼロ番。遅ればせながら」")
you(quiet, "...It has Father's name on it.", "……父さんの名前だ。")
kaede(gentle, "I know. That was the heavy one.", "うん。重かったのは、そっち。")
theEnd()
