scene {hill, noon, lanterns = 0, music = "calm", cast = {you, milia}}
narrate("Exam day. {you} has brought two compasses, and Milia a rope.", "試験の日。{you}は羅針盤を二つ、ミリアはロープを一本。")
milia(explaining, "The ordinary one is for the exam. Your father's stays in your pocket. Agreed?", "試験には、ふつうのほう。お父さんのは、ポケットの中。いいわね？")
you(resolute, "Agreed.", "わかった。")
narrate("Twenty minutes later, the pocket begins to tug.", "二十分後、ポケットが、ぐいぐい引っぱりはじめた。")
you:holds(compass)
you(worried, "It's pulling east. It wants to go somewhere.", "東に引っぱってる。どこかに、行きたがってるんだ。")
milia(puzzled, "It is a compass. It cannot want. And you have forty minutes of north left.", "羅針盤は、行きたがったりしないわ。北へは、あと四十分よ。")
choose {
  {"I'll only take a look.", "ちょっと、見てくるだけ。", function()
    milia(sheepish, "That is what you said about the goat.", "ヤギのときも、そう言ったんでしょう。")
  end},
  {"North won't run away.", "北は、逃げないよ。", function()
    milia(glad, "That is not how exams work. ...The rope is here.", "試験って、そういうものじゃないのよ。……ロープは、ここよ。")
  end},
}
music "warm"
narrate("It is the goat. It stands on the same rock. It has been waiting.", "ヤギだった。前と同じ岩の上で、待っていた。")
you(laughing, "You KNOW the way down by now!", "もう、下り方は知ってるだろ！")
milia(pondering, "It is not lost at all. I think it was lonely.", "迷ってなんかいないわ。きっと、さびしかったのよ。")
milia(gentle, "Then somebody ought to visit it on days without an exam, too.", "じゃあ、試験のない日にも、来てあげないとね。")
you(glad, "Tie the rope. We're all going home. Late.", "ロープをむすんで。みんなで帰ろう。遅刻だけど。")
theEnd()
