scene {hill, night, lanterns = 1, music = "calm", cast = {pippa, fen}}
fen(worried, "Pippa? Could they be a bit quieter? Drizzle won't come out of my hat.", "ピッパ、もうちょっと静かにできる？こさめが、帽子から出てこないんだ。")
pippa(startled, "QUIETER? It's a FIREWORK! It's a bang with some colour on!", "静かに？花火だよ？ドカンに、色をつけたものだよ！")
fen(calm, "They like the colour.", "色は、好きなんだって。")
pippa(pondering, "No bang, no powder. No powder, and it stays on the ground.", "ドカンをなくすと、火薬がなくなる。火薬がないと、上がらない。")
choose {
  {"Use something that floats.", "浮くものを使えば？", function()
    fen(pondering, "Their wool floats. It's the whole trouble with it.", "この子たちの毛は、浮くよ。それで、いつもこまってるんだ。")
  end},
  {"Ask the sheep.", "ひつじに聞いてみよう。", function()
    fen(pondering, "They say: wool. They say that to everything.", "「毛」だって。なにを聞いても、そう言うんだけど。")
  end},
}
narrate("They fill a rocket with cloud wool. It goes up like a yawn.", "雲ひつじの毛をつめた花火は、あくびのように、ふわあと昇った。")
spell("aura_green")
music "warm"
pippa(quiet, "...It's not saying anything. It's just up there.", "……なんにも言わないね。ただ、光ってる。")
sheep:popsUp()
fen(glad, "There she is. Eleven seconds, Pippa. And she's AWAKE.", "出てきた。十一秒もったよ、ピッパ。しかも、この子、起きてる。")
pippa(cheering, "ELEVEN? That's a record! I have to tell EVERYB...", "十一秒！？新記録だ！みんなに言わな……")
pippa(sheepish, "(I have to tell everybody.)", "（みんなに、言わなくちゃ）")
theEnd()
