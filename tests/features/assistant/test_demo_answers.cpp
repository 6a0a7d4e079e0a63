#include "features/assistant/assistant_view_model.h"
#include "ready_to_ask.h"

/// The assistant in `./run --demo`, where the development server emulates a model that uses tools.
class TestDemoAnswers : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void repliesToTypicalQuestions_data();
    void repliesToTypicalQuestions();
    void understandsFollowUps();
    void explainsWordsAsTheSentenceHasThem();
    void saysThatALookupFailed();
    void looksUpAgainWhatFailed_data();
    void looksUpAgainWhatFailed();
    void addsWordsOfPreviousReply();
    void addsOnlyWhatIsAskedFor();
    void addsWordsOfEarlierMessages();
    void proposesWordbookAgain_data();
    void proposesWordbookAgain();

private:
    QString answerTo(const QString &question) {
        assistant().send(question);
        return replyTo(question);
    }
    QString replyTo(const QString &question);
    AssistantViewModel &assistant() {
        return learner_->app->session->service<AssistantViewModel>();
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestDemoAnswers::initTestCase() { learner_ = std::make_unique<Learner>(server_, Demo); }

QString TestDemoAnswers::replyTo(const QString &question) {
    TranscriptRow reply;
    const auto isAnswered = [&] {
        for (int i = 0; i < assistant().rows()->rowCount(); ++i) {
            const auto row =
                assistant().rows()->index(i, 0).data(Qt::UserRole).value<TranscriptRow>();
            if (row.kind == TranscriptRowKind::Reply && row.question == question) reply = row;
        }
        return !reply.id.isEmpty() && reply.status != ReplyStatus::Streaming &&
            !assistant().state().streaming;
    };
    if (!waitUntil(isAnswered)) return "no answer";
    return reply.status == ReplyStatus::Complete ? reply.text : reply.errorCode;
}

void TestDemoAnswers::repliesToTypicalQuestions_data() {
    QTest::addColumn<AiProvider>("provider");
    QTest::addColumn<AppLocale>("language");
    QTest::addColumn<QString>("question");
    QTest::addColumn<QString>("told");
    QTest::addColumn<int>("changes");
    for (const AiProvider provider : {AiProvider::openai, AiProvider::claude}) {
        const auto add = [&](AppLocale language, const char *question, const char *told,
                             int changes = 0) {
            QTest::addRow("%s: %s", qPrintable(labelOf(provider)), question)
                << provider << language << question << told << changes;
        };
        const auto says = [&](const QString &english, const QString &japanese) {
            add(AppLocale::en, qPrintable("How do you say " + english + " in Japanese?"),
                qPrintable("**" + japanese + "**"));
        };
        add(AppLocale::ko, "て형이 자꾸 섞여요", "音便");
        add(AppLocale::en, "How is 市場 read, しじば or いちば?", "never read しじば");
        add(AppLocale::en, "Is ねこ among my words?", "Already among your words");
        add(AppLocale::en, "What does ふられた mean?", "る (ふる) — ");  // 振る or 降る
        add(AppLocale::en, "そうなんだ", "I see");                       // not 遭難
        add(AppLocale::en, "あめがすきです。", "飴 (あめ) — ");          // or 雨
        says("thank you", "ありがとう");
        add(AppLocale::en, "What does sensei mean?", "teacher");
        add(AppLocale::ko, "약속이 일본어로 뭐야?", "**約束**");
        add(AppLocale::ko, "고양이 일본어로 뭐야?", "**猫**");
        says("frog", "蛙");  // sounds like 帰る
        says("watch", "時計");
        add(AppLocale::ko, "감은 일본어로 뭐예요?", "**柿**");  // no form of 감다
        add(AppLocale::ko, "\"강\"은 일본어로 뭐라고 해요?", "**川**");
        add(AppLocale::ko, "「猫舌」가 뭐예요?", "아직 저장하지 않은 단어예요");
        add(AppLocale::en, "はがいたい", "| **歯** | は |");
        add(AppLocale::ko, "かさ もった？", "짐작할 뿐이에요");
        add(AppLocale::ko, "一日に三回飲んでください", "| **一日** | いちにち |");
        add(AppLocale::en, "What does 3時に会いましょう mean?", "| **時** | じ | hour, o'clock |");
        add(AppLocale::en, "彼は「もう帰る」と言った", "| **帰る** |");
        add(AppLocale::en, "Make me a wordbook of what I keep getting wrong",
            "| Word | Meaning | Missed |", 9);
        add(AppLocale::ko, "어제 틀린 것들, 왜 헷갈렸는지 설명해줘", "| 단어 | 뜻 |");
        add(AppLocale::en, "What are my wordbooks?", "These are your wordbooks.");
        add(AppLocale::ko, "내년 시험은 언제야? 웹에서 찾아 줘", "첫 일요일");
        add(AppLocale::en, "What is the meaning of life?", "development server");
        add(AppLocale::en, "市場で魚を買った", "| **魚** |");  // doesn't ask how 市場 is read
        add(AppLocale::en, "How do you say to shop in Japanese?", "ショッピングする");
        add(AppLocale::en, "How do you say to quit in Japanese?", "- Read: やめる");  // not とめる
        says("a lot", "たくさん");  // no plot of land
        says("thanks", "ありがとう");
        says("go out", "出かける");
        says("makeup", "化粧");
        add(AppLocale::en, "How do you say alcohol in Japanese?", "- Read: おさけ");
        says("\"I'm full!\"", "お腹いっぱい");
        add(AppLocale::en, "How do you say “check, please” in Japanese?",
            "「お会計をお願いします」");
        says("boss", "上司");   // no company president
        says("cramp", "攣る");  // sounds like 蔓
        says("rain", "雨");     // though "to rain" is listed
        says("to go", "行く");  // no takeaway
        says("children", "子供");
        says("planes", "飛行機");  // no plans
        says("glasses", "眼鏡");
        says("to wait for", "待つ");
        says("to be cold", "寒い");
        add(AppLocale::ko, "차이다가 일본어로 뭐야?", "**振られる**");  // not 茶
        add(AppLocale::en, "How do you say me and my cat in Japanese?", "found no word");
        add(AppLocale::en, "What does なら mean?", "「なら」 — if");  // no oak
        add(AppLocale::ko, "〜しか 무슨 뜻이야?", "「しか」 — ～밖에");
        add(AppLocale::en, "What does ka mean at the end of a sentence?", "「か」 — makes a");
        add(AppLocale::en, "Difference between ni and made?", "- **まで** — until");
        says("no", "いいえ");  // not の
        add(AppLocale::en, "What does ka mean in nan desu ka?", "「か」 — makes a");
        add(AppLocale::en, "What does 今日は mean?", "**今日**");  // rather than こんにちは
        add(AppLocale::en, "What does yasui mean?", "**安い**");   // not "easy to"
        add(AppLocale::en, "What does toire wa doko desu ka mean?", "| **どこ** |");
        add(AppLocale::en, "What does arigato mean?", "**ありがとう**");
        add(AppLocale::ko, "wa가 뭐예요?", "「は」 — ～은/는");
        add(AppLocale::en, "How is しか read?", "**鹿**");
        add(AppLocale::ko, "깨끗하다가 일본어로 뭐예요?", "**綺麗**");
        add(AppLocale::ko, "또는 일본어로 뭐예요?", "**または**");  // not 또
        add(AppLocale::ko, "병기가 일본어로 뭐예요?", "**兵器**");  // 病気 is only read so
        says("this morning", "今朝");
        add(AppLocale::en, "What does 食べられない mean?", "〜られない: cannot");
        add(AppLocale::ko, "飲めなかった 무슨 뜻이에요?", "〜めなかった: ～할 수 없었다");
        add(AppLocale::en, "What does 忘れない mean?", "〜ない: not");
        add(AppLocale::en, "What does 行けない mean?", "**行く**");  // not いけない
        add(AppLocale::en, "What does 行けません mean?", "**行く**");
        add(AppLocale::en, "What does 知らない mean?", "**知る**");
        add(AppLocale::en, "What does 話せます mean?", "〜せます: can");
        add(AppLocale::en, "What does 会えなくて mean?", "〜えなくて: can't");
        says("stop", "止まる");                                              // beside やめて
        add(AppLocale::en, "How do you read 止める?", "- 止める (とめる)");  // beside やめる
        says("'to play'", "遊ぶ");
        says("light (not heavy)", "軽い");
        says("cold, as in the illness,", "風邪");
        add(AppLocale::en, "How do you say light?", "- 軽い (かるい) — not heavy");  // beside 電気
        add(AppLocale::en, "How do you say to wear a hat?", "**被る**");
        add(AppLocale::ko, "배(과일)는 일본어로 뭐예요?", "**梨**");  // no 海
        add(AppLocale::ko, "건너는 다리가 일본어로 뭐예요?", "**橋**");
        add(AppLocale::ko, "스미마센 무슨 뜻이에요?", "**すみません**");
        add(AppLocale::ko, "구두가 뭐예요?", "개발용 서버");    // Korean, though it sounds like 靴
        add(AppLocale::en, "iin desu ka", "is it all right?");  // no committee
        add(AppLocale::en, "What does あかん mean?", "Osaka for だめ");  // no form of 赤い
        add(AppLocale::en, "今日は仕事せなあかん", "Osaka for なければならない");  // no 缶
        add(AppLocale::en, "What does 行かなきゃ mean?", "〜なきゃ: must, have to");
        add(AppLocale::ko, "비싸다의 반대말은 일본어로 뭐야?", "개발용 서버");  // not 高い
        add(AppLocale::en, "Is お前 rude?", "That takes a real model.");
        add(AppLocale::en, "Why is は pronounced wa?", "development server");  // no leaf
        add(AppLocale::en, "Add 蝙蝠 and 鍾乳洞 to my words", "are yours", 2);
        add(AppLocale::en, "/hlep", "`/declined` refuses to answer");
        add(AppLocale::en, "// Prints a line\n/* twice */\nputs(line);", "development server");
        add(AppLocale::en, "/usr/share/dict\n/say Nothing.", "development server");
    }
}

void TestDemoAnswers::repliesToTypicalQuestions() {
    QFETCH(AiProvider, provider);
    QFETCH(AppLocale, language);
    QFETCH(QString, question);
    QFETCH(QString, told);
    readyToAsk(*learner_, provider);
    learner_->app->texts.setLocale(language);
    assistant().openNew();
    const QString answer = answerTo(question);
    QVERIFY2(answer.contains(told), qPrintable(answer));
    QTEST(int(assistant().state().changes.size()), "changes");
}

/// Each conversation has questions with what their replies tell.
void TestDemoAnswers::understandsFollowUps() {
    readyToAsk(*learner_);
    const std::pair<AppLocale, std::vector<std::pair<const char *, const char *>>> conversations[] =
        {{AppLocale::en,
             {{"What does はし mean?", "**箸**"}, {"No, I meant the other one", "**橋**"},
                 {"the edge", "**端**"}, {"How do I read that?", "- Read: はし"}}},
            {AppLocale::en,
                {{"How do you say light in Japanese?", "**電気**"},
                    {"No, I meant the adjective", "**軽い**"}, {"And hospital?", "**病院**"}}},
            {AppLocale::en,
                {{"How do you say right?", "**右**"}, {"How do I read that?", "- Read: みぎ"},
                    {"you are right", "Which one do you mean?"},
                    {"the correct one", "**正しい**"}}},
            {AppLocale::en,
                {{"How do you say light?", "**電気**"}, {"I meant a light bag", "**軽い**"}}},
            {AppLocale::en, {{"How do you say play?", "**遊ぶ**"}, {"a game", "**する**"}}},
            {AppLocale::en,
                {{"How do you say close?", "**閉める**"}, {"close the door", "**閉める**"}}},
            {AppLocale::en,
                {{"How do you say find?", "**見つける**"}, {"I found my key", "**見つける**"}}},
            {AppLocale::ko,
                {{"보다가 일본어로 뭐예요?", "**見る**"}, {"드라마를 봐요", "**見る**"}}},
            {AppLocale::ko, {{"눈이 일본어로 뭐예요?", "**目**"}, {"눈이 와요", "**雪**"}}},
            {AppLocale::ko,
                {{"사과가 일본어로 뭐예요?", "**りんご**"},
                    {"아니 미안하다는 뜻으로", "**謝罪**"}}},
            {AppLocale::en,
                {{"What does 帰る mean?", "父は七時ごろ"},
                    {"Another example, please", "遅く帰って"}, {"Another one", "no other example"},
                    {"Easier, please", "takes a real model"}}},
            {AppLocale::en,
                {{"献血と目薬と包帯の話", "**献血**"},
                    {"Add them without 献血", "**目薬**, **包帯**"},
                    {"without 目薬", "Confirm below, and **包帯** is yours."}}},
            {AppLocale::ko,
                {{"배가 일본어로 뭐야?", "**お腹**"}, {"과일 말이야", "**梨**"},
                    {"다른 거", "**船**"}, {"그럼 여자친구는?", "**彼女**"}}}};
    for (const auto &[language, exchanges] : conversations) {
        learner_->app->texts.setLocale(language);
        assistant().openNew();
        for (const auto &[question, told] : exchanges) {
            const QString answer = answerTo(question);
            QVERIFY2(answer.contains(told), qPrintable(question + ('\n' + answer)));
        }
    }
}

void TestDemoAnswers::explainsWordsAsTheSentenceHasThem() {
    readyToAsk(*learner_);
    learner_->app->texts.setLocale(AppLocale::en);
    const std::pair<const char *, QStringList> sentences[] = {
        {"5月5日は休みです", {"| **5月** | ごがつ | May |", "| **五日** | いつか | fifth"}},
        {"ペンを二本と本をください", {"counter for long", "| **本** | ほん | book |"}},
        {"二回目の手紙を二通書いた", {"ordinal number", "counter for messages"}},
        {"ゴミの分け方", {"| **方** | かた | method of"}},
        {"ある日、机の下にある本を見た", {"a certain", "| **下** | した |", "to exist"}},
        {"一時に会って、十分後に別れた", {"o'clock", "| **分** | ふん | minute"}},
        {"今、一時です", {"| **一時** | いちじ | one o'clock |"}},
        {"今 四時です", {"| **四時** | よじ | four o'clock |"}},
        {"いま にじはんです", {"| **二時** |", "| **半** |"}},
        {"今、よじです", {"| **四時** | よじ |"}}, {"今一時です", {"| **一時** | いちじ |"}},
        {"いま なんじですか", {"| **何時** | なんじ |"}},
        {"一時は水が一杯だった", {"at one time", "| full"}},
        {"水を一杯ください", {"| **一杯** | いっぱい | a cup"}},
        {"故障中のジム", {"| **中** | ちゅう | during", "| **ジム** | ジム | gym"}},
        {"靴下を二足、10日間の旅行に",
            {"| **足** | そく | counter", "| **十日間** | とおかかん |"}},
        {"明日はお休みです", {"| **お休み** | おやすみ | holiday"}},
        {"おい、金を借りて弁当を買おう",
            {"| **おい** | おい | hey", "| **お金** | おかね | money |", "| **お弁当** |"}},
        {"二限のあと、お客さんがお守りをくれた",
            {"| **お客さん** | おきゃくさん |", "| **お守り** | おまもり | charm"}},
        {"ソウルでオレはスイカとサケを食べた", {"Seoul", "| **俺** |", "watermelon", "salmon"}},
        {"ソウルのお祭りに行く", {"| Seoul", "| まつり | festival |"}},
        {"ワンピースを買った", {"| **ワンピース** |"}}, {"熱が38度あった", {"| **ある** |"}},
        {"朝食付き、露天風呂あり", {"あり | available, there is |"}},
        {"ごめん、遅れた", {"| I'm sorry"}}, {"ご飯大盛りで", {"| **大盛り** | おおもり |"}},
        {"別に爪切りたくない", {"| **別に** |", "| **爪** |", "| **切る** |"}},
        {"昔のモノはもういらない", {"| **物** |", "| **要る** |"}},
        {"電車はガラガラで、頭がガンガンする", {"| empty, raspy", "| throbbing"}},
        {"赤ちゃんがハイハイした", {"| creeping"}}, {"鉄棒で遊ぶ", {"horizontal bar"}},
        {"お疲れ、また明日", {"| thanks"}}, {"消しゴムのかすを捨てた", {"| dregs"}},
        {"お言葉と受験のお手本", {"| **言葉** |", "| **お手本** |"}},
        {"持ち物：水筒\n集合：8時", {"**持ち物**", "**水筒**", "**集合**", "**時**"}},
        {"What is the difference between 会う and 合う?", {"**会う**", "**合う**"}},
        {"What is the difference between らしい and みたい?", {"**らしい**", "**みたい**"}},
        {"What does かける mean in 電話をかける?", {"| **掛ける** |", "| **電話をかける** |"}}};
    for (const auto &[sentence, rows] : sentences) {
        assistant().openNew();
        const QString answer = answerTo(sentence);
        for (const QString &row : rows)
            QVERIFY2(answer.contains(row), qPrintable(row + '\n' + answer));
    }
    assistant().openNew();
    QVERIFY(!answerTo("はな").contains("はし"));  // 端, which sounds otherwise
    learner_->app->texts.setLocale(AppLocale::ko);
    assistant().openNew();
    answerTo("猫");
    learner_->app->texts.setLocale(AppLocale::en);  // the conversation keeps its language
    const QString answer = answerTo("What does 猫に会う mean?");
    QVERIFY2(answer.contains("| **猫** | ねこ | 고양이 |"), qPrintable(answer));
}

/// Rather than that there are no mistakes or wordbooks.
void TestDemoAnswers::saysThatALookupFailed() {
    readyToAsk(*learner_);
    learner_->app->texts.setLocale(AppLocale::en);
    assistant().openNew();
    for (const char *path :
        {"/v1/ai/quiz-mistakes", "/v1/ai/quiz-sessions", "/v1/wordbooks", "/v1/dictionary"})
        server_.injectFault({.method = "GET", .path = path, .status = 400});
    for (const char *question :
        {"Make me a wordbook of what I keep getting wrong", "Explain my mistakes",
            "What are my wordbooks?", "What does 蝙蝠 mean?", "蝙蝠が鍾乳洞にいる", "Add 蝙蝠"})
        QVERIFY2(answerTo(question).endsWith("Please ask again in a moment."), question);
    server_.clearFaults();
}

void TestDemoAnswers::looksUpAgainWhatFailed_data() { proposesWordbookAgain_data(); }

/// The connection was lost in the middle of the reply.
void TestDemoAnswers::looksUpAgainWhatFailed() {
    QFETCH(AiProvider, provider);
    readyToAsk(*learner_, provider);
    learner_->app->texts.setLocale(AppLocale::en);
    const QString question = "What does 蝙蝠 mean?";
    const auto loseConnection = [&] {
        assistant().openNew();
        server_.injectFault({.path = "/v1/dictionary", .status = 400});
        for (const char *path : {"/openai/v1/responses", "/claude/v1/messages"}) {
            server_.injectFault({.path = path, .times = 1});
            server_.injectFault({.path = path, .drop = dev::Fault::BeforeWork});
        }
        const QString failure = answerTo(question);
        server_.clearFaults();
        return failure;
    };
    QCOMPARE(loseConnection(), "engine.network");
    assistant().resend();
    const QString next = replyTo(question);
    QVERIFY2(next.contains("- Read: こうもり"), qPrintable(next));
    QCOMPARE(loseConnection(), "engine.network");
    const QString other = answerTo("What does 鍾乳洞 mean?");
    QVERIFY2(other.contains("- Read: しょうにゅうどう"), qPrintable(other));
}

void TestDemoAnswers::addsWordsOfPreviousReply() {
    readyToAsk(*learner_);
    learner_->app->texts.setLocale(AppLocale::en);
    assistant().openNew();
    answerTo("What does 蝙蝠 mean?");
    const QString answer = answerTo("Add it, please");
    QVERIFY2(answer.contains("is yours"), qPrintable(answer));
    QCOMPARE(assistant().state().changes.size(), 1);
    assistant().openNew();
    answerTo("蝙蝠が鍾乳洞の天井にいて、石灰岩の陰で一日中じっとしているのを見た。");
    const QString both = answerTo("Add them, please");
    QVERIFY2(both.contains("**蝙蝠**, **鍾乳洞**"), qPrintable(both));
    learner_->app->texts.setLocale(AppLocale::ko);
    assistant().openNew();
    answerTo("蝙蝠");
    QVERIFY(answerTo("단어장에 추가해 줘").contains("추가할게요"));
    learner_->app->texts.setLocale(AppLocale::en);
    assistant().openNew();
    answerTo("Explain my mistakes");  // a table without readings
    QVERIFY(answerTo("Add them, please").endsWith("are among your words already ✅"));
}

void TestDemoAnswers::addsOnlyWhatIsAskedFor() {
    readyToAsk(*learner_);
    const std::tuple<AppLocale, const char *, QStringList> requests[] = {
        {AppLocale::en, "Add them without 献血", {"目薬", "包帯"}},
        {AppLocale::en, "Add all but eye drops", {"献血", "包帯"}},
        {AppLocale::en, "Add the first two", {"献血", "目薬"}},
        {AppLocale::en, "Why not just add them?", {"献血", "目薬", "包帯"}},
        {AppLocale::en, "Please don't add them", {}}, {AppLocale::en, "Add them without 猫", {}},
        {AppLocale::ko, "첫 번째 것만 추가해 줘", {"献血"}},
        {AppLocale::ko, "첫 번째 거 추가해 줘", {"献血"}},
        {AppLocale::ko, "안약만 추가해 줘", {"目薬"}},
        {AppLocale::ko, "처음 두 개만 추가해 줘", {"献血", "目薬"}},
        {AppLocale::ko, "献血 빼고 추가해 줘", {"目薬", "包帯"}}};
    for (const auto &[language, request, terms] : requests) {
        learner_->app->texts.setLocale(language);
        assistant().openNew();
        answerTo("献血と目薬と包帯の話");
        const QString answer = answerTo(request);
        QStringList told;
        for (const char *term : {"献血", "目薬", "包帯"})
            if (answer.contains(term)) told += term;
        QVERIFY2(told == terms, qPrintable(request + ('\n' + answer)));
        QCOMPARE(assistant().state().changes.size(), terms.size());
    }
}

/// Though other questions came after them.
void TestDemoAnswers::addsWordsOfEarlierMessages() {
    readyToAsk(*learner_);
    const std::tuple<AppLocale, const char *, const char *, int> requests[] = {
        {AppLocale::en, "Add all the words of the mail",
            "**猫**, **いる** are among your words already", 4},
        {AppLocale::en, "Save everything but 蝙蝠 and 石灰岩", "**献血**, **鍾乳洞**", 2},
        {AppLocale::en, "Add it", "**猫** is among your words already", 0},
        {AppLocale::ko, "메일에 나온 단어 전부 추가해 줘",
            "**猫**, **いる**은(는) 이미 저장한 단어예요", 4},
        {AppLocale::ko, "石灰岩 빼고 다 추가해 줘", "**献血**, **蝙蝠**, **鍾乳洞**", 3},
        {AppLocale::ko, "기사에서 목록을 어떻게 추가해?", "개발용 서버", 0}};
    for (const auto &[language, request, told, changes] : requests) {
        learner_->app->texts.setLocale(language);
        assistant().openNew();
        answerTo("献血です。\n蝙蝠と猫が鍾乳洞にいます。\n石灰岩です。");
        answerTo("献血と目薬");
        answerTo("What does 猫 mean?");
        const QString answer = answerTo(request);
        QVERIFY2(answer.contains(told), qPrintable(request + ('\n' + answer)));
        QCOMPARE(assistant().state().changes.size(), changes);
    }
    assistant().openNew();
    answerTo("What does 蝙蝠 mean?");
    QCOMPARE(answerTo("메일에 나온 단어 전부 추가해 줘"), "어떤 단어를 추가할까요?");
}

void TestDemoAnswers::proposesWordbookAgain_data() {
    QTest::addColumn<AiProvider>("provider");
    for (const AiProvider provider : {AiProvider::openai, AiProvider::claude})
        QTest::newRow(qPrintable(labelOf(provider))) << provider;
}

/// The wordbook of the first time is there already.
void TestDemoAnswers::proposesWordbookAgain() {
    QFETCH(AiProvider, provider);
    readyToAsk(*learner_, provider);
    learner_->app->texts.setLocale(AppLocale::en);
    assistant().openNew();
    const auto isProposed = [&](const char *question) {
        const bool isAnnounced = answerTo(question).contains("Confirm below");
        return isAnnounced && !assistant().state().changes.isEmpty();
    };
    QVERIFY(isProposed("Make me a wordbook of what I keep getting wrong"));
    assistant().confirmChanges();
    QTRY_VERIFY(assistant().state().changes.isEmpty());
    QVERIFY(answerTo("Make me a wordbook of what I keep missing").contains("already"));
    QVERIFY(assistant().state().changes.isEmpty());
    server_.rows(
        "delete from wordbookWords where wordbookId in (select id from wordbooks where "
        "name = 'Words I keep missing')");
    QVERIFY(isProposed("Make me a wordbook of what I always get wrong"));
    server_.injectFault({.method = "GET", .path = "/v1/words/{id}", .status = 400});
    QVERIFY(answerTo("Make me a wordbook of what I miss").endsWith("ask again in a moment."));
    server_.clearFaults();
}

QTEST_MAIN(TestDemoAnswers)
#include "test_demo_answers.moc"
