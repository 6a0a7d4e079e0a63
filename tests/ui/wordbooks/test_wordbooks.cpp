#include "l10n/texts.h"
#include "learner.h"
#include "session.h"

/// Wordbooks as a learner makes, fills, shares and takes them over.
class TestWordbooks : public QObject {
    Q_OBJECT
private slots:
    void init();
    void aWordbookIsMadeFilledAndChanged();

private:
    QString idOf(const std::string &name) {
        const auto found = server_->rows("select id from wordbooks where name = :name", {{"name", name}});
        return found.empty() ? QString() : QString::fromStdString(found[0]["id"].get<std::string>());
    }
    void open(const QString &name) { learner_->press(idOf(name.toStdString())); }
    const Texts &texts() const { return learner_->app->texts; }

    std::unique_ptr<DevServer> server_;
    std::unique_ptr<Learner> learner_;
};

void TestWordbooks::init() {
    learner_.reset();
    server_ = std::make_unique<DevServer>();
    server_->addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(*server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->router.go("/wordbooks");
}

void TestWordbooks::aWordbookIsMadeFilledAndChanged() {
    learner_->press("wordbooks-create-button");
    learner_->type("wordbook-form-name-input", " Trains ");
    learner_->type("wordbook-form-tags-input", "travel");
    learner_->pressTwice("wordbook-form-submit");
    QVERIFY(learner_->reads("notice", texts().wordbooks().wordbookCreated()));
    QCOMPARE(learner_->location(), "/wordbooks");
    QCOMPARE(server_->requests("POST", "/v1/wordbooks").size(), 1u);
    QVERIFY(learner_->sees(idOf("Trains")));

    open("Trains");
    learner_->press("wordbook-detail-add-word-button");
    QVERIFY(learner_->sees("wordbook-add-words-list"));
}

QTEST_MAIN(TestWordbooks)
#include "test_wordbooks.moc"
