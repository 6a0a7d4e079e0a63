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
    Q_PROPERTY(bool first MEMBER first_ CONSTANT FINAL)
public:
    /// `first` when there is no way back from it: the first page of a tab.
    Later(Texts &texts, QString titleKey, bool first);
    QString title() const;

signals:
    void changed();

private:
    Texts &texts_;
    const QString titleKey_;
    const bool first_;
};
