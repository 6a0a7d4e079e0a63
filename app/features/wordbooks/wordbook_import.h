#pragma once
#include "core/list_view_model.h"
#include "data/api/word.h"
#include "data/repositories/wordbook_repository.h"
#include "wordbook_import_args.h"

class ReportSheets;
class Session;
struct Ui;

struct WordbookImportState {
    VALUE(WordbookImportState)
    QML_VALUE_TYPE(wordbookImportState)
    FIELD(SharedWordbookResponse, wordbook);
    FIELD(bool, subscribed) = false;
    FIELD(int, action) = 0;  // the `WordbookImport::Action` that keeps the page busy
};

/// A shared wordbook with its words and actions: subscribe, copy, report and block its owner.
class WordbookImport : public PAGED_LIST(WordResponse) {
    VIEW_MODEL(WordbookImportState)
public:
    enum Action { None, Subscribe, Copy, Block };
    Q_ENUM(Action)

    WordbookImport(Session &session, ReportSheets &reports, const WordbookImportArgs &args);
    Q_INVOKABLE void subscribe() {
        if (!busy()) takeSubscription().detach();
    }
    Q_INVOKABLE void unsubscribe() {
        if (!busy()) endSubscription().detach();
    }
    Q_INVOKABLE void copy() {
        if (!busy()) askAndCopy().detach();
    }
    Q_INVOKABLE void block() {
        if (!busy()) askAndBlock().detach();
    }
    Q_INVOKABLE void report() {
        if (!busy()) askAndReport().detach();
    }

private:
    /// Runs an action and shows a notice with its result. Returns the failure.
    template <class T>
    Task<std::exception_ptr> run(Action action, Task<T> work, QString done, QString failed);
    Task<> takeSubscription();
    Task<> endSubscription();
    Task<> askAndCopy();
    Task<> askAndBlock();
    Task<> askAndReport();
    Task<Page> fetch(int offset, int wanted) override;

    WordbookRepository &wordbooks_;
    ReportSheets &reports_;
    const Ui &ui_;
    QVariantMap copy_;  // last input for name and description
};
