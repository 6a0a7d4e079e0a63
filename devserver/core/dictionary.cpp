/*
 * Imports the system's word and kanji files into an SQLite file in the user's cache and attaches
 * that as dictionary. attachDictionary runs the import only if the cached file is missing; linesOf
 * then turns each text file into one JSON list, which importFiles hands to SQL as the value
 * :lines. A lock and a final rename keep other servers from attaching a half-filled file.
 */
#include "devserver/core/edict.h"
#include <QDir>
#include <QFileInfo>
#include <QLockFile>
#include <QStandardPaths>
#include <iconv.h>

namespace dev {

static const QString words = "/usr/share/edict/edict", kanji = "/usr/share/edict/kanjidic";

/// The lines of a file as a JSON list. SQLite takes them apart, which is much quicker than doing it here.
static std::string linesOf(const QString &path) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) throw std::runtime_error("Install the packages edict and kanjidic: there is no " + path.toStdString());
    auto bytes = file.readAll();
    // Twice the size is enough: a two-byte character of EUC-JP takes at most three bytes in UTF-8,
    // and ASCII keeps its one.
    QByteArray text(bytes.size() * 2, Qt::Uninitialized);
    char *from = bytes.data(), *to = text.data();
    size_t left = size_t(bytes.size()), room = size_t(text.size());
    const auto converter = iconv_open("UTF-8", "EUC-JP");
    while (iconv(converter, &from, &left, &to, &room) == size_t(-1) && left) ++from, --left;    // a broken character
    iconv_close(converter);
    text.truncate(to - text.data());
    // Backslashes come first, or those added for quotes would be doubled; line breaks come last,
    // since their replacement contains quotes. A final line break gives an empty string, which
    // both imports filter out.
    return "[\"" + text.replace('\\', "\\\\").replace('"', "\\\"").replace('\n', "\",\"").toStdString() + "\"]";
}

/// The kanji file has four levels, of which the second became N2 and N3. An entry's identifier comes from its texts,
/// so that a new edition of the dictionary leaves the learners' words alone.
static void importFiles(Database &data) {
    data.script(R"(
        create table kanji (character text primary key, jlptLevel integer, line text);
        create table entries (id text, term text, reading text, common integer, line text);)");
    // A line with J2 and F350 gets 2 + 1 = 3, one with J2 and F1200 gets 2.
    data.rows(R"(
        insert or ignore into kanji select substr(value, 1, 1), case when instr(value, ' J4 ') then 5 when instr(value, ' J3 ') then 4
            when instr(value, ' J2 ') then 2 + (value glob '* F[1-6][0-9][0-9] *') when instr(value, ' J1 ') then 1 end, value
        from json_each(:lines) where instr(value, ' U'))", {{"lines", linesOf(kanji)}});
    // The first line has key 0 and is skipped as a header. In 食べる [たべる], bracket is 4, so the term
    // is characters 1 to 3 and the reading starts at 6; without a bracket, the head is both.
    data.rows(R"(
        with heads as (select value as line, substr(value, 1, instr(value, ' /') - 1) as head from json_each(:lines)
                       where key and instr(value, ' /')),
             parts as (select line, head, instr(head, ' [') as bracket from heads),
             words as (select line, iif(bracket, substr(head, 1, bracket - 1), head) as term,
                              iif(bracket, rtrim(substr(head, bracket + 2), ']'), head) as reading from parts)
        insert into entries select idOf(term, reading), term, reading, instr(line, '/(P)/') > 0, line from words)", {{"lines", linesOf(words)}});
    data.script("create index ids on entries (id); create index terms on entries (term); create index readings on entries (reading);");
}

static QString cached() {
    const auto folder = QStandardPaths::writableLocation(QStandardPaths::GenericCacheLocation) + "/quelta-devserver";
    QDir().mkpath(folder);
    // The time of the word file is part of the name, so another edition leads to a new import.
    return folder + "/dictionary-" + QString::number(QFileInfo(words).lastModified().toSecsSinceEpoch()) + ".sqlite";
}

void attachDictionary(Database &data) {
    if (!data.rows("select 1 from pragma_database_list where name = 'dictionary'").empty()) return;
    const auto file = cached(), unfinished = file + ".unfinished";
    QLockFile others(file + ".lock");       // one server imports, the others wait
    // With 0, a lock doesn't expire by age, however long an import takes.
    others.setStaleLockTime(0);
    others.lock();
    if (!QFile::exists(file)) {
        QFile::remove(unfinished);
        Database made(unfinished.toStdString());
        made.atomically([&] { importFiles(made); });
        // Delete mode leaves the content in the one file that is renamed; a write-ahead log would
        // stay behind under the old name.
        made.script("pragma journal_mode = delete");
        QFile::rename(unfinished, file);
    }
    data.rows("attach :file as dictionary", {{"file", file.toStdString()}});
}

}
