import QtQuick
import Quelta.Wordbooks

WordbookEditor {
    id: page
    title: Tr.wordbooks.create
    submitLabel: Tr.common.save
    Connections { target: page.model; function onSaved() { Nav.close(page.model) } }
}
