scene {ruins, evening, music = "calm", cast = {you, milia}}
milia:holds(book)
milia(proud, "Number 2,000: the Singing Gate. The loveliest thing in the world.", "二千番、歌う門。世界でいちばん美しいものよ。")
milia(explaining, "I slept with the picture under my pillow. It should be just about here.", "さし絵を枕の下に入れて寝てたの。ちょうど、このあたりのはず。")
music()
you(quiet, "Milia. I think we're standing on it.", "ミリア。たぶん、いま、その上に立ってる。")
narrate("A few stones lie in the grass. They have lain there for a long time.", "草の中に、石がいくつか転がっている。もうずいぶん前から。")
milia:holds()
milia(sad, "The book is two hundred years old. I never thought of that.", "この本、二百年前のものだったわ。考えもしなかった。")
milia(worried, "All that time I was reading, things were falling down. I came too late.", "わたしが読んでいるあいだにも、ものは崩れていくのね。おそかった。")
choose {
  {"Tell me what it looked like.", "どんな門だったか、教えて。", function()
    milia(gazing, "Seven arches, there to there. Blue tiles. Swallows in the third.", "アーチが七つ、あそこからあそこまで。青いタイル。三つ目にはツバメ。")
    you(glad, "Now I've seen it. Because somebody wrote it down.", "いま、ぼくにも見えたよ。だれかが書いておいてくれたから。")
  end},
  {"Listen.", "耳をすませて。", function()
    narrate("The wind crosses a hollow stone. It has one note left.", "風が、うつろな石をなでていく。音がひとつだけ、残っていた。")
    milia(gentle, "B flat. Just as he wrote. He took such care to get it right.", "変ロ音。書いてあったとおり。あの人、ていねいに書き残したのね。")
  end},
}
music "warm"
milia(pondering, "He knew it would fall, didn't he? That is WHY he wrote it.", "崩れるって、わかってたのね。だから書いたんだわ。")
milia(quiet, "And who is writing down the watermill? Or Gard's laugh? Or you?", "じゃあ、水車小屋のことは？ガルドの笑い声は？あなたのことは？")
you(calm, "Nobody, I suppose.", "だれも書いてないと思う。")
milia(resolute, "{you}, I need a book with nothing in it.", "{you}。なにも書いてない本が、一冊ほしいわ。")
theEnd()
