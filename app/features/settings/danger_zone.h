#pragma once
#include "core/view_model.h"

class App;

/// Deletes the learning progress or the account. Continues if the page is closed.
class DangerZone : public ViewModel {
    QML_CREATED_IN_CPP
public:
    explicit DangerZone(App &app) : ViewModel(Ready), app_(app) {}
    Q_INVOKABLE void reset();
    Q_INVOKABLE void deleteAccount();

private:
    Task<> askToReset();
    Task<> askToDeleteAccount();
    App &app_;
};
