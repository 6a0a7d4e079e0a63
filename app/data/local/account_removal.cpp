#include "account_removal.h"
#include "core/background.h"
#include "data/api/account_api.h"
#include "learner_folder.h"
#include "native/secure_store.h"
#include "remembered_email.h"

static constexpr auto key = "account_removal";    // ID, email address and, if confirmed, "deleted"
static constexpr auto latest = "latest_learner";  // ID

AccountRemoval::State AccountRemoval::state() const {
    if (userId().isEmpty()) return None;
    return platform_.preferences->list(key).size() == 2 ? Requested : Confirmed;
}

QString AccountRemoval::userId() const { return platform_.preferences->list(key).value(0); }
QString AccountRemoval::email() const { return platform_.preferences->list(key).value(1); }

Task<bool> AccountRemoval::begin(const AuthUserResponse &learner) {
    return platform_.preferences->setList(key, {learner.id, learner.email});
}

Task<bool> AccountRemoval::confirm(QString userId, QString email) {
    return platform_.preferences->setList(key, {userId, email, "deleted"});
}

Task<bool> AccountRemoval::cancel() {
    if (state() != Requested) co_return true;
    co_return co_await platform_.preferences->remove(key);
}

Task<> AccountRemoval::complete() {
    auto &preferences = *platform_.preferences;
    const QString id = userId();
    RememberedEmail remembered(preferences);
    // at once, before the sign-in page displays it
    if (remembered.email() == email()) remembered.clear().detach();
    std::vector<Task<>> secrets;
    for (const char *entry : apiKeyEntries)
        secrets.push_back(platform_.secrets->remove(entry + id));
    Preferences::Changes changes;
    for (const QString &each : preferences.keys(""))
        if (each.contains(id)) changes[each] = std::nullopt;
    if (preferences.text(latest) == id) changes[latest] = std::nullopt;
    co_await preferences.change(changes);
    co_await preferences.purge("quelta.survey.");  // and all traces of the others
    co_await inBackground([folder = platform_.folder, id] { deleteLearnerFolders(folder, id); });
    try {
        for (const Task<> &removed : secrets) co_await removed;
    } catch (const SecureStoreFailure &) {
        co_return;  // the next start tries again
    }
    co_await preferences.purge(key);
}

Task<bool> AccountRemoval::noteLearner(QString userId) {
    if (platform_.preferences->text(latest) == userId) co_return true;
    co_return co_await platform_.preferences->setText(latest, userId);
}

Task<> AccountRemoval::completeElsewhere() {
    const QString id = platform_.preferences->text(latest).value_or("");
    if (id.isEmpty()) co_return;
    confirm(id, RememberedEmail(*platform_.preferences).email().value_or("")).detach();
    co_await complete();
}
