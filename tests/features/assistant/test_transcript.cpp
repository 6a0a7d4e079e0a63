// Scrolling through conversations of any content, in windows of any size. ROUNDS=3000 SEED=7 runs
// longer.
#include "features/assistant/assistant_view_model.h"
#include "features/assistant/replies/reply_copy.h"
#include "features/assistant/replies/reply_text.h"
#include "features/assistant/turn_rows.h"
#include "ready_to_ask.h"
#include "replies/long_reply.h"
#include <QQuickTextDocument>

class TestTranscript : public QObject {
    Q_OBJECT
public slots:
    void layOut() {
        if (++layouts_ > 300) qFatal("The rows are laid out without end");
    }
private slots:
    void initTestCase();
    void neitherFreezesNorJumps();
    void furiganaMovesNothing();
    void releasesDistantMessages();
    void releasesThemWithoutScrolling();
    void anotherConversationStandsStill();
    void homeLeadsToFirstMessage();
    void waitingQuestionsDontHideProposedChanges();
    void leadsToEarlierChanges();
    void splitsLongMessagesIntoRows_data();
    void splitsLongMessagesIntoRows();
    void repeatsTheHeadOfALongTable();
    void citesEachSourceInOneRow();

private:
    AssistantViewModel &conversation() {
        return learner_->app->session->service<AssistantViewModel>();
    }
    QQuickItem *list() { return learner_->find("assistant-transcript"); }
    template <class All> auto oneOf(const All &all) { return all[dice_.bounded(int(all.size()))]; }
    void has(const QString &key, int messages);
    void hasLongReplies(const QString &key, int messages);
    QString reply();
    void turnWheel(int notches);
    qreal below();
    QList<QQuickItem *> replies();
    QPointer<QQuickItem> firstInSight();
    bool shows(const char *control);
    struct Letter {
        QPointer<QQuickItem> text;
        qsizetype place = -1;  // index among the characters of the model, or that of the first one
        QRectF at;             // in coordinates of the list view
    };
    Letter firstLetter();
    QRectF placeOf(const Letter &letter);

    DevServer server_{{.writingPause = std::chrono::milliseconds(1)}};
    std::unique_ptr<Learner> learner_;
    int layouts_ = 0;  // since the last frame
    QRandomGenerator dice_{quint32(qEnvironmentVariableIntValue("SEED"))};
};

void TestTranscript::initTestCase() {
    learner_ = std::make_unique<Learner>(server_, Demo);
    QVERIFY(learner_->comesTo("/words"));
    readyToAsk(*learner_);
    learner_->app->router.go("/assistant");
    QVERIFY(learner_->sees("assistant-transcript"));
}

static WebSource webSource(const char *url) {
    WebSource source;
    source.url = QUrl(url);
    source.title = "A page";
    return source;
}

/// From a single word to ten times the height of the window.
QString TestTranscript::reply() {
    const QStringList parts{"A line.", longReply.left(300), longReply,
        "市場は「しじょう」とも「いちば」とも読みます。",
        "$$\\frac{a}{b} + " + QString::number(dice_.bounded(1000)) + "$$",
        "| a | b |\n|--|--|\n" + QString("| 食べる | to eat |\n").repeated(dice_.bounded(1, 30))};
    QStringList text;
    for (int i = oneOf(QList{1, 1, 2, 3, 8, 20}); i > 0; --i) text += oneOf(parts);
    return text.join("\n\n");
}

void TestTranscript::has(const QString &key, int messages) {
    auto &store = learner_->app->session->service<ChatSessionStore>();
    QList<ChatMessage> rows;
    for (int i = 0; i < messages; ++i) {
        ChatMessage message = newMessage(i % 2 ? ChatRole::assistant : ChatRole::user, key,
            {TextBlock{
                i % 2 ? reply() : longReply.left(1 + dice_.bounded(dice_.bounded(2) ? 60 : 900))}});
        if (i % 2 == 0 && !dice_.bounded(6))
            message.content += ImageBlock{.id = "photo", .mimeType = "image/jpeg"};
        if (i % 2 && !dice_.bounded(4))
            message.status = oneOf(QList{ChatMessageStatus::truncated, ChatMessageStatus::cancelled,
                ChatMessageStatus::failed});
        if (i % 2 && !dice_.bounded(4))
            message.webSearch = true,
            message.webSources = {
                webSource("https://example.com"), webSource("https://example.org")};
        rows += message;
    }
    store.ensureSession(key, ChatScopeKind::general, key);
    store.save(key, rows).detach();
}

void TestTranscript::turnWheel(int notches) {
    const QPointF at = list()->mapToScene({list()->width() / 2, list()->height() / 2});
    QWheelEvent event(at, learner_->window.mapToGlobal(at), {}, {0, notches * 120}, Qt::NoButton,
        Qt::NoModifier, Qt::NoScrollPhase, false);
    event.setTimestamp(quint64(QDateTime::currentMSecsSinceEpoch()));
    QCoreApplication::sendEvent(&learner_->window, &event);
    QTRY_VERIFY(!list()->property("moving").toBool());
}

/// Height of the content below the visible area.
qreal TestTranscript::below() {
    const auto place = [this](const char *name) { return list()->property(name).toReal(); };
    return place("originY") + place("contentHeight") - place("contentY") - place("height");
}

QList<QQuickItem *> TestTranscript::replies() {
    QList<QQuickItem *> items{list()};
    for (qsizetype i = 0; i < items.size(); ++i) items += items[i]->childItems();
    items.removeIf([](QQuickItem *item) { return !qobject_cast<ReplyText *>(item); });
    return items;
}

/// The first visible text.
QPointer<QQuickItem> TestTranscript::firstInSight() {
    QPointer<QQuickItem> first;
    const auto top = [this](const QQuickItem *item) { return item->mapToItem(list(), {}).y(); };
    for (QQuickItem *reply : replies()) {
        if (!reply->isVisible() || top(reply) + reply->height() <= 0 ||
            top(reply) >= list()->height())
            continue;
        if (!first || top(reply) < top(first)) first = reply;
    }
    return first;
}

static const QTextDocument &documentOf(const QQuickItem &text) {
    return *text.property("textDocument").value<QQuickTextDocument *>()->textDocument();
}

QRectF TestTranscript::placeOf(const Letter &letter) {
    if (letter.place < 0) return letter.text->mapRectToItem(list(), {0, 0, 1, 20});
    const QTextDocument &document = documentOf(*letter.text);
    const int place =
        plainTextOf(document).places.value(letter.place, document.characterCount() - 1);
    QRectF at;
    QMetaObject::invokeMethod(
        letter.text, "positionToRectangle", Q_RETURN_ARG(QRectF, at), Q_ARG(int, place));
    return letter.text->mapRectToItem(list(), at);
}

/// The first visible character.
TestTranscript::Letter TestTranscript::firstLetter() {
    const auto reply = firstInSight();
    if (!reply) return {};
    Letter letter{reply->property("edit").value<QQuickItem *>()};
    if (const qreal above = -reply->mapToItem(list(), {}).y(); above > 0) {
        int place = 0;
        QMetaObject::invokeMethod(letter.text, "positionAt", Q_RETURN_ARG(int, place),
            Q_ARG(double, letter.text->property("leftPadding").toDouble()), Q_ARG(double, above));
        letter.place = plainTextOf(documentOf(*letter.text), 0, place).text.size();
    }
    letter.at = placeOf(letter);
    return letter;
}

void TestTranscript::neitherFreezesNorJumps() {
    failOnWarnings();
    connect(&learner_->window, &QQuickWindow::afterAnimating, this, [this] { layouts_ = 0; });
    connect(list(), SIGNAL(contentHeightChanged()), this, SLOT(layOut()));

    const int rounds = std::max(60, qEnvironmentVariableIntValue("ROUNDS"));
    for (int round = 0; round < rounds; ++round) {
        const QString key = "general#" + QString::number(round);
        const int messages = oneOf(QList{2, 2, 4, 4, 4, 6, 10, 40});
        has(key, messages);
        conversation().open(key);
        QTRY_COMPARE(conversation().state().sessionId, key);
        learner_->window.grabWindow();
        QVERIFY2(std::abs(below()) < 1,
            qPrintable(QString("Round %1 opens %2 above its end").arg(round).arg(below())));

        const int asks = dice_.bounded(8);
        const QString said = asks < 2 ? reply() : QString();
        if (asks < 2) conversation().send("/say " + QString(said).replace("\n", "\n/say "));
        if (asks == 2) conversation().send("Make me a wordbook of what I keep getting wrong");
        for (int step = 0; step < 8; ++step) {
            const Letter letter = below() > 20 ? firstLetter() : Letter();
            const int change = dice_.bounded(5);
            switch (change) {
            case 0: learner_->resize({500 + dice_.bounded(1200), 300 + dice_.bounded(900)}); break;
            case 1:
                learner_->app->kit.appearance.setSystem(
                    {.reducedMotion = true, .textScale = oneOf(QList{0.8, 1.0, 1.5, 2.0})});
                break;
            default: turnWheel(oneOf(QList{1, 2, 5, 20, -1, -3, -20}));
            }
            learner_->window.grabWindow();
            if (change < 2 && letter.text && letter.place >= 0 && below() >= 1)
                QVERIFY2(
                    std::abs(placeOf(letter).y() - letter.at.y()) < 4 * placeOf(letter).height(),
                    qPrintable(
                        QString("Round %1, step %2: the line that is read moves from %3 to %4")
                            .arg(round)
                            .arg(step)
                            .arg(letter.at.y())
                            .arg(placeOf(letter).y())));
            const Letter read = below() > 20 ? firstLetter() : Letter();
            for (int frame = 0; frame < 3; ++frame) {
                QTest::qWait(5);
                learner_->window.grabWindow();
                if (read.text && below() >= 1)
                    QVERIFY2(std::abs(placeOf(read).y() - read.at.y()) < 1,
                        qPrintable(QString("Round %1, step %2: jumps by %3")
                                .arg(round)
                                .arg(step)
                                .arg(placeOf(read).y() - read.at.y())));
            }
        }
        if (!conversation().state().changes.isEmpty())
            dice_.bounded(2) ? conversation().confirmChanges() : conversation().discardChanges();
        conversation().stop();
        QTRY_VERIFY(!conversation().isBusy());
        if (asks < 2) {  // no text is lost, even if the reply was stopped
            const auto kept = learner_->app->session->service<ChatSessionStore>().load(key).last();
            const QString text = kept.text().trimmed();
            const bool whole = kept.status == ChatMessageStatus::complete;
            QCOMPARE(text, whole ? said.trimmed() : said.first(std::min(text.size(), said.size())));
        }
    }
}

/// When a reply is complete, furigana replaces the readings in brackets.
void TestTranscript::furiganaMovesNothing() {
    conversation().openNew();
    QStringList lines;
    for (int i = 10; i < 70; ++i)
        lines += QString("/say Line %1: 宿題（しゅくだい）をする。\n/say ").arg(i);
    conversation().send(lines.join('\n'));
    const auto textOf = [this] {
        const auto reply = firstInSight();
        return reply ? reply->property("edit").value<QQuickItem *>() : nullptr;
    };
    const auto plain = [](const QQuickItem *text) { return plainTextOf(documentOf(*text)).text; };
    QTRY_VERIFY(textOf() && plain(textOf()).contains("Line 50"));
    turnWheel(5);
    const Letter read = firstLetter();
    const QString said = plain(read.text);
    const QString line = said.mid(said.indexOf("Line", read.place), 7);
    const auto place = [&] { return placeOf({read.text, plain(read.text).indexOf(line), {}}).y(); };
    const qreal before = place();
    QTRY_VERIFY(!conversation().isBusy() && !plain(read.text).contains("（"));
    learner_->window.grabWindow();
    QVERIFY2(std::abs(place() - before) < 30,
        qPrintable(QString("%1 moves from %2 to %3").arg(line).arg(before).arg(place())));
}

void TestTranscript::hasLongReplies(const QString &key, int messages) {
    auto &store = learner_->app->session->service<ChatSessionStore>();
    QList<ChatMessage> rows;
    for (int i = 0; i < messages; ++i)
        rows += newMessage(i % 2 ? ChatRole::assistant : ChatRole::user, key,
            {TextBlock{i % 2 ? longReply : "And now?"}});
    store.ensureSession(key, ChatScopeKind::general, key);
    store.save(key, rows).detach();
}

void TestTranscript::releasesDistantMessages() {
    hasLongReplies("many", 60);
    conversation().open("many");
    QTRY_VERIFY(firstInSight());
    const QPointer<QQuickItem> selected = replies().last()->property("edit").value<QQuickItem *>();
    selected->forceActiveFocus();
    QMetaObject::invokeMethod(selected, "selectAll");

    for (int page = 0; page < 40; ++page) {
        turnWheel(1000);
        learner_->window.grabWindow();
        QCoreApplication::processEvents();
    }
    QCOMPARE(conversation().rows()->rowCount(), 60);
    QVERIFY(firstInSight());
    QTRY_VERIFY(replies().size() < 12);
    QVERIFY2(selected, "The selected text is gone");

    const qreal height = list()->property("contentHeight").toReal();
    turnWheel(-1000);
    learner_->window.grabWindow();
    QVERIFY(firstInSight());
    QVERIFY(std::abs(below()) < 1);
    QVERIFY(std::abs(list()->property("contentHeight").toReal() - height) < 100);
}

/// Somebody keeps writing at the end of the conversation.
void TestTranscript::releasesThemWithoutScrolling() {
    hasLongReplies("written", 40);
    conversation().open("written");
    for (int page = 0; page < 20; ++page) {
        conversation().showOlder();
        learner_->window.grabWindow();
    }
    QCOMPARE(replies().size(), 20);
    const qreal height = list()->property("contentHeight").toReal();
    conversation().send("/say Yes.");
    QTRY_VERIFY(replies().size() < 12);
    learner_->window.grabWindow();
    QVERIFY(std::abs(below()) < 1);
    QVERIFY(list()->property("contentHeight").toReal() > height);

    // a reply that grows far below
    const auto grows = [this] {
        return std::ranges::any_of(
            replies(), [](const QQuickItem *reply) { return reply->property("growing").toBool(); });
    };
    for (int page = 0; page < 5; ++page) turnWheel(20);
    conversation().send("/say " + QString(longReply).repeated(30).replace("\n", "\n/say "));
    QTRY_VERIFY(grows());
    QTRY_VERIFY(!grows());
    QVERIFY(conversation().state().streaming);
    conversation().stop();
    QTRY_VERIFY(!conversation().isBusy());
}

/// While a reply pushes up the messages of the previous one.
void TestTranscript::anotherConversationStandsStill() {
    learner_->app->kit.appearance.setSystem({.reducedMotion = false});
    hasLongReplies("still", 4);
    conversation().openNew();
    conversation().send("/say " + QString(longReply).repeated(9).replace("\n", "\n/say "));
    const auto rises = [this] { return list()->property("behind").toReal() > 0; };
    QTRY_VERIFY(rises());
    conversation().open("still");
    learner_->window.grabWindow();
    QVERIFY(!rises());
    learner_->app->kit.appearance.setSystem({.reducedMotion = true});
}

/// However many older messages are added on the way, a few with each frame.
void TestTranscript::homeLeadsToFirstMessage() {
    hasLongReplies("long", 60);
    conversation().open("long");
    learner_->window.grabWindow();
    QVERIFY(conversation().rows()->rowCount() < 20);
    QQuickItem *message = replies().last();
    while (!message->property("index").isValid()) message = message->parentItem();
    message->forceActiveFocus(Qt::TabFocusReason);
    learner_->pressKey(Qt::Key_Home);
    learner_->window.grabWindow();
    QVERIFY(conversation().rows()->rowCount() < 40);
    QVERIFY(learner_->find("assistant-transcript-returning"));
    QTRY_COMPARE(conversation().rows()->rowCount(), 60);
    QTRY_COMPARE(list()->property("contentY"), -list()->property("topMargin").toReal());
    const auto focused = [&] { return learner_->window.activeFocusItem()->property("index"); };
    QTRY_COMPARE(focused(), 0);
    QVERIFY(!learner_->find("assistant-transcript-returning"));
    learner_->pressKey(Qt::Key_End);
    QTRY_COMPARE(focused(), 59);
}

/// Whether the control comes into the visible area.
bool TestTranscript::shows(const char *control) {
    return waitUntil([&] {
        learner_->window.grabWindow();
        const auto *item = learner_->find(control);
        const double y = item ? item->mapToItem(list(), {}).y() : -1;
        return y > 0 && y + item->height() < list()->height();
    });
}

void TestTranscript::waitingQuestionsDontHideProposedChanges() {
    conversation().openNew();
    const QString key = conversation().state().sessionId;
    conversation().send("/slow\n/call create_wordbook {\"name\": \"Trees\"}\n/then\n/say Shall I?");
    conversation().send("/say Yes.\n" + QString("And what does this mean?\n").repeated(100));
    QTRY_COMPARE(conversation().state().changes.size(), 1);
    QVERIFY(shows("ai-action-0"));
    QVERIFY(below() > list()->height());

    conversation().openNew();
    QTRY_VERIFY(!learner_->find("ai-action-0"));
    conversation().open(key);
    QVERIFY(shows("ai-action-0"));

    conversation().discardChanges();
    QTRY_VERIFY(!conversation().isBusy());
    learner_->window.grabWindow();
    QVERIFY(std::abs(below()) < 1);
}

/// Another device has continued the conversation.
void TestTranscript::leadsToEarlierChanges() {
    conversation().openNew();
    const QString key = conversation().state().sessionId;
    for (int i = 0; i < 6; ++i) conversation().send(QString("猫？\n").repeated(20));
    conversation().send("/call create_wordbook {\"name\": \"Hills\"}\n/then\n/say Shall I?");
    QTRY_COMPARE(conversation().state().changes.size(), 1);
    auto &store = learner_->app->session->service<ChatSessionStore>();
    QTRY_VERIFY(store.record(key));
    Json there = *store.conversation(*store.record(key));
    there["messages"].push_back(chatMessageToPlainJson(
        newMessage(ChatRole::user, key, {TextBlock{longReply}}), store.labels()));
    QVERIFY(resultOf(store.merge({jsonBytes(there)})));
    conversation().openNew();
    QTRY_VERIFY(!learner_->find("ai-action-0"));
    conversation().open(key);
    QVERIFY(shows("assistant-changes-above"));
    learner_->find("assistant-changes-above")->forceActiveFocus(Qt::TabFocusReason);
    learner_->pressKey(Qt::Key_Space);
    QVERIFY(shows("ai-action-0"));
    QCOMPARE(learner_->window.activeFocusItem()->objectName(), "ai-action-0");
    learner_->press("ai-actions-confirm");
    QTRY_VERIFY(!conversation().state().outcome.isEmpty());
    QTRY_VERIFY(!learner_->find("assistant-changes-above"));
    learner_->window.grabWindow();
    // the report is where the changes were
    QVERIFY(firstInSight()->property("text").toString().contains("Hills"));
}

void TestTranscript::splitsLongMessagesIntoRows_data() {
    QTest::addColumn<ChatRole>("role");
    QTest::addColumn<QString>("text");
    const auto row = [](const char *name, ChatRole role, const QString &line) {
        QTest::newRow(name) << role << line.repeated(50000 / line.size() + 1);
    };
    row("a question without any end", ChatRole::user, "🦊🦊🦊");
    row("a question of many lines", ChatRole::user, "What does this mean?\n");
    row("a reply of many paragraphs", ChatRole::assistant, "猫 is a cat.\n\n");
    row("a reply that is a list", ChatRole::assistant,
        "1. A cat sleeps.\n\n    猫が寝る。\n\n    - It purrs.\n\n");
    QTest::newRow("a reply that is one block of code")
        << ChatRole::assistant
        << "```\n" + QString("int cat = 1;\n").repeated(5000) + "```\n\nThat is all.";
}

void TestTranscript::splitsLongMessagesIntoRows() {
    QFETCH(ChatRole, role);
    QFETCH(QString, text);
    const auto rows = rowsOf(newMessage(role, "long", {TextBlock{text}}),
        learner_->app->session->service<ChatSessionStore>());
    QVERIFY(rows.size() > 3);
    QString all;
    for (const TranscriptRow &row : rows) {
        QVERIFY(row.text.size() < 25000);
        QVERIFY(row.text.isValidUtf16());
        QVERIFY(!row.text.startsWith(' '));      // part of an item would become code
        QCOMPARE(row.text.count("```") % 2, 0);  // each row contains complete code blocks
        all += row.text;
    }
    QCOMPARE(all.remove("```\n"), QString(text).remove("```\n"));
    QCOMPARE(rows.last().whole, text);
}

/// Each row has a table of its own, which is short enough to be laid out while it grows.
void TestTranscript::repeatsTheHeadOfALongTable() {
    const QString head = "| Word | Meaning |\n|:--|--:|\n", line = "| 猫 | a cat |\n",
                  table = head + line.repeated(1000), before = "Here they are:\n",
                  after = "\nThat is all.";
    const auto rows =
        rowsOf(newMessage(ChatRole::assistant, "long", {TextBlock{before + table + after}}),
            learner_->app->session->service<ChatSessionStore>());
    QVERIFY(rows.size() > 3);
    QString all;
    for (const TranscriptRow &row : rows) {
        QVERIFY(row.text.startsWith((all.isEmpty() ? before : "") + head + line));
        QVERIFY(row.text.size() < 3100);
        all += all.isEmpty() ? row.text : row.text.sliced(head.size());
    }
    QCOMPARE(all, before + table + after);
}

void TestTranscript::citesEachSourceInOneRow() {
    const QString paragraph = "Cats sleep a lot.\n\n";
    ChatMessage reply =
        newMessage(ChatRole::assistant, "long", {TextBlock{paragraph.repeated(1000)}});
    reply.webSources.resize(3);
    reply.webSources[0].end = 17;
    reply.webSources[1].end = int(paragraph.size()) * 500 + 17;
    QStringList cited;
    for (const TranscriptRow &row :
        rowsOf(reply, learner_->app->session->service<ChatSessionStore>())) {
        const QString text = withAdditions(row.text, {}, row.webSources);
        for (const QString &part : text.split(ReplyLetter::citation).sliced(1))
            cited += part.section(ReplyLetter::endOfCitation, 0, 0);
    }
    QCOMPARE(cited, (QStringList{"0", "1", "2"}));
}

QTEST_MAIN(TestTranscript)
#include "test_transcript.moc"
