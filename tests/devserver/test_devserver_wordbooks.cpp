#include "devserver/server_user.h"
#include "studied_words.h"
#include <QtTest>
#include <ctime>

class TestDevserverWordbooks : public QObject {
    Q_OBJECT
private slots:
    void translatesBuiltInWordbooks();
    void subscribedWordbookAddsWords();
    void wordbookShowsWordsOfItsOwner();
    void spellingsAreOneWord_data();
    void spellingsAreOneWord();
    void teachersWordComesBeforeBuiltInOne();
    void filedWordsStay_data();
    void filedWordsStay();
    void learnersSeeOnlyTheirOwnData();
    void textsOfOthersAreReadable_data();
    void textsOfOthersAreReadable();
    void correctionKeepsWhatOthersLearnt();
    void unchangedCopiesAreCorrected_data();
    void unchangedCopiesAreCorrected();
    void copiesGetMeaningsInAnyLanguage();
    void copyWithOtherReadingKeepsShownMeaning();
    void hiddenCorrectionKeepsWhatOthersLearnt_data();
    void hiddenCorrectionKeepsWhatOthersLearnt();
    void ratingOfHiddenWordCounts();
    void historyShowsDeletedWords();
    void correctedWordGetsOnlyItsOwnHistory();
    void wordsSeenSideBySideStayApart();
    void correctionLeavesTodaysQuiz();
    void returnedWordIsRatedByItself();
    void hiddenCorrectionReachesCopies_data() { hiddenCorrectionKeepsWhatOthersLearnt_data(); }
    void hiddenCorrectionReachesCopies();
    void correctionReachesEveryLearner_data();
    void correctionReachesEveryLearner();
    void correctionKeepsBetterLearntWord();
    void correctionToKnownWordKeepsBothApart_data();
    void correctionToKnownWordKeepsBothApart();
    void ownCorrectionKeepsWhatWasLearnt_data();
    void ownCorrectionKeepsWhatWasLearnt();
    void correctionCanBeTakenBack_data();
    void correctionCanBeTakenBack();
    void otherWordbookKeepsWhatWasLearnt();
    void deletedCopyKeepsWhatWasLearnt_data();
    void deletedCopyKeepsWhatWasLearnt();
    void badgesCountListedMasteredWords();
    void hiddenWordCanBeMastered_data();
    void hiddenWordCanBeMastered();
    void correctionFindsWhatWasLearntElsewhere_data();
    void correctionFindsWhatWasLearntElsewhere();
    void correctionsOfWholeClassAreQuick();
    void copiesBelongToLearner();
};

void TestDevserverWordbooks::translatesBuiltInWordbooks() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const auto travel = [&] { return mina.read("/v1/wordbooks/shared")["wordbooks"][5]; };
    QCOMPARE(travel()["name"], "여행 일본어");
    mina.read("/v1/words?limit=1&sort=newest&locale=en");
    QCOMPARE(travel()["name"], "Japanese for travelling");
    QCOMPARE(travel()["tags"], Json::array({"travel"}));
}

void TestDevserverWordbooks::subscribedWordbookAddsWords() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    QCOMPARE(mina.read("/v1/words?limit=1&sort=newest")["totalCount"], 0);
    Json starter;
    const Json shared = mina.read("/v1/wordbooks/shared")["wordbooks"];
    for (const auto &wordbook : shared)
        if (wordbook["name"] == "JLPT N5") starter = wordbook;
    QVERIFY(starter["system"] == true && starter["wordCount"] > 20);
    const auto path = "/v1/wordbooks/" + starter["id"].get<std::string>();
    QCOMPARE(mina.post(path + "/subscribe").status, 200);
    QCOMPARE(mina.read("/v1/words?limit=1&sort=newest")["totalCount"], starter["wordCount"]);
    QCOMPARE(mina.read("/v1/study/new-pool?count=1000")["words"].size(),
        starter["wordCount"].get<size_t>());

    const auto word = "/v1/words/" + mina.anyWord()["id"].get<std::string>();
    QCOMPARE(mina.send("PATCH", word + "/mastered", {{"mastered", true}}).json()["mastered"], true);
    QCOMPARE(mina.send("PATCH", word, {{"meaning", "mine"}}).status, 404);
    QCOMPARE(mina.send("DELETE", word).status, 404);
    QCOMPARE(mina.post(path + "/unsubscribe").status, 204);
    QCOMPARE(mina.read("/v1/words?limit=1&sort=newest")["totalCount"], 0);

    QCOMPARE(mina.post(path + "/copy", {{"name", "Mine"}}).status, 200);
    const auto own = mina.read(path + "/words")["words"][0]["id"].get<std::string>();
    QCOMPARE(mina.send("GET", "/v1/words/" + own).status, 200);
    // the progress is kept
    QCOMPARE(mina.read("/v1/words?limit=1&sort=newest&scope=mastered")["totalCount"], 1);
}

void TestDevserverWordbooks::wordbookShowsWordsOfItsOwner() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    mina.post(jun.share(jun.add("魚", "さかな", "fish")) + "/subscribe");
    const auto word = sora.add("魚", "さかな", "fish (menu of page 3)");
    const auto book = sora.share(word), path = "/v1/words/" + std::string(word["id"]);
    mina.post(book + "/subscribe");
    const auto meaning = [&] { return mina.read(book + "/words")["words"][0]["meaning"]; };
    QCOMPARE(meaning(), word["meaning"]);
    QCOMPARE(mina.read(path)["meaning"], word["meaning"]);

    const std::string own = mina.post("/v1/wordbooks", {{"name", "Mine"}}).json()["id"],
                      words = "/v1/wordbooks/" + own + "/words";
    mina.post(words + "/batch", {{"wordIds", {word["id"]}}});
    QCOMPARE(mina.ownWord()["meaning"], word["meaning"]);
    mina.send("DELETE", "/v1/words/" + std::string(mina.ownWord()["id"]));
    mina.post(words, {{"wordId", word["id"]}});
    QCOMPARE(mina.ownWord()["meaning"], word["meaning"]);
    mina.send("PATCH", "/v1/words/" + std::string(mina.ownWord()["id"]), {{"meaning", "mine"}});
    QCOMPARE(meaning(), word["meaning"]);
    QCOMPARE(mina.read(path)["meaning"], "mine");
}

void TestDevserverWordbooks::spellingsAreOneWord_data() {
    QTest::addColumn<bool>("copied");
    QTest::newRow("subscribed") << false;
    QTest::newRow("copied") << true;
}

void TestDevserverWordbooks::spellingsAreOneWord() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json own = mina.add("ブドウ", "ブドウ", "grapes");
    std::string book = jun.share(jun.add("葡萄", "ぶどう", "grape"));
    QFETCH(const bool, copied);
    if (copied) {
        const std::string id = mina.post(book + "/copy", {{"name", "Mine"}}).json()["id"];
        book = "/v1/wordbooks/" + id;
        QCOMPARE(mina.read(book + "/words")["words"][0]["id"], own["id"]);
    } else mina.post(book + "/subscribe");
    QCOMPARE(mina.words().size(), 1u);
    mina.send("PATCH", "/v1/study/settings", {{"wordbookIds", {book.substr(book.rfind('/') + 1)}}});
    const Json asked = mina.read("/v1/study/new-pool")["words"];
    QVERIFY(asked.size() == 1 && asked[0]["id"] == own["id"]);
}

void TestDevserverWordbooks::teachersWordComesBeforeBuiltInOne() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const std::string starter =
        server.rows("select id from wordbooks where name = 'JLPT N5'")[0]["id"];
    mina.post("/v1/wordbooks/" + starter + "/subscribe");
    const Json known = mina.read("/v1/wordbooks/" + starter + "/words")["words"][0];
    const Json taught = jun.add(known["term"], known["reading"], "as on page 3");
    mina.post(jun.share(taught) + "/subscribe");
    const auto shown = [&](const Json &words) {
        return std::ranges::any_of(
            words, [&](const Json &word) { return word["id"] == taught["id"]; });
    };
    QVERIFY(shown(mina.words()));
    QVERIFY(shown(mina.read("/v1/study/new-pool")["words"]));
}

void TestDevserverWordbooks::filedWordsStay_data() {
    QTest::addColumn<bool>("byOwner");
    QTest::addColumn<QString>("request");
    const auto row = [](bool byOwner, const char *request) {
        QTest::newRow(request) << byOwner << QString(request);
    };
    row(false, "POST /v1/wordbooks/BOOK/unsubscribe");
    row(false, "POST /v1/users/OWNER/block");
    row(true, "PATCH /v1/wordbooks/BOOK");  // no longer shared
    row(true, "DELETE /v1/wordbooks/BOOK");
    row(true, "DELETE /v1/wordbooks/BOOK/words/WORD");
    row(true, "DELETE /v1/words/WORD");
    row(true, "DELETE /v1/account");
}

/// A word of another learner in one's own wordbook.
void TestDevserverWordbooks::filedWordsStay() {
    QFETCH(bool, byOwner);
    QFETCH(QString, request);
    DevServer server;
    ServerUser mina(server, "mina@example.com", false), jun(server, "jun@example.com");
    const auto word = jun.ownWord();
    const std::string book = jun.read("/v1/wordbooks")["wordbooks"][0]["id"], id = word["id"];
    jun.send("PATCH", "/v1/wordbooks/" + book, {{"shared", true}});
    mina.post("/v1/wordbooks/" + book + "/subscribe");
    const std::string own = mina.post("/v1/wordbooks", {{"name", "Mine"}}).json()["id"];
    mina.post("/v1/wordbooks/" + own + "/words", {{"wordId", id}});
    mina.send("PATCH", "/v1/words/" + id + "/mastered", {{"mastered", true}});

    request.replace("BOOK", QString::fromStdString(book))
        .replace("WORD", QString::fromStdString(id))
        .replace("OWNER", QString::fromStdString(word["userId"]));
    const auto [method, path] =
        std::pair(request.section(' ', 0, 0), request.section(' ', 1).toStdString());
    QVERIFY(
        (byOwner ? jun : mina).send(method.toStdString(), path, {{"shared", false}}).status < 300);

    const auto kept = mina.read("/v1/wordbooks/" + own + "/words")["words"];
    QCOMPARE(kept.size(), 1u);
    QCOMPARE(kept[0]["term"], word["term"]);
    QCOMPARE(kept[0]["mastered"], true);
    QCOMPARE(mina.get("/v1/words/" + kept[0]["id"].get<std::string>()).status, 200);
}

void TestDevserverWordbooks::learnersSeeOnlyTheirOwnData() {
    DevServer server;
    ServerUser mina(server), jun(server, "jun@example.com");
    const auto word = mina.ownWord()["id"].get<std::string>();
    mina.send("PATCH", "/v1/words/" + word, {{"term", "秘密の基地"}});  // jun has no such word
    const auto book = mina.read("/v1/wordbooks")["wordbooks"][0]["id"].get<std::string>();
    for (const auto &path :
        {"/v1/words/" + word, "/v1/wordbooks/" + book, "/v1/wordbooks/" + book + "/words"})
        QCOMPARE(jun.get(path).status, 404);
    QCOMPARE(jun.send("DELETE", "/v1/wordbooks/" + book).status, 404);
    QCOMPARE(jun.post("/v1/study/review", rating({{"id", word}}, "r1", 3)).status, 404);
    const auto own = jun.read("/v1/wordbooks")["wordbooks"][0]["id"].get<std::string>();
    QCOMPARE(
        jun.post("/v1/wordbooks/" + own + "/words/batch", {{"wordIds", {word}}}).json()["added"],
        0);

    const auto first = mina.read("/v1/wordbooks/" + book + "/words")["words"][0]["id"];
    mina.send("PATCH", "/v1/words/" + first.get<std::string>(),
        {{"notes", "a secret"}, {"tags", {"a secret"}}});
    mina.send("PATCH", "/v1/wordbooks/" + book, {{"shared", true}});
    QCOMPARE(jun.get("/v1/wordbooks/" + book).status, 200);
    QVERIFY(
        jun.read("/v1/wordbooks/" + book + "/words").dump().find("a secret") == std::string::npos);
    const auto seen = jun.read("/v1/wordbooks/shared").dump();
    QVERIFY(seen.find(book) != std::string::npos);
    QCOMPARE(jun.post("/v1/users/" + mina.read("/v1/auth/me")["id"].get<std::string>() + "/block")
                 .status,
        204);
    QVERIFY(jun.read("/v1/wordbooks/shared").dump().find(book) == std::string::npos);
}

void TestDevserverWordbooks::textsOfOthersAreReadable_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<QString>("written");
    QTest::addColumn<QString>("english");
    QTest::addColumn<QString>("korean");
    QTest::newRow("Korean") << "病院" << "큰 병원" << "hospital, 큰 병원" << "큰 병원";
    QTest::newRow("English") << "病院" << "big hospital" << "big hospital" << "병원, big hospital";
    QTest::newRow("as in the dictionary") << "病院" << "hospital" << "hospital" << "병원";
    QTest::newRow("Japanese") << "病院" << "大きい医院" << "大きい医院" << "大きい医院";
    QTest::newRow("not in the dictionary") << "病院町" << "병원 마을" << "병원 마을" << "병원 마을";
}

/// A teacher has refined the meaning of a shared word.
void TestDevserverWordbooks::textsOfOthersAreReadable() {
    QFETCH(const QString, term);
    QFETCH(const QString, written);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto entry = server.rows(
        "select id from dictionary.entries where term = :term", {{"term", term.toStdString()}});
    const auto word = jun.post("/v1/words",
                             {{"dictionaryEntryId", entry.empty() ? Json("none") : entry[0]["id"]},
                                 {"term", term.toStdString()}, {"reading", "びょういん"},
                                 {"meaning", written.toStdString()}})
                          .json();
    const auto book = jun.share(word);
    mina.subscribeAndCopy(book);
    for (const auto &[locale, expected] : {std::pair("en", "english"), {"ko", "korean"}}) {
        const std::string language = std::string("?locale=") + locale;
        const auto meaningIn = [](const Json &list) {
            return QString::fromStdString(list["words"][0]["meaning"]);
        };
        QTEST(meaningIn(mina.read(book + "/words" + language)), expected);
        QTEST(meaningIn(mina.read("/v1/words" + language)), expected);  // the copy
        QCOMPARE(meaningIn(jun.read(book + "/words" + language)), written);
    }
}

/// The owner of a shared word corrects it to one that a subscriber knows well.
void TestDevserverWordbooks::correctionKeepsWhatOthersLearnt() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false), jun(server, "jun@example.com");
    const auto shared = jun.ownWord();
    const std::string book = jun.read("/v1/wordbooks")["wordbooks"][0]["id"];
    jun.send("PATCH", "/v1/wordbooks/" + book, {{"shared", true}});
    mina.post("/v1/wordbooks/" + book + "/subscribe");
    Json known = shared;
    known["term"] = "新語", known["reading"] = "しんご";
    known = mina.post("/v1/words", known).json();
    mina.post("/v1/study/review", rating(known, "r1", 4));
    mina.post("/v1/study/review", rating(shared, "r2", 1));
    jun.send("PATCH", "/v1/words/" + shared["id"].get<std::string>(),
        {{"term", "新語"}, {"reading", "しんご"}});
    const std::string id = known["id"];
    QCOMPARE(mina.read("/v1/study/progress/" + id)["stability"], 6.0);
    QCOMPARE(server.rows("select word ->> 'term' as term from reviews where reviewId = 'r2'")[0],
        (Json{{"term", "新語"}}));
}

void TestDevserverWordbooks::unchangedCopiesAreCorrected_data() {
    QTest::addColumn<QString>("change");
    QTest::addColumn<QString>("words");
    QTest::newRow("unchanged") << "notes" << "せい life";
    QTest::newRow("changed") << "meaning" << "せい life, なま mine";
}

void TestDevserverWordbooks::unchangedCopiesAreCorrected() {
    QFETCH(const QString, change);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json shared = jun.add("生", "なま", "raw");
    const std::string copy = mina.subscribeAndCopy(jun.share(shared));
    mina.send("PATCH", "/v1/words/" + copy, {{change.toStdString(), "mine"}});
    mina.post("/v1/study/review", rating({{"id", copy}}, "r1", 3));
    jun.send("PATCH", "/v1/words/" + std::string(shared["id"]),
        {{"reading", "せい"}, {"meaning", "life"}});
    QStringList words;
    for (const Json &word : mina.words())
        words += QString::fromStdString(
            std::string(word["reading"]) + " " + std::string(word["meaning"]));
    words.sort();
    QTEST(words.join(", "), "words");
    QCOMPARE(mina.read("/v1/study/progress/" + copy)["stability"], 4.5);
}

void TestDevserverWordbooks::copiesGetMeaningsInAnyLanguage() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json shared = jun.add("生", "なま", "raw");
    mina.subscribeAndCopy(jun.share(shared));
    const auto meaningAfter = [&](const char *correction) {
        jun.send("PATCH", "/v1/words/" + std::string(shared["id"]), {{"meaning", correction}});
        return mina.words()[0]["meaning"];
    };
    QCOMPARE(meaningAfter("fresh"), "fresh");
    jun.read("/v1/words?limit=1&sort=newest&locale=en");  // mina reads Korean
    QCOMPARE(meaningAfter("uncooked"), "uncooked");
}

/// The owner wrote the meaning in another language, so the learner sees that of the dictionary.
void TestDevserverWordbooks::copyWithOtherReadingKeepsShownMeaning() {
    DevServer server;
    ServerUser first(server);  // the dictionary has the meanings of the first account
    ServerUser jun(server, "jun@example.com"), mina(server, "eve@example.com", false);
    Json word = jun.ownWord();
    word["meaning"] = "내 말";
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"meaning", word["meaning"]}});
    mina.subscribeAndCopy(jun.share(word));
    const auto copy = [&] {
        return mina.read("/v1/words?limit=1&sort=newest&locale=en")["words"][0];
    };
    const Json shown = copy();
    QVERIFY(shown["meaning"] != word["meaning"]);
    mina.send(
        "PATCH", "/v1/words/" + std::string(shown["id"]) + "?locale=en", {{"reading", "よみ"}});
    QCOMPARE(copy()["reading"], "よみ");
    QCOMPARE(copy()["meaning"], shown["meaning"]);
}

void TestDevserverWordbooks::hiddenCorrectionKeepsWhatOthersLearnt_data() {
    QTest::addColumn<bool>("isShared");
    QTest::addColumn<bool>("isFiled");
    QTest::newRow("no longer shared") << false << true;
    QTest::newRow("taken out") << true << false;
    QTest::newRow("unsubscribed") << true << true;
}

/// The owner of words corrects them while a learner can't see them.
void TestDevserverWordbooks::hiddenCorrectionKeepsWhatOthersLearnt() {
    QFETCH(const bool, isShared);
    QFETCH(const bool, isFiled);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json rated = jun.add("工場", "こうじょう", "factory"),
               mastered = jun.add("生物", "せいぶつ", "organism"),
               chosen = jun.add("人気", "にんき", "popularity");
    const auto pathOf = [](const Json &word) { return "/v1/words/" + std::string(word["id"]); };
    const auto book = jun.share(rated);
    for (const Json &word : {mastered, chosen}) jun.post(book + "/words", {{"wordId", word["id"]}});
    mina.post(book + "/subscribe");
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    const auto choose = [&](const Json &ids) {
        return mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", ids}}).json();
    };
    choose({rated["id"], chosen["id"]});
    mina.post("/v1/study/review", rating(rated, "r1", 3, day));
    mina.send("PATCH", pathOf(mastered) + "/mastered", {{"mastered", true}});

    if (!isShared) jun.send("PATCH", book, {{"shared", false}});
    else if (isFiled) mina.post(book + "/unsubscribe");
    for (const auto &[word, reading] :
        {std::pair(rated, "こうば"), {mastered, "なまもの"}, {chosen, "ひとけ"}}) {
        if (!isFiled) jun.send("DELETE", book + "/words/" + std::string(word["id"]));
        jun.send("PATCH", pathOf(word), {{"reading", reading}});
        jun.post(book + "/words", {{"wordId", word["id"]}});
    }
    jun.send("PATCH", book, {{"shared", true}});
    mina.post(book + "/subscribe");

    QCOMPARE(mina.read("/v1/study/progress/" + std::string(rated["id"]))["reviewCount"], 1);
    QCOMPARE(mina.read(pathOf(mastered))["mastered"], true);
    QCOMPARE(choose(Json::array({chosen["id"]}))["cards"].size(), 2u);
}

/// Mina has studied the word before its correction, Eve only another one that she has left.
void TestDevserverWordbooks::correctedWordGetsOnlyItsOwnHistory() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false), eve(server, "eve@example.com", false);
    const Json slip = jun.add("橋", "はし", "chopsticks");
    const std::string book = jun.share(slip), other = sora.share(sora.add("橋", "はし", "bridge"));
    mina.post(book + "/subscribe");
    eve.post(other + "/subscribe");
    for (ServerUser *learner : {&mina, &eve})
        learner->send("PATCH", "/v1/words/" + std::string(learner->words()[0]["id"]) + "/mastered",
            {{"mastered", true}});
    jun.send("PATCH", "/v1/words/" + std::string(slip["id"]), {{"term", "箸"}});
    eve.post(book + "/subscribe");
    eve.post(other + "/unsubscribe");
    const Json bridge = jun.add("橋", "はし", "bridge");
    jun.post(book + "/words", {{"wordId", bridge["id"]}});
    for (const Json &word : mina.words()) QCOMPARE(word["mastered"], word["term"] == "箸");
    for (const Json &word : eve.words()) QCOMPARE(word["mastered"], word["term"] == "橋");
}

/// The learner has the former word from another wordbook, and leaves that later.
void TestDevserverWordbooks::wordsSeenSideBySideStayApart() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    const Json word = jun.add("市場", "いちば", "market");
    const std::string other = sora.share(sora.add("市場", "いちば", "market"));
    for (const std::string &book : {jun.share(word), other}) mina.post(book + "/subscribe");
    for (const char *day : {"2026-07-01", "2026-07-02"})
        mina.post("/v1/study/review", rating(word, day, 3, day));
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"reading", "しじょう"}});
    mina.post(other + "/unsubscribe");
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"meaning", "economy"}});
    QCOMPARE(mina.get("/v1/study/progress/" + std::string(word["id"])).status, 404);
    mina.post("/v1/study/review", rating(word, "r3", 1, "2026-07-03"));
    mina.post(other + "/subscribe");
    for (const Json &shown : mina.words())
        QCOMPARE(mina.read("/v1/study/progress/" + std::string(shown["id"]))["reviewCount"],
            shown["reading"] == "いちば" ? 2 : 1);
}

/// It becomes a word that the learner knows from elsewhere.
void TestDevserverWordbooks::correctionLeavesTodaysQuiz() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    const Json word = jun.add("市場", "いちば", "market"),
               known = sora.add("市場", "しじょう", "economy");
    for (const std::string &book : {jun.share(word), sora.share(known)})
        mina.post(book + "/subscribe");
    const Json flower = mina.add("花", "はな", "flower");
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    for (const Json &earlier : {known, flower})
        mina.post("/v1/study/review", rating(earlier, earlier["id"], 3, "2026-07-01"));
    mina.post("/v1/study/review", rating(word, "today", 3, day));
    server.rows("update progress set nextReview = '2020-01-01T00:00:00.000Z'");
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"reading", "しじょう"}});
    QCOMPARE(mina.read("/v1/study/due-count")["count"], 2);
}

/// One of two equal words is corrected while the other one is hidden.
void TestDevserverWordbooks::returnedWordIsRatedByItself() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    const Json word = jun.add("市場", "いちば", "market");
    const std::string other = sora.share(sora.add("市場", "いちば", "market"));
    for (const std::string &book : {jun.share(word), other}) mina.post(book + "/subscribe");
    mina.post("/v1/study/review", rating(word, "r1", 3, "2026-07-01"));
    sora.send("PATCH", other, {{"shared", false}});
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), {{"reading", "しじょう"}});
    sora.send("PATCH", other, {{"shared", true}});
    QCOMPARE(mina.words().size(), 2u);
    for (const Json &shown : mina.words())
        mina.post("/v1/study/review", rating(shown, shown["id"], 3, "2026-07-02"));
    for (const Json &shown : mina.words())
        QCOMPARE(mina.read("/v1/study/progress/" + std::string(shown["id"]))["reviewCount"], 2);
    QCOMPARE(mina.read("/v1/study/total-reviewed")["total"], 3);
}

/// The owner stops sharing for a moment while the quiz is open.
void TestDevserverWordbooks::ratingOfHiddenWordCounts() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json word = jun.add("工場", "こうじょう", "factory");
    const std::string book = jun.share(word), path = "/v1/words/" + std::string(word["id"]);
    mina.post(book + "/subscribe");
    const std::string day = mina.read("/v1/study/quiz-deck")["studyDate"];
    const Json given = rating(word, "r1", 3, day);
    jun.send("PATCH", book, {{"shared", false}});
    QCOMPARE(mina.post("/v1/study/review", given).status, 404);  // it was never asked
    jun.send("PATCH", book, {{"shared", true}});
    mina.post("/v1/study/quiz-deck", {{"studyDate", day}, {"wordIds", {word["id"]}}});
    jun.send("PATCH", book, {{"shared", false}});
    jun.send("PATCH", path, {{"meaning", "private"}});
    QCOMPARE(mina.post("/v1/study/review", given).status, 200);
    QCOMPARE(mina.read("/v1/study/history/" + day)["cards"][0]["word"]["meaning"], "factory");
    QCOMPARE(mina.get(path).status, 404);
    jun.send("PATCH", book, {{"shared", true}});
    QCOMPARE(mina.read("/v1/study/history/" + day)["cards"].size(), 1u);
    QCOMPARE(mina.read("/v1/study/progress/" + std::string(word["id"]))["reviewCount"], 1);
}

/// The rating of an own word stays with the teacher's when the own one is deleted.
void TestDevserverWordbooks::historyShowsDeletedWords() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const std::string book = jun.share(jun.add("工場", "こうじょう", "factory"));
    const Json own = mina.add("工場", "こうじょう", "factory");
    mina.post("/v1/study/review", rating(own, "r1", 3, "2026-07-01"));
    mina.post(book + "/subscribe");
    mina.send("DELETE", "/v1/words/" + std::string(own["id"]));
    jun.send("PATCH", book, {{"shared", false}});
    QCOMPARE(mina.read("/v1/study/history/2026-07-01")["cards"].size(), 1u);
}

/// The learner has a copy, which follows as soon as the corrected word can be seen.
void TestDevserverWordbooks::hiddenCorrectionReachesCopies() {
    QFETCH(const bool, isShared);
    QFETCH(const bool, isFiled);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json word = jun.add("生", "なま", "raw");
    const std::string id = word["id"], book = jun.share(word), copy = mina.subscribeAndCopy(book);
    mina.post("/v1/study/review", rating({{"id", copy}}, "r1", 3));

    if (!isShared) jun.send("PATCH", book, {{"shared", false}});
    else if (isFiled) mina.post(book + "/unsubscribe");
    else jun.send("DELETE", book + "/words/" + id);
    jun.send("PATCH", "/v1/words/" + id, {{"reading", "せい"}, {"meaning", "life"}});
    QCOMPARE(mina.words()[0]["reading"], "なま");
    if (!isShared) jun.send("PATCH", book, {{"shared", true}});
    else if (isFiled) mina.post(book + "/subscribe");
    else jun.post(book + "/words", {{"wordId", id}});

    QCOMPARE(mina.words().size(), 1u);
    QCOMPARE(mina.words()[0]["reading"], "せい");
    QCOMPARE(mina.words()[0]["meaning"], "life");
    QCOMPARE(mina.read("/v1/study/progress/" + copy)["stability"], 4.5);
}

void TestDevserverWordbooks::correctionReachesEveryLearner_data() {
    QTest::addColumn<QStringList>("events");
    for (const char *events : {"correct", "hide original, correct, show original",
             "hide copy, correct, show copy", "hide copy, correct, correct, show copy",
             "hide original, hide copy, correct, show original, show copy",
             "hide original, hide copy, correct, show copy, correct, show original",
             "hide copy, correct, show copy, hide original, correct, correct, show original"})
        QTest::newRow(events) << QString(events).split(", ");
}

/// Jun shares a copy of Sora's word. Eve copies that one, Mina only subscribes.
void TestDevserverWordbooks::correctionReachesEveryLearner() {
    QFETCH(const QStringList, events);
    DevServer server;
    ServerUser sora(server, "sora@example.com", false), jun(server, "jun@example.com", false),
        eve(server, "eve@example.com", false), mina(server, "mina@example.com", false);
    const Json word = sora.add("生", "よみ", "raw");
    const auto original = sora.share(word);
    jun.subscribeAndCopy(original);
    const auto copy = jun.share(jun.words()[0]);
    eve.subscribeAndCopy(copy);
    mina.post(copy + "/subscribe");
    for (auto *learner : {&eve, &mina})
        learner->post("/v1/study/review", rating(learner->words()[0], "r1", 3));

    std::string reading = "よみ";
    for (const QString &event : events) {
        const Json shared = {{"shared", event.startsWith("show")}};
        if (event == "correct")
            sora.send(
                "PATCH", "/v1/words/" + std::string(word["id"]), {{"reading", reading += "い"}});
        else if (event.endsWith("copy")) jun.send("PATCH", copy, shared);
        else sora.send("PATCH", original, shared);
    }
    for (auto *learner : {&eve, &mina}) {
        const Json words = learner->words();
        QCOMPARE(words.size(), 1u);
        QCOMPARE(words[0]["reading"], reading);
        QCOMPARE(
            learner->read("/v1/study/progress/" + std::string(words[0]["id"]))["reviewCount"], 1);
    }
}

/// A learner corrects the own copy after having rated the owner's corrected word.
void TestDevserverWordbooks::correctionKeepsBetterLearntWord() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto word = jun.add("降る", "おりる", "to fall");
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    const std::string copy = mina.copyAndChange(book);
    for (const char *day : {"2026-07-01", "2026-07-02"})
        mina.post("/v1/study/review", rating({{"id", copy}}, day, 3, day));
    const Json correction = {{"reading", "ふる"}};
    jun.send("PATCH", "/v1/words/" + std::string(word["id"]), correction);
    mina.post("/v1/study/review", rating(word, "r3", 1));
    QCOMPARE(mina.words().size(), 2u);
    mina.send("PATCH", "/v1/words/" + copy, correction);
    QCOMPARE(mina.words().size(), 1u);
    QCOMPARE(mina.read("/v1/study/progress/" + copy)["stability"], 4.5);
}

void TestDevserverWordbooks::correctionToKnownWordKeepsBothApart_data() {
    QTest::addColumn<bool>("isThere");
    QTest::newRow("the learner still has that one") << true;
    QTest::newRow("its owner has deleted it") << false;
}

/// The learner has mastered one word, and has forgotten the one that it is corrected to.
void TestDevserverWordbooks::correctionToKnownWordKeepsBothApart() {
    QFETCH(const bool, isThere);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    const Json word = jun.add("市場", "いちば", "market"),
               other = sora.add("市場", "しじょう", "economy");
    for (const std::string &book : {jun.share(word), sora.share(other)})
        mina.post(book + "/subscribe");
    const std::string path = "/v1/words/" + std::string(word["id"]);
    mina.send("PATCH", path + "/mastered", {{"mastered", true}});
    mina.post("/v1/study/review", rating(other, "r1", 1));
    if (!isThere) sora.send("DELETE", "/v1/words/" + std::string(other["id"]));
    for (const char *reading : {"しじょう", "いちば"}) {
        jun.send("PATCH", path, {{"reading", reading}});
        for (const Json &shown : mina.words())
            QCOMPARE(shown["mastered"], shown["reading"] == "いちば");
    }
}

void TestDevserverWordbooks::ownCorrectionKeepsWhatWasLearnt_data() {
    QTest::addColumn<bool>("isLater");
    QTest::newRow("slip before the word was learnt") << false;
    QTest::newRow("slip later") << true;
}

/// A learner mends the slip of a teacher in the own copy, the teacher does so later.
void TestDevserverWordbooks::ownCorrectionKeepsWhatWasLearnt() {
    QFETCH(const bool, isLater);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const Json word = jun.add("人気", isLater ? "にんき" : "ひとけ", "popular");
    const std::string copy = mina.subscribeAndCopy(jun.share(word));
    const auto correct = [](ServerUser &learner, const std::string &id, const char *reading) {
        learner.send("PATCH", "/v1/words/" + id, {{"reading", reading}});
    };
    mina.post("/v1/study/review", rating({{"id", copy}}, "r1", 3));
    if (isLater) correct(jun, word["id"], "ひとけ");
    Json day = {{"studyDate", "2026-07-01"}, {"wordIds", {copy}}};
    mina.post("/v1/study/quiz-deck", day);
    correct(mina, copy, "にんき");
    QCOMPARE(mina.words().size(), 2u);
    QCOMPARE(mina.read("/v1/study/progress/" + copy)["stability"], 4.5);
    QCOMPARE(mina.get("/v1/study/progress/" + std::string(word["id"])).status, 404);
    const Json deck = mina.post("/v1/study/quiz-deck", day).json();
    QCOMPARE(deck["cards"].size(), 1u);
    QCOMPARE(deck["completedWordIds"], Json{copy});
    correct(jun, word["id"], "にんき");
    QCOMPARE(mina.words().size(), 1u);
    QCOMPARE(mina.read("/v1/study/progress/" + copy)["stability"], 4.5);
}

void TestDevserverWordbooks::correctionCanBeTakenBack_data() {
    QTest::addColumn<bool>("isOwn");
    QTest::addColumn<int>("ratings");
    QTest::newRow("own word, more learnt") << true << 3;
    QTest::newRow("own word, less learnt") << true << 1;
    QTest::newRow("own word, new") << true << 0;
    QTest::newRow("word of others, more learnt") << false << 3;
    QTest::newRow("word of others, less learnt") << false << 1;
    QTest::newRow("word of others, new") << false << 0;
}

/// The owner changes a word to another one that the learners know, sees the slip, and takes it
/// back.
void TestDevserverWordbooks::correctionCanBeTakenBack() {
    QFETCH(const bool, isOwn);
    QFETCH(const int, ratings);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false), eve(server, "eve@example.com", false);
    const Json word = jun.add("辛い", "からい", "spicy");
    const std::string book = jun.share(word), path = "/v1/words/" + std::string(word["id"]),
                      others = sora.share(sora.add("辛い", "つらい", "painful"));
    const auto learnt = [](ServerUser &learner) {
        std::map<std::string, std::string> found;
        for (const Json &shown : learner.words())
            found[shown["reading"]] = shown["mastered"].dump() +
                learner.get("/v1/study/progress/" + std::string(shown["id"])).body;
        return found;
    };
    const auto rate = [](ServerUser &learner, const std::string &reading, int times) {
        for (const Json &shown : learner.words())
            for (int i = 0; i < times && shown["reading"] == reading; ++i) {
                const std::string day = "2026-07-0" + std::to_string(i + 1);
                learner.post("/v1/study/review", rating(shown, reading + day, 3, day));
            }
    };
    for (ServerUser *learner : {&mina, &eve}) {
        if (isOwn) learner->add("辛い", "つらい", "painful");
        else learner->post(others + "/subscribe");
        learner->post(book + "/subscribe");
    }
    eve.post(book + "/copy", {{"name", "copy"}});
    std::map<std::string, std::string> before[2];
    for (ServerUser *learner : {&mina, &eve}) {
        rate(*learner, "からい", 2);
        rate(*learner, "つらい", ratings);
        learner->send("PATCH", path + "/mastered", {{"mastered", true}});
        before[learner == &eve] = learnt(*learner);
        QCOMPARE(before[learner == &eve].size(), 2u);
    }
    jun.send("PATCH", path, {{"reading", "つらい"}});
    jun.send("PATCH", path, {{"reading", "からい"}});
    QVERIFY(learnt(mina) == before[0]);
    QVERIFY(learnt(eve) == before[1]);
}

/// A word was learnt from two wordbooks. One of them replaces it, the learner leaves the other one
/// for a while.
void TestDevserverWordbooks::otherWordbookKeepsWhatWasLearnt() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    const Json word = jun.add("花", "はな", "flower");
    const std::string book = jun.share(word), other = sora.share(sora.add("花", "はな", "flower"));
    for (const auto &each : {book, other}) mina.post(each + "/subscribe");
    mina.send("PATCH", "/v1/words/" + std::string(word["id"]) + "/mastered", {{"mastered", true}});
    jun.send(
        "PATCH", "/v1/words/" + std::string(word["id"]), {{"term", "花見"}, {"reading", "はなみ"}});
    mina.post(other + "/unsubscribe");
    for (const bool shared : {false, true}) jun.send("PATCH", book, {{"shared", shared}});
    mina.post(other + "/subscribe");
    const Json words = mina.words();
    QCOMPARE(words.size(), 2u);
    for (const Json &shown : words) QCOMPARE(shown["mastered"], shown["term"] == "花");
}

void TestDevserverWordbooks::deletedCopyKeepsWhatWasLearnt_data() {
    QTest::addColumn<bool>("subscribed");
    QTest::addColumn<int>("reviews");
    QTest::newRow("a subscribed wordbook has the word") << true << 1;
    QTest::newRow("it was the only one") << false << 0;
}

void TestDevserverWordbooks::deletedCopyKeepsWhatWasLearnt() {
    QFETCH(const bool, subscribed);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false, 0);
    const std::string book = jun.share(jun.add("花", "はな", "flower"));
    if (subscribed) mina.post(book + "/subscribe");
    const std::string copy = mina.copyAndChange(book);
    mina.post("/v1/study/review", rating({{"id", copy}}, "r1", 3));
    QCOMPARE(mina.send("DELETE", "/v1/words/" + copy).status, 204);
    if (!subscribed) mina.post(book + "/subscribe");
    const std::string path = "/v1/study/progress/" + std::string(mina.words()[0]["id"]);
    QCOMPARE(mina.get(path).status, subscribed ? 200 : 404);
    QTEST(int(mina.read("/v1/study/total-reviewed")["total"]), "reviews");
}

/// Jun has withdrawn one of 50 mastered words.
void TestDevserverWordbooks::badgesCountListedMasteredWords() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    const auto master = [&](const Json &word) {
        mina.send("PATCH", "/v1/words/" + word["id"].get<std::string>() + "/mastered",
            {{"mastered", true}});
    };
    const auto word = jun.add("魚", "さかな", "fish");
    const auto book = jun.share(word);
    mina.post(book + "/subscribe");
    master(word);
    jun.send("PATCH", book, {{"shared", false}});
    const auto listed = [&] {
        return mina.read("/v1/words?limit=1&sort=newest&scope=mastered")["totalCount"];
    };
    const auto hasBadge = [&] {
        mina.read("/v1/study/achievements");
        return !server.rows("select 1 from achievements where type = 'words_50'").empty();
    };
    for (int i = 0; i < 49; ++i) {
        const std::string term = "語" + std::to_string(i);
        master(mina.add(term, term, term));
    }
    QCOMPARE(listed(), 49);
    QVERIFY(!hasBadge());
    jun.send("PATCH", book, {{"shared", true}});
    QCOMPARE(listed(), 50);
    QVERIFY(hasBadge());
}

void TestDevserverWordbooks::hiddenWordCanBeMastered_data() {
    QTest::addColumn<QString>("how");
    for (const char *how : {"stops sharing", "takes it out", "replaces it"})
        QTest::newRow(how) << how;
}

/// The learner marks a word without a connection that was never rated.
void TestDevserverWordbooks::hiddenWordCanBeMastered() {
    QFETCH(const QString, how);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    Json word = jun.add("花", "はな", "flower");
    const std::string book = jun.share(word), path = "/v1/words/" + std::string(word["id"]);
    mina.post(book + "/subscribe");
    if (how == "stops sharing") jun.send("PATCH", book, {{"shared", false}});
    else jun.send("DELETE", how == "replaces it" ? path : book + path.substr(3));
    QCOMPARE(mina.send("PATCH", path + "/mastered", {{"mastered", true}}).status, 404);
    if (how == "stops sharing") jun.send("PATCH", book, {{"shared", true}});
    if (how == "replaces it") word = jun.add("花", "はな", "flower");
    jun.post(book + "/words", {{"wordId", word["id"]}});
    QCOMPARE(mina.words()[0]["mastered"], true);
}

void TestDevserverWordbooks::correctionFindsWhatWasLearntElsewhere_data() {
    QTest::addColumn<QStringList>("events");
    for (const char *events : {"subscribe other, rate, leave other, subscribe, correct",
             "subscribe other, subscribe, rate, leave other, correct",
             "subscribe other, subscribe, rate, correct other, correct",
             "subscribe, rate, replace, correct", "subscribe, rate, correct, replace",
             "subscribe, rate, correct, correct other, subscribe other, leave, change other"})
        QTest::newRow(events) << QString(events).split(", ");
}

/// The learner has studied the word from another wordbook, or
/// before its owner deleted it and added it again, perhaps instead of taking the correction back.
void TestDevserverWordbooks::correctionFindsWhatWasLearntElsewhere() {
    QFETCH(const QStringList, events);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), sora(server, "sora@example.com", false),
        mina(server, "mina@example.com", false);
    Json word = jun.add("開く", "あく", "to open");
    const Json same = sora.add("開く", "あく", "to open");
    const std::string book = jun.share(word);
    const std::map<QString, std::string> books = {{"", book}, {"other", sora.share(same)}},
                                         readings = {
                                             {"replace", "あく"}, {"change other", "ひらき"}};
    for (const QString &event : events) {
        const std::string path = "/v1/words/" + std::string(word["id"]);
        const std::string &meant = books.at(event.section(' ', 1));
        if (event == "rate") mina.post("/v1/study/review", rating(mina.words()[0], "r1", 3));
        else if (event == "correct") jun.send("PATCH", path, {{"reading", "ひらく"}});
        else if (event == "correct other" || event == "change other")
            sora.send("PATCH", "/v1/words/" + std::string(same["id"]),
                {{"reading", event == "change other" ? "ひらき" : "ひらく"}});
        else if (event == "replace") {
            jun.send("DELETE", path);
            word = jun.add("開く", "あく", "to open");
            jun.post(book + "/words", {{"wordId", word["id"]}});
        } else mina.post(meant + (event.startsWith("leave") ? "/unsubscribe" : "/subscribe"));
    }
    const Json words = mina.words();
    QCOMPARE(words.size(), 1u);
    const auto known = readings.find(events.last());
    QCOMPARE(words[0]["reading"], known == readings.end() ? "ひらく" : known->second);
    QCOMPARE(mina.get("/v1/study/progress/" + std::string(words[0]["id"])).status, 200);
}

/// Four times the words may take about four times as long, whatever else there is.
void TestDevserverWordbooks::correctionsOfWholeClassAreQuick() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false);
    std::vector<std::unique_ptr<ServerUser>> pupils;
    for (int i = 0; i < 5; ++i)
        pupils.push_back(std::make_unique<ServerUser>(
            server, "pupil" + std::to_string(i) + "@example.com", false));
    const auto timeOf = [&](int count) {
        const std::string name = std::to_string(count);
        const std::string book =
            jun.post("/v1/wordbooks", {{"name", name}, {"shared", true}}).json()["id"];
        const Json values = {{"book", book}, {"count", count}};
        server.rows(R"(
            insert into words (id, userId, dictionaryEntryId, term, reading, meaning, createdAt, updatedAt)
            with recursive numbers(n) as (select 1 union all select n + 1 from numbers where n < :count)
            select newId(), userId, '', :count || '語' || n, 'ご', 'word', now(-9), now(-9) from numbers, wordbooks b where b.id = :book)",
            values);
        server.rows(R"(
            insert into wordbookWords select newId(), :book, id, now() from words
            where userId = (select userId from wordbooks where id = :book) and term like :count || '語%')",
            values);
        const std::string path = "/v1/wordbooks/" + book;
        for (const auto &pupil : pupils) {
            pupil->post(path + "/subscribe");
            pupil->post(path + "/copy", {{"name", name}});
        }
        studyAllWords(server);
        server.rows(
            "insert or ignore into studiedTerms select userId, termId, studyId from studies");
        std::clock_t shortest = std::numeric_limits<std::clock_t>::max();
        for (int i = 0; i < 3; ++i) {
            jun.send("PATCH", path, {{"shared", false}});
            server.rows(R"(
                update words set reading = reading || 'い', updatedAt = now()
                where id in (select wordId from wordbookWords where wordbookId = :book))",
                values);
            const std::clock_t start = std::clock();  // whatever else the machine does
            jun.send("PATCH", path, {{"shared", true}});
            shortest = std::min(shortest, std::clock() - start);
        }
        return shortest;
    };
    const auto few = timeOf(50), many = timeOf(200);
    QCOMPARE(pupils[0]->words()[0]["reading"], "ごいいい");
    QVERIFY2(many < 12 * few, qPrintable(QString("%1, %2").arg(few).arg(many)));
}

void TestDevserverWordbooks::copiesBelongToLearner() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const auto travel = server.rows("select id from wordbooks where name = '여행 일본어'")[0]["id"]
                            .get<std::string>();
    const auto firstOf = [&](const std::string &id) {
        return mina.read("/v1/wordbooks/" + id + "/words")["words"][0]["term"];
    };
    const auto first = firstOf(travel);
    const auto imports = [&]() -> int {
        return mina.read("/v1/wordbooks/" + travel)["importCount"];
    };
    const int importsBefore = imports();
    mina.post("/v1/wordbooks/" + travel + "/subscribe");
    const auto copy =
        mina.post("/v1/wordbooks/" + travel + "/copy", {{"description", nullptr}, {"name", "여행"}})
            .json();
    QCOMPARE(copy["userId"], mina.read("/v1/auth/me")["id"]);
    QCOMPARE(copy["wordCount"], mina.read("/v1/words?sort=newest&limit=1")["totalCount"]);
    QVERIFY(copy["wordCount"] > 5);
    QCOMPARE(firstOf(copy["id"]), first);
    QCOMPARE(mina.post("/v1/wordbooks/" + travel + "/copy", {{"name", "여행"}}).json()["code"],
        "DUPLICATE_WORDBOOK");
    mina.post("/v1/wordbooks/" + travel + "/copy", {{"name", "여행 2"}});
    QCOMPARE(imports(), importsBefore + 1);
    QCOMPARE(
        mina.send("DELETE", "/v1/words/" + mina.anyWord()["id"].get<std::string>()).status, 204);
}

QTEST_GUILESS_MAIN(TestDevserverWordbooks)
#include "test_devserver_wordbooks.moc"
