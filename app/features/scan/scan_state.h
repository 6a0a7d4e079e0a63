#pragma once
#include "domain/scan/extracted_word.h"
#include "domain/scan/source_spans.h"

/// What the words are taken out of.
namespace ScanEntryMode {
Q_NAMESPACE
QML_ELEMENT
enum Value { Image, Text };
Q_ENUM_NS(Value)
}  // namespace ScanEntryMode

/// How far a scan has come.
namespace ScanPhase {
Q_NAMESPACE
QML_ELEMENT
enum Value { Idle, Recognizing, Segmenting, Refining, LookingUp, Preview, Empty, Error, Done };
Q_ENUM_NS(Value)
}  // namespace ScanPhase

/// Stands among the levels 1 to 5 for words that have none.
constexpr int noLevel = 6;

struct ScanState {
    VALUE(ScanState)
    QML_VALUE_TYPE(scanState)
    FIELD(int, phase) = ScanPhase::Idle;
    FIELD(bool, tooLong) = false;     // the text that was handed in
    FIELD(bool, unreadable) = false;  // the picture
    // nor is any other: this device has no data for Japanese text
    FIELD(bool, japaneseUnavailable) = false;

    FIELD(QStringList, ownedTerms);  // words that the learner has already
    FIELD(QStringList, selectedTerms);
    FIELD(QList<int>, jlptPreset) = { 1, 2, 3, 4, 5, noLevel };
    FIELD(int, addableCount) = 0;
    // there were terms, but none is a word to add
    FIELD(bool, noMatches) = false;
    FIELD(int, notCheckedCount) = 0;

    FIELD(QString, sourceText);              // as it was searched
    FIELD(QList<SourceRange>, sourceWords);  // where the found words stand in it
    // found words that stand nowhere in the text as they are
    FIELD(QStringList, unmatchedTerms);

    FIELD(int, addedCount) = 0;
    FIELD(int, skippedCount) = 0;  // the learner had them after all
    // the learner left them out on second thoughts
    FIELD(int, reviewSkippedCount) = 0;
    FIELD(int, failedCount) = 0;
};
