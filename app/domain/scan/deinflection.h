#pragma once
#include <QStringList>
#include <optional>

// For terms that the dictionary lacks: guesses what they are inflected from, whether it exists or
// not. For the items of a list, use listed_forms.h, which also tells the kind of each verb.

/// The て and た forms of godan verbs by their dictionary ending: く gives いて and いた.
struct GodanTeTaEnding {
    QString ending, te, ta;
};
/// All nine endings, beginning with く.
QList<GodanTeTaEnding> godanTeTaEndings();

/// The godan verb with a stem that ends in this row of kana: 読む for 読み, 読ま or 読も.
std::optional<QString> godanVerb(const QString &stem, const QString &row);

/// The verb of a common て or た form: 書いています gives 書く.
std::optional<QString> verbOfTeForm(const QString &term);

/// The simpler form of words that dictionaries lack: お忙しい gives 忙しい, 意外と gives 意外,
/// 読める and 読もう give 読む.
std::optional<QString> simplerForm(const QString &term);

/// All of these and the term itself, which comes first: 食べました gives 食べました, 食べ, 食べる …
QStringList possibleBaseForms(const QString &term);
