scene {ruins, noon, lanterns = 0, music = "calm", cast = {you, noa}}
noa(worried, "I am so sorry. We are closed. There is a match today. Mine.", "申しわけありません。本日は貸し切りです。試合がございまして。わたしの。")
you(startled, "YOURS?", "ノアの？")
noa(explaining, "The final. It was interrupted eleven years ago. By my cape.", "決勝戦です。十一年前に、中断いたしまして。マントのせいで。")
noa(sheepish, "My opponent has nine grandchildren now. A substitute would be most welcome.", "お相手には、もう、お孫さんが九人。代わりのかたを、さがしております。")
choose {
  {"It would be an honour.", "よろこんで。", function()
    noa(bowing, "Do not go easy on me. It would be untidy.", "手かげんは無用です。散らかりますので。")
  end},
  {"And the cape?", "マントは？", function()
    noa(proud, "In the cupboard. Locked.", "戸棚の中です。鍵をかけました。")
  end},
}
narrate("In the judge's chair sits a very old man. He lifts the bell.", "審判の席には、とても年をとった人。その人が、鐘を持ちあげた。")
blast("burst_yellow")
music()
narrate("Noa loses by a hair. Nobody throws anything.", "ノアは、紙一重で負けた。だれも、なにも投げなかった。")
music "warm"
noa(laughing, "I LOST! Did you see? I lost from beginning to END!", "負けました！ごらんになりましたか？最後まで、きちんと負けました！")
narrate("The judge brushes her hat, and hands it to her. 'Until next time,' he says.", "審判が、帽子のほこりをはらって、手わたした。「またどうぞ」")
noa(gentle, "...So that is what it sounds like.", "……そう聞こえるものなのですね。")
theEnd()
