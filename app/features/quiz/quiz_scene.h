#pragma once
#include <QtQml/qqmlregistration.h>

/// What the quiz page shows.
namespace QuizBody {
Q_NAMESPACE
QML_ELEMENT
enum Value {
    EarlierCard,
    Word,
    Example,
    Writing,
    Committing,
    Report,
    GoalReached,
    Unreadable,
    CaughtUp
};
Q_ENUM_NS(Value)
}  // namespace QuizBody

/// The buttons below it.
namespace QuizBar {
Q_NAMESPACE
QML_ELEMENT
enum Value { None, Answered, Results, Rating, Selection, ExampleAnswer, Writing, WritingVerdict };
Q_ENUM_NS(Value)
}  // namespace QuizBar
