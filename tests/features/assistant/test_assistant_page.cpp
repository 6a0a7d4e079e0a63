#include "assistive_technology.h"
#include "config/settings.h"
#include "features/assistant/assistant_view_model.h"
#include "features/assistant/replies/reply_text.h"
#include "ready_to_ask.h"
#include "replies/long_reply.h"
#include "ui/assistant/assistant_prefill.h"
#include <QClipboard>
#include <QMimeData>

using namespace std::chrono_literals;

/// The assistant's page.
class TestAssistantPage : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void followsReplyUntilScrolled();
    void keepsSelectionWhileStreaming();
    void keepsSelectionWhenReplyCompletes();
    void focusesComposerAfterClick();
    void queuesNextQuestion();
    void confirmsBeforeReplacingDraft();
    void offersActionForIncompleteReply_data();
    void offersActionForIncompleteReply();
    void saysRepliesOnce();
    void incompleteReplyIsNotRepeatedForItsChanges();
    void keepsTypingFocus();
    void sendsFromEveryControl();
    void returnsFocusToComposer_data();
    void returnsFocusToComposer();
    void truncatesLongInput();
    void showsElapsedTime();
    void showsAllReadings();
    void readsWordsInTheirSentence();
    void saysReadingsInBrackets();
    void showsReadingsAfterOutage();
    void readsMessagesByKeyboard();
    void changesNeedConfirmation();
    void unseenChangesAreKept();
    void longConversationOpensAtEnd();
    void endIsAlignedToBottom();
    void showsWebPagesAndPictures();
    void ratesAndReportsReply();
    void attachesPhotos();
    void rejectsInvalidPhotos();
    void acceptsPastedAndDroppedFiles_data();
    void acceptsPastedAndDroppedFiles();
    void offersPreviousConversationAboutWord();
    void keepsPastedDraft();
    void replacesUnchangedQuestion();
    void opensQuizOfEarlierDay();
    void typingPressesNoButton();
    void asksFromQuiz();

private:
    AssistantViewModel &conversation() {
        return learner_->app->session->service<AssistantViewModel>();
    }
    const AssistantState &state() { return conversation().state(); }
    QQuickItem *list() { return learner_->find("assistant-transcript"); }
    void ask(const QString &question) {
        learner_->type("assistant-composer-input", question);
        learner_->press("assistant-composer-send");
    }
    /// Takes the focus from the composer.
    void pressBeside() {
        QTest::mouseClick(
            &learner_->window, Qt::LeftButton, {}, list()->mapToScene({4, 4}).toPoint());
    }
    void turnWheel(int notches) {
        const QPointF at = list()->mapToScene({list()->width() / 2, list()->height() / 2});
        QWheelEvent event(at, learner_->window.mapToGlobal(at), {}, {0, notches * 120},
            Qt::NoButton, Qt::NoModifier, Qt::NoScrollPhase, false);
        event.setTimestamp(quint64(QDateTime::currentMSecsSinceEpoch()));
        QCoreApplication::sendEvent(&learner_->window, &event);
        QTRY_VERIFY(!list()->property("moving").toBool());
    }
    /// The text of the latest reply.
    ReplyText *reply() {
        ReplyText *last = nullptr;
        QList<QQuickItem *> items{list()};
        for (qsizetype i = 0; i < items.size(); ++i) {
            if (auto *text = qobject_cast<ReplyText *>(items[i]); text && text->isVisible())
                last = text;
            items += items[i]->childItems();
        }
        return last;
    }
    bool growsTo(qreal height) {
        return waitUntil([&] { return list() && reply() && reply()->height() > height; });
    }
    QUrl notes(int number) {
        QFile file(folder_.filePath(QString("%1.txt").arg(number)));
        if (!file.open(QFile::WriteOnly) || file.write("Notes") < 0) qFatal("There is no room");
        return QUrl::fromLocalFile(file.fileName());
    }
    QQuickItem *words() { return reply()->property("edit").value<QQuickItem *>(); }

    DevServer server_{{.writingPause = std::chrono::milliseconds(8)}};
    QTemporaryDir folder_;
    std::unique_ptr<Learner> learner_;
};

void TestAssistantPage::initTestCase() {
    learner_ = std::make_unique<Learner>(server_, Demo);
    QVERIFY(learner_->comesTo("/words"));
    learner_->app->settings->language.set(AppLocale::en).detach();
    readyToAsk(*learner_);
    learner_->app->platform.host->registerMethod(
        "quelta/storage", "attachmentsDir", [this](auto) { return folder_.path(); });
    server_.rows("update settings set exampleQuizRatio = 0, writingQuizRatio = 0");
}

void TestAssistantPage::init() {
    learner_->app->router.go("/assistant");
    conversation().stop();
    QTRY_VERIFY(!state().streaming);
    conversation().openNew();
    QVERIFY(learner_->sees("assistant-transcript"));
}

/// Scrolls with a growing reply until the learner scrolls up.
void TestAssistantPage::followsReplyUntilScrolled() {
    // long enough to go on until the end of the test, however slow the machine is
    conversation().send("/say " + QString(longReply).repeated(20).replace("\n", "\n/say "));
    for (const int height : {300, 700, 1100}) {
        QVERIFY(growsTo(height));
        learner_->window.grabWindow();
        const qreal below = list()->property("originY").toReal() +
            list()->property("contentHeight").toReal() - list()->property("contentY").toReal() -
            list()->height();
        QVERIFY2(std::abs(below) < 1, qPrintable(QString::number(below)));
    }
    turnWheel(2);
    const qreal place = reply()->mapToScene({}).y(), height = reply()->height();
    for (const int more : {100, 200, 300, 400, 500, 600}) {
        QVERIFY(growsTo(height + more));
        learner_->window.grabWindow();
        QCOMPARE(reply()->mapToScene({}).y(), place);
    }
    learner_->press("assistant-to-newest");
    QVERIFY(growsTo(reply()->height() + 100));
    QTRY_VERIFY(!learner_->find("assistant-to-newest"));
    QVERIFY(reply()->mapToScene({}).y() < place - 500);
}

/// Also when furigana appears and brackets are removed.
void TestAssistantPage::keepsSelectionWhenReplyCompletes() {
    ask("How is 市場 read, しじば or いちば?");
    QTRY_VERIFY(state().streaming && reply() && reply()->height() > 150);
    QString shown;
    QMetaObject::invokeMethod(
        words(), "getText", Q_RETURN_ARG(QString, shown), Q_ARG(int, 0), Q_ARG(int, 10000));
    QMetaObject::invokeMethod(words(), "select", Q_ARG(int, 3), Q_ARG(int, int(shown.size()) - 20));
    reply()->copy();
    const QString chosen = QGuiApplication::clipboard()->text();
    QTRY_VERIFY(!state().streaming && reply()->above()->rowCount() > 0);
    reply()->copy();
    QCOMPARE(QGuiApplication::clipboard()->text().first(20), chosen.first(20));
    QCOMPARE(QGuiApplication::clipboard()->text().last(10), chosen.last(10));
}

/// Also after a change of theme, language or tab.
void TestAssistantPage::keepsSelectionWhileStreaming() {
    ask("What is the て-form?");
    QVERIFY(growsTo(900));
    turnWheel(10);
    QMetaObject::invokeMethod(words(), "select", Q_ARG(int, 10), Q_ARG(int, 60));
    const auto copied = [this] {
        reply()->copy();
        return QGuiApplication::clipboard()->text();
    };
    const QString chosen = copied();
    const qreal place = reply()->mapToScene({}).y();
    QVERIFY(chosen.size() > 40);

    learner_->app->kit.appearance.setMode(Appearance::Dark);
    learner_->app->settings->language.set(AppLocale::ko).detach();
    learner_->app->router.selectTab(0);
    QTest::qWait(100);
    learner_->app->router.selectTab(2);
    QVERIFY(growsTo(1500));
    QCOMPARE(copied(), chosen);
    QCOMPARE(reply()->mapToScene({}).y(), place);
    learner_->app->kit.appearance.setMode(Appearance::Light);
    learner_->app->settings->language.set(AppLocale::en).detach();
    QTRY_VERIFY(!state().streaming);
    QCOMPARE(copied(), chosen);
    QCOMPARE(reply()->mapToScene({}).y(), place);
}

void TestAssistantPage::focusesComposerAfterClick() {
    learner_->press("desktop-navigation-2");  // the current tab
    learner_->type("Hello");
    QCOMPARE(learner_->textOf("assistant-composer-input"), "Hello");
    learner_->type("assistant-composer-input", " ");
}

void TestAssistantPage::queuesNextQuestion() {
    ask("What is the て-form?");
    QVERIFY(growsTo(100));
    ask("Hello");
    ask("Never mind");
    QTRY_COMPARE(conversation().rows()->rowCount(), 4);
    learner_->press("assistant-composer-cancel");
    QTRY_VERIFY(!state().streaming);
    const RowModel &rows = *conversation().rows();
    QCOMPARE(rows.rowCount(), 4);
    const auto waiting = rows.data(rows.index(2, 0), Qt::UserRole).value<TranscriptRow>();
    learner_->press("assistant-send-" + waiting.id);
    QTRY_VERIFY(rows.rowCount() == 5 && !state().streaming);
    const auto held = rows.data(rows.index(4, 0), Qt::UserRole).value<TranscriptRow>();
    QCOMPARE(held.kind, TranscriptRowKind::Waiting);
    QCOMPARE(held.whole, "Never mind");
}

void TestAssistantPage::confirmsBeforeReplacingDraft() {
    ask("Hello");
    QTRY_VERIFY(!state().streaming && reply());
    const QString edit = "assistant-edit-" +
        conversation()
            .rows()
            ->data(conversation().rows()->index(0, 0), Qt::UserRole)
            .value<TranscriptRow>()
            .id;
    learner_->type("assistant-composer-input", "A draft");
    learner_->press(edit);
    learner_->press("quelta-confirm-cancel");
    QCOMPARE(learner_->textOf("assistant-composer-input"), "A draft");
    learner_->press(edit);
    learner_->press("quelta-confirm-accept");
    QTRY_COMPARE(learner_->textOf("assistant-composer-input"), "Hello");

    pressBeside();
    learner_->press(edit);
    learner_->type("!");
    QCOMPARE(learner_->textOf("assistant-composer-input"), "Hello!");
}

void TestAssistantPage::offersActionForIncompleteReply_data() {
    QTest::addColumn<QString>("question");
    QTest::addColumn<QString>("button");
    QTest::addColumn<int>("messages");  // afterwards
    QTest::addColumn<QString>("draft");
    QTest::newRow("failed") << "/overloaded" << "assistant-reply-resend" << 2 << "";
    QTest::newRow("too long") << "/long" << "assistant-reply-continueReply" << 4 << "";
    QTest::newRow("declined") << "/declined" << "assistant-reply-editQuestion" << 2 << "/declined";
}

void TestAssistantPage::offersActionForIncompleteReply() {
    QFETCH(QString, question);
    QFETCH(QString, button);
    learner_->type("assistant-composer-input", question);
    const ScreenReader reader;  // the welcome has been said
    learner_->press("assistant-composer-send");
    QVERIFY(learner_->sees(button));
    QTRY_COMPARE(reader.announced.size(), 1);
    pressBeside();
    learner_->press(button);
    learner_->type("!");
    QTRY_VERIFY(!state().streaming);
    QTEST(conversation().rows()->rowCount(), "messages");
    QFETCH(QString, draft);
    QCOMPARE(learner_->textOf("assistant-composer-input"), draft + '!');
    learner_->type("assistant-composer-input", " ");
}

/// Not again when the learner comes back to the page.
void TestAssistantPage::saysRepliesOnce() {
    const ScreenReader reader;
    for (const char *question : {"/overloaded", "/say Yes."}) {
        reader.announced.clear();
        ask(question);
        QTRY_COMPARE(reader.announced.size(), 1);
        learner_->app->router.go("/words");
        QTest::qWait(100);
        learner_->app->router.go("/assistant");
        QTest::qWait(300);
        QCOMPARE(reader.announced.size(), 1);
    }
}

/// Once its changes are applied, it would propose them again.
void TestAssistantPage::incompleteReplyIsNotRepeatedForItsChanges() {
    conversation().send("/call create_wordbook {\"name\": \"Cut\"}\n/then\n/say Shall I?\n/cut");
    const auto saysWhy = [this] {
        const QString said = ScreenReader().read(learner_->window);
        return said.contains("It stopped before finishing") && !said.contains("send again");
    };
    QVERIFY(learner_->sees("ai-actions-confirm"));
    QVERIFY(saysWhy());
    learner_->press("ai-actions-confirm");
    QTRY_VERIFY(state().changes.isEmpty() && !state().running);
    QTRY_VERIFY(saysWhy());
}

/// Also after other clicks, and while reading earlier messages.
void TestAssistantPage::keepsTypingFocus() {
    ask("What is the て-form?");
    QVERIFY(growsTo(1100));
    learner_->type("assistant-composer-input", "And ");
    learner_->press("assistant-websearch-toggle");
    learner_->press("assistant-websearch-toggle");
    const qreal place = list()->property("contentY").toReal();
    learner_->pressKey(Qt::Key_PageUp);
    QVERIFY(list()->property("contentY").toReal() < place - 100);
    learner_->press("assistant-session-list-button");
    QVERIFY(learner_->sees("assistant-session-category-general"));
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->sees("assistant-session-back"));
    learner_->pressKey(Qt::Key_Escape);
    learner_->pressKey(Qt::Key_Escape);
    learner_->type("this");
    learner_->find("assistant-websearch-toggle")->forceActiveFocus(Qt::TabFocusReason);
    learner_->type("?");
    QGuiApplication::clipboard()->setText(" and that");
    words()->forceActiveFocus();
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    pressBeside();
    learner_->type("?");
    QCOMPARE(learner_->textOf("assistant-composer-input"), "And this? and that?");
    learner_->type("assistant-composer-input", " ");
}

void TestAssistantPage::sendsFromEveryControl() {
    learner_->type("assistant-composer-input", "Hello");
    learner_->find("assistant-websearch-toggle")->forceActiveFocus(Qt::TabFocusReason);
    QTest::keyClick(&learner_->window, Qt::Key_Return, Qt::ControlModifier);
    QVERIFY(state().streaming);
    QCOMPARE(learner_->textOf("assistant-composer-input"), "");
}

void TestAssistantPage::returnsFocusToComposer_data() {
    QTest::addColumn<QString>("question");
    QTest::addColumn<QString>("button");
    const QString change = "/call create_wordbook {\"name\": \"%1\"}\n/then\n/say Shall I?";
    QTest::newRow("resend") << "/overloaded" << "assistant-reply-resend";
    QTest::newRow("apply changes") << change.arg("Applied") << "ai-actions-confirm";
    QTest::newRow("discard changes") << change.arg("Refused") << "ai-actions-cancel";
    QTest::newRow("to the end") << "/say " + longReply << "assistant-to-newest";
    QTest::newRow("stop") << "/silent" << "assistant-composer-cancel";
}
/// After a press that makes the button disappear or wait, what is typed next isn't lost.
void TestAssistantPage::returnsFocusToComposer() {
    QFETCH(QString, question);
    QFETCH(QString, button);
    const auto composer = [this] { return learner_->find("assistant-composer-input"); };
    server_.injectFault(
        {.method = "POST", .path = "/v1/wordbooks", .delay = std::chrono::seconds(2)});
    conversation().send(question);
    if (button == "assistant-to-newest") {
        QTRY_VERIFY(!state().streaming);
        turnWheel(8);
    }
    QVERIFY(learner_->sees(button));
    learner_->find(button)->forceActiveFocus(Qt::TabFocusReason);
    learner_->pressKey(Qt::Key_Space);
    QTRY_VERIFY_WITH_TIMEOUT(composer()->hasActiveFocus(), 1000);
    learner_->type("Next");
    QCOMPARE(learner_->textOf("assistant-composer-input").trimmed(), "Next");
    server_.clearFaults();
    learner_->type("assistant-composer-input", " ");
}

void TestAssistantPage::truncatesLongInput() {
    learner_->type("assistant-composer-input", "Explain: ");
    QGuiApplication::clipboard()->setText(QString("むかしむかし。\n").repeated(20'000));
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    QCOMPARE(learner_->textOf("assistant-composer-input").size(), 100'000);
    QVERIFY(learner_->reads("assistant-composer-note", "100000"));
    learner_->type("\nWhat is this?");  // below the text
    QVERIFY(learner_->textOf("assistant-composer-input").endsWith("What is this?"));
    QVERIFY(learner_->textOf("assistant-composer-input").startsWith("Explain: "));
    learner_->type("assistant-composer-input", " ");
    QTRY_VERIFY(!learner_->find("assistant-composer-note"));
}

/// Also if the clock of the device is wrong.
void TestAssistantPage::showsElapsedTime() {
    server_.forward(-10min);
    resultOf(learner_->app->accounts.me());
    ask("/silent");
    const auto told = [&] {
        QList<QQuickItem *> items{list()};
        for (qsizetype i = 0; i < items.size(); ++i) {
            if (items[i]->property("text").toString() == "Thinking · 3s") return true;
            items += items[i]->childItems();
        }
        return false;
    };
    QTRY_VERIFY(told());
    server_.forward(10min);
}

void TestAssistantPage::showsAllReadings() {
    ask("How is 市場 read, しじば or いちば?");
    QTRY_VERIFY(reply() && !state().streaming);
    QString shown;
    QMetaObject::invokeMethod(
        words(), "getText", Q_RETURN_ARG(QString, shown), Q_ARG(int, 0), Q_ARG(int, 10000));
    QVERIFY2(shown.contains("しじょう") && shown.contains("いちば"), qPrintable(shown));
}

/// Numbers and the rest of the sentence decide, not the first entry of the dictionary. What stays
/// unclear has no furigana.
void TestAssistantPage::readsWordsInTheirSentence() {
    const auto above = [this] {
        const RowModel &marks = *reply()->above();
        QStringList readings;
        for (int row = 0; row < marks.rowCount(); ++row)
            readings += marks.index(row, 0).data(Qt::UserRole).value<ReplyMark>().text;
        return readings.join(' ');
    };
    for (const auto &[text, readings] :
        {std::pair("午後3時に会議を開く。1月に5人、田中様は何時ですか。",
             "ごご じ かいぎ ひらく いちがつ にん たなか さま なんじ"),
            // dates
            {"5日と8日（ようか）と20日、4月1日と15日", "いつか ようか はつか しがつ ついたち にち"},
            {"1月5日（月）、8日 (木)、月・水・金",
                "いちがつ いつか げつ ようか もく げつ すい きん"},
            {"今日中に、1日3回", "きょう じゅう かい"},
            // counters
            {"3本と６本と3匹と3階と10分と45分",
                "さんぼん ろっぽん さんびき さんがい じゅっぷん よんじゅうごふん"},
            {"2人で100本を読む。", "ふたり よむ"},
            {"二匹と三本、二十分、四月一日", "にひき さんぼん にじゅっぷん しがつ ついたち"},
            // other words
            {"みんなで行った。昨日行った店。会議を行った。", "いっ きのう みせ かいぎ おこなっ"},
            {"辛いカレー。ドアが開いた。市場の魚は何ですか。", "からい あい さかな なん"},
            {"花が開いた。昨日は辛かった。", "はな きのう"},
            {"甲は乙に対し、丙を連れて行く。", "こう おつ たいし へい つれていく"},
            {"動詞のて形とます形、使役形。曲がった形。",
                "どうし てけい けい しえき けい まがっ かたち"},
            {"〜人と～本と～月と～年", "にん ほん がつ ねん"},
            {"気をつけて。気になって、何時間も木の下で失くした財布を探した。",
                "きをつけ きになっ なんじかん きのした なくし さいふ さがし"},
            {"学校に通った。こんな風に、側にいて。薬が効いた。お腹空いた。",
                "がっこう かよっ ふう そば くすり きい おなかすい"},
            {"上田さんと上野駅で会う。神田の本田さん。", "うえだ うえの えき あう かんだ ほんだ"},
            {"絵を描く。虫の音。夜が明けて、日の光が差す。",
                "えをかく むし ね よ あけ ひ ひかり さす"},
            {"数日後、君の様に良き友と。兎に角、有り難うと何時も言う。行く行く！",
                "すうじつ ご きみ よう よき とも とにかく ありがとう いつも いう いくいく"},
            {"お家のお義母さん、何時頃？", "うち かあ なんじ ごろ"},
            {"鶏もも肉と海の幸、大根1/2本を千切りに。桜は五分咲き。",
                "とり ももにく うみ さち だいこん せんぎり さくら ごぶざき"},
            // what the reply says
            {"明日（あす）、**家**（うち）。明日は家にいる。", "あす うち あす うち"}}) {
        ask(QString("/say ") + text);
        QTRY_VERIFY(reply() && !state().streaming);
        QTRY_COMPARE(above(), readings);
    }
}

/// Brackets that repeat the furigana are hidden, but screen readers don't say the furigana.
void TestAssistantPage::saysReadingsInBrackets() {
    ask("/say The 1st is 一日（ついたち）, to eat 食べる（たべる）.");
    QTRY_VERIFY(reply() && reply()->above()->rowCount() == 2);
    QVERIFY(reply()->spoken().startsWith("The 1st is 一日（ついたち）, to eat 食べる（たべる）."));
}

void TestAssistantPage::showsReadingsAfterOutage() {
    const char *path = "/v1/dictionary/segment";
    const size_t before = server_.requests("POST", path).size();
    server_.injectFault({.method = "POST", .path = path, .status = 503});
    ask("/say 猫がいる。");
    QTRY_VERIFY(reply() && !state().streaming && server_.requests("POST", path).size() > before);
    QTest::qWait(1000);
    QCOMPARE(reply()->above()->rowCount(), 0);
    server_.clearFaults();
    QTRY_COMPARE(reply()->above()->rowCount(), 1);
}

/// Tab enters the conversation at its newest message, and the arrow keys go on from there.
void TestAssistantPage::readsMessagesByKeyboard() {
    for (const char *question : {"/say One **cat**.", "/say Two dogs."}) {
        ask(question);
        QTRY_VERIFY(reply() && state().replyArrived && !state().streaming);
    }
    const ScreenReader reader;
    learner_->window.grabWindow();
    learner_->find("assistant-session-list-button")->forceActiveFocus();
    for (const auto &[key, message] :
        {std::pair(Qt::Key_Tab, "Assistant: Two dogs."), {Qt::Key_Up, "/say Two dogs."},
            {Qt::Key_Up, "Assistant: One cat."}, {Qt::Key_Down, "/say Two dogs."}}) {
        learner_->pressKey(key);
        const auto *read =
            QAccessible::queryAccessibleInterface(learner_->window.activeFocusItem());
        QCOMPARE(read->text(QAccessible::Name), message);
    }
    // leaves it after the buttons of the message
    for (int i = 0; i < 3; ++i) learner_->pressKey(Qt::Key_Tab);
    QVERIFY(learner_->find("assistant-composer-input")->hasActiveFocus());
}

/// The proposed changes are visible when the reply is complete, and applied after confirmation.
void TestAssistantPage::changesNeedConfirmation() {
    ask("Make me a wordbook of what I keep getting wrong");
    QTRY_VERIFY(!state().streaming && state().changes.size() > 1);
    const auto books = server_.rows("select * from wordbooks").size();
    QVERIFY(learner_->sees("ai-actions-confirm"));
    QTRY_VERIFY(learner_->find("ai-actions-confirm")->mapToItem(list(), {}).y() < list()->height());
    learner_->find("ai-action-1")->forceActiveFocus();
    for (const bool selected : {false, true, false}) {
        learner_->pressKey(Qt::Key_Space);
        QCOMPARE(state().changes[1].selected, selected);
    }
    QCOMPARE(server_.rows("select * from wordbooks").size(), books);
    const ScreenReader reader;
    learner_->press("ai-actions-confirm");
    QTRY_VERIFY(state().changes.isEmpty());
    QTRY_VERIFY(reader.announced.join("").startsWith("Completed "));
    QCOMPARE(server_.rows("select * from wordbooks").size(), books + 1);
    QTRY_VERIFY(learner_->find("assistant-composer-input")->hasActiveFocus());
}

/// Sending a question discards the proposed changes.
void TestAssistantPage::unseenChangesAreKept() {
    learner_->type("assistant-composer-input", "Thanks");
    bool sent = false;
    const auto send = [&] {
        QTest::keyClick(&learner_->window, Qt::Key_Return, Qt::ControlModifier);
        sent = true;
    };
    const auto appeared = connect(&conversation(), &AssistantViewModel::changed, this, [&] {
        if (!state().changes.isEmpty()) QTimer::singleShot(0, this, send);
    });
    conversation().send("/call create_wordbook {\"name\": \"Trips\"}\n/then\n/say See below.");
    QTRY_VERIFY(sent);
    disconnect(appeared);
    QVERIFY(!state().changes.isEmpty());
    QCOMPARE(learner_->textOf("assistant-composer-input"), "Thanks");
    learner_->press("ai-actions-cancel");
    learner_->type("assistant-composer-input", " ");
}

void TestAssistantPage::longConversationOpensAtEnd() {
    auto &store = learner_->app->session->service<ChatSessionStore>();
    QList<ChatMessage> messages;
    for (int i = 0; i < 300; ++i) {
        const QString text = i == 299 ? "The last word."
            : i % 2                   ? longReply.left(i * 5)
                                      : "Question " + QString::number(i);
        messages += ChatMessage{.id = QString::number(i),
            .sessionId = "general#long",
            .role = i % 2 ? ChatRole::assistant : ChatRole::user,
            .content = {TextBlock{text}},
            .createdAt = DateTime::now()};
    }
    store.ensureSession("general#long", ChatScopeKind::general, "A long one");
    store.save("general#long", messages).detach();
    conversation().open("general#long");
    QTRY_COMPARE(reply() ? reply()->property("text").toString() : "", "The last word.");
    QVERIFY(reply()->mapToScene({}).y() < list()->mapToScene({}).y() + list()->height());
    for (int i = 0; i < 12; ++i) turnWheel(8);
}

/// For any length of the conversation and size of the window, and while a reply grows.
void TestAssistantPage::endIsAlignedToBottom() {
    failOnWarnings();
    auto &store = learner_->app->session->service<ChatSessionStore>();
    for (const int length : {1, 2, 3, 4, 6, 40, 300}) {
        const QString key = "general#" + QString::number(length);
        QList<ChatMessage> messages;
        for (int i = 0; i < length; ++i)
            messages += ChatMessage{.id = key + QString::number(i),
                .sessionId = key,
                .role = i % 2 ? ChatRole::assistant : ChatRole::user,
                .content = {TextBlock{longReply.left(40 + i * 30)}},
                .createdAt = DateTime::now()};
        store.ensureSession(key, ChatScopeKind::general, key);
        store.save(key, messages).detach();
    }
    for (int i = 0; i < 60; ++i) {
        const int length = QList{1, 300, 2, 40, 3, 6, 4}[i * 5 % 7];
        conversation().open("general#" + QString::number(length));
        QTRY_COMPARE(state().sessionId, "general#" + QString::number(length));
        learner_->resize({i % 2 ? 1120 : 960, 300 + i * 37 % 600});
        learner_->window.grabWindow();
        const auto place = [this](const char *name) { return list()->property(name).toReal(); };
        QVERIFY(std::abs(place("originY") + place("contentHeight") - place("contentY") -
                    place("height")) < 1);
    }
    learner_->resize({1120, 820});
}

void TestAssistantPage::showsWebPagesAndPictures() {
    learner_->press("assistant-websearch-toggle");
    ask("When is next year's JLPT?");
    QTRY_VERIFY(!state().streaming && reply());
    QVERIFY(learner_->sees("assistant-websource-open-0"));
    QVERIFY(learner_->sees("assistant-webcitation-open-0"));
    learner_->press("assistant-image-search-open");
    learner_->type("assistant-image-search-input", "JLPT");
    learner_->press("assistant-image-search-submit");
    // scrolled to the start of the reply
    QTRY_VERIFY(std::abs(reply()->mapToScene({}).y() - list()->mapToScene({}).y()) < 20);
    QVERIFY(learner_->sees("assistant-image-open-1"));
}

void TestAssistantPage::ratesAndReportsReply() {
    ask("Hello");
    QTRY_VERIFY(!state().streaming && reply());
    // only the response is lost
    server_.injectFault({.method = "PUT", .drop = dev::Fault::AfterWork, .times = 1});
    const QQuickItem *helpful = learner_->find("assistant-helpful-" + state().newestId);
    QTRY_VERIFY(helpful->isEnabled());  // the ratings are loaded
    learner_->press("assistant-helpful-" + state().newestId);
    QVERIFY(learner_->reads("notice", "Rating saved."));
    learner_->press("assistant-helpful-" + state().newestId);
    QVERIFY(learner_->reads("notice", "Rating removed."));
    learner_->press("assistant-report-" + state().newestId);
    learner_->press("ai-report-detail-0");
    learner_->type("ai-report-input", "It is not a greeting.");
    learner_->press("ai-report-send");
    QTRY_COMPARE(server_.requests("POST", "/v1/ai/reports").size(), 1u);
    const auto report = server_.requests("POST", "/v1/ai/reports")[0].json();
    QCOMPARE(QString::fromStdString(report["question"]), "Hello");
    QCOMPARE(QString::fromStdString(report["engine"]), "OPENAI");
}

/// The images that were sent.
static QList<QImage> picturesIn(const DevServer &server) {
    QList<QImage> pictures;
    static const QRegularExpression data("data:image/jpeg;base64,([A-Za-z0-9+/=]+)");
    for (const dev::Request &request : server.requests("POST", "/openai/v1/responses"))
        for (const auto &match : data.globalMatch(QString::fromStdString(request.body)))
            pictures += QImage::fromData(QByteArray::fromBase64(match.captured(1).toLatin1()));
    return pictures;
}

void TestAssistantPage::attachesPhotos() {
    const QTemporaryDir folder;
    const QList<QUrl> files{QUrl::fromLocalFile(folder.filePath("large.jpg")),
        QUrl::fromLocalFile(folder.filePath("sign.bmp"))};
    QImage large(8000, 5000, QImage::Format_RGB32);
    large.fill(Qt::darkGreen);
    QVERIFY(large.save(files[0].toLocalFile()));
    QVERIFY(large.copy(0, 0, 300, 200).save(files[1].toLocalFile()));

    auto *draft =
        learner_->find("assistant-composer-attach")->property("draft").value<AttachmentDraft *>();
    draft->add(files);
    learner_->type("assistant-composer-input", "Hello");
    learner_->pressTwice("assistant-composer-send");  // while the images are being read
    QTRY_VERIFY(reply() && !state().streaming);
    QCOMPARE(conversation().rows()->rowCount(), 2);
    const auto sent = picturesIn(server_);
    QCOMPARE(sent.size(), 2);
    QCOMPARE(sent[0].size(), QSize(1600, 1000));
    QCOMPARE(sent[1].size(), QSize(300, 200));
    for (const QUrl &file : files) QVERIFY(QFile::exists(file.toLocalFile()));
}

void TestAssistantPage::rejectsInvalidPhotos() {
    const QTemporaryDir folder;
    QFile notes(folder.filePath("notes.png"));
    QVERIFY(notes.open(QFile::WriteOnly) && notes.write("Only a text") > 0);
    notes.close();
    auto *draft =
        learner_->find("assistant-composer-attach")->property("draft").value<AttachmentDraft *>();
    draft->add({QUrl::fromLocalFile(notes.fileName())});
    QVERIFY(learner_->reads("notice", "Only photos, PDFs and text files can be sent."));
    QFile photo(folder.filePath("IMG_1.HEIC"));
    QVERIFY(photo.open(QFile::WriteOnly) &&
        photo.write("\0\0\0\x18"
                    "ftypheic\0\0\0\0mif1heic",
            24) > 0);
    photo.close();
    draft->add({QUrl::fromLocalFile(photo.fileName())});
    QVERIFY(learner_->reads(
        "notice", "HEIC files can't be read here. Save the image as JPEG or PNG first."));
    QCOMPARE(draft->count(), 0);
    QTRY_VERIFY(!learner_->find("notice"));  // it would cover buttons in the next test
}

void TestAssistantPage::acceptsPastedAndDroppedFiles_data() {
    QTest::addColumn<std::function<void(QMimeData &)>>("fill");
    QTest::addColumn<int>("files");
    QTest::addColumn<QString>("written");
    const auto row = [](const char *name, std::function<void(QMimeData &)> fill, int files,
                         const QString &written) {
        QTest::newRow(name) << fill << files << written;
    };
    const auto picture = [](QMimeData &data) {
        QBuffer file;
        QImage image(30, 20, QImage::Format_RGB32);
        image.fill(Qt::darkGreen);
        image.save(&file, "PNG");
        data.setData("image/png", file.data());
    };
    row("a picture", picture, 1, "");
    row("files", [this](QMimeData &data) { data.setUrls({notes(1), notes(2)}); }, 1, "");
    row(
        "a text with its picture", [=](QMimeData &data) { picture(data), data.setText("a cell"); },
        0, "a cell");
    row(
        "a page of the web", [](QMimeData &data) { data.setUrls({QUrl("https://example.org")}); },
        0, "https://example.org");
}

/// The same rules as for the file dialog: of two files, one is accepted.
void TestAssistantPage::acceptsPastedAndDroppedFiles() {
    QFETCH(std::function<void(QMimeData &)>, fill);
    QFETCH(int, files);
    auto *draft =
        learner_->find("assistant-composer-attach")->property("draft").value<AttachmentDraft *>();
    learner_->type("assistant-composer-input", "");
    auto *copied = new QMimeData;
    fill(*copied);
    QGuiApplication::clipboard()->setMimeData(copied);
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    QTRY_COMPARE(draft->count(), files);
    if (files) QVERIFY(learner_->sees("assistant-draft-attachment-0"));
    QTEST(learner_->textOf("assistant-composer-input").trimmed(), "written");
    draft->take();
    if (!copied->hasUrls() || !files) return learner_->type("assistant-composer-input", " ");

    const QPoint place(600, 400);
    QDragEnterEvent enter(place, Qt::CopyAction, copied, Qt::LeftButton, {});
    QDropEvent drop(place, Qt::CopyAction, copied, Qt::LeftButton, {});
    for (QEvent *event : {static_cast<QEvent *>(&enter), static_cast<QEvent *>(&drop)})
        QCoreApplication::sendEvent(&learner_->window, event);
    QTRY_COMPARE(draft->count(), files);
    draft->take();
    QTRY_VERIFY(!learner_->find("notice"));  // it would cover buttons in the next test
}

/// Only conversations with questions are offered.
void TestAssistantPage::offersPreviousConversationAboutWord() {
    const auto askAboutIt = [this] {
        learner_->app->router.go("/words/" +
            QString::fromStdString(
                server_.rows("select id from words where userId = (select id "
                             "from accounts where email like 'demo%')")[0]["id"]));
        QVERIFY(learner_->sees("word-detail-report-data"));  // the word has loaded
        learner_->press("word-detail-ask-ai");
        QVERIFY(learner_->comesTo("/assistant"));
        QTRY_COMPARE(kindOf(state().scope), ChatScopeKind::word);
    };
    askAboutIt();
    const QString key = state().sessionId;
    conversation().openNew();
    askAboutIt();
    QCOMPARE(state().sessionId, key);
    learner_->press("assistant-composer-send");
    QTRY_VERIFY(reply() && !state().streaming);
    askAboutIt();
    learner_->press("assistant-session-new");
    QTRY_VERIFY(state().sessionId != key);

    learner_->type("assistant-composer-input", "A draft");
    askAboutIt();
    learner_->press("assistant-session-row-" + key);
    QVERIFY(learner_->sees("quelta-confirm-cancel"));
    QTRY_COMPARE(state().sessionId, key);
    learner_->pressKey(Qt::Key_Escape);
    QTRY_VERIFY(state().sessionId != key);  // the draft stays in its conversation
    learner_->type("!");
    QCOMPARE(learner_->textOf("assistant-composer-input"), "A draft!");
    learner_->type("assistant-composer-input", " ");
}

void TestAssistantPage::keepsPastedDraft() {
    QGuiApplication::clipboard()->setText("An article");
    learner_->press("assistant-composer-input");
    QTest::keyClick(&learner_->window, Qt::Key_V, Qt::ControlModifier);
    const auto &store = learner_->app->session->service<ChatSessionStore>();
    QTRY_COMPARE(store.draft(tabDraftKey).text.trimmed(), "An article");
    learner_->type("assistant-composer-input", " ");
}

/// What another page has asked for isn't a draft until the learner changes it.
void TestAssistantPage::replacesUnchangedQuestion() {
    const auto offer = [this](const std::optional<QString> &question) {
        learner_->app->session->service<AssistantPrefill>().offer(
            {.question = question, .scope = WordScope{"nowhere"}});
    };
    for (const QString &question : {"About 猫?", "About 犬?", ""}) {
        offer(question.isEmpty() ? std::nullopt : std::optional(question));
        QTRY_COMPARE(learner_->textOf("assistant-composer-input"), question);
    }
    offer("About 鳥?");
    QTRY_COMPARE(learner_->textOf("assistant-composer-input"), "About 鳥?");
    learner_->type("!");
    offer("About 魚?");
    QVERIFY(learner_->sees("quelta-confirm-cancel"));
    const QQuickItem *dialog = learner_->app->router.root()->top()->item();
    QVERIFY(dialog->property("message").toString().endsWith("\nAbout 魚?"));
    learner_->press("quelta-confirm-cancel");
    QCOMPARE(learner_->textOf("assistant-composer-input"), "About 鳥?!");
    learner_->type("assistant-composer-input", " ");
}

/// While the server looks for it, nobody writes into the last conversation by mistake.
void TestAssistantPage::opensQuizOfEarlierDay() {
    server_.injectFault({.path = "/v1/ai/quiz-sessions/by-date/{date}", .delay = 2s, .times = 1});
    const QString yesterday = QDate::currentDate().addDays(-1).toString(Qt::ISODate);
    learner_->app->session->service<AssistantPrefill>().offer({.question = "What was wrong?",
        .scope = QuizScope{.sessionId = "quiz", .studyDate = yesterday}});
    QTRY_VERIFY(!learner_->find("assistant-composer-input"));
    QTRY_COMPARE(learner_->textOf("assistant-composer-input"), "What was wrong?");
    learner_->type("assistant-composer-input", " ");
}

/// Somebody types on while a question about the draft opens.
void TestAssistantPage::typingPressesNoButton() {
    learner_->type("assistant-composer-input", "A draft");
    learner_->app->session->service<AssistantPrefill>().offer(
        {.question = "About 鳥?", .scope = WordScope{"nowhere"}});
    for (const char *letter = " when do I say it"; *letter; ++letter)
        QTest::keyClick(&learner_->window, *letter, Qt::NoModifier, 50);
    QTest::keyClick(&learner_->window, Qt::Key_Return);
    QVERIFY(learner_->find("quelta-confirm-accept"));
    learner_->pressKey(Qt::Key_Return);  // deliberately
    QTRY_VERIFY(!learner_->find("quelta-confirm-accept"));
    QVERIFY(learner_->textOf("assistant-composer-input").startsWith("A draft"));
    learner_->type("assistant-composer-input", " ");
}

/// The card below the sheet is unchanged.
void TestAssistantPage::asksFromQuiz() {
    learner_->app->router.go("/quiz");
    learner_->press("quiz-card-tap");
    learner_->press("quiz-rate-again");
    QVERIFY(learner_->sees("quiz-word-confirm-next"));
    learner_->press("quiz-ask-ai");
    QVERIFY(learner_->sees("assistant-sheet-close"));
    QVERIFY(learner_->sees("assistant-composer-input"));
    QTest::qWait(500);
    const QPointF besideTheButton{-200, 10};
    QTest::mouseClick(&learner_->window, Qt::LeftButton, {},
        learner_->find("assistant-sheet-close")->mapToScene(besideTheButton).toPoint());
    QVERIFY(learner_->find("assistant-composer-input")->hasActiveFocus());
    ask("Hello");
    QTRY_VERIFY(reply() && !state().streaming);
    learner_->press("assistant-sheet-close");
    QTRY_VERIFY(!learner_->find("assistant-sheet-close"));
    QVERIFY(learner_->sees("quiz-word-confirm-next"));
}

QTEST_MAIN(TestAssistantPage)
#include "test_assistant_page.moc"
