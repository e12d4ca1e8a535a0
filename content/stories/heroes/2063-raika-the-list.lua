scene {village, evening, music = "calm", cast = {you, raika}}
raika(worried, "Tomorrow's the thunder fair. I won't look at the list. YOU look at it!", "あした、雷まつりなんだ。名簿は見ない。きみが見て！")
you:holds(letter)
you(offering, "'Ring one. Raika, champion. To be challenged by...'", "「一番土俵。王者、ライカ。挑戦者は……」")
raika(sad, "Nobody. I know. I've wrapped my hands for nothing before.", "だれもいない、でしょ。いいよ、慣れてるから。")
you(calm, "Pippa. Toto. Gard, in capitals. Milia, 'for research'.", "ピッパ。トト。ガルドは、大きな字で。ミリアは「研究のため」。")
you(calm, "And Fen. 'If awake.'", "それと、フェン。「起きてたら」。")
raika(startled, "But they'll LOSE! All of them!", "えっ、みんな負けちゃうよ！")
choose {
  {"They only asked about dumplings.", "団子のことしか、聞かれなかったよ。", function()
    raika(startled, "They KNOW about the dumplings?", "知ってるの？団子のこと、みんな知ってるの？")
  end},
  {"I'm on it, too.", "ぼくの名前も、あるよ。", function()
    raika(laughing, "You're last! By then I'll hardly be able to stand! You've got a chance!", "最後だ！あたし、もうへとへとだよ！きみ、勝てるかも！")
  end},
}
music "warm"
raika(quiet, "...I'll need more flour.", "……粉、買いたさなくちゃ。")
narrate("Raika wins her eighth cup. Later, nobody can say where she has left it.", "八つ目の優勝杯は、ライカのもの。どこに置いたかは、だれも知らない。")
raika(cheering, "Who cares! There's ONE dumpling left! FIGHT ME FOR IT!", "杯なんか、どうでもいい！団子があと一個！勝負だ！")
theEnd()
