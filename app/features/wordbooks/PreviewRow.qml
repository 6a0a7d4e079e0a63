import QtQuick
import Quelta.Wordbooks

/// A word in a wordbook of another user.
WordCard {
    required property wordResponse row
    objectName: "import-preview-row-" + row.id
    width: ListView.view.contentWidth
    word: row
    openable: false
}
