#include "core/atomic_file.h"
#include "domain/game_ocr/window_title.h"
#include "features/game_ocr/profiles/capture_log.h"
#include "full_disk.h"
#include "result_of.h"
#include <QTemporaryDir>
#include <QtTest>

/// The storage of profiles survives crashes and a full disk.
class TestGameProfileStore : public QObject {
    Q_OBJECT
private slots:
    void init() { folder_ = std::make_unique<QTemporaryDir>(); }
    void keepsLatestRevision();
    void losesOnlyUnreadableData_data();
    void losesOnlyUnreadableData();
    void allowsSingleWriter();
    void losesNothingOnFullDisk();
    void truncatesIncompleteLine();
    void storesLineInItsOwnProfile();
    void completesInterruptedDeletion();
    void keepsLatestPictures();
    void keepsNoPicturesOfPieces();
    void losesOnlyDamagedLines_data();
    void losesOnlyDamagedLines();
    void mergesGrowingLine();
    void replacesPieceOfLine();
    void keepsNameAboveLine();
    void takesBackMenu();
    void takesLateReplies();
    void retriesUntilReply();
    void pagesAfterLastLine();
    void findsWindowAgain_data();
    void findsWindowAgain();
    void waitsForSameGame_data();
    void waitsForSameGame();
    void tellsGamesApart_data();
    void tellsGamesApart();
    void readsNoOtherPage_data();
    void readsNoOtherPage();
    void startsOverWhenRegionMoves_data();
    void startsOverWhenRegionMoves();

private:
    std::unique_ptr<GameProfileStore> open() const {
        auto store = std::make_unique<GameProfileStore>(folder_->path(), "local", "a/b");
        store->open();
        return store;
    }
    QString path(const QString &file) const {
        return folder_->filePath("game-ocr/local/YS9i/" + file);
    }
    std::unique_ptr<QTemporaryDir> folder_;
};

static const GameProfileTarget game{.id = "window:1:2",
    .kind = "window",
    .appId = "game",
    .title = "雨の日",
    .label = "Game — 雨の日"};
static const CaptureProfile profile{.id = "p",
    .name = "Rain",
    .revision = 1,
    .target = game,
    .regions = {{.id = "r", .label = "Dialogue"},
        {.id = "s", .y = 0.5, .height = 0.5, .label = "Choices"}}};

static OcrObservation line(const QString &text, int second = 0, const QString &region = "r") {
    return {.id = text + region,
        .runId = "run",
        .regionId = region,
        .text = text,
        .source = CaptureMode::live,
        .frameKey = text,
        .at = DateTime(Moment(std::chrono::seconds(second)))};
}

static QStringList textsOf(const QList<OcrObservation> &lines) {
    QStringList texts;
    for (const OcrObservation &line : lines) texts += line.text;
    return texts;
}

void TestGameProfileStore::keepsLatestRevision() {
    const auto store = open();
    store->save(profile);
    CaptureProfile third = profile;
    third.revision = 3;
    third.name = "Rainy day";
    store->save(third);
    third.target.id.clear();
    QCOMPARE(store->profiles().all, QList{third});
    store->remove("p");
    QVERIFY(store->profiles().all.isEmpty());
    QVERIFY_THROWS_EXCEPTION(GameProfileFailure, store->append("../p", "run", {}));
}

void TestGameProfileStore::losesOnlyUnreadableData_data() {
    QTest::addColumn<QByteArray>("second");  // second revision of the profile
    QTest::newRow("a disk that failed") << QByteArray();
    QTest::newRow("another profile's") << jsonBytes(storedForm({"x", "Other", 2, game}));
    // this mode may send images to a provider
    Json later = storedForm(profile);
    later["regions"][0]["aiMode"] = "aiAlways";
    QTest::newRow("a region read in an unknown way") << jsonBytes(later);
}

void TestGameProfileStore::losesOnlyUnreadableData() {
    QFETCH(QByteArray, second);
    const auto store = open();
    CaptureProfile other = profile;
    other.id = "q";
    other.name = "Snow";
    store->save(profile);
    store->save(other);
    QVERIFY(store->profiles().areWhole);
    const auto damage = [&](const char *file) { QVERIFY(writeAtomically(path(file), second)); };
    damage("profiles/p/settings.2.json");
    damage("profiles/q/settings.1.json");
    const auto [left, areWhole] = store->profiles();
    QVERIFY(!areWhole);
    QCOMPARE(left.size(), 1);
    QCOMPARE(left[0].regions, profile.regions);
    // revisions of newer versions are kept
    store->save(nextRevision(left[0], left[0]));
    QVERIFY(QFile::exists(path("profiles/p/settings.3.json")));
}

void TestGameProfileStore::allowsSingleWriter() {
    auto first = open();
    first->save(profile);
    const auto second = open();
    QVERIFY(first->isWriter() && !second->isWriter());
    QCOMPARE(second->profiles().all.size(), 1);
    QVERIFY_THROWS_EXCEPTION(GameProfileFailure, second->save(profile));
    first.reset();
    QVERIFY(open()->isWriter());
}

void TestGameProfileStore::losesNothingOnFullDisk() {
    const auto store = open();
    store->append("p", "run", recordOf(line("前")));
    {
        // space for a part of the next line
        const FullDisk disk(rlim_t(QFileInfo(path("history/p/runs/run.jsonl")).size()) + 20);
        QVERIFY_THROWS_EXCEPTION(
            GameProfileFailure, store->append("p", "run", recordOf(line("中", 1))));
    }
    store->append("p", "run", recordOf(line("後", 2)));
    QCOMPARE(textsOf(store->history("p").observations), (QStringList{"前", "後"}));
}

void TestGameProfileStore::truncatesIncompleteLine() {
    auto store = open();
    store->append("p", "run", recordOf(line("前")));
    QFile run(path("history/p/runs/run.jsonl"));
    QVERIFY(run.open(QIODevice::Append));
    const qint64 whole = run.size();
    run.write("{\"type\":\"obser");
    run.close();
    QCOMPARE(open()->history("p").observations.size(), 1);
    QVERIFY(run.size() > whole);  // unchanged, since another process writes it
    QCOMPARE(store->history("p").observations.size(), 1);
    QCOMPARE(run.size(), whole);
}

void TestGameProfileStore::storesLineInItsOwnProfile() {
    const std::shared_ptr<GameProfileStore> store = open();
    CaptureLog log(store);
    LatestOnly runs;
    resultOf(log.open(runs.start(), "p"));
    const auto kept = log.save(line("前"), "a picture");
    resultOf(log.open(runs.start(), "q"));  // another profile was selected meanwhile
    resultOf(kept);
    QCOMPARE(store->history("p").observations.size(), 1);
    QCOMPARE(store->history("q").observations.size(), 0);
}

void TestGameProfileStore::completesInterruptedDeletion() {
    for (const char *folder : {"profiles/.delete-abc", "history/abc/runs", "history/.delete-xyz"})
        QVERIFY(QDir().mkpath(path(folder)));
    open();
    for (const char *folder : {"profiles/.delete-abc", "history/abc", "history/.delete-xyz"})
        QVERIFY2(!QFile::exists(path(folder)), folder);
}

void TestGameProfileStore::keepsLatestPictures() {
    const auto store = open();
    QVERIFY(!store->saveImage("p", QByteArray((16 << 20) + 1, 'x')));
    QStringList ids;
    const QDateTime tomorrow = QDateTime::currentDateTime().addDays(1);  // the clock was ahead
    for (int i = 0; i < 101; ++i) {
        ids += *store->saveImage("p", QByteArray::number(i));
        QFile file(path("history/p/images/" + ids.last() + ".png"));
        QVERIFY(file.open(QIODevice::Append) &&
            file.setFileTime(tomorrow.addSecs(i), QFileDevice::FileModificationTime));
    }
    store->saveImage("p", "0");  // used again
    store->trimImages("p");
    QCOMPARE(store->image("p", ids[0]), "0");
    QCOMPARE(store->image("p", ids[1]), "");
    QCOMPARE(store->image("p", ids[2]), "2");
    store->trimImages("p", QSet{ids[2]});
    QCOMPARE(QDir(path("history/p/images")).count(), 3u);  // including . and ..
}

/// Otherwise those of lines would be deleted early. Another line may look like a piece.
void TestGameProfileStore::keepsNoPicturesOfPieces() {
    const std::shared_ptr<GameProfileStore> store = open();
    CaptureLog log(store);
    LatestOnly runs;
    resultOf(log.open(runs.start(), "p"));
    OcrObservation whole = line("待って、お願い。", 3);
    whole.replacesLast = true;
    QStringList kept;
    for (const auto &[read, picture] : {std::pair(line("待って", 1, "s"), "待って"),
             {line("待っ", 2), "待っ"}, {whole, "whole"}, {line("待って", 4), "待って"}}) {
        OcrObservation next = read;
        next.id = picture + read.regionId + QString::number(kept.size());
        kept += *resultOf(log.save(next, picture)).imageId;
    }
    QCOMPARE(store->image("p", kept[1]), "");
    whole.id = "again";
    whole.at = DateTime(Moment(std::chrono::seconds(5)));
    resultOf(log.save(whole, "again"));
    QCOMPARE(store->image("p", kept[0]), "待って");
    QCOMPARE(store->image("p", kept[2]), "whole");
}

void TestGameProfileStore::losesOnlyDamagedLines_data() {
    QTest::addColumn<QByteArray>("record");
    QTest::newRow("a disk that failed") << QByteArray(40, '\0') + '\n';
    QTest::newRow("a response without a request") << QByteArray(
        R"({"type":"ai","observationId":"x","provider":"openai","model":"m","status":"ok","automatic":true,"text":""})"
        "\n");
    QTest::newRow("a time that is none")
        << QByteArray(R"({"type":"runStarted","runId":"x","mode":"live","at":"soon"})"
                      "\n");
    QTest::newRow("a later kind") << QByteArray("{\"type\":\"smell\"}\n");
}

void TestGameProfileStore::losesOnlyDamagedLines() {
    QFETCH(QByteArray, record);
    const auto store = open();
    store->append("p", "run", recordOf(line("前", 1)));
    QVERIFY(store->history("p").isWhole);
    QFile run(path("history/p/runs/run.jsonl"));
    QVERIFY(run.open(QIODevice::Append) && run.write(record) == record.size());
    run.close();
    store->append("p", "run", recordOf(line("後", 5)));
    const CaptureHistory history = store->history("p");
    QVERIFY(!history.isWhole);
    QCOMPARE(textsOf(history.observations), (QStringList{"前", "後"}));
}

void TestGameProfileStore::mergesGrowingLine() {
    CaptureHistory history;
    int second = 0;
    for (const OcrObservation &read :
        {line("約束", ++second), line("待つ", ++second, "s"), line("約束の時", ++second),
            line("約束の時間だ。", ++second), line("さあ、行こう。", ++second)})
        history.apply(recordOf(read));
    QCOMPARE(
        textsOf(history.observations), (QStringList{"待つ", "約束の時間だ。", "さあ、行こう。"}));
    QCOMPARE(history.context(line("さあ、行こう。")), QStringList("約束の時間だ。"));
    QVERIFY(!history.isNew("r", "約束の 時間だ。") && history.isNew("s", "約束の時間だ。"));
}

void TestGameProfileStore::replacesPieceOfLine() {
    CaptureHistory history;
    OcrObservation whole = line("彼は鞄から手紙を出した。", 2),
                   next = line("彼は鞄から手紙を出した。でも", 3);
    whole.replacesLast = true;
    next.replacesLast = false;
    for (const auto &read : {line("彼は区か", 1), whole, next}) history.apply(recordOf(read));
    QCOMPARE(textsOf(history.observations), (QStringList{whole.text, next.text}));
    // somebody else begins with the same words
    for (const auto &read : {line("待ってくれ", 4), line("待ってくれ、先生", 8)})
        history.apply(recordOf(read));
    QCOMPARE(history.observations.size(), 4);
}

/// Both were seen at the same time.
void TestGameProfileStore::keepsNameAboveLine() {
    CaptureHistory history;
    OcrObservation name = line("美関", 1), again = line("美咲", 1);
    name.regionId = again.regionId = "name";
    again.replacesLast = true;
    for (const auto &read : {name, line("海へ行こう。", 1), again}) history.apply(recordOf(read));
    QCOMPARE(textsOf(history.observations), (QStringList{"美咲", "海へ行こう。"}));
}

/// The record of a menu that was no line has its ID, but no text.
void TestGameProfileStore::takesBackMenu() {
    CaptureHistory history;
    OcrObservation menu = line("タイトルに戻る", 2);
    menu.imageId = "picture";
    for (const auto &read : {line("待って", 1), menu}) history.apply(recordOf(read));
    menu.text.clear();
    QCOMPARE(history.apply(recordOf(menu)), "picture");
    OcrObservation whole = line("待って、先生。", 3);
    whole.replacesLast = true;
    history.apply(recordOf(whole));
    QCOMPARE(textsOf(history.observations), QStringList(whole.text));
}

/// The device has read the line meanwhile, and the next one.
void TestGameProfileStore::takesLateReplies() {
    CaptureHistory history;
    OcrObservation reply = line("待ってください、先生。", 1);
    reply.id = "by the model";
    for (const auto &read : {line("待ってくだきい、先生。", 1), line("待ってください", 4), reply})
        history.apply(recordOf(read));
    QCOMPARE(textsOf(history.observations), (QStringList{reply.text, "待ってください"}));
}

void TestGameProfileStore::retriesUntilReply() {
    CaptureHistory history;
    history.apply(recordOf(line("約束"), true));
    const auto attempt = [&](const char *status) {
        history.apply(recordOf(GameProfileAiAttempt{.observationId = "約束r",
            .provider = "openai",
            .model = "m",
            .status = status,
            .automatic = true,
            .text = "約束だ"}));
        return history.cachedAnswer("約束", "r", "m").has_value();
    };
    QVERIFY(!attempt("requested") && !attempt("timeout") && attempt("ok") && attempt("network"));
    QCOMPARE(history.cachedAnswer("約束", "r", "m")->status, "ok");
    QCOMPARE(history.requested, 1);
    QVERIFY(history.observations.isEmpty());
}

void TestGameProfileStore::pagesAfterLastLine() {
    CaptureHistory history;
    for (const char *text : {"一", "二", "三"})
        history.apply(recordOf(line(text, int(history.observations.size()))));
    const auto first = history.page(nullptr, 2);
    history.apply(recordOf(line("四", 4)));  // a new line is added before the page
    QCOMPARE(textsOf(first), (QStringList{"三", "二"}));
    QCOMPARE(textsOf(history.page(&first.last(), 2)), QStringList("一"));
    QVERIFY(history.page(nullptr, 2, "s").isEmpty());
}

void TestGameProfileStore::findsWindowAgain_data() {
    QTest::addColumn<QList<GameProfileTarget>>("there");
    QTest::addColumn<QString>("found");
    const GameProfileTarget again{
        .id = "window:7:8", .kind = "window", .appId = "game", .title = "雨の日"},
        settings{.id = "window:7:9", .kind = "window", .appId = "game", .title = "Settings"},
        other{.id = "window:1:2", .kind = "window", .appId = "browser", .title = "雨の日"};
    QTest::newRow("under another number") << QList{other, again} << "window:7:8";
    QTest::newRow("another window of its program") << QList{settings} << "targetMissing";
    QTest::newRow("beside others") << QList{settings, again} << "window:7:8";
    QTest::newRow("beside its twin") << QList{again, game} << "window:1:2";
    QTest::newRow("twice") << QList{again, again} << "targetAmbiguous";
    QTest::newRow("not there") << QList{other} << "targetMissing";
}

void TestGameProfileStore::findsWindowAgain() {
    QFETCH(QList<GameProfileTarget>, there);
    QString found;
    try {
        found = findTarget(game, there).id;
    } catch (const GameProfileFailure &failure) { found = failure.what(); }
    QTEST(found, "found");
}

/// While a profile is read, its window closes, and others of the same program open.
void TestGameProfileStore::waitsForSameGame_data() {
    QTest::addColumn<QStringList>("windows");  // one after another, as "number title/program"
    QTest::addColumn<QString>("found");        // the number each time, or "-"
    QTest::newRow("another game beside it")
        << QStringList{"1 雨の日,2 雪の日", "2 雪の日", "2 雪の日,3 雨の日"} << "1-3";
    QTest::newRow("another game that was opened later")
        << QStringList{"1 雨の日", "1 雨の日,2 雪の日", "2 雪の日", "3 晴れの日"} << "11--";
    QTest::newRow("it opens its window anew, as for the full screen")
        << QStringList{"1 雨の日", "1 雨の日,2 雨の日", "2 雨の日"} << "112";
    QTest::newRow("the other game, after a new start")
        << QStringList{"1 雨の日,2 雪の日", "2 雪の日", "start", "2 雪の日"} << "1--";
    QTest::newRow("minimized") << QStringList{"1 雨の日,2 雪の日", "2 雪の日", "1 第二章,2 雪の日"}
                               << "1-1";
    QTest::newRow("another program with its ID") << QStringList{"1 雨の日", "1 日記/chat"} << "1-";
    QTest::newRow("its settings") << QStringList{"1 雨の日,2 雨の日 設定", "2 雨の日 設定",
                                         "1 雨の日,2 雨の日 設定"}
                                  << "1-1";
    QTest::newRow("started again in another chapter")
        << QStringList{"1 雨の日 第一章", "", "2 雨の日 第二章", "2 嵐", "", "3 第三章"}
        << "1-22-3";
    QTest::newRow("started with another title")
        << QStringList{"1 雨の日", "", "start", "2 第二章"} << "1-2";
}

void TestGameProfileStore::waitsForSameGame() {
    QFETCH(QStringList, windows);
    const GameProfileTarget wanted{.kind = "window", .appId = "game", .title = "雨の日"};
    TargetFollower follower;
    QString found;
    for (const QString &open : windows) {
        if (open == "start") {
            follower = {};
            continue;
        }
        QList<GameProfileTarget> there;
        for (const QString &window : open.split(',', Qt::SkipEmptyParts))
            there += {.id = window.section(' ', 0, 0),
                .kind = "window",
                .appId = window.contains('/') ? window.section('/', 1) : "game",
                .title = window.section(' ', 1).section('/', 0, 0)};
        try {
            found += follower.find(wanted, there).id;
        } catch (const GameProfileFailure &) { found += '-'; }
    }
    QTEST(found, "found");
}

void TestGameProfileStore::tellsGamesApart_data() {
    QTest::addColumn<QString>("before");
    QTest::addColumn<QString>("title");
    QTest::addColumn<bool>("isSame");
    const auto row = [](const char *before, const char *title, bool isSame) {
        QTest::addRow("%s, %s", before, title) << before << title << isSame;
    };
    row("霧の館 第一章", "霧の館 第二章", true);
    row("霧の館", "霧の館～遠い昔の約束～", true);
    row("プロローグ - 霧の館", "第１章 - 霧の館", true);
    row("Misty Manor, Chapter 1", "Misty Manor, Chapter 2 (59.9 FPS)", true);
    row("霧の館", "霧の森", false);
    row("霧の館 第一章", "月の手紙 第一章", false);
    row("The Misty Manor, Chapter 1", "The Letter, Chapter 1", false);
    row("霧の館 | Player 1.2", "月の手紙 | Player 1.2", false);
    row("PPEmu v1.17 - ULJM05800 : 霧の館", "PPEmu v1.17 - ULJS00123 : 月の手紙", false);
    row("PPEmu v1.17 - ULJM05800 : 霧の館 朝", "PPEmu v1.17 - ULJM05800 : 霧の館 夜", true);
    row("Dino 5.0 | JIT64 | OpenGL | Manor", "Dino 5.0 | JIT64 | OpenGL | Letter", false);
    row("霧の館 体験版", "月の手紙 体験版", false);
}

/// Many games run in the same program.
void TestGameProfileStore::tellsGamesApart() {
    QFETCH(QString, before);
    QFETCH(QString, title);
    QTEST(mayBeSameGame(title, before, "Player"), "isSame");
}

void TestGameProfileStore::readsNoOtherPage_data() {
    QTest::addColumn<QString>("before");
    QTest::addColumn<QString>("title");
    QTest::addColumn<bool>("isRead");
    const QString page = "霧の館 — Mozilla Firefox";
    QTest::newRow("the same") << page << page << true;
    QTest::newRow("its next chapter") << page << "霧の館 第二章 — Mozilla Firefox" << true;
    QTest::newRow("its number of messages") << page << "(1) " + page << true;
    QTest::newRow("beside another tab")
        << "霧の館 - Personal - Mozilla Firefox"
        << "霧の館 and 1 more page - Personal - Mozilla Firefox" << true;
    QTest::newRow("another page of the site") << "遊びの広場 - 霧の館 — Mozilla Firefox"
                                              << "遊びの広場 - 購入履歴 — Mozilla Firefox" << false;
    QTest::newRow("another page") << page << "私の銀行口座 — Mozilla Firefox" << false;
    QTest::newRow("after a page that was still loading")
        << "Mozilla Firefox" << "私の銀行口座 — Mozilla Firefox" << false;
    QTest::newRow("a private window") << page << "Mozilla Firefox Private Browsing" << false;
    const QString film = "Natsu no Hi - 01.mkv - Firefox Player";
    QTest::newRow("the next episode") << film << "Natsu no Hi - 02.mkv - Firefox Player" << true;
    QTest::newRow("another film") << film << "Umi no Uta.mp4 - Firefox Player" << true;
    QTest::newRow("before the next film") << film << "Firefox Player" << true;
    QTest::newRow("a page after a film")
        << "Natsu no Hi.mp4 — Mozilla Firefox" << "私の銀行口座 — Mozilla Firefox" << false;
    QTest::newRow("a game that begins with its chapter")
        << "序章 - 月の手紙" << "第一章 - 月の手紙" << true;
}

/// The game is played in a browser, in whose window the learner opens another page.
void TestGameProfileStore::readsNoOtherPage() {
    QFETCH(QString, before);
    QFETCH(QString, title);
    const GameProfileTarget wanted{
        .id = "1", .kind = "window", .appId = "firefox", .title = before};
    GameProfileTarget now = wanted;
    now.title = title;
    for (const bool isReading : {false, true}) {
        TargetFollower follower;
        if (isReading) follower.find(wanted, {wanted});
        bool isRead = true;
        try {
            follower.find(wanted, {now});
        } catch (const GameProfileFailure &) { isRead = false; }
        QTEST(isRead, "isRead");
    }
}

void TestGameProfileStore::startsOverWhenRegionMoves_data() {
    QTest::addColumn<QString>("title");
    QTest::addColumn<bool>("isSameGame");
    QTest::newRow("while the game is in another chapter") << "雨の日 第二章" << true;
    QTest::newRow("with another game") << "雪の日" << false;
}

void TestGameProfileStore::startsOverWhenRegionMoves() {
    QFETCH(QString, title);
    CaptureProfile moved = profile;
    moved.target.id = "window:7:8";
    moved.target.title = title;
    moved.regions[1].width = 0.5;
    moved.regions[0].label = "Text";
    const CaptureProfile next = nextRevision(moved, profile);
    QCOMPARE(next.revision, 2);
    QVERIFY(next.isValid() && next.regions[1].id != "s");
    QTEST(next.regions[0].id == "r", "isSameGame");
}

QTEST_GUILESS_MAIN(TestGameProfileStore)
#include "test_game_profile_store.moc"
