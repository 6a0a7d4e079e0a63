#include "assistive_technology.h"
#include "host/ocr_service.h"
#include "l10n/texts.h"
#include "learner.h"
#include <QBuffer>
#include <QClipboard>
#include <QMimeData>

/// Scanning images for words.
class TestPhotoScan : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void findsWordsInPhoto_data();
    void findsWordsInPhoto();
    void explainsUnusablePictures_data();
    void explainsUnusablePictures();
    void namesUnknownFormat();
    void readsIncompleteFileAgain();
    void keepsTextWhenServerFails();
    void saysThatServerIsOutOfReach();
    void cancelsRecognition();
    void pastesAnotherPicture();
    void takesCopiedText();
    void findsWordDespiteMisreadLetter();
    void findsWordByItsMeaning();
    void findsWordsOfListInKana();
    void selectsNoMisreadWords();
    void tellsWhatServerCouldNotSplit();
    void tellsWhatWasNotReadInTime();
    void reportsRecognitionFailure();

private:
    static QUrl file(const QString &name) {
        return QUrl::fromLocalFile(QFINDTESTDATA("host/pictures/" + name));
    }
    static QByteArray contentsOf(const QUrl &file) {
        QFile device(file.toLocalFile());
        return device.open(QIODevice::ReadOnly) ? device.readAll() : QByteArray();
    }
    static QByteArray blank(int width, int height) {
        QImage white(width, height, QImage::Format_Mono);
        white.fill(1);
        QBuffer device;
        white.save(&device, "PNG");
        return device.data();
    }
    void scan(const QVariant &picture = {}) { learner_->app->router.go("/words/scan", picture); }
    bool says(const QString &sentence) const {
        return waitUntil([&] {
            return learner_->find("scan-nothing") &&
                learner_->find("scan-nothing")->property("title") == sentence;
        });
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
    std::unique_ptr<OcrService> recognition_;
};

void TestPhotoScan::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42", 0);
    learner_ = std::make_unique<Learner>(server_);
    recognition_ = std::make_unique<OcrService>(*learner_->app->platform.host);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestPhotoScan::init() {
    server_.clearFaults();
    learner_->app->router.go("/words");
}

void TestPhotoScan::findsWordsInPhoto_data() {
    QTest::addColumn<std::function<void(Learner &)>>("give");
    const auto way = [](const char *name, std::function<void(Learner &)> give) {
        QTest::newRow(name) << give;
    };
    way("chosen", [](Learner &learner) {
        learner.press("scan-gallery-button");
        learner.app->router.pop(file("sign.jpg"));
    });
    way("copied", [](Learner &learner) {
        auto *copied = new QMimeData;
        copied->setData("image/jpeg", contentsOf(file("sign.jpg")));
        QGuiApplication::clipboard()->setMimeData(copied);
        learner.press("scan-clipboard-button");
    });
    way("copied as a file", [](Learner &learner) {
        auto *copied = new QMimeData;
        copied->setUrls({file("sign.jpg")});
        QGuiApplication::clipboard()->setMimeData(copied);
        QVERIFY(learner.sees("scan-clipboard-button"));
        QTest::keySequence(&learner.window, QKeySequence::Paste);
    });
    way("dropped", [](Learner &learner) {
        learner.app->router.go("/words/scan", blank(800, 600));
        QVERIFY(learner.sees("scan-nothing"));
        // a program that ended after the drag gives no files
        for (const QList<QUrl> &files : {QList<QUrl>(), {file("sign.jpg"), file("photo.jpg")}}) {
            QMimeData dragged;
            dragged.setUrls(files);
            const QPoint place(600, 400);
            QDragEnterEvent enter(place, Qt::CopyAction, &dragged, Qt::LeftButton, {});
            QDropEvent drop(place, Qt::CopyAction, &dragged, Qt::LeftButton, {});
            for (QEvent *event : {static_cast<QEvent *>(&enter), static_cast<QEvent *>(&drop)})
                QCoreApplication::sendEvent(&learner.window, event);
        }
        QCOMPARE(learner.app->kit.notices.text(), "Only the first image is scanned");
    });
    way("brought along", [](Learner &learner) {
        learner.app->router.go("/words/scan", contentsOf(file("sign.jpg")));
    });
}

void TestPhotoScan::findsWordsInPhoto() {
    QFETCH(std::function<void(Learner &)>, give);
    scan();
    give(*learner_);
    // slow with the sanitizers
    QTRY_VERIFY(learner_->find("scan-source-button"));
    learner_->press("scan-source-button");
    QVERIFY(learner_->reads("scan-source-text", "右に曲がってください"));
    learner_->pressKey(Qt::Key_Escape);
    QVERIFY(learner_->sees("scan-word-tile-3"));
}

void TestPhotoScan::explainsUnusablePictures_data() {
    QTest::addColumn<QByteArray>("picture");
    QTest::addColumn<QString>("sentence");
    QTest::newRow("without text") << blank(800, 600) << "No Japanese text found";
    QTest::newRow("as large as a phone's") << blank(8160, 6120) << "No Japanese text found";
    QTest::newRow("larger than any photo")
        << blank(32768, 8) << "Couldn't read this image. Please try again.";
    QTest::newRow("no picture") << QByteArray("日本語")
                                << "Couldn't read this image. Please try again.";
}

void TestPhotoScan::explainsUnusablePictures() {
    QFETCH(QByteArray, picture);
    QFETCH(QString, sentence);
    scan(picture);
    QVERIFY(says(sentence));
    learner_->press("scan-input-change");
    QVERIFY(learner_->sees("scan-gallery-button"));
}

void TestPhotoScan::namesUnknownFormat() {
    scan(
        QByteArray("\0\0\0\x18"
                   "ftypheic\0\0\0\0mif1heic",
            24));
    QVERIFY(learner_->sees("scan-nothing"));
    QCOMPARE(learner_->find("scan-nothing")->property("message"),
        "HEIC files can't be read here. Save the image as JPEG or PNG first.");
}

void TestPhotoScan::readsIncompleteFileAgain() {
    const QByteArray sign = contentsOf(file("sign.jpg"));
    QTemporaryFile download;
    QVERIFY(download.open() && download.write(sign.first(300)) && download.flush());
    scan();
    learner_->press("scan-gallery-button");
    learner_->app->router.pop(QUrl::fromLocalFile(download.fileName()));
    QVERIFY(says("Couldn't read this image. Please try again."));
    QVERIFY(download.write(sign.sliced(300)) && download.flush());
    learner_->press("scan-retry-button");
    QVERIFY(learner_->sees("scan-add-button"));
}

void TestPhotoScan::keepsTextWhenServerFails() {
    server_.injectFault({.path = "/v1/words/existing-terms", .status = 500});
    scan(contentsOf(file("sign.jpg")));
    QVERIFY(says("Couldn't find words. Please try again."));
    server_.clearFaults();
    learner_->press("scan-retry-button");
    QVERIFY(learner_->sees("scan-add-button"));
}

void TestPhotoScan::saysThatServerIsOutOfReach() {
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    scan(contentsOf(file("sign.jpg")));
    QVERIFY(learner_->sees("scan-nothing"));
    QCOMPARE(learner_->find("scan-nothing")->property("message"),
        "Can't reach Quelta. Check your internet connection.");
    server_.clearFaults();
    learner_->press("scan-retry-button");
    QVERIFY(learner_->sees("scan-add-button"));
}

void TestPhotoScan::cancelsRecognition() {
    scan(contentsOf(file("photo.jpg")));
    QVERIFY(learner_->sees("scan-picture"));
    learner_->press("scan-cancel-button");
    QVERIFY(learner_->sees("scan-gallery-button"));
    scan(contentsOf(file("sign.jpg")));  // queued
    QVERIFY(learner_->sees("scan-add-button"));
}

void TestPhotoScan::pastesAnotherPicture() {
    auto *copied = new QMimeData;
    copied->setUrls({file("sign.jpg")});
    QGuiApplication::clipboard()->setMimeData(copied);
    scan(blank(800, 600));
    QVERIFY(learner_->sees("scan-nothing"));
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    QVERIFY(learner_->sees("scan-add-button"));
    learner_->press("scan-discard-button");
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->sees("scan-gallery-button"));
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    learner_->press("scan-add-button");
    QVERIFY(learner_->sees("scan-summary"));
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    QVERIFY(learner_->sees("scan-discard-button"));
}

void TestPhotoScan::takesCopiedText() {
    scan();
    QGuiApplication::clipboard()->setText("本を読む。");
    learner_->press("scan-clipboard-button");
    QVERIFY(learner_->comesTo("/words/scan-text"));
    QVERIFY(learner_->sees("scan-source-button"));
}

void TestPhotoScan::findsWordDespiteMisreadLetter() {
    recognition_.reset();
    QString text;
    learner_->app->platform.host->registerMethod("quelta/ocr", "recognize",
        [&](const QVariantMap &) { return QVariantList{QVariantMap{{"text", text}}}; });
    for (const auto &[read, meant] : {std::pair("味噌汗", "味噌汁"), {"約東", "約束"},
             {"雪\t천둥", "雷"}, {"百\twhite", "白"}}) {
        text = read;
        learner_->app->router.go("/words");
        scan(blank(80, 60));
        QVERIFY(learner_->reads("scan-word-tile-0", meant));
        QVERIFY(!learner_->find("scan-word-tile-1"));
    }
}

void TestPhotoScan::findsWordByItsMeaning() {
    recognition_.reset();
    learner_->app->platform.host->registerMethod("quelta/ocr", "recognize",
        [](const QVariantMap &) { return QVariantList{QVariantMap{{"text", "かみ\thair"}}}; });
    scan(blank(80, 60));
    QVERIFY(learner_->reads("scan-word-tile-0", "髪"));
}

/// Text recognition takes small kana for large ones, or finds both. A list tells むこう from 向く.
void TestPhotoScan::findsWordsOfListInKana() {
    recognition_.reset();
    learner_->app->platform.host->registerMethod(
        "quelta/ocr", "recognize", [](const QVariantMap &) {
            QVariantList lines;
            for (const char *word : {"しよくどう", "えんりょよ", "むこう", "いえ", "てがみ"})
                lines += QVariantMap{{"text", word}};
            return lines;
        });
    scan(blank(80, 60));
    QVERIFY(learner_->sees("scan-word-tile-0"));
    QStringList words;
    for (int i = 0; QObject *tile = learner_->find("scan-word-tile-" + QString::number(i)); ++i)
        words += tile->property("text").toString();
    words.sort();
    QCOMPARE(words.join(' '), "向こう 家 手紙 遠慮 食堂");
}

void TestPhotoScan::selectsNoMisreadWords() {
    recognition_.reset();
    QVariantMap line;
    learner_->app->platform.host->registerMethod(
        "quelta/ocr", "recognize", [&](const QVariantMap &) { return QVariantList{line}; });
    const auto selected = [&] {
        QStringList words;
        for (int i = 0; QObject *tile = learner_->find("scan-word-tile-" + QString::number(i)); ++i)
            if (tile->property("selected").toBool()) words += tile->property("text").toString();
        return words.join(' ');
    };
    const auto selectedIn = [&](const QString &text, const QString &unclear) {
        line = {{"text", text}, {"unclear", unclear}};
        learner_->app->router.go("/words");
        scan(blank(80, 60));
        return learner_->sees("scan-word-tile-0") ? selected() : "none found";
    };
    QCOMPARE(selectedIn("避難所の場所", ""), "場所 避難所");
    QCOMPARE(selectedIn("避難所の場所", "難"), "場所");
    QCOMPARE(selectedIn("席の場所", "席場"), "場所");  // is told by 所
    QCOMPARE(selectedIn("席の場所", "場所"), "席");
    QCOMPARE(selectedIn("避難所\tshelter", "難"), "避難所");
    QCOMPARE(selectedIn("裏\tthunder\n港\tharbor", ""), "港");
    QCOMPARE(selectedIn("席で宿顔をした", "顔"), "席");  // 宿題
    QCOMPARE(selectedIn("席で待つ\n耳欄", ""), "席");    // 耳栓
    QCOMPARE(selectedIn("席で待つ\nき", ""), "席");      // no 木
    QCOMPARE(selectedIn("번호\n計上\n席で待つ", "計上"), "席");
    QCOMPARE(selectedIn("裏\t천둥\n港\t항구", ""), "港");  // 裏 means 뒤
    // 出る is only a part of a misread word
    QCOMPARE(selectedIn("ばしょ\nあんぜん\nおおでぜい", ""), "場所 安全");
    // 失 isn't 矢, and 人力 rarer than 入力
    QCOMPARE(selectedIn("失\tlose\n休\n人力", ""), "人力");
    QCOMPARE(selectedIn("特急券 乗8,910", ""), "特急券");  // 乗 is only a part of a word
    learner_->press("scan-select-all");
    QCOMPARE(selected(), "特急券 乗");
}

void TestPhotoScan::tellsWhatServerCouldNotSplit() {
    recognition_.reset();
    QString text = "右に曲がってください";
    learner_->app->platform.host->registerMethod("quelta/ocr", "recognize",
        [&](const QVariantMap &) { return QVariantList{QVariantMap{{"text", text}}}; });
    server_.injectFault({.path = "/v1/dictionary/segment", .status = 500});
    scan(blank(80, 60));
    QVERIFY(says("Couldn't find words. Please try again."));
    text += "。\n出口";
    learner_->press("scan-retry-button");
    QVERIFY(learner_->reads("scan-word-tile-0", "出口"));
    QVERIFY(ScreenReader().read(learner_->window).contains("Couldn't check 1 word"));
}

void TestPhotoScan::tellsWhatWasNotReadInTime() {
    recognition_.reset();
    learner_->app->platform.host->registerMethod(
        "quelta/ocr", "recognize", [](const QVariantMap &) {
            return QVariantList{QVariantMap{{"text", "出口"}}, QVariantMap{{"isUnread", true}}};
        });
    scan(blank(80, 60));
    QVERIFY(learner_->reads("scan-word-tile-0", "出口"));
    QVERIFY(ScreenReader().read(learner_->window).contains("Couldn't check 1 word"));
}

void TestPhotoScan::reportsRecognitionFailure() {
    recognition_.reset();
    recognition_ = std::make_unique<OcrService>(*learner_->app->platform.host);
    qputenv("TESSDATA_PREFIX", "/nowhere");
    scan(contentsOf(file("sign.jpg")));
    QVERIFY(says("Japanese text recognition isn't installed"));
    qunsetenv("TESSDATA_PREFIX");
    learner_->press("scan-retry-button");
    QVERIFY(learner_->sees("scan-add-button"));
}

QTEST_MAIN(TestPhotoScan)
#include "test_photo_scan.moc"
