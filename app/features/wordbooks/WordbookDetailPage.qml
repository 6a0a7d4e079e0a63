import QtQuick
import Quelta.Wordbooks

/// Shows a wordbook, or lets the learner change what it is called and who may have it.
FocusScope {
    id: page
    required property WordbookDetail model
    readonly property bool editing: model.form
    onEditingChanged: editing ? edit.setSource("WordbookEditMode.qml", { page: model, model: model.form }) : edit.source = ""

    WordbookWords { anchors.fill: parent; model: page.model; focus: !page.editing; visible: !page.editing }
    Loader { id: edit; anchors.fill: parent; focus: page.editing }
}
