#include "question_queue.h"

qsizetype QuestionQueue::indexOf(const QString &id) const {
    const auto isThis = [&](const Question &question) { return question.message.id == id; };
    const auto found = std::ranges::find_if(questions_, isThis);
    return found == questions_.end() ? -1 : found - questions_.begin();
}

void QuestionQueue::holdAll() {
    for (Question &question : questions_) question.held = true;
}

bool QuestionQueue::release(const QString &id) {
    const qsizetype index = indexOf(id);
    if (index < 0) return false;
    questions_[index].held = false;
    questions_.move(index, 0);
    return true;
}

std::optional<QuestionQueue::Question> QuestionQueue::take(const QString &id) {
    const qsizetype index = indexOf(id);
    return index < 0 ? std::nullopt : std::optional(questions_.takeAt(index));
}
