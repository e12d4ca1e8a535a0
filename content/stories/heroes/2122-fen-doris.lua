scene {hill, evening, music = "calm", cast = {you, fen}}
fen(worried, "There's a hole in the flock.", "群れに、穴があいてる。")
you(calm, "Who is it?", "だれの形？")
fen(sad, "Doris. She's really a cloud. We've never told her.", "ふわこ。ほんとは雲なんだ。本人には、言ってないけど。")
narrate("They look behind the mill, and under the bridge. Then it begins to rain.", "水車小屋の裏も、橋の下もさがした。そのうち、雨が降りだした。")
narrate("It rains on the two of them. Nowhere else.", "ふたりの上にだけ、降っている。")
fen(calm, "...Ah. There she is.", "……あ。いた。")
choose {
  {"Is she gone?", "消えちゃったの？", function()
    fen(gentle, "No. She's lying down. She does it very thoroughly.", "ううん。横になっただけ。すみずみまで、横になるんだ。")
  end},
  {"I think she missed you.", "会いたかったんだね。", function()
    fen(sheepish, "She always overdoes it.", "いつも、はりきりすぎるんだ。")
  end},
}
music "warm"
fen(explaining, "Now she soaks in. Then she gets warm. Then she gets up. It takes a week.", "土にしみて、あったまって、また起きてくる。一週間くらいかな。")
you(pondering, "And how will you know it's her?", "どうして、ふわこだってわかるの？")
fen(glad, "She'll be late, and then she'll stand in front of the sun.", "遅れてきて、おひさまの前に立つから。")
narrate("Eight days later, at noon, it gets dark on the hill. Fen waves.", "八日後の昼、丘が、ふっとかげった。フェンは、手をふった。")
theEnd()
