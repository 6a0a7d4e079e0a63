#pragma once
#include "core/view_model.h"
#include "domain/basics/kana_quiz.h"

struct KanaDrillState {
    VALUE(KanaDrillState)
    QML_VALUE_TYPE(kanaDrillState)
    FIELD(KanaQuestion, question);
    FIELD(int, number) = 0;  // from 1; `total` + 1 after the last question
    FIELD(int, total) = 0;
    FIELD(QString, answer);  // to the current question, or empty
    FIELD(bool, right) = false;
    FIELD(int, score) = 0;
    FIELD(QStringList, missed);  // without duplicates
};

/// A kana quiz. Each question is answered once, and can be viewed again.
class KanaDrill : public ViewModel {
    VIEW_MODEL(KanaDrillState)
    Q_PROPERTY(QString name MEMBER name_ CONSTANT FINAL)
public:
    using Questions = std::function<QList<KanaQuestion>(QRandomGenerator &)>;
    /// `name` is the key of the title.
    KanaDrill(QString name, Questions ask, QRandomGenerator &random = *QRandomGenerator::global())
        : ViewModel(Ready), name_(std::move(name)), ask_(std::move(ask)), random_(random) {
        retry();
    }

    Q_INVOKABLE void answer(const QString &text);
    /// Accepts a correct answer without confirmation.
    Q_INVOKABLE void type(const QString &text);
    Q_INVOKABLE void next();
    Q_INVOKABLE void previous();
    Q_INVOKABLE void retry();

private:
    void show(qsizetype place);
    bool asking() const { return place_ < questions_.size() && answers_[place_].isEmpty(); }

    const QString name_;
    const Questions ask_;
    QRandomGenerator &random_;
    QList<KanaQuestion> questions_;
    QStringList answers_;
    qsizetype place_ = 0;
};
