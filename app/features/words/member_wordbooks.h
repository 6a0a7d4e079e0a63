#pragma once
#include "core/view_model.h"
#include "data/repositories/wordbook_repository.h"

struct MemberWordbooksState {
    VALUE(MemberWordbooksState)
    QML_VALUE_TYPE(memberWordbooksState)
    FIELD(QList<WordbookResponse>, wordbooks);
};

/// The learner's wordbooks that contain a word.
class MemberWordbooks : public ViewModel {
    VIEW_MODEL(MemberWordbooksState)
public:
    explicit MemberWordbooks(WordbookRepository &wordbooks) : wordbooks_(wordbooks) {
        refreshAfter(wordbooks, &WordbookRepository::wordsChanged, &WordbookRepository::changed,
            &WordbookRepository::removed);
    }
    void show(const QString &wordId) {
        wordId_ = wordId;
        change([](auto &next) { next = {}; });
        reload();
    }

private:
    Task<> load(Run) override {
        if (!wordId_.isEmpty()) publish({(co_await wordbooks_.forWord(wordId_)).wordbooks});
    }
    WordbookRepository &wordbooks_;
    QString wordId_;
};
