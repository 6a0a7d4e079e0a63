#pragma once
#include "core/task.h"
#include <QQmlEngine>
#include <QStandardPaths>
#include <QUrl>

/// The file dialog of the desktop, from its portal (D-Bus). Destroying this closes the dialog.
class DesktopFileChooser : public QObject {
    Q_OBJECT
    QML_ELEMENT
public:
    ~DesktopFileChooser() override;
    /// Asks for existing files. `kind` is the name of the filter for these extensions; without
    /// `endings`, it accepts all supported images.
    Q_INVOKABLE void choose(const QString &title, const QString &kind,
        const QStringList &endings = {}, bool several = false);
    /// Asks where to save a new file.
    Q_INVOKABLE void place(const QString &title, const QString &name);

signals:
    /// Empty if the dialog was cancelled.
    void answered(const QList<QUrl> &files);
    /// The desktop has no portal. `folder` is the usual one for such files.
    void missing(const QUrl &folder);

private slots:
    void take(uint refusal, const QVariantMap &results);

private:
    Task<> ask(
        QString method, QString title, QVariantMap options, QStandardPaths::StandardLocation usual);
    QString question_;  // D-Bus path of the open dialog
};
