#pragma once
#include "core/app_engine.h"
#include <QElapsedTimer>

/// The current notice of a running instance. It outlives the page that showed it, and is replaced
/// by a newer one. Only what comes at the same moment as a warning waits: "Saved", but the disk is
/// full.
class Notices : public QObject {
    Q_OBJECT
    Q_PROPERTY(QString text READ text NOTIFY changed FINAL)
    Q_PROPERTY(Variant variant READ variant NOTIFY changed FINAL)
    // what only screen readers say, since the page shows it
    Q_PROPERTY(QString spoken MEMBER spoken_ NOTIFY told FINAL)
public:
    enum Variant { Info, Warning };
    Q_ENUM(Variant)

    QString text() const { return text_; }
    Variant variant() const { return variant_; }

    Q_INVOKABLE void show(const QString &text, Notices::Variant variant = Info) {
        if (variant == Info && variant_ == Warning && !shown_.hasExpired(1000)) {
            next_ = text;
            return;
        }
        if (variant == Info) next_.clear();
        shown_.start();
        text_ = text;
        variant_ = variant;
        emit changed();
    }
    Q_INVOKABLE void dismiss() {
        variant_ = Info;
        show(QString(next_));
    }
    void tell(const QString &text) {
        for (const QString &next : {QString(), text}) {  // also the same text again
            spoken_ = next;
            emit told();
        }
    }

signals:
    void changed();
    void told();

private:
    QString text_, next_, spoken_;
    Variant variant_ = Info;
    QElapsedTimer shown_;
};

REGISTER_QML_SINGLETON(Notices, Notices)
