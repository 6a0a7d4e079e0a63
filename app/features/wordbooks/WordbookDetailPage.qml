pragma ComponentBehavior: Bound
import QtQuick
import Quelta.Wordbooks

/// Shows a wordbook, or lets the learner change what it is called and who may have it.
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
