pragma Singleton
import QtQuick
import Quelta.Cards

/// What screen readers say.
QtObject {
    function list(parts: var): string { return parts.filter(part => part).join(", ") }
    /// A word with its answer. The reading of a word in kana is the word itself.
    function word(term: string, reading: string, meaning: string, leech: bool): string {
        const mark = leech ? Tr.wordDetail.leech : ""
        return list(Array.from(new Set([term, reading, meaning, mark])))
    }
}
