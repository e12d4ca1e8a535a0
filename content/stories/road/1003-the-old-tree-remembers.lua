scene {woods, night, lanterns = 1, music = "calm", cast = {gard, milia}, giant = elder}
elder(calm, "Ooh, my bark. Is that how one wakes an old tree nowadays?", "あいたた。近ごろは、年寄りをこうやって起こすのかね。")
gard(proud, "I KNOCKED FIRST!", "先にノックはしたぞ！！")
milia(sheepish, "With an axe, Gard. Please, sir: do you know Vento?", "斧でね、ガルド。おじいさん、ヴェントをごぞんじ？")
elder(glad, "Little Vento? He hatched in my branches. No bigger than a pear.", "ヴェント坊かね。わしの枝でかえった。梨ほどの大きさじゃったよ。")
music "warm"
elder(quiet, "His mother had lightning in her wings. All night it glowed over the nest.", "母竜は翼に稲妻を宿しておってな。夜どおし、巣を照らしておった。")
elder(sad, "One autumn she flew off with a storm, as drakes must. The nest went dark.", "ある秋、竜のさだめで嵐と旅立った。それきり巣は暗くなった。")
gard(sad, "...And the little one?", "……ちびは、どうした。")
elder(calm, "He collected fireflies. Every evening. He let them go at dawn, and said thank you.", "毎晩、蛍を集めておった。夜明けには礼を言って、放してやった。")
milia(worried, "That does not sound like a Beast Best Avoided.", "『会わないほうがいい獣』には、聞こえないわね。")
elder(calm, "He grew, and fireflies do not. What do you make of that, young skyfarer?", "あの子は育った。蛍は育たん。さて、そこの空師はどう思うかね。")
choose {
  {"He needed bigger lights.", "もっと大きな灯りが必要だった。", function()
    elder(glad, "Hm. You listen well, for somebody without rings.", "ほう。年輪もないのに、よう話を聞いておる。")
  end},
  {"He still has to give them back.", "それでも、返してもらわないと。", function()
    elder(calm, "So he must. But there is more than one way to ask.", "そのとおり。じゃが、たのみ方は、ひとつではないぞ。")
  end},
}
lanternsGoOut(0)
quake()
elder(quiet, "There go the last ones over my woods. I feel it in my roots.", "森の上の、最後の灯りが消えた。根っこでわかる。")
elder(calm, "Go to the Ruins of Wind. The wind tells them where he sleeps.", "風の遺跡へお行き。あの子のねぐらは、風が知っておる。")
gard(resolute, "RIGHT! And I'm not crying! It's the pollen!", "よし！！泣いてなどいないぞ！これは花粉だ！")
elder(calm, "It is November.", "いまは十一月じゃよ。")
theEnd()
