#pragma once
#include "text_groups.h"
#include <optional>

/// Every text of the interface in the language chosen last: `texts.common().save()`, in QML `Tr.common.save`.
class Texts : public TextTree {
    Q_OBJECT
public:
    AppLocale currentLocale() const { return locale_; }
    void setLocale(AppLocale locale);
    /// Takes a language tag such as "en" or "en-GB". Korean stands in for every language that the interface does not speak.
    void setLocaleRaw(const QString &tag);

    /// The text at a key path such as "common.save", or nothing.
    std::optional<QString> at(QStringView path, TextValues values = {}) const;
};
