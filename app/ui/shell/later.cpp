/*
 * Looks up the title by its key at each read, so it follows a change of texts; a key without a
 * text gives an empty title.
 */
#include "later.h"
#include "l10n/texts.h"

Later::Later(Texts &texts, QString titleKey, bool first) : texts_(texts), titleKey_(std::move(titleKey)), first_(first) {
    connect(&texts, &Texts::changed, this, &Later::changed);
}

QString Later::title() const { return texts_.at(titleKey_).value_or(QString()); }
