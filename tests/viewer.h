#pragma once
#include "kanji_lookup.h"
#include "learner.h"
#include <QQmlComponent>

/// Displays a QML component on an empty page of the application.
class Viewer : public Learner {
public:
    explicit Viewer(DevServer &server) : Learner(server) {
        server.addAccount("minji@example.com", "kotoba42");
        comeIn("minji@example.com", "kotoba42");
        app->router.go("/game-ocr");
        app->texts.setLocale(AppLocale::en);
    }
    ~Viewer() { shown.reset(); }

    /// Replaces the previous component. `qml` must name it "shown".
    void show(const QByteArray &qml) {
        shown.reset();
        QQmlComponent component(qmlEngine(app->view()));
        component.setData("import QtQuick\nimport Quelta.Cards\n" + qml, QUrl("shown.qml"));
        shown.reset(qobject_cast<QQuickItem *>(component.create()));
        if (!shown) qFatal("%s", qPrintable(component.errorString()));
        // hides the page below
        app->router.tabStack(app->router.tab()).top()->item()->setVisible(false);
        shown->setParentItem(app->router.root()->top()->item());
        shown->setPosition({300, 100});
        window.grabWindow();  // the layout is complete
    }

    /// The rectangle of a character in the window, from the text field inside `text`.
    QRectF letter(const QQuickItem &text, int position) const {
        QQuickItem *edit = text.childItems().first();
        QRectF from, to;
        QMetaObject::invokeMethod(
            edit, "positionToRectangle", Q_RETURN_ARG(QRectF, from), Q_ARG(int, position));
        QMetaObject::invokeMethod(
            edit, "positionToRectangle", Q_RETURN_ARG(QRectF, to), Q_ARG(int, position + 1));
        return edit->mapRectToScene(
            {from.topLeft(), QSizeF(to.y() == from.y() ? to.x() - from.x() : 10, from.height())});
    }
    QString log() const { return shown->property("log").toString(); }
    void pressAt(QPointF point) { QTest::mouseClick(&window, Qt::LeftButton, {}, point.toPoint()); }

    /// The kanji of the open card, or empty.
    QString openKanjiCard() const {
        const QQuickItem *card = find("kanji-card");
        return card ? card->property("card").value<KanjiCardState>().kanji : QString();
    }

    std::unique_ptr<QQuickItem> shown;
};
