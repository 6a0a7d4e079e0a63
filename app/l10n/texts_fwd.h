#pragma once
#include "text_group.h"
#include "text_tree.h"
#include <optional>

/// Every text of the interface in the language chosen last: `texts.common().save()`, in QML
/// `Tr.common.save`. This header is enough to hand the texts on. To word something, include
/// the header of its namespace, such as common_texts.h.
class Texts : public TextTree {
    Q_OBJECT
    Q_PROPERTY(bool korean READ isKorean NOTIFY changed FINAL)
public:
    AppLocale currentLocale() const { return locale_; }
    bool isKorean() const { return locale_ == AppLocale::ko; }
    void setLocale(AppLocale locale);
    /// Takes a language tag such as "en" or "en-GB". Korean stands in for every language that the
    /// interface does not speak.
    void setLocaleRaw(const QString &tag);

    /// The text at a key path such as "common.save", or nothing.
    std::optional<QString> at(QStringView path, TextValues values = {}) const;
};
