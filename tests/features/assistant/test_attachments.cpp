#include "core/picture.h"
#include "features/assistant/attachments/attachment_draft.h"
#include "features/assistant/conversations/chat_title.h"
#include <QClipboard>
#include <QMimeData>
#include <QTemporaryDir>
#include <QtTest>

/// Attachments of questions.
class TestAttachments : public QObject {
    Q_OBJECT
    QTemporaryDir folder;

    QUrl file(const QString &name, const QByteArray &content) const {
        QFile file(folder.filePath(name));
        if (!file.open(QFile::WriteOnly) || file.write(content) != content.size())
            qFatal("No room");
        return QUrl::fromLocalFile(file.fileName());
    }
    static QByteArray pdf(int pages, qsizetype size = 0) {
        return ("%PDF " + QByteArray("/Type /Page\n/Type /Pages\n").repeated(pages))
            .leftJustified(size, ' ');
    }
    static AttachmentCandidate image() { return {"a.png", "image/png", "x"}; }

private slots:
    void validatesAttachments_data() {
        QTest::addColumn<QList<AttachmentCandidate>>("candidates");
        QTest::addColumn<int>("accepted");
        QTest::addColumn<AttachmentRejection::Value>("rejection");
        using namespace AttachmentRejection;
        const auto row = [](const char *name, const QList<AttachmentCandidate> &candidates,
                             int accepted, Value rejection) {
            QTest::newRow(name) << candidates << accepted << rejection;
        };
        row("five pictures of six", QList<AttachmentCandidate>(6, image()), 5, TooManyImages);
        row("one file of two",
            {{"NOTES.PDF", "application/octet-stream", pdf(1)}, {"a.txt", "text/plain", "a"}}, 1,
            OneFileOnly);
        row("something else", {{"archive.zip", "application/zip", "PK"}}, 0, UnsupportedType);
        row("a whole text", {{"data.JSON", "application/octet-stream", QByteArray(204800, 'a')}}, 1,
            None);
        row("a long text", {{"a.md", "", QByteArray(204801, 'a')}}, 0, TextTooLarge);
        row("a text of another time", {{"a.txt", "text/plain", "\x82\xa0"}}, 0, TextNotUtf8);
        row("fifty pages", {{"a.pdf", "", pdf(50)}}, 1, None);
        row("more pages", {{"a.pdf", "", pdf(51)}}, 0, PdfTooManyPages);
        row("hidden pages", {{"a.pdf", "", pdf(0, 1 << 20)}}, 1, None);
        row("many hidden pages", {{"a.pdf", "", pdf(0, 3 << 20)}}, 0, PdfPagesUnknown);
        row("too large to be read", {{"a.pdf", "", {}, (20 << 20) + 1}}, 0, PdfTooLarge);
    }
    void validatesAttachments() {
        QFETCH(QList<AttachmentCandidate>, candidates);
        const auto checked = checkAttachments(candidates, {});
        QTEST(int(checked.accepted.size()), "accepted");
        QTEST(checked.rejection, "rejection");
    }

    void scalesPhotosDown() {
        QImage photo(8000, 5000, QImage::Format_RGB32);
        photo.fill(Qt::red);
        QVERIFY(photo.save(folder.filePath("large.jpg")) &&
            photo.scaled(40, 30).save(folder.filePath("small.bmp")));
        AttachmentDraft draft;
        QSignalSpy refused(&draft, &AttachmentDraft::refused);
        draft.add({QUrl::fromLocalFile(folder.filePath("large.jpg")),
            QUrl::fromLocalFile(folder.filePath("small.bmp")),
            file("text.png", "no picture at all")});
        QTRY_COMPARE(refused.count(), 1);
        QCOMPARE(refused[0][0], AttachmentRejection::UnsupportedType);
        QCOMPARE(draft.count(), 2);
        QVERIFY(draft.all()[0].preview.startsWith("data:image/jpeg;base64,"));
        QCOMPARE(draft.roomForPhotos(), 3);
        const auto sent = draft.take();
        QCOMPARE(QImage::fromData(sent[0].bytes, "JPEG").size(), QSize(1600, 1000));
        QCOMPARE(QImage::fromData(sent[1].bytes, "JPEG").size(), QSize(40, 30));
        QCOMPARE(draft.count(), 0);
        for (const char *name : {"large.jpg", "small.bmp", "text.png"})
            QVERIFY(QFile::exists(folder.filePath(name)));
    }

    void keepsReadableFilesBesideMissingOnes() {
        const QUrl gone = QUrl::fromLocalFile(folder.filePath("moved.jpg"));
        AttachmentDraft draft;
        QSignalSpy failed(&draft, &AttachmentDraft::failed);
        draft.add({gone, file("notes.txt", "Tama"), gone});
        QTRY_VERIFY(!draft.isReading());
        QCOMPARE(draft.count(), 1);
        QCOMPARE(draft.all()[0].name, "notes.txt");
        QCOMPARE(failed.count(), 1);
    }

    void readsOneSelectionAfterAnother() {
        QImage photo(40, 30, QImage::Format_RGB32);
        photo.fill(Qt::red);
        QVERIFY(photo.save(folder.filePath("red.png")));
        const QList<QUrl> photos(3, QUrl::fromLocalFile(folder.filePath("red.png")));
        AttachmentDraft draft;
        QSignalSpy refused(&draft, &AttachmentDraft::refused);
        draft.add(photos);
        draft.clear();  // those that are being read, too
        draft.add(photos);
        draft.add(photos);
        QTRY_VERIFY(!draft.isReading());
        QCOMPARE(draft.count(), 5);
        QCOMPARE(refused.count(), 1);
        QCOMPARE(refused[0][0], AttachmentRejection::TooManyImages);

        draft.clear();
        auto *copied = new QMimeData;
        copied->setData("image/png", contentsOf(photos[0]));
        QGuiApplication::clipboard()->setMimeData(copied);
        QVERIFY(draft.paste() && draft.isReading());  // what is sent now waits for it
        QTRY_COMPARE(draft.count(), 1);
    }

    void createsShortTitles_data() {
        QTest::addColumn<QString>("answer");
        QTest::addColumn<QString>("title");
        QTest::newRow("marks around it") << "\n# 「조사 정리」\nand more" << "조사 정리";
        QTest::newRow("nothing but marks") << "# \"\"" << "";
        QTest::newRow("marks in it") << "The **て-form** of `食べる`" << "The て-form of 食べる";
        QTest::newRow("brackets at both ends") << "「食べる」と「飲む」" << "「食べる」と「飲む」";
        QTest::newRow("half a bracket") << "「食べる」の使い方」" << "「食べる」の使い方";
        QTest::newRow("cut within a bracket")
            << "Words for the weather and seasons (rain, snow, wind)"
            << "Words for the weather and seasons";
        QTest::newRow("cut within a word")
            << "Each line that begins with a stroke order" << "Each line that begins with a stroke";
        QTest::newRow("long") << QString("𠮟").repeated(60) << QString("𠮟").repeated(40);
    }
    void createsShortTitles() {
        QFETCH(QString, answer);
        QTEST(normalizeChatTitle(answer).value_or(""), "title");
    }
};
QTEST_MAIN(TestAttachments)
#include "test_attachments.moc"
