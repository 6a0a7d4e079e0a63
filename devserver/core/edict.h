#pragma once
#include "devserver/core/database.h"

namespace dev {

/// Parses the senses of a dictionary line, "食べる [たべる] /(v1,vt) (1) to eat/(2) to live
/// on/(P)/":
/// [{"englishDefinitions", "partsOfSpeech"}].
Json sensesOf(const std::string &line);

/// Parses a line of the kanji file: {"strokeCount", "grade", "frequency", "on", "kun", "meanings"}.
Json kanjiOf(const std::string &line);

/// The path of one of the files that the build makes from the system's dictionaries. They lie
/// beside the program.
std::string dictionaryFile(const char *name);

/// Attaches the tables `dictionary.entries` (id, term, reading, common, jlptLevel, inKana, line,
/// lexeme, sound), `dictionary.kanji` (character, jlptLevel, line), and one for each list in the
/// folder data. All spellings of a word have the same lexeme, the ID of one of them, and `sound` is
/// its `soundKey`.
void attachDictionary(Database &data);

}  // namespace dev
