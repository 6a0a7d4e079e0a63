#pragma once
#include "devserver/core/call.h"

namespace dev {

/// The Japanese words for one that means several things: 電気, 光 and 軽い for "light", each as
/// {"term", "spelling", "reading", "meaning", "line"}. None if it means one thing only.
std::vector<Json> sensesOf(const Call &call, const QString &asked);

/// Those that a hint tells apart from the others: 電気 by "a lamp", and 軽い by "the adjective".
std::vector<Json> meantBy(QString hint, const std::vector<Json> &senses);

/// What a hint says beside the words of the question, which fit all senses: "bag" of "a light bag".
QString clueIn(const QString &hint, const QString &question);

}  // namespace dev
