#include "l10n/texts.h"
#include "voice_labels.h"
#include <QTemporaryDir>
#include <QtTest>

class TestVoiceLabels : public QObject {
    Q_OBJECT
private slots:
    void namesStoredVoices_data();
    void namesStoredVoices();
};

void TestVoiceLabels::namesStoredVoices_data() {
    QTest::addColumn<QString>("character");
    QTest::addColumn<QString>("korean");
    QTest::addColumn<QStringList>("english");
    QTest::addColumn<QStringList>("inKorean");
    QTest::newRow("none") << "" << "" << QStringList{"System voice", "System voice"}
                          << QStringList{"기본 음성", "기본 음성"};
    QTest::newRow("named") << "8" << "F2" << QStringList{"Kasukabe Tsumugi", "Harin"}
                           << QStringList{"카스카베 츠무기", "하린"};
    QTest::newRow("numbered") << "3" << "F3" << QStringList{"Zundamon", "Female 3"}
                              << QStringList{"즌다몬", "여성 3"};
    QTest::newRow("numbered, male") << "10" << "M5" << QStringList{"Amehare Hau", "Male 5"}
                                    << QStringList{"아메하레 하우", "남성 5"};
    QTest::newRow("unknown") << "5" << "X9" << QStringList{"System voice", "System voice"}
                             << QStringList{"기본 음성", "기본 음성"};
}

void TestVoiceLabels::namesStoredVoices() {
    QFETCH(QString, character);
    QFETCH(QString, korean);
    const QTemporaryDir folder;
    Preferences preferences(folder.path());
    preferences.change({{"settings_voice_word", character}, {"settings_korean_voice", korean}})
        .detach();
    const VoiceSettings voices(preferences);
    Texts texts;
    const auto labels = [&](AppLocale locale) {
        texts.setLocale(locale);
        return QStringList{
            voiceLabel(texts, voices.word.value()), koreanVoiceLabel(texts, voices.korean.value())};
    };
    QTEST(labels(AppLocale::en), "english");
    QTEST(labels(AppLocale::ko), "inKorean");
}

QTEST_GUILESS_MAIN(TestVoiceLabels)
#include "test_voice_labels.moc"
