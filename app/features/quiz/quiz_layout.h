#pragma once
#include <QtQml/qqmlregistration.h>

/// The content of the quiz page.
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
    WithoutWords,
    CaughtUp
};
Q_ENUM_NS(Value)
}  // namespace QuizBody

/// The buttons below the content.
namespace QuizBar {
Q_NAMESPACE
QML_ELEMENT
enum Value { None, Answered, Results, Rating, Selection, ExampleAnswer, Writing, WritingVerdict };
Q_ENUM_NS(Value)
}  // namespace QuizBar
