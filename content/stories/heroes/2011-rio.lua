scene {village, evening, music = "calm", cast = {you, later(milia)}}
you:holds(compass)
narrate("Every evening, {you} polishes the old compass.", "毎晩、{you}は、古い羅針盤をみがく。")
milia:enters()
milia(pondering, "I hear you have failed the skyfarer's exam. Three times.", "空師の試験に落ちたんですって？それも、三回も。")
you(sheepish, "You have to fly due north for an hour. I followed the needle.", "北へ一時間飛ぶだけの試験なんだ。でも、針のとおりに飛んじゃって。")
you(calm, "The first time, I found a goat on a rock. The second, a postman.", "一回目は、岩の上でヤギを見つけた。二回目は、郵便屋さん。")
milia(calm, "And the third?", "三回目は？")
you(calm, "The examiner. He had gone looking for me.", "試験官。ぼくをさがしに出て、迷ってた。")
milia(explaining, "You could borrow an ordinary compass, you know. Just for the hour.", "ふつうの羅針盤を借りればいいのに。たった一時間なんだから。")
choose {
  {"It would feel like cheating.", "それは、ずるい気がする。", function()
    milia(puzzled, "Using a compass that works. In a compass exam.", "羅針盤の試験で、ちゃんと動く羅針盤を使うのが？")
  end},
  {"And who finds the goat?", "ヤギは、だれが見つけるの？", function()
    milia(gentle, "...I have no book for that one.", "……その答えは、どの本にもないわね。")
  end},
}
music "warm"
you(quiet, "Father never passed either. But half the island came to see him off.", "父さんも受からなかった。でも、見送りには島の半分が来たんだ。")
milia(glad, "Then sit it a fourth time. I shall come along, and bring a rope for the goat.", "じゃあ、四回目も受けなさい。ヤギ用のロープは、わたしが持つわ。")
theEnd()
