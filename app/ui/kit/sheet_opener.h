#pragma once
#include "core/app_engine.h"
#include "core/router.h"

/// Opens a sheet for a control of a page, and tells it the answer. A sheet that was dismissed has none.
class SheetOpener : public QObject {
    Q_OBJECT
    QML_ELEMENT
public:
    Q_INVOKABLE void open(const QString &file, const QVariantMap &properties = {}) { ask(file, properties).start(); }

signals:
    void answered(const QVariant &answer);

private:
    Task<> ask(QString file, QVariantMap properties) {
        auto *router = static_cast<AppEngine *>(qmlEngine(this))->provided<Router>();
        const QVariant answer = co_await router->ask(file, properties);
        if (answer.isValid()) emit answered(answer);
    }
};
