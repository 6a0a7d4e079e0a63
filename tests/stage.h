#pragma once
#include "test_support.h"
#include "kit.h"
#include "l10n/texts.h"
#include <QQmlComponent>
#include <QQuickWindow>

/// Displays QML in a window.
struct Stage {
    explicit Stage(const QByteArray &qml) : kit(engine) {
        engine.provide(texts);
        kit.appearance.setSystem({.reducedMotion = true});
        QQmlComponent component(&engine);
        component.setData("import QtQuick; import Quelta.Kit\n" + qml, {});
        item.reset(qobject_cast<QQuickItem *>(component.create()));
        if (!item) qFatal("%s", qPrintable(component.errorString()));
        window.resize(600, std::max(400, int(item->height())));
        item->setParentItem(window.contentItem());
        window.show();
        window.requestActivate();
        [&] { QVERIFY(waitUntil([&] { return window.isActive(); })); }();
    }
    QQuickItem *find(const QString &key) const {
        QList<QQuickItem *> items{item.get()};
        for (qsizetype i = 0; i < items.size(); ++i) {
            if (items[i]->objectName() == key) return items[i];
            items += items[i]->childItems();
        }
        qFatal("There is no %s", qPrintable(key));
    }
    QPoint middleOf(const QString &key) const {
        const QQuickItem *found = find(key);
        return found->mapToScene({found->width() / 2, found->height() / 2}).toPoint();
    }
    void press(const QString &key) {
        window.grabWindow();  // completes the layout
        QTest::mouseClick(&window, Qt::LeftButton, {}, middleOf(key));
    }
    void type(const QString &text) {
        for (const QChar letter : text)
            QTest::sendKeyEvent(QTest::Click, &window, Qt::Key_unknown, letter, Qt::NoModifier);
    }
    /// Simulates an input method during and after a composition.
    void compose(const QString &preedit, const QString &commit = {}) {
        QInputMethodEvent event(preedit, {});
        event.setCommitString(commit);
        QCoreApplication::sendEvent(window.activeFocusItem(), &event);
    }
    QString log() const { return item->property("log").toString(); }

    AppEngine engine;
    Texts texts;
    Kit kit;
    QQuickWindow window;
    std::unique_ptr<QQuickItem> item;
};
