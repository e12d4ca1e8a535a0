scene {hill, noon, lanterns = 0, music = "calm", cast = {you, milia}}
milia:holds(book)
milia(startled, "{you}! Do not move! There is something all over the ground!", "{you}、動かないで！地面いちめんに、なにかいるわ！")
you(calm, "That's grass.", "草だよ。")
milia(pondering, "It cannot be. Grass is black and white, and has a caption.", "うそよ。草は白黒で、下に説明がついてるものよ。")
milia(explaining, "I grew up in the Mirror Tower. Forty floors of books, and one window.", "わたし、水鏡の塔で育ったの。四十階ぶんの本と、窓がひとつ。")
you(calm, "What could you see from it?", "窓からは、なにが見えた？")
milia(sheepish, "The other wing of the library.", "図書館の別館。")
milia(proud, "So I made a list of everything I mean to see. It has 4,112 entries.", "だから、見たいものを書き出したの。ぜんぶで四千百十二個。")
choose {
  {"What is number one?", "一番目は、なに？", function()
    milia(gentle, "'A puddle.' I was four. It sounded wonderful.", "「水たまり」。四歳だったの。すてきな響きだと思って。")
  end},
  {"That'll take a while.", "時間がかかりそうだね。", function()
    milia(glad, "Yes. Isn't it marvellous?", "ええ。最高でしょう？")
  end},
}
music "warm"
milia(quiet, "Number 86, grass. Nobody wrote that it smells. Or that it moves all together.", "八十六番、草。においがするなんて、いっせいにゆれるなんて、知らなかった。")
you(glad, "Try it without shoes.", "はだしで歩いてごらん。")
milia:holds()
milia(cheering, "It TICKLES! Forty floors, and not one of them thought to mention it!", "くすぐったい！四十階ぶんもあって、だれも書いてないなんて！")
theEnd()
