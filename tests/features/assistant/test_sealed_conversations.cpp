#include "ai_chat_settings.h"
#include "chat_sealing.h"
#include "chat_session_store.h"
#include "learner.h"
#include "result_of.h"

const QByteArray key(32, 'k');

/// What earlier versions left on the device.
class TestSealedConversations : public QObject {
    Q_OBJECT
private slots:
    void opensWhatItSealed() {
        for (const QString text : {"", "𠮟る", "long"}) {
            const QString sealed = sealText(text, key);
            QCOMPARE(openText(sealed, key), text);
            QVERIFY(sealText(text, key) != sealed);
            QVERIFY_THROWS_EXCEPTION(ChatCryptoAuthError, openText(sealed, QByteArray(32, 'x')));
        }
        QCOMPARE(sealText("", key).size(), 40);
        for (const QString bad :
            {"no base64!", "AQ==", "AgAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA="})
            QVERIFY_THROWS_EXCEPTION(ChatCryptoFormatError, openText(bad, key));
    }

    /// They are there when the assistant is switched on, and leave with the learner.
    void bringsEarlierConversationsOver() {
        DevServer server;
        server.addAccount("a@b.c", "kotoba42", 0);
        Learner learner(server);
        QVERIFY(learner.comeIn("a@b.c", "kotoba42"));
        Session &session = *learner.app->session;
        auto &preferences = *session.around.preferences;
        resultOf(session.around.secrets->write("ck." + session.userId, key.toBase64()));
        const auto blob = [](const char *content) { return sealText(content, key).toStdString(); };
        const Json index =
            Json::array({{{"key", "general"}, {"title", blob("Cats")}, {"scopeKind", "general"},
                             {"entityId", nullptr}, {"updatedAt", "2025-01-02T03:04:05.000"},
                             {"messageCount", 2}},
                {{"key", "lost"}, {"title", "?"}, {"scopeKind", "general"}, {"entityId", nullptr},
                    {"updatedAt", "2025-01-02T03:04:05.000"}, {"messageCount", 2}}});
        const Json messages = Json::array(
            {{{"id", "m"}, {"sessionId", "general"}, {"role", "user"},
                 {"blob",
                     blob(
                         R"({"content":[{"type":"text","text":"My secret"},{"type":"odd"}],"errorMessage":null})")},
                 {"status", "complete"}, {"createdAt", "2025-01-02T03:04:05.000"},
                 {"errorCode", nullptr}},
                {{"id", "altered"}, {"blob", "AAAA"}}});
        resultOf(preferences.setText("chat_sessions_index_v2", QString::fromUtf8(jsonText(index))));
        resultOf(
            preferences.setText("chat_session_v2:general", QString::fromUtf8(jsonText(messages))));
        resultOf(preferences.setText("chat_session_v2:not in the index", "[]"));

        resultOf(session.the<AiChatSettings>().enableAi());
        const auto rows = session.the<ChatSessionStore>().load("general");
        QCOMPARE(rows.size(), 1);
        QCOMPARE(rows[0].text(), "My secret");
        QCOMPARE(session.the<ChatSessionStore>().find("general")->title, "Cats");

        learner.app->auth.signOut().start();
        QVERIFY(learner.comesTo("/login"));
        QVERIFY(learner.app->around.preferences->keys("chat_session").isEmpty());
    }
};
QTEST_MAIN(TestSealedConversations)
#include "test_sealed_conversations.moc"
