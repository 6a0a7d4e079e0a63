#pragma once
#include "core/latest_only.h"
#include "core/task.h"
#include <QObject>
#include <QSet>

class Session;
class StudyRepository;

/// The number of consecutive study days. The first rating of a day changes it, also if that arrives
/// days later.
class QuizStreak : public QObject {
    Q_OBJECT
public:
    explicit QuizStreak(Session &session);
    int days() const { return days_; }  // 0 if unknown
    void refresh();

signals:
    void changed();

private:
    void count(const QString &day);
    Task<> load(Run);

    StudyRepository &study_;
    int days_ = 0;
    QSet<QString> counted_;  // study days whose ratings are included
    LatestOnly loads_;
};
