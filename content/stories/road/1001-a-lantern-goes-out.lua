scene {hill, evening, lanterns = 2, music = "calm", cast = {you, milia, later(toto)}}
milia(cheering, "My first battle! It was just like the books, only stickier.", "はじめての戦い！本のとおりだったわ。思ったよりべたべたしたけど。")
you(gazing, "Milia. Something is coming down.", "ミリア。なにか落ちてくる。")
darkLantern:falls()
milia(startled, "A sky lantern! But they never fall. It says so on page one!", "空のランタン！落ちるはずないのに。一ページ目にそう書いてあるのに！")
toto:enters()
toto(waving, "Is it broken? Can I have it? I have already got my screwdriver out.", "こわれてるの？もらっていい？もうドライバー出しちゃったけど。")
toto:holds(darkLantern)
toto(pondering, "Funny. Plenty of oil, and the wick is fine. Only the light is missing.", "へんだなあ。油も芯もぶじだよ。灯りだけが、なくなってる。")
toto(offering, "And look here, on the rim. Are those tooth marks?", "それに見て、このふち。これ、歯がたじゃない？")
milia(worried, "Somebody is EATING the lights?", "だれかが灯りを、食べてるってこと？")
choose {
  {"Then we will stop him.", "なら、止めに行こう。", function()
    milia(glad, "You said that without looking it up. I admire that.", "調べもしないで言いきったわね。ちょっと尊敬するわ。")
  end},
  {"I wonder how they taste.", "どんな味がするんだろう。", function()
    milia(cross, "{you}!", "{you}！")
    toto(calm, "Of paper, mostly. I checked.", "だいたい紙の味。さっき確かめた。")
  end},
}
zadezede:popsUp()
milia(startled, "A Zadezede! They come up where a lantern fell, full of spilled light.", "ザデゼデだわ！ランタンが落ちた所に、こぼれた光を食べて出てくるの。")
you(calm, "So whoever it was, he spilled some. He was in a hurry.", "こぼしたってことは、そいつ、ずいぶんあわててたんだ。")
zadezede:vanishes()
you:holds(compass)
you(offering, "The needle points past the watermill, up to the lookout.", "針は水車小屋のむこう、見はらし台を指してる。")
milia(resolute, "Then that is our way. Toto, put the lantern back together.", "じゃあ、行き先は決まりね。トト、ランタンはもとに戻して。")
toto(sheepish, "About half of it?", "半分くらいでいい？")
theEnd()
