scene {summit, evening, music = "calm", cast = {milia, ignas}}
ignas(proud, "Ignas, last of the drake knights! Lance, armour, saddle: all in order!", "最後の竜騎士、イグナス！槍、鎧、鞍、すべて異常なし！")
milia(puzzled, "And the drake?", "それで、竜は？")
ignas(sheepish, "Pending.", "調整中である。")
ignas(explaining, "They left before my grandfather's time. We have kept the stable ready since.", "竜は祖父の代より前に去った。以来わが家は、竜舎を整えて待っている。")
ignas(sad, "Fresh straw, every day, for ninety years. I know what people say.", "九十年、毎日わらを替えてきた。世間がどう言っているかは、知っている。")
milia:holds(book)
milia(pondering, "I have read your order's oath. In the old tongue. You have it wrong, you know.", "騎士団の誓いなら、古語の原文で読んだわ。あなたたち、訳をまちがえてる。")
ignas(startled, "'I shall be borne by the drake'? It is on all our spoons!", "「われ、竜に担われん」がか？家じゅうの匙に彫ってあるのだぞ！")
music "warm"
milia(explaining, "The verb goes the other way. 'I shall bear the drake. When it is tired.'", "動詞の向きが逆なの。「われ、竜を担わん。竜の疲れたるときに」")
ignas(quiet, "...Then we were never waiting to ride.", "……では、われらは、乗るために待っていたのではないのか。")
choose {
  {"You kept a bed made for a friend.", "友だちの寝床を、守ってたんだ。", function()
    ignas(gentle, "Then not one day of it was wasted. Excuse me. My visor has fogged.", "ならば、一日もむだではなかった。失礼、兜がくもった。")
  end},
  {"I know one who needs carrying.", "担いでほしそうな竜を知ってる。", function()
    ignas(resolute, "Is he heavy? No matter! I have been carrying the saddle for years!", "重いか？かまわん！鞍なら長年、担いできた！")
  end},
}
spell("aura_red", ignas)
ignas(proud, "I shall put a night light in the stable, too. One never knows.", "竜舎には、常夜灯もつけておこう。念のためである。")
milia(calm, "And the spoons?", "匙は、どうするの？")
ignas(bowing, "We shall hold them the other way round.", "逆向きに持つことにする。")
theEnd()
