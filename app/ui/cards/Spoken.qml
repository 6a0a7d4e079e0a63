pragma Singleton
import QtQuick

/// What screen readers say.
QtObject {
    /// A word with its answer. The reading of a word in kana is the word itself.
    function word(term: string, reading: string, meaning: string): string {
        return Array.from(new Set([term, reading, meaning])).join(", ")
    }
}
