#pragma once
#include "data/repositories/practice_scope.h"
#include "domain/practice/listen_replay.h"

class Session;

/// Random words that are still being learnt, as many as the learner likes to hear, each with one of
/// its sentences.
Task<QList<ListenCard>> randomListenCards(QObject &owner, Session &session, PracticeScope scope);
/// The cards of a quiz, each with the first sentence that its word has.
Task<QList<ListenCard>> replayedListenCards(QObject &owner, Session &session, ListenReplay replay);
