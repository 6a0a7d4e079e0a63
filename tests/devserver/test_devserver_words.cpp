/*
 * Runs a DevServer in the test process and checks, through its HTTP API, how it tells words apart,
 * carries meanings over between English and Korean, and ranks what a dictionary search finds. Each
 * test starts its own server and one or more ServerUser accounts on it, posts or patches words,
 * then reads them back in the language or list under test. Expected entries are looked up with
 * server.rows, which queries the server's database directly, so that no entry ids are written down
 * here. An account made with false as last argument starts without words, which the tests that
 * count words rely on. The _data slots hold the tables, whose rows each run their test anew on a
 * fresh server.
 */
#include "devserver/server_user.h"
#include <QtTest>

// Qt Test calls the private slots in the order of their declaration. No slot depends on an earlier
// one, since none leaves a server or an account behind in a member.
class TestDevserverWords : public QObject {
    Q_OBJECT
private slots:
    void sameTermIsOneWord();
    void tellsWordsOfSameWritingApart();
    void changesWord();
    // Qt Test pairs a slot with its table by the suffix _data, so both have to be renamed
    // together. The table runs first, and then the test once for each row.
    void editedMeaningKeepsTheOther_data();
    void editedMeaningKeepsTheOther();
    void correctedWordHasItsMeanings_data();
    void correctedWordHasItsMeanings();
    void correctionReachesOtherLanguage_data();
    void correctionReachesOtherLanguage();
    void writtenMeaningReplacesThatOfFormerReading();
    void dictionaryMeaningsServeBothLanguages_data();
    void dictionaryMeaningsServeBothLanguages();
    void offeredMeaningIsTranslated();
    void addedWordIsLearntAgain();
    void correctedWordChoosesItsEntry();
    void findsDictionaryWords_data();
    void findsDictionaryWords();
    void everydayMeaningComesFirst();
    void findsAllVerbsOfOneForm();
    void knowsReadingOfKanji();
    void findsKoreanForms_data();
    void findsKoreanForms();
    void findsWordsForBeginnersFirst();
    void findsEnglishPhrases_data();
    void findsEnglishPhrases();
    void warnsOfInsults();
    void findsOwnWordsByKoreanVerbs();
    void findsOwnWordsByTheirForms();
    void findsWordsDescribedInOtherLanguage();
    void kanjiHasEachReadingOnce();
    void everydayWordsAreEasy();
    void spellingsOfOneWordAreFoundOnce();
    void knowsWordInKanaAndKanji();
    void refusesOnlyWordsThatLearnerHas_data();
    void refusesOnlyWordsThatLearnerHas();
};

/// Two teachers share the same word, and the learner copies it.
void TestDevserverWords::sameTermIsOneWord() {
    // Jun and Sora each create their own word for the same dictionary entry. Mina reaches both
    // through two subscriptions, so the server sees two word ids that have to behave as one word
    // in her list, her pool of new words and her progress.
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    std::vector<std::string> words, books;
    for (const char *email : {"jun@example.com", "sora@example.com"}) {
        ServerUser teacher(server, email, false);
        // Ids are collected in step with the books: index 0 is Jun's word and book, index 1
        // Sora's. The steps below mix the indexes on purpose.
        words.push_back(teacher
                .post("/v1/words",
                    {{"dictionaryEntryId", "e"}, {"term", "焼く"}, {"reading", "やく"},
                        {"meaning", "to grill"}})
                .json()["id"]);
        books.push_back(
            teacher.post("/v1/wordbooks", {{"name", "Week 1"}, {"shared", true}}).json()["id"]);
        teacher.post("/v1/wordbooks/" + books.back() + "/words", {{"wordId", words.back()}});
        mina.post("/v1/wordbooks/" + books.back() + "/subscribe");
    }
    // Asks for up to nine new words, so that a second copy of 焼く would show in the size. The size
    // is unsigned, hence 1u and 0u below.
    const auto asked = [&] { return mina.read("/v1/study/new-pool?count=9")["words"].size(); };
    const auto reviews = [&](const std::string &id) {
        return mina.read("/v1/study/progress/" + id)["reviewCount"];
    };
    QCOMPARE(mina.read("/v1/words?sort=newest")["totalCount"], 1);
    // Limits study to Sora's book, while the review below names Jun's word. The pool must become
    // empty all the same, which it does only if progress belongs to the word and not to the id
    // that was rated.
    mina.send("PATCH", "/v1/study/settings", {{"wordbookIds", {books[1]}}});
    QCOMPARE(asked(), 1u);
    QCOMPARE(mina.post("/v1/study/review", rating({{"id", words[0]}}, "r1", 3)).status, 200);
    QCOMPARE(asked(), 0u);

    // Without Jun's book, the id that was rated is no longer among Mina's books. Her review must
    // still count when progress is asked for by Sora's id.
    mina.post("/v1/wordbooks/" + books[0] + "/unsubscribe");
    QCOMPARE(mina.read("/v1/words?sort=newest")["totalCount"], 1);
    QCOMPARE(reviews(words[1]), 1);

    // The copy must come before the deletion, since it gives Mina a word of her own that outlives
    // Sora's.
    mina.post("/v1/wordbooks/" + books[1] + "/copy", {{"name", "Mine"}});
    Browser sora(server);
    sora.post("/v1/auth/login", {{"email", "sora@example.com"}, {"password", "kotoba123"}});
    QCOMPARE(sora.send("DELETE", "/v1/words/" + words[1]).status, 204);
    // an open quiz still has the deleted word
    const Json second = rating({{"id", words[1]}}, "r2", 3, "2026-07-02");
    // The rating names an id that has just been deleted. It must be accepted and counted towards
    // the word Mina still has, rather than be lost.
    QCOMPARE(mina.post("/v1/study/review", second).status, 200);
    // Two is the rating of Jun's id plus the rating of Sora's deleted id, read here through a
    // third id, that of Mina's copy.
    QCOMPARE(reviews(mina.read("/v1/words?sort=newest")["words"][0]["id"]), 2);
}

// 市場 is read しじょう for a financial market and いちば for a marketplace. Term and reading together make
// a word, so sharing the term alone must neither merge the two nor hide one of them.
void TestDevserverWords::tellsWordsOfSameWritingApart() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    mina.add("市場", "しじょう", "financial market");
    const auto book = jun.share(jun.add("市場", "いちば", "marketplace"));
    mina.post(book + "/subscribe");
    // share returns the path of the book, and what follows its last slash is the id that the
    // settings want. Limiting study to that book keeps Mina's own しじょう out of the pool checked
    // below.
    mina.send("PATCH", "/v1/study/settings", {{"wordbookIds", {book.substr(book.rfind('/') + 1)}}});
    // Run before and after copying. A failing QCOMPARE leaves only this lambda, so the test goes
    // on but is still reported as failed.
    const auto check = [&] {
        QCOMPARE(mina.words().size(), 2u);
        QCOMPARE(mina.read(book + "/words")["words"][0]["reading"], "いちば");
        const Json pool = mina.read("/v1/study/new-pool")["words"];
        QVERIFY(pool.size() == 1 && pool[0]["reading"] == "いちば");
    };
    check();
    mina.post(book + "/copy", {{"name", "Mine"}});
    // There must still be two words: the copied いちば and the subscribed one are the same word, and
    // the copy has not been reviewed, so it stays in the pool of new words.
    check();
    const auto own = mina.ownWord();
    const auto change = [&](const Json &changes) {
        return mina.send("PATCH", "/v1/words/" + own["id"].get<std::string>(), changes).status;
    };
    // Sending the term a word already has is no conflict with itself.
    QCOMPARE(change({{"term", "市場"}, {"meaning", "fish market"}}), 200);
    // Now the word would get both term and reading of Mina's しじょう, which is a duplicate, so the
    // server answers 409.
    QCOMPARE(change({{"reading", "しじょう"}}), 409);
}

// Follows one word through repeated adding, editing and clearing of fields. The steps build on
// each other: 辞書, added near the start, is what the last change collides with.
void TestDevserverWords::changesWord() {
    DevServer server;
    ServerUser mina(server);
    const auto word = mina.ownWord();
    const auto path = "/v1/words/" + word["id"].get<std::string>();
    // Posts back the word as the server returned it. Unchanged, it is a duplicate; with another
    // term it is accepted, although all its other fields are the same, and its meaning is kept as
    // sent.
    Json again = word;
    QCOMPARE(mina.post("/v1/words?locale=ko", again).json()["code"], "DUPLICATE_WORD");
    again["term"] = "辞書";
    QCOMPARE(mina.post("/v1/words?locale=ko", again).json()["meaning"], word["meaning"]);

    // The Korean meaning is sent back unchanged along with notes and tags, as a form would do that
    // submits every field. This must not overwrite the English meaning.
    const auto korean = mina.read(path + "?locale=ko")["meaning"];
    const auto change = [&](const Json &changes) {
        return mina.send("PATCH", path + "?locale=ko", changes).json();
    };
    QCOMPARE(
        change({{"meaning", korean}, {"notes", "메모"}, {"tags", {"a", "b"}}})["tags"].size(), 2u);
    QCOMPARE(mina.read(path + "?locale=en")["meaning"], word["meaning"]);
    // Null means that the field is left as it is, so the notes survive. To clear them, an empty
    // string is sent, and they then read as null.
    QCOMPARE(change({{"notes", nullptr}, {"tags", nullptr}})["notes"], "메모");
    QVERIFY(change({{"notes", ""}})["notes"].is_null());
    QCOMPARE(change({{"term", "辞書"}})["code"], "DUPLICATE_WORD");
}

// The rows show when an edit concerns one language and when both. A dictionary word has a meaning
// for each language, so an edit changes just the one being read. A meaning that was written by
// hand serves both until it is edited into the other script, which makes the new text a
// translation.
void TestDevserverWords::editedMeaningKeepsTheOther_data() {
    QTest::addColumn<QString>(
        "written");  // of a word that the dictionary knows as "hospital" and 병원
    QTest::addColumn<QString>("locale");
    QTest::addColumn<QString>("edited");
    QTest::addColumn<QString>("english");
    QTest::addColumn<QString>("korean");
    // Builds the name of the row from its first three values, such as "hospital, in en clinic", so
    // that a failure names its case. The values must be streamed in the order of the columns
    // above.
    const auto row = [](const char *written, const char *locale, const char *edited,
                         const char *english, const char *korean) {
        QTest::addRow("%s, in %s %s", written, locale, edited)
            << written << locale << edited << english << korean;
    };
    row("hospital", "en", "clinic", "clinic", "병원");
    row("hospital", "ko", "큰 병원", "hospital", "큰 병원");
    // Somebody reading Korean may well write English. The text is taken as written and not turned
    // back into 병원.
    row("hospital", "ko", "hospital", "hospital", "hospital");
    // Old text in Latin script, new text in Hangul: this adds a Korean version, and the English
    // one stays.
    row("where Jun works", "ko", "준이 일하는 곳", "where Jun works", "준이 일하는 곳");
    row("준이 일하는 곳", "en", "where Jun works", "where Jun works", "준이 일하는 곳");
    // written for both languages
    row("where Jun works", "en", "where Jun worked", "where Jun worked", "where Jun worked");
    // The language being read is Korean, as in the row with 준이 일하는 곳, but here the new text is
    // English like the old one. It therefore corrects the single text that serves both languages.
    row("where Jun works", "ko", "where Jun worked", "where Jun worked", "where Jun worked");
    row("준이 일하는 곳", "ko", "준이 일한 곳", "준이 일한 곳", "준이 일한 곳");
}

/// Adds 病院 from the dictionary. Returns its path up to the language.
static std::string addHospital(DevServer &server, ServerUser &mina, const std::string &meaning) {
    // The word is always added with the language set to English, even when the meaning is Korean.
    // The rows of editedMeaningKeepsTheOther include such a case.
    const Json entry = server.rows("select id from dictionary.entries where term = '病院'")[0],
               word = mina.post("/v1/words?locale=en",
                              {{"dictionaryEntryId", entry["id"]}, {"term", "病院"},
                                  {"reading", "びょういん"}, {"meaning", meaning}})
                          .json();
    // The path ends in "locale=", so that callers append en or ko, both to change the word and to
    // read it.
    return "/v1/words/" + word["id"].get<std::string>() + "?locale=";
}

void TestDevserverWords::editedMeaningKeepsTheOther() {
    QFETCH(const QString, written);
    QFETCH(const QString, locale);
    QFETCH(const QString, edited);
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const std::string path = addHospital(server, mina, written.toStdString());
    mina.send("PATCH", path + locale.toStdString(), {{"meaning", edited.toStdString()}});
    const auto meaning = [&](const char *language) {
        return QString::fromStdString(mina.read(path + language)["meaning"]);
    };
    // QTEST compares with the named column of the current row, which is why english and korean are
    // not fetched above.
    QTEST(meaning("en"), "english");
    QTEST(meaning("ko"), "korean");
}

void TestDevserverWords::correctedWordHasItsMeanings_data() {
    QTest::addColumn<QString>("meaning");
    QTest::addColumn<QString>("korean");
    // Apart from the capital and the remark in brackets, this is still the dictionary's
    // "hospital", so its Korean meaning goes on to apply.
    QTest::newRow("the same, refined") << "Hospital (of a town)" << "병원";
    // Nothing is left of the old meaning, so 병원 would be wrong for Korean readers. They get the
    // text as written until there is a better one.
    QTest::newRow("another") << "beauty parlour" << "beauty parlour";
}

/// Reading and meaning are corrected together.
void TestDevserverWords::correctedWordHasItsMeanings() {
    QFETCH(const QString, meaning);
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const std::string path = addHospital(server, mina, "hospital");
    // The new reading differs from びょういん only in the size of one letter, よ for ょ. Reading and
    // meaning go in one request, so the server has to judge the meaning while the reading changes
    // too.
    mina.send(
        "PATCH", path + "en", {{"reading", "びよういん"}, {"meaning", meaning.toStdString()}});
    QCOMPARE(QString::fromStdString(mina.read(path + "en")["meaning"]), meaning);
    QTEST(QString::fromStdString(mina.read(path + "ko")["meaning"]), "korean");
}

// Each row starts from a dictionary word, given as term, reading and meaning separated by blanks,
// and applies its corrections one request at a time. The last column is what a subscriber who
// reads Korean sees in the end.
void TestDevserverWords::correctionReachesOtherLanguage_data() {
    QTest::addColumn<QString>("word");
    QTest::addColumn<QStringList>("corrections");  // a reading, a meaning, or both
    QTest::addColumn<QString>("korean");
    const auto row = [](const char *word, const QStringList &corrections, const char *korean) {
        QTest::addRow("%s: %s", word, qPrintable(corrections.join(", then ")))
            << word << corrections << korean;
    };
    const char *const spicy = "辛い からい spicy", *const popular = "人気 にんき popularity";
    // The English meaning still says "spicy", but the reading now belongs to another entry of 辛い,
    // and the Korean meaning follows that entry.
    row(spicy, {"つらい"}, "괴롭다, 힘들다");
    row(spicy, {"つらい", "painful"}, "괴롭다, 힘들다");
    // The same corrections as in the row before, in the opposite order. The result may not depend
    // on which came first.
    row(spicy, {"painful", "つらい"}, "괴롭다, 힘들다");
    // Without a new reading the word keeps its entry, so the Korean meaning of からい stays, even
    // though the English text was changed.
    row(spicy, {"painful"}, "맵다, 짜다");
    row(spicy, {"very spicy"}, "맵다, 짜다");
    row(popular, {"ひとけ"}, "popularity");  // the dictionary has no Korean meaning
    // Both corrections together leave only the text that the owner wrote last, which then serves
    // Korean too.
    row(popular, {"ひとけ", "sign of life"}, "sign of life");
    row("明日 あした tomorrow", {"あす"}, "내일");
    // No corrections, so this row tests only what the subscriber gets for a word as added, here
    // with two meanings separated by a comma.
    row("冷蔵庫 れいぞうこ fridge, refrigerator", {},
        "냉장고");  // a list puts its own meaning first
    // The meaning is corrected before the reading. The change of reading must not throw away what
    // the owner has just written.
    row("見物 けんぶつ sightseeing", {"something worth seeing", "みもの"},
        "something worth seeing");
}

/// The owner writes English, and somebody who reads Korean has subscribed.
void TestDevserverWords::correctionReachesOtherLanguage() {
    QFETCH(const QString, word);
    QFETCH(const QStringList, corrections);
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    // Splits the word at blanks. For "冷蔵庫 れいぞうこ fridge, refrigerator", part(0, 0) is the term,
    // part(1, 1) the reading, and part(2, -1) everything after that, so that a meaning may contain
    // blanks.
    const auto part = [&](int from, int to) { return word.section(' ', from, to).toStdString(); };
    // Term and reading are compared as a pair, since a term such as 人気 has an entry for each of
    // its readings.
    const Json entry =
        server.rows("select id from dictionary.entries where (term, reading) = (:term, :reading)",
            {{"term", part(0, 0)}, {"reading", part(1, 1)}})[0];
    Json shared = jun.post("/v1/words?locale=en",
                         {{"dictionaryEntryId", entry["id"]}, {"term", part(0, 0)},
                             {"reading", part(1, 1)}, {"meaning", part(2, -1)}})
                      .json();
    mina.post(jun.share(shared) + "/subscribe");
    const std::string path = "/v1/words/" + std::string(shared["id"]);
    for (const QString &correction : corrections) {
        // The script of the first letter tells what is corrected: "painful" is Latin and therefore
        // a meaning, つらい is kana and a reading. A correction must not be empty, as its first
        // letter is looked at.
        shared[correction.at(0).script() == QChar::Script_Latin ? "meaning" : "reading"] =
            correction.toStdString();
        // Both fields are sent each time, the unchanged one with its latest value. The server must
        // find out by itself which of them is new.
        jun.send("PATCH", path + "?locale=en",
            {{"reading", shared["reading"]}, {"meaning", shared["meaning"]}});
    }
    // Read by Mina, not by the owner, so this also checks that corrections reach subscribers.
    QTEST(QString::fromStdString(mina.read(path + "?locale=ko")["meaning"]), "korean");
}

/// The dictionary has 最中 only in English. A Korean teacher corrects its reading, and then what it
/// means, which is no translation of the old meaning.
void TestDevserverWords::writtenMeaningReplacesThatOfFormerReading() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const Json entry = server.rows(
        "select id from dictionary.entries where (term, reading) = ('最中', 'さいちゅう')")[0];
    const std::string path = "/v1/words/" +
        std::string(
            mina.post("/v1/words?locale=ko",
                    {{"dictionaryEntryId", entry["id"]}, {"term", "最中"},
                        {"reading", "さいちゅう"}, {"meaning", "(in) the middle of"}})
                .json()["id"]);
    // Two requests with one field each, and the order matters: the reading moves the word away
    // from さいちゅう first, and only then is the new meaning written.
    for (const Json &correction : {Json{{"reading", "もなか"}}, Json{{"meaning", "모나카"}}})
        mina.send("PATCH", path + "?locale=ko", correction);
    // Checks only that the old meaning is gone. Which text takes its place in English is left
    // open, and a failure prints it.
    const std::string english = mina.read(path + "?locale=en")["meaning"];
    QVERIFY2(english.find("middle") == std::string::npos, english.c_str());
}

void TestDevserverWords::dictionaryMeaningsServeBothLanguages_data() {
    QTest::addColumn<QString>("locale");
    QTest::addColumn<QString>("given");
    QTest::addColumn<QString>("english");
    QTest::addColumn<QString>("korean");
    QTest::newRow("Korean") << "ko" << "병원" << "hospital" << "병원";
    QTest::newRow("English") << "en" << "hospital" << "hospital" << "병원";
    // The request is in English but the meaning is the dictionary's Korean one. It is recognized
    // as such, so English readers still get "hospital".
    QTest::newRow("chosen in Korean") << "en" << "병원" << "hospital" << "병원";
    QTest::newRow("written") << "en" << "where Jun works" << "where Jun works" << "where Jun works";
    // The same text as in the row "English", but sent by somebody who reads Korean. It counts as
    // their own wording and is not replaced by 병원.
    QTest::newRow("written in English") << "ko" << "hospital" << "hospital" << "hospital";
}

void TestDevserverWords::dictionaryMeaningsServeBothLanguages() {
    QFETCH(const QString, locale);
    QFETCH(const QString, given);
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const Json entry = server.rows("select id from dictionary.entries where term = '病院'")[0];
    // The language of this request is that of the person adding the word. The meaning is then read
    // in both languages, whichever was used here.
    const std::string id = mina.post("/v1/words?locale=" + locale.toStdString(),
                                   {{"dictionaryEntryId", entry["id"]}, {"term", "病院"},
                                       {"reading", "びょういん"}, {"meaning", given.toStdString()}})
                               .json()["id"];
    const auto meaning = [&](const char *language) {
        return QString::fromStdString(
            mina.read("/v1/words/" + id + "?locale=" + language)["meaning"]);
    };
    QTEST(meaning("en"), "english");
    QTEST(meaning("ko"), "korean");
}

/// The everyday meaning is offered first: "exam" for 試験.
void TestDevserverWords::offeredMeaningIsTranslated() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    // Joins the definitions of the first sense with commas, as one text, to send back the whole
    // meaning that was offered.
    const Json entry = mina.find("試験")[0];
    std::string offered;
    for (const std::string meaning : entry["senses"][0]["englishDefinitions"])
        offered += (offered.empty() ? "" : ", ") + meaning;
    // The comma shows that more meanings follow "exam", so the translation below has to recognize
    // the whole list and not just a single definition.
    QVERIFY(offered.starts_with("exam,"));
    const std::string id = mina.post("/v1/words?locale=en",
                                   {{"dictionaryEntryId", entry["id"]}, {"term", "試験"},
                                       {"reading", "しけん"}, {"meaning", offered}})
                               .json()["id"];
    QCOMPARE(mina.read("/v1/words/" + id + "?locale=ko")["meaning"], "시험");
    // in no wordbook, so that いじ rather means 維持
    const Json obstinacy = mina.find("意地")[0];
    QCOMPARE(obstinacy["senses"][0]["koreanDefinitions"][0], "고집");
    QCOMPARE(obstinacy["source"], "edict");
}

/// The learner has mastered the same word of a subscribed wordbook before.
void TestDevserverWords::addedWordIsLearntAgain() {
    DevServer server;
    ServerUser jun(server, "jun@example.com", false), mina(server, "mina@example.com", false);
    mina.post(jun.share(jun.add("屋根", "やね", "roof")) + "/subscribe");
    const Json shared = mina.words()[0];
    // Rated and then marked as mastered, so the word has progress that could wrongly count for the
    // word added later.
    mina.post("/v1/study/review", rating(shared, "r1", 4));
    mina.send(
        "PATCH", "/v1/words/" + std::string(shared["id"]) + "/mastered", {{"mastered", true}});
    // Moves the mastery into the past, so that the word is clearly added after it. The update
    // needs no condition, since this server holds no other mastery.
    server.rows("update mastered set at = now(-86400)");
    // Adding the word oneself means wanting to learn it, so it is no longer mastered. The earlier
    // review remains, which is why the word is then due and not new.
    QCOMPARE(mina.add("屋根", "やね", "roof")["mastered"], false);
    QCOMPARE(mina.read("/v1/study/due")["cards"].size(), 1u);
}

// The entry id sent by a client may not fit the term and reading sent with it, for instance after
// the learner corrected them. The server then chooses the entry by term and reading.
void TestDevserverWords::correctedWordChoosesItsEntry() {
    DevServer server;
    ServerUser mina(server);
    const auto entryOf = [&](const char *reading) -> Json {
        return server.rows(
            "select id from dictionary.entries where term = '人気' and reading = :reading",
            {{"reading", reading}})[0]["id"];
    };
    // Sends the id of にんき with the reading ひとけ. The entry of ひとけ must win.
    const Json popular = {{"dictionaryEntryId", entryOf("にんき")}, {"term", "人気"},
        {"reading", "ひとけ"}, {"meaning", "sign of life"}};
    const auto word = mina.post("/v1/words", popular).json();
    QCOMPARE(word["dictionaryEntryId"], entryOf("ひとけ"));
    const auto change = [&](const char *reading) {
        return mina
            .send("PATCH", "/v1/words/" + word["id"].get<std::string>(), {{"reading", reading}})
            .json()["dictionaryEntryId"];
    };
    QCOMPARE(change("にんき"), entryOf("にんき"));
    // No entry has this reading, so the word keeps the entry it had, that of にんき from the line
    // before.
    QCOMPARE(change("にんきっ"), entryOf("にんき"));  // the dictionary doesn't have it

    // idOf is a function that the server provides in its SQL. One query returns both ids under the
    // names used below.
    const Json ids =
        server.rows("select idOf('橋', 'はし') as bridge, idOf('箸', 'はし') as chopsticks")[0];
    const auto bridge = mina.post("/v1/words",
        {{"dictionaryEntryId", ids["bridge"]}, {"term", "橋"}, {"reading", "はし"},
            {"meaning", "bridge"}});
    // Only the term changes here. With the reading はし kept, the word moves from the entry of the
    // bridge to that of the chopsticks.
    const auto corrected =
        mina.send("PATCH", "/v1/words/" + bridge.json()["id"].get<std::string>(), {{"term", "箸"}});
    QCOMPARE(corrected.json()["dictionaryEntryId"], ids["chopsticks"]);

    // the dictionary writes it 生き物
    const Json living =
        server.rows("select idOf('生物', 'なまもの') as food, idOf('生き物', 'いきもの') as id")[0];
    // The id is that of 生物 read なまもの, which is food. Read いきもの it means a creature, and the entry
    // must be found although its spelling differs from the term sent.
    const auto creature = mina.post("/v1/words",
        {{"dictionaryEntryId", living["food"]}, {"term", "生物"}, {"reading", "いきもの"},
            {"meaning", "creature"}});
    QCOMPARE(creature.json()["dictionaryEntryId"], living["id"]);
}

void TestDevserverWords::findsAllVerbsOfOneForm() {
    DevServer server;
    ServerUser mina(server);
    // Returns the slugs in the order of the results, so that the tests below can check the
    // ranking.
    const auto found = [&](const char *text) {
        QStringList found;
        for (const Json &entry : mina.find(text)) found += QString::fromStdString(entry["slug"]);
        return found;
    };
    // first(2) needs at least two results. Both 言う and 行く have the form いった, so the two are
    // compared as a set, without their order.
    const QStringList said = found("いった").first(2);  // nothing tells which is likelier
    QCOMPARE(QSet(said.begin(), said.end()), QSet<QString>({"言う", "行く"}));
    // Here the order counts: きました is a form of both verbs, and 来る has to come before 着る.
    QCOMPARE(found("きました").first(2), QStringList({"来る", "着る"}));
}

void TestDevserverWords::knowsReadingOfKanji() {
    DevServer server;
    ServerUser mina(server);
    // The first element is written as std::pair because the type of the list is deduced from it;
    // the plain braces after it are then converted. Several of these words have more than one
    // reading, and the usual one has to come first.
    for (const auto &[text, reading] :
        {std::pair("彼", "かれ"), {"何人", "なんにん"}, {"何時", "なんじ"}, {"仮名", "かな"},
            {"宝物", "たからもの"}, {"下", "した"}, {"米", "こめ"}})
        QCOMPARE(mina.find(text)[0]["japanese"][0]["reading"], reading);
}

/// Koreans type words with endings and particles.
void TestDevserverWords::findsKoreanForms_data() {
    // There is only one column, for the expected word. The text to search for is the name of the
    // row, so each text can appear only once.
    QTest::addColumn<QString>("first");
    // The list needs its type written out, since all its elements are plain braces from which none
    // could be deduced. The texts cover contracted and irregular forms, such as 갔다 from 가다 and 추워요
    // from 춥다, as well as particles, plurals and short phrases.
    for (const auto &[text, first] : std::initializer_list<std::pair<const char *, const char *>>{
             {"먹었어요", "食べる"}, {"갔다", "行く"}, {"마셔요", "飲む"}, {"봐요", "見る"},
             {"배워요", "習う"}, {"바빠요", "忙しい"}, {"추워요", "寒い"}, {"몰라요", "知らない"},
             {"아는", "知る"}, {"큰", "大きい"}, {"맛있어요", "美味しい"}, {"사랑합니다", "愛する"},
             {"기다려 주세요", "待つ"}, {"회의를", "会議"}, {"집에", "家"}, {"친구들", "友達"},
             {"얼마예요", "いくら"}, {"왜", "なぜ"}, {"전화번호", "電話番号"}, {"도시", "都市"},
             {"연어", "鮭"}, {"다음주에", "来週"}, {"여자친구", "彼女"}, {"고장났어요", "壊れる"},
             {"사진을 찍다", "撮る"}, {"비가 오다", "降る"}, {"목이 마르다", "喉が渇く"},
             {"이상해", "変"}, {"사과했어요", "謝る"}, {"연기했어요", "演じる"},
             {"공부해요", "勉強"}, {"주문했어요", "注文"}, {"보고 싶어요", "見る"},
             {"못 가요", "行く"}, {"안 돼요", "だめ"}, {"깨끗하다", "綺麗"}, {"잡았어요", "取る"},
             {"얼었어요", "凍る"}, {"얘기했다", "話す"}, {"걸어갔어요", "歩く"},
             {"먹어봤어요", "食べる"}, {"손을 씻다", "洗う"}, {"해요", "する"}, {"사요", "買う"},
             {"가요", "行く"}, {"모았어요", "集める"}, {"들었어요", "聞く"}, {"걸어요", "歩く"},
             {"작은", "小さい"}, {"자랐어요", "育つ"}, {"갰어요", "晴れる"}, {"길러요", "飼う"},
             {"죄송해요", "すみません"}})
        QTest::newRow(text) << first;
}

void TestDevserverWords::findsKoreanForms() {
    QFETCH(const QString, first);
    DevServer server;
    ServerUser mina(server);
    // The name of the row is the search text. Only the first form of the first result is looked
    // at.
    const Json form = mina.find(QTest::currentDataTag())[0]["japanese"][0];
    // An entry written only in kana has null as its word, and its reading is compared instead.
    QCOMPARE(form[form["word"].is_null() ? "reading" : "word"], first.toStdString());
}

/// A sample of the words for beginners: nearly all come first, and all among the first three.
void TestDevserverWords::findsWordsForBeginnersFirst() {
    DevServer server;
    ServerUser mina(server);
    // Counts searches, not words: each sampled word is looked up by its reading, its Korean and
    // its English meaning.
    int count = 0, first = 0;
    // Takes about one word in twenty and cuts each meaning at its first comma, or semicolon in
    // English. The comma appended inside instr makes this work for a single meaning too: for
    // "eat", instr finds it at 4, and substr takes 3 letters. Words with a bracket are left out.
    for (const Json &word : server.rows(R"(
             select reading, entry, substr(ko, 1, instr(ko || ',', ',') - 1) as ko, substr(en, 1, instr(replace(en, ';', ',') || ',', ',') - 1) as en
             from dictionary.words where level > 3 and rowid % 20 = 0 and instr(ko || en, '(') = 0)"))
        for (const auto *by : {"reading", "ko", "en"}) {
            // The names in the inner loop are also those of the selected columns, so they have to
            // change together.
            const Json found = mina.find(word[by]);
            // The index of the expected entry among the results. If it is missing, this is the
            // number of results.
            const auto place = std::ranges::find(found, word["entry"], [](const Json &entry) {
                return entry["id"];
            }) - found.begin();
            // The minimum makes a missing entry fail even in a short list: with two results its
            // place is 2, and 2 < 2 is false. With more results the place has to be 0, 1 or 2.
            QVERIFY2(place < qMin(3, int(found.size())), word[by].get<std::string>().c_str());
            ++count;
            first += place == 0;
        }
    // More than nine in ten searches must have the word first; of 100 searches, 91 would do and 90
    // would not.
    QVERIFY2(first > 0.9 * count, qPrintable(QString("%1 of %2").arg(first).arg(count)));
}

/// A country isn't the kanji by which newspapers shorten it, and phrases have the word that carries
/// them.
void TestDevserverWords::findsEnglishPhrases_data() {
    // The column has the same name as in findsKoreanForms_data, because the test reuses the code
    // of findsKoreanForms, which fetches it.
    QTest::addColumn<QString>("first");
    for (const auto &[text, first] : std::initializer_list<std::pair<const char *, const char *>>{
             {"Italy", "イタリア"}, {"Hungary", "ハンガリー"}, {"Thai language", "タイ語"},
             {"very", "とても"}, {"well", "よく"}, {"I'm tired", "疲れる"},
             {"I want to go", "行く"}, {"my name is", "名前"}, {"how much is it?", "いくら"},
             {"where is the toilet?", "トイレ"}, {"it hurts", "痛い"}, {"to study", "勉強"},
             {"play the piano", "ピアノ"}, {"이탈리아", "イタリア"}, {"잠깐만요", "待つ"},
             {"할 수 있어요", "できる"}, {"달라요", "違う"}})
        QTest::newRow(text) << first;
}

// This works because the column and the name of the row are taken from the test that is running,
// so the shared code sees the rows of findsEnglishPhrases_data.
void TestDevserverWords::findsEnglishPhrases() { findsKoreanForms(); }

/// They come after the neutral words.
void TestDevserverWords::warnsOfInsults() {
    DevServer server;
    ServerUser mina(server);
    for (const char *person : {"korean", "chinese person"}) {
        const Json found = mina.find(person);
        // Searches the whole text of the senses for the remark, so it may stand in any of an
        // entry's definitions.
        const auto insult = std::ranges::find_if(found, [](const Json &entry) {
            return entry["senses"].dump().find("(derogatory)") != std::string::npos;
        });
        // At least four entries must come before the first insult. If there is no insult among the
        // results, the iterator is the end, and more than three results suffice.
        QVERIFY(insult - found.begin() > 3);
    }
    // Looked up directly, the word is still found, and the remark comes before its meaning.
    QCOMPARE(
        mina.find("ちょんこう")[0]["senses"][0]["englishDefinitions"][0], "(derogatory) Korean");
}

void TestDevserverWords::findsOwnWordsByKoreanVerbs() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    // The meanings are nouns, as learners often note them, while the searches below use a verb and
    // an adjective of the same stem.
    mina.add("勉強", "べんきょう", "공부");
    mina.add("静か", "しずか", "조용함");
    // A count of one also shows that the other word isn't found by mistake. The text is
    // percent-encoded because it becomes part of a URL.
    for (const char *verb : {"공부하다", "조용한"})
        QCOMPARE(mina.read("/v1/words/search?sort=newest&q=" +
                     QUrl::toPercentEncoding(verb).toStdString())["totalCount"],
            1);
}

/// かいしゃ is no form of 買う.
void TestDevserverWords::findsOwnWordsByTheirForms() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    for (const char *word : {"会社", "買う"}) {
        // The columns are named like the fields of the request, so the row can be posted as it is.
        // The term also serves as the meaning, so that no translation can cause a match.
        Json entry = server.rows(
            "select id as dictionaryEntryId, term, reading, term as meaning "
            "from dictionary.entries where term = '" +
            std::string(word) + "'")[0];
        mina.post("/v1/words?locale=en", entry);
    }
    // かった is the past of 買う. Each text must find one word and not the other, although both
    // readings begin with か.
    for (const auto &[text, word] : {std::pair("かいしゃ", "会社"), {"かった", "買う"}}) {
        const Json found = mina.read("/v1/words/search?sort=newest&q=" +
            QUrl::toPercentEncoding(text).toStdString())["words"];
        QCOMPARE(found.size(), 1u);
        QCOMPARE(found[0]["term"], word);
    }
}

/// Who reads Korean sees 영화 before this meaning, and looks for that.
void TestDevserverWords::findsWordsDescribedInOtherLanguage() {
    DevServer server;
    ServerUser mina(server, "mina@example.com", false);
    const Json film = server.rows("select id from dictionary.entries where term = '映画'")[0];
    // The learner's own description contains no word for a film, so the search can only succeed
    // through the Korean meaning in the dictionary.
    mina.post("/v1/words?locale=en",
        {{"dictionaryEntryId", film["id"]}, {"term", "映画"}, {"reading", "えいが"},
            {"meaning", "what we see on Fridays"}});
    const auto found = [&](const char *text) {
        return mina.read("/v1/words/search?sort=newest&q=" +
            QUrl::toPercentEncoding(text).toStdString())["totalCount"];
    };
    QCOMPARE(found("영화"), 1);
    // The word for music must find nothing, which shows that the search doesn't simply return
    // every word.
    QCOMPARE(found("음악"), 0);
}

void TestDevserverWords::kanjiHasEachReadingOnce() {
    DevServer server;
    ServerUser mina(server);
    const Json kanji =
        mina.read("/v1/kanji?locale=ko&c=" + QUrl::toPercentEncoding("何").toStdString());
    QStringList readings;
    for (const Json &reading : kanji["readings"])
        readings += QString::fromStdString(reading["reading"]);
    // Compares the whole list with its order: the reading in katakana first, then those in
    // hiragana. A reading that occurs in several words would otherwise appear more than once.
    QCOMPARE(readings, QStringList({"カ", "なに", "なん"}));
}

void TestDevserverWords::everydayWordsAreEasy() {
    DevServer server;
    ServerUser mina(server);
    const Json terms = {"どこ", "コーヒー", "すみません", "ありがとう", "それから", "円", "コップ"};
    const Json found = mina.post("/v1/dictionary/batch", {{"terms", terms}}).json()["found"];
    // The batch lookup answers with a list of entries under each term. The first entry must have
    // this level and no other, as the whole list of levels is compared.
    for (const std::string term : terms)
        QVERIFY2(found[term][0]["jlpt"] == Json({"jlpt-n5"}), term.c_str());
}

/// 此れ, 是, 之 and others are all これ.
void TestDevserverWords::spellingsOfOneWordAreFoundOnce() {
    DevServer server;
    ServerUser mina(server);
    // Mina's own お金 must not keep the lookup of 金 from returning the plain word in its own
    // spelling.
    mina.add("お金", "おかね", "money");
    const Json found =
        mina.post("/v1/dictionary/batch", {{"terms", {"これ", "金"}}}).json()["found"];
    // Looks among all entries of 金, since the term has other readings and the order isn't the
    // point here.
    QVERIFY(std::ranges::any_of(found["金"], [](const Json &entry) {
        return entry["japanese"][0] == Json{{"reading", "かね"}, {"word", "金"}};
    }));
    // Exactly one: zero would mean that the word is missing, and more that its rare spellings are
    // listed as separate words.
    QCOMPARE(std::ranges::count_if(found["これ"],
                 [](const Json &entry) {
                     return entry["senses"][0]["englishDefinitions"][0] == "this";
                 }),
        1);
}

void TestDevserverWords::knowsWordInKanaAndKanji() {
    DevServer server;
    ServerUser mina(server);
    // These are the words the learner has. The lookup below asks for them in other spellings: スイカ
    // as 西瓜 and すいか, お店 as 店, 付ける as 着ける, 噛む as 咬む.
    for (const char *term : {"林檎", "要る", "あれ", "スイカ", "お店", "蛙", "付ける", "噛む"}) {
        const Json entry = server.rows(
            "select id, reading from dictionary.entries where term = :term", {{"term", term}})[0];
        mina.post("/v1/words",
            {{"dictionaryEntryId", entry["id"]}, {"term", term}, {"reading", entry["reading"]},
                {"meaning", "known"}});
    }
    // いる may also be 居る, and つける 点ける; 彼 and 蛤 are other words, although they can be
    // read like あれ and 蛙
    const Json terms = {"りんご", "林檎", "いる", "みかん", "彼", "西瓜", "すいか", "店", "蛤",
        "着ける", "咬む", "つける", "点ける"};
    // The answer is compared as a list, so known terms must come back in the order in which they
    // were asked. みかん was never added and is left out.
    QCOMPARE(mina.post("/v1/words/existing-terms", {{"terms", terms}}).json()["existing"],
        Json({"りんご", "林檎", "西瓜", "すいか", "店", "着ける", "咬む"}));
}

// The names of the rows describe each term in relation to one of the eight words that the test
// adds first. 409 means refused as a duplicate, 200 accepted.
void TestDevserverWords::refusesOnlyWordsThatLearnerHas_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<QString>("reading");
    QTest::addColumn<int>("status");
    QTest::newRow("the same") << "辛い" << "からい" << 409;
    QTest::newRow("another reading") << "辛い" << "つらい" << 200;
    QTest::newRow("another spelling") << "西瓜" << "すいか" << 409;
    QTest::newRow("other kana after its kanji") << "打合せ" << "うちあわせ" << 409;
    // Compared with コンピューター, which the learner has; only the mark for the long vowel at the end is
    // missing.
    QTest::newRow("without a long vowel") << "コンピュータ" << "コンピュータ" << 409;
    QTest::newRow("less polite") << "風呂" << "ふろ" << 409;
    // Dropping the polite お leaves the same word in the case of お風呂, but not here: お帰り is a
    // greeting, and 帰り is the way home.
    QTest::newRow("no greeting") << "帰り" << "かえり" << 200;
    // 聴く and 聞く share a reading but are learnt as two words, unlike 乗り替える and 乗り換える in the next
    // row.
    QTest::newRow("another kanji") << "聴く" << "きく" << 200;
    QTest::newRow("another kanji in a compound") << "乗り替える" << "のりかえる" << 409;
}

void TestDevserverWords::refusesOnlyWordsThatLearnerHas() {
    DevServer server;
    ServerUser mina(server);
    const auto add = [&](const QString &term, const QString &reading) {
        const Json word = {{"term", term.toStdString()}, {"reading", reading.toStdString()}};
        // Fetches the entry id for exactly this term and reading, which must exist in the
        // dictionary. Term, reading and a filler meaning are then merged into the row to make the
        // request.
        Json request = server.rows(
            "select id as dictionaryEntryId from dictionary.entries where "
            "term = :term and reading = :reading",
            word)[0];
        request.update(word);
        request["meaning"] = "known";
        return mina.post("/v1/words", request).status;
    };
    // Every row starts with the same eight words on a new server, so a word accepted in one row
    // can't make another row fail.
    add("辛い", "からい");
    add("スイカ", "スイカ");
    add("打ち合わせ", "うちあわせ");
    add("聞く", "きく");
    add("コンピューター", "コンピューター");
    add("お風呂", "おふろ");
    add("乗り換える", "のりかえる");
    add("お帰り", "おかえり");
    QFETCH(const QString, term);
    QFETCH(const QString, reading);
    QTEST(add(term, reading), "status");
}

// Each row gives a search text and the word that must come first, written in kanji where the entry
// has them. The names of the rows state the rule being tested, and many rows are pairs that pull
// in opposite directions, so a change of the ranking should be tried against all of them.
void TestDevserverWords::findsDictionaryWords_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("first");
    QTest::newRow("a word") << "食べる" << "食べる";
    QTest::newRow("its reading") << "たべる" << "食べる";
    QTest::newRow("its reading in katakana") << "タベル" << "食べる";
    QTest::newRow("its reading in hiragana") << "てれび" << "テレビ";
    QTest::newRow("another form") << "食べました" << "食べる";
    QTest::newRow("another form, also the beginning of a word") << "飲んだ" << "飲む";
    QTest::newRow("another form in kana") << "のんだ" << "飲む";
    QTest::newRow("another form of an adjective") << "高かった" << "高い";
    QTest::newRow("another form, also of a noun with する") << "思い出した" << "思い出す";
    QTest::newRow("another form, also a rare word") << "待った" << "待つ";
    // きって is both a stamp and a form of 切る. The common noun wins, whereas 待った above has to give
    // the verb and not the rare noun.
    QTest::newRow("a common word, also another form") << "きって" << "切手";
    QTest::newRow("another form, beginning like a noun") << "思い出した" << "思い出す";
    QTest::newRow("another form of an expression") << "骨が折れた" << "骨が折れる";
    QTest::newRow("an expression and more") << "気をつけてください" << "気をつける";
    // Unlike 骨が折れた, this isn't an expression of the dictionary, so the search falls back to the
    // word at its beginning.
    QTest::newRow("no expression") << "骨を食べた" << "骨";
    QTest::newRow("in half-width kana") << "ﾃﾚﾋﾞ" << "テレビ";
    QTest::newRow("in half-width letters") << "Tシャツ" << "Ｔシャツ";
    QTest::newRow("in full-width letters") << "Ｔシャツ" << "Ｔシャツ";
    QTest::newRow("with a number") << "１２月" << "１２月";
    QTest::newRow("a number in kana") << "ごじゅうはち" << "五十八";
    QTest::newRow("a number in kana, politely") << "ごじゅうはちです" << "五十八";
    // いちまん is 10000, にせん 2000 and さんびゃく 300, which together make 12300, written in kanji numerals.
    QTest::newRow("a large number in kana") << "いちまんにせんさんびゃく" << "一万二千三百";
    QTest::newRow("a number in kana, no verb") << "にせん" << "二千";
    QTest::newRow("a number in kana, no rarer namesake") << "さんぜん" << "三千";
    // Read as a number this would be せん and ご, 1005, but a common word with the same sound comes
    // first.
    QTest::newRow("a word that sounds like a number") << "せんご" << "戦後";
    QTest::newRow("a meaning") << "promise" << "約束";
    QTest::newRow("a meaning with a capital") << "Monday" << "月曜日";
    QTest::newRow("a meaning with a remark") << "cold" << "寒い";
    QTest::newRow("a verb") << "to eat" << "食べる";
    QTest::newRow("the main meaning of one word among others") << "eat" << "食べる";
    QTest::newRow("what it means first, not what others mean too") << "do" << "する";
    QTest::newRow("no abbreviation") << "Sunday" << "日曜日";
    QTest::newRow("the easier word with a meaning") << "under" << "下";
    QTest::newRow("a phrase that the dictionary lacks") << "in front of" << "前";
    QTest::newRow("its plural") << "eyes" << "目";
    QTest::newRow("one of a pair") << "chopstick" << "箸";
    QTest::newRow("its past") << "woke up" << "起きる";
    QTest::newRow("a state") << "tired" << "疲れる";
    QTest::newRow("as people call it") << "phone number" << "電話番号";
    QTest::newRow("an animal in katakana") << "カエル" << "蛙";
    QTest::newRow("a plant named after its kind") << "cedar" << "杉";
    QTest::newRow("an animal, by its usual reading") << "owl" << "ふくろう";
    // The usual spelling is おかあさん. Beginners often leave out the second vowel, and the word is to
    // be found nevertheless.
    QTest::newRow("without its long vowel") << "おかさん" << "お母さん";
    QTest::newRow("without its long vowel, like another form") << "おとさん" << "お父さん";
    QTest::newRow("without its long e") << "おねさん" << "お姉さん";
    QTest::newRow("with its long vowel") << "ゆうき" << "勇気";
    QTest::newRow("in kana, not its namesake") << "glass" << "コップ";
    QTest::newRow("in kana, no dialect") << "gradually" << "だんだん";
    // The same word is shown in the spelling that was searched for: kana here, kanji in the next
    // row.
    QTest::newRow("usually in kana") << "いつも" << "いつも";
    QTest::newRow("usually in kana, but written in kanji") << "何時も" << "何時も";
    QTest::newRow("a greeting in Korean") << "안녕하세요" << "こんにちは";
    QTest::newRow("a Korean verb, by its noun") << "공부하다" << "勉強";
    QTest::newRow("a Korean verb of what happens, by its noun") << "걱정돼요" << "心配";
    QTest::newRow("a Korean verb, no form of 신다") << "신나다" << "楽しい";
    QTest::newRow("a Korean phrase without its blank") << "예의바르다" << "礼儀正しい";
    QTest::newRow("a Korean adjective, by its noun") << "예쁘다" << "綺麗";
    QTest::newRow("the easier Korean adjective, by its noun") << "복잡하다" << "複雑";
    QTest::newRow("a Korean adjective before a noun") << "조용한" << "静か";
    QTest::newRow("the easier word with a Korean meaning") << "친구" << "友達";
    QTest::newRow("the easier word with a reading") << "きのう" << "昨日";
    QTest::newRow("the more frequent of two easy words") << "なく" << "泣く";
    QTest::newRow("another form in kana, no noun") << "かえります" << "帰る";
    QTest::newRow("another form in kana, no rarer verb") << "かえった" << "帰る";
    QTest::newRow("a noun in kana, no form of 良い") << "よさん" << "予算";
    QTest::newRow("a noun in kana, no form of 行く") << "ゆかた" << "浴衣";
    QTest::newRow("a noun in kana, rather than 開いて") << "あいて" << "相手";
    // The opposite of the row before: あいて prefers the noun, but いない is an everyday form of いる and
    // goes before 以内.
    QTest::newRow("another form in kana, rather than 以内") << "いない" << "いる";
    QTest::newRow("what somebody wants in kana") << "やすみたい" << "休む";
    QTest::newRow("a form with several endings") << "させていただきます" << "する";
    QTest::newRow("a word politely in kana") << "きってです" << "切手";
    QTest::newRow("a な-adjective before a noun") << "好きな" << "好き";
    QTest::newRow("another form of a な-adjective") << "嫌いだった" << "嫌い";
    // Hiragana writes the long vowels as double ones: こお stands for コー and ひい for ヒー. The next row
    // makes sure that おおきかった isn't taken for such a loanword.
    QTest::newRow("a loanword with doubled vowels") << "こおひい" << "コーヒー";
    QTest::newRow("no loanword") << "おおきかった" << "大きい";
    QTest::newRow("an everyday word, no rarer namesake") << "こうじ" << "工事";
    QTest::newRow("an everyday verb, no rarer namesake") << "いきます" << "行く";
    QTest::newRow("able to") << "書けない" << "書く";
    QTest::newRow("a polite word") << "お忙しいところ" << "忙しい";
    // Here the word with its お has an entry of its own, so the お must not be removed as it is in
    // the row before.
    QTest::newRow("more than a polite word") << "お下がり" << "お下がり";
    QTest::newRow("a polite request") << "ご確認ください" << "確認";
    QTest::newRow("a greeting, no verb in it") << "すみませんでした" << "すみません";
    QTest::newRow("in quotation marks") << "「確認」" << "確認";
    // Nothing is found, and the empty string stands for that.
    QTest::newRow("nothing") << "ぬぬぬぬ" << "";
}

void TestDevserverWords::findsDictionaryWords() {
    QFETCH(const QString, text);
    QFETCH(const QString, first);
    DevServer server;
    ServerUser mina(server);
    const Json found = mina.find(text.toStdString());
    // With no results there is no first entry to look into, so an empty word takes its place and
    // matches the row "nothing".
    const Json form = found.empty() ? Json{{"word", ""}} : found[0]["japanese"][0];
    QCOMPARE(form[form["word"].is_null() ? "reading" : "word"], first.toStdString());
    // The checks below concern the details of 食べる and run for every row that expects it, so they
    // hold however the word was found.
    if (first != "食べる") return;
    QCOMPARE(found[0]["jlpt"][0], "jlpt-n5");
    // Compares the serialized text, so the order of the keys counts, and so does every definition:
    // a further one in this sense would fail.
    QCOMPARE(found[0]["senses"][0].dump(),
        R"({"englishDefinitions":["to eat"],"partsOfSpeech":["ichidan verb","transitive"],"koreanDefinitions":["먹다"]})");
    const auto examples = mina.read(
        "/v1/dictionary-entries/" + found[0]["id"].get<std::string>() + "/examples")["examples"];
    // The request names no language. The Korean ending shows that this user gets the translation
    // in Korean.
    QVERIFY(examples[0]["sentenceMeaning"].get<std::string>().ends_with("가요."));
}

// Where a word has several meanings, the one learners need comes first, not the one a large
// dictionary happens to begin with.
void TestDevserverWords::everydayMeaningComesFirst() {
    DevServer server;
    ServerUser mina(server);
    for (const auto &[term, meaning] :
        {std::pair("熱", "fever"), {"遊び", "playing"}, {"お休み", "Good night"},
            {"揚げる", "to deep-fry"}, {"ご飯", "rice"}, {"どうして", "why"}, {"例", "example"},
            {"シール", "sticker"}, {"カラー", "color"}, {"見込み", "expectation"},
            {"見合わせる", "to postpone"}, {"回送", "out of service"}, {"当社", "our company"},
            {"予約制", "by appointment only"}, {"様", "Mr."}, {"資材", "(raw) material"}})
        QCOMPARE(mina.find(term)[0]["senses"][0]["englishDefinitions"][0], meaning);
    // Compares the whole list, so the number and the order of the definitions are fixed too.
    QCOMPARE(mina.find("迷う")[0]["senses"][0]["englishDefinitions"],
        Json({"to get lost", "to hesitate", "to lose one's way"}));
    // the dictionary has "to turn off (e.g. the light)", which is long for a list
    QCOMPARE(mina.find("切る")[0]["senses"][0]["englishDefinitions"][1], "to turn off");
}

// Provides a main function with a QCoreApplication and without a GUI. As the class with Q_OBJECT
// is defined in a source file, the output of moc has to be included after it.
QTEST_GUILESS_MAIN(TestDevserverWords)
#include "test_devserver_words.moc"
