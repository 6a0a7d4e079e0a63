#pragma once
#include "word_add_queue.h"
#include "core/rows.h"
#include "core/view_model.h"
#include "native/ocr_recognizer.h"
#include "scan_state.h"
#include "ui.h"
#include <QImage>

class Session;
class WordFinder;
struct Findings;
enum class SegmentRefineFailure;

/// Finds the words of a picture or a text, and adds those that the learner chooses.
class ScanViewModel : public ViewModel {
    VIEW_MODEL(ScanState)
    Q_PROPERTY(RowModel *words READ words CONSTANT FINAL)
    Q_PROPERTY(int mode READ mode CONSTANT FINAL)
    Q_PROPERTY(QString text READ text NOTIFY changed FINAL)
    Q_PROPERTY(QVariant picture READ picture NOTIFY changed FINAL)
    Q_PROPERTY(QString assistant READ assistant NOTIFY changed FINAL)
public:
    /// A picture or a text that came with the learner is searched at once, unless the text has to
    /// be shortened first.
    ScanViewModel(
        Session &session, HostChannels &host, ScanEntryMode::Value mode, const QVariant &brought);
    ~ScanViewModel() override;
    RowModel *words() { return &rows_; }
    ScanEntryMode::Value mode() const { return mode_; }
    /// The text that was last searched, or is still to be.
    QString text() const { return text_; }
    /// A small copy of the picture that was last searched.
    QVariant picture() const { return small_; }
    /// The name of the one that tidies the terms at the moment.
    QString assistant() const;

    /// Searches the picture in a file.
    Q_INVOKABLE void startExtraction(const QUrl &file) { read(loads_.start(), file).start(); }
    /// Searches a copied picture, or a copied file with one.
    Q_INVOKABLE void startExtractionFromClipboard();
    Q_INVOKABLE void startExtractionFromText(const QString &text);
    /// Searches the same once more.
    Q_INVOKABLE void retryExtraction() { scan(loads_.start()).start(); }
    Q_INVOKABLE void toggleSelection(const QString &term);
    /// Chooses all words, or none when all are chosen.
    Q_INVOKABLE void toggleAll();
    /// Takes a level into the choice or out of it. The words of the chosen levels are selected
    /// then, and no others.
    Q_INVOKABLE void toggleLevel(int level);
    Q_INVOKABLE void addSelected() { add(selectedWords()).start(); }
    /// Tries again to add what could not be added.
    Q_INVOKABLE void addFailed() { add(failed_).start(); }
    /// Back to the beginning. What was under way is forgotten.
    Q_INVOKABLE void reset(bool keepText = false);

    QList<CreateWordRequest> selectedWords() const;
    /// Adds words that the learner has gone through one by one. Of those that were left out, only
    /// the summary tells.
    Task<> add(QList<CreateWordRequest> words, int leftOut = 0);

private:
    void startExtraction(const QByteArray &picture);
    Task<> read(Run run, QUrl file);
    Task<> scan(Run run);
    Task<QStringList> linesOfPicture(Run run);
    void show(const Findings &found, const QStringList &lines);
    void warnOf(SegmentRefineFailure failure) const;
    void applyJlptPreset(const QList<int> &levels);
    QStringList termsMatching(const QList<int> &levels) const;

    Session &session_;
    const Ui &ui_;
    OcrRecognizer recognizer_;
    const ScanEntryMode::Value mode_;
    QString text_;
    QByteArray picture_;
    QImage small_;
    std::unique_ptr<WordFinder> finder_;
    QList<ExtractedWord> found_;
    Rows<ExtractedWord> rows_{this, &ExtractedWord::term};
    QList<CreateWordRequest> failed_;
};
