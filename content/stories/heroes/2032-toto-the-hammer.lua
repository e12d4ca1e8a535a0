scene {village, evening, music = "calm", cast = {toto, berta}}
berta(cross, "My hammer. On Monday it was in one piece.", "あたしの金づち。月曜までは、ひとつだったんだがね。")
toto(sheepish, "It's two now! A head and a handle! Did you know?", "いまは、ふたつだよ！頭と柄に分かれるんだ。知ってた？")
berta(calm, "I did know.", "知ってたよ。")
toto(worried, "I can put it back! Nearly! It only flies off when you hit something.", "もどせるよ！たたかなければ、頭も飛んでいかないし！")
berta(explaining, "Don't push. Turn it over, and knock on the other end.", "押すんじゃない。ひっくり返して、反対側をたたくんだ。")
spell("burst_red", toto, "thud")
toto(startled, "It went on by itself! I hit the WRONG end, and it worked!", "ひとりでに入った！反対をたたいたのに！")
music "warm"
berta(quiet, "That hammer has had eleven handles. And two heads.", "その金づちはね、柄を十一回、頭を二回替えてる。")
toto(pondering, "Then is it still the same hammer?", "じゃあ、まだ同じ金づちなの？")
choose {
  {"It knows her hand.", "ベルタの手を、覚えてるよ。", function()
    berta(glad, "Hark at that one. Yes. It does.", "いいことを言うね。そのとおりさ。")
  end},
  {"No. It's a lot of hammers.", "ううん、たくさんの金づちだ。", function()
    berta(glad, "Then I'm rich.", "なら、あたしは金持ちだね。")
  end},
}
berta(quiet, "My master gave it to me. What gets mended, stays. What's put away, rusts.", "師匠にもらったんだ。直して使えば、残る。しまいこめば、さびる。")
toto(quiet, "...Even in a sock?", "……くつ下に入れといても？")
berta(gentle, "In a sock most of all.", "くつ下なら、なおさらだよ。")
theEnd()
