#pragma once
#include "features/words/words_list.h"
#include "learner.h"
#include "session.h"
#include "studied_words.h"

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
        server_.rows("delete from words where userId = :me or id = 'theirs'", me());
        server_.rows("delete from wordbooks where id = 'theirs'");
        server_.rows("delete from mastered where userId = :me", me());
        server_.rows(
            R"(with recursive n(i) as (select 1 union all select i + 1 from n where i < :count)
                        insert into words (id, userId, dictionaryEntryId, term, reading, meaning, tags, createdAt, updatedAt)
                        select 'w' || i, :me, 'e' || i, '語' || i, 'ご' || i, 'word ' || i, '["school"]', datetime('now', -i || ' minutes') || 'Z', now() from n)",
            {{"me", me()["me"]}, {"count", count}});
        studyAllWords(server_);
        app->kit.notices.dismiss();
        app->router.go("/words");
        list().setSort(WordSort::Newest);
        list().setScope(WordListScope::Active);
        return waitUntil([&] {
            return list().status() == ViewModel::Ready && !list().isBeingReplaced() &&
                list().total() == count;
        });
    }
    /// Subscribes to a wordbook of somebody else with the word "theirs".
    void subscribe(const std::string &term, const std::string &reading) {
        dev::Json values = me();
        values.update({{"term", term}, {"reading", reading}});
        server_.rows(
            "insert into wordbooks (id, userId, name, shared, createdAt, updatedAt) select "
            "'theirs', id, 'Theirs', 1, now(), now() from accounts where id <> :me limit 1",
            values);
        server_.rows(
            "insert into words (id, userId, dictionaryEntryId, term, reading, meaning, createdAt, "
            "updatedAt) select 'theirs', userId, 'e', :term, :reading, 'theirs', "
            "'2020-01-01T00:00:00Z', now() from wordbooks where id = 'theirs'",
            values);
        server_.rows("insert into wordbookWords values (newId(), 'theirs', 'theirs', now())");
        server_.rows("insert into subscriptions values (newId(), :me, 'theirs', now())", values);
        list().refresh();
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
