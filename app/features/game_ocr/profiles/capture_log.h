#pragma once
#include "core/background.h"
#include "game_profile_store.h"

/// The history of the chosen profile while it grows: what is read goes to the disk, and is known
/// from then on.
class CaptureLog : public QObject {
    Q_OBJECT
public:
    explicit CaptureLog(std::shared_ptr<GameProfileStore> store) : store_(std::move(store)) {
        disk_.setMaxThreadCount(1);
    }
    /// Works with the store beside the screen, one thing after another.
    template <class Work> auto onDisk(Work work) {
        return inBackground([store = store_, work] { return work(*store); }, disk_);
    }

    /// Goes on with the history of this profile, or with none.
    Task<> open(Run run, QString profile);
    bool isLoading() const { return loading_; }
    /// Why nothing can be added, or nothing.
    QString hindrance() const {
        return !readable_ ? "historyCorrupt" : !store_->isWriter() ? "profileLocked" : "";
    }
    const CaptureHistory &history() const { return history_; }

    /// Tells that a run begins, or that it has ended.
    Task<> begin(QString run, QString mode, CaptureProfile profile);
    Task<> end(QString run);
    /// What is written is also known, whoever has given up waiting for it.
    Task<> append(QString run, Json record) { return write(profile_, run, record); }
    /// Keeps what was read in a picture, with the picture. Without a text it is only what the
    /// assistant is asked about.
    Task<OcrObservation> keep(OcrObservation line, QByteArray picture);
    /// Whether the last picture found no room. Its line is kept all the same.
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
    // last: it finishes its work before the store closes
    QThreadPool disk_;
};
