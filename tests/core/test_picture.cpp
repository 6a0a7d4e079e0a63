#include "core/picture.h"
#include <QBuffer>
#include <QtTest>

class TestPicture : public QObject {
    Q_OBJECT
private slots:
    void rejectsFormatsThatReferenceFiles();
    void acceptsLargePhotos();
};

void TestPicture::rejectsFormatsThatReferenceFiles() {
    QImage image(40, 20, QImage::Format_RGB32);
    image.fill(Qt::red);
    for (const char *format : {"png", "jpeg", "webp", "bmp"}) {
        QBuffer file;
        file.open(QIODevice::WriteOnly);
        QVERIFY(image.save(&file, format));
        QVERIFY2(decodePicture(file.data()).size() == image.size(), format);
        QCOMPARE(decodeSquare(file.data(), 10).size(), QSize(10, 10));
    }
    const QByteArray drawing =
        "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='20'><image "
        "href='/etc/hostname' width='40' height='20'/></svg>";
    QVERIFY(decodePicture(drawing).isNull());
}

void TestPicture::acceptsLargePhotos() {
    QImage image(8160, 6120, QImage::Format_Grayscale8);
    image.fill(Qt::gray);
    QBuffer photo;
    photo.open(QIODevice::WriteOnly);
    QVERIFY(image.save(&photo, "jpeg"));
    QCOMPARE(decodeWithin(photo.data(), 1600).size(), QSize(1600, 1200));
    QCOMPARE(decodeSquare(photo.data(), 320).size(), QSize(320, 320));
    const QSize read = decodePicture(photo.data()).size();
    QVERIFY(read.width() > 7000 && read.width() < image.width());
    QVERIFY(decodeSquare(photo.data(), 320, FromElsewhere).isNull());
}

QTEST_GUILESS_MAIN(TestPicture)
#include "test_picture.moc"
