scene {village, evening, music = "calm", cast = {you, berta}}
berta(cross, "Sword. Here. Now.", "剣。よこしな。いますぐ。")
berta:holds(sword)
berta(pondering, "Hm. You skip breakfast. You sleep badly. And your left boot leaks.", "ふん。朝めしを抜いてる。よく眠れてない。左の靴に穴があいてる。")
you(startled, "You can tell that from a sword?", "剣を見ただけで、わかるの？")
berta(offering, "The boot I can hear. But these nicks are all on one side.", "靴は音でわかる。けどね、この刃こぼれ、片側にばかりある。")
berta(quiet, "It's the side your friends stand on. You keep taking their blows.", "仲間が立ってる側さ。あんた、ひとのぶんまで受けてるね。")
choose {
  {"Is that bad for the sword?", "剣に悪い？", function()
    berta(cross, "For the SWORD, he asks.", "剣の心配をしてる場合かい。")
  end},
  {"Somebody has to.", "だれかが、やらないと。", function()
    berta(sad, "That's what the last one said.", "前の持ち主も、そう言ったよ。")
  end},
}
music "warm"
berta(quiet, "I once made a blade so good that it came home without a scratch. Alone.", "昔、いい剣を打った。傷ひとつなく帰ってきたよ。剣だけでね。")
berta(explaining, "Since then I don't guarantee a weapon unless I service both ends of it.", "それからは、柄の先についてるやつも、まとめて手入れすることにした。")
spell("burst_red", berta, "thud")
berta(proud, "There. The edge will last a month. You, I want back on Thursday.", "ほら。刃はひと月もつ。あんたは木曜に、また見せにおいで。")
you(calm, "What do I owe you?", "お代は？")
berta(glad, "Two bowls of stew. Eaten, in front of me.", "シチュー二杯。あたしの目の前で、たいらげること。")
theEnd()
