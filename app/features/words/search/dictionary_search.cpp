#include "dictionary_search.h"
#include "common_texts.h"
#include "config/settings.h"
#include "core/japanese.h"
#include "domain/practice/jlpt_level.h"
#include "domain/scan/entry_by_meaning.h"
#include "domain/scan/entry_texts.h"
#include "domain/text/romaji_kana.h"
#include "owned_words.h"
#include "session.h"
#include "stt_texts.h"
#include "word_form_texts.h"

DictionarySearch::DictionarySearch(Session &session, SttService &speech, const QString &firstQuery)
    : ViewModel(Ready),
      session_(session),
      ui_(session.ui),
      settings_(session.settings),
      dictionary_(session.api),
      speech_(speech),
      firstQuery_(firstQuery),
      typesRomaji_(session.ui.texts.isKorean()) {
    connect(&settings_.romajiKana, &AnySetting::changed, this, &ViewModel::changed);
    connect(&settings_.language, &AnySetting::changed, this, &ViewModel::changed);
    connect(&ui_.texts, &Texts::changed, this, &DictionarySearch::translate);
    search(firstQuery);
}

bool DictionarySearch::convertsRomaji() const { return settings_.romajiKanaEnabled(); }

void DictionarySearch::search(const QString &text, const QString &letters) {
    const QString query = text.trimmed();
    if (query.isEmpty() || (state_.searching && query == state_.query)) return;
    runSearch(searches_.start(), query, letters.trimmed()).detach();
}

Task<QList<DictionaryResult>> DictionarySearch::lookUpAlso(QString text, bool further) {
    if (text.isEmpty()) co_return {};
    try {
        const auto answer = co_await dictionary_.lookup(text, further);
        co_return answer.data;
    } catch (const std::exception &) { co_return {}; }
}

/// Whether the entry is read like one of these, or begins like it.
static bool hasSound(
    const DictionaryResult &entry, const QStringList &readings, bool orLonger = false) {
    return std::ranges::any_of(entry.japanese, [&](const JapaneseForm &form) {
        const QString sound = soundKey(searchKey(form.reading));
        return std::ranges::any_of(readings, [&](const QString &reading) {
            const QString asked = soundKey(searchKey(reading));
            return sound == asked || (orLonger && !asked.isEmpty() && sound.startsWith(asked));
        });
    });
}

static bool isEveryday(const DictionaryResult &entry) {
    constexpr int easy = 4;
    return parseJlpt(entry.jlpt).value_or(0) >= easy;
}

/// The first meaning in a text, as others are compared with it: "name" for "A name".
static QString firstMeaningIn(const QString &text) {
    const auto meanings = meaningsIn(text);
    return meanings.isEmpty() ? QString() : meanings[0].words;
}

/// Whether the text is the main meaning of an everyday word: "take" is 取る, but "sore" hardly
/// 痛い.
static bool isEverydayWordFor(const DictionaryResult &entry, const QString &english) {
    if (!isEveryday(entry)) return false;
    const QString main = firstMeaningIn(entry.senses.value(0).englishDefinitions.value(0));
    return !main.isEmpty() && main == firstMeaningIn(english);
}

/// Whether a text with blanks, such as "i love you", is English, though it could be romaji, too:
/// またね is "see you later". Nobody begins a sentence with と, so that "to use" is a verb.
static bool isEnglishPhrase(const QString &text, const QList<DictionaryResult> &meant) {
    if (!text.contains(' ') || meant.isEmpty()) return false;
    if (text.startsWith("to ", Qt::CaseInsensitive)) return true;
    const QString beginning = firstMeaningIn(text) + ' ';
    return std::ranges::any_of(
        meant[0].senses.value(0).englishDefinitions, [&](const QString &definition) {
            return (firstMeaningIn(definition) + ' ').startsWith(beginning);
        });
}

/// Exact matches of the reading and of the meaning take turns: "go" is 行く, but also 五. Then come
/// the words of inflected forms, rare readings such as 嘗[なめ] for "name", and longer words. A
/// whole sentence in romaji, such as "eki wa doko", begins with its own words.
static QList<DictionaryResult> inOrder(const QList<DictionaryResult> &read,
    const QList<DictionaryResult> &meant, const QStringList &readings, bool isEnglish,
    bool isSentence) {
    QList<DictionaryResult> usual, inflected, rare, longer, first, all;
    for (const DictionaryResult &entry : read) {
        if (hasSound(entry, readings)) (isUsual(entry) ? usual : rare) += entry;
        else (hasSound(entry, readings, true) ? longer : inflected) += entry;
    }
    const qsizetype turns = isSentence ? 0 : 4;
    for (qsizetype i = 0; i < turns; ++i)
        first += isEnglish ? meant.mid(i, 1) + usual.mid(i, 1) : usual.mid(i, 1) + meant.mid(i, 1);
    for (const DictionaryResult &entry : first + usual + inflected + rare + meant + longer)
        if (!entry.id || std::ranges::find(all, entry.id, &DictionaryResult::id) == all.end())
            all += entry;
    return all;
}

/// Romaji may be typed for an input method or as books write it, or be English.
Task<QList<DictionaryResult>> DictionarySearch::lookUp(
    QString query, QString letters, bool further) {
    const auto asked = dictionary_.lookup(query, further);
    const QString inBooks = readingOfRomaji(letters), other = otherReadingOfRomaji(letters);
    const auto alsoRead = lookUpAlso(inBooks == query ? QString() : inBooks, further);
    const auto otherwiseRead = lookUpAlso(other == inBooks ? QString() : other, further);
    const auto asMeaning = lookUpAlso(letters, further);
    auto otherwise = co_await otherwiseRead;
    otherwise.removeIf([&](const auto &entry) { return !hasSound(entry, {other}); });
    const auto read = co_await alsoRead + (co_await asked).data + otherwise,
               meant = co_await asMeaning;
    if (!letters.isEmpty() && read.isEmpty() != meant.isEmpty()) typesRomaji_ = meant.isEmpty();
    const bool soundsEveryday = std::ranges::any_of(read, [&](const DictionaryResult &entry) {
        return isEveryday(entry) && hasSound(entry, {query, inBooks, other});
    });  // "one" is hardly 尾根, a ridge
    const bool isPhrase = isEnglishPhrase(letters, meant);
    const bool isEnglish = isPhrase ||
        (!(typesRomaji_ && soundsEveryday) && !meant.isEmpty() &&
            isEverydayWordFor(meant[0], letters));
    const bool isSentence = !isPhrase && letters.contains(' ') &&
        std::ranges::all_of(QString(inBooks).remove(' '), isJapanese);
    co_return inOrder(read, meant, {query, inBooks, other}, isEnglish, isSentence);
}

/// Keeps the previous results until the new ones arrive.
Task<> DictionarySearch::runSearch(Run run, QString query, QString letters) {
    publish({.query = query, .letters = letters, .searching = true, .listening = state_.listening});
    std::optional<QList<DictionaryMatch>> found;
    try {
        found = matchesOf((co_await lookUp(query, letters, false)).mid(0, 10));
    } catch (const std::exception &) {}
    show(found.value_or(QList<DictionaryMatch>()));
    change([&](auto &state) {
        state.searching = false;
        state.failed = !found;
        state.missing = found && found->isEmpty();
    });
    co_await markOwned(run);
}

void DictionarySearch::searchMore() {
    if (!state_.searching && !state_.widening) searchExtended(searches_.running()).detach();
}

Task<> DictionarySearch::searchExtended(Run run) {
    change([](auto &state) { state.widening = true; });
    std::optional<QList<DictionaryMatch>> found;
    try {
        found = matchesOf(co_await lookUp(state_.query, state_.letters, true));
    } catch (const std::exception &) {}
    change([&](auto &state) {
        state.widening = false;
        state.widened = found.has_value();
    });
    if (!found) co_return ui_.warn(CommonTexts(ui_.texts).loadFailed());
    found->removeIf([this](const DictionaryMatch &match) {
        return !match.entry.dictionaryEntryId.isEmpty() &&
            std::ranges::find(found_, match.key, &DictionaryMatch::key) != found_.end();
    });
    if (found->isEmpty()) ui_.say(WordFormTexts(ui_.texts).searchMoreEmpty());
    show(found_ + *found);
    change([&](auto &state) { state.missing = found_.isEmpty(); });
    co_await markOwned(run);
}

static DictionarySelection selectionOf(
    const DictionaryResult &entry, const EntryMeaning &meaning, bool isKorean) {
    return {.dictionaryEntryId = entry.id.value_or(QString()),
        .term = entryTerm(entry),
        .reading = entry.japanese.isEmpty() ? QString() : entry.japanese[0].reading,
        .meaning = isKorean ? meaning.korean : meaning.english,
        .jlptLevel = parseJlpt(entry.jlpt),
        .tags = entry.tags.value_or(QStringList()),
        .inEntry = meaning};
}

QList<DictionaryMatch> DictionarySearch::matchesOf(const QList<DictionaryResult> &entries) const {
    QList<DictionaryMatch> matches;
    for (const DictionaryResult &entry : entries) {
        const bool isRead =
            hasSound(entry, {state_.query});  // 分[ふん] is a minute, also for "fun"
        const auto selection = selectionOf(entry,
            EntryMeaning(isRead ? entry : withMeaningShown(typed(), entry)), ui_.texts.isKorean());
        const QString key = selection.dictionaryEntryId.isEmpty() ? QUuid::createUuid().toString()
                                                                  : selection.dictionaryEntryId;
        matches += {.key = key, .entry = selection, .generated = entry.source == "openai"};
    }
    return matches;
}

/// Marks the words that the learner already has. Their results don't wait for that.
Task<> DictionarySearch::markOwned(Run) {
    QList<SpokenTerm> words;
    for (const DictionaryMatch &match : found_) words += {match.entry.term, match.entry.reading};
    try {
        const auto owned = co_await ownedAmong(session_, words);
        for (DictionaryMatch &match : found_)
            if (owned.contains({match.entry.term, match.entry.reading})) match.owned = true;
        matches_.show(found_);
    } catch (const std::exception &) {}
}

void DictionarySearch::show(QList<DictionaryMatch> found) {
    found_ = found;
    matches_.show(found_);
}

void DictionarySearch::translate() {
    for (DictionaryMatch &match : found_)
        match.entry.inEntry.translate(match.entry.meaning, ui_.texts.isKorean());
    matches_.show(found_);
}

void DictionarySearch::select(const DictionaryMatch &match) {
    if (match.owned || match.entry.dictionaryEntryId.isEmpty()) return;
    clear();
    emit selected(match.entry);
}

void DictionarySearch::clear() {
    searches_.cancel();
    show({});
    publish({.listening = state_.listening});
}

void DictionarySearch::requestWord() {
    if (!busy()) request(typed()).detach();
}

Task<> DictionarySearch::request(QString term) {
    const auto failure = co_await failureOf(dictionary_.requestMissingWord(term));
    if (failure) ui_.warn(WordFormTexts(ui_.texts).requestWordFailed());
    else if (term == typed()) change([](auto &state) { state.requested = true; });
}

void DictionarySearch::listen() {
    if (!state_.listening && !state_.searching) recognizeSpeech().detach();
}

Task<> DictionarySearch::recognizeSpeech() {
    change([](auto &state) { state.listening = true; });
    const SttResult result = co_await speech_.transcribeOnce();
    change([](auto &state) { state.listening = false; });
    const SttTexts texts(ui_.texts);
    if (const auto *said = std::get_if<SttText>(&result)) emit heard(said->text);
    else if (std::holds_alternative<SttPermissionDenied>(result))
        ui_.warn(texts.permissionDenied());
    else if (std::holds_alternative<SttUnsupported>(result)) ui_.say(texts.unsupported());
    else ui_.warn(texts.unavailable());
}
