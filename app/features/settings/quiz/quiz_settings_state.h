#pragma once
#include "core/value.h"
#include "data/api/study_api.h"

/// In which order new words come.
namespace NewCardOrder {
Q_NAMESPACE
QML_ELEMENT
enum Value { Recent, Oldest, Random };
Q_ENUM_NS(Value)
WIRE_NAMES(Value, "recent", "oldest", "random")
}  // namespace NewCardOrder

/// Saved and edited settings, and values derived from them.
struct QuizSettingsState {
    VALUE(QuizSettingsState)
    QML_VALUE_TYPE(quizSettingsState)
    FIELD(QuizSettingsResponse, saved) = {};
    FIELD(QuizSettingsResponse, chosen) = {};
    FIELD(bool, isHeard) = false;  // by a screen reader, which can't be used for handwriting
    Q_PROPERTY(bool dirty READ dirty FINAL)
    // percentage reserved for new words; -1 if automatic
    Q_PROPERTY(int reserve READ reserve FINAL)
    Q_PROPERTY(int newCardOrder READ newCardOrder FINAL)  // a `NewCardOrder`
    // percentage left by the other types of cards
    Q_PROPERTY(int wordShare READ wordShare FINAL)
    // start of the day by the device's clock; empty in the time zone of Korea
    Q_PROPERTY(QString dayStartHere READ dayStartHere FINAL)
    // number of word, cloze and handwriting cards per day
    Q_PROPERTY(QList<int> cards READ cards FINAL)
    // selected wordbooks that are no longer accessible
    Q_PROPERTY(QStringList unavailable READ unavailable FINAL)

    /// The fields to send to the server.
    UpdateQuizSettingsRequest changes() const;
    bool dirty() const { return changes() != UpdateQuizSettingsRequest(); }
    int reserve() const {
        return chosen.newMixMode == NewMixMode::automatic ? -1 : chosen.newCardRatio;
    }
    NewCardOrder::Value newCardOrder() const;
    int writingShare() const { return isHeard ? 0 : chosen.writingQuizRatio; }
    int wordShare() const {
        return std::clamp(100 - chosen.exampleQuizRatio - writingShare(), 0, 100);
    }
    /// The start of the day by the device's clock, such as "18:00".
    QString dayStartLocal() const;
    QString dayStartHere() const;
    QList<int> cards() const;
    QStringList unavailable() const;
};
