#pragma once
#include "core/router.h"
#include "quiz_due_count.h"

class AssistantTabEntry;
class AuthController;

/// The main view with its six tabs.
class Shell : public QObject {
    QML_CREATED_IN_CPP
    Q_PROPERTY(Router *router READ router CONSTANT FINAL)
    Q_PROPERTY(QuizDueCount *dueCount READ dueCount CONSTANT FINAL)
    Q_PROPERTY(bool emailUnverified READ emailUnverified NOTIFY learnerChanged FINAL)
public:
    Shell(Router &router, AuthController &auth, QuizDueCount &dueCount,
        AssistantTabEntry &assistantEntry);
    Router *router() { return &router_; }
    QuizDueCount *dueCount() { return &dueCount_; }
    bool emailUnverified() const;
    Q_INVOKABLE void press(int tab) { show(tab).start(); }

signals:
    void learnerChanged();

private:
    Task<> show(int tab);

    Router &router_;
    AuthController &auth_;
    QuizDueCount &dueCount_;
    AssistantTabEntry &assistantEntry_;
};
