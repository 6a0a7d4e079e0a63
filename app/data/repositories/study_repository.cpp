#include "study_repository.h"
#include "domain/study/study_day.h"

Task<QuizDeckResponse> StudyRepository::resolveQuizDeck(DateTime studyDate, QStringList wordIds) {
    return api_.studyController().resolveQuizDeck(api_.language(), {localDateString(studyDate.date()), wordIds});
}

Task<std::optional<StudyProgressResponse>> StudyRepository::progress(QString wordId) {
    try {
        co_return co_await api_.studyController().progress(wordId);
    } catch (const HttpFailure &failure) {
        if (failure.status() != 404) throw;
    }
    co_return std::nullopt;
}

Task<QuizHistoryDetailResponse> StudyRepository::historyDetail(DateTime day) {
    return api_.studyController().historyDetail(localDateString(day.date()), api_.language());
}
