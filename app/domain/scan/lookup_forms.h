#pragma once
#include <QStringList>
#include <optional>

/// How godan verbs with one dictionary ending form て and た: 書く gives 書いて and 書いた.
struct GodanTeTaEnding {
    QString ending, te, ta;
};
/// All nine, く first.
QList<GodanTeTaEnding> godanTeTaEndings();

/// The verb whose well-known て or た form this is: 書いています gives 書く.
std::optional<QString> lookupTeFormBase(const QString &term);

/// What this may be a form of that few dictionaries have: お忙しい gives 忙しい, 意外と gives 意外,
/// 読める and 読もう give 読む.
std::optional<QString> lookupPlainForm(const QString &term);

/// What to look for in a dictionary instead of an inflected word: 食べました gives itself, 食べ,
/// 食べる and more.
QStringList buildNormalizedLookupForms(const QString &term);
