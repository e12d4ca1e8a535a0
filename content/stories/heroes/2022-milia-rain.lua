scene {woods, noon, lanterns = 0, music = "calm", cast = {you, milia, toto}}
milia(cross, "Number 212, rain. I have waited nine days. So I shall make some.", "二百十二番、雨。九日も待ったのよ。もう自分で降らせるわ。")
toto(puzzled, "Have you done that spell before?", "その魔法、使ったことあるの？")
milia(proud, "I have read it two hundred times.", "二百回は読んだわ。")
spell("aura_blue", milia)
blast("explosion_blue")
toto:is(wincing)
narrate("All the rain of an afternoon comes down at once.", "半日ぶんの雨が、いっぺんに落ちてきた。")
toto(sheepish, "I think it usually comes in smaller pieces.", "ふつうは、もっと小分けで降るよ。")
milia:holds(book)
milia(sad, "My book. The ink has run. Chapter six is a blue cloud.", "わたしの本……インクがにじんで、第六章が青い雲になっちゃった。")
milia(worried, "What if there is a monster from chapter six? I shall be no use at all.", "第六章の魔物が出たらどうしよう。わたし、なんの役にも立てない。")
choose {
  {"We didn't bring you for the book.", "本が目当てで誘ったんじゃない。", function()
    milia(gentle, "...You did not? What else is there?", "……ちがうの？ほかに、なにがあるの？")
    toto(laughing, "You just dropped a lake on us! That was all you!", "いま湖を落としたじゃない！あれはミリアの力だよ！")
  end},
  {"Then we will look at it ourselves.", "そのときは、自分の目で見よう。", function()
    milia(puzzled, "Look at it. Without knowing beforehand what it is.", "見るの？なんなのか、先に調べもしないで？")
    toto(glad, "That's how I do everything!", "ぼくは、いつもそうしてるよ！")
  end},
}
music "warm"
you(pointing, "Milia. By your feet.", "ミリア。足もとを見て。")
milia(startled, "A puddle! Number one! Oh, it has the whole sky in it!", "水たまり！一番目の！まあ、空がまるごと入ってる！")
narrate("She jumps in it eleven times, for the sake of accuracy.", "正確を期すため、彼女は十一回とびこんだ。")
theEnd()
