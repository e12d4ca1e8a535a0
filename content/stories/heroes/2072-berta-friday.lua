scene {village, evening, music = "calm", cast = {you, berta}}
berta(cross, "Thursday, I said. It's Friday.", "木曜と言ったろう。今日は金曜だよ。")
you(sheepish, "There was a goat.", "ヤギがいて。")
berta(pondering, "Hm. Sword's in order. You've slept. You've eaten. So what's wrong with you?", "ふん。剣はよし。眠れてる。めしも食ってる。じゃあ、どこが悪いんだい。")
you(calm, "Nothing. I've come to look at YOU.", "どこも。今日は、ベルタを見にきたんだ。")
berta(startled, "At ME?", "あたしを？")
you(pondering, "Your bowl is dry. And you're holding the hammer in your left hand.", "お椀がかわいてる。それに、金づちが左手だ。")
berta(sheepish, "...Who taught you that?", "……だれに習ったんだい、それ。")
choose {
  {"Show me the right one.", "右手を見せて。", function()
    berta(wincing, "It's a blister. It's noth... OW.", "ただのまめだよ。なんでもな……いたた。")
  end},
  {"When did you last eat?", "最後に食べたの、いつ？", function()
    berta(pondering, "What day did you say it was?", "今日は、何曜だって？")
  end},
}
music "warm"
berta(quiet, "Thirty years at this anvil. Nobody ever looked at this end of the hammer.", "三十年、鉄を打ってきた。金づちのこっち側は、だれも見なかったよ。")
narrate("{you} makes the stew. It is dreadful. Berta eats two bowls.", "{you}がシチューを作った。ひどい味だった。ベルタは、二杯たいらげた。")
berta(glad, "The edge needs work. But it's good steel. Same time on Thursday?", "刃はまだまだ。けど、鋼はいい。……木曜、また来るかい。")
theEnd()
