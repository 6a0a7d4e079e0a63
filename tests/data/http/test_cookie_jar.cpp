#include "data/http/cookie_jar.h"
#include "result_of.h"
#include <QtTest>

/// Refuses the entries that it is told to, and counts what changes.
struct Stubborn : MemoryStore {
    QString refused;
    int changes = 0;
    void check(const QString &key) const { if (key == refused) throw SecureStoreFailure("locked"); }
    Task<std::optional<QString>> read(QString key) override { check(key); co_return co_await MemoryStore::read(key); }
    Task<> write(QString key, QString value) override { ++changes; check(key); co_await MemoryStore::write(key, value); }
    Task<> remove(QString key) override { ++changes; check(key); co_await MemoryStore::remove(key); }
};

class TestCookieJar : public QObject {
    Q_OBJECT
    const QUrl words_{"https://api.quelta.example/v1/words"};

private slots:
    void keepsTheSessionAcrossRuns();
    void forgetsWhatItCannotReadOrNeedNotKeep();
    void triesAgainWhenTheKeychainIsLocked();
};

void TestCookieJar::keepsTheSessionAcrossRuns() {
    Stubborn secrets;
    {
        CookieJar jar(secrets);
        resultOf(jar.take(words_, {"access=a=1; Path=/; HttpOnly; Secure", "refresh=\"r, 2\"; Path=/v1/auth; Max-Age=1000; Secure", "gone=1; Max-Age=0"}));
        resultOf(jar.take(words_, {"all=3; Domain=quelta.example; Path=/"}));
    }
    QCOMPARE(secrets.values.keys(), QStringList({"cj..domains", "cj..index", "cj.api.quelta.example"}));
    secrets.changes = 0;
    CookieJar jar(secrets);
    QCOMPARE(resultOf(jar.header(words_)), "all=3; access=a=1");
    QCOMPARE(resultOf(jar.header(QUrl("https://api.quelta.example/v1/auth/refresh"))), "refresh=\"r, 2\"; all=3; access=a=1");
    QCOMPARE(resultOf(jar.header(QUrl("http://other.quelta.example/"))), "all=3");
    QCOMPARE(resultOf(jar.header(QUrl("http://api.quelta.example.evil.example/"))), "");
    QCOMPARE(secrets.changes, 0);
    resultOf(jar.deleteAll());
    QVERIFY(secrets.values.isEmpty());
    QCOMPARE(resultOf(jar.header(words_)), "");
}

void TestCookieJar::forgetsWhatItCannotReadOrNeedNotKeep() {
    Stubborn secrets;
    secrets.values = {{"cj..index", "api.quelta.example\nold.example\nodd.example"},
                      {"cj.api.quelta.example", "access=1; domain=api.quelta.example; path=/"},
                      {"cj.old.example", "old=1; expires=Mon, 01-Jan-2024 00:00:00 GMT; domain=old.example; path=/"},
                      {"cj.odd.example", "\x01\x02"}};
    CookieJar jar(secrets);
    QCOMPARE(resultOf(jar.header(words_)), "access=1");
    QTRY_COMPARE(secrets.values.keys(), QStringList({"cj..index", "cj.api.quelta.example"}));
}

void TestCookieJar::triesAgainWhenTheKeychainIsLocked() {
    Stubborn secrets;
    secrets.values = {{"cj..index", "api.quelta.example"}, {"cj.api.quelta.example", "access=1; domain=api.quelta.example; path=/"}};
    secrets.refused = "cj..index";
    CookieJar jar(secrets);
    QVERIFY_THROWS_EXCEPTION(SecureStoreFailure, resultOf(jar.header(words_)));
    secrets.refused.clear();
    QCOMPARE(resultOf(jar.header(words_)), "access=1");

    secrets.refused = "cj.api.quelta.example";
    QVERIFY_THROWS_EXCEPTION(SecureStoreFailure, resultOf(jar.deleteAll()));
    QCOMPARE(resultOf(jar.header(words_)), "");
    secrets.refused.clear();
    resultOf(jar.deleteAll());
    QVERIFY(secrets.values.isEmpty());  // nobody is signed in at the next start
}

QTEST_GUILESS_MAIN(TestCookieJar)
#include "test_cookie_jar.moc"
