#include "features/assistant/conversations/chat_session_store.h"
#include "features/assistant/turn_rows.h"
#include "full_disk.h"
#include "host/attachment_storage.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"

using namespace std::chrono_literals;

/// The list of conversations.
class TestChatSessions : public QObject {
    Q_OBJECT
    DevServer server;
    std::unique_ptr<Learner> learner;
    std::unique_ptr<AttachmentStorage> storage;

    ChatSessionStore &store() const { return learner->app->session->service<ChatSessionStore>(); }
    QString titleOf(const QString &key) const { return store().find(key)->title; }
    static ChatMessage said(ChatRole role, const QString &text) {
        return newMessage(role, "a", {TextBlock{text}});
    }

private slots:
    void initTestCase() {
        server.addAccount("a@b.c", "kotoba42", 0);
        learner = std::make_unique<Learner>(server);
        storage =
            std::make_unique<AttachmentStorage>(*learner->app->platform.host, learner->folder());
        QVERIFY(learner->comeIn("a@b.c", "kotoba42"));
    }

    void generatesOneTitle() {
        store().ensureSession("quiz-session:1", ChatScopeKind::quiz, "2026-05-01 Quiz", "1");
        store().ensureSession("quiz-session:1", ChatScopeKind::quiz, "again", "1");
        QVERIFY(!store().completeAutomaticTitle("quiz-session:1", "Too early"));
        QVERIFY(store().reserveAutomaticTitle("quiz-session:1") &&
            !store().reserveAutomaticTitle("quiz-session:1"));
        QVERIFY(!store().completeAutomaticTitle("quiz-session:1", " ") &&
            store().completeAutomaticTitle("quiz-session:1", "Particles"));
        QCOMPARE(titleOf("quiz-session:1"), "2026-05-01 (Particles)");
        store().ensureSession("word:1", ChatScopeKind::word, "猫", "1");
        store().renameSession("word:1", "Cats");
        QVERIFY(!store().reserveAutomaticTitle("word:1"));
        QCOMPARE(titleOf("word:1"), "Cats");
    }
    void keepsNewTitleAlthoughOtherClockIsFast() {
        store().ensureSession("word:2", ChatScopeKind::word, "犬", "2");
        store().resolveLanguage("word:2", "en");
        store().renameSession("word:2", "Dogs");
        Json other = *store().conversation(*store().record("word:2"));
        other["titleUpdatedAt"] = DateTime(momentNow() + 4min).text();
        resultOf(store().merge({jsonBytes(other)}));
        store().renameSession("word:2", "All dogs");
        resultOf(store().merge({jsonBytes(other)}));
        QCOMPARE(titleOf("word:2"), "All dogs");
    }
    void keepsLanguageOfFirstQuestion() {
        store().ensureSession("general#1", ChatScopeKind::general, "t");
        QCOMPARE(store().resolveLanguage("general#1", "ja"), "ja");
        QCOMPARE(store().resolveLanguage("general#1", "en"), "ja");
        QCOMPARE(store().resolveLanguage("nowhere", "en"), "en");
    }
    void restoresLastConversation() {
        store().ensureSession("word:", ChatScopeKind::word, "gone", "");
        store().ensureSession("general#2", ChatScopeKind::general, "t");
        resultOf(store().save("general#2", {said(ChatRole::user, "?")}));
        resultOf(store().save("word:", {said(ChatRole::user, "?")}));
        store().ensureSession("general#3", ChatScopeKind::general, "newer, and empty");
        Json damaged = *store().conversation(*store().record("general#2"));
        damaged.update(
            {{"sessionKey", "damaged"}, {"scopeEntityId", 5}, {"responseLanguage", "en"}});
        damaged["messages"][0]["createdAt"] = DateTime(momentNow() + 1min).text();
        resultOf(store().merge({jsonBytes(damaged)}));
        QVERIFY(store().hasSession("damaged") && !store().find("damaged"));
        QCOMPARE(store().lastConversation()->key, "general#2");
        QCOMPARE(store().sessionIndex()[0].key, "general#3");
    }
    void keepsToolResultsForModel() {
        store().ensureSession("a", ChatScopeKind::general, "t");
        QList<ChatMessage> rows{said(ChatRole::assistant, "before any question")};
        for (const char *question : {"1", "2", "3"})
            rows << said(ChatRole::user, question)
                 << newMessage(ChatRole::tool, "a", {ToolResultBlock{"t", question}})
                 << said(ChatRole::assistant, "!");
        resultOf(store().save("a", rows));
        const auto kept = store().load("a");
        QCOMPARE(kept.size(), 8);
        QCOMPARE(kept[0].text(), "1");
        QCOMPARE(kept[1].role, ChatRole::assistant);
        QCOMPARE(store().find("a")->messageCount, 8);
        QCOMPARE(store().find("a")->seenCount, 6);
    }
    void keepsReferencedFiles() {
        store().ensureSession("f", ChatScopeKind::general, "t");
        resultOf(store().saveAttachments("f", {{"one", "1"}, {"two", "2"}}));
        resultOf(store().save(
            "f", {newMessage(ChatRole::user, "f", {ImageBlock{"two", "image/jpeg"}})}));
        QTRY_VERIFY(!resultOf(store().attachment("f", "one")));
        QCOMPARE(resultOf(store().attachment("f", "two")), "2");
        QVERIFY(!resultOf(store().attachment("f", "../f/two")));
        QVERIFY_THROWS_EXCEPTION(
            std::invalid_argument, resultOf(store().saveAttachments("f", {{"../evil", "1"}})));

        {
            const FullDisk full;
            resultOf(store().saveAttachments("f", {{"late", "1"}}));
            QCOMPARE(resultOf(store().attachment("f", "late")), "1");
            QCOMPARE(store().urlOf("f", "late").scheme(), "data");
        }
        resultOf(store().saveAttachments("f", {}));
        QCOMPARE(resultOf(store().attachment("f", "late")), "1");
        QCOMPARE(store().urlOf("f", "late").scheme(), "file");

        // a question with a photo is queued while the conversation is merged with another device's
        // copy
        resultOf(store().saveAttachments("f", {{"three", "3"}, {"four", "4"}}));
        store().saveUnanswered(
            "f", {newMessage(ChatRole::user, "f", {ImageBlock{"three", "image/jpeg"}})});
        store().resolveLanguage("f", "en");
        resultOf(store().merge({jsonBytes(*store().conversation(*store().record("f")))}));
        QTRY_VERIFY(!resultOf(store().attachment("f", "four")));
        QCOMPARE(resultOf(store().attachment("f", "three")), "3");
    }
};
QTEST_MAIN(TestChatSessions)
#include "test_chat_sessions.moc"
