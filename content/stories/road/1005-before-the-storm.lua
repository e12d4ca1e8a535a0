scene {summit, night, lanterns = 0, music = "tense", cast = {you, milia, later(gard)}, sky = true}
narrate("Not one lantern is left. Far below, the islands creak.", "ランタンは、もうひとつもない。はるか下で、島々がきしんでいる。")
lookDown()
milia(worried, "{you}? Are you awake? Good. Then I need not pretend either.", "{you}、起きてる？よかった。寝たふりしなくてすむわ。")
milia(explaining, "I looked up how this goes. There are eleven books about fighting a drake.", "こういうとき、どうなるか調べたの。竜と戦う本は十一冊あったわ。")
milia(sad, "Nine were finished by somebody else.", "九冊は、途中から別の人が書いてたの。")
local answer = choose {
  {"I'm scared too.", "ぼくだって、こわいよ。", function()
    milia(startled, "You? But you always stand so straight!", "あなたが？いつも、あんなにしゃんと立ってるのに！")
    you(sheepish, "My knees lock.", "ひざが固まってるだけだよ。")
  end},
  {"You will finish yours.", "きみの本は、きみが書き終える。", function()
    milia(gentle, "...I have not even begun it.", "……まだ、書きはじめてもいないのよ。")
    you(glad, "Then you will have to come back, won't you?", "じゃあ、なおさら帰ってこないとね。")
  end},
}
music "warm"
gard:holds(lantern)
gard:enters()
gard(offering, "THE VILLAGE SENT THIS UP! Sorry. The village sent this up.", "村からの届けものだ！！……すまん。村からの届けものだ。")
gard(calm, "Every house gave its last spoonful of oil. It made just one.", "どの家も、最後のひとさじの油を出した。それで、やっとひとつだ。")
milia:holds(lantern)
milia(gentle, "It is so small. And I can see all your faces.", "こんなに小さいのに。みんなの顔が、ちゃんと見える。")
ifChosen(answer, 1, function()
  milia(pondering, "Odd. It is just as dark out there, but it is less bad when two are scared.", "ふしぎね。外の暗さは同じなのに、ふたりでこわがると、少しましだわ。")
end)
ifChosen(answer, 2, function()
  milia(pondering, "That would make a good first sentence. Remind me tomorrow.", "いまの、書き出しによさそうね。あした、思い出させて。")
end)
you(quiet, "He has ten thousand of these up there, and nobody's face to see.", "あいつは一万個も持ってるのに、照らす顔が、ひとつもないんだ。")
quake()
milia(resolute, "He is awake. Let us go and be the twelfth book.", "起きたみたいね。行きましょう。十二冊目は、わたしたちよ。")
theEnd()
