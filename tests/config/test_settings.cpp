#include "config/settings.h"
#include <QTemporaryDir>
#include <QtTest>

class TestSettings : public QObject {
    Q_OBJECT
private slots:
    void readsStoredValues_data();
    void readsStoredValues();
    void readsNumbers();
    void changesAtOnceAndPersists();
    void isAccessibleInQml();
};

void TestSettings::readsStoredValues_data() {
    QTest::addColumn<QString>("language");
    QTest::addColumn<QString>("theme");
    QTest::addColumn<QString>("keepOn");
    QTest::addColumn<bool>("english");
    QTest::addColumn<int>("mode");
    QTest::addColumn<bool>("on");
    QTest::newRow("chosen") << "en" << "dark" << "true" << true << int(ThemeMode::Dark) << true;
    QTest::newRow("unknown") << "ja" << "sepia" << "1" << false << int(ThemeMode::System) << false;
    QTest::newRow("empty") << "" << "" << "" << false << int(ThemeMode::System) << false;
}

void TestSettings::readsStoredValues() {
    QFETCH(QString, language);
    QFETCH(QString, theme);
    QFETCH(QString, keepOn);
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    preferences
        .change({{"settings_language", language}, {"settings_theme_mode", theme},
            {"settings_keep_screen_on", keepOn}})
        .detach();
    const Settings settings(preferences);
    QTEST(settings.language.value() == AppLocale::en, "english");
    QTEST(int(settings.themeMode.value()), "mode");
    QTEST(settings.keepScreenOn.value(), "on");
}

void TestSettings::readsNumbers() {
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    preferences
        .change({{"settings_listen_word_repeats", "3"}, {"settings_listen_meaning_repeats", "1.5"},
            {"settings_listen_gap_seconds", "2"}, {"settings_listen_speech_rate", "fast"},
            {"settings_tts_voice_en-US", "{}"}})
        .detach();
    const Settings settings(preferences);
    const ListenSettings &listen = settings.listen;
    QCOMPARE((QList{listen.sessionWordCount.value(), listen.wordRepeats.value(),
                 listen.meaningRepeats.value()}),
        (QList{20, 3, 1}));
    QCOMPARE((QList{listen.gapSeconds.value(), listen.speechRate.value()}), (QList{2.0, 0.45}));
    QCOMPARE(settings.voices.english.value(), std::nullopt);
}

void TestSettings::changesAtOnceAndPersists() {
    const QTemporaryDir folder;
    {
        Preferences preferences(folder.path());
        Settings settings(preferences);
        QSignalSpy changes(&settings.themeMode, &AnySetting::changed);
        settings.themeMode.set(ThemeMode::Dark).detach();
        QCOMPARE(settings.themeMode.value(), ThemeMode::Dark);
        QCOMPARE(changes.size(), 1);
    }
    Preferences preferences(folder.path());
    QCOMPARE(Settings(preferences).themeMode.value(), ThemeMode::Dark);
}

/// Only the property is accessible in QML.
void TestSettings::isAccessibleInQml() {
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    Settings settings(preferences);
    const std::tuple<AnySetting *, QVariant, QVariant> cases[] = {
        {&settings.themeMode, "system", "dark"}, {&settings.voices.word, "", "3"},
        {&settings.voices.word, "3", ""}, {&settings.romajiKana, true, false},
        {&settings.listen.wordRepeats, 1, 3}, {&settings.listen.gapSeconds, 1.0, 0.5}};
    for (const auto &[setting, before, next] : cases) {
        QCOMPARE(setting->property("value"), before);
        QVERIFY(setting->setProperty("value", next));
        QCOMPARE(setting->property("value"), next);
    }
    settings.themeMode.setProperty("value", "sepia");
    QCOMPARE(settings.themeMode.value(), ThemeMode::Dark);
    const Settings stored(preferences);
    QCOMPARE(stored.voices.word.value(), std::nullopt);
    QCOMPARE(stored.listen.wordRepeats.value(), 3);
}

QTEST_GUILESS_MAIN(TestSettings)
#include "test_settings.moc"
