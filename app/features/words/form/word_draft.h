#pragma once
#include "dictionary_search.h"

/// A word as it is written in the form: what the form begins with, and what it hands over.
struct WordFormValues {
    VALUE(WordFormValues)
    QML_VALUE_TYPE(wordFormValues)
    FIELD(QString, dictionaryEntryId);  // the entry that the word rests on
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    FIELD(QStringList, tags);
    FIELD(QString, notes);
    OPTIONAL(int, jlptLevel);
    /// Asks the server to keep it.
    CreateWordRequest request() const;
};

/// How long the texts may be that are too long, or 0.
struct WordFormErrors {
    VALUE(WordFormErrors)
    QML_VALUE_TYPE(wordFormErrors)
    FIELD(int, reading) = 0;
    FIELD(int, meaning) = 0;
    FIELD(int, notes) = 0;
};

/// The word that is being written in a form, and whether it may be handed over.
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
    /// Something would be lost.
    bool dirty() const { return values_ != initial_; }

    /// Begins with these values.
    Q_INVOKABLE void start(const WordFormValues &initial = {});
    void write(const WordFormValues &values);
    /// Takes over what the dictionary says. Notes and tags that the learner wrote stay.
    Q_INVOKABLE void take(const DictionarySelection &entry);
    Q_INVOKABLE void setLevel(const QVariant &level);
    /// Tells by `submitted` what was written, or by `errors` why not.
    Q_INVOKABLE void submit();

signals:
    void changed();
    void submitted(const WordFormValues &word);

private:
    WordFormValues initial_, values_;
    WordFormErrors errors_;
};
