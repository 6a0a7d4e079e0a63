#include "chat_repository.h"
#include "core/json/codec.h"
#include "data/api/ai_api.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/reference_repositories.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/assistant/quiz_summary.h"
#include "domain/practice/jlpt_level.h"
#include "domain/scan/lookup_gate.h"
#include "scope_blocks.h"
#include "session.h"

namespace {

constexpr int ofWord = 40, ofSentence = 120;

Json shortly(const QString &text, int most = ofWord) {
    return encode(sanitizeForPrompt(text, most));
}
Json shortly(const std::optional<QString> &text, int most) {
    return text ? shortly(*text, most) : Json();
}

QString textIn(const Json &args, const char *name) {
    return decode<std::optional<QString>>(args.value(name, Json())).value_or("");
}
bool isSet(const Json &args, const char *flag) { return args.value(flag, Json()) == true; }
int limitIn(const Json &args, int most = 100) {
    const Json limit = args.value("limit", Json());
    return limit.is_number_integer() ? int(std::clamp<qint64>(limit, 1, most)) : most;
}
int offsetIn(const Json &args) {
    const Json offset = args.value("offset", Json());
    return offset.is_number_integer() ? int(std::clamp<qint64>(offset, 0, 1'000'000'000)) : 0;
}
Json nextAfter(qsizetype read, qsizetype total) { return read < total ? Json(read) : Json(); }

QString meaningIn(const DictionaryResult &entry, const QString &language) {
    if (entry.senses.isEmpty()) return {};
    const auto korean = entry.senses[0].koreanDefinitions.value_or(QStringList());
    return QStringList(
        (language == "ko" && !korean.isEmpty() ? korean : entry.senses[0].englishDefinitions)
            .mid(0, 3))
        .join(", ");
}

DictionaryEvidence evidenceOf(
    const QString &entryId, const QString &term, const QString &reading, bool saved = false) {
    DictionaryEvidence evidence;
    evidence.dictionaryEntryId = entryId;
    evidence.term = term;
    evidence.reading = reading;
    evidence.fromSavedWord = saved;
    return evidence;
}

const char *nameOf(QuizAnswerOutcome outcome) {
    return std::array{"correct", "incorrect", "selfRated", "unknown"}[size_t(outcome)];
}

Json quizCard(const QuizHistoryCardResponse &card) {
    const QuizMiss outcome = quizHistorySummaryCard(card);
    const bool correct = card.quality == 3 || card.quality == 4;
    Json json{{"term", shortly(card.word.term)},
        {"meaning", shortly(card.word.meaning, ofSentence)}, {"cardType", encode(outcome.cardKind)},
        {"rating", encode(ratingWord(card.quality))},
        {"outcome", correct ? "correct" : "incorrect"}, {"correct", correct},
        {"answerOutcome", nameOf(outcome.outcome)}};
    if (!card.snapshot) return json;
    if (const auto &example = card.snapshot->example)
        json.update({{"picked", encode(example->picked)},
            {"question", shortly(example->sentence, ofSentence)},
            {"answer", encode(example->answer)}, {"choices", encode(example->choices)}});
    if (const auto &writing = card.snapshot->writing)
        json.update(
            {{"recognized", encode(writing->recognized)}, {"answer", encode(writing->answer)}});
    return json;
}

}  // namespace

Task<ToolAnswer> ChatRepository::lookUp(ToolCall call, QString language) {
    using Tool = Task<Json> (ChatRepository::*)(Asked);
    static const QHash<QString, Tool> tools{
        {"list_wordbooks", &ChatRepository::listWordbooks},
        {"list_words", &ChatRepository::listWords},
        {"list_wordbook_words", &ChatRepository::listWordbookWords},
        {"search_words", &ChatRepository::searchWords},
        {"search_idioms", &ChatRepository::searchIdioms},
        {"lookup_word", &ChatRepository::lookUpWords},
        {"get_word_examples", &ChatRepository::getWordExamples},
        {"list_quiz_sessions", &ChatRepository::listQuizSessions},
        {"list_quiz_mistakes", &ChatRepository::listQuizMistakes},
        {"get_quiz_session", &ChatRepository::getQuizSession},
    };
    const Tool tool = tools.value(call.name);
    if (!tool) throw ToolRefusal("UnknownReadOnlyToolError: " + call.name);
    const Asked asked{call.input, language, std::make_shared<QList<DictionaryEvidence>>()};
    const Json result = co_await (this->*tool)(asked);
    co_return {result, *asked.evidence};
}

std::optional<LookedUpEntry> ChatRepository::lookedUp(const QString &dictRef) const {
    const auto found = lookups_.find(dictRef);
    return found == lookups_.end() ? std::nullopt : std::optional(*found);
}

QString ChatRepository::wordRef(const WordResponse &word) {
    if (!word.dictionaryEntryId.isEmpty() && !word.term.trimmed().isEmpty())
        evidence_[word.id] = evidenceOf(word.dictionaryEntryId, word.term, word.reading, true);
    return refs.ref(word.id, word.dictionaryEntryId);
}

Json ChatRepository::compactWord(const WordResponse &word) {
    Json json{{"id", encode(wordRef(word))}, {"term", shortly(word.term)}};
    if (!word.reading.isEmpty() && word.reading != word.term)
        json["reading"] = shortly(word.reading);
    json["meaning"] = shortly(word.meaning);
    return json;
}

Json ChatRepository::wordPage(const WordListResponse &words, int offset) {
    Json rows = Json::array();
    for (const WordResponse &word : words.words) rows.push_back(compactWord(word));
    return {{"total", words.totalCount},
        {"nextOffset", nextAfter(offset + words.words.size(), words.totalCount)}, {"words", rows}};
}

Task<Json> ChatRepository::listWords(Asked asked) {
    auto &words = session_.the<WordRepository>();
    const int limit = limitIn(asked.args), offset = offsetIn(asked.args);
    if (!isSet(asked.args, "random"))
        co_return wordPage(
            co_await words.list(WordListScope::all, WordSort::newest, limit, offset), offset);
    Json sample = wordPage(co_await words.random(limit), 0);
    sample["nextOffset"] = nullptr;
    co_return sample;
}

Task<Json> ChatRepository::searchWords(Asked asked) {
    auto &words = session_.the<WordRepository>();
    const QString query = textIn(asked.args, "query");
    const int limit = limitIn(asked.args);
    const auto found = query.trimmed().isEmpty()
        ? words.list(WordListScope::all, WordSort::newest, limit)
        : words.search(query);
    const QList<WordResponse> all = (co_await found).words;
    Json rows = Json::array();
    for (const WordResponse &word : all.first(std::min<qsizetype>(all.size(), limit)))
        rows.push_back(compactWord(word));
    co_return rows;
}

/// Those of others stand first, and a wordbook that is both counts as the learner's own.
Task<Json> ChatRepository::listWordbooks(Asked asked) {
    auto &wordbooks = session_.the<WordbookRepository>();
    const auto own = wordbooks.owned(), subscribed = wordbooks.subscribed();
    QList<WordbookResponse> all = (co_await subscribed).wordbooks;
    for (const WordbookResponse &wordbook : (co_await own).wordbooks) {
        const auto known = std::ranges::find(all, wordbook.id, &WordbookResponse::id);
        if (known == all.end()) all += wordbook;
        else *known = wordbook;
    }
    const QString query = textIn(asked.args, "query").trimmed().toLower();
    all.removeIf(
        [&](const WordbookResponse &wordbook) { return !wordbook.name.toLower().contains(query); });
    const int offset = offsetIn(asked.args);
    const auto page = all.mid(offset, limitIn(asked.args));
    Json rows = Json::array();
    for (const WordbookResponse &wordbook : page)
        rows.push_back({{"id", encode(refs.ref(wordbook.id))}, {"name", shortly(wordbook.name)},
            {"wordCount", wordbook.wordCount}, {"owned", wordbook.userId == session_.userId}});
    co_return Json{{"total", all.size()},
        {"nextOffset", nextAfter(offset + page.size(), all.size())}, {"wordbooks", rows}};
}

Task<Json> ChatRepository::listWordbookWords(Asked asked) {
    const QString ref = textIn(asked.args, "wordbookId");
    const auto wordbook = refs.resolve(ref);
    if (!wordbook) throw UnresolvedRefError(ref);
    const int limit = limitIn(asked.args), offset = offsetIn(asked.args);
    WordListResponse words =
        co_await session_.the<WordbookRepository>().words(wordbook->id, limit, offset);
    words.words = words.words.mid(0, limit);
    co_return wordPage(words, offset);
}

Task<Json> ChatRepository::searchIdioms(Asked asked) {
    const QString type = textIn(asked.args, "type"), ref = textIn(asked.args, "ref"),
                  query = textIn(asked.args, "query");
    const int most =
        asked.args.value("limit", Json()).is_number_integer() ? limitIn(asked.args, 10) : 5;
    if (!type.isEmpty() && !QStringList{"kanyouku", "kotowaza", "yojijukugo"}.contains(type))
        throw ToolRefusal("Invalid idiom type");
    QList<IdiomResponse> idioms;
    if (!ref.isEmpty()) {
        const auto entry = refs.resolve(ref);
        if (!entry || entry->dictionaryEntryId.value_or("").isEmpty())
            throw UnresolvedRefError(ref);
        idioms = (co_await session_.the<WordRepository>().idioms(*entry->dictionaryEntryId)).idioms;
    } else {
        if (query.trimmed().isEmpty() || query.size() > 30)
            throw ToolRefusal("ref or short query required");
        idioms =
            (co_await IdiomRepository(session_.api).browse(most, 0, query, ifAny(type))).idioms;
    }
    Json rows = Json::array();
    for (const IdiomResponse &idiom : idioms)
        if ((type.isEmpty() || idiom.type == type) && int(rows.size()) < most)
            rows.push_back({{"term", encode(idiom.term)}, {"reading", encode(idiom.reading)},
                {"meaning", encode(idiom.meaning)}, {"type", encode(idiom.type)}});
    co_return rows;
}

Task<Json> ChatRepository::lookUpWords(Asked asked) {
    if (!asked.args.contains("terms"))
        co_return co_await lookUpWord(asked, textIn(asked.args, "term"));
    const Json terms = asked.args["terms"];
    if (!terms.is_array() || terms.empty())
        throw ToolRefusal("Missing argument \"terms\": pass a list of at least one term.");
    if (terms.size() > 100)
        throw ToolRefusal(
            "At most 100 terms per call: look up the rest in another lookup_word call.");
    Json results = Json::array();
    for (const Json &term : terms) {
        const QString text = term.is_string() ? decodeText(term) : QString();
        Json result{{"query", term}};
        result.update(co_await lookUpWord(asked, text));
        if (isSet(asked.args, "includeKanjiReadings") && text.size() == 1 && isKanji(text[0]))
            result.update(co_await kanjiReadings(text, asked.language));
        results.push_back(result);
    }
    co_return Json{{"results", results}};
}

/// The learner's own word says more than the dictionary, however the model asked for it.
Task<Json> ChatRepository::lookUpWord(Asked asked, QString term) {
    if (!isLookupSafeTerm(term))
        co_return Json{{"found", false}, {"reason", "Use a short Japanese dictionary term."}};
    auto &words = session_.the<WordRepository>();
    const QList<WordResponse> own = (co_await words.search(term)).words;
    const auto same = std::ranges::find(own, term, &WordResponse::term);
    if (same != own.end()) co_return answerWith(*same, asked);

    const auto entries = (co_await DictionaryRepository(session_.api).lookup(term)).data;
    if (entries.isEmpty()) co_return Json{{"found", false}, {"term", encode(term)}};
    const DictionaryResult entry = entries[0];
    const QString headword =
        entry.japanese.isEmpty() ? term : entry.japanese[0].word.value_or(term);
    const auto saved = [&](const WordResponse &word) {
        return word.term == headword || (entry.id && word.dictionaryEntryId == *entry.id);
    };
    QList<WordResponse> alike = own;
    if (headword != term && std::ranges::none_of(alike, saved))
        alike = (co_await words.search(headword)).words;
    const auto known = std::ranges::find_if(alike, saved);
    co_return known != alike.end() ? answerWith(*known, asked) : answerWith(entry, term, asked);
}

Json ChatRepository::answerWith(const WordResponse &saved, const Asked &asked) {
    const QString ref = wordRef(saved),
                  dictRef = refs.ref(saved.dictionaryEntryId, saved.dictionaryEntryId);
    lookups_[dictRef] = {saved.dictionaryEntryId, saved.jlptLevel, saved.reading,
        saved.userId == session_.userId ? std::optional(ref) : std::nullopt, saved.term};
    if (const auto seen = evidence_.value(saved.id);
        !seen.dictionaryEntryId.isEmpty() && seen.dictionaryEntryId == saved.dictionaryEntryId) {
        if (!evidence_.contains(saved.dictionaryEntryId)) evidence_[saved.dictionaryEntryId] = seen;
        *asked.evidence += seen;
    }
    return {{"wordRef", encode(ref)}, {"dictRef", encode(dictRef)}, {"found", true},
        {"source", "vocab"}, {"term", encode(saved.term)}, {"reading", encode(saved.reading)},
        {"meaning", encode(saved.meaning)}};
}

Json ChatRepository::answerWith(
    const DictionaryResult &found, const QString &term, const Asked &asked) {
    const JapaneseForm form = found.japanese.value(0);
    const QString headword = form.word.value_or(term), meaning = meaningIn(found, asked.language),
                  id = found.id.value_or("");
    Json answer = Json::object();
    if (!id.isEmpty()) {
        const QString dictRef = refs.ref(id, id);
        answer["dictRef"] = encode(dictRef);
        lookups_[dictRef] = {id, parseJlpt(found.jlpt), form.reading,
            lookups_.value(dictRef).savedWordRef, headword};
        const QString label =
            form.word.value_or("").trimmed().isEmpty() ? form.reading : *form.word;
        if (!label.trimmed().isEmpty()) {
            DictionaryEvidence evidence = evidence_[id] = evidenceOf(id, label, form.reading);
            evidence.meaning = ifAny(meaning);
            *asked.evidence += evidence;
        }
    }
    answer.update({{"found", true}, {"source", "dictionary"}, {"term", encode(headword)},
        {"reading", encode(form.reading)}, {"meaning", encode(meaning)}});
    return answer;
}

Task<Json> ChatRepository::kanjiReadings(QString kanji, QString language) {
    Json readings = Json::array();
    try {
        for (const KanjiReadingResponse &each :
            (co_await KanjiRepository(session_.api).lookup(kanji, language)).readings)
            readings.push_back(
                {{"type", encode(each.readingType)}, {"reading", encode(each.reading)}});
    } catch (const std::exception &) { co_return Json::object(); }
    co_return Json{{"kanjiReadings", readings}};
}

Task<Json> ChatRepository::getWordExamples(Asked asked) {
    const QString dictRef = textIn(asked.args, "dictRef"),
                  ref = dictRef.isEmpty() ? textIn(asked.args, "wordId") : dictRef;
    const auto entry = refs.resolve(ref);
    if (!entry) throw UnresolvedRefError(ref);
    const QString entryId = entry->dictionaryEntryId.value_or("");
    if (entryId.isEmpty())
        co_return Json{{"found", false}, {"reason", "no dictionary entry for this word"}};
    const auto examples =
        (co_await session_.the<WordRepository>().examples(entryId)).examples.mid(0, 5);

    DictionaryEvidence evidence = evidence_.value(entry->id);
    Json rows = Json::array();
    for (const WordExampleResponse &example : examples) {
        rows.push_back({{"sentenceJa", shortly(example.sentenceJa, ofSentence)},
            {"sentenceReading", shortly(example.sentenceReading, ofSentence)},
            {"sentenceMeaning", shortly(example.sentenceMeaning, ofSentence)}});
        const bool fits = !example.id.isEmpty() && example.dictionaryEntryId == entryId &&
            !example.sentenceJa.trimmed().isEmpty();
        const bool met = std::ranges::find(evidence.examples, example.id,
                             &WordExampleResponse::id) != evidence.examples.end();
        if (fits && !met && evidence.examples.size() < 2) evidence.examples += example;
    }
    if (evidence.dictionaryEntryId == entryId && !evidence.examples.isEmpty())
        *asked.evidence += evidence;
    co_return Json{{"examples", rows}};
}

Task<Json> ChatRepository::listQuizSessions(Asked asked) {
    const int limit = limitIn(asked.args, 10);
    const auto sessions = (co_await session_.api.aiContextController().listAiQuizSessions(
                               ifAny(textIn(asked.args, "before")), limit))
                              .sessions;
    Json rows = Json::array();
    for (const AiQuizSessionRow &each : sessions)
        rows.push_back({{"id", encode(refs.ref(each.id))}, {"date", encode(dateOf(each.studyDate))},
            {"total", each.total}, {"ratedHardOrAgain", each.incorrect}});
    co_return Json{{"sessions", rows},
        {"nextBefore", sessions.size() == limit ? rows.back()["date"] : Json()}};
}

Task<Json> ChatRepository::listQuizMistakes(Asked asked) {
    const int limit = limitIn(asked.args);
    Json rows = Json::array();
    std::optional<int> next = offsetIn(asked.args);
    while (next && int(rows.size()) < limit) {
        const AiQuizMistakeList page =
            co_await session_.api.aiContextController().listAiQuizMistakes(
                std::min(limit - int(rows.size()), 20), *next);
        for (const AiQuizMistakeRow &each : page.mistakes)
            rows.push_back({{"id", encode(wordRef(each.word))}, {"term", shortly(each.word.term)},
                {"meaning", shortly(each.word.meaning)}, {"ratedHardOrAgain", each.incorrect},
                {"total", each.total}});
        next = page.nextOffset;
        if (page.mistakes.isEmpty()) break;
    }
    co_return Json{
        {"period", "all recorded quiz history"}, {"nextOffset", encode(next)}, {"words", rows}};
}

Task<Json> ChatRepository::getQuizSession(Asked asked) {
    const QString ref = textIn(asked.args, "sessionId");
    const auto session = refs.resolve(ref);
    if (!session) throw UnresolvedRefError(ref);
    const QuizHistoryDetailResponse detail =
        (co_await session_.api.aiContextController().getAiQuizSession(session->id)).detail;
    const QuizSessionSummary summary = summaryOf(detail);
    const int offset = offsetIn(asked.args), incorrect = summary.total - summary.correct;
    const auto page = detail.cards.mid(offset, limitIn(asked.args, 20));
    Json outcomes = Json::object(), cards = Json::array(), mistakes = Json::array();
    for (size_t i = 0; i < summary.outcomeCounts.size(); ++i)
        outcomes[nameOf(QuizAnswerOutcome(i))] = summary.outcomeCounts[i];
    for (const QuizHistoryCardResponse &each : page) {
        cards.push_back(quizCard(each));
        if (cards.back()["correct"] == false) mistakes.push_back(cards.back());
    }
    co_return Json{{"date", encode(summary.date)}, {"total", summary.total},
        {"correct", summary.correct}, {"incorrect", incorrect}, {"ratedHardOrAgain", incorrect},
        {"answerOutcomes", outcomes},
        {"nextOffset", nextAfter(offset + page.size(), detail.cards.size())}, {"cards", cards},
        {"mistakes", mistakes}};
}
