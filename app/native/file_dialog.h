#pragma once
#include "core/task.h"

/// The desktop's own dialog for choosing a file. It closes when its owner ends.
class FileDialog : public QObject {
    Q_OBJECT
public:
    ~FileDialog() override;
    /// The path of a picture, or nothing when the learner thinks better of it. Fails where the desktop has no such dialog.
    Task<std::optional<QString>> choosePicture(QString title);

private slots:
    void take(uint refused, const QVariantMap &results);

private:
    QString question_;  // where the desktop speaks of the open dialog
    std::optional<Answer<std::optional<QString>>> answer_;
};
