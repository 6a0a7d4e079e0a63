import QtQuick
import Quelta.Wordbooks

/// A word of a wordbook that isn't the learner's.
WordCard {
    required property wordResponse row
    objectName: "import-preview-row-" + row.id
    width: ListView.view.contentWidth
    word: row
    openable: false
}
