#pragma once
#include "core/task.h"
#include <QQmlEngine>
#include <QStandardPaths>
#include <QUrl>

/// Shows the desktop's own window for choosing a file, as its other programs do. The window closes
/// when this ends.
class DesktopFileChooser : public QObject {
    Q_OBJECT
    QML_ELEMENT
public:
    ~DesktopFileChooser() override;
    /// `kind` names the files that may be chosen: those with these endings, or else all pictures
    /// that the program can read.
    Q_INVOKABLE void choose(const QString &title, const QString &kind,
        const QStringList &endings = {}, bool several = false);
    /// Asks where a new file shall lie.
    Q_INVOKABLE void place(const QString &title, const QString &name);

signals:
    /// There are no files when the learner turned away.
    void answered(const QList<QUrl> &files);
    /// This desktop has no such window. The learner's pictures or documents lie in the folder.
    void missing(const QUrl &folder);

private slots:
    void take(uint refusal, const QVariantMap &results);

private:
    Task<> ask(
        QString method, QString title, QVariantMap options, QStandardPaths::StandardLocation usual);
    QString question_;  // where the desktop speaks of the open window
};
