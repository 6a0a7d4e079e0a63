/*
 * Merges the signals of words, wordbooks and study settings into one that says the quiz may have
 * other cards to draw on. It keeps no data and does not say what changed, so a listener has to
 * load again. Signals are passed on one by one, without waiting for a burst to end.
 */
#include "quiz_pool.h"
#include "data/repositories/study_repository.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "session.h"

QuizPool::QuizPool(Session &session) {
    const auto &words = session.the<WordRepository>();
    connect(&words, &WordRepository::added, this, &QuizPool::changed);
    connect(&words, &WordRepository::changed, this, &QuizPool::changed);
    connect(&words, &WordRepository::removed, this, &QuizPool::changed);
    const auto &wordbooks = session.the<WordbookRepository>();
    connect(&wordbooks, &WordbookRepository::removed, this, &QuizPool::changed);
    connect(&wordbooks, &WordbookRepository::wordsChanged, this, &QuizPool::changed);
    connect(&wordbooks, &WordbookRepository::wordPoolChanged, this, &QuizPool::changed);
    const auto &study = session.the<StudyRepository>();
    connect(&study, &StudyRepository::settingsChanged, this, &QuizPool::changed);
    connect(&study, &StudyRepository::forgotten, this, &QuizPool::changed);
}
