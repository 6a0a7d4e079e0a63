#include "assistant_texts.h"
#include "features/assistant/archive/ai_chat_sync_controller.h"
#include "features/assistant/archive/conversation_merge.h"
#include "features/assistant/assistant_view_model.h"
#include "features/words/word_add_queue.h"
#include "host/attachment_storage.h"
#include "ready_to_ask.h"

using namespace std::chrono_literals;

/// The assistant on two devices of a learner.
class TestConversationsEverywhere : public QObject {
    Q_OBJECT
    struct Device : Learner {
        explicit Device(DevServer &server) : Learner(server) {}
        AssistantViewModel &assistant() { return app->session->service<AssistantViewModel>(); }
        AiChatSyncController &sync() { return app->session->service<AiChatSyncController>(); }
        void comeIn(AppLocale language) {
            app->texts.setLocale(language);
            QVERIFY(Learner::comeIn("mina@example.com", "kotoba42"));
            storage = std::make_unique<AttachmentStorage>(*app->platform.host, folder());
            readyToAsk(*this);
        }
        /// The assistant opens the conversation with the latest question, even from another device.
        bool reads(const QString &text) {
            return waitUntil([&] {
                assistant().resumeLastConversation();
                for (const ChatMessage &row :
                    app->session->service<ChatSessionStore>().load(assistant().state().sessionId))
                    if (row.text().contains(text) && !assistant().isBusy()) return true;
                return false;
            });
        }
        std::map<QString, QByteArray> conversations() {
            auto &store = app->session->service<ChatSessionStore>();
            std::map<QString, QByteArray> all;
            for (const ChatRecord &record : store.records())
                all[record.key()] = canonicalForm(*store.conversation(record));
            return all;
        }
        std::unique_ptr<AttachmentStorage> storage;
    };

    DevServer server;
    std::unique_ptr<Device> laptop, desktop;

    /// Number of requests to the archive, without long polling.
    size_t transfers() const {
        return std::ranges::count_if(server.requests(), [](const auto &request) {
            return request.path.starts_with("/v1/ai/archive") &&
                request.path != "/v1/ai/archive/changes";
        });
    }

private slots:
    void initTestCase() {
        server.addAccount("mina@example.com", "kotoba42", 0);
        laptop = std::make_unique<Device>(server);
        desktop = std::make_unique<Device>(server);
        laptop->comeIn(AppLocale::en);
        desktop->comeIn(AppLocale::ko);
    }

    /// Whatever the answer is, the learner is signed out.
    void signOutKeepsWhatIsOnlyHere() {
        laptop->assistant().send("/say Only here.");
        QVERIFY(laptop->reads("Only here."));
        const auto returns = [&] {
            QVERIFY(laptop->comesTo("/login"));
            laptop->comeIn(AppLocale::en);
            QVERIFY(laptop->reads("Only here."));
        };
        laptop->app->router.push("/settings/profile");
        laptop->press("settings-logout-button");
        laptop->press("quelta-confirm-cancel");
        returns();

        laptop->app->router.push("/settings/profile");
        laptop->press("settings-logout-button");
        QVERIFY(laptop->sees("quelta-confirm-cancel"));
        // the next learner signs in without looking
        laptop->window.requestActivate();
        QVERIFY(QTest::qWaitForWindowActive(&laptop->window));
        laptop->pressKey(Qt::Key_Tab);
        laptop->type("kotoba42");
        laptop->pressKey(Qt::Key_Return);
        returns();

        server.rows("update accounts set termsAgreedAt = null");
        laptop->app->auth.loadSession().detach();
        QVERIFY(laptop->comesTo("/consent"));
        laptop->press("consent-signout");
        QVERIFY(laptop->sees("quelta-confirm-cancel"));
        server.rows("update accounts set termsAgreedAt = now()");
        laptop->storage.reset();
        laptop->start();  // unanswered
        returns();
    }

    void syncsBetweenDevices() {
        resultOf(laptop->sync().switchOn());
        resultOf(laptop->sync().syncNow());
        QVERIFY(!resultOf(laptop->app->session->service<AiArchiveRepository>().hasMore()));
        resultOf(desktop->sync().switchOn());
        QVERIFY(desktop->reads("Only here."));

        QFile photo(laptop->folder() + "/photo.png");
        QImage picture(20, 20, QImage::Format_RGB32);
        picture.fill(Qt::red);
        QVERIFY(picture.save(photo.fileName()));
        AttachmentDraft draft;
        draft.add({QUrl::fromLocalFile(photo.fileName())});
        QTRY_COMPARE(draft.count(), 1);
        laptop->assistant().send("/say A red one.", &draft);
        QVERIFY(desktop->reads("A red one.\n[Image]"));
        const RowModel &rows = *desktop->assistant().rows();
        const QString question =
            rows.data(rows.index(2, 0), Qt::UserRole).value<TranscriptRow>().message;
        QVERIFY(desktop->assistant().filesAskedWith(question).isEmpty());
        desktop->press("notice");  // says why
        desktop->assistant().send("/say From the desktop.");
        QVERIFY(laptop->reads("From the desktop."));
        QCOMPARE(laptop->assistant().rows()->rowCount(), 6);

        draft.add({QUrl::fromLocalFile(photo.fileName())});
        QTRY_COMPARE(draft.count(), 1);
        laptop->assistant().send("/broken", &draft);
        QVERIFY(desktop->reads("/broken"));
        const auto &there = desktop->app->session->service<ChatSessionStore>();
        const QString key = desktop->assistant().state().sessionId;
        QTRY_COMPARE(there.load(key).last().status, ChatMessageStatus::failed);
        const size_t before = server.requests("POST", "/openai/v1/responses").size();
        desktop->assistant().resend();  // without the picture
        QVERIFY(desktop->sees("notice"));
        QCOMPARE(server.requests("POST", "/openai/v1/responses").size(), before);
    }

    void changesAreConfirmedWhereTheyWereProposed() {
        const QString proposal =
            "/call create_wordbook {\"name\": \"Trips\"}\n/then\n/say Confirm below.";
        laptop->assistant().send(proposal);
        QVERIFY(desktop->reads("Confirm below."));
        QVERIFY(desktop->assistant().state().awaitedElsewhere);
        QVERIFY(!laptop->assistant().state().awaitedElsewhere);
        laptop->assistant().confirmChanges();
        QVERIFY(desktop->reads("✓ Trips"));
        QVERIFY(!desktop->assistant().state().awaitedElsewhere);
    }

    /// The same question was answered on both devices, since the first reply had broken off.
    void changesAreAppliedOnce() {
        laptop->assistant().openNew();
        laptop->assistant().send(
            "/call create_wordbook {\"name\": \"Report\"}\n/then\n/say Once.\n/broken");
        QVERIFY(desktop->reads("Once."));
        QCOMPARE(laptop->assistant().state().changes.size(), 1);
        laptop->assistant().resend();
        QVERIFY(laptop->Learner::reads(
            "notice", AssistantTexts(laptop->app->texts).changesUndecided()));
        QVERIFY(desktop->assistant().state().awaitedElsewhere);
        desktop->assistant().resend();
        QTRY_COMPARE(desktop->assistant().state().changes.size(), 1);
        desktop->assistant().confirmChanges();
        QVERIFY(laptop->reads("✓ Report"));
        QVERIFY(laptop->assistant().state().changes.isEmpty());
    }

    void mergesConcurrentMessages() {
        laptop->assistant().send("/say One.");
        desktop->assistant().send("/say Two.");
        QVERIFY(laptop->reads("Two."));
        QVERIFY(desktop->reads("One."));
        QTRY_COMPARE(laptop->conversations(), desktop->conversations());
    }

    /// As while another device uploads its whole history.
    void conflictsAreNoFailure() {
        bool failed = false;
        const auto watching = connect(&laptop->sync(), &AiChatSyncController::changed, this,
            [&] { failed |= laptop->sync().status() == AiChatSyncController::Failed; });
        server.injectFault(
            {.method = "POST", .path = "/v1/ai/archive/uploads", .status = 409, .times = 2});
        laptop->assistant().send("/say Three.");
        QVERIFY(desktop->reads("Three."));
        QVERIFY(!failed);
        disconnect(watching);
    }

    void becomesIdle() {
        size_t before = 0;
        do {
            before = transfers();
            QTest::qWait(3000);
        } while (transfers() != before);
        // optional, to wait longer
        QTest::qWait(qEnvironmentVariableIntValue("QUIET_SECONDS") * 1000);
        QCOMPARE(transfers(), before);
        QCOMPARE(laptop->sync().status(), AiChatSyncController::Done);
        QCOMPARE(laptop->conversations(), desktop->conversations());
    }

    void signOutTellsOfUnsentQuestion() {
        desktop->app->session->service<ChatSessionStore>().saveDraft(
            "", {.text = "Why?", .sessionKey = desktop->assistant().state().sessionId});
        desktop->app->auth.signOut().detach();
        QVERIFY(desktop->sees("quelta-confirm-accept"));
        const QObject *question = desktop->app->router.root()->top()->item();
        QVERIFY(question->property("title").toString().endsWith("이 기기에만 있는 내용이 있어요"));
        QVERIFY(question->property("message").toString().startsWith("아직 보내지 않은 질문\n\n"));
        desktop->press("quelta-confirm-accept");
        QVERIFY(desktop->comesTo("/login"));
        desktop->comeIn(AppLocale::ko);
        QVERIFY(desktop->reads("One."));
    }

    /// Attachments are only on the device that has sent them. They are deleted at once, since the
    /// computer may be switched off while words are still being added.
    void signOutDeletesAtOnce() {
        server.injectFault({.method = "POST", .path = "/v1/words", .delay = 4s});
        for (Device *device : {laptop.get(), desktop.get()}) {
            const auto hasAny = [&] {
                return !device->app->platform.preferences->keys("ai_chat_pages").isEmpty() ||
                    !QDir(device->folder() + "/chat_attachments")
                         .isEmpty(QDir::Dirs | QDir::NoDotAndDotDot);
            };
            QVERIFY(hasAny());
            device->app->session->service<WordAddQueue>().add(nullptr, {{.term = "猫"}}).detach();
            device->app->auth.signOut().detach();
            if (device == laptop.get()) device->press("quelta-confirm-accept");
            QTRY_VERIFY(!hasAny());
            QVERIFY(device->app->auth.isSigningOut());
            QVERIFY(device->comesTo("/login"));
            device->comeIn(device->app->texts.currentLocale());
            QVERIFY(device->reads("One."));
        }
        server.clearFaults();
    }

    /// The question at the sign-out says that the other conversations return.
    void signOutCompletesDownload() {
        const auto archived = [&] {
            return server.rows("select count(*) as n from aiSessions")[0]["n"].get<size_t>();
        };
        Device phone(server);
        phone.comeIn(AppLocale::en);
        server.injectFault(
            {.path = "/v1/ai/archive/session/parts", .status = 200, .body = "{", .times = 1});
        phone.sync().switchOn().detach();
        QTRY_VERIFY(!phone.conversations().empty());
        resultOf(phone.sync().switchOff());
        QVERIFY(phone.conversations().size() < archived());
        phone.assistant().openNew();
        phone.assistant().send("/say Only on the phone.");
        QVERIFY(phone.reads("Only on the phone."));
        phone.app->auth.signOut().detach();
        phone.press("quelta-confirm-cancel");
        QVERIFY(phone.comesTo("/login"));
        phone.comeIn(AppLocale::en);
        QTRY_COMPARE(phone.conversations().size(), archived() + 1);
    }

    /// Proposed changes are only on this device until the learner has decided. The report of those
    /// that are being applied is synchronized as soon as they are, and nobody has to answer the
    /// question that a slow server leads to.
    void signOutKeepsProposedChanges() {
        laptop->assistant().openNew();
        laptop->assistant().send(
            "/call create_wordbook {\"name\": \"Seasons\"}\n/then\n/say Shall I?");
        QVERIFY(laptop->reads("Shall I?"));
        laptop->app->auth.signOut().detach();
        laptop->press("quelta-confirm-cancel");
        QVERIFY(laptop->comesTo("/login"));
        laptop->comeIn(AppLocale::en);
        QVERIFY(laptop->reads("Shall I?"));
        QCOMPARE(laptop->assistant().state().changes.size(), 1);

        server.injectFault({.method = "POST", .path = "/v1/wordbooks", .delay = 1s});
        server.injectFault({.path = "/v1/ai/archive/uploads", .delay = 3s});
        laptop->assistant().confirmChanges();
        laptop->app->auth.signOut().detach();
        QVERIFY(laptop->comesTo("/login"));
        server.clearFaults();
        laptop->comeIn(AppLocale::en);
        QVERIFY(laptop->reads("✓ Seasons"));
    }

    void signOutDiscardsDeletedChanges_data() {
        QTest::addColumn<bool>("refused");
        QTest::addRow("told at the sign-out") << false;
        QTest::addRow("told after the next sign-in") << true;
    }
    void signOutDiscardsDeletedChanges() {
        QFETCH(bool, refused);
        const QString question = refused ? "Colours?" : "Shapes?";
        laptop->assistant().openNew();
        laptop->assistant().send(
            "/call create_wordbook {\"name\": \"Colours\"}\n/then\n/say " + question);
        QVERIFY(desktop->reads(question));
        QVERIFY(desktop->assistant().state().awaitedElsewhere);
        if (refused)
            server.injectFault({.method = "POST", .path = "/v1/ai/archive/uploads", .status = 503});
        laptop->app->auth.signOut().detach();
        laptop->press("quelta-confirm-accept");
        QVERIFY(laptop->comesTo("/login"));
        server.clearFaults();
        if (!refused) QTRY_VERIFY(!desktop->assistant().state().awaitedElsewhere);
        laptop->comeIn(AppLocale::en);
        QVERIFY(laptop->reads(question));
        QVERIFY(!laptop->assistant().state().awaitedElsewhere);
        QTRY_VERIFY(!desktop->assistant().state().awaitedElsewhere);
    }

    /// Somebody else may start it next.
    void nextStartCompletesSignOut() {
        laptop->assistant().openNew();
        laptop->assistant().send("/call create_wordbook {\"name\": \"Tools\"}\n/then\n/say Tools?");
        QVERIFY(laptop->reads("Tools?"));
        laptop->app->auth.signOut().detach();
        QVERIFY(laptop->sees("quelta-confirm-accept"));
        server.injectFault({.delay = 4s});
        laptop->press("quelta-confirm-accept");
        QTest::qWait(200);
        QVERIFY(laptop->app->auth.isSigningOut());
        server.clearFaults();
        laptop->start();
        QVERIFY(laptop->comesTo("/login"));
        QCOMPARE(laptop->app->platform.preferences->keys("ai_chat_pages"), QStringList());
        laptop->comeIn(AppLocale::en);
        QVERIFY(laptop->reads("Tools?"));
    }

    /// Pending changes don't block the synchronization. Continuing on another device rejects them,
    /// and the question that waited for the decision is sent.
    void syncsWithProposedChanges() {
        laptop->assistant().openNew();
        laptop->assistant().send(
            "/call create_wordbook {\"name\": \"Animals\"}\n/then\n/say See below.");
        laptop->assistant().send("/say Afterwards.");
        QVERIFY(desktop->reads("See below."));
        QCOMPARE(laptop->assistant().state().changes.size(), 1);
        desktop->assistant().send("/say Never mind.");
        QVERIFY(laptop->reads("Never mind."));
        QVERIFY(laptop->assistant().state().changes.isEmpty());
        QVERIFY(desktop->reads("Afterwards."));
        QTRY_COMPARE(laptop->conversations(), desktop->conversations());
        for (Device *device : {laptop.get(), desktop.get()})
            QVERIFY(device->reads("Changes discarded here."));
    }

    void restoresDamagedConversation_data() {
        QTest::addColumn<std::optional<QString>>("left");
        QTest::newRow("unreadable") << std::optional<QString>("damaged");
        QTest::newRow("missing") << std::optional<QString>();
    }
    /// A question that is asked meanwhile doesn't replace the copy on the server.
    void restoresDamagedConversation() {
        QFETCH(const std::optional<QString>, left);
        const QString said = QString("Long ago, %1.").arg(QTest::currentDataTag()),
                      asked = QString("Still %1?").arg(QTest::currentDataTag());
        laptop->assistant().openNew();
        laptop->assistant().send("/say " + said);
        QVERIFY(desktop->reads(said));
        const QString key = laptop->assistant().state().sessionId;
        auto &preferences = *laptop->app->platform.preferences;
        for (const QString &piece : preferences.keys("ai_chat_pages"))
            if (piece.contains(":body:")) resultOf(preferences.change({{piece, left}}));
        laptop->start();
        QVERIFY(laptop->comesTo("/words"));
        laptop->assistant().open(key);
        laptop->assistant().send("/say " + asked);
        QVERIFY(desktop->reads(asked));
        QVERIFY(laptop->reads(said));
        QVERIFY(desktop->reads(said));
    }

    /// A question that waited when the program ended can still be sent after another device has
    /// continued the conversation.
    void sendsWhatWaitedMeanwhile() {
        const QString key = laptop->assistant().state().sessionId;
        QCOMPARE(desktop->assistant().state().sessionId, key);
        desktop->assistant().send("/slow\n/say One two three four five six seven eight nine ten.");
        desktop->assistant().send("/say Waited.");
        desktop->app.reset();
        laptop->assistant().send("/say Meanwhile.");
        QVERIFY(laptop->reads("Meanwhile."));
        desktop->start();
        QVERIFY(desktop->comesTo("/words"));
        const auto latest = [&] {
            const auto all = desktop->app->session->service<ChatSessionStore>().load(key);
            return all.isEmpty() ? QString() : all.last().text().trimmed();
        };
        QTRY_COMPARE(latest(), "Meanwhile.");
        desktop->assistant().open(key);
        const RowModel &rows = *desktop->assistant().rows();
        const auto last = rows.data(rows.index(rows.rowCount() - 1, 0), Qt::UserRole);
        desktop->assistant().sendWaiting(last.value<TranscriptRow>().id);
        QTRY_COMPARE(latest(), "Waited.");
    }

    /// Revoking the consent takes effect at once. The other device notices that the archive was
    /// deleted.
    void stopsWhenConsentIsRevoked() {
        resultOf(laptop->app->session->service<AiChatSettings>().disableAi());
        const size_t before = transfers();
        desktop->assistant().send("/say Alone.");
        QVERIFY(desktop->reads("Alone."));
        QTRY_VERIFY(transfers() > before);
        QVERIFY(!laptop->sync().isOn());
        QTest::qWait(1000);
        for (const ChatMessage &row : laptop->app->session->service<ChatSessionStore>().load(
                 laptop->assistant().state().sessionId))
            QVERIFY(!row.text().contains("Alone."));
    }
    void cleanupTestCase() { laptop.reset(), desktop.reset(); }
};
QTEST_MAIN(TestConversationsEverywhere)
#include "test_conversations_everywhere.moc"
