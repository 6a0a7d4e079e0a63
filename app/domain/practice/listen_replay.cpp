/*
 * Turns quiz history into cards to listen to, keeping words whose example is missing or blank.
 */
#include "listen_replay.h"

ListenReplay buildHistoryListenReplay(const QList<QuizHistoryCardResponse> &cards) {
    ListenReplay replay;
    for (const QuizHistoryCardResponse &card : cards) {
        const auto asked = card.snapshot ? card.snapshot->example : std::nullopt;
        replay.cards += {card.word, {}};
        // The card is already appended, so ids start at 0 and count cards without an example too.
        if (asked && !asked->sentence.trimmed().isEmpty())
            replay.cards.last().example = {
                .id = "quiz-history-" + QString::number(replay.length() - 1),
                .sentence = asked->sentence};
    }
    return replay;
}
