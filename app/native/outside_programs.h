#pragma once
#include <QObject>
#include <QUrl>

/// Opens URLs in the default programs of the desktop. Handles all calls of
/// `QDesktopServices::openUrl`.
class OutsidePrograms : public QObject {
    Q_OBJECT
public:
    OutsidePrograms();
    ~OutsidePrograms() override;

public slots:
    void open(const QUrl &address);

signals:
    /// No program can open this URL.
    void missing(const QUrl &address);
};
