#include "ai_actions_texts.h"
#include "core/json/codec.h"
#include "data/api/word.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "features/ai/claude/claude_tools.h"
#include "features/ai/openai/strict_tools.h"
#include "features/assistant/prompts/chat_context.h"
#include "features/assistant/reply_phrases.h"
#include "features/assistant/tools/chat_repository.h"
#include "features/assistant/tools/chat_tool.h"
#include "features/assistant/tools/chat_tools.h"
#include "features/assistant/tools/proposed_changes.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"

using namespace std::chrono_literals;

/// Valid and invalid tool calls, for an account with data.
class TestTools : public QObject {
    Q_OBJECT
    DevServer server;
    std::unique_ptr<Learner> learner;

    Session &session() const { return *learner->app->session; }
    /// The result or error that the model gets.
    Json call(const QString &tool, const Json &args) const {
        try {
            return resultOf(session().service<ChatRepository>().lookUp({"c", tool, args}, "en"))
                .result;
        } catch (const ToolError &refusal) { return refusal.what(); }
    }
    QString dictRefOf(const QString &term) const {
        return decodeText(call("lookup_word", {{"term", encode(term)}})["dictRef"]);
    }
    /// Words of the dictionary that the learner doesn't have, each returned once.
    QStringList unsavedWords(int count) {
        QStringList found;
        while (found.size() < count && !rare_.isEmpty())
            if (const QString term = rare_.takeFirst();
                call("lookup_word", {{"term", encode(term)}}).value("source", "") == "dictionary")
                found += term;
        if (found.size() < count) qFatal("The learner has every word");
        return found;
    }
    QStringList rare_{
        "蝙蝠", "鰐", "蟋蟀", "蠍", "鼬", "蜻蛉", "栗鼠", "海豚", "啄木鳥", "蝸牛", "蛞蝓", "烏賊"};
    /// The result of a proposal.
    static ToolResultBlock propose(
        ProposedChanges &changes, const QString &tool, const Json &args) {
        const ToolOutcome outcome = resultOf(changes.propose({"c", tool, args}));
        changes.take(outcome.proposed);
        return outcome.told;
    }

private slots:
    void initTestCase() {
        learner = std::make_unique<Learner>(server, Demo);
        QVERIFY(learner->app->session);
    }

    void bothProvidersAcceptSchemas() {
        for (const ChatToolDef &tool : nativeToolsFor(ChatScopeKind::general)) {
            QCOMPARE(toStrictResponsesTool(tool)["strict"], true);
            QVERIFY(toClaudeTool(tool)["input_schema"].contains("properties"));
        }
    }
    /// Learners read each argument with its label, and flags in words.
    void changesHaveTexts() {
        const QStringList references{"wordId", "wordbookId", "dictRef"};  // shown as what they name
        for (const ChangeTool &tool : changeTools()) {
            QStringList texts = tool.card.about + QStringList{tool.card.text};
            const Json arguments = tool.schemaOfOne()["properties"];
            for (const auto &[key, schema] : arguments.items()) {
                const QString name = QString::fromStdString(key);
                if (references.contains(name)) continue;
                texts += name == "jlptLevel" ? "jlpt" : name;
                if (schema["type"] != "boolean") continue;
                texts += {name + "Yes", name + "No"};
                QVERIFY2(!ReplyPhrases{"en"}.flag(name, true).isEmpty(),
                    qPrintable("ReplyPhrases::flag lacks " + name));
            }
            for (const QString &text : std::as_const(texts))
                QVERIFY2(AiActionsTexts::staticMetaObject.indexOfProperty(text.toUtf8()) >= 0,
                    qPrintable("texts.tsv lacks aiActions." + text));
        }
    }

    void readsLearnerData_data() {
        QTest::addColumn<QString>("tool");
        QTest::addColumn<Json>("args");
        QTest::addColumn<QString>("told");
        const auto row = [](const char *name, const char *tool, const Json &args,
                             const char *told) {
            QTest::newRow(name) << QString(tool) << args << QString(told);
        };
        row("wordbooks", "list_wordbooks", Json::object(), "'owned':true");
        row("words", "list_words", {{"limit", 2}}, "'nextOffset':2");
        row("a sample", "list_words", {{"random", true}, {"limit", 2}}, "'nextOffset':null");
        row("no such reference", "list_wordbook_words", {{"wordbookId", "nowhere"}},
            "'nowhere' is not a known id — call search_words");
        row("a search", "search_words", {{"query", "猫"}}, "'term':'猫'");
        row("an unsafe term", "lookup_word", {{"term", "hello"}},
            "{'found':false,'reason':'Use a short Japanese dictionary term.'}");
        row("an unknown term", "lookup_word", {{"terms", {"ぬぬぬぬ"}}},
            "{'results':[{'query':'ぬぬぬぬ','found':false,'term':'ぬぬぬぬ'}]}");
        row("no terms", "lookup_word", {{"terms", Json::array()}},
            "Missing argument 'terms': pass a list of at least one term.");
        row("too many terms", "lookup_word", {{"terms", std::vector<std::string>(101, "猫")}},
            "At most 100 terms per call");
        row("readings of a kanji", "lookup_word",
            {{"terms", {"猫"}}, {"includeKanjiReadings", true}}, "'kanjiReadings':[{'type':");
        row("idioms", "search_idioms", {{"query", "猫"}}, "'term':'");
        row("idioms of no kind", "search_idioms", {{"type", "joke"}}, "Invalid idiom type");
        row("quizzes", "list_quiz_sessions", {{"limit", 1}}, "'ratedHardOrAgain':");
        row("mistakes", "list_quiz_mistakes", {{"limit", 25}},
            "{'period':'all recorded quiz history','nextOffset':25");
        row("no tool", "delete_everything", Json::object(),
            "UnknownReadOnlyToolError: delete_everything");
    }
    void readsLearnerData() {
        QFETCH(QString, tool);
        QFETCH(Json, args);
        QFETCH(QString, told);
        const QString text = jsonText(call(tool, args)).remove('\\').replace('"', '\'');
        QVERIFY2(text.contains(told), qPrintable(text.left(600)));
    }

    void resolvesReferences() {
        const Json wordbook = call("list_wordbooks", Json::object())["wordbooks"][0];
        QCOMPARE(
            call("list_wordbook_words", {{"wordbookId", wordbook["id"]}, {"limit", 1}})["total"],
            wordbook["wordCount"]);
        const Json quiz = call("list_quiz_sessions", Json::object())["sessions"][0];
        const Json detail = call("get_quiz_session", {{"sessionId", quiz["id"]}, {"limit", 1}});
        QCOMPARE(detail["total"], quiz["total"]);
        QCOMPARE(detail["cards"].size(), 1u);
        const Json word = call("search_words", {{"query", "猫"}})[0];
        QVERIFY(call("get_word_examples", {{"wordId", word["id"]}}).contains("examples"));
    }
    void findsSavedWordsInAnySpelling() {
        for (const auto &[term, saved] : {std::pair{"猫", "猫"}, {"ねこ", "猫"}, {"林檎", "りんご"},
                 {"食べた", "食べる"}, {"友だち", "友達"}, {"風呂", "お風呂"}, {"茶", "お茶"},
                 {"コンピュータ", "コンピューター"}}) {
            const Json found = call("lookup_word", {{"term", term}});
            QCOMPARE(found["source"], "vocab");
            QCOMPARE(found["term"], saved);
        }
    }
    void givesAllWordsOfAForm() {
        for (const auto &[form, words] : {std::pair{"おきます", QStringList{"置く", "起きる"}},
                 {"せんたくします", {"洗濯", "選択"}}, {"きった", {"切る"}}, {"やす(む)", {"休む"}},
                 {"食[た]べる", {"食べる"}}, {"ふられた", {"降る", "振る"}},
                 {"いけ", {"池", "行く"}}}) {
            const Json found = call("lookup_word", {{"term", form}});
            QStringList terms{decodeText(found["term"])};
            for (const Json &other : found.value("otherMatches", Json::array()))
                terms += decodeText(other["term"]);
            for (const QString &word : words) QVERIFY2(terms.contains(word), form);
        }
    }
    /// Rather than 共, 射手, 仕手 and 一手, which sound like these.
    void prefersCommonVerbToRareWord() {
        QStringList wrong;
        for (const auto &[form, word] : {std::pair{"みた", "見る"}, {"いて", "いる"},
                 {"して", "する"}, {"いって", "言う"}, {"かして", "貸す"}, {"降って", "降る"},
                 {"はな", "花"}, {"かき", "柿"}, {"したい", "したい"}, {"しない", "する"},
                 {"しなきゃ", "する"}, {"してた", "する"}, {"きたら", "来る"}, {"みたり", "見る"},
                 {"かってる", "買う"}, {"みすぎ", "見る"}, {"さばき方", "裁く"}, {"しらん", "知る"},
                 {"いけた", "行く"}, {"つかえない", "使う"}, {"いこ", "行く"}, {"まて", "待つ"},
                 {"いいね", "いい"}, {"くるな", "来る"}, {"はなせ", "話す"}, {"いこうよ", "行く"},
                 {"まってて", "待つ"}, {"ないてる", "泣く"}, {"きいた", "聞く"},
                 {"いきたい", "行く"}, {"そっか", "そうか"}, {"つかれた", "疲れる"},
                 {"はいしゃ", "歯医者"}, {"まっちゃ", "抹茶"}, {"かくしあじ", "隠し味"},
                 {"とりい", "鳥居"}, {"おすし", "寿司"}, {"おそうじ", "掃除"}, {"いぬです", "犬"},
                 {"じしんだ", "地震"}, {"かさある", "傘"}, {"かぎかけて", "鍵"},
                 {"おいでよ", "おいで"}, {"してない", "する"}, {"みっつください", "三つ"},
                 {"けがしてる", "怪我"}, {"まえだよ", "前"}, {"なんですか", "何"},
                 {"わたしです", "私"}, {"きょうは", "今日"}, {"つぎは", "次"},
                 {"てんちょうさん", "店長"}, {"おにく", "肉"}, {"ごみだし", "ごみ"},
                 {"にまんえん", "円"}, {"二杯", "杯"}, {"こさ", "濃い"}})
            if (const Json found = call("lookup_word", {{"term", form}})["term"]; found != word)
                wrong += QString("%1: %2").arg(form, QString::fromStdString(found.dump()));
        QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join(", ")));
    }
    /// 金星 is Venus as きんせい, but きんぼし is a victory in sumo.
    void distinguishesReadings() {
        const auto byReading = [&](const char *term) {
            const Json found = call("lookup_word", {{"term", term}});
            QHash<QString, Json> all{{decodeText(found["reading"]), found}};
            for (const Json &other : found.value("otherMatches", Json::array()))
                all[decodeText(other["reading"])] = other;
            return all;
        };
        const auto add = [&](const Json &entry) {
            ProposedChanges changes(session());
            const Json item{{"dictRef", entry["dictRef"]}, {"meaning", "m"}};
            const Json told = propose(changes, "add_word", {{"items", {item}}}).result["items"][0];
            return told.contains("error") ? decodeText(told["error"])
                                          : resultOf(changes.apply("en", [] { return true; }));
        };
        QVERIFY(add(byReading("金星")["きんせい"]).contains("✓ 金星(きんせい)"));

        const auto now = byReading("金星");
        QCOMPARE(now["きんせい"]["source"], "vocab");
        QCOMPARE(now["きんぼし"]["source"], "dictionary");
        QVERIFY(add(now["きんせい"]).contains("already saved"));
        const Json victory = call("lookup_word", {{"term", "きんぼし"}});
        QCOMPARE(victory["term"], "金星");
        QCOMPARE(victory["source"], "dictionary");
        QVERIFY(add(victory).contains("✓ 金星(きんぼし)"));

        // what the learner has deleted since can be added again
        const QString venus = decodeText(now["きんせい"]["wordRef"]);
        resultOf(session().service<WordRepository>().remove(
            session().service<ChatRepository>().named(venus).id));
        QVERIFY(add(byReading("金星")["きんせい"]).contains("✓ 金星(きんせい)"));
    }

    void rejectsInvalidChanges_data() {
        QTest::addColumn<QString>("tool");
        QTest::addColumn<Json>("args");
        QTest::addColumn<QString>("why");
        const auto row = [](const char *tool, const Json &args, const char *why) {
            QTest::newRow(why) << QString(tool) << args << QString(why);
        };
        row("remove_word_from_wordbook", {{"wordId", "a"}},
            "Unavailable action \"remove_word_from_wordbook\": not one of the write tools.");
        row("create_wordbook", {{"name", "a"}, {"colour", "red"}},
            "Unknown argument \"colour\": call create_wordbook again with only the arguments in "
            "its schema.");
        row("create_wordbook", {{"description", "a"}},
            "Missing argument \"name\": call create_wordbook again with it set.");
        row("create_wordbook", {{"name", std::string(51, 'a')}},
            "Invalid argument \"name\": must be a non-empty string of at most 50 characters. Call "
            "create_wordbook again with a corrected value.");
        row("edit_word", {{"wordId", "a"}, {"jlptLevel", 6}},
            "Invalid argument \"jlptLevel\": must be an integer from 1 to 5. Call edit_word again "
            "with a corrected value.");
        row("edit_word", {{"wordId", "a"}, {"reading", "inu"}},
            "Invalid argument \"reading\": must be in kana.");
        row("add_word", {{"items", Json::array()}},
            "Missing argument \"items\": pass a list of at least one item.");
        row("edit_word", {{"wordId", "@0"}, {"meaning", "a"}},
            "Invalid \"wordId\": no add_word was proposed as @0 in this turn.");
        row("set_mastered", {{"wordIds", {"nowhere"}}, {"mastered", true}},
            "UnresolvedRefError: \"nowhere\" is not a known id");
    }
    void rejectsInvalidChanges() {
        QFETCH(QString, tool);
        QFETCH(Json, args);
        QFETCH(QString, why);
        ProposedChanges changes(session());
        const ToolResultBlock told = propose(changes, tool, args);
        const QString text = told.error.value_or(
            told.result.is_null() ? "" : QString::fromStdString(told.result["items"][0]["error"]));
        QVERIFY2(text.startsWith("Not queued: " + why), qPrintable(text));
        QVERIFY(changes.isEmpty() && !told.proposed);
    }

    void proposesNothingThatIsDoneAlready() {
        const Json cat = call("search_words", {{"query", "猫"}})[0]["id"],
                   dog = call("search_words", {{"query", "犬"}})[0]["id"];
        ProposedChanges first(session()), second(session());
        propose(first, "create_wordbook", {{"name", "Pets"}});
        propose(first, "add_word_to_wordbook", {{"wordIds", {cat}}, {"wordbookId", "@0"}});
        const Json mastered{{"wordIds", {dog}}, {"mastered", true}};
        propose(first, "set_mastered", mastered);
        resultOf(first.apply("en", [] { return true; }));
        const Json pets = call("list_wordbooks", {{"query", "Pets"}})["wordbooks"][0]["id"];
        const Json told =
            propose(second, "add_word_to_wordbook", {{"wordIds", {cat, dog}}, {"wordbookId", pets}})
                .result["items"];
        QCOMPARE(told[0]["error"], "Not queued: \"猫\" is already in the wordbook \"Pets\".");
        QCOMPARE(told[1]["ref"], "@0");
        QCOMPARE(propose(second, "set_mastered", mastered).result["items"][0]["error"],
            "Not queued: \"犬\" is mastered already.");
    }

    /// The model can add to it instead.
    void namesExistingWordbook() {
        for (const char *name : {"Old Mistakes", "Mistakes", "New Mistakes"})
            resultOf(session().service<WordbookRepository>().create({.name = name}));
        ProposedChanges changes(session());
        const QString why =
            propose(changes, "create_wordbook", {{"name", " Mistakes "}}).error.value_or("");
        const Json found = call("list_wordbooks", {{"query", "Mistakes"}})["wordbooks"][0];
        QVERIFY2(why.contains("use " + decodeText(found["id"]) + " as"), qPrintable(why));
        QVERIFY(changes.isEmpty());
    }

    /// A new wordbook, two new words in it, and an existing one.
    void appliesDependentChanges() {
        const QString saved = decodeText(call("search_words", {{"query", "猫"}})[0]["id"]);
        const auto fill = [&](ProposedChanges &changes, const char *name, const QString &first,
                              const QString &second) {
            QCOMPARE(propose(changes, "create_wordbook", {{"name", name}}).result["ref"], "@0");
            const Json words = propose(changes, "add_word",
                {{"items",
                    {{{"dictRef", encode(dictRefOf(first))}, {"meaning", "a"},
                         {"wordbookId", "@0"}},
                        {{"dictRef", encode(dictRefOf(second))}, {"meaning", "b"}}}}})
                                   .result;
            QCOMPARE(words["items"], (Json{{{"ref", "@1"}}, {{"ref", "@2"}}}));
            QVERIFY(propose(changes, "add_word_to_wordbook",
                {{"wordIds", {"@2", encode(saved)}}, {"wordbookId", "@0"}})
                    .proposed);
        };
        auto &wordbooks = session().service<WordbookRepository>();
        const auto named = [&](const char *name) {
            for (const WordbookResponse &wordbook : resultOf(wordbooks.owned()).wordbooks)
                if (wordbook.name == name) return resultOf(wordbooks.get(wordbook.id)).wordCount;
            return -1;
        };
        const auto unknown = unsavedWords(4);
        ProposedChanges refused(session());
        fill(refused, "Nothing", unknown[0], unknown[1]);
        refused.select(0, false);
        QCOMPARE(refused.selectedCount(), 1);  // the word that needs no wordbook
        refused.select(0, true);
        QCOMPARE(refused.selectedCount(), 5);  // selecting it again restores the others
        refused.select(0, false);
        const QString report = resultOf(refused.apply("en", [] { return true; }));
        QVERIFY2(report.startsWith("Completed 1 · Failed 0 · Not run 4\n– Nothing\n"),
            qPrintable(report));
        QCOMPARE(named("Nothing"), -1);

        ProposedChanges wanted(session());
        fill(wanted, "Often wrong", unknown[2], unknown[3]);
        QSignalSpy settled(&wanted, &ProposedChanges::settled);
        const QString done = resultOf(wanted.apply("en", [] { return true; }));
        QVERIFY2(done.startsWith("Completed 5 · Failed 0 · Not run 0\n✓ Often wrong\n"),
            qPrintable(done));
        const QRegularExpression reading(
            "\n✓ " + unknown[2] + "\\([ぁ-ん]+\\) · .*a · Often wrong\n");
        QVERIFY2(done.contains(reading), qPrintable(done));
        QCOMPARE(settled.count(), 5);
        QCOMPARE(named("Often wrong"), 3);
    }
    /// Each word is in its wordbook before the next one, in case the program is killed.
    void completesChangesWithoutWindow() {
        ProposedChanges changes(session());
        propose(changes, "create_wordbook", {{"name", "Closed"}});
        Json items;
        for (const QString &term : unsavedWords(3))
            items.push_back(
                {{"dictRef", encode(dictRefOf(term))}, {"meaning", "a"}, {"wordbookId", "@0"}});
        propose(changes, "add_word", {{"items", items}});
        server.injectFault({.method = "POST", .delay = 100ms});
        QList<size_t> filed;
        connect(&changes, &ProposedChanges::settled, this, [&] {
            filed += server
                         .rows(
                             "select 1 from wordbookWords where wordbookId = (select id from "
                             "wordbooks where name = 'Closed')")
                         .size();
        });
        std::optional<Task<QString>> applying;
        QTimer::singleShot(0, this, [&] {
            applying = changes.apply("en", [] { return true; });
            learner->window.close();
        });
        QTimer::singleShot(20s, &changes, [] { QCoreApplication::exit(1); });
        QCOMPARE(QGuiApplication::exec(), 0);
        server.clearFaults();
        learner->window.show();
        QCOMPARE(filed, (QList<size_t>{0, 1, 2, 3}));
        QVERIFY(applying->settled());
    }
    /// The conversation still has the reference to the original.
    void editsCopyOfSharedWord() {
        server.rows(
            "insert into words (id, userId, dictionaryEntryId, term, reading, meaning, createdAt, "
            "updatedAt) select 'theirs', userId, 'e', '語九', 'ごく', 'theirs', now(), now() from "
            "wordbooks where name = '여행 일본어'");
        server.rows(
            "insert into wordbookWords select newId(), id, 'theirs', now() from wordbooks where "
            "name = '여행 일본어'");
        const Json word = call("search_words", {{"query", "語九"}})[0]["id"];
        const auto apply = [&](const char *tool, const Json &args) {
            ProposedChanges changes(session());
            propose(changes, "create_wordbook", {{"name", tool}});
            propose(changes, tool, args);
            return resultOf(changes.apply("en", [] { return true; }));
        };
        for (const QString &report :
            {apply("add_word_to_wordbook", {{"wordIds", {word}}, {"wordbookId", "@0"}}),
                apply("edit_word", {{"wordId", word}, {"reading", " ごきゅう "}})})
            QVERIFY2(report.startsWith("Completed 2 · Failed 0"), qPrintable(report));
        QCOMPARE(call("search_words", {{"query", "語九"}})[0]["reading"], "ごきゅう");
    }
    void reportsFailedChanges() {
        ProposedChanges changes(session());
        propose(changes, "create_wordbook", {{"name", "Lost"}});
        const QString word = unsavedWords(1)[0];
        propose(changes, "add_word",
            {{"items",
                {{{"dictRef", encode(dictRefOf(word))}, {"meaning", "a"}, {"wordbookId", "@0"}}}}});
        server.injectFault({.method = "POST", .path = "/v1/wordbooks", .status = 500});
        const QString report = resultOf(changes.apply("ko", [] { return true; }));
        server.clearFaults();
        QVERIFY2(report.startsWith("완료 0 · 실패 1 · 미실행 1\n! Lost (서버에 문제가 있어요."),
            qPrintable(report));

        ProposedChanges again(session());
        for (int i = 0; i < 2; ++i) propose(again, "create_wordbook", {{"name", "Twins"}});
        QCOMPARE(resultOf(again.apply("en", [] { return true; })),
            "Completed 1 · Failed 1 · Not run 0\n✓ Twins\n! Twins (a wordbook with this name "
            "already "
            "exists)");
    }
    void filesWordsThatWereAddedMeanwhile() {
        const QStringList terms = unsavedWords(2);
        const auto item = [&](const QString &term) {
            return Json{{"dictRef", encode(dictRefOf(term))}, {"meaning", "a"}};
        };
        ProposedChanges changes(session()), byHand(session());
        propose(changes, "create_wordbook", {{"name", "Late"}});
        Json filed = item(terms[0]);
        filed["wordbookId"] = "@0";
        propose(changes, "add_word", {{"items", {filed, item(terms[1])}}});
        propose(changes, "add_word_to_wordbook", {{"wordIds", {"@2"}}, {"wordbookId", "@0"}});
        propose(byHand, "add_word", {{"items", {item(terms[0]), item(terms[1])}}});
        resultOf(byHand.apply("en", [] { return true; }));
        const QString report = resultOf(changes.apply("en", [] { return true; }));
        QVERIFY2(report.startsWith("Completed 3 · Failed 1"), qPrintable(report));
        const QRegularExpression keptMeaning(
            "\n✓ " + terms[0] + "\\([ぁ-ん]+\\) · Late \\(this word is already in your words\\)\n");
        QVERIFY2(report.contains(keptMeaning), qPrintable(report));
        QVERIFY2(report.contains("! " + terms[1]), qPrintable(report));
        QCOMPARE(server
                     .rows("select 1 from wordbookWords where wordbookId = (select id from "
                           "wordbooks where name = 'Late')")
                     .size(),
            2u);
    }
    /// The learner has added it since the proposal. A newer word sounds like both.
    void filesWordInAnotherSpelling() {
        server.rows("delete from words where reading = 'つける'");
        std::list<ProposedChanges> all;
        for (const char *term : {"付ける", "漬ける", "着ける"}) {
            ProposedChanges &changes = all.emplace_back(session());
            propose(changes, "create_wordbook", {{"name", term}});
            const Json item{
                {"dictRef", encode(dictRefOf(term))}, {"meaning", "a"}, {"wordbookId", "@0"}};
            propose(changes, "add_word", {{"items", {item}}});
        }
        for (ProposedChanges &changes : all) resultOf(changes.apply("en", [] { return true; }));
        const auto filed = server.rows(
            "select term from words join wordbookWords on wordId = words.id where wordbookId = "
            "(select id from wordbooks where name = '着ける')");
        QCOMPARE(filed.size(), 1u);
        QCOMPARE(filed[0]["term"], "付ける");
    }
    /// Both the word and the deletion of its wordbook are the learner's.
    void addsNothingIfWordExistsAndWordbookIsGone() {
        auto &wordbooks = session().service<WordbookRepository>();
        const QString wordbook = resultOf(wordbooks.create({.name = "Short-lived"})).id;
        const Json ref = call("list_wordbooks", {{"query", "Short-lived"}})["wordbooks"][0]["id"];
        Json item{{"dictRef", encode(dictRefOf(unsavedWords(1)[0]))}, {"meaning", "a"}};
        ProposedChanges changes(session()), byHand(session());
        propose(byHand, "add_word", {{"items", {item}}});
        item["wordbookId"] = ref;
        propose(changes, "add_word", {{"items", {item}}});
        resultOf(byHand.apply("en", [] { return true; }));
        resultOf(wordbooks.remove(wordbook));
        const QString report = resultOf(changes.apply("en", [] { return true; }));
        QVERIFY2(
            report.endsWith("(it was deleted, or isn't shared at the moment)"), qPrintable(report));
    }
    /// Changes whose response was lost don't count as failures.
    void detectsAppliedChangesAfterLostResponse() {
        const Json cat = call("search_words", {{"query", "猫"}})[0]["id"];
        const auto apply = [&] {
            ProposedChanges changes(session());
            propose(changes, "create_wordbook", {{"name", "Unheard"}});
            propose(changes, "edit_word", {{"wordId", cat}, {"jlptLevel", 3}});
            propose(changes, "add_word_to_wordbook", {{"wordIds", {cat}}, {"wordbookId", "@0"}});
            return resultOf(changes.apply("en", [] { return true; }));
        };
        for (const char *method : {"POST", "PUT", "PATCH"})
            server.injectFault({.method = method, .drop = dev::Fault::AfterWork, .times = 1});
        const QString heard = apply();
        server.clearFaults();
        QVERIFY2(heard.startsWith("Completed 3 · Failed 0 · Not run 0\n"), qPrintable(heard));

        ProposedChanges changes(session());
        propose(changes, "edit_word", {{"wordId", cat}, {"jlptLevel", 2}});
        server.injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork});
        const QString unheard = resultOf(changes.apply("en", [] { return true; }));
        server.clearFaults();
        QCOMPARE(unheard.section(';', 0, 0),
            "Completed 0 · Failed 0 · Not run 0 · To check 1\n? 猫 · N2 (no answer came");
    }

    /// The learner adds the word before the decision.
    void leavesWordThatWasAddedSinceTheProposal() {
        const QString term = unsavedWords(1)[0];
        const auto propose = [&](ProposedChanges &changes, const char *meaning) {
            this->propose(changes, "add_word",
                {{"items", {{{"dictRef", encode(dictRefOf(term))}, {"meaning", meaning}}}}});
        };
        ProposedChanges changes(session()), own(session());
        propose(changes, "theirs");
        this->propose(changes, "edit_word", {{"wordId", "@0"}, {"meaning", "also theirs"}});
        propose(own, "mine");
        QVERIFY(resultOf(own.apply("en", [] { return true; })).startsWith("Completed 1"));
        const QString report = resultOf(changes.apply("en", [] { return true; }));
        QVERIFY2(report.startsWith("Completed 0 · Failed 2"), qPrintable(report));
    }
    void leavesWhatWasChangedSinceTheProposal() {
        const Json cat = call("search_words", {{"query", "猫"}})[0]["id"];
        ProposedChanges changes(session());
        propose(changes, "set_mastered", {{"wordIds", {cat}}, {"mastered", true}});
        propose(changes, "edit_word", {{"wordId", cat}, {"meaning", "a cat"}});
        propose(changes, "edit_word", {{"wordId", cat}, {"reading", "ねこ"}});
        server.rows("update words set meaning = 'tomcat', meaningKo = null where term = '猫'");
        const QString report = resultOf(changes.apply("en", [] { return true; }));
        QVERIFY2(report.startsWith("Completed 2 · Failed 1 · Not run 0\n") &&
                report.contains("! 猫 · a cat (it was changed"),
            qPrintable(report));
    }

    /// The language of the interface was changed between the proposal and the decision.
    void editsMeaningInTheLanguageOfTheProposal() {
        const Json cat = call("search_words", {{"query", "猫"}})[0]["id"];
        server.rows("update words set meaning = 'cat', meaningKo = '고양이' where term = '猫'");
        learner->app->texts.setLocale(AppLocale::ko);
        ProposedChanges changes(session());
        propose(changes, "edit_word", {{"wordId", cat}, {"meaning", "야옹이"}});
        learner->app->texts.setLocale(AppLocale::en);
        const QString report = resultOf(changes.apply("en", [] { return true; }));
        QVERIFY2(report.startsWith("Completed 1"), qPrintable(report));
        const auto edited = server.rows("select meaning from words where meaningKo = '야옹이'");
        QCOMPARE(edited.size(), 1u);
        QCOMPARE(edited[0]["meaning"], "cat");
    }

    void addsMeaningInTheLanguageOfTheInterface_data() {
        QTest::addColumn<QString>("term");
        QTest::addColumn<QString>("given");
        QTest::addColumn<QString>("meanings");
        QTest::newRow("of the dictionary") << "白鳥" << "" << "swan (Cygnus spp.)|백조";
        QTest::newRow("of the model") << "麒麟" << "long neck" << "기린, long neck";
        QTest::newRow("already Korean") << "海豹" << "귀여운 바다표범" << "귀여운 바다표범";
    }
    /// The learner reads Korean, and has asked for a reply in English.
    void addsMeaningInTheLanguageOfTheInterface() {
        QFETCH(QString, term);
        QFETCH(QString, given);
        const Json found = call("lookup_word", {{"term", encode(term)}});
        const Json meaning = given.isEmpty() ? found["meaning"] : encode(given);
        learner->app->texts.setLocale(AppLocale::ko);
        ProposedChanges changes(session());
        propose(changes, "add_word",
            {{"items", {{{"dictRef", found["dictRef"]}, {"meaning", meaning}}}}});
        const QString report = resultOf(changes.apply("en", [] { return true; }));
        learner->app->texts.setLocale(AppLocale::en);
        QVERIFY2(report.startsWith("Completed 1"), qPrintable(report));
        const Json added = server.rows(
            "select meaning || coalesce('|' || meaningKo, '') as meanings from words where term = "
            ":term and userId = (select id from accounts where email = 'demo@example.com')",
            {{"term", encode(term)}})[0];
        QTEST(decodeText(added["meanings"]), "meanings");
    }

    void reportsChangesLikeTheirCards() {
        ProposedChanges changes(session());
        const Json cat = call("search_words", {{"query", "猫"}})[0]["id"];
        server.rows("delete from mastered");
        propose(changes, "set_mastered", {{"wordIds", {cat}}, {"mastered", true}});
        propose(changes, "edit_word", {{"wordId", cat}, {"jlptLevel", 2}});
        const Json lemon = call("search_words", {{"query", "レモン"}})[0]["id"];
        propose(changes, "edit_word", {{"wordId", lemon}, {"reading", "レモン"}, {"jlptLevel", 2}});
        QCOMPARE(resultOf(changes.apply("en", [] { return true; })),
            "Completed 3 · Failed 0 · Not run 0\n✓ 猫 · Mastered\n✓ 猫 · N2\n✓ レモン · N2");
    }

    void describesScope() {
        const WordResponse cat =
            resultOf(session().service<WordRepository>().search("猫")).words[0];
        const QString block = resultOf(scopeBlock(session(), WordScope{cat.id}));
        QVERIFY2(block.startsWith("CURRENT WORD: id=" + cat.id.left(8) + ", 猫(ねこ) — "),
            qPrintable(block));
        QVERIFY(resultOf(scopeBlock(session(), GeneralScope())).startsWith("WORDBOOK LIST ("));
        QCOMPARE(resultOf(scopeBlock(session(), WordScope{"nowhere"})),
            "SCOPE: context unavailable — ask the user to restate which word or wordbook they "
            "mean.");
        QCOMPARE(resultOf(titleForScope(session(), WordScope{cat.id})), "猫");
        // The first card of a day has no session on the server yet.
        const ChatScope card =
            QuizScope{.sessionId = "quiz", .wordId = cat.id, .studyDate = "2020-01-01"};
        QVERIFY(resultOf(resolveScope(session(), card)) == card);
        resultOf(bindContext(session(), "quiz:" + cat.id, card));
    }
};
QTEST_MAIN(TestTools)
#include "test_tools.moc"
