/*
 * Puts itself in place of the platform's input context for as long as it lives. compose() shows an
 * unfinished word in the object that has focus, which must exist; commit() or reset(), depending
 * on the constructor's argument, then turns it into final text.
 */
#pragma once
#include <QGuiApplication>
#include <private/qinputmethod_p.h>
#include <qpa/qplatforminputcontext.h>

/// Simulates an input method for Korean and Japanese.
class InputMethod : public QPlatformInputContext {
public:
    /// Some commit only when they are reset.
    explicit InputMethod(bool onlyByReset = false) : onlyByReset_(onlyByReset) {
        QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = this;
    }
    ~InputMethod() override {
        QInputMethodPrivate::get(QGuiApplication::inputMethod())->testContext = nullptr;
    }
    void compose(const QString &word) { send(word_ = word, {}); }
    void commit() override {
        if (!onlyByReset_) finish();
    }
    void reset() override {
        if (onlyByReset_) finish();
    }
    static void send(const QString &composing, const QString &done) {
        QInputMethodEvent event(composing, {});
        event.setCommitString(done);
        QCoreApplication::sendEvent(QGuiApplication::focusObject(), &event);
    }

private:
    void finish() {
        // word_ is emptied before the event is sent, so a commit or reset during its handling does
        // not insert the word twice.
        if (!word_.isEmpty()) send({}, std::exchange(word_, {}));
    }
    const bool onlyByReset_;
    QString word_;
};
