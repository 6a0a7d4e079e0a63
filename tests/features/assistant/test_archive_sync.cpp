#include "config/settings.h"
#include "core/json/codec.h"
#include "devserver/routes/routes.h"
#include "features/assistant/archive/ai_archive_repository.h"
#include "features/assistant/archive/conversation_merge.h"
#include "features/assistant/replies/normalized_markdown.h"
#include "features/assistant/reply_phrases.h"
#include "full_disk.h"
#include "learner.h"
#include "result_of.h"
#include <random>

namespace {

std::mt19937 chance(24);
int upTo(int most) { return std::uniform_int_distribution(0, most)(chance); }
bool oneIn(int number) { return upTo(number - 1) == 0; }

/// A development server without a network, which loses some requests and some responses.
class Archive : public HttpClient {
public:
    Archive() {
        dev::addAccount(backend_, "mina@example.com", "kotoba42", 0);
        const auto answer = ask({"POST", "/v1/auth/login", "", {},
            R"({"email":"mina@example.com","password":"kotoba42"})"});
        for (const auto &[name, value] : answer.headers)
            if (value.starts_with("access=")) cookie_ = value.substr(0, value.find(';'));
    }
    Task<HttpResponse> send(HttpRequest request) override {
        const QList<QByteArray> target = request.path.split('?');
        received += request.method + ' ' + target[0];
        if (whileListed && received.last() == "GET /v1/ai/archive/sessions")
            whileListed(received.count(received.last()));
        if (whileSent && received.last() == "POST /v1/ai/archive/uploads")
            whileSent(received.count(received.last()));
        if (unreachable || (unreliable && oneIn(30)))
            throw HttpFailure(HttpFailure::ConnectionError, "lost");
        const auto answer = ask({request.method.toStdString(), target[0].toStdString(),
            target.value(1).toStdString(), {{"cookie", cookie_}}, request.json.toStdString()});
        if (unreliable && oneIn(30)) throw HttpFailure(HttpFailure::ReceiveTimeout, "lost");
        if (continuedAfterCommit && target[0].endsWith("/commit")) {
            revise(std::exchange(continuedAfterCommit, nullptr));
            throw HttpFailure(HttpFailure::ReceiveTimeout, "lost");
        }
        HttpResponse given{.status = answer.status, .body = QByteArray::fromStdString(answer.body)};
        if (answer.status >= 300) throw HttpFailure(given);
        co_return given;
    }
    /// As another device does it.
    void upload(const std::string &key) {
        const std::string uploads = "/v1/ai/archive/uploads", place = uploads + "/for " + key;
        const Json about{{"sessionKey", key}, {"title", key}, {"titleOrigin", "manual"},
            {"scope", "general"}, {"scopeEntityId", nullptr}, {"responseLanguage", "ko"},
            {"updatedAt", encode(DateTime::now())}};
        const Json generation =
            parseJson(QByteArray::fromStdString(ask("GET", "/v1/ai/archive/info").body))
                .at("generation");
        ask("POST", uploads,
            {{"uploadId", "for " + key}, {"generation", generation}, {"sessionKey", key},
                {"expectedRevision", nullptr}, {"metadataJson", jsonBytes(about).toStdString()},
                {"messageCount", 0}, {"partCount", 1}});
        ask("PUT", place + "/parts/0", {{"generation", generation}, {"messagesJson", "[]"}});
        ask("POST", place + "/commit", {{"generation", generation}});
    }
    void revise(const std::string &key) {
        backend_.data.rows(
            "update aiSessions set revision = newId() where sessionKey = :key", {{"key", key}});
        backend_.data.rows("update aiArchives set revision = newId()");
    }
    bool unreliable = false, unreachable = false;
    std::function<void(int request)> whileListed;  // called before each page of the list
    std::function<void(int request)> whileSent;    // called before each upload
    // another device continues this conversation while the answer to its next upload is lost
    const char *continuedAfterCommit = nullptr;
    QByteArrayList received;

private:
    dev::Response ask(
        const char *method, const std::string &path, const Json &body = Json::object()) {
        return ask({method, path, "", {{"cookie", cookie_}}, jsonBytes(body).toStdString()});
    }
    dev::Response ask(const dev::Request &request) {
        return dev::Router::answer(routes_.find(request), backend_, request);
    }
    dev::Backend backend_{{}};
    const dev::Router routes_{{dev::archiveRoutes(), dev::sessionRoutes()}};
    std::string cookie_;
};

/// The parts of the application that store conversations.
struct Device {
    Device(App &app, std::shared_ptr<Archive> archive)
        : archive(archive), ui{app.ui.router, app.ui.notices, texts} {
        start();
    }
    /// Restarts it without a clean shutdown.
    void start() {
        session.reset();
        settings.reset();
        platform.preferences.reset();
        platform.preferences = std::make_shared<Preferences>(folder.path());
        platform.host = std::make_shared<HostChannels>();
        settings = std::make_unique<Settings>(*platform.preferences);
        session = std::make_unique<Session>("me", platform, archive, api, *settings, ui);
    }
    ChatSessionStore &store() const { return session->service<ChatSessionStore>(); }
    AiArchiveRepository &repository() const { return session->service<AiArchiveRepository>(); }
    Task<bool> sync() const { return repository().synchronize(); }

    std::map<QString, QByteArray> conversations() const {
        std::map<QString, QByteArray> all;
        for (const ChatRecord &record : store().records())
            if (record.count) all[record.key()] = canonicalForm(*store().conversation(record));
        return all;
    }

    QTemporaryDir folder;
    std::shared_ptr<Archive> archive;
    QueltaApiClient api{*archive};
    Texts texts;
    Ui ui;
    Platform platform;
    std::unique_ptr<Settings> settings;
    std::unique_ptr<Session> session;
};

ChatMessage said(ChatRole role, const QString &key, QList<ChatContentBlock> content) {
    return {.id = QUuid::createUuid().toString(QUuid::WithoutBraces),
        .sessionId = key,
        .role = role,
        .content = content,
        .createdAt = DateTime::now()};
}

void ask(const Device &device, const QString &key) {
    ChatSessionStore &store = device.store();
    store.ensureSession(key, ChatScopeKind::general, "Cats");
    store.save(key, store.load(key) << said(ChatRole::user, key, {TextBlock{"?"}})).detach();
}

Task<> step(QObject &, bool mayContinue) {
    if (!mayContinue) throw std::runtime_error("The next question was asked");
    co_return;
}

}  // namespace

/// Synchronization of conversations between several devices.
class TestArchiveSync : public QObject {
    Q_OBJECT
    DevServer server;
    std::unique_ptr<Learner> learner;
    std::map<QString, QStringList> questions;  // saved questions by conversation

    void reply(QList<ChatMessage> &rows, const QString &key) {
        if (oneIn(3))
            rows +=
                said(ChatRole::tool, key, {ToolResultBlock{"lookup_word", "c", {{"found", true}}}});
        rows += said(ChatRole::assistant, key, {TextBlock{QString("ねこ ").repeated(upTo(20))}});
        rows.last().status = oneIn(3) ? ChatMessageStatus::cancelled : ChatMessageStatus::complete;
        rows.last().webSearch = oneIn(4);
    }

    /// A random action in a conversation.
    void use(Device &device, const QString &key) {
        auto &store = device.store();
        store.ensureSession(
            key, ChatScopeKind::general, device.texts.isKorean() ? "새 대화" : "New chat");
        QList<ChatMessage> rows = store.load(key);
        switch (upTo(6)) {
        case 0: return store.renameSession(key, "Title " + QString::number(upTo(999)));
        case 1:
            if (store.reserveAutomaticTitle(key) && !oneIn(3))
                store.completeAutomaticTitle(key, "Topic " + QString::number(upTo(999)));
            return;
        case 2: store.resolveLanguage(key, QStringList{"ko", "en", "ja"}[upTo(2)]); return;
        case 3:
            if (rows.isEmpty() || rows.last().status != ChatMessageStatus::cancelled) return;
            rows.removeLast();
            break;
        default:
            if (oneIn(3))
                rows = appendQuizWordMarker(
                    rows, said(ChatRole::system, key, {TextBlock{QString::number(upTo(4))}}));
            if (oneIn(6)) return store.save(key, rows).detach();  // no question yet
            rows += said(ChatRole::user, key, {TextBlock{"?"}});
            if (oneIn(3)) rows.last().content += ImageBlock{"a1", "image/png"};
            questions[key] += rows.last().id;
        }
        reply(rows, key);
        store.save(key, rows).detach();
    }

    void syncSomehow(Device &device) {
        const Task<bool> work = device.sync();
        if (oneIn(5)) {
            for (int i = upTo(20); i > 0; --i) QCoreApplication::processEvents();
            work.detach();
            return device.start();
        }
        try {
            resultOf(work);
        } catch (const std::exception &) {
            // Lost by the simulated network.
        }
    }

private slots:
    void initTestCase() {
        learner = std::make_unique<Learner>(server);
        unhandledFailure = [](std::exception_ptr) {};  // ignore cancelled operations
    }

    void devicesConverge_data() {
        QTest::addColumn<int>("first");
        const int all = qEnvironmentVariableIntValue("HISTORIES");  // 1000 take some minutes
        for (int first = 0; first < (all ? all : 150); first += 25)
            QTest::addRow("histories from %d", first) << first;
    }
    /// Messages, photos, titles and languages, with lost connections and crashes.
    void devicesConverge() {
        QFETCH(int, first);
        const auto archive = std::make_shared<Archive>();
        const auto devices = std::array{std::make_unique<Device>(*learner->app, archive),
            std::make_unique<Device>(*learner->app, archive),
            std::make_unique<Device>(*learner->app, archive)};
        for (const auto &device : devices) resultOf(device->repository().acceptScope());
        questions.clear();
        archive->unreliable = true;
        for (int round = 0; round < 3; ++round)
            for (const auto &device : devices) {
                device->texts.setLocale(oneIn(2) ? AppLocale::ko : AppLocale::en);
                for (int i = 0; i < 18; ++i)
                    use(*device, "general:" + QString::number(first + upTo(24)));
                syncSomehow(*device);
            }

        archive->unreliable = false;
        for (int round = 0; round < 3; ++round)
            for (const auto &device : devices) {
                device->repository().checkAgain();
                while (!resultOf(device->sync())) continue;
            }
        archive->received.clear();
        for (const auto &device : devices) {
            resultOf(device->sync());
            QCOMPARE(device->conversations(), devices[0]->conversations());
            QVERIFY(!resultOf(device->repository().hasMore()));
            for (const auto &[key, ids] : questions) {
                const QList<ChatMessage> rows = device->store().load(key);
                for (const QString &id : ids)
                    QCOMPARE(std::ranges::count(rows, id, &ChatMessage::id), 1);
            }
        }
        for (const QByteArray &request : archive->received)
            QVERIFY2(
                request == "GET /v1/ai/archive/info" || request == "GET /v1/ai/archive/sessions",
                request);
    }

    /// Both devices send a question again, one of them without success.
    void completeReplyStays() {
        const auto archive = std::make_shared<Archive>();
        Device laptop(*learner->app, archive), desktop(*learner->app, archive);
        const QString key = "general:1";
        ask(desktop, key);
        const QList<ChatMessage> question = desktop.store().load(key);
        for (const auto &[device, status] : {std::pair(&desktop, ChatMessageStatus::complete),
                 {&laptop, ChatMessageStatus::cancelled}}) {
            QList<ChatMessage> rows = question;
            rows += said(ChatRole::assistant, key, {TextBlock{wireName(status)}});
            rows.last().status = status;
            device->store().ensureSession(key, ChatScopeKind::general, "Cats");
            resultOf(device->store().save(key, rows));
            resultOf(device->repository().acceptScope());
        }
        for (const Device *device : {&desktop, &laptop, &desktop}) resultOf(device->sync());
        for (const Device *device : {&desktop, &laptop})
            QCOMPARE(device->store().load(key).last().text(), "complete");
    }

    /// The quiz goes on with another card on each device.
    void everyQuestionKeepsItsQuizWord() {
        const auto archive = std::make_shared<Archive>();
        Device laptop(*learner->app, archive), desktop(*learner->app, archive);
        const QString key = "quiz-session:1";
        int minute = 0;
        const auto ask = [&](const Device &device, const QString &question, const QString &word) {
            QList<ChatMessage> rows = device.store().load(key);
            const auto add = [&](ChatRole role, const QString &text) {
                rows += said(role, key, {TextBlock{text}});
                rows.last().createdAt = decodeTime(
                    encode(QString("2026-05-05T10:%1:00Z").arg(++minute, 2, 10, QChar('0'))));
            };
            if (!word.isEmpty()) add(ChatRole::system, word);
            add(ChatRole::user, question);
            device.store().ensureSession(key, ChatScopeKind::quiz, "Quiz", "1");
            device.store().save(key, rows).detach();
        };
        ask(laptop, "1", "猫");
        ask(desktop, "2", "犬");
        ask(laptop, "3", "");
        ask(desktop, "4", "鳥");
        ask(laptop, "5", "魚");
        for (const Device *device : {&laptop, &desktop})
            resultOf(device->repository().acceptScope());
        for (int round = 0; round < 3; ++round)
            for (const Device *device : {&laptop, &desktop}) resultOf(device->sync());
        const auto textOf = [&](const Device &device) {
            QStringList text;
            for (const ChatMessage &row : device.store().load(key)) text += row.text();
            return text.join(' ');
        };
        QCOMPARE(textOf(laptop), "猫 1 犬 2 猫 3 鳥 4 魚 5");
        QCOMPARE(textOf(desktop), "猫 1 犬 2 猫 3 鳥 4 魚 5");

        for (const char *next : {"馬", "牛"}) {  // nothing is asked about them yet
            const auto marker = said(ChatRole::system, key, {TextBlock{next}});
            laptop.store()
                .save(key, appendQuizWordMarker(laptop.store().load(key), marker))
                .detach();
            for (const Device *device : {&laptop, &desktop, &laptop}) resultOf(device->sync());
        }
        QCOMPARE(textOf(laptop), "猫 1 犬 2 猫 3 鳥 4 魚 5 牛");
        QCOMPARE(textOf(desktop), "猫 1 犬 2 猫 3 鳥 4 魚 5 牛");
    }

    /// The laptop has made the proposed changes, but was closed before the desktop heard of it.
    void reportedChangesStand() {
        const auto archive = std::make_shared<Archive>();
        Device laptop(*learner->app, archive), desktop(*learner->app, archive);
        const QString key = "general:1";
        const auto says = [&](ChatRole role, const QString &text) {
            return said(role, key, {TextBlock{markdownOf(text)}});
        };
        const QList<ChatMessage> proposed{
            says(ChatRole::user, "Add them"), says(ChatRole::assistant, "Shall I?")};
        const auto goOn = [&](Device &device, const QList<ChatMessage> &rows) {
            resultOf(device.repository().acceptScope());
            device.store().ensureSession(key, ChatScopeKind::general, "Words");
            device.store().save(key, proposed + rows).detach();
        };
        goOn(laptop, {says(ChatRole::assistant, "Completed 9")});
        goOn(desktop,
            {says(ChatRole::assistant, ReplyPhrases{"en"}.changesGivenUp()),
                says(ChatRole::user, "And now?")});
        for (int round = 0; round < 3; ++round)
            for (const Device *device : {&laptop, &desktop}) resultOf(device->sync());
        for (const Device *device : {&laptop, &desktop}) {
            QStringList text;
            for (const ChatMessage &row : device->store().load(key)) text += row.text();
            QCOMPARE(text, QStringList({"Add them", "Shall I?", "Completed 9", "And now?"}));
        }
    }

    /// Otherwise the conversations would be lost when the program ends.
    void syncsFromFullDisk() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive), other(*learner->app, archive);
        {
            const FullDisk full;
            resultOf(device.repository().acceptScope());
            ask(device, "general:1");
            resultOf(device.sync());
            QVERIFY(!resultOf(device.repository().hasMore()));
        }
        resultOf(other.repository().acceptScope());
        resultOf(other.sync());
        QCOMPARE(other.store().load("general:1").size(), 1);
    }

    void knowsAfterRestartWhatIsMissing() {
        Device device(*learner->app, std::make_shared<Archive>());
        resultOf(device.repository().acceptScope());
        ask(device, "general:1");
        resultOf(device.sync());
        device.start();
        QVERIFY(!resultOf(device.repository().hasMore()));
        ask(device, "general:1");
        device.start();
        QVERIFY(resultOf(device.repository().hasMore()));
    }

    void noticesArchiveDeletedElsewhere() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive), other(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        ask(device, "general:1");
        resultOf(device.sync());
        QVERIFY(!resultOf(device.repository().hasMore()));
        resultOf(other.repository().remove(*resultOf(other.repository().info()).revision));
        QVERIFY(resultOf(device.repository().hasMore()));
        archive->unreachable = true;
        QVERIFY(resultOf(device.repository().hasMore()));
    }

    void hasEverythingIfArchiveIsDeletedAfterwards() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive), other(*learner->app, archive);
        resultOf(other.repository().acceptScope());
        ask(other, "general:1");
        resultOf(other.sync());
        connect(&device.store(), &ChatSessionStore::merged, this, [&] {
            resultOf(other.repository().remove(*resultOf(other.repository().info()).revision));
        });
        resultOf(device.repository().restore());
        QCOMPARE(device.store().load("general:1").size(), 1);
    }

    void restoresDamagedMessages() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        ask(device, "general:1");
        resultOf(device.repository().backUp());
        auto &preferences = *device.platform.preferences;
        for (const QString &piece : preferences.keys("ai_chat_pages"))
            if (piece.contains(":body:")) resultOf(preferences.change({{piece, "{"}}));
        device.start();
        QCOMPARE(device.store().load("general:1").size(), 0);
        resultOf(device.repository().restore());
        QCOMPARE(device.store().load("general:1").size(), 1);
    }

    /// The list of 100 conversations has five pages.
    void sendsQuestionWithoutReadingWholeList() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        for (int i = 100; i < 200; ++i) archive->upload("general:" + std::to_string(i));
        QVERIFY(resultOf(device.sync()));
        for (const QString key : {"general:150", "general:150", "general:150-new"}) {
            archive->received.clear();
            ask(device, key);
            QVERIFY(resultOf(device.sync()));
            QVERIFY(resultOf(device.sync()));
            QVERIFY(resultOf(device.sync()));
            QCOMPARE(archive->received.count("POST /v1/ai/archive/uploads"), 1);
            QCOMPARE(archive->received.count("GET /v1/ai/archive/sessions"), 1);
            QCOMPARE(archive->received.count("GET /v1/ai/archive/session/parts"), 0);
            QVERIFY(archive->received.size() <= 8);
        }
        archive->upload("general:140-other");
        QVERIFY(resultOf(device.sync()));
        QVERIFY(device.store().hasSession("general:140-other"));
    }

    void fetchesWhatWasContinuedWhileSending() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        ask(device, "general:1");
        archive->continuedAfterCommit = "general:1";
        resultOf(device.sync());
        QCOMPARE(archive->received.count("GET /v1/ai/archive/session/parts"), 0);
        while (!resultOf(device.sync())) continue;
        QCOMPARE(archive->received.count("GET /v1/ai/archive/session/parts"), 1);
    }

    /// Another device adds conversations during a backup, one of them with the same key.
    void backupNeverCountsBackwards() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        for (int i = 100; i < 140; ++i) ask(device, "general:" + QString::number(i));
        archive->whileSent = [&](int request) {
            if (request == 10) archive->upload("general:other");
            if (request == 30) archive->upload("general:" + std::to_string(139));
        };
        QList<int> counts;
        connect(&device.repository(), &AiArchiveRepository::transferChanged, this, [&] {
            if (const auto &now = device.repository().transfer()) counts += now->done;
        });
        resultOf(device.repository().backUp());
        QVERIFY(std::ranges::is_sorted(counts));
        QCOMPARE(counts.last(), 41);
        QCOMPARE(archive->received.count("GET /v1/ai/archive/session/parts"), 2);
    }

    /// Another device starts a conversation, continues it, and then an old one.
    void receivesAnswerWithoutReadingWholeList() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive), other(*learner->app, archive);
        for (const Device *each : {&device, &other}) resultOf(each->repository().acceptScope());
        for (int i = 100; i < 200; ++i) archive->upload("general#" + std::to_string(i));
        for (const std::string key : {"quiz:1", "word:1"}) archive->upload(key);
        QVERIFY(resultOf(device.sync()));
        QVERIFY(resultOf(other.sync()));
        const auto ask = [&](const QString &key) {
            other.store().ensureSession(key, ChatScopeKind::general, "Cats");
            other.store()
                .save(key, other.store().load(key) << said(ChatRole::user, key, {TextBlock{"?"}}))
                .detach();
            QVERIFY(resultOf(other.sync()));
        };
        for (int question = 1; question <= 30; ++question) {
            const QString key = "general#" + QString::number(300 + question / 2);
            ask(key);
            archive->received.clear();
            QVERIFY(resultOf(device.sync()));
            QCOMPARE(device.store().load(key).size(), other.store().load(key).size());
            QVERIFY(archive->received.count("GET /v1/ai/archive/sessions") <= 4);
        }
        ask("general#150");
        QVERIFY(resultOf(device.sync()));
        QCOMPARE(device.store().load("general#150").size(), 1);

        // two at once, of which only one is where we look first
        ask("general#170");
        ask("general#400");
        QVERIFY(resultOf(device.sync()));
        QCOMPARE(device.store().load("general#400").size(), 1);
        QVERIFY(device.repository().mayHaveMissed());
        const auto isBehind = [&] {
            return device.repository().isBehind(*resultOf(device.repository().info()).revision);
        };
        QVERIFY(isBehind());  // deleting the archive would lose the other one
        device.repository().checkAgain();
        QVERIFY(resultOf(device.sync()));
        QCOMPARE(device.store().load("general#170").size(), 1);
        QVERIFY(!device.repository().mayHaveMissed());
        QVERIFY(!isBehind());
    }

    /// Another device asks about two words, the second time while the whole list is read.
    void readsWholeListOnce() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        for (const std::string scope : {"word:", "general#"})
            for (int i = 100; i < 200; ++i) archive->upload(scope + std::to_string(i));
        QVERIFY(resultOf(device.sync()));
        archive->received.clear();
        archive->upload("word:2");
        archive->whileListed = [&](int request) {
            if (request == 6) archive->upload("word:3");
        };
        while (!resultOf(device.sync())) continue;
        for (const QString key : {"word:2", "word:3"}) QVERIFY(device.store().hasSession(key));
        const auto pages = archive->received.count("GET /v1/ai/archive/sessions");
        QVERIFY2(pages < 2 * 10, qPrintable(QString::number(pages)));
    }

    /// Whoever opens the assistant meanwhile continues the latest conversation.
    void receivesLatestConversationFirst() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive), other(*learner->app, archive);
        for (const Device *each : {&device, &other}) resultOf(each->repository().acceptScope());
        QString latest;
        for (int i = 0; i < 45; ++i) {
            latest = "general#" + QString::number(100 + i * 7 % 45);
            other.store().ensureSession(latest, ChatScopeKind::general, "Cats");
            other.store().save(latest, {said(ChatRole::user, latest, {TextBlock{"?"}})}).detach();
        }
        QVERIFY(resultOf(other.sync()));
        QSet<QString> resumed;
        connect(&device.store(), &ChatSessionStore::merged, this,
            [&] { resumed += device.store().lastConversation()->key; });
        QVERIFY(resultOf(device.sync()));
        QCOMPARE(device.store().keys().size(), 45);
        QCOMPARE(resumed, QSet{latest});
    }

    /// The learner signs out while a new device still restores the conversations.
    void whatArrivesIsNotOnlyHere() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive), other(*learner->app, archive);
        for (const Device *each : {&device, &other}) resultOf(each->repository().acceptScope());
        for (int i = 0; i < 25; ++i) ask(other, "general:" + QString::number(i));
        QVERIFY(resultOf(other.sync()));
        std::vector<Task<bool>> asked;
        connect(
            &device.store(), &ChatSessionStore::merged, this,
            [&] { asked.push_back(device.repository().hasMore()); }, Qt::QueuedConnection);
        QVERIFY(resultOf(device.sync()));
        QTRY_COMPARE(asked.size(), 25u);
        for (const Task<bool> &hasMore : asked) QVERIFY(!resultOf(hasMore));
    }

    void keepsOpenedConversationToItself() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        device.store().ensureSession("general:1", ChatScopeKind::general, "New chat");
        QVERIFY(resultOf(device.sync()));
        QCOMPARE(resultOf(device.repository().info()).sessionCount, 0);
    }

    /// The learner asks the next question before everything has arrived.
    void continuesInterruptedReading() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        for (int i = 100; i < 200; ++i) archive->upload("general:" + std::to_string(i));
        for (int run = 0; run < 4; ++run) {
            int steps = 0;
            const auto work =
                device.repository().synchronize([&] { return step(device.store(), ++steps < 30); });
            QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(work));
        }
        QCOMPARE(device.store().keys().size(), 80);
        QCOMPARE(archive->received.count("GET /v1/ai/archive/sessions"), 5);
        QVERIFY(resultOf(device.sync()));
        QCOMPARE(device.store().keys().size(), 100);
    }

    void restoresWhileAnotherDeviceIsUsed() {
        const auto archive = std::make_shared<Archive>();
        Device device(*learner->app, archive);
        resultOf(device.repository().acceptScope());
        for (int i = 100; i < 200; ++i) archive->upload("general:" + std::to_string(i));
        archive->whileListed = [&](int request) {
            if (request % 2) archive->upload("general:new-" + std::to_string(request));
            if (request == 5) archive->revise("general:101");  // on the first page
        };
        resultOf(device.repository().restore());
        archive->whileListed = {};
        for (int i = 100; i < 200; ++i)
            QVERIFY(device.store().hasSession("general:" + QString::number(i)));
        // a second time, only what has been added is downloaded
        archive->received.clear();
        resultOf(device.repository().restore());
        QVERIFY(archive->received.count("GET /v1/ai/archive/session/parts") <= 5);
    }
};
QTEST_MAIN(TestArchiveSync)
#include "test_archive_sync.moc"
