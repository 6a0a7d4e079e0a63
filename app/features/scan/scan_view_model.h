#pragma once
#include "core/rows.h"
#include "core/scoped_stop_source.h"
#include "core/view_model.h"
#include "data/api/words_api.h"
#include "features/words/form/word_draft.h"
#include "native/ocr_recognizer.h"
#include "scan_state.h"
#include "ui.h"
#include <QImage>

class Session;
class WordFinder;
struct Findings;
struct WordResponse;
enum class SegmentRefineFailure;

/// Extracts words from an image or text, and adds the selected ones.
class ScanViewModel : public ViewModel {
    VIEW_MODEL(ScanState)
    Q_PROPERTY(RowModel *words READ words CONSTANT FINAL)
    Q_PROPERTY(int mode READ mode CONSTANT FINAL)
    Q_PROPERTY(int maximumLength READ maximumLength CONSTANT FINAL)
    Q_PROPERTY(QString text READ text NOTIFY changed FINAL)
    Q_PROPERTY(QVariant picture READ picture NOTIFY changed FINAL)
    Q_PROPERTY(QString assistant READ assistant NOTIFY changed FINAL)
public:
    /// Starts at once if an image or text was passed, unless the text is too long.
    ScanViewModel(
        Session &session, HostChannels &host, ScanEntryMode::Value mode, const QVariant &brought);
    ~ScanViewModel() override;
    RowModel *words() { return &rows_; }
    ScanEntryMode::Value mode() const { return mode_; }
    /// Of a text, in characters.
    static int maximumLength() { return 5000; }
    /// The last or next text to search.
    QString text() const { return text_; }
    /// Thumbnail of the last image.
    QVariant picture() const { return small_; }
    /// Name of the language model that corrects the terms.
    QString assistant() const;

    /// Processes the first image file.
    Q_INVOKABLE void startExtraction(const QList<QUrl> &files);
    /// Processes the clipboard: an image, an image file or text.
    Q_INVOKABLE void startExtractionFromClipboard();
    Q_INVOKABLE void startExtractionFromText(const QString &text);
    /// Repeats the last search. Reads a file again that was unreadable, such as an incomplete one.
    Q_INVOKABLE void retryExtraction();
    Q_INVOKABLE void toggleSelection(const QString &key);
    /// Selects all words, or none if all are selected.
    Q_INVOKABLE void toggleAll();
    /// Adds or removes a level, and selects the words of the resulting levels, except for
    /// guesses.
    Q_INVOKABLE void toggleLevel(int level);
    Q_INVOKABLE void addSelected() { addWords(selectedWords()).detach(); }
    /// Retries the words that could not be added.
    Q_INVOKABLE void addMissing() { add(missing_).detach(); }
    /// Cancels everything and starts over.
    Q_INVOKABLE void reset(bool keepText = false);

    QList<WordFormValues> selectedWords() const;
    /// `leftOut`, the number of words that were skipped while editing, is only for the summary.
    Task<> addWords(QList<WordFormValues> words, int leftOut = 0);

private:
    void startExtraction(const QByteArray &picture);
    Task<> readFile(Run run);
    Task<> scan(Run run);
    Task<QStringList> linesOfPicture(Run run);
    void show(const Findings &found, const QStringList &lines);
    void showWords();
    Task<> add(QList<CreateWordRequest> words, int leftOut = 0);
    void warnOf(SegmentRefineFailure failure) const;
    void countRetried(const CreateWordRequest &word);
    QStringList wordsMatching(const QList<int> &levels) const;

    Session &session_;
    const Ui &ui_;
    OcrRecognizer recognizer_;
    const ScanEntryMode::Value mode_;
    QString text_;
    QUrl file_;  // where the image is from, if it is a file
    QByteArray picture_;
    QImage small_;
    QString unclear_;  // characters that may be misread in it
    int unread_ = 0;   // lines for which there was no time
    std::unique_ptr<ScopedStopSource> recognition_;
    std::unique_ptr<WordFinder> finder_;
    QList<ExtractedWord> found_;
    Rows<ExtractedWord> rows_{this, &ExtractedWord::key};
    QList<CreateWordRequest> missing_;
};
