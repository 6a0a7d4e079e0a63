#pragma once
#include <QString>

/// Corrects letters that text recognition often takes for similar ones, where their neighbours tell
/// what is meant: 一番 for ー番, 力仕事 for カ力仕事. `before` is the line above.
QString withMeantLetters(QString text, const QString &before);
