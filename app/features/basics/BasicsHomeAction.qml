import Quelta.Basics

/// Link from the grammar pages to the start page of the basics.
QueltaButton {
    objectName: "basics-home-action"
    kind: QueltaButton.Ghost
    text: Tr.basics.title
    icon.name: "house"
    onClicked: Nav.go("/settings/basics")
}
