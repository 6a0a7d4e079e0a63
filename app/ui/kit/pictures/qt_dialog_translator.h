#pragma once
#include <QTranslator>
#include <QtQml/qqmlregistration.h>

/// Translates the texts of Qt's own dialogs while it exists. `words` maps the English texts.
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
