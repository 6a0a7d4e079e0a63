#pragma once
#include <QStringList>
#include <optional>

/// The て and た forms of godan verbs by their dictionary ending: く gives いて and いた.
struct GodanTeTaEnding {
    QString ending, te, ta;
};
/// All nine endings, beginning with く.
QList<GodanTeTaEnding> godanTeTaEndings();

/// The dictionary form of a common て or た form: 書いています gives 書く.
std::optional<QString> lookupTeFormBase(const QString &term);

/// The base of forms that dictionaries lack: お忙しい gives 忙しい, 意外と gives 意外, 読める and
/// 読もう give 読む.
std::optional<QString> lookupPlainForm(const QString &term);

/// Possible dictionary forms of an inflected word: 食べました gives itself, 食べ, 食べる and more.
QStringList buildNormalizedLookupForms(const QString &term);
