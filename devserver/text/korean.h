#pragma once
#include "devserver/core/json.h"
#include <QString>

namespace dev {

/// How a meaning may write a text: {"meaning", "rest"}. The first is the text itself. The others
/// leave a rest of so many letters: 회의를 is 회의, 추워요 춥다, 조용한 조용하다 or 조용함, and
/// 공부하다 공부. Blanks don't count, since people leave them out. Only some of them exist.
nlohmann::json koreanForms(const std::string &text);

/// Whether some of the text is in Korean letters.
bool hasHangul(const QString &text);

}  // namespace dev
