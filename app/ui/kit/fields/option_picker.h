#pragma once
#include "core/router.h"

/// An option of a picker.
template <class T>
struct SegmentOption {
    T value;
    QString label, key = {}, iconName = {};
};

/// Asks for a selection in a sheet. Returns nothing if it was dismissed.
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
