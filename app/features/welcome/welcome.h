#pragma once
#include "core/view_model.h"
#include "data/repositories/wordbook_repository.h"

class App;
class Session;

struct WelcomeState {
    VALUE(WelcomeState)
    QML_VALUE_TYPE(welcomeState)
    FIELD(int, level) = 0;                      // of the JLPT; 0 when the learner named none
    OPTIONAL(SharedWordbookResponse, starter);  // the wordbook of that level
    FIELD(bool, added) = false;
};

/// Greets a learner who is here for the first time, and offers words to begin with. One who has
/// words already, from another device, goes on to them at once.
class Welcome : public ViewModel {
    VIEW_MODEL(WelcomeState)
public:
    explicit Welcome(App &app);
    /// Subscribes to the wordbook of the learner's level.
    Q_INVOKABLE void addStarter() {
        if (!busy() && !state_.added) subscribe().start();
    }
    /// Shows where the manual is, and then the words.
    Q_INVOKABLE void begin();
    Q_INVOKABLE void skip() { askAndLeave().start(); }

private:
    Task<> load(Run) override;
    Task<> lookAround();
    Task<> subscribe();
    Task<> askAndLeave();
    void leave();

    App &app_;
    Session &session_;
    WordbookRepository &wordbooks_;
};
