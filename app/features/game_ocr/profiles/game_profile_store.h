#pragma once
#include "capture_history.h"
#include "capture_profile.h"
#include <QDir>
#include <QFile>

/// Those that could be read. The newest revision of a profile may be damaged, or of a newer Quelta.
struct StoredProfiles {
    QList<CaptureProfile> all = {};
    bool areWhole = true;
};

/// Keeps a learner's profiles on this device, with all that was read with them. Only one may write
/// there at a time: whoever comes second reads. What fails throws a `GameProfileFailure`. It waits
/// for the disk.
class GameProfileStore {
public:
    GameProfileStore(const QString &folder, const QString &flavor, const QString &userId);
    /// Finishes what a crash has left.
    void open();
    bool isWriter() const { return lock_.isOpen(); }

    StoredProfiles profiles() const;
    void save(const CaptureProfile &profile);
    void remove(const QString &profile);

    CaptureHistory history(const QString &profile);
    void append(const QString &profile, const QString &run, Json record);
    void clearHistory(const QString &profile);

    /// Gives the name under which the picture is found, unless it is too large.
    std::optional<QString> saveImage(const QString &profile, const QByteArray &png);
    QByteArray image(const QString &profile, const QString &id) const;
    /// Lets the oldest pictures go when there are too many, and all that nobody refers to, if that
    /// is known.
    void trimImages(const QString &profile, const std::optional<QSet<QString>> &wanted = {});

private:
    void mayWrite() const;
    std::optional<CaptureProfile> revision(const QString &profile, int number) const;
    QString place(const char *kind, const QString &profile) const;
    const QDir root_;
    QFile lock_;
};
