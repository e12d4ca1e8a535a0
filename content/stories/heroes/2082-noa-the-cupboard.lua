scene {ruins, evening, music = "calm", cast = {noa, later(toto)}}
noa(bowing, "Good evening. Kindly lower your voice. There is a gentleman in the cupboard.", "こんばんは。お静かにねがいます。戸棚の中に、お客さまが。")
narrate("The cupboard sniffs.", "戸棚が、はなをすすった。")
noa(explaining, "He lost in four seconds. He has been in there for two hours.", "四秒で負けて、二時間、そこにいらっしゃいます。")
choose {
  {"Shall I open it?", "開けようか？", function()
    noa(gentle, "No. That kind of door opens from the inside.", "いいえ。そういう戸は、内側から開くものです。")
  end},
  {"Toto? Are you in there?", "トト？そこにいるの？", function()
    narrate("'No,' says the cupboard.", "「いません」と、戸棚が言った。")
  end},
}
noa(quiet, "I once stayed in for a year, sir. Two hours is a very promising start.", "わたしは昔、一年こもりました。二時間でしたら、まだ序の口です。")
noa(pondering, "By the way, that hinge has squeaked for ages. Nobody can find out why.", "ところで、その戸、前からきしむのです。どなたにも、原因がわからなくて。")
pause(0.8)
narrate("The cupboard is silent. Then it makes the sound of a screwdriver.", "戸棚は、だまっている。それから、ドライバーの音がした。")
music "warm"
toto:enters()
toto(proud, "It was the pin! It was in upside down! Who DOES that?", "軸だよ！さかさまに入ってた！だれがやったの、こんなこと！")
noa(bowing, "I could not say, sir. Your hat.", "さあ、どなたでしょう。お帽子をどうぞ。")
toto(quiet, "...Say it.", "……あれ、言って。")
noa(gentle, "Until next time.", "またどうぞ。")
toto:leaves()
narrate("Noa puts the pin back in, upside down. One never knows who will need it.", "ノアは、軸をまた、さかさまにもどした。次にだれがこもるか、わからないから。")
theEnd()
