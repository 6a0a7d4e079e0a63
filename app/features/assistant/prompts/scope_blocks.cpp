/*
 * Words the parts of the prompt that describe a word, a wordbook or a quiz, as plain lines of
 * text. Terms, names and answers pass through sanitizeForPrompt(), so they stay short and can't
 * break the line structure. quizContextBlock() joins the header of the card, the rules about its
 * answer and the details of its type, or falls back to the summary of the session. The seed and
 * detail blocks describe recorded answers instead. Items are named by references from the
 * ChatRefTable, which the model can use in place of IDs.
 */
#include "scope_blocks.h"
#include "data/api/wordbooks_api.h"
#include "domain/assistant/quiz_summary.h"
#include "domain/text/letters.h"

namespace {

// Limits in characters. A text that is cut gets an ellipsis on top, so it can be one longer.
constexpr int ofWord = 40, ofSentence = 120;

QString promptWord(const QString &text) { return sanitizeForPrompt(text, ofWord); }
QString promptSentence(const QString &text) { return sanitizeForPrompt(text, ofSentence); }
QString named(const QString &term, const QString &reading) {
    return promptWord(term) + '(' + promptWord(reading) + ')';
}
// A template because stored words and quiz misses are different types that share a term, a reading
// and a meaning.
template <class Word> QString described(const Word &word) {
    return named(word.term, word.reading) + " — " + promptWord(word.meaning);
}

// The result follows the rating alone: 3 and 4 are correct, 1 and 2 incorrect. Whether the answer
// itself was right is reported separately.
QString resultOf(int quality) { return quality == 3 || quality == 4 ? "correct" : "incorrect"; }
// A rating outside 1 to 4 has no word, and an empty value would leave a gap in the line.
QString ratedAs(int quality) {
    return ratingWord(quality).isEmpty() ? "unknown" : ratingWord(quality);
}

// This text and the next are used for the chat and for web searches, in both cases only after the
// card was attempted, since they tell the model to talk about the word.
const char *cardFocus =
    "QUIZ CARD is the card on screen now; earlier turns of this conversation may be about other "
    "cards. Changing cards or topics is normal. Do not "
    "apologize for or retract an earlier answer simply because it was about a different card or "
    "topic. Answer the latest question directly. Read 이거, 저거, 이 단어, a "
    "question about part of the word (one of its kanji, a reading, a radical), and a question with "
    "no subject as being about QUIZ CARD, and answer from its term and reading "
    "before any general rule. 비슷하다 and 헷갈린다 without an object mean similar to QUIZ CARD.";
const char *otherTopic =
    "If the latest question names another word or topic, answer about that word or topic even if "
    "it differs from QUIZ CARD. When the learner asks how "
    "another word compares to the card, compare it with QUIZ CARD first. Do not replace a "
    "requested comparison with an unrelated vocabulary list.";

// A rating counts as an attempt, even one that is only selected so far. This decides whether the
// model may reveal the answer.
bool wasAttempted(const QuizScope &quiz) {
    return quiz.attempted || quiz.rating || quiz.pendingRating;
}

QString missLine(const QuizMiss &miss) {
    const bool example = miss.cardKind == QuizCardKind::Example,
               writing = miss.cardKind == QuizCardKind::Writing;
    QString answer;
    // A recorded response is quoted. If the card was answered without one, the note depends on its
    // kind: a blank ran out of time, and for writing no character was recognized. Otherwise
    // nothing is added.
    if (miss.response && !miss.response->isEmpty())
        answer = " · 답한 것: " + promptWord(*miss.response);
    else if (miss.answered())
        answer = example ? " · 선택 없음(시간 초과)" : writing ? " · 인식된 글자 없음" : "";
    const QString kind = example              ? "빈칸"
        : writing                             ? "쓰기"
        : miss.cardKind == QuizCardKind::Word ? "단어"
                                              : "유형 미기록";
    return "  [" + kind + "] " + described(miss) +
        " · 판정: 오답 · 평가: " + ratingWord(miss.quality) + answer;
}

// The number of wrong answers is the total minus the correct ones, as in 10 − 7 = 3, while the
// heading of the list counts the misses that are printed below it. Without a date, the text speaks
// of the quiz just finished.
QStringList summaryLines(const QuizSessionSummary &summary, bool reportInstructions) {
    const auto number = [](qsizetype count) { return QString::number(count); };
    QStringList lines{"QUIZ SESSION (" +
            (summary.date ? promptWord(*summary.date) + " 퀴즈 이력" : "방금 끝낸 퀴즈") +
            "): 총 " + number(summary.total) + "문항.",
        "평가 기준 판정: 정답(Good/Easy) " + number(summary.correct) + "개 · 오답(Again/Hard) " +
            number(summary.total - summary.correct) + "개.",
        summary.misses.isEmpty() ? "오답 없음." : "오답 (" + number(summary.misses.size()) + "):"};
    for (const QuizMiss &miss : summary.misses) lines += missLine(miss);
    // Left out when the block accompanies a card, where the question may not be about the results.
    if (reportInstructions)
        lines +=
            "Summarize mistakes using the rating-based quiz result for this session. Explain only "
            "answer text the record actually contains. Dictionary lookup is unnecessary "
            "for reporting grades.";
    return lines;
}

QStringList answerLines(const QuizScope &quiz) {
    // The block still contains the word and, for a blank, the answer. This line is what tells the
    // model not to give them away before the learner asks.
    if (!wasAttempted(quiz))
        return {
            "NOT ANSWERED YET: 사용자가 답을 직접 묻기 전에는 ANSWER, QUIZ CARD의 단어와 뜻을 "
            "말하지 말 것. 힌트는 단어를 쓰지 않는 단서로만."};
    QStringList lines{
        "ANSWER ATTEMPTED: The learner has already attempted this card. Explain the word, answer, "
        "meaning or etymology now; do not ask them to answer first, even if "
        "an earlier assistant reply incorrectly deferred it. Do not discuss app save, sync or "
        "submission state unless asked.",
        cardFocus, otherTopic};
    // The saved rating takes precedence over a selected one, and the label tells the model which
    // of them it is.
    if (const auto rating = quiz.rating ? quiz.rating : quiz.pendingRating)
        lines += (quiz.rating ? "QUIZ RESULT: " : "CURRENT CARD RESULT: ") + resultOf(*rating) +
            " (" + ratingWord(*rating) + ").";
    if (quiz.answer) {
        const bool writing =
            quiz.snapshot && std::holds_alternative<WritingCardSnapshot>(*quiz.snapshot);
        // An empty response is spelled out, so the model doesn't invent one. Its meaning depends
        // on the type of card.
        const QString response = !quiz.answer->response.isEmpty()
            ? promptSentence(quiz.answer->response)
            : writing ? "no glyphs recognized"
                      : "no choice selected (timeout)";
        // Grading and rating can differ: a right answer rated 2 gives "QUIZ RESULT: incorrect
        // (hard)" above and "marked correct" here.
        lines += "LEARNER ANSWER: " + response + " (marked " +
            (quiz.answer->correct ? "correct" : "wrong") + " by answer grading).";
    }
    return lines;
}

/// Level of detail by rating.
QString tone(const std::optional<int> &rating) {
    // Without a rating, 0 leads to the standard tone at the end, as does a value outside 1 to 4.
    switch (rating.value_or(0)) {
    case 1: return "Tone: 짧고 단순, 핵심 의미 + 예문 1-2개";
    case 2: return "Tone: 짧은 설명 + 비슷한 단어 1개 + 예문 2개";
    case 3: return "Tone: 표준 설명 + 유의/대조어 + 예문 2-3개";
    case 4: return "Tone: nuance + 비슷한 표현 비교 + 예문 3개";
    }
    return "Tone: 표준 설명";
}

// Visitor for the snapshot of a card, with an overload for each type; a new type without one won't
// compile. It only refers to the quiz, which must outlive it.
struct CardLines {
    const QuizScope &quiz;

    QStringList operator()(const ExampleCardSnapshot &card) const {
        QStringList lines{"TYPE: 빈칸 채우기 (3지선다).", "JA: " + promptSentence(card.sentence)};
        if (card.sentenceReading) lines += "KANA: " + promptSentence(*card.sentenceReading);
        if (card.sentenceMeaning) lines += "KO: " + promptSentence(*card.sentenceMeaning);
        lines += "ANSWER: " + promptSentence(card.answer) + " (사전형은 QUIZ CARD).";
        // The wrong choices are listed with a note not to look them up. One without a reading is
        // shown without the empty parentheses.
        QStringList wrong;
        for (const QuizDistractor &each : card.distractors)
            wrong +=
                each.reading.isEmpty() ? promptWord(each.term) : named(each.term, each.reading);
        if (!wrong.isEmpty()) lines += "DISTRACTORS (lookup 호출 금지): " + wrong.join(", ");
        return lines << tone(quiz.rating);
    }
    // The model is told that the question is missing, so that it doesn't make one up. The word
    // itself is still in the QUIZ CARD line.
    QStringList operator()(const UnrecordedExampleCardSnapshot &) const {
        return {"TYPE: 빈칸 채우기.", "The original question and answer are unavailable."};
    }
    QStringList operator()(const UnknownQuizCardSnapshot &) const {
        return {"TYPE: 미기록.", "The original question and answer are unavailable."};
    }
    // What was recognized isn't repeated here, as answerLines() already gives it as the learner's
    // answer.
    QStringList operator()(const WritingCardSnapshot &) const {
        return {"TYPE: 한자 쓰기.",
            "Use recorded handwriting/verdict when available. Do not infer the learner's written "
            "glyphs from the rating.",
            tone(quiz.rating)};
    }
    QStringList operator()(const WordCardSnapshot &) const {
        QStringList lines{"TYPE: 단어 카드 (term↔meaning)."};
        // On a word card the learner only rates the difficulty, so there is no chosen answer to
        // explain.
        if (quiz.rating || quiz.pendingRating)
            lines +=
                "WORD SELF-RATING: Use the self-rated difficulty for the quiz result. Do not "
                "invent a chosen answer.";
        // While a rating is only selected, the explanation follows that selection rather than the
        // saved rating.
        return lines << (quiz.pendingRating ? "Tone: Explain this word for the selected difficulty."
                                            : tone(quiz.rating));
    }
};

// A missing rating becomes 0, for which ratingWord() is empty. With neither rating the note is
// empty too and can be appended as it is. A selected 2 gives (self-rating selected "hard").
QString ratingNote(const QuizScope &quiz) {
    if (const QString word = ratingWord(quiz.pendingRating.value_or(0)); !word.isEmpty())
        return " (self-rating selected \"" + word + "\")";
    const QString word = ratingWord(quiz.rating.value_or(0));
    return word.isEmpty() ? word : " (rated \"" + word + "\")";
}

// One line for a recorded card. Without the snapshot of a blank or a writing card, its answer is
// "unavailable" and its outcome "unknown", whatever the rating says.
QString recordedAnswer(const QuizHistoryCardResponse &card) {
    const QuizMiss outcome = quizHistorySummaryCard(card);
    const QString name = named(card.word.term, card.word.reading),
                  result = "result=" + resultOf(card.quality) + ", rating=" + ratedAs(card.quality);
    const QString graded = outcome.outcome == QuizAnswerOutcome::correct ? "correct" : "incorrect";
    if (outcome.cardKind == QuizCardKind::Example) {
        const auto example = card.snapshot ? card.snapshot->example : std::nullopt;
        // Keeps a missing record apart from a question that ran out of time, where the record
        // exists but nothing was picked.
        const QString picked = !example ? "unavailable"
            : example->picked           ? promptSentence(*example->picked)
                                        : "no selection (timeout)";
        return "  [fill blank] " + name + ": selected=" + picked +
            ", answer=" + (example ? promptSentence(example->answer) : "unavailable") + ", " +
            result + ", answerOutcome=" + (example ? graded : "unknown") + '.';
    }
    if (outcome.cardKind == QuizCardKind::Writing) {
        const auto writing = card.snapshot ? card.snapshot->writing : std::nullopt;
        const QString recognized = writing ? promptSentence(writing->recognized.value_or("")) : "";
        // The same distinction as for blanks: an empty recognition counts as "no recognition" only
        // if there is a record of the writing.
        return "  [writing] " + name + ": recognized=" +
            (!recognized.isEmpty() ? recognized
                    : writing      ? "no recognition"
                                   : "unavailable") +
            ", answer=" + (writing ? promptSentence(writing->answer) : "unavailable") + ", " +
            result + ", answerOutcome=" + (writing ? graded : "unknown") + '.';
    }
    if (outcome.outcome == QuizAnswerOutcome::selfRated)
        return "  [word] " + name + ": " + result + ", self-rated.";
    // Reached by cards that are neither blanks nor writing and weren't rated by the learner, so
    // just the rating is reported.
    return "  [unknown] " + name + ": " + result + ", answerOutcome=unknown.";
}

}  // namespace

QString sanitizeForPrompt(const QString &text, int most) {
    // simplified() turns line breaks into spaces, which matters because the blocks put one item on
    // a line. Without angle brackets, the text can't imitate a tag. With a limit of 4, "<b>vocab"
    // becomes "bvoc…".
    const QString plain = text.simplified().remove('<').remove('>'),
                  beginning = firstCharacters(plain, most);
    return beginning.size() < plain.size() ? beginning + "…" : plain;
}

QString ratingWord(int quality) {
    // value() returns an empty string outside the list, so 0 and 5 are harmless, and 3 gives index
    // 2, "good". Callers use the empty string as the sign of no rating.
    return QStringList{"again", "hard", "good", "easy"}.value(quality - 1);
}
// Relies on the text starting with a date of ten characters; the time after it is cut off.
QString dateOf(const DateTime &time) { return QString::fromStdString(time.text()).left(10); }

QuizSessionSummary summaryOf(const QuizHistoryDetailResponse &session) {
    QList<QuizMiss> cards;
    // All cards are passed on, not only the wrong ones, since the summary also needs the total.
    for (const QuizHistoryCardResponse &card : session.cards) cards += quizHistorySummaryCard(card);
    return summarizeQuizOutcomes(cards, dateOf(session.studyDate));
}

QString quizContextBlock(const QuizScope &quiz, const std::optional<WordResponse> &word,
    ChatRefTable &refs, bool reportInstructions) {
    // The last argument only matters here: with a word, the block has no summary to report on.
    if (!word)
        return quiz.summary ? summaryLines(*quiz.summary, reportInstructions).join('\n')
                            : "QUIZ: no card (session ended).";
    QStringList lines{
        "QUIZ CARD: id=" + refs.ref(word->id) + ", " + described(*word) + ratingNote(quiz)};
    // The rules about the answer come before the details of the card, which may contain it.
    lines += answerLines(quiz);
    // A card without a snapshot is described as a word card.
    lines += std::visit(CardLines{quiz}, quiz.snapshot.value_or(WordCardSnapshot()));
    return lines.join('\n');
}

QString quizSessionSeedBlock(const QuizHistoryDetailResponse &session, const QString &ref) {
    QStringList recent;
    // The cards at the end are the latest. QList::last() must not be asked for more than there
    // are, hence the minimum, which also covers an empty session.
    for (const QuizHistoryCardResponse &card :
        session.cards.last(std::min<qsizetype>(session.cards.size(), 2))) {
        const QuizMiss outcome = quizHistorySummaryCard(card);
        const QString response = outcome.response.value_or("");
        // The response is left out if it is empty, to keep this line short. The detail block says
        // why there is none.
        recent += outcome.nameOfKind() + ':' + promptWord(card.word.term) +
            " result=" + resultOf(card.quality) + " rating=" + ratedAs(card.quality) +
            (response.isEmpty() ? "" : " response=" + promptWord(response));
    }
    return "QUIZ " + dateOf(session.studyDate) + " id=" + ref +
        "; recent rating-based results: " + recent.join("; ") + '.';
}

QString quizSessionDetailBlock(const QuizHistoryDetailResponse &session) {
    constexpr qsizetype most = 8;
    QStringList lines{"RECORDED QUIZ ANSWERS (" + dateOf(session.studyDate) + "):"};
    for (const QuizHistoryCardResponse &card :
        session.cards.last(std::min(session.cards.size(), most)))
        lines += recordedAnswer(card);
    // With 11 cards the last 8 are listed, and the model learns that 3 are missing and which tool
    // returns them.
    if (session.cards.size() > most)
        lines += QString::number(session.cards.size() - most) +
            " earlier card(s) omitted; call get_quiz_session for the full session.";
    return lines.join('\n');
}

// Uses only the term and reading kept in the scope, so no word has to be loaded. Without a term or
// an attempt it is empty, so an unanswered word doesn't get into this prompt.
QString quizWebSearchCardBlock(const QuizScope &quiz) {
    const QString term = promptWord(quiz.term.value_or("")),
                  reading = promptWord(quiz.reading.value_or(""));
    if (term.isEmpty() || !wasAttempted(quiz)) return {};
    return QStringList{"QUIZ CARD: " + term + (reading.isEmpty() ? "" : " (" + reading + ')'),
        cardFocus, otherTopic,
        "When searching about QUIZ CARD, use its term and reading as keywords."}
        .join('\n');
}

QString wordbookListBlock(
    QList<WordbookResponse> own, QList<WordbookResponse> subscribed, ChatRefTable &refs) {
    // Remembers who owns a wordbook, which would be lost once both lists are sorted together.
    struct Listed {
        WordbookResponse wordbook;
        bool owned;
    };
    QList<Listed> all;
    for (const WordbookResponse &wordbook : own) all += {wordbook, true};
    for (const WordbookResponse &wordbook : subscribed) all += {wordbook, false};
    // Says so explicitly, so that the model doesn't assume that the list was merely omitted.
    if (all.isEmpty()) return "WORDBOOK LIST: none — the user has no wordbooks yet.";
    // The latest changes come first, so the limit of ten below drops the wordbooks that were left
    // alone the longest, whether owned or shared.
    std::ranges::sort(
        all, std::greater(), [](const Listed &each) { return each.wordbook.updatedAt.moment(); });
    all = all.first(std::min<qsizetype>(all.size(), 10));
    // Counts the listed wordbooks, after the cut: with 14 of them the heading says 10.
    QStringList lines{"WORDBOOK LIST (" + QString::number(all.size()) + "):"};
    for (const auto &[wordbook, owned] : std::as_const(all))
        lines += "  " + refs.ref(wordbook.id) + ": " + promptWord(wordbook.name) + " (" +
            QString::number(wordbook.wordCount) + " 단어) — " +
            (owned ? "owned" : "shared, read-only");
    return lines.join('\n');
}

QString wordbookContextBlock(const WordbookResponse &wordbook, const QList<WordResponse> &words,
    bool owned, ChatRefTable &refs) {
    // Only the first ten words are listed, to keep the prompt short. The number after the name is
    // the wordbook's own count, so the model can tell that the sample is incomplete.
    const auto sample = words.first(std::min<qsizetype>(words.size(), 10));
    QStringList lines{"CURRENT WORDBOOK: id=" + refs.ref(wordbook.id) + ", 「" +
            promptWord(wordbook.name) + "」 (" + QString::number(wordbook.wordCount) + " 단어)" +
            (owned ? "." : ", read-only."),
        sample.isEmpty() ? "Sample (0): none."
                         : "Sample (" + QString::number(sample.size()) + "):"};
    for (const WordResponse &word : sample)
        lines += "  " + refs.ref(word.id) + ": " + described(word);
    return lines.join('\n');
}

QString wordContextBlock(const WordResponse &word, const QList<WordbookResponse> &wordbooks,
    bool owned, ChatRefTable &refs) {
    QStringList extras, names;
    if (word.jlptLevel) extras += "JLPT " + QString::number(*word.jlptLevel);
    // Names three wordbooks at most and cuts their names shorter than usual, since they all go on
    // one line.
    for (const WordbookResponse &wordbook :
        wordbooks.first(std::min<qsizetype>(wordbooks.size(), 3)))
        names += sanitizeForPrompt(wordbook.name, 24);
    // The rest is only counted: five wordbooks give three names and "+2".
    if (!names.isEmpty())
        extras += "in: " + names.join(", ") +
            (wordbooks.size() > 3 ? " +" + QString::number(wordbooks.size() - 3) : "");
    if (word.mastered) extras += "mastered";
    if (!owned) extras += "read-only";
    // The parentheses are left out if there is nothing to add, as for an owned word without a
    // level or wordbook that isn't mastered.
    return "CURRENT WORD: id=" + refs.ref(word.id) + ", " + described(word) +
        (extras.isEmpty() ? "" : " (" + extras.join(", ") + ')') + "\nFocus only on this word.";
}
