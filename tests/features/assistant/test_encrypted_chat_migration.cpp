#include "features/ai/choices/ai_chat_settings.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "features/assistant/encrypted/encrypted_text.h"
#include "features/assistant/turn_rows.h"
#include "learner.h"
#include "result_of.h"

const QByteArray key(32, 'k');

/// Migration of data from earlier versions.
class TestEncryptedChatMigration : public QObject {
    Q_OBJECT
private slots:
    void decryptsOnlyWithKey() {
        const QString sealed = "Aa3bIb2r4nRGU3ATeSyA6NBTq/fw6zg2cgrW3oBNCjlzw9jF";
        QCOMPARE(openText(sealed, key), "𠮟る");
        QCOMPARE(openText("AWwtbmkPKGyuWo5u4kpMiwQ73yU56J9kvGPxBO0=", key), "");
        QVERIFY_THROWS_EXCEPTION(ChatCryptoAuthError, openText(sealed, QByteArray(32, 'x')));
        for (const QString bad :
            {"no base64!", "AQ==", "AgAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA="})
            QVERIFY_THROWS_EXCEPTION(ChatCryptoFormatError, openText(bad, key));
    }

    /// They appear once the assistant is enabled and their key readable, and are deleted at the
    /// first sign-out after that.
    void migratesConversations() {
        DevServer server;
        server.addAccount("a@b.c", "kotoba42", 0);
        Learner learner(server);
        QVERIFY(learner.comeIn("a@b.c", "kotoba42"));
        auto &preferences = *learner.app->platform.preferences;
        const char *title = "AVEHo0r7lMzr1SviMGJek4uzo770qgqxoszmwziFTszo";
        // text with "My secret", and a content part of unknown type
        const char *content =
            "AXK/66y4NBPiNkI7nGmt405zZfSy1ZLZTNT0kW5r1Hgxqns0dCKeXUormqB4z3Bdm6WfPXmQ9r4t9FT32FDi"
            "Hx+phvatf9Cib2DQsV0Kgo2tejCksdz7/GdU9EVjHKvnbiBcSyR0b52DKUjK/HPw1Q==";
        const Json index = Json::array(
            {{{"key", "general"}, {"title", title}, {"scopeKind", "general"}, {"entityId", nullptr},
                 {"updatedAt", "2025-01-02T03:04:05.000"}, {"messageCount", 2}},
                {{"key", "lost"}, {"title", "?"}, {"scopeKind", "general"}, {"entityId", nullptr},
                    {"updatedAt", "2025-01-02T03:04:05.000"}, {"messageCount", 2}},
                {{"key", "odd"}, {"title", title}, {"scopeKind", "unknown"}, {"entityId", nullptr},
                    {"updatedAt", "2025-01-02T03:04:05.000"}, {"messageCount", 2}}});
        const Json messages =
            Json::array({{{"id", "m"}, {"sessionId", "general"}, {"role", "user"},
                             {"blob", content}, {"status", "complete"},
                             {"createdAt", "2025-01-02T03:04:05.000"}, {"errorCode", nullptr}},
                {{"id", "altered"}, {"blob", "AAAA"}}});
        resultOf(preferences.setText("chat_sessions_index_v2", jsonText(index)));
        resultOf(preferences.setText("chat_session_v2:general", jsonText(messages)));
        resultOf(preferences.setText("chat_session_v2:not in the index", "[]"));

        learner.app->auth.signOut().detach();
        QVERIFY(learner.comesTo("/login"));
        QVERIFY(learner.comeIn("a@b.c", "kotoba42"));
        Session &session = *learner.app->session;
        auto &store = session.service<ChatSessionStore>();
        store.ensureSession("other", ChatScopeKind::general, "Saved before the interruption");
        resultOf(store.save("other", {newMessage(ChatRole::user, "other", {TextBlock{"?"}})}));
        resultOf(session.service<AiChatSettings>().enableAi());
        QVERIFY(store.load("general").isEmpty());

        SecureStore &secrets = *learner.app->platform.secrets;
        resultOf(secrets.write("ck." + session.userId, key.toBase64()));
        emit secrets.unlocked();
        QTRY_COMPARE(store.load("general").size(), 1);
        const auto rows = store.load("general");
        QCOMPARE(rows[0].text(), "My secret");
        QCOMPARE(session.service<ChatSessionStore>().find("general")->title, "Cats");

        learner.app->auth.signOut().detach();
        learner.press("quelta-confirm-accept");
        QVERIFY(learner.comesTo("/login"));
        QVERIFY(learner.app->platform.preferences->keys("chat_session").isEmpty());
    }
};
QTEST_MAIN(TestEncryptedChatMigration)
#include "test_encrypted_chat_migration.moc"
