#include "l10n/texts.h"
#include "learner.h"

/// Content shared by another program.
class TestShareInbox : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void opensMatchingPage_data();
    void opensMatchingPage();

private:
    Task<QVariant> take() { co_return shared_; }
    DevServer server_;
    std::unique_ptr<Learner> learner_;
    QVariant shared_;
};

void TestShareInbox::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42", 0);
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
    learner_->app->router.go("/words/share");  // the host doesn't provide this yet
    QVERIFY(learner_->reads("notice", "Nothing was shared"));
    learner_->app->platform.host->registerMethod(
        "quelta/share", "take", [this](auto) { return take(); });
}

void TestShareInbox::opensMatchingPage_data() {
    QTest::addColumn<QVariant>("shared");
    QTest::addColumn<QString>("location");
    const auto row = [](const char *name, const QVariant &shared, const char *location) {
        QTest::newRow(name) << shared << location;
    };
    row("nothing", {}, "/words");
    row("a word", QVariantMap{{"text", " 食べる\n"}}, "/words/create");
    row("a word in a text", QVariantMap{{"text", "食べる"}, {"mode", "text"}}, "/words/scan-text");
    row("a sentence", QVariantMap{{"text", "猫が好きです。"}, {"mode", "word"}},
        "/words/scan-text");
    row("a picture", QVariantMap{{"imagePath", "shared.png"}}, "/words/scan");
    row("a picture that is gone", QVariantMap{{"imagePath", "/nowhere/shared.png"}}, "/words");
}

void TestShareInbox::opensMatchingPage() {
    QFETCH(QVariant, shared);
    QFETCH(QString, location);
    QTemporaryDir folder;
    const QString file = folder.filePath("shared.png");
    QVERIFY(QImage(8, 8, QImage::Format_Mono).save(file));
    shared_ = shared;
    if (shared.toMap()["imagePath"] == "shared.png") shared_ = QVariantMap{{"imagePath", file}};
    learner_->app->router.go("/words/share");
    QVERIFY(learner_->comesTo(location));
    QCOMPARE(QFile::exists(file), location != "/words/scan");  // deletes the temporary file
}

QTEST_MAIN(TestShareInbox)
#include "test_share_inbox.moc"
