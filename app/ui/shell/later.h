#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

class Texts;

/// A page that is still to come: it has its place and its title.
class Later : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by its route")
    Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
public:
    Later(Texts &texts, QString titleKey);
    QString title() const;

signals:
    void changed();

private:
    Texts &texts_;
    const QString titleKey_;
};
