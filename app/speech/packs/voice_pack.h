#pragma once
#include "download.h"
#include "speech/neural_voice.h"

enum class VoicePackStatus { absent, downloading, paused, ready, cancelled, failed };

/// One file that is downloaded for a voice.
struct VoiceFile {
    QString name;              // below the folder of the pack
    qint64 size;               // tells how much of the whole it is
    QByteArray sha256 = {};    // of the downloaded file, where it is known
    QByteArray finished = {};  // the same once it is prepared, where that changes the file
    // what is there once it is prepared, where that isn't the file itself
    QString becomes = {};
    // makes of it what the voice reads, on another thread
    std::function<void(const QString &path)> prepare = nullptr;
};

/// What a pack is made of.
struct VoiceFiles {
    QString folder;
    QByteArray address;  // of the folder that has the files
    QList<VoiceFile> files;
    // tells that all files were checked; without it their presence does
    QString marker = {};
    NeuralVoice::Open open;
};

/// A voice that the learner downloads once. Its download goes on whatever page is open, and after a
/// restart where it was.
class VoicePack : public QObject {
    Q_OBJECT
public:
    VoicePack(HttpClient &web, VoiceFiles contents);

    VoicePackStatus status() const { return status_; }
    double progress() const { return progress_; }
    /// Speaks as soon as the pack is ready. Until then there is nobody.
    std::shared_ptr<NeuralVoice> voice() const { return voice_; }

    void install();
    void pause();
    void resume();
    void cancel();
    Task<> remove();

signals:
    void changed();
    void installed();
    void removed();
    /// The disk takes no more.
    void refused();

private:
    Task<> fetchAll(Run);
    Task<> fetch(Run, VoiceFile file, double before, double whole);
    bool isThere(const VoiceFile &file) const;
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
