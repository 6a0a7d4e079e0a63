#include "question_countdown.h"

using namespace std::chrono_literals;

QuestionCountdown::QuestionCountdown() {
    timer_.setInterval(1s);
    connect(&timer_, &QTimer::timeout, this, &QuestionCountdown::tick);
}

QuestionCountdown::State QuestionCountdown::state() const {
    if (remaining_ <= 0) return Ended;
    if (unattended_ >= 2) return Unattended;
    return seen_ ? Running : Paused;
}

void QuestionCountdown::setSeconds(int seconds) {
    if (std::exchange(seconds_, seconds) == seconds) return;
    remaining_ = seconds_;
    update();
}

/// A question that appears by itself, such as the first of a new day, waits for somebody.
void QuestionCountdown::setQuestion(const QString &question) {
    if (std::exchange(question_, question) == question) return;
    if (remaining_ > 0 && clock() - input_ > 1min) unattended_ = 2;
    remaining_ = seconds_;
    update();
}

void QuestionCountdown::setSeen(bool seen) {
    if (std::exchange(seen_, seen) != seen) update();
}

void QuestionCountdown::attend() {
    input_ = clock();
    if (std::exchange(unattended_, 0)) update();
}

/// A question that is still open after the computer slept starts again when somebody is there.
void QuestionCountdown::tick() {
    const Moment before = std::exchange(ticked_, clock());
    if (ticked_ - before > 10s) {
        unattended_ = 2;
        remaining_ = seconds_;
        return update();
    }
    const bool isExpired = --remaining_ <= 0;
    unattended_ += isExpired;
    update();
    if (isExpired) emit expired(question_);
}

void QuestionCountdown::update() {
    if (state() != Running) timer_.stop();
    else if (!timer_.isActive()) {
        ticked_ = clock();
        timer_.start();
    }
    emit changed();
}
