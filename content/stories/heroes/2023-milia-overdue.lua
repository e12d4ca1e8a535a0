scene {village, noon, lanterns = 0, music = "calm", cast = {you, milia, later(kaede)}}
kaede:holds(letter)
kaede:enters()
kaede(offering, "Letter for Milia, from the Mirror Tower! It sighed all the way here.", "ミリアさんに、水鏡の塔からお手紙！道中ずっと、ため息ついてたよ。")
milia:holds(letter)
kaede:leaves()
music "tense"
milia(worried, "It is from the Head Librarian. She raised me. In a whisper.", "館長からだわ。わたしを育ててくれた人よ。ずっと小声で。")
milia(offering, "'Notice. Overdue: one mage, small, with hat. Please return at once.'", "「督促状。魔法使い一名、小型、帽子つき。至急返却のこと」")
milia(sad, "I left at night, {you}. I did not say goodbye. It would have been loud.", "夜中に出てきたの。さよならも言わず。だって、音がするでしょう。")
choose {
  {"Do you want to go back?", "帰りたい？", function()
    milia(quiet, "Some day. But I am only at number 900.", "いつかはね。でも、まだ九百番までしか見てないもの。")
  end},
  {"I'm not returning you.", "返却なんて、しないよ。", function()
    milia(sheepish, "The fines are dreadful, you know. ...Thank you.", "延滞料、高いのよ。……ありがとう。")
  end},
}
you(calm, "There's something on the back.", "裏にも、なにか書いてあるよ。")
music "warm"
milia(quiet, "'The loan may be renewed, if the item is being enjoyed.'", "「ただし、当人が楽しんでいる場合は、貸出を延長できる」")
milia(gentle, "'The item should wear a scarf. The tower is very quiet. Too quiet.'", "「当人はマフラーをすること。塔はとても静かです。静かすぎます」")
narrate("Milia is silent for a whole page.", "ミリアは、一ページぶん、だまっていた。")
milia(resolute, "I shall write back. And I shall put some grass in the envelope.", "返事を書くわ。封筒に、草も入れてあげるの。")
theEnd()
