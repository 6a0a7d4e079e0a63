#pragma once
#include "text_group.h"
#include <optional>

/// All texts of the interface in the current language. C++ reads them from the header of their
/// namespace, such as common_texts.h: `CommonTexts(texts).save()`. In QML it is `Tr.common.save`.
class Texts : public QObject {
    Q_OBJECT
public:
    AppLocale currentLocale() const { return locale_; }
    bool isKorean() const { return locale_ == AppLocale::ko; }
    void setLocale(AppLocale locale);
    /// Accepts a language tag such as "en" or "en-GB". Falls back to Korean.
    void setLocaleRaw(const QString &tag);

    /// The text of a key such as "common.save", if it exists.
    std::optional<QString> at(QStringView path, TextValues values = {}) const;

signals:
    void changed();

private:
    AppLocale locale_ = AppLocale::ko;
};
