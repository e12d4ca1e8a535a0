scene {village, night, lanterns = 1, music = "calm", cast = {you, berta}}
berta:holds(sword)
berta(quiet, "This is the one. Not a scratch on it. Eighteen years on that wall.", "こいつが、その剣さ。傷ひとつない。十八年、壁にかけたままだ。")
you(quiet, "The one that came home alone.", "ひとりで帰ってきた剣。")
berta(sad, "He was called Emil. He never finished his soup. Somebody always needed help.", "エミルって子でね。スープをいつも残した。だれかを助けに、飛び出すんで。")
berta(quiet, "The best I ever made. If only it had been worse! He'd have come by more often.", "いちばんの出来さ。もっと悪けりゃよかった。直しに、もっと来たろうに。")
choose {
  {"You could keep it.", "とっておけば？", function()
    berta(calm, "I have. It doesn't get any lighter.", "とっておいたさ。ちっとも軽くならないね。")
  end},
  {"What would Emil want?", "エミルなら、どうしたいかな。", function()
    berta(pondering, "Him? To be of use. Before the soup got cold.", "あの子かい？役に立ちたがるね。スープが冷めないうちに。")
  end},
}
berta(resolute, "Right. Hold the lamp.", "よし。灯りを持ってな。")
berta:holds()
spell("burst_red", berta, "thud")
music "warm"
narrate("It takes all night. In the morning, it has a round end, and a hook.", "ひと晩かかった。朝には、先が丸くなり、反対側に、かぎがついていた。")
you(startled, "It's a ladle.", "おたまだ。")
berta(proud, "The best ladle in the Cloudsea. Sit down, all of you.", "雲海いちばんの、おたまさ。さあ、みんなおすわり。")
berta(gentle, "And NOBODY gets up before he has finished.", "食べ終わるまで、だれも立たせないよ。")
theEnd()
