#pragma once
#include <QObject>

class Session;

/// Signals changes that may affect the words of the quiz: of words, wordbooks and settings.
class QuizSourceObserver : public QObject {
    Q_OBJECT
public:
    explicit QuizSourceObserver(Session &session);

signals:
    void changed();
};
