#include "chat_repository.h"
#include "chat_tool.h"
#include "core/japanese.h"
#include "core/json/codec.h"
#include "data/api/word.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/reference_repositories.h"
#include "data/repositories/word_repository.h"
#include "domain/practice/jlpt_level.h"
#include "domain/scan/entry_texts.h"
#include "domain/scan/furigana.h"
#include "domain/scan/listed_forms.h"
#include "domain/scan/matching_entries.h"
#include "domain/scan/term_filter.h"
#include "domain/words/find_words.h"
#include "features/words/search/owned_words.h"
#include "session.h"
#include "tool_schemas.h"

namespace {

Task<Json> searchIdioms(ChatRepository &chat, ToolQuery asked) {
    const QString type = asked.text("type"), ref = asked.text("ref"), query = asked.text("query");
    const int most = asked.args.value("limit", Json()).is_number_integer() ? asked.limit(10) : 5;
    if (!type.isEmpty() && !QStringList{"kanyouku", "kotowaza", "yojijukugo"}.contains(type))
        throw ToolError("Invalid idiom type");
    QList<IdiomResponse> idioms;
    if (!ref.isEmpty()) {
        const QString entryId = chat.named(ref).dictionaryEntryId.value_or("");
        if (entryId.isEmpty()) throw UnresolvedRefError(ref);
        idioms = (co_await chat.session.service<WordRepository>().idioms(entryId)).idioms;
    } else {
        if (query.trimmed().isEmpty() || query.size() > 30)
            throw ToolError("ref or short query required");
        idioms = (co_await IdiomRepository(chat.session.api).browse(most, 0, query, nonEmpty(type)))
                     .idioms;
    }
    Json rows = Json::array();
    for (const IdiomResponse &idiom : idioms)
        if ((type.isEmpty() || idiom.type == type) && int(rows.size()) < most)
            rows.push_back({{"term", encode(idiom.term)}, {"reading", encode(idiom.reading)},
                {"meaning", encode(idiom.meaning)}, {"type", encode(idiom.type)}});
    co_return rows;
}

Task<Json> searchWords(ChatRepository &chat, ToolQuery asked) {
    auto &words = chat.session.service<WordRepository>();
    const QString query = asked.text("query");
    const int limit = asked.limit();
    const QList<WordResponse> all = query.trimmed().isEmpty()
        ? (co_await words.list(WordListScope::All, WordSort::Newest, limit)).words
        : co_await findWords(words, chat.session.api, query);
    Json rows = Json::array();
    for (const WordResponse &word : all.first(std::min<qsizetype>(all.size(), limit)))
        rows.push_back(chat.compactWord(word));
    co_return rows;
}

Json answerWith(ChatRepository &chat, const WordResponse &saved, const ToolQuery &asked) {
    const QString ref = chat.wordRef(saved),
                  dictRef = chat.refs.ref(saved.dictionaryEntryId, saved.dictionaryEntryId);
    EntryMeaning meaning;
    meaning.english = meaning.korean = saved.meaning;
    chat.lookups[dictRef] = {.id = saved.dictionaryEntryId,
        .jlptLevel = saved.jlptLevel,
        .meaning = meaning,
        .reading = saved.reading,
        .savedWordRef = saved.userId == chat.session.userId ? std::optional(ref) : std::nullopt,
        .term = saved.term};
    if (const auto seen = chat.evidence.value(saved.id);
        !seen.dictionaryEntryId.isEmpty() && seen.dictionaryEntryId == saved.dictionaryEntryId) {
        if (!chat.evidence.contains(saved.dictionaryEntryId))
            chat.evidence[saved.dictionaryEntryId] = seen;
        *asked.evidence += seen;
    }
    return {{"wordRef", encode(ref)}, {"dictRef", encode(dictRef)}, {"found", true},
        {"source", "vocab"}, {"term", encode(saved.term)}, {"reading", encode(saved.reading)},
        {"meaning", encode(saved.meaning)}};
}

Json answerWith(ChatRepository &chat, const DictionaryResult &found, const ToolQuery &asked) {
    const JapaneseForm form = found.japanese.value(0);
    const QString headword = entryTerm(found), meaning = preferredMeaning(found, asked.language),
                  id = found.id.value_or("");
    Json answer = Json::object();
    if (!id.isEmpty()) {
        const QString dictRef = chat.refs.ref(id, id);
        answer["dictRef"] = encode(dictRef);
        chat.lookups[dictRef] = {.id = id,
            .jlptLevel = parseJlpt(found.jlpt),
            .meaning = EntryMeaning(found),
            .reading = form.reading,
            .savedWordRef = chat.lookups.value(dictRef).savedWordRef,
            .term = headword};
        const QString label =
            form.word.value_or("").trimmed().isEmpty() ? form.reading : *form.word;
        if (!label.trimmed().isEmpty()) {
            DictionaryEvidence evidence;
            evidence.dictionaryEntryId = id;
            evidence.term = label;
            evidence.reading = form.reading;
            chat.evidence[id] = evidence;
            evidence.meaning = nonEmpty(meaning);
            *asked.evidence += evidence;
        }
    }
    answer.update({{"found", true}, {"source", "dictionary"}, {"term", encode(headword)},
        {"reading", encode(form.reading)}, {"meaning", encode(meaning)}});
    return answer;
}

QList<DictionaryResult> writtenOrReadAs(const QString &term, QList<DictionaryResult> entries) {
    entries.removeIf([&](const DictionaryResult &entry) {
        return std::ranges::none_of(entry.japanese,
            [&](const JapaneseForm &form) { return form.word == term || form.reading == term; });
    });
    return entries;
}

/// Whether the term may be a form of this word, which the dictionary has found: ふられた of 振る
/// and 降る, but はな not of 話す.
bool mayBecome(const DictionaryResult &entry, const QString &term) {
    static const QStringList inflecting{"五段動詞", "一段動詞", "サ変動詞", "形容詞"};
    const auto beginsSo = [&](const QString &word) {
        return word.size() > 1 && term.size() >= word.size() && term.startsWith(word.chopped(1));
    };
    // きた and した don't begin like 来る and する
    if (hasPartOfSpeech(entry, "カ変動詞") || entry.japanese.value(0).reading == "する")
        return true;
    return std::ranges::any_of(
               inflecting, [&](const QString &pos) { return hasPartOfSpeech(entry, pos); }) &&
        std::ranges::any_of(entry.japanese, [&](const JapaneseForm &form) {
            return beginsSo(form.reading) || beginsSo(form.word.value_or(QString()));
        });
}

/// Whether the term is only the beginning of this word: 五重奏 isn't meant by 五重.
bool continues(const DictionaryResult &entry, const QString &term) {
    return std::ranges::any_of(entry.japanese, [&](const JapaneseForm &form) {
        return form.reading.startsWith(term) || form.word.value_or(QString()).startsWith(term);
    });
}

/// The entries for the term, what the dictionary puts before them, and the words of which it may be
/// an inflected form.
Task<QList<DictionaryResult>> meantBy(ChatRepository &chat, QString term) {
    static const qsizetype most = 10;
    const auto found = (co_await DictionaryRepository(chat.session.api).lookup(term)).data;
    const auto same = writtenOrReadAs(term, found);
    const qsizetype before =
        same.isEmpty() ? !continues(found.value(0), term) : found.indexOf(same[0]);
    const auto isForm = [&](const auto &entry) { return mayBecome(entry, term); };
    QList<DictionaryResult> meant;
    for (qsizetype i = 0; i < found.size() && meant.size() < most; ++i)
        if (i < before || same.contains(found[i]) || isForm(found[i])) meant += found[i];
    co_return meant;
}

/// The learner's word for each entry, if there is one. Another reading of the same spelling is
/// another word: 市場 is いちば or しじょう.
Task<QList<std::optional<WordResponse>>> savedWords(
    WordRepository &words, QList<WordResponse> known, QList<DictionaryResult> entries) {
    const auto find = [&](const DictionaryResult &entry, Spelling spelling) {
        return ownedWord(known, entry.id.value_or(""), entry.japanese, spelling);
    };
    QStringList unsure;
    for (const DictionaryResult &entry : entries)
        if (!find(entry, Spelling::Same) && find(entry, Spelling::Any)) unsure += entryTerm(entry);
    const auto existing = unsure.isEmpty() ? QSet<QString>() : co_await words.existingTerms(unsure);
    QList<std::optional<WordResponse>> saved;
    for (const DictionaryResult &entry : entries)
        saved += find(entry, existing.contains(entryTerm(entry)) ? Spelling::Any : Spelling::Same);
    co_return saved;
}

/// How the learner may have saved these entries, if a search for the term doesn't find that: 食べる
/// for 食べた, りんご for 林檎.
QStringList otherSpellings(const QList<DictionaryResult> &entries, const QString &term) {
    QStringList spellings;
    for (const DictionaryResult &entry : entries) {
        const auto other = std::ranges::find_if(entry.japanese, [&](const JapaneseForm &form) {
            return form.word.value_or(form.reading) != term && form.reading != term;
        });
        if (other != entry.japanese.end()) spellings += other->word.value_or(other->reading);
    }
    spellings.removeDuplicates();
    return spellings;
}

/// Gives the model all words that the term may stand for, since only the context tells which one is
/// meant. Saved words contain more information than the dictionary, so they take precedence.
Task<Json> lookUpWord(ChatRepository &chat, ToolQuery asked, QString term) {
    term = furiganaIn({term}).lines[0];  // from a list: やす(む), 食[た]べる
    if (!isLookupSafeTerm(term))
        co_return Json{{"found", false}, {"reason", "Use a short Japanese dictionary term."}};
    auto &words = chat.session.service<WordRepository>();
    const auto searching = words.search(term);
    const auto entries = co_await meantBy(chat, term);
    QList<WordResponse> own = (co_await searching).words;

    for (const QString &spelling : otherSpellings(entries, term))
        own += (co_await words.search(spelling)).words;

    Json matches = Json::array();
    QSet<QString> told;
    const ToolQuery uncited{asked.args, asked.language};  // for homophones
    const auto citing = [&](const QString &spelling) -> const ToolQuery & {
        return matches.empty() || spelling == term ? asked : uncited;
    };
    const auto tell = [&](const WordResponse &word) {
        if (told.contains(word.id)) return;
        told += word.id;
        matches.push_back(answerWith(chat, word, citing(word.term)));
    };
    for (const WordResponse &word : std::as_const(own))
        if (word.term == term) tell(word);
    const auto saved = co_await savedWords(words, own, entries);
    for (qsizetype i = 0; i < entries.size(); ++i) {
        if (saved[i]) tell(*saved[i]);
        else matches.push_back(answerWith(chat, entries[i], citing(entryTerm(entries[i]))));
    }
    if (matches.empty()) co_return Json{{"found", false}, {"term", encode(term)}};
    Json answer = matches[0];
    matches.erase(matches.begin());
    if (!matches.empty()) answer["otherMatches"] = matches;
    co_return answer;
}

Task<Json> kanjiReadings(ChatRepository &chat, QString kanji, QString language) {
    Json readings = Json::array();
    try {
        for (const KanjiReadingResponse &each :
            (co_await KanjiRepository(chat.session.api).lookup(kanji, language)).readings)
            readings.push_back(
                {{"type", encode(each.readingType)}, {"reading", encode(each.reading)}});
    } catch (const std::exception &) { co_return Json::object(); }
    co_return Json{{"kanjiReadings", readings}};
}

Task<Json> lookUpWords(ChatRepository &chat, ToolQuery asked) {
    if (!asked.args.contains("terms"))
        co_return co_await lookUpWord(chat, asked, asked.text("term"));
    const Json terms = asked.args["terms"];
    if (!terms.is_array() || terms.empty())
        throw ToolError("Missing argument \"terms\": pass a list of at least one term.");
    if (terms.size() > 100)
        throw ToolError(
            "At most 100 terms per call: look up the rest in another lookup_word call.");
    Json results = Json::array();
    for (const Json &term : terms) {
        const QString text = term.is_string() ? decodeText(term) : QString();
        Json result{{"query", term}};
        result.update(co_await lookUpWord(chat, asked, text));
        if (asked.isSet("includeKanjiReadings") && text.size() == 1 && isKanji(text[0]))
            result.update(co_await kanjiReadings(chat, text, asked.language));
        results.push_back(result);
    }
    co_return Json{{"results", results}};
}

}  // namespace

const QList<QueryTool> &searchTools() {
    using namespace schema;
    static const QList<QueryTool> tools{
        {{"search_idioms", "Find idioms, proverbs or four-character expressions by ref or query.",
             object({{"ref", text}, {"query", textUpTo(30)},
                 {"type", {{"type", "string"}, {"enum", {"kanyouku", "kotowaza", "yojijukugo"}}}},
                 {"limit", integerUpTo(10)}})},
            searchIdioms},
        {{"search_words", "Search the user's vocab by term/reading/meaning (<=100 matches).",
             object({"query"}, {{"query", text}, {"limit", integerUpTo(100)}})},
            searchWords},
        {{"lookup_word",
             "Verify Japanese terms in my vocab and dictionary; one result per term, in order, "
             "each with wordRef/dictRef. Pass every term of a request in one call.",
             object({"terms"},
                 {{"terms", listOf(textUpTo(30), "At most 100 terms.")},
                     {"includeKanjiReadings",
                         described(flag, "Include on and kun readings for single-kanji terms.")}})},
            lookUpWords},
    };
    return tools;
}
