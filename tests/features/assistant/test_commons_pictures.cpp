#include "features/assistant/sources/commons_pictures.h"
#include "result_of.h"
#include <QBuffer>
#include <QtTest>

/// Fake servers of Wikimedia Commons.
struct FakeSites : HttpClient {
    Task<HttpResponse> send(HttpRequest request) override {
        asked += QString::fromUtf8(request.path);
        const bool picture = request.path.contains("/wikipedia/commons/");
        const QByteArray body = picture ? image : json;
        Promise<HttpResponse> answer;
        if (body.size() > request.maxBodySize)
            answer.fail(std::make_exception_ptr(HttpFailure(HttpFailure::Cancelled, "too large")));
        else answer.set({200, {{"Content-Type", picture ? imageType : jsonType}}, body});
        return answer.wait();
    }
    QByteArray json, image, jsonType = "application/json; charset=utf-8", imageType = "image/png";
    QStringList asked;
};

class TestCommonsPictures : public QObject {
    Q_OBJECT
private slots:
    void parsesLinks_data();
    void parsesLinks();
    void searches_data();
    void searches();
    void downloadsThumbnail_data();
    void downloadsThumbnail();

private:
    FakeSites sites_;
    CommonsPictures commons_{sites_, "http://server"};
};

void TestCommonsPictures::parsesLinks_data() {
    QTest::addColumn<QString>("url");
    QTest::addColumn<QString>("name");
    const QString pages = "https://commons.wikimedia.org",
                  files = "https://upload.wikimedia.org/wikipedia/commons/";
    QTest::newRow("its page") << pages + "/wiki/File:A%20tree.JPG" << "A_tree.JPG";
    QTest::newRow("the file") << files + "a/ab/Tree.png" << "Tree.png";
    QTest::newRow("a small copy") << files + "thumb/a/ab/Tree.png/512px-Tree.png" << "Tree.png";
    QTest::newRow("a page with a query") << pages + "/wiki/File:Tree.png?a=b" << "";
    QTest::newRow("another port") << "https://commons.wikimedia.org:444/wiki/File:Tree.png" << "";
    QTest::newRow("another host") << "https://commons.wikimedia.org.example.com/wiki/File:Tree.png"
                                  << "";
    QTest::newRow("no picture") << pages + "/wiki/File:Tree.pdf" << "";
    QTest::newRow("a path within") << pages + "/wiki/File:a%2Fb.png" << "";
}
void TestCommonsPictures::parsesLinks() {
    QFETCH(QString, url);
    const auto file = CommonsImageFile::fromUri(QUrl(url));
    QTEST(file ? file->name : QString(""), "name");
}

void TestCommonsPictures::searches_data() {
    QTest::addColumn<QString>("query");
    QTest::addColumn<QByteArray>("json");
    QTest::addColumn<QString>("found");
    const auto titles = [](const QByteArrayList &titles) {
        return "{\"query\":{\"search\":[{\"title\":\"" + titles.join("\"},{\"title\":\"") +
            "\"}]}}";
    };
    QTest::newRow("pictures alone, each once")
        << "木漏れ日" << titles({"File:a.pdf", "Talk:b.jpg", "File:c d.jpg", "File:c d.jpg"})
        << "c_d.jpg";
    QTest::newRow("at most three")
        << "tree" << titles({"File:1.jpg", "File:2.jpg", "File:3.jpg", "File:4.jpg"})
        << "1.jpg 2.jpg 3.jpg";
    QTest::newRow("nothing asked") << " " << QByteArray() << "";
    QTest::newRow("too long a question") << QString(81, 'a') << QByteArray() << "";
    QTest::newRow("another shape") << "tree" << QByteArray("{\"query\":[]}") << "failed";
    QTest::newRow("no JSON") << "tree" << QByteArray("<html>") << "failed";
    QTest::newRow("too much") << "tree" << titles({QByteArray(40000, 'a')}) << "failed";
}
void TestCommonsPictures::searches() {
    QFETCH(QString, query);
    QFETCH(QByteArray, json);
    sites_.json = json;
    const auto found = resultOf(commons_.search(query));
    QStringList names;
    for (const CommonsImageFile &file : found.value_or(QList<CommonsImageFile>()))
        names += file.name;
    QTEST(found ? names.join(' ') : QString("failed"), "found");
}

void TestCommonsPictures::downloadsThumbnail_data() {
    QTest::addColumn<QByteArray>("before");
    QTest::addColumn<QByteArray>("after");
    QTest::addColumn<QString>("attribution");
    const auto row = [](const char *name, const char *before, const char *after,
                         const char *attribution) {
        QTest::newRow(name) << QByteArray(before) << QByteArray(after) << attribution;
    };
    row("with its artist", "", "", "Mori & Hayashi · CC0");
    row("without an artist", "<a href='x'>Mori &amp; Hayashi</a>", "", "CC0");
    row("without a licence", "CC0", "", "failed");
    row("too wide", "\"thumbwidth\":512", "\"thumbwidth\":513", "failed");
    row("from elsewhere", "https://upload.wikimedia.org", "https://example.com", "failed");
    row("described elsewhere", "https://commons.wikimedia.org", "https://example.com", "failed");
}
void TestCommonsPictures::downloadsThumbnail() {
    QFETCH(QByteArray, before);
    QFETCH(QByteArray, after);
    QImage tree(20, 10, QImage::Format_RGB32);
    tree.fill(Qt::green);
    QBuffer buffer(&sites_.image);
    tree.save(&buffer, "PNG");
    sites_.json =
        R"({"query":{"pages":[{"imageinfo":[{"thumburl":"https://upload.wikimedia.org/wikipedia/commons/thumb/a/ab/Tree.png/512px-Tree.png","thumbwidth":512,"thumbheight":256,
        "descriptionurl":"https://commons.wikimedia.org/wiki/File:Tree.png","extmetadata":{"Artist":{"value":"<a href='x'>Mori &amp; Hayashi</a>"},"LicenseShortName":{"value":"CC0"}}}]}]}})";
    if (!before.isEmpty()) sites_.json.replace(before, after);
    const auto found = resultOf(commons_.thumbnail({"Tree.png"}));
    QTEST(found ? found->attribution : QString("failed"), "attribution");
    if (found) QCOMPARE(found->image.size(), tree.size());
}

QTEST_MAIN(TestCommonsPictures)
#include "test_commons_pictures.moc"
