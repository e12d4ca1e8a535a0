scene {summit, noon, lanterns = 0, music = "calm", cast = {you, sella}}
sella(waving, "Just up from the Cloudsea! Lovely today. Only slightly frozen.", "雲海から上がったところ！今日はいい雲よ。ちょっと凍ってるだけ。")
you(calm, "They say you open hail shells with your fists.", "氷の貝を、こぶしで開けるんだって？")
sella(explaining, "I knock. People always hear that wrong.", "ノックするの。みんな、かんちがいするのよね。")
sella(resolute, "Like so. Good morning!", "こんなふうに。ごめんくださーい！")
blast("burst_blue")
you(sheepish, "I can see how they would.", "かんちがいも、すると思う。")
sella(calm, "The shell is very thick. But then I wait. That's the real work.", "殻がぶあついんだもの。でも、そのあとは待つの。そこが本番。")
music "warm"
sella:holds(pearl)
sella(quiet, "A pearl is a hurt that somebody has kept to himself for years.", "真珠ってね、何年もひとりでかかえてきた、痛みなのよ。")
sella(gentle, "Prise it out, and the shell dies. Wait, and it is glad to be rid of it.", "こじ開けたら、貝は死んじゃう。待っていれば、ほっとして渡してくれる。")
sella(pondering, "You've been quiet lately, {you}. Knock, knock.", "このごろ口数が少ないわね、{you}。こん、こん。")
choose {
  {"What if I lead you all wrong?", "道をまちがえてたら、どうしよう。", function()
    sella(glad, "There it is. A nice round one. Then we turn round, dear. Together.", "ほら出た。まんまるね。そのときは、みんなで引き返すだけよ。")
  end},
  {"Not today.", "今日は、まだ。", function()
    sella(glad, "That's a proper answer too. I can hold my breath for ages.", "それも立派なお返事。わたし、息は長く続くほうなの。")
  end},
}
you:holds(pearl)
sella(calm, "Keep that. It melts in spring. Most of them do, once they are out.", "それ、あげる。春にはとけるわ。外に出せば、たいていはとけるの。")
theEnd()
