#pragma once
#include <QObject>

class Session;

/// Tells when the quiz may ask other words than before, or in another way: for whatever was done to
/// words, wordbooks and its settings.
class QuizSourceObserver : public QObject {
    Q_OBJECT
public:
    explicit QuizSourceObserver(Session &session);

signals:
    void changed();
};
