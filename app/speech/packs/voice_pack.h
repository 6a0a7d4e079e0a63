#pragma once
#include "download.h"
#include "speech/neural_voice.h"

enum class VoicePackStatus { absent, downloading, paused, ready, cancelled, failed };

/// A file of a downloadable voice.
struct VoiceFile {
    QString name;              // relative to the folder of the pack
    qint64 size;               // in bytes, for the progress
    QByteArray sha256 = {};    // of the downloaded file, if known
    QByteArray finished = {};  // checksum after `prepare`, if that changes the file
    // result of `prepare`, if it isn't the file itself
    QString becomes = {};
    // converts the file on another thread, for example by unpacking it
    std::function<void(const QString &path)> prepare = nullptr;
};

/// The files of a pack.
struct VoiceFiles {
    QString folder;
    QByteArray address;  // base URL of the files
    QList<VoiceFile> files;
    // file that is written when all files have been verified; if empty, checks that they exist
    QString marker = {};
    NeuralVoice::Open open;
};

/// A downloadable voice. The download continues independently of pages, and resumes after a
/// restart.
class VoicePack : public QObject {
    Q_OBJECT
public:
    VoicePack(HttpClient &web, VoiceFiles contents);

    VoicePackStatus status() const { return status_; }
    double progress() const { return progress_; }
    /// Null until the pack is installed.
    std::shared_ptr<NeuralVoice> voice() const { return voice_; }

    void install();
    void pause();
    void resume();
    void cancel();
    Task<> remove();

signals:
    void changed();
    void installed();
    void failed();
    void removed();
    /// The disk is full. What was downloaded is deleted.
    void refused();

private:
    Task<> fetchAll(Run);
    Task<> fetch(Run, VoiceFile file, double before, double whole);
    void discardFiles();
    bool isComplete(const VoiceFile &file) const;
    bool isInstalled() const;
    QString pathOf(const QString &name) const { return contents_.folder + "/" + name; }
    QString resultOf(const VoiceFile &file) const {
        return pathOf(file.becomes.isEmpty() ? file.name : file.becomes);
    }
    void show(VoicePackStatus status, double progress);

    const VoiceFiles contents_;
    Download download_;
    LatestOnly runs_;
    QThreadPool worker_;
    VoicePackStatus status_ = VoicePackStatus::absent;
    double progress_ = 0;
    std::shared_ptr<NeuralVoice> voice_;
};
