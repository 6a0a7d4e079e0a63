#pragma once
#include <QObject>
#include <QUrl>

/// Opens sites and new mails in the learner's own programs, whoever asks Qt for it.
class OutsidePrograms : public QObject {
    Q_OBJECT
public:
    OutsidePrograms();
    ~OutsidePrograms() override;

public slots:
    void open(const QUrl &address);

signals:
    /// There is no program for such an address.
    void missing(const QUrl &address);
};
