#pragma once
#include <QObject>
#include <QUrl>

/// Opens URLs in the default programs of the desktop. Handles all calls of
/// `QDesktopServices::openUrl`.
class ExternalPrograms : public QObject {
    Q_OBJECT
public:
    ExternalPrograms();
    ~ExternalPrograms() override;

public slots:
    void open(const QUrl &address);

signals:
    /// No program can open this URL.
    void missing(const QUrl &address);
};
