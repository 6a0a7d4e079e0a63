#pragma once
#include <QHash>
#include <QSet>
#include <QString>
#include <optional>

/// Short references to words, wordbooks and quizzes for the model.
class ChatRefTable {
public:
    struct Entry {
        QString id;
        std::optional<QString> dictionaryEntryId;
    };

    QString ref(const QString &id, const std::optional<QString> &dictionaryEntryId = {}) {
        const QString name = id.left(8);
        if (!entries_.contains(name))
            entries_[name] = {.id = id, .dictionaryEntryId = dictionaryEntryId};
        else if (entries_[name].id != id) withdrawn_ += name;
        return name;
    }
    /// Returns nothing for an unknown or ambiguous reference.
    std::optional<Entry> resolve(const QString &name) const {
        return withdrawn_.contains(name) || !entries_.contains(name)
            ? std::nullopt
            : std::optional(entries_[name]);
    }

private:
    QHash<QString, Entry> entries_;
    QSet<QString> withdrawn_;
};
