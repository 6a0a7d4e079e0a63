#pragma once
#include "devserver/text/in_kanji.h"

namespace dev {

/// A word of a text in kana: where it stands there, and how it is usually written.
struct HeardWord {
    qsizetype start, end;
    QString term;
};

/// Whether nothing else is nearly as likely as this word: はし may also be 箸.
bool isSure(const HeardWord &word, const UsualText &usual);

}  // namespace dev
