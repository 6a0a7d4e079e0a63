#pragma once
#include <QLocalServer>

/// Lets one Quelta at a time work on a folder, since two would overwrite what the other remembers.
class SingleInstance : public QObject {
    Q_OBJECT
public:
    enum Outcome { Begun, HandedOver, Unanswered };

    explicit SingleInstance(const QString &folder);
    ~SingleInstance() override;
    /// This one may run, or the other one has come forward and shows the location, if there is one,
    /// or it is there but doesn't answer.
    Outcome begin(const QString &location);

signals:
    void opened(const QString &location);

private:
    bool holdFolder() const;
    bool handOver(const QString &location, int patience) const;
    void listen();

    const int folder_;          // locked as long as this program lives, however it ends
    const QString socketName_;  // where the others knock
    QLocalServer server_;
};
