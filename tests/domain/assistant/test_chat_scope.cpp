/*
 * Checks how a chat scope becomes a session key, an entity id and an optional study date. The date
 * must be readable from both the stable key and a newly made one. A separate test makes two new
 * keys for one scope at different moments and expects them to differ.
 */
#include "domain/assistant/chat_scope.h"
#include <QtTest>

class TestChatScope : public QObject {
    Q_OBJECT
private slots:
    void hasStableKey_data();
    void hasStableKey();
    void createsNewKeys();
};

void TestChatScope::hasStableKey_data() {
    QTest::addColumn<ChatScope>("scope");
    QTest::addColumn<QString>("key");
    QTest::addColumn<QString>("entity");
    const auto quiz = [](QString session, std::optional<QString> word) {
        return ChatScope(QuizScope{.sessionId = session, .wordId = word});
    };
    QTest::newRow("nothing in particular") << ChatScope() << "general" << "";
    QTest::newRow("word") << ChatScope(WordScope{"w"}) << "word:w" << "w";
    QTest::newRow("wordbook") << ChatScope(WordbookScope{"b"}) << "wordbook:b" << "b";
    QTest::newRow("recorded quiz") << quiz("s", "w") << "quiz-session:s" << "s";
    // With the session id "quiz" the word decides the key and the entity; the recorded session "s"
    // above ignores its word.
    QTest::newRow("card of the running quiz") << quiz("quiz", "w") << "quiz:w" << "w";
    QTest::newRow("first card of a day")
        << ChatScope(QuizScope{.sessionId = "quiz", .wordId = "w", .studyDate = "2026-05-05"})
        << "quiz:w#2026-05-05" << "w";
    QTest::newRow("practice without a word") << quiz("practice", {}) << "quiz:none" << "";
    QTest::newRow("unknown quiz") << quiz("", {}) << "quiz:none" << "";
}

void TestChatScope::hasStableKey() {
    QFETCH(ChatScope, scope);
    QTEST(sessionKeyFor(scope), "key");
    // A missing id and an empty one compare as equal here.
    QTEST(sessionEntityIdFor(scope).value_or(""), "entity");
    const auto *about = std::get_if<QuizScope>(&scope);
    const auto date = about ? about->studyDate : std::nullopt;
    QCOMPARE(studyDateIn(sessionKeyFor(scope)), date);
    // New keys also put a suffix after '#', which must not be taken for a study date when the
    // scope has none.
    QCOMPARE(studyDateIn(newSessionKeyFor(scope, momentNow())), date);
}

void TestChatScope::createsNewKeys() {
    const Moment now = momentNow();
    // One microsecond apart must be enough: a key rounded to milliseconds could come out the same
    // twice.
    const QString first = newSessionKeyFor(WordScope{"w"}, now),
                  second = newSessionKeyFor(WordScope{"w"}, now + std::chrono::microseconds(1));
    QVERIFY(first.startsWith("word:w#") && second.startsWith("word:w#"));
    QVERIFY(first != second);
}

QTEST_GUILESS_MAIN(TestChatScope)
#include "test_chat_scope.moc"
