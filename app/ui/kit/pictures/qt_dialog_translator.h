#pragma once
#include <QTranslator>
#include <QtQml/qqmlregistration.h>

/// Words for Qt's own windows, by those that it has in English. They hold as long as this lives.
class QtDialogTranslator : public QTranslator {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantMap words MEMBER words_ FINAL)
public:
    QtDialogTranslator() { QCoreApplication::installTranslator(this); }
    QString translate(const char *, const char *english, const char *, int) const override {
        return words_.value(english).toString();
    }

private:
    QVariantMap words_;
};
