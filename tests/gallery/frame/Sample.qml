import QtQuick
import Quelta.Gallery

/// Some controls below the name of what they show.
Column {
    property alias title: title.text
    default property alias content: body.data
    property alias gap: body.spacing

    width: parent ? parent.width - 2 * 24 : 712
    spacing: 12
    Label { id: title; font: Theme.labelLarge; color: Theme.mutedForeground }
    Flow { id: body; width: parent.width; spacing: 12 }
}
