scene {hill, evening, lanterns = 2, music = "calm", cast = {you, milia}, giant = warden}
narrate("The dust settles. The Stone Warden picks up a piece of himself.", "土けむりが晴れる。石の番人は、落ちた自分のかけらを拾った。")
warden(calm, "APOLOGIES. I TOOK YOU FOR THE THIEF.", "スマナイ。盗人カト思ッタ。")
milia(cross, "Do we look as if we eat lanterns?", "わたしたちが、ランタンを食べるように見える？")
warden(calm, "ALL SMALL THINGS LOOK ALIKE.", "小サイモノハ、ミナ同ジニ見エル。")
warden(quiet, "FOR NINE HUNDRED YEARS I HAVE COUNTED THE LANTERNS EVERY NIGHT.", "九百年、ワタシハ毎晩、ランタンヲ数エテキタ。")
warden(sad, "I HAD NEVER HAD TO SUBTRACT.", "引キ算ヲシタノハ、ハジメテダ。")
you(calm, "Did you see who took them?", "だれが持っていったか、見た？")
music "tense"
warden(quiet, "WINGS. THUNDER. A MOUTH FULL OF GOLD.", "翼。雷。口イッパイノ、金色。")
milia:holds(book)
milia(startled, "Vento, the storm drake! He is in 'Beasts Best Avoided', volume four!", "嵐竜ヴェント！『会わないほうがいい獣』の四巻に出てるわ！")
warden(calm, "HE MADE A NOISE. NOT THE THUNDER. A SMALLER ONE, UNDERNEATH.", "アレハ音ヲ立テテイタ。雷デハナイ。ソノ下ノ、モット小サナ音。")
choose {
  {"A growl?", "うなり声？", function()
    warden(calm, "NO. WETTER.", "チガウ。モット、シメッタ音。")
  end},
  {"A hiccup?", "しゃっくり？", function()
    warden(calm, "NEARLY. THE VILLAGE CHILDREN MAKE IT, WHEN THEY HAVE FALLEN OVER.", "近イ。村ノ子ドモガ、転ンダアトニ出ス音ダ。")
  end},
}
milia(pondering, "Volume four says nothing about that.", "四巻には、そんなこと書いてないわ。")
warden(calm, "ASK THE ELDER TREE IN THE WOODS. HE IS OLDER THAN I, AND NOSIER.", "森ノ古老ニ聞ケ。ワタシヨリ年寄リデ、ウワサ好キダ。")
music "warm"
you(resolute, "We'll bring them back. You'll be adding again.", "ランタンは取りもどす。また足し算をさせてあげるよ。")
warden(glad, "I WOULD LIKE THAT.", "ソレハ、ウレシイ。")
theEnd()
