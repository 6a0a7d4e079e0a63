#pragma once
#include "domain/scan/extracted_word.h"
#include "domain/scan/source_spans.h"

/// Source of the words.
namespace ScanEntryMode {
Q_NAMESPACE
QML_ELEMENT
enum Value { Image, Text };
Q_ENUM_NS(Value)
}  // namespace ScanEntryMode

/// Progress of a scan.
namespace ScanPhase {
Q_NAMESPACE
QML_ELEMENT
enum Value { Idle, Recognizing, Segmenting, Refining, LookingUp, Preview, Empty, Error, Done };
Q_ENUM_NS(Value)
}  // namespace ScanPhase

/// Stands for words without a JLPT level.
constexpr int noLevel = 6;

struct ScanState {
    VALUE(ScanState)
    QML_VALUE_TYPE(scanState)
    FIELD(int, phase) = ScanPhase::Idle;
    FIELD(bool, tooLong) = false;     // the text is too long
    FIELD(bool, unreadable) = false;  // the image is invalid
    FIELD(QString, unknownFormat);    // why, such as HEIC
    FIELD(bool, offline) = false;     // the server didn't respond
    // no image can be recognized, since the language data for Japanese is missing
    FIELD(bool, japaneseUnavailable) = false;

    FIELD(QStringList, selected);  // keys of words
    FIELD(QList<int>, jlptPreset) = { 1, 2, 3, 4, 5, noLevel };
    FIELD(int, addableCount) = 0;
    // terms were found, but no words to add
    FIELD(bool, noMatches) = false;
    FIELD(int, notCheckedCount) = 0;
    FIELD(bool, inLatin) = false;  // the text has Latin letters instead of Japanese ones

    FIELD(QString, sourceText);              // normalized for the search
    FIELD(QList<SourceRange>, sourceWords);  // positions of the found words
    // found words that don't occur literally
    FIELD(QStringList, unmatchedTerms);

    FIELD(int, addedCount) = 0;
    FIELD(int, skippedCount) = 0;        // the learner had them already
    FIELD(int, reviewSkippedCount) = 0;  // skipped on the page where words are edited first
    FIELD(int, failedCount) = 0;
    FIELD(int, waitingCount) = 0;  // added later, since the server didn't respond
};
