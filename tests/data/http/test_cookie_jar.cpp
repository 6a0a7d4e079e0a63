#include "data/http/cookie_jar.h"
#include "full_disk.h"
#include "result_of.h"
#include <QTemporaryDir>
#include <QtTest>

/// Rejects keys with a certain prefix, and counts changes.
struct Stubborn : MemoryStore {
    QString refused;
    int changes = 0;
    void check(const QString &key) const {
        if (!refused.isEmpty() && key.startsWith(refused)) throw SecureStoreFailure("locked");
    }
    Task<std::optional<QString>> read(QString key) override {
        check(key);
        co_return co_await MemoryStore::read(key);
    }
    Task<> write(QString key, QString value) override {
        ++changes;
        check(key);
        co_await MemoryStore::write(key, value);
    }
    Task<> remove(QString key) override {
        ++changes;
        check(key);
        co_await MemoryStore::remove(key);
    }
};

/// The stored data of a device, with a new `CookieJar` for each run.
struct Device {
    Stubborn secrets;
    QTemporaryDir folder;
    Preferences preferences{folder.path()};
    std::optional<CookieJar> jar;

    Device() { restart(); }
    void restart() { jar.emplace(secrets, preferences, folder.path()); }
    QByteArray header(const QUrl &url) {
        resultOf(jar->opened());
        return jar->session()->header(url);
    }
    void take(const QUrl &url, const QList<QByteArray> &values,
        const QDateTime &time = QDateTime::currentDateTimeUtc()) {
        resultOf(jar->opened());
        jar->session()->take(url, values, time);
        resultOf(jar->save());
    }
};

class TestCookieJar : public QObject {
    Q_OBJECT
    const QUrl words_{"https://api.quelta.example/v1/words"};

private slots:
    void restoresSession();
    void wrongClockExpiresNoCookie_data();
    void wrongClockExpiresNoCookie();
    void cookiesExpire();
    void removesStaleEntries();
    void retriesWhenKeychainIsLocked();
    void newKeychainHoldsNoSession();
    void fullDiskRestoresNoEndedSession();
    void readOnlyDiskIsReported();
};

void TestCookieJar::restoresSession() {
    Device device;
    device.take(words_,
        {"access=a=1; Path=/; HttpOnly; Secure",
            "refresh=\"r, 2\"; Path=/v1/auth; Max-Age=1000; Secure", "gone=1; Max-Age=0"});
    device.take(
        words_, {"all=3; Domain=quelta.example; Path=/", "evil=1; Domain=other.example; Path=/"});
    QCOMPARE(device.secrets.values.keys(),
        QStringList({"cj..domains", "cj..index", "cj.api.quelta.example"}));
    device.secrets.changes = 0;
    device.restart();
    QCOMPARE(device.header(words_), "all=3; access=a=1");
    QCOMPARE(device.header(QUrl("https://api.quelta.example/v1/auth/refresh")),
        "refresh=\"r, 2\"; all=3; access=a=1");
    QCOMPARE(device.header(QUrl("http://other.quelta.example/")), "all=3");
    QCOMPARE(device.header(QUrl("http://api.quelta.example.evil.example/")), "");
    QCOMPARE(device.secrets.changes, 0);
    resultOf(device.jar->forget());
    QCOMPARE(device.header(words_), "");
    QTRY_VERIFY(device.secrets.values.isEmpty());
}

void TestCookieJar::wrongClockExpiresNoCookie_data() {
    QTest::addColumn<int>("days");
    QTest::newRow("right") << 0;
    QTest::newRow("ahead") << -400;
    QTest::newRow("behind") << 400;
}

/// Formats a date for HTTP headers.
static QByteArray date(const QDateTime &time) {
    return QLocale::c().toString(time, "ddd, dd MMM yyyy hh:mm:ss").toLatin1() + " GMT";
}

void TestCookieJar::wrongClockExpiresNoCookie() {
    QFETCH(int, days);
    const QDateTime server = QDateTime::currentDateTimeUtc().addDays(days);
    Device device;
    device.take(words_,
        {"a=1; Max-Age=900; Expires=" + date(server.addSecs(-5)),
            "b=2; Expires=" + date(server.addSecs(900)),
            "c=3; Expires=" + date(server.addSecs(-5))},
        server);
    QCOMPARE(device.header(words_), "a=1; b=2");
    device.restart();
    QCOMPARE(device.header(words_), "a=1; b=2");
    device.take(words_, {"d=4"}, server.addSecs(1000));
    QCOMPARE(device.header(words_), "d=4");
}

void TestCookieJar::cookiesExpire() {
    Cookies cookies;
    cookies.take(words_, {"a=1; Max-Age=1", "b=2; max-age=99999999999999999999"},
        QDateTime::currentDateTimeUtc());
    QCOMPARE(cookies.header(words_), "a=1; b=2");
    QTRY_COMPARE(cookies.header(words_), "b=2");
}

void TestCookieJar::removesStaleEntries() {
    Device device;
    device.secrets.values = {{"cj..index", "mine\napi.quelta.example\nodd.example"},
        {"cj.api.quelta.example", "access=1; domain=api.quelta.example; path=/"},
        {"cj.odd.example", "\x01\x02"}};
    resultOf(device.preferences.setText("stored_session", "mine"));  // of an earlier version
    device.restart();
    QCOMPARE(device.header(words_), "access=1");
    QTRY_COMPARE(device.secrets.values.keys(), QStringList({"cj..index", "cj.api.quelta.example"}));
    QFile session(device.folder.filePath("session"));
    QVERIFY(session.open(QFile::WriteOnly) && session.write("another") > 0);
    session.close();
    device.restart();
    QCOMPARE(device.header(words_), "");
    QTRY_VERIFY(device.secrets.values.isEmpty());
}

void TestCookieJar::retriesWhenKeychainIsLocked() {
    Device device;
    device.take(words_, {"access=1"});
    device.restart();
    device.secrets.refused = "cj..index";
    QVERIFY_THROWS_EXCEPTION(SecureStoreFailure, device.header(words_));
    device.secrets.refused.clear();
    QCOMPARE(device.header(words_), "access=1");

    device.secrets.refused = "cj.";
    resultOf(device.jar->forget());
    QCOMPARE(device.header(words_), "");
    device.secrets.refused.clear();
    device.restart();
    QCOMPARE(device.header(words_), "");
    QTRY_VERIFY(device.secrets.values.isEmpty());
}

/// Somebody has deleted it, having forgotten its password.
void TestCookieJar::newKeychainHoldsNoSession() {
    Device device;
    device.take(words_, {"access=1"});
    device.secrets.values.clear();
    device.restart();
    QCOMPARE(device.header(words_), "");
    QVERIFY(device.jar->holdsSession());  // until the server refuses the request
    resultOf(device.jar->forget());
    QVERIFY(!device.jar->holdsSession());
}

/// The keychain lies on the same disk.
void TestCookieJar::fullDiskRestoresNoEndedSession() {
    for (const bool anotherSignsIn : {false, true}) {
        Device device;
        device.take(words_, {"access=1"});
        device.secrets.refused = "cj.";
        {
            const FullDisk full;
            if (anotherSignsIn) {
                device.jar->begin()->take(words_, {"access=2"}, QDateTime::currentDateTimeUtc());
                QVERIFY_THROWS_EXCEPTION(SecureStoreFailure, resultOf(device.jar->save()));
            } else resultOf(device.jar->forget());
            device.jar.reset();
        }
        device.secrets.refused.clear();
        device.restart();
        QVERIFY(!device.jar->holdsSession());
        QCOMPARE(device.header(words_), "");
    }
}

/// The keychain pretends to have deleted the session.
void TestCookieJar::readOnlyDiskIsReported() {
    Device device;
    device.take(words_, {"access=1"});
    const QString file = device.folder.filePath("session");
    QVERIFY(QFile::remove(file) && QDir().mkdir(file));  // can't be written
    resultOf(device.jar->dontRestore());
    QVERIFY_THROWS_EXCEPTION(SecureStoreFailure, resultOf(device.jar->forget()));
    QVERIFY(!device.jar->holdsSession());
}

QTEST_GUILESS_MAIN(TestCookieJar)
#include "test_cookie_jar.moc"
