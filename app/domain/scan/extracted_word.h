#pragma once
#include "entry_texts.h"

/// How a term was matched to its dictionary entry: by spelling, by reading, by its dictionary form,
/// or as one part of a compound.
enum class MatchSource { Exact, Reading, Inflection, Split };

/// A word found in a text. `entryId` is missing if the dictionary doesn't have it, or the learner
/// has it already.
struct ExtractedWord {
    VALUE(ExtractedWord)
    QML_VALUE_TYPE(extractedWord)
    FIELD(QString, key);  // unique among the words of a text
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    OPTIONAL(int, jlpt);
    OPTIONAL(QString, entryId);
    FIELD(bool, owned) = false;  // the learner already has the word
    std::optional<MatchSource> matchSource = {};
    bool isConfirmed = false;     // by its reading or meaning in the text
    bool isContradicted = false;  // by the meaning beside it
    bool isGuess = false;         // another word may be meant that sounds alike
    EntryMeaning inEntry = {};
    QString inKanji = {};  // how a word in kana is also written

    bool isKnown() const { return entryId.has_value(); }
    Q_PROPERTY(bool adjusted READ isAdjusted FINAL)
    /// Whether the text has a different form of the word.
    bool isAdjusted() const { return matchSource && matchSource != MatchSource::Exact; }
};

/// Chooses the best of the dictionary entries for a term. `language` is that of the meaning, and
/// `beside` what the text has beside the term: the meaning that this tells comes first.
ExtractedWord toExtractedWord(const SegmentedTerm &term, const QList<DictionaryResult> &entries,
    const QString &language, const QString &beside = {});

/// How well a dictionary form matches an inflected term. `forms` are its possible dictionary forms
/// from `possibleBaseForms`, beginning with the term itself.
int scoreDictionaryCandidate(
    const QStringList &forms, const QString &word, const QString &reading, qsizetype entryIndex);
