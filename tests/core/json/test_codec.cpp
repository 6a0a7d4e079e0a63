#include "core/json/codec.h"
#include <QtTest>

enum class Colour { red, darkBlue, unknown };
WIRE_NAMES(Colour, "red", "dark_blue")

struct Inner {
    VALUE(Inner)
    FIELD(QString, text);
};

/// Has a field of each supported type.
struct Sample {
    VALUE(Sample)
    FIELD(DateTime, at);
    FIELD(bool, done);
    OPTIONAL(Inner, inner);
    FIELD(QList<Inner>, list);
    FIELD(Colour, new_);
    FIELD(int, number);
    FIELD(double, real);
    OPTIONAL(qint64, revision);
};
Q_DECLARE_METATYPE(Sample)

struct Counted {
    VALUE(Counted)
    int seen = 7;  // not declared as a field
    FIELD(int, first) = 0;
    FIELD(int, second) = 0;
};

static const QByteArray whole =
    R"({"at":"2026-03-01T09:00:00.000Z","done":true,"inner":{"text":"a"},"list":[{"text":"b"}],"new":"dark_blue",)"
    R"("number":3,"real":2.0,"revision":9007199254740993})";
static const Sample sample = {*DateTime::fromText("2026-03-01T09:00:00Z"), true, Inner{"a"},
    {{"b"}}, Colour::darkBlue, 3, 2, 9007199254740993};

class TestCodec : public QObject {
    Q_OBJECT
private slots:
    void roundTripsAllTypes();
    void acceptsLenientInput_data();
    void acceptsLenientInput();
    void rejectsInvalidInput_data();
    void rejectsInvalidInput();
    void neverEncodesUnknownValues();
};

void TestCodec::roundTripsAllTypes() {
    QVERIFY(decode<Sample>(parseJson(whole)) == sample);
    QCOMPARE(jsonBytes(encode(sample)), whole);
    QCOMPARE(jsonBytes(encode(Sample{.at = sample.at})),
        R"({"at":"2026-03-01T09:00:00.000Z","done":false,"inner":null,"list":[],"new":"red","number":0,"real":0.0,"revision":null})");
    QVERIFY(decode<Counted>(parseJson(R"({"first":1,"second":2})")) == (Counted{7, 1, 2}));
}

/// The JSON with one part replaced.
static QByteArray with(const char *part, const char *by) {
    if (!whole.contains(part)) qFatal("There is no %s", part);
    return QByteArray(whole).replace(part, by);
}

void TestCodec::acceptsLenientInput_data() {
    QTest::addColumn<QByteArray>("text");
    QTest::addColumn<Sample>("value");
    const auto row = [](const char *name, const QByteArray &text, auto change) {
        Sample value = sample;
        change(value);
        QTest::newRow(name) << text << value;
    };
    row("a fraction is cut off toward zero", with(R"("number":3)", R"("number":-2.9)"),
        [](auto &s) { s.number = -2; });
    row("whole number for a real one", with("2.0", "5"), [](auto &s) { s.real = 5; });
    row("greatest number", with("9007199254740993", "9223372036854775807"),
        [](auto &s) { s.revision = INT64_MAX; });
    row("missing", with(R"("inner":{"text":"a"},)", ""), [](auto &s) { s.inner.reset(); });
    row("null", with("9007199254740993", "null"), [](auto &s) { s.revision.reset(); });
    row("name of a later version", with("dark_blue", "green"),
        [](auto &s) { s.new_ = Colour::unknown; });
    row("other order, key of a later version",
        with(R"("done":true,)", "").chopped(1) + R"(,"later":[{}],"done":true})", [](auto &) {});
    row("half a character", with(R"("a")", R"("\\\ud83d \ud83d\ude00")"),
        [](auto &s) { s.inner->text = u"\\\uFFFD \U0001F600"_qs; });
    row("signs that only open something outside of texts",
        with(R"("a")", "\"\\\"" + QByteArray(1000, '{') + "\""),
        [](auto &s) { s.inner->text = "\"" + QString(1000, '{'); });
    row("no character at all", with(R"("a")", "\"a\xff\""),
        [](auto &s) { s.inner->text = u"a\uFFFD"_qs; });
}

void TestCodec::acceptsLenientInput() {
    QFETCH(QByteArray, text);
    QFETCH(Sample, value);
    QVERIFY(decode<Sample>(parseJson(text)) == value);
}

void TestCodec::rejectsInvalidInput_data() {
    QTest::addColumn<QByteArray>("text");
    QTest::addColumn<QByteArray>("failure");
    const auto row = [](QByteArray text, const char *failure) {
        QTest::newRow(failure) << text << QByteArray(failure);
    };
    row("", "JsonNullError: empty text");
    row(whole.chopped(1), "JsonFormatError: not JSON");
    row(with("2.0", "1e999"), "JsonFormatError: not JSON");
    row(whole.chopped(1) + R"(,"later":)" + QByteArray(100'000, '[') + QByteArray(100'000, ']') +
            "}",
        "JsonFormatError: nested too deeply");
    row("[]", "JsonTypeError: array where an object was expected");
    row(with(R"("done":true,)", ""), "JsonTypeError: null where a boolean was expected in done");
    row(with("true", "1"), "JsonTypeError: number where a boolean was expected in done");
    row(with(R"({"text":"b"})", R"({"text":7})"),
        "JsonTypeError: number where text was expected in text in list");
    row(with("2.0", R"("2")"), "JsonTypeError: string where a number was expected in real");
    row(with(R"("number":3)", R"("number":2147483648)"),
        "JsonFormatError: a number out of range in number");
    row(with("9007199254740993", "9223372036854775808"),
        "JsonFormatError: a number out of range in revision");
    row(with("9007199254740993", "-1e300"), "JsonFormatError: a number out of range in revision");
    row(with("2026-03-01T09", "2026-02-30T09"), "JsonFormatError: not a date in at");
}

void TestCodec::rejectsInvalidInput() {
    QFETCH(QByteArray, text);
    std::string failure;
    try {
        decode<Sample>(parseJson(text));
    } catch (const JsonTypeError &error) {
        failure = "JsonTypeError: " + error.reason;
    } catch (const JsonFormatError &error) {
        failure = "JsonFormatError: " + error.reason;
    } catch (const JsonNullError &error) { failure = "JsonNullError: " + error.reason; }
    QTEST(QByteArray::fromStdString(failure), "failure");
}

void TestCodec::neverEncodesUnknownValues() {
    QVERIFY_THROWS_EXCEPTION(NotEncodable, encode(Colour::unknown));
    QVERIFY_THROWS_EXCEPTION(NotEncodable, encode(std::nan("")));
}

QTEST_GUILESS_MAIN(TestCodec)
#include "test_codec.moc"
