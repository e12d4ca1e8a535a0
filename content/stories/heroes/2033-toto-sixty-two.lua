scene {village, night, lanterns = 1, music = "calm", cast = {you, toto}}
toto(worried, "I've brought the sock.", "くつ下、持ってきたよ。")
narrate("Toto turns it over. Sixty-one parts, and some fluff.", "トトは、それをひっくり返した。部品が六十一個と、綿ぼこり。")
toto(resolute, "Grandpa's music box. Tonight. All of it. Hold the lamp!", "じいちゃんのオルゴール。今夜、ぜんぶもどす。灯りを持ってて！")
music()
narrate("Midnight. Fifty-nine. Sixty. Sixty-one. The lid shuts.", "真夜中。五十九。六十。六十一。ふたが、閉まった。")
toto(startled, "There's nothing left over. NOTHING'S LEFT OVER!", "あまってない。ひとつも、あまってない！")
spell("aura_yellow", toto)
narrate("It plays. But in the middle of the song, there is a hole: a note is missing.", "鳴った。けれど、まんなかに穴がある。音がひとつ、足りない。")
toto(sad, "A tooth's broken. So I did get it wrong.", "歯が一本、折れてる。やっぱり、失敗したんだ。")
choose {
  {"Play it again.", "もう一回、鳴らして。", function()
    toto(pondering, "Da, da, dum, da... Oh.", "タン、タン、タン、ター……あ。")
  end},
  {"The break looks old.", "折れ口が、古いよ。", function()
    toto(pondering, "Older than me? Then how did he... Oh.", "ぼくより古い？じゃあ、じいちゃんは、どうやって……あ。")
  end},
}
music "warm"
toto(startled, "Grandpa always hummed there! I thought that was his favourite bit!", "じいちゃん、いつもそこで歌ってた！好きなところなんだと思ってた！")
toto(quiet, "It was never whole. HE was the part.", "はじめから、足りなかったんだ。じいちゃんが、部品だったんだ。")
narrate("The song begins again. This time Toto comes in, just where he should.", "もう一度、はじめから。こんどはトトが、ぴったりのところで歌った。")
toto(laughing, "Sixty-two! It had sixty-two parts!", "六十二個だ！部品は、六十二個だったんだ！")
theEnd()
