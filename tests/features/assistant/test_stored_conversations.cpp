#include "core/json/codec.h"
#include "features/assistant/conversations/paged_chat_storage.h"
#include "features/assistant/conversations/stored_message.h"
#include "full_disk.h"
#include "result_of.h"
#include <QTemporaryDir>
#include <QtTest>

const AttachmentLabels labels{"[Image]", "[File]"};

/// Storage of conversations.
class TestStoredConversations : public QObject {
    Q_OBJECT
    QTemporaryDir folder;
    std::unique_ptr<Preferences> preferences;

    void restart() {
        preferences.reset(), preferences = std::make_unique<Preferences>(folder.path());
    }
    static ChatRecord conversation(const QString &key, const Json &messages) {
        return {.about = {{"sessionKey", key.toStdString()}, {"title", "t"}}, .messages = messages};
    }
    static Json said(const QString &text, const char *when = "2026-03-05T01:02:03.000Z") {
        return {{{"role", "user"}, {"createdAt", when}, {"text", text.toStdString()}}};
    }
    static bool keep(PagedChatStorage &pages, QList<ChatRecord> conversations) {
        return std::ranges::all_of(conversations,
            [&](const ChatRecord &changed) { return resultOf(pages.keep(changed)); });
    }
    QSet<QString> keys() const {
        const auto all = preferences->keys("ai_chat_pages_v4:me:");
        return {all.begin(), all.end()};
    }

private slots:
    void init() {
        restart();
        resultOf(PagedChatStorage(*preferences, "me").clear());
    }

    void readsWhatItWrote() {
        ChatMessage message{.id = "m",
            .sessionId = "general",
            .role = ChatRole::assistant,
            .content = {TextBlock{"𠮟る"}, ImageBlock{"a1", "image/png"},
                FileBlock{"b2", "n.pdf", "application/pdf", 12, 3},
                ToolResultBlock{"lookup_word", "c", {{"found", true}}, {}, {{"term", "猫"}}, true}},
            .status = ChatMessageStatus::truncated,
            .errorCode = "engine.timeout",
            .createdAt = *DateTime::fromText("2026-03-05T01:02:03.123456Z"),
            .engine = AiProvider::claude,
            .model = "claude-opus-5-5",
            .webSearch = true};
        message.webSources =
            WebSource::parse({{{"url", "https://example.org/"}, {"title", "Example"}, {"end", 3}}});
        DictionaryEvidence evidence;
        evidence.dictionaryEntryId = "e";
        evidence.term = "猫";
        message.dictionaryEvidence = {evidence};  // without a reading
        const Json stored = chatMessageToPlainJson(message, labels);
        QCOMPARE(chatMessageFromPlainJson(parseJson(jsonBytes(stored))), message);

        Json backup{{"sessions", {{{"messages", {stored}}}}}};
        sanitizeChatBackup(backup, labels);
        const auto left = chatMessageFromPlainJson(backup["sessions"][0]["messages"][0]);
        QVERIFY(left.content[1] == ChatContentBlock(TextBlock{"[Image]"}) &&
            left.content[2] == ChatContentBlock(TextBlock{"[File]"}));
        QVERIFY(!left.webSearch && left.webSources.isEmpty() && left.dictionaryEvidence.isEmpty());
        QCOMPARE(attachmentIdsOf(stored["content"]), (QSet<QString>{"a1", "b2"}));
    }
    void takesAnUnfinishedReplyForAStoppedOne() {
        const ChatMessage reply{.id = "m",
            .sessionId = "general",
            .role = ChatRole::assistant,
            .status = ChatMessageStatus::streaming};
        QCOMPARE(chatMessageFromPlainJson(chatMessageToPlainJson(reply, labels)).status,
            ChatMessageStatus::cancelled);
    }
    void refusesWhatIsNoMessage() {
        const Json good = chatMessageToPlainJson(
            {.id = "m", .sessionId = "general", .content = {TextBlock{"a"}}}, labels);
        for (const auto &[key, value] :
            std::map<const char *, Json>{{"id", 1}, {"sessionId", nullptr}, {"role", "robot"},
                {"status", "odd"}, {"createdAt", "yesterday"}, {"content", {{{"type", "image"}}}},
                {"errorCode", 5}}) {
            Json bad = good;
            bad[key] = value;
            QVERIFY_THROWS_EXCEPTION(JsonError, chatMessageFromPlainJson(bad));
        }
    }

    void writesOneConversationAndTheIndex() {
        PagedChatStorage pages(*preferences, "me");
        QList<ChatRecord> all;
        for (int i = 0; i < 51; ++i)
            all += conversation(QString::number(i), said(QString(9000, u'猫')));
        keep(pages, all);
        const auto before = keys();
        QCOMPARE(before.size(), 1 + 2 + 51 * 2);

        ChatRecord changed = pages.all()[7];
        changed.messages = said("new");
        const auto contents = [this] {
            QMap<QString, QString> all;
            for (const QString &key : keys()) all[key] = *preferences->text(key);
            return all;
        };
        const auto earlier = contents();
        keep(pages, {changed});
        const auto now = contents();
        QCOMPARE(std::ranges::count_if(now.keys(),
                     [&](const QString &key) { return now[key] != earlier.value(key); }),
            2);  // its messages and a page of the index
        QCOMPARE(keys().size(), before.size() - 1);

        restart();
        const PagedChatStorage again(*preferences, "me");
        QCOMPARE(again.all().size(), 51);
        QCOMPARE(again.messages(again.all()[7]), said("new"));
        QCOMPARE(again.messages(again.all()[50]), said(QString(9000, u'猫')));
    }
    void cutsNoCharacterInHalf() {
        PagedChatStorage pages(*preferences, "me");
        const Json messages = said("a" + QString("𠮟").repeated(20000));
        keep(pages, {conversation("a", messages)});
        QCOMPARE(pages.messages(pages.all()[0]), messages);
        restart();
        QCOMPARE(PagedChatStorage(*preferences, "me").messages(pages.all()[0]), messages);
    }
    void outlivesALostPiece() {
        PagedChatStorage pages(*preferences, "me");
        keep(pages, {conversation("a", said("1")), conversation("b", said("2"))});
        resultOf(preferences->remove("ai_chat_pages_v4:me:body:" + pages.all()[0].body + ":0"));
        QVERIFY_THROWS_EXCEPTION(PreferencesFailure, pages.messages(pages.all()[0]));
        auto all = pages.all();
        all[0].messages = said("1");
        keep(pages, all);
        QCOMPARE(pages.messages(pages.all()[0]), said("1"));
    }
    /// With a damaged index, titles may be lost but never conversations.
    void findsConversationsWithoutTheirIndex_data() {
        QTest::addColumn<QRegularExpression>("damaged");  // keys
        QTest::addColumn<std::optional<QString>>("left");
        QTest::addColumn<int>("titles");
        const QRegularExpression head("head"), page("index:.*:0"), both("head|index");
        QTest::newRow("no head") << head << std::optional<QString>() << 60;
        QTest::newRow("damaged head") << head << std::optional<QString>("{") << 60;
        QTest::newRow("no page") << page << std::optional<QString>() << 10;
        QTest::newRow("damaged page") << page << std::optional<QString>("zeros") << 59;
        QTest::newRow("neither head nor pages") << both << std::optional<QString>() << 0;
    }
    void findsConversationsWithoutTheirIndex() {
        QFETCH(QRegularExpression, damaged);
        QFETCH(std::optional<QString>, left);
        PagedChatStorage pages(*preferences, "me");
        QList<ChatRecord> all;
        for (int i = 0; i < 60; ++i) {
            const QString key = "word:" + QString::number(i) + "#7";
            all += conversation(key,
                storedMessages(
                    {{.id = "m" + key, .sessionId = key, .content = {TextBlock{"Why?"}}}}, labels));
        }
        keep(pages, all);
        for (const QString &key : preferences->keys("ai_chat_pages_v4:me:").filter(damaged)) {
            QString text = *preferences->text(key);
            if (left == "zeros") {
                const auto entry = text.indexOf("word:20#");
                left = text.replace(entry, 100, QString(100, QChar(0)));
            }
            resultOf(preferences->change({{key, left}}));
        }

        // also after changes, restarts and further damage
        for (int start = 0; start < 3; ++start) {
            if (start == 2) resultOf(preferences->remove("ai_chat_pages_v4:me:head"));
            restart();
            PagedChatStorage found(*preferences, "me");
            QCOMPARE(found.all().size(), 60);
            QSet<QString> keys;
            int titles = 0;
            for (const ChatRecord &record : found.all()) {
                keys += record.key();
                titles += record.about["title"] == "t";
                QCOMPARE(found.messages(record).size(), 1u);
            }
            QCOMPARE(keys.size(), 60);
            QTEST(titles, "titles");
            const auto lost = std::ranges::find(found.all(), "word:20#7", &ChatRecord::key);
            if (titles < 60) {
                QCOMPARE(lost->about["title"], "Why?");
                QCOMPARE(lost->about["scope"], "word");
                QCOMPARE(lost->about["scopeEntityId"], "20");
            }
            keep(found, found.all());
        }
    }
    /// There was room for the index, but not for the messages that it tells of.
    void goesOnAfterAFullDisk() {
        const auto asked = [](const QString &key, const QString &text) {
            return conversation(key,
                storedMessages(
                    {{.id = "m" + key, .sessionId = key, .content = {TextBlock{text}}}}, labels));
        };
        {
            PagedChatStorage pages(*preferences, "me");
            QVERIFY(keep(pages, {asked("general#1", "before"), asked("general#2", "?")}));
            const qint64 log = QFileInfo(folder.path() + "/preferences.db-wal").size();
            const FullDisk full(log + 50'000);
            const QString article(500'000, 'a');
            QVERIFY(!keep(pages, {asked("general#1", article)}));
            QVERIFY(!keep(pages, {asked("general#3", article)}));
            QVERIFY(keep(pages, {asked("general#2", "!")}));
            preferences.reset();
        }
        restart();
        const PagedChatStorage pages(*preferences, "me");
        QCOMPARE(pages.all().size(), 3);
        QCOMPARE(pages.messages(*pages.find("general#1")), *asked("general#1", "before").messages);
        QCOMPARE(pages.find("general#1")->about["title"], "t");
        QCOMPARE(pages.messages(*pages.find("general#2")), *asked("general#2", "!").messages);
        QVERIFY_THROWS_EXCEPTION(PreferencesFailure, pages.messages(*pages.find("general#3")));
    }
    void forgetsWhatItCannotRead() {
        resultOf(PagedChatStorage(*preferences, "me").keep(conversation("a", said("secret"))));
        for (const QString &key : keys())
            if (key.contains("index")) resultOf(preferences->remove(key));
        PagedChatStorage damaged(*preferences, "me");
        resultOf(damaged.clear());
        QVERIFY(keys().isEmpty());
        for (const QFileInfo &file : QDir(folder.path()).entryInfoList(QDir::Files)) {
            QFile content(file.filePath());
            QVERIFY(content.open(QFile::ReadOnly));
            QVERIFY2(!content.readAll().contains("secret"), qPrintable(file.fileName()));
        }
    }
    void takesOverTheEarlierForm() {
        resultOf(preferences->setText("ai_chat_local_v3:me",
            R"({"sessions":[{"sessionKey":"a","title":"old","messages":[{"role":"user","createdAt":"2026-01-01T00:00:00.000Z"}]}]})"));
        const PagedChatStorage pages(*preferences, "me");
        QCOMPARE(pages.all().size(), 1);
        QCOMPARE(pages.all()[0].count, 1);
        QCOMPARE(pages.all()[0].latestUserAt, "2026-01-01T00:00:00.000Z");
    }
};
QTEST_MAIN(TestStoredConversations)
#include "test_stored_conversations.moc"
