scene {hill, noon, lanterns = 0, music = "calm", cast = {you, raika}}
raika(pointing, "You! Fight me! Best of one hundred!", "そこのきみ！勝負だ！百本勝負！")
you(puzzled, "You asked the baker the same thing this morning.", "けさ、パン屋さんにも言ってたよね。")
raika(proud, "Seven years running, champion of the thunder fair!", "雷まつりの腕くらべ、七連覇だからね！")
spell("pillar_yellow", raika, "bang")
you(calm, "What happened in the eighth?", "八年目は、どうだったの？")
music()
raika(sad, "Nobody signed up. I stood in the ring all day, with my hands wrapped.", "だれも来なかった。手に布を巻いて、一日じゅう土俵に立ってた。")
raika(quiet, "They sent the cup to my house. I don't count that one.", "優勝杯は、家に届いたよ。あれは数に入れてない。")
raika(worried, "I never cared about the cup. I liked the dumplings after, with whoever lost.", "杯なんてどうでもいいんだ。終わって、相手と食べる団子が好きだった。")
music "warm"
choose {
  {"All right. One round.", "わかった。一本だけ。", function()
    raika(cheering, "Really? REALLY? Hold still!", "ほんと？ほんとに？動かないでね！")
    blast("burst_yellow")
    you(wincing, "...Are the dumplings soft?", "……その団子、やわらかい？")
  end},
  {"Could we skip to the dumplings?", "団子だけ、先にどう？", function()
    raika(startled, "You can DO that? Without hitting anybody first?", "そんなのアリなの？だれもなぐってないのに？")
    you(glad, "Most people do.", "たいていの人は、そうしてるよ。")
  end},
}
raika(laughing, "Come on, then! I'm buying! And I bet I can eat more than you!", "よし行こう！あたしのおごり！どっちが多く食べるか、勝負だ！")
theEnd()
