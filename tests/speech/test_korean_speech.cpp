#include "speech/supertonic/korean_text.h"
#include "speech/supertonic/opset_imports.h"
#include "speech/supertonic/supertonic_model.h"
#include <QtTest>

class TestKoreanSpeech : public QObject {
    Q_OBJECT
private slots:
    void normalizesText_data();
    void normalizesText();
    void skipsUnknownCharacters() {
        QCOMPARE(textToIds("a가", std::vector<int64_t>(128, 7)).size(),
            size_t(sizeof "<ko>a.</ko>" - 1));
    }
    void encodesWav();
    void removesForeignOperators_data();
    void removesForeignOperators();
};

void TestKoreanSpeech::normalizesText_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("tidy");
    const QString greeting = "\u110B\u1161\u11AB\u1102\u1167\u11BC";
    const std::pair<QString, QString> cases[] = {{"", "."}, {"안녕 !", greeting + "!"},
        {"안녕", greeting + "."}, {"안녕…", greeting + "…"}, {"a—b/c", "a-b c."},
        {"\"\"\"\"a", "\"a."}, {"😀 a ♥", "a."}, {"e.g., me@home", "for example, me at home."},
        {"“a”", "\"a\""}};
    for (const auto &[text, tidy] : cases)
        QTest::newRow(qPrintable("'" + text + "'")) << text << "<ko>" + tidy + "</ko>";
}

void TestKoreanSpeech::normalizesText() {
    QFETCH(QString, text);
    QTEST(preprocessText(text), "tidy");
}

void TestKoreanSpeech::encodesWav() {
    const QByteArray wav = encodeWav16(std::array{1.5f, -2.0f, 0.5f, 0.99999f, NAN});
    QCOMPARE(wav.size(), 44 + 10);
    QCOMPARE(qFromLittleEndian<quint32>(wav.constData() + 4), 46u);
    const auto *samples = reinterpret_cast<const qint16 *>(wav.constData() + 44);
    QCOMPARE(
        QList<qint16>(samples, samples + 5), (QList<qint16>{32767, -32767, 16384, 32767, 32767}));
    QCOMPARE(encodeWav16({}).size(), 44);
}

void TestKoreanSpeech::removesForeignOperators_data() {
    QTest::addColumn<QByteArray>("model");
    QTest::addColumn<QByteArray>("kept");
    QTest::addColumn<QString>("failure");
    const QByteArray other(
        "\x08\x07\x15"
        "abcd",
        7),
        usual("\x42\x02\x10\x0d", 4),
        named(
            "\x42\x0b\x0a\x07"
            "ai.onnx\x10\x01",
            13),
        foreign("\x42\x05\x0a\x01x\x10\x01", 7);
    QTest::newRow("a foreign one between others")
        << other + usual + foreign + named << other + usual + named << "";
    QTest::newRow("none") << other + usual << other + usual << "";
    QTest::newRow("an unknown type")
        << QByteArray("\x0b\x00", 2) << QByteArray() << "unsupported wire type 3";
    QTest::newRow("a field that ends too early")
        << foreign.first(4) << QByteArray() << "truncated field";
    QTest::newRow("a number that ends too early")
        << QByteArray("\x80") << QByteArray() << "truncated varint";
    QTest::newRow("a number that doesn't end")
        << QByteArray(11, '\x80') << QByteArray() << "varint too long";
}

void TestKoreanSpeech::removesForeignOperators() {
    QFETCH(QByteArray, model);
    QString failure;
    try {
        QTEST(dropUnusedOpsetImports(model), "kept");
    } catch (const std::exception &thrown) { failure = thrown.what(); }
    QTEST(failure, "failure");
}

QTEST_APPLESS_MAIN(TestKoreanSpeech)
#include "test_korean_speech.moc"
