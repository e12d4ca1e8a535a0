scene {village, noon, lanterns = 0, music = "calm", cast = {you, later(kaede)}}
narrate("The post is late. Half the village has come out to look at the sky.", "郵便が遅れている。村の半分が、外に出て空を見ている。")
kaede:enters()
kaede(sheepish, "Post. Er. Sorry I'm late.", "郵便です。……えっと、遅れました。")
you(startled, "You? LATE?", "カエデが、遅刻？")
kaede(cheering, "I had tea! With my sister! Tea's HOT, did you know? You have to WAIT!", "お茶したの！姉さんと！お茶って熱いんだね！待たないと、飲めないの！")
choose {
  {"What did she say to the letter?", "手紙、なんて言ってた？", function()
    kaede(quiet, "She had one for me. The same word. The same age.", "姉さんも、書いてた。同じひとこと。六年前のやつ。")
  end},
  {"What was the quarrel about?", "けんかの理由は、なんだったの？", function()
    kaede(puzzled, "We couldn't remember. We looked everywhere.", "それが、ふたりとも思い出せないの。さんざん、さがしたんだけど。")
  end},
}
music "warm"
kaede(quiet, "She knew it was me. 'The draught at ten past nine', she called me.", "姉さん、気づいてたよ。「九時十分のすきま風」って呼んでたって。")
kaede(worried, "But now I'm late. I've never been late! Are they all angry?", "でも、遅刻なんて、はじめて！みんな、怒ってる？")
narrate("An old lady leans forward. 'So that is what you look like,' she says.", "おばあさんが、身をのりだした。「あんた、そんな顔だったのかい」")
kaede(startled, "They've never SEEN me!", "そっか！だれも、あたしを見たことなかったんだ！")
kaede(waving, "Hello! I'm Kaede! I bring the post!", "はじめまして！カエデです！郵便やってます！")
theEnd()
