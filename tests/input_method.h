#pragma once
#include <QGuiApplication>
#include <private/qinputmethod_p.h>
#include <qpa/qplatforminputcontext.h>

/// Simulates an input method for Korean and Japanese.
class InputMethod : public QPlatformInputContext {
public:
    InputMethod() { QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = this; }
    ~InputMethod() override {
        QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = nullptr;
    }
    void compose(const QString &word) { send(word_ = word, {}); }
    void commit() override {
        if (!word_.isEmpty()) send({}, std::exchange(word_, {}));
    }
    static void send(const QString &composing, const QString &done) {
        QInputMethodEvent event(composing, {});
        event.setCommitString(done);
        QCoreApplication::sendEvent(QGuiApplication::focusObject(), &event);
    }

private:
    QString word_;
};
