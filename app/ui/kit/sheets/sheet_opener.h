#pragma once
#include "core/app_engine.h"
#include "core/router.h"

/// Opens a sheet from QML and signals its result. A dismissed sheet has none.
class SheetOpener : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool asking READ asking NOTIFY askingChanged FINAL)
public:
    /// Whether the sheet is open.
    bool asking() const { return asking_; }
    Q_INVOKABLE void open(const QString &file, const QVariantMap &properties = {}) {
        ask(file, properties).detach();
    }

signals:
    void askingChanged();
    void answered(const QVariant &answer);

private:
    Task<> ask(QString file, QVariantMap properties) {
        auto *router = AppEngine::of(this).provided<Router>();
        setAsking(true);
        const QVariant answer = co_await router->ask(file, properties);
        setAsking(false);
        if (answer.isValid()) emit answered(answer);
    }
    void setAsking(bool asking) {
        asking_ = asking;
        emit askingChanged();
    }

    bool asking_ = false;
};
