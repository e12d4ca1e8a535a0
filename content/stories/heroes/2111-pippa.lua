scene {hill, night, lanterns = 1, music = "calm", cast = {you, pippa}}
pippa(cheering, "Test number 340! Ears shut, mouth open, will written!", "試し打ち三百四十号！耳をふさいで、口あけて、遺言は書いた？")
blast("explosion_red")
pippa(sheepish, "Have I still got eyebrows? Don't tell me. I like the surprise.", "まゆ毛、まだある？言わないで。あとのお楽しみにするから。")
you(calm, "What are you trying to make?", "どんな花火を作ろうとしてるの？")
pippa(explaining, "One that stays up! With the lanterns gone, somebody has to fill that sky.", "消えない花火！ランタンがないなら、だれかが空をうめなくちゃ。")
music "warm"
pippa(sad, "My best one lasted four seconds. A lantern lasts a year.", "最高記録は四秒。ランタンは一年もつのに。")
pippa(worried, "Maybe all I can make is things that are over.", "あたしには、すぐ終わっちゃうものしか、作れないのかな。")
choose {
  {"I saw one when I was five.", "五歳のとき、花火を見たんだ。", function()
    you(quiet, "From my father's shoulders. Green, with gold tips. It's still up.", "父さんの肩の上で。緑で、先が金色だった。あれは、まだ消えてないよ。")
  end},
  {"Look at the village.", "村のほうを見てごらん。", function()
    you(pointing, "Every window is open. It's long over, and they're still looking up.", "窓がぜんぶ開いてる。もう消えたのに、まだみんな、空を見てるよ。")
  end},
}
pippa(gentle, "...That's longer than four seconds.", "……それって、四秒より長いね。")
pippa(resolute, "Right! Number 341! Twice the powder, and green, and gold!", "よーし！三百四十一号！火薬は二倍、色は緑と金！")
spell("pillar_green", nil, "bang")
pippa(laughing, "There goes the other one! Worth it!", "もう片方のまゆ毛も飛んだ！でも、大満足！")
theEnd()
