#pragma once
#include "app.h"
#include "core/http/curl_client.h"
#include "core/router.h"
#include "core/waiting.h"
#include "data/auth/auth_controller.h"
#include "devserver/dev_server.h"
#include "test_support.h"
#include "kit.h"
#include "l10n/texts.h"
#include "native/host_channels.h"
#include "native/secure_store.h"
#include "session.h"
#include "ui.h"
#include <QQuickWindow>
#include <QTemporaryDir>

/// A keychain that persists between runs of the application. While `locked`, it can't be read,
/// and changes only last until the end of the run. While `silent`, reads don't return.
struct LastingStore : SecureStore {
    LastingStore(MemoryStore &kept, const bool &locked, const bool &silent)
        : kept(kept), locked(locked), silent(silent) {}
    Task<std::optional<QString>> read(QString key) override {
        while (silent) co_await pause(*this, std::chrono::milliseconds(10));
        if (locked) emit unavailable("It is locked");
        co_return co_await place().read(key);
    }
    Task<> write(QString key, QString value) override { return place().write(key, value); }
    Task<> remove(QString key) override {
        co_await place().remove(key);
        if (locked && kept.values.contains(key)) throw SecureStoreFailure("It is locked");
    }
    bool isLocked() const override { return locked; }
    MemoryStore &place() { return locked ? thisRun : kept; }
    MemoryStore &kept, thisRun;
    const bool &locked, &silent;
};

/// Selects the account of `./run --demo`: `Learner learner(server, Demo);`
inline constexpr struct DemoLearner {
} Demo;

/// What the models read in pictures of games: `DevServer server({.gameText = gameLine});`
inline constexpr const char *gameLine = "約束の時間まで、あと少し。";

/// Drives the real application with a development server, like a learner.
class Learner {
public:
    explicit Learner(DevServer &server) : server_(server) { start(); }
    /// Signed in to an account with 3,000 words and 400 days of study.
    Learner(DevServer &server, DemoLearner) : Learner(server) {
        server.addAccount("demo@example.com", "kotoba42", 400);
        if (!comeIn("demo@example.com", "kotoba42")) failOrEnd("Nobody could sign in");
    }

    /// Starts or restarts the application.
    void start(const QString &location = "/splash") {
        app.reset();
        app = std::make_unique<App>(
            Platform{.preferences = std::make_shared<Preferences>(folder_.path()),
                .secrets = std::make_shared<LastingStore>(secrets, locked, silent),
                .web = std::make_shared<CurlClient>(),
                .host = std::make_shared<HostChannels>(),
                .server = QByteArray::fromStdString(server_.url()),
                .folder = folder_.path(),
                .version = "1.0.0",
                .location = location});
        // without animations, so that buttons don't move
        app->kit.appearance.setSystem({.reducedMotion = true});
        app->view()->setParentItem(window.contentItem());
        resize({1120, 820});
        window.show();
        window.requestActivate();
    }
    void resize(QSize size) {
        window.resize(size);
        app->view()->setSize(size);
    }

    QString location() const { return app->router.location(); }
    bool comesTo(const QString &location) {
        return waitUntil([&] { return this->location() == location; });
    }
    bool sees(const QString &key) {
        return waitUntil([&] { return find(key) != nullptr; });
    }
    bool reads(const QString &key, const QString &text) {
        return waitUntil([&] { return textOf(key).contains(text); });
    }

    /// Clicks the control with this `objectName` and returns its position. Scrolls to it, and waits
    /// while the button is `fresh`, or covered by a sheet that is still closing.
    QPoint press(const QString &key) {
        const auto ready = [&] {
            const QQuickItem *item = find(key);
            return item && scrollTo(*item) && !isCovered(*item) &&
                !item->property("fresh").toBool() &&
                !app->kit.stalePressFilter.isStale({.place = middleOf(*item)});
        };
        if (!waitUntil(ready)) {
            failOrEnd("Nothing to press on " + location() + ": " + key);
            return {};
        }
        window.grabWindow();  // completes the layout
        (void)waitUntil(ready);
        return press(*find(key));
    }
    QPoint press(const QQuickItem &item) {
        const QPoint place = middleOf(item);
        QTest::mouseClick(&window, Qt::LeftButton, {}, place);
        QCoreApplication::processEvents();
        // or a form that has closed already would still take the next "Back"
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        return place;
    }
    /// A double click, out of habit.
    void pressTwice(const QString &key) {
        const QPoint place = press(key);
        window.grabWindow();
        QTest::lastMouseTimestamp -= QTest::mouseDoubleClickInterval;
        QTest::mouseClick(&window, Qt::LeftButton, {}, place);
    }
    void type(const QString &key, const QString &text) {
        press(key);
        QTest::keySequence(&window, QKeySequence::SelectAll);
        type(text);
    }
    void type(const QString &text) {
        for (const QChar letter : text)
            QTest::sendKeyEvent(QTest::Click, &window, Qt::Key_unknown, letter, Qt::NoModifier);
    }
    void pressKey(Qt::Key key) {
        (void)waitUntil([&] { return !app->kit.stalePressFilter.isStale({.key = key}); });
        QTest::keyClick(&window, key);
    }

    /// Signs in without the form, once the sign-in page is open.
    bool comeIn(const QString &email, const QString &password) {
        if (!comesTo("/login")) return false;
        tryToSignIn(*app, email, password).detach();
        return comesTo("/words");
    }
    static Task<> tryToSignIn(App &app, QString email, QString password) {
        try {
            co_await app.auth.signIn(email, password);
        } catch (const std::exception &) {
            // The error is displayed.
        }
    }

    QQuickItem *find(const QString &key) const { return findIn(window.contentItem(), key); }
    QString textOf(const QString &key) const {
        const QQuickItem *item = find(key);
        return item ? item->property("text").toString() : QString();
    }

    /// All clickable controls.
    QList<QQuickItem *> controls() const {
        QList<QQuickItem *> found, items{app->view()};
        for (qsizetype i = 0; i < items.size(); ++i) {
            if (!items[i]->isVisible() || !items[i]->isEnabled()) continue;
            const bool answers = items[i]->inherits("QQuickAbstractButton") ||
                items[i]->inherits("QQuickTextInput") || items[i]->inherits("QQuickMouseArea");
            if (answers && QRect({}, window.size()).contains(middleOf(*items[i])))
                found += items[i];
            items += items[i]->childItems();
        }
        return found;
    }

    /// Data folder of the application.
    QString folder() const { return folder_.path(); }

private:
    static QPoint middleOf(const QQuickItem &item) {
        return item.mapToScene({item.width() / 2, item.height() / 2}).toPoint();
    }
    /// Scrolls the page so that the control is visible. Returns false if it lies outside the
    /// window.
    bool scrollTo(const QQuickItem &control) const {
        for (QQuickItem *page = control.parentItem(); page; page = page->parentItem()) {
            if (!page->inherits("QQuickFlickable")) continue;
            const qreal y = control.mapToItem(page, {0, control.height() / 2}).y();
            if (y < 0 || y > page->height())
                page->setProperty(
                    "contentY", page->property("contentY").toReal() + y - page->height() / 2);
        }
        return QRect({}, window.size()).contains(middleOf(control));
    }
    static bool isCovered(const QQuickItem &control) {
        const QQuickItem *page = &control;
        for (const QQuickItem *around; (around = page->parentItem()); page = around) {
            if (!qobject_cast<const PageStackView *>(around)) continue;
            const auto isAbove = [&](const QQuickItem *other) {
                return other->isVisible() && other->z() > page->z();
            };
            if (std::ranges::any_of(around->childItems(), isAbove)) return true;
        }
        return false;
    }
    static QQuickItem *findIn(QQuickItem *top, const QString &key) {
        for (QQuickItem *item : top->childItems()) {
            if (!item->isVisible()) continue;
            if (item->objectName() == key) return item;
            if (QQuickItem *found = findIn(item, key)) return found;
        }
        return nullptr;
    }

    DevServer &server_;
    QTemporaryDir folder_;  // removed after the application has written its last file

public:
    MemoryStore secrets;
    bool locked = false, silent = false;  // state of the keychain
    QQuickWindow window;
    std::unique_ptr<App> app;
};
