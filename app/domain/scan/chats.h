#pragma once
#include <QStringList>

/// Whether it is a screenshot of a chat, whose messages have their times in rows of their own.
bool isChat(const QString &text);

/// Blanks out who wrote the messages of a chat, and the marks of those that were read, without
/// moving the rest.
QStringList withoutMarksOfChat(QStringList lines);

/// Blanks out the times of messages.
QStringList withoutTimes(QStringList lines);
