#pragma once
#include <QTranslator>
#include <QtQml/qqmlregistration.h>

/// Translates the texts of Qt's own dialogs while it exists. `words` maps the English texts.
class QtDialogTranslator : public QTranslator {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QVariantMap words MEMBER words_ WRITE setWords FINAL)
public:
    ~QtDialogTranslator() override { QCoreApplication::removeTranslator(this); }
    /// Not while it is installed, since other threads translate too.
    void setWords(const QVariantMap &words) {
        QCoreApplication::removeTranslator(this);
        words_ = words;
        QCoreApplication::installTranslator(this);
    }
    QString translate(const char *, const char *english, const char *, int) const override {
        return words_.value(english).toString();
    }

private:
    QVariantMap words_;
};
