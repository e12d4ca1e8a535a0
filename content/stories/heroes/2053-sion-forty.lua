scene {woods, night, music = "calm", cast = {sion, you}}
narrate("An hour before dawn. {you} has brought the lamp and the basket.", "夜明けの一時間前。{you}は、灯りとかごを持ってきた。")
sion(calm, "Forty.", "四十本。")
you(sheepish, "All forty? Well, it's a windy night.", "四十本も？まあ、風が強いからね。")
sion(quiet, "Forty hits.", "ぜんぶ、当たったの。")
you(cheering, "Sion! That's WONDERFUL!", "シオン！すごいじゃないか！")
sion(worried, "Then there is nothing to collect.", "拾う矢が、ない。")
choose {
  {"We can walk all the same.", "それでも、歩こうよ。", function()
    sion(puzzled, "Through wet ferns. For no reason.", "ぬれたシダの中を。用もないのに。")
  end},
  {"Toto will be sorry.", "トトが、がっかりするね。", function()
    sion(sad, "He has painted a sign. 'Arrow Club'.", "看板まで作ってた。「矢ひろいの会」。")
  end},
}
music()
narrate("Sion is silent for a while. Then she takes one more arrow, and aims at the moon.", "シオンは、しばらくだまっていた。それから、もう一本つがえ、月をねらった。")
spell("whirl_green", sion, "whoosh")
music "warm"
sion(calm, "Missed.", "外した。")
you(laughing, "You did that on purpose!", "わざとだろ！")
sion(gentle, "It will take hours to find.", "見つけるのに、何時間もかかるの。")
theEnd()
