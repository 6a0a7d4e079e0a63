#pragma once
#include "core/background.h"
#include "game_profile_store.h"

/// The log of the active profile. Appends to the file and updates the history in memory.
class CaptureLog : public QObject {
    Q_OBJECT
public:
    explicit CaptureLog(std::shared_ptr<GameProfileStore> store) : store_(std::move(store)) {
        disk_.setMaxThreadCount(1);
    }
    /// Runs a function with the store on the disk thread, in order.
    template <class Work> auto onDisk(Work work) {
        return inBackground([store = store_, work] { return work(*store); }, disk_);
    }

    /// Loads the history of a profile, or none if `profile` is empty.
    Task<> open(Run run, QString profile);
    bool isLoading() const { return loading_; }
    /// Why nothing can be written, or empty.
    QString writeError() const {
        return !readable_ ? "historyCorrupt" : !store_->isWriter() ? "profileLocked" : "";
    }
    const CaptureHistory &history() const { return history_; }

    /// Records the start and the end of a run.
    Task<> begin(QString run, CaptureMode mode, CaptureProfile profile);
    Task<> end(QString run);
    /// Updates the history even if the caller is cancelled.
    Task<> append(QString run, Json record) { return write(profile_, run, record); }
    /// Saves recognized text with its image. Without text, the entry is only for a request to the
    /// language model.
    Task<OcrObservation> save(OcrObservation line, QByteArray picture);
    /// Removes a line that turns out to be none.
    Task<> takeBack(OcrObservation line);
    /// Whether the last image could not be saved. Its text was.
    bool losesPictures() const { return losesPictures_; }
    Task<QByteArray> pictureOf(OcrObservation line);

signals:
    void grew();

private:
    Task<> write(QString profile, QString run, Json record);
    QString profile_;
    CaptureHistory history_;
    bool loading_ = true, readable_ = false, losesPictures_ = false;
    const std::shared_ptr<GameProfileStore> store_;
    // last: completes its work before the store closes
    QThreadPool disk_;
};
