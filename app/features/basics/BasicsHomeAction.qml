import Quelta.Basics

/// Leads from deep inside the grammar back to the first page of the basics.
QueltaButton {
    objectName: "basics-home-action"
    kind: QueltaButton.Ghost
    text: Tr.basics.title
    icon.name: "house"
    onClicked: Nav.go("/settings/basics")
}
