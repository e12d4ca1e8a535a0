scene {hill, night, lanterns = 0, music = "calm", cast = {you, aurel}}
aurel(explaining, "Your first lesson. Who is that, up there?", "では、一問目。あそこにおるのは、だれじゃ？")
you(gazing, "Agnes!", "アグネス！")
aurel(calm, "That is a moth.", "あれは、蛾じゃ。")
you(sheepish, "...Good evening, moth.", "……こんばんは、蛾さん。")
aurel(laughing, "Very good! Manners first. The names will follow.", "けっこう！まずは、あいさつ。名前は、あとでよい。")
you(pondering, "Who gave them their names?", "星の名前は、だれがつけたの？")
aurel(sheepish, "I did. Agnes sold fish. Bertram was my dentist.", "わしじゃ。アグネスは魚屋で、バートラムは歯医者でな。")
music "warm"
aurel(quiet, "They were people I did not want to lose. And there was room up there.", "なくしたくない者の名を、つけたんじゃ。空には、場所があったのでな。")
choose {
  {"May I name one?", "ぼくも、つけていい？", function()
    aurel(gentle, "Take a bright one. Then you find it on bad nights, too.", "明るいのにしておけ。つらい夜にも、すぐ見つかる。")
  end},
  {"Which one is yours?", "アウレルのは、どれ？", function()
    aurel(laughing, "I am still using mine! But you may choose one.", "わしのは、まだ使っておる！きみも、ひとつ選ぶとよい。")
  end},
}
you(gazing, "That one. ...Good evening, Father.", "じゃあ、あれ。……こんばんは、父さん。")
aurel(gentle, "He twinkled. That means he heard you. Or a cloud.", "またたいたのう。聞こえたしるしじゃ。雲かもしれんが。")
aurel(quiet, "Mostly, he has heard you.", "たいていは、聞こえておる。")
theEnd()
