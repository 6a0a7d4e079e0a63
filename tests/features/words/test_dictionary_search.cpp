#include "assistive_technology.h"
#include "config/settings.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "data/repositories/word_repository.h"
#include "features/words/form/word_create.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"
#include "stt_texts.h"
#include "word_form_texts.h"
#include <QClipboard>

/// Requests to the dictionary and their results.
class TestDictionarySearch : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void searchesOnlyForWords_data();
    void searchesOnlyForWords();
    void findsTextsWithDigits();
    void showsTenFirst();
    void findsEnglishThatCouldBeKana_data();
    void findsEnglishThatCouldBeKana();
    void findsRomajiAsInBooks_data();
    void findsRomajiAsInBooks();
    void ownedWordsCannotBeAdded();
    void secondPressOnResultAddsNothing();
    void knowsWordsInOtherSpellings_data();
    void knowsWordsInOtherSpellings();
    void requestsMissingWordOnce();
    void tellsFailedRequestAfterThePageHasClosed();
    void showsWantedMeaning();
    void retriesFailedSearch();
    void dropsLateResponses();
    void lastSearchWins();
    void asksOnceForEachWriting();
    void followsTheLanguage();
    void showsRecognizedSpeech_data();
    void showsRecognizedSpeech();
    void insertsSpeechAtCursor();
    void convertsPastedRomajiBesideInvisibleMarks();

private:
    DictionarySearch &search() {
        return *learner_->app->router.tabStack(0)
                    .top()
                    ->item()
                    ->property("model")
                    .value<WordCreate *>()
                    ->search();
    }
    int rows() { return search().matches()->rowCount(); }
    DictionaryMatch match(int place) {
        return search().matches()->index(place).data(Qt::UserRole).value<DictionaryMatch>();
    }
    void look(const QString &typed) {
        learner_->type("word-search-input", typed);
        learner_->pressKey(Qt::Key_Return);
    }
    /// In the order of their arrival, since they are sent in parallel.
    QStringList asked() {
        QStringList questions;
        for (const auto &request : server_.requests("GET", "/v1/dictionary"))
            questions += QUrlQuery(QString::fromStdString(request.query))
                             .queryItemValue("q", QUrl::FullyDecoded);
        return questions.mid(qsizetype(before_));
    }
    WordFormTexts texts() { return WordFormTexts(learner_->app->texts); }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
    size_t before_ = 0;
};

void TestDictionarySearch::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->settings->language.set(AppLocale::en).detach();
    for (const char *term : {"西瓜", "辛い", "上がる"}) {
        const auto entry = server_.rows(
            "select id, reading from dictionary.entries "
            "where common and term = :term and reading <> 'つらい'",
            {{"term", term}})[0];
        const auto text = [&](const char *name) { return QString::fromStdString(entry[name]); };
        resultOf(learner_->app->session->service<WordRepository>().create(
            {.dictionaryEntryId = text("id"),
                .meaning = "known",
                .reading = text("reading"),
                .term = term}));
    }
}

void TestDictionarySearch::init() {
    failOnWarnings();
    server_.clearFaults();
    learner_->app->settings->romajiKana.set(true).detach();
    learner_->app->kit.notices.dismiss();
    learner_->app->router.go("/words");
    learner_->app->router.push("/words/create");
    before_ = server_.requests("GET", "/v1/dictionary").size();
}

void TestDictionarySearch::searchesOnlyForWords_data() {
    QTest::addColumn<QString>("typed");
    QTest::addColumn<bool>("convertsRomaji");
    QTest::addColumn<QString>("question");
    const auto row = [](const char *name, const char *typed, bool convertsRomaji,
                         const char *question) {
        QTest::newRow(name) << QString(typed) << convertsRomaji << QString(question);
    };
    row("the last n waits no longer", "hon", true, "ほん");
    row("katakana", "PAN", true, "パン");
    row("long vowels as in books", "arigatō", true, "ありがとう");
    row("blanks around it", "  taberu ", true, "たべる");
    row("English", "firefly", true, "firefly");
    row("English that begins as kana", "A cat", true, "A cat");
    row("a number", "3gatsu", true, "3がつ");
    row("no kana wanted", "neko", false, "neko");
    row("a number in English", "7 days", false, "7 days");
    row("only blanks", "  ", true, "nothing");
}

void TestDictionarySearch::searchesOnlyForWords() {
    QFETCH(QString, typed);
    QFETCH(bool, convertsRomaji);
    learner_->app->settings->romajiKana.set(convertsRomaji).detach();
    look(typed);
    QTRY_VERIFY(!search().state().searching);
    QFETCH(QString, question);
    const bool isAsked = question != "nothing";
    QVERIFY2(
        isAsked ? asked().contains(question) : asked().isEmpty(), qPrintable(asked().join(' ')));
}

/// As they are written beside their meanings, and on web pages.
void TestDictionarySearch::findsTextsWithDigits() {
    for (const auto &[typed, reading] : {std::pair{"3月", "さんがつ"}, {"３月", "さんがつ"},
             {"3월", "さんがつ"}, {"1人", "ひとり"}, {"2人", "ふたり"}}) {
        look(typed);
        QTRY_COMPARE(rows() ? match(0).entry.reading : QString(), reading);
    }
}

void TestDictionarySearch::showsTenFirst() {
    look("kou");
    QTRY_COMPARE(rows(), 10);
    learner_->press("word-search-more-button");
    QTRY_VERIFY(rows() > 20);
    QVERIFY(!learner_->find("word-search-more-button"));
    // starts another search after scrolling down
    QQuickItem *list = learner_->find("word-search-result-0")->parentItem()->parentItem();
    list->setProperty("contentY", 200);
    QSet<QString> seen;
    for (int i = 0; i < rows(); ++i) seen += match(i).key;
    QCOMPARE(seen.size(), rows());
    look("kou");
    QTRY_COMPARE(rows(), 10);
    QCOMPARE(list->property("contentY"), list->property("originY"));
    server_.injectFault({.path = "/v1/dictionary", .status = 200, .body = R"({"data":[]})"});
    learner_->press("word-search-more-button");
    QTRY_COMPARE(learner_->textOf("notice"), texts().searchMoreEmpty());
    QCOMPARE(rows(), 10);
}

void TestDictionarySearch::ownedWordsCannotBeAdded() {
    const auto mine = server_.rows(
        "select term, reading from words where userId = (select id from accounts where email = "
        "'a@b.c') limit 1");
    const ScreenReader reader;
    look(QString::fromStdString(mine[0]["term"]));
    QTRY_VERIFY(rows() > 0);
    QTRY_COMPARE(reader.announced, QStringList(QString("%1 words").arg(rows())));
    QTRY_VERIFY(match(0).owned);
    learner_->press("word-search-result-0");
    learner_->press("word-search-input");
    learner_->pressKey(Qt::Key_Down);
    QVERIFY(learner_->find("word-search-result-0")->findChild<QQuickItem *>()->hasActiveFocus());
    learner_->pressKey(Qt::Key_Return);
    QCOMPARE(learner_->textOf("word-form-term-input"), QString());
    QVERIFY(rows() > 0);
}

/// The first one fills in the form, which a later one sends.
void TestDictionarySearch::secondPressOnResultAddsNothing() {
    look("蝙蝠");
    QTRY_VERIFY(rows() > 0 && !search().state().searching);
    learner_->press("word-search-input");
    learner_->pressKey(Qt::Key_Down);
    for (int i = 0; i < 2; ++i) QTest::keyClick(&learner_->window, Qt::Key_Return);
    QCOMPARE(learner_->textOf("word-form-term-input"), "蝙蝠");
    const auto sent = [this] { return server_.requests("POST", "/v1/words").size(); };
    const size_t before = sent();
    QTest::qWait(300);
    QCOMPARE(sent(), before);
    QCOMPARE(learner_->location(), "/words/create");
}

void TestDictionarySearch::knowsWordsInOtherSpellings_data() {
    QTest::addColumn<QString>("typed");
    QTest::addColumn<QString>("owned");
    QTest::newRow("katakana") << "suika" << "すいか スイカ";
    QTest::newRow("one of two readings") << "辛い" << "からい";
    QTest::newRow("the other reading") << "つらい" << "";
    QTest::newRow("a writing that usually means another word") << "上る" << "あがる";
}

void TestDictionarySearch::knowsWordsInOtherSpellings() {
    QFETCH(QString, typed);
    look(typed);
    QTRY_VERIFY(rows() > 0 && !search().state().searching);
    const auto ownedReadings = [this] {
        QStringList owned;
        for (int i = 0; i < rows(); ++i)
            if (match(i).owned) owned += match(i).entry.reading;
        owned.removeDuplicates();  // there is also a card called スイカ
        return owned.join(' ');
    };
    QFETCH(QString, owned);
    QTRY_COMPARE(ownedReadings(), owned);
}

void TestDictionarySearch::requestsMissingWordOnce() {
    const ScreenReader reader;
    look("nunu nunu");
    QVERIFY(learner_->sees("word-search-no-results"));
    QTRY_COMPARE(reader.announced, QStringList("No dictionary results found."));
    learner_->press("word-search-more-button");
    QTRY_COMPARE(learner_->textOf("notice"), texts().searchMoreEmpty());
    learner_->pressTwice("word-search-request-button");
    QVERIFY(learner_->sees("word-search-requested"));
    const auto requests = server_.requests("POST", "/v1/dictionary/word-requests");
    QCOMPARE(requests.size(), 1u);
    QCOMPARE(requests[0].json()["term"], "nunu nunu");  // not in kana
}

void TestDictionarySearch::tellsFailedRequestAfterThePageHasClosed() {
    look("nununu");
    server_.injectFault({.path = "/v1/dictionary/word-requests",
        .delay = std::chrono::milliseconds(300),
        .status = 500});
    learner_->press("word-search-request-button");
    learner_->app->router.go("/words");
    QVERIFY(learner_->reads("notice", WordFormTexts(learner_->app->texts).requestWordFailed()));
    server_.clearFaults();
}

void TestDictionarySearch::findsEnglishThatCouldBeKana_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<int>("place");
    QTest::newRow("sea") << "海" << 0;
    QTest::newRow("hello") << "こんにちは" << 0;
    QTest::newRow("coffee") << "コーヒー" << 0;
    QTest::newRow("name") << "名前" << 0;  // before 嘗[なめ]
    QTest::newRow("go") << "行く" << 0;    // before 五
    QTest::newRow("sore") << "それ" << 0;  // before 痛い
}

void TestDictionarySearch::findsEnglishThatCouldBeKana() {
    QFETCH(QString, term);
    QFETCH(int, place);
    look(QTest::currentDataTag());
    QTRY_VERIFY(rows() > 0 && !search().state().searching);
    QCOMPARE(match(place).entry.term, term);
    const int before = rows();
    learner_->press("word-search-more-button");
    QTRY_VERIFY(search().state().widened);
    QVERIFY(rows() > before);
}

void TestDictionarySearch::findsRomajiAsInBooks_data() {
    QTest::addColumn<QString>("term");
    for (const auto &[typed, term] : {std::pair("onna", "女"), {"onnna", "女"}, {"minna", "みんな"},
             {"konnichiwa", "こんにちは"}, {"annai", "案内"}, {"doko", "どこ"},
             {"koohii", "コーヒー"}, {"yubinkyoku", "郵便局"}, {"tsuzuku", "続く"},
             {"okasan", "お母さん"}, {"kohi", "コーヒー"}, {"konichiwa", "こんにちは"},
             {"こんばんわ", "こんばんは"}, {"moshi moshi", "もしもし"},
             {"gomenasai", "ごめんなさい"}, {"kinyoubi", "金曜日"}, {"kinyobi", "金曜日"},
             {"honya", "本屋"}, {"konya", "今夜"}, {"imasu", "いる"}, {"iimasu", "言う"},
             {"eki wa doko desu ka", "駅"}, {"kyou wa samui", "今日"}, {"i love you", "愛してる"},
             {"see you", "またね"}, {"take care", "気をつけて"}, {"to use", "使う"},
             {"to delete", "消す"}, {"a name", "名前"}, {"chotto matte", "ちょっと"},
             {"tenin", "店員"}, {"hinan", "避難"}, {"one", "一"}, {"1000", "千"}, {"21", "二十一"}})
        QTest::newRow(typed) << term;
}

void TestDictionarySearch::findsRomajiAsInBooks() {
    QFETCH(QString, term);
    look(QTest::currentDataTag());
    QTRY_VERIFY(rows() > 0 && !search().state().searching);
    QCOMPARE(match(0).entry.term, term);
}

/// The main one stays beside it.
void TestDictionarySearch::showsWantedMeaning() {
    for (const auto &[typed, term, meaning] : {std::tuple("Expensive", "高い", "expensive, high"),
             {"breakfast", "朝", "morning, breakfast"}, {"how much", "どこ", "where, how much"},
             {"fun", "分", "minute"}, {"juppun", "十分", "10 minutes"},
             {"yonpun", "分", "minute"}}) {
        look(typed);
        QTRY_VERIFY(rows() > 0 && !search().state().searching);
        int place = 0;
        while (match(place).entry.term != term && place < rows()) ++place;
        QVERIFY2(
            match(place).entry.meaning.startsWith(meaning), qPrintable(match(place).entry.meaning));
    }
}

void TestDictionarySearch::retriesFailedSearch() {
    server_.injectFault({.path = "/v1/dictionary", .status = 500, .times = 1});
    look("taberu");
    learner_->press("word-search-retry-button");
    QTRY_VERIFY(rows() > 0);
    QVERIFY(!learner_->find("word-search-failed"));
}

void TestDictionarySearch::dropsLateResponses() {
    look("kaba");  // the learner doesn't have this word yet
    QTRY_VERIFY(rows() > 0);
    server_.injectFault(
        {.path = "/v1/dictionary", .delay = std::chrono::milliseconds(300), .times = 1});
    learner_->press("word-search-more-button");
    learner_->press("word-search-result-0");
    QTRY_VERIFY(!learner_->textOf("word-form-term-input").isEmpty());
    QTest::qWait(500);
    QCOMPARE(rows(), 0);
}

/// One can go on typing while a search runs.
void TestDictionarySearch::lastSearchWins() {
    server_.injectFault(
        {.path = "/v1/dictionary", .delay = std::chrono::milliseconds(300), .times = 1});
    look("ねこ");
    look("いぬ");
    QTRY_VERIFY(!search().state().searching);
    QTest::qWait(400);
    QCOMPARE(match(0).entry.term, "犬");
    QCOMPARE(learner_->textOf("word-search-input"), "いぬ");
}

void TestDictionarySearch::asksOnceForEachWriting() {
    const auto asked = [this] { return server_.requests("GET", "/v1/words/search").size(); };
    const size_t before = asked();
    look("辛い");  // からい, つらい and others
    QTRY_VERIFY(rows() > 2 && match(0).owned != match(1).owned);
    QCOMPARE(asked(), before + 1);
}

struct FakeEar : SttService {
    explicit FakeEar(SttResult heard) : heard(heard) {}
    Task<SttResult> transcribeOnce() override { co_return heard; }
    SttResult heard;
};

/// The results, and then the word that was chosen among them. What the learner writes stays.
void TestDictionarySearch::followsTheLanguage() {
    const auto speak = [this](AppLocale language) {
        learner_->app->settings->language.set(language).detach();
    };
    look("いぬ");
    QVERIFY(learner_->sees("word-search-result-0"));
    QVERIFY(match(0).entry.meaning.startsWith("dog"));
    speak(AppLocale::ko);
    QCOMPARE(match(0).entry.meaning, "개");
    learner_->press("word-search-result-0");
    QVERIFY(learner_->reads("word-form-meaning-input", "개"));
    speak(AppLocale::en);
    QVERIFY(learner_->reads("word-form-meaning-input", "dog"));
    learner_->type("word-form-meaning-input", "woof");
    speak(AppLocale::ko);
    QCOMPARE(learner_->textOf("word-form-meaning-input"), "woof");
    speak(AppLocale::en);
}

void TestDictionarySearch::showsRecognizedSpeech_data() {
    QTest::addColumn<int>("kind");
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("notice");
    const SttTexts stt(learner_->app->texts);
    QTest::newRow("a word") << 0 << "友だち" << QString();
    QTest::newRow("it may not listen") << 1 << QString() << stt.permissionDenied();
    QTest::newRow("it understood nothing") << 2 << QString() << stt.unavailable();
    QTest::newRow("it can't") << 3 << QString() << stt.unsupported();
}

void TestDictionarySearch::showsRecognizedSpeech() {
    QFETCH(int, kind);
    FakeEar ear(kind == 0 ? SttResult(SttText{"友だち"})
            : kind == 1   ? SttResult(SttPermissionDenied())
            : kind == 2   ? SttResult(SttUnavailable())
                          : SttResult(SttUnsupported()));
    DictionarySearch search(*learner_->app->session, ear, {});
    QString heard;
    connect(&search, &DictionarySearch::heard, this, [&](const QString &text) { heard = text; });
    search.listen();
    QTEST(heard, "text");
    QTEST(learner_->textOf("notice"), "notice");
}

void TestDictionarySearch::insertsSpeechAtCursor() {
    learner_->press("word-search-mic");  // it can't listen here
    learner_->type("猫");
    QCOMPARE(learner_->textOf("word-search-input"), "猫");
    learner_->type("word-search-input", "と会う");
    learner_->pressKey(Qt::Key_Home);
    emit search().heard("友だち");
    QCOMPARE(learner_->textOf("word-search-input"), "友だちと会う");
    QCOMPARE(learner_->find("word-search-input")->property("cursorPosition").toInt(), 3);
    QVERIFY(asked().isEmpty());  // the learner submits it
    learner_->type("word-search-input", "友だち");
    learner_->pressKey(Qt::Key_Return);
    QTRY_VERIFY(rows());
    emit search().heard("猫");  // the next word
    QCOMPARE(rows(), 0);        // the results were those of the former one
    QCOMPARE(learner_->textOf("word-search-input"), "猫");
    emit search().heard("舌");
    QCOMPARE(learner_->textOf("word-search-input"), "猫舌");
}

/// Texts from chats and web pages have such marks, which the field removes.
void TestDictionarySearch::convertsPastedRomajiBesideInvisibleMarks() {
    learner_->press("word-search-input");
    QGuiApplication::clipboard()->setText("\u200Eneko \u202E犬");
    QTest::keyClick(&learner_->window, Qt::Key_V, Qt::ControlModifier);
    QCOMPARE(learner_->textOf("word-search-input"), "ねこ 犬");
}

QTEST_MAIN(TestDictionarySearch)
#include "test_dictionary_search.moc"
