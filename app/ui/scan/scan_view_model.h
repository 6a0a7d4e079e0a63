#pragma once
#include "add_words.h"
#include "core/rows.h"
#include "core/view_model.h"
#include "data/repositories/dictionary_repository.h"
#include "scan_state.h"
#include "ui.h"

class ProfileRepository;
class Session;
class WordLookup;

/// Finds the words of a text and adds those that the learner chooses.
class ScanViewModel : public ViewModel {
    VIEW_MODEL(ScanState)
    Q_PROPERTY(RowModel *words READ words CONSTANT FINAL)
    Q_PROPERTY(QString text READ text NOTIFY changed FINAL)
public:
    /// A text that came with the learner is searched at once, unless it has to be shortened first.
    ScanViewModel(Session &session, const QString &text);
    ~ScanViewModel() override;
    RowModel *words() { return &rows_; }
    /// The text that was last searched, or is still to be.
    QString text() const { return text_; }

    Q_INVOKABLE void startExtractionFromText(const QString &text);
    /// Searches the same once more.
    Q_INVOKABLE void retryExtraction() { scan(loads_.start()).start(); }
    Q_INVOKABLE void toggleSelection(const QString &term);
    /// Chooses all words, or none when all are chosen.
    Q_INVOKABLE void toggleAll();
    /// Takes a level into the choice or out of it. The words of the chosen levels are selected then, and no others.
    Q_INVOKABLE void toggleLevel(int level);
    Q_INVOKABLE void addSelected() { add(selectedWords()).start(); }
    /// Tries again to add what could not be added.
    Q_INVOKABLE void addFailed() { add(failed_).start(); }
    /// Back to the beginning. What was under way is forgotten.
    Q_INVOKABLE void reset(bool keepText = false);
    /// Asks before the found words are lost.
    Q_INVOKABLE void discard() { askToDiscard().start(); }

    QList<CreateWordRequest> selectedWords() const;
    /// Adds words that the learner has gone through one by one. Of those that were left out, only the summary tells.
    Task<> add(QList<CreateWordRequest> words, int leftOut = 0);

private:
    Task<> scan(Run run);
    Task<> findWords(Run run, QStringList lines);
    Task<> askToDiscard();
    void show(const QStringList &candidates, const QSet<QString> &owned, const QList<int> &preset, const QStringList &lines, const QList<TermSpan> &spans);
    void applyJlptPreset(const QList<int> &levels);
    QStringList termsMatching(const QList<int> &levels) const;

    WordRepository &words_;
    ProfileRepository &profile_;
    QueltaApiClient &api_;
    const Ui &ui_;
    QString text_;
    std::unique_ptr<WordLookup> lookup_;
    QList<ExtractedWord> found_;
    Rows<ExtractedWord> rows_{this, &ExtractedWord::term};
    QList<CreateWordRequest> failed_;
};
