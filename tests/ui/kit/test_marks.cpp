#include "core/http/fake_http.h"
#include "avatar_cache.h"
#include "result_of.h"
#include "stage.h"
#include "word_detail_texts.h"
#include <QAccessible>
#include <QBuffer>
#include <QPainter>

class TestMarks : public QObject {
    Q_OBJECT
private slots:
    void init() { failOnWarnings(); }
    void theInitialIsALetterAsReadersSeeIt_data();
    void theInitialIsALetterAsReadersSeeIt();
    void onlyAPictureTakesThePlaceOfTheInitial_data();
    void onlyAPictureTakesThePlaceOfTheInitial();
    void aPictureIsFetchedOnce();
    void aDescribedAvatarIsReadWithoutItsInitial();
    void marksAreReadInTheLanguageOfTheMoment();
    void textsStartAtTheSameEdge();
    void aLetterOfAnotherFontMovesNoLine();
    void aParticleStaysWithItsWord_data();
    void aParticleStaysWithItsWord();
};

/// Avatars with a fake server.
struct Avatars : Stage {
    Avatars() : Stage("Item { }"), pictures(http, "http://quelta.test/") {
        engine.provide(pictures);
    }
    ~Avatars() { item.reset(); }

    void show(const QString &properties) {
        item.reset();
        QQmlComponent component(&engine);
        component.setData(
            "import Quelta.Kit\nQueltaAvatar { size: 40; " + properties.toUtf8() + "}", {});
        item.reset(qobject_cast<QQuickItem *>(component.create()));
        item->setParentItem(window.contentItem());
    }
    bool showsPicture() const { return find("avatar-picture")->property("there").toBool(); }
    QString initial() const {
        return find("avatar-initial")->isVisible()
            ? find("avatar-initial")->property("text").toString()
            : QString();
    }

    FakeHttp http;
    AvatarCache pictures;
};

void TestMarks::theInitialIsALetterAsReadersSeeIt_data() {
    QTest::addColumn<QString>("properties");
    QTest::addColumn<QString>("initial");
    QTest::newRow("of the nickname") << "nickname: 'jun'; email: 'minji@example.com'" << "J";
    QTest::newRow("of the address") << "nickname: ''; email: 'minji@example.com'" << "M";
    QTest::newRow("of nobody") << "" << "U";
    QTest::newRow("a family") << "nickname: '👩‍👩‍👧‍👦 Kim'"
                              << "👩‍👩‍👧‍👦";
    QTest::newRow("a letter and its accent") << "nickname: 'e\u0301mile'" << "E\u0301";
}

void TestMarks::theInitialIsALetterAsReadersSeeIt() {
    QFETCH(QString, properties);
    Avatars avatars;
    avatars.show(properties);
    QTEST(avatars.initial(), "initial");
}

/// A green square between two red areas.
static QByteArray picture(const char *format, QSize size = {300, 100}) {
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    QPainter(&image).fillRect(
        image.rect().adjusted(size.width() / 3, 0, -size.width() / 3, 0), Qt::green);
    QByteArray file;
    QBuffer buffer(&file);
    image.save(&buffer, format);
    return file;
}

/// A small file that decompresses to a huge image.
static QByteArray bomb() {
    QImage image(20000, 20000, QImage::Format_Mono);
    image.fill(0);
    QByteArray file;
    QBuffer buffer(&file);
    image.save(&buffer, "PNG");
    return file;
}

void TestMarks::onlyAPictureTakesThePlaceOfTheInitial_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<QByteArray>("body");
    QTest::addColumn<bool>("shown");
    QTest::newRow("PNG") << 200 << picture("PNG") << true;
    QTest::newRow("JPEG") << 200 << picture("JPEG", {3000, 1000}) << true;
    QTest::newRow("WebP") << 200 << picture("WEBP") << true;
    QTest::newRow("not found") << 404 << picture("PNG") << false;
    QTest::newRow("no picture") << 200 << QByteArray("<html>Sign in to the network</html>")
                                << false;
    QTest::newRow("nothing") << 200 << QByteArray() << false;
    QTest::newRow("too large for the memory") << 200 << bomb() << false;
}

void TestMarks::onlyAPictureTakesThePlaceOfTheInitial() {
    QFETCH(int, status);
    QFETCH(QByteArray, body);
    QFETCH(bool, shown);
    Avatars avatars;
    avatars.http.answer = [&](auto &) {
        return status == 200 ? HttpResponse{status, {}, body}
                             : throw HttpFailure(HttpResponse{status});
    };
    avatars.show("nickname: 'Jun'; avatarUrl: '/avatars/1'");
    QCOMPARE(avatars.initial(), "J");
    QCOMPARE(avatars.http.requests.first().path, "http://quelta.test/avatars/1");
    if (!shown) {
        QVERIFY(resultOf(avatars.pictures.fetch("/avatars/1")).isNull());
        QCOMPARE(avatars.initial(), "J");
        return;
    }
    QTRY_VERIFY(avatars.showsPicture());
    QTRY_COMPARE(avatars.initial(), "");
    const QImage seen = avatars.window.grabWindow();
    const auto green = [&](int x, int y) {
        return seen.pixelColor(x, y).green() > 200 && seen.pixelColor(x, y).red() < 60;
    };
    // cropped to the centre
    QVERIFY(green(20, 20) && green(2, 20) && green(37, 20));
    // transparent outside of the circle
    QCOMPARE(seen.pixelColor(2, 2), seen.pixelColor(100, 100));
}

void TestMarks::aPictureIsFetchedOnce() {
    Avatars avatars;
    avatars.http.answer = [](auto &) { return HttpResponse{200, {}, picture("PNG")}; };
    avatars.show("avatarUrl: 'https://pictures.test/1'");
    QTRY_VERIFY(avatars.showsPicture());
    avatars.show("avatarUrl: 'https://pictures.test/1'");
    QVERIFY(avatars.showsPicture());
    QCOMPARE(avatars.http.requests.size(), 1);
    avatars.item->setProperty("avatarUrl", "https://pictures.test/2");
    QVERIFY(!avatars.showsPicture());
    QTRY_VERIFY(avatars.showsPicture());
    QCOMPARE(avatars.http.requests.last().path, "https://pictures.test/2");
}

void TestMarks::aDescribedAvatarIsReadWithoutItsInitial() {
    Avatars avatars;
    avatars.show("nickname: 'Jun'; text: 'Change the picture'; enabled: true");
    const auto *read = QAccessible::queryAccessibleInterface(avatars.item.get());
    QCOMPARE(read->role(), QAccessible::Button);
    QCOMPARE(read->text(QAccessible::Name), "Change the picture");
    QCOMPARE(read->childCount(), 0);
}

void TestMarks::marksAreReadInTheLanguageOfTheMoment() {
    Stage stage("LeechMark { size: 20 }");
    const auto *read = QAccessible::queryAccessibleInterface(stage.item.get());
    stage.texts.setLocale(AppLocale::en);
    QCOMPARE(read->text(QAccessible::Name), "Leech");
    stage.texts.setLocale(AppLocale::ko);
    QCOMPARE(read->text(QAccessible::Name), WordDetailTexts(stage.texts).leech());
    QVERIFY(read->text(QAccessible::Name) != "Leech");
}

/// Also names in Hebrew or Arabic, which would be far from their icon and back button otherwise.
void TestMarks::textsStartAtTheSameEdge() {
    Stage stage("Label { width: 400; text: 'מילים' }");
    QCOMPARE(stage.item->property("effectiveHorizontalAlignment").toInt(), int(Qt::AlignLeft));
}

void TestMarks::aLetterOfAnotherFontMovesNoLine() {
    Stage stage(
        "Row {"
        "Paragraph { width: 200; leading: 1.5; text: '단어 단어\\n단어' }"
        "Paragraph { width: 200; leading: 1.5; text: '단어 ｢단어｣\\n단어 𠮷' }"
        "}");
    const QImage seen = stage.window.grabWindow();
    const QRect twoLines(0, 0, 24, 42);
    QCOMPARE(seen.copy(twoLines.translated(200, 0)), seen.copy(twoLines));
}

void TestMarks::aParticleStaysWithItsWord_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<int>("lines");
    QTest::newRow("behind a bracket") << "장｣에서" << 1;
    QTest::newRow("behind a Japanese word") << "語를" << 1;
    QTest::newRow("another word") << "장｣ 에서" << 2;
}

/// Where there is hardly any room, a text is as many lines as it can be.
void TestMarks::aParticleStaysWithItsWord() {
    Stage stage("Paragraph { width: 1; wrapMode: Text.WordWrap }");
    QFETCH(QString, text);
    stage.item->setProperty("text", text);
    stage.window.grabWindow();
    QTEST(stage.item->property("lineCount").toInt(), "lines");
    QCOMPARE(stage.item->property("text"), text);
}

QTEST_MAIN(TestMarks)
#include "test_marks.moc"
