#include "features/assistant/replies/reply_failure.h"
#include <QtTest>

class TestReplyFailure : public QObject {
    Q_OBJECT
private slots:
    void offersWhatHelpsNow_data();
    void offersWhatHelpsNow();
};

void TestReplyFailure::offersWhatHelpsNow_data() {
    using namespace ReplyAction;
    QTest::addColumn<QString>("failure");
    QTest::addColumn<AiSetupState>("setup");
    QTest::addColumn<QList<int>>("actions");
    // the reply was from the first model of OpenAI
    const auto row = [](const char *name, const char *failure, AiModel model, bool keyRefused,
                         const QList<int> &actions) {
        QTest::newRow(name) << QString(failure)
                            << AiSetupState{.gate = AiSetup::Chat,
                                   .provider = int(providerOf(model)),
                                   .model = wireName(model),
                                   .keyRefused = keyRefused}
                            << actions;
    };
    const AiModel first = AiModel::openaiLuna, second = AiModel::openaiTerra,
                  other = AiModel::claudeSonnet;
    row("refused key", "authRejected", first, true, {ChangeKey});
    row("refused key, other model", "authRejected", second, true, {ChangeKey});
    row("new key", "authRejected", first, false, {Resend});
    row("refused key, other provider", "authRejected", other, false, {Resend});
    row("refused keys of both", "authRejected", other, true, {ChangeKey});
    row("no such model", "modelUnavailable", first, true, {ChangeKey, OpenSettings});
    row("another model", "modelUnavailable", second, true, {Resend});
    row("region", "regionUnsupported", second, false, {});
    row("region, other provider", "regionUnsupported", other, false, {Resend});
    row("no key then", "keyMissing", first, false, {Resend});
    row("the question itself", "contentFiltered", other, false, {EditQuestion});
}

void TestReplyFailure::offersWhatHelpsNow() {
    QFETCH(QString, failure);
    QFETCH(AiSetupState, setup);
    TranscriptRow reply;
    reply.kind = TranscriptRowKind::Reply;
    reply.status = ReplyStatus::Failed;
    reply.engine = "openai";
    reply.model = wireName(AiModel::openaiLuna);
    reply.errorCode = "engine." + failure;
    QTEST(replyActionsFor(reply, setup), "actions");
}

QTEST_GUILESS_MAIN(TestReplyFailure)
#include "test_reply_failure.moc"
