/*
 * Passes on changes in words, wordbooks and study settings as a single signal. QuizDueCount
 * listens to it and starts its debounce timer with each one, so many words added together lead to
 * one new count. Nothing is held back or stored here, and a new source that affects the due cards
 * has to be connected in this constructor.
 */
#include "quiz_source_observer.h"
#include "data/repositories/study_repository.h"
#include "data/repositories/word_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "session.h"

QuizSourceObserver::QuizSourceObserver(Session &session) {
    const auto &words = session.service<WordRepository>();
    connect(&words, &WordRepository::added, this, &QuizSourceObserver::changed);
    connect(&words, &WordRepository::changed, this, &QuizSourceObserver::changed);
    connect(&words, &WordRepository::removed, this, &QuizSourceObserver::changed);
    const auto &wordbooks = session.service<WordbookRepository>();
    connect(&wordbooks, &WordbookRepository::removed, this, &QuizSourceObserver::changed);
    connect(&wordbooks, &WordbookRepository::wordsChanged, this, &QuizSourceObserver::changed);
    connect(&wordbooks, &WordbookRepository::wordPoolChanged, this, &QuizSourceObserver::changed);
    const auto &study = session.service<StudyRepository>();
    connect(&study, &StudyRepository::settingsChanged, this, &QuizSourceObserver::changed);
    connect(&study, &StudyRepository::forgotten, this, &QuizSourceObserver::changed);
}
