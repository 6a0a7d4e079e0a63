#pragma once
#include "core/date_time.h"
#include <QTimer>
#include <QtQml/qqmlregistration.h>

/// Counts down the time for a question.
class QuestionCountdown : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(int seconds READ seconds WRITE setSeconds NOTIFY changed FINAL)  // 0: no limit
    Q_PROPERTY(QString question READ question WRITE setQuestion NOTIFY changed FINAL)
    Q_PROPERTY(bool seen READ isSeen WRITE setSeen NOTIFY changed FINAL)
    Q_PROPERTY(int remaining READ remaining NOTIFY changed FINAL)
public:
    enum State {
        Ended,  // the time is up, or there is no limit
        Running,
        Paused,      // the question isn't seen, or was answered
        Unattended,  // waiting for input
    };
    Q_ENUM(State)

    QuestionCountdown();
    State state() const;
    int seconds() const { return seconds_; }
    void setSeconds(int seconds);
    QString question() const { return question_; }
    /// Starts again for another question.
    void setQuestion(const QString &question);
    bool isSeen() const { return seen_; }
    void setSeen(bool seen);
    int remaining() const { return remaining_; }

    /// There was input, so somebody is there.
    Q_INVOKABLE void attend();
    void tick();

    std::function<Moment()> clock = momentNow;

signals:
    void changed();
    void expired(const QString &question);

private:
    void update();

    QTimer timer_;
    Moment input_ = momentNow();  // the latest; opening the page was one
    Moment ticked_;
    QString question_;
    int seconds_ = 0, remaining_ = 0;
    int unattended_ = 0;  // questions that expired since the last input
    bool seen_ = false;
};
