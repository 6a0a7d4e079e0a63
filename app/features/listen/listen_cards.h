#pragma once
#include "data/repositories/practice_scope.h"
#include "domain/practice/listen_replay.h"

class Session;

/// Random words, each with an example sentence: all of a wordbook, else those that aren't mastered.
/// The number comes from the settings.
Task<QList<ListenCard>> randomListenCards(QObject &owner, Session &session, PracticeScope scope);
/// The words of a quiz, each with its first example sentence.
Task<QList<ListenCard>> replayedListenCards(QObject &owner, Session &session, ListenReplay replay);
