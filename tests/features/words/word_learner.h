#pragma once
#include "learner.h"
#include "session.h"
#include "words_list.h"

/// A learner who uses English and has a configurable number of words. 語1 is the newest.
class WordLearner : public Learner {
public:
    explicit WordLearner(DevServer &server) : Learner(server), server_(server) {
        server.addAccount("minji@example.com", "kotoba42");
        comeIn("minji@example.com", "kotoba42");
        app->texts.setLocale(AppLocale::en);
        server.rows("delete from subscriptions");
    }

    /// Creates the words and opens the list.
    bool collect(int count) {
        server_.clearFaults();
        server_.rows("delete from words where userId = :me", me());
        server_.rows(
            R"(with recursive n(i) as (select 1 union all select i + 1 from n where i < :count)
                        insert into words (id, userId, dictionaryEntryId, term, reading, meaning, tags, createdAt, updatedAt)
                        select 'w' || i, :me, 'e' || i, '語' || i, 'ご' || i, 'word ' || i, '["school"]', datetime('now', -i || ' minutes') || 'Z', now() from n)",
            {{"me", me()["me"]}, {"count", count}});
        app->kit.notices.dismiss();
        app->router.go("/words");
        list().setSort(WordSort::Newest);
        list().setScope(WordListScope::Active);
        return waitUntil([&] {
            return list().status() == ViewModel::Ready && !list().isOutdated() &&
                list().total() == count;
        });
    }
    WordsList &list() const { return app->session->service<WordsList>(); }
    /// The terms of the list.
    QStringList terms(int most = 1000) const {
        QStringList terms;
        for (const WordResponse &word : words().mid(0, most)) terms += word.term;
        return terms;
    }
    /// The meaning that the list shows.
    QString meaningOf(const QString &id) const {
        return std::ranges::find(words(), id, &WordResponse::id)->meaning;
    }
    dev::Json me() const { return {{"me", app->session->userId.toStdString()}}; }

private:
    const QList<WordResponse> &words() const {
        return static_cast<const Rows<WordResponse> &>(*list().rows()).all();
    }
    DevServer &server_;
};
