scene {village, noon, lanterns = 0, music = "calm", cast = {you, toto}}
toto(cheering, "Good news! I've mended the village clock, and there are parts left over!", "いい知らせ！村の時計を直したよ。しかも部品があまった！")
blast("explosion_yellow")
toto(sheepish, "That'll be noon.", "いまのが、正午の合図。")
you(calm, "Why do you take everything apart, Toto?", "トトは、どうしてなんでも分解するの？")
toto(pondering, "Grandpa had a music box. When he died, it stopped. The same week.", "じいちゃんのオルゴールがね、じいちゃんが死んだ週に止まったんだ。")
music "warm"
toto(sad, "I opened it to see where the song had gone. I couldn't get it shut again.", "歌がどこへ行ったのか、開けてみた。そしたら、もどせなくなった。")
toto(quiet, "I keep all the parts in a sock. Everything else is just practice.", "部品はぜんぶ、くつ下にしまってある。ほかのは、みんな練習なんだ。")
choose {
  {"Shall we try it now?", "いま、やってみる？", function()
    toto(worried, "Not yet. Not while I still get parts left over.", "まだだめ。部品があまってるうちは。")
  end},
  {"How did the song go?", "どんな歌だったの？", function()
    narrate("Toto hums it, from beginning to end, without a mistake.", "トトは、はじめからおわりまで、ひとつもまちがえずに口ずさんだ。")
    toto(startled, "Oh. So THAT is where it went.", "あ。歌、こんなところにあったんだ。")
  end},
}
toto(proud, "Last year I had thirty parts left over from that clock. Today only four!", "去年は、あの時計で三十個あまった。今日はたったの四個！")
you(glad, "Next year, then.", "じゃあ、来年だね。")
you:holds(compass)
toto(pondering, "Next year. ...Does that compass open?", "うん、来年。……ねえ、その羅針盤って開くの？")
you:holds()
you(cross, "No.", "だめ。")
theEnd()
