#include "common_texts.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "features/assistant/assistant_screen.h"
#include "features/assistant/sources/entry_examples.h"
#include "features/assistant/turn_rows.h"
#include "host/attachment_storage.h"
#include "ready_to_ask.h"
#include "session.h"
#include <QBuffer>
#include <QClipboard>
#include <QMimeData>

using namespace std::chrono_literals;

/// Conversations with the assistant. The questions contain commands for the emulated model.
class TestAssistantConversation : public QObject {
    Q_OBJECT
    DevServer server;
    std::unique_ptr<Learner> learner;
    std::unique_ptr<AttachmentStorage> storage;

    AssistantViewModel &assistant() const {
        return learner->app->session->service<AssistantViewModel>();
    }
    /// The newest row, or the one `above` rows before it.
    TranscriptRow row(int above = 0) const {
        const auto *rows = assistant().rows();
        return rows->data(rows->index(rows->rowCount() - 1 - above, 0), Qt::UserRole)
            .value<TranscriptRow>();
    }
    bool answers() const {
        return waitUntil([&] { return !assistant().state().streaming; });
    }
    void ask(const QString &question) { assistant().send(question); }
    size_t requests() const { return server.requests("POST", "/openai/v1/responses").size(); }

    void comeIn(const char *email) {
        QVERIFY(learner->comeIn(email, "kotoba42"));
        readyToAsk(*learner);
    }

private slots:
    void initTestCase() {
        server.addAccount("mina@example.com", "kotoba42", 0);
        server.addAccount("jun@example.com", "kotoba42", 0);
        learner = std::make_unique<Learner>(server);
        comeIn("mina@example.com");
    }
    void init() {
        storage =
            std::make_unique<AttachmentStorage>(*learner->app->platform.host, learner->folder());
        assistant().openNew();
        QTRY_COMPARE(assistant().rows()->rowCount(), 0);
    }

    void answersAndIsStillThereTomorrow() {
        ask("/say **ねこ** is a cat.");
        QCOMPARE(row().kind, TranscriptRowKind::Reply);
        QVERIFY(answers());
        QCOMPARE(row().text.trimmed(), "**ねこ** is a cat.");
        QCOMPARE(row().status, ReplyStatus::Complete);
        const QString key = assistant().state().sessionId;
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        QCOMPARE(assistant().state().sessionId, key);
        QCOMPARE(row().text.trimmed(), "**ねこ** is a cat.");
        QCOMPARE(row(1).kind, TranscriptRowKind::Question);
    }

    void tellsWhatWentWrong_data() {
        QTest::addColumn<QString>("question");
        QTest::addColumn<QString>("code");
        QTest::newRow("connection lost")
            << "/say One two three four five six seven.\n/cut" << "engine.network";
        QTest::newRow("no credit") << "/credit" << "engine.quotaExhausted";
        QTest::newRow("refused") << "/declined" << "engine.contentFiltered";
    }
    void tellsWhatWentWrong() {
        QFETCH(QString, question);
        ask(question);
        QVERIFY(answers());
        QCOMPARE(row().status, ReplyStatus::Failed);
        QTEST(row().errorCode, "code");
        const QString title = assistant().state().title;  // as in the list of conversations
        QVERIFY2(title.size() > 6 && question.simplified().startsWith(title), qPrintable(title));
        const QString first = row().id;
        assistant().resend();
        QVERIFY(answers());
        QVERIFY(row().id != first);
        QCOMPARE(assistant().rows()->rowCount(), 2);
    }

    void stopsAtOnce() {
        ask("/slow\n/say One two three four five six seven eight nine ten.");
        QTRY_VERIFY(!row().text.isEmpty());
        assistant().stop();
        QVERIFY(answers());
        QCOMPARE(row().status, ReplyStatus::Cancelled);
        QVERIFY(!row().text.isEmpty() && !row().text.contains("ten"));
    }

    void keepsTheFirstAttemptUntilABetterOne() {
        ask("/slow\n/say One two three four five six seven eight nine ten.");
        QTRY_VERIFY(row().text.contains("seven"));
        assistant().stop();
        QVERIFY(answers());
        const QString first = row().text;
        server.injectFault(
            {.path = "/openai/v1/responses", .delay = 300ms, .drop = dev::Fault::BeforeWork});
        assistant().resend();
        QCOMPARE(row().text, first);
        QCOMPARE(row().status, ReplyStatus::Streaming);
        QVERIFY(answers());
        server.clearFaults();
        QCOMPARE(row().errorCode, "engine.network");
        QCOMPARE(row().text, first);
        assistant().resend();
        QTRY_VERIFY(row().text.size() < first.size());  // the next attempt has begun
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        QCOMPARE(row().text, first);
        assistant().resend();
        QVERIFY(answers());
        QVERIFY(row().text.contains("ten"));
        QCOMPARE(assistant().rows()->rowCount(), 2);
    }

    void remembersWhatTheFirstAttemptLookedUp_data() {
        QTest::addColumn<AiProvider>("provider");
        QTest::newRow("OpenAI") << AiProvider::openai;
        QTest::newRow("Claude") << AiProvider::claude;
    }
    void remembersWhatTheFirstAttemptLookedUp() {
        QFETCH(AiProvider, provider);
        readyToAsk(*learner, provider);
        ask("/call search_words {\"query\": \"犬\"}\n/then\n/slow\n/say One two three four.\n"
            "/call list_wordbooks\n/then");
        QTRY_VERIFY(!row().text.isEmpty());
        assistant().stop();
        QVERIFY(answers());
        assistant().resend();
        QVERIFY(answers());
        readyToAsk(*learner);
        QCOMPARE(row().status, ReplyStatus::Complete);
        QVERIFY2(row().text.contains("- search_words") && row().text.contains("- list_wordbooks"),
            qPrintable(row().text));
    }

    /// What the stopped reply has proposed was never offered.
    void proposesAgainAfterAStop() {
        ask("/call create_wordbook {\"name\": \"Rivers\"}\n/then\n/slow\n/say Shall I? Confirm "
            "below.");
        QTRY_VERIFY(!row().text.isEmpty());
        assistant().stop();
        QVERIFY(answers());
        QCOMPARE(row().status, ReplyStatus::Cancelled);
        assistant().resend();
        QVERIFY(answers());
        QCOMPARE(row().kind, TranscriptRowKind::Changes);
        QCOMPARE(assistant().state().changes[0].values, QStringList{"Rivers"});
    }

    /// Stopping sends no further question. Each can be deleted, or sent later.
    void stopsTheQueueToo() {
        ask("/slow\n/say One two three four five six seven eight nine ten.");
        for (const char *question : {"/say Second.", "/say Third.", "/say Fourth."}) ask(question);
        const QString second = row(2).id, third = row(1).id;
        learner->app->router.go("/assistant");
        learner->press("assistant-withdraw-" + third);
        QCOMPARE(learner->textOf("assistant-composer-input"), "/say Third.");  // to be corrected
        QTRY_COMPARE(assistant().rows()->rowCount(), 4);
        QTRY_VERIFY(!row(2).text.isEmpty());
        const size_t before = requests();
        assistant().stop();
        QVERIFY(answers());
        QCOMPARE(row(1).id, second);
        QCOMPARE(row(1).kind, TranscriptRowKind::Waiting);
        learner->press("assistant-withdraw-" + second);
        ask("/say Last.");
        QVERIFY(answers());
        QCOMPARE(requests(), before + 1);
        QCOMPARE(row(1).text.trimmed(), "Last.");
        learner->press("assistant-send-" + row().id);
        QTRY_COMPARE(row().text.trimmed(), "Fourth.");
        QVERIFY(answers());
        QCOMPARE(assistant().rows()->rowCount(), 6);
        learner->app->router.go("/words");
    }

    /// Writing large photos takes a while.
    void keepsPhotosThatAreSentWhenTheWindowCloses() {
        AttachmentDraft sent;
        QList<QUrl> photos;
        for (const char *name : {"/1.png", "/2.png", "/3.png"}) {
            photos += QUrl::fromLocalFile(learner->folder() + name);
            QImage picture(2400, 1800, QImage::Format_RGB32);
            picture.fill(Qt::red);
            QVERIFY(picture.save(photos.last().toLocalFile()));
        }
        sent.add(photos);
        QTRY_COMPARE(sent.count(), 3);
        assistant().send("/say Three.", &sent);
        learner->start();
        storage =
            std::make_unique<AttachmentStorage>(*learner->app->platform.host, learner->folder());
        QVERIFY(learner->comesTo("/words"));
        QCOMPARE(row(1).text, "/say Three.");
        QCOMPARE(row(1).attachments.size(), 3);
        for (const SentAttachment &photo : row(1).attachments)
            QTRY_VERIFY(QFile::exists(QUrl(photo.source).toLocalFile()));
        assistant().resend();
        QVERIFY(answers());
        QCOMPARE(row().text.trimmed(), "Three.");

        learner->app->router.go("/assistant");
        learner->type("assistant-composer-input", " ");
        learner->press("assistant-edit-" + row(1).id);
        QCOMPARE(learner->textOf("assistant-composer-input"), "/say Three.");
        auto *draft = learner->find("assistant-composer-attach")
                          ->property("draft")
                          .value<AttachmentDraft *>();
        QTRY_COMPARE(draft->count(), 3);
        draft->clear();
        learner->type("assistant-composer-input", " ");
        learner->app->router.go("/words");
    }

    /// Also after a restart, and beside what is being written.
    void returnsAWaitingQuestionWithItsFile() {
        QFile file(learner->folder() + "/50 % off.txt");
        QVERIFY(file.open(QFile::WriteOnly) && file.write("Tama") > 0);
        file.close();
        AttachmentDraft sent;
        sent.add({QUrl::fromLocalFile(file.fileName())});
        QTRY_COMPARE(sent.count(), 1);
        ask("/slow\n/say One two three four five six seven eight nine ten.");
        assistant().send("Who is this?", &sent);
        QCOMPARE(row().kind, TranscriptRowKind::Waiting);
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        learner->app->router.go("/assistant");
        learner->type("assistant-composer-input", "Next");
        learner->press("assistant-withdraw-" + row().id);
        QTRY_COMPARE(learner->textOf("assistant-composer-input"), "Who is this?\nNext");
        auto *draft = learner->find("assistant-composer-attach")
                          ->property("draft")
                          .value<AttachmentDraft *>();
        QTRY_COMPARE(draft->files(), QList{QUrl::fromLocalFile(file.fileName())});
        draft->clear();
        learner->type("assistant-composer-input", " ");
        learner->app->router.go("/words");
    }

    void knowsAnAttachedFileLaterToo() {
        QFile file(learner->folder() + "/notes.txt");
        QVERIFY(file.open(QFile::WriteOnly) && file.write("The cat is called Tama.") > 0);
        file.close();
        AttachmentDraft draft;
        draft.add({QUrl::fromLocalFile(file.fileName())});
        QTRY_COMPARE(draft.count(), 1);
        assistant().send("/say A nice name.", &draft);
        QCOMPARE(draft.count(), 0);
        QVERIFY(answers());
        QCOMPARE(row(1).attachments[0].name, "notes.txt");
        ask("/say Tama.");
        QVERIFY(answers());
        const auto told = server.requests("POST", "/openai/v1/responses");
        QCOMPARE(std::ranges::count_if(told,
                     [](const auto &request) {
                         return request.body.find("called Tama") != std::string::npos;
                     }),
            2);
        QVERIFY(file.exists());
    }

    /// Only its label was in the backup, in the language of the other device.
    void translatesTheLabelOfAMissingPhoto() {
        auto &store = learner->app->session->service<ChatSessionStore>();
        store.ensureSession("general#restored", ChatScopeKind::general, "Cat");
        store
            .save("general#restored",
                {newMessage(ChatRole::user, "general#restored",
                    {TextBlock{"[Image] of what?"}, TextBlock{"[Image]"}})})
            .detach();
        assistant().open("general#restored");
        QCOMPARE(row().text, "[Image] of what?\n[이미지]");
        QCOMPARE(row().question, "[Image] of what?");  // to be edited
    }

    void aSavedWordMeansWhatTheDictionarySays() {
        Session &session = *learner->app->session;
        const auto found = resultOf(DictionaryRepository(session.api).lookup("猫")).data;
        DictionaryEvidence saved;
        saved.dictionaryEntryId = found.value(0).id.value_or("");
        saved.term = "猫";
        saved.fromSavedWord = true;
        const EntryExamples entry(session, saved);
        QTRY_COMPARE(entry.state().entry.meaning.value_or(""), "고양이");
    }

    void keepsAHalfWrittenQuestionWithItsFile() {
        QFile file(learner->folder() + "/half 100%.txt");
        QVERIFY(file.open(QFile::WriteOnly) && file.write("Tama") > 0);
        file.close();
        const auto comeBack = [&] {
            learner->start();
            QVERIFY(learner->comesTo("/words"));
            learner->app->router.go("/assistant");
            QVERIFY(learner->sees("assistant-composer-input"));
        };
        const auto draft = [&] {
            return learner->find("assistant-composer-attach")
                ->property("draft")
                .value<AttachmentDraft *>();
        };
        comeBack();
        QVERIFY(assistant().rows()->rowCount() > 0);
        learner->press("assistant-new-session-button");
        learner->type("assistant-composer-input", "Who is this?");
        draft()->add({QUrl::fromLocalFile(file.fileName())});
        QTRY_COMPARE(draft()->count(), 1);
        QBuffer picture;
        QImage(30, 20, QImage::Format_RGB32).save(&picture, "PNG");
        auto *copied = new QMimeData;
        copied->setData("image/png", picture.data());
        QGuiApplication::clipboard()->setMimeData(copied);
        QVERIFY(draft()->paste());
        QTRY_COMPARE(draft()->count(), 2);
        comeBack();
        QTRY_COMPARE(draft()->count(), 2);
        QCOMPARE(learner->textOf("assistant-composer-input"), "Who is this?");
        QCOMPARE(assistant().rows()->rowCount(), 0);
        QCOMPARE(draft()->all()[0].name, "half 100%.txt");
        draft()->remove(1);
        draft()->remove(0);
        learner->type("assistant-composer-input", "Who?");
        comeBack();
        QTRY_COMPARE(learner->textOf("assistant-composer-input"), "Who?");
        QCOMPARE(draft()->files(), QList<QUrl>());
        learner->type("assistant-composer-input", " ");
        learner->app->router.go("/words");
    }

    /// A question belongs to the conversation that is open when it is sent, even if others are
    /// being answered.
    void answersInSeveralConversations() {
        const QString here = assistant().state().sessionId;
        ask("/slow\n/say One two three.");
        ask("/say Second.");
        QCOMPARE(row().kind, TranscriptRowKind::Waiting);
        assistant().openNew();
        QCOMPARE(assistant().rows()->rowCount(), 0);
        ask("/say Elsewhere.");
        QVERIFY(answers());
        QCOMPARE(assistant().rows()->rowCount(), 2);
        QCOMPARE(row().text.trimmed(), "Elsewhere.");
        assistant().open(here);
        QTRY_COMPARE(row().text.trimmed(), "Second.");
        QVERIFY(answers());
        QCOMPARE(assistant().rows()->rowCount(), 4);
        QCOMPARE(row(2).text.trimmed(), "One two three.");
    }

    /// Another device asks something in a new conversation while the learner waits elsewhere.
    void returnsToTheReply() {
        const QString here = assistant().state().sessionId, elsewhere = "general#another device";
        ask("/say Here.");
        QVERIFY(answers());
        auto &store = learner->app->session->service<ChatSessionStore>();
        store.ensureSession(elsewhere, ChatScopeKind::general, {}, {});
        resultOf(store.save(
            elsewhere, {newMessage(ChatRole::user, elsewhere, {TextBlock{"Elsewhere?"}})}));
        assistant().resumeLastConversation();
        QCOMPARE(assistant().state().sessionId, here);
        assistant().resumeLastConversation();
        QCOMPARE(assistant().state().sessionId, elsewhere);
    }

    /// The tab opens the conversation with the latest question. A sheet without questions doesn't
    /// count.
    void staysWhereItIsBelowASheet() {
        const QString here = assistant().state().sessionId;
        ask("/slow\n/say One two three.");
        AssistantScreen sheet(*learner->app->session, AssistantHandoff(), true);
        sheet.loadIfStale();
        QTRY_VERIFY(sheet.state().ready);
        QCOMPARE(sheet.conversation()->rows()->rowCount(), 0);
        assistant().resumeLastConversation();
        QCOMPARE(assistant().state().sessionId, here);
        sheet.conversation()->send("/say Above.");
        QTRY_VERIFY(!sheet.conversation()->state().streaming);
        QCOMPARE(assistant().state().sessionId, here);
        assistant().resumeLastConversation();
        QCOMPARE(assistant().state().sessionId, sheet.conversation()->state().sessionId);
        QCOMPARE(row().text.trimmed(), "Above.");
    }

    /// Unfinished work is restored after closing the window. Each part continues by its own button.
    void losesNothingWhenTheWindowCloses() {
        ask("/slow\n/say One two three four five six seven eight nine ten.");
        ask("/say Second.");
        QTRY_VERIFY(row(1).text.contains("three"));
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        const size_t before = requests();
        QCOMPARE(row().kind, TranscriptRowKind::Waiting);
        QVERIFY(row(1).text.contains("three"));
        QCOMPARE(row(1).status, ReplyStatus::Cancelled);
        QCOMPARE(requests(), before);
        learner->app->router.go("/assistant");
        learner->press("assistant-reply-resend");
        QTRY_VERIFY(row(1).text.contains("ten"));
        QVERIFY(answers());
        QCOMPARE(row().kind, TranscriptRowKind::Waiting);
        QTRY_COMPARE(requests(), before + 2);  // for the reply and the title
        learner->press("assistant-send-" + row().id);
        QTRY_COMPARE(row().text.trimmed(), "Second.");
        QVERIFY(answers());
        QCOMPARE(assistant().rows()->rowCount(), 4);
    }

    /// The quiz continues while the assistant replies: the next question is about the next card.
    void asksAboutTheCardOnScreen() {
        const auto card = [](const char *term) {
            return QuizScope{.sessionId = "quiz", .term = term};
        };
        assistant().openSession(card("猫"), "quiz:none");
        ask("/slow\n/say One two three.");
        assistant().openSession(card("犬"), "quiz:none");
        ask("/say Second.");
        QTRY_COMPARE(row().text.trimmed(), "Second.");
        QVERIFY(answers());
        const auto marks = [&] {
            QCOMPARE(assistant().rows()->rowCount(), 6);
            QCOMPARE(row(2).kind, TranscriptRowKind::WordMarker);
            QCOMPARE(row(2).text, "犬");
            QCOMPARE(row(5).text, "猫");
        };
        marks();
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        assistant().open("quiz:none");
        marks();
    }

    /// Neither the next card of the quiz nor another conversation takes their place.
    void proposedChangesStayInView() {
        const auto open = [this](const char *term) {
            assistant().openSession(QuizScope{.sessionId = "quiz", .term = term}, "quiz:proposed");
        };
        open("完全");
        ask("/call create_wordbook {\"name\": \"Perfect\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        open("愛する");
        QCOMPARE(row().kind, TranscriptRowKind::Changes);
        QCOMPARE(row(1).text.trimmed(), "Shall I?");

        Session &session = *learner->app->session;
        AssistantViewModel other(session, GeneralScope(), "general#elsewhere");
        other.send("/say Elsewhere.");
        QTRY_VERIFY(!other.isBusy());
        assistant().resumeLastConversation();
        QCOMPARE(assistant().state().sessionId, "quiz:proposed");
        const auto all = session.service<ChatSessionStore>().sessionIndex();
        QCOMPARE(std::ranges::find(all, true, &ChatSessionMeta::undecided)->key, "quiz:proposed");

        assistant().confirmChanges();
        QTRY_COMPARE(row().text, "愛する");
        QCOMPARE(row(1).text, "완료 1 · 실패 0 · 미실행 0\n✓ Perfect");
    }

    /// Another device has continued the conversation. The reply would overwrite that.
    void mergesAfterTheReply() {
        ask("/say First.");
        QVERIFY(answers());
        auto &store = learner->app->session->service<ChatSessionStore>();
        Json copy = *store.conversation(*store.record(assistant().state().sessionId));
        for (Json &message : copy["messages"])
            message["id"] = message["id"].get<std::string>() + " there";
        ask("/slow\n/say One two three.");
        const auto merged = store.merge({jsonBytes(copy)});
        QVERIFY(answers());
        QVERIFY(resultOf(merged));
        QTRY_COMPARE(assistant().rows()->rowCount(), 6);
    }

    void resendsQuestionAboutItsCard() {
        const auto open = [this](const char *term) {
            assistant().openSession(QuizScope{.sessionId = "quiz", .term = term}, "quiz:resent");
        };
        open("猫");
        server.injectFault({.drop = dev::Fault::BeforeWork});
        ask("/say First.");
        QVERIFY(answers());
        server.clearFaults();
        open("犬");
        assistant().resend();
        QVERIFY(answers());
        ask("/say Second.");
        QVERIFY(answers());
        QStringList shown;
        for (int place = 5; place >= 0; --place) shown += row(place).text.trimmed();
        QCOMPARE(
            shown, QStringList({"猫", "/say First.", "First.", "犬", "/say Second.", "Second."}));
    }

    /// Only the first rating of a day creates its quiz session on the server.
    void staysWithTheQuizAfterItsFirstRating() {
        Session &session = *learner->app->session;
        const auto wordOf = [&](const char *term, const char *reading) {
            return resultOf(session.service<WordRepository>().create({.dictionaryEntryId = term,
                .meaning = "an animal",
                .reading = reading,
                .term = term}));
        };
        const WordResponse first = wordOf("猫", "ねこ"), second = wordOf("犬", "いぬ");
        QString draft;
        const auto openFor = [&](const WordResponse &word) {
            const QuizScope card{.sessionId = "quiz",
                .wordId = word.id,
                .term = word.term,
                .studyDate = "2026-05-05"};
            auto sheet =
                std::make_unique<AssistantScreen>(session, AssistantHandoff{.scope = card}, false);
            connect(sheet.get(), &AssistantScreen::restored, this,
                [&](const QString &text) { draft = text; });
            sheet->loadIfStale();
            if (!waitUntil([&] { return sheet->state().ready; })) qFatal("It doesn't open");
            return sheet;
        };
        auto sheet = openFor(first);
        sheet->conversation()->send("/say A cat.");
        QTRY_VERIFY(!sheet->conversation()->state().streaming);
        sheet->saveDraft("And how", {});
        const QString key = sheet->conversation()->state().sessionId;
        sheet.reset();
        server.rows(
            "insert into reviews (userId, reviewId, studyDate, at, cardType, quality, isNew, "
            "easyBefore, mastered) select userId, 'r', '2026-05-05', now(), "
            "'word', 3, 1, 0, 0 from words where term = '猫'");
        sheet = openFor(second);
        QCOMPARE(sheet->conversation()->state().sessionId, key);
        QCOMPARE(draft, "And how");
        sheet->saveDraft("", {});
        sheet->conversation()->send("/say A dog.");
        QTRY_VERIFY(!sheet->conversation()->state().streaming);
        sheet.reset();

        learner->start();  // the conversation is still about the second card
        QVERIFY(learner->comesTo("/words"));
        assistant().open(key);
        ask("/say Wan.");
        QVERIFY(answers());
        const auto asked = server.requests("POST", "/openai/v1/responses");
        const auto told = QString::fromStdString(asked.back().body);
        QVERIFY2(told.contains(QRegularExpression("QUIZ CARD: id=\\S+, 犬")), qPrintable(told));
    }

    /// The server registers the scope late, when the conversation has already continued.
    void isNotCutDownByALateAnswer() {
        server.injectFault({.method = "GET",
            .path = "/v1/words/{id}",
            .delay = std::chrono::milliseconds(700),
            .times = 2});
        assistant().openSession(WordScope{"nowhere"}, "word:nowhere");
        ask("Why?");
        assistant().stop();
        QVERIFY(answers());
        ask("/say Because.");
        QVERIFY(answers());
        assistant().openNew();
        QTest::qWait(800);
        server.clearFaults();
        QCOMPARE(assistant().rows()->rowCount(), 0);
        assistant().open("word:nowhere");
        QCOMPARE(assistant().rows()->rowCount(), 4);
        QCOMPARE(row().text.trimmed(), "Because.");
        assistant().openFurther();
        QCOMPARE(assistant().rows()->rowCount(), 0);
        QCOMPARE(kindOf(assistant().state().scope), ChatScopeKind::word);
    }

    void opensWhatIsDamaged() {
        ask("/say One.");
        QVERIFY(answers());
        const QString damaged = assistant().state().sessionId;
        auto &preferences = *learner->app->platform.preferences;
        assistant().openNew();
        for (const QString &key : preferences.keys("ai_chat_pages_v4:"))
            if (key.contains(":body:")) resultOf(preferences.remove(key));
        learner->start();  // until its title has arrived, the conversation stays in memory
        QVERIFY(learner->comesTo("/words"));
        assistant().open(damaged);
        QCOMPARE(assistant().state().sessionId, damaged);
        QVERIFY(assistant().state().unreadable);
        ask("/say Two.");
        QVERIFY(answers());
        QVERIFY(!assistant().state().unreadable);
        assistant().openNew();
        assistant().open(damaged);
        QCOMPARE(row().text.trimmed(), "Two.");
    }

    /// A new message instead of a confirmation rejects the proposed changes, and the model is told
    /// so.
    void keepsProposedChangesUntilTheLearnerDecides() {
        const QString here = assistant().state().sessionId;
        ask("/call create_wordbook {\"name\": \"Often wrong\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        QCOMPARE(row().kind, TranscriptRowKind::Changes);
        QCOMPARE(assistant().state().changes[0].values, QStringList{"Often wrong"});
        assistant().openNew();
        QVERIFY(assistant().state().changes.isEmpty());
        assistant().open(here);
        QCOMPARE(assistant().state().changes.size(), 1);
        ask("Yes, do it");
        QVERIFY(answers());
        QVERIFY(assistant().state().changes.isEmpty());
        QCOMPARE(row(2).text, "변경을 취소했어요. 실행한 작업은 없어요.");
        QVERIFY(std::ranges::any_of(
            server.requests("POST", "/openai/v1/responses"), [](const auto &request) {
                return request.body.find("discarded") != std::string::npos;
            }));

        ask("/call create_wordbook {\"name\": \"*Must*\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        assistant().confirmChanges();
        QTRY_VERIFY(!assistant().state().running);
        QCOMPARE(assistant().state().outcome, "완료 1 · 실패 0 · 미실행 0\n✓ *Must*");
        QCOMPARE(row().text, "완료 1 · 실패 0 · 미실행 0\n✓ \\*Must\\*");  // Markdown
        learner->app->router.go("/assistant");
        learner->press("assistant-copy-" + row().id);
        QTRY_COMPARE(QGuiApplication::clipboard()->text(), assistant().state().outcome);
    }

    void keepsWhatTheLearnerHasChangedSince() {
        auto &wordbooks = learner->app->session->service<WordbookRepository>();
        const QString id = resultOf(wordbooks.create({.description = "Old", .name = "Sea"})).id;
        const auto propose = [&](const QStringList &descriptions) {
            QString calls;
            for (const QString &text : descriptions)
                calls += "\n/call edit_wordbook {\"wordbookId\": \"" + id.left(8) +
                    "\", \"description\": \"" + text + "\"}";
            ask("/call list_wordbooks {}\n/then" + calls + "\n/then\n/say Shall I?");
        };
        const auto described = [&] { return resultOf(wordbooks.get(id)).description.value(); };
        propose({"Fish"});
        QVERIFY(answers());
        QCOMPARE(row().kind, TranscriptRowKind::Changes);
        resultOf(wordbooks.update(id, {.description = "Mine"}));
        assistant().confirmChanges();
        QTRY_VERIFY(!assistant().state().running && !assistant().state().outcome.isEmpty());
        QVERIFY2(assistant().state().outcome.startsWith("완료 0 · 실패 1"),
            qPrintable(assistant().state().outcome));
        QCOMPARE(described(), "Mine");
        propose({"Fish", "Shells"});  // a correction
        QVERIFY(answers());
        assistant().confirmChanges();
        QTRY_COMPARE(described(), "Shells");
    }

    void queueWaitsForTheDecisionAboutChanges() {
        ask("/slow\n/say Let me see.\n/call create_wordbook {\"name\": \"Seasons\"}\n/then\n"
            "/say Shall I?");
        ask("/say Second.");
        QVERIFY(answers());
        QCOMPARE(row(1).kind, TranscriptRowKind::Changes);
        QCOMPARE(row().kind, TranscriptRowKind::Waiting);
        assistant().confirmChanges();
        QTRY_COMPARE(row().text.trimmed(), "Second.");
        QCOMPARE(row(2).text, "완료 1 · 실패 0 · 미실행 0\n✓ Seasons");
        QVERIFY(answers());
    }

    void queueWaitsForTheConnection_data() {
        QTest::addColumn<ChatScope>("scope");
        QTest::addColumn<QString>("code");
        QTest::newRow("general") << ChatScope(GeneralScope()) << "engine.network";
        QTest::newRow("about a word")
            << ChatScope(WordScope{"nowhere"}) << "engine.serverUnreachable";
    }
    void queueWaitsForTheConnection() {
        QFETCH(ChatScope, scope);
        assistant().openSession(scope, QString("%1:offline").arg(QTest::currentDataTag()));
        server.injectFault({.drop = dev::Fault::BeforeWork});
        for (const char *question : {"/say First.", "/say Second.", "/say Third."}) ask(question);
        QVERIFY(answers());
        server.clearFaults();
        QTEST(row(2).errorCode, "code");
        QCOMPARE(row(1).kind, TranscriptRowKind::Waiting);
        QCOMPARE(row().kind, TranscriptRowKind::Waiting);
        // a single lost response is no failure
        server.injectFault({.method = "POST",
            .path = "/v1/ai/contexts",
            .drop = dev::Fault::BeforeWork,
            .times = 1});
        assistant().resend();
        QVERIFY(answers());
        server.clearFaults();
        QCOMPARE(assistant().rows()->rowCount(), 6);
        QCOMPARE(row().text.trimmed(), "Third.");
    }

    /// As after "Stop". The others follow by themselves.
    void newQuestionGoesFirst() {
        server.injectFault({.drop = dev::Fault::BeforeWork});
        for (const char *question : {"/say First.", "/say Second."}) ask(question);
        QVERIFY(answers());
        server.clearFaults();
        ask("/say Third.");
        QVERIFY(answers());
        QCOMPARE(assistant().rows()->rowCount(), 6);
        QCOMPARE(row(2).text.trimmed(), "Third.");
        QCOMPARE(row().text.trimmed(), "Second.");
    }

    void queueWaitsForTheRestOfAReply() {
        for (const char *question : {"/slow\n/say One two\n/long", "/say Second."}) ask(question);
        QVERIFY(answers());
        QCOMPARE(row(1).status, ReplyStatus::Truncated);
        QCOMPARE(row().kind, TranscriptRowKind::Waiting);
        learner->app->router.go("/assistant");
        learner->press("assistant-reply-continueReply");
        QTRY_COMPARE(row().text.trimmed(), "Second.");
        QVERIFY(answers());
        QCOMPARE(assistant().rows()->rowCount(), 6);
        learner->app->router.go("/words");
    }

    /// They would all be refused for the same reason.
    void queueWaitsForCredit() {
        for (const char *question : {"/credit", "/say Second."}) ask(question);
        QVERIFY(answers());
        QCOMPARE(row(1).errorCode, "engine.quotaExhausted");
        QCOMPARE(row().kind, TranscriptRowKind::Waiting);
        assistant().sendWaiting(row().id);
        QTRY_COMPARE(row().text.trimmed(), "Second.");
    }

    /// Wherever the key was changed.
    void sendsAgainWithAnotherKey() {
        server.injectFault({.path = "/openai/v1/responses",
            .status = 401,
            .body = R"({"error": {"code": "invalid_api_key", "message": "Incorrect API key"}})"});
        ask("/say First.");
        QVERIFY(answers());
        server.clearFaults();
        QCOMPARE(row().errorCode, "engine.authRejected");
        learner->app->router.go("/assistant");
        QVERIFY(learner->sees("assistant-reply-changeKey"));
        auto &keys = learner->app->session->service<ByokKeyStorage>();
        resultOf(keys.write(AiProvider::openai, "sk-9876543210"));
        learner->press("assistant-reply-resend");
        QTRY_COMPARE(row().text.trimmed(), "First.");
        QVERIFY(answers());
        QVERIFY(!keys.isRefused(AiProvider::openai));
        learner->app->router.go("/words");
    }

    void keepsProposedChangesWhenTheProgramEnds() {
        ask("/call create_wordbook {\"name\": \"For later\"}\n"
            "/call create_wordbook {\"name\": \"Refused\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        QCOMPARE(row().kind, TranscriptRowKind::Changes);
        assistant().selectChange(1, false);
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        QCOMPARE(row().kind, TranscriptRowKind::Changes);
        QCOMPARE(assistant().state().changes[0].values, QStringList{"For later"});
        assistant().confirmChanges();
        QTRY_VERIFY(!assistant().state().running);
        const QString report = "완료 1 · 실패 0 · 미실행 1\n✓ For later\n– Refused";
        QCOMPARE(row().text, report);

        learner->start();  // and they aren't offered again
        QVERIFY(learner->comesTo("/words"));
        QCOMPARE(row().text, report);
    }

    void keepsProposedChangesWithoutConnection() {
        ask("/call create_wordbook {\"name\": \"Tunnels\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        server.injectFault({.drop = dev::Fault::BeforeWork});
        learner->app->router.go("/assistant");
        learner->press("ai-actions-confirm");
        QVERIFY(learner->reads("ai-actions-postponed", CommonTexts(learner->app->texts).offline()));
        server.clearFaults();
        learner->start();  // nothing was begun
        QVERIFY(learner->comesTo("/words"));
        QCOMPARE(row().kind, TranscriptRowKind::Changes);
        assistant().confirmChanges();
        QTRY_COMPARE(row().text, "완료 1 · 실패 0 · 미실행 0\n✓ Tunnels");
    }

    void keepsProposedChangesWhileConnectionIsChecked() {
        ask("/call create_wordbook {\"name\": \"Bridges\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        const size_t before = server.requests("GET", "/v1/auth/me").size();
        server.injectFault({.path = "/v1/auth/me", .delay = 5s});
        assistant().confirmChanges();
        QTRY_COMPARE(server.requests("GET", "/v1/auth/me").size(), before + 1);
        server.clearFaults();
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        QCOMPARE(row().kind, TranscriptRowKind::Changes);
    }

    void anotherQuestionElsewhereDecidesNothing_data() {
        QTest::addColumn<bool>("restarted");
        QTest::addRow("while it is open") << false;
        QTest::addRow("before the program starts") << true;
    }
    /// It was asked on a device that hadn't received the proposed changes.
    void anotherQuestionElsewhereDecidesNothing() {
        QFETCH(bool, restarted);
        ask("/say First.");
        QVERIFY(answers());
        auto &store = learner->app->session->service<ChatSessionStore>();
        const QString key = assistant().state().sessionId;
        Json there = *store.conversation(*store.record(key));
        const QString name = restarted ? "Lakes" : "Ponds";
        ask("/call create_wordbook {\"name\": \"" + name + "\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        const ChatMessage question = newMessage(ChatRole::user, key, {TextBlock{"Elsewhere?"}});
        there["messages"].push_back(chatMessageToPlainJson(question, store.labels()));
        QVERIFY(resultOf(store.merge({jsonBytes(there)})));
        if (restarted) learner->start();
        QVERIFY(learner->comesTo("/words"));
        QCOMPARE(row().kind, TranscriptRowKind::ChangesAbove);
        QCOMPARE(row(1).text, "Elsewhere?");
        QCOMPARE(row(2).kind, TranscriptRowKind::Changes);
        QCOMPARE(row(3).text.trimmed(), "Shall I?");
        assistant().confirmChanges();
        QTRY_VERIFY(!assistant().state().running);
        QCOMPARE(row().text, "Elsewhere?");
        QCOMPARE(row(1).text, "완료 1 · 실패 0 · 미실행 0\n✓ " + name);
        QCOMPARE(row(2).text.trimmed(), "Shall I?");
    }

    void tellsOfChangesThatWereInterrupted() {
        ask("/call create_wordbook {\"name\": \"First\"}\n"
            "/call create_wordbook {\"name\": \"Second\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        server.injectFault({.method = "POST", .path = "/v1/wordbooks", .delay = 500ms});
        assistant().confirmChanges();
        QTRY_COMPARE(assistant().state().settled, 1);
        learner->start();
        server.clearFaults();
        QVERIFY(learner->comesTo("/words"));
        QVERIFY(assistant().state().changes.isEmpty());
        QVERIFY2(row().text.startsWith("✓ First\n? Second\n"), qPrintable(row().text));
    }

    void signOutWaitsForConfirmedChanges() {
        ask("/call create_wordbook {\"name\": \"Third\"}\n"
            "/call create_wordbook {\"name\": \"Fourth\"}\n/then\n/say Shall I?");
        QVERIFY(answers());
        server.injectFault({.method = "POST", .path = "/v1/wordbooks", .delay = 500ms});
        assistant().confirmChanges();
        learner->app->auth.signOut().detach();
        learner->press("quelta-confirm-accept");
        QVERIFY(learner->comesTo("/login"));
        server.clearFaults();
        QCOMPARE(
            server.rows("select 1 from wordbooks where name in ('Third', 'Fourth')").size(), 2u);
        comeIn("mina@example.com");
    }

    /// So a crash costs only what was typed last.
    void storesDraftsBeforeTheTypingPauses() {
        Session &session = *learner->app->session;
        const auto &store = session.service<ChatSessionStore>();
        AssistantScreen sheet(session, {.scope = GeneralScope()}, true);
        const auto stored = [&] { return store.draft(sheet.conversation()->state().sessionId); };
        QString text;
        QVERIFY(waitUntil([&] {
            sheet.saveDraft(text += 'a', {});
            return !stored().isEmpty();
        }));
        sheet.saveDraft("", {});
        QVERIFY(stored().isEmpty());
    }

    /// A sheet for a new conversation never opens that again.
    void findsTheDraftOfASheetInTheList() {
        auto &store = learner->app->session->service<ChatSessionStore>();
        const auto write = [&](const QString &text) {
            learner->app->session->service<AssistantAccess>()
                .showAssistantSheet({.question = "Explain this", .scope = GeneralScope()}, true)
                .detach();
            QVERIFY(learner->reads("assistant-composer-input", "Explain this"));
            if (!text.isEmpty()) learner->type("assistant-composer-input", text);
            learner->press("assistant-sheet-close");
            QTRY_VERIFY(!learner->find("assistant-sheet-close"));
        };
        learner->app->router.go("/words");
        QVERIFY(!store.hasUnsent());
        write("");
        QVERIFY(!store.hasUnsent());
        write("Explain this, please");
        QVERIFY(store.hasUnsent());
        const auto all = store.sessionIndex();
        const auto unsent = std::ranges::find(all, true, &ChatSessionMeta::unsent);
        QVERIFY(unsent != all.end());
        learner->app->router.go("/assistant");
        learner->press("assistant-session-list-button");
        learner->press("assistant-session-category-general");
        learner->press("assistant-session-row-" + unsent->key);
        QVERIFY(learner->reads("assistant-composer-input", "Explain this, please"));
        QCOMPARE(assistant().state().sessionId, unsent->key);
        learner->type("assistant-composer-input", " ");
        QTRY_VERIFY(!store.hasUnsent());
    }

    void signOutAsksAboutAnUnsentQuestion() {
        learner->app->router.go("/assistant");
        learner->type("assistant-composer-input", "Half a question");
        learner->app->auth.signOut().detach();
        learner->press("quelta-confirm-cancel");
        comeIn("mina@example.com");
        learner->app->router.go("/assistant");
        QVERIFY(learner->reads("assistant-composer-input", "Half a question"));
        learner->type("assistant-composer-input", " ");
    }

    /// The page requests older messages during a layout change.
    void olderMessagesComeWithoutAnotherState() {
        const QString here = assistant().state().sessionId;
        for (int i = 0; i < 5; ++i) ask("/say Yes.");
        QVERIFY(answers());
        assistant().openNew();
        assistant().open(here);
        const int before = assistant().rows()->rowCount();
        QSignalSpy changes(&assistant(), &ViewModel::changed);
        assistant().showOlder();
        QVERIFY(assistant().rows()->rowCount() > before);
        QCOMPARE(changes.count(), 0);
    }

    void leavesNothingToTheNextLearner() {
        ask("/slow\n/say My secret answer is quite long.");
        ask("My secret question");
        QTRY_VERIFY(!row(1).text.isEmpty());
        const size_t before = requests();
        learner->app->auth.signOut().detach();
        learner->press("quelta-confirm-accept");
        QVERIFY(learner->comesTo("/login"));
        comeIn("jun@example.com");
        QCOMPARE(assistant().rows()->rowCount(), 0);
        QTest::qWait(500);
        QCOMPARE(requests(), before);
        for (QDirIterator files(learner->folder(), QDir::Files, QDirIterator::Subdirectories);
            files.hasNext();) {
            QFile file(files.next());
            QVERIFY(file.open(QFile::ReadOnly));
            const QByteArray content = file.readAll();
            QVERIFY2(!content.contains("My secret") && !content.contains("sk-0123456789"),
                qPrintable(file.fileName()));
        }
    }

    /// Otherwise the next synchronization would move it up.
    void asksLastWhateverOtherClocksSay() {
        ask("/say One.");
        QVERIFY(answers());
        const QString key = assistant().state().sessionId;
        const auto store = [&]() -> ChatSessionStore & {
            return learner->app->session->service<ChatSessionStore>();
        };
        QList<ChatMessage> rows = store().load(key);
        for (ChatMessage &row : rows) row.createdAt = row.createdAt.moment() + 4min;
        resultOf(store().save(key, rows));
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        ask("/say Two.");
        QVERIFY(answers());
        QVERIFY(store().load(key)[2].createdAt.moment() > rows[1].createdAt.moment());
    }
};
QTEST_MAIN(TestAssistantConversation)
#include "test_assistant_conversation.moc"
