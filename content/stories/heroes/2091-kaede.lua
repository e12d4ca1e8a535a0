scene {hill, evening, music = "calm", cast = {you, later(kaede)}}
spell("whirl_green", nil, "whoosh")
kaede:enters()
kaede(waving, "Post! Nothing for you! Just thought you should know quickly!", "郵便でーす！きみ宛てはなし！いち早くお知らせしようと思って！")
kaede(proud, "Nine islands since lunch. I've never been late with a letter.", "お昼から九つの島をまわったよ。配達に遅れたことは、一度もないんだ。")
kaede:holds(letter)
you(calm, "That one looks old. Its corners have gone round.", "その手紙、古そうだね。角が丸くなってる。")
kaede(sheepish, "Ah. That's not late. It hasn't been posted. There's a difference.", "あー。これは遅配じゃないよ。まだ出してないだけ。ぜんぜんちがう。")
music "warm"
kaede(quiet, "It's to my sister. We quarrelled. It says 'sorry'. It's six years old.", "姉さん宛て。けんかしてさ。「ごめん」って書いてある。六年前のやつ。")
kaede(sad, "I bring her post every day. I'm so fast, she's never seen me.", "姉さんの家にも毎日配達してる。速すぎて、一度も見られてないけど。")
choose {
  {"I could deliver it for you.", "代わりに届けようか？", function()
    kaede(cross, "You? You would take HOURS. You would stop for goats.", "きみが？何時間かかるのさ。ぜったい、ヤギがいたら止まるし。")
  end},
  {"Try going slowly, once.", "一度、ゆっくり行ってみたら？", function()
    kaede(puzzled, "Slowly. Is that the one where a foot is always on the ground?", "ゆっくりって、あの、いつも片足が地面についてるやつ？")
  end},
}
you(calm, "Does her letter box squeak?", "お姉さんの郵便受け、きしんだりする？")
kaede(pondering, "No. It's always oiled. And there's always a biscuit on it, for some...", "ううん、いつも油がさしてある。なぜか毎日、上にビスケットが……")
kaede(startled, "...Ginger. My favourite.", "……しょうが味。あたしの好きなやつだ。")
kaede:leaves()
narrate("That evening, the fastest courier of the Cloudsea is seen walking.", "その夕方、雲海いちばんの配達人が、歩いているのが目撃された。")
theEnd()
