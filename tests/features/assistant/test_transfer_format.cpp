#include "data/api/ai_archive_api.h"
#include "features/assistant/archive/transfer_format.h"
#include <QtTest>

/// A message with a certain size of its JSON in bytes.
static Json message(const std::string &id, size_t size) {
    const Json empty{{"id", id}, {"text", ""}};
    return {{"id", id}, {"text", std::string(size - jsonBytes(empty).size(), 'a')}};
}

static AiArchiveSession announced(const PackedConversation &packed) {
    AiArchiveSession session;
    session.sessionKey = "general";
    session.metadataJson = packed.metadataJson;
    session.messageCount = packed.messageCount;
    return session;
}

static Json arrived(const PackedConversation &packed) {
    ConversationAssembler conversation(announced(packed));
    for (const QString &part : packed.parts) conversation.add(part);
    return conversation.conversation();
}

/// The transfer format of the archive.
class TestTransferFormat : public QObject {
    Q_OBJECT
private slots:
    void splitsIntoParts_data() {
        QTest::addColumn<QList<int>>("sizes");
        QTest::addColumn<int>("parts");
        QTest::newRow("nothing said") << QList<int>{} << 1;
        QTest::newRow("many short ones") << QList<int>(51, 100) << 2;
        QTest::newRow("two long ones") << QList<int>{60000, 60000} << 2;
        QTest::newRow("just whole") << QList<int>{65535} << 1;
        QTest::newRow("just too long") << QList<int>{65536} << 16;
        QTest::newRow("a long one among short ones") << QList<int>{100, 70000, 100} << 20;
    }
    void splitsIntoParts() {
        QFETCH(QList<int>, sizes);
        Json messages = Json::array();
        for (const int size : sizes)
            messages.push_back(message(std::to_string(messages.size()), size));
        const PackedConversation packed =
            ::packed({{"sessionKey", "general"}, {"messages", messages}});
        QTEST(int(packed.parts.size()), "parts");
        QCOMPARE(arrived(packed)["messages"], messages);
    }
    void rejectsInconsistentParts() {
        const PackedConversation good = packed(
            {{"sessionKey", "general"}, {"messages", {message("a", 100), message("b", 70000)}}});
        const auto refused = [&](auto spoil) {
            PackedConversation bad = good;
            spoil(bad);
            QVERIFY_THROWS_EXCEPTION(JsonFormatError, arrived(bad));
        };
        refused([](PackedConversation &c) { c.parts.removeAt(3); });
        refused([](PackedConversation &c) { c.parts.removeLast(); });
        refused([](PackedConversation &c) { c.parts.insert(3, c.parts[0]); });
        refused([](PackedConversation &c) { c.messageCount = 3; });
        refused([](PackedConversation &c) { c.metadataJson = R"({"sessionKey":"another"})"; });
        refused([](PackedConversation &c) { c.parts[0] += QString(100000, ' '); });
        refused([](PackedConversation &c) { c.metadataJson += QString(100000, ' '); });
        refused([](PackedConversation &c) {
            c = packed({{"sessionKey", "general"}, {"messages", {message("a", 5000000)}}});
        });
        refused([](PackedConversation &c) {
            for (QString &part : c.parts)
                part.replace(R"("fragmentOf":"b")", R"("fragmentOf":"x")");
        });
    }
};
QTEST_MAIN(TestTransferFormat)
#include "test_transfer_format.moc"
