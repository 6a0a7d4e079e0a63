#pragma once
#include "core/task.h"
#include <QQmlEngine>
#include <QUrl>

/// Shows the desktop's own window for choosing a file, as its other programs do. The window closes when this ends.
class DesktopFileChooser : public QObject {
    Q_OBJECT
    QML_ELEMENT
public:
    ~DesktopFileChooser() override;
    /// `kind` names the files that the program can read, which are pictures.
    Q_INVOKABLE void choosePicture(const QString &title, const QString &kind) { ask(title, kind).start(); }

signals:
    /// There is no file when the learner turned away.
    void answered(const QUrl &file);
    /// This desktop has no such window. The learner's pictures lie in the folder.
    void missing(const QUrl &folder);

private slots:
    void take(uint refusal, const QVariantMap &results);

private:
    Task<> ask(QString title, QString kind);
    QString question_;  // where the desktop speaks of the open window
};
