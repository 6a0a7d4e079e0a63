#include "native/sound/tts_voice.h"
#include <QtTest>

class TestTtsVoice : public QObject {
    Q_OBJECT
private slots:
    void selectsVoicesOfLanguage_data();
    void selectsVoicesOfLanguage();
};

void TestTtsVoice::selectsVoicesOfLanguage_data() {
    QTest::addColumn<QString>("language");
    QTest::addColumn<QStringList>("names");
    QTest::newRow("of a country") << "en-US"
                                  << QStringList{"us-mbrola-1", "English (America)",
                                         "English (America, New York City)"};
    QTest::newRow("of any country")
        << "EN"
        << QStringList{"us-mbrola-1", "English (America)", "English (America, New York City)",
               "English (Great Britain)"};
    QTest::newRow("without a country") << "ko" << QStringList{"Korean"};
    QTest::newRow("none") << "ko-KP" << QStringList{};
}

void TestTtsVoice::selectsVoicesOfLanguage() {
    const QString list =
        "Pty Language       Age/Gender VoiceName          File                 Other Languages\n"
        " 2  en-gb           --/M      English_(Great_Britain) gmw/en               (en 2)\n"
        " 5  en-us-nyc       --/M      English_(America,_New_York_City) gmw/en-US-nyc        \n"
        " 2  en-us           --/M      English_(America)  gmw/en-US            (en 3)\n"
        " 5  en-us           --/F      us-mbrola-1        mb/mb-us1            (en 8)\n"
        " 5  enm             --/M      Middle_English     gmw/enm              \n"
        " 5  ko              --/M      Korean             ko                   \n";
    QFETCH(QString, language);
    QStringList names;
    for (const TtsVoice &voice : selectableVoices(list, language)) names += voice.name;
    QTEST(names, "names");
}

QTEST_GUILESS_MAIN(TestTtsVoice)
#include "test_tts_voice.moc"
