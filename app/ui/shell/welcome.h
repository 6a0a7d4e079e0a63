#pragma once
#include "data/repositories/word_repository.h"
#include <QtQml/qqmlregistration.h>

class OnboardingSeen;
class Router;

/// Greets a learner who is here for the first time. One who has words already, from another device, goes on to them at once.
class Welcome : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by its route")
    Q_PROPERTY(bool greets READ greets NOTIFY changed FINAL)
public:
    Welcome(OnboardingSeen &seen, Router &router, WordRepository &words);
    bool greets() const { return greets_; }
    Q_INVOKABLE void finish();

signals:
    void changed();

private:
    Task<> lookForWords();
    OnboardingSeen &seen_;
    Router &router_;
    WordRepository &words_;
    bool greets_ = false;
};
