#pragma once
#include "capture_history.h"
#include "capture_profile.h"
#include <QDir>
#include <QFile>

/// The readable profiles. `areWhole` is false if the latest revision of one is damaged or from a
/// newer version.
struct StoredProfiles {
    QList<CaptureProfile> all = {};
    bool areWhole = true;
};

/// Stores profiles with their history and images on this device. Only one process can write; others
/// read. All functions block, and throw a `GameProfileFailure`.
class GameProfileStore {
public:
    GameProfileStore(const QString &folder, const QString &flavor, const QString &userId);
    /// Completes deletions that a crash has interrupted.
    void open();
    bool isWriter() const { return lock_.isOpen(); }

    StoredProfiles profiles() const;
    void save(const CaptureProfile &profile);
    void remove(const QString &profile);

    CaptureHistory history(const QString &profile);
    void append(const QString &profile, const QString &run, Json record);
    void clearHistory(const QString &profile);

    /// Returns the ID of the image, or nothing if it is too large.
    std::optional<QString> saveImage(const QString &profile, const QByteArray &png);
    QByteArray image(const QString &profile, const QString &id) const;
    void removeImage(const QString &profile, const QString &id);
    /// Deletes the oldest images above the limit, and those that aren't `wanted`, if given.
    void trimImages(const QString &profile, const std::optional<QSet<QString>> &wanted = {});

private:
    void mayWrite() const;
    std::optional<CaptureProfile> revision(const QString &profile, int number) const;
    QString place(const char *kind, const QString &profile) const;
    const QDir root_;
    QFile lock_;
};
