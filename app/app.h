#pragma once
#include "core/app_engine.h"
#include "core/router.h"
#include "l10n/texts.h"

/// One running instance of the application. Its parts come from outside, so that the tour and the tests run the real screens.
class App : public QObject {
    Q_OBJECT
public:
    App();
    ~App() override { router.closeAll(); }

    Texts texts;

private:
    AppEngine engine_;

public:
    Router router;  // last, so that the pages end first
};
