import Quelta.Kit
import QtQuick
import Quelta.Texts

/// Icon for a word that is often forgotten (leech).
Icon {
    name: "triangle-alert"
    color: Theme.warning
    Accessible.role: Accessible.Graphic
    Accessible.name: Tr.wordDetail.leech
}
