#pragma once
#include "config/settings.h"
#include "core/rows.h"
#include "core/view_model.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/word_repository.h"
#include "native/stt_service.h"
#include "ui.h"

class Session;

/// An entry of the dictionary as a word begins with it.
struct DictionarySelection {
    VALUE(DictionarySelection)
    QML_VALUE_TYPE(dictionarySelection)
    FIELD(QString, dictionaryEntryId);
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    OPTIONAL(int, jlptLevel);
    FIELD(QStringList, tags);
};

/// An entry among those that were found.
struct DictionaryMatch {
    VALUE(DictionaryMatch)
    QML_VALUE_TYPE(dictionaryMatch)
    FIELD(QString, key);  // tells it from the others
    FIELD(DictionarySelection, entry);
    FIELD(bool, owned) = false;      // the learner has the word
    FIELD(bool, generated) = false;  // written by a language model
};

struct DictionarySearchState {
    VALUE(DictionarySearchState)
    QML_VALUE_TYPE(dictionarySearchState)
    FIELD(QString, query);  // what was looked for last
    FIELD(bool, searching) = false;
    FIELD(bool, missing) = false;  // nothing was found
    FIELD(bool, failed) = false;
    FIELD(bool, widening) = false;   // looks further
    FIELD(bool, widened) = false;    // has looked further
    FIELD(bool, requested) = false;  // the maker knows that the word is missing
    FIELD(bool, listening) = false;
};

/// Looks words up in the server's dictionary, as they are written, read or meant.
class DictionarySearch : public ViewModel {
    VIEW_MODEL(DictionarySearchState)
    Q_PROPERTY(RowModel *matches READ matches CONSTANT FINAL)
    Q_PROPERTY(QString firstQuery MEMBER firstQuery_ CONSTANT FINAL)
    Q_PROPERTY(bool turnsRomaji READ turnsRomaji NOTIFY changed FINAL)
public:
    /// Begins by looking for `firstQuery`, if there is one.
    DictionarySearch(Session &session, SttService &speech, const QString &firstQuery);
    RowModel *matches() { return &matches_; }
    /// What is typed in Latin letters means kana.
    bool turnsRomaji() const { return settings_.romajiKanaEnabled(); }

    /// `letters` are those that became the text: "sea" is せあ, too.
    Q_INVOKABLE void search(const QString &text, const QString &letters = {});
    /// Looks for the same in more places, once.
    Q_INVOKABLE void searchMore();
    /// Tells the maker that the word is missing.
    Q_INVOKABLE void requestWord();
    Q_INVOKABLE void select(const DictionaryMatch &match);
    /// Forgets what was looked for, and whatever is still on its way.
    Q_INVOKABLE void clear();
    /// Takes the word from the microphone.
    Q_INVOKABLE void listen();

signals:
    void selected(const DictionarySelection &entry);
    void heard(const QString &text);

private:
    Task<> look(Run run, QString query, QString letters);
    Task<QList<DictionaryResult>> whatMeans(QString letters);
    Task<> lookFurther(Run run);
    Task<QList<DictionaryMatch>> matchesOf(QList<DictionaryResult> entries);
    Task<> request(QString term);
    Task<> hear();
    void show(QList<DictionaryMatch> found);

    const Ui &ui_;
    const Settings &settings_;
    WordRepository &words_;
    DictionaryRepository dictionary_;
    SttService &speech_;
    const QString firstQuery_;
    LatestOnly searches_;
    QList<DictionaryMatch> found_;
    Rows<DictionaryMatch> matches_{this, &DictionaryMatch::key};
};
