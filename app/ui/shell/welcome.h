#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

class OnboardingSeen;
class Router;

/// Greets a learner who is here for the first time.
class Welcome : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("made by its route")
public:
    Welcome(OnboardingSeen &seen, Router &router) : seen_(seen), router_(router) {}
    Q_INVOKABLE void finish();

private:
    OnboardingSeen &seen_;
    Router &router_;
};
