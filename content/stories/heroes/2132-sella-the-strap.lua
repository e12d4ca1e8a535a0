scene {summit, noon, lanterns = 0, music = "calm", cast = {sella, ignas}}
ignas(worried, "My chin strap will not open. Since Monday. It is of no importance.", "兜のひもが、ほどけぬ。月曜からだ。いや、たいしたことではない。")
sella(puzzled, "But how do you sleep, dear?", "寝るときは、どうしてるの？")
ignas(sheepish, "Sitting up. The horns go through the pillow.", "すわって寝る。角が、枕に刺さるのでな。")
sella(resolute, "Hold still. Knock, knock!", "じっとしてて。こん、こん！")
blast("burst_blue")
ignas(wincing, "IT IS STILL TIGHT!", "まだ、ほどけぬ！！")
sella(calm, "Of course. Now we wait. That's the real work.", "ええ、そうよ。ここからは、待つの。")
pause(0.8)
choose {
  {"Is anything the matter?", "なにか、あったの？", function()
    ignas(calm, "Nothing. The view is... very far down.", "なにもない。ただ、景色が……ずいぶん下にある。")
  end},
  {"I'll wait, too.", "いっしょに待つよ。", function()
    ignas(calm, "You are kind. Could we wait further from the edge?", "かたじけない。もうすこし、がけから離れて待たぬか。")
  end},
}
music "warm"
ignas(sad, "...I am afraid of heights.", "……高い所が、こわいのだ。")
ignas(quiet, "The last of the drake knights! I have never told anybody. Not even the saddle.", "最後の竜騎士がである。だれにも言えなんだ。鞍にさえも。")
narrate("The strap comes open by itself.", "ひもが、ひとりでにほどけた。")
sella(glad, "There. It wasn't the strap, dear. It was the jaw.", "ほらね。ひもじゃなくて、あごよ。くいしばってたの。")
ignas(worried, "But if a drake should come?", "だが、もし竜が来たら？")
sella(gentle, "Then you look at his face, and not down. It works with anybody.", "竜の顔を見てればいいの。下じゃなくてね。だれといても、そうよ。")
theEnd()
