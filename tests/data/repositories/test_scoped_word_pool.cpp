#include "config/preferences.h"
#include "core/http/fake_http.h"
#include "core/json/codec.h"
#include "data/api/word.h"
#include "data/repositories/scoped_word_pool.h"
#include "result_of.h"
#include <QtTest>

class TestScopedWordPool : public QObject {
    Q_OBJECT
private slots:
    void loadsAllPages_data();
    void loadsAllPages();
    void loadsOnlyWhatIsNeededForChoice();
    void choosesFromAllOfLongWordbook();
};

void TestScopedWordPool::loadsAllPages_data() {
    QTest::addColumn<QString>("wordbook");
    QTest::addColumn<int>("claimed");  // total number of words according to the server
    QTest::addColumn<int>("words");    // number of existing words, in pages of two
    QTest::addColumn<int>("requests");
    QTest::newRow("all active words") << "" << 2 << 2 << 1;
    QTest::newRow("empty wordbook") << "b" << 0 << 0 << 1;
    QTest::newRow("full last page") << "b" << 4 << 4 << 2;
    QTest::newRow("three pages") << "b" << 5 << 5 << 3;
    QTest::newRow("fewer than named") << "b" << 9 << 4 << 3;
}

void TestScopedWordPool::loadsAllPages() {
    QFETCH(QString, wordbook);
    QFETCH(int, claimed);
    QFETCH(int, words);
    FakeHttp server;
    int given = 0;
    server.answer = [&](const HttpRequest &request) {
        WordListResponse page{.totalCount = claimed};
        if (!request.path.contains("offset=" + QByteArray::number(given) + '&'))
            throw HttpFailure(HttpResponse{400});
        for (int i = 0; i < 2 && given < words; ++i)
            page.words += WordResponse{.id = QString::number(given++)};
        return HttpResponse{.status = 200, .body = jsonBytes(encode(page))};
    };
    QueltaApiClient api(server);
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    WordRepository wordRepository(api, preferences, "mina");
    WordbookRepository wordbookRepository(api);

    const auto pool =
        resultOf(loadScopedWordPool(server, {wordbook}, wordRepository, wordbookRepository));
    QCOMPARE(pool.size(), words);
    for (int i = 0; i < words; ++i) QCOMPARE(pool[i].id, QString::number(i));
    QTEST(int(server.requests.size()), "requests");
}

/// Among 20,000 words, the server chooses.
void TestScopedWordPool::loadsOnlyWhatIsNeededForChoice() {
    FakeHttp server;
    server.answer = [](const HttpRequest &) {
        return HttpResponse{.status = 200, .body = jsonBytes(encode(WordListResponse()))};
    };
    QueltaApiClient api(server);
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    WordRepository words(api, preferences, "mina");
    WordbookRepository wordbooks(api);
    resultOf(loadWordsToChoose(server, {}, 20, words, wordbooks));
    QCOMPARE(server.requests.size(), 1);
    QVERIFY(server.requests[0].path.contains("limit=20&scope=active&sort=random"));
}

/// The server can't choose among the words of a wordbook.
void TestScopedWordPool::choosesFromAllOfLongWordbook() {
    FakeHttp server;
    server.answer = [](const HttpRequest &request) {
        const Json answer = request.path.contains("/words?")
            ? encode(WordListResponse())
            : encode(WordbookResponse{.wordCount = 2000});
        return HttpResponse{.status = 200, .body = jsonBytes(answer)};
    };
    QueltaApiClient api(server);
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    WordRepository words(api, preferences, "mina");
    WordbookRepository wordbooks(api);
    QSet<QByteArray> pages;
    for (int run = 0; run < 100; ++run) {
        server.requests.clear();
        resultOf(loadWordsToChoose(server, {"b"}, 20, words, wordbooks));
        QCOMPARE(server.requests.size(), 4);
        for (const HttpRequest &request : server.requests.sliced(1)) pages += request.path;
    }
    QCOMPARE(pages.size(), 10);
}

QTEST_GUILESS_MAIN(TestScopedWordPool)
#include "test_scoped_word_pool.moc"
