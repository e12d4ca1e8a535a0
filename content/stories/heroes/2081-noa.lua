scene {ruins, evening, music = "calm", cast = {you, noa}}
noa(bowing, "Welcome. The arena is closed. I am only sweeping.", "いらっしゃいませ。アリーナは閉めました。いまは、お掃除中でして。")
you(calm, "You always see the losers out yourself. The winners have to find the door.", "ノアは、負けた人をいつも見送るよね。勝った人は、ほったらかしなのに。")
noa(explaining, "Winners find everything. It is their chief characteristic.", "勝ったかたは、ほうっておいても、なんでも見つけますから。")
noa(quiet, "I fought here once. In the final. I tripped on my own cape, before the bell.", "わたしも昔、決勝に出ました。開始の鐘の前に、マントをふんで転びました。")
noa(sad, "I threw my sword at the judge, and ran. I did not come out for a year.", "審判に剣を投げて、逃げました。一年間、家から出ませんでした。")
choose {
  {"You? Threw something?", "ノアが、ものを投げた？", function()
    noa(proud, "I hit him, too. It was my best stroke of the day.", "命中しました。あの日いちばんの一撃でした。")
  end},
  {"What made you come out?", "どうして、また出てこられたの？", function()
    noa(sheepish, "I had run out of things to tidy.", "家の中に、片づけるものがなくなりまして。")
  end},
}
music "warm"
noa(gentle, "I came back. My sword hung on its hook. Somebody had polished it, all year.", "もどると、剣がもとの場所に。だれかが一年間、みがいてくれていました。")
noa(quiet, "The judge had done it. He said, 'I thought you had not finished.'", "あの審判でした。「まだ途中だと思ってね」と。")
noa(explaining, "So I brush them down, and hand them their hats, and say 'until next time'.", "ですから、ほこりをはらい、帽子をわたして、「またどうぞ」と申します。")
noa(glad, "A tidy defeat is one you can find again, and carry on from.", "きれいに負けておけば、あとで続きから始められますから。")
noa(bowing, "Your collar is crooked, {you}. Until next time.", "{you}さま、えりが曲がっています。では、またどうぞ。")
theEnd()
