#include "sign_out.h"
#include "auth_texts.h"
#include "data/auth/auth_controller.h"
#include "native/secure_store.h"
#include "ui.h"
#include <QGuiApplication>
#include <QKeyEvent>
#include <QWindow>

namespace {
/// Keeps the letters that somebody types before the sign-in page is there, until another key.
class TypingAhead : public QObject {
public:
    TypingAhead() { qGuiApp->installEventFilter(this); }
    void repeat() const {
        QWindow *window = QGuiApplication::focusWindow();
        if (!window || ended_ || typed_.isEmpty()) return;
        auto *press = new QKeyEvent(QEvent::KeyPress, Qt::Key_unknown, Qt::NoModifier, typed_);
        QCoreApplication::postEvent(window, press);
    }

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override {
        if (event->type() != QEvent::KeyPress || !receiver->isWindowType()) return false;
        const QString text = static_cast<QKeyEvent *>(event)->text();
        ended_ = ended_ || (!text.isEmpty() && text <= " ");
        typed_ += text;
        return false;
    }

private:
    QString typed_;
    bool ended_ = false;
};
}  // namespace

Task<> signOutOrWarn(AuthController &auth, const Ui &ui) {
    const TypingAhead typing;
    try {
        co_await auth.signOut();
        typing.repeat();
    } catch (const SecureStoreFailure &) { ui.warn(AuthTexts(ui.texts).signOutNotStored()); }
}
