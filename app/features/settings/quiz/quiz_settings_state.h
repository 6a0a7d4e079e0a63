#pragma once
#include "core/value.h"
#include "data/api/study_api.h"

/// What is kept, what the learner has chosen since, and what that would mean.
struct QuizSettingsState {
    VALUE(QuizSettingsState)
    QML_VALUE_TYPE(quizSettingsState)
    FIELD(QuizSettingsResponse, saved) = {};
    FIELD(QuizSettingsResponse, chosen) = {};
    Q_PROPERTY(bool dirty READ dirty FINAL)
    // percent kept free for new words; -1: as many as fit the day
    Q_PROPERTY(int reserve READ reserve FINAL)
    // percent: what the other kinds leave
    Q_PROPERTY(int wordShare READ wordShare FINAL)
    // when a day starts by the device's clock; empty where that shows Korean time too
    Q_PROPERTY(QString dayStartHere READ dayStartHere FINAL)
    // of a day: words, examples, writing
    Q_PROPERTY(QList<int> cards READ cards FINAL)
    // chosen wordbooks that can no longer be viewed
    Q_PROPERTY(QStringList unavailable READ unavailable FINAL)

    /// What the server would be told.
    UpdateQuizSettingsRequest changes() const;
    bool dirty() const { return changes() != UpdateQuizSettingsRequest(); }
    int reserve() const { return chosen.newMixMode == "auto" ? -1 : chosen.newCardRatio; }
    int wordShare() const {
        return std::clamp(100 - chosen.exampleQuizRatio - chosen.writingQuizRatio, 0, 100);
    }
    QString dayStartHere() const;
    QList<int> cards() const;
    QStringList unavailable() const;
};
