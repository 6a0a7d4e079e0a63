#include "account_removal.h"
#include "core/background.h"
#include "learner_folder.h"
#include "native/secure_store.h"
#include "remembered_email.h"

static constexpr auto key = "account_removal";    // ID, email address and "deleted"
static constexpr auto latest = "latest_learner";  // ID

/// Earlier versions also stored accounts that were perhaps not deleted, without the last part.
QString AccountRemoval::userId() const {
    const QStringList stored = platform_.preferences->list(key);
    return stored.size() == 3 ? stored[0] : QString();
}

Task<bool> AccountRemoval::confirm(QString userId, QString email) {
    return platform_.preferences->setList(key, {userId, email, "deleted"});
}

Task<> AccountRemoval::complete() {
    auto &preferences = *platform_.preferences;
    const QString id = userId();
    if (id.isEmpty()) co_return;
    RememberedEmail remembered(preferences);
    // at once, before the sign-in page displays it
    if (remembered.email() == preferences.list(key)[1]) remembered.clear().detach();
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
        co_return;  // retried at the next start
    }
    co_await preferences.purge(key);
}

Task<bool> AccountRemoval::noteLearner(QString userId) {
    if (platform_.preferences->text(latest) == userId) co_return true;
    co_return co_await platform_.preferences->setText(latest, userId);
}

Task<> AccountRemoval::completeLatest() {
    const QString id = platform_.preferences->text(latest).value_or("");
    if (id.isEmpty()) co_return;
    confirm(id, RememberedEmail(*platform_.preferences).email().value_or("")).detach();
    co_await complete();
}
