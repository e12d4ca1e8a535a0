scene {woods, evening, music = "calm", cast = {you, gard, later(milia)}}
gard(worried, "...", "…………。")
you(startled, "Gard? Was that you, not saying anything?", "ガルド？いま、なにも言わなかった？")
gard(sheepish, "(A cold. My voice is gone. It is terribly quiet. There are BIRDS out here.)", "（かぜで声が出んのだ。静かすぎる。ここには、鳥がいたのだな）")
you(calm, "It's nice, for once.", "たまには、いいんじゃない？")
gard(worried, "(Milia is out for mushrooms. And there is fog coming.)", "（ミリアが、きのこ採りに出ている。それに、霧が来る）")
music "tense"
narrate("The fog comes. Gard opens his mouth, and a squeak comes out.", "霧が来た。ガルドは口をあけた。出てきたのは、かすれた息だった。")
choose {
  {"I'll shout for you.", "ぼくが、代わりに叫ぶ。", function()
    gard(pointing, "(From the belly! And think of soup!)", "（腹からだ！あたたかいスープを思え！）")
  end},
  {"How do you do it?", "どうやるの？", function()
    gard(explaining, "(Feet apart. Deep breath. And you must MEAN it.)", "（足を開け。息をすえ。そして、本気で呼ぶのだ）")
  end},
}
you(resolute, "WHAT A PEACEFUL EVENING!!", "なんとも、静かな夕べだなーー！！")
quake("whoosh")
milia:enters()
milia(puzzled, "Over there I heard somebody being Gard. Very badly.", "だれかが、ガルドのまねをしてたわ。すごくへたに。")
music "warm"
milia(gentle, "I walked towards it all the same.", "でも、そっちへ歩いてきたの。")
gard(quiet, "(Twenty years I stood at that gate. Nobody ever took a night for me.)", "（二十年、門に立った。代わってくれたのは、おまえがはじめてだ）")
theEnd()
