#pragma once
#include "data/api/dictionary_api.h"
#include "core/japanese.h"
#include "domain/text/letters.h"

/// The main spelling of an entry: with kanji if it has any, otherwise its reading.
inline QString entryTerm(const DictionaryResult &entry) {
    return entry.japanese.isEmpty() ? QString()
                                    : entry.japanese[0].word.value_or(entry.japanese[0].reading);
}

/// A spelling that only this entry has, if there is one: 点く for つく.
inline QString ownTerm(const DictionaryResult &entry) {
    for (const JapaneseForm &form : entry.japanese)
        if (form.word) return *form.word;
    return entryTerm(entry);
}

inline bool soundsLike(const DictionaryResult &entry, const QString &kana) {
    return searchKey(entry.japanese[0].reading) == searchKey(kana);
}

/// Whether learners need the word, rather than those who read rare ones.
inline bool isUsual(const DictionaryResult &entry) {
    return !entry.jlpt.isEmpty() || entry.tags.value_or(QStringList()).contains("common");
}

/// Whether wordbooks have the word, which learners then probably mean.
inline bool isTaught(const DictionaryResult &entry) { return entry.source == "wordbooks"; }

/// The first meanings of an entry that fit into a word, in the learner's language if available.
inline QString preferredMeaning(const DictionaryResult &entry, const QString &language) {
    if (entry.senses.isEmpty()) return {};
    const DictionarySense &sense = entry.senses.first();
    const QStringList korean =
        language == "ko" ? sense.koreanDefinitions.value_or(QStringList()) : QStringList();
    QStringList meanings = (korean.isEmpty() ? sense.englishDefinitions : korean).mid(0, 3);
    while (meanings.size() > 1 && limitIfExceeded(meanings.join(", "), 100)) meanings.removeLast();
    return firstWords(meanings.join(", "), 100);
}

/// The meaning of a dictionary entry in each language of the interface.
struct EntryMeaning {
    EntryMeaning() = default;
    explicit EntryMeaning(const DictionaryResult &entry)
        : english(preferredMeaning(entry, "en")), korean(preferredMeaning(entry, "ko")) {}
    bool operator==(const EntryMeaning &) const = default;

    /// Replaces a meaning that was taken from the entry. What the learner has written stays.
    void translate(QString &meaning, bool toKorean) const {
        if (meaning == english || meaning == korean) meaning = toKorean ? korean : english;
    }

    QString english, korean;
};
