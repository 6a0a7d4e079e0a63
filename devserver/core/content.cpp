#include "devserver/core/content.h"
#include <QFile>

namespace dev {

std::string builtIn(const char *name) {
    QFile file(QString(":/devserver/") + name);
    if (!file.open(QFile::ReadOnly)) throw std::runtime_error(std::string(name) + " is missing.");
    return file.readAll().toStdString();
}

/// Runs `sql` for each line "a|b|c" of a file; its parts go by the given names, and an empty one is null.
static void addLines(Database &data, const char *file, const std::vector<const char *> &names, const char *sql) {
    for (const auto &line : QByteArray::fromStdString(builtIn(file)).split('\n')) {
        if (line.isEmpty() || line.startsWith('#')) continue;
        const auto parts = line.split('|');
        Json values;
        for (size_t i = 0; i < names.size(); ++i)
            if (!parts[qsizetype(i)].isEmpty()) values[names[i]] = parts[qsizetype(i)].toStdString();
        data.rows(sql, values);
    }
}

static void addWords(Database &data) {
    data.script(R"(
        create temp table lines (term, reading, level integer, part, category, theme, en, ko, example, exampleReading, exampleEn, exampleKo))");
    addLines(data, "words.txt", {"a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k", "l"},
             "insert into lines values (:a, :b, :c, :d, :e, :f, :g, :h, :i, :j, :k, :l)");
    data.script(R"(
        insert into accounts (id, email, nickname, createdAt) values (newId(), 'system@quelta.invalid', 'Quelta', now());
        insert into words (id, userId, dictionaryEntryId, term, reading, meaning, meaningKo, partOfSpeech, jlptLevel, semanticCategory,
                           createdAt, updatedAt)
            select newId(), accounts.id, idOf(term, reading), term, reading, en, ko, part, level, category, now(), now() from accounts, lines;
        insert into examples select newId(), idOf(term, reading), example, exampleReading, exampleEn, exampleKo, now() from lines;

        create temp table books (name, tag, level, theme);
        insert into books values ('JLPT N5', 'N5', 5, null), ('JLPT N4', 'N4', 4, null), ('JLPT N3', 'N3', 3, null), ('JLPT N2', 'N2', 2, null),
            ('JLPT N1', 'N1', 1, null), ('여행 일본어', '여행', null, 'travel'), ('일상 단어', '일상', null, 'daily'), ('이자카야 메뉴', '음식', null, 'izakaya');
        insert into wordbooks (id, userId, name, tags, shared, system, createdAt, updatedAt)
            select newId(), accounts.id, name, json_array(tag), 1, 1, now(), now() from accounts, books;
        insert into wordbookWords select newId(), wordbooks.id, words.id, now() from books
            join wordbooks using (name) join lines on lines.level = books.level or lines.theme = books.theme join words using (term);
        drop table books;
        drop table lines;)");
}

static void addGrammar(Database &data) {
    for (const auto &point : Json::parse(builtIn("grammar.json")))
        data.rows(R"(insert into grammar values (newId(), :jlptLevel, :slug, :title, :titleKo, :shortExplanation, :shortExplanationKo,
                     :formation, :formationKo, :longExplanation, :longExplanationKo, :examples))", point);
}

void addContent(Database &data) {
    addWords(data);
    addGrammar(data);
    addLines(data, "idioms.txt", {"type", "term", "reading", "en", "ko", "linked"}, R"(
        insert into idioms values (newId(), :type, :term, :reading, :en, :ko,
                                   iif(:linked is null, '[]', '["' || replace(:linked, ' ', '","') || '"]')))");
}

}
