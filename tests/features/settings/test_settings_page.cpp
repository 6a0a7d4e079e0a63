#include "config/settings.h"
#include "data/local/error_log.h"
#include "learner.h"
#include <QClipboard>

class TestSettingsPage : public QObject {
    Q_OBJECT
private slots:
    void allRowsNavigate();
    void romajiSettingIsOnlyForEnglish();
    void showsNicknameOfAnotherDevice();
    void sevenPressesOpenErrorLog();
};

/// By keyboard, and back to the same row.
void TestSettingsPage::allRowsNavigate() {
    DevServer server;
    Learner learner(server, Demo);
    learner.app->router.go("/settings");
    QVERIFY(learner.sees("settings-about"));
    QStringList led;
    while (!led.contains("/settings/danger-zone")) {
        learner.pressKey(Qt::Key_Tab);
        const QString row = learner.window.activeFocusItem()->objectName();
        if (!row.startsWith("settings-")) continue;
        QVERIFY2(!led.contains(row), "the last row is out of reach");
        learner.pressKey(Qt::Key_Return);
        if (learner.location() != "/settings") led += learner.location();
        led += row;
        learner.app->router.back();  // also closes open sheets
        QTRY_COMPARE(learner.location(), "/settings");
        QTRY_COMPARE(learner.window.activeFocusItem()->objectName(), row);
    }
    QVERIFY(led.size() > 20);
}

void TestSettingsPage::romajiSettingIsOnlyForEnglish() {
    DevServer server;
    server.addAccount("a@b.c", "kotoba42");
    Learner learner(server);
    QVERIFY(learner.comeIn("a@b.c", "kotoba42"));
    learner.app->router.go("/settings");
    QVERIFY(learner.sees("settings-language-row"));
    QVERIFY(!learner.find("settings-romaji-kana-row"));
    learner.press("settings-language-row");
    learner.press("settings-language-en");
    learner.press("settings-romaji-kana-row");
    QTRY_VERIFY(!learner.app->settings->romajiKanaEnabled());
    learner.press("settings-language-row");
    learner.press("settings-language-ko");
    QTRY_VERIFY(!learner.find("settings-romaji-kana-row"));
    QVERIFY(learner.app->settings->romajiKanaEnabled());
}

void TestSettingsPage::showsNicknameOfAnotherDevice() {
    DevServer server;
    Learner learner(server, Demo);
    for (const QString nickname : {"Mina", "Mina Kim"}) {
        server.rows("update accounts set nickname = :name", {{"name", nickname.toStdString()}});
        learner.app->router.go("/settings");
        QTRY_COMPARE(learner.textOf("settings-account-card"), nickname);
        learner.app->router.go("/words");
    }
}

void TestSettingsPage::sevenPressesOpenErrorLog() {
    DevServer server;
    server.addAccount("a@b.c", "kotoba42");
    Learner learner(server);
    QVERIFY(learner.comeIn("a@b.c", "kotoba42"));
    const auto open = [&] {
        learner.app->router.go("/settings");
        learner.app->router.push("/settings/about");
        for (int i = 0; i < 6; ++i) learner.press("settings-app-version");
        QCOMPARE(learner.location(), "/settings/about");
        learner.press("settings-app-version");
        QCOMPARE(learner.location(), "/settings/error-log");
    };
    open();
    QVERIFY(learner.sees("error-log-empty"));
    QVERIFY(!learner.find("error-log-copy-button")->isEnabled());
    for (const char *failure : {"HTTP 503", "HttpFailure.connectionError"})
        learner.app->errorLog.write(failure).detach();
    open();
    QVERIFY(learner.textOf("error-log-entry-0").endsWith("Z HttpFailure.connectionError"));
    learner.press("error-log-copy-button");
    QCOMPARE(QGuiApplication::clipboard()->text(),
        learner.textOf("error-log-entry-0") + "\n" + learner.textOf("error-log-entry-1"));
}

QTEST_MAIN(TestSettingsPage)
#include "test_settings_page.moc"
