scene {village, night, lanterns = 1, music = "calm", cast = {you, orlo}}
orlo(bowing, "Good evening. Two hundred and five. One more post, and I may go home.", "こんばんは。二百五本目です。あと一本で、帰れます。")
you(calm, "Which house is yours?", "オルロの家は、どれ？")
orlo(calm, "Behind the last post. The dark one.", "最後の灯柱の裏です。あの、暗い家で。")
you(pondering, "And who walks past YOUR window?", "オルロの窓の前は、だれが通るの？")
orlo(puzzled, "...I have always been on this side of it. With the pole.", "……わたしは、いつも窓の外におりますので。さおを持って。")
choose {
  {"Lend me the pole.", "さおを貸して。", function()
    orlo(startled, "The POLE? Mind the point, then. And the cat. And number twelve.", "さおを？では、穂先にお気をつけて。ネコにも。十二番にも。")
  end},
  {"Go in, and wait.", "中で、待ってて。", function()
    orlo(worried, "Indoors? At this hour? What does one DO there?", "この時間に、家の中で？いったい、なにをすれば？")
  end},
}
orlo:leaves()
music "warm"
narrate("{you} lights the last post, and walks past the dark house. Stamping.", "{you}は最後の灯をともし、暗い家の前を歩いた。足音を立てて。")
narrate("Behind the curtain, for once, somebody shuts his eyes early.", "カーテンのむこうで、その夜は、だれかが早く目をつむった。")
pause(0.8)
orlo:enters()
orlo(quiet, "I had no idea. One lies there, and somebody goes by, and all is well.", "存じませんでした。横になっていると、だれかが通る。それだけで、安心なのですね。")
orlo(sheepish, "Would you be free on Thursday, too? I fell asleep before the end.", "木曜も、お願いできますか。最後まで聞かずに、眠ってしまいまして。")
theEnd()
