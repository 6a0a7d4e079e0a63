/*
 * Installs a voice by going through its list of files: each is checked, fetched if needed,
 * verified, prepared and checked again, and after the last one the voice object is created. The
 * status decides whether a call has an effect, and changes only through `show`. Checks,
 * preparation and deletion share a pool of one thread, so a deletion runs after the work queued
 * before it. Resuming starts the loop from the first file, and files that pass their check are
 * skipped.
 */
#include "voice_pack.h"
#include "core/background.h"
#include <QCryptographicHash>
#include <QDir>
#include <QFile>

/// A downloaded file has the wrong checksum.
struct VoiceFileDamaged : std::runtime_error {
    explicit VoiceFileDamaged(const QString &name)
        : std::runtime_error("A voice's file is damaged: " + name.toStdString()) {}
};

/// Whether a local problem caused the failure, such as a full disk.
static bool isLocalFailure(const std::exception &failure) {
    // Decided by exclusion: an exception of another type, such as one from `prepare`, counts as
    // local too and leads to deletion of the folder.
    return !dynamic_cast<const HttpFailure *>(&failure) &&
        !dynamic_cast<const VoiceFileDamaged *>(&failure);
}

// Gives lowercase hex, so expected checksums must be lowercase as well. An unreadable file gives
// an empty result, which never matches, because callers compare only with a checksum that isn't
// empty.
static QByteArray sha256Of(const QString &path) {
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Sha256);
    if (!file.open(QIODevice::ReadOnly) || !hash.addData(&file)) return {};
    return hash.result().toHex();
}

VoicePack::VoicePack(HttpClient &web, VoiceFiles contents)
    : contents_(std::move(contents)), download_(web) {
    worker_.setMaxThreadCount(1);
    if (isInstalled()) show(VoicePackStatus::ready, 1);
}

// Looks at existence only, without hashing, as the constructor calls it. If there is a marker, the
// files themselves aren't looked at.
bool VoicePack::isInstalled() const {
    if (!contents_.marker.isEmpty()) return QFile::exists(pathOf(contents_.marker));
    return std::ranges::all_of(
        contents_.files, [this](const VoiceFile &file) { return QFile::exists(resultOf(file)); });
}

/// Also verifies the checksum, if there is one.
bool VoicePack::isComplete(const VoiceFile &file) const {
    const QString path = resultOf(file);
    // `finished` comes first because the file on disk is the result of `prepare`, whose bytes can
    // differ from the download. Without either checksum, existence is enough.
    const QByteArray expected = file.finished.isEmpty() ? file.sha256 : file.finished;
    return QFile::exists(path) && (expected.isEmpty() || sha256Of(path) == expected);
}

void VoicePack::install() {
    if (status_ == VoicePackStatus::downloading || status_ == VoicePackStatus::paused) return;
    show(VoicePackStatus::downloading, 0);
    fetchAll(runs_.start()).detach();
}

void VoicePack::pause() {
    if (status_ != VoicePackStatus::downloading) return;
    runs_.cancel();
    // Ends the transfer, which has its own runs and request. The partial file stays, so that
    // `resume` can continue from its size.
    download_.stop();
    show(VoicePackStatus::paused, progress_);
}

void VoicePack::resume() {
    if (status_ != VoicePackStatus::paused) return;
    show(VoicePackStatus::downloading, progress_);
    fetchAll(runs_.start()).detach();
}

void VoicePack::cancel() {
    if (status_ != VoicePackStatus::downloading && status_ != VoicePackStatus::paused) return;
    runs_.cancel();
    download_.stop();
    discardFiles();
    show(VoicePackStatus::cancelled, 0);
}

/// After running preparations.
void VoicePack::discardFiles() {
    worker_.start([folder = contents_.folder] { QDir(folder).removeRecursively(); });
}

Task<> VoicePack::remove() {
    co_await inBackground(
        [folder = contents_.folder] {
            // A missing folder counts as removed. If the removal fails, the lines after the wait
            // aren't reached, and the voice and the status stay as they are.
            if (QDir(folder).exists() && !QDir(folder).removeRecursively())
                throw std::runtime_error("The voice's files can't be removed");
        },
        worker_);
    // Whoever still holds the pointer, such as a playback in preparation, keeps the voice alive
    // until it is done.
    voice_.reset();
    emit removed();
    show(VoicePackStatus::absent, 0);
}

/// Downloads the missing and damaged files.
Task<> VoicePack::fetchAll(Run run) {
    double here = 0, whole = 0;
    for (const VoiceFile &file : contents_.files) whole += double(file.size);
    try {
        for (const VoiceFile &file : contents_.files) {
            const bool there =
                co_await inBackground([this, file] { return isComplete(file); }, worker_);
            // Each file gets a part of the progress in proportion to its size: with files of 100
            // and 300 bytes, the second starts at 0.25 and has a share of 0.75.
            if (!there) co_await fetch(run, file, here / whole, double(file.size) / whole);
            here += double(file.size);
            // never decreases when a file is checked again
            show(VoicePackStatus::downloading, std::max(progress_, here / whole));
        }
        if (!contents_.marker.isEmpty()) {
            QFile marker(pathOf(contents_.marker));
            // A buffered write can succeed although the disk is full, so the result of `flush`
            // counts too.
            if (!marker.open(QIODevice::WriteOnly) || marker.write("ok") != 2 || !marker.flush())
                throw std::runtime_error(marker.errorString().toStdString());
        }
    } catch (const std::exception &failure) {
        unhandledFailure(std::current_exception());
        if (isLocalFailure(failure)) {
            // After a network failure or a wrong checksum the other files stay instead, and the
            // next `install` skips those that are complete.
            discardFiles();
            emit refused();
        } else emit failed();
        co_return show(VoicePackStatus::failed, progress_);
    }
    // Creates the voice before `installed` is emitted, so that listeners find it.
    show(VoicePackStatus::ready, 1);
    emit installed();
}

Task<> VoicePack::fetch(Run, VoiceFile file, double before, double share) {
    const QString path = pathOf(file.name);
    const auto tell = [=, this](qint64 here, qint64 whole) {
        // An unknown total can't be divided by, so the progress stays where it is. With `before`
        // 0.25 and `share` 0.75, half of the file gives 0.625.
        if (whole)
            show(VoicePackStatus::downloading,
                before + share * std::min(1.0, double(here) / double(whole)));
    };
    co_await download_.fetch(contents_.address + "/" + file.name.toUtf8(), path, tell);
    co_await inBackground(
        [this, file, path] {
            try {
                if (!file.sha256.isEmpty() && sha256Of(path) != file.sha256)
                    throw VoiceFileDamaged(file.name);
                if (file.prepare) file.prepare(path);
                // Looks at the result of `prepare`, which may be another file than the one
                // verified above.
                if (!isComplete(file)) throw VoiceFileDamaged(file.name);
                QFile::remove(path + ".part");  // is left if the server gave all again
            } catch (const std::exception &) {
                // If it stayed, a file without a checksum would pass `isComplete` next time,
                // although its preparation had failed.
                QFile::remove(path);
                throw;
            }
        },
        worker_);
}

void VoicePack::show(VoicePackStatus status, double progress) {
    // Data arrives in many small pieces, so listeners only hear of a new status or a new whole
    // percentage: 0.421 to 0.424 stays at 42, while 0.426 gives 43.
    const bool seen = status != status_ || qRound(progress * 100) != qRound(progress_ * 100);
    status_ = status;
    progress_ = progress;
    if (status == VoicePackStatus::ready && !voice_)
        voice_ = std::make_shared<NeuralVoice>(contents_.open);
    if (seen) emit changed();
}
