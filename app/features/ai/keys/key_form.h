#pragma once
#include "byok_key_storage.h"
#include "core/view_model.h"
#include <stop_token>

struct KeyFormState {
    VALUE(KeyFormState)
    QML_VALUE_TYPE(keyFormState)
    FIELD(QString, label);  // of the provider, whom `vendor` runs
    FIELD(QString, vendor);
    FIELD(QString, other);   // the other provider
    FIELD(QString, guide);   // the chapter of the guide that explains how to get a key
    FIELD(QString, prefix);  // how its keys begin
    FIELD(QString, adminPrefix);
    FIELD(QString, model);   // tries a key out
    FIELD(QString, stored);  // the present key, masked
    FIELD(bool, keychainSilent) = false;
    FIELD(int, trouble) = 0;  // KeyForm.Trouble
};

/// Takes a key from the learner, has its provider try it and keeps it. Closing the sheet ends the
/// try.
class KeyForm : public ViewModel {
    VIEW_MODEL(KeyFormState)
public:
    enum Trouble {
        None,
        NotAKey,
        OtherProvider,
        Whitespace,
        AdminKey,
        TooLong,
        Auth,
        Permission,
        Region,
        Model,
        Quota,
        Busy,
        Network,
        Other
    };
    Q_ENUM(Trouble)

    KeyForm(Session &session, AiProvider provider, const StoredKey &stored);
    Q_INVOKABLE void submit(const QString &typed);
    /// What was wrong with the last text is over.
    Q_INVOKABLE void edited() {
        if (state_.trouble) tell(None);
    }

signals:
    void saved();
    void refused();

private:
    Task<> take(QString key);
    void tell(Trouble trouble) {
        change([=](auto &s) { s.trouble = trouble; });
    }
    void refuse(Trouble why);
    Session &session_;
    const AiProvider provider_;
    ScopedStopSource ending_;
};
