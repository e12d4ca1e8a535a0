scene {village, night, lanterns = 1, music = "calm", cast = {milia, orlo}}
orlo(worried, "Number ninety was dark tonight, miss. The boy was asleep before I came.", "九十番が、今夜はもう暗うございました。坊やが、先に眠っておりまして。")
milia(glad, "But that is good news!", "あら、いいことじゃない！")
orlo(calm, "It is excellent news. I stood there for some time, being pleased.", "たいへん、けっこうなことです。しばらく立ち止まって、よろこびました。")
milia(pondering, "You do not look pleased.", "よろこんでる顔には、見えないわ。")
orlo(sad, "No. I was surprised how much it feels like the other thing.", "ええ。さびしいのと、よく似ているもので。おどろきました。")
choose {
  {"He's growing up.", "大きくなったんだね。", function()
    orlo(gentle, "An inch since spring. I keep it marked on the post.", "春から、三センチ。灯柱に、しるしをつけております。")
  end},
  {"What's that noise?", "なんの音？", function()
    milia(puzzled, "Somebody is stamping. Very small stamps.", "だれか、足をふみ鳴らしてるわ。とっても小さく。")
  end},
}
narrate("Behind them comes a small boy in his nightshirt. He is carrying a broom.", "うしろから、寝まき姿の坊やが来る。手に、ほうきを持って。")
orlo(startled, "Number ninety! You should be asleep!", "九十番さま！おやすみのはずでは！")
music "warm"
narrate("'I only pretended,' says the boy. 'Who walks past YOU?'", "「ねたふりだよ」と坊や。「おじさんの前は、だれが通るの？」")
milia(glad, "Two hundred and seven posts, it would seem.", "灯柱は、二百七本だったみたいね。")
orlo(gentle, "...A little higher, sir. Like so. And now we stamp.", "……もうすこし高く。はい、けっこうです。では、足音を。")
theEnd()
