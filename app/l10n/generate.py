#!/usr/bin/env python3
"""Generates C++ from the table of texts: generate.py <texts.tsv> <folder>

Writes a header for each namespace, such as common_texts.h, with its texts as properties; text_groups.h, which includes them all;
text_tree.h, which has them as properties; and text_data.h, the texts themselves. Without a folder it only tells the names of the headers.
Each row of the table holds a key path, the parameters of the text, the English and the Korean text. A parameter is a text unless
it says `name:int` or `name:real`. In a text, `{name:word|words}` chooses by whether the number is 1.
"""
import re
import sys
from pathlib import Path

TYPES = {"": "const QString &", "int": "int ", "real": "double "}
CPP_WORDS = {"delete", "default", "new", "continue", "switch", "this", "try", "class", "private", "public"}


COLUMNS = 4


class Row:
    def __init__(self, line, cells):
        self.line, self.path, self.parameters = line, cells[0], [p for p in cells[1].split(", ") if p]
        self.en, self.ko = (cell.replace("\\n", "\n") for cell in cells[2:])


def read(table):
    """The rows of the table. Exits with a list of errors if there are any."""
    rows, mistakes = {}, []
    lines = Path(table).read_text("utf-8").splitlines()

    def mistake(line, message):
        mistakes.append(f"{table}:{line}: error: {message}")

    for line, cells in enumerate((text.split("\t") for text in lines[1:]), 2):
        if len(cells) != COLUMNS:
            mistake(line, f"{cells[0]}: {len(cells)} cells instead of {COLUMNS}")
        elif not re.fullmatch(r"[a-z][A-Za-z0-9]*(\.[a-z][A-Za-z0-9]*){1,2}", cells[0]):
            mistake(line, f"'{cells[0]}' is no key path")
        elif cells[0] in rows:
            mistake(line, f"{cells[0]} stands in line {rows[cells[0]].line} already")
        else:
            rows[cells[0]] = Row(line, cells)

    for row in rows.values():
        named = {parameter.partition(":")[0] for parameter in row.parameters}
        for parameter in row.parameters:
            if not re.fullmatch(r"[a-z][A-Za-z0-9]*(:int|:real)?", parameter):
                mistake(row.line, f"{row.path}: '{parameter}' is no parameter such as `name`, `count:int` or `share:real`")
        for language, text in (("English", row.en), ("Korean", row.ko)):
            if not text:
                mistake(row.line, f"{row.path} has no {language} text")
                continue
            used = set(re.findall(r"\{(.*?)(?::[^{}|]*\|[^{}|]*)?\}|\{", text))
            for name in sorted(named - used):
                mistake(row.line, f"{row.path}: the {language} text lacks {{{name}}}")
            for name in sorted(used - named):
                mistake(row.line, f"{row.path}: the {language} text has {{{name}}}, which is no parameter")
        if row.path.rpartition(".")[0] in rows:
            mistake(row.line, f"{row.path}: {row.path.rpartition('.')[0]} is a text itself")
    if mistakes:
        sys.exit("\n".join(mistakes))
    return sorted(rows.values(), key=lambda row: row.path.rpartition(".")[0])  # group the texts by class


def on_screen(path, text):
    """Replaces full-width quotation marks, which look like spaces next to Hangul and Latin letters. Prompts for the assistant keep them."""
    return text if path.endswith("Prompt") else text.translate(str.maketrans("「」", "｢｣"))


def class_name(path):
    return "".join(part[0].upper() + part[1:] for part in path.split(".")) + "Texts"


def header_name(namespace):
    return re.sub("([A-Z])", r"_\1", namespace).lower() + "_texts.h"


def member(row, number):
    """`number` is relative to the first text of the class, so that texts added elsewhere don't change this code."""
    name = row.path.rpartition(".")[2]
    if not row.parameters:
        getter = name + "_" if name in CPP_WORDS else name
        return f"    Q_PROPERTY(QString {name} READ {getter} CONSTANT FINAL)\n    QString {getter}() const {{ return row(first + {number}); }}\n"
    split = [parameter.partition(":")[::2] for parameter in row.parameters]
    declared = ", ".join(TYPES[kind] + parameter for parameter, kind in split)
    given = ", ".join(f'{{u"{parameter}", {parameter}}}' for parameter, _ in split)
    return f"    Q_INVOKABLE QString {name}({declared}) const {{ return row(first + {number}, {{{given}}}); }}\n"


def groups(rows):
    """Returns a header per namespace, with nested classes before the enclosing one, and the index of the first text of each class."""
    members, first = {}, {}
    for number, row in enumerate(rows):
        path = row.path.rpartition(".")[0]
        if "." in path and path not in first:
            parent, _, name = path.partition(".")
            members.setdefault(parent, []).append(
                f"    Q_PROPERTY({class_name(path)} {name} READ {name} CONSTANT FINAL)\n"
                f"    {class_name(path)} {name}() const {{ return {{locale}}; }}\n")
        members.setdefault(path, []).append(member(row, number - first.setdefault(path, number)))
    headers = {}
    for path in sorted(members, key=lambda path: -path.count(".")):
        name = class_name(path)
        headers.setdefault(header_name(path.partition(".")[0]), ['#pragma once\n#include "l10n/texts.h"\n']).append(
            f"struct {name} : TextGroup {{\n    Q_GADGET\n    QML_VALUE_TYPE({name[0].lower() + name[1:]})\npublic:\n    using TextGroup::TextGroup;\n    static const int first;\n"
            + "".join(members[path]) + "};\n")
    begins = "".join(f"const int {class_name(path)}::first = {first.get(path, 0)};\n" for path in members)
    return {name: "\n".join(parts) for name, parts in headers.items()}, begins


def tree(rows):
    """The class of the QML singleton `Tr`."""
    names = sorted({row.path.partition(".")[0] for row in rows})
    members = "".join(
        f"    Q_PROPERTY({class_name(name)} {name} READ {name} NOTIFY changed FINAL)\n    {class_name(name)} {name}() const {{ return {class_name(name)}(texts_); }}\n"
        for name in names
    )
    return f"""#pragma once
#include "text_groups.h"

/// All texts in the current language, for QML.
class TextTree : public QObject {{
    Q_OBJECT
    Q_PROPERTY(bool korean READ isKorean NOTIFY changed FINAL)
public:
    explicit TextTree(const Texts &texts) : texts_(texts) {{ connect(&texts, &Texts::changed, this, &TextTree::changed); }}
    bool isKorean() const {{ return texts_.isKorean(); }}
{members}signals:
    void changed();

private:
    const Texts &texts_;
}};
"""


def column(name, texts):
    """All texts in one constant array, which needs no relocation at startup, and the offset of each."""
    quoted = (text.replace("\\", "\\\\").replace('"', '\\"').replace("\n", "\\n") for text in texts)
    starts, end = [0], 0
    for text in texts:
        end += len(text.encode("utf-16-le")) // 2
        starts.append(end)
    lines = "\n".join(f'    u"{text}"' for text in quoted)
    return f"constexpr char16_t {name}Texts[] =\n{lines};\nconstexpr quint32 {name}Starts[] = {{{', '.join(map(str, starts))}}};\n"


def write(file, text):
    """Doesn't touch a file whose content stays the same, to avoid needless rebuilds."""
    if not file.exists() or file.read_text("utf-8") != text:
        file.write_text(text, "utf-8")


def main(table, folder=None):
    if not folder:
        namespaces = sorted({line.partition(".")[0] for line in Path(table).read_text("utf-8").splitlines()[1:]})
        return print(";".join(map(header_name, namespaces)), end="")
    rows = read(table)
    headers, begins = groups(rows)
    for name, header in headers.items():
        write(Path(folder) / name, header)
    write(Path(folder) / "text_groups.h", "#pragma once\n" + "".join(f'#include "{name}"\n' for name in sorted(headers)))
    write(Path(folder) / "text_tree.h", tree(rows))
    write(Path(folder) / "text_data.h", "\n".join((
        begins, column("path", [row.path for row in rows]), column("ko", [on_screen(row.path, row.ko) for row in rows]),
        column("en", [on_screen(row.path, row.en) for row in rows]))))


if __name__ == "__main__":
    main(*sys.argv[1:])
