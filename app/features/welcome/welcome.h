#pragma once
#include "core/view_model.h"
#include "data/repositories/wordbook_repository.h"

class App;
class Session;

struct WelcomeState {
    VALUE(WelcomeState)
    QML_VALUE_TYPE(welcomeState)
    FIELD(int, level) = 0;                      // JLPT level; 0 if none was chosen
    OPTIONAL(SharedWordbookResponse, starter);  // the wordbook of that level
    FIELD(bool, added) = false;
};

/// Welcomes new learners and offers a first wordbook. Skipped for those who already have words from
/// another device.
class Welcome : public ViewModel {
    VIEW_MODEL(WelcomeState)
public:
    explicit Welcome(App &app);
    /// Subscribes to the wordbook of the learner's level.
    Q_INVOKABLE void addStarter() {
        if (!busy() && !state_.added) subscribe().detach();
    }
    /// Shows the first tour, then the words.
    Q_INVOKABLE void begin();
    Q_INVOKABLE void skip() { askAndLeave().detach(); }

private:
    Task<> load(Run) override;
    Task<> loadStarter();
    Task<> startDaysInMorning();
    Task<> subscribe();
    Task<> askAndLeave();
    void leave();

    App &app_;
    Session &session_;
    WordbookRepository &wordbooks_;
};
