#include "domain/scan/preview_ranking.h"
#include "features/scan/word_finder.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"

/// Which words are found for the lines of pasted lists in kana.
class TestWordLists : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void givesEachLineItsWord_data();
    void givesEachLineItsWord();
    void takesNoObsoleteMeaning();
    void takesMeaningOfList();
    void tellsWhatIsOnlyAGuess_data();
    void tellsWhatIsOnlyAGuess();
    void findsWordsOfPhotographedList();

private:
    std::unique_ptr<DevServer> server_;
    std::unique_ptr<Learner> learner_;
};

void TestWordLists::initTestCase() {
    server_ = std::make_unique<DevServer>();
    server_->addAccount("a@b.c", "kotoba42", 0);
    server_->rows(
        "delete from words where userId = (select id from accounts where email = 'a@b.c')");
    learner_ = std::make_unique<Learner>(*server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestWordLists::givesEachLineItsWord_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("words");
    QTest::newRow("a single kana") << "ひ: fire\nき: tree\nは: tooth\nち: blood" << "火 木 歯 血";
    QTest::newRow("numbered") << "1. て: hand\n2. に: load\n3. ひ: day\n4. い: stomach"
                              << "手 荷 日 胃";
    QTest::newRow("a single kana in Korean") << "불 - ひ\n나무 - き\n이 - は" << "火 木 歯";
    QTest::newRow("particles") << "は: subject\nね: pardon?" << "";
    QTest::newRow("a rare meaning of another word")
        << "fast はやい\nwind かぜ\na cold かぜ\nto play ひく\nto cry なく"
        << "速い 風 風邪 弾く 泣く";
    QTest::newRow("the same kana twice")
        << "はやい\tfast\nはやい\tearly\nひく\tto pull\nひく\tto play (the piano)\nなく\tto sing"
        << "速い 早い 引く 弾く 鳴く";
    QTest::newRow("the same kana twice in Korean")
        << "はやい = 빠르다\nはやい = 이르다\nあつい = 두껍다\nあつい = 덥다\nあつい = 뜨겁다"
        << "速い 早い 厚い 暑い 熱い";
    QTest::newRow("remarks") << "hot (weather) – あつい\nhot (to touch) – あつい\nto take (a "
                                "picture) – とる\nto keep (a pet) – かう"
                             << "暑い 熱い 撮る 飼う";
    QTest::newRow("other remarks") << "hot (things) – あつい\nto take – とる\nto buy – かう"
                                   << "熱い 取る 買う";
    QTest::newRow("a synonym") << "かえる to go back\nかえる = frog" << "帰る 蛙";
    QTest::newRow("what a rarer word means first")
        << "かえる to return\nきく to ask" << "帰る 聞く";
    QTest::newRow("meanings that only the word lists have")
        << "よる to drop in\nすむ - to be finished\nはたち: twenty years old" << "寄る 済む 二十歳";
    QTest::newRow("an age in digits")
        << "はたち 20 years old\nむずかしい difficult" << "二十歳 難しい";
    QTest::newRow("a part of the meaning") << "かき - persimmon\nかき - oyster\nいる - to need"
                                           << "柿 かき 要る";
    QTest::newRow("speakers")
        << "A：もう食べましたか。\nB：まだです。\nA: ここに座ってもいいですか。"
        << "もう 食べる まだ ここ 座る";
    QTest::newRow("speakers above their lines")
        << "山口：\nこの本はいくらですか。\n店員：\n千円です。\n山口：\nはい。\nあきら：\n安い！"
        << "この 本[ほん] いくら 店員 円 はい 安い";
    QTest::newRow("who has written a letter")
        << "資料を送ります。\nよろしくお願いします。\n\n総務部\n大野 健太\n03-1234-5678"
        << "資料 送る よろしくお願いします 総務部";
    QTest::newRow("speakers whose names are words")
        << "星：今どこ？\n島：まだ家。\n星：待って！" << "今 どこ まだ 家 待つ";
    QTest::newRow("words below a sentence")
        << "漢字を読みましょう。\n森\n大野" << "漢字 読む 森 大野";
    QTest::newRow("rarer words that sound like usual ones, in Korean")
        << "きく 국화\nさす 꽂다\nうつ 쏘다\nしめる 조르다" << "菊 挿す 撃つ 絞める";
    QTest::newRow("verbs that mean the same, of which learners know one")
        << "うつ shoot\nはる put up a poster\nわく (water) boils" << "撃つ 貼る 沸く";
    QTest::newRow("what is usually in katakana") << "わに 악어\nさめ 상어" << "ワニ サメ";
    QTest::newRow("below kanji that are rarely read so")
        << "祖父\n祖母\nおじ\nおば" << "祖父 祖母 叔父 叔母";
    QTest::newRow("beside other pronunciations, and beside readings that are words")
        << "日本 にほん・にっぽん 일본\n一つ ひとつ one thing" << "日本[にほん] 一つ";
    QTest::newRow("below kanji that are read so, but mean something else")
        << "機会 기회\nきかい 기계\n朝\tmorning\nちょう\tbutterfly" << "機会 機械 朝 蝶";
    QTest::newRow("words that others are written like, without a reading")
        << "五百\n八百\n千年\n手取り\n短冊\n火口\n真逆\n米\n実は"
        << "五百[ごひゃく] 八百[はっぴゃく] 千年[せんねん] 手取り[てどり] 短冊[たんざく] "
           "火口[かこう] 真逆[まぎゃく] 米[こめ] 実は[じつは]";
    QTest::newRow("names and others that the dictionary only has with another reading")
        << "彼の（かれの） his\n上野\n神田\tかんだ\n金子\tかねこ\n学校\tがっこう\n"
           "図書館\tとしゃかん"
        << "彼 上野[うえの] 学校 図書館";
    QTest::newRow("cells without readings")
        << "1\t頭\n2\t足\n3\t車\n4\t夜\n外\t内\t店\t家"
        << "頭[あたま] 足[あし] 車[くるま] 夜[よる] 外[そと] 内[うち] 店[みせ] 家[いえ]";
    QTest::newRow("signs between words, and names that are words")
        << "1. 泉\n2. 森\n外 - 内\n海 ⇔ 湖\n好き↔嫌い"
        << "泉 森 外[そと] 内[うち] 海 湖[みずうみ] 好き 嫌い";
    QTest::newRow("with the same name before each colon") << "あめ: rain\nあめ: candy" << "雨 飴";
    QTest::newRow("meanings in rows of their own")
        << "はし\nbridge\nはし\nchopsticks\nかみ\npaper\nかみ\nhair" << "橋 箸 紙 髪";
    QTest::newRow("meanings above them") << "다리\nはし\n코\nはな\n사탕\nあめ" << "橋 鼻 飴";
    QTest::newRow("questions and answers") << "Q. はし\nA. 다리\nQ. はな\nA. 코" << "橋 鼻";
    QTest::newRow("words without a Korean meaning in the dictionary")
        << "かてい\t가정\nかてい\t과정\nしじ\t지지\nこうえん\t공연\nかんじ\t느낌\nうつす\t옮기다"
        << "家庭 過程 支持 公演 感じ 移す";
    QTest::newRow("suffixes")
        << "～さい years old\n～さん Mr., Ms.\n～じん person from …\n～だい ~대" << "歳 人 台";
    QTest::newRow("nouns as suffixes")
        << "～えん ~엔\n～ふん ~분\n～はい ~잔\n～じかん ~시간\n～しゅうかん weeks"
        << "円 分[ふん] 杯[はい] 時間 週間";
    QTest::newRow("polite verbs")
        << "おきます　to put\nきます\tto put on, to wear\nひきます - to play (the piano)\n"
           "せんたくします: to wash (clothes)\nかけます to make (a phone call)\nみます "
           "보다\nなきます 울다"
        << "泣く 置く 着る 弾く 洗濯 かける 見る";
    QTest::newRow("polite verbs with their kanji or dictionary form")
        << "ふります　降ります\nあきます　開きます　to open\nとまります　とまる　to stay (at a "
           "hotel)"
        << "降る 開く 泊まる";
    QTest::newRow("a polite verb without kanji")
        << "がっかりします\nびっくりします 놀랍니다" << "がっかり びっくり";
    QTest::newRow("a single kanji beside its reading")
        << "ひ(火) 불\n水 | みず | 물\n月・つき・달\n土 / つち / 흙" << "火 水 月 土";
    QTest::newRow("without a blank before or behind the reading")
        << "いえ家집\nいま今now\n1. いろ色 colour\n開くあく to open\n人ひと person"
        << "家[いえ] 今 色 開く[あく] 人[ひと]";
    QTest::newRow("a single row without a blank") << "いま今now" << "今";
    QTest::newRow("kana before a word that aren't its reading")
        << "この本 this book\nお茶 tea\nいつ何時 at any moment" << "この 本[ほん] お茶 いつ何時";
    QTest::newRow("words that others begin with, beside their reading")
        << "晴れ,はれ,맑음\n疲れ,つかれ,피로\n金 | きん | 금" << "晴れ 疲れ 金[きん]";
    QTest::newRow("nouns that look like a part of verbs")
        << "날씨: 晴れ, 曇り, 雨" << "晴れ 曇り 雨";
    QTest::newRow("days of the week") << "月・火・水" << "月曜日 火曜日 水曜日";
    QTest::newRow("the header of a timetable")
        << "月\t火\t水\t木\t金\n数学\t英語\t国語\t体育\t理科"
        << "月曜日 火曜日 水曜日 木曜日 金曜日 数学 英語 国語 体育 理科";
    QTest::newRow("days of the week with their meaning")
        << "月 Monday\n火 화요일\n水 물\nSunday 日" << "月曜日 火曜日 水 日曜日";
    QTest::newRow("days of the week in short") << "月 월\n火 화\n水 수" << "月曜日 火曜日 水曜日";
    QTest::newRow("days of the week above each other")
        << "月 9:00 会議\n火 面接\n木 休み" << "月曜日 会議 火曜日 面接 木曜日 休み";
    QTest::newRow("kanji of the days of the week with their reading")
        << "月（つき）\n火（ひ）\n水 みず" << "月[つき] 火 水[みず]";
    QTest::newRow("kanji of the days of the week")
        << "月 달 월\n火 불 화\n金 금" << "月[つき] 火 金[きん]";
    QTest::newRow("kanji above their words")
        << "行 다닐 행 - 行く, 旅行, 銀行\n水 물 수 - 水道, 水着"
        << "行く 旅行 銀行 水[みず] 水道 水着";
    QTest::newRow("names of what each row has")
        << "単語：努力\n読み：どりょく\n意味：effort\n例：努力する\n単語：才能\n読み：さいのう\n"
           "意味：talent\n例：才能がある"
        << "努力 才能 ある";
    QTest::newRow("a header with names of its own")
        << "番号\t単語\t意味\tチェック\n1\t夢\t꿈\t○" << "夢";
    QTest::newRow("names of kinds of verbs")
        << "自動詞\t他動詞\n開く\t開ける\n閉まる\t閉める" << "開く 開ける 閉まる 閉める";
    QTest::newRow("a menu") << "からあげ　450円\nおにぎり（さけ・うめ・こんぶ）"
                            << "唐揚げ[からあげ] 円 おにぎり 鮭[さけ] 梅 昆布";
    QTest::newRow("noodles and fried food")
        << "そば 500円\n天ぷらそば 800円\nざるそば 600円\nいか天 200円"
        << "そば 円 天ぷら ざるそば いか";
    QTest::newRow("greetings with their meaning")
        << "いただきます - let's eat\nごめんなさい - sorry" << "いただきます ごめんなさい";
    QTest::newRow("the title of a lesson")
        << "これは いくらですか\nりんご 사과\nみかん 귤" << "これ いくら りんご みかん";
    QTest::newRow("spellings of a dictionary")
        << "はかる [計る·測る·量る] 재다\nかみ【紙・髪】" << "計る 紙[かみ] 髪";
    QTest::newRow("forms without their word")
        << "して\nした\nしない\nいって いった いわない" << "する 言う";
    QTest::newRow("grammar")
        << "～たほうがいい ~하는 편이 좋다\n～ておく ~해 두다\n～し、～し ~하고" << "いい";
    QTest::newRow("polite verbs with their reading in brackets")
        << "降ります(ふります) 내리다\n空きます(あきます) 비다\n止めます（やめます） to stop\n"
           "描きます(かきます) 그리다\n愛します(あいします) 사랑하다"
        << "降る 空く[あく] 止める[やめる] 描く[かく] 愛する";
    QTest::newRow("with their meaning as one says it in Korean")
        << "なきます 웁니다\nはやい 빠른\nやさしいです 상냥합니다" << "泣く 速い 優しい";
    QTest::newRow("other forms of verbs")
        << "きって 자르다\nおいて to put\n急いで 서두르다\nあいたい 만나고 싶다\n"
           "かう\tかいます\tかって\t사다"
        << "切る 置く 急ぐ 会う 買う";
    QTest::newRow("tables of forms")
        << "い-adjectives\n사전형\tます형\tて형\tた형\tない형\nする\tします\tして\tした\tしない\n"
           "いく\tいきます\tいって\tいった\tいかない\n遊ぶ\t遊びます\t遊んで\t遊んだ\t遊ばない\n"
           "来る\tくる\tきて\tこない\tこよう\n待つ → 待った\nのみます\tのんで\tのむ\tのめば\n"
           "たかい\tたかくない\tたかかった\nくつ\tくつした\nかく → かいて"
        << "する 行く 遊ぶ 来る 待つ 飲む 高い 靴 靴下 書く";
    QTest::newRow("past negative forms")
        << "きる\tきなかった\tto "
           "wear\nあつい\tあつくなかった\t두껍다\nはやい\tはやくなかった\tearly\n"
           "すくない\tすくなかった\t적다"
        << "着る 厚い 早い 少ない";
    QTest::newRow("kanji that are read in several ways")
        << "開く 열리다\n종이\t紙\n辛い spicy\n辛い painful\n止める to quit\n私 나"
        << "開く[あく] 紙[かみ] 辛い[からい] 辛い[つらい] 止める[やめる] 私[わたし]";
    QTest::newRow("with する or だ")
        << "せんたくする 선택하다\nこうかいする to regret\nせいかくだ 정확하다\nらくだ easy\n"
           "らくだ camel\nからだ body"
        << "選択 後悔 正確 楽 らくだ 体";
    QTest::newRow("with the reading in romaji")
        << "もの (mono) 물건\nまん - man - ten thousand" << "物 万";
    QTest::newRow("with the reading in Hangul")
        << "むし(무시) 벌레\nとし 토시 해, 년\nなおす [나오스] : "
           "고치다\nはな\n하나\n코\nは\n하\n이, 치아\n"
           "むり\n무리\nかぐ\n가구\nいち 위치\nとし 도시\nかえる [동] 돌아가다, 돌아오다"
        << "虫 年 直す 鼻 歯 無理 家具 位置 都市 帰る";
    QTest::newRow("the same kana before different kanji")
        << "きる：切る\nきる：着る\nかみ：紙\nかみ：髪" << "切る 着る 紙[かみ] 髪";
    QTest::newRow("words of phrases")
        << "お湯がわく 물이 끓다\nでんきがつく 불이 켜지다\n電気をつける 불을 켜다\nかみが "
           "やぶれる - the paper tears\n아이: こ / おこさん"
        << "お湯 沸く 電気 点く 点ける 紙[かみ] 破れる 子 お子さん";
    QTest::newRow("words of translated sentences")
        << "ほんがある。 There are some books\nえきにいく。 It is good to go and see some of them"
        << "本[ほん] ある 駅 行く";
    QTest::newRow("ends of words in brackets")
        << "休 やす(む) rest\n教 おし(える) teach\nあたら(しい) new\nある(ある) 있다\n"
           "水 みず(すい)"
        << "休む 教える 新しい ある 水[みず]";
    QTest::newRow("grammar in brackets")
        << "有名(な) famous\n親切（な） kind\n変(な)\tstrange\n上手［な］\tじょうず［な］\tgood "
           "at\n"
           "下手(へた)(な)\n結婚(する) to marry\n雨（が）降る rain\n写真（を）撮る\n(お)弁当 "
           "lunch\n"
           "元気～な\n便利・な\nすき(な) liked\n名(な) name"
        << "有名 親切 変 上手[じょうず] 下手 結婚 雨 降る 写真 撮る 弁当 元気 便利 好き 名[な]";
    QTest::newRow("words that consist of others")
        << "ぎんこういん bank employee\nなんさい 몇 살\nらくだ 편하다" << "銀行員 何歳 楽";
    QTest::newRow("numbers") << "1 いち　2 に　3 さん　4 よん　5 ご" << "一 二 三 四 五";
    QTest::newRow("numbers with counters")
        << "2時 にじ 두 시\n5時 ごじ\n10時 じゅうじ\n2本 にほん\n5人 ごにん\n2階・にかい\n"
           "5時 ごはん 밥"
        << "ご飯 時[じ] 二時[にじ] 五時[ごじ] 十時[じゅうじ] 二本[にほん] 人[にん] 二階[にかい]";
    QTest::newRow("numbers whose reading or meaning is taught")
        << "1日 ついたち 1일\n2人(ふたり)\nはつか・20日\n9日ここのか the ninth\n1月 January\n20歳 "
           "스무 살\nお茶 3本"
        << "一日[ついたち] 二人[ふたり] 二十日[はつか] 九日[ここのか] 一月[いちがつ] "
           "二十歳[はたち] お茶 本[ほん]";
    QTest::newRow("months and things of a sentence")
        << "11月3日に会いましょう。\nりんごを3つください。\nギターの弦が切れた。"
        << "十一月[じゅういちがつ] 三日[みっか] 会う りんご 三つ ください ギター 弦[げん] 切れる";
    QTest::newRow("a table of counters")
        << "\t人\t本\t枚\n1\tひとり\tいっぽん\tいちまい\n2\tふたり\tにほん\tにまい\n"
           "5\tごにん\tごほん\tごまい"
        << "人[ひと] 本[ほん] 枚[まい] 一人[ひとり] 一本[いっぽん] 一枚[いちまい] 二人[ふたり] "
           "二本[にほん] 二枚[にまい] 五本[ごほん]";
    QTest::newRow("periods, of which the dictionary has some")
        << "1週間 いっしゅうかん one week\n2か月 にかげつ two months\nいちまん 10000"
        << "一週間[いっしゅうかん] か月[かげつ] 一万[いちまん]";
    QTest::newRow("of words that mean the same, those that learners know best")
        << "きく 듣다\nめ 눈" << "聞く 目";
    QTest::newRow("numbers with counters in kana")
        << "にじ 2시\nごじ 5시\nろくじ 6시\nくじ 9시\nにほん 두 자루\nごにん 다섯 명\nふたり 두 "
           "명\nいちど 한 "
           "번\n"
           "ひとつ 한 개\nはん 30분\nダース 12개"
        << "二時 五時 六時 九時 二本 二人 一度 一つ 半 ダース";
    QTest::newRow("numbers with counters in English")
        << "ごにん – five people\nじゅうにん – ten people\nさんさい – three years old\n"
           "ごさい: 5 years old\nにほん 2 (long things)\nさんがい 3rd floor\nいつか 5th\n"
           "にじ two o'clock\nにじゅう – twenty\nごせん – five thousand\n30,000 さんまん"
        << "二本 三階[さんがい] 五日 二時 二十";
    QTest::newRow("hours in kana without a meaning")
        << "にじ\nさんじ\nよじ\nごじ\nくじ" << "二時 三時 四時 五時 九時";
    QTest::newRow("people in kana without a meaning")
        << "ひとり\nふたり\nさんにん\nよにん\nごにん" << "一人 二人 三人 四人";
    QTest::newRow("counted words")
        << "ひとつき 한 달\nひとこと 한 마디\nいっぽ 한 걸음\nいわし 3마리\nれんが 2개"
        << "一月[ひとつき] 一言 一歩 いわし れんが";
    QTest::newRow("numbers with counters and their reading in brackets")
        << "明日5時(ごじ)に会いましょう。\n五人(ごにん)の家族です。"
        << "明日[あした] 時[じ] 会う 人[にん] 家族";
    QTest::newRow("kanji with both readings")
        << "水 물 수 スイ みず\n車 수레 차 シャ くるま\n手 손 수 シュ て\n海 바다 해 うみ カイ"
        << "水[みず] 車[くるま] 手[て] 海[うみ]";
    QTest::newRow("kanji with both readings in hiragana")
        << "水\tすい\tみず\t물\n日\tひ\tにち\t날\n川\tせん\tかわ\t강\n木\tもく\tき\t나무"
        << "水[みず] 日[ひ] 川[かわ] 木[き]";
    QTest::newRow("a kanji with its reading and another word")
        << "父\tちち\tおとうさん\t아버지\n母\tはは\tおかあさん\t어머니"
        << "父 お父さん 母 お母さん";
    QTest::newRow("names of readings") << "大 - big\nOn: ダイ, タイ\nKun: おお(きい)\n生\n음독: "
                                          "せい, しょう  훈독: い(きる)\n大人 (おとな)"
                                       << "大きい 生きる 大人";
    QTest::newRow("readings with a mark before their end")
        << "読\tドク、トク\tよ.む\t읽을 독\n赤 セキ あか・い\n学 ガク まな-ぶ\n見 ケン "
           "み・る、み・える\n"
           "上 ジョウ うえ・あげる"
        << "読む 赤[あか] 赤い 学ぶ 見る 見える 上 上げる";
    QTest::newRow("all readings of a dictionary")
        << "悪 bad\nOn: アク、オ\nKun: "
           "わる.い、わる-、あ.し、にく.い、ああ\n雨\tウ\tあめ、あま-、-さめ\train"
        << "悪い 悪し 雨";
    QTest::newRow("kanji with verbs whose readings are as short as those in compounds")
        << "聞\tブン\tき(く)\tto hear\n待\tタイ\tま(つ)\tto wait\n着\tチャク\tき(る)\tto wear\n"
           "建\tケン\tた(てる)\tto build\n熱\tネツ\tあつ(い)\thot\n変\tヘン\tか(える)\tto change\n"
           "新\tシン\tあたら(しい)\tnew\n上\tジョウ\tうえ、あ(がる)\tup\n二\tニ\tふた(つ)\ttwo"
        << "聞く 待つ 着る 建てる 熱い 変える 新しい 上[うえ] 上がる 二 二つ";
    QTest::newRow("the same without marks, and in Korean")
        << "買 バイ かう buy\n速 ソク はやい fast\n着 입을 착 きる チャク\n会 かい あう meet"
        << "買う 速い 着る 会う";
    QTest::newRow("kanji that are nouns with short readings")
        << "田 デン た rice field\n名\tメイ\tな\tname\n野 や の field\n金 キン・コン かね "
           "money\n先 セン さき before\n答 トウ こたえ answer"
        << "田[た] 名[な] 野[の] 金[かね] 先[さき] 答え";
    QTest::newRow("verbs with the other reading of their kanji")
        << "聞く / きく / ブン / to hear\n書く / かく / ショ / to write" << "聞く 書く";
    QTest::newRow("names of readings in each row")
        << "聞 音：ブン 訓：き・く\n買 音：バイ 訓：か・う\n田 音：デン 訓：た"
        << "聞く 買う 田[た]";
    QTest::newRow("all readings of a kanji in brackets")
        << "買（バイ、かう）buy\n山（サン、やま）mountain\n本（ホン、もと）book"
        << "買う 山[やま] 本[ほん]";
    QTest::newRow("kanji with a reading and a compound")
        << "読 ドク 読書\n話 ワ 会話\n食\nショク\nた.べる\n食事" << "読書 会話 食べる 食事";
    QTest::newRow("katakana beside a kanji")
        << "卵、パン、りんご\n靴、シャツ、ぼうし\nいすとつくえ\nえんぴつ\n国\nタイ\nドイツ"
        << "卵 パン りんご 靴 シャツ 帽子 椅子 机 鉛筆 国 タイ ドイツ";
    QTest::newRow("numbers behind")
        << "いち 1\nに 2\nさん(산) 3\nし・よん 4\n4 - yon/shi (よん/し)\nご(고) 5\nく 9"
        << "一 二 三 四 五 九";
    QTest::newRow("numbers with both readings")
        << "1 (いち)\n2 (に)\n3 (さん)\n4 (よん/し)\n7 なな / しち\n9 きゅう（く）"
        << "一 二 三 四[よん] 七[なな] 九[きゅう]";
    QTest::newRow("numbers in order with both readings")
        << "3 さん\n4 よん / し\n5 ご\n6 ろく\n7 しち・なな" << "三 四[よん] 五 六 七[なな]";
    QTest::newRow("numbers behind their romaji")
        << "いち (ichi) - 1\nに (ni) - 2\nご go 5\n6 = ろく (roku)" << "一 二 五 六";
    QTest::newRow("short vowels, as in romaji")
        << "ありがと - thank you\nこひ - coffee\nらめん - noodles"
        << "ありがとう コーヒー ラーメン";
    QTest::newRow("larger numbers") << "にじゅう\t20\nひゃく 100\n1,000 せん" << "二十 百 千";
    QTest::newRow("counters in kanji")
        << "～本 자루\n～杯 잔\n～人 명" << "本[ほん] 杯[はい] 人[にん]";
    QTest::newRow("counters, prefixes and suffixes with their reading")
        << "～軒\tけん\tcounter for houses\n～時\tじ\to'clock\n新～\tしん\tnew\n"
           "毎\tまい\tevery\n店\tてん\tstore\n人\tじん\t~인\n～月 (がつ) month\n～国 こく country"
        << "軒[けん] 時[じ] 新[しん] 毎[まい] 店[てん] 人[じん] 月[がつ] 国[こく]";
    QTest::newRow("rarer words that are written like the usual ones")
        << "入る to go in\n過ぎる to go by\n上る 올라가다\n被る wear (a hat)\n潜る dive\n"
           "今日 오늘날"
        << "入る[はいる] 過ぎる[すぎる] 上る[のぼる] 被る[かぶる] 潜る[もぐる] 今日[こんにち]";
    QTest::newRow("what is no word alone, with its reading")
        << "不～\tふ\tun-\n全\tぜん\tall\n猫\tねこ\tcat" << "不 全 猫";
    QTest::newRow("mistyped readings")
        << "猫\tねこ\tcat\n図書館\tとしょうかん\tlibrary\n大学\tたいがく\tuniversity\n"
           "住所\tじゅしょ\taddress\n犬\tいぬ\tdog"
        << "猫 図書館 大学[だいがく] 住所 犬";
    QTest::newRow("parts of the body") << "かお　め　みみ　はな　くち" << "顔 目 耳 鼻 口";
    QTest::newRow("rows without any context")
        << "きのう\nかんじ\nじぶん\nいえ\nせん\nかえる" << "昨日 漢字 自分 家 千 帰る";
    QTest::newRow("large kana for small ones, and long vowels as they sound")
        << "べんきよう - to study\nきつて\nりょおり\nせんせえ\nおおきい\nれんしゆうします"
        << "勉強 切手 料理 先生 大きい 練習";
    QTest::newRow("cries, which sound like words") << "おい！\n「おや！」" << "おい おや";
    QTest::newRow("proposals, which aren't misspelt")
        << "みよう 보자\nどうしよう 어떡해\nやろう！" << "見る どうしよう やる";
    QTest::newRow("misheard vowels and consonants")
        << "がっこ 학교\nせんせ 선생님\nたいがく 대학\nおねさん 언니\nりょこ 여행\nかき "
           "열쇠\nびょういん 미용실"
        << "学校 先生 大学 お姉さん 旅行 鍵 美容院";
    QTest::newRow("tables of the kana")
        << "あ い う え お\nか き く け こ\n\nさ sa し shi す su せ se "
           "そ so\nきゃ きゅ きょ\nアイウエオ\nひ fire\nき tree"
        << "火 木";
    QTest::newRow("times of day") << "9:00 午前 A.M.\n3:00 午後 P.M.\n4:00 午後 P.M."
                                  << "午前 午後";
    QTest::newRow("a verb said twice") << "行く行く！" << "行く";
    QTest::newRow("headings of a textbook")
        << "れい:\nこの ほんは たかいです。\n1 .\nかさ 2, 000えん\nどうし：\nかく\nよむ"
        << "例 この 本[ほん] 高い 傘 円 動詞 書く 読む";
    QTest::newRow("a list to be filled in")
        << "おくれる:\nくれる:\nすごす:\nわく:\nわかす:" << "遅れる くれる 過ごす 沸く 沸かす";
    QTest::newRow("part of another word") << "あめ: candyfloss\nみる: to see" << "雨 見る";
}

void TestWordLists::givesEachLineItsWord() {
    QFETCH(QString, text);
    QFETCH(QString, words);
    WordFinder finder(*learner_->app->session, ScanEntryMode::Text);
    const QStringList expected = words.split(' ', Qt::SkipEmptyParts);
    QSet<QString> found;
    for (const ExtractedWord &word : resultOf(finder.find({text})).words)
        found += expected.contains(word.term) ? word.term : word.term + '[' + word.reading + ']';
    QCOMPARE(found, QSet(expected.begin(), expected.end()));
}

/// Only an obsolete sense of まさか is an adverb: "indeed".
void TestWordLists::takesNoObsoleteMeaning() {
    WordFinder finder(*learner_->app->session, ScanEntryMode::Text);
    const auto found = resultOf(finder.find({"まさか！ まさか知らないとは。"})).words;
    QVERIFY(std::ranges::any_of(found, [](const ExtractedWord &word) {
        return word.term == "まさか" && word.inEntry.english.startsWith("no way");
    }));
}

void TestWordLists::takesMeaningOfList() {
    WordFinder finder(*learner_->app->session, ScanEntryMode::Text);
    const QString text =
        "～本 자루\n甘い lenient\nおちる - to fail (an exam)\nでんきをつける - to turn on\n"
        "高い 비싸다\nそば 500円\n私は手を洗う。 I wash my hands by every means I have";
    QMap<QString, EntryMeaning> found;
    for (const ExtractedWord &word : resultOf(finder.find({text})).words)
        found[word.term] = word.inEntry;
    QVERIFY(found["甘い"].english.startsWith("lenient"));
    QCOMPARE(found["甘い"].korean, "달다, 무르다");
    QVERIFY(found["落ちる"].english.startsWith("to fail"));
    QVERIFY(found["点ける"].english.startsWith("to turn on"));
    QVERIFY(found["本"].english.startsWith("counter for long"));
    QCOMPARE(found["本"].korean, "자루, 병");
    QCOMPARE(found["高い"].korean, "비싸다, 높다");
    QVERIFY(found["手"].english.startsWith("hand"));
    QVERIFY(found["そば"].english.startsWith("soba"));
}

void TestWordLists::tellsWhatIsOnlyAGuess_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("guesses");
    QTest::newRow("words that sound alike") << "はし\nねこ\nかがく" << "科学 箸";
    QTest::newRow("with their meaning") << "はし 다리\nねこ 고양이\nさんじ 3시\nひがし 동" << "";
    QTest::newRow("another meaning") << "かち 도보\nあたま 머리\nこし 허리" << "勝ち";
    QTest::newRow("words of neighbouring levels") << "かた\nまど\nいし" << "方 石";
    QTest::newRow("opposites") << "さむい→あつい\nつよい→よわい" << "暑い";
    QTest::newRow("a number that the dictionary lacks") << "ごかい 오층" << "誤解";
    QTest::newRow("another meaning than that of a usual word")
        << "はな 콧물\nうみ 고름\nへた 서투름" << "花 海";
    QTest::newRow("in sentences") << "はしをわたる。はしで たべる。なんですか。" << "";
    QTest::newRow("one word that sounds like two") << "にじが すきです。" << "二時";
    QTest::newRow("a less likely word") << "あみを はる。" << "張る";
    QTest::newRow("forms of verbs") << "te-form: たべて、のんで、いって" << "言う";
    QTest::newRow("forms of several verbs")
        << "うさぎは ねました。かったのは わたしです。" << "買う";
    QTest::newRow("letters of other words") << "ほしがきを たべる。" << "";
    QTest::newRow("words that only rare ones sound like")
        << "やまへ しばかりに いきました。明日もやる？" << "";
    QTest::newRow("choices of an exam")
        << "新聞を読みます。\n1しんぶん 2しんもん 3さんぶん 4にいぶん\nかぞくに あいました。\n"
           "①会いました\n②合いました\n③見いました"
        << "審問 分";
    QTest::newRow("a numbered list below a sentence")
        << "きょうの単語です。\n1 かさ 2 かぎ 3 くつ 4 ぼうし" << "";
    QTest::newRow("titles of lessons")
        << "第3課買い物\nりんご 사과\n제4과 병원 (病院)\nみかん 귤\nUnit 5\n店"
        << "買い物 病院 課";
    QTest::newRow("words of the day, which are no titles")
        << "Day 1 努力\nDay 2 約束\nDay 3 秘密" << "";
    QTest::newRow("a heading of words with their reading")
        << "動物\n犬 いぬ\n猫 ねこ\n馬 うま\n牛 うし" << "動物";
    QTest::newRow("a place, which isn't こうずけ") << "上野駅で待っています。" << "";
    QTest::newRow("rare single kanji") << "3泊した。学校へ行く。" << "泊";
}

void TestWordLists::tellsWhatIsOnlyAGuess() {
    QFETCH(QString, text);
    WordFinder finder(*learner_->app->session, ScanEntryMode::Text);
    QStringList guesses;
    for (const ExtractedWord &word : resultOf(finder.find({text})).words)
        if (isGuess(word)) guesses += word.term;
    QTEST(guesses.join(' '), "guesses");
}

/// The letters of a photo may be misread, as 許 for 庭, or only seem so, as 明日 for 明白. 人力 is
/// rarer than 入力, and 夫人 is meant if 天 is unclear.
void TestWordLists::findsWordsOfPhotographedList() {
    WordFinder finder(*learner_->app->session, ScanEntryMode::Image);
    const auto found = [&](const QStringList &lines, const QString &unclear = {}) {
        QStringList terms;
        for (const ExtractedWord &word : resultOf(finder.find(lines, unclear)).words)
            terms += word.term;
        terms.sort();
        return terms;
    };
    QCOMPARE(found({"きます\t입다", "明日\t내일", "許\tにわ\t정원", "人力\n天人"}, "天"),
        (QStringList{"人力", "夫人", "庭", "明日", "着る", "許"}));
    QCOMPARE(found({"待\tタイ\tま(つ)\tto wait", "買\tバイ\tか(う)\tto buy"}),
        (QStringList{"待つ", "買う"}));
    QCOMPARE(found({"れい:", "この本は", "1.", "かさ"}), (QStringList{"この", "例", "傘", "本"}));
}

QTEST_MAIN(TestWordLists)
#include "test_word_lists.moc"
