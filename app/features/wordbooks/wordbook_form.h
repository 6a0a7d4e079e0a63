#pragma once
#include "core/view_model.h"
#include "data/repositories/wordbook_repository.h"
#include "domain/text/quelta_date.h"

struct Ui;

struct WordbookFormState {
    VALUE(WordbookFormState)
    QML_VALUE_TYPE(wordbookFormState)
    FIELD(int, nameTooLong) = 0;  // the limit if it was exceeded, otherwise 0
    FIELD(int, descriptionTooLong) = 0;
};

/// Form to create, edit or delete a wordbook.
class WordbookForm : public ViewModel {
    VIEW_MODEL(WordbookFormState)
    Q_PROPERTY(WordbookResponse before READ before NOTIFY begun FINAL)
    Q_PROPERTY(QString created READ created NOTIFY begun FINAL)
public:
    /// For a new wordbook.
    WordbookForm(WordbookRepository &wordbooks, const Ui &ui)
        : ViewModel(Ready), wordbooks_(wordbooks), ui_(ui) {}
    void edit(const WordbookResponse &wordbook) {
        if (wordbook.id != before_.id) sent_.clear();
        before_ = wordbook;
        forgive();
        emit begun();
    }
    /// The original wordbook. Without an ID for a new one.
    const WordbookResponse &before() const { return before_; }
    /// Formatted creation date.
    QString created() const { return formatQueltaDate(before_.createdAt); }
    Q_INVOKABLE bool differs(const QString &name, const QString &description, bool shared,
        const QStringList &tags) const;
    Q_INVOKABLE void submit(
        const QString &name, const QString &description, bool shared, const QStringList &tags);
    Q_INVOKABLE void remove() {
        if (!busy()) askAndRemove().detach();
    }

signals:
    void begun();
    void saved();

private:
    /// Clears the error messages.
    void forgive() {
        change([](auto &next) { next.nameTooLong = next.descriptionTooLong = 0; });
    }
    Task<> send(CreateWordbookRequest wordbook);
    Task<> save(CreateWordbookRequest wordbook);
    Task<> askAndRemove();
    WordbookRepository &wordbooks_;
    const Ui &ui_;
    WordbookResponse before_{};
    QList<CreateWordbookRequest> sent_;  // without an answer
    QString firstName_;                  // of a new wordbook
};
