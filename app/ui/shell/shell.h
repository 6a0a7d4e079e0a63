#pragma once
#include "core/router.h"
#include "quiz_due_count.h"

class AssistantTabEntry;
class AuthController;
class Preferences;

/// The main view with its six tabs.
class Shell : public QObject {
    QML_CREATED_IN_CPP
    Q_PROPERTY(Router *router READ router CONSTANT FINAL)
    Q_PROPERTY(QuizDueCount *dueCount READ dueCount CONSTANT FINAL)
    Q_PROPERTY(bool unwritten READ unwritten NOTIFY unwrittenChanged FINAL)
    Q_PROPERTY(bool emailUnverified READ emailUnverified NOTIFY learnerChanged FINAL)
public:
    Shell(Router &router, AuthController &auth, QuizDueCount &dueCount,
        AssistantTabEntry &assistantEntry, const Preferences &preferences);
    Router *router() { return &router_; }
    QuizDueCount *dueCount() { return &dueCount_; }
    bool emailUnverified() const;
    /// Whether closing the program would lose ratings or words, since neither the server nor the
    /// disk has them.
    bool unwritten() const;
    Q_INVOKABLE void press(int tab) { show(tab).detach(); }

signals:
    void unwrittenChanged();
    void learnerChanged();

private:
    Task<> show(int tab);

    Router &router_;
    AuthController &auth_;
    QuizDueCount &dueCount_;
    AssistantTabEntry &assistantEntry_;
    const Preferences &preferences_;
};
