local milia = miliaInFinery
scene {village, night, lanterns = 3, music = "warm", cast = {you, later(milia)}, sky = true}
narrate("A year has gone round, and the sky is full again.", "一年がめぐり、空はまた灯りでいっぱいになった。")
lookDown()
milia:holds(book)
milia:enters()
milia(sheepish, "Do not stare. It is what authors wear. I looked it up.", "じろじろ見ないで。作家はこういう服を着るの。調べたんだから。")
milia(offering, "'Things That Are Not In Books.' First edition, of one copy.", "『本にのっていないこと』。初版、限定一部よ。")
you(calm, "But now they're in a book.", "でも、これで本にのっちゃったね。")
milia(puzzled, "Yes, that kept me awake for a week.", "ええ、そのせいで一週間眠れなかったわ。")
milia(explaining, "It goes to the tower, by the window. For whoever is four years old there now.", "塔の窓ぎわに置いてもらうの。いまあそこにいる、四歳のだれかに。")
you:holds(book)
you(offering, "'Grass: it tickles. Do not take my word for it. The door is on floor one.'", "「草。くすぐったい。信じないで、確かめること。出口は一階」")
choose {
  {"Did you finish your list?", "リストは、ぜんぶ見られた？", function()
    milia(laughing, "It has 9,000 entries now. Each thing I see has two more behind it.", "いま九千個よ。ひとつ見るたび、そのうしろに、ふたつあるんだもの。")
  end},
  {"Am I in it?", "ぼくのことも書いた？", function()
    milia(sheepish, "Only in the index. It says 'see all pages'.", "索引にだけね。「全ページを見よ」って。")
  end},
}
milia(quiet, "There was one entry I never showed you. Number 4,112. The last.", "ひとつだけ、見せなかった項目があるの。最後の、四千百十二番。")
milia(gentle, "'A friend.' I put it last, because I thought it would be the hardest.", "「ともだち」。いちばんむずかしいと思って、最後にしたの。")
glitter(milia)
milia(glad, "I ticked it off the first night. Behind a cart.", "最初の夜に、しるしをつけたわ。荷車のかげで。")
glitter()
you:holds()
lantern:floatsAway()
milia(pointing, "Well? Volume two will not see itself. Where is that needle pointing?", "さあ、二巻の取材に行くわよ。針はどっちを指してる？")
theEnd()
