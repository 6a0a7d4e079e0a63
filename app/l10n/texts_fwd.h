#pragma once
#include "text_group.h"
#include "text_tree.h"
#include <optional>

/// All texts of the interface in the current language: `texts.common().save()`, in QML
/// `Tr.common.save`. This header is enough to pass them on. To use a text, include the header of
/// its namespace, such as common_texts.h.
class Texts : public TextTree {
    Q_OBJECT
    Q_PROPERTY(bool korean READ isKorean NOTIFY changed FINAL)
public:
    AppLocale currentLocale() const { return locale_; }
    bool isKorean() const { return locale_ == AppLocale::ko; }
    void setLocale(AppLocale locale);
    /// Accepts a language tag such as "en" or "en-GB". Falls back to Korean.
    void setLocaleRaw(const QString &tag);

    /// The text of a key such as "common.save", if it exists.
    std::optional<QString> at(QStringView path, TextValues values = {}) const;
};
