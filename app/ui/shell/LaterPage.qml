import QtQuick
import Quelta.Shell

FocusScope {
    id: page
    required property Later model

    QueltaHeader { title: page.model.title; back: !page.model.first }
}
