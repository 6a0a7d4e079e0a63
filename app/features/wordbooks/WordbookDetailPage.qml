pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Wordbooks

/// A wordbook, or its editor.
FocusScope {
    id: page
    required property WordbookDetail model

    WordbookWords {
        anchors.fill: parent
        model: page.model
        focus: !page.model.editing
        visible: !page.model.editing
    }
    LazyLoader {
        anchors.fill: parent
        needed: page.model.editing
        WordbookEditMode { wordbook: page.model; model: page.model.form }
    }
}
