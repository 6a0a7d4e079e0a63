#pragma once
#include "core/router.h"

/// One of the values that a control offers.
template <class T>
struct SegmentOption {
    T value;
    QString label, key = {}, iconName = {};
};

/// Lets the learner choose in a sheet. Nothing when the sheet was dismissed; a value may itself be
/// "none".
template <class T>
Task<std::optional<T>> pickOption(Router &router, QString title, QList<SegmentOption<T>> options,
    T current, QString description = {}) {
    QVariantList rows;
    int selected = -1;
    for (const auto &option : options) {
        if (option.value == current) selected = int(rows.size());
        rows.append(QVariantMap{
            {"label", option.label}, {"key", option.key}, {"iconName", option.iconName}});
    }
    const QVariant place = co_await router.ask("Kit/OptionPickerSheet",
        {{"title", title}, {"description", description}, {"options", rows},
            {"selected", selected}});
    if (!place.isValid()) co_return std::nullopt;
    co_return options[place.toInt()].value;
}
