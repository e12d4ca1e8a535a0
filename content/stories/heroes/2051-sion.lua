scene {woods, night, music = "calm", cast = {sion, later(you)}}
narrate("An hour before dawn, somebody is creeping through the ferns.", "夜明けの一時間前。シダのしげみを、だれかが歩きまわっている。")
sion(pondering, "Thirty-eight. Thirty-nine. Where is forty?", "三十八。三十九。四十本目は、どこ。")
you:enters()
you(waving, "Good morning, Sion. Is this your arrow? It was in my tent.", "おはよう、シオン。この矢、きみの？ぼくのテントに刺さってた。")
sion(startled, "...I was aiming at your tent.", "……テントをねらったの。")
you(calm, "And the thirty-nine in your arms?", "かかえてる三十九本は？")
sion(sad, "They say Sion never misses. It makes them feel safe, so I let them.", "シオンは外さない、とみんなが言う。そう言うとき、安心した顔をする。")
sion(quiet, "So I do all my missing at night. Then there is none left for the day.", "だから、外すぶんは夜のうちに外す。昼に残らないように。")
music "warm"
choose {
  {"That's called practice.", "それ、練習っていうんだよ。", function()
    sion(puzzled, "Other people do it too? On purpose? Where they can be seen?", "ほかの人もやるの？わざわざ、人に見える所で？")
  end},
  {"I saw nothing.", "ぼくは、なにも見てない。", function()
    sion(glad, "Good. You would make a poor hunter, and a fine friend.", "そう。狩人には向かない。友だちには向いてる。")
  end},
}
you(calm, "I feel safer now than I did before. Forty a night is a lot of caring.", "前より安心したよ。毎晩四十本も、みんなのためなんだね。")
sion(gentle, "...It goes quicker with two. The collecting.", "……ふたりだと、早く終わる。矢を拾うの。")
sion(calm, "Tomorrow, same time. And move your tent.", "あしたも同じ時間。それと、テントは動かして。")
theEnd()
