#pragma once
#include "byok_key_storage.h"
#include "core/scoped_stop_source.h"
#include "core/view_model.h"
#include <stop_token>

struct KeyFormState {
    VALUE(KeyFormState)
    QML_VALUE_TYPE(keyFormState)
    FIELD(QString, label);  // of the provider; `vendor` is its company
    FIELD(QString, vendor);
    FIELD(QString, other);   // label of the other provider
    FIELD(QString, guide);   // the chapter of the guide that explains how to get a key
    FIELD(QString, prefix);  // prefix of its keys
    FIELD(QString, adminPrefix);
    FIELD(QString, model);   // used for the check
    FIELD(QString, stored);  // the current key, masked
    FIELD(bool, keychainSilent) = false;
    FIELD(int, error) = 0;  // a `KeyForm.Error`
};

/// Form for an API key, which is checked before it is saved. Closing the sheet cancels the check.
class KeyForm : public ViewModel {
    VIEW_MODEL(KeyFormState)
public:
    enum Error {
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
    Q_ENUM(Error)

    KeyForm(Session &session, AiProvider provider, const StoredKey &stored);
    Q_INVOKABLE void submit(const QString &typed);

signals:
    void saved();

private:
    Task<> take(QString key);
    void tell(Error error) {
        change([=](auto &s) { s.error = error; });
    }
    Session &session_;
    const AiProvider provider_;
    ScopedStopSource ending_;
};
