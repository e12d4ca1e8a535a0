scene {village, night, lanterns = 1, music = "calm", cast = {milia, orlo}}
orlo(bowing, "Good evening, miss. Mind the pole. It is sharp these days, I regret to say.", "こんばんは、お嬢さん。さおにご注意を。あいにく近ごろ、とがっておりまして。")
milia(pondering, "You still walk your round every night? With hardly anything to light?", "いまも毎晩、見まわりをしてるの？ともす灯が、ほとんどないのに？")
orlo(explaining, "Two hundred and six posts. I stop at each, and lift the pole.", "灯柱は二百六本。一本ごとに立ち止まり、さおを上げます。")
milia(puzzled, "And nothing happens.", "でも、なにも起きないのよね。")
music "warm"
orlo(quiet, "At number twelve, old Mrs Finch hears my boots, and knows it is pill time.", "十二番では、ご隠居がわたしの靴音を聞いて、薬の時間だと気づきます。")
orlo(quiet, "At ninety, a small boy will not shut his eyes until I have gone by.", "九十番の坊やは、わたしが通るまで、目をつむりません。")
orlo(gentle, "For thirty years I believed they were waiting for the lamp.", "三十年間、みなさん灯りを待っているのだと、思っておりました。")
choose {
  {"They were waiting for you.", "オルロを待ってたんだね。", function()
    orlo(sheepish, "It came as a shock. I had to sit down at number ninety-one.", "おどろきました。九十一番で、すわりこんだほどです。")
  end},
  {"Do you miss the light?", "灯りが恋しい？", function()
    orlo(calm, "Every night. That is what the sharp end is for.", "毎晩です。穂先をつけたのは、そのためでして。")
  end},
}
milia(glad, "May I walk a few posts with you?", "何本か、いっしょに歩いてもいい？")
orlo(glad, "With pleasure. Kindly stamp a little at number twelve. She is going deaf.", "よろこんで。十二番では、強めに足音を。お耳が遠くなられたので。")
theEnd()
