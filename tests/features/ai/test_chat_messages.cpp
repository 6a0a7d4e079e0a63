#include "features/ai/chat/chat_message.h"
#include <QtTest>

class TestChatMessages : public QObject {
    Q_OBJECT
private slots:
    void keepsToolResultsOfLastTwoQuestions();
    void marksQuizWords();
    void hidesRepliesWithoutText();
    void mapsFailuresToTexts();
    void showsOnlyPublicPages_data();
    void showsOnlyPublicPages();
    void citesEachPageOnce();
    void namesPages();
    void prefersDictionaryData();
};

static ChatMessage row(
    ChatRole role, QString text, ChatMessageStatus status = ChatMessageStatus::complete) {
    return {.id = text, .role = role, .content = {TextBlock{text}}, .status = status};
}
static QStringList idsOf(const QList<ChatMessage> &rows) {
    QStringList ids;
    for (const ChatMessage &row : rows) ids += row.id;
    return ids;
}

void TestChatMessages::keepsToolResultsOfLastTwoQuestions() {
    using enum ChatRole;
    const QList<ChatMessage> rows{row(tool, "t0"), row(user, "u1"), row(tool, "t1"),
        row(assistant, "a1"), row(user, "u2"), row(tool, "t2"), row(assistant, "a2"),
        row(user, "u3"), row(tool, "t3")};
    QCOMPARE(idsOf(withoutOldToolRows(rows)),
        QStringList({"t0", "u1", "a1", "u2", "t2", "a2", "u3", "t3"}));
    QCOMPARE(idsOf(withoutOldToolRows(rows.first(4))), QStringList({"t0", "u1", "t1", "a1"}));
}

void TestChatMessages::marksQuizWords() {
    const auto marker = [](QString term) {
        return quizWordMarker({}, "marker " + term, "quiz:1", term);
    };
    QList<ChatMessage> rows = appendQuizWordMarker({row(ChatRole::user, "u")}, marker("猫"));
    rows = appendQuizWordMarker(rows, marker("犬"));
    QCOMPARE(idsOf(rows), QStringList({"u", "marker 犬"}));
    QCOMPARE(quizWordMarkerTerm(rows[1]), "犬");
    QCOMPARE(quizWordMarkerTerm(rows[0]), std::nullopt);
    QCOMPARE(idsOf(dropStackedQuizWordMarkers({marker("猫"), marker("犬"), rows[0], marker("鳥")})),
        QStringList({"marker 犬", "u", "marker 鳥"}));
}

void TestChatMessages::hidesRepliesWithoutText() {
    QVERIFY(isVisibleAssistantMessage(row(ChatRole::assistant, "", ChatMessageStatus::streaming)));
    QVERIFY(!isVisibleAssistantMessage(row(ChatRole::assistant, " \n")));
    QVERIFY(isVisibleAssistantMessage(row(ChatRole::user, "")));
}

void TestChatMessages::mapsFailuresToTexts() {
    QVERIFY(isGenericAssistantFailure(
        "\n_(The AI couldn't complete the response. Please try again.)_ "));
    QVERIFY(isGenericAssistantFailure("AI가 응답을 완성하지 못했어요. 다시 시도해주세요."));
    QVERIFY(!isGenericAssistantFailure("_(Please try again.)_"));
}

void TestChatMessages::showsOnlyPublicPages_data() {
    QTest::addColumn<bool>("shown");
    QTest::newRow("https://example.org/kanji/𩸽?a=b") << true;
    QTest::newRow("https://example.org:443/") << true;
    QTest::newRow("http://example.org/") << false;
    QTest::newRow("https://example.org:8443/") << false;
    QTest::newRow("https://somebody@example.org/") << false;
    QTest::newRow("https://127.0.0.1/") << false;
    QTest::newRow("https://[::1]/") << false;
    QTest::newRow("https://localhost/") << false;
    QTest::newRow("javascript:alert(1)") << false;
    QTest::newRow("nothing") << false;
}

void TestChatMessages::showsOnlyPublicPages() {
    QTEST(!WebSource::parse({Json{{"url", QTest::currentDataTag()}}}).isEmpty(), "shown");
}

void TestChatMessages::citesEachPageOnce() {
    QList<Json> raw{{{"url", "https://example.org/0"}, {"title", "first"}, {"end", 10}},
        {{"url", "https://example.org/0"}, {"title", "again"}}, 7};
    for (int page = 1; page < 20; ++page)
        raw += Json{{"url", "https://example.org/" + std::to_string(page)},
            {"end", page % 2 ? Json(-1) : Json(2.5)}};
    const QList<WebSource> sources = WebSource::parse(raw);
    QCOMPARE(sources.size(), 12);
    QCOMPARE(sources[0].title, "first");
    QCOMPARE(sources[0].shifted(5).end, 15);
    QCOMPARE(sources[1].end, std::nullopt);
    QCOMPARE(sources[2].shifted(5), sources[2]);
    QVERIFY(sources[0].toJson() == raw[0]);
}

void TestChatMessages::namesPages() {
    const auto title = [](std::string given) {
        return WebSource::parse({Json{{"url", "https://example.org/"}, {"title", given}}})
            .first()
            .title;
    };
    QCOMPARE(title(" a\u202e\nb "), "ab");
    QCOMPARE(title("\u202e\x01"), "example.org");
    QString long_;
    for (int i = 0; i < 200; ++i) long_ += "𩸽";
    QCOMPARE(title(long_.toStdString()), long_.first(320));
}

void TestChatMessages::prefersDictionaryData() {
    const auto example = [](QString id, QString sentence) {
        return WordExampleResponse{.id = id, .sentenceJa = sentence};
    };
    const DictionaryEvidence saved{.dictionaryEntryId = "e",
        .term = "ねこ",
        .meaning = "mine",
        .fromSavedWord = true,
        .examples = {example("a", "1"), example("b", "1")}};
    const DictionaryEvidence found{.dictionaryEntryId = "e",
        .term = "猫",
        .reading = "ねこ",
        .examples = {example("b", "2"), example("c", "2")}};
    for (const DictionaryEvidence &both : {saved.merge(found), found.merge(saved)}) {
        QCOMPARE(both.term, "猫");
        QCOMPARE(both.reading, "ねこ");
        QCOMPARE(both.meaning, "mine");
        QVERIFY(!both.fromSavedWord);
    }
    QCOMPARE(saved.merge(found).examples, QList({example("a", "1"), example("b", "2")}));
}

QTEST_GUILESS_MAIN(TestChatMessages)
#include "test_chat_messages.moc"
