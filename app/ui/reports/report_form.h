#pragma once
#include "core/date_time.h"
#include "core/view_model.h"

/// What a sheet asks the learner to write.
struct ReportQuestion {
    VALUE(ReportQuestion)
    QML_VALUE_TYPE(reportQuestion)
    FIELD(QString, title);
    FIELD(QString, description);
    FIELD(QString, choiceLabel);
    FIELD(QStringList, choices);
    FIELD(QString, hint);
    FIELD(QString, initialNote);
    FIELD(QString, submitLabel);
    FIELD(QString, choiceKey);
    FIELD(QString, keyPrefix);  // of all other controls
    FIELD(int, maximumLength) = 1000;
    FIELD(int, maximumLines) = 4;
    FIELD(bool, choiceNeeded) = true;
};

/// What the learner is told.
struct ReportNotices {
    QString noChoice, noNote, sent, failed, tooMany;
};

struct ReportFormState {
    VALUE(ReportFormState)
    QML_VALUE_TYPE(reportFormState)
    FIELD(ReportQuestion, question);
};

/// Sends what the learner wrote. What was chosen is told by its place, or -1.
class ReportForm : public ViewModel {
    VIEW_MODEL(ReportFormState)
public:
    using Send = std::function<Task<>(int choice, QString note)>;
    /// Whether the server has had this note since then.
    using Arrived = std::function<Task<bool>(QString note, Moment since)>;
    ReportForm(ReportQuestion question, ReportNotices notices, Send send, Arrived arrived)
        : ViewModel(Ready), notices_(notices), send_(send), arrived_(arrived) {
        publish({.question = question});
    }
    /// What the learner still has to do.
    enum Missing { Nothing, Choice, Note };
    Q_ENUM(Missing)
    Q_INVOKABLE void submit(int choice, const QString &text);

signals:
    void sent();
    /// Nothing was sent; the learner is told why and can try again.
    void refused(const QString &reason, int missing = Nothing);

private:
    Task<> send(int choice, QString note);
    Task<> sendUnlessArrived(int choice, QString note);
    const ReportNotices notices_;
    const Send send_;
    const Arrived arrived_;
    struct Attempt {
        int choice = -1;
        QString note;
        bool operator==(const Attempt &) const = default;
    } lastAttempt_;
    Moment lastAttemptAt_;
};
