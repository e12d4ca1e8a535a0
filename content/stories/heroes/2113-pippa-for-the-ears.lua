scene {village, night, lanterns = 1, music = "calm", cast = {you, pippa}}
pippa(sad, "Somebody has complained. About the QUIET fireworks.", "苦情が来ちゃった。静かな花火のほうに。")
you(puzzled, "Who complains about quiet?", "静かなのに、苦情？")
pippa(quiet, "Old Hasp, by the landing. He's blind. He says I've stopped in mid-sentence.", "船着き場のハスプじいさん。目が見えないの。「話の途中でやめるな」って。")
pippa(startled, "He's been LISTENING! I always thought he was shaking his fist at me!", "ずっと、聞いてたんだよ！怒って、こぶしをふってるんだと思ってた！")
choose {
  {"Then tell him a story.", "じゃあ、話のつづきを。", function()
    pippa(pondering, "With a beginning, a middle, and a BANG. I can do that!", "はじめがあって、なかがあって、ドカン。……できる！")
  end},
  {"What does green sound like?", "緑は、どんな音？", function()
    pippa(pondering, "Low. And gold goes 'tsss'. He's right! You can HEAR them!", "低い音。金は「シュー」。……ほんとだ！色が、聞こえる！")
  end},
}
pippa(resolute, "Test number 500! For the ears! Small, small, BIG, and a long tail!", "試し打ち五百号！耳で見る花火！小、小、大、しっぽは長め！")
spell("burst_yellow", nil, "pop")
spell("pillar_green", nil, "bang")
blast("explosion_red")
music "warm"
narrate("Down at the landing, an old man lifts his face, and shakes his fist. In time.", "船着き場で、じいさんが顔を上げ、こぶしをふる。拍子に、ぴったり合わせて。")
pippa(laughing, "He's CONDUCTING! ...Have I still got eyebrows?", "指揮してる！……ねえ、まゆ毛、まだある？")
you(calm, "One.", "片方だけ。")
pippa(proud, "Then he can have an encore!", "じゃあ、アンコールに応えられるね！")
theEnd()
