#pragma once
#include "features/words/search/dictionary_search.h"

/// The fields of the word form.
struct WordFormValues {
    VALUE(WordFormValues)
    QML_VALUE_TYPE(wordFormValues)
    FIELD(QString, dictionaryEntryId);  // ID of its dictionary entry
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    FIELD(QStringList, tags);
    FIELD(QString, notes);
    OPTIONAL(int, jlptLevel);
    EntryMeaning inEntry = {};  // of a new word
};

/// Takes over what somebody else changed in a word between `from` and `to`. What `mine` has changed
/// stays: of the tags, those that were added or removed, and beside other new notes the own ones.
WordFormValues rebaseWord(
    const WordFormValues &mine, const WordFormValues &from, const WordFormValues &to);

/// What an edit of `from` goes on from if each of `sent` may have been saved, though no answer
/// came.
WordFormValues wordEditedSince(
    const WordFormValues &from, const QList<WordFormValues> &sent, const WordFormValues &now);

/// For each field that is too long its limit, otherwise 0.
struct WordFormErrors {
    VALUE(WordFormErrors)
    QML_VALUE_TYPE(wordFormErrors)
    FIELD(int, reading) = 0;
    FIELD(int, meaning) = 0;
    FIELD(int, notes) = 0;
};

/// The content of the word form, with validation.
class WordDraft : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(WordFormValues initial READ initial WRITE start NOTIFY changed FINAL)
    Q_PROPERTY(WordFormValues values READ values WRITE write NOTIFY changed FINAL)
    Q_PROPERTY(WordFormErrors errors READ errors NOTIFY changed FINAL)
    Q_PROPERTY(bool dirty READ dirty NOTIFY changed FINAL)
public:
    const WordFormValues &initial() const { return initial_; }
    const WordFormValues &values() const { return values_; }
    const WordFormErrors &errors() const { return errors_; }
    /// Whether there are unsaved changes.
    bool dirty() const { return values_ != initial_; }

    /// Resets the form to these values, as for another word.
    Q_INVOKABLE void start(const WordFormValues &initial = {});
    /// Takes over a newer version of the same word. Unsaved changes stay.
    Q_INVOKABLE void rebase(const WordFormValues &initial);
    void write(const WordFormValues &values);
    /// Shows the meaning of a new word in this language, unless the learner has written another.
    Q_INVOKABLE void translate(bool toKorean);
    /// Applies a dictionary entry. Keeps notes and tags of the learner.
    Q_INVOKABLE void take(const DictionarySelection &entry);
    Q_INVOKABLE void setLevel(const QVariant &level);
    /// Emits `submitted` if all fields are valid, otherwise sets `errors`.
    Q_INVOKABLE void submit();

signals:
    void changed();
    void submitted(const WordFormValues &word);

private:
    WordFormValues initial_, values_;
    QList<WordFormValues> sent_;
    WordFormErrors errors_;
};
