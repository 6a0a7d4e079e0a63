#pragma once
#include "core/app_engine.h"
#include "text_tree.h"

/// The QML singleton `Tr`.
struct TrSingleton {
    Q_GADGET
    QML_FOREIGN(TextTree)
    QML_NAMED_ELEMENT(Tr)
    QML_SINGLETON
public:
    static TextTree *create(QQmlEngine *engine, QJSEngine *) {
        return new TextTree(*static_cast<AppEngine *>(engine)->provided<Texts>());
    }
};
