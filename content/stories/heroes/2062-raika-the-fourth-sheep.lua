scene {hill, noon, lanterns = 0, music = "calm", cast = {raika, fen}}
raika(pointing, "Fen! Fight me! At anything you like!", "フェン！勝負だ！なにで勝負するかは、きみが決めて！")
fen(pondering, "Anything? Then... who can count more sheep?", "なんでもいいの？じゃあ、ひつじを多く数えたほうが勝ち。")
raika(proud, "HA! This will be over in no time! One! Two! Three!", "楽勝！すぐ終わるよ！一ぴき！二ひき！三びき！")
raika(sleepy, "Fo...", "よん……")
narrate("Seven times champion of the thunder fair. Beaten by sheep number four.", "雷まつりの七連覇王者、四ひき目のひつじに敗れる。")
raika(startled, "What? Who? Did I win?", "なに？だれ？あたし、勝った？")
fen(sheepish, "I got to six. But I do it for a living.", "ぼくは六ぴき。これが仕事だからね。")
music "warm"
raika(puzzled, "I... lost.", "あたし……負けたの？")
choose {
  {"How does it feel?", "どんな気分？", function()
    raika(pondering, "Warm. A bit like a nap.", "ぽかぽかしてる。昼寝みたい。")
  end},
  {"Are you all right?", "だいじょうぶ？", function()
    raika(pondering, "My shoulders have gone soft. Is that normal?", "肩の力が抜けちゃった。これ、ふつう？")
  end},
}
raika(quiet, "Whenever I won, they all went home. You're still here.", "勝つと、いつもみんな帰っちゃうんだ。きみは、まだいるね。")
fen(calm, "I live here.", "ここに住んでるからね。")
fen(glad, "There are dumplings, though.", "団子なら、あるよ。")
raika(cheering, "Rematch! After the dumplings! No: DURING!", "食べたら再戦！ううん、食べながら再戦！")
theEnd()
