#include "assistive_technology.h"
#include "ai_setup_texts.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/assistant/archive/ai_archive_repository.h"
#include "features/assistant/archive/ai_chat_sync_controller.h"
#include "features/assistant/conversations/conversations_view_model.h"
#include "learner.h"
#include "native/file_chooser.h"
#include "result_of.h"
#include "ui/assistant/assistant_access.h"

/// Backup of conversations in the settings.
class TestConversationBackup : public QObject {
    Q_OBJECT
    Desktop desktop;
    FileChooser chooser{desktop};
    DevServer server;
    std::unique_ptr<Learner> learner;

    template <class Part> Part &service() const { return learner->app->session->service<Part>(); }
    AiSetupTexts texts() const { return AiSetupTexts(learner->app->texts); }
    bool agreeing(const char *row, const QString &notice) {
        learner->app->kit.notices.dismiss();
        learner->press(row);
        learner->press("quelta-confirm-accept");
        return learner->reads("notice", notice);
    }
    void say(const QString &key, const QString &text) {
        service<ChatSessionStore>().ensureSession(key, ChatScopeKind::general, "Cats");
        service<ChatSessionStore>()
            .save(key,
                {{.id = key,
                    .sessionId = key,
                    .content = {TextBlock{text}},
                    .createdAt = DateTime::now()}})
            .detach();
    }
    bool leaveOlderBackup(const std::string &snapshot, int conversations = 1) {
        server.rows(
            "replace into aiBackups (userId, revision, backedUpAt, sessionCount, snapshotJson) "
            "select id, 'r', now(), :count, :snapshot from accounts where email = 'a@b.c'",
            {{"count", conversations}, {"snapshot", snapshot}});
        learner->app->router.back();
        learner->app->router.push("/settings/ai-model");
        return learner->reads("ai-backup-info", QString::number(conversations) + " conversation");
    }
    void openAfterRestart() {
        learner->resize({1120, 2400});
        learner->app->texts.setLocale(AppLocale::en);
        learner->app->router.push("/settings/ai-model");
    }

private slots:
    void initTestCase() {
        server.addAccount("a@b.c", "kotoba42", 0);
        learner = std::make_unique<Learner>(server);
        QVERIFY(learner->comeIn("a@b.c", "kotoba42"));
        learner->app->texts.setLocale(AppLocale::en);
        resultOf(service<AiChatSettings>().enableAi());
        say("general:1", "Where is the cat?");
        learner->resize({1120, 2400});
        learner->app->router.push("/settings/ai-model");
        QVERIFY(learner->reads("ai-backup-info", texts().backupNone()));
    }
    void init() { server.clearFaults(); }

    void explainsFailures_data() {
        QTest::addColumn<int>("status");
        QTest::addColumn<QString>("code");
        QTest::addColumn<QString>("notice");
        QTest::newRow("changed elsewhere")
            << 409 << "AI_ARCHIVE_CHANGED" << texts().backupChanged();
        QTest::newRow("too often") << 429 << "" << texts().rateLimited();
        QTest::newRow("overloaded") << 503 << "" << texts().networkError();
        QTest::newRow("broken") << 500 << "" << texts().networkError();
        QTest::newRow("an older backup")
            << 409 << "AI_ARCHIVE_LEGACY_RECOVERY_REQUIRED" << texts().legacyRecoveryBody();
    }
    void explainsFailures() {
        QFETCH(int, status);
        QFETCH(QString, code);
        QFETCH(QString, notice);
        server.injectFault({.path = "/v1/ai/archive/consent",
            .status = status,
            .body = R"({"code":")" + code.toStdString() + R"("})"});
        QVERIFY(agreeing("ai-backup-now", notice));
        QCOMPARE(learner->find("ai-backup-recover-legacy") != nullptr,
            notice == texts().legacyRecoveryBody());
    }

    void saysThatBackupsAreNotActivated() {
        server.injectFault({.path = "/v1/ai/archive/info",
            .status = 200,
            .body = R"({"consentAccepted":false,"exists":false,"sessionCount":0,)"
                    R"("writesEnabled":false})"});
        QVERIFY(agreeing("ai-backup-now", texts().archiveUnavailable()));
    }

    void backsUpAndRestores() {
        QVERIFY(agreeing("ai-backup-now", texts().backupDone()));
        QVERIFY(learner->reads("ai-backup-info", "1 conversation"));
        QVERIFY(!learner->find("ai-backup-recover-legacy"));
        say("general:1", "Where is the dog?");
        server.injectFault(
            {.path = "/v1/ai/archive/session/parts", .status = 200, .body = "<html>"});
        QVERIFY(agreeing("ai-backup-restore", texts().networkError()));
        server.clearFaults();
        QVERIFY(agreeing("ai-backup-restore", texts().restoreDone()));
        QCOMPARE(service<ChatSessionStore>().load("general:1").size(), 1);
    }

    void backsUpIfResponseIsLost_data() {
        QTest::addColumn<QString>("path");
        for (const char *path : {"consent", "uploads", "uploads/{uploadId}/parts/{partIndex}",
                 "uploads/{uploadId}/commit"})
            QTest::newRow(path) << QString(path);
    }
    void backsUpIfResponseIsLost() {
        QFETCH(QString, path);
        say("general:1", "Where is the mouse in " + path + "?");
        server.injectFault({.path = "/v1/ai/archive/" + path.toStdString(),
            .drop = dev::Fault::AfterWork,
            .times = 1});
        QVERIFY(agreeing("ai-backup-now", texts().backupDone()));
        QVERIFY(!resultOf(service<AiArchiveRepository>().hasMore()));
    }

    /// Without synchronization too, signing out removes only what signing in brings back.
    void signingInRestores() {
        QVERIFY(agreeing("ai-backup-now", texts().backupDone()));
        resultOf(learner->app->auth.signOut());
        QVERIFY(service<ChatSessionStore>().keys().isEmpty());
        QVERIFY(learner->comeIn("a@b.c", "kotoba42"));
        QTRY_COMPARE(service<ChatSessionStore>().load("general:1").size(), 1);
        learner->app->router.push("/settings/ai-model");
    }

    /// Another device deletes it meanwhile.
    void tellsThatRestoringStaysIncomplete_data() {
        QTest::addColumn<bool>("isNewDevice");
        QTest::newRow("in the settings") << false;
        QTest::newRow("after the sign-in") << true;
    }
    void tellsThatRestoringStaysIncomplete() {
        QFETCH(bool, isNewDevice);
        const auto parts = [&] {
            return server.requests("GET", "/v1/ai/archive/session/parts").size();
        };
        QVERIFY(learner->reads("ai-backup-info", "1 conversation"));
        QTRY_VERIFY(learner->find("ai-backup-restore")->isEnabled());
        if (isNewDevice) resultOf(learner->app->auth.signOut());
        else say("general:1", "Where is the horse?");
        const size_t before = parts();
        server.injectFault(
            {.path = "/v1/ai/archive/session/parts", .delay = std::chrono::milliseconds(300)});
        learner->app->kit.notices.dismiss();
        if (isNewDevice) QVERIFY(learner->comeIn("a@b.c", "kotoba42"));
        else {
            learner->press("ai-backup-restore");
            learner->press("quelta-confirm-accept");
        }
        QTRY_VERIFY(parts() > before);
        server.rows("delete from aiArchives");
        QVERIFY(learner->reads("notice", texts().restoreIncomplete()));
        QVERIFY(!AiArchiveRepository::isInterrupted(*learner->app->session));
        server.clearFaults();
        if (isNewDevice) say("general:1", "Where is the cat?");
        learner->app->router.go("/words");
        learner->app->router.push("/settings/ai-model");
        QVERIFY(learner->reads("ai-backup-info", texts().backupNone()));
        QTRY_VERIFY(learner->find("ai-backup-now")->isEnabled());
        QVERIFY(agreeing("ai-backup-now", texts().backupDone()));
    }

    /// On a device that has only restored the backup.
    void knowsOfflineWhatIsInTheBackup() {
        Learner other(server);
        QVERIFY(other.comeIn("a@b.c", "kotoba42"));
        auto &archive = other.app->session->service<AiArchiveRepository>();
        resultOf(archive.restore());
        server.injectFault({.drop = dev::Fault::BeforeWork});
        QVERIFY(!resultOf(archive.hasMore()));
    }

    /// Another device may have more.
    void listLeadsToBackup() {
        server.injectFault({.path = "/v1/ai/archive/info",
            .status = 200,
            .body = R"({"consentAccepted":true,"exists":true,"generation":"g","revision":"r",)"
                    R"("sessionCount":9,"writesEnabled":true})"});
        learner->app->router
            .ask("Assistant/ConversationsSheet", {},
                std::make_unique<ConversationsViewModel>(*learner->app->session, ""))
            .detach();
        QVERIFY(learner->sees("assistant-session-restore"));
        server.clearFaults();
        learner->resize({1120, 820});
        learner->press("assistant-session-restore");
        QVERIFY(learner->comesTo("/settings/ai-model"));
        QVERIFY(learner->reads("ai-backup-info", "1 conversation"));
        QTRY_VERIFY(learner->controls().contains(learner->find("ai-backup-restore")));
        learner->resize({1120, 2400});
    }

    /// It can take minutes.
    void restoresAfterPageIsClosed() {
        say("general:1", "Where is the dog?");
        for (const char *path : {"/v1/ai/archive/sessions", "/v1/ai/archive/session/parts"})
            server.injectFault({.path = path, .delay = std::chrono::seconds(1)});
        learner->app->kit.notices.dismiss();
        learner->press("ai-backup-restore");
        learner->press("quelta-confirm-accept");
        QVERIFY(learner->reads("ai-backup-progress", texts().syncing()));
        QVERIFY(learner->reads("ai-backup-progress", "0 of 1"));
        learner->app->router.back();
        QVERIFY(learner->reads("notice", texts().restoreDone()));
        learner->app->router.push("/settings/ai-model");
        QVERIFY(learner->reads("ai-backup-info", "1 conversation"));
        QVERIFY(!learner->find("ai-backup-progress"));
    }

    void restoresAfterRestart() {
        say("general:1", "Where is the bird?");
        const auto parts = [&] {
            return server.requests("GET", "/v1/ai/archive/session/parts").size();
        };
        const size_t before = parts();
        server.injectFault(
            {.path = "/v1/ai/archive/session/parts", .delay = std::chrono::hours(1)});
        learner->press("ai-backup-restore");
        learner->press("quelta-confirm-accept");
        QTRY_COMPARE(parts(), before + 1);
        learner->start();
        QVERIFY(learner->comesTo("/words"));
        openAfterRestart();
        QVERIFY(learner->reads("ai-backup-progress", "0 of 1"));
        QVERIFY(learner->reads("ai-backup-info", "1 conversation"));
        QVERIFY(!learner->find("ai-backup-restore")->isEnabled());

        learner->start();
        server.clearFaults();
        QVERIFY(learner->comesTo("/words"));
        QTRY_VERIFY(parts() > before + 2);
        QTRY_VERIFY(!AiArchiveRepository::isInterrupted(*learner->app->session));
        openAfterRestart();
        QVERIFY(learner->reads("ai-backup-info", "1 conversation"));
    }

    /// The program was started behind a captive portal.
    void restoresOncePortalIsGone() {
        const auto requests = [&](const char *path) { return server.requests("GET", path).size(); };
        const char *info = "/v1/ai/archive/info", *parts = "/v1/ai/archive/session/parts";
        say("general:1", "Where is the fish?");
        const size_t before = requests(parts);
        server.injectFault({.path = parts, .delay = std::chrono::hours(1)});
        learner->press("ai-backup-restore");
        learner->press("quelta-confirm-accept");
        QTRY_VERIFY(requests(parts) > before);
        server.clearFaults();
        server.injectFault({.path = info, .status = 200, .body = "<html>"});
        const size_t asked = requests(info);
        learner->start();
        QTRY_VERIFY(requests(info) > asked);
        server.clearFaults();
        QVERIFY(learner->comesTo("/words"));
        QTRY_VERIFY_WITH_TIMEOUT(
            !AiArchiveRepository::isInterrupted(*learner->app->session), 15000);
        openAfterRestart();
        QVERIFY(learner->reads("ai-backup-info", "1 conversation"));
    }

    void syncsUntilBackupIsDeleted() {
        learner->press("ai-chat-auto-sync-toggle");
        learner->press("quelta-confirm-accept");
        QVERIFY(learner->reads("ai-chat-sync-status", texts().syncDone()));
        QVERIFY(!learner->find("ai-backup-now")->isEnabled());
        server.rows(
            "insert into aiSessions select userId, 'general:9', revision, '{}', messageCount, "
            "partCount, parts from aiSessions limit 1");
        const ScreenReader reader;
        learner->press("ai-chat-sync-now");
        QVERIFY(learner->reads("ai-chat-sync-status", texts().syncIncomplete(1)));
        QTRY_VERIFY(reader.announced.contains(texts().syncIncomplete(1)));
        server.rows("delete from aiSessions where sessionKey = 'general:9'");
        say("general:2", "And the bird?");
        QVERIFY(learner->reads("ai-backup-info", "2 conversations"));
        QVERIFY(agreeing("ai-backup-delete", texts().deleteDone()));
        QVERIFY(learner->reads("ai-backup-info", texts().backupNone()));
        QVERIFY(!service<AiChatSettings>().autoSync());
        QCOMPARE(service<ChatSessionStore>().sessionIndex().size(), 2);
        QVERIFY(resultOf(service<AiArchiveRepository>().hasMore()));
    }

    /// Another device has deleted the archive: a new one needs a new consent on this device.
    void deletedArchiveNeedsConsent() {
        resultOf(service<AiChatSyncController>().switchOn());
        QVERIFY(learner->reads("ai-backup-info", "2 conversations"));
        server.rows("delete from aiArchives");
        QVERIFY(learner->reads("ai-chat-sync-status", texts().syncConsentRequired()));
        QVERIFY(learner->reads("ai-backup-info", texts().backupNone()));
        QTRY_VERIFY(!learner->find("ai-chat-sync-now"));
        QCOMPARE(learner->textOf("ai-chat-sync-status"), texts().syncConsentRequired());
        learner->press("ai-chat-auto-sync-toggle");
        learner->press("quelta-confirm-accept");
        QVERIFY(learner->reads("ai-chat-sync-status", texts().syncDone()));
        QVERIFY(learner->reads("ai-backup-info", "2 conversations"));
        resultOf(service<AiChatSyncController>().switchOff());
    }

    void tellsThatAnotherDeviceHasDeletedTheBackup() {
        resultOf(service<AiChatSyncController>().switchOn());
        resultOf(service<AiChatSyncController>().syncNow());
        resultOf(service<AiChatSyncController>().switchOff());
        QVERIFY(learner->reads("ai-backup-info", "2 conversations"));
        server.rows("delete from aiArchives");
        QVERIFY(agreeing("ai-backup-restore", texts().backupChanged()));
        QVERIFY(learner->reads("ai-backup-info", texts().backupNone()));
    }

    void deletesBackupThatAnotherDeviceChanges() {
        QVERIFY(agreeing("ai-backup-now", texts().backupDone()));
        QVERIFY(learner->reads("ai-backup-info", "2 conversations"));
        // nobody has agreed to lose this one
        server.rows(
            "insert into aiSessions select userId, 'general:3', revision, metadataJson, "
            "messageCount, partCount, parts from aiSessions limit 1");
        QVERIFY(agreeing("ai-backup-delete", texts().backupChanged()));
        QVERIFY(learner->reads("ai-backup-info", "3 conversations"));
        server.rows("delete from aiSessions where sessionKey = 'general:3'");

        resultOf(service<AiChatSyncController>().switchOn());
        QVERIFY(learner->reads("ai-backup-info", "2 conversations"));
        server.injectFault({.method = "DELETE", .status = 500});
        QVERIFY(agreeing("ai-backup-delete", texts().networkError()));
        QVERIFY(service<AiChatSettings>().autoSync());
        server.clearFaults();

        server.injectFault({.method = "DELETE", .status = 409, .times = 1});
        QVERIFY(agreeing("ai-backup-delete", texts().deleteDone()));
        QVERIFY(!service<AiChatSettings>().autoSync());
    }

    void deletesBackupIfResponseIsLost() {
        const auto isDeleted = [&] {
            server.injectFault({.method = "DELETE", .drop = dev::Fault::AfterWork, .times = 1});
            return agreeing("ai-backup-delete", texts().deleteDone()) &&
                learner->reads("ai-backup-info", texts().backupNone());
        };
        QVERIFY(agreeing("ai-backup-now", texts().backupDone()));
        QVERIFY(learner->reads("ai-backup-info", "2 conversations"));
        QVERIFY(isDeleted());
        QVERIFY(leaveOlderBackup("{}"));
        QVERIFY(isDeleted());
    }

    /// As on a device that hasn't restored the backup, or where it is out of date.
    void warnsBeforeDeletingTheOnlyCopy() {
        const auto warns = [&] {
            learner->press("ai-backup-delete");
            const QString message =
                learner->app->router.root()->top()->item()->property("message").toString();
            learner->press("quelta-confirm-cancel");
            return message.contains(texts().deleteBackupLoss());
        };
        QVERIFY(agreeing("ai-backup-now", texts().backupDone()));
        QVERIFY(learner->reads("ai-backup-info", "2 conversations"));
        QVERIFY(!warns());
        // another device has continued one since the page was opened
        server.rows(
            "update aiArchives set revision = 'later', backedUpAt = '2026-01-02T12:00:00Z'");
        QVERIFY(agreeing("ai-backup-delete", texts().backupChanged()));
        QVERIFY(learner->reads("ai-backup-info", "Jan 2, 2026"));
        QVERIFY(warns());
        server.rows("delete from aiArchives");

        QVERIFY(leaveOlderBackup("{}", 1));
        QVERIFY(!warns());
        QVERIFY(leaveOlderBackup("{}", 9));
        QVERIFY(warns());
    }

    void restoresOlderBackup() {
        QVERIFY(leaveOlderBackup(
            R"({"sessions":[{"sessionKey":"old","title":"Old","scope":"general","updatedAt":"2026-01-01T00:00:00.000Z","responseLanguage":"en","messages":[
            {"id":"m","sessionId":"old","role":"user","content":[{"type":"text","text":"Long ago"}],"status":"complete","createdAt":"2026-01-01T00:00:00.000Z"}]}]})"));
        QVERIFY(agreeing("ai-backup-restore", texts().restoreDone()));
        QCOMPARE(service<ChatSessionStore>().load("old").at(0).text(), "Long ago");
        QVERIFY(leaveOlderBackup(R"({"sessions":[{"sessionKey":"old","title":5}]})"));
        QVERIFY(agreeing("ai-backup-restore", texts().legacyRecoveryBody()));
        QVERIFY(learner->sees("ai-backup-recover-legacy"));
    }

    /// Saves the file unchanged.
    void savesOriginalOfOlderBackup() {
        const PageStack &pages = *learner->app->router.root();
        const int depth = pages.depth();
        const auto save = [&](const QString &place) {
            chooser.file = place;
            learner->app->kit.notices.dismiss();
            QTRY_COMPARE(pages.depth(), depth);  // all sheets are closed
            learner->press("ai-backup-recover-legacy");
            learner->press("quelta-confirm-accept");
        };
        save({});
        QTRY_COMPARE(chooser.options["current_name"], "quelta-legacy-ai-backup.json");
        save("/nowhere/original.json");
        QVERIFY(learner->reads("notice", texts().legacyRecoveryNotSaved()));
        save(learner->folder() + "/original.json");
        QVERIFY(learner->reads("notice", texts().legacyRecoverySaved()));
        QFile file(chooser.file);
        QVERIFY(file.open(QFile::ReadOnly));
        QCOMPARE(file.readAll(), R"({"sessions":[{"sessionKey":"old","title":5}]})");
    }
};
QTEST_MAIN(TestConversationBackup)
#include "test_conversation_backup.moc"
