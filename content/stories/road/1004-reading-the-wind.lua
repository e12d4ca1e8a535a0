scene {ruins, evening, lanterns = 1, music = "calm", cast = {you, milia, later(aurel)}}
milia:holds(book)
milia(explaining, "'To read the wind, face it and empty your mind.' I have been at it for an hour.", "「風をよむには、心をからにせよ」。もう一時間もやってるのに。")
milia(sad, "It will not empty. There are too many books in it.", "からにならないの。本がつまりすぎてて。")
aurel:enters()
aurel(laughing, "I wrote that sentence, young lady. I was young, and paid by the word.", "その一文は、わしが書いた。若いころは、字数で稼いでおってな。")
milia(startled, "You are Aurel? THE Aurel? I thought you were a footnote!", "アウレル？あのアウレル？脚注の中の人だと思ってた！")
aurel(explaining, "Shut the book, and tell me what the wind smells of.", "本を閉じてごらん。風は、なんのにおいがする？")
milia:holds()
spell("whirl_green", milia, "whoosh")
milia(quiet, "Snow. Lamp oil. And... salt?", "雪。ランタンの油。それから……塩？")
aurel(pondering, "There is no salt on Stormcrest, unless somebody has been crying.", "嵐の頂に塩はない。だれかが泣いておらんかぎりはな。")
you:holds(compass)
you(offering, "My needle points there too. It has never once pointed north.", "この針も、そこを指してる。北は一度も指したことがないのに。")
music "warm"
aurel(glad, "Of course not. I knew your father. He had no use for north.", "そうじゃろう。きみの父上を知っておる。北になど、用のない男じゃった。")
choose {
  {"What does it point to?", "じゃあ、なにを指してるの？", function()
    aurel(quiet, "He asked the maker for a needle that finds people.", "あいつは職人に、ひとを見つける針をたのんだのじゃ。")
  end},
  {"What was he like?", "父さんは、どんな人だった？", function()
    aurel(laughing, "Always late. He kept stopping for people.", "いつも遅刻しておった。だれかのために、寄り道ばかりしてな。")
  end},
}
aurel(explaining, "That compass points to whoever is most lost.", "その羅針盤はな、いちばん迷子のものを指す。")
you(quiet, "All this time, I thought it was leading us to a thief.", "ずっと、どろぼうのところへ、案内されてるんだと思ってた。")
aurel(gazing, "It may be both. It usually is.", "両方かもしれんよ。たいていは、そういうものじゃ。")
theEnd()
